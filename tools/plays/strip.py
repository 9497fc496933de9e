#!/usr/bin/python3
"""Draws plays from above, moment by moment, to judge them.

    strip.py 12 s3 57        eight moments of each, ways since the last one, passes dashed
    strip.py --side 12       the same moments as the match camera sees them
    strip.py --book          every play small, its whole run in one frame
The pictures go to /tmp/plays. Needs Pillow (apt-get install python3-pil).
"""
import math
import os
import sys
from multiprocessing import Pool

from PIL import Image, ImageDraw, ImageFont

import court
from compile import compiled

SHOW = "/tmp/plays"
FLOOR, LINE, LANE = (222, 184, 135), (255, 255, 255), (206, 160, 108)
ATTACK, DEFEND, BALL = (214, 72, 20), (24, 54, 110), (255, 140, 0)


def font(size):
    for path in ("/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf", "/usr/share/fonts/truetype/noto/NotoSans-Bold.ttf"):
        if os.path.exists(path):
            return ImageFont.truetype(path, size)
    return ImageFont.load_default()


class Frame:
    """A piece of the floor seen from above; the viewer's side is at the bottom."""

    def __init__(self, scale, x0=-3.0, x1=25.2, z1=13.6):
        self.s, self.x0, self.z1 = scale, x0, z1
        self.size = (int((x1 - x0) * scale), int(2 * z1 * scale))
        self.img = Image.new("RGB", self.size, FLOOR)
        self.d = ImageDraw.Draw(self.img)
        self.lines()

    def p(self, x, z):
        return ((x - self.x0) * self.s, (self.z1 - z) * self.s)

    def path(self, points, colour, width, dash=0):
        pts = [self.p(*q) for q in points]
        for a, b in zip(pts, pts[1:]):
            if not dash:
                self.d.line([a, b], colour, width)
                continue
            n = max(1, int(math.dist(a, b) / dash))
            for i in range(0, n, 2):
                f, g = i / n, min(1, (i + 1) / n)
                self.d.line([(a[0] + (b[0] - a[0]) * f, a[1] + (b[1] - a[1]) * f), (a[0] + (b[0] - a[0]) * g, a[1] + (b[1] - a[1]) * g)], colour, width)

    def ring(self, x, z, r, colour, width=1, a=0, b=360):
        px, pz = self.p(x, z)
        self.d.arc([px - r * self.s, pz - r * self.s, px + r * self.s, pz + r * self.s], a, b, colour, width)

    def lines(self):
        L, W, X = court.HALF_LENGTH, court.HALF_WIDTH, court.RIM[0]
        self.d.rectangle([self.p(X - court.FREE_THROW, court.LANE), self.p(L, -court.LANE)], LANE)
        w = max(1, int(self.s / 9))
        for a in ([(-L, W), (L, W), (L, -W), (-L, -W), (-L, W)], [(0, W), (0, -W)], [(L, court.LANE), (X - court.FREE_THROW, court.LANE), (X - court.FREE_THROW, -court.LANE), (L, -court.LANE)]):
            self.path(a, LINE, w)
        reach = math.sqrt(court.THREE ** 2 - court.CORNER ** 2)
        for s in (1, -1):
            self.path([(L, s * court.CORNER), (X - reach, s * court.CORNER)], LINE, w)
        half = math.degrees(math.acos(reach / court.THREE))
        self.ring(X, 0, court.THREE, LINE, w, 180 - half, 180 + half)
        self.ring(X - court.FREE_THROW, 0, 3.06, LINE, w)
        self.ring(0, 0, 3.06, LINE, w)
        self.path([(X + 0.65, 1.5), (X + 0.65, -1.5)], (40, 40, 40), w + 1)
        self.ring(X, 0, 0.45, (230, 60, 10), w + 1)

    def man(self, x, z, yaw, colour, text, f, ball=False):
        px, pz = self.p(x, z)
        r = 0.62 * self.s
        a = math.radians(yaw)
        self.d.line([(px, pz), (px + math.sin(a) * 1.8 * r, pz - math.cos(a) * 1.8 * r)], colour, max(2, int(self.s / 4)))
        self.d.ellipse([px - r, pz - r, px + r, pz + r], colour, BALL if ball else (255, 255, 255), 2 if ball else 1)
        if f:
            self.d.text((px, pz), text, (255, 255, 255), f, "mm")


