#!/usr/bin/env python3
"""Tests the data sets against what client and server rely on:   ./check.py

Counts, order, ranges, references, and everything without which the guided first tour could not be finished.
"""
import json, re
import economy
from data import expect, tell

D = {path.stem: json.loads(path.read_text()) for path in economy.DATA_FOLDER.glob("*.json")}
LEVELS, RANKS = (json.loads((economy.TABLES / f"{name}.json").read_text())["data"]
                 for name in ("PlayerLevel", "PlayerRank"))
EMBLEMS, TACTICS, CHAPTERS, BADGES, BIG = 30, 10, 30, 23, 2 ** 31
DOLLAR, GEM, BALL, CHIP, HAT = 1, 2, 3, 6, 7
SHOWN = {1, 2, 3, 6, 7, 9, 10, 11, 12, 13}          # gifts that have a picture and a name
PLAIN = SHOWN - {CHIP, HAT}                         # where no kind is sent along, chips and hats have no picture
CLOSED = SHOWN - {HAT}                              # where no hat can be opened


def counts(rows, name, what):
    """Numbers from 1 without a gap, in order: they index pictures, texts and panels."""
    expect([row[name] for row in rows] == list(range(1, len(rows) + 1)),
           f"{what}: {name} must count from 1 without a gap")


def rises(values, what, strictly=True):
    expect(all(a < b if strictly else a <= b for a, b in zip(values, values[1:])), f"{what} must rise")


def gift(row, what, kinds=SHOWN):
    kind, param, num = row["type"], row.get("param", 0), row["num"]
    expect(kind in kinds, f"{what}: type {kind} can't be shown here")
    expect(num > 0, f"{what}: nothing in it")
    limits = {CHIP: range(1, 5), HAT: range(1, len(D["hats"]) + 1)}
    expect(param in limits.get(kind, (0, 1)), f"{what}: type {kind} has no kind {param}")


def whole(value, where):
    """The client reads 2.5 as 0, and two balances with 32 bits."""
    if isinstance(value, (dict, list)):
        for key, item in value.items() if isinstance(value, dict) else enumerate(value):
            whole(item, f"{where}.{key}")
    elif not isinstance(value, (str, bool)):
        expect(isinstance(value, int) and abs(value) < BIG, f"{where}: {value} is no whole number of 32 bits")


def known(what, numbers, path, *marks):
    """The file must hold each of these patterns for each number."""
    written = (economy.ROOT / path).read_text()
    for mark in marks:
        for n in numbers:
            expect(mark.format(n) in written, f"{what} {n}: there is no {mark.format(n).strip()} in {path}")


