"""Icons of places, menus and settings."""
import numpy as np

from icon_parts import BLUE, GREEN, NAVY, ORANGE, RED, VIOLET, WHITE, arrow, basketball, disc, icon
from icon_shapes import arc, box, globe, lathe, merged, puff, rect, rounded, slab, star, tube, turned2, words
from icon_stage import GOLD, Icon, STEEL
from solid import linear

JERSEY = [(0.0, 0.36), (0.20, 0.46), (0.30, 0.70), (0.34, 1.0), (0.60, 1.0), (0.58, 0.62), (0.66, 0.36), (0.86, 0.20), (0.84, -1.0)]


@icon
def jersey():
    i = Icon((0, -4, -12), 1.0)
    right = np.array(JERSEY)
    whole = np.concatenate([right[::-1], right[1:] * (-1, 1)])[::-1]
    soft = rounded(whole, 0.10)
    i.add(slab(soft, 0.30, 0.10), WHITE)
    i.add(slab(rounded(np.array([(x * (0.86 if abs(x) > 0.33 else 1.0), z) for x, z in whole]) * (1, 0.93) + (0, -0.02), 0.08), 0.42, 0.12), ("#4F8CFF", "#1C3FD0"))
    for s in (-1, 1):
        i.add(slab(rounded([(s * 0.73, 0.10), (s * 0.55, 0.02), (s * 0.55, -0.95), (s * 0.72, -0.95)], 0.03), 0.46, 0.05), ORANGE)
    return i.add(words("7", 1.05, 0.10, 0.03), "#FFFFFF", "plastic", (0, -0.25, -0.32))


@icon
def cart():
    i = Icon((14, 0, -22), 1.0)
    i.add(tube([(-1.02, 0.66), (-0.74, 0.62), (-0.62, 0.34), (-0.42, -0.34), (-0.30, -0.54), (0.78, -0.54)], 0.085, 5), STEEL, "steel", (0, 0, 0))
    basketball(i, 0.36, (0.02, 0.0, 0.46), (10, 10, 20))
    i.add(box(0.56, 0.56, 0.56, 0.08), ("#B36BFF", "#6A28E0"), "plastic", (0.52, 0.02, 0.44), (0, 14, 20))
    i.add(slab(rounded([(-0.66, 0.36), (1.04, 0.36), (0.80, -0.34), (-0.44, -0.34)], 0.12), 0.86, 0.12), ("#4F9BFF", "#1F4FE0"))
    for x in (-0.28, 0.06, 0.40, 0.72):
        i.add(slab(rounded([(x - 0.06, 0.18), (x + 0.06, 0.18), (x * 0.92 + 0.04, -0.18), (x * 0.92 - 0.06, -0.18)], 0.04), 0.90, 0.03), "#12309A", "matt")
    for x in (-0.22, 0.66):
        i.add(lathe([(0, -0.12), (0.18, -0.12), (0.22, -0.06), (0.22, 0.06), (0.18, 0.12), (0, 0.12)]), NAVY, "plastic", (x, -0.30, -0.78), (90, 0, 0))
        i.add(lathe([(0, 0), (0.09, 0), (0.09, 0.04), (0, 0.04)]), ORANGE, "plastic", (x, -0.42, -0.78), (90, 0, 0))
    return i


@icon
def town():
    i = Icon((12, 0, -24), 1.0)
    i.add(box(2.24, 1.16, 0.22, 0.10, (0, 0, -0.90)), ("#7BE05A", "#2E9E3C"), "matt")
    for x, y, w, h, c, roof in ((0.02, 0.10, 0.74, 1.86, ("#FFA040", "#E8560C"), "#FFE07A"), (-0.66, -0.02, 0.66, 1.16, ("#6FBCFF", "#2560E0"), "#FFFFFF"), (0.70, -0.02, 0.66, 0.86, ("#C794FF", "#7030E0"), "#FFFFFF")):
        i.add(box(w, 0.74, h, 0.08, (x, y, -0.8 + h / 2)), c)
        i.add(box(w * 1.13, 0.84, 0.17, 0.07, (x, y, -0.8 + h)), roof)
        for k in range(int(h / 0.42)):
            for s in (-0.22, 0.22):
                i.add(box(w * 0.29, 0.05, 0.24, 0.03, (x + s * w, y - 0.37, -0.8 + h - 0.32 - k * 0.40)), "#FFF2A0", "glow")
    return i


