"""What grows on a head or is worn on it: hair, beards, glasses. They lie on the sculpt, so that all fit all heads.

Hair is a shell over the scalp with locks on it; both take most of their light as one round mass.
"""
import math

import numpy as np

import draw
import heads
from body import V, cast, grad, snap, step
from complexion import beard_area, off_lips, round_mouth
from heads import MID, grid, merge, noise, outward, skull

CROWN = V(0, .012, 1.868)               # middle of the skull, from which hair is measured


# ---------------------------------------------------------------- shells and locks
class Far:
    """Whether coarse hair is wanted, for the court."""
    now = False


def rim(angle, lift=0.):
    """Height of the hairline over the angle; `lift` raises it at the sides, for faded hair."""
    facing = (1 + np.cos(angle)) / 2
    a = np.abs(angle)
    temple = .005 * np.exp(-((a - .66) / .16) ** 2)
    sideburn = .022 * np.exp(-((a - 1.36) / .15) ** 2)
    z = 1.757 + (1.9035 - 1.757) * step(.30, .80, facing) + temple - sideburn
    top = 1.893 + .010 * facing - .012 * (1 - facing)
    return z + (np.maximum(z, top) - z) * lift


FRINGE = .009                           # how far the players' hair comes down over the forehead


def front(angle):
    return FRINGE * step(.55, .85, (1 + np.cos(angle)) / 2)


def bays(angle, deep):
    """Between forehead and temple the hairline draws back."""
    return deep * np.exp(-((np.abs(angle) - .60) / .20) ** 2)


def cap(height, lift=0., n=60, m=18, uv=(7, 1.6), low=None, bay=0.):
    """Shell over the scalp. height(angle, t, place): of the hair, with t from the hairline (0) to the crown (1)."""
    if Far.now:
        n, m = min(n, 26), min(m, 11)
    angle = np.arange(n) / n * 2 * math.pi - math.pi
    D = np.stack([np.sin(angle), -np.cos(angle), 0 * angle], -1)
    line = rim(angle, lift) - front(angle) + bays(angle, bay) if low is None else low(angle)
    far = np.full(n, .085)
    for _ in range(5):                                      # where the hairline is, seen from the crown
        start = np.arctan2(line - CROWN[2], far)
        d = D * np.cos(start)[:, None] + np.stack([0 * start, 0 * start, np.sin(start)], -1)
        far = .5 * far + .5 * np.linalg.norm((cast(skull, CROWN + 0 * d, d, .15) - CROWN)[:, :2], axis=-1)
    rows = []
    for i in range(m + 1):
        t = (i / m) ** .92
        rise = start + (math.pi / 2 - .03 - start) * t
        d = D * np.cos(rise)[:, None] + np.stack([0 * rise, 0 * rise, np.sin(rise)], -1)
        p = cast(skull, CROWN + 0 * d, d, .17)
        h = np.asarray(height(angle, t, p))
        rows.append(p + (h if h.ndim == 2 else d * (h * np.ones(n))[:, None]))
    u, v = np.meshgrid(np.linspace(0, uv[0], n + 1), np.linspace(0, uv[1], m + 1))
    return grid(np.array(rows), np.stack([u, v], -1), cap=True)


def roots(n, lift=0., where=None):
    """Evenly strewn points on the scalp, from the hairline up."""
    if Far.now:
        n = round(n * .40)
    i = np.arange(n * 3) + .5
    z = 1 - i / (n * 3) * 1.5
    a = i * 2.39996
    r = np.sqrt(np.clip(1 - z * z, 0, 1))
    d = np.stack([r * np.cos(a), r * np.sin(a), z], -1)
    p = cast(skull, CROWN + 0 * d, d, .17)
    grows = p[:, 2] > rim(np.arctan2(p[:, 0], -(p[:, 1] - .012)), lift) + .002
    if where is not None:
        grows &= where(p)
    return p[grows]


def unit(v):
    return v / (np.linalg.norm(v, axis=-1, keepdims=True) + 1e-9)


