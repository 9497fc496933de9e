#!/usr/bin/env python3
"""Checks the tables and names against what the game needs of them:   ./check.py

Prints what is wrong, one line each, and ends with 1; or says that all holds.
"""
import json, re, sys
from collections import Counter
from itertools import combinations
import tables
from data import expect, tell
from tables import FIRST_BENCH, FIRST_FIVE, FIRST_OPPONENTS, GUEST, HERE, NAMES, OUT, ROOT, ECONOMY

sys.path.append(str(ROOT / "tools" / "plays"))
from compile import compiled

LOOKS = {"TYPE_HEIGHT": (1, 3), "TYPE_WEIGHT": (1, 3), "TYPE_RACE": (1, 3), "TYPE_SKIN": (1, 3), "TYPE_HEAD": (1, 3), "TYPE_FACE": (1, 3), "TYPE_MOUSE": (0, 0),
         "TYPE_HAIR": (0, 14), "TYPE_BEARD": (0, 7), "TYPE_GLASS": (0, 4), "TYPE_TAKEOFF": (1, 9), "TYPE_LEFT_ARM": (0, 3), "TYPE_RIGHT_ARM": (0, 3),
         "TYPE_LEFT_LEG": (0, 2), "TYPE_RIGHT_LEG": (0, 2), "TYPE_SHOES": (1, 6)}
EMPTY = ["Lang", "Team", "MyTeam", "BenchSelect"]


def load(name):
    path = OUT / f"{name}.json"
    expect(path.exists(), f"{name} is missing")
    return json.loads(path.read_text())["data"] if path.exists() else []


def keyed(name, key, count=None):
    """Rows with the keys 1 to N without a gap."""
    rows = load(name)
    expect([r[key] for r in rows] == list(range(1, len(rows) + 1)), f"{name}: {key} has gaps")
    expect(rows and (count is None or len(rows) == count), f"{name}: {len(rows)} rows, wanted {count}")
    return rows


def form():
    for name, rows in tables.all_tables().items():
        expect(load(name) == rows, f"{name} is older than its input: run tables.py")
    for path in OUT.glob("*.json"):
        for n, row in enumerate(json.loads(path.read_text())["data"], 1):
            for column, cell in row.items():
                expect(isinstance(cell, (int, str)) or isinstance(cell, float) and cell % 1, f"{path.stem} row {n}: {column} is {cell!r}")
                expect('"' not in str(cell), f"{path.stem} row {n}: {column} holds a straight double quote, which the game drops")
    for name in EMPTY:
        expect(load(name) == [], f"{name} is not empty")


def people(players, plays):
    skills = sum(key[0] == "k" and key[1:].isdigit() for key in plays)
    for p in players:
        who = f"Player {p['ID']}"
        stats = [p[f"STAT_{k}"] for k in range(1, 11)]
        room = [p[f"STAT_{k}_MAX"] for k in range(1, 11)]
        expect(all(35 <= s <= 99 for s in stats) and all(5 <= r <= 25 for r in room), f"{who}: ratings {stats} or room {room} out of range")
        expect(max(s + r for s, r in zip(stats, room)) <= 120, f"{who}: grows past 120")
        expect(p["OVERALL"] == tables.overall(stats), f"{who}: overall is not that of his ratings")
        expect(1 <= p["GRADE"] <= 5 and p["POSTION"] == (1 if p["POSTION_DETAIL"] < 3 else 2 if p["POSTION_DETAIL"] < 6 else 3), f"{who}: grade or position")
        expect(1 <= p["S_SKILL"] <= skills and 45 <= p["S_SKILL_COOL"] <= 100, f"{who}: skill {p['S_SKILL']}, ready after {p['S_SKILL_COOL']}")
        expect(50 <= p["STAMINA"] <= 90 and 0 <= p["BACK_NUM"] <= 99 and p["SEASON"] > 0 and p["PRICE"] > 0, f"{who}: stamina, number, contract or price")
        expect(re.fullmatch(r"[5-7]-\d\d?", p["HEIGHT"]) and 150 <= int(p["WEIGHT"]) <= 310, f"{who}: {p['HEIGHT']}, {p['WEIGHT']} lbs")
        for column, (low, high) in LOOKS.items():
            expect(low <= p[column] <= high, f"{who}: {column} {p[column]}")
        expect(p["TYPE_FACE"] == 1 or (p["TYPE_RACE"], p["TYPE_SKIN"]) != (3, 3), f"{who}: this face has a single texture")
        expect(p["TYPE_TAKEOFF"] == 3 * p["TYPE_RACE"] - 3 + p["TYPE_FACE"], f"{who}: chest and face differ in colour")
    for place in (1, 2, 3):
        for grade in range(1, 6):
            expect(sum(p["POSTION"] == place and p["GRADE"] == grade for p in players) >= 5, f"fewer than 5 players of position {place} with {grade} stars")
    for grade in range(1, 5):
        mean = lambda g, column: sum(p[column] for p in players if p["GRADE"] == g) / sum(p["GRADE"] == g for p in players)
        expect(mean(grade, "OVERALL") + 3 < mean(grade + 1, "OVERALL") and mean(grade, "PRICE") < mean(grade + 1, "PRICE"), f"{grade + 1} stars are not better than {grade}")


