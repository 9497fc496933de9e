"""What is painted on a head: skin, lips, brows, lashes, stubble, the shaved scalp; and the eyes.

Everything is painted in linear light, by places in metres on the sculpt and by the rows that run along eyes and lips.
"""
import math

import numpy as np

import body as B
import heads
from body import mix, step
from heads import COLUMNS, EYE, HEAD_V, INNER, MID, OUTER, hairline, noise

SCLERA = (.80, .77, .75)


def bump(d, width):
    return np.exp(-(d / width) ** 2)


# ---------------------------------------------------------------- soft shadows where the face is hollow
def occlusion(h):
    """0 to 1 for every point of the head: how much its neighbours shade it."""
    return B.kept('head-shade', lambda: _occlusion(h.P))


def _occlusion(P):
    f = heads.sculpt()
    out = B.grad(f, P.reshape(-1, 3)).reshape(P.shape)
    shade = 0
    for reach, weight in ((.004, .30), (.009, .35), (.018, .30), (.034, .25)):
        free = f(P + out * reach) / reach
        shade = shade + weight * np.clip(1 - free, 0, 1)
    return np.clip(shade, 0, 1)


# ---------------------------------------------------------------- the face
class Canvas:
    """Every texel of the head's part of the skin picture: its place, its row and column."""

    def __init__(self, h, size):
        height = round(size * HEAD_V)
        rows = len(h.P)
        self.row = (1 - (np.arange(height) + .5) / height) * (rows - 1)
        self.column = (np.arange(size) + .5) / size * COLUMNS
        r = np.minimum(self.row.astype(int), rows - 2)
        c = self.column.astype(int)
        v, u = (self.row - r)[:, None, None], (self.column - c)[None, :, None]

        def spread(A):
            """Values of the head's points over the texels between them."""
            def at(i, j):
                return A[i][:, j % COLUMNS]
            low = at(r, c) * (1 - u) + at(r, c + 1) * u
            high = at(r + 1, c) * (1 - u) + at(r + 1, c + 1) * u
            return low * (1 - v) + high * v

        p = spread(h.P)
        self.x, self.y, self.z = p[..., 0], p[..., 1], p[..., 2]
        self.a = np.abs(self.x)
        self.shade = spread(occlusion(h)[..., None])[..., 0]
        self.row = self.row[:, None] + 0 * self.x
        self.from_nose = np.abs(self.column - MID)[None] + 0 * self.x
        self.front = step(-.03, -.06, self.y)
        self.lines = h.row

    def spot(self, x, z, width, height):
        """A soft spot on both sides of the face."""
        return bump(self.a - x, width) * bump(self.z - z, height) * self.front


def paint_head(h, F, size=1024):
    """Linear colours of the head's share of the skin texture."""
    on = Canvas(h, size)
    skin, hair = np.array(F['skin']), np.array(F['hair'])
    colour = paint_skin(on, F, skin)
    colour = paint_scalp(on, F, colour, skin, hair)
    colour = paint_lips(on, F, colour, skin)
    colour = paint_lids(on, F, colour, skin, hair)
    colour = paint_brows(on, F, colour, skin, hair)
    return np.clip(colour, 0, 1)


def paint_skin(on, F, skin):
    x, y, z, a = on.x, on.y, on.z, on.a
    blush = np.minimum(skin * [1.16, .74, .66], 1)
    shadow = skin * [.58, .36, .31]
    light = np.minimum(skin * [1.14, 1.12, 1.06] + .006, 1)
    colour = np.ones(on.x.shape + (3,)) * skin
    colour *= (1 + (noise(x * 900, z * 900) - .5) * .035)[..., None]

    colour = mix(colour, light, .55 * on.spot(0, 1.885, .036, .016) + .40 * on.spot(.036, 1.815, .014, .006) + .35 * on.spot(0, 1.828, .004, .016))
    colour = mix(colour, blush, .60 * on.spot(.044, 1.801, .017, .013) + .50 * on.spot(0, 1.801, .013, .010) + .25 * on.spot(0, 1.736, .018, .010))
    colour = mix(colour, shadow, np.clip(on.shade * 1.15 - .10, 0, .80) * step(1.705, 1.735, z))
    colour = mix(colour, shadow, .72 * bump(z + np.clip(y + .07, 0, 1) * -.45 - 1.709, .019) * step(.02, -.03, y))          # below the jaw
    colour = mix(colour, shadow, .40 * on.spot(.0165, 1.8440, .006, .009) + .22 * on.spot(EYE[0], 1.8520, .020, .005))   # where the eyes lie deep
    colour = mix(colour, shadow * .30, .90 * on.spot(.0072, 1.7912, .0040, .0022) * step(-.0900, -.0930, y))             # nostrils
    for height in (1.879, 1.888):
        wave = z - height - .0015 * np.sin(a * 70)
        colour = mix(colour, shadow, .14 * F.get('lines', 0) * bump(wave, .0010) * step(.040, .022, a) * on.front)
    if F.get('freckles'):
        colour = mix(colour, skin * [.76, .50, .38], F['freckles'] * freckles(on))
    return colour


