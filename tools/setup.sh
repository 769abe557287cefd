# Sourced by ./play, ./test and ./bench: installs the packages that are missing, then builds.
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
cd "$root" || exit 1

install_missing() {  # from the files named
  local missing
  missing=$(comm -23 <(tr ' ' '\n' < <(cat "$@") | sed '/^$/d' | sort -u) \
                     <(dpkg-query -W -f '${db:Status-Abbrev} ${Package}\n' 2>/dev/null | sed -n 's/^ii *//p' | sort -u) | tr '\n' ' ')
  [ -z "$missing" ] && return
  local as=""
  if [ "$(id -u)" != 0 ]; then as="sudo -n"; fi
  echo "installing: $missing"
  if ! { $as apt-get update -qq && DEBIAN_FRONTEND=noninteractive $as apt-get install -qq -y --no-install-recommends $missing; } >build-packages.log 2>&1; then
    echo "These Debian packages are missing and could not be installed (build-packages.log): $missing" >&2
    exit 1
  fi
  rm -f build-packages.log
}

build() {  # preset, then options for cmake (-D…) and targets; all without one
  local preset=$1 options=() targets=()
  for each in "${@:2}"; do
    case "$each" in -*) options+=("$each") ;; *) targets+=("$each") ;; esac
  done
  mkdir -p build
  exec 9>"build/$preset.lock"
  flock 9  # ./play in one terminal and ./test in the next would break each other's build
  if ! cmake --preset "$preset" "${options[@]}" >"build/$preset.configure.log" 2>&1; then
    tail -20 "build/$preset.configure.log" >&2
    exit 1
  fi
  cmake --build --preset "$preset" ${targets:+--target "${targets[@]}"} 9>&- || exit 1
  exec 9>&-
}
