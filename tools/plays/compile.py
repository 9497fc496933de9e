#!/usr/bin/env python3
"""Makes the play book that the game loads from assets/plays/*.play:   compile.py plays.json

A play is called by its number, or by a letter and one: s set plays, k skills, t tip-offs, i pass-ins, a fouls behind
the arc, f the last free throw.
"""
import json
import os
import re
import sys
from multiprocessing import Pool
from pathlib import Path

import court
import defence
import language
from court import RIM, START, gap
from language import DUELS, ODDS, PAST_HIS_MAN, POINTS, Mistake

PAUSE = 0.8                         # after a play without a shot
SHARED = {"three": "three", "two": "jumper", "paint": "close", "throw": "freethrow"}


def worth_of(play):
    """What the shot counts, from where it is taken, unless the play says so."""
    if play.worth:
        return play.worth
    man = play.men[play.shooter]
    if man.acts[-1][1] in language.LAYUPS.values():
        return "paint"
    at = man.body.at(play.launch - 0.3)
    beyond = gap(at, RIM) > court.THREE if at[0] < RIM[0] - 4.6 else abs(at[1]) > court.CORNER
    return "three" if beyond else "paint" if gap(at, RIM) < 6.4 else "two"


def camera(play):
    """Straight across the court, as near as the ball's way and the basket allow."""
    if play.camera == "throw":
        return [17.2, 11.0, -19.0, 24.0]
    if play.camera == "middle":
        return [2.0, 23.0, -34.0, 31.5]
    until = play.settled_at if play.shooter else play.end or play.bench_time
    xs = [play.ball_at(START + 0.1 * i)[0] for i in range(int((until - START) / 0.1))]
    if not play.bench_time and not play.turnover:
        xs.append(RIM[0] + 1.0)
    lo, hi = min(xs) - 1.8, max(xs) + 1.8
    f = max(0.15, min(1.25, (hi - lo - 16.6) / 8.6))
    half = (16.6 + 8.6 * f) / 2
    x = max(hi - half, min(lo + half, (lo + hi) / 2)) if hi - lo < 2 * half else hi - half
    return [round(v, 1) for v in (x, 15 + 8 * f, -24 - 10 * f, 27.5 + 4 * f)]


def idea(play):
    """What one remembers of it, as a number: the first of these words that it holds. In a match, others follow."""
    words = ("break", "miss", "lose", "oop", "post", "hand", "pick", "off-ball", "kick", "stride", "fake", "pass", "alone")
    told = play.told | {"alone"} | ({"kick"} if play.assist in [name for name, *_ in play.drives] else set())
    return next(n for n, word in enumerate(words, 1) if word in told)


def export(play):
    """The play as the game reads it. The man whom it is for comes first there."""
    heroes = play.shooter or play.hero or play.first_ball, play.assist or play.first_ball
    order = [k for k in dict.fromkeys([*filter(None, heroes), *"12345"]) if k[0] != "D"]
    slot = {k: i for i, k in enumerate(order, 1)} | {f"D{i}": i for i in range(1, 6)}
    rec = {"name": play.title, "idea": idea(play), **shot(play, slot)}
    if play.first_ball:
        rec["ballPlayer"] = slot[play.first_ball]
    elif play.ball_spot:
        rec["ball"] = place(play, play.ball_spot)
    if play.rebounder:
        rec["rebound"] = slot[play.rebounder]
    rec.update(play.record)
    rec["posetionCamera"] = camera(play)
    if play.judge:
        *spot, yaw = play.judge
        rec["judge"] = [*place(play, spot), number(facing(play, yaw))]
    rec["teamLeft"] = [script_of(play, k, slot) for k in order]
    rec["teamRight"] = [script_of(play, "D" + k, slot) for k in "12345"]
    return rec


