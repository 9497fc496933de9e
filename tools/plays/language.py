"""The language of assets/plays, and what its words make the five attackers do.

A play says in a coach's words who goes where and what happens to the ball (README.md lists the words). Durations,
meeting points, catches and launches follow here; the men nobody mentions and the defence are left to defence.py.
"""
import json
import math
import random
import re
from pathlib import Path

import court
from court import RIM, START, gait, gap, mix, toward, turn_by, yaw_to
from man import BREAK, DRIBBLE, DRIVE, JOG, RUN, SPRINT, WALK, Man, on_beat

BOOK = Path(__file__).parents[2] / "assets" / "plays"

PASS = 17.0
POINTS = {"three": (3, 0), "two": (2, 1), "paint": (2, 2), "throw": (1, 3)}
ODDS = {"three": 1, "two": 2, "paint": 3, "throw": 9}                       # the first condition: the shot's own rate
DUELS = {"three": 1, "technique": 2, "two": 3, "athletic": 4, "paint": 5, "strength": 6, "sense": 7}   # the second: his rating against a defence
PAST_HIS_MAN = 6                                                            # a first condition too: his dribbling against a defence, no draw


class Mistake(Exception):
    pass


# ---------------------------------------------------------------- reading

def read_book():
    """All blocks of assets/plays: spots, spacings, pieces and plays."""
    book = {"spot": {}, "spacing": {}, "piece": {}, "play": {}}
    for path in sorted(BOOK.glob("*.play")):
        block = None
        for n, line in enumerate(path.read_text("utf-8").splitlines(), 1):
            where = f"{path.name}:{n}"
            line = line.split("#")[0].rstrip()
            if not line.strip():
                continue
            if line[0] in " \t":
                if block is None:
                    raise Mistake(f"{where}: a line that belongs to nothing")
                block.append((where, line.split()))
                continue
            word, *rest = line.split()
            block = []
            if word == "spot":
                book["spot"][rest[0]] = place_spot(rest[1:], where)
            elif word == "spacing":
                book["spacing"][rest[0]] = block
            elif word == "piece":
                book["piece"][rest[0]] = (rest[1:], block)
            elif word == "play" and rest[0] in book["play"]:
                raise Mistake(f"{where}: play {rest[0]} stands there twice")
            elif word == "play":
                book["play"][rest[0]] = (" ".join(rest[1:]), block)
            else:
                raise Mistake(f"{where}: {word}? A block starts with spot, spacing, piece or play")
    # Skills are seen most often, so each of their plays also happens on the other side of the court.
    for key, (name, block) in list(book["play"].items()):
        if key[0] == "k":
            number, way = key.rstrip("bc"), "abc".index(key[-1]) if key[-1] in "bc" else 0
            book["play"][number + "def"[way]] = (name, [*block, (name, ["flip"])])
    return book


def place_spot(words, where):
    """`13 out 25 right`: that far from the rim, turned from the middle of the court; or `x z`."""
    if len(words) >= 2 and words[1] == "out":
        r, a = float(words[0]), float(words[2]) if len(words) > 2 else 0.0
        a = math.radians(a if words[-1] == "right" else -a)
        return (RIM[0] - r * math.cos(a), -r * math.sin(a))
    if len(words) == 2:
        return (float(words[0]), float(words[1]))
    raise Mistake(f"{where}: where is that spot?")


# ---------------------------------------------------------------- a play

SHOTS = {"": "jumper", "pullup": "jumper", "fade": "fadeaway_l", "fade_r": "fadeaway_r", "stepback": "stepback", "side": "stepback_side_l",
         "short": "paintzone", "high": "midrange_higher", "hook": "hook"}
LAYUPS = {"": "layup", "reverse": "layup_reverse", "double": "layup_double", "floater": "floater", "scoop": "layup_scoop", "under": "up_under",
          "contact": "contact_shoot", "spin": "spin_rayup"}
PASSES = {"": "pass_twohands", "quick": "pass_onehands", "bounce": "pass_twohands_bound", "behind": "pass_onehands_behind", "jump": "pass_onehands_jump",
          "hand": "handoff", "lob": "pass_twohands_up", "drop": "pass_layup_pass"}


