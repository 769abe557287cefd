#!/usr/bin/env python3
"""Fails when the build reads headers of a package that tools/packages.txt doesn't bring: a new machine would lack it."""
import re
import subprocess
import sys
from pathlib import Path

BUILD = sys.argv[1] if len(sys.argv) > 1 else "build/release"


def said(*command):
    return subprocess.run(command, capture_output=True, text=True, check=True).stdout


def headers():
    """Those of the system, as (for the benchmarks, path)."""
    found, target = set(), ""
    for line in said("ninja", "-C", BUILD, "-t", "deps").splitlines():
        if line.startswith("    /usr/"):
            found.add((target.startswith("benchmarks/"), line.strip()))
        elif line[:1].strip():
            target = line
    return {(bench, str(Path(path).resolve())) for bench, path in found}


def brought(*lists):
    """The packages in these files and what they depend on; of alternatives every one that is here."""
    needs, given = {}, {}
    for line in said("dpkg-query", "-W", "-f", "${Package}\t${Pre-Depends}, ${Depends}\t${Provides}\n").splitlines():
        name, depends, provides = line.split("\t")
        needs.setdefault(name, set()).update(re.findall(r"(?:^|[,|])\s*([a-z0-9.+-]+)", depends))
        for also in re.findall(r"(?:^|,)\s*([a-z0-9.+-]+)", provides):
            given.setdefault(also, set()).add(name)
    found, left = set(), {name for file in lists for name in Path("tools", file).read_text().split()}
    while left:
        name = left.pop()
        found.add(name)
        left |= (needs.get(name, set()) | given.get(name, set())) - found
    return found


def main():
    read = headers()
    if not read:
        print(f"{BUILD} knows of no header of the system: has it been built?")
        return True
    owner = {}
    for files in Path("/var/lib/dpkg/info").glob("*.list"):
        owner.update(dict.fromkeys(files.read_text().splitlines(), files.stem.split(":")[0]))
    missing = {}
    for bench, lists in ((False, ["packages.txt"]), (True, ["packages.txt", "packages-bench.txt"])):
        there = brought(*lists)
        for path in sorted(path for reader, path in read if reader == bench and path in owner):
            if owner[path] not in there:
                missing.setdefault(owner[path], f"{owner[path]} is not in tools/{lists[-1]}, but the build reads its {path}")
    for line in missing.values():
        print(line)
    return bool(missing)


if __name__ == "__main__":
    sys.exit(main())