def locks(p, flow, length, wide, thick=.45, rise=.006, tip=.1, lift=.0, curl=0., turns=3., n=7, m=5, hang=False, seed=1, v=1., stray=.10, even=False, root=.45):
    """Tapered locks from all roots at once. flow(p): where hair wants to go; it stays `rise` over the scalp and leaves it by `lift` at the tip."""
    if Far.now:                                             # fewer and broader
        n, m, wide = min(n, 4), 3, wide * 1.5
    rng = np.random.default_rng(seed)
    count = len(p)
    lengths = length * (.92 + .16 * rng.random(count) if even else .8 + .4 * rng.random(count))
    phase = rng.random(count) * 2 * math.pi
    q = snap(skull, p, -.002, 3)
    path = [q]
    for i in range(1, n):
        t = i / (n - 1)
        out = grad(skull, q)
        way = flow(q)
        way = way + rng.normal(0, stray, way.shape)
        along = way - out * (way * out).sum(-1, keepdims=True)
        if hang:                                            # along the crown, then it falls
            over = (step(.10, .45, out[:, 2]) * step(.045, .030, skull(q)))[:, None]
            along = along * over + V(0, .10, -1) * (1 - over)
        q = q + unit(along) * (lengths / (n - 1))[:, None]
        want = rise * step(0, .35, t) + lift * t * t - skull(q)
        q = q + grad(skull, q) * (np.maximum(want, 0) if hang else want)[:, None]
        path.append(q)

    middle = np.stack(path, 1)
    ahead = unit(np.gradient(middle, axis=1))
    across = unit(np.cross(ahead, grad(skull, middle.reshape(-1, 3)).reshape(middle.shape)))
    out = np.cross(across, ahead)
    t = np.linspace(0, 1, n)
    if curl:
        w = turns * 2 * math.pi * t[None] + phase[:, None]
        middle = middle + (across * np.cos(w)[..., None] + out * np.sin(w)[..., None]) * (curl * step(0, .3, t))[None, :, None]
    a = np.arange(m) / m * 2 * math.pi
    taper = tip + (1 - tip) * np.sqrt(np.clip(1 - ((t - .3) / .7).clip(0) ** 2.2, 0, 1))
    breadth = wide * (root + (1 - root) * step(0, .3, t)) * taper
    size = (.95 + .15 * rng.random(count) if even else .8 + .45 * rng.random(count))[:, None, None, None]
    ring = across[:, :, None] * np.cos(a)[:, None] + out[:, :, None] * (np.sin(a) * thick)[:, None]
    tubes = middle[:, :, None] + ring * breadth[None, :, None, None] * size
    uv = np.stack(np.meshgrid(np.linspace(0, .35, m + 1), t * v), -1)
    return merge([outward(grid(tube, uv + [rng.random(), rng.random() * .3], cap=True)) for tube in tubes])


def ball(middle, size, n=16, m=9, bump=0., uv=(3, 1.5)):
    a = np.arange(n) / n * 2 * math.pi
    rings = []
    for e in np.linspace(-1.45, 1.45, m):
        d = np.stack([np.cos(a) * math.cos(e), np.sin(a) * math.cos(e), 0 * a + math.sin(e)], -1)
        rough = 1 + bump * (noise(d[:, 0] * 5 + 40, d[:, 1] * 5 + d[:, 2] * 7 + 40) - .5)
        rings.append(V(*middle) + d * V(*size) * rough[:, None])
    u, v = np.meshgrid(np.linspace(0, uv[0], n + 1), np.linspace(0, uv[1], m))
    return outward(grid(np.array(rings), np.stack([u, v], -1), cap=True))


# ---------------------------------------------------------------- the styles
STYLES = {}                             # id: (name, texture, how much it is lit as one mass, whether its locks are wrapped from afar, shape)


def style(number, name, texture, mass=.6, loose=False):
    return lambda shape: STYLES.__setitem__(number, (name, texture, mass, loose, shape))


def hair(number, near=True):
    name, texture, mass, loose, shape = STYLES[number]
    Far.now = not near and not loose
    g = shape(near)
    Far.now = False
    if loose and not near:
        g = wrap(g)
    return dict(g, tex=texture, name=name, round=grad(skull, g['v'], .012) * mass)


