"""Draws the textures of both courts: floor, emblem, boards. Needs numpy, ImageMagick (for lettering) and Bebas Neue.

All measures are in court units (1.7 a metre); the floor picture covers FLOOR units, x to the right, y away from the viewer.
"""
import os
import subprocess
import numpy as np

FONT = "/usr/share/fonts/opentype/bebas-neue/BebasNeue-Bold.otf"

HOOP_X, RIM_Y, RIM_R = 21.7, 5.2, 0.4
HALF_L, HALF_W = 24.35, 12.95
LANE, FREE_THROW, THREE, CORNER = 4.15, 7.1, 12.3, 11.4
CIRCLE, LINE = 3.1, 0.1
FLOOR = (57.0, 33.0)

CLUB = (0.012, 0.050, 0.300)       # linear; lanes, apron, pads
CLUB_DARK = (0.004, 0.013, 0.065)
ACCENT = (1.0, 0.27, 0.03)
WHITE = (0.82, 0.82, 0.80)


def lettering(text, height):
    """Coverage of a line of big condensed letters, 0 to 1."""
    raw = subprocess.run(["convert", "-background", "black", "-fill", "white", "-font", FONT,
                          "-pointsize", str(int(height * 1.35)), "label:" + text, "-trim", "+repage",
                          "-resize", "x%d" % height, "-depth", "8", "pgm:-"], check=True, capture_output=True).stdout
    head = raw.split(b"\n", 3)
    w, h = (int(v) for v in head[1].split())
    return np.frombuffer(raw[-w * h:], np.uint8).reshape(h, w).astype(np.float32) / 255


class Sheet:
    """A picture in court units on which shapes are painted by their distance fields."""

    def __init__(self, size, width, base=(0, 0, 0)):
        self.scale = width / size[0]
        self.w, self.h = width, int(round(size[1] * self.scale))
        x = (np.arange(self.w, dtype=np.float32) + 0.5) / self.scale - size[0] / 2
        y = size[1] / 2 - (np.arange(self.h, dtype=np.float32) + 0.5) / self.scale
        self.x, self.y = x[None, :], y[:, None]
        self.size = size
        self.rgb = np.empty((self.h, self.w, 3), np.float32)
        self.rgb[:] = base

    def paint(self, cover, colour, alpha=1.0):
        a = (cover * alpha)[..., None]
        self.rgb += (np.asarray(colour, np.float32) - self.rgb) * a

    def inside(self, distance):
        """Coverage of the area where the signed distance is negative, one pixel soft."""
        return np.clip(0.5 - distance * self.scale, 0, 1)

    def box(self, x0, x1, y0, y1):
        return np.maximum(np.maximum(x0 - self.x, self.x - x1), np.maximum(y0 - self.y, self.y - y1))

    def disc(self, cx, cy, r):
        return np.hypot(self.x - cx, self.y - cy) - r

    def outline(self, distance, width=LINE):
        return self.inside(np.abs(distance) - width / 2)

    def write(self, text, cx, cy, height, colour, alpha=1.0, turn=0):
        m = np.rot90(lettering(text, int(height * self.scale)), turn)
        px = int((cx + self.size[0] / 2) * self.scale - m.shape[1] / 2)
        py = int((self.size[1] / 2 - cy) * self.scale - m.shape[0] / 2)
        cover = np.zeros((self.h, self.w), np.float32)
        y0, x0 = max(py, 0), max(px, 0)
        part = m[y0 - py:self.h - py, x0 - px:self.w - px]
        cover[y0:y0 + part.shape[0], x0:x0 + part.shape[1]] = part
        self.paint(cover, colour, alpha)


