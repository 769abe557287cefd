# Sourced by ./play, ./test and ./bench: installs the packages that are missing, then builds.
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
cd "$root" || exit 1
case $root in *[][]*) echo "CMake takes brackets in a folder's name for a pattern. Please rename: $root" >&2; exit 1 ;; esac
no_proxy=${no_proxy:-${NO_PROXY-}}
if [ "$no_proxy" != '*' ]; then  # a proxy would look for the local realm on its own machine
  export no_proxy=${no_proxy:+$no_proxy,}127.0.0.1
fi

say() {  # in one line that changes; where no terminal shows it, in lines
  # The width is asked for once: that takes longer than a file from the cache.
  if [ -t 1 ]; then printf '\r\033[K%.*s' "$((${COLUMNS:=$(tput cols 2>/dev/null || echo 80)} - 1))" "$1"; else echo "$1"; fi
}
said() { if [ -t 1 ]; then printf '\r\033[K'; fi; }  # it is done: the line is free again

install_missing() {  # from the files named
  local missing
  missing=$(comm -23 <(tr ' ' '\n' < <(cat "$@") | sed '/^$/d' | sort -u) \
                     <(dpkg-query -W -f '${db:Status-Abbrev} ${Package}\n' 2>/dev/null | sed -n 's/^ii *//p' | sort -u) | tr '\n' ' ')
  [ -z "$missing" ] && return
  local as=""
  if [ "$(id -u)" != 0 ]; then as=sudo; fi  # asks for the password where somebody can answer, and says itself why it fails
  echo "installing: $missing"
  if ! $as sh -c "{ apt-get update -qq && DEBIAN_FRONTEND=noninteractive apt-get install -qq -y --no-install-recommends $missing; } 2>&1" \
      </dev/null >build-packages.log; then
    grep '^[EW]: ' build-packages.log >&2 || tail -n 3 build-packages.log >&2
    echo "Debian packages are missing and could not be installed (build-packages.log). As root: apt-get install $missing" >&2
    exit 1
  fi
  rm -f build-packages.log
}

in_lines() {  # at once: on a terminal ninja ends no line before all is done, but clears the rest of each
  LC_ALL=C perl -e '
    for ($| = 1, $_ = ""; sysread STDIN, $_, 65536, length;) {
      next if /\e[^a-zA-Z]*\z/;  # the rest of this code comes with the next piece
      s/\r//g, s/\e\[K/\n/g, s/\e\[[0-9;]*m//g;
      print;
      $_ = "";
    }'
}
follow() {  # what ninja says: in one line what it does, and how far it is
  local line tenth=0
  while IFS= read -r line; do
    [[ $line =~ ^\[([0-9]+)/([0-9]+)\]\ (.*) ]] || continue
    [ -t 1 ] || [ $((BASH_REMATCH[1] * 10 / BASH_REMATCH[2])) -gt "$tenth" ] || continue
    tenth=$((BASH_REMATCH[1] * 10 / BASH_REMATCH[2]))
    line=${BASH_REMATCH[3]/#Building CXX object *.dir\//Compiling }
    say "Building, ${BASH_REMATCH[1]} of ${BASH_REMATCH[2]}: ${line%.o}"
  done
  said
}
first_error() {  # of a build's log: what the first step that failed has to say, from its first error on
  local text
  text=$(sed -n '/^FAILED: /,$p' "$1" | sed '1,2d; /^\[[0-9]*\/[0-9]*\] /,$d; /^FAILED: /,$d; /^ninja: /,$d')
  grep -i -m1 -A11 error <<<"$text" || head -30 <<<"${text:-$(tail -5 "$1")}"
}

give_up() {  # on a build that has said why
  if [ "$(find build ! -user "$(id -un)" ! -writable -print -quit)" ]; then  # as after a build with sudo
    printf 'Files in the folder build belong to somebody else. This makes them yours: sudo chown -R %q %q\n' "$(id -un)" "$root/build" >&2
  fi
  exit 1
}

build() {  # preset, then options for cmake (-D…) and targets; all without one
  local preset=$1 options=() targets=() log=build/$1.log
  for each in "${@:2}"; do
    case "$each" in -*) options+=("$each") ;; *) targets+=("$each") ;; esac
  done
  mkdir -p build
  exec 9>"build/$preset.lock" || give_up
  if ! flock -n 9; then  # ./play in one terminal and ./test in the next would break each other's build
    say "Waiting for another build"
    flock 9
  fi
  say "Looking for what has changed"
  if ! cmake --preset "$preset" "${options[@]}" >"build/$preset.configure.log" 2>&1; then
    said
    grep -m1 -A20 'CMake Error' "build/$preset.configure.log" >&2 || tail -20 "build/$preset.configure.log" >&2
    give_up
  fi
  local run="cmake --build --preset $preset ${targets:+--target ${targets[*]}}"
  if [ -t 1 ]; then run="script -qefc '$run' /dev/null"; fi  # ninja tells a terminal what begins, others what has ended
  eval "$run" 2>&1 </dev/null 9>&- | in_lines | tee "$log" | follow
  if [ "${PIPESTATUS[0]}" != 0 ]; then
    first_error "$log" >&2
    echo "The build has failed; all of it is in $log" >&2
    give_up
  fi
  grep 'warning: ' "$log" >&2 || true
  exec 9>&-
}