def moments(run, play, n):
    """Evenly spread, and always the shot's leaving."""
    shot = next((e[0] for e in reversed(run.events) if e[2] in ("shot", "steal", "block")), None)
    last = (shot + 0.9) if shot else max([e[0] for e in run.ends], default=5.0)
    ts = [court.START + (last - court.START) * i / (n - 1) for i in range(n)]
    if shot:
        ts[min(range(1, n - 1), key=lambda i: abs(ts[i] - shot))] = shot
    return ts


def names(play):
    return [f"A{i}" for i in range(1, 6)] + [f"D{i}" for i in range(1, 6)]


def scene(frame, run, t0, t, f):
    for name in names(run.play):
        b = run.body[name]
        colour = ATTACK if name[0] == "A" else DEFEND
        soft = tuple((c + 2 * g) // 3 for c, g in zip(colour, FLOOR))
        frame.path([b.at(t0 + (t - t0) * i / 12) for i in range(13)], soft if name[0] == "D" else colour, max(1, int(frame.s / 7)))
    for p in run.ball:
        if p[0] == "fly" and p[1] < t and p[2] > t0:
            frame.path([(p[3][0], p[3][2]), (p[4][0], p[4][2])], (20, 20, 20), max(1, int(frame.s / 8)), frame.s * 0.5)
    for name in names(run.play):
        b = run.body[name]
        x, z = b.at(t)
        frame.man(x, z, b.yaw(t), ATTACK if name[0] == "A" else DEFEND, name[1], f, run.holder_at(t) == name)
    x, y, z = run.ball_at(t)
    px, pz = frame.p(x, z)
    r = (0.26 + 0.05 * y) * frame.s
    frame.d.ellipse([px - r, pz - r, px + r, pz + r], BALL, (90, 40, 0))


def strip(key, play, n=8, scale=13):
    run = court.Replay(play)
    wide = min(b.at(court.START)[0] for b in run.body.values()) < -3.5
    ts = moments(run, play, n)
    f, small = font(int(scale * 0.85)), font(15)
    tiles = []
    for a, t in zip([ts[0]] + ts, ts):
        fr = Frame(scale * (0.72 if wide else 1), -14 if wide else -3.0)
        scene(fr, run, a, t, f)
        fr.d.text((6, 4), f"{t:.1f} s", (30, 30, 30), small)
        tiles.append(fr.img)
    w, h = tiles[0].size
    cols = (n + 1) // 2
    img = Image.new("RGB", (cols * (w + 4), 2 * (h + 4) + 26), (250, 250, 250))
    ImageDraw.Draw(img).text((8, 4), f"{key}  {play['name']}", (20, 20, 20), font(17))
    for i, tile in enumerate(tiles):
        img.paste(tile, (i % cols * (w + 4), 26 + i // cols * (h + 4)))
    os.makedirs(SHOW, exist_ok=True)
    path = f"{SHOW}/{key}.png"
    img.quantize(64).save(path, optimize=True)
    return path


def project(cam, size, x, y, z):
    cx, cy, cz, pitch = cam
    a = math.radians(pitch)
    dx, dy, dz = x - cx, y - cy, z - cz
    ahead, up = dz * math.cos(a) - dy * math.sin(a), dz * math.sin(a) + dy * math.cos(a)
    k = size[1] / 2 / math.tan(math.radians(29)) / max(0.1, ahead)
    return size[0] / 2 + dx * k, size[1] / 2 - up * k, k


def side(key, play, n=8, w=270):
    """Dolls on the floor as the match camera sees them, portrait."""
    run = court.Replay(play)
    size = (w, int(w * 16 / 9))
    img = Image.new("RGB", (n * (w + 4), size[1] // 2 + 60), (255, 255, 255))
    for i, t in enumerate(moments(run, play, n)):
        fr = Image.new("RGB", size, (16, 22, 48))
        d = ImageDraw.Draw(fr)
        pr = lambda x, y, z: project(play["posetionCamera"], size, x, y, z)
        L, W, X = court.HALF_LENGTH, court.HALF_WIDTH, court.RIM[0]
        d.polygon([pr(*q)[:2] for q in ((-4, 0, W), (L, 0, W), (L, 0, -W), (-4, 0, -W))], FLOOR)
        d.polygon([pr(*q)[:2] for q in ((X - 7.1, 0, 4.15), (L, 0, 4.15), (L, 0, -4.15), (X - 7.1, 0, -4.15))], LANE)
        arc = [(X - court.THREE * math.cos(a / 20), court.THREE * math.sin(a / 20)) for a in range(-23, 24)]
        d.line([pr(x, 0, z)[:2] for x, z in arc], LINE, 1)
        d.line([pr(X + 0.65, y, z)[:2] for y, z in ((5, 1.5), (6.8, 1.5), (6.8, -1.5), (5, -1.5), (5, 1.5))], LINE, 2)
        d.line([pr(X + 0.4 * math.cos(a / 3), 5.2, 0.4 * math.sin(a / 3))[:2] for a in range(20)], (230, 60, 10), 2)
        things = [(run.body[m].at(t)[1], m) for m in names(play)] + [(run.ball_at(t)[2], "ball")]
        for _, m in sorted(things, reverse=True):
            if m == "ball":
                x, y, z = run.ball_at(t)
                a, b, k = pr(x, y, z)
                d.ellipse([a - 0.25 * k, b - 0.25 * k, a + 0.25 * k, b + 0.25 * k], BALL, (80, 30, 0))
                continue
            b = run.body[m]
            (x, z), y = b.at(t), b.height(t)
            colour = ATTACK if m[0] == "A" else DEFEND
            a0, b0, k = pr(x, y, z)
            a1, b1, _ = pr(x, y + 2.6, z)
            a2, b2, _ = pr(x, y + 3.05, z)
            d.line([(a0, b0), (a1, b1)], colour, max(2, int(0.75 * k)))
            d.ellipse([a2 - 0.27 * k, b2 - 0.27 * k, a2 + 0.27 * k, b2 + 0.27 * k], (150, 100, 70))
            r = math.radians(b.yaw(t))
            a3, b3, _ = pr(x + math.sin(r) * 0.9, y + 2.0, z + math.cos(r) * 0.9)
            a4, b4, _ = pr(x, y + 2.0, z)
            d.line([(a4, b4), (a3, b3)], (240, 220, 190), 2)
        d.text((5, size[1] // 4 + 5), f"{t:.1f}", (255, 255, 255), font(14))
        img.paste(fr.crop((0, size[1] // 4, w, size[1] * 3 // 4 + 60)), (i * (w + 4), 0))
    os.makedirs(SHOW, exist_ok=True)
    path = f"{SHOW}/{key}-side.png"
    img.save(path)
    return path


def small(key, play):
    """The whole play in one frame: where the ball goes (orange), who runs where, who ends up where."""
    run = court.Replay(play)
    start, last = court.START, max([e[0] for e in run.ends], default=5.0)
    shot = next((e[0] for e in reversed(run.events) if e[2] in ("shot", "steal", "block")), last)
    wide = min(b.at(start)[0] for b in run.body.values()) < -3.5
    fr = Frame(5.25 if wide else 7.2, -14 if wide else -3.0)
    for name in names(play):
        b = run.body[name]
        colour = (196, 90, 50) if name[0] == "A" else (170, 160, 150)
        fr.path([b.at(start + (shot - start) * i / 30) for i in range(31)], colour, 1)
    for p, q in zip(run.ball, run.ball[1:] + [("", shot)]):
        a, b = p[1], min(q[1], shot + 0.9)
        if p[0] in ("held", "fly") and b > a:
            pts = [run.ball_at(a + (b - a) * i / 20) for i in range(21)]
            fr.path([(x, z) for x, _, z in pts], BALL if p[0] == "held" else (20, 20, 20), 3 if p[0] == "held" else 1, 0 if p[0] == "held" else 4)
    for name in names(play):
        x, z = run.body[name].at(shot)
        fr.man(x, z, run.body[name].yaw(shot), ATTACK if name[0] == "A" else DEFEND, name[1], font(8))
    img = Image.new("RGB", (206, 214), (255, 255, 255))
    img.paste(fr.img, (1, 17))
    ImageDraw.Draw(img).text((3, 2), f"{key} {play['name']}"[:36], (20, 20, 20), font(9))
    return img


def book(plays):
    with Pool() as pool:
        tiles = pool.starmap(small, plays.items())
    cols = 16
    img = Image.new("RGB", (cols * 208, (len(tiles) + cols - 1) // cols * 216), (255, 255, 255))
    for i, tile in enumerate(tiles):
        img.paste(tile, (i % cols * 208, i // cols * 216))
    path = f"{SHOW}/book.png"
    os.makedirs(SHOW, exist_ok=True)
    img.save(path)
    return path


if __name__ == "__main__":
    words = sys.argv[1:]
    plays = compiled([word for word in words if word[0] != "-"])
    if "--book" in words:
        print(book(plays))
    else:
        print(*[(side if "--side" in words else strip)(*play) for play in plays.items()], sep="\n")
