"""Icons of what a club owns, wins and buys."""
import numpy as np

from icon_parts import BLUE, BOLT, CORE, FLAME, GREEN, NAVY, ORANGE, RED, WHITE, arrow, basketball, disc, glint, icon
from icon_shapes import arc, box, globe, grid_faces, lathe, merged, puff, rect, rounded, slab, spline, star, tube, words
from icon_stage import GOLD, Icon, STEEL
from solid import linear


@icon
def ball():
    return basketball(Icon((14, -16, 18), 0.97))


@icon
def ball_purple():
    """The last of five, which counts double."""
    return basketball(Icon((14, -16, 18), 0.97), colour=("#B45CFF", "#5A1ED0"), seam="#FFC23A")


@icon
def gem():
    """Few large facets, painted."""
    i = Icon((14, 0, 0), 1.0, lines=0)
    n = 8
    a = np.arange(n) * 2 * np.pi / n + np.pi / 8
    ring = lambda r, z: np.column_stack([np.cos(a) * r, np.sin(a) * r, np.full(n, z)])
    top, girdle, foot = ring(0.66, 0.60), ring(1.08, 0.16), np.array([(0, 0, -1.0)])
    v, f, tint = [], [], []

    def face(colour, *points):
        p = np.array(points)
        m = np.cross(p[1] - p[0], p[2] - p[0])
        p = p[::-1] if m @ (p.mean(0) - (0, 0, 0.1)) < 0 else p
        for k in range(1, len(p) - 1):
            f.append((len(v), len(v) + 1, len(v) + 2))
            v.extend((p[0], p[k], p[k + 1]))
            tint.extend([linear(colour)] * 3)

    # Facets from the left to the right: the front ones are k = 4 to 7.
    crown = {4: ("#A8F2FF", "#5CDCFF"), 5: ("#D4F7FF", "#1FB0FF"), 6: ("#38C2FF", "#0F7DFF"), 7: ("#1F78F0", "#1450D8")}
    under = {4: "#3FC4FF", 5: "#1C8CFF", 6: "#1560EA", 7: "#0F3CC0"}
    face("#7CEBFF", *top)
    for k in range(n):
        j = (k + 1) % n
        mid = (girdle[k] + girdle[j]) / 2
        light, dark = crown.get(k, ("#4FB8FF", "#2C86F0"))
        face(dark, top[k], girdle[k], mid), face(light, top[k], mid, top[j]), face(dark, top[j], mid, girdle[j])
        c = under.get(k, "#1560EA")
        face(c, girdle[k], foot[0], girdle[j])
    i.add((np.array(v), np.array(f)), "#2AA8FF", "jewel", sharp=0, tint=np.array(tint))
    return i.add(slab(glint(0.40), 0.05, 0.02, step=0.012), "#FFFFFF", "glow", (-0.60, -0.95, 0.50))


@icon
def dollar():
    """A thick bundle with its band."""
    i = Icon((46, -6, -20), 1.0)
    for k in range(3):
        i.add(box(1.9, 1.32, 0.30, 0.09), ("#45E287", "#0E9A4C"), "matt", (0.03 * (-1) ** k, 0, -0.32 + k * 0.31))
    i.add(slab(rect(1.62, 1.04, 0.12), 0.06, 0.02), "#8DF7B6", "matt", (0, 0, 0.45), (-90, 0, 0))
    i.add(box(0.72, 1.42, 1.06, 0.09), GOLD, "gold")
    i.add(lathe([(0, 0), (0.50, 0), (0.53, 0.05), (0.48, 0.12), (0, 0.12)]), "#FFFFFF", "plastic", (0, 0, 0.51))
    return i.add(words("$", 0.98, 0.08), "#0C7A3E", "matt", (0, 0, 0.65), (-90, 0, 0))