def club():
    counts(D["levels"], "level", "account levels")
    expect(len(D["levels"]) == 50, "account levels: 50 of them")
    for name, low, high in ("multi", 10, 30), ("store", 0, 100), ("dollars", 1, BIG), ("maxExp", 1, BIG):
        values = [row[name] for row in D["levels"]]
        expect(low <= min(values) and max(values) <= high, f"account levels: {name} from {low} to {high}")
        rises(values, f"account levels: {name}", strictly=False)

    counts(LEVELS, "LEVEL_HIDEN", "player levels")
    counts(RANKS, "RANK_LV", "player ranks")
    for grade in range(1, 6):
        for name in "COST", "INCOME":
            values = [row[f"{name}_{grade}"] for row in LEVELS]
            expect(min(values) > 0, f"player levels: {name}_{grade} above 0")
            rises(values, f"player levels: {name}_{grade}", strictly=False)
    top = D["rules"]["club"]["maxRank"]
    expect([row["RANK_ID"] for row in RANKS] == [rank for rank in range(1, top + 1) for _ in range(10)],
           "player ranks: ten rows each, up to the top rank")
    expect(all(row["RANK_LV_STACK"] % LEVELS[0]["LEVEL_EXP"] == 0 for row in RANKS),
           "player ranks: whole levels fill a row")
    needed = sum(row["RANK_LV_STACK"] for row in RANKS if row["RANK_ID"] < top)
    expect(sum(row["LEVEL_EXP"] for row in LEVELS[:-1]) >= needed, "player levels: enough of them for the top rank")

    plays = D["setplays"]["plays"]
    counts(plays, "id", "set plays")
    ids = [row["id"] for row in plays]
    known("set play", ids, "assets/plays/sets.play", "play s{} ")
    known("set play", ids, "assets/texts/EN.tsv", "\tSETPLAY_NAME_{}\t", "\tSETPLAY_DES_{}\t")
    for row in plays:
        expect((economy.ROOT / f"assets/pictures/set-{row['id']:02}.svg").exists(),
               f"set play {row['id']}: not drawn yet: art/make drawings")
    expect({row["points"] for row in plays} <= {2, 3}, "set plays: points 2 or 3")
    expect(all(1 <= row[key] <= TACTICS for row in plays for key in ("tactic", "tactic2")),
           "set plays: tactics that exist")
    expect(max(row["levelMax"] for row in plays) == len(D["setplays"]["levels"]), "set plays: a row for each level")
    unlocks("set plays", [row["unlockLv"] for row in plays], 2)
    for name, rows in ("set-play levels", D["setplays"]["levels"]), ("tactics levels", D["tactics-levels"]):
        counts(rows, "lv", name)
        for key in rows[0]:
            rises([row[key] for row in rows[:-1]], f"{name}: {key}", strictly=False)
    expect(all(row["rate3"] < row["rate2"] <= 100 for row in D["setplays"]["levels"]),
           "set-play levels: rates in percent, three points harder than two")
    expect(10 <= len(D["tactics-levels"]) <= 20, "tactics levels: 10 to 20")


def unlocks(what, levels, most):
    expect(all(1 <= level <= 50 and levels.count(level) <= most for level in levels),
           f"{what}: at most {most} open at one account level, the last at 50")


def town():
    rows, floors = D["buildings"], D["building-levels"]
    counts(rows, "id", "buildings")
    expect(len(rows) == 23, "buildings: 23 of them")
    kinds = {1: 1, 17: 1, 19: 1, 20: 1, 22: 4, 23: 4} | {n: 2 for n in range(2, 12)}
    expect([row["type"] for row in rows] == [kinds.get(n, 3) for n in range(1, 24)], "buildings: kinds")
    expect([row["stat"] for row in rows[1:11]] == [1, 4, 3, 2, 5, 7, 9, 6, 8, 10],
           "buildings: the rating that each one trains")
    order = [row["id"] for row in sorted(rows, key=lambda row: row["order"])]
    expect(order == [*range(1, 12), 22, 23, 12, 17, 13, 19, 21, 20, 15, 16, 18, 14],
           "buildings: order, as the guide missions build them")
    rises([rows[n - 1]["unlockLv"] for n in order], "buildings: unlock levels in order", strictly=False)
    unlocks("buildings", [row["unlockLv"] for row in rows], 3)
    expect(all(row["priceType"] == GEM for row in rows), "buildings cost gems")
    counts(floors, "lv", "building levels")
    expect(len(floors) == max(row["lvMax"] for row in rows), "building levels: a row for each level")
    expect(all(row["costType"] == DOLLAR for row in floors), "building levels cost dollars")
    for key in "cost", "ballsPer5min", "store", "stamina", "shape", "dollars":
        rises([row[key] for row in floors[:-1]], f"building levels: {key}", strictly=False)
    expect(floors[0]["shape"] == 1 and {row["shape"] for row in floors} == set(range(1, floors[-1]["shape"] + 1)),
           "building levels: looks from 1 without a gap")
    counts(D["training"], "n", "trainings")
    rises([row["price"] for row in D["training"]], "training prices")
    expect(all(row["priceType"] == BALL for row in D["training"]), "trainings cost balls")