class Play:
    def __init__(self, book, key):
        self.book, self.key = book, key
        self.title, self.lines = book["play"][key]
        self.rng = random.Random(key)
        self.men, self.ball, self.flip, self.open_floor = {}, [], False, False
        self.worth = self.duel = self.mismatch = None
        self.shooter = self.assist = self.launch = None
        self.first_ball = self.ball_spot = None
        self.modes = {}                        # orders of the defence
        self.drives = []                       # (driver, from, to)
        self.lanes = []                        # flights of passes: (from, to, a, b)
        self.end = None                        # when the play's own end comes, for plays without a shot
        self.record = {}
        self.back_men = {}
        self.camera, self.judge = None, None
        self.bench_time, self.hold = None, False
        self.first_miss = self.drop = self.rebounder = None
        self.turnover = self.hero = self.fed = None
        self.deeds, self.place_start, self.ender = [], {}, None
        self.told = set()                      # every word of the play and its pieces

    # -- words
    def spot(self, word, where, man=None):
        """rwing, 15.2,-3, rwing>rim:2 (two units from the wing towards the rim), 3 or D3 (where that man is), +x,z after any."""
        word, _, shift = word.partition("+")
        word, _, way = word.partition(">")
        if "," in word:
            p = tuple(float(v) for v in word.split(","))
        elif word == "rim":
            p = RIM
        elif word == "here":
            p = man.at
        elif word in self.book["spot"]:
            p = self.book["spot"][word]
        elif word in self.men:
            p = self.men[word].at
        else:
            raise Mistake(f"{where}: no spot called {word}")
        if way:
            other, _, r = way.partition(":")
            p = toward(p, self.spot(other, where, man), float(r or 1))
        if shift:
            dx, dz = (float(v) for v in shift.split(","))
            p = (p[0] + dx, p[1] + dz)
        return p

    def recruit(self, name, at):
        self.men[name] = man = Man(self, name, at, 270)
        man.settled = True
        return man

    def ball_at(self, t):
        piece = None
        for piece_ in self.ball:
            if piece_[1] <= t + 1e-9:
                piece = piece_
        if piece is None:
            return self.men[self.first_ball].body.at(t) if self.first_ball else (RIM[0] - 8, 0.0)
        if piece[0] == "held":
            return self.men[piece[2]].body.at(t)
        _, t0, t1, a, b = piece
        return mix(a, b, max(0.0, min(1.0, (t - t0) / max(t1 - t0, 0.01))))

    def holder(self, t):
        """Who has the ball, or is about to catch it."""
        last = None
        for piece in self.ball:
            if piece[1] > t + 1e-9:
                return last if last else (piece[2] if piece[0] == "held" else None)
            last = piece[2] if piece[0] == "held" else None
        return last

    # -- running the text
    def run(self, lines, names=None):
        for where, words in lines:
            if names:                                  # a piece's own words: `big` becomes 5, `Dbig` D5
                words = [re.sub(r"[A-Za-z_]\w*", lambda m: names.get(m[0], "D" + names[m[0][1:]] if m[0][0] == "D" and m[0][1:] in names else m[0]), w)
                         for w in words]
            try:
                self.line(where, words)
            except (IndexError, KeyError, ValueError) as e:
                raise Mistake(f"{where}: {' '.join(words)}: {type(e).__name__} {e}") from e

    def line(self, where, words):
        first = words[0]
        self.told.update(words)
        if first in self.men:
            man = self.men[first]
            verb = getattr(self, "do_" + words[1], None)
            if verb is None:
                raise Mistake(f"{where}: a player cannot {words[1]}")
            if words[1] not in ("start", "screen", "wait"):
                self.end_screen(man)
            man.back = (man.mark(), lambda: verb(where, man, words[2:]))
            verb(where, man, words[2:])
        elif re.match("D[1-5]$", first):
            self.order(where, first, words[1:])
        elif first in self.book["spacing"]:
            self.space(self.book["spacing"][first])
        elif first in self.book["piece"]:
            params, lines = self.book["piece"][first]
            if len(params) != len(words) - 1:
                raise Mistake(f"{where}: {first} wants {len(params)} words: {' '.join(params)}")
            self.run(lines, dict(zip(params, words[1:])))
        elif hasattr(self, "set_" + first):
            getattr(self, "set_" + first)(where, words[1:])
        else:
            raise Mistake(f"{where}: {first}?")

    def space(self, lines):
        for where, (who, spot, *rest) in lines:
            home = self.spot(spot, where)
            far = gap(home, RIM)
            back = 0.5 + self.rng.random() if far < 8 else 1.3 + 1.4 * self.rng.random()
            if rest == ["still"]:
                back = 0.0
            at = (max(-20.0, home[0] - back), home[1] + (self.rng.random() - 0.5) * 0.8 * (back > 0))
            man = Man(self, who, at, yaw_to(at, RIM))
            man.home, man.settled = home, back == 0
            self.men[who] = man

    def set_ball(self, where, words):
        if "," in words[0]:                            # nobody has it: it hangs there, x,height,z
            self.ball_spot = [float(v) for v in words[0].split(",")]
            return
        self.first_ball = words[0]
        self.men[words[0]].hands = "bouncing"
        self.ball.append(("held", 0.0, words[0]))

    def set_worth(self, where, words):
        self.worth = words[0]

    def set_duel(self, where, words):
        """duel athletic|strength|technique|sense: what the shot asks for besides its own rating; duel dribble: for that alone."""
        if words[0] not in ("dribble", "none", *DUELS):
            raise Mistake(f"{where}: nobody has a rating called {words[0]}")
        self.duel = words[0]

    def set_mismatch(self, where, words):
        """mismatch big|quick: a shooter who is bigger (quicker) than his defender has it easier."""
        self.mismatch = words[0]

    def set_flip(self, where, words):
        self.flip = not self.flip

    def set_break(self, where, words):
        """break back D5 D2: the defence runs after the ball, only these are behind it already."""
        self.open_floor = True
        for w in words[1:]:
            self.back_men[w] = True

    def set_hold(self, where, words):
        """Everybody stays where he is until the shot: free throws."""
        self.hold = True

    def set_camera(self, where, words):
        self.camera = words[0]

    def set_record(self, where, words):
        self.record[words[0]] = json.loads(words[1])

    def set_judge(self, where, words):
        self.judge = (*self.spot(words[0], where), float(words[1]) if len(words) > 1 else 0.0)

    def set_together(self, where, words):
        """together 3 4: both wait for the slower one."""
        t = max(self.men[w].t for w in words)
        for w in words:
            self.men[w].wait(t)

    def set_over(self, where, words):
        """over 3: a scene without a shot and without an end of its own lasts that long."""
        self.bench_time = START + float(words[0])

    def set_finish(self, where, words):
        """finish 5: a scene without a shot ends itself after that time."""
        self.end = START + float(words[0])

    # -- without the ball
    def do_start(self, where, man, words):
        at = self.spot(words[0], where, man)
        if man.acts:
            raise Mistake(f"{where}: {man.name} has already moved")
        man.body = court.Body(at, yaw_to(at, RIM))
        man.home, man.settled = at, True

    def pace(self, words, usual):
        speeds = {"walk": WALK, "jog": JOG, "run": RUN, "sprint": SPRINT}
        return ([w for w in words if w not in speeds], next((speeds[w] for w in words if w in speeds), usual))

    def do_go(self, where, man, words):
        words, speed = self.pace(words, JOG)
        man.settled = True
        man.travel([self.spot(w, where, man) for w in words], speed)
        man.home = man.at

    def do_cut(self, where, man, words):
        words, speed = self.pace(words, SPRINT - 0.6)
        man.settle()
        man.travel([self.spot(w, where, man) for w in words], speed)
        man.home = man.at

    def do_wait(self, where, man, words):
        """for a time, or for another man to have finished what he was told so far"""
        if words[0].replace(".", "").isdigit() and (words[0] not in self.men or "." in words[0]):
            man.wait(man.t + float(words[0]))
        else:
            other = self.men[words[0]]
            until = other.screen[0] + 0.25 if other.screen else other.t
            more = float(words[1]) if len(words) > 1 else 0.0
            man.wait(until + more)

    def do_screen(self, where, man, words):
        """screen 1 rslot: sets a screen for 1 there and holds it until 1 has come past."""
        self.told.add("pick" if self.men[words[0]].hands != "empty" else "off-ball")
        self.end_screen(man)
        man.settled = True
        p = self.spot(words[1], where, man)
        man.travel([p], RUN)
        man.add("looktarget", 0.02, self.spot(words[2], where, man) if len(words) > 2 else toward(p, self.men[words[0]].at, 3.0))
        man.screen = (man.t, words[0])

    def end_screen(self, man):
        if man.screen:
            since, name = man.screen
            man.screen = None
            user = self.men[name]
            times = [since + 0.1 * i for i in range(0, max(1, int((user.t - since) * 10)) + 1)]
            past = min(times, key=lambda t: gap(user.body.at(t), man.at) + (0.02 * (t - since))) if user.t > since else since
            man.add("cross_arm", max(0.45, past + 0.12 - since))

    def do_turn(self, where, man, words):
        man.add("looktarget", 0.3, self.spot(words[0], where, man))

    def do_act(self, where, man, words):
        """act NAME SECONDS [SPOT]: any action by its own name."""
        target = None
        if len(words) > 2:
            target = words[2] if words[2] in self.men and words[2][0] == "D" else self.spot(words[2], where, man)
        man.add(words[0], float(words[1]), target)

    def do_fall(self, where, man, words):
        man.add("down_" + words[0], 1.0)
        man.done = True
        man.add("down_back_Up" if words[0] == "back" else "down_forward_Up", 1.0)

    # -- with the ball
    def need_ball(self, where, man):
        if man.hands == "empty":
            raise Mistake(f"{where}: {man.name} has no ball")

    def need_dribble(self, where, man):
        self.need_ball(where, man)
        if man.hands == "dead":
            raise Mistake(f"{where}: {man.name} may not dribble again")

    def do_dribble(self, where, man, words):
        self.need_dribble(where, man)
        words, speed = self.pace(words, DRIBBLE)
        man.settled = True
        man.dribble([self.spot(w, where, man) for w in words], {WALK: WALK, JOG: DRIBBLE, RUN: DRIVE, SPRINT: BREAK}.get(speed, speed))

    def do_drive(self, where, man, words):
        """Goes past his man."""
        self.need_dribble(where, man)
        words, speed = self.pace(words, DRIVE)
        man.settle()
        t = man.t
        man.dribble([self.spot(w, where, man) for w in words], speed)
        self.drives.append((man.name, t, man.t))

    def footwork(self, where, man, kind, d, end):
        """A move that goes by the way he looks: he drives to where it starts in such a way that it ends at `end`."""
        self.need_dribble(where, man)
        man.settle()
        start, t, best = man.at, man.t, None
        for yaw in range(0, 360, 2):
            trial = court.Body((0.0, 0.0), yaw)
            for s in court.STEPS[kind]:
                trial.do(s[0], s[1], s[2:], d, None, RIM, None)
            dx, dz = trial.at(d + 1)
            here = (end[0] - dx, end[1] - dz)
            way = gap(start, here)
            if way < 1.4:
                continue
            cost = abs(turn_by(yaw_to(start, here), yaw)) + 4 * max(0.0, way - 9) + 12 * max(0.0, gap(end, RIM) - gap(here, RIM))
            if best is None or cost < best[0]:
                best = (cost, here)
        man.dribble([best[1]], DRIVE)
        man.add(kind, d)
        self.drives.append((man.name, t, man.t))
        man.hands = "bouncing"

    def side(self, word):
        return {"left": "l", "right": "r"}[word]

    def do_cross(self, where, man, words):
        self.footwork(where, man, "crossover_" + self.side(words[0]), 0.92, self.spot(words[1], where, man))

    def do_spin(self, where, man, words):
        self.footwork(where, man, "spinmove_" + self.side(words[0]), 0.52, self.spot(words[1], where, man))

    def do_euro(self, where, man, words):
        self.footwork(where, man, "euro_" + self.side(words[0]), 0.54, self.spot(words[1], where, man))
        man.hands = "dead"

    def do_legs(self, where, man, words):
        self.need_dribble(where, man)
        man.settle()
        man.add("legthough_1", 0.9 * max(1, round(float(words[0]) / 0.9)) if words else 0.9)

    def do_fake(self, where, man, words):
        self.need_ball(where, man)
        man.settle()
        if words[0] == "shot":
            man.add("shoot_fake", 0.55)
        else:
            man.add("pass_twohands_fake", 0.45, self.spot(words[1], where, man))
        if man.hands == "bouncing":
            man.hands = "dead"

    def do_post(self, where, man, words):
        """post SPOT: turns his back to the rim and leans on his man until he is there."""
        self.need_dribble(where, man)
        man.settle()
        p = self.spot(words[0], where, man)
        man.add("looktarget", 0.02, toward(man.at, RIM, -4.0))
        if gap(man.at, p) > 0.5:
            d = on_beat("dribble_walk_back", gap(man.at, p) / 2.3)
            man.add("dribble_walk_back", d, p)
        man.add("dribble_postup_02", 0.63 * (int(words[1]) if len(words) > 1 else 1))
        man.hands = "bouncing"

    def do_pass(self, where, man, words):
        """pass 3 [quick|bounce|behind|jump|hand|lob|drop] [stride]"""
        self.need_ball(where, man)
        who = self.men[words[0]]
        kind = PASSES[next((w for w in words[1:] if w in PASSES), "")]
        stride = "stride" in words
        man.settle()
        self.end_screen(who)
        who.settle()
        fl, turn, ready = self.agree(man, who, kind, stride)
        who.idle(ready)
        if turn:
            who.add("looktarget", turn, man.at)
        a, arrive = man.at, man.t + court.TIME_OF[kind] + fl
        hands = self.catch(who, arrive, stride)
        man.add(kind, fl, hands)
        left = round(man.t - round(fl, 2) + court.TIME_OF[kind], 2)
        self.ball += [("fly", left, arrive, a, hands), ("held", arrive, who.name)]
        self.lanes.append((left, arrive, a, hands))
        man.hands, who.hands = "empty", "live"
        self.assist, self.fed = man.name, who.name
        man.home, man.settled = man.at, True

    def agree(self, man, who, kind, stride):
        """The passer waits for the receiver, or the receiver runs later. Returns how long the ball flies, how long the
        receiver turns to it, and when he begins to."""
        off = court.TIME_OF[kind]
        for _ in range(3):
            a, b = man.at, who.at
            fl = max(0.32 if kind == "handoff" else 0.22, off + 0.03, gap(a, b) / (0.7 * PASS if kind == "pass_twohands_bound" else PASS))
            away = 0 if stride else abs(turn_by(who.body.yaw(who.t + 0.3), yaw_to(b, a)))
            turn = 0.12 if away > 60 else 0.02 if away > 20 else 0
            ready = man.t + off + fl - 0.2 - turn      # his hands are 0.2 before the ball
            early = who.t - ready
            if early > 0.03:
                before = man.t
                man.wait(man.t + early)
                if man.t == before:
                    break
            elif early < -0.05 and stride and who.back:
                mark, again = who.back
                who.undo(mark)
                who.back = None
                who.idle(who.t - early)
                again()
            else:
                break
        return fl, turn, ready

    def catch(self, who, arrive, stride):
        """Standing, or without breaking his stride. Returns where his hands are by then."""
        at = who.at
        if stride:
            v = SPRINT - 0.8
            r = math.radians(yaw_to(who.body.at(who.t - 0.1), at) if who.acts and who.acts[-1][1] == "run_forward" else yaw_to(at, RIM))
            who.add("get_twohands", 0.04)
            who.add("run_forward", 0.3, (at[0] + math.sin(r) * v * 0.3, at[1] + math.cos(r) * v * 0.3))
            ahead = v * 0.16 + 0.56
        else:
            who.add("get_twohands", 0.32)
            r, ahead = math.radians(who.body.yaw(arrive - 0.08)), 1.03
        return (at[0] + math.sin(r) * ahead, at[1] + math.cos(r) * ahead)

    def do_hand(self, where, man, words):
        """hand 1: 1 runs by on the outside and takes the ball out of his hands."""
        who = self.men[words[0]]
        who.settle()
        man.settle()
        a, b = man.at, who.at
        come = (-1.1, -0.35 if b[1] > a[1] else 0.35)           # already past him, so that the way ahead is free
        spot = (a[0] + come[0], a[1] + come[1])
        run = gap(b, spot) / RUN
        before = man.t + 0.3 + 0.32 - 0.2 - run               # he starts so late that he never has to stop
        if who.t < before:
            who.idle(before)
        who.travel([spot], RUN)
        if "keep" in words:
            man.wait(max(man.t, who.t - 0.25))
            man.add("handoff_stay", 0.5)
            who.home, who.settled = toward(spot, (b[0], -b[1]), 5.0), True
            who.travel([toward(spot, (spot[0] + 2.5, -b[1]), 4.5)], RUN)
        else:
            self.do_pass(where, man, [who.name, "hand"])
            man.screen = (man.t, who.name)                     # and is a screen for him

    def finish(self, man, kind, d, target=None):
        start = man.t
        man.add(kind, d, target)
        man.done = True
        self.shooter = man.name
        if self.assist == man.name or self.fed != man.name:
            self.assist = None
        step = next((s for s in court.STEPS[kind] if s[1] in ("shot", "dunk")), None)
        if step and step[1] == "shot":
            fl, delay = court.flight(step[2], gap(man.body.at(start + step[0]), RIM))
            self.launch = start + step[0] + delay
            self.settled_at = self.launch + fl
        else:
            move, hang = (step[2], step[3]) if step else (1.5, 0.3)
            self.launch = start + 0.3 + move
            self.settled_at = self.launch + hang
        self.ball.append(("fly", self.launch, self.settled_at, man.body.at(self.launch), RIM))

    def do_shoot(self, where, man, words):
        """shoot [fade|stepback|side|short|high|hook] [spot]"""
        self.need_ball(where, man)
        kind = SHOTS[words[0]] if words and words[0] in SHOTS else "jumper"
        rest = [w for w in words if w not in SHOTS]
        man.settle()
        target = self.spot(rest[0], where, man) if rest else None
        if kind == "stepback_side_l" and turn_by(yaw_to(man.at, RIM), yaw_to(man.at, target)) > 0:
            kind = "stepback_side_r"
        d = {"fadeaway_l": 2.6, "fadeaway_r": 2.6, "hook": 1.0, "paintzone": 1.0}.get(kind, 1.5)
        self.finish(man, kind, d, target)

    def do_layup(self, where, man, words):
        """layup [reverse|double|floater|scoop|under|contact|spin] spot"""
        self.need_ball(where, man)
        kind = LAYUPS[words[0]] if words and words[0] in LAYUPS else "layup"
        rest = [w for w in words if w not in LAYUPS]
        target = self.spot(rest[0], where, man) if rest else toward(RIM, man.at, 1.6)
        d = {"layup": 0.52, "floater": 0.7, "layup_reverse": 0.85, "layup_double": 0.9, "layup_scoop": 1.2, "up_under": 0.8, "contact_shoot": 0.8,
             "spin_rayup": 0.9}[kind]
        self.finish(man, kind, d, target)

    def do_dunk(self, where, man, words):
        """dunk twohands, dunk onehand_super, ...: any dunk by its name."""
        kind = next((k for k in ("dunk_" + words[0], words[0]) if k in court.STEPS), None)
        if kind is None:
            raise Mistake(f"{where}: no such dunk")
        far = gap(man.at, RIM)
        if far > 4.9 and man.hands != "empty":
            man.add("run_forward", (far - 4.2) / 8, toward(RIM, man.at, 4.2))
        step = next(s for s in court.STEPS[kind] if s[1] == "dunk")
        self.finish(man, kind, 0.32 + step[2] + step[3] + step[4])

    def do_oop(self, where, man, words):
        """oop 3 [kind]: a lob that 3, on his way to the rim, slams home."""
        who = self.men[words[0]]
        kind = words[1] if len(words) > 1 else "dunk_alley_oop"
        grab = next(s[0] for s in court.STEPS[kind] if s[1] == "catch")
        self.end_screen(who)
        man.settle()
        up = next(s for s in court.STEPS[kind] if s[1] == "dunk")
        near = mix(who.at, toward(RIM, who.at, 0.9), min(1.0, (grab - 0.1) / up[2]))
        point = toward(near, RIM, 0.6)
        fl = max(0.62, gap(man.at, point) / 13)
        lead = who.t + grab - (man.t + 0.4 + fl)
        if lead > 0.03:
            man.wait(man.t + lead)
        elif lead < -0.03 and who.back:
            mark, again = who.back
            who.undo(mark)
            who.idle(who.t - lead)
            again()
        a = man.at
        man.add("pass_twohands_up", fl, point)
        t = man.t - round(fl, 2) + 0.4
        self.ball += [("fly", t, t + fl, a, point), ("held", t + fl, who.name)]
        who.idle(t + fl - grab)
        man.hands, who.hands = "empty", "live"
        self.assist, self.fed = man.name, who.name
        step = next(s for s in court.STEPS[kind] if s[1] == "dunk")
        self.finish(who, kind, 0.32 + step[2] + step[3] + step[4])
        man.home, man.settled = man.at, True

    def do_toss(self, where, man, words):
        """Throws it off the board to himself."""
        man.add("BackboardAndDunk", 2.4, (RIM[0] + 0.6, 7.0, 0.0))
        man.done, self.shooter, self.assist = True, man.name, None
        self.launch, self.settled_at = man.t - 0.7, man.t - 0.4
        self.ball.append(("fly", self.launch, self.settled_at, RIM, RIM))

    def do_jump(self, where, man, words):
        """Takes the referee's toss out of the air."""
        man.add("get_onehand_jump", 0.95)
        self.ball.append(("held", man.t - 0.29, man.name))
        man.hands = "live"

    def do_throw(self, where, man, words):
        man.settled = True
        man.add("lookhoop", 0.2)
        self.finish(man, "free_throw", 2.4)

    # -- misses, rebounds, second chances
    def do_miss(self, where, man, words):
        """miss [layup SPOT]: this first shot rims out; the ball comes down in front of the rim a second later."""
        self.need_ball(where, man)
        man.settle()
        start = man.t
        if words and words[0] == "layup":
            man.add("layup_fail", 0.52, self.spot(words[1], where, man))
            launch, kind = start + 0.5, "layup"
        else:
            man.add("jumper_fail", 1.5)
            launch, kind = start + 0.96, "jumper"
        self.first_miss = launch
        s = man.body.at(launch)
        rim = launch + court.flight(kind, gap(s, RIM))[0]
        man.add("stand_up_arm", rim + 0.03 - man.t)            # watches it, for it comes back the way he looks
        fall = 1.1
        x, z = toward((0.0, 0.0), (RIM[0] - man.at[0], -man.at[1]), 1.1 * fall)
        self.drop = (rim + fall, (RIM[0] - 0.5 - x, -z))
        self.ball += [("fly", launch, rim, s, RIM), ("fly", rim, rim + fall, RIM, self.drop[1])]
        man.hands, man.home, man.settled = "empty", man.at, True
        self.record["shotFailTypes"] = [1]

    def under_ball(self, man, start):
        """Be under the falling ball by then."""
        spot = toward(self.drop[1], RIM, -0.56)
        d = gap(man.at, spot)
        man.settled = True
        if start - man.t > d / RUN + 0.45:
            man.add("stand_up_arm" if gap(man.at, RIM) < 6 else man.rest, start - man.t - d / RUN - 0.2)
        if d > 0.15:
            time = max(0.1, min(d / 3.0, start - man.t - 0.02))
            man.add(gait(d / time), time, spot)
        if start - man.t > 0.02:
            man.add("rebound_01", start - man.t)

    def do_tip(self, where, man, words):
        kind = "tipin_shoot" + (words[0] if words else "")
        self.under_ball(man, self.drop[0] - court.TIME_OF[kind] - 0.09)
        man.hands, self.rebounder = "live", man.name
        self.finish(man, kind, 1.3)

    def do_board(self, where, man, words):
        """Takes the rebound out of the air."""
        self.under_ball(man, self.drop[0] - 0.66)
        man.add("get_twohands_jump", 0.98)
        self.ball.append(("held", self.drop[0], man.name))
        man.hands, self.rebounder = "live", man.name

    # -- turnovers
    def do_lose(self, where, man, words):
        """lose 3 D4: the pass to 3 ends in D4's hands, who runs off with it."""
        self.need_ball(where, man)
        man.settle()
        b = self.men[words[0]].at
        point = mix(man.at, b, float(words[2]) if len(words) > 2 else 0.62)
        fl = max(0.26, gap(man.at, point) / PASS)
        a, t = man.at, man.t
        man.add("pass_twohands", fl, point)
        left, arrive = t + 0.2, t + 0.2 + fl
        self.ball += [("fly", left, arrive, a, point), ("held", arrive, words[1])]
        man.hands, man.home, man.settled = "empty", man.at, True
        self.deeds.append(("take", words[1], arrive, point, a))
        self.lanes.append((left, arrive - 0.05, a, point))
        self.hero = man.name
        self.turnover = arrive
        self.end = arrive + 1.0

    def do_travel(self, where, man, words):
        """Too many steps, and the whistle."""
        self.need_ball(where, man)
        aim = self.spot(words[0], where, man) if words else toward(man.at, RIM, 2.2)
        man.add("walk_forward", max(0.5, gap(man.at, aim) / 3.4), aim)
        man.add("Violation", 0.35)
        man.add("angry", 2.5)
        man.done = True
        self.hero = man.name
        self.end = man.t - 1.7

    def do_charge(self, where, man, words):
        """charge D3 SPOT: runs over D3, who had stood there."""
        at = self.spot(words[1], where, man)
        if man.hands == "dead":
            man.travel([toward(at, man.at, 0.9)], RUN)         # the last step of his move
        else:
            man.dribble([toward(at, man.at, 0.9)], DRIVE)
        t = man.t
        self.deeds.append(("charge", words[0], t, at, toward(at, man.at, 4)))
        man.add("Violation", 0.02)
        man.add("hit_02", 0.9)
        man.add("angry", 2.5)
        man.done, man.hands = True, "empty"
        self.hero = man.name
        self.end = t + 2
        self.drives = [d for d in self.drives if d[0] != man.name]

    def do_robbed(self, where, man, words):
        """robbed D2: dribbles in front of D2, who picks the ball and is gone."""
        self.need_ball(where, man)
        man.settle()
        if man.hands == "dead":
            man.add("shoot_fake", 0.55)
        else:
            man.add("dribble_stand", on_beat("dribble_stand", 0.95))
        t, at = man.t, man.at
        self.deeds.append(("steal", words[0], t, at, man.body.axes(t)[0]))
        man.hands, man.done = "empty", True
        man.add("hit_02", 0.5)
        man.add("run_forward", 1.2, (at[0] - 6.5, at[1] + (-1 if at[1] < 0 else 1)))  # the other one passes him on the inside
        man.add("stand", 3.0)
        self.ball.append(("held", t, words[0]))
        self.turnover, self.hero = t, man.name
        self.end = t + 1.9

    def do_blocked(self, where, man, words):
        """blocked D5 [shot words]: goes up, and D5 sends it away."""
        if words[1:] and words[1] == "layup":
            self.do_layup(where, man, words[2:])
        else:
            self.do_shoot(where, man, words[1:])
        t = self.launch - 0.06
        at = man.body.at(t)
        self.deeds.append(("block", words[0], t, at))
        self.ball[-1] = ("fly", t, t + 0.8, at, toward(at, (at[0] - 6, at[1] * 2.2 + 1), 11))
        self.shooter, self.launch, self.assist, self.turnover = None, None, None, t
        self.hero = man.name
        self.end = t + 1.25

    # -- orders to the defence
    def his_man(self, name, t):
        """Whom a defender guards: after a switch somebody else's man."""
        last = next((m for m in reversed(sorted(self.modes.get(name, []), key=lambda m: m[0])) if m[0] <= t and m[1] == "switch"), None)
        return last[2] if last else name[1]

    def guard_of(self, k, t):
        return next((name for name in ("D" + k, *(f"D{i}" for i in range(1, 6))) if self.his_man(name, t) == k), "D" + k)

    def now(self):
        return max([START] + [m.t for m in self.men.values() if m.hands != "empty"])

    def order(self, where, name, words):
        verb, *rest = words
        if verb == "start":
            self.place_start[name] = self.spot(rest[0], where)
        elif verb == "foul":
            self.deeds.append(("foul", name, self.launch + 0.06, self.shooter))
            self.record.update(freeThrowCount=1, condition1=8)         # a miss would leave a foul without a throw
        elif verb == "falls":                                          # over his own feet
            self.deeds.append(("fall", name, self.now() - 0.35, self.men[name[1]].body.at(self.now() - 0.35)))
        elif verb == "spot":
            self.modes.setdefault(name, []).append((self.now(), "spot", self.spot(rest[0], where)))
        elif verb in ("man", "lost", "over", "deny", "stay", "drop", "show", "under", "switch"):
            self.modes.setdefault(name, []).append((self.now(), verb, *rest))
        else:
            raise Mistake(f"{where}: a defender cannot {verb}")
