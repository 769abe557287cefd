#!/usr/bin/env bash
# The program in a window, without any font of the system, and on a disk that is full, or may be at any time: there the driver
# keeps nothing. poor_machine.sh GAME
set -u
unshare -rm true 2>/dev/null || exit 77  # not allowed here
home=$(mktemp -d)
trap 'rm -rf "$home"' EXIT
export HOME=$home XDG_CONFIG_HOME=$home/config XDG_DATA_HOME=$home/data XDG_CACHE_HOME=$home/cache
mkdir "$home/small"
unshare -rm sh -c '
  mount -t tmpfs none /usr/share/fonts || exit
  for size in 100k 500m; do
    mount -t tmpfs -o size=$size none "$1/small" &&
      printf "see loginWindow\npicture $1/login.png\n" |
      SDL_VIDEODRIVER=offscreen XDG_CACHE_HOME=$1/small "$2" --scene scene-login --drive && [ ! -e "$1/small/mesa_shader_cache" ] || exit
  done' sh "$home" "$1" 2>"$home/log" &&
  ! grep 'font .* is not there' "$home/log" && [ -s "$home/login.png" ] && exit
cat "$home/log"
exit 1