@icon
def target():
    i = Icon((4, 0, -16), 1.0)
    for k, (r, c) in enumerate(((0.96, RED), (0.75, WHITE), (0.54, RED), (0.32, WHITE))):
        h = 0.13 + 0.025 * k
        i.add(lathe([(0, -0.13), (r * 0.97, -0.13), (r, -0.08), (r, h - 0.04), (r - 0.04, h), (0, h)]), c, "plastic", (-0.08, 0, -0.08), (90, 0, 0), own=k == 0)
    i.add(tube([(-0.08, -0.08), (0.72, 0.72)], 0.075, 0), GOLD, "gold", (0, -0.36, 0))
    fin = rounded([(0.42, 0.42), (0.50, 0.78), (0.84, 1.12), (0.78, 0.78)], 0.04)
    i.add(slab(fin, 0.16, 0.05), ("#63B4FF", "#1F4FE0"), "plastic", (0, -0.38, 0))
    return i.add(slab(fin[:, ::-1], 0.16, 0.05), ("#4F9BFF", "#173CC0"), "plastic", (0, -0.34, 0))


@icon
def calendar():
    i = Icon((4, 0, -16), 1.0)
    i.add(slab(rect(1.86, 1.74, 0.22), 0.34, 0.10), WHITE, "plastic", (0, 0, -0.10))
    i.add(slab(rounded([(-0.95, 0.30), (0.95, 0.30), (0.95, 0.80), (-0.95, 0.80)], (0.04, 0.04, 0.22, 0.22)), 0.42, 0.10), ORANGE)
    for x in (-0.48, 0.48):
        i.add(tube([(x, 0.56), (x, 0.98)], 0.09, 0), STEEL, "steel", (0, -0.20, 0))
    return i.add(tube([(-0.42, -0.34), (-0.12, -0.62), (0.46, 0.02)], 0.13, 0), ("#3FE08A", "#0FA45C"), "plastic", (0, -0.20, 0))


@icon
def spin():
    i = Icon((2, 0, -10), 1.0)
    i.add(lathe([(0, -0.14), (0.90, -0.14), (0.97, -0.06), (0.97, 0.10), (0.92, 0.17), (0.83, 0.17), (0.80, 0.08), (0, 0.08)]), GOLD, "gold", (0, 0, -0.05), (90, 0, 0))
    colours = (RED, WHITE, BLUE, GREEN, ORANGE, WHITE, VIOLET, ("#FFE45A", "#FFB800"))
    for k, c in enumerate(colours):
        a = np.concatenate([[(0, 0)], arc(0.81, k * 45 + 12, k * 45 + 57, n=10)])
        i.add(slab(a, 0.06, 0.01), c, "plastic", (0, -0.10, -0.05), own=True)
    for k in range(8):
        a = np.radians(k * 45 + 12)
        i.add(globe(0.055, (np.cos(a) * 0.90, -0.18, np.sin(a) * 0.90 - 0.05), n=16, rings=10), "#FFFFFF", "glow", own=False)
    disc(i, 0.24, 0.16, at=(0, -0.18, -0.05))
    return i.add(slab(rounded([(0, 0.58), (0.24, 1.04), (-0.24, 1.04)], 0.07), 0.26, 0.09), RED, "plastic", (0, -0.24, 0))


@icon
def bag():
    i = Icon((6, 0, -18), 1.0)
    i.add(tube([(-0.20, 0.80), (-0.16, 1.04), (0.16, 1.04), (0.20, 0.80)], 0.075), NAVY, "matt")
    for s in (-1, 1):
        i.add(box(0.34, 0.60, 0.80, 0.14, (s * 0.76, 0, -0.46)), ORANGE)
    i.add(slab(rounded([(-0.78, -0.98), (0.78, -0.98), (0.76, 0.30), (0.52, 0.84), (-0.52, 0.84), (-0.76, 0.30)], (0.18, 0.18, 0.3, 0.3, 0.3, 0.3)), 0.84, 0.22), ("#4F9BFF", "#1F4FE0"))
    i.add(slab(rect(1.12, 0.86, 0.18), 0.30, 0.12), ORANGE, "plastic", (0, -0.42, -0.46))
    i.add(slab(rect(1.14, 0.12, 0.05), 0.34, 0.04), GOLD, "gold", (0, -0.42, -0.20))
    i.add(slab(rect(0.11, 0.26, 0.05), 0.10, 0.04), WHITE, "plastic", (0.34, -0.62, -0.30))
    return i.add(tube([(-0.44, 0.28), (-0.34, 0.50), (0.0, 0.58), (0.34, 0.50), (0.44, 0.28)], 0.05), WHITE, "plastic", (0, -0.42, 0))


@icon
def mail():
    i = Icon((2, -8, -14), 1.0)
    i.add(slab(rect(2.0, 1.42, 0.16), 0.28, 0.09), ("#FFFFFF", "#C4D0F4"))
    i.add(slab(rounded([(-0.92, 0.64), (0.92, 0.64), (0.12, -0.14), (-0.12, -0.14)], (0.08, 0.08, 0.12, 0.12)), 0.38, 0.07), ("#FFFFFF", "#DCE5FF"))
    disc(i, 0.27, 0.14, ORANGE, "plastic", (0, -0.24, -0.10))
    return i.add(slab(star(5, 0.15, 0.5, 0.02), 0.06, 0.02, step=0.02), "#FFFFFF", "plastic", (0, -0.31, -0.10))


