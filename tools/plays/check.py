#!/usr/bin/env python3
"""Plays every play on the clock, in both directions, and says what would go wrong:   check.py [12 s3 …]

check.py -t 12 prints who does what when.
"""
import sys
from itertools import combinations, permutations
from multiprocessing import Pool
from pathlib import Path

import court
from compile import compiled
from court import RIM, START, gap
from man import BEATS, on_beat

TOP = {"walk_forward": 4.2, "jogging_01": 5.4, "jogging_02": 7.4, "run_forward": 10.6, "walk_back": 5.4, "walk_side_l": 5.0, "walk_side_r": 5.0,
       "dribble_walk_forward": 4.6, "dribble_run_forward": 10.2, "dribble_walk_back": 4.0, "dribble_postup_02": 3.2}
REACH = {"steal": 2.0, "block": 2.4, "foul": 2.4}
SHOTS = {k for k, v in court.STEPS.items() if any(s[1] in ("shot", "dunk") for s in v)}

EURO, SPIN, CROSS = {"euro_l", "euro_r"}, {"spinmove_l", "spinmove_r"}, {"crossover_l", "crossover_r"}
TWO_HANDS, ONE_HAND = {"dunk_twohands", "dunk_twohands_super", "dunk_twohands_hang"}, {"dunk_onehand", "dunk_onehand_super", "dunk_onehand_hang"}
DUNKS = {k for k in SHOTS if "dunk" in k.lower()}
LAYUPS = {"layup", "layup_reverse", "layup_scoop", "spin_rayup", "spin_rayup_l", "layup_double", "up_under", "contact_shoot"}


def meaning():
    """What the commentator will say about a number, so what it has to show: (numbers, kind of shot, any of these actions ...)."""
    rows = [("1-26 166 173 187-191 196 198-200", 0), ("27-41 167 172 175 178 181 182 195", 1), ("128 129", 3),
            ("42-127 130-145 163 164 165 168-171 174 176 177 179 180 183-186 192-194", 2), ("146-162 197", None),
            ("23-25 173 172", "", {"stepback", "stepback_side_l", "stepback_side_r"}), ("37-41 178", "", {"fadeaway_l", "fadeaway_r", "midrange_higher"}),
            ("54-63", "", TWO_HANDS), ("64-73", "", ONE_HAND), ("57 67 77 86 93 100 112 121 151 154 157", "", EURO),
            ("58 60 68 70 78 80 87 89 94 96 101 103 113 115 122 124 152 155 158", "", SPIN),
            ("61 63 71 73 81 83 85 90 92 97 99 104 106 116 118 120 125 127 153 156 159 175", "", CROSS),
            ("74 75 100-103 105 164 165 168 170 177 180 183 193", "", DUNKS), ("76-85", "", LAYUPS), ("86-92", "", {"layup_double", "contact_shoot", "up_under", "layup_scoop"}),
            ("93-99", "", {"floater"}), ("104 106 184 192", "", {"dunk_alley_oop", "twohand_dunk_hang2"}), ("107-110", "", {"tipin_shoot", "tipin_shoot2", "tipin_shoot3"}),
            ("130-133", "", {"get_twohands_jump"}), ("111-127", "", {"Foul_Back_Back", "Foul_Back_Forward", "Foul_Forward_Back", "Foul_Forward_Forward"}),
            ("134-136 140-142", "", DUNKS), ("137-139 143-145", "", LAYUPS | {"floater"}), ("140-145", "", {"handoff_stay", "handoff"}),
            ("146-150", "", {"StealShot"}), ("151-153", "", {"Steal"}), ("154-159 197", "", {"Violation"}), ("12 15 134 137", "", {"cross_arm"}),
            ("45-47 51-53 163", "", {"dribble_postup_01", "dribble_postup_02", "postup_pivot", "dribble_postup_pushback"})]
    want = {}
    for numbers, kind, *actions in rows:
        for part in numbers.split():
            a, _, b = part.partition("-")
            for n in range(int(a), int(b or a) + 1):
                want.setdefault(n, []).append((kind, *actions))
    return want


MEANING = meaning()
SET_PLAYS = {row[0]: int(row[1]) for row in map(str.split, open(Path(__file__).parents[1] / "economy/input/setplays.txt")) if row[0].isdigit()}   # their points


