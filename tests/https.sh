#!/bin/sh
# Runs the named test program beside an https server of its own, whose authority is trusted only in here.
set -e
unshare -rm true 2>/dev/null || exit 0  # not allowed here
export HTTPS_FOLDER=$(mktemp -d) HTTPS_PORT=$((20000 + $$ % 20000))
trap 'kill $server 2>/dev/null; rm -rf "$HTTPS_FOLDER"' EXIT
cd "$HTTPS_FOLDER"
openssl req -x509 -newkey rsa:2048 -nodes -days 2 -subj /CN=localhost -addext subjectAltName=DNS:localhost -keyout key -out own 2>/dev/null
openssl s_server -accept "$HTTPS_PORT" -cert own -key key -HTTP >log 2>&1 &
server=$!
for i in 1 2 3 4 5 6 7 8 9 10; do grep -q ACCEPT log && break; sleep 0.2; done
cd - >/dev/null
unshare -rm sh -c 'mount --bind "$HTTPS_FOLDER/own" /etc/ssl/certs/ca-certificates.crt && exec "$0" --gtest_filter="*HttpsStaysHttps*"' "$1"
