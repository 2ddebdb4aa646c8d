#!/bin/sh
# Functions of other libraries count on a stack aligned to 16 bytes. Names the files of the library that call
# such functions without being compiled for it.
#
#   calls.sh BUILD_DIR
set -eu
cd "$1"
imports=$(nm -D --undefined-only libzeqsp.so | sed -n 's/^ *U \([^@]*\).*/\1/p' | paste -sd '|')
[ -n "$imports" ]

careless=$(grep -o -e '"command": .* -o CMakeFiles/zeqsp_code.dir/[^ ]*' compile_commands.json |
    grep -v -E -e "-m(preferred-stack-boundary=4|stackrealign) " | sed 's/.* //' |
    xargs nm -A --undefined-only | grep -E " U ($imports)\$") || true
[ -z "$careless" ] || { echo "$careless"; exit 1; }
