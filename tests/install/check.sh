#!/bin/sh
# Installs the built library and uses it as its users do: a C and a C++ program, each built with one
# line, and a CMake project.
#
#   check.sh BUILD_DIR [EMULATOR...]
set -eu
here=$(cd "$(dirname "$0")" && pwd)
room=$(mktemp -d)
trap 'rm -rf "$room"' EXIT

cmake --install "$1" --prefix "$room/usr" > /dev/null
shift
export PKG_CONFIG_PATH="$room/usr/lib/pkgconfig" LD_LIBRARY_PATH="$room/usr/lib"

cc "$here/program.c" $(pkg-config --cflags --libs zeqsp) -o "$room/in-c"
"$@" "$room/in-c"
c++ -x c++ "$here/program.c" $(pkg-config --cflags --libs zeqsp) -o "$room/in-cpp"
"$@" "$room/in-cpp"

CFLAGS=-m32 cmake -S "$here" -B "$room/build" -DCMAKE_PREFIX_PATH="$room/usr" > /dev/null
cmake --build "$room/build" > /dev/null
"$@" "$room/build/program"