@icon
def ticket():
    def shape(w, h, r):
        right = np.array([(w, -h), *arc(r, 270, 90, (w, 0), 14), (w, h)])
        return np.concatenate([right, -right])
    i = Icon((6, -18, -16), 1.0)
    i.add(slab(shape(1.06, 0.72, 0.2), 0.30, 0.08), GOLD, "gold")
    i.add(slab(shape(0.94, 0.60, 0.22), 0.36, 0.05), ("#FF5C86", "#D0134A"))
    for z in (-0.42, -0.14, 0.14, 0.42):
        i.add(slab(rect(0.08, 0.15, 0.03), 0.39, 0.02), "#8E0E38", "matt", (0.50, 0, z))
    return i.add(slab(star(5, 0.46, 0.5, 0.05), 0.50, 0.07), GOLD, "gold", (-0.24, 0, 0))


@icon
def trophy():
    i = Icon((0, 0, 0), 1.0)
    i.add(lathe([(0, -1.0), (0.60, -1.0), (0.62, -0.96), (0.60, -0.72), (0.50, -0.66), (0, -0.66)]), NAVY)
    i.add(lathe([(0.46, -0.67), (0.42, -0.58), (0.20, -0.50), (0.13, -0.36), (0.16, -0.24), (0.40, -0.12), (0.64, 0.18), (0.72, 0.60), (0.76, 0.88), (0.72, 0.93), (0.66, 0.90), (0.60, 0.5), (0, 0.3)], smooth=6), GOLD, "gold")
    for s in (-1, 1):
        a = np.radians(np.linspace(100, -75, 9))
        i.add(tube(np.stack([s * (0.66 + np.cos(a) * 0.40), a * 0, 0.42 + np.sin(a) * 0.34], 1), 0.085), GOLD, "gold")
    i.add(slab(star(5, 0.30, 0.5, 0.04), 0.14, 0.05), ("#FFFFFF", "#FFE9A8"), "plastic", (0, -0.70, 0.42), (-8, 0, 0))
    return i.add(slab(rect(0.52, 0.14, 0.05), 0.08, 0.03), GOLD, "gold", (0, -0.60, -0.84))


@icon
def gift():
    i = Icon((16, 0, 30), 1.0)
    i.add(box(1.32, 1.32, 1.0, 0.10, (0, 0, -0.40)), ("#A658FF", "#6424DC"))
    i.add(box(1.52, 1.52, 0.36, 0.10, (0, 0, 0.22)), ("#BE7BFF", "#8238F0"))
    for w, d in ((0.34, 1.38), (1.38, 0.34)):
        i.add(box(w, d, 1.02, 0.05, (0, 0, -0.38)), GOLD, "gold", own=False)
        i.add(box(w + (0.2 if w > 1 else 0), d + (0.2 if d > 1 else 0), 0.40, 0.06, (0, 0, 0.22)), GOLD, "gold", own=False)
    for s in (-1, 1):
        loop = np.array([(0, 0, 0.40), (s * 0.28, 0, 0.72), (s * 0.62, 0, 0.80), (s * 0.66, 0, 0.55), (s * 0.34, 0, 0.42)])
        i.add(tube(loop, 0.11, closed=True, flat=1.6), GOLD, "gold", turn=(0, 0, -30))
    return i.add(globe(0.17, (0, 0, 0.50), (1, 1, 0.9)), GOLD, "gold")


@icon
def pill():
    """A sportsman's bottle."""
    i = Icon((8, 14, 0), 1.0)
    i.add(lathe([(0, -1.0), (0.50, -1.0), (0.58, -0.93), (0.58, -0.30), (0.52, -0.16), (0.52, -0.02), (0.59, 0.12), (0.59, 0.34), (0.47, 0.50), (0, 0.50)], smooth=5), ("#FFC62E", "#FF6A0A"))
    i.add(lathe([(0, 0.44), (0.51, 0.44), (0.54, 0.48), (0.54, 0.62), (0.49, 0.68), (0.24, 0.74), (0, 0.74)]), WHITE)
    i.add(lathe([(0, 0.7), (0.18, 0.7), (0.20, 0.82), (0.24, 0.86), (0.22, 0.99), (0.14, 1.02), (0, 1.02)]), RED)
    return i.add(slab(BOLT * 0.38, 0.10, 0.04, step=0.02), "#FFFFFF", "plastic", (0, -0.60, -0.58), (0, 0, 0))


