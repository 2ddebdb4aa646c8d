#!/bin/sh
# Functions of other libraries count on a stack aligned to 16 bytes. Names the files of the library that call
# such functions without being compiled for it.
#
#   calls.sh BUILD_DIR
set -eu
cd "$1"
imports=$(nm -D --undefined-only libzeqsp.so | sed -n 's/^ *U \([^@]*\).*/\1/p' | paste -sd '|')
[ -n "$imports" ]

careless=$(find CMakeFiles/zeqsp_code.dir -name '*.o' -exec nm -A --undefined-only {} + |
    grep -E " U ($imports)\$" | while IFS=: read -r object call; do
        grep -q -E -e "-m(preferred-stack-boundary=4|stackrealign) .*-o $object " compile_commands.json || echo "$object: ${call##* }"
    done)
[ -z "$careless" ] || { echo "$careless"; exit 1; }