def names(players):
    rows = [line.split("\t") for line in NAMES.read_text().splitlines()[1:]]
    expect([r[:2] for r in rows] == [["PlayerName_Lang", f"PLAYER_{p['ID']:03}"] for p in players], "names: not one for each player in order")
    expect(all(len(r) == 4 and r[3].startswith("male, ") for r in rows), "names: four columns, the last with gender and origin")
    expect(len({r[2] for r in rows}) == 240, "names: some twice")
    expect(all(4 < len(r[2]) <= 24 and '"' not in r[2] for r in rows), "names: longer than 24 letters, or with quotes")


def first_club(players):
    by_id = {p["ID"]: p for p in players}
    cap = next(r["starCab"] for r in json.loads((ECONOMY / "leagues.json").read_text()) if r["league"] == 6)
    picks = {t: keyed(f"PlayerSelect{t}", "PICK", 1 if t == 1 else 4) for t in (1, 2, 3, 4)}
    cards = lambda row: [row[f"P_{k}"] for k in (1, 2, 3, 4)]
    bench = sum(by_id[id]["GRADE"] for id in FIRST_BENCH)
    for card, first in enumerate(cards(picks[1][0]), 1):
        road = [[first]] + [cards(row) for row in picks[min(card + 1, 4)]]
        ids = [id for row in road for id in row]
        what = f"first picks after card {card}"
        expect(all(len({by_id[id]["POSTION"] for id in row}) == 1 for row in road), f"{what}: a row offers two positions")
        expect(sorted(by_id[row[0]]["POSTION"] for row in road) == [1, 2, 2, 3, 3], f"{what}: not one centre, two forwards, two guards")
        expect(len(set(ids)) == len(ids), f"{what}: somebody twice")
        expect(sum(max(by_id[id]["GRADE"] for id in row) for row in road) + bench <= cap, f"{what}: more than {cap} stars")
        expect(not set(ids) & set(FIRST_OPPONENTS + FIRST_BENCH), f"{what}: somebody who sits on the bench or plays for the first opponents")
        expect(GUEST in ids, f"{what}: without {GUEST}")
        looks = [(by_id[id]["TYPE_RACE"], by_id[id]["TYPE_HAIR"], by_id[id]["TYPE_BEARD"]) for id in ids + FIRST_BENCH]
        expect(len(set(looks)) == len(looks), f"{what}: two look alike")
        skills = [{by_id[id]["S_SKILL"] for id in row} for row in road]
        expect(all(not a & b for a, b in combinations(skills, 2)), f"{what}: two may have the same skill")
        expect(any(row <= {4, 5} for row in skills), f"{what}: perhaps nobody whose skill is a three")
        expect(all(len(row) > 1 for row in skills[1:]), f"{what}: a row whose four have the same skill")
    best = lambda id: max(range(1, 11), key=lambda n: by_id[id][f"STAT_{n}"])
    for table in picks.values():
        for row in table:
            expect({best(id) for id in cards(row)} == {1, 3, 6, 10}, f"first picks: {cards(row)} aren't best at 3-point, paint, athleticism and defence")
    expect([by_id[id]["POSTION"] for id in FIRST_BENCH] == [3, 3, 2, 2, 1], "first bench: guards, forwards, centre")
    expect([by_id[id]["POSTION"] for id in FIRST_OPPONENTS] == [3, 3, 2, 2, 1] * 2, "first opponents: guards, forwards, centre")
    expect(all(by_id[id]["GRADE"] < 3 for id in FIRST_OPPONENTS), "first opponents: too strong")
    mean = lambda ids: sum(by_id[id]["OVERALL"] for id in ids) / len(ids)
    offered = [id for table in picks.values() for row in table for id in cards(row)]
    expect(abs(mean(FIRST_FIVE) - mean(offered)) < 1, f"first opponents: {mean(FIRST_FIVE)} against {mean(offered):.1f}")


