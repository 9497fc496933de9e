#!/usr/bin/env python3
"""Plays whole matches in data only, by the rules of the match engine, and measures the balance of the tables:   ./simulate.py

./simulate.py equal edge ratings tactics defences players first hands order choices leagues     only these measurements
./simulate.py -n 20000 equal                                        more matches for each figure (standard 4000)
"""
import json, math, random, re, sys
from multiprocessing import Pool
import tables
from tables import ECONOMY, ROOT

sys.path.append(str(ROOT / "tools" / "plays"))
from compile import compiled

MEASURED = tables.HERE / "measured.json"
load = lambda name: json.loads((tables.OUT / f"{name}.json").read_text())["data"]
THREE, TWO, PAINT, FREE = range(4)
QUARTERS, OVERTIME, PLAY_SECONDS = 4, 10, 10.2
SKILL_STEP = 6                                               # as in PlayInfo::FillNextSkill
SOON, QUICK = 2, 3                                           # possessions, fills; as in IngameInfo::ChargeSkills
LAST_PLAYS, REACHABLE = 6, 6                                 # as in IngameInfo::IsThriller
FOR_EACH_SKILL = .12                                         # as in IngameInfo::TheirAnswer
LASTS, LASTS_LESS, MOST_RESTING = .9, .13, 2                 # as in Condition::Endurance and CheckSubstitution
STAY_FOR, STAY_WITHIN = 12, 9                                # as in PosetionManager::ChangeMen
RESTED = .65                                                 # as in Condition::Rest
EVENS = .02                                                  # as in StagePosetion::Falls
EDGE = .015                                                  # as in StagePosetion::Edge
BENCH_STAMINA = int(re.search(r'staminaOfSubPlayer="(\d+)"', (ROOT / "assets/properties/0_GameProperty/GameProperty.xml").read_text())[1])

ROW = {p["ID"]: p for p in load("Player")}
OFFENCE, DEFENCE = {t["ID"]: t for t in load("TacticsOffenseTable")}, {t["KEY"]: t for t in load("TacticsDefenseTable")}
LEAGUE = {r["LEAGUE"]: r for r in load("LeaguePosetion")}
REBOUNDS = [(r["POINT_O_REB_MIN"], r["POINT_O_REB_MAX"]) for r in load("ReboundTable")]
RATE = [[r["POS_MAX"] / 1000 for r in load(name)] for name in ("Shot3Point", "Shot2Point", "ShotPaintZone", "ShotFreeThrow")]
LISTS = {k: [[r["P_KEY"] for r in load(f"TacticsList{k}") if r["SEQ"] == s] for s in range(1, 6)] for k in range(1, 7)}
WEIGHTS = {t: [[r[f"RATE_{c}"] for r in load(f"TacticsPlayer{t}")] for c in (1, 2, 3)] for t in OFFENCE}
BUFF = [(r["buff"], r["extraBuff"]) for r in json.loads((ECONOMY / "tactics-levels.json").read_text())]
SETPLAYS = json.loads((ECONOMY / "setplays.json").read_text())
LEAGUES = {r["league"]: r for r in json.loads((ECONOMY / "leagues.json").read_text())}
TOWN = [r["stamina"] for r in json.loads((ECONOMY / "building-levels.json").read_text())]
POINT_TYPE_OF_BUFF = {1: THREE, 2: TWO, 3: PAINT, 4: FREE}

# The rating (its place among the ten) that a duel compares with the defence.
DUEL = {1: 0, 2: 7, 3: 1, 4: 5, 5: 2, 6: 6, 7: 8}
DRIBBLE, ATHLETIC, SENSE, DEFEND = 4, 5, 8, 9


class Play:
    """What the outcome of a play depends on."""
    def __init__(self, p):
        get = lambda name: p.get(name, 0)
        self.kind, self.point, self.shooter, self.assist, self.rebound = get("pointType"), get("point"), get("shotPlayerNumber"), get("assist"), get("rebound")
        self.first, self.duel, self.big, self.quick = get("condition1"), get("condition2"), get("condition4"), get("condition5")
        self.by = [get(f"defender{n}") for n in (1, 2, 3, 4)]
        self.throws = get("freeThrowCount")


BOOK = compiled()
named = lambda kind: {int(key[len(kind):]): Play(play) for key, play in BOOK.items() if key[:len(kind)] == kind and key[len(kind):].isdigit()}
PLAY, SET, SKILL, THROW = named(""), named("s"), named("k"), Play(BOOK["f1"])
uniform = random.random
board_luck = random.Random(1).random                         # apart, so that a miss more does not change what follows
between = lambda a, b: a + int(uniform() * (b - a + 1))


def draw(items):
    return items.pop(int(uniform() * len(items)))


# ---------------------------------------------------------------- clubs