def emblem(s, cx, cy, r, club=CLUB, dark=CLUB_DARK):
    """A ball on its way over a rim, in a ring: the default emblem. r is its radius."""
    d = np.hypot(s.x - cx, s.y - cy)
    s.paint(s.inside(d - r), dark)
    s.paint(s.inside(np.abs(d - r * 0.95) - r * 0.03), WHITE)
    s.paint(s.inside(d - r * 0.86), club)
    # three speed lines that swing up to the ball
    for k, (rr, w) in enumerate(((0.98, 0.055), (0.80, 0.07), (0.62, 0.055))):
        arc = np.abs(np.hypot(s.x - (cx + r * 0.62), s.y - (cy - r * 0.62)) - r * rr * 1.18) - r * w
        keep = np.maximum(np.maximum(arc, s.x - cx - r * 0.1), np.maximum(d - r * 0.80, (s.y - cy) - r * (0.42 - k * 0.12)))
        s.paint(s.inside(keep), ACCENT if k == 1 else WHITE, 1.0)
    bx, by, br = cx + r * 0.14, cy + r * 0.26, r * 0.44
    b = np.hypot(s.x - bx, s.y - by)
    s.paint(s.inside(b - br * 1.12), club)
    s.paint(s.inside(b - br), ACCENT)
    seams = np.minimum(np.abs((s.x - bx) + 0.35 * (s.y - by)), np.abs((s.y - by) - 0.35 * (s.x - bx)))
    for side in (-1, 1):
        seams = np.minimum(seams, np.abs(np.hypot(s.x - (bx + side * br * 1.25), s.y - (by + side * br * 0.45)) - br * 0.85))
    s.paint(s.inside(np.maximum(seams - br * 0.035, b - br)), dark)


