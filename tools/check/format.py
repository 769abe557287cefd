#!/usr/bin/env python3
"""Fails on code that clang-format would write differently, and says how to mend it."""
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

PROGRAM = "clang-format-16"
FOLDERS = ("src", "realm", "tools", "tests", "benchmarks")


def differs(path):
    return subprocess.run([PROGRAM, "--dry-run", "-Werror", path], capture_output=True).returncode != 0


def main():
    files = [str(p) for folder in FOLDERS for p in sorted(Path(folder).rglob("*")) if p.suffix in (".h", ".cpp")]
    with ThreadPoolExecutor(4) as pool:
        wrong = [f for f, bad in zip(files, pool.map(differs, files)) if bad]
    if wrong:
        print("differently formatted; mend it with:\n" + PROGRAM + " -i " + " ".join(wrong))
    return bool(wrong)


if __name__ == "__main__":
    sys.exit(main())
