"""What several icons share: colours, outlines, the ball, coins, arrows, and the list of all icons."""
import numpy as np

from icon_shapes import globe, lathe, rounded, slab, spline, tube
from icon_stage import GOLD
from solid import linear

ORANGE, SEAM = ("#FF8A22", "#E24A00"), "#3A1406"
RED, BLUE, GREEN, VIOLET, WHITE = ("#FF5B5F", "#D61F43"), ("#4FA0FF", "#1F4FE0"), ("#4FE08A", "#0FA45C"), ("#B26BFF", "#6A2BE0"), ("#FFFFFF", "#D5DEF8")
NAVY = ("#33479A", "#16204A")
ICONS = {}


def icon(make):
    """Its name is the function's, without an underscore at the end that keeps it off Python's own."""
    ICONS[make.__name__.rstrip("_").replace("_", "-")] = make
    return make


def basketball(i, r=1.0, at=(0, 0, 0), turn=(0, 0, 0), colour=ORANGE, seam=SEAM):
    """Cuts grooves into it."""
    v, f = globe(1.0, n=240, rings=150)
    x, y, z = v.T
    bend = 0.40 + 0.42 * z ** 2
    d = np.minimum(np.minimum(np.abs(x), np.abs(z)), np.abs(np.abs(x) - bend) / np.sqrt(1 + (0.84 * z) ** 2))
    groove = np.exp(-(d / 0.042) ** 4)
    up = ((1 - z) / 2)[:, None]
    tint = (linear(colour[0]) * (1 - up) + linear(colour[1]) * up) * (1 - groove[:, None]) + linear(seam) * groove[:, None]
    return i.add((v * (1 - 0.03 * groove)[:, None] * r, f), colour, "plastic", at, turn, tint=tint)


def glint(r):
    """A small star of four rays."""
    a = np.linspace(0, 2 * np.pi, 64, endpoint=False)
    k = r / (np.abs(np.cos(a)) ** 0.55 + np.abs(np.sin(a)) ** 0.55) ** (1 / 0.55)
    return np.stack([np.cos(a) * k, np.sin(a) * k], 1)


def disc(i, r=1.0, depth=0.26, colour=GOLD, stuff="gold", at=(0, 0, 0), inner=None):
    """A coin that looks at the viewer, with a raised edge."""
    h = depth / 2
    i.add(lathe([(0, -h), (r * 0.94, -h), (r, -h * 0.5), (r, h * 0.5), (r * 0.95, h), (r * 0.86, h), (r * 0.80, h * 0.62), (0, h * 0.62)]), colour, stuff, at, (90, 0, 0))
    if inner:
        i.add(lathe([(0, 0), (r * 0.79, 0), (r * 0.79, 0.01), (0, 0.01)]), inner, stuff, (at[0], at[1] - h * 0.64, at[2]), (90, 0, 0))
    return i


def arrow(i, way, r, head, colour, at=(0, 0, 0), stuff="plastic"):
    """A round line that ends in a point."""
    p = np.asarray(way, float)
    i.add(tube(p, r), colour, stuff, at)
    d = (p[-1] - p[-2]) / np.linalg.norm(p[-1] - p[-2])
    n = np.array((-d[1], d[0]))
    tip = p[-1] + d * head * 0.9
    return i.add(slab(rounded([tip, p[-1] + n * head - d * head * 0.25, p[-1] - n * head - d * head * 0.25], head * 0.2), r * 2, r * 0.8), colour, stuff, at, own=False)


BOLT = rounded([(0.20, 1.05), (-0.62, -0.14), (-0.08, -0.14), (-0.26, -1.05), (0.66, 0.24), (0.10, 0.24), (0.56, 1.05)], 0.07)
FLAME = spline([(0.0, -1.0), (0.50, -0.90), (0.78, -0.52), (0.76, -0.06), (0.56, 0.34), (0.44, 0.14), (0.34, 0.52), (-0.02, 1.06), (-0.12, 0.52), (-0.40, 0.16), (-0.52, 0.30), (-0.70, -0.02), (-0.78, -0.50), (-0.50, -0.90)])
CORE = spline([(0.0, -1.0), (0.46, -0.80), (0.54, -0.30), (0.20, 0.30), (0.02, 0.62), (-0.12, 0.20), (-0.50, -0.28), (-0.46, -0.80)])
DROP = spline([(0, 1.08), (0.22, 0.60), (0.60, 0.0), (0.66, -0.44), (0.42, -0.86), (0, -1.0), (-0.42, -0.86), (-0.66, -0.44), (-0.60, 0.0), (-0.22, 0.60)])