def edge(t, height):
    """Grows out of the skin within the first rows."""
    return -.0016 + (height + .0016) * step(0, .16, t)


def lumps(p, size, seed=0):
    return noise(p[..., 0] * size + 50 + seed, p[..., 1] * size * .7 + p[..., 2] * size + 50) - .5


def scalp(azimuth, rise):
    """Places on the skull, seen from its middle: degrees from the nose to the left, and up."""
    a, e = np.radians(azimuth), np.radians(rise) + 0 * np.radians(azimuth)
    d = np.stack([np.sin(a) * np.cos(e), -np.cos(a) * np.cos(e), np.sin(e)], -1)
    return cast(skull, CROWN + 0 * d, d, .17)


def wrap(g, uv=(7, 1.6), n=30, m=12):
    """Seen from afar all locks are one shape: a shell that lies round them, from the lowest ones to the crown."""
    corners = g['v'][g['t']]
    shares = np.array([(i, j, 6 - i - j) for i in range(7) for j in range(7 - i)]) / 6
    d = np.einsum('sc,tcd->std', shares, corners).reshape(-1, 3) - CROWN
    size = np.linalg.norm(d, axis=1)
    columns, rows = 4 * n, 90                               # of two degrees each way up
    a = ((np.arctan2(d[:, 0], -d[:, 1]) / 2 / math.pi + .5) * columns).astype(int) % columns
    e = np.clip(np.degrees(np.arcsin(d[:, 2] / size)) / 2 + 45, 0, rows - 1).astype(int)
    reach = np.zeros((rows, columns))                       # how far the hair goes, seen from the middle of the skull
    np.maximum.at(reach, (e, a), size)

    angle = np.arange(n) / n * 2 * math.pi - math.pi
    around = (np.arange(n)[:, None] * 4 + np.arange(-2, 3)) % columns
    full = (reach[:, around] > 0).mean(-1) > .5             # a single lock is no hairline
    low = np.radians((full.argmax(0) - 45) * 2)
    low = (np.roll(low, 1) + 2 * low + np.roll(low, -1)) / 4
    shell = []
    for i in range(m + 1):
        rise = low + (math.pi / 2 - .03 - low) * (i / m) ** .92
        d = np.stack([np.sin(angle) * np.cos(rise), -np.cos(angle) * np.cos(rise), np.sin(rise)], -1)
        skin = np.linalg.norm(cast(skull, CROWN + 0 * d, d, .17) - CROWN, axis=-1)
        at = np.clip(np.degrees(rise) / 2 + 45, 0, rows - 1).astype(int)
        near = reach[np.clip(at[:, None, None] + np.arange(-1, 2)[:, None], 0, rows - 1), around[:, None]].reshape(n, -1)
        hair = np.maximum(np.sort(near, 1)[:, -5], skin + .002)
        shell.append(CROWN + d * (hair if i else skin - .0016)[:, None])
    u, v = np.meshgrid(np.linspace(0, uv[0], n + 1), np.linspace(0, uv[1], m + 1))
    aslant = 1.8 * v                                        # straight down, strands would look like a fringe
    return grid(np.array(shell), np.stack([u + aslant, v], -1), cap=True)


def above_sides(p, low=1.878, high=1.912):
    """0 where a short cut is shaved close, 1 on top."""
    return step(low, high, p[..., 2] + .10 * np.clip(-p[..., 1] - .04, 0, .06))


def from_crown(p):
    return unit(p - V(0, .035, 1.97))


@style(1, 'buzz', 'curls', .9)
def _(near):
    return cap(lambda angle, t, p: edge(t, .0034), uv=(14, 4))