def freckles(on):
    u, v = on.x * 300 + 31.3, on.z * 300 + on.y * 110 + 9.1
    i, j = np.floor(u).astype(int), np.floor(v).astype(int)
    chance = heads.NOISE
    du = u - i - .25 - .5 * chance[i % 256, j % 256]
    dv = v - j - .25 - .5 * chance[j % 256, i % 256]
    dot = step(.34, .14, np.hypot(du, dv)) * step(.35, .6, chance[(i * 7) % 256, (j * 3) % 256])
    return dot * (on.spot(.030, 1.804, .024, .011) + on.spot(0, 1.815, .012, .018))


def paint_scalp(on, F, colour, skin, hair):
    """Shaved hair and stubble: soft shadows of the hair's colour."""
    x, y, z = on.x, on.y, on.z
    ear = step(.8, 1.2, np.hypot((y - .014) / .024, (z - 1.826) / .036))
    grain = .82 + .36 * noise(x * 1700 + y * 1300, z * 1700)
    ragged = hairline(x, y, z) + (noise(x * 420, z * 420) - .5) * .004
    scalp = step(-.006, .008, ragged) * ear * F.get('shaved', .72) * (.80 + .20 * step(1.815, 1.893, z))
    colour = mix(colour, hair * .75 + skin * .18, np.clip(scalp * grain, 0, .95))
    stubble = F.get('stubble', 0) * beard_area(x, y, z, .016) * ear * .72
    return mix(colour, hair * .65 + skin * .30, np.clip(stubble * grain, 0, 1))


def beard_area(x, y, z, soft=.008, cheek=0.):
    """Where a full beard grows."""
    a = np.abs(x)
    edge = 1.7575 + .030 * step(.030, .064, a) + .040 * step(-.045, -.002, y) + cheek
    throat = step(1.700, 1.716, z + np.clip(y + .08, 0, 1) * -.30)
    jaw = step(edge + soft, edge - soft, z) * throat * step(.020, -.002, y)
    return np.maximum(jaw, round_mouth(x, y, z)) * off_lips(x, z)


def round_mouth(x, y, z, wide=.0400, above=1.7905):
    """Moustache and what joins it to the chin."""
    ring = step(1.20, .85, (x / wide) ** 2 + ((z - 1.7660) / (above - 1.7660)) ** 4)
    return ring * step(-.055, -.068, y) * (1 - .35 * bump(x, .0022) * step(1.779, 1.784, z))


def off_lips(x, z):
    """0 on the lips, whose outline the head's rows follow."""
    lip = np.clip(1 - (x / .0290) ** 2, 0, 1)
    low, high = 1.7685 - .0125 * lip ** .5, 1.7718 + .0064 * lip ** .6
    soft = .0012
    return 1 - step(low - soft, low + soft, z) * step(high + soft, high - soft, z) * step(.0300, .0280, np.abs(x))


def paint_lips(on, F, colour, skin):
    low, high = on.lines['lip0'], on.lines['lip1']
    middle = on.lines['mouth0'] + .5
    area = step(low - .7, low + .5, on.row) * step(high + .6, high - .5, on.row) * step(.0285, .0235, on.a) * on.front
    lip = np.array(F.get('lip', skin * [1.02, .60, .56] + [.020, .002, .004]))
    upper = step(middle - .3, middle + .6, on.row)
    paint = lip * (1 - .24 * upper)[..., None]
    gleam = bump(on.row - (low + middle) / 2 - .2, .9) * bump(on.x, .013)
    paint = mix(paint, np.minimum(lip * 1.45 + .05, 1), .42 * gleam)
    colour = mix(colour, paint, area * .82)
    slit = bump(on.row - middle, .62) * step(.0300, .0240, on.a) * on.front
    return mix(colour, skin * [.20, .085, .075], slit * .88)


