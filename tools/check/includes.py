#!/usr/bin/env python3
"""Checks who includes whom below src/: layers point one way, models include no window, headers form no circle."""
import re
import sys
from pathlib import Path

SRC = Path("src")


def layers():
    """Rank of each folder, in the order in which CMakeLists.txt names the layers; one rank for all folders of a layer."""
    ranks = {}
    for rank, line in enumerate(re.findall(r"^layer\((.*?)\)", Path("CMakeLists.txt").read_text(), re.M)):
        names = line.split()
        for folder in names[1:] or names:
            ranks[folder] = rank
    ranks["client"] = len(ranks)
    return ranks


def includes(path):
    for number, line in enumerate(path.read_text(errors="replace").splitlines(), 1):
        if m := re.match(r'\s*#\s*include\s*"([^"]+)"', line):
            yield number, m[1]


def circle(graph):
    """One circle of headers, from a depth-first walk without recursion; none when there is none."""
    done = set()
    for start in sorted(graph):
        path, todo = [], [(start, iter(graph[start]))] if start not in done else []
        while todo:
            name, rest = todo[-1]
            if len(path) < len(todo):
                path.append(name)
            following = next(rest, None)
            if following is None:
                done.add(todo.pop()[0])
                path.pop()
            elif following in path:
                return path[path.index(following):] + [following]
            elif following not in done:
                todo.append((following, iter(graph[following])))
    return None


def check():
    ranks, problems, graph = layers(), [], {}
    for path in sorted(SRC.rglob("*")):
        if path.suffix not in (".h", ".cpp"):
            continue
        name = path.relative_to(SRC).as_posix()
        folder = name.split("/")[0]
        if folder not in ranks:
            problems.append(f"src/{name}: CMakeLists.txt names no layer for {folder}/")
            continue
        found = []
        for line, other in includes(path):
            if not (SRC / other).is_file():
                problems.append(f"src/{name}:{line}: there is no src/{other}")
                continue
            found.append(other)
            if ranks.get(other.split("/")[0], -1) > ranks[folder]:
                problems.append(f"src/{name}:{line}: {folder}/ lies below {other.split('/')[0]}/ and must not include {other}")
            elif "/windows/" in other and "/windows/" not in name and folder != "client":
                problems.append(f"src/{name}:{line}: models include no window ({other})")
        if path.suffix == ".h":
            graph[name] = found
    if found := circle({h: [o for o in others if o in graph] for h, others in graph.items()}):
        problems.append("these headers include each other: " + " -> ".join(found))
    return problems


if __name__ == "__main__":
    found = check()
    print("\n".join(found))
    sys.exit(1 if found else 0)