@style(2, 'crop', 'strands', loose=True)
def _(near):
    def row(count, side, rise, length, high, seed):
        """Locks combed forward and a little aside; their ends lie on the forehead."""
        return locks(scalp(np.linspace(-side, side, count) - 4, rise), lambda p: unit((p - V(0, .030, 1.97)) * V(.7, 1, 1)) + V(.42, -.30, 0), length, .0100, .55, high,
                     lift=-.0045, tip=.10, n=7, seed=seed, stray=.05, root=.2)
    shell = cap(lambda angle, t, p: edge(t, .0034) + .009 * above_sides(p) * step(.05, .5, t), n=72, uv=(9, 1.6))
    return merge([shell, row(17, 60, 40, .040, .0085, 2), row(17, 84, 52, .050, .0130, 3), row(14, 118, 65, .056, .0160, 4), row(10, 160, 79, .056, .0165, 5)])


@style(3, 'afro', 'curls', .75)
def _(near):
    def height(angle, t, p):
        d = unit(p - V(0, .020, 1.884))
        sphere = V(0, .020, 1.884) + d * V(.1150, .1210, .1110)
        k = step(-.05, .30, t)
        return (sphere - p) * k + d * ((.0090 * lumps(p, 75) + .0050 * lumps(p, 170, 9)) * k - .001 * (t < .01))[:, None]
    return cap(height, n=72 if near else 26, m=26 if near else 10, uv=(9, 3.4))


@style(4, 'high top', 'curls', .45)
def _(near):
    def height(angle, t, p):
        up = 1.972 + .004 * np.sin(p[:, 0] * 40) - p[:, 2]
        k = step(.08, .40, t)
        block = np.stack([p[:, 0] * .06 * k, (p[:, 1] - .01) * .08 * k - .004 * k, up * k], -1)
        return block + unit(p - CROWN) * (edge(t, .004) + .0045 * lumps(p, 110) * k)[:, None]
    return cap(height, .75, n=66 if near else 28, m=22 if near else 10, uv=(10, 3.4))


@style(5, 'side part', 'strands', loose=True)
def _(near):
    def along_part(count, x, front):
        a = np.radians(np.linspace(front, 150, count))
        d = unit(np.stack([x + 0 * a, -np.cos(a), np.sin(a)], -1))
        return cast(skull, CROWN + 0 * d, d, .17)

    def over(p):
        """Leads from the parting over the crown, then down and back."""
        return V(1, 0, 0) + V(0, .55, 0) * step(-.050, .030, p[:, 0])[:, None] + V(0, 0, .30) * step(-.050, -.075, p[:, 1])[:, None]
    shell = cap(lambda angle, t, p: edge(t, .0065 + .010 * step(.18, .62, t)))
    wide = locks(along_part(13, -.33, 19), over, .128, .0165, .48, .0200, lift=-.006, tip=.25, n=10, seed=4, stray=.02, even=True)
    short = locks(along_part(9, -.42, 40), lambda p: V(-1, .45, -.4) + 0 * p, .058, .0140, .45, .0120, tip=.25, seed=5, stray=.02, even=True)
    fringe = locks(scalp(np.linspace(-24, 42, 13), 15.5), lambda p: V(1, .25, .62) + 0 * p, .052, .0090, .5, .0120, tip=.12, n=6, seed=6, stray=.06, root=.06)
    return merge([shell, wide, short, fringe])


@style(6, 'twists', 'curls', .45, loose=True)
def _(near):
    shell = cap(lambda angle, t, p: edge(t, .006) + .003 * lumps(p, 120) * step(0, .2, t), .8)
    flow = lambda p: from_crown(p) + V(0, -.35, .35) + .35 * np.sin(p * 900)
    return merge([shell, locks(roots(56, .85), flow, .038, .0088, .95, .012, tip=.62, lift=.016, curl=.0012, turns=2, n=7, seed=3, v=3)])


@style(7, 'bun', 'strands')
def _(near):
    def height(angle, t, p):
        return edge(t, .0075) + .0016 * np.sin(angle * 22) * step(.05, .3, t) * (1 - step(.6, .9, t))
    shell = cap(height, n=88, uv=(9, 1.5))
    fine = 2 if near else 1
    knot = [ball((0, .092, 1.954), (.033, .031, .029), 10 * fine, 6 * fine, bump=.16), ball((0, .076, 1.938), (.0175, .015, .016), 5 * fine, 3 * fine)]
    return merge([shell, *knot])