@icon
def cure():
    i = Icon((0, -42, 0), 1.0)
    i.add(slab(rect(2.3, 0.86, 0.43), 0.30, 0.13), ("#FFD2A4", "#F0935A"))
    i.add(slab(rect(0.78, 0.88, 0.08), 0.40, 0.09), ("#FFEBD2", "#FFC596"))
    for x, z in ((-0.2, 0.2), (0.2, 0.2), (0, 0), (-0.2, -0.2), (0.2, -0.2)):
        i.add(globe(0.075, (x, -0.19, z), (1, 0.5, 1), 16, 10), "#C9683A", "matt")
    for x in (-0.84, -0.66, 0.66, 0.84):
        for z in (-0.13, 0.13):
            i.add(globe(0.05, (x, -0.14, z), (1, 0.5, 1), 16, 10), "#D97F4E", "matt")
    return i


@icon
def coin():
    """A play is drawn on it: a man and his way."""
    i = disc(Icon((6, 0, -18), 0.98), 1.0, 0.34, inner=("#FFB21E", "#F07C00"))
    light = ("#FFF9D0", "#FFE98A")
    i.add(lathe([(0, 0), (0.20, 0), (0.20, 0.08), (0, 0.10)]), light, "plastic", (-0.42, -0.12, -0.38), (90, 0, 0))
    return arrow(i, [(-0.10, -0.44), (0.20, -0.40), (0.34, -0.18), (0.35, 0.06)], 0.105, 0.36, light, (0, -0.13, 0.04))


@icon
def tactics_coin():
    """The other kind of coin: our men and theirs, as a coach draws them."""
    i = disc(Icon((6, 0, -18), 0.98), 1.0, 0.34, ("#F4F7FF", "#A9B6DC"), "steel", inner=("#FF6A4D", "#D92B2B"))
    w, r = 0.10, 0.36
    cross = rounded([(w, r), (w, w), (r, w), (r, -w), (w, -w), (w, -r), (-w, -r), (-w, -w), (-r, -w), (-r, w), (-w, w), (-w, r)], 0.05)
    i.add(slab(cross, 0.12, 0.04), WHITE, "plastic", (-0.30, -0.17, 0.28), (0, 45, 0))
    a = np.linspace(0, 2 * np.pi, 32, endpoint=False)
    return i.add(tube(np.stack([0.23 * np.cos(a), 0.23 * np.sin(a)], 1), 0.095, closed=True), WHITE, "plastic", (0.28, -0.16, -0.28))


def ribbon(i, colours, z=0.0):
    for side in (-1, 1):
        for k, c in enumerate(colours):
            x, w = (k - (len(colours) - 1) / 2) * 0.17, 0.18
            i.add(slab(np.array([(x - w / 2, 0), (x + w / 2, 0), (x + w / 2, 0.95), (x - w / 2, 0.95)]), 0.10, 0.02), c, "matt", (side * 0.10, 0.05 + 0.05 * (side > 0), z), (0, side * 26, 0), own=k == 0)


@icon
def medal(colour=GOLD, inner=("#FFB21E", "#F07C00"), mark=None, ribbons=("#2F6BE8", "#FFFFFF", "#2F6BE8")):
    i = Icon((4, 0, 0), 1.0)
    ribbon(i, ribbons, 0.02)
    disc(i, 0.68, 0.26, colour, "gold" if colour is GOLD else "steel", (0, -0.12, -0.32), inner)
    if mark:
        return i.add(words(mark, 0.98, 0.10, 0.03), "#FFFFFF", "plastic", (0, -0.27, -0.32))
    return i.add(slab(star(5, 0.44, 0.5, 0.04), 0.16, 0.06), ("#FFF6C0", "#FFDB60"), "gold", (0, -0.24, -0.32))


@icon
def first():
    return medal(mark="1")


@icon
def second():
    return medal(("#F4F7FF", "#A9B6DC"), ("#C3CDEA", "#8C9AC8"), "2", ("#3FC57A", "#FFFFFF", "#3FC57A"))


@icon
def star_():
    """The star of points, ratings and ranks."""
    i = Icon((0, -8, 0), 1.0)
    i.add(slab(star(5, 1.08, 0.56, 0.16), 0.36, 0.14), ("#FFA812", "#EE6400"), "gold")
    return i.add(slab(star(5, 0.86, 0.56, 0.13), 0.62, 0.24), ("#FFF37A", "#FFB000"), "gold")


