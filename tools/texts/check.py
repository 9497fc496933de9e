#!/usr/bin/env python3
"""Checks the texts:   check.py

Lists what is missing, too long or broken in a language, and every text that the code or a screen asks for by its full
name though there is none. With faults the exit code is 1.
"""
import re
import sys

from texts import LANGUAGES, ROOT, faults, read_all

texts = read_all()

# A key that goes on, with a + or a {n}, is put together at run time; NAME is the column that tables are loaded by.
IN_CODE = re.compile(r'"(\w+_Lang)",\s*"(?!NAME")(\w+)"\s*[,)]')
IN_SCREENS = re.compile(r'\b([A-Z]\w*_Lang)\.(\w+)\b(?!\{)')
for pattern, paths in (IN_CODE, ROOT.glob("game/**/*.cpp")), (IN_SCREENS, ROOT.glob("assets/s*/**/*.xml")):
    for path in sorted(paths):
        for number, line in enumerate(path.read_text("utf-8").split("\n"), 1):
            for key in pattern.findall(line):
                if key not in texts:
                    faults.append(f"{path.relative_to(ROOT)}:{number}: no text {key[1]} in {key[0]}")

# The last one, with which a player is locked out, has a popup of its own.
for name, code in re.findall(r"(\w+) = (\d+)", (ROOT / "game/core/ErrorCode.h").read_text().split("}")[0])[:-1]:
    if ("OS_error_Lang", code) not in texts:
        faults.append(f"game/core/ErrorCode.h: no text {code} in OS_error_Lang, for {name}")

print("\n".join(faults) or f"{len(texts)} texts in {len(LANGUAGES) + 1} languages, no faults")
sys.exit(bool(faults))