@style(8, 'braids', 'braid', .35)
def _(near):
    rows = lambda angle, t, p: edge(t, .0035 + .0080 * np.abs(np.sin(p[:, 0] * 178)) ** .7)
    shell = cap(rows, n=96 if near else 36, m=18, uv=(6, 2))
    x = np.linspace(-.056, .056, 9)
    nape = np.stack([x, .092 - 7.5 * x * x, 1.815 + 0 * x], -1)
    return merge([shell, locks(nape, lambda p: V(0, .16, -1) + 0 * p, .105, .0082, 1., .004, tip=.6, hang=True, n=9, v=5, seed=6)])


@style(9, 'dreadlocks', 'curls', .35, loose=True)
def _(near):
    def flow(p):
        beside = np.clip(p[:, 0] * 22, -1, 1) + .25 * np.sign(p[:, 0])
        back = np.stack([beside, .55 + 0 * beside, 0 * beside], -1)
        return back + V(0, 1.0, 0) * step(.0, -.05, p[:, 1])[:, None]
    shell = cap(lambda angle, t, p: edge(t, .007), n=46 if near else 24, m=15 if near else 8, uv=(8, 2))
    behind_ears = roots(56, .15, lambda p: (p[:, 2] > 1.80) & ((p[:, 1] > -.050) | (p[:, 2] > 1.925)))
    return merge([shell, locks(behind_ears, flow, .135, .0085, .95, .0095, tip=.68, hang=True, n=9, seed=7, v=4)])


@style(10, 'quiff', 'strands', loose=True)
def _(near):
    def front_half(p):
        return step(.02, -.07, p[..., 1])

    def height(angle, t, p):
        top = above_sides(p)
        sweep = np.stack([0 * angle, -.004 * front_half(p) * top, .017 * front_half(p) * top * step(.05, .40, t)], -1)
        return sweep + (p - CROWN) / .09 * (edge(t, .0034) + .009 * top * step(.05, .5, t))[:, None]
    shell = cap(height, n=84, m=20, uv=(10, 1.6), bay=.0075)

    def row(count, wide, rise, length, thick, high, lift, seed):
        """Swept up and to his left; lower and shorter towards the temples."""
        azimuth = np.linspace(-wide, wide, count)
        side = (azimuth / (wide + 6)) ** 2
        return locks(scalp(azimuth, rise + 5 * side + (rise < 20) * np.degrees(bays(np.radians(azimuth), .070))), lambda p: V(.42, 1, .55), length, thick, .50, high * (1 - .72 * side), lift=lift * (1 - side), tip=.10, n=7, seed=seed, stray=.09, root=.06)
    return merge([shell, row(19, 48, 15.5, .070, .0115, .026, .010, 8), row(15, 52, 30, .082, .0140, .031, .004, 12), row(12, 58, 47, .082, .0150, .027, -.002, 9), row(9, 66, 68, .075, .0155, .018, -.004, 10)])


@style(11, 'curly mohawk', 'curls', .6)
def _(near):
    def height(angle, t, p):
        middle = step(.048, .026, np.abs(p[..., 0]))
        rough = .030 + .010 * lumps(p, 95) + .005 * lumps(p, 180, 5)
        return edge(t, .003) + rough * middle * step(.02, .20, t)
    return cap(height, .9, n=72 if near else 30, m=24 if near else 10, uv=(9, 3.4))


@style(12, 'long', 'strands', loose=True)
def _(near):
    def flow(p):
        down = np.where(p[:, 2] > 1.90, -.1, -1.3)
        return np.stack([np.sign(p[:, 0]) * .5, .55 + 0 * down, down], -1)
    low = lambda angle: rim(angle) - front(angle) + bays(angle, .0060) - .050 * step(1.2, 1.9, np.abs(angle))
    shell = cap(lambda angle, t, p: edge(t, .011 + .004 * step(.2, .6, t)), low=low)
    return merge([shell, locks(roots(60, .1), flow, .100, .0165, .40, .0150, lift=.006, tip=.15, seed=9, stray=.05)])