@icon
def star_socket():
    """The place of a star that is still to be won."""
    i = Icon((0, -8, 0), 1.0, lines=0)
    i.add(slab(star(5, 1.08, 0.56, 0.16), 0.36, 0.14), ("#0B1136", "#31428C"), "shade")
    return i.add(slab(star(5, 0.86, 0.56, 0.13), 0.44, 0.05), ("#0A0F2E", "#1C2862"), "shade")


@icon
def pass_():
    """A pass on its band."""
    i = Icon((2, 10, -14), 1.0)
    i.add(tube([(-0.34, 0.66), (-0.20, 1.02), (0.20, 1.02), (0.34, 0.66)], 0.07), RED, "matt")
    i.add(slab(rect(1.44, 1.72, 0.20), 0.22, 0.08), GOLD, "gold", (0, 0, -0.16))
    i.add(slab(rect(1.20, 1.48, 0.12), 0.28, 0.05), ("#B36BFF", "#5B20D0"), "plastic", (0, 0, -0.16))
    i.add(slab(rect(0.46, 0.12, 0.06), 0.34, 0.03), "#2A0F70", "matt", (0, 0, 0.42))
    i.add(slab(star(5, 0.46, 0.52, 0.05), 0.44, 0.08), GOLD, "gold", (0, 0, -0.08))
    return i.add(slab(rect(0.78, 0.14, 0.07), 0.32, 0.03), "#E9D4FF", "matt", (0, 0, -0.68))


@icon
def bolt():
    i = Icon((0, 4, -14), 1.0)
    i.add(slab(BOLT, 0.44, 0.12), ("#FFB11E", "#F06C00"))
    return i.add(slab(BOLT * (0.74, 0.80) + (0.005, 0.0), 0.54, 0.10), ("#FFF27A", "#FFC400"))


@icon
def battery():
    i = Icon((10, 12, 0), 1.0)
    i.add(lathe([(0, -1.0), (0.50, -1.0), (0.56, -0.94), (0.56, -0.78), (0, -0.78)]), STEEL, "steel")
    i.add(lathe([(0, -0.80), (0.52, -0.80), (0.52, 0.60), (0, 0.60)]), "#123A2A", "plastic")
    for k in range(3):
        z = -0.73 + k * 0.44
        i.add(lathe([(0, z), (0.50, z), (0.56, z + 0.05), (0.56, z + 0.33), (0.50, z + 0.38), (0, z + 0.38)]), ("#7DFFA8", "#16C463"))
    i.add(lathe([(0, 0.58), (0.56, 0.58), (0.56, 0.72), (0.48, 0.80), (0, 0.80)]), STEEL, "steel")
    return i.add(lathe([(0, 0.78), (0.22, 0.78), (0.22, 0.94), (0.17, 1.0), (0, 1.0)]), STEEL, "steel")


@icon
def clock():
    """A stopwatch; what has gone by is orange."""
    i = Icon((2, 0, -12), 1.0)
    i.add(lathe([(0, -0.17), (0.80, -0.17), (0.88, -0.09), (0.88, 0.09), (0.82, 0.18), (0.74, 0.18), (0.70, 0.10), (0, 0.10)]), BLUE, "plastic", (0, 0, -0.12), (90, 0, 0))
    i.add(lathe([(0, 0), (0.70, 0), (0.70, 0.02), (0, 0.02)]), WHITE, "plastic", (0, -0.10, -0.12), (90, 0, 0))
    i.add(slab(np.concatenate([[(0, 0)], arc(0.60, 90, -30, n=16)]), 0.05, 0.02), ORANGE, "plastic", (0, -0.13, -0.12))
    i.add(tube([(0, 0), (0, 0.56)], 0.06, 0), "#16204A", "matt", (0, -0.19, -0.12))
    i.add(tube([(0, 0), (0.44, -0.25)], 0.06, 0), "#16204A", "matt", (0, -0.19, -0.12), own=False)
    i.add(globe(0.11, (0, -0.19, -0.12)), "#16204A", "matt", own=False)
    i.add(box(0.20, 0.20, 0.22, 0.04, (0, 0, 0.78)), STEEL, "steel")
    i.add(box(0.44, 0.30, 0.20, 0.08, (0, 0, 0.94)), ORANGE)
    return i.add(box(0.24, 0.24, 0.20, 0.06), ORANGE, "plastic", (0.64, 0, 0.60), (0, 45, 0))


