#!/usr/bin/env bash
# The program itself, driven from outside: from the logo to the last scene there is, against the realm. program.sh GAME REALM CONTENT
set -u
home=$(mktemp -d)
trap 'kill "$REALM_PID" 2>/dev/null; rm -rf "$home"' EXIT
coproc REALM { exec "$2" --with-client --pace 100 "$3" 2>"$home/realm"; }
read -r address <&"${REALM[0]}" || exit 1
export HOME=$home XDG_CONFIG_HOME=$home/config XDG_DATA_HOME=$home/data XDG_CACHE_HOME=$home/cache
drive() {  # fails when an answer is not "ok"
  timeout 100 "$game" --drive --headless --account-service "$address" >"$home/answers" 2>"$home/log"
  local status=$? said
  said=$(grep -vx ok "$home/answers")
  [ $status = 0 ] && [ -z "$said" ] && [ "$(grep -cx ok "$home/answers")" -gt 0 ] && return
  printf 'ended with %s after %s commands: %s\n' "$status" "$(grep -cx ok "$home/answers")" "$said"
  cat -n "$home/answers"; tail -n 20 "$home/log"
  exit 1
}
game=$1
drive < <(printf 'see Yes\nclick Yes\n'; cat "$(dirname "$0")/../tools/into-world.txt"; cat <<'SAY'
reach 124.5 130.5
hold Up 4
reach 115.3 140.1
SAY
)
drive <<'SAY'
see loginWindow
SAY
# Somebody new: hears where to go, fights until level 10, wears what a beast has left, learns a skill.
rm -rf "$home"/{config,data,cache}
drive <<'SAY'
see Yes
click Yes
see loginWindow
type usernameInput reeve
type loginWindow/body/o/passwordInput thornwater
key Return
see 1 Thornwater
click 1 Thornwater
wait 0.2
click Connect
see Characters
click New character
see nameInput
type nameInput Sorrel
click Create
see Characters
click Sorrel
wait 0.2
click Play
see Go east through the gate
click openMap
see Hare Meadow
click Hare Meadow
wait 0.2
click travel
see startButton
click startButton
see You reached level 1
click stopButton
click showButton
see openBag
click openBag
see slotsContainer/2/iconGraphic
click slotsContainer/2
see buttonsParent/1
click buttonsParent/1
gone slotsContainer/2/iconGraphic
click openMap
see Hare Meadow
wait 0.2
click travel
reach 124.5 130.5
wait 1
click Mistress Quern
see Loose Wicks
click Loose Wicks
wait 0.2
click skillLearnButton
gone Loose Wicks
SAY
! grep -A5 'the client reports' "$home/realm"