def leagues():
    for name in "leagues", "season-rewards":
        counts(D[name], "league", name)
        expect(len(D[name]) == 6, f"{name}: six")
    for row in D["leagues"]:
        league = row["league"]
        expect(sum(row["opponents"]["grades"]) == 10, f"league {league}: an opponent has ten players")
        expect(row["promotionRank"] != 8 and row["promotionRank"] + row["relegated"] < 16,
               f"league {league}: places that rise and fall")
        expect((row["promotionRank"] == 0) == (league == 1) and (row["relegated"] == 0) == (league == 6),
               f"league {league}: nobody leaves the top upwards or the bottom downwards")
        stars = sum(grade * athletes for grade, athletes in enumerate(row["opponents"]["grades"], 1))
        expect(stars <= row["starCab"] <= 50,
               f"league {league}: the opponents keep to the stars themselves")
        expect(row["day"]["type"] == GEM, f"league {league}: the full day pays gems, the screen shows nothing else")
        expect(0 < row["loss"]["money"] < row["win"]["money"] and 0 < row["loss"]["exp"] <= row["win"]["exp"],
               f"league {league}: a win pays more, a loss something")
    for name in "possessionDollars", "starCab", "worth":
        rises([row[name] for row in reversed(D["leagues"])], f"leagues upwards: {name}")
    for row in D["season-rewards"]:
        expect(len(row["ranks"]) == 8 and len(row["playoffs"]) == 4, "season rewards: eight places, four results")
        rises(row["ranks"][::-1], "season rewards by place")
        rises(row["playoffs"][::-1], "season rewards by result")
    expect(len(D["league-info"]) == 6 and all(len(row) == 4 for row in D["league-info"]),
           "league information: six rows of four")
    for row in D["boxes"]:
        expect(1 <= row["game"] <= 6 and row["chest"] in (11, 12, 13) and len(row["gifts"]) <= 6,
               f"box {row['game']}: a game, a chest and cards that exist")
        for content in row["gifts"]:
            gift(content, f"box {row['game']}", {DOLLAR, GEM, BALL, CHIP})
    counts(D["tournament"], "stage", "tournament")
    expect(len(D["tournament"]) == 5, "tournament: five games")
    for row in D["tournament"]:
        gift(row, f"tournament {row['stage']}", PLAIN)


def shop():
    counts(D["hats"], "boxId", "hats")
    for hat in D["hats"]:
        draws = hat["contents"] + [hat[name] for name in ("first", "full") if name in hat]
        expect(sum(row["weight"] for row in hat["contents"]) == 100, f"hat {hat['boxId']}: odds make 100 percent")
        expect(len(hat["chips"]) == 3 and {row["param"] for row in draws} <= set(hat["chips"]),
               f"hat {hat['boxId']}: it holds what its label shows")
        expect(all(row["type"] == CHIP for row in draws), f"hat {hat['boxId']}: chips only")
    expect(len(D["hats"]) >= 3, "hats: at least three")
    covered = sorted(league for row in D["draft"] for league in range(row["leagues"][0], row["leagues"][1] + 1))
    expect(covered == [1, 2, 3, 4, 5, 6], "draft: each league has one pool")
    for row in D["draft"]:
        expect(len(row["slots"]) >= 4, "draft: at least four places")
        for slot in row["slots"]:
            expect(1 <= slot["grade"] <= 5 and 1 <= slot["chipKind"] <= 4 and slot["chipPrice"] > 0,
                   "draft: grades, chips, prices")
    counts(D["chipshop"], "slotId", "chip shop")
    for row in D["chipshop"]:
        gift(row, f"chip shop {row['slotId']}", {1, 2, 3, 4, 5, 6, 10, 11, 12, 13})
        expect(row["type"] == CHIP or row["param"] == 0,
               f"chip shop {row['slotId']}: a kind would name it after a chip")
        expect(row["priceType"] in (DOLLAR, GEM, BALL, CHIP) and row["period"] in (1, 2, 3) and row["max"] > 0,
               f"chip shop {row['slotId']}: price, period, limit")
        expect((row["type"], row["param"]) != (row["priceType"], row["priceParam"]),
               f"chip shop {row['slotId']}: sells what it takes")
    expect(D["shop"]["tableGold"] and D["shop"]["tableDollar"], "shop: a row of gems, a row of dollars")
    for row in D["shop"]["tableDollar"]:
        expect(row["NUM_BEFORE"] <= row["NUM"] and row["PRICE"] > 0, "shop: dollar rows")
    rises([row["NUM"] / row["PRICE"] for row in D["shop"]["tableDollar"]], "shop: dollars for a gem")
    for bank in D["offers"]["winBank"], D["offers"]["loseBank"]:
        expect(0 <= bank["start"] < bank["full"] and bank["step"] > 0, "piggy banks: room for a game's gems")
    counts(D["offers"]["thankyou"], "level", "thanks")
    expect(all(1 <= row["hat"] <= len(D["hats"]) for row in D["offers"]["thankyou"]), "thanks: a hat that exists")


