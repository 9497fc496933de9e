"""Small transparent pictures of every prop for the screens: blender -b --python thumbs.py -- [part of all, such as 0/3] [name]

Most are photographed like the icons that stand beside them. Cups and rings keep the hall's lamps, which metal mirrors.
"""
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
from icon_stage import TILT, Icon
from picture import Stage, WORK
from rim import RIM, framed
from solid import LAMP

SIZE, FINE = 240, 2
LARGE = 600  # a cup that was won fills half the screen, and so does a grown building in an advert
RIMS = {"cup": 0.014, "building": 0.012, "ring_empty": 0}  # those are seen large; this one is only a hollow
STUFF = {"paint": "matt", "gloss": "plastic", "metal": "gold", "glass": "glass"}


def jobs():
    """(file, how it is photographed, solid, turn, pitch, what decides the size: a building grows in its pictures)"""
    for k, (_, make) in enumerate(b.BUILDINGS):
        for g in range(3):
            yield "building-%02d-%d" % (k + 1, g + 1), as_icon, (lambda make=make, g=g: make(g)), 45, 36, (lambda make=make: make(2))
    for name, make in hats.HATS.items():
        yield name, as_icon, make, 30 if name == "street_hat" else 0, 24
    for name in ("run_gold_bar", "run_defender", "dunk_coin"):
        yield name, as_icon, courses.PIECES[name], 20, 14
    for k, make in enumerate(trophies.CUPS):
        yield "cup_league_%d" % (k + 1), as_metal, make, 0, 10
    for k, (name, *_) in enumerate(trophies.RINGS):
        yield name, as_metal, (lambda k=k: trophies.make_ring(k)), -12, 10


def seen(solid, turn, pitch):
    """Where its points lie in a picture: to the right, and up."""
    p, a = np.radians(pitch), np.radians(turn)
    x, y, z = np.concatenate([part.v for part, *_ in solid.parts]).T
    return x * np.cos(a) - y * np.sin(a), z * np.cos(p) + (x * np.sin(a) + y * np.cos(a)) * np.sin(p)


def size_of(name):
    return LARGE if name.startswith("cup_") or name.startswith("building") and name.endswith("-3") else SIZE


def as_icon(out, make, turn, pitch, largest=None):
    solid = make()
    breadth = lambda one: max(np.ptp(way) for way in seen(one, turn, pitch))
    icon = Icon((pitch - TILT, 0, turn), breadth(solid) / breadth(largest()) if largest else 1.0, pixels=size_of(os.path.basename(out).removesuffix(".webp")), edge=RIMS["building"] if largest else RIM)
    for part, colour, glow, material in solid.parts:
        faces = [(face[0], *two) for face in part.f for two in zip(face[1:], face[2:])]
        tint = np.ones((len(part.v), 1)) if part.tint is None else np.reshape(part.tint, (len(part.v), -1))
        icon.add((part.v, faces), None, "glow" if glow > LAMP else STUFF[material], sharp=part.soft, tint=colour * tint)
    icon.shoot(out)


def as_metal(out, make, turn, pitch):
    st = Stage()
    solid = make()
    st.add(solid, turn)
    x, up = seen(solid, turn, pitch)
    mid, wide = ((x.min() + x.max()) / 2, (up.min() + up.max()) / 2), max(np.ptp(x), np.ptp(up))
    for at, power, colour in (((-5, -5, 5), 340, (1.0, 0.86, 0.68)), ((6, -4, 3), 180, (0.5, 0.66, 1.0)), ((0, -9, 1), 120, (1.0, 0.80, 0.6))):
        st.lamp("AREA", tuple(np.array(at) * wide), (0, 0, mid[1]), power * wide ** 2, colour, 3 * wide)
    st.eye(pitch, wide * 1.05, mid)
    name = os.path.basename(out)
    size, rim = size_of(name), next((part for start, part in RIMS.items() if name.startswith(start)), RIM)
    big = "%s/thumb-%d.png" % (WORK, os.getpid())
    st.shoot(big, (size * FINE, size * FINE), 20)
    framed(Image.open(big), size, rim).save(out, quality=90, alpha_quality=100, method=6)
    os.remove(big)


if __name__ == "__main__":
    a = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else []
    part, of = (int(v) for v in a[0].split("/")) if a else (0, 1)
    folder = os.path.join(HERE, "../../assets/baked/thumbs")
    os.makedirs(folder, exist_ok=True)
    os.makedirs(WORK, exist_ok=True)
    for k, (name, photograph, *job) in enumerate(jobs()):
        if k % of == part and (len(a) < 2 or any(w in name for w in a[1].split(","))):
            photograph(os.path.join(folder, name + ".webp"), *job)