@icon
def lock():
    i = Icon((4, 0, -16), 1.0)
    i.add(tube([(-0.42, -0.1), (-0.42, 0.46), (-0.30, 0.80), (0, 0.93), (0.30, 0.80), (0.42, 0.46), (0.42, -0.1)], 0.13), STEEL, "steel")
    i.add(box(1.50, 0.62, 1.10, 0.18, (0, 0, -0.44)), GOLD, "gold")
    i.add(lathe([(0, 0), (0.17, 0), (0.17, 0.03), (0, 0.03)]), "#5A2200", "matt", (0, -0.30, -0.34), (90, 0, 0))
    return i.add(slab(rounded([(-0.07, 0.05), (0.07, 0.05), (0.13, -0.34), (-0.13, -0.34)], 0.03), 0.06, 0.02), "#5A2200", "matt", (0, -0.31, -0.36), own=False)


@icon
def fire():
    i = Icon((0, 0, 0), 1.0)
    i.add(puff(FLAME, 0.34, 0.06), ("#FF7A1E", "#E8230A"))
    i.add(puff(CORE * 0.86 + (0, -0.10), 0.16, 0.32), ("#FFD23A", "#FF8A0A"))
    return i.add(puff(CORE * 0.48 + (0, -0.44), 0.12, 0.46), ("#FFFBE0", "#FFE36A"))


@icon
def muscle():
    """A dumbbell, which is still one at 22 units."""
    i = Icon((0, 38, 0), 1.0)
    i.add(tube([(0, -0.9), (0, 0.9)], 0.15, 0), STEEL, "steel")
    for s in (-1, 1):
        for r, z, h, colour in ((0.66, 0.50, 0.36, GOLD), (0.48, 0.84, 0.26, RED)):
            i.add(lathe([(0, -h / 2), (r - 0.09, -h / 2), (r - 0.02, -h / 2 + 0.03), (r, -h / 2 + 0.09), (r, h / 2 - 0.09), (r - 0.02, h / 2 - 0.03), (r - 0.09, h / 2), (0, h / 2)]), colour, "plastic", (0, 0, s * z))
        i.add(globe(0.17, (0, 0, s * 1.0)), STEEL, "steel")
    return i


@icon
def pig():
    i = Icon((6, 0, 28), 1.0)
    pink = ("#FF9CC0", "#EE4E88")
    for x, y in ((-0.44, -0.34), (0.44, -0.34), (-0.44, 0.34), (0.44, 0.34)):
        i.add(tube([(x, y, -0.5), (x, y, -0.86)], 0.19, 0), pink, own=False)
    i.add(merged(globe(0.80, (0, 0, -0.08), (1.12, 0.98, 0.95)), globe(0.46, (0, -0.62, 0.02), (1.1, 0.8, 1.0)), fine=0.035, smooth=8), pink)
    i.add(lathe([(0, 0), (0.27, 0), (0.30, 0.05), (0.30, 0.20), (0.26, 0.25), (0, 0.25)]), ("#FFC0D8", "#FF78A8"), "plastic", (0, -0.92, -0.04), (90, 0, 0))
    for s in (-1, 1):
        i.add(globe(0.055, (s * 0.11, -1.18, -0.04), (1, 0.5, 1.4), 16, 10), "#8E1C4C", "matt")
        i.add(globe(0.085, (s * 0.30, -0.93, 0.28), (1, 0.6, 1.2), 20, 12), "#20123A", "plastic")
        i.add(slab(rounded([(-0.17, -0.1), (0.17, -0.1), (0.04, 0.32)], 0.06), 0.12, 0.05), pink, "plastic", (s * 0.42, -0.58, 0.56), (0, s * 24, s * 20))
    disc(i, 0.36, 0.14, at=(0, 0.02, 0.98))
    return i.add(box(0.70, 0.24, 0.10, 0.04, (0, 0.02, 0.68)), "#A82A62", "matt")