def gifts():
    counts(D["pass"], "step", "pass")
    expect(len(D["pass"]) >= 2, "pass: two steps at least")
    for row in D["pass"]:
        for track in "free", "vip", "dia":
            gift(row[track], f"pass {row['step']} {track}", CLOSED)
        expect(row["battlePoint"] > 0 and row["gemUnlock"] > 0, f"pass {row['step']}: points and price")
    for wheel, rows in D["spins"].items():
        counts(rows, "ID", wheel)
        expect(len(rows) == 8, f"{wheel}: eight fields")
        for row in rows:
            gift({"type": row["TYPE"], "num": row["NUM"], "param": row["PARAM"]}, wheel, CLOSED)
    counts(D["adverts"], "ID", "adverts")
    expect(D["adverts"][0]["TYPE"] == DOLLAR and len(D["adverts"]) >= 2, "adverts: free dollars first, then a ladder")
    for row in D["adverts"]:
        gift({"type": row["TYPE"], "num": row["NUM"], "param": row["PARM"]}, "adverts", CLOSED)
    counts(D["attendance"], "day", "attendance")
    expect(len(D["attendance"]) == 21, "attendance: 21 days")
    for row in D["attendance"]:
        gift(row, f"attendance day {row['day']}", CLOSED - {DOLLAR})
    for kind, last, price in (2, 2, 10), (2, 7, 20), (1, 21, 10):
        total = sum(row["num"] for row in D["attendance"][:last] if row["type"] == CHIP and row["param"] == kind)
        expect(total >= price, f"attendance: the first {last} days give {price} chips of kind {kind}")


