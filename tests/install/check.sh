#!/bin/sh
# Installs the built library and uses it as its users do: a C and a C++ program, each built with one
# line, and a CMake project, which finds the package or has the library's folder within its own.
#
#   check.sh BUILD_DIR [EMULATOR...]
set -eu
here=$(cd "$(dirname "$0")" && pwd)
room=$(mktemp -d)
trap 'rm -rf "$room"' EXIT
built=$1
shift
emulator=$*

# Builds program.c by a compiler, for the library that is installed in a folder, and runs it.
try() {
    libs=$1
    shift
    export PKG_CONFIG_PATH="$libs/pkgconfig" LD_LIBRARY_PATH="$libs"
    "$@" "$here/program.c" $(pkg-config --cflags --libs zeqsp) -o "$room/program"
    $emulator "$room/program"
}

cmake --install "$built" --prefix "$room/usr" > /dev/null
try "$room/usr/lib" cc
try "$room/usr/lib" c++ -x c++

cmake -S "$here" -B "$room/finds" -DCMAKE_PREFIX_PATH="$room/usr" > /dev/null
cmake --build "$room/finds" > /dev/null
$emulator "$room/finds/program"

# The project that has the folder says where the library goes, and the prefix is moved later. To save minutes, the
# library isn't built again.
cmake -S "$here" -B "$room/has" -DZEQSP_FOLDER="$here/../.." -DCMAKE_INSTALL_LIBDIR=lib/i386 \
      -DCMAKE_CXX_FLAGS="-ffast-math -march=haswell" -DCMAKE_INTERPROCEDURAL_OPTIMIZATION=ON > /dev/null
cp -P "$built"/libzeqsp.so* "$room/has/zeqsp"
cmake --install "$room/has" --prefix "$room/first" > /dev/null
mv "$room/first" "$room/second"
try "$room/second/lib/i386" cc

# That project's liberties with arithmetic and its optimization while linking stay its own: as the library's files are
# compiled, a line keeps infinities, knows of no AVX, and becomes plain assembly.
compile=$(sed -n 's/^ *"command": "\(.*\) -o .*convert.*/\1/p' "$room/has/compile_commands.json" | head -n 1)
printf '#if __FINITE_MATH_ONLY__ || defined __AVX__\n#error\n#endif\nint x;\n' | $compile -S -x c++ - -o "$room/line.s"
if grep -q 'lto' "$room/line.s"; then exit 1; fi
