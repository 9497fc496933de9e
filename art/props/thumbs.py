"""Small transparent pictures of every prop for the screens: blender -b --python thumbs.py -- [part of all, such as 0/3] [name]"""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)
import numpy as np
from PIL import Image

import buildings as b
import courses
import hats
import trophies
from picture import Stage, WORK
from rim import RIM, framed

SIZE, FINE = 240, 2
LARGE = 600  # a cup that was won fills half the screen
RIMS = {"cup": 0.014, "ring_empty": 0}  # those are seen large; this one is only a hollow


def jobs():
    """(file, solid, light, turn, pitch, what decides the size: a building grows in its pictures)"""
    for k, (_, make) in enumerate(b.BUILDINGS):
        for g in range(3):
            yield "building-%02d-%d" % (k + 1, g + 1), (lambda make=make, g=g: make(g)), "morning", 45, 36, (lambda make=make: make(2))
    for name, make in hats.HATS.items():
        yield name, make, "hall", 30 if name == "street_hat" else 0, 20
    for k, make in enumerate(trophies.CUPS):
        yield "cup_league_%d" % (k + 1), make, "hall", 0, 10
    for k, (name, *_) in enumerate(trophies.RINGS):
        yield name, (lambda k=k: trophies.make_ring(k)), "hall", -12, 10
    for name in ("run_gold_bar", "run_defender", "dunk_coin"):
        yield name, courses.PIECES[name], "hall", 20, 14


def shoot(out, make, light, turn, pitch, largest=None):
    st = Stage(light, even=1)
    solid = make()
    st.add(solid, turn=turn, shade=0.35, ground=light == "morning")
    p, a = np.radians(pitch), np.radians(turn)

    def seen(solid):
        v = np.concatenate([q.v for q, *_ in solid.parts])
        x, y = v[:, 0] * np.cos(a) - v[:, 1] * np.sin(a), v[:, 0] * np.sin(a) + v[:, 1] * np.cos(a)
        return x, v[:, 2] * np.cos(p) + y * np.sin(p)

    x, up = seen(largest() if largest else solid)
    mid, wide = ((x.min() + x.max()) / 2, (up.min() + up.max()) / 2), max(np.ptp(x), np.ptp(up))
    if light == "hall":
        for at, power, colour in (((-5, -5, 5), 340, (1.0, 0.86, 0.68)), ((6, -4, 3), 180, (0.5, 0.66, 1.0)), ((0, -9, 1), 120, (1.0, 0.80, 0.6))):
            st.lamp("AREA", tuple(np.array(at) * wide), (0, 0, mid[1]), power * wide ** 2, colour, 3 * wide)
    eye = st.eye((mid[0], 0, 0), pitch, wide=wide * 1.05, far=40)
    eye.location = eye.location + eye.rotation_euler.to_matrix().col[1] * float(mid[1])
    name = os.path.basename(out)
    size, rim = LARGE if name.startswith("cup_") else SIZE, next((part for start, part in RIMS.items() if name.startswith(start)), RIM)
    big = "%s/thumb-%d.png" % (WORK, os.getpid())
    st.shoot(big, (size * FINE, size * FINE), 20, clear=True, threads=4, bloom=0)
    framed(Image.open(big), size, rim).save(out, quality=90, alpha_quality=100, method=6)
    os.remove(big)


if __name__ == "__main__":
    a = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else []
    part, of = (int(v) for v in a[0].split("/")) if a else (0, 1)
    folder = os.path.join(HERE, "../../assets/baked/thumbs")
    os.makedirs(folder, exist_ok=True)
    for k, (name, *job) in enumerate(jobs()):
        if k % of == part and (len(a) < 2 or any(w in name for w in a[1].split(","))):
            shoot(os.path.join(folder, name + ".webp"), *job)