def missions():
    rows = D["missions-daily"]["missions"]
    expect({row["MISSION_TYPE"] for row in rows} == set(range(1, 7)), "daily missions: types 1 to 6")
    expect(len({row["ID"] for row in rows}) == len(rows), "daily missions: an id each")
    for kind in range(1, 7):
        steps = [row for row in rows if row["MISSION_TYPE"] == kind]
        counts(steps, "MISSION_LV", f"daily missions, type {kind}")
        rises([row["NUM"] for row in steps], f"daily missions, type {kind}: targets")
    expect(all(row["REWARD_TYPE"] in (DOLLAR, GEM) for row in rows), "daily missions pay dollars or gems")
    # Three league games, two pickup games, 25 level-ups and a round through the town: twenty minutes.
    short = {1: 3, 2: 2, 3: 25, 5: 8}
    points = sum(row["POINT"] for row in rows if row["NUM"] <= short.get(row["MISSION_TYPE"], 0))
    expect(points >= D["missions-daily"]["needed"],
           "daily missions: the chest is in reach of a short day, without adverts")
    expect(1 <= D["missions-daily"]["chest"] <= len(D["hats"]), "daily missions: a hat that exists")

    chain = D["missions-guide"]
    counts(chain, "ID", "guide missions")
    expect(all(1 <= row["MISSION_TYPE"] <= 69 and row["NUM"] > 0 for row in chain), "guide missions: types 1 to 69")
    expect({row["REWARD_TYPE"] for row in chain} == {GEM}, "guide missions: all pay gems")
    expect(all(row["MISSION_TYPE"] != 5 for row in chain), "guide missions: none asks for an advert")
    built = set()
    for row in chain:
        kind, needs = row["MISSION_TYPE"], economy.building_of(row["MISSION_TYPE"], D["buildings"])
        if kind in economy.BUILD:
            expect(economy.BUILD.index(kind) == len(built), f"guide mission {row['ID']}: buildings in their order")
            built.add(needs)
        expect(needs is None or needs in built, f"guide mission {row['ID']}: needs building {needs}, which comes later")
    expect(sorted(row["league"] for row in D["missions-league"]) == [1, 2, 3, 4, 5], "league missions: leagues 1 to 5")
    groups = [(f"league {row['league']} missions", row["missions"], range(1, 6)) for row in D["missions-league"]]
    for name, group, kinds in [*groups, ("special missions", D["missions-special"], (1, 2))]:
        counts(group, "id", name)
        expect(all(row["type"] in kinds and row["target"] > 0 for row in group), f"{name}: types")
        for row in group:
            gift({"type": row["rewardType"], "num": row["rewardNum"], "param": row["rewardParam"]}, name)
        expect(name == "special missions" or len(group) == 5, f"{name}: five")
    counts(D["badges"], "id", "badges")
    known("badge", [row["id"] for row in D["badges"]], "assets/texts/EN.tsv",
          "\tBADGE_ACHIEVE_NAME_{:03}\t", "\tBADGE_ACHIEVE_DESC_{:03}\t")
    for n in range(1, len(D["badges"]) + 1):
        expect((economy.ROOT / f"assets/pictures/icons/badge-{n}.webp").exists(),
               f"badge {n}: there is no picture of it")
    kinds = [row["missionType"] for row in D["badges"]]
    expect(1 <= len(kinds) <= BADGES and len(set(kinds)) == len(kinds) and set(kinds) <= set(range(1, 18)),
           "badges: one for each kind of deed")


def modes():
    counts(D["pickup"], "chapter", "pickup")
    expect(len(D["pickup"]) == CHAPTERS, f"pickup: {CHAPTERS} chapters")
    for key in D["pickup"][0]:
        rises([row[key] for row in D["pickup"]], f"pickup: {key}", strictly=False)
    arena = D["arena"]
    counts(arena["tiers"], "tier", "arena tiers")
    rises([row["from"] for row in arena["tiers"]], "arena tiers: points")
    expect(arena["tiers"][0]["from"] == 0 and arena["tiers"][0]["lose"] == 0,
           "arena: begins at 0, where nothing can be lost")
    expect(len(arena["opponents"]) == 6 and len(arena["week"]) == 6, "arena: six opponents, six bands")
    counts(arena["week"], "grade", "arena bands")
    edges = [0] + [edge for row in arena["week"] for edge in (row["from"], row["to"])]
    expect(all(b == a + 1 for a, b in zip(edges[::2], edges[1::2])), "arena bands: one place after the other")
    expect(all(row["from"] <= row["to"] for row in arena["week"]), "arena bands: each from its first place to its last")
    for row in arena["opponents"] + arena["week"]:
        gift(row, "arena", PLAIN)
    expect(all(row["type"] in (1, 2, 3, 5, 9, 10, 11, 12, 13) for row in arena["week"]),
           "arena bands: gifts that fly to their counter")


