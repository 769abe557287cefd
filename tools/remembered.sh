#!/usr/bin/env bash
# remembered.sh PROGRAM FOLDER: runs a generator whose output depends on nothing but itself. What it made is kept for a few days,
# so that other work trees with the same program only copy it.
set -eu
program=$1 out=$2
kept=${XDG_CACHE_HOME:-$HOME/.cache}/made-content/$(sha256sum "$program" | cut -c1-32)
rm -rf "$out"
if [ -d "$kept" ]; then
  touch "$kept"
  cp -r "$kept" "$out"
  exit
fi
"$program" "$out"
mkdir -p "$(dirname "$kept")"
find "$(dirname "$kept")" -mindepth 1 -maxdepth 1 -mtime +3 -exec rm -rf {} +
new=$(mktemp -d "$kept.XXXXXX")
if ! { cp -r "$out"/. "$new" && mv -T "$new" "$kept"; } 2>/dev/null; then rm -rf "$new"; fi  # a full disk, or another was faster
