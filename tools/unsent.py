#!/usr/bin/env python3
"""Lists which opcodes of the game servers the client handles although the local realm never sends them, with the files that
handle them. Run it from the project's root; content/realm/unsent.tsv explains what stays unsent, and --unexplained leaves that out."""
import re
import sys
from pathlib import Path

EXPLAINED = Path("content/realm/unsent.tsv")


def names():
    text = Path("src/net/packet_code.h").read_text()
    return {name: int(number) for name, number in re.findall(r"\b([A-Z][A-Z0-9_]+) = (\d+)", text[text.index("(PacketCode,"):])}


def handled(codes):
    """Opcode → files that name it other than to send it: as a row of PACKETS, in RegisterCallback, or in a table of those."""
    found = {}
    for path in sorted(Path("src").rglob("*")):
        if path.suffix not in (".h", ".cpp") or path.name in ("packet_code.h", "packet_receiver.cpp"):
            continue
        text = re.sub(r"//.*", "", path.read_text())
        text = re.sub(r"\b(OutPacket(\s+\w+)?|SendSimple)\(\s*(PacketCode::)?\w+", "", text)
        named = r"\b([A-Z][A-Z0-9_]+)\b" if re.search(r"using enum PacketCode;|^PACKETS\(", text, re.M) else r"\bPacketCode::(\w+)"
        for name in set(re.findall(named, text)) & codes.keys():
            found.setdefault(name, []).append(path.relative_to("src").as_posix())
    return found


def sent(codes):
    """What the realm names other than as a trigger."""
    text = "\n".join(re.sub(r"//.*", "", p.read_text()) for p in Path("realm").glob("*.cpp"))
    text = re.sub(r"\bon\(\s*\w+", "", text)
    for script in Path("content/realm").rglob("*.txt"):
        text += "\n".join(["", *re.findall(r"\b(?:send|tell \w+) (\w+)", script.read_text())])
    return set(re.findall(r"[A-Z][A-Z0-9_]+", text)) & codes.keys()


def main():
    codes = names()
    reasons = {}
    if EXPLAINED.exists():
        rows = (line.split("\t", 1) for line in EXPLAINED.read_text().splitlines() if line and not line.startswith("//"))
        reasons = dict(rows)
    clients, realms = handled(codes), sent(codes)
    unsent = sorted(clients.keys() - realms, key=codes.get)
    if "--unexplained" in sys.argv:
        unsent = [name for name in unsent if name not in reasons]
    for name in unsent:
        print(f"{codes[name]:4} {name:40} {reasons.get(name) or ', '.join(clients[name])}")
    print(f"{len(unsent)} of {len(clients)} that the client handles")


main()