def minigames():
    rows, segments = D["minigames"], economy.MODES["minigames"]["segments"]
    counts(rows, "number", "minigames")
    expect(len(rows) == 220 and {row["type"] for row in rows} == {1, 2, 3, 5, 6},
           "minigames: 220 stages of types 1, 2, 3, 5, 6")
    for row in rows:
        kind, begin, name = row["type"], row["begin"], f"minigame {row['number']}"
        stage = begin["stage"]
        if kind == 1:
            _, balls, target, *rest = stage
            stars, zones = rest[:3], rest[3:]
            expect(len(zones) == 5 and sum(zones) == balls and max(zones) <= 5, f"{name}: balls of the zones")
            expect(stars[2] <= balls + sum(map(bool, zones)), f"{name}: three stars can be reached")
        elif kind in (2, 3):
            course, stars = stage[1:7], stage[-3:]
            pieces = [piece for piece in course if piece != 99]
            expect(len(stage) == (10 if kind == 2 else 11) and pieces and course == pieces + [99] * (6 - len(pieces)),
                   f"{name}: pieces of course, then 99")
            expect(all(1 <= piece <= segments for piece in pieces), f"{name}: pieces that exist")
            worth = economy.MODES["minigames"]["dunk_gold" if kind == 2 else "dribble_gold"]
            gold = sum(worth[piece - 1] for piece in pieces) + 5 * (kind == 2)
            expect(stars[2] <= gold, f"{name}: three stars can be reached")
        elif kind == 5:
            cards, stars = [card for line in stage for card in line[2:]], [-second for second in begin["star"]]
            faces = range(1, economy.MODES["minigames"]["faces"] + 1)
            expect(len(cards) == 16 and all(cards.count(card) == 2 and card in faces for card in cards),
                   f"{name}: eight pairs")
            expect(5 <= begin["table"][1] <= 10, f"{name}: hearts")
        else:
            blocks, stars = [line[2:] for line in stage], begin["star"]
            expect([len(line) for line in blocks] == [5] * 6, f"{name}: six lines of five blocks")
            expect(all(block[0] in "+-*/" and int(block[1:]) > 0 for line in blocks for block in line),
                   f"{name}: a sign and a number on each block")
            good, highest = economy.ways(blocks, begin["table"][2])
            expect(good > .03 and highest < 1_000_000, f"{name}: ways to the goal")
        rises(stars, f"{name}: stars")
    counts(D["star-rewards"], "id", "star rewards")
    rises([row["stars"] for row in D["star-rewards"]], "star rewards: totals")
    expect(D["star-rewards"][-1]["stars"] <= 660, "star rewards: no more than there are stars")
    expect(all(row["type"] == HAT and 1 <= row["param"] <= len(D["hats"]) for row in D["star-rewards"]),
           "star rewards: a hat that exists")


def clubs():
    names = [row["nick"] for row in D["clubs"]]
    expect(len(names) >= 100 and len({name.lower() for name in names}) == len(names),
           "clubs: a hundred at least, no name twice")
    expect(all(5 <= len(name) <= 10 and name.isascii() and name.isalnum() and not name.isdigit() for name in names),
           "clubs: 5 to 10 letters or digits")
    expect(all(1 <= row["emblem"] <= EMBLEMS for row in D["clubs"]), "clubs: an emblem that exists")
    leagues = [row["league"] for row in D["clubs"]]
    expect(all(leagues.count(league) >= 15 for league in range(1, 7)), "clubs: fifteen rivals in each league")


def post():
    languages = {path.stem for path in (economy.ROOT / "assets" / "texts").glob("*.tsv") if path.stem.isupper()}
    letters = [(f"letter {row['subject']}", row) for row in D["letters"]]
    for name, row in letters + [(f"notice of {row['from']}", row) for row in D["notices"]]:
        expect({text["language"] for text in row["texts"]} == languages and all(text["title"] for text in row["texts"]),
               f"{name}: a title in each language")
    for row in D["notices"]:
        pictures = economy.ROOT / "assets" / "pictures"
        expect((pictures / f"banner-{row['popupid']}.webp").exists(), f"notice of {row['from']}: a picture that exists")
        expect(all(re.fullmatch(r"\d\d-\d\d", row[day]) for day in ("from", "to")) and row["from"] <= row["to"],
               f"notice of {row['from']}: days of one year")
        expect(all(text["text"] for text in row["texts"]), f"notice of {row['from']}: a text in each language")
        told = {word for text in row["texts"] for word in re.findall(r"[A-Z][A-Z0-9]{4,}", text["text"])}
        expect(told <= {code["code"] for code in D["codes"]},
               f"notice of {row['from']}: it tells of {', '.join(told)}, which must be a gift code")
    for row in D["codes"]:
        gift(row["gift"], f"code {row['code']}")
        expect(row["code"].isascii() and row["code"].isalnum() and row["code"].isupper(),
               f"code {row['code']}: capital letters and digits")


