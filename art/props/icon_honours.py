"""Badges, which are pins of enamel with a gold edge, and the arena's insignia."""
import numpy as np

from icon_parts import BLUE, CORE, DROP, FLAME, GREEN, ICONS, NAVY, ORANGE, RED, VIOLET, WHITE, basketball, icon
from icon_shapes import arc, globe, lathe, rect, rounded, slab, star, tube, words
from icon_stage import GOLD, Icon, STEEL


def pin(colour, edge=GOLD):
    i = Icon((0, 0, -12), 1.0)
    a = np.radians(np.arange(6) * 60 + 30)
    six = np.stack([np.cos(a), np.sin(a) * 1.02], 1)
    i.add(slab(rounded(six * 1.08, 0.22), 0.34, 0.12), edge, "gold" if edge is GOLD else "steel")
    i.add(slab(rounded(six * 0.86, 0.17), 0.40, 0.06), colour)
    return i


def on(i, outline, colour=WHITE, scale=0.5, at=(0, 0), thick=0.12, stuff="plastic", lift=0.24, holes=()):
    """A flat shape upon a pin."""
    holes = [np.asarray(h) * scale for h in holes]
    return i.add(slab(np.asarray(outline) * scale, thick, thick * 0.4, holes, 0.025), colour, stuff, (at[0], -lift, at[1]))


@icon
def badge_1():
    return basketball(pin(BLUE), 0.54, (0, -0.16, 0), (12, 10, 16))


@icon
def badge_2():
    i = on(pin(VIOLET), rect(2.1, 1.5, 0.3), WHITE)
    return on(i, rounded([(-0.36, -0.46), (0.50, 0), (-0.36, 0.46)], 0.1), ORANGE, lift=0.31)


@icon
def badge_3():
    i = pin(ORANGE)
    for s in (-1, 1):
        i.add(slab(rounded([(-0.26, 0.16), (0.26, 0.16), (0.20, -0.20), (-0.18, -0.22)], (0.06, 0.06, 0.16, 0.16)) * (s, 1), 0.12, 0.05), ("#3A4A90", "#0B1230"), "glass", (s * 0.31, -0.26, 0.0))
    return i.add(tube([(-0.60, 0.15), (0, 0.17), (0.60, 0.15)], 0.055), "#16204A", "plastic", (0, -0.28, 0))


@icon
def badge_4():
    i = on(pin(NAVY), FLAME, ("#FF7A1E", "#E8230A"), 0.62)
    return on(i, CORE, ("#FFE36A", "#FF9A0A"), 0.40, (0, -0.18), lift=0.31)


@icon
def badge_5():
    i = pin(BLUE)
    for s in (-1, 1):
        for k in range(3):
            i.add(tube([(s * 0.14, -0.16 + k * 0.03), (s * (0.44 + 0.05 * k), -0.14 + 0.14 * k), (s * (0.58 + 0.08 * k), 0.04 + 0.17 * k)], (0.10, 0.10, 0.06)), WHITE, "plastic", (0, -0.24 - 0.03 * k, 0))
    return basketball(i, 0.33, (0, -0.30, -0.06), (10, 10, 15))


@icon
def badge_6():
    i = pin(GREEN)
    for k, (r, c) in enumerate(((0.60, RED), (0.42, WHITE), (0.24, RED))):
        i.add(lathe([(0, 0), (r, 0), (r, 0.05), (r - 0.03, 0.08), (0, 0.08)]), c, "plastic", (0, -0.19 - 0.05 * k, 0), (90, 0, 0), own=k == 0)
    return i


@icon
def badge_7():
    i = pin(GREEN)
    i.add(tube([(-0.17, 0.24), (-0.16, 0.48), (0.16, 0.48), (0.17, 0.24)], 0.06, 4), WHITE, "plastic", (0, -0.24, 0))
    on(i, rect(2.2, 1.5, 0.28), ("#FFB45A", "#C8601A"), at=(0, -0.07))
    on(i, rect(2.2, 0.16, 0.06), "#7A3410", at=(0, 0.0), lift=0.30)
    return on(i, rect(0.34, 0.40, 0.1), GOLD, at=(0, 0.0), lift=0.34)


@icon
def badge_8():
    return on(pin(VIOLET), star(5, 1.12, 0.52, 0.1), GOLD, 0.56, thick=0.2, stuff="gold")


@icon
def badge_9():
    i = pin(RED)
    i.add(tube([(-0.22, -0.05), (-0.22, 0.28), (0, 0.48), (0.22, 0.28), (0.22, -0.05)], 0.075), STEEL, "steel", (0, -0.24, 0))
    on(i, rect(1.56, 1.20, 0.24), GOLD, at=(0, -0.20), thick=0.2, stuff="gold")
    return on(i, rect(0.22, 0.46, 0.1), "#5A2200", at=(0, -0.20), lift=0.34, thick=0.06)


@icon
def badge_10():
    i = pin(BLUE)
    for x, z, k in ((-0.34, -0.14, 0.30), (0.34, -0.14, 0.30), (0, 0.16, 0.36)):
        on(i, DROP, ("#FFFFFF", "#9BE4FF"), k, (x, z))
    return i


@icon
def badge_11():
    i = pin(ORANGE)
    i.add(tube([(-0.42, 0.16), (-0.30, 0.50), (0.30, 0.50), (0.42, 0.16)], 0.045), STEEL, "steel", (0, -0.22, 0))
    on(i, rounded([(-0.92, 0.36), (0.92, 0.36), (0.66, -1.1), (-0.66, -1.1)], 0.12), BLUE)
    return on(i, rect(2.04, 0.30, 0.12), WHITE, at=(0, 0.16), lift=0.30)