@style(13, 'slick back', 'strands', loose=True)
def _(near):
    shell = cap(lambda angle, t, p: edge(t, .0034) + .011 * above_sides(p) * step(.03, .4, t), n=84, m=20, uv=(10, 1.6), bay=.0090)
    back = lambda p: V(0, 1, .3) + V(3, 0, 0) * p[:, :1]

    def row(count, wide, rise, length, thick, high, seed):
        azimuth = np.linspace(-wide, wide, count)
        side = (azimuth / (wide + 6)) ** 2
        return locks(scalp(azimuth, rise + 5 * side + (rise < 20) * np.degrees(bays(np.radians(azimuth), .085))), back, length, thick, .42, high * (1 - .60 * side), tip=.15, n=7, seed=seed, stray=.03, even=True, root=.06)
    return merge([shell, row(21, 50, 15.5, .100, .0110, .0125, 10), row(16, 54, 32, .105, .0135, .0150, 12), row(11, 60, 55, .105, .0155, .0150, 11)])


@style(14, 'curls', 'curls', .5, loose=True)
def _(near):
    shell = cap(lambda angle, t, p: edge(t, .006 + .011 * step(.1, .5, t)) + .006 * lumps(p, 110) * step(.1, .4, t), .6)
    flow = lambda p: from_crown(p) + V(.1, -.5, .1)
    return merge([shell, locks(roots(58, .75), flow, .046, .0082, .85, .015, tip=.5, lift=.010, curl=.0052, turns=1.8, n=10, seed=11, v=3)])


def strands(kind, size=256):
    """Tiles of hair, light to dark, all closed at their edges."""
    from scipy.ndimage import gaussian_filter
    rng = np.random.default_rng(8)
    if kind == 'strands':
        def streaks(length, breadth):
            s = gaussian_filter(rng.random((size, size)), (length, breadth), mode='wrap')
            return (s - s.mean()) / s.std()
        tone = .68 + .060 * streaks(40, .9) + .110 * streaks(70, 4.5)
    elif kind == 'curls':
        tone = np.zeros((size, size))
        y, x = np.mgrid[0:size, 0:size]
        for i, (px, py) in enumerate(rng.random((300, 2)) * size):
            dx, dy = (x - px + size / 2) % size - size / 2, (y - py + size / 2) % size - size / 2
            r = np.hypot(dx, dy * 1.25)
            tone = np.maximum(tone, np.exp(-(r / 11) ** 2) * (.62 + .38 * np.cos(r * 1.05 + np.arctan2(dy, dx) + i)))
        tone = .38 + .52 * gaussian_filter(tone, .9, mode='wrap')
    else:
        y, x = np.mgrid[0:size, 0:size] / size
        beside = (x * 6) % 1
        tone = .46 + .46 * np.abs(np.sin(2 * math.pi * (y * 6 + np.abs(beside - .5)))) ** .7 * (1 - .5 * np.abs(beside * 2 - 1) ** 4)
    return np.repeat(np.clip(tone, 0, 1)[..., None], 3, -1)


# ---------------------------------------------------------------- beards: the skin's own loops, raised; their pictures have soft edges
REACH = 26                              # columns on each side of the nose


def near_middle(x, half, soft):
    return step(half + soft, half - soft, np.abs(x))


def moustache(x, y, z, half=.034):
    return round_mouth(x, y, z) * step(1.7735, 1.7785, z + .10 * np.clip(np.abs(x) - .026, 0, 1)) * near_middle(x, half, .0045) * off_lips(x, z)


def on_chin(x, y, z, half):
    throat = step(1.698, 1.714, z + np.clip(y + .08, 0, 1) * -.3)
    return near_middle(x, half, .0055) * step(1.7610, 1.7550, z) * throat * step(-.03, -.05, y)


def full(x, y, z, cheek=0.):
    return beard_area(x, y, z, .0075, cheek)


def goatee(x, y, z):
    return np.maximum(on_chin(x, y, z, .0340), round_mouth(x, y, z, .0375)) * off_lips(x, z)


