#!/usr/bin/python3
"""The three men of the title: one spins the ball on his finger, one ties his shoe, one laughs. Makes players/title.clips.

    ./title.py            needs `bake`, as art/make builds it
"""
import os
import subprocess
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)
import export
from clips_rest import REST, hand, kneel, spot, write

# ---------------------------------------------------------------- the captain
HIP = hand(.09, .01, -.455, palm=(-1, -.1, -.2), fingers=(-.5, .8, -.5), elbow=(1, -.6, 0))
UNDER = hand(.26, .26, .04, palm=(-.3, -1, .2), fingers=(.05, .12, 1), elbow=(.8, -.2, -1))     # the ball turns above his finger
SPIN = {**REST, 'hips': (.030, 0, -.016), 'pelvis': (1, -4, -3), 'spine': (-2, -6, 4), 'look': (-24, -9), 'fL': (.07, 0, 0), 'fR': (-.08, -.03, 0),
        'tL': (0, 16), 'tR': (0, -20), 'grip': 10, 'l': HIP, 'r': UNDER}
spin = write(8, [
    (0, SPIN), (1.4, dict(look=(-26, -10), spine=(-2, -8, 4))), (2.2, dict(look=(2, 1))), (3.9, dict(look=(4, 0), hips=(.022, -.01, -.020), spine=(-1, -3, 3), r=UNDER)),
    (4.6, dict(look=(-24, -8), spine=(-2, -7, 4))), (5.4, dict(look=(-38, 10))), (6.4, dict(look=(-36, 8), r=UNDER)), (7.2, dict(look=(-25, -9), hips=(.030, 0, -.016)))],    # a word to the one on his knee
    loop=True, breath=(1.6, 2), ball=False, rate=20, lag=.6)

# ---------------------------------------------------------------- the one on his knee
LOW = dict(hips=(.01, .06, -.505), pelvis=(26, 4, 0))
LACES = dict(lw=spot(.205, -.31, .205, palm=(-.7, .2, -.7), fingers=(-.3, -.8, -.6), elbow=(1, .3, .4)), rw=spot(.045, -.31, .205, palm=(.7, .2, -.7), fingers=(.3, -.8, -.6), elbow=(-1, .3, .4)))
PULL = dict(lw=spot(.285, -.25, .290, palm=(-.7, .2, -.7), fingers=(-.2, -.8, -.6), elbow=(1, .3, .4)), rw=spot(-.030, -.25, .290, palm=(.7, .2, -.7), fingers=(.2, -.8, -.6), elbow=(-1, .3, .4)))
TIE = {**REST, **LOW, 'spine': (30, 4, 0), 'look': (2, 30), 'fL': (.03, -.27, 0), 'tL': (0, 8), 'Lk': (.30, -1, .4), 'grip': 46, **kneel('R', **LOW, shin=11), **LACES}
TIE.pop('l', None), TIE.pop('r', None)
UP = dict(spine=(14, 8, 0), look=(26, -10))                  # he looks up at the others
tie = write(8, [(0, TIE), (.5, PULL), (.9, LACES), (1.4, PULL), (1.8, LACES), (2.3, PULL), (2.9, {**LACES, 'spine': (28, 4, 0), 'look': (4, 26)}), (3.7, {**UP, **LACES}),
                (5.4, dict(spine=(13, 9, 0), look=(30, -12))), (6.3, dict(spine=(30, 4, 0), look=(2, 30), **LACES)), (6.9, PULL), (7.4, LACES)],
            loop=True, breath=(1.2, 3), ball=False, rate=20, lag=.5)

# ---------------------------------------------------------------- the one who laughs
BELLY = hand(-.17, .215, -.34, palm=(0, -1, .1), fingers=(-1, .15, .05), elbow=(1, -.2, -.5))
THERE = hand(.30, .34, -.02, palm=(-.3, .3, -1), fingers=(.55, .9, .10), elbow=(.6, -.4, -1))
KNEE = hand(.05, .30, -.46, palm=(-.2, 0, -1), fingers=(-.1, 1, -.4), elbow=(1, -.4, .2))
GLAD = {**REST, 'hips': (-.02, 0, -.020), 'pelvis': (0, 4, 2), 'spine': (-8, 6, -3), 'look': (-12, -15), 'fL': (.08, 0, 0), 'fR': (-.08, -.02, 0), 'tL': (0, 18), 'tR': (0, -18), 'grip': 22, 'l': BELLY, 'r': THERE}


def shaken(begin, end, spine, much=3.2):
    """Shoulders that hop with every breath of a laugh."""
    out, up, t = [], False, begin
    while t < end:
        out.append((t, dict(spine=(spine[0] + (much if up else -much), spine[1], spine[2]))))
        up, t = not up, t + .13
    return out


laugh = write(6.5, [(0, GLAD), (1.5, dict(look=(-16, -12), r=THERE)), (2.1, dict(hips=(-.01, .05, -.07), pelvis=(18, 4, 0), look=(-8, 14), r=KNEE, l=BELLY)),
                    (3.3, dict(hips=(-.01, .05, -.075), pelvis=(20, 2, 0), look=(-4, 18), r=KNEE)), (4.1, dict(hips=(-.02, 0, -.020), pelvis=(0, 4, 2), look=(-14, -10), r=BELLY, l=BELLY)), (5.2, dict(r=THERE, look=(-14, -14)))]
              + shaken(.1, 1.7, (-8, 6, -3)) + shaken(2.1, 3.3, (22, 2, 0), 4) + shaken(4.2, 6.4, (-7, 6, -3), 2.4), loop=True, breath=(0, 1), ball=False, rate=25, lag=.3)

CLIPS = dict(spin=spin, tie=tie, laugh=laugh)

if __name__ == "__main__":
    root = os.path.join(HERE, "../..")
    export.OUT = os.path.join(HERE, "../build/title")
    os.makedirs(export.OUT, exist_ok=True)
    export.all_clips = lambda: CLIPS
    export.clips()
    bake = sys.argv[1] if len(sys.argv) > 1 else root + "/build/tools/bake/bake"
    subprocess.run([bake, "person", export.OUT + "/clips.glb", root + "/assets/baked/players/title"], check=True)
