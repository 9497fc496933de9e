"""The match's places as models for the game: hall and street, a hoop for each, the ball.

    blender -b --python-exit-code 1 --python export.py

x to the right, y away from the viewer, z up, in the game's units. What stands still carries its light in its points (slot
`lit`) or in its picture (a slot named like it), so that the game draws it as it is.
"""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, "../props")]
import numpy as np

from finish import film
from gltf import File
from solid import SIGN, Part, Solid, block, disc, drum, flat, globe, linear, pipe, ring, turned
from textures import CLUB, FLOOR, HOOP_X, RIM_R, RIM_Y

OUT = os.path.join(HERE, "../build/arena")
NAVY = "#060F2B"

# (where it comes from, its colour); the last two rows are what comes from below and from above
HALL = [((0, 0.38, 0.92), (1.31, 1.08, 0.93)), ((0, -0.62, 0.78), (0.50, 0.31, 0.19)), (0.37, 0.19, 0.18), (0.07, 0.18, 0.25)]
DAY = [((-0.49, -0.42, 0.76), (1.30, 1.18, 0.98)), ((0.5, -0.6, 0.6), (0.18, 0.20, 0.26)), (0.30, 0.28, 0.26), (0.34, 0.46, 0.70)]
DUSK = [((0.68, 0.68, 0.29), (1.10, 0.42, 0.20)), ((0, -0.5, 0.87), (0.78, 0.66, 0.66)), (0.22, 0.15, 0.14), (0.24, 0.20, 0.38)]


def lit(solid, light, shade=0.45, ground=True, both_ways=False):
    """Triangles with the light in their colours. A hoop stands at either end, so it takes the mean of both."""
    place, normal, colour, kind = solid.get(shade, ground)
    lamps, (below, above) = light[:2], light[2:]
    shine = np.zeros_like(normal)
    for turn in ((1, -1) if both_ways else (1,)):
        n = normal * (turn, turn, 1)
        up = n[..., 2:] * 0.5 + 0.5
        shine += np.asarray(below) * (1 - up) + np.asarray(above) * up
        shine += sum(np.maximum(n @ np.asarray(way, float), 0)[..., None] * colour_ for way, colour_ in lamps)
    glows = colour[..., 3:] > 0
    colour[..., :3] = np.where(glows, colour[..., :3], film(colour[..., :3] * shine * (0.5 if both_ways else 1) * 0.86))
    colour[..., 3] = 1
    return place, normal, colour, ["lit" if k == "paint" else k for k in kind]


class Faces:
    """Pictured faces: corners counter-clockwise as seen, with their places in the picture."""

    def __init__(self):
        self.place, self.uv, self.colour, self.kind = [], [], [], []

    def add(self, slot, corners, uv=((0, 1), (1, 1), (1, 0), (0, 0)), colour=(1, 1, 1), alpha=1):
        for pick in ((0, 1, 2), (0, 2, 3)):
            self.place.append([corners[i] for i in pick])
            self.uv.append([uv[i] for i in pick])
            self.colour.append([(*np.broadcast_to(colour, (4, 3))[i], alpha) for i in pick])
            self.kind.append(slot)

    def upright(self, slot, x0, x1, y, z0, z1, **more):
        self.add(slot, [(x0, y, z0), (x1, y, z0), (x1, y, z1), (x0, y, z1)], **more)

    def get(self):
        place = np.array(self.place, float)
        normal = np.cross(place[:, 1] - place[:, 0], place[:, 2] - place[:, 0])
        normal /= np.linalg.norm(normal, axis=1)[:, None]
        return place, np.repeat(normal[:, None], 3, 1), np.array(self.colour, float), self.kind, np.array(self.uv, float)


# ---------------------------------------------------------------- the hall
WITHIN = (0, 0.985), (1, 0.985), (1, 0.015), (0, 0.015)    # pictures repeat: their upper edge would show their lower one


def bowl(d, period):
    """A line around three sides of the court, d units behind its first row, from right to left: points, and the place in a
    picture that repeats every so many units. Corners take whole halves of it, so that ways between seats meet again behind them."""
    a, b, r = 24.5, 11.5, 6.5 + d
    bend = max(round(r * np.pi / period) / 2, 0.5)
    points, u = [(a + r, -14)], [a / period + bend + (b + 14) / period]
    for side in (1, -1):
        for k in np.arange(9)[::side] / 8:
            out = k * np.pi / 2
            points.append((side * (a + r * np.cos(out)), b + r * np.sin(out)))
            u.append(side * (a / period + bend * (1 - k)))
    return np.array(points + [(-a - r, -14)]), np.array(u + [-u[0]])


