"""Reads the texts of all languages and finds what is wrong with them.

assets/texts/EN.tsv is the master: table, key, text, context. The context ends with "max N", the
room for the text in characters. names.tsv has the same form and holds the players' names. KR.tsv
and the others hold table, key, text. A text that a language lacks appears in English.
"""
import re
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
TEXTS = ROOT / "assets" / "texts"
LANGUAGES = sorted(path.stem for path in TEXTS.glob("*.tsv") if path.stem.isupper() and path.stem != "EN")
LATIN = "FR DE ES PT TR IT".split()  # these may keep the players' names as they are
PLACEHOLDER = re.compile(r"\{\d+(?::[^{}]*)?\}")
LONGEST = 1.6  # a translation may need this much more room than the master's limit

faults = []


def read(name, columns):
    """The rows of a file by table and key; none when there is no such file."""
    path = TEXTS / name
    if not path.exists():
        faults.append(f"{name}: no such file")
        return {}
    rows = {}
    for number, line in enumerate(path.read_text("utf-8-sig").split("\n"), 1):
        cells = line.split("\t")  # blanks at the edges of a text belong to it
        if not line.strip() or cells[0] == "table":
            continue
        if len(cells) < columns:
            faults.append(f"{name}:{number}: {len(cells)} columns, {columns} expected")
            continue
        key = cells[0], cells[1]
        if key in rows:
            faults.append(f"{name}:{number}: {cells[1]} stands twice in {cells[0]}")
        rows[key] = cells[2:]
    return rows


def check(name, key, text, master, room):
    """One text against its English master."""
    where = f"{name}: {key[0]} {key[1]}"
    if '"' in text:
        faults.append(f"{where}: straight double quote")
    if sorted(PLACEHOLDER.findall(text)) != sorted(PLACEHOLDER.findall(master)):
        faults.append(f"{where}: placeholders differ from {master!r}")
    if re.search(r"[{}]", PLACEHOLDER.sub("", text)):
        faults.append(f"{where}: broken placeholder")
    length = len(text.replace("\\n", " "))
    if length > room:
        faults.append(f"{where}: {length} characters, room for {room:g}")


def read_all():
    """For each (table, key) its text by language."""
    master = read("EN.tsv", 4)
    names = read("names.tsv", 4)
    master.update(names)

    limits = {}
    for key, (text, context, *_) in master.items():
        limit = re.search(r"max (\d+)$", context.strip())
        if not text.strip():
            faults.append(f"EN.tsv: {key[0]} {key[1]}: empty")
        if not limit and key not in names:
            faults.append(f"EN.tsv: {key[0]} {key[1]}: no limit in the context")
        limits[key] = int(limit[1]) if limit else 40  # names tell no limit
        check("names.tsv" if key in names else "EN.tsv", key, text, text, limits[key])

    texts = {key: {"EN": row[0]} for key, row in master.items()}
    for code in LANGUAGES:
        name = f"{code}.tsv"
        rows = read(name, 3)
        for key in rows.keys() - master.keys():
            faults.append(f"{name}: {key[0]} {key[1]}: unknown to EN.tsv")
        for key, languages in texts.items():
            text = rows.get(key, [""])[0]
            if text.strip():
                check(name, key, text, languages["EN"], LONGEST * limits[key])
            elif rows and not (key in names and code in LATIN):
                faults.append(f"{name}: {key[0]} {key[1]}: missing")
            languages[code] = text if text.strip() else languages["EN"]
    return texts