def tactics(offences):
    defences = keyed("TacticsDefenseTable", "KEY")
    levels = len(json.loads((ECONOMY / "tactics-levels.json").read_text()))
    for t in offences:
        expect(sum(t[f"SEQ_{k}"] for k in (1, 2, 3, 4)) == 100 and t["SEQ_1"] > 0, f"offence {t['ID']}: shares")
        expect(1 <= t["BUFF"] <= 4 and t["POS_BOUNS"] in (0, 1) and t["MAX_LV"] <= levels and 1 <= t["STEMINA_USE"] <= 4, f"offence {t['ID']}: buff, levels or stamina")
    for side in (offences, defences):
        unlock = [t["UNLOCK_LV"] for t in side]
        expect(unlock[0] == 1 and len(set(unlock)) == len(unlock), "two tactics unlocked at one level, or none at the first")
    strong, weak = Counter(), Counter()
    for t in defences:
        for count, name in ((strong, "STRONG"), (weak, "WEAK")):
            count.update(t[f"{name}_{k}"] for k in (1, 2, 3, 4) if t[f"{name}_{k}"])
        expect(not {t[f"STRONG_{k}"] for k in (1, 2, 3, 4)} & {t[f"WEAK_{k}"] for k in (1, 2, 3, 4)} - {0}, f"defence {t['KEY']}: strong and weak against the same")
    expect(set(strong) | set(weak) <= {t["ID"] for t in offences} and max(strong.values()) <= 4 and max(weak.values()) <= 4, "an offence stands in more than four lists")
    expect(set(strong) == {t["ID"] for t in offences}, "an offence that no defence stops")


def possessions(leagues):
    for r in leagues:
        expect(r["POSE_MIN"] <= r["POSE_MAX"] and r["TO_MIN"] <= r["TO_MAX"], f"league {r['LEAGUE']}: possessions")
    for r in json.loads((HERE / "measured.json").read_text()):
        planned = 2 * sum(leagues[r["league"] - 1][name] for name in ("POSE_MIN", "POSE_MAX", "TO_MIN", "TO_MAX"))
        expect(planned <= r["possessions"] <= planned + 1, f"measured.json: league {r['league']} has other matches now: run simulate.py leagues")