def around(faces, slot, rows, period, v=(1, 0), colour=(1, 1, 1)):
    """A strip of picture along the stands: rows are (distance, height) of its foot and head."""
    (low, u), (high, _) = bowl(rows[0][0], period), bowl(rows[1][0], period)
    u = bowl((rows[0][0] + rows[1][0]) / 2, period)[1]
    for i in range(len(u) - 1):
        corners = [(*low[i + 1], rows[0][1]), (*low[i], rows[0][1]), (*high[i], rows[1][1]), (*high[i + 1], rows[1][1])]
        faces.add(slot, corners, [(u[i + 1], v[0]), (u[i], v[0]), (u[i], v[1]), (u[i + 1], v[1])], colour)


def stands():
    """Crowd in three strips a tier, each with its own measure in the corners; boards, lit boxes, dark walls, the roof."""
    f = Faces()
    wall = lambda rows, low, high: around(f, "plain", rows, 32, colour=[linear(low)] * 2 + [linear(high)] * 2)
    wall([(0.55, 0), (0.55, 0.05)], NAVY, NAVY)
    around(f, "board-name", [(0.55, 0.05), (0.55, 1.15)], 17.6)
    wall([(0.55, 1.15), (1.1, 1.0)], "#16204A", "#0B1433")
    for tier, (d0, z0, d1, z1), share, light in (("lower", (1.0, 0, 24.3, 13.6), 1, 0.15), ("upper", (27.3, 17.9, 44.5, 31.0), 0.78, 0.035)):
        for k in range(3):
            at = lambda t: (d0 + (d1 - d0) * t, z0 + (z1 - z0) * t)
            low, high = k / 3, (k + 1) / 3
            fade = lambda t: np.array((0.84, 0.95, 1.18)) * light * (1 - 0.55 * t)
            around(f, "crowd-strip", [at(low), at(high)], 32, (1 - low * share, 1 - high * share), [fade(low)] * 2 + [fade(high)] * 2)
            if k > 0:                                       # a parapet where two strips meet: in corners they don't fit
                distance, height = at(low)
                wall([(distance - 0.25, height - 0.35), (distance - 0.25, height + 0.42)], "#050B22", "#16224E")
    wall([(24.3, 12.4), (27.4, 13.9)], "#0A1230", "#0A1230")
    around(f, "board-lounge", [(27.4, 13.9), (27.4, 15.7)], 45)
    around(f, "board-run", [(26.8, 15.75), (26.8, 16.95)], 19.2)
    wall([(26.8, 16.95), (27.3, 18.6)], "#070F2A", "#0A1434")
    wall([(44.4, 30.5), (45.0, 47)], "#0A1638", NAVY)
    f.add("plain", [(-76, -14, 47), (-76, 63, 47), (76, 63, 47), (76, -14, 47)], colour=linear(NAVY))
    f.add("plain", [(-90, -70, -0.03), (90, -70, -0.03), (90, 80, -0.03), (-90, 80, -0.03)], colour=linear("#020619"))
    f.upright("plain", -32, 32, -17.4, 0, 1.0, colour=linear("#050B22"))
    return f


def fans():
    """The nearest two rows from behind, each of its own, so that they can jump."""
    f = File()
    for name, x, y, z, light in ("front", 0, -18.6, -0.4, 0.46), ("back", -13, -19.8, -0.7, 0.27):     # screens lie over them
        row, light = Faces(), light * np.array([[0.1], [0.1], [1], [1]]) * (0.85, 0.92, 1.15)
        for k in range(-2, 2):
            row.upright("crowd-near", x + k * 32, x + k * 32 + 32, y, z, z + 5, uv=WITHIN, colour=light)
        f.node(name, f.triangles(name, *row.get()))
    return f