def cog(teeth, r, inner, soft=0.05):
    p = []
    for k in range(teeth):
        a = k * 360 / teeth
        p += [arc(inner, a - 180 / teeth * 0.95, a - 180 / teeth * 0.60, n=3), arc(r, a - 180 / teeth * 0.38, a + 180 / teeth * 0.38, n=3), arc(inner, a + 180 / teeth * 0.60, a + 180 / teeth * 0.94, n=2)]
    return rounded(np.concatenate(p), soft)


@icon
def gear():
    i = Icon((4, 0, -20), 1.0)
    i.add(slab(turned2(cog(8, 1.02, 0.76), 8), 0.42, 0.10, holes=[arc(0.34)]), ("#E9EFFF", "#8FA2D6"), "steel")
    i.add(lathe([(0.36, -0.24), (0.56, -0.24), (0.60, -0.18), (0.60, 0.18), (0.56, 0.24), (0.40, 0.24), (0.34, 0.18), (0.34, -0.2)]), ORANGE, "plastic", (0, 0, 0), (90, 0, 0))
    return i


def clip(i, x=0, z=0, w=0.7):
    i.add(slab(rounded([(-w / 2, -0.12), (w / 2, -0.12), (w / 2, 0.06), (w * 0.25, 0.10), (w * 0.2, 0.24), (-w * 0.2, 0.24), (-w * 0.25, 0.10), (-w / 2, 0.06)], 0.05), 0.26, 0.07), STEEL, "steel", (x, -0.16, z))


def tick(i, x, z, r, thick, y=-0.2):
    return i.add(tube([(x - r, z), (x - r * 0.35, z - r * 0.6), (x + r, z + r * 0.75)], thick, 0), ("#3FE08A", "#0FA45C"), "plastic", (0, y, 0))


@icon
def list_():
    i = Icon((4, 6, -16), 1.0)
    i.add(slab(rect(1.50, 1.90, 0.18), 0.22, 0.08), ORANGE, "plastic", (0, 0, -0.06))
    i.add(slab(rect(1.22, 1.56, 0.08), 0.28, 0.04), WHITE, "plastic", (0, 0, -0.12))
    for k in range(3):
        tick(i, -0.34, 0.30 - k * 0.46, 0.14, 0.062)
        i.add(slab(rect(0.56, 0.15, 0.07), 0.36, 0.03), "#5B78C8", "matt", (0.22, 0, 0.31 - k * 0.46))
    clip(i, 0, 0.86, 0.78)
    return i


@icon
def chart():
    i = Icon((10, 0, -22), 1.0)
    i.add(box(2.0, 0.72, 0.16, 0.07, (0, 0, -0.92)), WHITE)
    for x, h, c in ((-0.62, 0.62, BLUE), (0, 1.05, ORANGE), (0.62, 1.55, GREEN)):
        i.add(box(0.50, 0.50, h, 0.09, (x, 0, -0.84 + h / 2)), c)
    return arrow(i, [(-0.86, 0.16), (-0.36, 0.44), (0.06, 0.86)], 0.085, 0.26, GOLD, (-0.04, -0.1, 0), "gold")


SHIELD = rounded([(0, 1.0), (0.44, 0.88), (0.86, 0.80), (0.84, 0.05), (0.62, -0.50), (0, -1.05), (-0.62, -0.50), (-0.84, 0.05), (-0.86, 0.80), (-0.44, 0.88)], (0.06, 0.3, 0.10, 0.5, 0.4, 0.10, 0.4, 0.5, 0.10, 0.3))


@icon
def shield():
    i = Icon((0, 0, -18), 1.0)
    i.add(slab(SHIELD, 0.34, 0.11), STEEL, "steel")
    i.add(slab(SHIELD * 0.80 + (0, 0.0), 0.44, 0.10), ("#4F9BFF", "#1B45D8"))
    return i.add(slab(star(5, 0.42, 0.52, 0.05), 0.56, 0.08), GOLD, "gold", (0, 0, 0.06))


@icon
def tv():
    """A screen that plays an advert."""
    i = Icon((4, 0, -18), 1.0)
    for s in (-1, 1):
        i.add(tube([(s * 0.08, 0.62), (s * 0.46, 1.02)], 0.05, 0), STEEL, "steel")
        i.add(globe(0.10, (s * 0.46, 0, 1.02)), ORANGE)
        i.add(tube([(s * 0.46, -0.70), (s * 0.58, -0.94)], 0.09, 0), NAVY)
    i.add(slab(rect(2.0, 1.46, 0.30), 0.66, 0.14), ORANGE, "plastic", (0, 0, -0.08))
    i.add(slab(rect(1.66, 1.12, 0.22), 0.72, 0.06), ("#3A55C0", "#16204A"), "glass", (0, 0, -0.08))
    return i.add(slab(rounded([(-0.24, -0.38), (0.42, 0.0), (-0.24, 0.38)], 0.09), 0.80, 0.05), WHITE, "plastic", (0, 0, -0.08))