def bodies(run, until, contact):
    """Who stands inside whom, and when it is worst."""
    worst = {}
    names = run.names
    t = START
    while t < until:
        at = {n: run.body[n].at(t) for n in names}
        up = {n: run.body[n].height(t) for n in names}
        for i, a in enumerate(names):
            for b in names[i + 1:]:
                d = gap(at[a], at[b])
                if d < 0.72 and abs(up[a] - up[b]) < 1.0 and (a, b) not in contact:
                    if (a, b) not in worst or d < worst[a, b][0]:
                        worst[a, b] = (d, t)
        t += 0.05
    return worst


def heaps(run, until):
    """Three men who stay within 1.2 m of each other."""
    since = {}
    for n in range(1, int(until * 10)):
        at = {name: run.body[name].at(n / 10) for name in run.names}
        near = {pair for pair in combinations(run.names, 2) if gap(at[pair[0]], at[pair[1]]) < 2.04}
        now = {(a, b, c) for (a, b), (d, c) in combinations(sorted(near), 2) if a == d and (b, c) in near}
        since = {three: since.get(three, n) for three in now}
        for three, begin in since.items():
            if n - begin == 13:
                yield f"{', '.join(three)} stand in a heap from {begin / 10} on"


def brushes(play, run, until):
    """Who comes too close to the referee, and where."""
    out = []
    for name in run.names if play.get("judge") else ():
        d, t = min((gap(run.body[name].at(n / 20), play["judge"][:2]), n / 20) for n in range(int(until * 20)))
        if d < 1.3:
            out.append(f"{name} brushes the referee at {t:.2f} ({d:.2f} apart)")
    return out


def check(key, play):
    """What is wrong with one play, and what is only not good."""
    try:
        run, other = court.Replay(play), court.Replay(play, -1)
    except Exception as e:                         # a file that cannot be played at all
        return [f"cannot be played: {type(e).__name__} {e}"], []
    bad = [*replay_rules(key, play, run), *(f"{line}  (towards the left basket)" for line in replay_rules(key, play, other))]
    soft = []
    end = max([e[0] for e in run.ends], default=4.0)
    shots = [e for e in run.events if e[2] == "shot"]
    stop = shots[-1][0] + 0.25 if shots else end
    for name in run.names:                         # both directions must show the same
        a, b = run.body[name].at(stop), other.body[name].at(stop)
        if gap(a, (-b[0], b[1])) > 0.7:
            bad.append(f"{name} ends elsewhere when the play goes to the left: {a[0]:.1f} {a[1]:.1f} and {-b[0]:.1f} {b[1]:.1f}")
    bad += static_rules(play, key)
    contact = {tuple(sorted((n, a[2]))) for n in run.names for t, a in run.log[n] if a[0].startswith("Foul")}
    for (a, b), (d, t) in bodies(run, stop, contact).items():
        (bad if d < 0.55 else soft).append(f"{a} and {b} stand inside each other at {t:.2f} ({d:.2f} apart)")
    bad += brushes(play, run, 8.0 if key[0] == "t" else end)
    bad += heaps(run, stop)
    soft += defence_rules(play, run, stop)
    if run.scored_at and play.get("pointType") != 3:           # from then on the engine sends everybody back
        for name in run.names:
            for t, a in run.log[name]:
                if t > run.scored_at + 0.05 and not a[0].startswith("down"):
                    soft.append(f"{name} starts {a[0]} at {t:.2f}, after the basket at {run.scored_at:.2f}")
    if key.isdigit() or key[0] in "sk":
        if shots and not 1.8 < shots[-1][0] < 9.0:
            bad.append(f"the shot comes at {shots[-1][0]:.1f} s")
        if end > 12:
            bad.append(f"lasts {end:.1f} s")
    return list(dict.fromkeys(bad)), list(dict.fromkeys(soft))


def replay_rules(key, play, run):
    """What must be right in either direction."""
    yield from run.problems
    want = 0 if key[0] == "t" else 1
    if len(run.ends) != want:
        yield f"{len(run.ends)} ends instead of {want}: {[(round(t, 2), *w) for t, *w in run.ends]}"
    yield from shot_rules(play, run)
    for t, who, what, more in sorted(run.events, key=lambda e: e[0]):
        for text in event_rules(play, run, t, who, what, more):
            yield f"{who} {t:.2f}: {text}"
    for name in run.names:
        for n, (t, (kind, lasts, *_)) in enumerate(run.log[name], 1):
            yield from action_rules(play, run, name, t, kind, lasts, last=n == len(run.log[name]))