CLOUD = np.concatenate([arc(0.42, 180, 90, (-0.62, -0.10)), arc(0.56, 150, 40, (-0.10, 0.16)), arc(0.42, 80, -90, (0.60, -0.10)), [(-0.62, -0.52)], arc(0.42, 265, 185, (-0.62, -0.10))])


@icon
def badge_12():
    return on(pin(("#5C78D0", "#26377E"), STEEL), CLOUD, ("#FFFFFF", "#A9B9E6"), 0.66, (0, 0.02), thick=0.2)


@icon
def badge_13():
    i = pin(RED)
    cup = rounded([(-0.62, 0.96), (0.62, 0.96), (0.50, 0.10), (0.14, -0.22), (0.14, -0.52), (0.46, -0.70), (0.46, -0.94), (-0.46, -0.94), (-0.46, -0.70), (-0.14, -0.52), (-0.14, -0.22), (-0.50, 0.10)], 0.10)
    for s in (-1, 1):
        i.add(tube([(s * 0.30, 0.40), (s * 0.54, 0.38), (s * 0.48, 0.10), (s * 0.24, 0.02)], 0.055), GOLD, "gold", (0, -0.24, 0))
    return on(i, cup, GOLD, 0.58, thick=0.2, stuff="gold")


def place(figure, colour, edge, leaf):
    """It has a wreath."""
    i = pin(colour, edge)
    for s in (-1, 1):
        for k in range(5):
            a = np.radians(-62 + k * 30)
            v, f = globe(0.13, size=(0.55, 0.4, 1.1), n=20, rings=12)
            i.add((v, f), leaf, "plastic", (s * np.cos(a) * 0.60, -0.22, np.sin(a) * 0.60), (0, s * (-62 + k * 30) * -1 + s * 20, 0))
    return i.add(words(figure, 1.0, 0.12, 0.03), WHITE, "plastic", (0, -0.26, 0))


@icon
def badge_14():
    return place("3", ("#D9773A", "#8A3C14"), ("#FFB27A", "#C2602A"), ("#FFD9A8", "#F0A060"))


@icon
def badge_15():
    return place("2", ("#8FA2D6", "#46588F"), STEEL, ("#FFFFFF", "#C4D0F4"))


@icon
def badge_16():
    return place("1", ("#FFA41E", "#E06A00"), GOLD, ("#FFF6C0", "#FFDB60"))


@icon
def badge_17():
    i = pin(VIOLET)
    crown = rounded([(-0.86, -0.62), (0.86, -0.62), (1.02, 0.58), (0.46, 0.06), (0, 0.92), (-0.46, 0.06), (-1.02, 0.58)], 0.06)
    on(i, crown, GOLD, 0.58, thick=0.2, stuff="gold")
    for x, z in ((-0.59, 0.36), (0, 0.56), (0.59, 0.36)):
        i.add(globe(0.085, (x, -0.26, z)), WHITE)
    for x in (-0.28, 0, 0.28):
        i.add(globe(0.07, (x, -0.35, -0.22), (1, 0.5, 1)), RED if x else BLUE)
    return i


METALS = (("#FFBE8A", "#B0542A", "#6E2A12"), ("#FFFFFF", "#93A4D8", "#3B4C8C"), ("#FFE04A", "#F58A00", "#A04A00"), ("#E0B0FF", "#8A34F0", "#3E0E96"))


def tier(number):
    """The arena's insignia: bronze, silver and gold with one to three stars each, then the crowned one."""
    metal, stars = (number - 1) // 3, (number - 1) % 3 + 1
    light, dark, deep = METALS[metal]
    shine, kind = (light, dark), "gold" if metal != 1 else "steel"
    i = Icon((0, 0, 0), 1.0, pixels=512)
    a = np.radians(np.arange(6) * 60 + 30)
    six = np.stack([np.cos(a), np.sin(a)], 1)
    for s in (-1, 1):
        for k in range(min(metal + 1, 3) if metal else 0):
            feather = rounded([(0.30, 0.34 - 0.24 * k), (0.86 - 0.05 * k, 0.50 - 0.22 * k), (1.30 - 0.13 * k, 0.86 - 0.25 * k), (1.22 - 0.14 * k, 0.36 - 0.24 * k), (0.80, 0.02 - 0.22 * k), (0.30, -0.06 - 0.22 * k)], 0.06)
            i.add(slab(feather * (s, 1), 0.20 + 0.05 * k, 0.08), shine, kind, (0, 0.10 - 0.02 * k, 0))
    i.add(slab(rounded(six * 0.98, 0.14), 0.40, 0.12), shine, kind)
    i.add(slab(rounded(six * 0.76, 0.11), 0.46, 0.06), (dark, deep))
    basketball(i, 0.44, (0, -0.20, 0.06), (10, -10, 14), (light, dark) if metal == 3 else ORANGE)
    if metal == 3:
        crown = rounded([(-0.52, 0.78), (0.52, 0.78), (0.64, 1.40), (0.28, 1.12), (0, 1.56), (-0.28, 1.12), (-0.64, 1.40)], 0.05)
        i.add(slab(crown, 0.34, 0.10), GOLD, "gold", (0, -0.10, 0))
        for x, z in ((-0.64, 1.42), (0, 1.58), (0.64, 1.42)):
            i.add(globe(0.10, (x, -0.12, z)), RED if not x else WHITE)
        stars = 3
    for x in {1: (0,), 2: (-0.30, 0.30), 3: (-0.54, 0, 0.54)}[stars]:
        i.add(slab(star(5, 0.34, 0.52, 0.05), 0.30, 0.10), ("#FFF6A0", "#FFB400"), "gold", (x, -0.28, -0.84 if not x else -0.74))
    return i


for number in range(1, 11):
    ICONS["tier-%02d" % number] = lambda number=number: tier(number)
