#!/bin/bash
# A picture of a template: scripts/look.sh TEMPLATE [en|zh-Hant] [WIDTHxHEIGHT] leaves it in build/shots/TEMPLATE.png
set -euo pipefail
cd "$(dirname "$0")/.."
shots=$(mktemp -d)
trap 'rm -r "$shots"' EXIT
LP_NUM_THREADS=2 build/release/game --offscreen --seconds 1 --shots "$shots" --show "$1" --texts "content/texts/${2:-en}" --size "${3:-540x960}"
mkdir -p build/shots
mv "$shots/001.png" "build/shots/$1.png"