def wood(s, rng, tone=(0.53, 0.295, 0.130)):
    """Maple strips along x: a tone for each strip, long grain, thin dark joints."""
    h, w = s.h, s.w
    strip = 0.165
    along = (s.y + 50) / strip
    row = np.floor(along).astype(int)
    rows = row.max() + 1
    length = rng.uniform(2.2, 4.4, rows).astype(np.float32)
    start = rng.uniform(0, 9, rows).astype(np.float32)
    at = (s.x + 60 + start[row]) / length[row]
    piece = np.floor(at).astype(np.int64)
    hashed = ((row.astype(np.int64) * 7919 + piece * 104729) * 2654435761 % 4294967296) / 4294967296.0
    hashed = hashed.astype(np.float32)
    grain = np.zeros((h, w), np.float32)
    for cells, amount in ((w // 160, 0.4), (w // 40, 0.35), (w // 14, 0.30)):
        n = rng.standard_normal((h, cells + 2)).astype(np.float32)
        u = np.linspace(0, cells, w, dtype=np.float32)
        i = u.astype(int)
        f = u - i
        grain += amount * (n[:, i] * (1 - f) + n[:, i + 1] * f)
    dark = np.clip((hashed * 5.77 % 1 - 0.86) * 7, 0, 1)                # now and then a strip of heartwood
    light = 1 + (hashed - 0.5) * 0.26 - dark * 0.13 + grain * 0.050
    ends = np.clip(1 - np.minimum(at % 1, 1 - at % 1) * length[row] * s.scale, 0, 1)
    edges = np.clip(1.15 - np.minimum(along % 1, 1 - along % 1) * strip * s.scale, 0, 1)
    light = light * (1 - 0.26 * ends) * (1 - 0.10 * edges)
    red = (hashed * 7.13 % 1 - 0.5) * 0.10 + dark * 0.05
    s.rgb[:] = np.asarray(tone, np.float32)
    s.rgb *= light[..., None]
    s.rgb[..., 0] *= 1 + red * 0.4
    s.rgb[..., 2] *= 1 - red
    return light


def lines(s, colour, width=LINE):
    hx = np.abs(s.x) - HOOP_X                       # both halves at once
    ay = np.abs(s.y)
    court = np.maximum(np.abs(s.x) - HALF_L, ay - HALF_W)
    cover = s.outline(court - width / 2, width * 1.3)
    inner = s.inside(court)
    marks = s.outline(np.abs(s.x) + 0 * s.y, width)
    marks = np.maximum(marks, s.outline(s.disc(0, 0, CIRCLE), width))
    lane = np.maximum(ay - LANE, (HOOP_X - FREE_THROW) - np.abs(s.x))
    marks = np.maximum(marks, s.outline(lane, width))
    ft = np.hypot(np.abs(s.x) - (HOOP_X - FREE_THROW), s.y) - CIRCLE
    dash = (np.arctan2(s.y, np.abs(s.x) - (HOOP_X - FREE_THROW)) * CIRCLE / 0.62 % 1 < 0.55) | (np.abs(s.x) < HOOP_X - FREE_THROW)
    marks = np.maximum(marks, s.outline(ft, width) * dash)
    marks = np.maximum(marks, s.outline(three_point(s), width))
    marks = np.maximum(marks, s.outline(np.hypot(hx, s.y) - 2.07, width) * (hx < 0))
    for k, at in enumerate((3.6, 5.05, 6.5, 7.95)):  # places along the lane for free throws
        tick = np.maximum(np.abs(np.abs(s.x) - (HALF_L - at)) - (0.05 if k else 0.2), np.abs(ay - LANE - 0.2) - 0.2)
        marks = np.maximum(marks, s.inside(tick))
    s.paint(np.maximum(cover, marks * inner), colour)


def three_point(s):
    """Signed distance (near enough) to the area inside the three-point line of either half."""
    hx = np.abs(s.x) - HOOP_X
    ay = np.abs(s.y) + 0 * s.x
    reach = -np.sqrt(THREE ** 2 - CORNER ** 2)
    return np.where(hx > reach, ay - CORNER, np.hypot(hx, s.y) - THREE)


def stamp(s, picture, cx, cy, size):
    """Lays a drawing with clear edges on the sheet."""
    from PIL import Image
    n = int(size * s.scale)
    a = np.asarray(Image.open(picture).convert("RGBA").resize((n, n), 1)).astype(np.float32) / 255
    x, y = int((cx + s.size[0] / 2) * s.scale - n / 2), int((s.size[1] / 2 - cy) * s.scale - n / 2)
    part = s.rgb[y:y + n, x:x + n]
    part += (a[..., :3] ** 2.2 * 0.86 - part) * a[..., 3:]


def official_floor(width=4096, club=CLUB, dark=CLUB_DARK, picture=None, lanes=None):
    """A club's floor has the club's emblem in the middle. Beyond the far sideline, between bench and corner, no camera cuts a word:
    there the game writes the club's name (game/match/HallWords.h), and the league's floor has its own."""
    rng = np.random.default_rng(7)
    s = Sheet(FLOOR, width)
    light = wood(s, rng)
    court = np.maximum(np.abs(s.x) - HALF_L, np.abs(s.y) - HALF_W)
    # a darker stain inside the three-point line, as on many a club's floor
    stain = s.inside(np.maximum(three_point(s), court))
    s.rgb *= 1 - stain[..., None] * np.asarray((0.20, 0.27, 0.33), np.float32)
    lane = np.maximum(np.abs(s.y) - LANE, (HOOP_X - FREE_THROW) - np.abs(s.x))
    grainy = (0.85 + 0.15 * light)[..., None]
    s.paint(s.inside(np.maximum(lane, court)), club if lanes is None else lanes)
    s.paint(s.inside(-court), club)
    s.paint(s.inside(-(court - 2.9)), dark)
    for side in (-1, 1):
        s.write("RIMWARD", side * 13.2, -14.45, 1.5, WHITE, 0.92)
        if not picture:
            s.write("RIMWARD", side * 19.9, 14.3, 1.25, WHITE, 0.92)
    s.rgb *= np.where(s.inside(np.maximum(-court, -1e9))[..., None] > 0.5, grainy, 1)
    lines(s, WHITE)
    if picture:
        s.paint(s.inside(s.disc(0, 0, 3.9)), WHITE, 0.92)
        s.paint(s.inside(s.disc(0, 0, 3.75)), club)
        stamp(s, picture, 0, 0, 6.6)
    else:
        emblem(s, 0, 0, 4.3, club, dark)
    return s.rgb


def street_floor(width=4096):
    rng = np.random.default_rng(11)
    s = Sheet(FLOOR, width, (0.060, 0.062, 0.070))
    court = np.maximum(np.abs(s.x) - HALF_L, np.abs(s.y) - HALF_W)
    s.paint(s.inside(court), (0.030, 0.135, 0.165))
    s.paint(s.inside(np.maximum(three_point(s), court)), (0.40, 0.085, 0.035))
    lane = np.maximum(np.abs(s.y) - LANE, (HOOP_X - FREE_THROW) - np.abs(s.x))
    s.paint(s.inside(np.maximum(lane, court)), (0.55, 0.26, 0.035))
    s.paint(s.inside(s.disc(0, 0, CIRCLE)), (0.55, 0.26, 0.035))
    lines(s, (0.72, 0.72, 0.68), 0.13)
    worn = np.zeros((s.h, s.w), np.float32)
    for cell, amount in ((640, 0.35), (210, 0.35), (70, 0.25), (22, 0.2)):
        worn += amount * smooth_noise(rng, s.h, s.w, round(cell * s.w / 2048))
    grit = rng.standard_normal((s.h, s.w)).astype(np.float32)
    s.rgb *= np.clip(1 + worn * 0.22 + grit * 0.10, 0.3, 2)[..., None]
    bare = np.clip((worn - 0.80) * 5 + grit * 0.55, 0, 0.6)      # paint comes off in crumbs, not in clouds
    s.paint(bare, (0.085, 0.085, 0.09))
    s.rgb *= 1 - 0.55 * cracks(rng, s)[..., None]
    return s.rgb


def cracks(rng, s):
    """They run on in one direction with many small kinks, split now and then, and end where they get too fine."""
    from PIL import Image, ImageDraw
    sheet = Image.new("L", (2 * s.w, 2 * s.h))
    pen = ImageDraw.Draw(sheet)

    def run(x, y, way, steps):
        for left in range(steps, 0, -1):
            a, step = way + rng.normal(0, 0.5), rng.uniform(0.08, 0.22) * 2 * s.scale
            to = x + np.cos(a) * step, y + np.sin(a) * step
            pen.line([(x, y), to], fill=int(255 * min(left / 12, 1)), width=2)
            x, y = to
            way += rng.normal(0, 0.03)
            if left > 14 and rng.random() < 0.05:
                run(x, y, way + rng.choice((-1, 1)) * rng.uniform(0.5, 1.1), left // 3)

    for _ in range(11):
        run(rng.uniform(0, 2 * s.w), rng.uniform(0, 2 * s.h), rng.uniform(0, 6.3), rng.integers(18, 60))
    return np.asarray(sheet.resize((s.w, s.h), Image.BOX), np.float32) / 255


def smooth_noise(rng, h, w, cell):
    gy, gx = h // cell + 2, w // cell + 2
    n = rng.standard_normal((gy, gx)).astype(np.float32)
    v, u = np.arange(h) / cell, np.arange(w) / cell
    i, j = v.astype(int), u.astype(int)
    f, g = (v - i).astype(np.float32), (u - j).astype(np.float32)
    f, g = f * f * (3 - 2 * f), g * g * (3 - 2 * g)
    top = n[i][:, j] * (1 - g) + n[i][:, j + 1] * g
    low = n[i + 1][:, j] * (1 - g) + n[i + 1][:, j + 1] * g
    return top * (1 - f[:, None]) + low * f[:, None]


def board(kind, width=2048, height=128):
    """One stretch of glowing board, as linear light."""
    s = Sheet((width / height, 1.0), width)
    u = s.x + 0 * s.y
    if kind == "lounge":                             # lit boxes behind glass: lamps, a back wall, guests as silhouettes
        rng = np.random.default_rng(2)
        up = s.y + 0.5
        s.rgb[:] = (0.30, 0.115, 0.035)
        s.rgb *= (0.25 + 0.9 * up ** 1.5)[..., None] + 0 * u[..., None]
        for x in np.arange(-u.max(), u.max(), 0.75):
            s.paint(np.exp(-np.hypot((u - x) * 1.2, (s.y - 0.36)) ** 2 / 0.012), (1.0, 0.62, 0.30), 0.9)
        for x in np.arange(-u.max(), u.max(), 0.21):
            x += rng.normal(0, 0.06)
            tall = rng.uniform(-0.16, 0.06)
            s.paint(s.inside(np.minimum(np.hypot(u - x, s.y - tall) - 0.055, np.maximum(np.abs(u - x) - 0.085, s.y - tall + 0.07))), (0.012, 0.010, 0.014))
        s.paint((u % 1.5 < 0.05).astype(np.float32), (0.006, 0.008, 0.02))
        return s.rgb
    if kind == "name":
        s.rgb[:] = (0.010, 0.035, 0.26)
        slant = (u + s.y * 0.6) / 4 % 1
        s.paint(((slant < 0.10) | ((slant > 0.14) & (slant < 0.17))).astype(np.float32), (1.0, 0.25, 0.02))
        plain = ((u // 4) % 2 == 0)[..., None]
        run = (((u - np.abs(s.y) * 0.9) % 0.8 < 0.3) & (u % 4 > 0.75))[..., None]
        s.rgb[:] = np.where(plain & run, (0.02, 0.13, 0.75), s.rgb)
        for k in (-1, 1):
            s.write("RIMWARD", k * 4 + 2.25, 0, 0.62, (1, 1, 1))
    elif kind == "warm":
        s.rgb[:] = (0.95, 0.22, 0.02)
        slant = (u - s.y * 0.6) / 4 % 1
        s.paint((slant < 0.07).astype(np.float32), (1, 0.75, 0.4))
        for k in range(-2, 2):
            s.write("RIMWARD", k * 4 + 2.1, 0, 0.62, (1, 0.97, 0.9))
    else:                                            # arrows that run towards the hoop
        s.rgb[:] = (0.006, 0.02, 0.15)
        run = (u - np.abs(s.y) * 0.9) % 1
        s.paint((run < 0.42).astype(np.float32), (0.03, 0.28, 1.0), 0.9)
        s.paint(((run < 0.42) & (u // 1 % 4 == 0)).astype(np.float32), (1.0, 0.30, 0.03))
    dots = 0.82 + 0.18 * (np.sin(np.arange(s.h) * np.pi / 2) ** 2)[:, None, None]
    return s.rgb * dots


def club_board(deep, second, picture, width=1536, height=96):
    """The boards round the hall of one club: its crest twice, and arrows that run in its colours. Beside the first crest the game writes
    the club's name."""
    s = Sheet((width / height, 1.0), width)
    at = (s.x + 0 * s.y) % 8 - 4                            # from the middle of a word; there are two
    ground = np.minimum(deep, 0.35)
    s.rgb[:] = ground * (0.42 + 0.5 * np.abs(s.y))[..., None]
    arrows = ((at - np.abs(s.y) * 0.8) % 0.5 < 0.2) & (np.abs(at) > 2.45)
    s.paint(arrows.astype(np.float32), ground * 1.9 + 0.035)
    slant = np.abs(at - s.y * 0.5)
    s.paint(((slant > 2.14) & (slant < 2.32)).astype(np.float32), second)
    s.paint(((slant > 2.40) & (slant < 2.46)).astype(np.float32), second)
    s.write("RIMWARD", 4.45, 0, 0.60, (1, 1, 1))
    for middle in (-4, 4):
        stamp(s, picture, middle - 1.45, 0, 0.90)
    return s.rgb * (0.84 + 0.16 * (np.arange(s.h) % 2))[:, None, None]


def facade(seed, wall, lit=0.42, width=1024, pane_colour=(0.035, 0.035, 0.085)):
    """Sixteen floors of sixteen windows: the wall, dark panes full of sky, lit rooms. At dusk it is light, by day paint."""
    rng = np.random.default_rng(seed)
    s = Sheet((16, 16), width)
    u, v = (s.x + 8) + 0 * s.y, (s.y + 8) + 0 * s.x
    s.rgb[:] = np.asarray(wall, np.float32)
    course = ((v * 12 % 1) < 0.16) | (((u * 6 + (v * 12 // 1 % 2) * 0.5) % 1) < 0.08)
    s.rgb *= (1 - 0.22 * course + 0.10 * smooth_noise(rng, s.h, s.w, 40))[..., None]
    i, j = np.clip(u.astype(int), 0, 15), np.clip(v.astype(int), 0, 15)
    fu, fv = u % 1, v % 1
    pane = (np.abs(fu - 0.5) < 0.26) & (np.abs(fv - 0.52) < 0.33)
    ledge = (np.abs(fu - 0.5) < 0.32) & (np.abs(fv - 0.15) < 0.035)
    s.paint(ledge.astype(np.float32), np.minimum(np.asarray(wall) * 2.2, 0.7))
    on = rng.random((16, 16)) < lit
    tint = np.where(rng.random((16, 16, 1)) < 0.8, (1.0, 0.50, 0.17), (0.55, 0.68, 0.95)) * rng.uniform(0.25, 1.0, (16, 16, 1))
    dark = np.array(pane_colour)
    inside = np.where(on[j, i][..., None], tint[j, i] * (0.55 + 0.6 * fv[..., None]), dark * (0.6 + fv[..., None]))
    blind = (fv > (0.85 - 0.5 * rng.random((16, 16)))[j, i]) & (rng.random((16, 16)) < 0.4)[j, i]
    inside = inside * np.where(blind, 0.55, 1.0)[..., None]
    s.rgb[:] = np.where(pane[..., None], inside, s.rgb)
    frame = pane & ((np.abs(fu - 0.5) < 0.018) | (np.abs(fv - 0.58) < 0.014))
    s.rgb[frame] = np.asarray(wall) * 0.5
    return s.rgb


def dusk(width=1024):
    """The evening sky: ember at the roofs, violet, then night; thin clouds lit from below."""
    rng = np.random.default_rng(4)
    s = Sheet((2, 1), width)
    up = (0.5 - s.y) * 0 + (s.y + 0.5) + 0 * s.x
    stops = np.array([0, 0.10, 0.24, 0.42, 0.68, 1.0])
    tones = np.array([(1.0, 0.40, 0.13), (0.95, 0.33, 0.14), (0.62, 0.20, 0.20), (0.22, 0.11, 0.26), (0.05, 0.055, 0.18), (0.010, 0.020, 0.085)])
    for k in range(3):
        s.rgb[..., k] = np.interp(up, stops, tones[:, k])
    cloud = smooth_noise(rng, s.h * 6, s.w, 130)[::6] * 0.55 + smooth_noise(rng, s.h * 7, s.w, 60)[::7] * 0.35 + smooth_noise(rng, s.h * 5, s.w, 22)[::5] * 0.2
    cover = np.clip(cloud * 1.3 - 0.10, 0, 1) * np.clip(1.15 - up, 0, 1)
    s.rgb += cover[..., None] * (np.array((0.75, 0.22, 0.16)) * np.clip(1.1 - up * 1.2, 0.06, 1)[..., None] - s.rgb * 0.35)
    return s.rgb


def noon(width=2048):
    """A clear sky at midday, paler towards the roofs, with a few heaps of white cloud that are grey below."""
    rng = np.random.default_rng(12)
    sheet = Sheet((2, 1), width)
    height = sheet.y + 0.5 + 0 * sheet.x
    stops = (0, 0.15, 0.45, 1.0)
    tones = np.array([(0.46, 0.68, 0.90), (0.27, 0.52, 0.86), (0.095, 0.30, 0.74), (0.030, 0.135, 0.50)])
    for channel in range(3):
        sheet.rgb[..., channel] = np.interp(height, stops, tones[:, channel])
    for _ in range(11):
        middle, foot, length = rng.uniform(-1, 1), rng.uniform(-0.42, 0.30), rng.uniform(0.10, 0.26)
        cover = np.zeros((sheet.h, sheet.w), np.float32)
        bright = np.zeros_like(cover)
        for _ in range(60):
            along = rng.uniform(-0.85, 0.85)
            radius = length * rng.uniform(0.16, 0.34) * (1 - 0.7 * abs(along))
            x, y = middle + along * length, foot + radius * rng.uniform(0.2, 1.7)
            away = np.hypot(sheet.x - x, (sheet.y - y) * 1.25) / radius
            puff = np.clip((1.0 - away) * 1.7, 0, 1)
            light = np.clip(0.74 + 0.42 * (sheet.y - y + (x - sheet.x) * 0.5) / radius, 0.5, 1.0)
            bright += (light - bright) * puff
            cover = np.maximum(cover, puff)
        cover *= np.clip((sheet.y - foot) / (0.10 * length) + 0.3, 0, 1)
        sheet.paint(cover, (0, 0, 0), 0.96)
        sheet.rgb += (cover * 0.96 * bright)[..., None] * np.array((0.95, 0.97, 1.0))
    return sheet.rgb


def mural(width=2048):
    """Painted wall behind the fence."""
    rng = np.random.default_rng(9)
    s = Sheet((32, 4), width)
    s.rgb[:] = (0.055, 0.06, 0.10)
    for k, (tone, at) in enumerate((((0.50, 0.10, 0.03), -11), ((0.03, 0.22, 0.26), -4), ((0.60, 0.28, 0.03), 3.5), ((0.22, 0.05, 0.20), 10.5))):
        wave = np.sin(s.x * 0.8 + k) * 0.5 + s.y * 1.1
        s.paint(s.inside(np.abs(s.x - at + wave) - 2.6), tone)
        s.paint(s.inside(np.abs(np.abs(s.x - at + wave) - 2.9) - 0.10), (0.7, 0.66, 0.58))
    for cx in (-12.5, 11.5):
        s.paint(s.inside(s.disc(cx, 0.1, 1.45)), ACCENT, 0.9)
        s.paint(s.outline(s.disc(cx, 0.1, 1.45), 0.12), (0.02, 0.02, 0.03))
        for d in (np.abs(s.x - cx) + 0 * s.y, np.abs(s.y - 0.1) + 0 * s.x, np.abs(s.disc(cx - 2.1, 0.1, 1.5)), np.abs(s.disc(cx + 2.1, 0.1, 1.5))):
            s.paint(s.inside(np.maximum(d - 0.05, s.disc(cx, 0.1, 1.45))), (0.02, 0.02, 0.03))
    s.write("RIMWARD", 0.18, -0.1, 2.7, (0.02, 0.02, 0.03))
    s.write("RIMWARD", 0, 0.05, 2.7, (0.80, 0.76, 0.66))
    v, u = s.y * 4 + 0 * s.x, s.x * 1.6 + 0 * s.y
    joint = (v % 1 < 0.13) | ((u + (v // 1 % 2) * 0.5) % 1 < 0.05)
    s.rgb *= (1 - 0.30 * joint + 0.16 * smooth_noise(rng, s.h, s.w, 30))[..., None]
    return s.rgb


def encode(rgb):
    """Linear light to sRGB bytes."""
    c = np.clip(rgb, 0, 1)
    c = np.where(c < 0.0031308, c * 12.92, 1.055 * c ** (1 / 2.4) - 0.055)
    return (c * 255 + 0.5).astype(np.uint8)


def save(rgb, path, quality=90):
    data = encode(rgb)
    head = b"P6 %d %d 255\n" % (data.shape[1], data.shape[0])
    subprocess.run(["convert", "ppm:-", "-quality", str(quality), path], input=head + data.tobytes(), check=True)


def draw_all(folder):
    import os
    os.makedirs(folder, exist_ok=True)
    save(street_floor(), folder + "/floor-street.png")
    save(facade(1, (0.050, 0.028, 0.034)), folder + "/facade-1.png")
    save(facade(2, (0.030, 0.030, 0.055), 0.34), folder + "/facade-2.png")
    save(facade(3, (0.060, 0.040, 0.036), 0.5), folder + "/facade-3.png")
    save(dusk(), folder + "/dusk.png")
    save(noon(), folder + "/noon.png")
    for number, wall in enumerate(((0.40, 0.16, 0.095), (0.46, 0.42, 0.36), (0.24, 0.27, 0.31)), 1):
        save(facade(number, wall, 0, pane_colour=(0.07, 0.13, 0.21)), folder + "/facade-day-%d.png" % number)
    save(mural(), folder + "/mural.png")


if __name__ == "__main__":
    import sys
    draw_all(sys.argv[1] if len(sys.argv) > 1 else os.path.join(os.path.dirname(os.path.abspath(__file__)), "../build/arena/tex"))
