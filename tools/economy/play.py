#!/usr/bin/env python3
"""Plays two months with the data sets, as three kinds of players:   ./play.py [clubs of each kind]

Prints what they reach, tests it against the goals below and draws curves.svg. The players never watch an advert and
do nothing clever: after each game they spend what they have on the nearest improvement. Matches are decided by the
difference of the teams' ratings: one point more wins 59 of 100 games, four points 82, as in whole matches.
"""
import itertools, json, math, random, sys
from collections import Counter, defaultdict
from pathlib import Path
from statistics import median
import economy

HERE = Path(__file__).resolve().parent
D = {path.stem: json.loads(path.read_text()) for path in economy.DATA_FOLDER.glob("*.json")}
LEVELS, RANKS, PEOPLE = (json.loads((economy.TABLES / f"{name}.json").read_text())["data"] for name in ("PlayerLevel", "PlayerRank", "Player"))
MATCHES = {row["league"]: row for row in json.loads((HERE.parent / "tables" / "measured.json").read_text())}


def grade(number):
    """The average player of a grade."""
    rows = [row for row in PEOPLE if row["GRADE"] == number]
    mean = lambda *names: sum(row[name] for row in rows for name in names) / len(rows) / len(names)
    return {"mean": mean(*(f"STAT_{n}" for n in range(1, 11))), "room": mean(*(f"STAT_{n}_MAX" for n in range(1, 11))), "seasons": mean("SEASON"),
            "sale": mean("PRICE"), "retire_dollars": mean("DOLLAR_RETIRE"), "retire_gems": mean("GEM_RETIRE")}


GRADES = {number: grade(number) for number in range(1, 6)}
LEAGUES = {row["league"]: row for row in D["leagues"]}
CLUB, HOURS, AWAY, TICKETS, BOOSTS = (D["rules"][name] for name in ("club", "hours", "away", "tickets", "boosts"))
DOLLAR, GEM, BALL, PASS, EXP, CHIP, HAT, TICKET, CURE, PILL, PLAY, TACTIC = 1, 2, 3, 4, 5, 6, 7, 9, 10, 11, 12, 13

DAYS = 60
PLAYERS = {"20 minutes": [(19, 20)], "an hour": [(8, 30), (20, 30)], "three hours": [(8, 45), (13, 45), (18, 45), (22, 45)]}   # hour, minutes
# Minutes that things take; clutch time cuts a league game short. A whole game runs at one and a half times the usual speed
# with the free speed-ups, and has a minute of breaks and results.
MINUTES = {"clutch": 2.2, "pickup": 1.8, "arena": 1.8, "minigame": 1.3}
CALLS = 3                                        # points of rating that it is worth to call each skill and to look at the odds now and then: else any card brings 2, the surest one 6: ../tables/README.md
SPEED, BREAKS, SHOWN = 1.5, 1, 12                # pickup and arena games show so many possessions of each side

