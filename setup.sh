#!/usr/bin/env bash
# Installs what the game needs to build, test and run on Debian 12. This is the one list of packages.
set -eu
packages=(
  clang-19 clang-format-19 clang-tidy-19 libclang-rt-19-dev llvm-19 g++ cmake ninja-build mold pkg-config git python3
  libsdl2-dev libvorbis-dev libfluidsynth-dev libgl1-mesa-dri libglm-dev libstb-dev libpng-dev libfreetype-dev
  libsqlite3-dev libfmt-dev libcpp-httplib-dev libssl-dev ca-certificates libgtest-dev librsvg2-dev
  libharfbuzz-dev fonts-manrope fonts-vollkorn fonts-noto-core fonts-noto-cjk musescore-general-soundfont-small
)
# The press fetches the base mesh of the figures with npm. Whoever has one from elsewhere keeps it.
command -v npm >/dev/null || packages+=(npm)

missing=()
for package in "${packages[@]}"; do
  [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
done
[ ${#missing[@]} -eq 0 ] && exit 0

install="apt-get update -q && DEBIAN_FRONTEND=noninteractive apt-get install -yq --no-install-recommends ${missing[*]}"
if [ "$(id -u)" = 0 ]; then
  bash -c "$install"
elif [ -t 0 ] && command -v sudo >/dev/null; then
  echo "Missing packages: ${missing[*]}"
  sudo bash -c "$install"
else
  printf 'Missing packages. As root, run:\n  %s\n' "$install" >&2
  exit 1
fi
