#!/usr/bin/python3
"""All pictures of court, hall and street that need no ray of light: every club's floor, boards, beams, net, fence, ball.

The light on the floors comes from `bake.py -- light-official light-street-day`, which has to run first.
"""
import os
import shutil
import sys
from multiprocessing import Pool

import numpy as np

import textures as tx
from finish import EXPOSURE, blur, film

DAY_EXPOSURE = 0.95
HERE = os.path.dirname(os.path.abspath(__file__))
WORK, OUT = os.path.join(HERE, "../build/arena"), os.path.join(HERE, "../../assets/baked/arena")


def save(name, rgb, alpha=None, quality=86):
    """rgb is linear light."""
    from PIL import Image
    data = tx.encode(rgb)
    if alpha is not None:
        data = np.concatenate([data, (np.clip(alpha, 0, 1) * 255 + 0.5).astype(np.uint8)[..., None]], 2)
    Image.fromarray(data).save("%s/%s.webp" % (OUT, name), quality=quality, method=5, alpha_quality=90)


# ---------------------------------------------------------------- floors
def stretched(light, h, w):
    y, x = np.linspace(0, light.shape[0] - 1, h), np.linspace(0, light.shape[1] - 1, w)
    i, j = np.minimum(y.astype(int), light.shape[0] - 2), np.minimum(x.astype(int), light.shape[1] - 2)
    f, g = (y - i)[:, None, None], (x - j)[None, :, None]
    return (light[i][:, j] * (1 - g) + light[i][:, j + 1] * g) * (1 - f) + (light[i + 1][:, j] * (1 - g) + light[i + 1][:, j + 1] * g) * f


def floor(name, colour, light, exposure, quality=82):
    light = np.load("%s/light-%s.npy" % (WORK, light)).astype(np.float32)
    save(name, film(colour * stretched(light, *colour.shape[:2]) * exposure), quality=quality)


def clubs():
    rows = [line.split("\t") for line in open(os.path.join(HERE, "../body/clubs.tsv"), encoding="utf8").read().splitlines()]
    return [dict(zip(rows[0], row)) for row in rows[1:]]


def paint(hexes):
    c = np.array([int(hexes[i:i + 2], 16) for i in (1, 3, 5)]) / 255
    return np.where(c <= 0.04045, c / 12.92, ((c + 0.055) / 1.055) ** 2.4)


def club_floor(club):
    """Lanes and edge in the club's colour; a bright club takes its second or third, so that white lines stay clear."""
    deep = next(c for c in (paint(club[k]) for k in ("main", "second", "third", "main")) if c @ (0.2, 0.7, 0.1) < 0.30)
    number = int(club["id"])
    emblem = os.path.join(HERE, "../body/emblems/emblem-%02d.png" % number)
    floor("floor-%02d" % number, tx.official_floor(2048, deep, deep * 0.22, emblem, club["name"].split()[-1].upper()), "official", EXPOSURE)


# ---------------------------------------------------------------- what shines
def boards():
    for kind, glow in (("name", 1.5), ("warm", 1.3), ("run", 1.4), ("lounge", 0.7)):
        save("board-" + kind, film(tx.board(kind, *((1024, 64) if kind == "lounge" else (2048, 128))) * glow * EXPOSURE), quality=80)


def cube():
    s = tx.Sheet((10.2, 4.7), 512, (0.010, 0.045, 0.30))
    s.rgb *= (1.15 - 0.12 * np.hypot(s.x, s.y))[..., None]
    tx.emblem(s, 0, 0.55, 1.45)
    s.write("RIMWARD", 0, -1.55, 0.85, (1, 1, 1))
    save("cube", film(s.rgb * 1.5 * EXPOSURE))


def glows():
    y, x = (np.mgrid[0:128, 0:128] + 0.5) / 64 - 1
    r = np.hypot(x, y)
    save("halo", np.repeat((0.75 * np.exp(-(r / 0.28) ** 2) + 0.25 * np.clip(1 - r, 0, 1) ** 2 * (r < 1))[..., None] * np.clip(1.05 - r, 0, 1)[..., None], 3, 2), quality=95)
    y = (y + 1) / 2                                         # 0 at the lamp
    across = np.clip(1 - np.abs(x), 0, 1) ** 1.5
    save("beam", np.repeat((across * (1 - y) ** 1.7)[..., None], 3, 2), quality=95)


def clock():
    """All that a shot clock can show; the hall begins with the last one."""
    for seconds in range(25):
        sheet = tx.Sheet((1.6, 1.12), 128, (0.004, 0.002, 0.002))
        sheet.write(str(seconds), 0, 0, 0.78, (1.0, 0.10, 0.02))
        picture = film(sheet.rgb * 3)
        save("clock-%02d" % seconds, picture)
    save("clock", picture)


