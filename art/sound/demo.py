"""Mixes one possession the way the game would: lobby, jingle, tip-off, a three from the
corner, a miss, a block. Shows how the sounds sit together.

    python3 demo.py"""
import os

import numpy as np

from studio import OUT, RATE, WORK, add, limit, load, save

rng = np.random.default_rng(2)
LENGTH = 47.0
mix = np.zeros((int(LENGTH * RATE), 2))


def put(name, at, gain=1.0, pan=0.0):
    x = load(os.path.join(OUT, name + ".ogg"))
    add(mix, x if x.ndim == 2 else x, at, gain, pan)


def stretch(name, at, seconds, gain, fade_in=0.5, fade_out=1.0, skip=0.0):
    x = load(os.path.join(OUT, name + ".ogg"))
    x = np.concatenate([x, x])[int(skip * RATE):][: int(seconds * RATE)]
    t = np.arange(len(x)) / RATE
    add(mix, x * (np.clip(t / fade_in, 0, 1) * np.clip((seconds - t) / fade_out, 0, 1))[:, None], at, gain)


def take(key, n):
    k = rng.integers(n)
    return f"effects/{key}" + (f".{k + 1}" if k else "")


def dribble(start, end, pace=0.42, gain=0.6, pan=0.0):
    at = start
    while at < end:
        put(take("sport-basketball-bounce", 5), at, gain * rng.uniform(0.8, 1), pan)
        if rng.random() < 0.3:
            put(take("sneaker_squeak", 3), at + rng.uniform(0.1, 0.3), 0.5, rng.uniform(-0.7, 0.7))
        at += pace * rng.uniform(0.93, 1.07)


stretch("music/lobby", 0, 9.2, 0.51, 0.01, 0.4, 8.57)                  # in the lobby, on the hook
put("effects/sport-golf-swing-whoosh", 3.2)
put("effects/elec-comp-mouse-click1", 5.1)
put("effects/clear_ui_open", 5.2)
for k in range(5):
    put(take("get_dollar_001", 4), 6.4 + 0.09 * k, 0.8)
put("effects/sport-basketball-bounce", 8.9)                            # "play"

stretch("music/jingle", 9.1, 8, 1.0, 0.01, 3.0)
stretch("crowd/crowd_ambience", 10.5, LENGTH - 10.6, 0.8, 3.0, 2.5)    # the hall
put("crowd/crowd_roar", 12.9, 0.4)
put("commentary/Regular_Night_EN", 17.0)
put("effects/sport-whistle2", 22.6)
stretch("music/match", 22.9, 22.5, 0.25, 1.0, 2.5, 38.4)

dribble(23.9, 27.6)
put("commentary/Three_Point_EN", 26.6)
put("effects/WHOOSH-BAT-SWING3-HI", 27.7)
put("effects/shoot_clean_001", 28.9)
put("crowd/crowd_cheer", 29.15, 0.75)
put("commentary/Downtown_EN", 29.5)
put("effects/sport-basketball-bounce.2", 29.75, 0.6)

dribble(33.0, 35.2, pan=-0.3)
put("effects/rim_smash_001.2", 36.1)
put("crowd/crowd_groan", 36.3, 0.7)
put("effects/sport-basketball-bounce.4", 36.95, 0.7, 0.3)
dribble(37.9, 39.8, 0.36, pan=0.3)
put("commentary/Block_EN", 40.5)
put("crowd/crowd_ooh", 40.3, 0.6)
put("crowd/crowd_roar", 40.9, 0.6)
put("effects/sport-whistle1.2", 43.0, 0.8)

save("demo", limit(mix, -2.0), out=WORK)