def clerk(shirt):
    s = Solid()
    s.add(turned([(0.26, 0), (0.33, 0.5), (0.12, 0.78)], 6).size(1, 0.62, 1).at(z=0.7), shirt)
    return s.add(globe(0.17, 6, 4).at(z=1.68), (0.40, 0.20, 0.11)).add(globe(0.18, 6, 3, low=10).at(y=0.03, z=1.70), (0.02, 0.012, 0.01))


def sideline(pictures):
    """The scorer's table and both benches, on the far side."""
    s, dark, y = Solid(), (0.010, 0.014, 0.030), 15.4
    s.add(block(15, 1.1, 1.28).at(y=y + 0.55), dark)
    pictures.upright("board-warm", -7.5, 7.5, y - 0.01, 0.06, 1.24, uv=((0, 1), (0.79, 1), (0.79, 0), (0, 0)))
    for k, x in enumerate((-5, -2.5, 0, 2.5, 5)):
        s.add(block(0.7, 0.05, 0.44).at(x, y + 0.37, 1.28), dark)
        s.put(clerk((0.03, 0.035, 0.05) if k % 2 else (0.10, 0.11, 0.13)), x + 0.2, y + 1.7)
    for side in (-1, 1):
        for k in range(8):
            x = side * (9.6 + k * 1.35)
            s.add(block(0.84, 0.8, 0.12).at(x, y + 0.35, 0.58), CLUB).add(block(0.84, 0.12, 1.25).at(x, y + 0.76, 0.5), CLUB)
        x, foot = side * 14.4, 2.1                          # the hanging board's picture, where matches see it
        s.add(block(5.5, 0.3, 2.7, floor=True).at(x, 17.6, foot - 0.15), dark)
        for leg in (-2, 2):
            s.add(block(0.2, 0.2, foot, floor=True).at(x + leg, 17.6), dark)
        pictures.upright("cube", x - 2.6, x + 2.6, 17.44, foot, foot + 2.4)
    return s


def roof(pictures):
    """Lamps on their trusses, their halos and beams, and the board that hangs over the middle."""
    s, steel, case = Solid(), (0.03, 0.035, 0.05), "#0D1226"
    for y in (-15, 17):
        s.add(block(72, 1, 1.2, floor=True).at(y=y, z=33.2), steel)
        for x in np.arange(-30, 31, 7.5):
            s.add(block(3.4, 1.4, 1.3, floor=True).at(x, y, 31.9), steel)
            for k in (-1.1, 0, 1.1):
                s.add(globe(0.42, 10, 2, low=-90, high=0).size(1, 1, 0.3).at(x + k, y - 0.1, 31.9), "#FFF8EC", SIGN)
            pictures.upright("halo", x - 4, x + 4, y - 1, 28.8, 34.8, colour=linear("#8A7C6A"))
            if y > 0:                                       # a cone of haze, as a flat one that always faces us
                top, aim = np.array([x, y, 31.8]), np.array([x * 0.72, -2.0, 0.0])
                foot = top + (aim - top) * 0.72
                pictures.add("beam", [foot - (4.6, 0, 0), foot + (4.6, 0, 0), top + (0.9, 0, 0), top - (0.9, 0, 0)], colour=linear("#5E5648"))
    z = 24.1
    s.add(block(10.8, 8, 5.6, floor=True).at(z=z), case).add(block(9.2, 6.8, 0.7, floor=True).at(z=z - 0.7), case)
    for x in (-3.5, 3.5):
        s.add(drum(0.06, 13, 5).at(x, 0, z + 5.6), case)
    for k in (0.02, 5.45):
        s.add(block(10.9, 0.12, 0.15).at(0, -4.01, z + k), "#FF9A3A", SIGN)
    pictures.upright("cube", -5.1, 5.1, -4.06, z + 0.5, z + 5.2)
    return s


def hall():
    f, pictures = File(), stands()
    things = sideline(pictures)
    f.node("sideline", f.triangles("sideline", *lit(things, HALL)))
    f.node("roof", f.triangles("roof", *lit(roof(pictures), HALL, 0.2, ground=False)))
    place, normal, colour, kind, uv = pictures.get()
    f.node("stands", f.triangles("stands", place, normal, colour, kind, uv))
    return f


# ---------------------------------------------------------------- hoops; the board is on the right of the ring
FACE, LOW, HIGH, HALF = 0.65, RIM_Y - 0.26, RIM_Y + 1.54, 1.55
RINGS, STRANDS, CORD = 6, 12, 0.78