def shot(play, slot):
    """Who shoots, what it counts, and what it asks for."""
    if not play.shooter:
        return {"shotPlayerNumber": 0}
    worth, kind = worth_of(play), play.men[play.shooter].acts[-1][1]
    point, point_type = POINTS[worth]
    rec = {"point": point, "pointType": point_type, "shotPlayerNumber": slot[play.shooter], "condition1": ODDS[worth], "rebound": 10}
    if play.assist:
        rec["assist"] = slot[play.assist]
    rec["shotSuccessFailTypes"] = "layup" if kind in language.LAYUPS.values() and kind != "floater" else SHARED[worth]
    guard(play, rec, worth)
    if play.mismatch == "big" and worth != "three":
        rec["condition4"], rec["defender3"] = 1, int(play.guard_of(play.shooter, play.launch)[1])
    elif play.mismatch == "quick":
        rec["condition5"], rec["defender4"] = 1, int(play.guard_of(play.shooter, play.launch)[1])
    return rec


def script_of(play, name, slot):
    """Where a man begins, and what he does."""
    man, acts = play.men[name], []
    for _, kind, d, target in merged(man.acts):
        act = [court.FLIP.get(kind, kind) if play.flip else kind, number(d)]
        if isinstance(target, tuple):
            act.append(place(play, target))
        elif target:
            act.append(target if target[0] == "D" else f"A{slot[target]}")
        acts.append(act)
    return {"position": place(play, man.body.at0), "face": round(facing(play, man.body.yaw0) % 360), "actionList": acts}


def number(v):
    return int(v) if float(v).is_integer() else round(v, 2)


def place(play, spot):
    """x z, or x height z; a flipped play happens on the other side of the court."""
    *front, z = spot
    return [*map(number, front), number(-z if play.flip else z)]


def facing(play, yaw):
    return 180 - yaw if play.flip else yaw


def merged(acts):
    """Two equal waits in a row are one."""
    out = []
    for t, kind, d, target in acts:
        if out and kind == out[-1][1] and kind in ("stand", "stand_low", "stand_up_arm"):
            out[-1][2] = round(out[-1][2] + d, 2)
        else:
            out.append([t, kind, d, target])
    return out


def guard(play, rec, worth):
    """A shot with a defender in its face must also win the duel with him; so must every shot whose play names a duel.
    At the rim a big man within reach contests it before a guard does. A dribbler who wins his duel always scores."""
    if worth == "throw" or "condition1" in play.record or play.duel == "none":
        return
    at = play.men[play.shooter].body.at(play.launch)
    far = {k: gap(play.men["D" + k].body.at(play.launch), at) for k in "43512"}
    near = min(far, key=far.get)
    if not play.duel and far[near] >= 2.0:
        return
    if worth == "paint":
        near = next(k for k in far if far[k] < far[near] + 1)
    if play.duel == "dribble":
        rec["condition1"], rec["defender1"] = PAST_HIS_MAN, int(near)
    else:
        rec["condition2"], rec["defender2"] = DUELS[play.duel or worth], int(near)


def end_it(play):
    """Hands the end of a play without a shot to a man who only watches by then."""
    if not play.end:
        return
    end = round(play.end, 2)
    idle = ("stand", "stand_low", "angry", "stand_up_arm")
    for name, man in sorted(play.men.items(), key=lambda nm: nm[0][0] == "D"):
        for i, (t, kind, d, _) in enumerate(man.acts):
            if kind in idle and t + 0.05 < end and end <= t + d + 1e-6:
                man.acts[i:] = [[t, kind, round(end - t, 2), None], [end, "Posetion_End", PAUSE, None]]
                return
    man = max((m for m in play.men.values() if m.acts), key=lambda m: -abs(m.t - end))
    man.acts.append([man.t, "Posetion_End", PAUSE, None])


def trim(play):
    """From the basket on the engine sends everybody back: nothing of theirs may start after it."""
    for name, man in play.men.items():
        if play.shooter and play.worth != "throw":
            man.acts = [a for a in man.acts if a[0] <= play.settled_at + 0.04 or a[1].startswith("down")]


def build(book, key):
    play = language.Play(book, key)
    play.run(play.lines)
    if not (play.shooter or play.end or play.bench_time):
        raise Mistake(f"play {key}: nobody shoots and nothing ends it")
    defence.fill(play)
    trim(play)
    end_it(play)
    return export(play)


