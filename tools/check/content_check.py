#!/usr/bin/env python3
"""Checks content/database: columns and their types, keys, references, translations. Prints every fault as file:line and ends with 1 if
there is one."""
import re, sys
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2] / 'content/database'
RANGE = {'u8': (0, 255), 'u16': (0, 65535), 'i16': (-32768, 32767), 'i32': (-2**31, 2**31 - 1)}
SAME = 'the same in every language'  # ends the note of a text that is not translated
faults = []

# The first line of a table says what is in it: // key 2, columns i32 i32 i32:text
# A column: type[:reference][*count]; N = number of classes; {…} repeats to the end of the row.
# 'item' is two cells, group and index; 'b' is 0 or 1; 's' any text, 'f' a number. A key is the number of leading cells that must be unique.
BARE = {  # read line by line: no remarks, no line feed at the end
    'MonsterModel': (1, 'u16:Monster u16'),
    'MonsterScale': (1, 'u16:Monster f'),
    'MonsterEffect': (0, 'u16:Monster i32 s i32*3'),
}
EXCELLENT_ARGS = {(1, 4): 2, (1, 5): 2, (7, 4): 2, (7, 5): 3, (8, 1): 2}   # family, option; all others have one


def fault(where, line, what):
    faults.append(f'{where}:{line}: {what}')


def read(path):
    data = path.read_bytes()
    if b'\r' in data: fault(path.name, 1, 'carriage return')
    return data.decode('utf-8').split('\n')


def read_texts():
    """One map from id to text for each file; the general texts, Text, become 'text'. And those that stay as they are, by their notes."""
    texts, names = {}, set()
    for path in sorted((ROOT / 'texts').glob('*.tsv')):
        own = set()
        for n, line in enumerate(read(path), 1):
            if not line: continue
            cells = line.split('\t')
            if len(cells) != 4 or not re.fullmatch(r'-?\d+', cells[0]):
                fault(path.name, n, 'needs id, number of arguments, text, note'); continue
            if cells[0] in own: fault(path.name, n, f'id {cells[0]} twice')
            elif path.stem == 'Text' and own and int(cells[0]) < last:
                fault(path.name, n, f'id {cells[0]} stands behind {last}: in order one sees which are free')
            own.add(cells[0])
            last = int(cells[0])
            if not cells[2].strip(): fault(path.name, n, 'empty text')
            if cells[1] != str(len(places(cells[2]))): fault(path.name, n, 'number of arguments does not fit the text')
            kind = 'text' if path.stem == 'Text' else path.stem
            texts.setdefault(kind, {})[int(cells[0])] = cells[2]
            if cells[3].endswith(SAME): names.add((kind, int(cells[0])))
    return texts, names


def places(text): return set(re.findall(r'\{(\d+)', text))


def check_translations(texts, names):
    """content/database_LANGUAGE/texts: rows of id and text, with the places of the English text. A file that is there has all of them."""
    for path in sorted(ROOT.parent.glob('database_*/texts/*.tsv')):
        name = f'{path.parents[1].name}/{path.name}'
        kind, own = 'text' if path.stem == 'Text' else path.stem, set()
        english = texts.get(kind, {})
        for n, line in enumerate(read(path), 1):
            if not line: continue
            cells = line.split('\t')
            if len(cells) != 2 or not re.fullmatch(r'-?\d+', cells[0]) or not cells[1].strip():
                fault(name, n, 'needs id and text'); continue
            if cells[0] in own: fault(name, n, f'id {cells[0]} twice')
            own.add(cells[0])
            if int(cells[0]) not in english: fault(name, n, f'no English text {cells[0]}')
            elif places(cells[1]) != places(english[int(cells[0])]): fault(name, n, 'not the places of the English text')
        for i in english:
            if str(i) not in own and (kind, i) not in names: fault(name, n, f'text {i} is missing: {english[i]!r}')