@icon
def key():
    i = Icon((0, 42, 0), 1.0)
    a = np.radians(np.linspace(0, 360, 40, endpoint=False))
    i.add(tube(np.stack([np.cos(a) * 0.36, np.sin(a) * 0.36 + 0.62], 1), 0.16, 0, closed=True), GOLD, "gold")
    i.add(tube([(0, 0.14), (0, -1.10)], 0.135, 0), GOLD, "gold")
    for z, w in ((-0.62, 0.36), (-0.94, 0.46)):
        i.add(box(w, 0.22, 0.20, 0.06, (0.05 + w / 2, 0, z)), GOLD, "gold", own=False)
    return i.add(lathe([(0.10, -0.08), (0.22, -0.08), (0.22, 0.08), (0.10, 0.08)]), ORANGE, "plastic", (0, 0, 0.14))


@icon
def crown():
    i = Icon((12, -6, 0), 1.0)
    n, spikes = 180, 7
    a = np.arange(n) * 2 * np.pi / n - np.pi / 2
    t = np.abs((a + np.pi / 2) * spikes / 2 / np.pi % 1 - 0.5) * 2                  # 1 at the points
    high = 0.10 + 0.78 * t ** 1.15
    rows = []
    for r, z in ((0.84, -0.70), (0.84, -0.70), (0.98, high), (0.96, high + 0.05), (0.88, high + 0.05), (0.86, high), (0.74, -0.68)):
        z = np.broadcast_to(z, n)
        out = r * (1 + 0.10 * np.clip(z, 0, 1))
        rows.append(np.column_stack([np.cos(a) * out, np.sin(a) * out, z]))
    i.add((np.concatenate(rows), grid_faces(len(rows), n)), GOLD, "gold")
    i.add(lathe([(0.80, -0.76), (0.90, -0.76), (0.94, -0.70), (0.95, -0.42), (0.91, -0.36), (0.80, -0.36)]), ("#FFC21E", "#F07C00"), "gold")
    for k in range(spikes):
        b = -np.pi / 2 + k * 2 * np.pi / spikes
        i.add(globe(0.125, (np.cos(b) * 1.06, np.sin(b) * 1.06, 0.98)), WHITE if k else RED)
        i.add(globe(0.12, (np.cos(b) * 0.94, np.sin(b) * 0.94, -0.56), (1, 1, 1)), (RED, BLUE, GREEN)[k % 3])
    return i


@icon
def handbag():
    """What a sportsman carries to the hall."""
    i = Icon((10, 0, -22), 1.0)
    i.add(tube([(-0.46, -0.30, 0.20), (-0.40, -0.32, 0.78), (0, -0.32, 0.96), (0.40, -0.32, 0.78), (0.46, -0.30, 0.20)], 0.09), NAVY, "matt")
    i.add(lathe([(0, -1.05), (0.48, -1.05), (0.62, -0.94), (0.64, 0), (0.62, 0.94), (0.48, 1.05), (0, 1.05)], smooth=5), ORANGE, "plastic", (0, 0, -0.12), (0, 90, 0))
    for x in (-0.46, 0.46):
        i.add(lathe([(0.60, -0.12), (0.68, -0.11), (0.68, 0.11), (0.60, 0.12)]), NAVY, "matt", (x, 0, -0.12), (0, 90, 0))
    return i.add(slab(star(5, 0.28, 0.5, 0.04), 0.12, 0.04), "#FFFFFF", "plastic", (0, -0.65, -0.12))


@icon
def shopping():
    i = Icon((8, 0, -24), 1.0)
    i.add(tube([(-0.32, 0.30), (-0.28, 0.84), (0, 0.98), (0.28, 0.84), (0.32, 0.30)], 0.075), WHITE, "plastic", (0, -0.2, 0))
    i.add(box(1.46, 0.80, 1.52, 0.10, (0, 0, -0.26)), ("#FF9A35", "#E8500A"))
    return basketball(i, 0.42, (0, -0.30, -0.30), (10, 10, 15), ("#FFFFFF", "#FFE2C0"))