class Man:
    """A player in a match. plus: points on every rating; town: stamina from buildings."""
    __slots__ = "id place base stats stamina full bench ticked played minutes cool wait skill queued pts fga drawn fgm tpa tpm fta ftm reb ast stops".split()

    def __init__(self, id, bench, plus=0, town=0):
        row = ROW[id]
        self.id, self.place, self.bench = id, row["POSTION"], bench
        self.base = [row[f"STAT_{k}"] + plus for k in range(1, 11)]
        self.stats = list(self.base)
        self.stamina = self.full = row["STAMINA"] + town
        self.skill, self.wait = row["S_SKILL"], row["S_SKILL_COOL"]
        self.ticked, self.cool, self.queued = False, 0, False
        self.played = self.minutes = 0                       # possessions since he has come on, and in all
        self.pts = self.fga = self.drawn = self.fgm = self.tpa = self.tpm = self.fta = self.ftm = self.ast = self.stops = 0
        self.reb = 0.0


class Club:
    """Ten men with their tactics. A club with an order hands out the plays by it, others by their line-up (guards first)."""
    def __init__(self, starters, bench, offence=1, defence=1, level=1, setplays=(), ordered=False):
        self.court, self.bench = starters, bench
        self.offence, self.defence, self.level = OFFENCE[offence], DEFENCE[defence], level
        pos, extra = BUFF[min(level, len(BUFF)) - 1]
        self.buff = [0.0] * 4
        self.buff[POINT_TYPE_OF_BUFF[self.offence["BUFF"]]] = (pos + (extra if self.offence["POS_BOUNS"] else 0)) / 1000
        self.setplays = dict(setplays)                       # id: chance
        overall = lambda slot: -round(sum(starters[slot].base) / 10)
        self.order = sorted(range(5), key=overall) if ordered else list(range(5))
        self.points = self.lost = self.luck = 0              # luck: points beyond what the odds promised
        self.queue, self.bonus = [], 0
        self.owed = [0] * 5                                  # by place in the order, as in StagePosetion::GiveParts
        self.last_call = 0                                   # the last quarter in which the others have called a skill
        self.called = self.idle = self.pause = 0                 # skills; possessions until the next one may be called, and between two
        self.shots = [0] * 3                                 # that nobody was called for: threes, jumpers, in the paint

    def men(self):
        return self.court + self.bench

    def fill(self, short):
        """Charges the skill that is nearest to being ready, or any while none is half ready."""
        charging = [man for man in self.court if man.cool < man.wait]
        if charging:
            next = max(charging, key=lambda man: man.cool / man.wait)
            if 2 * next.cool < next.wait:
                next = pick(charging)
            next.cool = min(max(next.cool, next.wait // 2) + SKILL_STEP, next.wait - short)

    def tire(self, attacked, calls):
        """A possession has ended. `calls`: the first skill that is ready by now is used in the next attack."""
        costs = self.defence["STEMINA_USE"], self.offence["STEMINA_USE"]
        for man in self.court:
            if man.ticked:
                man.stamina -= 1 if man.bench else costs[attacked]
            man.ticked = True
            man.played, man.minutes = man.played + 1, man.minutes + 1
            if man.skill and not man.queued:
                man.cool += 1
                if calls and man.cool >= man.wait > 0 and not self.queue:
                    man.cool, man.queued = 0, True
                    man.stamina = max(man.stamina, 2 * (2 if man.bench else sum(costs)))
                    self.queue.append(man)
                    self.called, self.idle = self.called + 1, self.pause

    def substitute(self, ends):
        """Whoever is tired rests; starters come back first. The end of a close match is theirs."""
        for slot in sorted(range(5), key=lambda slot: not self.court[slot].bench):
            man = self.court[slot]
            if man.bench:
                if man.stamina <= 0 or ends and not man.queued and man.played > 1:
                    self.change(slot)
            elif man.stamina <= 0:
                if ends:
                    man.stamina = man.full // 2
                elif sum(other.bench for other in self.court) < MOST_RESTING:
                    self.change(slot)

    def change(self, slot):
        man, fresh = self.court[slot], self.bench[slot]
        self.court[slot], self.bench[slot] = fresh, man
        if man in self.queue:
            self.queue.remove(man)
        if fresh.queued:
            self.queue.append(fresh)
        fresh.cool = man.cool * fresh.wait // man.wait
        rested = int(fresh.full * min(man.played / BENCH_STAMINA, 1))
        fresh.stamina = BENCH_STAMINA if fresh.bench else max(fresh.stamina, rested)
        fresh.played = 0

    def rest(self):
        """In a break the starters come back, as in PosetionManager::Rest."""
        for slot, man in enumerate(self.court):
            if man.bench and not man.queued:
                self.change(slot)
        for man in self.court:
            if not man.bench:
                man.stamina = min(max(man.stamina, 0) + int(RESTED * man.full), man.full)


def chances(offence, level, account):
    """The five best set plays that a club of this account level can use, with their chance."""
    row, rows = SETPLAYS["levels"][min(level, len(SETPLAYS["levels"])) - 1], []
    for play in SETPLAYS["plays"]:
        if play["unlockLv"] <= account:
            rate = row[f"rate{play['points']}"] + (play["bonus"] if play["tactic"] == offence else 0)
            rows.append((rate * play["points"], play["id"], rate / 100))
    return [(id, rate) for _, id, rate in sorted(rows, reverse=True)[:5]]


# ---------------------------------------------------------------- the plan of a match

def quarter_list(club, shots, lost):
    shares = [round(club.offence[f"SEQ_{k}"] * shots * 0.01) for k in range(1, 5)]
    while sum(shares) != shots:
        first = next(k for k in range(4) if shares[k] > 0)
        shares[first] += 1 if sum(shares) < shots else -1
    family, plan = LISTS[club.offence["FAMILY"]], []
    for source, count in zip(family, shares + [lost]):
        plan += random.sample(source, count)
    random.shuffle(plan)
    return plan


def due_points(quarters, size, taken):
    found = []
    for q in quarters:
        free = [(q, at) for at in range(2, size[q]) if (q, at) not in taken]
        if free:                                             # a quarter this short has to do without
            found.append(pick(free))
            taken.add(found[-1])
    return found


def keep_few(two, three, attacks):
    """Of the trips to the free-throw line that were drawn, one for twenty attacks: some of both kinds, spread over the quarters."""
    kept = round(attacks / 20)
    while len(three) > round(kept / 3):
        draw(three)
    while len(two) + len(three) > kept:
        random.shuffle(two)
        quarters = [q for q, _ in two + three]
        two.remove(max(two, key=lambda trip: quarters.count(trip[0])))
    return sorted(two), sorted(three)


# ---------------------------------------------------------------- a match

class Match:
    def __init__(self, me, other, league=1):
        self.teams, self.league = (me, other), LEAGUE[league]
        for a, b in ((me, other), (other, me)):
            row, theirs = a.defence, b.offence["ID"]
            if theirs in [row[f"STRONG_{k}"] for k in range(1, 5)]:
                a.bonus = row["STRONG_POINT"]
            elif theirs in [row[f"WEAK_{k}"] for k in range(1, 5)]:
                a.bonus = -row["WEAK_POINT"]
            rated = sorted(a.court, key=lambda man: -round(sum(man.base) / 10))
            for better, man in enumerate(rated):
                man.stamina = man.full = int(LASTS * man.full * (1 - LASTS_LESS * better))
        self.overtimes = self.possessions = 0

    def count(self):
        row = self.league
        return between(row["POSE_MIN"], row["POSE_MAX"]), between(row["TO_MIN"], row["TO_MAX"])

    def play(self):
        counts = [self.count() for _ in range(QUARTERS)]
        size, taken = {q: sum(c) for q, c in enumerate(counts, 1)}, set()
        for side, club in enumerate(self.teams):
            club.plan = [quarter_list(club, *c) for c in counts]
            moments = [(q, int(size[q] * share)) for q in size for share in (0.25, 0.5, 0.75)]
            while len(moments) > len(club.setplays):
                draw(moments)
            club.moments, club.left = moments, list(club.setplays)
            club.two = due_points([1, 1, 2, 3, 3, 4] if side == 0 else [1, 1, 2, 2, 3, 4], size, taken)
            club.three = due_points([1, 2, 4] if side == 0 else [2, 3, 4], size, taken)
        for club in self.teams:
            club.two, club.three = keep_few(club.two, club.three, sum(size.values()))
        attacker, quarter = 1, 0
        while quarter < QUARTERS or self.teams[0].points == self.teams[1].points:
            self.quarter = quarter = quarter + 1
            if quarter > 1:
                for club in self.teams:
                    club.rest()
            attacker = 1 if quarter % 2 and quarter <= QUARTERS else 0              # who attacks is changed before each possession
            if quarter > QUARTERS:
                self.overtimes += 1
                total = OVERTIME
                for club in self.teams:
                    club.plan.append(quarter_list(club, *self.count()))
            else:
                total = 2 * size[quarter]
            for at in range(1, total + 1):
                self.tick(attacker, quarter, at, total)
                attacker = 1 - attacker
                self.possession(self.teams[attacker], self.teams[1 - attacker], quarter, at // 2)
                self.possessions += 1
        return self

    def tick(self, attacker, quarter, at, total):
        """Between two possessions: skills get ready and are called, tired men rest."""
        left, (user, other) = total - at, self.teams
        thriller = quarter >= QUARTERS and left < LAST_PLAYS and abs(user.points - other.points) <= REACHABLE
        attack = attacker == 0                               # the others come next
        steps = QUICK if quarter == 1 and at <= SOON else attack
        if thriller:
            steps = QUICK if left >= LAST_PLAYS - SOON else 0
        ends = quarter >= QUARTERS and left < STAY_FOR and abs(user.points - other.points) <= STAY_WITHIN
        user.idle -= 1
        last_minute = left < (8 if quarter >= QUARTERS else 7)  # as in IngameInfo::IsLastMinute
        is_ready = lambda man: man.cool >= man.wait
        for club, times, calls in (user, steps, user.idle < 0), (other, QUICK, False):
            attacked = club is self.teams[attacker]              # and defends next; only then a skill gets quite ready
            for _ in range(times):
                if club is user or not any(map(is_ready, club.court)):
                    club.fill(0 if attacked else 2)
            if club is other:                                    # as in IngameInfo::WillOthersCall
                due = other.last_call < quarter and other.called <= user.called
                calls = attack and due and not last_minute and (user.queue or any(map(is_ready, user.court)))
            club.tire(attacked, calls)
            club.substitute(ends)
        if other.queue:
            other.last_call = quarter

    def possession(self, club, rivals, quarter, at):
        self.drawn = [uniform() for _ in range(4)]           # beforehand, for the same reason
        due = lambda points: points and (quarter, at) >= points[0]
        order = [club.court[k] for k in club.order]
        if club.queue:
            man = club.queue.pop(0)
            man.queued = False
            order.remove(man)
            self.settle(SKILL[man.skill], [man] + order, club, rivals, sure=True)
        elif club.left and due(club.moments):
            club.moments.pop(0)
            id = draw(club.left)
            self.settle(SET[id], self.slots(order, club), club, rivals, chance=club.setplays[id])
        elif due(club.two) or due(club.three):
            count = 2 if due(club.two) else 3
            (club.two if count == 2 else club.three).pop(0)
            shooter = order[int(uniform() * 5)]
            for left in range(count, 0, -1):
                self.throw(shooter, club, rivals, last=left == 1)
        else:
            plan = club.plan[quarter - 1] or club.plan[3]
            play = PLAY[draw(plan)]
            if not play.shooter:
                club.lost += 1
            elif self.settle(play, self.slots(order, club), club, rivals) and play.throws == 1:
                self.throw(order[int(uniform() * 5)], club, rivals, last=True)

    def slots(self, order, club):
        """One draw can place several men: the first whose weight reaches it, and every later one with at least the same weight."""
        share, placed = WEIGHTS[club.offence["ID"]][int(uniform() * 3)], []
        weights = [max(own + club.owed[k] // 2, 1) for k, own in enumerate(share)]
        while len(placed) < 5:
            h = between(1, sum(weights))
            for k in range(5):
                if weights[k] and h <= weights[k]:
                    placed.append(order[k])
                    weights[k] = 0
                else:
                    h -= weights[k]
        club.owed = [owed + own - sum(share) * (order[k] is placed[0]) for k, (owed, own) in enumerate(zip(club.owed, share))]
        return placed

    def settle(self, play, attackers, club, rivals, sure=False, chance=None):
        shooter, defence, luck = attackers[play.shooter - 1], rivals.court, club.luck
        if play.big and shooter.place < defence[play.by[2] - 1].place:
            self.cut(defence[play.by[2] - 1], 0.98)
        if play.quick:
            man = defence[play.by[3] - 1]
            if shooter.place > man.place or play.quick == 3 and shooter.place == man.place:
                self.cut(man, 0.97 if play.quick == 2 else 0.98)
        if chance is not None:
            made = self.falls(chance, club, luck, play.point)
        else:
            made = sure or (self.first(play, shooter, club, defence, rivals)
                            and (self.second(play, shooter, defence, rivals) or self.falls(.5, club, luck, play.point)))
        shooter.fga += 1
        shooter.drawn += not sure                            # nobody has called him
        club.shots[play.kind] += not sure
        shooter.tpa += play.point == 3
        if made:
            club.points += play.point
            shooter.pts += play.point
            shooter.fgm += 1
            shooter.tpm += play.point == 3
            if play.assist:
                attackers[play.assist - 1].ast += 1
            if 0 < play.rebound < 10:
                attackers[play.rebound - 1].reb += 1
        elif play.rebound:
            self.board(play, attackers, defence)
        return made

    def falls(self, odds, club, luck, points):
        """luck: that of the club before the shot, of which several things may be drawn."""
        made = self.drawn.pop() < odds - EVENS * luck
        club.luck += (made - odds) * points
        return made

    def first(self, play, shooter, club, defence, rivals):
        if play.first == 8:
            return True
        if play.first in (1, 2, 3, 9):
            stat = shooter.stats[(0, 1, 2, 3)[play.kind]]
            against = defence[club.court.index(shooter)]
            edge = EDGE * round((sum(shooter.base) - sum(against.base)) / 10)
            user, other = self.teams
            answer = FOR_EACH_SKILL * user.called / self.quarter * (club is other)
            return self.falls(RATE[play.kind][stat] + edge + answer + club.buff[play.kind], club, club.luck, play.point)
        if play.first in (4, 5):
            return shooter.stats[ATHLETIC] > (79 if play.first == 4 else 89)
        if play.first in (6, 7):
            return self.duel(shooter.stats[DRIBBLE if play.first == 6 else ATHLETIC], defence[play.by[0] - 1], rivals)
        return False

    def second(self, play, shooter, defence, rivals):
        if play.duel in DUEL:
            return self.duel(shooter.stats[DUEL[play.duel]], defence[play.by[1] - 1], rivals)
        return not play.duel or shooter.stats[SENSE] > (79 if play.duel == 8 else 69)

    def duel(self, stat, defender, rivals):
        if stat >= defender.stats[DEFEND] + rivals.bonus:
            return True
        defender.stops += 1
        return False

    def cut(self, man, factor):
        man.stats[DEFEND] = int(man.base[DEFEND] * factor)

    def throw(self, shooter, club, rivals, last):
        shooter.fta += 1
        if self.falls(RATE[FREE][shooter.stats[3]] + club.buff[FREE], club, club.luck, 1):
            shooter.ftm += 1
            shooter.pts += 1
            club.points += 1
        elif last:
            self.board(THROW, None, rivals.court)

    def board(self, play, attackers, defence):
        if play.rebound < 10:
            attackers[play.rebound - 1].reb += 1
        else:
            for man, (a, b) in zip(defence, REBOUNDS):
                man.reb += a + (b - a) * board_luck()


# ---------------------------------------------------------------- clubs for the measurements

LINE_UP = [3, 3, 2, 2, 1]                                    # guards, forwards, centre
PACE = {id: pace for id, (_, _, pace) in tables.cast().items()}
BY_PLACE = {(place, grade): [p["ID"] for p in ROW.values() if p["POSTION"] == place and p["GRADE"] == grade] for place in (1, 2, 3) for grade in range(1, 6)}
pick = lambda items: items[int(uniform() * len(items))]


def at_mean(id, mean, bench):
    """A player of the table, every rating moved by the same number, so that their mean is the wanted one."""
    ratings = [ROW[id][f"STAT_{k}"] for k in range(1, 11)]
    return Man(id, bench, plus=round(mean - sum(ratings) / 10))


def random_ids(grades=(3, 4, 5), taken=()):
    """Five starters and five for the bench, nobody twice."""
    ids = []
    while len(ids) < 10:
        id = pick(BY_PLACE[LINE_UP[len(ids) % 5], pick(grades)])
        if id not in ids and id not in taken:
            ids.append(id)
    return ids


def even_club(mean=75, ids=None, offence=None, defence=None, ordered=False, level=8):
    ids, offence = ids or random_ids(), offence or pick(list(OFFENCE))
    men = [at_mean(id, mean, n > 4) for n, id in enumerate(ids)]
    return Club(men[:5], men[5:], offence, defence or pick(list(DEFENCE)), level, chances(offence, level, 25), ordered)


ACCOUNT = {league: max(3, 36 - 6 * league) for league in LEAGUE}


def known(league):
    """The tactics that a club of this league has, offences and defences."""
    return [[id for id, t in side.items() if t["UNLOCK_LV"] <= ACCOUNT[league]] for side in (OFFENCE, DEFENCE)]


def league_club(league):
    """An opponent as the club server makes him: players by grade, points added, tactics and buildings of the league."""
    rule = LEAGUES[league]["opponents"]
    grades = [g for g, count in enumerate(rule["grades"], 1) for _ in range(count)]
    random.shuffle(grades)
    grades = sorted(grades[:5], reverse=True) + grades[5:] if uniform() < 0.5 else grades
    plus, ids = between(*rule["plus"]), []
    for n, grade in enumerate(grades):
        ids.append(pick([id for id in BY_PLACE[LINE_UP[n % 5], grade] if id not in ids]))
    men = [Man(id, n > 4, plus, town=TOWN[rule["town"] - 1]) for n, id in enumerate(ids)]
    account, (offences, defences) = ACCOUNT[league], known(league)
    offence, defence = pick(offences), pick(defences)
    return Club(men[:5], men[5:], offence, defence, rule["tactic"], chances(offence, rule["tactic"], account))


def first_club(road=None):
    """Five cards as a new player may take them, and the first bench."""
    first = pick([1, 2, 3, 4]) if road is None else road
    rows = load("PlayerSelect1") + load(f"PlayerSelect{min(first + 1, 4)}")
    ids = [rows[0][f"P_{first}"]] + [row[f"P_{pick([1, 2, 3, 4])}"] for row in rows[1:]]
    ids.sort(key=lambda id: -ROW[id]["POSTION"])
    men = [Man(id, False) for id in ids] + [Man(id, True) for id in tables.FIRST_BENCH]
    return Club(men[:5], men[5:], 1, 1, 1, chances(1, 1, 1), ordered=True)


# ---------------------------------------------------------------- measurements

def share(rows):
    """Mean and its uncertainty (two standard errors), in percent."""
    mean = sum(rows) / len(rows)
    return f"{100 * mean:5.1f} % ± {200 * math.sqrt(mean * (1 - mean) / len(rows)):.1f}"


def play_many(job):
    """(what, its arguments, how many, seed): the results of so many matches."""
    what, args, count, seed = job
    random.seed(seed)
    return [what(*args) for _ in range(count)]


def run(what, args=(), count=None, pool=None):
    count = count or MATCHES
    jobs = [(what, args, -(-count // 8), f"{what.__name__}{args}{n}") for n in range(8)]
    return [result for part in pool.map(play_many, jobs) for result in part]


def won(match):
    return match.teams[0].points > match.teams[1].points


def one_even(mean):
    match = Match(even_club(mean), even_club(mean)).play()
    out = []
    for club in match.teams:
        men = club.men()
        out.append([club.points, club.lost] + [sum(getattr(m, name) for m in men) for name in ("fgm", "fga", "tpm", "tpa", "ftm", "fta", "reb", "ast", "stops")]
                   + [sum(m.pts for m in club.men() if m.bench)])
    return out, match.overtimes > 0, won(match), match.possessions


def one_edge(points):
    """The same ten men on both sides, one side with so many points more in every rating."""
    ids = random_ids()
    strong, weak = even_club(75 + points, ids), even_club(75, ids)
    return won(Match(strong, weak).play()) if uniform() < 0.5 else not won(Match(weak, strong).play())


def one_rating(rating):
    """What ten points more in one rating of one starter add, in points of a match: the same match twice, with the same luck."""
    seed, margins = uniform(), []
    for more in (0, 10):
        random.seed(seed)
        own, other = even_club(), even_club()
        man = pick(own.court)
        man.base[rating] += more
        man.stats[rating] += more
        Match(own, other).play()
        margins.append(own.points - other.points)
    return margins[1] - margins[0]


def one_tactic(offence, defence, rival=None):
    """A club with these tactics against one with any, or with that offence."""
    a, b = even_club(offence=offence, defence=defence), even_club(offence=rival)
    return (won(Match(a, b).play()) if uniform() < 0.5 else not won(Match(b, a).play())), a.shots


def one_player(id):
    """He takes the starting place of a club of his grade; the other nine and the whole rival are drawn anew each time."""
    grades = (ROW[id]["GRADE"],)
    clubs = []
    for guest in (id, None):
        ids = random_ids(grades, taken=[guest])
        if guest:
            ids[LINE_UP.index(ROW[id]["POSTION"])] = guest
        offence = pick(list(OFFENCE))
        men = [Man(i, n > 4) for n, i in enumerate(ids)]
        clubs.append(Club(men[:5], men[5:], offence, pick(list(DEFENCE)), 5, chances(offence, 5, 15)))
    own, other = clubs
    Match(*(clubs if uniform() < 0.5 else clubs[::-1])).play()
    return own.points - other.points


def one_first(road):
    """A new club in league 6. Its first match of all has rules of its own: ../../play --new-clubs plays it."""
    match = Match(first_club(road), league_club(6), 6).play()
    return won(match), match.teams[0].points, match.teams[1].points


def one_league(league):
    match = Match(league_club(league), league_club(league), league).play()
    clubs = match.teams
    bench = [m.minutes for c in clubs for m in c.men() if m.bench]
    return (sum(c.points for c in clubs) / 2, match.possessions / 2, sum(m.fgm + m.ftm for c in clubs for m in c.men()) / 2,
            sum(bench) / 10 / match.possessions)


def stops(defence, offence):
    """What a defence adds to its men against that offence."""
    row = DEFENCE[defence]
    lists = {name: [row[f"{name}_{k}"] for k in range(1, 5)] for name in ("STRONG", "WEAK")}
    return row["STRONG_POINT"] * (offence in lists["STRONG"]) - row["WEAK_POINT"] * (offence in lists["WEAK"])


def best_start(own, *_):
    for slot, (man, other) in enumerate(zip(own.court, own.bench)):
        if sum(other.base) > sum(man.base):
            own.court[slot], own.bench[slot] = other, man
            man.bench, other.bench = True, False


def best_places(own, *_):
    """Plays ask the first guard, the centre and the second forward to defend, the others seldom."""
    men = sorted(own.court, key=lambda man: -man.base[DEFEND])
    for slot, man in zip((0, 4, 3, 1, 2), men):
        own.court[slot] = man


def best_order(own, *_, way=1):
    own.order = sorted(range(5), key=lambda slot: way * (own.court[slot].base[DEFEND] - sum(own.court[slot].base)))


def best_defence(own, other, league, way=1):
    rated = [(way * stops(id, other.offence["ID"]), uniform(), id) for id in known(league)[1]]
    own.defence = DEFENCE[max(rated)[2]]


def best_offence(own, other, league, way=1):
    rated = [(-way * stops(other.defence["KEY"], id), uniform(), id) for id in known(league)[0]]
    own.offence = OFFENCE[max(rated)[2]]


def set_plays(own, league, level):
    own.setplays = dict(chances(own.offence["ID"], level, ACCOUNT[league]) if level else ())


def of_pace(own, *_, way):
    """Men of the same places and stars, all with an early skill or all with a late one."""
    taken = []
    for men in (own.court, own.bench):
        for slot, man in enumerate(men):
            row = ROW[man.id]
            taken.append(pick([id for id in BY_PLACE[row["POSTION"], row["GRADE"]] if way * PACE[id] > 0 and id not in taken]))
            men[slot] = Man(taken[-1], man.bench, man.base[0] - row["STAT_1"], man.full - row["STAMINA"])


CHOICES = {
    "nothing": lambda *_: None,
    "the better men start": best_start,
    "the best defenders where it counts": best_places,
    "the best scorer first in the order of play": best_order,
    "the best scorer last": lambda own, *_: best_order(own, way=-1),
    "a defence that stops the rival": best_defence,
    "a defence that fears him": lambda *all: best_defence(*all, way=-1),
    "an offence that he fears": best_offence,
    "an offence that he stops": lambda *all: best_offence(*all, way=-1),
    "no set plays": lambda own, other, league: set_plays(own, league, 0),
    "set plays at the first level": lambda own, other, league: set_plays(own, league, 1),
    "set plays at the last level": lambda own, other, league: set_plays(own, league, len(SETPLAYS["levels"])),
    "men whose skill is ready early": lambda *all: of_pace(*all, way=-1),
    "men whose skill is ready late": lambda *all: of_pace(*all, way=1),
}


def one_choice(league, choice):
    """Two clubs as the server makes them, of which one chooses."""
    own, other = league_club(league), league_club(league)
    CHOICES[choice](own, other, league)
    return won(Match(own, other, league).play()) if uniform() < 0.5 else not won(Match(other, own, league).play())


def one_order(league):
    """The shots of a user's starters that nobody has called, and all of them, in an order of play that he has chosen at will."""
    own = league_club(league)
    random.shuffle(own.order)
    men = [own.court[slot] for slot in own.order]
    Match(own, league_club(league), league).play()
    return [man.drawn for man in men], [man.fga for man in men]


def order(pool):
    for league in range(6, 0, -1):
        rows = run(one_order, (league,), pool=pool)
        for text, shots in (("uncalled", [r[0] for r in rows]), ("all", [r[1] for r in rows])):
            means = " ".join(f"{sum(s[k] for s in shots) / len(shots):.1f}" for k in range(5))
            print(f"league {league}, {text:8} shots from the first to the last in the order of play: {means}; "
                  f"the first has most {share([s[0] > max(s[1:]) for s in shots])}, the last fewest {share([s[4] <= min(s[:4]) for s in shots])}", flush=True)


HANDS = {"every skill is called": 0, "every second one": 11, "none": 1000}


def one_hand(league, pause):
    """The user plays against a club of his league, and lets so many possessions pass between two calls."""
    own, other = league_club(league), league_club(league)
    own.idle = own.pause = pause
    match = Match(own, other, league).play()
    return won(match), own.called, other.called


def hands(pool):
    for hand, pause in HANDS.items():
        for league in range(6, 0, -1):
            rows = run(one_hand, (league, pause), pool=pool)
            calls = [sum(r[k] for r in rows) / len(rows) for k in (1, 2)]
            print(f"{hand:21} league {league}: wins {share([r[0] for r in rows])}, {calls[0]:.0f} calls to {calls[1]:.0f}", flush=True)


def choices(pool):
    for choice in CHOICES:
        print(f"{choice:43}" + ", ".join(f"league {league} wins {share(run(one_choice, (league, choice), pool=pool))}" for league in (6, 3, 1)), flush=True)


def leagues(pool):
    """Two clubs as the server makes them, and how long one watches them at the usual speed. The economy counts on these figures."""
    found = []
    for league in range(6, 0, -1):
        rows = run(one_league, (league,), MATCHES // 4, pool)
        points, possessions, goals, bench = (sum(r[k] for r in rows) / len(rows) for k in range(4))
        minutes = possessions * PLAY_SECONDS / 60
        print(f"league {league}: {points:.0f} points, {possessions:.0f} own possessions, {goals:.0f} baskets and free throws made, about {minutes:.1f} minutes, {100 * bench:.0f} % of them the bench's")
        found.append({"league": league, "possessions": round(possessions, 1), "baskets": round(goals, 1), "minutes": round(minutes, 1)})
    MEASURED.write_text("[\n" + ",\n".join(" " + json.dumps(row) for row in found) + "\n]\n")


def equal(pool):
    for mean in (55, 75, 95):
        rows = run(one_even, (mean,), pool=pool)
        clubs = [c for r in rows for c in r[0]]
        total = [sum(c[k] for c in clubs) / len(clubs) for k in range(12)]
        points = sorted(c[0] for c in clubs)
        print(f"two clubs of mean {mean}: {total[0]:.1f} points (5 % to 95 %: {points[len(points) // 20]} to {points[-len(points) // 20]}), field goals {100 * total[2] / total[3]:.1f} % of {total[3]:.0f}, "
              f"threes {100 * total[4] / total[5]:.1f} % of {total[5]:.0f}, free throws {100 * total[6] / total[7]:.1f} % of {total[7]:.0f}, {total[1]:.1f} turnovers, {total[8]:.0f} rebounds, "
              f"{total[9]:.0f} assists, {total[10]:.0f} stops, bench {100 * total[11] / total[0]:.0f} % of the points, overtime {share([r[1] for r in rows])}, first club wins {share([r[2] for r in rows])}")


def edge(pool):
    for points in (1, 3, 5, 8):
        print(f"{points} points better in every rating: wins {share(run(one_edge, (points,), pool=pool))}")


def ratings(pool):
    for n, name in enumerate(tables.RATINGS):
        rows = run(one_rating, (n,), 2 * MATCHES, pool)
        mean = sum(rows) / len(rows)
        error = 2 * math.sqrt(sum((r - mean) ** 2 for r in rows)) / len(rows)
        print(f"10 points more in {name} for one starter: {mean:+.2f} ± {error:.2f} points a match" + ("" if mean > 2 * error else ", too little to measure"))


def tactics(pool):
    for id, row in OFFENCE.items():
        rows = run(one_tactic, (id, None), pool=pool)
        shots = [sum(shots[kind] for _, shots in rows) for kind in (THREE, TWO, PAINT)]
        print(f"offence {id:2} {tables.TACTICS['offence'][id - 1]['name']:18} wins {share([won for won, _ in rows])}; "
              + ", ".join(f"{100 * count / sum(shots):.0f} % {what}" for count, what in zip(shots, ("threes", "jumpers", "in the paint"))), flush=True)


def defences(pool):
    for id, row in DEFENCE.items():
        def against(name):
            rivals = [row[f"{name}_{k}"] for k in range(1, 5) if row[f"{name}_{k}"]]
            return share([r for rival in rivals for r, _ in run(one_tactic, (None, id, rival), MATCHES // len(rivals), pool)])
        print(f"defence {id:2} {tables.TACTICS['defence'][id - 1]['name']:17} wins {share([won for won, _ in run(one_tactic, (None, id), pool=pool)])}, "
              f"against what it stops {against('STRONG')}, against what it fears {against('WEAK')}")


def players(pool):
    """What a man adds to a club of his grade, in points of a match, against the average of his grade and place."""
    worth = {id: sum(run(one_player, (id,), MATCHES // 4, pool)) / (MATCHES // 4) for id in ROW}
    roles = tables.cast()
    for place, name in ((1, "centres"), (2, "forwards"), (3, "guards")):
        for grade in range(1, 6):
            rows = sorted(((worth[id], id) for id in BY_PLACE[place, grade]), reverse=True)
            print(f"{name:8} {grade} stars: " + ", ".join(f"{roles[id][0]} {id} {w:+.1f}" for w, id in rows[:3]) + " … " + ", ".join(f"{roles[id][0]} {id} {w:+.1f}" for w, id in rows[-2:]))
    for kind in tables.KINDS:
        found = [worth[id] for id in ROW if roles[id][0] == kind]
        print(f"{kind:9} {sum(found) / len(found):+.2f}")


def first(pool):
    for road in (1, 2, 3, 4):
        rows = run(one_first, (road,), pool=pool)
        print(f"first ten, first card {road}, league 6: wins {share([r[0] for r in rows])}, {sum(r[1] for r in rows) / len(rows):.0f} to {sum(r[2] for r in rows) / len(rows):.0f} points")


if __name__ == "__main__":
    words = [w for w in sys.argv[1:] if not w.startswith("-") and not w.isdigit()]
    MATCHES = int(sys.argv[sys.argv.index("-n") + 1]) if "-n" in sys.argv else 4000
    with Pool() as pool:
        for measure in (equal, edge, ratings, tactics, defences, players, first, hands, order, choices, leagues):
            if not words or measure.__name__ in words:
                measure(pool)
