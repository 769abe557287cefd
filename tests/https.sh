#!/bin/sh
# Runs the named test program beside an https server of its own, whose authority is trusted only in here.
set -e
unshare -rm true 2>/dev/null || exit 77  # not allowed here
export HTTPS_FOLDER=$(mktemp -d) no_proxy=localhost,127.0.0.1
trap 'kill $server 2>/dev/null; rm -rf "$HTTPS_FOLDER"' EXIT
cd "$HTTPS_FOLDER"
openssl req -x509 -newkey rsa:2048 -nodes -days 2 -subj /CN=localhost -addext subjectAltName=DNS:localhost -keyout key -out own 2>/dev/null
openssl s_server -accept 0 -cert own -key key -HTTP >log 2>&1 &  # on a free port: it says on which
server=$!
until HTTPS_PORT=$(sed -n 's/^ACCEPT.*://p' log) && [ "$HTTPS_PORT" ]; do
  kill -0 $server 2>/dev/null || { cat log; exit 1; }
  sleep 0.1
done
export HTTPS_PORT
cd - >/dev/null
unshare -rm sh -c 'mount --bind "$HTTPS_FOLDER/own" /etc/ssl/certs/ca-certificates.crt && exec "$0" --gtest_filter="*HttpsStaysHttps*"' "$1"