def strap(x, y, z):
    along_jaw = step(1.741, 1.734, z - .56 * np.clip(np.abs(x) - .012, 0, .05))
    return full(x, y, z) * along_jaw


def sideburns(x, y, z):
    return np.maximum(full(x, y, z, .004) * step(.027, .042, np.abs(x)), moustache(x, y, z))


BEARDS = {                              # id: (name, thickness, where it grows, longer chin, pointed)
    1: ('short beard', .0050, full, .003, 0),
    2: ('goatee', .0048, goatee, .004, .05),
    3: ('long beard', .0095, full, .024, .20),
    4: ('moustache', .0048, lambda x, y, z: moustache(x, y, z, .035), 0, 0),
    5: ('chin strap', .0036, strap, .001, 0),
    6: ('chin beard', .0062, lambda x, y, z: on_chin(x, y, z, .021) * off_lips(x, z), .013, .20),
    7: ('sideburns', .0042, sideburns, 0, 0)}


def beard(h, number, mouth=None):
    """With `mouth` it goes where the jaw goes (heads.parted)."""
    name, thickness, area, longer, pointed = BEARDS[number]
    rows = slice(h.row['throat'] - 2, h.row['lid1'] + 1)
    columns = slice(MID - REACH, MID + REACH + 1)
    across = np.roll(h.P, -1, 1) - np.roll(h.P, 1, 1)
    out = unit(np.cross(across, np.gradient(h.P, axis=0)))
    if out[h.row['brow'], MID, 1] > 0:
        out = -out
    P, out = h.P[rows, columns].copy(), out[rows, columns]
    x, y, z = P[..., 0], P[..., 1], P[..., 2]
    grows = area(x, y, z)
    chin = step(1.757, 1.725, z) * step(.0, -.05, y) * grows
    beside_lips = heads.bell(P, (.0300, -.080, 1.769), (.0150, .03, .0150))          # there it lies flat, or one sees through below it from the side
    P += out * (.0016 + thickness * step(.10, .95, grows) * (1 - .62 * beside_lips) * (1 + .18 * np.sin(x * 700 + z * 200)))[..., None]
    P[..., 2] -= longer * chin * (1 + .10 * np.sin(x * 500))
    P[..., 1] -= longer * .12 * chin
    P[..., 0] *= 1 - pointed * chin
    if mouth:
        P += (heads.parted(h.P, h.row, mouth) - heads.parted(h.P, h.row, heads.CLOSED))[rows, columns]

    def keep(r, c):
        return grows[max(r - 1, 0):r + 3, max(c - 1, 0):c + 3].max() > .04
    uv = np.stack(np.meshgrid(np.linspace(0, 1, P.shape[1]), np.linspace(1, 0, len(P))), -1)
    g = grid(P, uv, loop=False, keep=keep)
    used, t = np.unique(g['t'], return_inverse=True)
    return dict(v=g['v'][used], uv=g['uv'][used], t=t.reshape(-1, 3), tex='beard-%d' % number, name=name)


def beard_picture(h, number, size=(512, 256)):
    """Strands, and in the alpha where the beard grows: soft at its edge, hair by hair."""
    _, _, area, _, _ = BEARDS[number]
    rows = slice(h.row['throat'] - 2, h.row['lid1'] + 1)
    P = h.P[rows, MID - REACH:MID + REACH + 1]
    from scipy.ndimage import map_coordinates
    v = (1 - (np.arange(size[1]) + .5) / size[1]) * (len(P) - 1)
    u = (np.arange(size[0]) + .5) / size[0] * (P.shape[1] - 1)
    at = np.meshgrid(v, u, indexing='ij')
    x, y, z = (map_coordinates(P[..., k], at, order=1) for k in range(3))
    fan = np.arctan2(x, .012 - y) * .095 * (1 + (1.79 - z) * 3)      # hairs spread from the mouth down
    hairs = noise(fan * 1300 + 90, z * 110 + 30) * .6 + noise(fan * 520 + 40, z * 60 + 70) * .4
    grows = area(x, y, z)
    alpha = step(.22, .72, grows + (hairs - .5) * .50 * step(1, .6, grows))
    tone = .52 + .46 * (hairs - .5) + .10 * grows
    return np.concatenate([np.repeat(np.clip(tone, 0, 1)[..., None], 3, -1), alpha[..., None]], -1)


