# Sourced by ./play, ./test and ./bench: installs the packages that are missing, then builds.
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
cd "$root" || exit 1

say() {  # in one line that changes; where no terminal shows it, in lines
  if [ -t 1 ]; then printf '\r\033[K%.*s' "$((${COLUMNS:-$(tput cols 2>/dev/null || echo 80)} - 1))" "$1"; else echo "$1"; fi
}
said() { if [ -t 1 ]; then printf '\r\033[K'; fi; }  # it is done: the line is free again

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

in_words() {  # a step of the build, as ninja names it
  sed -E 's|^Building C(XX)? object .*\.dir/(__/)*(.*)\.o$|Compiling \3|; s|^Linking CXX executable |Linking |' <<<"$1"
}
follow() {  # a file with the steps to come; standard input: what ninja says when one has ended
  local steps=() line total=0 next=0 tenth=0
  local -A ended=()
  mapfile -t steps < <(sed -n 's/^\[[0-9/]*\] //p' "$1")
  total=${#steps[@]}
  [ "$total" = 0 ] || say "Building, 0 of $total: $(in_words "${steps[0]}")"
  while IFS= read -r line; do
    [[ $line =~ ^\[([1-9][0-9]*)/([0-9]+)\]\ (.*) ]] || continue
    ended[${BASH_REMATCH[3]}]=1
    while [ "$next" -lt "$total" ] && [ -n "${ended[${steps[next]}]:-}" ]; do next=$((next + 1)); done  # the oldest that still runs
    [ -t 1 ] || [ $((BASH_REMATCH[1] * 10 / BASH_REMATCH[2])) -gt "$tenth" ] || continue
    tenth=$((BASH_REMATCH[1] * 10 / BASH_REMATCH[2]))
    [ "$next" = "$total" ] || say "Building, ${BASH_REMATCH[1]} of ${BASH_REMATCH[2]}: $(in_words "${steps[next]}")"
  done
  said
}
first_error() {  # of a build's log: what the first step that failed has to say, from its first error on
  awk '/^\[[0-9]+\/[0-9]+\] / && failed {exit} /^ninja: build stopped/ {exit}
       failed > 1 {all = all $0 "\n"; if (/error|Error/) found = 1; if (found && ++lines <= 12) print}
       failed == 1 {failed = 2} /^FAILED: / && !failed {failed = 1}
       /^ninja: error/ {print; found = 1}
       END {if (!found) printf "%s", all}' "$1" | head -30
}

build() {  # preset, then options for cmake (-D…) and targets; all without one
  local preset=$1 options=() targets=() log=build/$1.log
  for each in "${@:2}"; do
    case "$each" in -*) options+=("$each") ;; *) targets+=("$each") ;; esac
  done
  mkdir -p build
  exec 9>"build/$preset.lock"
  if ! flock -n 9; then  # ./play in one terminal and ./test in the next would break each other's build
    say "Waiting for another build"
    flock 9
  fi
  say "Looking for what has changed"
  if ! cmake --preset "$preset" "${options[@]}" >"build/$preset.configure.log" 2>&1; then
    said
    grep -m1 -A20 'CMake Error' "build/$preset.configure.log" >&2 || tail -20 "build/$preset.configure.log" >&2
    exit 1
  fi
  local steps=build/$preset/steps.ninja  # a copy: with its own file ninja would only look whether that is up to date
  cp "build/$preset/build.ninja" "$steps"
  ninja -C "build/$preset" -f steps.ninja -n "${targets[@]}" >"build/$preset.steps" 2>/dev/null
  cmake --build --preset "$preset" ${targets:+--target "${targets[@]}"} 2>&1 9>&- | tee "$log" | follow "build/$preset.steps"
  if [ "${PIPESTATUS[0]}" != 0 ]; then
    first_error "$log" >&2
    echo "The build has failed; all of it is in $log" >&2
    exit 1
  fi
  grep 'warning: ' "$log" >&2 || true
  exec 9>&-
}