@icon
def robot():
    i = Icon((4, 0, -18), 1.0)
    i.add(tube([(0, 0.6), (0, 0.92)], 0.07, 0), STEEL, "steel")
    i.add(globe(0.15, (0, 0, 0.94)), ORANGE)
    for s in (-1, 1):
        i.add(box(0.30, 0.40, 0.58, 0.10, (s * 0.94, 0, -0.10)), ORANGE)
    i.add(box(1.72, 1.0, 1.44, 0.30, (0, 0, -0.10)), ("#F0F4FF", "#93A6DC"))
    i.add(slab(rect(1.34, 0.96, 0.26), 0.20, 0.08), ("#24357E", "#0E1638"), "glass", (0, -0.46, -0.12))
    for s in (-1, 1):
        i.add(slab(rect(0.24, 0.36, 0.12), 0.10, 0.04), "#54F0FF", "glow", (s * 0.32, -0.56, 0.02))
    return i.add(tube([(-0.24, -0.36), (0, -0.43), (0.24, -0.36)], 0.05), "#54F0FF", "glow", (0, -0.58, 0))


@icon
def arena():
    """A hall without its roof."""
    i = Icon((36, 0, 0), 1.0)
    wide = lambda p: (lathe(p, 96)[0] * (1.0, 0.80, 1.0), lathe(p, 96)[1])
    i.add(wide([(0, -0.62), (1.00, -0.62), (1.10, -0.10), (1.16, 0.26), (1.12, 0.36), (1.02, 0.36), (0.98, 0.30), (0.66, -0.26), (0, -0.26)]), ("#6FB2FF", "#1F45D0"))
    i.add(wide([(0.70, -0.22), (0.97, 0.26), (1.0, 0.32), (0.80, 0.02), (0.70, -0.16)]), ("#FF6B78", "#C01E48"))
    i.add(wide([(1.01, 0.33), (1.16, 0.30), (1.20, 0.36), (1.16, 0.44), (1.06, 0.44), (1.0, 0.40)]), WHITE)
    i.add((slab(rect(1.06, 0.66, 0.06), 0.08, 0.02)), ("#FFB45A", "#F0842A"), "plastic", (0, 0, -0.20), (-90, 0, 0))
    i.add(tube([(np.cos(a) * 0.17, np.sin(a) * 0.17, -0.14) for a in np.linspace(0, 6.0, 14)], 0.022, 0), "#FFFFFF", "plastic")
    i.add(box(0.045, 0.64, 0.03, 0.01, (0, 0, -0.155)), "#FFFFFF", own=False)
    for k in range(9):
        a = np.radians(200 + k * 17.5)
        i.add(slab(rounded([(-0.10, -0.20), (0.10, -0.20), (0.10, 0.12), (0, 0.20), (-0.10, 0.12)], 0.05), 0.14, 0.03), "#FFE58A", "glow", (np.cos(a) * 1.07, np.sin(a) * 0.86, -0.22), (0, 0, np.degrees(a) + 90))
    for s in (-1, 1):
        i.add(tube([(s * 0.98, 0.2, 0.3), (s * 0.98, 0.2, 1.0)], 0.045, 0), STEEL, "steel")
        i.add(slab(rounded([(0, 0.62), (0, 1.0), (0.44, 0.82)], 0.03), 0.08, 0.03), ORANGE, "plastic", (s * 0.98 + 0.02, 0.2, 0))
    return i


@icon
def megaphone():
    i = Icon((0, -16, -28), 1.0)
    i.add(tube([(-0.32, -0.2), (-0.22, -0.78)], 0.15, 0), NAVY)
    i.add(lathe([(0, -0.92), (0.26, -0.92), (0.32, -0.86), (0.32, -0.46), (0, -0.46)]), RED, "plastic", turn=(0, 90, 0))
    i.add(lathe([(0, -0.5), (0.34, -0.5), (0.44, 0.0), (0.72, 0.60), (0.82, 0.72), (0.78, 0.80), (0.64, 0.78), (0.34, 0.30), (0, 0.2)], smooth=4), ("#FFFFFF", "#B9C6EC"), "plastic", turn=(0, 90, 0))
    i.add(lathe([(0.70, 0.62), (0.84, 0.66), (0.90, 0.74), (0.84, 0.84), (0.72, 0.82), (0.66, 0.72), (0.70, 0.62)]), ORANGE, "plastic", turn=(0, 90, 0))
    return i