@icon
def suitcase():
    i = Icon((8, 0, -24), 1.0)
    i.add(tube([(-0.30, 0.60), (-0.28, 0.98), (0.28, 0.98), (0.30, 0.60)], 0.085, 4), STEEL, "steel")
    i.add(box(1.90, 0.72, 1.50, 0.20, (0, 0, -0.16)), ("#4F9BFF", "#1F4FE0"))
    for x in (-0.58, 0.58):
        i.add(box(0.22, 0.80, 1.56, 0.08, (x, 0, -0.16)), GOLD, "gold")
    return i.add(slab(star(5, 0.34, 0.5, 0.04), 0.14, 0.05), "#FFFFFF", "plastic", (0, -0.38, -0.16))


@icon
def toolbox():
    """First aid."""
    i = Icon((10, 0, -24), 1.0)
    i.add(tube([(-0.36, 0.40), (-0.32, 0.84), (0.32, 0.84), (0.36, 0.40)], 0.095, 4), NAVY)
    i.add(box(1.96, 0.86, 1.36, 0.18, (0, 0, -0.22)), ("#3FE08A", "#0C9A54"))
    i.add(box(2.0, 0.90, 0.10, 0.04, (0, 0, 0.14)), "#0A6E3C", "matt")
    i.add(box(0.30, 0.94, 0.24, 0.06, (0, 0, 0.14)), GOLD, "gold")
    i.add(slab(rect(0.88, 0.34, 0.17), 0.14, 0.05), ("#FFEBD2", "#FFC596"), "plastic", (0, -0.44, -0.42), (0, -32, 0))
    return i.add(slab(rect(0.30, 0.35, 0.04), 0.18, 0.05), ("#FFFFFF", "#FFE2C0"), "plastic", (0, -0.44, -0.42), (0, -32, 0))


@icon
def folder():
    """The coach's play book."""
    i = Icon((4, -6, -18), 1.0)
    i.add(slab(rounded([(-0.98, -0.78), (0.98, -0.78), (0.98, 0.62), (0.06, 0.62), (-0.10, 0.82), (-0.98, 0.82)], 0.12), 0.18, 0.07), ("#3F7BF0", "#1C3FB8"), "plastic", (0, 0.12, 0))
    i.add(slab(rect(1.70, 1.20, 0.06), 0.10, 0.03), WHITE, "plastic", (0, 0, 0.04), (0, 3, 0))
    i.add(slab(rounded([(-0.98, -0.80), (0.98, -0.80), (1.02, 0.36), (-1.02, 0.36)], 0.12), 0.18, 0.07), ("#63B4FF", "#2560E0"), "plastic", (0, -0.14, 0))
    i.add(lathe([(0, 0), (0.15, 0), (0.15, 0.06), (0, 0.08)]), WHITE, "plastic", (-0.52, -0.24, -0.46), (90, 0, 0))
    return arrow(i, [(-0.30, -0.44), (0.04, -0.34), (0.26, -0.12)], 0.07, 0.22, ORANGE, (0, -0.28, 0))


@icon
def moneybag():
    i = Icon((6, 0, -10), 1.0)
    i.add(lathe([(0, -1.0), (0.62, -0.98), (0.90, -0.62), (0.82, -0.12), (0.46, 0.34), (0.28, 0.50), (0.30, 0.60), (0.52, 0.88), (0.40, 0.94), (0, 0.80)], smooth=6), ("#45E287", "#0E9A4C"), "matt")
    i.add(lathe([(0.22, 0.42), (0.34, 0.42), (0.38, 0.50), (0.34, 0.58), (0.22, 0.58)]), GOLD, "gold")
    disc(i, 0.46, 0.16, at=(0, -0.86, -0.40))
    return i.add(words("$", 0.80, 0.08, 0.03), "#FFFFFF", "matt", (0, -0.95, -0.40))


