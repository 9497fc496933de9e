#!/usr/bin/env python3
"""Names each include that points up, or from one feature's header to another feature.

The floors are those of docs/architecture.md, the lowest first.
"""
import re
import sys
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
FEATURES = "team shop competitions minigames match_screens".split()
FLOORS = [["core"], ["records"], ["api", "court_player"], ["match"], ["lobby"], ["people"], FEATURES,
          ["home", "onboarding"], ["main", "developer"]]
FLOOR = {folder: number for number, floor in enumerate(FLOORS) for folder in floor}


def faults(path):
    folder = path.parent.name
    for number, line in enumerate(path.read_text().splitlines(), 1):
        used = re.match(r'#include "game/(\w+)/', line)
        if not used:
            continue
        above = path.is_relative_to(ROOT / "engine") or FLOOR[used[1]] > FLOOR[folder]
        beside = path.suffix == ".h" and folder in FEATURES and used[1] in FEATURES and used[1] != folder
        if above or beside:
            yield f"{path.relative_to(ROOT)}:{number}: {folder} {'stands below' if above else 'must not know'} {used[1]}"


sources = sorted([*ROOT.glob("engine/*/*.[ch]*"), *ROOT.glob("game/*/*.[ch]*")])
sys.exit("\n".join(fault for path in sources for fault in faults(path)) or None)