@icon
def cap():
    i = Icon((10, 0, 34), 1.0)
    i.add(globe(1.0, (0, -0.62, -0.34), (0.74, 0.80, 0.10)), ORANGE)
    v, f = globe(0.86, (0, 0, -0.40), (1, 1.0, 1.08))
    i.add((np.column_stack([v[:, :2], np.maximum(v[:, 2], -0.42)]), f), ("#5FA8FF", "#1F45D8"))
    for a in (0, 60, 120):
        t = np.radians(np.linspace(4, 176, 20))
        i.add(tube(np.stack([np.cos(t) * 0.87 * np.cos(np.radians(a)), np.cos(t) * 0.87 * np.sin(np.radians(a)), np.sin(t) * 0.94 - 0.40], 1), 0.02, 0), "#173A9E", "matt", own=False)
    i.add(globe(0.12, (0, 0, 0.54), (1, 1, 0.7)), ORANGE)
    return i.add(slab(star(5, 0.26, 0.5, 0.03), 0.10, 0.04), "#FFFFFF", "plastic", (0, -0.83, 0.02), (-18, 0, 0))


@icon
def tophat():
    i = Icon((14, -10, 0), 1.0)
    i.add(lathe([(0, -0.80), (0.96, -0.80), (1.08, -0.72), (1.04, -0.62), (0.70, -0.64), (0, -0.64)]), ("#8C5CF0", "#4420A8"))
    i.add(lathe([(0, -0.7), (0.62, -0.7), (0.62, -0.3), (0.70, 0.66), (0.66, 0.74), (0.58, 0.72), (0, 0.68)]), ("#8C5CF0", "#4420A8"))
    i.add(lathe([(0.60, -0.66), (0.67, -0.66), (0.69, -0.28), (0.62, -0.28)]), GOLD, "gold")
    return i.add(slab(star(5, 0.22, 0.5, 0.03), 0.12, 0.04), "#FFFFFF", "plastic", (0, -0.70, -0.46))


LAND = ((46, -102, 30), (62, -120, 20), (58, -75, 22), (38, -95, 20), (20, -100, 10), (72, -40, 10), (-5, -62, 22), (-22, -60, 18), (-40, -68, 10), (14, 4, 19), (14, 22, 19), (0, 22, 20), (-18, 24, 16), (50, 10, 10), (62, 20, 12), (56, 60, 29),
        (58, 100, 34), (35, 90, 26), (22, 78, 12), (30, 110, 18), (-25, 134, 20))


@icon
def globe_():
    """Languages and the world's ranking."""
    i = Icon((16, -14, 0), 0.98)
    v, f = globe(1.0, n=200, rings=120)
    at = lambda lat, lon: np.array((np.sin(np.radians(lon - 8)) * np.cos(np.radians(lat)), -np.cos(np.radians(lon - 8)) * np.cos(np.radians(lat)), np.sin(np.radians(lat))))
    near = np.max([(v @ at(lat, lon) - np.cos(np.radians(r))) * 6 / np.sin(np.radians(r)) for lat, lon, r in LAND], axis=0)
    land = np.clip(near * 4, 0, 1)[:, None]
    up = ((1 - v[:, 2:]) / 2)
    sea, green = linear("#4FB4FF") * (1 - up) + linear("#1540D0") * up, linear("#7CEB62") * (1 - up) + linear("#17A04A") * up
    # At the globe's edge the land lies flat, so that the dark rim stays round.
    relief = 0.035 * np.clip(-2 * v[:, 1:2] - 0.6, 0, 1)
    return i.add((v * (1 + relief * land), f), BLUE, tint=sea * (1 - land) + green * land)


@icon
def headphones():
    i = Icon((4, 0, -24), 1.0)
    a = np.radians(np.linspace(-8, 188, 13))
    i.add(tube(np.stack([np.cos(a) * 0.80, np.sin(a) * 0.86 + 0.06], 1), 0.11), ("#F0F4FF", "#93A6DC"))
    a = np.radians(np.linspace(48, 132, 9))
    i.add(tube(np.stack([np.cos(a) * 0.80, np.sin(a) * 0.86 + 0.06], 1), 0.16), ORANGE)
    for s in (-1, 1):
        i.add(lathe([(0, -0.17), (0.36, -0.17), (0.42, -0.10), (0.42, 0.10), (0.36, 0.17), (0, 0.17)]), NAVY, "matt", (s * 0.66, 0, -0.42), (0, 90, 0))
        i.add(lathe([(0, -0.14), (0.40, -0.14), (0.47, -0.06), (0.45, 0.08), (0.34, 0.14), (0, 0.14)]), ORANGE, "plastic", (s * 0.88, 0, -0.42), (0, s * 90, 0))
    return i


def waves(i, x, radii, colour, at=0.0, side=1, spread=42, thick=0.085):
    for r in radii:
        a = np.radians(np.linspace(-spread, spread, 9))
        i.add(tube(np.stack([x + side * np.cos(a) * r, np.sin(a) * r + at], 1), thick), colour)
    return i