def columns(schema, count, classes):
    """The type of each cell of a row with this many cells, or None if the number does not fit."""
    schema = schema.replace('*N', f'*{classes}')
    head, _, tail = schema.partition('{')

    def expand(part):
        out = []
        for token in part.split():
            kind, _, times = token.partition('*')
            out += (['u8:item', 'u16'] if kind == 'item' else [kind]) * int(times or 1)
        return out
    fixed, group = expand(head), expand(tail.rstrip('}'))
    rest = count - len(fixed)
    if rest < 0 or (rest and not group) or (group and rest % len(group)): return None
    return fixed + group * (rest // len(group) if group else 0)


def check_pictures(items, models, skills):
    """Everything has a picture, and what lies side by side in a bag or on an action bar is told apart by it."""
    drawn = {}
    for kind in ('item', 'skill'):
        for n, line in enumerate((ROOT.parent / f'{kind}-icons.txt').read_text().splitlines(), 1):
            word, *rest = line.split() or ['']
            if word in ('Sprite', 'Drawing'): drawn[rest[0]] = ' '.join(rest[1:]), f'{kind}-icons.txt', n
    seen = {}
    def told_apart(group, name):
        picture, where, n = drawn[name]
        if seen.setdefault((group, picture), name) != name: fault(where, n, f'{name} looks like {seen[group, picture]}')
    for n, r in models: fault('ItemModel', n, f'item {r[0]} {r[1]} looks like {r[2]} {r[3]}')
    for n, r in items:
        if (name := f'Item_{r[0]}_{r[1]}') in drawn: told_apart('item', name)
        else: fault('Item', n, f'item {r[0]} {r[1]} has no picture in item-icons.txt')
    for n, r in skills:
        if r[16] != '0': continue  # improves another one and has its picture
        if r[0] not in drawn: fault('Skill', n, f'skill {r[0]} has no picture in skill-icons.txt'); continue
        for number, step in enumerate(r[21:35]):
            if step != '0': told_apart(number, r[0])
    shown = re.findall(r'\d+', ' '.join(re.findall(r'skills="(.+?)"', (ROOT.parent / 'showcase/showcase-skills.xml').read_text())))
    for n, r in skills:
        if r[0] not in shown and (ROOT.parent / f'skills/Skill_{r[0]}.xml').exists():
            fault('Skill', n, f'skill {r[0]} is not in showcase/showcase-skills.xml')


def main():
    texts, names = read_texts()
    check_translations(texts, names)
    rows, tables = {}, {}
    for path in sorted((ROOT / 'tables').iterdir()):
        name, lines = path.stem, read(path)
        said = re.fullmatch(r'// key (\d), columns (.+)', lines[0])
        if name not in BARE and not said: fault(path.name, 1, 'must say "// key …, columns …"'); rows[name] = []; continue
        tables[name] = BARE.get(name) or (int(said[1]), said[2])
        if name in BARE:
            if not lines[-1]: fault(path.name, len(lines), 'must not end with a line feed')
            rows[name] = [(n, l.split('\t')) for n, l in enumerate(lines, 1) if l]
        else:
            rows[name] = [(n, l.split('\t')) for n, l in enumerate(lines, 1) if l and not l.startswith(('//', '#'))]

    def keys(name, *cells):
        return {tuple(r[c] for c in cells) if len(cells) > 1 else r[cells[0]] for _, r in rows[name] if len(r) > max(cells)}
    item = keys('Item', 0, 1)
    formulas, skills, buffs = keys('FormulaData', 0, 1), keys('Skill', 0), keys('Buff', 0)
    known = {'class': keys('Character', 0), 'colour': keys('ColorPallete', 0), 'skill': skills, 'skill0': skills | {'0'}, 'skill?': skills | {'-1'},
             'buff0': buffs | {'0'}, 'set': keys('ItemSetOption', 0) | {'0'}, 'earring': keys('ItemEarringOptionValue', 0),
             'setoption': {str(i) for i in texts.get('ItemSetOptionText', ())} | {'-1'},
             'formula3': {i for t, i in formulas if t == '3'} | {'0'}, 'formula8': {i for t, i in formulas if t == '8'}}
    for kind, entries in texts.items(): known[kind] = {str(i) for i in entries}
    known['ItemName?'] = known.get('ItemName', set()) | {'-1'}
    if 'ItemToolTipText' not in known and 'item-tooltip' in known: known['ItemToolTipText'] = known['item-tooltip']

    for name, (key, schema) in tables.items():
        seen = set()
        for n, cells in rows[name]:
            types = columns(schema, len(cells), len(rows['Character']))
            if types is None: fault(name, n, f'{len(cells)} cells do not fit'); continue
            if key and tuple(cells[:key]) in seen: fault(name, n, f'key {" ".join(cells[:key])} twice')
            seen.add(tuple(cells[:key]))
            for c, (cell, kind) in enumerate(zip(cells, types)):
                kind, _, ref = kind.partition(':')
                if kind == 's':
                    if not cell: fault(name, n, f'cell {c + 1} is empty')
                elif kind == 'f':
                    if not re.fullmatch(r'-?\d+(\.\d+)?', cell): fault(name, n, f'cell {c + 1}: {cell!r} is no number')
                elif kind == 'b':
                    if cell not in ('0', '1'): fault(name, n, f'cell {c + 1}: {cell!r} is neither 0 nor 1')
                elif not re.fullmatch(r'-?\d+', cell) or not RANGE[kind][0] <= int(cell) <= RANGE[kind][1]:
                    fault(name, n, f'cell {c + 1}: {cell!r} is no {kind}')
                if ref == 'item':
                    if (cell, cells[c + 1]) not in item: fault(name, n, f'no item {cell} {cells[c + 1]}')
                elif ref and ref in known and cell not in known[ref]: fault(name, n, f'cell {c + 1}: no {ref} {cell}')
                elif ref and ref not in known and ref != 'ItemToolTipText': fault(name, n, f'no texts {ref}')

    # what the types alone do not say
    for n, r in rows['Item']:
        if str(int(r[0]) * 512 + int(r[1])) not in known['ItemName']: fault('Item', n, f'item {r[0]} {r[1]} has no name')
        if int(r[3]) > 15 or int(r[3]) < -1: fault('Item', n, f'slot {r[3]}')
    for i in texts.get('ItemName', ()):
        if (str(i // 512), str(i % 512)) not in item: fault('ItemName', 1, f'{i} names no item')
    for n, r in rows['Buff']:
        if r[1:3] != ['127', '511'] and (r[1], r[2]) not in item: fault('Buff', n, f'no item {r[1]} {r[2]}')
        if int(r[0]) not in texts.get('BuffDescription', {}): fault('Buff', n, f'buff {r[0]} has no description in texts/BuffDescription.tsv')
    for n, r in rows['Skill']:
        if int(r[0]) not in texts.get('SkillToolTip', {}): fault('Skill', n, f'skill {r[0]} has no description in texts/SkillToolTip.tsv')
    for n, r in rows['ItemExcellent']:
        t = texts['ItemExcellentToolTip'].get(int(r[0]), '')
        if len(places(t)) != EXCELLENT_ARGS.get((int(r[1]), int(r[2])), 1): fault('ItemExcellent', n, 'text has a wrong number of arguments')
    slots = keys('SkillTreeMajestic', 0, 2, 1)
    for n, r in rows['SkillTreeMajestic']:
        for q in r[9:19:2]:
            if q != '-1' and (r[0], r[2], q) not in slots: fault('SkillTreeMajestic', n, f'links to slot {q}, which is empty')
    names = '|'.join('sqrt abs ln floor ceiling round sin cos tan asin acos atan atan2 min max rnd PI e'.split())
    for n, r in rows['FormulaData']:
        t = r[2].replace('{0}', '7')
        if not re.fullmatch(rf'(?:\d+(?:\.\d+)?|[-+*/^(),]|{names})+', t) or t.count('(') != t.count(')') or re.search(r'[*^]-|\(\)', t):
            fault('FormulaData', n, f'{r[2]!r} can not be reckoned')
    check_pictures(rows['Item'], rows['ItemModel'], rows['Skill'])
    print('\n'.join(faults) or f'{len(tables)} tables with {sum(map(len, rows.values()))} rows and {sum(map(len, texts.values()))} texts fit together')
    return 1 if faults else 0


if __name__ == '__main__':
    sys.exit(main())
