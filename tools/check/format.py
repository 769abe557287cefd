#!/usr/bin/env python3
"""Fails on code that clang-format would write differently, and says how to mend it."""
import re
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

PROGRAM = "clang-format-19"
FOLDERS = ("src", "realm", "tools", "tests", "benchmarks")
AT_ONCE = 40  # files a process


def different(files):
    found = subprocess.run([PROGRAM, "--dry-run", *files], capture_output=True, text=True).stderr
    return {m[1] for m in re.finditer(r"^(\S+?):\d+:\d+: warning", found, re.M)}


def main():
    files = [str(p) for folder in FOLDERS for p in sorted(Path(folder).rglob("*")) if p.suffix in (".h", ".cpp")]
    with ThreadPoolExecutor(4) as pool:
        wrong = sorted(set().union(*pool.map(different, (files[i:i + AT_ONCE] for i in range(0, len(files), AT_ONCE)))))
    if wrong:
        print("differently formatted; mend it with:\n" + PROGRAM + " -i " + " ".join(wrong))
    return bool(wrong)


if __name__ == "__main__":
    sys.exit(main())