def slab(s, low, high, colour, glow=0.0):
    x, y, _ = np.add(low, high) / 2
    s.add(block(*np.subtract(high, low), floor=True).at(x, y, low[2]), colour, glow)


def board(s, white):
    edge = 0.085
    frame = [(-HALF, HALF, HIGH - edge, HIGH), (-HALF, HALF, LOW, LOW + edge), (-HALF, -HALF + edge, LOW, HIGH), (HALF - edge, HALF, LOW, HIGH)]
    aim = [(-0.52, 0.52, 0.70, 0.78), (-0.52, 0.52, 0.03, 0.11), (-0.52, -0.44, 0.03, 0.78), (0.44, 0.52, 0.03, 0.78)]
    for y0, y1, z0, z1 in frame + [(a, b, RIM_Y + c, RIM_Y + d) for a, b, c, d in aim]:
        slab(s, (FACE - 0.012, y0, z0), (FACE + 0.07, y1, z1), white)


def official_hoop():
    s, steel, white = Solid(), (0.035, 0.038, 0.048), (0.98, 0.98, 1.0)
    board(s, white)
    slab(s, (FACE + 0.07, -HALF * 0.97, LOW - 0.10), (FACE + 0.16, HALF * 0.97, LOW + 0.10), CLUB)
    for y in (-0.5, 0.5):
        s.add(pipe([(FACE + 0.05, y, 5.6), (FACE + 0.9, y * 0.5, 5.75)], 0.05, 5), steel)
    s.add(pipe([(FACE + 0.7, 0, 5.75), (FACE + 4.7, 0, 3.4)], (0.17, 0.22), 8), steel)
    s.add(pipe([(FACE + 0.5, 0, 5.2), (FACE + 4.4, 0, 2.6)], 0.07, 5), steel)
    slab(s, (FACE + 3.3, -0.62, 0.25), (FACE + 3.75, 0.62, 3.5), CLUB)
    slab(s, (FACE + 3.3, -0.9, 0.0), (FACE + 6.4, 0.9, 1.15), CLUB)
    slab(s, (FACE + 3.7, -0.6, 1.1), (FACE + 5.6, 0.6, 3.4), steel)
    slab(s, (FACE + 0.25, -0.45, HIGH + 0.18), (FACE + 1.15, 0.45, HIGH + 0.86), (0.01, 0.01, 0.012))
    clock = Faces()
    z0, z1 = HIGH + 0.24, HIGH + 0.80
    for y in (-0.46, 0.46):                                 # the shot clock shows to all sides but the back
        x0, x1 = (FACE + 0.3, FACE + 1.1)[::1 if y < 0 else -1]
        clock.upright("clock", x0, x1, y, z0, z1)
    clock.add("clock", [(FACE + 0.24, 0.4, z0), (FACE + 0.24, -0.4, z0), (FACE + 0.24, -0.4, z1), (FACE + 0.24, 0.4, z1)])
    for x, turn in ((FACE, 1), (FACE + 0.06, -1)):
        clock.add("glass", [(x, turn * HALF, LOW), (x, -turn * HALF, LOW), (x, -turn * HALF, HIGH), (x, turn * HALF, HIGH)], colour=linear("#8FB4E8"), alpha=0.10)
    return s, clock


def street_hoop():
    s, steel, paint = Solid(), (0.10, 0.11, 0.12), (0.95, 0.30, 0.06)
    slab(s, (FACE, -HALF, LOW), (FACE + 0.06, HALF, HIGH), (0.40, 0.50, 0.58))
    board(s, paint)
    s.add(pipe([(FACE + 2.2, 0, 0), (FACE + 2.2, 0, 5.4)], (0.16, 0.14), 8), steel)
    s.add(pipe([(FACE + 2.2, 0, 5.3), (FACE + 0.1, 0, 5.9)], (0.11, 0.09), 6), steel)
    s.add(pipe([(FACE + 2.2, 0, 4.2), (FACE + 0.1, 0, 5.2)], 0.07, 5), steel)
    return s, None