# ---------------------------------------------------------------- glasses
GLASSES = {                             # id: (name, middle, half breadth, half height, how square, frame, how flat it is)
    1: ('goggles', (.0335, 1.8345), .0280, .0205, 2.8, .0023, 1.4),
    2: ('round', (.0335, 1.8340), .0245, .0225, 2.0, .0015, 1.),
    3: ('square', (.0338, 1.8345), .0265, .0190, 4.2, .0025, 1.3),
    4: ('shades', (.0350, 1.8350), .0295, .0200, 2.7, .0020, 1.2)}
GLASS = {1: ((.25, .35, .5), .16), 2: ((.6, .7, .8), .10), 3: ((.6, .7, .8), .10), 4: ((.02, .02, .03), .88)}     # colour, alpha


def tube(C, r, closed=True, m=6, flat=1.):
    """A wire along places."""
    ahead = unit(np.roll(C, -1, 0) - np.roll(C, 1, 0) if closed else np.gradient(C, axis=0))
    up = unit(np.cross(ahead, V(0, -1, .0)))
    out = np.cross(ahead, up)
    a = np.arange(m) / m * 2 * math.pi
    P = C[:, None] + (up[:, None] * np.cos(a)[:, None] + out[:, None] * (np.sin(a) * flat)[:, None]) * r
    if closed:
        P = np.concatenate([P, P[:1]])
    return outward(grid(P))


def bend(x):
    """How far before the face glasses are."""
    return -.1035 + 5.6 * x * x


def outline(middle, wide, high, square, n=28):
    a = np.arange(n) / n * 2 * math.pi

    def rounded(v):
        return np.sign(v) * np.abs(v) ** (2 / square)
    x = middle[0] + wide * rounded(np.cos(a))
    z = middle[1] + high * rounded(np.sin(a)) * np.where(np.sin(a) < 0, 1.06, 1)
    return np.stack([x, bend(x), z], -1)


def temples(number, end):
    """From the frame's end over the ear; goggles have a band round the head."""
    if number == 1:
        return np.array([(end, bend(end), 1.837), (.077, -.045, 1.838), (.0835, .0, 1.842), (.0815, .045, 1.848), (.052, .095, 1.852), (.0, .1125, 1.854)])
    return np.array([(end, bend(end), 1.841), (.0755, -.048, 1.843), (.0785, -.010, 1.845), (.0775, .012, 1.8465), (.0765, .024, 1.838)])


def glasses(number):
    """Frame, lenses, and the lenses' (colour, alpha)."""
    name, middle, wide, high, square, thick, flat = GLASSES[number]
    frame, lenses = [], []
    for side in (1, -1):
        C = outline(middle, wide, high, square) * V(side, 1, 1)
        frame.append(tube(C, thick, flat=flat))
        inside = C * .97 + C.mean(0) * .03
        n = len(C)
        v = np.r_[inside, [inside.mean(0) - V(0, .001, 0)]]
        lenses.append(dict(v=v, uv=v[:, [0, 2]] * 10, t=np.array([(a, (a + 1) % n, n)[::side] for a in range(n)])))
        way = temples(number, middle[0] + wide) * V(side, 1, 1)
        frame.append(tube(way, .0075, False, flat=.22) if number == 1 else tube(way, max(thick, .0016), False, flat=.8))
    gap = middle[0] - wide
    x = np.linspace(-gap - .001, gap + .001, 7)
    bridge = np.stack([x, bend(x) - .002, middle[1] + .004 + .004 * (1 - (x / gap) ** 2)], -1)
    frame.append(tube(bridge, thick * 1.05, False))
    return dict(merge(frame), name=name), merge(lenses), GLASS[number]


def normals(g, v):
    """Of such a piece at its final places; hair is lit as one round mass, so that locks don't look like splinters."""
    n = draw.normals(v, g['t'])
    return draw.unit(n + g['round']) if 'round' in g else n
