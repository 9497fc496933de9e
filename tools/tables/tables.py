#!/usr/bin/env python3
"""Makes the game's data tables and the players' names from the small files in input/:   ./tables.py

Each becomes assets/tables/NAME.json, one row a line, with the columns that the game reads. Everything about a player that
input/people.tsv does not say follows from his number by the rules below, so the same input always gives the same players.
PlayerLevel and PlayerRank stand there too, but come from tools/economy, as all prices do.
"""
import json, random, struct
from pathlib import Path

HERE = Path(__file__).resolve().parent
ROOT = HERE.parents[1]
OUT, NAMES = ROOT / "assets" / "tables", ROOT / "assets" / "texts" / "names.tsv"
ECONOMY = ROOT / "server" / "data"

RATINGS = "three mid paint free dribble athletic strength technique sense defence".split()
# The first number of each position, and how many stars its players have: this row repeats.
# The tutorial's opponents (29, 30, 105 to 108, 183 to 186) fall on one and two stars.
FIRST = {"centre": 1, "forward": 49, "guard": 145}
POSTION = {"centre": 1, "forward": 2, "guard": 3}
STARS = [5, 4, 3, 3, 1, 1, 5, 3, 2, 2, 1, 1, 4, 3, 1, 1, 2, 2, 4, 5, 3, 2, 4, 2]
LAST = 240
GUEST = 154                                              # a guard of every first pick: with him in the line-up the first opponents are weaker
FIRST_BENCH = [208, 227, 112, 87, 16]                    # of a new club: the best with one star, guards, forwards, centre
FIRST_OPPONENTS = [183, 184, 106, 107, 29, 185, 186, 105, 108, 30]


# ---------------------------------------------------------------- reading

def number(word):
    for kind in (int, float):
        try:
            return kind(word)
        except ValueError:
            pass
    return word


def rows_of(lines):
    """Rows under a line of column names; the last column may hold several words."""
    lines = iter(lines)
    names = next(lines).split()
    return [dict(zip(names, map(number, line.split(None, len(names) - 1)))) for line in lines]


def lines(name):
    plain = (line.split("#")[0].rstrip() for line in (HERE / "input" / name).read_text().splitlines())
    return [line for line in plain if line]


def sections(name):
    found = {}
    for line in lines(name):
        if line.startswith("["):
            found[line.strip("[]")] = part = []
        else:
            part.append(line)
    return found


def people():
    head, *rest = (HERE / "input" / "people.tsv").read_text().splitlines()
    return [dict(zip(head.split("\t"), map(number, line.split("\t")))) for line in rest]


GRADES = {row["grade"]: row for row in rows_of(lines("grades.txt"))}
KINDS = {row["kind"]: row for row in rows_of(lines("kinds.txt"))}
TACTICS = {name: rows_of(part) for name, part in sections("tactics.txt").items()}
MATCH = {name: rows_of(part) for name, part in sections("match.txt").items()}


def numbers(text):
    """'1-3 7' is 1, 2, 3, 7."""
    found = []
    for word in str(text).replace(",", " ").split():
        a, _, b = word.partition("-")
        found += range(int(a), int(b or a) + 1)
    return found


# ---------------------------------------------------------------- players

def position(id):
    return max((first, name) for name, first in FIRST.items() if first <= id)[1]


def stars(id):
    return STARS[(id - FIRST[position(id)]) % len(STARS)]


def overall(ratings):
    """As the game rounds: in single precision, ties to even."""
    single = lambda x: struct.unpack("f", struct.pack("f", x))[0]
    return round(single(single(sum(ratings)) / single(10))) + 5


def cast():
    """Kind and form: within a position and a grade the kinds take turns, and form is spread evenly from -1 to 1."""
    roles = {}
    for place in FIRST:
        kinds = [k for k, row in KINDS.items() if place == ("centre" if row["place"] < 3 else "forward" if row["place"] < 6 else "guard")]
        for grade in GRADES:
            ids = [id for id in range(1, LAST + 1) if position(id) == place and stars(id) == grade]
            for n, id in enumerate(ids):
                roles[id] = kinds[(n + grade) % len(kinds)], 2 * (n * 7 % len(ids)) / (len(ids) - 1) - 1
    return roles


