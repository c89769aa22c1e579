#!/bin/bash
# Installs the Debian packages that the project builds and runs with, if any is missing.
set -euo pipefail
packages=(
    clang-19 clang-format-19 lld-19 libclang-rt-19-dev ninja-build cmake ccache pkg-config git
    libfmt-dev libboost-json1.81-dev nlohmann-json3-dev libglm-dev libsqlite3-dev libssl-dev libarchive-dev
    libcurl4-openssl-dev libcpp-httplib-dev libsdl2-dev libepoxy-dev libgl1-mesa-dri libegl1 libgles2
    libfreetype-dev libharfbuzz-dev libpng-dev librsvg2-dev libxml2-dev libopenal-dev libvorbis-dev libgtest-dev libgmock-dev libbenchmark-dev
    fonts-quicksand fonts-cherrybomb fonts-noto-cjk
)
missing=()
for package in "${packages[@]}"; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
done
[ ${#missing[@]} -eq 0 ] && exit 0
command -v apt-get >/dev/null || { echo "This runs on Debian 12, or in a container of it" >&2; exit 1; }

sudo=
if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || { echo "Please install as root: apt-get install ${missing[*]}" >&2; exit 1; }
    sudo=sudo
fi
echo "Installing ${#missing[@]} packages: ${missing[*]}"
$sudo apt-get update -qq
$sudo env DEBIAN_FRONTEND=noninteractive apt-get -o DPkg::Lock::Timeout=600 install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