def lists_of_plays(offences, leagues, plays):
    most_shots, most_lost = max(r["POSE_MAX"] for r in leagues), max(r["TO_MAX"] for r in leagues)
    shows = lambda n: (plays[str(n)].get("pointType", 0) if plays[str(n)].get("shotPlayerNumber") else None)
    used = set()
    expect({t["FAMILY"] for t in offences} <= set(range(1, 7)), "an offence of a family that families.txt does not have")
    for family in range(1, 7):
        draw = [t for t in offences if t["FAMILY"] == family]
        rows = load(f"TacticsList{family}")
        for seq, wanted in enumerate((0, 1, 2, 2, None), 1):
            part = [r for r in rows if r["SEQ"] == seq]
            ids, what = [r["P_KEY"] for r in part], f"family {family}, list {seq}"
            expect([r["P_NUM"] for r in part] == list(range(1, len(part) + 1)), f"{what}: gaps")
            expect(len(set(ids)) == len(ids) and all(shows(n) == wanted for n in ids), f"{what}: a play twice, or of another kind")
            most = most_lost if seq == 5 else max((round(t[f"SEQ_{seq}"] * most_shots / 100) + 2 for t in draw), default=0)
            expect(len(ids) >= max(most, 8 if seq == 5 else 15), f"{what}: {len(ids)} plays")
            used |= set(ids) if draw else set()
    travelling = {154, 155, 156, 197}  # nobody can see why the others get the ball then
    unseen = {int(key) for key in plays if key.isdigit()} - {128, 129} - travelling - used
    expect(not unseen, f"plays that nobody ever sees: {sorted(unseen)}")
    for t in offences:
        rows = keyed(f"TacticsPlayer{t['ID']}", "KEY", 5)
        expect(all(r[f"RATE_{k}"] >= 1 for r in rows for k in (1, 2, 3)), f"offence {t['ID']}: a weight of 0 can hang the draw")
        expect(all(a[f"RATE_{k}"] >= b[f"RATE_{k}"] for a, b in zip(rows, rows[1:]) for k in (1, 2, 3)), f"offence {t['ID']}: somebody gets the ball more often than the man before him in the order of play")


def match():
    rows = keyed("ReboundTable", "PLAYER", 5)
    expect(all(r["POINT_O_REB_MIN"] <= r["POINT_O_REB_MAX"] for r in rows) and 0.8 <= sum(r["POINT_O_REB_MIN"] + r["POINT_O_REB_MAX"] for r in rows) / 2 <= 1, "rebounds of a miss")
    keyed("AssistTable", "POSITION", 3)
    keyed("TeamUniform", "ID", 30)
    for name in ("Shot3Point", "Shot2Point", "ShotPaintZone", "ShotFreeThrow"):
        rates = [r["POS_MAX"] for r in load(name)]
        expect([r["STAT_POINT"] for r in load(name)] == list(range(151)) and rates == sorted(rates) and 0 < rates[0] and rates[-1] < 1000, f"{name}: not a rising chance for every rating from 0 to 150")


def growth():
    levels, ranks = keyed("PlayerLevel", "LEVEL_HIDEN"), keyed("PlayerRank", "RANK_LV")
    for name in ("COST", "INCOME"):
        expect(all(0 < r[f"{name}_{g}"] <= r[f"{name}_{g + 1}"] for r in levels for g in range(1, 5)), f"PlayerLevel: {name} falls with the stars")
        expect(all(a[f"{name}_{g}"] <= b[f"{name}_{g}"] for a, b in zip(levels, levels[1:]) for g in range(1, 6)), f"PlayerLevel: {name} falls with the level")
    expect(all(r["RANK_ID"] == 1 + (r["RANK_LV"] - 1) // 10 for r in ranks), "PlayerRank: ten rows to a rank")
    most = max(r["LEVEL_EXP"] for r in levels)
    expect(all(r["RANK_LV_STACK"] >= most and r["RANK_LV_STACK"] % most == 0 for r in ranks), "PlayerRank: a row is not full after whole levels")
    top = ranks[-1]["RANK_ID"]                                    # who has reached it grows no more
    expect(len(levels) > sum(r["RANK_LV_STACK"] for r in ranks if r["RANK_ID"] < top) // most, "PlayerLevel: ends before the last rank")


def main():
    form()
    players, plays = keyed("Player", "ID", 240), compiled()
    people(players, plays)
    names(players)
    first_club(players)
    offences, leagues = keyed("TacticsOffenseTable", "ID", 10), keyed("LeaguePosetion", "LEAGUE", 6)
    tactics(offences)
    possessions(leagues)
    lists_of_plays(offences, leagues, plays)
    match()
    growth()
    tell()


if __name__ == "__main__":
    main()
