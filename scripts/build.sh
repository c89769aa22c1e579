#!/bin/bash
# Builds one configuration: scripts/build.sh check|thread|release [targets...]
# Work trees share one ccache, since paths are kept relative. COMPILER_LAUNCHER may put something else in its place.
set -euo pipefail
cd -P "$(dirname "$0")/.."
kind=$1
shift
case $kind in
    check) options=(-DCMAKE_BUILD_TYPE=Debug -DCMAKE_CXX_FLAGS_DEBUG=-O1 -DSANITIZE=address,undefined) ;;
    thread) options=(-DCMAKE_BUILD_TYPE=Debug -DCMAKE_CXX_FLAGS_DEBUG=-O1 -DSANITIZE=thread) ;;
    release) options=(-DCMAKE_BUILD_TYPE=Release) ;;
    *) echo "unknown build: $kind" >&2; exit 2 ;;
esac
export CCACHE_BASEDIR=$PWD CCACHE_SLOPPINESS=time_macros,pch_defines
[ -w "${HOME:-}" ] || export HOME=$PWD/build # for ccache, where the user has none, as in containers
# What came in a ZIP from another time zone may be dated later than now, and would always count as changed.
find . \( -name build -o -name .git \) -prune -o -newermt now -exec touch {} + || true
# A build folder that was copied or moved here would go on with the sources of its old place.
if [ ! -f "build/$kind/build.ninja" ] || ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "build/$kind/CMakeCache.txt"; then
    mkdir -p "build/$kind"
    cmake --fresh -S . -B "build/$kind" -G Ninja -DCMAKE_CXX_COMPILER=clang++-19 -DCMAKE_CXX_COMPILER_LAUNCHER="${COMPILER_LAUNCHER:-ccache}" \
        "${options[@]}" >"build/$kind/configure.log" 2>&1 || { cat "build/$kind/configure.log"; exit 1; }
fi
# Several builds at once share the machine: a busy one starts no further compiler.
exec ninja -l "$(nproc)" -C "build/$kind" "$@"