def player(person, kind, form):
    id = person["id"]
    grade, kind, dice = GRADES[stars(id)], KINDS[kind], random.Random(id)
    ratings, room = strengths(grade, kind, form, dice)
    inches = kind["inches"] + round(dice.uniform(-2.4, 2.4))
    build = kind["build"] + dice.uniform(-1.4, 1.4)
    skills = str(kind["skills"]).split()
    skill = int(skills[id % len(skills)])
    price = 1 + form / 4

    row = {"ID": id, "SEASON": grade["seasons"], "HEIGHT": f"{inches // 12}-{inches % 12}", "WEIGHT": str(round(build * inches ** 2 / 703)),
           "GRADE": grade["grade"], "POSTION_DETAIL": kind["place"], "POSTION": POSTION[position(id)],
           "S_SKILL": skill, "S_SKILL_COOL": grade["cool"] + (12 if skill in (4, 5) else 0), "OVERALL": overall(ratings)}
    for n, (value, more) in enumerate(zip(ratings, room), 1):
        row[f"STAT_{n}"], row[f"STAT_{n}_MAX"] = value, more
    row |= {"STAMINA": kind["stamina"] + grade["stamina"], "GET_COIN": 0, "RANK": 1, "MAX_RANK": 10,
            "GEM_RETIRE": round(grade["retire_gems"] * price), "DOLLAR_RETIRE": round(grade["retire_dollars"] * price, -2),
            "PRICE": round(grade["sale"] * price, -1), "BACK_NUM": id * 37 % 100,
            "TYPE_HEIGHT": 1 if inches < 77 else 2 if inches < 82 else 3, "TYPE_WEIGHT": 1 if build < 24.2 else 2 if build < 26.2 else 3}
    row |= looks(person, dice)
    return {name: int(value) if isinstance(value, float) else value for name, value in row.items()}


def strengths(grade, kind, form, dice):
    """Ratings: the grade's mean, the kind's shape, his form, and a personal touch that changes nothing in sum, less of it
    for defence, which decides more than any other rating. Room to grow: most where he is good already; who starts low
    within his grade has more of it."""
    touch = [dice.uniform(-5, 5) * (.6 if r == "defence" else 1) for r in RATINGS]
    mean = grade["mean"] + form * grade["form"]
    ratings = [max(36, round(mean + kind[r] + t - sum(touch) / 10)) for r, t in zip(RATINGS, touch)]
    room = [max(5, min(25, round(grade["room"] - 2 * form + kind[r] / 4 + dice.uniform(-2, 2)))) for r in RATINGS]
    return ratings, room


def looks(person, dice):
    pick = lambda options: options[int(dice.random() * len(options))]
    id, race, tone = person["id"], person["race"], person["tone"]
    face = 1 + id % 3 if race < 3 or tone == 1 else 1 + id % 2       # face 3 of race 3 has a single texture of its own
    hair = pick({1: [0, 1, 1, 2, 3, 4, 6, 6, 8, 9, 9, 11, 14, 14], 2: [0, 1, 2, 2, 5, 5, 7, 10, 10, 12, 13, 13, 14], 3: [1, 2, 2, 5, 5, 7, 10, 10, 12, 13]}[race])
    beard = pick({1: [0, 0, 0, 0, 1, 1, 1, 2, 3, 5, 5, 6], 2: [0, 0, 0, 0, 0, 1, 1, 2, 3, 4, 6, 7], 3: [0, 0, 0, 0, 0, 0, 0, 1, 2, 4, 6]}[race])
    glasses = 1 + id // 17 % 4 if id % 17 == 0 else 0
    arm, leg = pick([0, 0, 0, 1, 2, 3]), pick([0, 0, 0, 0, 1, 2])
    both_arms, left = dice.random() < .25, dice.random() < .5
    both_legs = dice.random() < .6
    return {"TYPE_RACE": race, "TYPE_SKIN": face, "TYPE_HEAD": face, "TYPE_FACE": tone, "TYPE_MOUSE": 0, "TYPE_HAIR": hair,
            "TYPE_BEARD": beard, "TYPE_GLASS": glasses, "TYPE_TAKEOFF": 3 * (race - 1) + tone,
            "TYPE_LEFT_ARM": arm if both_arms or left else 0, "TYPE_RIGHT_ARM": arm if both_arms or not left else 0,
            "TYPE_LEFT_LEG": leg if both_legs or not left else 0, "TYPE_RIGHT_LEG": leg if both_legs or left else 0,
            "TYPE_SHOES": 1 + id * 5 % 6}


def names(persons):
    out = ["table\tkey\ttext\tcontext"]
    for p in persons:
        said = f", said {p['said']}" if p["said"] else ""
        out.append(f"PlayerName_Lang\tPLAYER_{p['id']:03}\t{p['name']}\tmale, {p['from']}{said}")
    NAMES.write_text("\n".join(out) + "\n")


# ---------------------------------------------------------------- the first club

FIRST_PICK = ["centre", "forward", "guard", "guard"]     # a centre leads to the second table, a forward to the third, a guard to the fourth
NEXT_PICKS = {2: ["forward", "forward", "guard", "guard"], 3: ["centre", "forward", "guard", "guard"], 4: ["centre", "forward", "forward", "guard"]}