# ---------------------------------------------------------------- what one looks through
def cords(h, w, across, down, thick):
    """A mesh of cords as the cover of each point; it joins at all edges."""
    y, x = np.mgrid[0:h, 0:w] + 0.5
    u, v = x / w * across, y / h * down
    near = lambda a: np.abs((a + 0.5) % 1 - 0.5)
    return np.clip((thick - np.minimum(near(u + v), near(u - v))) * 14 + 0.5, 0, 1)


def meshes():
    cover = cords(192, 128, 4, 3, 0.13)
    cover[:8] = 1
    save("net", np.full((192, 128, 3), 0.80) * (0.8 + 0.2 * cover[..., None]), cover)
    save("fence", np.full((64, 64, 3), (0.055, 0.052, 0.075)), cords(64, 64, 2, 2, 0.06))


def ball():
    """Leather with its eight seams, as a map of the globe."""
    h, w = 128, 256
    lat, lon = np.pi / 2 - (np.arange(h) + 0.5) / h * np.pi, (np.arange(w) + 0.5) / w * 2 * np.pi
    x, y, z = np.cos(lat)[:, None] * np.cos(lon), np.cos(lat)[:, None] * np.sin(lon), np.sin(lat)[:, None] + 0 * lon
    seams = np.minimum(np.abs(x), np.abs(z))
    for side in (-1, 1):
        seams = np.minimum(seams, np.abs(np.hypot(np.hypot(x, z), y - side * 1.25) - 0.86))
    grain = blur(np.random.default_rng(3).standard_normal((h, w, 1)).astype(np.float32), 1)
    rgb = np.array((0.78, 0.235, 0.05)) * (1 + grain * 0.5)
    save("ball", rgb + (np.array((0.02, 0.015, 0.012)) - rgb) * np.clip(1.4 - seams / 0.028, 0, 1)[..., None])


# ---------------------------------------------------------------- the street by night
def night():
    """Houses, friends and floor once more, after sunset: windows and lamps shine on, all else sinks into blue."""
    from PIL import Image
    dusk = WORK + "/dusk"                                    # from bake.py
    blue, folder = np.array((0.10, 0.15, 0.40)), "../street-night/"
    os.makedirs("%s/%s" % (OUT, folder), exist_ok=True)

    def taken(name):
        picture = np.asarray(Image.open("%s/%s.webp" % (dusk, name)).convert("RGBA")) / 255
        return picture[..., :3] ** 2.2, picture[..., 3]

    rgb, _ = taken("street-back")
    h, w = rgb.shape[:2]
    y = np.linspace(36, 0, h)[:, None]                       # height above the street
    shines = np.clip((rgb[..., 0] - 2.5 * rgb[..., 2] - 0.06) * 6, 0, 1) * (y > 7)
    washed = np.clip((7 - y) * 2, 0, 1) * 0.55               # the lamps above the painted wall
    keep = np.maximum(shines, washed)[..., None]
    sky = np.clip((np.minimum(rgb[..., 0], rgb[..., 2]) - 0.20) * 8, 0, 1) * (y > 12)
    stars = np.random.default_rng(3).random((h, w)) ** 4000 * sky * np.clip((y - 14) / 10, 0, 1)
    dark = rgb * blue * (1 - 0.45 * sky * np.clip((y - 10) / 26, 0, 1))[..., None]
    save(folder + "street-back", dark * (1 - keep) + rgb * keep + stars[..., None] * 0.7, quality=80)
    for name in "street-friends", "street-friends-1", "street-friends-2":
        rgb, cover = taken(name)
        save(folder + name, rgb * (1.05, 0.80, 0.72), cover, 80)    # in the lamps' light
    for name in "fence", "halo", "beam":                     # a model finds its pictures beside it
        shutil.copy("%s/%s.webp" % (OUT, name), "%s/%s" % (OUT, folder))

    paint = tx.street_floor(2048)
    x, z = np.linspace(-28.5, 28.5, paint.shape[1]), np.linspace(16.5, -16.5, paint.shape[0])[:, None]
    pools = sum(np.exp(-((x - lamp * 0.96) / 9.5) ** 2 - ((z - 2) / 9.5) ** 2) for lamp in (-20, 2, 24))[..., None]
    save(folder + "floor", film(paint * (np.array((0.15, 0.21, 0.48)) + pools * (1.30, 0.98, 0.66))), quality=64)


PICTURES = {"boards": boards, "cube": cube, "glows": glows, "clock": clock, "meshes": meshes, "ball": ball, "night": night}

if __name__ == "__main__":
    words = sys.argv[1:] or ["floors", "street", *PICTURES]
    os.makedirs(OUT, exist_ok=True)
    for word in words:
        if word == "floors":
            with Pool(3) as pool:
                pool.map(club_floor, clubs(), 1)
            floor("floor-league", tx.official_floor(2048), "official", EXPOSURE)
        elif word == "street":
            floor("floor-street", tx.street_floor(2048), "street-day", DAY_EXPOSURE, 72)
        else:
            PICTURES[word]()
