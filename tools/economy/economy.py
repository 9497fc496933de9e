#!/usr/bin/env python3
"""Makes the club server's data sets from the small files in input/:   ./economy.py

Each data set becomes one JSON file in server/data/, one row a line. The members of a row stand in the order in which the
client reads them. The two tables for the growth of a player, which server and client share, go to assets/tables/.
"""
import json, random, re, sys, tomllib
from pathlib import Path

HERE = Path(__file__).resolve().parent
ROOT, INPUT = HERE.parents[1], HERE / "input"
sys.path.append(str(ROOT / "tools"))
from data import lines, sections, table

PURPLE = int(re.search(r"purpleBall = (\d+)", (ROOT / "game/core/Protocol.h").read_text())[1])  # points
DATA_FOLDER, TABLES = ROOT / "server" / "data", ROOT / "assets" / "tables"
# the numbers of RewardType in game/core/Protocol.h
GIFTS = {"dollar": 1, "gem": 2, "ball": 3, "pass": 4, "exp": 5, "chip": 6, "hat": 7, "ticket": 9,
         "cure": 10, "pill": 11, "play": 12, "tactic": 13}
# and of GuideMissionType: to build, to play in the two game halls, to raise a training hall, to train there
BUILD, VISIT, RAISE, TRAIN = range(23, 46), range(46, 48), range(48, 58), range(58, 68)


def building_of(mission, buildings):
    """The building that a guide mission needs; None when it leads elsewhere."""
    if mission in BUILD:
        return next(row["id"] for row in buildings if row["order"] == 1 + BUILD.index(mission))
    for kinds, first in (VISIT, 22), (RAISE, 2), (TRAIN, 2):
        if mission in kinds:
            return first + kinds.index(mission)


# ---------------------------------------------------------------- reading

def settings(name):
    return tomllib.loads((INPUT / name).read_text())


def gift(text):
    """chip2:5 is five chips of the second kind, hat3 one hat of the third."""
    kind, _, count = text.partition(":")
    param = int(kind[-1]) if kind[-1].isdigit() else 0
    return {"type": GIFTS[kind.rstrip("0123456789")], "param": param, "num": int(count or 1)}


def number_and_gift(line):
    number_, text = line.split()[:2]
    return int(number_), gift(text)


RULES, MODES, SCHEDULE, MISSIONS = settings("rules.toml"), settings("modes.toml"), sections(INPUT / "gifts.txt"), sections(INPUT / "missions.txt")
LEAGUES = sorted(table(INPUT / "leagues.txt"), key=lambda row: row["league"])
MATCHES = json.loads((HERE.parent / "tables" / "measured.json").read_text())          # what a match of each league is like


def round_price(value):
    """Two leading figures, so that prices read well."""
    step = 10 ** max(0, len(str(int(value))) - 2)
    return int(round(value / step) * step)


# ---------------------------------------------------------------- the club and its players

def levels():
    rule, rows = RULES["account"], []
    for n in range(1, rule["top"] + 1):
        share = (n - 1) / (rule["top"] - 1)
        grow = lambda ends: ends[0] + (ends[1] - ends[0]) * share
        rows.append({"level": n, "maxExp": round_price(rule["exp_first"] + rule["exp_scale"] * (n - 1) ** rule["exp_power"]),
                     "multi": round(grow(rule["multi"])), "store": round(grow(rule["store"])),
                     "dollars": round_price(rule["dollars"][0] * (rule["dollars"][1] / rule["dollars"][0]) ** share)})
    return rows