def shot_rules(play, run):
    shots = [e for e in run.events if e[2] == "shot"]
    number = play.get("shotPlayerNumber", 0)
    if number and not (shots and shots[-1][1] == f"A{number}"):
        yield f"A{number} never gets his shot off"
    if not number and shots:
        yield "a shot without a shooter"
    if not number or not shots:
        return
    t, who, _, (_, far, _) = shots[-1]
    line, at = play.get("pointType"), run.body[who].at(t - 0.35)
    beyond = gap(at, run.rim) > court.THREE - 0.1 if abs(at[0]) < RIM[0] - 4.6 else abs(at[1]) > court.CORNER - 0.1
    if line == 0 and not beyond:
        yield f"a three from inside the line ({gap(at, run.rim):.1f} from the rim)"
    if line == 1 and (beyond or far < 4.5):
        yield f"a two-point jumper from {far:.1f}"
    if line == 2 and far > 7.0:
        yield f"a shot in the paint from {far:.1f}"
    if line in (0, 1) and abs(at[0]) > 20 and at[1] > 6:
        yield "a shot from the far corner, where ring and board hide it: turn the play over"
    for again, (kind, *_) in run.log[who]:
        if again > t + 0.01 and kind in SHOTS:
            yield f"{who} shoots again at {again:.2f}"


def event_rules(play, run, t, who, what, more):
    """Whoever touches the ball or a man is near enough, and the ball is there by then."""
    if what == "catch":
        far, _, state, holder = more
        if holder and holder != who:
            yield f"catches a ball that {holder} holds"
        elif far > (1.9 if state == "free" or any(a[0] == "BackboardAndDunk" for _, a in run.log[who]) else 1.35):
            yield f"catches a ball {far:.1f} away"
        there = next((b[2] for b in reversed(run.ball) if b[0] == "fly" and b[1] <= t), t) if state == "fly" else t
        if there > t + 0.12:
            yield f"catches before the ball is there ({there:.2f})"
        elif there < t - 0.12:
            yield f"the ball has hung in the air since {there:.2f}"
    elif what == "dropped" and more in SHOTS | {"Posetion_End"}:
        yield f"{more} is lost, he watched a shot by then"
    elif what in REACH and more > REACH[what]:
        yield f"{what} from {more:.1f} away"
    elif what == "empty dunk" and not play.get("bPassMiss"):
        yield "dunks without a ball"


def action_rules(play, run, name, t, kind, lasts, last):
    """Nobody runs too fast or off the court, or begins something else too early."""
    body, end = run.body[name], t + lasts
    (x, z), pace = body.at(end), gap(body.at(t), body.at(end)) / lasts if lasts > 0.04 else 0
    if pace > TOP.get(kind, 99) + 0.3 and not any(begin < t < over for begin, over, *_ in body.moves):
        yield f"{name} {t:.2f}: {kind} at {pace:.1f} units a second"
    leaves = play.get("judge") is not None or play["name"].startswith("In from")       # he throws the ball in
    if not leaves and (abs(x) > court.HALF_LENGTH or abs(z) > court.HALF_WIDTH):
        yield f"{name} {end:.2f}: out of bounds"
    if last:
        return
    needs = court.TIME_OF.get(kind) or 0
    if needs > lasts + 0.005 and kind not in ("get_twohands", "get_onehand"):
        yield f"{name} {t:.2f}: {kind} needs {needs} s, the next action starts after {lasts}"
    if kind in BEATS and lasts > 0.1 and run.holder_at(end + 0.01) == name and on_beat(kind, lasts) > lasts + 0.03:
        yield f"{name} {t:.2f}: {kind} stops with the ball on its way ({lasts})"


def static_rules(play, key):
    """What the script alone shows."""
    kinds = set()
    for side in ("teamLeft", "teamRight"):
        if len(play[side]) != 5:
            yield f"{side} has {len(play[side])} men"
        for i, man in enumerate(play[side], 1):
            if not man["actionList"]:
                yield f"{side} {i} has nothing to do"
            for kind, lasts, *target in man["actionList"]:
                kinds.add(kind)
                if kind in court.NEEDS_TARGET and not target:
                    yield f"{side} {i}: {kind} needs a target"
                if lasts <= 0:
                    yield f"{side} {i}: {kind} lasts {lasts}"
    shooter, first, points = map(play.get, ("shotPlayerNumber", "condition1", "point"))
    misses_first = any(kind.endswith("_fail") for kind in kinds)
    faults = {
        "a shot that can never go in: no condition1": shooter and not first and not play.get("isSetPlay"),
        "conditions 4 and 5 need a shooter": (play.get("condition4") or play.get("condition5")) and not shooter,
        "a first miss needs shotFailTypes from 1, 2, 7": misses_first and not set(play.get("shotFailTypes", [0])) <= {1, 2, 7},
        f"worth {points} points here, {SET_PLAYS.get(key[1:])} in tools/economy/input/setplays.txt":
            key[0] == "s" and points != SET_PLAYS.get(key[1:]),
        "a skill play always scores, by slot 1": key[0] == "k" and (first, shooter) != (8, 1),
        "an and-one must go in": play.get("freeThrowCount") == 1 and first != 8,
    }
    yield from (text for text, wrong in faults.items() if wrong)
    if key.isdigit():
        yield from speech_rules(play.get("speech") or int(key), kinds, shooter, play.get("pointType"))