def first_tour():
    """Shop, draft, rank-up, clutch time, two buildings, a training: one after the other from the start balance."""
    start, tour, rules = D["start"], economy.RULES["tour"], D["rules"]
    gems, hat = start["gem"], D["hats"][tour["hat"] - 1]
    expect(gems == 1080, "tour: it shows gifts of 1,080 gems, the club must have them")
    expect(hat["boxId"] == 3 and 0 < hat["gemPrice"] <= min(1000, gems),
           "tour: the third hat costs gems, at most 1,000")
    draft = next(row for row in D["draft"] if row["leagues"][0] <= 6 <= row["leagues"][1])
    for place in tour["draftPlaces"]:
        slot, chips = draft["slots"][place - 1], hat["first"]
        expect(chips["param"] == slot["chipKind"] and chips["num"] >= slot["chipPrice"],
               "tour: its chips buy either player")
    expect(rules["club"]["roster"] > 10, "tour: room for one more")
    gems -= hat["gemPrice"]
    rows = sum(row["RANK_LV_STACK"] for row in RANKS if row["RANK_ID"] == 1) // LEVELS[0]["LEVEL_EXP"]
    dearest = max(sum(row[f"COST_{grade}"] for row in LEVELS[:rows]) for grade in (1, 2))
    expect(start["money"] >= dearest, f"tour: a rank-up costs {dearest} dollars")
    expect(rows <= 60, "tour: two seconds of holding the button fill the gauge")
    expect(rules["boosts"]["speedFree"] >= 1 and rules["boosts"]["clutch"] >= 1, "tour: a free speed-up, a clutch time")
    first = sorted(D["buildings"], key=lambda row: row["order"])[:tour["buildings"]]
    expect([row["id"] for row in first] == [1, 2] and all(row["unlockLv"] == 1 for row in first),
           "tour: the first two buildings are open")
    expect(first[1]["type"] == 2, "tour: the second one trains")
    expect(gems >= sum(row["price"] for row in first), "tour: gems for both")
    expect(start["ball"] >= D["training"][0]["price"], "tour: balls for a training")
    store = D["building-levels"][0]["store"]
    expect(D["training"][0]["price"] <= store and D["training"][1]["price"] <= 2 * store,
           "tour: one new building holds the balls for a first training, both for a second")
    first_level = D["setplays"]["levels"][0]
    expect(start["play"] >= max(first_level["coin2"], first_level["coin3"]), "tour: coins for a set play")
    expect(start["tactic"] >= D["tactics-levels"][0]["coins"], "tour: coins for a tactic")
    expect(any(row["unlockLv"] == 1 for row in D["setplays"]["plays"]), "tour: a set play is open")
    expect(D["leagues"][5]["starCab"] >= 10 * 2 + 1, "tour: ten players of two stars and a better one find a place")


def main():
    for name, value in D.items():
        whole([{key: item for key, item in row.items() if key != "rating"} for row in value] if name == "pickup" else
              {key: item for key, item in value.items() if key != "club"} if name == "rules" else value, name)
    expect(D == {name: json.loads(json.dumps(make())) for name, make in economy.DATA.items()},
           "data/ is older than input/: run economy.py")
    expect([LEVELS, RANKS] == list(economy.player_tables()),
           "PlayerLevel or PlayerRank is older than input/: run economy.py")
    for test in club, town, leagues, shop, gifts, missions, modes, minigames, clubs, post, first_tour:
        test()
    tell()


if __name__ == "__main__":
    main()