def net():
    """Corners, places in the picture and ring of each corner; one picture shows the meshes of a third of the net."""
    place, uv, bone = [], [], []
    radius = lambda k: RIM_R + 0.01 - 0.20 * (k / RINGS) ** 0.7
    at = lambda i, k: (np.cos(i * 2 * np.pi / STRANDS) * radius(k), np.sin(i * 2 * np.pi / STRANDS) * radius(k), RIM_Y - 0.02 - CORD * k / RINGS)
    for k in range(RINGS):
        for i in range(STRANDS):
            corners = [(i, k + 1), (i + 1, k + 1), (i + 1, k), (i, k)]
            for pick in ((0, 1, 2), (0, 2, 3)):
                place.append([at(*corners[p]) for p in pick])
                uv.append([(corners[p][0] / 4, corners[p][1] / RINGS) for p in pick])
                bone.append([corners[p][1] for p in pick])
    return np.array(place), np.array(uv), np.array(bone)


def swing(k, way, much, t):
    """Where ring k hangs while the net swings out and comes to rest; way is the ball's."""
    deep = (k / RINGS) ** 1.6
    late = max(t - 0.03 * k, 0)
    wave = np.sin(late * 13) * np.exp(-late * 4.2) * much * deep
    return dict(x=way[0] * wave, y=way[1] * wave, z=abs(wave) * 0.35)


def through(k, t):
    """The ball bulges ring after ring, then the loose end whips up and falls back."""
    pass_ = np.exp(-((t - 0.05 - 0.035 * k) / 0.05) ** 2)
    late = max(t - 0.24, 0)
    whip = np.sin(late * 9.5) * np.exp(-late * 4.6) * (k / RINGS) ** 2
    return dict(z=0.36 * whip, w=1 + 0.22 * pass_ * (k > 0) + 0.35 * abs(whip))


def hoop(make, light):
    f = File()
    s, pictures = make()
    f.node("board", f.triangles("board", *lit(s, light, 0.35, both_ways=True)))
    if pictures:
        place, normal, colour, kind, uv = pictures.get()
        f.node("glass", f.triangles("glass", place, normal, colour, kind, uv))
    # ring and net bend by themselves, so they are no part of what stands still
    rim = f.node("rim", None, FACE, 0, RIM_Y)
    rings = [f.node("net.%d" % k, None, 0, 0, RIM_Y - 0.02 - CORD * k / RINGS) for k in range(RINGS + 1)]
    f.bones = [rim, *rings]
    iron = Solid().add(ring(RIM_R + 0.02, 0.034, 20, 5).at(z=RIM_Y), (0.95, 0.16, 0.015))
    slab(iron, (RIM_R, -0.16, RIM_Y - 0.10), (FACE, 0.16, RIM_Y + 0.035), (0.95, 0.16, 0.015))
    place, normal, colour, kind = lit(iron, light, 0.1, both_ways=True)
    f.bent(f.triangles("rim", place, normal, colour, kind, bone=np.zeros(place.shape[:2], int)))
    place, uv, bone = net()
    normal = place * (1, 1, 0) / np.linalg.norm(place[..., :2], axis=2)[..., None]
    f.bent(f.triangles("net", place, normal, np.ones((*place.shape[:2], 4)), ["net"] * len(place), uv, bone + 1))

    wave = lambda angle, speed, calm, length: [(t, dict(roll=-angle * np.cos(t * speed) * np.exp(-t * calm) if t else 0)) for t in np.arange(0, length + 0.01, 1 / 30)]
    f.clip("Rim_Ani_01", wave(2.2, 38, 8, 0.6), rim)
    dunk = [(0, {}), (0.06, dict(roll=-9)), (0.30, dict(roll=-8))] + [(0.30 + t, r) for t, r in wave(8, 30, 5, 1.0)[1:]]
    f.clip("Rim_Ani_02", dunk, rim)
    times = np.arange(0, 1.41, 1 / 30)
    ways = {"Back": (1, 0), "R45": (0.7, -0.7), "R": (0.1, 1), "L": (0.1, -1), "L45": (0.7, 0.7)}
    for k, node in enumerate(rings):
        f.clip("Clean_Big", [(t, through(k, t)) for t in times], node)
        f.clip("Shake", [(t, swing(k, (0.5, 0.6), 0.07, t)) for t in times], node)
        for name, way in ways.items():
            f.clip(name, [(t, {**through(k, t), **{a: b + through(k, t).get(a, 0) * 0.5 for a, b in swing(k, way, 0.30, t).items()}}) for t in times], node)
    return f


