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
    bad, soft = [], []
    runs = {}
    for way in (1, -1):
        try:
            runs[way] = run = court.Replay(play, way)
        except Exception as e:                     # a file that cannot be played at all
            return [f"cannot be played: {type(e).__name__} {e}"], []
        here = [*run.problems]
        kind = key[0] if not key.isdigit() else ""
        want = 0 if kind == "t" else 1
        if len(run.ends) != want:
            here.append(f"{len(run.ends)} ends instead of {want}: {[(round(t, 2), *w) for t, *w in run.ends]}")
        here += shot_rules(play, run)
        here += flow_rules(play, run)
        for h in here:
            bad.append(h if way == 1 else h + "  (towards the left basket)")
    run = runs[1]
    end = max([e[0] for e in run.ends], default=4.0)
    shots = [e for e in run.events if e[2] == "shot"]
    stop = shots[-1][0] + 0.25 if shots else end
    for name in run.names:                         # both directions must show the same
        a, b = run.body[name].at(stop), runs[-1].body[name].at(stop)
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


def shot_rules(play, run):
    out = []
    shots = [e for e in run.events if e[2] == "shot"]
    number = play.get("shotPlayerNumber", 0)
    if number and not (shots and shots[-1][1] == f"A{number}"):
        out.append(f"A{number} never gets his shot off")
    if not number and shots:
        out.append("a shot without a shooter")
    if number and shots:
        t, who, _, (kind, far, _) = shots[-1]
        line, at = play.get("pointType"), run.body[who].at(t - 0.35)
        beyond = gap(at, run.rim) > court.THREE - 0.1 if abs(at[0]) < RIM[0] - 4.6 else abs(at[1]) > court.CORNER - 0.1
        if line == 0 and not beyond:
            out.append(f"a three from inside the line ({gap(at, run.rim):.1f} from the rim)")
        if line == 1 and (beyond or far < 4.5):
            out.append(f"a two-point jumper from {far:.1f}")
        if line == 2 and far > 7.0:
            out.append(f"a shot in the paint from {far:.1f}")
        for t2, a in run.log[who]:
            if t2 > t + 0.01 and a[0] in SHOTS:
                out.append(f"{who} shoots again at {t2:.2f}")
    return out


def flow_rules(play, run):
    out = []
    for t, who, what, more in sorted(run.events, key=lambda e: e[0]):
        if what == "catch":
            far, y, state, holder = more
            if holder and holder != who:
                out.append(f"{who} {t:.2f}: catches a ball that {holder} holds")
            elif far > (1.9 if state == "free" or any(a[0] == "BackboardAndDunk" for _, a in run.log[who]) else 1.35):
                out.append(f"{who} {t:.2f}: catches a ball {far:.1f} away")
            if state == "fly" and run.ball:
                fly = next((b for b in reversed(run.ball) if b[0] == "fly" and b[1] <= t), None)
                if fly and fly[2] > t + 0.12:
                    out.append(f"{who} {t:.2f}: catches before the ball is there ({fly[2]:.2f})")
                elif fly and fly[2] < t - 0.12:
                    out.append(f"{who} {t:.2f}: the ball has hung in the air since {fly[2]:.2f}")
        elif what == "dropped" and more in SHOTS | {"Posetion_End"}:
            out.append(f"{who} {t:.2f}: {more} is lost, he watched a shot by then")
        elif what in ("steal", "block", "foul") and more > {"steal": 2.0, "block": 2.4, "foul": 2.4}[what]:
            out.append(f"{who} {t:.2f}: {what} from {more:.1f} away")
        elif what == "empty dunk" and not play.get("bPassMiss"):
            out.append(f"{who} {t:.2f}: dunks without a ball")
    for name in run.names:
        log = run.log[name]
        for (t, a), nxt in zip(log, log[1:] + [(None, None)]):
            kind, d = a[0], a[1]
            body = run.body[name]
            if kind in TOP and d > 0.04:
                p, q = body.at(t), body.at(t + d)
                if gap(p, q) / d > TOP[kind] + 0.3 and not any(m[0] < t < m[1] for m in body.moves):
                    out.append(f"{name} {t:.2f}: {kind} at {gap(p, q) / d:.1f} units a second")
            if abs(body.at(t + d)[0]) > court.HALF_LENGTH or abs(body.at(t + d)[1]) > court.HALF_WIDTH:
                if play.get("judge") is None and not play["name"].startswith("In from"):
                    out.append(f"{name} {t + d:.2f}: out of bounds")
            off = court.TIME_OF.get(kind)
            if off and nxt[1] and off > d + 0.005 and kind not in ("get_twohands", "get_onehand"):
                out.append(f"{name} {t:.2f}: {kind} needs {off} s, the next action starts after {d}")
            if kind in BEATS and nxt[1] and d > 0.1 and run.holder_at(t + d + 0.01) == name and on_beat(kind, d) > d + 0.03:
                out.append(f"{name} {t:.2f}: {kind} stops with the ball on its way ({d})")
    return out


def static_rules(play, key):
    out = []
    kinds = set()
    for side in ("teamLeft", "teamRight"):
        if len(play[side]) != 5:
            out.append(f"{side} has {len(play[side])} men")
        for i, man in enumerate(play[side], 1):
            if not man["actionList"]:
                out.append(f"{side} {i} has nothing to do")
            for a in man["actionList"]:
                kinds.add(a[0])
                if a[0] in court.NEEDS_TARGET and len(a) < 3:
                    out.append(f"{side} {i}: {a[0]} needs a target")
                if a[1] <= 0:
                    out.append(f"{side} {i}: {a[0]} lasts {a[1]}")
    if play.get("shotPlayerNumber") and not play.get("condition1") and not play.get("isSetPlay"):
        out.append("a shot that can never go in: no condition1")
    if play.get("condition4") or play.get("condition5"):
        if not play.get("shotPlayerNumber"):
            out.append("conditions 4 and 5 need a shooter")
    if any(k.endswith("_fail") for k in kinds) and not set(play.get("shotFailTypes", [0])) <= {1, 2, 7}:
        out.append("a first miss needs shotFailTypes from 1, 2, 7")
    if key[0] == "s" and play.get("point") != SET_PLAYS.get(key[1:]):
        out.append(f"worth {play.get('point')} points here, {SET_PLAYS.get(key[1:])} in tools/economy/input/setplays.txt")
    if key[0] == "k" and (play.get("condition1"), play.get("shotPlayerNumber")) != (8, 1):
        out.append("a skill play always scores, by slot 1")
    if play.get("freeThrowCount") == 1 and play.get("condition1") != 8:
        out.append("an and-one must go in")
    if key.isdigit():
        words = play.get("speech") or int(key)
        if words not in MEANING:
            out.append("the commentator has no words for it: give it those of another play with `record speech`")
        for kind, *actions in MEANING.get(words, []):
            if kind == "":
                if not kinds & actions[0]:
                    out.append(f"the commentator announces {'/'.join(sorted(actions[0])[:3])}, nobody does it")
            elif kind is None and play.get("shotPlayerNumber"):
                out.append("must end without a shot that counts")
            elif kind is not None and play.get("pointType") != kind:
                out.append(f"pointType {play.get('pointType')} instead of {kind}")
    return out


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