# How a ball may go in or stay out, by the engine's numbers; an entry that stands twice comes twice as often.
SHOTS = {
    "three": {"shotSuccessTypes": [0, 0, 0, 0, 0, 0, 0, 2, 2, 5, 5, 6, 3, 8], "shotFailTypes": [9, 9, 9, 9, 8, 6, 6, 5, 7, 1, 2, 0]},
    "jumper": {"shotSuccessTypes": [0, 0, 0, 0, 0, 0, 2, 2, 5, 5, 1, 6, 3, 9], "shotFailTypes": [9, 9, 9, 9, 8, 6, 5, 7, 1, 2]},
    "close": {"shotSuccessTypes": [0, 0, 0, 1, 1, 10, 5, 2], "shotFailTypes": [9, 9, 9, 6, 5, 4, 1, 3]},
    "layup": {"shotSuccessTypes": [1, 1, 1, 10, 0, 0, 5], "shotFailTypes": [9, 9, 9, 4, 5, 3]},
    # Several follow each other, so none of them dances on the ring.
    "freethrow": {"shotSuccessTypes": [0, 0, 0, 0, 0, 5, 6], "shotFailTypes": [9, 9, 9, 7, 5, 1]},
}


# ---------------------------------------------------------------- the whole book

LISTS = {"": "list", "s": "posetionSetPlay", "t": "posetionStart", "i": "posetionPass", "a": "posetionFoulAtArc"}
SIDES = ("teamLeft", "teamRight")
BOOK = language.read_book()


def work(key):
    try:
        return key, build(BOOK, key)
    except Mistake as mistake:
        return key, str(mistake)


def compiled(keys=None):
    """These plays, or all of them, as the game gets them. A mistake in one ends the program."""
    if not keys and "BUILT_ASSETS" in os.environ:
        return read(Path(os.environ["BUILT_ASSETS"], "plays.json"))
    with Pool() as pool:
        plays = dict(pool.imap(work, keys or BOOK["play"], 4))
    mistakes = [play for play in plays.values() if isinstance(play, str)]
    if mistakes:
        sys.exit("\n".join(mistakes))
    return plays


def number_of(key):
    return int(re.search(r"\d+", key)[0])


def write(plays, path):
    """One line a play, so that a difference can be read."""
    book = {name: [] for name in (*LISTS.values(), "skillPosetionList")}
    for key in sorted(plays, key=lambda key: (number_of(key), key)):
        play = plays[key] | {side: [man | {"actionList": script(man["actionList"])} for man in plays[key][side]] for side in SIDES}
        kind = key.strip("0123456789")[:1]
        if kind == "k":
            book["skillPosetionList"] += [[] for _ in range(number_of(key) - len(book["skillPosetionList"]))]
            book["skillPosetionList"][number_of(key) - 1].append(play)
        elif kind == "f":
            book["posetionFreeThrow"] = play
        else:
            book[LISTS[kind]].append(play)
    book["shots"] = SHOTS
    lines = json.dumps(book, separators=(",", ":"), ensure_ascii=False).replace('{"name"', '\n{"name"')
    Path(path).write_text(lines + "\n", "utf-8")


def script(actions):
    """One text for a man, which is read ten times as fast as lists in lists: NAME SECONDS [X Z | X Y Z | A3], …"""
    return ",".join(" ".join([name, str(d), *(map(str, to[0]) if to and isinstance(to[0], list) else to)]) for name, d, *to in actions)


def actions(text):
    out = []
    for name, d, *to in (action.split() for action in text.split(",")):
        out.append([name, float(d)] + ([to[0]] if len(to) == 1 else [[float(v) for v in to]] if to else []))
    return out


def read(path):
    book = json.loads(Path(path).read_text("utf-8"))
    plays = {f"{letter}{n}": play for letter, name in LISTS.items() for n, play in enumerate(book[name], 1)}
    for n, skill in enumerate(book["skillPosetionList"], 1):
        plays.update({f"k{n}" + (chr(97 + i) if i else ""): play for i, play in enumerate(skill)})
    plays["f1"] = book["posetionFreeThrow"]
    for play in plays.values():
        for side in SIDES:
            play[side] = [man | {"actionList": actions(man["actionList"])} for man in play[side]]
    return plays


if __name__ == "__main__":
    write(compiled(), sys.argv[1])