@icon
def speaker():
    i = Icon((2, 0, -14), 1.0)
    i.add(box(0.50, 0.60, 0.74, 0.12, (-0.74, 0, 0)), ORANGE)
    i.add(lathe([(0, -0.30), (0.30, -0.30), (0.38, -0.22), (0.80, 0.28), (0.80, 0.38), (0.72, 0.42), (0, 0.34)]), WHITE, "plastic", (-0.36, 0, 0), (0, 90, 0))
    return waves(i, -0.16, (0.62, 0.98), ("#63C8FF", "#1F7BF0"))


@icon
def microphone():
    i = Icon((0, 36, 0), 1.0)
    i.add(lathe([(0, -1.15), (0.16, -1.15), (0.20, -1.10), (0.30, 0.10), (0, 0.12)]), BLUE)
    i.add(lathe([(0, 0.06), (0.36, 0.06), (0.40, 0.12), (0.40, 0.22), (0.36, 0.28), (0, 0.28)]), GOLD, "gold")
    i.add(globe(0.50, (0, 0, 0.62), (1, 1, 1.02)), STEEL, "steel")
    for k in range(6):
        a = np.radians(np.linspace(0, 360, 40, endpoint=False))
        i.add(tube(np.stack([np.cos(a) * 0.505, np.sin(a) * 0.505, a * 0], 1) @ np.array(((1, 0, 0), (0, 1, 0), (0, 0, 1))), 0.018, 0, closed=True), "#5B6BA0", "matt", (0, 0, 0.62), (90 if k > 2 else 0, 0, 0) if k % 3 == 0 else (0, 60 * (k % 3), 0) if k < 3 else (90, 60 * (k % 3), 0), own=False)
    return i.add(slab(rect(0.12, 0.24, 0.05), 0.08, 0.03), "#FFFFFF", "plastic", (0, -0.26, -0.26))


@icon
def vibration():
    i = Icon((0, -10, 0), 1.0)
    i.add(slab(rect(0.98, 1.80, 0.20), 0.26, 0.10), ("#F0F4FF", "#9FB0DA"))
    i.add(slab(rect(0.76, 1.40, 0.08), 0.32, 0.04), ("#54D0FF", "#1F5BE8"), "glass")
    for s in (-1, 1):
        waves(i, s * 0.16, (0.62, 0.94), ORANGE, side=s, spread=30)
    return i


@icon
def info():
    i = Icon((0, 0, 0), 0.96)
    i.add(lathe([(0, -0.2), (0.92, -0.2), (1.0, -0.10), (1.0, 0.08), (0.92, 0.18), (0, 0.20)]), ("#63B4FF", "#1F55E8"), turn=(90, 0, 0))
    i.add(globe(0.19, (0, -0.22, 0.46), (1, 0.6, 1)), WHITE)
    return i.add(slab(rect(0.34, 0.86, 0.12), 0.24, 0.08), WHITE, "plastic", (0, -0.22, -0.26))


@icon
def flag():
    i = Icon((0, -6, 0), 1.0)
    v, f = slab(rounded([(-0.50, 0.94), (0.98, 0.34), (-0.50, -0.26)], 0.09), 0.18, 0.07)
    i.add((v + np.column_stack([v[:, 0] * 0, 0.10 * np.sin(3.0 * v[:, 0]), 0.06 * np.sin(3.6 * v[:, 0] + 0.5)]), f), ("#FF6B5F", "#D4173C"))
    i.add(tube([(-0.58, -1.02), (-0.58, 0.98)], 0.095, 0), STEEL, "steel")
    return i.add(globe(0.16, (-0.58, 0, 1.02)), GOLD, "gold")


@icon
def door():
    i = Icon((2, 0, 20), 1.0)
    i.add(slab(rect(1.34, 2.0, 0.10), 0.30, 0.08), WHITE)
    i.add(slab(rect(1.04, 1.76, 0.06), 0.38, 0.04), ("#FF9A3A", "#D8500A"), "plastic", (0, 0, -0.06))
    for z, h in ((0.38, 0.62), (-0.46, 0.56)):
        i.add(slab(rect(0.70, h, 0.06), 0.44, 0.04), ("#FFB25A", "#EE6A1A"), "plastic", (0, 0, z))
    return i.add(globe(0.10, (0.40, -0.26, -0.05)), GOLD, "gold")


@icon
def brush():
    i = Icon((0, 40, 0), 1.0)
    i.add(tube([(0, -1.10), (0, -0.5), (0, 0.10)], (0.07, 0.16, 0.13)), ORANGE)
    i.add(lathe([(0, 0.02), (0.18, 0.02), (0.20, 0.06), (0.24, 0.40), (0, 0.40)]), STEEL, "steel")
    return i.add(lathe([(0, 0.36), (0.24, 0.38), (0.36, 0.60), (0.30, 0.86), (0.10, 1.10), (0, 1.16)], smooth=6), ("#FF6BD0", "#8A3CF0"))