# ---------------------------------------------------------------- the street
def street(by_day):
    """By day the lamps are off."""
    f, p, s = File(), Faces(), Solid()
    near, far = ("#8E8A86", "#A9A59F") if by_day else ("#14131F", "#2A2635")
    steel, plank = (0.10, 0.11, 0.13), (0.16, 0.085, 0.045)
    p.upright("street-back", -42, 42, 21, 0, 36)
    p.add("plain", [(-140, -80, -0.03), (140, -80, -0.03), (140, 21, -0.03), (-140, 21, -0.03)], colour=[linear(near)] * 2 + [linear(far)] * 2)
    for k in range(-2, 2):
        p.upright("street-friends", k * 26, k * 26 + 26, 15.0, 0, 4.0, uv=WITHIN)
    p.upright("fence", -36, 36, 16.3, 0, 7.4, uv=((0, 7.4), (72, 7.4), (72, 0), (0, 0)))
    for x in np.arange(-36, 37, 9.0):
        s.add(drum(0.085, 7.4, 5).at(x, 16.3), steel)
    for z in (0.15, 7.4):
        s.add(pipe([(-36, 16.3, z), (36, 16.3, z)], 0.05, 4), steel)
    for x in (-20, 2, 24):
        s.add(pipe([(x, 17.1, 0), (x, 17.1, 13.2), (x, 15.2, 14.0)], (0.16, 0.12, 0.09), 6), steel)
        s.add(block(1.5, 1.2, 0.25, floor=True).at(x, 14.8, 13.9), steel).add(block(1.24, 1.0, 0.06, floor=True).at(x, 14.8, 13.84), "#FFE9C8", 0.0 if by_day else SIGN)
        if not by_day:
            p.upright("halo", x - 3.5, x + 3.5, 14, 10.6, 17.2, colour=linear("#8A6238"))
            p.add("beam", [(x - 4.6, 10.4, 1.5), (x + 4.6, 10.4, 1.5), (x + 0.6, 14.7, 13.8), (x - 0.6, 14.7, 13.8)], colour=linear("#4A3418"))
        t = np.linspace(0, 1, 12)[:, None]
        line = np.array((x, 15.6, 13.2)) + t * (22, 0, 0) - 4 * t * (1 - t) * (0, 0, 2.3)
        s.add(pipe(line, 0.02, 3), steel)
        for q in line[1:-1]:
            s.add(globe(0.12, 5, 3).at(*(q - (0, 0, 0.14))), "#FFC27A", 0.0 if by_day else SIGN)
    f.node("street", f.triangles("street", *lit(s, DAY if by_day else DUSK, 0.3)))
    place, normal, colour, kind, uv = p.get()
    f.node("pictures", f.triangles("pictures", place, normal, colour, kind, uv))
    return f


def ball():
    """Two thirds of a unit of leather lie in the picture: a map of the globe."""
    f, n, rings = File(), 16, 10
    place, uv = [], []
    at = lambda i, k: 0.2 * np.array((np.cos(i * 2 * np.pi / n) * np.sin(k * np.pi / rings), np.sin(i * 2 * np.pi / n) * np.sin(k * np.pi / rings), np.cos(k * np.pi / rings)))
    for k in range(rings):
        for i in range(n):
            corners = [(i, k + 1), (i + 1, k + 1), (i + 1, k), (i, k)]
            for pick in ((0, 1, 2), (0, 2, 3)):
                if (k == 0 and pick == (0, 2, 3)) or (k == rings - 1 and pick == (0, 1, 2)):
                    continue                                # at the poles one of the two has no area
                place.append([at(*corners[p]) for p in pick])
                uv.append([(corners[p][0] / n, corners[p][1] / rings) for p in pick])
    place = np.array(place)
    f.node("ball", f.triangles("ball", place, place / 0.2, np.ones((*place.shape[:2], 4)), ["ball"] * len(place), np.array(uv)))
    return f


if __name__ == "__main__":
    for name, file in (("hall", hall()), ("fans", fans()), ("hoop", hoop(official_hoop, HALL)), ("street", street(True)), ("street-night", street(False)), ("hoop-street", hoop(street_hoop, DAY)), ("ball", ball())):
        file.write("%s/%s.glb" % (OUT, name))
        print("MODEL", name, file.size, "triangles")