# Hidden levels at which the ranks end, what each rank has brought, and the dollars paid up to each level.
RANK_ENDS = [sum(row["RANK_LV_STACK"] for row in RANKS if row["RANK_ID"] <= rank) // 10 for rank in range(1, CLUB["maxRank"])]
RISEN = [sum(row["RISE"] for row in RANKS if row["RANK_ID"] < rank) / 10 for rank in range(CLUB["maxRank"] + 1)]
PAID = {grade: [0] for grade in GRADES}
for grade, paid in PAID.items():
    for row in LEVELS:
        paid.append(paid[-1] + row[f"COST_{grade}"])


class Athlete:
    def __init__(self, grade, season):
        self.grade, self.season, self.level, self.rank, self.trained = grade, season, 0, 1, [0] * 10

    @property
    def rating(self):
        grown = RISEN[self.rank] + sum(self.trained) / 10
        return GRADES[self.grade]["mean"] + min(grown, GRADES[self.grade]["room"])

    @property
    def income(self):
        return LEVELS[self.level][f"INCOME_{self.grade}"]

    def to_rankup(self):
        return PAID[self.grade][RANK_ENDS[self.rank - 1]] - PAID[self.grade][self.level] if self.rank < CLUB["maxRank"] else math.inf


def strength(ratings, tactic, plays):
    """In points of rating. Starters play three quarters of a match; a buff of 60 thousandths is worth 0.9 points, a level of all five set plays 0.11."""
    ratings = sorted(ratings, reverse=True)
    return .75 * sum(ratings[:5]) / 5 + .25 * sum(ratings[5:10]) / 5 + D["tactics-levels"][tactic - 1]["buff"] * .015 + .11 * plays


def field(league):
    """The fifteen other clubs, weakest first: in this order they are met, round after round."""
    row = LEAGUES[league]["opponents"]
    athletes = [GRADES[g]["mean"] for g in GRADES for _ in range(row["grades"][g - 1])]
    low, high = row["plus"]
    return [strength([athlete + low + (high - low) * n / 14 for athlete in athletes], row["tactic"], row["tactic"]) for n in range(15)]


FIELDS = {league: field(league) for league in LEAGUES}


def odds(difference):
    return 1 / (1 + math.exp(-.38 * difference))


class Club:
    def __init__(self, sessions, seed):
        self.chance, self.sessions = random.Random(seed), sessions
        start = D["start"]
        self.have = Counter({DOLLAR: start["money"], GEM: start["gem"], BALL: start["ball"], PLAY: start["play"],
                             TACTIC: start["tactic"], CURE: start["cure"], PILL: start["pill"], TICKET: start["ticket"]})
        self.earned, self.spent = Counter(), Counter()
        self.athletes = [Athlete(2, 1) for _ in range(5)] + [Athlete(1, 1) for _ in range(5)]
        self.town, self.plays, self.tactic, self.other_tactics = {}, Counter(), 1, 1
        self.level, self.exp, self.league, self.season = 1, 0, 6, 1
        self.wins = self.games = self.meter = self.hats = 0
        self.chapter, self.stage, self.flags, self.best_tier, self.stars, self.star_row, self.mini_stage = 1, 1, 0, 1, 0, 0, 0
        self.tickets, self.ready = {"pickup": TICKETS["pickup"], "arena": TICKETS["arena"]}, defaultdict(float)
        self.guide = self.guide_count = self.pass_step = self.pass_points = self.pass_tier = 0
        self.pass_taken, self.league_count, self.claimed, self.trades = [0, 0, 0], Counter(), set(), Counter()
        self.improved = Counter()
        self.special, self.series, self.banks = [0, 0], None, Counter()
        self.minutes, self.first, self.visits, self.seasons, self.days = 0, {}, [], [], []
        self.line_up()

    def gain(self, what):
        """Something that stays: a new athlete, a rank-up, a level, a floor, a point of rating, a league."""
        self.first.setdefault(what, (self.day, self.minutes))
        self.visits[-1][1].append(what)

    # ---- giving and taking

    def get(self, kind, num, param=0):
        if kind == HAT:
            self.open_hat(param)
        elif kind == EXP:
            self.exp += num
            while self.level < len(D["levels"]) and self.exp >= D["levels"][self.level - 1]["maxExp"]:
                self.exp -= D["levels"][self.level - 1]["maxExp"]
                self.level += 1
                self.get(DOLLAR, D["levels"][self.level - 1]["dollars"])
                self.gain("level")
        elif kind == PASS:
            self.pass_points += num
        else:
            key = (CHIP, param) if kind == CHIP else kind
            self.have[key] += int(num)
            self.earned[key] += int(num)

    def pay(self, num, kind, param=0):
        key = (CHIP, param) if kind == CHIP else kind
        if self.have[key] < num:
            return False
        self.have[key] -= num
        self.spent[key] += num
        return True

    def gift(self, row):
        """A scheduled gift; dollars and balls grow with the league, dollars with the account level as well."""
        worth = LEAGUES[self.league]["worth"] / 100 if row["type"] in (DOLLAR, BALL) else 1
        self.get(row["type"], row["num"] * worth * (D["levels"][self.level - 1]["multi"] / 10 if row["type"] == DOLLAR else 1), row["param"])

    def open_hat(self, number, bought=False):
        hat = D["hats"][number - 1]
        draw = self.chance.choices(hat["contents"], [row["weight"] for row in hat["contents"]])[0]
        if bought:
            self.hats, self.meter = self.hats + 1, self.meter + 1
            if self.hats == 1:
                draw = hat["first"]
            elif self.meter == D["rules"]["shop"]["hatMeter"]:
                draw, self.meter = hat["full"], 0
        self.get(CHIP, draw["num"], draw["param"])

    # ---- matches

    def line_up(self):
        """The best ten within the league's stars: where there are too many, the cheapest star goes first."""
        athletes = sorted(self.athletes, key=lambda athlete: -athlete.rating)
        team = athletes[:10]
        while sum(athlete.grade for athlete in team) > LEAGUES[self.league]["starCab"]:
            swaps = [((1 if n < 5 else .33) * (out.rating - athlete.rating) / (out.grade - athlete.grade), n, athletes.index(athlete))
                     for n, out in enumerate(team) for athlete in athletes if athlete not in team and athlete.grade < out.grade]
            if not swaps:
                break
            _, n, index = min(swaps)
            team[n] = athletes[index]
            team.sort(key=lambda athlete: -athlete.rating)
        self.team = team

    def power(self):
        return strength([athlete.rating for athlete in self.team], self.tactic, 1 + sum(sorted(self.plays.values())[-5:]) / 5)

    def rival(self, place):
        rating = FIELDS[self.league][place]
        if self.season > 1:
            return max(rating, self.power() - CLUB["behindLater"])
        behind = CLUB["mostBehind"][(place + 2) % 3]
        return max(rating - CLUB["headStart"] * (1 - place / 14), self.power() - behind)

    def wins_against(self, rating, attended=True):
        if self.season == 1 and not attended:        # as in PlayAway in server/League.cpp
            rating = min(rating, self.power())
        return self.chance.random() < odds(self.power() - rating + CALLS * attended)

    def court_dollars(self, short=False):
        """Every possession pays, whoever has the ball; each own basket pays the incomes of all ten."""
        match = MATCHES[self.league]
        share = SHOWN / match["possessions"] if short else 1
        return share * (2 * match["possessions"] * LEAGUES[self.league]["possessionDollars"] + match["baskets"] * sum(athlete.income for athlete in self.team))

    def lasts(self, game):
        return MINUTES[game] if game in MINUTES else MATCHES[self.league]["minutes"] / SPEED + BREAKS

    def town_dollars(self):
        return sum(D["building-levels"][lv - 1]["dollars"] for n, (lv, _) in self.town.items() if D["buildings"][n - 1]["type"] == 3)

    def league_game(self, attended=True):
        if self.series:
            won = self.playoff_game(attended)
        else:
            place = self.games % 15
            isTour = self.season == 1 and not self.games  # nearly always won: ../tables/README.md
            won = self.chance.random() < .97 if isTour else self.wins_against(self.rival(place), attended)
            self.games, self.wins, self.today = self.games + 1, self.wins + won, self.today + attended
            if self.season == 1 and self.games <= 3:
                self.first_wins = self.wins
        result = LEAGUES[self.league]["win" if won else "loss"]
        dollars = self.court_dollars() + result["money"] + self.town_dollars()
        self.get(DOLLAR, dollars * (1 if attended else AWAY["gameShare"] / 100))
        if attended:
            self.get(GEM, result["cash"])
            self.get(PASS, result["bp"])
            self.get(EXP, result["exp"])
            self.count(1, 1)
            self.league_count[1] += 1
            self.special = [self.special[0] + 1, self.special[1] + won]
            self.fill_bank(won)
            for row in D["boxes"]:
                for content in row["gifts"] if row["game"] == self.today else ():
                    self.gift(content)
            if self.today == 6:
                self.today = 7
                self.get(GEM, LEAGUES[self.league]["day"]["num"])
            for _ in self.team:
                for percent, remedy, row in ("tiredPercent", PILL, D["chipshop"][6]), ("injuredPercent", CURE, D["chipshop"][7]):
                    if self.chance.random() < CLUB[percent] / 100 and not self.pay(1, remedy) and self.pay(row["price"], BALL):
                        self.get(remedy, row["num"] - 1)

    def fill_bank(self, won):
        bank = D["offers"]["winBank" if won else "loseBank"]
        self.banks[won] += bank["step"]
        if bank["start"] + self.banks[won] >= bank["full"]:
            self.banks[won] = 0
            self.get(GEM, bank["full"] * (100 + bank["bonus"]) // 100)
        return won

    def playoff_game(self, attended):
        """Series to 2, 2 and 4 wins against stronger and stronger clubs."""
        mine, theirs, series = self.series
        won = self.wins_against(self.rival((9, 11, 13)[series]), attended)
        mine, theirs = mine + won, theirs + (not won)
        self.series = mine, theirs, series
        if (2, 2, 4)[series] in (mine, theirs):
            self.finish = series + won
            self.series = (0, 0, series + 1) if won and series < 2 else None
            if self.finish == 3:
                self.gain("title")
        return won

    def cup_game(self):
        self.get(DOLLAR, self.court_dollars())
        self.get(EXP, LEAGUES[self.league]["loss"]["exp"])
        if self.fill_bank(self.wins_against(self.rival(3 * self.cup + 2))):
            self.gift(D["tournament"][self.cup])
            self.cup += 1
            if self.cup == 5:
                self.gain("cup")
        else:
            self.cup = 5

    def pickup_game(self):
        row = D["pickup"][self.chapter - 1]
        self.tickets["pickup"] -= 1
        self.get(DOLLAR, self.court_dollars(short=True))
        self.count(2, 3)
        if self.fill_bank(self.wins_against(row["rating"])):
            for kind, name in (DOLLAR, "rewardMoney"), (PLAY, "rewardSetplay"), (TACTIC, "rewardTactics"), (PASS, "rewardBP"), (EXP, "rewardExp"):
                self.get(kind, row[name])
            self.stage += 1
            if self.stage == 7:
                self.stage, self.chapter = 1, self.chapter + 1
                self.get(GEM, row["clearGems"])
                self.gain("chapter")

    def arena_game(self):
        self.tickets["arena"] -= 1
        place = self.arena = (self.arena + 1) % 6
        tier = [row for row in D["arena"]["tiers"] if row["from"] <= self.flags][-1]
        won = self.chance.random() < odds(2.5 - place)
        self.get(DOLLAR, self.court_dollars(short=True) + tier["rewardMoney"] * (1 if won else .3))
        self.get(EXP, tier["rewardExp"])
        self.get(PASS, tier["rewardBP"])
        if won:
            self.gift(D["arena"]["opponents"][place])
        self.flags = max(0, self.flags + (tier["win"] if won else -tier["lose"]))
        if tier["tier"] > self.best_tier:
            self.best_tier = tier["tier"]
            self.gain("arena tier")
        self.count(None, 68)

    def minigame(self):
        if self.mini_stage < len(D["minigames"]):
            won = self.chance.choices((0, 1, 2, 3), (10 + 3 * D["minigames"][self.mini_stage]["level"], 30, 30, 20))[0]
            self.stars, self.mini_stage = self.stars + won, self.mini_stage + (won > 0)
        elif self.stars < 3 * len(D["minigames"]) and self.chance.random() < .2:
            self.stars += 1                      # an old stage, played better
        if self.star_row < len(D["star-rewards"]) and self.stars >= D["star-rewards"][self.star_row]["stars"]:
            row = D["star-rewards"][self.star_row]
            self.open_hat(row["param"])
            self.gift({"type": row["type2"], "num": row["num2"], "param": 0})
            self.star_row += 1
        self.count(None, 69)

    # ---- spending

    def spend(self):
        while self.build_or_buy_hat() or self.draft() or self.develop() or self.train() or self.learn():
            pass

    def build_or_buy_hat(self):
        for row in sorted(D["buildings"], key=lambda row: row["order"]):
            if row["id"] not in self.town and row["unlockLv"] <= self.level:
                if not self.pay(row["price"], GEM):
                    return False
                self.town[row["id"]] = 1, self.now
                self.gain("building")
                return True
        if self.pay(D["hats"][2]["gemPrice"], GEM):
            self.open_hat(3, bought=True)
            return True
        return False

    def draft(self):
        """Whoever lifts the team once he has grown like the others; chips that buy nobody go up a colour."""
        slots = next(row["slots"] for row in D["draft"] if row["leagues"][0] <= self.league <= row["leagues"][1])
        for slot in sorted(slots, key=lambda slot: slot["chipKind"]):
            kind, grade = slot["chipKind"], slot["grade"]
            offered = sum(other["chipKind"] == kind for other in slots)
            if self.have[CHIP, kind] < slot["chipPrice"] or self.drafted[kind] >= offered:
                continue
            before, athlete = self.power(), Athlete(grade, self.season)
            athlete.rank = max(2, sorted(other.rank for other in self.team)[4] - 1)
            self.athletes.append(athlete)
            self.line_up()
            useful = self.power() > before + .05 or athlete in self.team
            athlete.rank = 1
            if not useful:
                self.athletes.remove(athlete)
                self.line_up()
                self.drafted[kind] = offered
                continue
            self.pay(slot["chipPrice"], CHIP, kind)
            self.drafted[kind] += 1
            if len(self.athletes) > CLUB["roster"]:
                worst = min((athlete for athlete in self.athletes if athlete not in self.team), key=lambda athlete: athlete.rating - 6 * athlete.grade)
                self.athletes.remove(worst)
                self.get(DOLLAR, GRADES[worst.grade]["sale"])
            self.line_up()
            self.gain(f"{grade} stars")
            self.count(None, 12)
            return True
        for row, keep in zip(D["chipshop"], (0, 10, 10, 20)):
            period = row["slotId"], self.day if row["period"] == 1 else (self.day - 1) // 7
            if self.trades[period] < row["max"] and self.have[CHIP, row["priceParam"]] >= row["price"] + keep:
                self.trades[period] += 1
                self.pay(row["price"], CHIP, row["priceParam"])
                self.gift(row)
                return True
        return False

    def develop(self):
        """The next rank-up or the next floor, whichever costs less."""
        athlete = min(self.team, key=lambda athlete: athlete.to_rankup() * (1 if athlete in self.team[:5] else 2.2))
        floors = [(D["building-levels"][lv - 1]["cost"], n) for n, (lv, _) in self.town.items() if lv < D["buildings"][n - 1]["lvMax"]]
        if floors and min(floors)[0] <= .8 * athlete.to_rankup():
            price, n = min(floors)
            if not self.pay(price, DOLLAR):
                return False
            self.town[n] = self.town[n][0] + 1, self.town[n][1]
            self.gain("floor")
            return True
        if athlete.rank == CLUB["maxRank"]:
            return False
        while athlete.level < RANK_ENDS[athlete.rank - 1]:
            if not self.pay(LEVELS[athlete.level][f"COST_{athlete.grade}"], DOLLAR):
                return False
            athlete.level += 1
            self.count(3, 4)
            self.league_count[5] += 1
        athlete.rank += 1
        self.gain("rank-up")
        return True

    def train(self):
        ratings = [D["buildings"][n - 1]["stat"] - 1 for n in self.town if D["buildings"][n - 1]["stat"]]
        choices = [(D["training"][athlete.trained[rating]]["price"] * (1 if place < 5 else 3), place, rating)
                   for place, athlete in enumerate(self.team) if athlete.rating < GRADES[athlete.grade]["mean"] + GRADES[athlete.grade]["room"]
                   for rating in ratings if athlete.trained[rating] < len(D["training"])]
        if not choices:
            return False
        _, place, rating = min(choices)
        trained = self.team[place].trained
        if not self.pay(D["training"][trained[rating]]["price"], BALL):
            return False
        trained[rating] += 1
        self.league_count[2] += 1
        self.gain("training")
        return True

    def learn(self):
        """Set plays in use, the chosen tactic, and the others five levels behind it."""
        chosen = self.tactic <= self.other_tactics + 5 and self.tactic < len(D["tactics-levels"])
        level = self.tactic if chosen else self.other_tactics
        price = D["tactics-levels"][level - 1]["coins"] * (1 if chosen else min(9, self.level // 4))
        if price and self.pay(price, TACTIC):
            self.tactic, self.other_tactics = self.tactic + chosen, self.other_tactics + (not chosen)
            self.league_count[3] += 1
            self.gain("tactic")
            return True
        plays = [row for row in D["setplays"]["plays"] if row["unlockLv"] <= self.level and self.plays[row["id"]] < row["levelMax"] - 1]
        if plays:
            row = min(plays[-5:], key=lambda row: self.plays[row["id"]])
            if self.pay(D["setplays"]["levels"][self.plays[row["id"]]]["coin%d" % row["points"]], PLAY):
                self.plays[row["id"]] += 1
                self.league_count[4] += 1
                self.gain("set play")
                return True
        return False

    # ---- missions and the pass

    def count(self, daily, guide=None):
        """A deed counts for the day's missions and, while it is asked for, for the guide's."""
        self.daily_count[daily] += 1
        if guide in (4, 7):  # levels and balls count before their turn, too
            self.improved[guide] += 1
        elif self.guide < len(D["missions-guide"]) and D["missions-guide"][self.guide]["MISSION_TYPE"] == guide:
            self.guide_count += 1

    def claim(self):
        for row in D["missions-daily"]["missions"]:
            if row["ID"] not in self.daily_done and self.daily_count[row["MISSION_TYPE"]] >= row["NUM"]:
                self.daily_done[row["ID"]] = row["POINT"]
                self.gift({"type": row["REWARD_TYPE"], "num": row["REWARD_NUM"], "param": 0})
        if "chest" not in self.daily_done and sum(self.daily_done.values()) >= D["missions-daily"]["needed"]:
            self.daily_done["chest"] = 0
            self.open_hat(D["missions-daily"]["chest"])
            self.gain("daily chest")
        open_ = [(self.league, row, self.league_count[row["type"]]) for rows in D["missions-league"] if rows["league"] == self.league for row in rows["missions"]]
        open_ += [("special", row, self.special[row["type"] - 1]) for row in D["missions-special"] if 3 <= self.day <= 7]
        for where, row, counter in open_:
            if (where, row["id"]) not in self.claimed and counter >= row["target"]:
                self.claimed.add((where, row["id"]))
                self.gift({"type": row["rewardType"], "num": row["rewardNum"], "param": row["rewardParam"]})
                self.gain("mission")
        while self.guide < len(D["missions-guide"]) and self.guide_done(D["missions-guide"][self.guide]):
            self.get(GEM, D["missions-guide"][self.guide]["REWARD_NUM"])
            self.improved[D["missions-guide"][self.guide]["MISSION_TYPE"]] = 0
            self.guide, self.guide_count = self.guide + 1, 0
        while self.pass_step < len(D["pass"]) and self.pass_points >= D["pass"][self.pass_step]["battlePoint"]:
            self.pass_points -= D["pass"][self.pass_step]["battlePoint"]
            self.pass_step += 1
        for tier, track in enumerate(("free", "vip", "dia")[:self.pass_tier + 1]):
            for row in D["pass"][self.pass_taken[tier]:self.pass_step]:
                self.gift(row[track])
                self.pass_taken[tier] += 1
                self.count(4)

    def guide_done(self, row):
        kind, target = row["MISSION_TYPE"], row["NUM"]
        building = economy.building_of(kind, D["buildings"])
        if building:
            level, _ = self.town.get(building, (0, 0))
            return level > (target if kind in economy.RAISE else 0)
        if kind in (4, 7):
            return self.improved[kind] >= target
        return self.guide_count >= target if kind in (1, 3, 12, 68, 69) else True

    # ---- days

    def session(self, hour, minutes):
        self.now = 24 * (self.day - 1) + hour
        self.visits.append((self.day, []))
        left = minutes - 3                       # looking around, collecting, choosing
        if hour == self.sessions[0][0]:
            if self.day == 1:                    # story, team creation, the first minutes on the court
                left, self.minutes = left - 5, 5
            self.gift(D["attendance"][(self.day - 1) % 21])
        self.collect(self.now - self.last if self.last else 0)
        later = sum(length for at, length in self.sessions if at > hour)
        for count in itertools.count():
            self.spend()
            self.claim()
            game = self.next_game(count, left, later)
            if game is None:
                break
            left -= self.lasts(game)
            self.minutes += self.lasts(game)
            if game == "clutch":
                self.clutch -= 1
            {"clutch": self.league_game, "league": self.league_game, "cup": self.cup_game, "pickup": self.pickup_game,
             "arena": self.arena_game, "minigame": self.minigame}[game]()
        self.minutes += 3
        self.last = self.now + minutes / 60

    def collect(self, away):
        """What so many hours have brought."""
        wheel = self.chance.choice(D["spins"]["freeTable"])
        for name, free in (("hatFree", {"type": HAT, "num": 1, "param": 1}), ("freeReward", {"type": DOLLAR, "num": D["adverts"][0]["NUM"], "param": 0}),
                           ("spinFree", {"type": wheel["TYPE"], "num": wheel["NUM"], "param": wheel["PARAM"]})):
            if self.now >= self.ready[name]:
                self.ready[name] = self.now + HOURS[name]
                self.gift(free)
        if self.pay(1, TICKET):
            self.open_hat(2)
            self.count(6)
        for n, (lv, since) in self.town.items():
            if D["buildings"][n - 1]["type"] != 4:
                row = D["building-levels"][lv - 1]
                self.get(BALL, min((self.now - since) * 12 * row["ballsPer5min"], row["store"] * (1 + D["levels"][self.level - 1]["store"] / 100)))
                self.town[n] = lv, self.now
                self.count(5, 7)
        self.get(DOLLAR, min(away, AWAY["offlineHours"]) * 60 * AWAY["offlineAMinute"] * LEAGUES[self.league]["worth"] / 100)
        self.tickets["pickup"] = min(TICKETS["pickup"], self.tickets["pickup"] + away * 60 / TICKETS["pickupMinutes"])
        if away >= TICKETS["arenaRefillHours"]:
            self.tickets["arena"] = TICKETS["arena"]
        if self.now >= self.ready["clutch"]:
            self.clutch, self.ready["clutch"] = BOOSTS["clutch"], self.now + BOOSTS["clutchHours"]

    def next_game(self, count, left, later):
        """In turns, and every second time what the guide asks for; None when no time is left."""
        league = self.series if self.day % 7 == 0 else self.today < 6
        if league and self.clutch and left + later < 12 + (6 - self.today) * self.lasts("league"):
            choices = ["clutch"]                 # who has the time watches whole games
        else:
            choices = [name for name, is_open in (("pickup", self.tickets["pickup"] >= 1 and self.chapter <= 30), ("arena", self.tickets["arena"]),
                                                  ("league", league), ("minigame", True), ("cup", self.cup < 5)) if is_open]
        choices = [name for name in choices if self.lasts(name) <= left]
        if not choices:
            return None
        mission = D["missions-guide"][self.guide]["MISSION_TYPE"] if self.guide < len(D["missions-guide"]) else None
        asked = {3: "pickup", 68: "arena", 69: "minigame"}.get(mission)
        return asked if asked in choices and count % 2 else choices[count % len(choices)]

    def run(self):
        self.last = self.arena = self.clutch = 0
        for self.day in range(1, DAYS + 1):
            self.today = self.cup = 0
            self.daily_count, self.daily_done, self.drafted = Counter(), {}, Counter()
            earned, spent = self.earned.copy(), self.spent.copy()
            if self.day % 7 == 0:
                self.close_table()
            for session in self.sessions:
                self.session(*session)
            # The club plays what is left of the day without its player.
            while self.series or self.day % 7 and self.games % 36 < self.day % 7 * 6 and self.games < self.day % 7 * 6:
                self.league_game(attended=False)
            self.days.append({"league": self.league, "level": self.level, "rating": self.power(), "have": self.have.copy(), "earned": self.earned - earned,
                              "spent": self.spent - spent, "5-stars": sum(athlete.grade == 5 for athlete in self.team), "floors": sum(lv for lv, _ in self.town.values()),
                              "town": len(self.town), "guide": self.guide, "chapter": self.chapter, "rank": sum(athlete.rank for athlete in self.team[:5]) / 5})
            if self.day % 7 == 0:
                self.end_season()
            self.days[-1]["gains"] = sum(what not in ("training", "floor") for day, found in self.visits if day == self.day for what in found)
        return self

    def close_table(self):
        """After 36 games; the other clubs play against the same field."""
        clubs = FIELDS[self.league]
        mean = (sum(clubs) + self.power()) / 16
        others = [sum(self.chance.random() < odds(club - mean) for _ in range(36)) for club in clubs]
        if self.season == 1:                     # strong against weak on the first day, then against equals
            others = [sum(self.chance.random() < (.5 if game > 6 else .1 if n < 7 else .9) for game in range(1, 37)) for n in range(15)]
        self.place = 1 + sum(wins + self.chance.random() > self.wins + .5 for wins in others)
        self.finish, self.series = 0, (0, 0, 0) if self.place <= 8 else None

    def end_season(self):
        self.seasons.append((self.league, self.place, self.wins / self.games))
        row = next(row for row in D["season-rewards"] if row["league"] == self.league)
        if self.place <= 8:
            self.get(GEM, row["ranks"][self.place - 1] + row["playoffs"][3 - self.finish])
            self.pass_tier = max(self.pass_tier, 2 if self.finish == 3 else 1)
        if self.season <= len(D["offers"]["thankyou"]):
            thanks = D["offers"]["thankyou"][self.season - 1]
            self.get(GEM, thanks["gems"])
            self.gift({"type": DOLLAR, "num": thanks["dollars"], "param": 0})
            self.open_hat(thanks["hat"])
        self.get(GEM, self.chance.choices((300, 100, 50, 20), (1, 22, 21, 100))[0])  # the bet on the cup of nations
        place = self.chance.randint(5, 150)
        self.get(GEM, next(band["num"] for band in D["arena"]["week"] if place <= band["to"]))
        if self.place <= LEAGUES[self.league]["promotionRank"]:
            self.league -= 1
            self.league_count.clear()
            self.gain("promotion")
        elif self.place > 16 - LEAGUES[self.league]["relegated"]:
            self.league += 1
        self.season, self.wins, self.games = self.season + 1, 0, 0
        if self.day % D["rules"]["pass"]["days"] == 0:
            self.pass_step = self.pass_points = self.pass_tier = 0
            self.pass_taken = [0, 0, 0]
        for athlete in list(self.athletes):
            if athlete.season + GRADES[athlete.grade]["seasons"] <= self.season and len(self.athletes) > 10:
                self.athletes.remove(athlete)
                kind, pay = (GEM, "retire_gems") if athlete.grade >= 3 else (DOLLAR, "retire_dollars")
                self.get(kind, GRADES[athlete.grade][pay])
        self.line_up()


# ---------------------------------------------------------------- what came of it

CURRENCIES = {"dollars": DOLLAR, "gems": GEM, "balls": BALL, "play coins": PLAY, "tactics coins": TACTIC,
              "gold chips": (CHIP, 1), "purple chips": (CHIP, 2), "blue chips": (CHIP, 3), "green chips": (CHIP, 4)}


def quantile(values, share):
    values = sorted(values)
    return values[min(len(values) - 1, int(share * len(values)))]


def holding(clubs, key):
    """What a club holds at the end of a day, in days of income; from the second week on."""
    return [club.days[day]["have"][key] / max(1, sum(d["earned"][key] for d in club.days[day - 6:day + 1]) / 7) for club in clubs for day in range(13, DAYS)]


def report(name, clubs):
    print(f"\n{name} a day, {len(clubs)} clubs, median")
    reached = "league level rating rank 5-stars town floors chapter guide".split()
    earned = {"  dollars/day": DOLLAR, " gems/day": GEM, "balls/day": BALL}
    print("day", *reached, *earned)
    for day in (1, 3, 7, 14, 21, 28, 42, 60):
        row = {name: median(club.days[day - 1][name] for club in clubs) for name in reached}
        for name, kind in earned.items():
            row[name] = median(sum(d["earned"][kind] for d in club.days[max(0, day - 7):day]) / min(7, day) for club in clubs)
        print(f"{day:3}", *(f"{value:{len(name)},.{int(name in ('rating', 'rank'))}f}" for name, value in row.items()))
    print("seasons:", ", ".join(f"L{median(c.seasons[n][0] for c in clubs):.0f} place {median(c.seasons[n][1] for c in clubs):.0f} won {median(c.seasons[n][2] for c in clubs):.0%}" for n in range(DAYS // 7)))
    for first in ("rank-up", "3 stars", "4 stars", "5 stars", "promotion"):
        found = [club.first.get(first, (99, 0)) for club in clubs]
        print(f"first {first}: day {median(f[0] for f in found):.0f}, nine in ten by day {quantile((f[0] for f in found), .9)}, after {median(f[1] for f in found):.0f} minutes of play")
    for label, key in CURRENCIES.items():
        held = holding(clubs, key)
        idle = [max(map(len, "".join("x" if d["spent"][key] else "." for d in club.days).split("x"))) for club in clubs]
        print(f"   {label:13} held for {median(held):4.1f} days of income, at most {quantile(held, .95):4.1f}; longest time unspent {median(idle):.0f} days")
    for first, last in (1, 7), (8, 28), (29, 60):
        visits = [found for club in clubs for day, found in club.visits if first <= day <= last]
        big = [[what for what in found if what not in ("training", "floor")] for found in visits]
        print(f"   days {first} to {last}: gains in a session {median(map(len, visits)):.0f}, nine in ten have {quantile(map(len, visits), .1)}, none in {sum(not v for v in visits) / len(visits):.1%};"
              f" more than floors and trainings in {sum(map(bool, big)) / len(big):.0%}, {sum(map(len, big)) / len(clubs) / (last - first + 1):.1f} a day")
    print(f"   minutes a day {median(club.minutes for club in clubs) / DAYS:.0f}")


def goals(played):
    """What two months must feel like, as (goal, measured, reached)."""
    clubs = [club for group in played.values() for club in group]
    share = lambda group, test: sum(map(test, group)) / len(group)
    never, hour, short = (99, 999), played["an hour"], played["20 minutes"]
    when = lambda what: lambda club: club.first.get(what, never)[0]
    yield "first rank-up within 10 minutes", f"{max(c.first['rank-up'][1] for c in clubs):.0f} min at most", all(c.first["rank-up"][1] <= 10 for c in clubs)
    for what, day in ("3 stars", 1), ("4 stars", 7):
        in_time = share(clubs, lambda c: when(what)(c) <= day)
        yield f"an athlete with {what} by day {day}", f"{in_time:.0%} of all", in_time >= .97
    days = sorted(map(when("5 stars"), hour))
    third = share(hour, lambda c: 15 <= when("5 stars")(c) <= 21)
    yield "an hour a day: the first five stars in the third week", f"{third:.0%}, median day {median(days):.0f}, {days[0]} to {days[-1]}", third >= .8 and days[-1] <= 22
    empty = share([gains for club in clubs for _, gains in club.visits], lambda gains: not gains)
    yield "something that stays in every session", f"none in {empty:.2%}", empty <= .002
    for label, key, most in ("dollars", DOLLAR, 1), ("balls", BALL, 1), ("gems", GEM, 9), ("blue chips", (CHIP, 3), 9), ("green chips", (CHIP, 4), 9):
        held = max(quantile(holding(group, key), .95) for group in played.values())
        yield f"{label} don't pile up", f"at most {held:.1f} days of income", held <= most
    risen = median(6 - club.league for club in short)
    stay = [max(Counter(league for league, _, _ in club.seasons).values()) for club in short]
    yield "20 minutes a day: a league up every second season", f"{risen:.0f} leagues in {DAYS // 7} seasons, longest stay {quantile(stay, .9)} in nine of ten", 3 <= risen <= 5 and quantile(stay, .9) <= 3
    lost = min(median(club.seasons[n][2] for club in group) for group in played.values() for n in range(DAYS // 7))
    yield "more games won than lost in every season", f"{lost:.0%} in the hardest", lost > .5
    wait = [max(Counter(d["guide"] for d in club.days if d["guide"] < len(D["missions-guide"])).values()) for club in clubs]
    yield "the guide never asks for what can't be done yet for long", f"at most {quantile(wait, .9)} days with one mission for nine of ten", quantile(wait, .9) <= 8
    start = share([club for group in played.values() for club in group], lambda c: c.first_wins >= 2)
    yield "two of the first three games won", f"{start:.0%}", start >= .7


def picture(played):
    """Nine small charts: the middle club of each kind, with a band that holds eight of ten."""
    days = range(1, DAYS + 1)
    of_day = lambda pick: lambda club: [(day, pick(club.days[day - 1])) for day in days]
    def week(pick):
        return lambda club: [(day, sum(pick(d) for d in club.days[max(0, day - 7):day]) / min(day, 7)) for day in days]
    charts = [("League", of_day(lambda d: -d["league"]), lambda v: f"{-v:.0f}"),
              ("Games won in a season, percent", lambda club: [(7 * n + 6, 100 * won) for n, (_, _, won) in enumerate(club.seasons)], None),
              ("Rating of the team", of_day(lambda d: d["rating"]), None),
              ("Five-star athletes in the line-up", of_day(lambda d: d["5-stars"]), None),
              ("Rank of the starters", of_day(lambda d: d["rank"]), None),
              ("Account level", of_day(lambda d: d["level"]), None),
              ("Floors of the town", of_day(lambda d: d["floors"]), None),
              ("Dollars a day, thousands", week(lambda d: d["earned"][DOLLAR] / 1000), None),
              ("Gains a day besides floors and trainings", week(lambda d: d["gains"]), None)]
    colours = dict(zip(played, ("#2a78d6", "#e8710a", "#1d9e75")))
    wide, high, gap, left, top = 400, 190, 74, 56, 112
    out = [f'<svg xmlns="http://www.w3.org/2000/svg" width="{3 * (wide + gap) + left}" height="{3 * (high + gap) + top}" font-family="sans-serif" font-size="14" fill="#3a4252">'
           '<rect width="100%" height="100%" fill="#fff"/>', f'<text x="{left}" y="38" font-size="24" font-weight="bold" fill="#131a28">Two months of Rimward</text>']
    for n, (name, colour) in enumerate(colours.items()):
        out.append(f'<rect x="{left + 170 * n}" y="54" width="22" height="5" rx="2" fill="{colour}"/><text x="{left + 30 + 170 * n}" y="62">{name} a day</text>')
    for n, (title, series, label) in enumerate(charts):
        x0, y0 = left + n % 3 * (wide + gap), top + n // 3 * (high + gap)
        bands = {}
        for name, clubs in played.items():
            runs = [series(club) for club in clubs]
            bands[name] = [(column[0][0], *(quantile([value for _, value in column], share) for share in (.1, .5, .9))) for column in zip(*runs)]
        values = [value for band in bands.values() for point in band for value in point[1:]]
        low, top_ = min(values), max(values)
        step = next(s for s in (m * 10 ** e for e in range(6) for m in (1, 2, 5)) if (top_ - low) / s <= 5)
        low, top_ = math.floor(low / step) * step, math.ceil(top_ / step) * step
        x, y = lambda day: x0 + (day - 1) * wide / (DAYS - 1), lambda value: y0 + high - (value - low) * high / (top_ - low)
        out.append(f'<text x="{x0}" y="{y0 - 14}" font-weight="bold" fill="#131a28">{title}</text>')
        for tick in range(low, top_ + 1, step):
            out.append(f'<path d="M{x0} {y(tick):.0f}h{wide}" stroke="#e3e7ee"/><text x="{x0 - 8}" y="{y(tick) + 5:.0f}" text-anchor="end" font-size="12">{label(tick) if label else f"{tick:,}"}</text>')
        for day in 1, 15, 29, 43, 57:
            out.append(f'<text x="{x(day):.0f}" y="{y0 + high + 18}" text-anchor="middle" font-size="12">{"day " if day == 1 else ""}{day}</text>')
        for name, band in bands.items():
            line = lambda points: " ".join(f"{x(day):.1f},{y(value):.1f}" for day, value in points)
            out.append(f'<polygon points="{line([(p[0], p[1]) for p in band] + [(p[0], p[3]) for p in reversed(band)])}" fill="{colours[name]}" opacity=".13"/>'
                       f'<polyline points="{line([(p[0], p[2]) for p in band])}" fill="none" stroke="{colours[name]}" stroke-width="2.5" stroke-linejoin="round"/>')
    return "\n".join(out + ["</svg>"]) + "\n"


def main():
    count = int(sys.argv[1]) if len(sys.argv) > 1 else 60
    played = {name: [Club(sessions, seed).run() for seed in range(count)] for name, sessions in PLAYERS.items()}
    for name, clubs in played.items():
        report(name, clubs)
    print()
    results = list(goals(played))
    for goal, measured, reached in results:
        print("ok    " if reached else "MISSED", f"{goal}: {measured}")
    Path(__file__).with_name("curves.svg").write_text(picture(played))
    sys.exit(not all(reached for *_, reached in results))


if __name__ == "__main__":
    main()