@icon
def hand():
    """Mira's own, in her jacket: it shows where to tap."""
    i = Icon((0, -8, -12), 1.0)
    skin = ("#FFD9BC", "#EFA27A")
    palm = box(0.98, 0.46, 0.92, 0.22, (0.14, 0.02, -0.30))
    index = tube([(-0.19, 0, -0.1), (-0.20, -0.02, 0.26), (-0.22, -0.05, 0.56), (-0.22, -0.02, 0.86)], (0.20, 0.185, 0.19, 0.165), 6)
    bent = [tube([(x, 0.0, z - 0.1), (x, -0.13, z + 0.04), (x, -0.32, z - 0.04), (x, -0.36, z - 0.30), (x, -0.24, z - 0.42)], r, 6)
            for x, z, r in ((0.12, 0.16, 0.150), (0.39, 0.11, 0.146), (0.62, 0.01, 0.130))]
    thumb = tube([(-0.28, -0.06, -0.62), (-0.36, -0.26, -0.36), (-0.16, -0.47, -0.20), (0.12, -0.54, -0.16)], 0.150, 6)
    i.add(merged(palm, index, thumb, *bent, fine=0.018, smooth=6), skin, "skin")
    i.add(lathe([(0, -0.1), (0.41, -0.1), (0.43, -0.06), (0.43, 0.06), (0.40, 0.1), (0, 0.1)]), WHITE, "matt", (0.12, 0, -0.80))
    i.add(lathe([(0, -0.22), (0.52, -0.22), (0.55, -0.18), (0.50, 0.10), (0.46, 0.14), (0, 0.14)]), ("#3F62DC", "#1F37A0"), "matt", (0.12, 0, -1.02))
    return i.add(lathe([(0, -0.03), (0.525, -0.03), (0.525, 0.03), (0, 0.03)]), ORANGE, "plastic", (0.12, 0, -0.93))


@icon
def thumb():
    i = Icon((0, -6, -12), 1.0)
    i.add(slab(rounded([(-0.66, -0.84), (0.34, -0.88), (0.50, 0.20), (0.10, 0.32), (0.10, 0.70), (-0.02, 1.02), (-0.34, 0.98), (-0.36, 0.56), (-0.66, 0.10)], (0.1, 0.2, 0.2, 0.10, 0.1, 0.14, 0.14, 0.1, 0.1)), 0.52, 0.16), ("#FFFFFF", "#C9D6F8"))
    for k in range(4):
        i.add(slab(rect(0.86 - 0.05 * k, 0.29, 0.14), 0.64, 0.12), ("#FFFFFF", "#D5DFFA"), "plastic", (0.36, 0, 0.16 - k * 0.285))
    return i.add(slab(rect(0.30, 1.12, 0.12), 0.62, 0.12), ORANGE, "plastic", (-0.72, 0, -0.36))


@icon
def hammer():
    i = Icon((0, 38, -12), 1.0)
    i.add(tube([(0, -1.15), (0, 0.5)], 0.145, 0), ORANGE)
    i.add(box(0.30, 0.34, 0.34, 0.06, (0, 0, -0.98)), NAVY)
    i.add(box(1.30, 0.56, 0.54, 0.10, (0.02, 0, 0.62)), STEEL, "steel")
    for s in (-1, 1):
        i.add(box(0.26, 0.68, 0.66, 0.10, (s * 0.62, 0, 0.62)), ("#8DA0D8", "#4A5C9C"), "steel")
    return i


@icon
def pen():
    i = Icon((0, 42, 0), 1.0)
    i.add(lathe([(0, -1.14), (0.05, -1.12), (0.09, -1.0), (0, -0.96)], 32), "#16204A", "matt")
    i.add(lathe([(0.075, -1.03), (0.285, -0.52), (0, -0.52)], 48), "#FFE2B8", "matt")
    i.add(lathe([(0, -0.55), (0.315, -0.55), (0.32, -0.50), (0.32, 0.62), (0, 0.62)], 6), ("#FFC23A", "#FF7A12"), sharp=30)
    i.add(lathe([(0, 0.58), (0.33, 0.58), (0.33, 0.80), (0, 0.80)]), STEEL, "steel")
    return i.add(lathe([(0, 0.78), (0.30, 0.78), (0.31, 0.98), (0.21, 1.10), (0, 1.12)]), RED)


@icon
def sun():
    i = Icon((0, 0, 0), 1.0)
    for k in range(10):
        i.add(slab(turned2(rounded([(-0.17, 0.70), (0.17, 0.70), (0, 1.08)], 0.05), k * 36), 0.22, 0.08), ("#FFB11E", "#FF7A00"))
    return i.add(globe(0.68, (0, -0.05, 0), (1, 0.5, 1)), ("#FFF07A", "#FFAE00"))


