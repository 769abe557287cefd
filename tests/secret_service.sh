#!/bin/sh
# Runs the named test program against a keyring of its own: nothing of the user's is touched.
set -e
home=$(mktemp -d)
trap 'rm -rf "$home"' EXIT
export HOME="$home" XDG_DATA_HOME="$home" XDG_RUNTIME_DIR="$home" XDG_CONFIG_HOME="$home" PRIVATE_SECRET_SERVICE=1
dbus-run-session -- sh -c '
  printf password | gnome-keyring-daemon --unlock --components=secrets >/dev/null 2>&1
  gdbus wait --session --timeout 20 org.freedesktop.secrets  # else the bus starts a second one, which outlives the test
  exec "$0" --gtest_filter="*SecretService*"' "$1"
