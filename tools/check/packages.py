#!/usr/bin/env python3
"""Fails when the build reads headers of a package that tools/packages*.txt don't bring: a new machine would lack it."""
import re
import subprocess
import sys
from pathlib import Path

BUILD = Path("build/release")


def said(*command):
    return subprocess.run(command, capture_output=True, text=True, check=True).stdout


def brought(wanted):
    """Them and what they depend on; of alternatives every one that is here."""
    needs, given = {}, {}
    for line in said("dpkg-query", "-W", "-f", "${Package}\t${Pre-Depends}, ${Depends}\t${Provides}\n").splitlines():
        name, depends, provides = line.split("\t")
        needs.setdefault(name, set()).update(re.findall(r"(?:^|[,|])\s*([a-z0-9.+-]+)", depends))
        for also in re.findall(r"(?:^|,)\s*([a-z0-9.+-]+)", provides):
            given.setdefault(also, set()).add(name)
    found, left = set(), set(wanted)
    while left:
        name = left.pop()
        found.add(name)
        left |= (needs.get(name, set()) | given.get(name, set())) - found
    return found


def main():
    headers = {str(Path(h).resolve()) for h in set(re.findall(r"^ +(/usr/\S+)", said("ninja", "-C", str(BUILD), "-t", "deps"), re.M))}
    owners = {}
    for files in Path("/var/lib/dpkg/info").glob("*.list"):
        for header in headers & set(files.read_text().splitlines()):
            owners.setdefault(files.stem.split(":")[0], header)
    there = brought(" ".join(p.read_text() for p in Path("tools").glob("packages*.txt")).split())
    missing = {name: header for name, header in owners.items() if name not in there}
    for name, header in sorted(missing.items()):
        print(f"{name} is not in tools/packages.txt, but the build reads its {header}")
    return bool(missing) or not owners


if __name__ == "__main__":
    sys.exit(main())