@icon
def moon():
    i = Icon((0, -12, 0), 1.0)
    a, b = arc(1.0, 62, 298, n=40), arc(0.82, 282, 78, (0.44, 0), 30)
    i.add(puff(rounded(np.concatenate([a, b]), 0.04), 0.30, 0.06), ("#FFF6C8", "#F2B84A"))
    return i.add(slab(star(5, 0.30, 0.5, 0.04), 0.2, 0.07), ("#FFFFFF", "#FFE58A"), "plastic", (0.48, 0, 0.24))


@icon
def antenna():
    i = Icon((4, 0, 0), 1.0)
    i.add(lathe([(0, -1.0), (0.52, -1.0), (0.56, -0.92), (0.16, -0.66), (0.13, -0.4), (0, -0.4)]), ORANGE, "plastic", (0, 0.1, 0))
    i.add(lathe([(0, -0.26), (0.42, -0.20), (0.80, 0.06), (0.92, 0.24), (0.86, 0.28), (0.70, 0.14), (0.38, -0.08), (0, -0.14)], smooth=4), WHITE, "plastic", (-0.12, 0, 0.02), (48, 40, 0))
    i.add(tube([(-0.12, 0, 0.0), (0.26, -0.34, 0.40)], 0.05, 0), STEEL, "steel")
    i.add(globe(0.13, (0.28, -0.36, 0.42)), ORANGE)
    for r in (0.36, 0.66):
        a = np.radians(np.linspace(0, 90, 9))
        i.add(tube(np.stack([0.30 + np.cos(a) * r, a * 0 - 0.4, 0.40 + np.sin(a) * r], 1), 0.07), ORANGE)
    return i


@icon
def mailbox():
    i = Icon((8, 0, -34), 1.0)
    i.add(box(0.26, 0.26, 0.9, 0.06, (0, 0, -0.66)), ("#FFB45A", "#D86A1A"))
    v, f = slab(rounded([(-0.50, -0.42), (0.50, -0.42), (0.50, 0.16), (0.36, 0.44), (0, 0.56), (-0.36, 0.44), (-0.50, 0.16)], (0.06, 0.06, 0.2, 0.2, 0.2, 0.2, 0.2)), 1.56, 0.10)
    i.add((v, f), ("#4F9BFF", "#1F4FE0"), "plastic", (0, 0, 0.16), (0, 0, 90))
    i.add(slab(rounded([(-0.38, -0.30), (0.38, -0.30), (0.38, 0.12), (0.26, 0.34), (0, 0.42), (-0.26, 0.34), (-0.38, 0.12)], 0.05), 0.10, 0.04), ("#12309A", "#0B1C60"), "matt", (0.78, 0, 0.16), (0, 0, 90))
    i.add(box(0.50, 0.60, 0.36, 0.04, (0.84, 0, 0.06)), WHITE)
    i.add(box(0.10, 0.08, 0.62, 0.03, (-0.10, -0.56, 0.56)), RED)
    return i.add(box(0.36, 0.09, 0.26, 0.04, (0.04, -0.56, 0.80)), RED, own=False)


@icon
def pause():
    i = Icon((0, 0, 0), 0.9)
    for x in (-0.42, 0.42):
        i.add(slab(rect(0.56, 1.80, 0.18), 0.36, 0.14), WHITE, "plastic", (x, 0, 0))
    return i


@icon
def shoe():
    i = Icon((8, -8, 24), 1.0)
    sole = rounded([(-1.06, -0.62), (0.90, -0.66), (1.16, -0.46), (1.12, -0.28), (-1.04, -0.26)], (0.12, 0.2, 0.16, 0.06, 0.06))
    upper = rounded([(-0.98, -0.30), (1.08, -0.32), (1.04, -0.02), (0.62, 0.14), (0.26, 0.34), (0.08, 0.84), (-0.40, 0.70), (-0.98, 0.80)], (0.05, 0.1, 0.25, 0.4, 0.3, 0.10, 0.3, 0.10))
    i.add(slab(upper, 0.74, 0.22), ("#FF6B5F", "#D0163A"))
    i.add(tube([(-0.92, 0.76), (-0.62, 0.70), (-0.30, 0.70), (0.04, 0.80)], 0.12, flat=2.4), NAVY, "matt")
    i.add(slab(rounded([(0.56, -0.30), (1.10, -0.32), (1.06, -0.06), (0.74, 0.08)], 0.1), 0.80, 0.16), WHITE)
    i.add(slab(sole, 0.86, 0.14), WHITE)
    i.add(slab(rounded([(-0.84, 0.02), (-0.60, -0.16), (0.34, 0.10), (0.22, 0.24), (-0.46, 0.10)], 0.05), 0.80, 0.04), GOLD, "gold")
    for x, z in ((0.14, 0.58), (0.26, 0.36), (0.46, 0.20)):
        i.add(tube([(x - 0.02, -0.30, z - 0.03), (x + 0.05, 0, z + 0.06), (x - 0.02, 0.30, z - 0.03)], 0.055), WHITE, own=False)
    return i