@icon
def truck():
    """Loaded with dollars."""
    i = Icon((14, 0, -30), 1.0)
    for x in (-0.66, 0.66):
        for y in (-0.44, 0.44):
            i.add(lathe([(0, -0.14), (0.24, -0.14), (0.28, -0.08), (0.28, 0.08), (0.24, 0.14), (0, 0.14)]), NAVY, "plastic", (x, y, -0.64), (90, 0, 0))
            i.add(lathe([(0, 0), (0.12, 0), (0.12, 0.03), (0, 0.03)]), STEEL, "steel", (x, y - 0.14, -0.64), (90, 0, 0))
    for k in range(3):
        for m in range(2):
            i.add(box(0.56, 0.94, 0.30, 0.07, (-0.72 + m * 0.60, 0, -0.02 + k * 0.30)), ("#45E287", "#0E9A4C"), "matt")
            i.add(box(0.18, 0.98, 0.31, 0.05, (-0.72 + m * 0.60, 0, -0.02 + k * 0.30)), GOLD, "gold")
    i.add(box(1.46, 1.08, 0.40, 0.08, (-0.44, 0, -0.34)), ORANGE)
    i.add(box(0.80, 1.08, 1.12, 0.16, (0.70, 0, 0.02)), ORANGE)
    i.add(box(0.44, 1.11, 0.42, 0.06, (0.80, 0, 0.24)), ("#9BE4FF", "#3F9BF0"), "glass")
    return i.add(box(0.10, 0.84, 0.42, 0.04, (1.08, 0, 0.24)), ("#9BE4FF", "#3F9BF0"), "glass")


HEART = spline([(0, -0.96), (0.52, -0.50), (0.96, 0.06), (0.94, 0.58), (0.56, 0.86), (0.18, 0.74), (0, 0.50), (-0.18, 0.74), (-0.56, 0.86), (-0.94, 0.58), (-0.96, 0.06), (-0.52, -0.50)])


@icon
def heart():
    i = Icon((0, -6, 0), 1.0)
    i.add(puff(HEART, 0.44, 0.06), ("#FF6B7E", "#D81440"))
    return i.add(tube([(-0.66, 0.20), (-0.62, 0.46), (-0.40, 0.56)], 0.07), "#FFFFFF", "glow", (0, -0.42, 0), own=False)


def chip(light, dark, deep):
    """A draft chip: stripes on its edge, a ball in its middle."""
    i = Icon((8, 0, -20), 1.0, pixels=512)
    v, f = lathe([(0, -0.16), (0.90, -0.16), (0.97, -0.13), (1.0, -0.07), (1.0, 0.07), (0.97, 0.13), (0.90, 0.16), (0.735, 0.16), (0.725, 0.155), (0, 0.155)], 720)
    white = (np.abs((np.degrees(np.arctan2(v[:, 1], v[:, 0])) + 360) % 45 - 22.5) < 11)[:, None] & (np.hypot(v[:, 0], v[:, 1]) > 0.73)[:, None]
    down = (1 - v[:, 1:2]) / 2
    paint = lambda a, b: linear(a) * (1 - down) + linear(b) * down
    i.add((v, f), light, "plastic", turn=(90, 0, 0), tint=np.where(white, paint("#FFFFFF", "#D5DEF8"), paint(light, dark)))
    i.add(lathe([(0, 0), (0.68, 0), (0.70, 0.03), (0.66, 0.07), (0.60, 0.07), (0.58, 0.02), (0, 0.02)]), (light, dark), "plastic", (0, -0.14, 0), (90, 0, 0))
    i.add(lathe([(0, 0), (0.57, 0), (0.57, 0.01), (0, 0.01)]), deep, "plastic", (0, -0.155, 0), (90, 0, 0), own=False)
    for way in ([(-0.55, 0), (0.55, 0)], [(0, -0.55), (0, 0.55)], [(-0.38, -0.40), (-0.17, 0), (-0.38, 0.40)], [(0.38, -0.40), (0.17, 0), (0.38, 0.40)]):
        i.add(tube(way, 0.05, 8 if len(way) > 2 else 0), light, "plastic", (0, -0.17, 0), own=False)
    return i


@icon
def chip_gold():
    return chip("#FFDD45", "#FF9A0A", "#B85A00")


@icon
def chip_violet():
    return chip("#C98BFF", "#7A2CF0", "#3F0FA0")


@icon
def chip_blue():
    return chip("#6FC0FF", "#1F63F0", "#0E2FA0")


@icon
def chip_green():
    return chip("#6BF0A0", "#0FAA5C", "#065E34")