def picks(players, roles):
    """Every card is one of the better two-star players; the cards of a row are of different kinds."""
    ids = [p["ID"] for p in players if p["GRADE"] == 2 and p["ID"] not in FIRST_OPPONENTS and p["ID"] != GUEST]
    ids.sort(key=lambda id: -roles[id][1])

    def deal(place, left, seen=()):
        id = next(id for id in left if position(id) == place and roles[id][0] not in seen)
        left.remove(id)
        return id

    first = []
    for place in FIRST_PICK:
        first.append(deal(place, ids, [roles[id][0] for id in first]))
    tables = {1: [first]}
    for table, places in NEXT_PICKS.items():
        left, tables[table] = list(ids), []
        for n, place in enumerate(places):
            row = [GUEST] if place == "guard" and "guard" not in places[:n] else []
            while len(row) < 4:
                row.append(deal(place, left, [roles[id][0] for id in row]))
            tables[table].append(row)
    return {f"PlayerSelect{t}": [{"PICK": n} | {f"P_{k}": id for k, id in enumerate(row, 1)} for n, row in enumerate(rows, 1)] for t, rows in tables.items()}


# ---------------------------------------------------------------- the match

def tactics():
    offence = [{"ID": o["id"], "UNLOCK_LV": o["unlock"], "STEMINA_USE": o["stamina"], "TAC_REF": 0, "SEQ_1": o["three"], "SEQ_2": o["mid"],
                "SEQ_3": o["inside"], "SEQ_4": o["rim"], "SEQ_5": 0, "BUFF": o["buff"], "MAX_LV": o["top"], "POS_BOUNS": o["extra"]} for o in TACTICS["offence"]]
    four = lambda name, text: {f"{name}_{n}": id for n, id in enumerate((numbers(text) + [0] * 4)[:4], 1)}
    defence = [{"KEY": d["id"]} | four("STRONG", d["strong"]) | four("WEAK", d["weak"]) |
               {"STRONG_POINT": d["plus"], "WEAK_POINT": d["minus"], "STEMINA_USE": d["stamina"], "UNLOCK_LV": d["unlock"]} for d in TACTICS["defence"]]
    tables = {"TacticsOffenseTable": offence, "TacticsDefenseTable": defence}
    for heading, part in sections("families.txt").items():
        tables[f"TacticsList{heading.split()[0]}"] = [{"SEQ": s, "P_NUM": n, "P_KEY": play} for s, line in enumerate(part, 1)
                                                      for n, play in enumerate(numbers(line.split(None, 1)[1]), 1)]
    for o in TACTICS["offence"]:
        rates = [row for row in TACTICS["weights"] if row["name"] == o["weights"]]
        tables[f"TacticsPlayer{o['id']}"] = [{"KEY": n, "PLAYER": n} | {f"RATE_{k}": row[place] for k, row in enumerate(rates, 1)}
                                             for n, place in enumerate(["first", "second", "third", "fourth", "fifth"], 1)]
    return tables


def odds(row):
    """One row for every rating that can occur, the weakened and the trained ones included."""
    return [{"STAT_POINT": v, "POS_MAX": max(row["floor"], min(row["ceiling"], round(row["at75"] + row["point"] * (v - 75))))} for v in range(151)]


def match():
    colours = list(dict.fromkeys(row["colour"] for row in MATCH["uniforms"]))
    return {
        "LeaguePosetion": [{"LEAGUE": r["league"], "POSE_MIN": r["shots_from"], "POSE_MAX": r["shots_to"], "TO_MIN": r["lost_from"], "TO_MAX": r["lost_to"]} for r in MATCH["leagues"]],
        "ReboundTable": [{"PLAYER": n, "POS": r["place"], "POINT_O_REB_MIN": r["from"], "POINT_O_REB_MAX": r["to"], "POINT_D_REB_MIN": r["from"], "POINT_D_REB_MAX": r["to"]}
                         for n, r in enumerate(MATCH["rebounds"], 1)],
        "AssistTable": [{"POSITION": r["position"], "NUM_1": r["a"], "NUM_2": r["b"], "NUM_3": r["c"]} for r in MATCH["assists"]],
        "TeamUniform": [{"ID": r["id"], "COLOR_TYPE": 1 + colours.index(r["colour"])} for r in MATCH["uniforms"]],
    } | {row["shot"]: odds(row) for row in MATCH["odds"]}


def all_tables():
    persons, roles = people(), cast()
    players = [player(p, *roles[p["id"]]) for p in persons]
    return {"Player": players, "Lang": [], "Team": [], "MyTeam": [], "BenchSelect": []} | picks(players, roles) | tactics() | match()


if __name__ == "__main__":
    tables = all_tables()
    for name, rows in tables.items():
        body = ",\n".join("  " + json.dumps(row, ensure_ascii=False) for row in rows)
        (OUT / f"{name}.json").write_text('{"data": [\n' + body + "\n]}\n" if rows else '{"data": []}\n')
    names(people())
    print(f"{len(tables)} tables, {len(tables['Player'])} players")