def player_tables():
    """Prices and incomes go on smoothly from level to level, whatever the length of a rank."""
    rule, grades = RULES["player"], table(INPUT / "grades.txt")
    ranks, levels_, progress, dearer = [], [], 0.0, 1.0
    for rank, (count, rise, growth) in enumerate(zip(rule["levels_a_row"], rule["rise"], rule["growth"], strict=True), 1):
        for row_ in range(1, 11):
            ranks.append({"RANK_LV": len(ranks) + 1, "RANK_ID": rank, "RANK_LV_STACK": count * rule["exp_a_level"], "RISE": rise if row_ == 10 else 0})
            for _ in range(count):
                price = rule["price"] * dearer * rule["levels_a_row"][0] / count
                dearer *= growth ** (0.1 / count)
                income = rule["income"] * rule["income_growth"] ** progress
                row = {"LEVEL_HIDEN": len(levels_) + 1, "LEVEL_EXP": rule["exp_a_level"], "EXP_STACK": 0}
                row |= {f"COST_{g['grade']}": max(1, round(price * float(g["cost"]))) for g in grades}
                row |= {f"INCOME_{g['grade']}": max(1, round(income * float(g["income"]))) for g in grades}
                levels_.append(row)
                progress += 0.1 / count
    # The top rank has rows to stand on, but no level to buy.
    for _ in range(10):
        ranks.append({"RANK_LV": len(ranks) + 1, "RANK_ID": rank + 1, "RANK_LV_STACK": count * rule["exp_a_level"], "RISE": 0})
    levels_.append(levels_[-1] | {"LEVEL_HIDEN": len(levels_) + 1})
    total = 0
    for row in levels_:
        row["EXP_STACK"] = total
        total += row["LEVEL_EXP"]
    for grade in "12345":      # rounding and longer ranks never make a later level cheaper or poorer
        for name in "COST_", "INCOME_":
            for before, row in zip(levels_, levels_[1:]):
                row[name + grade] = max(row[name + grade], before[name + grade])
    return levels_, ranks


def buildings():
    rows = table(INPUT / "buildings.txt")
    return [{"id": r["id"], "type": r["kind"], "priceType": 2, "price": r["gems"], "lvMax": r["top"],
             "unlockLv": r["unlock"], "order": r["order"], "stat": r["stat"]} for r in rows]