def paint_lids(on, F, colour, skin, hair):
    """Lashes, the lower lid and the fold above follow the rows of the eye."""
    line = on.lines
    across = np.clip((on.from_nose - INNER) / (OUTER - INNER), 0, 1)
    eye = step(INNER - .6, INNER + .4, on.from_nose) * step(OUTER + 1.3, OUTER - .2, on.from_nose)
    lash = step(line['rim1'] - .9, line['rim1'] - .5, on.row) * step(line['lid1'] + .42 + .22 * across, line['lid1'] + .12 + .15 * across, on.row)
    lower = step(line['lid0'] - .8, line['lid0'] - .1, on.row) * step(line['rim0'] + .9, line['rim0'] + .5, on.row)
    fold = bump(on.row - line['lid1'] - 1.5 - .2 * np.sin(across * math.pi), .50)
    colour = mix(colour, skin * [.50, .30, .26], eye * fold * F.get('crease', .70))
    colour = mix(colour, skin * [.70, .38, .34], eye * lower * (.45 + .35 * across))
    return mix(colour, hair * .15 + [.008, .005, .004], eye * lash * .98)


def paint_brows(on, F, colour, skin, hair):
    """One bold stroke on each side, made of hairs at its edge."""
    thick, arch, high = F.get('bt', 1), F.get('ba', 1), F.get('bz', 0)
    a, z = on.a, on.z
    middle = 1.8610 + high * .0010 + arch * (.0044 * step(.012, .038, a) - .0070 * step(.040, .060, a))
    half = thick * (.0044 + .0008 * step(.010, .022, a) - .0036 * step(.034, .060, a))
    u = (z - middle) / half
    slant = 1.30 - 1.0 * step(.012, .045, a)
    along = (a - .03) * np.cos(slant) + (z - middle) * np.sin(slant)
    beside = (a - .03) * np.sin(slant) - (z - middle) * np.cos(slant)
    hairs = noise(beside * 1500 + 60, along * 200 + 40)
    stroke = step(1.20, .70, np.abs(u) + (hairs - .5) * .55) * step(.0085, .0145, a + (hairs - .5) * .004) * step(.0610, .0530, a) * on.front
    return mix(colour, hair * .80 + skin * .05, np.clip(stroke * (.78 + .30 * hairs), 0, .96))


# ---------------------------------------------------------------- eyes
def paint_eye(color, size=256):
    """What an eyeball shows from the front: white, iris, pupil and the light that makes it live."""
    y, x = (np.mgrid[0:size, 0:size] + .5) / size * 2 - 1
    r, around = np.hypot(x, y), np.arctan2(y, x)
    colour = np.array(color)
    iris = .345

    picture = np.ones((size, size, 3)) * SCLERA
    picture = mix(picture, [.62, .42, .38], step(.42, .95, np.abs(x)) * .60)
    rays = .88 + .24 * np.sin(around * 21 + np.sin(around * 7) * 2) * step(.12, .30, r)
    glow = 1.25 + .95 * step(-.15, .30, y)                  # light falls in from above and shines below
    ring = np.clip(colour * 1.5 * (rays * glow)[..., None] + .012, 0, 1)
    picture = mix(picture, colour * .22, step(iris + .020, iris - .015, r))
    picture = mix(picture, ring, step(iris - .020, iris - .085, r))
    picture = mix(picture, [.006, .004, .004], step(.175, .145, r))
    picture = picture * (1 - .55 * step(-.10, -.42, y))[..., None]                      # the upper lid's shadow
    picture = mix(picture, [1, 1, 1], step(.088, .058, np.hypot(x + .115, y + .125)))   # a lamp, and its reflection below
    picture = mix(picture, [1, 1, 1], .45 * step(.050, .020, np.hypot(x - .125, y - .150)))
    return np.clip(picture, 0, 1) ** (1 / 2.2)
