#!/usr/bin/env python3
"""Makes the game's language tables from assets/texts:   build.py FOLDER

One JSON file a table, one row a text, one column a language. Faults do not stop it: check.py tells them.
"""
import json
import re
import sys
from pathlib import Path

from texts import read_all

EMPTY_TABLES = ["TeamName_Lang"]  # the game loads them, though no text stands in them
FILE_NAMES = {"Setting_Lang": "Option_Lang"}  # the only table whose file is called otherwise

tables = {table: [] for table in EMPTY_TABLES}
for (table, key), languages in sorted(read_all().items()):
    if "FR" in languages:  # French has a blank before these signs, but no line may begin with one
        languages["FR"] = re.sub(" (?=[:;!?»])", "\u00a0", languages["FR"])
    tables.setdefault(table, []).append({"NAME": key} | languages)

out = Path(sys.argv[1])
out.mkdir(parents=True, exist_ok=True)
for table, rows in tables.items():
    lines = ",".join("\n" + json.dumps(row, ensure_ascii=False, separators=(",", ":")) for row in rows)
    (out / f"{FILE_NAMES.get(table, table)}.json").write_text(f'{{"data":[{lines}\n]}}\n', "utf-8")