def building_levels():
    town, top = RULES["town"], RULES["town"]["top"]
    grown = lambda pair, n: round_price(pair[0] * pair[1] ** n)
    return [{"lv": n + 1, "costType": 1, "cost": grown(town["price"], n) if n < top - 1 else 0,
             "ballsPer5min": 1 + n // town["ball_levels"], "store": town["store"][0] + town["store"][1] * n,
             "stamina": 2 + 2 * (n // town["stamina_levels"]), "shape": 1 + n // town["look_levels"], "dollars": grown(town["dollars"], n)}
            for n in range(top)]


def training():
    rule = RULES["training"]
    return [{"n": n + 1, "priceType": 3, "price": round_price(rule["first"] * rule["growth"] ** n - rule["off"])} for n in range(rule["most"])]


def setplays():
    rule = RULES["plays"]
    return {"plays": [{"id": r["id"], "points": r["points"], "levelMax": rule["top"], "tactic": r["tactic"], "tactic2": r["tactic2"],
                       "bonus": r["bonus"], "unlockLv": r["unlock"]} for r in table(INPUT / "setplays.txt")],
            "levels": [{"lv": n + 1, "coin2": rule["coins_2"][n], "coin3": rule["coins_3"][n],
                        "rate2": rule["rate_2"][n], "rate3": rule["rate_3"][n]} for n in range(rule["top"])]}


def tactics():
    rule, top = RULES["tactics"], RULES["tactics"]["top"]
    first, growth = rule["coins"]
    return [{"lv": n + 1, "coins": round(first * growth ** n) if n < top - 1 else 0, "buff": rule["buff"][0] + rule["buff"][1] * n,
             "extraBuff": rule["extra"][0] + rule["extra"][1] * n} for n in range(top)]


# ---------------------------------------------------------------- leagues

def leagues():
    keep = {"league": "league", "worth": "worth", "possession": "possessionDollars", "stars": "starCab", "up": "promotionRank", "down": "relegated"}
    rows = []
    for r in LEAGUES:
        row = {new: r[old] for old, new in keep.items()}
        row["day"] = {"type": 2, "num": r["day_gems"]}
        for result in "win", "loss":
            row[result] = {"cash": r["gem_win"] if result == "win" else 0, "money": r[result],
                           "exp": r["exp_" + result], "bp": r["pass_" + result]}
        row["opponents"] = {"grades": [r[f"g{g}"] for g in range(1, 6)], "plus": [r["plus_low"], r["plus_high"]],
                            "tactic": r["tactic"], "town": r["town"]}
        row["match"] = next({"possessions": round(m["possessions"]), "baskets": round(m["baskets"])} for m in MATCHES if m["league"] == r["league"])
        rows.append(row)
    return rows


def season_rewards():
    return [{"league": r["league"], "ranks": [r[f"rank{n}"] for n in range(1, 9)],
             "playoffs": [r[name] for name in ("title", "final", "semi", "round1")], "award": r["award"], "type": 2} for r in LEAGUES]


def league_info():
    return [[0, r["title"], r["final"], RULES["club"]["playoffGames"]] for r in LEAGUES]


def boxes():
    rows = (line.split() for line in SCHEDULE["boxes"])
    return [{"game": int(game), "chest": int(chest), "gifts": [gift(text) for text in gifts]} for game, chest, *gifts in rows]


def tournament():
    return [{"stage": n, **g} for n, g in map(number_and_gift, SCHEDULE["tournament"])]


# ---------------------------------------------------------------- shop

def hats():
    rows = []
    for line in lines(INPUT / "hats.txt"):
        words = line.split()
        if words[0] == "hat":
            rows.append({"boxId": int(words[1]), "type": 1 if words[1] == "1" else 2 if words[1] == "2" else 0,
                         "gemPrice": int(words[4]), "chips": [int(w) for w in words[6:]], "name": words[2], "contents": []})
        elif words[0] in ("first", "full"):
            rows[-1][words[0]] = gift(words[1])
        else:
            rows[-1]["contents"].append({"weight": int(words[0]), **gift(words[1])})
    return rows


def draft():
    chip = {g["grade"]: g["chip"] for g in table(INPUT / "grades.txt")}
    return [{"leagues": [r["from"], r["to"]], "quality": [r["low"], r["high"]],
             "slots": [{"grade": g, "chipKind": chip[g], "chipPrice": 10} for g in (r[f"s{n}"] for n in range(1, 9))]}
            for r in table(INPUT / "draft.txt")]


def chipshop():
    rows = []
    for line in SCHEDULE["chipshop"]:
        slot, goods, price, most, period = line.split()
        goods, price = gift(goods), gift(price)
        rows.append({"slotId": int(slot), **goods, "priceType": price["type"], "priceParam": price["param"], "price": price["num"],
                     "period": ["day", "week", "month"].index(period) + 1, "max": int(most)})
    return rows


def shop():
    dollars = []
    for line in SCHEDULE["dollars"]:
        gems, goods, bonus = line.split()
        num = gift(goods)["num"]
        dollars.append({"NUM": num, "NUM_BEFORE": round_price(num / (1 + int(bonus) / 100)), "BONUS_RATE": int(bonus), "PRICE": int(gems)})
    return {"tableGold": [{"NUM": RULES["shop"]["advertGems"], "NUM_BEFORE": RULES["shop"]["advertGems"], "BONUS_RATE": 0, "PRICE": 0}], "tableDollar": dollars}


def pass_steps():
    """Three tracks; nobody can buy the upper two: playoffs open the premium track, a title the diamond one."""
    rule, rows = RULES["pass"], []
    *repeated, last = (list(map(gift, line.split())) for line in SCHEDULE["pass"])
    for n in range(rule["steps"]):
        free, premium, diamond = repeated[n % len(repeated)] if n < rule["steps"] - 1 else last
        rows.append({"step": n + 1, "battlePoint": rule["points"][0] + rule["points"][1] * n, "free": free, "vip": premium,
                     "gemUnlock": rule["gems"], "dia": diamond})
    return rows


def spins():
    return {wheel: [{"ID": n + 1, "TYPE": g["type"], "NUM": g["num"], "PARAM": g["param"]}
                    for n, g in enumerate(map(gift, " ".join(SCHEDULE[name]).split()))]
            for wheel, name in (("freeTable", "spinFree"), ("gemTable", "spinAdvert"))}


def adverts():
    return [{"ID": n + 1, "FREEADS": int(n > 0), "TYPE": g["type"], "NUM": g["num"], "PARM": g["param"]}
            for n, g in map(number_and_gift, SCHEDULE["adverts"])]


def attendance():
    return [{"day": day, **g} for day, g in map(number_and_gift, SCHEDULE["attendance"])]


def offers():
    """Packs for money do not exist. What remains is a thank-you for each finished season, and two piggy banks."""
    rows = []
    for line in SCHEDULE["thanks"]:
        level, *goods = line.split()
        gems, dollars, hat = map(gift, goods)
        rows.append({"level": int(level), "gems": gems["num"], "dollars": dollars["num"], "hat": hat["param"]})
    banks = {name: dict(zip(("start", "full", "bonus", "step"), map(int, figures))) for name, *figures in map(str.split, SCHEDULE["banks"])}
    return {"thankyou": rows, **banks}


# ---------------------------------------------------------------- missions

def daily():
    rows = []
    for line in MISSIONS["daily"]:
        kind, steps = line.split(None, 1)
        for level, step in enumerate(steps.split("|"), 1):
            target, points, text = step.split()
            g = gift(text)
            rows.append({"ID": int(kind) * 10 + level, "MISSION_TYPE": int(kind), "MISSION_LV": level, "NUM": int(target),
                         "REWARD_TYPE": g["type"], "REWARD_NUM": g["num"], "POINT": int(points), "ORDERID": int(kind)})
    hat, needed = map(int, MISSIONS["daily_chest"][0].split())
    return {"missions": rows, "chest": hat, "needed": needed}


def guide():
    rows = (map(int, line.split()) for line in MISSIONS["guide"])
    return [{"ID": n, "MISSION_TYPE": kind, "NUM": target, "REWARD_TYPE": 2, "REWARD_NUM": gems}
            for n, (kind, target, gems) in enumerate(rows, 1)]


def mission(number_, kind, target, text):
    g = gift(text)
    return {"id": number_, "type": int(kind), "target": int(target), "rewardType": g["type"], "rewardNum": g["num"], "rewardParam": g["param"]}


def league_missions():
    rows = []
    for line in MISSIONS["league"]:
        league, steps = line.split(None, 1)
        rows.append({"league": int(league), "missions": [mission(n, n, *step.split()) for n, step in enumerate(steps.split("|"), 1)]})
    return rows


def special():
    return [mission(n, *line.split()) for n, line in enumerate(MISSIONS["special"], 1)]


def badges():
    return [{"id": r["id"], "missionType": r["type"], "target": r["target"]} for r in table(INPUT / "badges.txt")]


# ---------------------------------------------------------------- modes

def pickup():
    rule, rows = MODES["pickup"], []
    for n in range(rule["chapters"]):
        step = lambda name: round(rule[name][0] + rule[name][1] * n)
        low, high = rule["rating"]
        rows.append({"chapter": n + 1, "rating": round(low + (high - low) * n / (rule["chapters"] - 1), 1),
                     "rewardMoney": round_price(rule["dollars"][0] * rule["dollars"][1] ** n), "rewardExp": step("exp"),
                     "rewardBP": step("pass"), "rewardSetplay": step("play_coins"), "rewardTactics": step("tactic_coins"),
                     "clearGems": step("clear_gems")})
    return rows


def arena():
    rule = MODES["arena"]
    tiers = [{"tier": n + 1, "from": rule["points"][n], "win": rule["win"], "lose": 0 if n == 0 else rule["lose"],
              "rewardMoney": round_price(rule["dollars"][0] * rule["dollars"][1] ** n), "rewardExp": rule["exp"], "rewardBP": rule["pass"]}
             for n in range(rule["tiers"])]
    bands = []
    for n, line in enumerate(SCHEDULE["arena_week"], 1):
        places, text = line.split()
        first, last = map(int, places.split("-"))
        g = gift(text)
        bands.append({"grade": n, "from": first, "to": last, "type": g["type"], "num": g["num"]})
    return {"tiers": tiers, "opponents": [g for _, g in map(number_and_gift, SCHEDULE["arena_win"])], "week": bands}


def between(ends, share):
    """Figures on the way from those of the first level to those of the last."""
    return [first + (last - first) * share for first, last in zip(*ends)]


def contest(level, share, _):
    """Balls for the five spots, more of them as the levels rise; the last ball of a spot is purple."""
    total = 9 + round(16 * share)
    order = [0, 2, 4, 1, 3]
    zones = [0] * 5
    open_ = 3 if total < 13 else 4 if total < 19 else 5
    for n in range(total):
        zones[order[n % open_]] += 1
    best = total + open_ * (PURPLE - 1)
    stars = [best - round(missed) for missed in between(MODES["minigames"]["contest_stars"], share)]
    if share == 0:  # for somebody who sees the game for the first time
        stars[0] -= 1
    return {"stage": [level, total, stars[0], *stars, *zones]}


def rails(share, chance):
    """Two pieces of course at first, six at the end, harder ones later; 99 ends the course."""
    count, hardest = 2 + round(4 * share), MODES["minigames"]["segments"]
    middle = 3 + share * (hardest - 5)
    chosen = []
    while len(chosen) < count:
        piece = min(hardest, max(1, round(chance.gauss(middle, 2))))
        if piece not in chosen:
            chosen.append(piece)
    if share == 0:  # for somebody who sees the game for the first time
        chosen = [1, 2]
    return sorted(chosen), sorted(chosen) + [99] * (6 - count)


def course_stars(gold, shares):
    stars = [max(1, round(gold * share)) for share in shares]
    for n in 1, 2:
        stars[n] = max(stars[n], stars[n - 1] + 1)
    return stars


def dunk_shot(level, share, chance):
    chosen, course = rails(share, chance)
    gold = sum(MODES["minigames"]["dunk_gold"][piece - 1] for piece in chosen) + 5
    return {"stage": [level, *course, *course_stars(gold, MODES["minigames"]["dunk_stars"])]}


def dribble_run(level, share, chance):
    chosen, course = rails(share, chance)
    gold = sum(MODES["minigames"]["dribble_gold"][piece - 1] for piece in chosen)
    return {"stage": [level, *course, round(70 + 70 * share), *course_stars(gold, MODES["minigames"]["dribble_stars"])]}


def card_flip(level, share, chance):
    # Drawn apart, so that another picture changes none of the other games.
    faces = random.Random(level).sample(range(1, MODES["minigames"]["faces"] + 1), 8)
    cards = [face for face in chance.sample(faces, 8) for _ in "ab"]
    chance.shuffle(cards)
    return {"table": [level, round(10 - 4 * share), 0], "star": [round(seconds) for seconds in between(MODES["minigames"]["card_stars"], share)],
            "stage": [[0, 0, *cards[n:n + 4]] for n in range(0, 16, 4)]}


def land(count, block):
    number_ = int(block[1:])
    return {"+": count + number_, "-": count - number_, "*": count * number_, "/": count // number_}[block[0]]


def ways(board, start):
    """The board's ways up: on each line the ball enters below, may wander sideways and leaves by any block.
    Gives the share of ways on which the count never falls to 0, and the highest count."""
    good, highest, tries = 0, 0, 5 ** 6

    def climb(line, place, count):
        nonlocal good, highest
        count = land(count, board[line][place])
        highest = max(highest, count)
        if count <= 0:
            return
        if line == 0:
            good += 1
            return
        climb(line - 1, place, count)
        for step in -1, 1:
            side, at = count, place + step
            while 0 <= at < 5:
                side = land(side, board[line][at])
                highest = max(highest, side)
                if side <= 0:
                    break
                climb(line - 1, at, side)
                at += step

    for place in range(5):
        climb(5, place, start)
    return good / tries, highest


def hops(line, place, came):
    """Where a ball may go next: sideways, but not back, and up."""
    side = [(line, at) for at in (place - 1, place + 1) if 0 <= at < 5 and (line, at) != came]
    return side + [(line - 1, place)]


def greed_wins(board, start):
    """Whether somebody reaches the basket who always hops to where most is left, and looks no further."""
    came, count, ahead = None, start, [(5, place) for place in range(5)]
    while True:
        line, place = max(ahead, key=lambda to: land(count, board[to[0]][to[1]]))
        count = land(count, board[line][place])
        if count <= 0 or line == 0:
            return count > 0
        came, ahead = (line, place), hops(line, place, came)


def lay_traps(level, board, start, good_enough):
    """The same blocks in an order that greed doesn't survive."""
    chance, blocks = random.Random(50 + level), sum(board, [])
    while True:
        chance.shuffle(blocks)
        board = [blocks[n:n + 5] for n in range(0, 30, 5)]
        if greed_wins(board, start):
            continue
        good, highest = ways(board, start)
        if good >= good_enough and highest < 1_000_000:
            return board


def number_hop(level, share, chance):
    start, wanted = round(10 - 8 * share), .40 - .35 * share
    while True:
        bad = .42 + .25 * share + chance.uniform(-.08, .08)
        block = lambda: (f"{chance.choice('--/')}{chance.randint(2, 3 + round(9 * share))}" if chance.random() < bad
                         else f"*{chance.randint(2, 3)}" if chance.random() < .3 else f"+{chance.randint(1, 4 + round(5 * share))}")
        board = [[block() for _ in range(5)] for _ in range(6)]
        good, highest = ways(board, start)
        if wanted * .75 <= good <= wanted * 1.25 and highest < 1_000_000:
            hidden = 0 if level < 15 else 1 + level % 6
            if level > 3:  # by then everybody knows how it goes
                board = lay_traps(level, board, start, wanted * .75)
            return {"table": [level, 5, start, hidden], "star": MODES["minigames"]["number_stars"], "stage": [[0, 0, *line] for line in board]}


GAMES = {1: contest, 2: dunk_shot, 3: dribble_run, 5: card_flip, 6: number_hop}


def minigames():
    chance, rows = random.Random(6), []
    for number_ in range(1, 221):
        kind, level = list(GAMES)[(number_ - 1) % 5], (number_ - 1) // 5 + 1
        rows.append({"number": number_, "type": kind, "level": level, "begin": GAMES[kind](level, (level - 1) / 43, chance)})
    return rows


def star_rewards():
    steps = MODES["minigames"]["star_steps"]
    return [{"id": n, "stars": stars, "type": 7, "param": 3 if n % 6 == 0 else 2 if n % 2 == 0 else 1, "num": 1,
             "type2": 1, "param2": 0, "num2": 1000 + 100 * n} for n, stars in enumerate(steps, 1)]


def clubs():
    """The same number of them in each league, each with a crest of its own there; titles in the upper three only."""
    rows, crests = [], {}
    for n, entry in enumerate(" ".join(lines(INPUT / "clubs.txt")).split()):
        name, crest, former = re.fullmatch(r"(\w+)(?::(\d+))?(?:<(\w+))?", entry).groups()
        league, place = n % 6 + 1, n // 6
        crests[name] = int(crest or 0)
        rows.append({"nick": name, **({"former": former} if former else {}), "emblem": (n * 7 + place) % 30 + 1, "league": league, "level": max(1, 34 - 6 * league) + place % 5,
                     "titles": place % 4 if league <= 3 else 0})
    for row in rows:
        if crest := crests[row["nick"]]:  # whoever wears it in that league gets this club's
            for other in rows:
                if (other["league"], other["emblem"]) == (row["league"], crest): other["emblem"] = row["emblem"]
            row["emblem"] = crest
    return rows


def writings(lines_):
    words = [line.split(None, 1) for line in lines_]
    return [{"language": language, "title": title.strip(), "text": body.strip()}
            for language, text_ in words for title, _, body in [text_.partition("|")]]


def letters():
    return [{"subject": subject, "texts": writings(lines_)} for subject, lines_ in sections(INPUT / "letters.txt").items()]


def notices():
    rows = ((heading.split(), lines_) for heading, lines_ in sections(INPUT / "notices.txt").items())
    return [{"popupid": int(picture), "from": first, "to": last, "texts": writings(lines_)} for (picture, first, last), lines_ in rows]


def codes():
    return [{"code": code, "gift": gift(text_)} for code, text_ in map(str.split, SCHEDULE["codes"])]


# ---------------------------------------------------------------- writing

DATA = {"levels": levels, "leagues": leagues, "season-rewards": season_rewards, "league-info": league_info, "tournament": tournament, "boxes": boxes,
        "setplays": setplays, "tactics-levels": tactics, "buildings": buildings, "building-levels": building_levels, "training": training,
        "hats": hats, "draft": draft, "chipshop": chipshop, "shop": shop, "pass": pass_steps, "spins": spins, "adverts": adverts,
        "attendance": attendance, "missions-daily": daily, "missions-guide": guide, "missions-league": league_missions,
        "missions-special": special, "badges": badges, "pickup": pickup, "arena": arena, "minigames": minigames,
        "star-rewards": star_rewards, "clubs": clubs, "letters": letters, "notices": notices, "codes": codes, "offers": offers, "start": lambda: RULES["start"],
        "rules": lambda: {name: RULES[name] for name in ("club", "shop", "pass", "tickets", "boosts", "hours", "away")} | {"minigamePasses": MODES["minigames"]["passes"]}}


def text(value, depth=0):
    """JSON with one row a line."""
    rows = value.values() if isinstance(value, dict) else value if isinstance(value, list) else ()
    if depth < 2 and any(isinstance(row, (dict, list)) for row in rows) and (depth == 0 or isinstance(value, list)):
        gap = " " * (depth + 1)
        items = [(json.dumps(key) + ": " if isinstance(value, dict) else "") + text(row, depth + 1)
                 for key, row in (value.items() if isinstance(value, dict) else enumerate(value))]
        ends = "{}" if isinstance(value, dict) else "[]"
        return ends[0] + "\n" + gap + (",\n" + gap).join(items) + "\n" + " " * depth + ends[1]
    return json.dumps(value, ensure_ascii=False)


def write(path, value):
    path.parent.mkdir(exist_ok=True)
    path.write_text(text(value) + "\n")


def main():
    for name, make in DATA.items():
        write(DATA_FOLDER / f"{name}.json", make())
    for name, rows in zip(("PlayerLevel", "PlayerRank"), player_tables()):
        write(TABLES / f"{name}.json", {"data": rows})
    print(f"{len(DATA)} data sets, 2 tables")


if __name__ == "__main__":
    main()
