#!/bin/bash
# Builds one configuration: scripts/build.sh check|thread|release [targets...]
# Work trees share one ccache, since paths are kept relative. COMPILER_LAUNCHER may put something else in its place.
set -euo pipefail
cd "$(dirname "$0")/.."
kind=$1
shift
case $kind in
    check) options=(-DCMAKE_BUILD_TYPE=Debug -DCMAKE_CXX_FLAGS_DEBUG=-O1 -DSANITIZE=address,undefined) ;;
    thread) options=(-DCMAKE_BUILD_TYPE=Debug -DCMAKE_CXX_FLAGS_DEBUG=-O1 -DSANITIZE=thread) ;;
    release) options=(-DCMAKE_BUILD_TYPE=Release) ;;
    *) echo "unknown build: $kind" >&2; exit 2 ;;
esac
export CCACHE_BASEDIR=$PWD CCACHE_SLOPPINESS=time_macros,pch_defines
if [ ! -f "build/$kind/build.ninja" ]; then
    cmake -S . -B "build/$kind" -G Ninja -DCMAKE_CXX_COMPILER=clang++-19 -DCMAKE_CXX_COMPILER_LAUNCHER="${COMPILER_LAUNCHER:-ccache}" \
        "${options[@]}" >"/tmp/configure.$$" 2>&1 || { cat "/tmp/configure.$$"; exit 1; }
    rm -f "/tmp/configure.$$"
fi
# Several builds at once share the machine: a busy one starts no further compiler.
exec ninja -l "$(nproc)" -C "build/$kind" "$@"