def speech_rules(words, kinds, shooter, point_type):
    if words not in MEANING:
        yield "the commentator has no words for it: give it those of another play with `record speech`"
    for kind, *actions in MEANING.get(words, []):
        if kind == "":
            if not kinds & actions[0]:
                yield f"the commentator announces {'/'.join(sorted(actions[0])[:3])}, nobody does it"
        elif kind is None and shooter:
            yield "must end without a shot that counts"
        elif kind is not None and point_type != kind:
            yield f"pointType {point_type} instead of {kind}"


def defence_rules(play, run, stop):
    """Until somebody is beaten, every defender is nearer to the rim than his man; no pass goes through a body."""
    out = []
    if play.get("pointType") == 3 or any(b.at0[0] < 0 for b in run.body.values()):
        return out
    order = min(permutations(range(1, 6)), key=lambda o: sum(gap(run.body[f"D{i}"].at0, run.body[f"A{a}"].at0) for i, a in enumerate(o, 1)))
    partner = {f"D{i}": f"A{a}" for i, a in enumerate(order, 1)}
    t = START + 0.1
    while t < min(stop, 1.2):
        if any(gap(run.body[a].at(t + 0.1), run.rim) < gap(run.body[a].at(t), run.rim) - 0.62 for a in partner.values()):
            break
        for d, a in partner.items():
            if gap(run.body[a].at(t), run.rim) < 7.3:         # next to the rim they stand around him
                continue
            if gap(run.body[d].at(t), run.rim) > gap(run.body[a].at(t), run.rim) + 1.0:
                out.append(f"{d} is behind {a} at {t:.1f} though nobody was beaten")
        t += 0.2
    for b in run.ball:
        if b[0] == "fly" and b[5] <= 0.0 and b[4][1] < 3 and gap((b[3][0], b[3][2]), (b[4][0], b[4][2])) > 2.5:
            for i in range(1, 10):
                t = b[1] + (b[2] - b[1]) * i / 10
                x, _, z = run.ball_at(t)
                near = min(run.names, key=lambda n: gap(run.body[n].at(t), (x, z)))
                if gap(run.body[near].at(b[2]), (b[4][0], b[4][2])) < 1.0:
                    continue
                if gap(run.body[near].at(t), (x, z)) < 0.42:
                    out.append(f"a pass goes through {near} at {t:.2f}")
                    break
    return out


def timelines(key, play):
    run = court.Replay(play)
    print(f"{key}  {play['name']}")
    for name in run.names:
        print(f"\n{name}{'  ball' if play.get('ballPlayer') == int(name[1]) and name[0] == 'A' else ''}")
        for t, a in run.log[name]:
            x, z = run.body[name].at(t)
            to = f" -> {a[2]}" if len(a) > 2 else ""
            print(f"  {t:5.2f}  {x:6.1f} {z:6.1f}  {a[0]} {a[1]}{to}")
    print("\nwhat happens")
    for t, who, what, more in sorted(run.events, key=lambda e: e[0]):
        print(f"  {t:5.2f}  {who} {what} {more}")
    for t, *what in run.ends:
        print(f"  {t:5.2f}  END {what}")


def main(words):
    plays = compiled([word for word in words if word != "-t"])
    if "-t" in words:
        return [timelines(*play) for play in plays.items()]
    wrong = remarks = 0
    with Pool() as pool:
        for key, (bad, soft) in zip(plays, pool.starmap(check, plays.items(), 4)):
            wrong += bool(bad)
            remarks += len(soft)
            for line in bad + [f"({remark})" for remark in soft]:
                print(f"{key}: {line}")
    print(f"{len(plays)} plays, {wrong} with errors, {remarks} remarks")
    return bool(wrong)


if __name__ == "__main__":
    sys.exit(main(sys.argv[1:]))
