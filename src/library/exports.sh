#!/bin/sh
# Makes the library's door from the public header, the one list of exports: an entry stub and a slot
# for each function, in the order of their ordinals, and the linker's list of exported names.
#
#   exports.sh COMPILER INCLUDE_DIR OUTPUT_DIR
#
# The stub of ordinal k starts 32 * (k - 1) bytes after the first and jumps through slot k to the
# function's implementation, NAME.impl. Ordinals follow the byte order of the names, where the end of
# a name sorts after the digits and before letters and underscore: as if it were a colon. They are as much a part of
# the interface as the names: whoever knows where the first function is finds any other by its number.
set -eu
compiler=$1 include=$2 out=$3

names=$("$compiler" -m32 -E -P -I"$include" -D'ZEQAPI(result, name, arguments)=@ name @' \
            -x c "$include/zeqsp.h" |
        grep -o '@ [A-Za-z0-9_]* @' | tr -d '@ ' | sed 's/$/:/' | LC_ALL=C sort | tr -d ':')
[ -z "$(echo "$names" | uniq -d)" ] || { echo "declared twice: $(echo "$names" | uniq -d)" >&2; exit 1; }

{
    cat <<'HEAD'
.macro STUB name
    .p2align 5
    .globl \name
    .type \name, @function
\name:
    call 1f
1:  pop %ecx
    jmp *(.Lslot_\name - 1b)(%ecx)
    .size \name, . - \name
.endm

.macro SLOT name
    .hidden \name\().impl
.Lslot_\name:
    .long \name\().impl
.endm

.text
HEAD
    echo "$names" | sed 's/^/STUB /'
    printf '    .p2align 5\n\n.section .data.rel.ro, "aw"\n    .p2align 2\n'
    echo "$names" | sed 's/^/SLOT /'
    printf '\n.section .note.GNU-stack, "", @progbits\n'
} > "$out/exports.S"

{
    echo '{ global:'
    echo "$names" | sed 's/.*/    &;/'
    echo '  local: *; };'
} > "$out/exports.map"
