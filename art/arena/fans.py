#!/usr/bin/python3
"""Everybody who watches: the stands, the rows at the viewer's back, courtside guests, friends at the street court.

    fans.py [stands near courtside street]       all, or those named

They have the players' own bodies, dressed for a night out, and are drawn once each by the players' own renderer
(art/body/draw.py); the pictures are then put together from the back row to the front.
"""
import hashlib
import os
import sys
from multiprocessing import Pool

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, "../body")]
import numpy as np
from PIL import Image

import body as B
import draw
import faces
import figure
import paint
import poses
import who

OFFICIALS, GUESTS, PRESS = range(200, 206), range(210, 215), range(220, 224)
OUT, NIGHT = (os.path.join(HERE, "../../assets/baked", folder) for folder in ("arena", "street-night"))
V = B.V
SOURCE = hashlib.md5(open(__file__, "rb").read()).hexdigest()[:8]
UNIT = 1.50                                # of the court's units in a spectator's metre: a little smaller than the players
LIN = paint.LIN

# ---------------------------------------------------------------- who they are
PLAIN = ["#E9E6DE", "#F2C14E", "#2D3A5A", "#56637C", "#8D96A5", "#B5533C", "#3F6B5C", "#C9B79B", "#1F2430", "#6C4A63", "#7FA3C7", "#D9DCE2",
         "#A33A3A", "#4C7A92"]
HATS = ["#1B2540", "#23272F", "#6E1F2B", "#2B4A63", "#3A3A44"]
TROUSERS = ["#2B3A57", "#1C2233", "#3C4254", "#5B5246", "#22262F"]
HOME = "#D8DADF"                           # a shirt that the game paints in the colour of the club at home
GREY = (0.42, 0.42, 0.43)
WOMEN, MEN = [12, 12, 7, 7, 8, 13, 14, 3], [1, 2, 2, 3, 4, 5, 5, 6, 9, 10, 10, 13, 14, 2, 0]
FACES = sorted(faces.PAINT)


def somebody(number, at_home=0.55):
    """One spectator; the same number is always the same one."""
    rng = np.random.default_rng(1000 + number)
    pick = lambda options: options[rng.integers(len(options))]
    kind = "child" if number % 9 == 4 else "woman" if rng.random() < 0.45 else "man"
    face = pick(FACES)
    home = rng.random() < at_home
    one = {
        "number": number, "kind": kind, "face": face, "home": home,
        "hair": pick(WOMEN if kind == "woman" else MEN if kind == "man" else [2, 3, 5, 10, 12, 14]),
        "beard": pick([0, 0, 1, 2, 3, 4, 5]) if kind == "man" else 0,
        "glass": pick([0, 0, 0, 0, 0, 1, 2]),
        "shirt": HOME if home else pick(PLAIN),
        "trousers": pick(TROUSERS),
        "cut": pick(["tee", "tee", "jersey", "hoodie"] if home else ["tee", "hoodie", "hoodie", "tee"]),
        "old": kind != "child" and rng.random() < 0.14,
        "hat": pick([""] * 7 + ["cap", "cap", "beanie"]) if kind != "woman" else pick([""] * 9 + ["cap"]),
        "scarf": rng.random() < (0.30 if home else 0.04),
        "size": rng.uniform(0.95, 1.05) * {"man": 1.0, "woman": 0.95, "child": 0.74}[kind],
        "heading": rng.normal(0, 11),
        "calm": pick(["knees", "knees", "lean", "folded", "lap", "clap", "cup", "phone", "shout", "chin"]),
        "joy": pick(["high", "high", "high", "wide", "fist", "fist", "clap over", "point"]),
        "first": rng.random() < 0.5,
        "sway": rng.uniform(-1, 1),
    }
    if number in OFFICIALS:
        one.update(home=False, shirt=("#F3F4F6", "#23304F")[number % 2], cut="hoodie", hat="", scarf=False, calm=("lap", "phone", "chin", "folded")[number % 4], heading=rng.normal(0, 6), kind="man" if kind == "child" else kind)
        one["size"] = max(one["size"], 0.93)
    if number in GUESTS:
        one.update(home=number == 212, cut="hoodie", hat="", calm=("folded", "cup", "knees", "clap", "lean")[number % 5])
    if number in PRESS:
        one.update(home=False, cut="hoodie", shirt=("#2A3350", "#E9A63A")[number % 2], hat=("cap", "")[number % 2], scarf=False, calm="shoot", heading=-78 + 6 * (number % 3), kind="man" if kind == "child" else kind)
        one["size"] = max(one["size"], 0.93)
    thing = number % 16 if number < 200 else -1
    if one["scarf"] and rng.random() < 0.6:
        one["joy"] = "scarf"
    if thing in (3, 11):
        one["joy"] = "foam"
    if thing == 7:
        one["joy"] = "sign"
    if thing == 13:
        one["joy"] = "film"
    return one


# ---------------------------------------------------------------- how they sit and cheer
SHOULDER = V(0.185, 0, 1.46)


def hold(p, side, out, ahead, up, palm, fingers, elbow, seated):
    """A hand, seen from its shoulder; the left one is on +x."""
    c, k = ("L", 1) if side > 0 else ("R", -1)
    base = SHOULDER + (V(0, 0.40, -0.435) if seated else V(0, 0, 0))
    turn = lambda v: V(k * v[0], -v[1], v[2])
    p[c] = turn((base[0] + out, -base[1] + ahead, base[2] + up))
    p[c + "n"], p[c + "f"], p[c + "e"], p[c + "b"] = turn(palm), turn(fingers), turn(elbow), 0.0


SEAT = dict(hips=V(0, .43, -.435), pelvis=V(3, 0, 0), spine=V(8, 0, 0), Lk=V(.22, -1, .4), Rk=V(-.22, -1, .4), fL=V(.05, .02, 0), fR=V(-.06, -.03, 0),
            tL=V(0, 14), tR=V(0, -16), grip=14.0)
ARMS = {  # out, ahead, up from the shoulder; where palm, fingers and elbow point (out, ahead, up)
    "knees": (.02, .40, -.36, (0, -.1, -1), (-.3, 1, -.25), (1, -.4, -.2)),
    "lap": (-.10, .26, -.42, (0, -.2, -1), (-.9, .7, -.1), (1, -.4, -.2)),
    "lean": (-.14, .30, -.30, (-.7, -.2, -.6), (-.6, .9, -.4), (1, -.5, -.4)),
    "folded": (-.20, .22, -.26, (0, -1, .1), (-1, .2, .1), (1, .1, -.7)),
    "clap": (-.155, .34, -.04, (-1, 0, 0), (-.05, .75, .7), (1, .3, -.7)),
    "cup": (-.06, .28, -.14, (-1, 0, 0), (-.3, 1, .3), (.6, 0, -1)),
    "phone": (-.10, .30, -.10, (-.4, -1, .2), (-.4, .3, 1), (.6, 0, -1)),
    "shout": (-.10, .16, .16, (-.8, -.2, 0), (-.2, .4, 1), (1, .4, -.4)),
    "chin": (-.12, .17, .09, (-.4, -1, .3), (-.5, .2, .8), (.5, .4, -1)),
    "high": (.10, .08, .52, (-.3, 1, .2), (.1, 0, 1), (1, .2, -.2)),
    "wide": (.30, .08, .40, (-.2, 1, .2), (.5, .1, 1), (1, .1, -.3)),
    "fist": (.06, .14, .44, (-1, .1, .1), (-.1, .2, 1), (1, .2, -.4)),
    "clap over": (-.145, .16, .46, (-1, 0, 0), (-.1, .2, 1), (1, .3, .1)),
    "point": (.06, .40, .22, (-.6, 0, -.8), (0, 1, .4), (.8, 0, -.6)),
    "scarf": (.14, .10, .48, (-.2, 1, .2), (-.2, .2, 1), (1, .2, -.2)),
    "sign": (.10, .14, .44, (-1, .2, 0), (-.1, .2, 1), (1, .2, -.3)),
    "foam": (.05, .08, .50, (-.6, 1, 0), (0, 0, 1), (1, .2, -.3)),
    "film": (-.08, .30, .22, (-.3, 1, 0), (-.3, .2, 1), (.8, 0, -.8)),
    "shoot": (-.12, .24, .12, (-.9, .3, 0), (-.2, .6, .8), (.6, 0, -1)),
    "hang": (.05, .04, -.50, (-1, 0, 0), (0, .2, -1), (.4, -1, 0)),
}
ONE_HANDED = {"fist": "hang", "point": "hang", "cup": "knees", "chin": "folded", "foam": "fist", "film": "hang"}


def pose(one, joyful, second):
    rng = np.random.default_rng(one["number"] * 4 + 2 * joyful + second)
    act = one["joy" if joyful else "calm"]
    p = {k: (np.array(x, float) if np.ndim(x) else float(x)) for k, x in poses.STAND.items()}
    seated = not joyful
    p["Lb"] = p["Rb"] = 0.0
    if seated:
        p.update({k: (np.array(x, float) if np.ndim(x) else x) for k, x in SEAT.items()})
    else:
        p.update(hips=V(0, 0, -.03), pelvis=V(2, 0, 0), spine=V(-5, 0, 0), fL=V(.05, 0, 0), fR=V(-.05, 0, 0), tL=V(0, 14), tR=V(0, -14))
    if act == "shoot":                                      # on a low stool, one knee up
        p.update(hips=V(0, .34, -.62), fL=V(.06, -.10, 0), fR=V(-.06, .04, 0), Lk=V(.2, -1, 1), Rk=V(-.2, -1, 1))
    if act == "lean":
        p["pelvis"], p["spine"] = V(14, 0, 0), V(26, 0, 0)
    sway = one["sway"] * (1 if second else -1)
    p["spine"] = p["spine"] + V(0, 7 * sway, 4 * sway)
    p["look"] = V(rng.normal(0, 14) + 10 * sway, (-8 if joyful else 3) + rng.normal(0, 4))
    p["grip"] = 80.0 if act in ("fist", "scarf", "sign", "point") else 14.0
    for side in (-1, 1):
        how = act if side < 0 or act not in ONE_HANDED else ONE_HANDED[act]
        out, ahead, up, *ways = ARMS[how]
        if seated and act == "lean":
            up, ahead = up - .06, ahead + .20
        if second and how in ("clap", "clap over"):
            out += .10
        if second and joyful and how not in ("sign", "film", "hang"):
            up, out = up - .09, out + .05
        if act == "shoot":
            up, ahead = up - .187, ahead - .06
        hold(p, side, out + rng.normal(0, .012), ahead, up + rng.normal(0, .015), *ways, seated)
    return p


# ---------------------------------------------------------------- what they wear and hold
def solid(v, t, colour, kind="cloth"):
    v = np.asarray(v, float)
    t = np.asarray(t)
    return dict(v=v, t=t, n=draw.normals(v, t), uv=np.zeros((len(v), 2)), slot="thing", piece="thing", mat=dict(color=tuple(colour), kind=kind))


def globe(middle, size, colour, low=-90, high=90, n=14, m=8, kind="cloth"):
    a, b = np.linspace(0, 2 * np.pi, n + 1), np.radians(np.linspace(low, high, m + 1))
    v = [V(*middle) + V(np.cos(x) * np.cos(y) * size[0], np.sin(x) * np.cos(y) * size[1], np.sin(y) * size[2]) for y in b for x in a]
    t = [q for j in range(m) for i in range(n) for q in ((j * (n + 1) + i, j * (n + 1) + i + 1, (j + 1) * (n + 1) + i), (j * (n + 1) + i + 1, (j + 1) * (n + 1) + i + 1, (j + 1) * (n + 1) + i))]
    return solid(v, t, colour, kind)


def sheet(line, up, colour):
    """A strip of cloth or card along a line of points: both sides are seen."""
    line, up = np.asarray(line, float), np.asarray(up, float)
    v = np.concatenate([line - up / 2, line + up / 2])
    n = len(line)
    t = [q for i in range(n - 1) for q in ((i, i + 1, n + i), (i + 1, n + i + 1, n + i))]
    return solid(v, t, colour)


def rigid(part, bone):
    return dict(part, w=who.rigid(part, bone))


def dress(one, parts):
    """Street clothes instead of a player's."""
    shirt, trousers = LIN(one["shirt"]), LIN(one["trousers"])
    sleeves = {"tee": ("arm",), "hoodie": ("arm", "forearm"), "jersey": ()}[one["cut"]]
    out = []
    for part in parts:
        slot, piece = part["slot"], part["piece"]
        if slot in ("emblem", "number"):
            continue
        cloth = lambda colour, **more: dict(part, mat=dict(color=tuple(colour), kind="cloth"), **more)
        if slot == "shirt":
            out.append(cloth(trousers if piece == "shorts" else shirt, home=one["home"] and piece != "shorts"))
        elif slot.split(".")[0] in ("leg", "shin") or slot == "sock":
            wide = {"leg": 0.020, "shin": 0.028, "sock": 0.030}[slot.split(".")[0]]      # trousers, not tights
            out.append(cloth(trousers, v=part["v"] + part["n"] * wide))
        elif slot.split(".")[0] in sleeves:
            out.append(cloth(shirt, home=one["home"]))
        elif piece in ("trunk", "arm") and slot == "skin" and one["cut"] != "jersey":
            at = part["rest"][part["t"]].mean(1)
            neck = (np.abs(at[:, 0]) < 0.078) & (at[:, 2] > 1.515)
            out += [dict(part, t=part["t"][neck]), cloth(shirt, home=one["home"], t=part["t"][~neck])]
        else:
            out.append(part)
    return [p for p in out if len(p["t"])]


def worn(one):
    """Hats, long hair and scarves: they go with head or chest."""
    own = GREY if one["old"] else hair_colour(one)
    out = []
    if one["kind"] == "woman" and one["hair"] in (12, 13, 14, 5, 8):
        out.append(rigid(globe((0, .055, 1.70), (.132, .095, .20), own, kind="hair"), "head"))
    if one["hat"]:
        own_club = one["home"] and one["number"] % 2 == 1
        colour = LIN(HOME if own_club else HATS[one["number"] % len(HATS)])
        if one["hat"] == "cap":                             # flat on top, a button, a long peak
            out += [dict(rigid(globe((0, .010, 1.845), (.129, .150, .118), colour, low=-14), "head"), home=own_club), rigid(globe((0, .010, 1.962), (.014, .014, .008), colour * 0.6), "head"),
                    rigid(globe((0, -.165, 1.828), (.088, .100, .011), colour * (0.75 if own_club else 0.6)), "head")]
        else:                                               # of wool, with a brim and a bobble
            out += [dict(rigid(globe((0, .005, 1.835), (.133, .155, .148), colour, low=-10), "head"), home=own_club), rigid(globe((0, .005, 1.835), (.138, .160, .026), (.80, .80, .78)), "head"),
                    rigid(globe((0, .010, 2.00), (.040, .040, .036), (.80, .80, .78)), "head")]
    if one["scarf"]:
        for k, (size, at) in enumerate((((.098, .095, .040), 1.545), ((.090, .088, .038), 1.585))):
            out.append(dict(rigid(globe((0, .000, at), size, LIN("#F4F4F2") if k else LIN(one["shirt"])), "chest"), home=one["home"] and not k))
        if one["joy"] != "scarf":
            out.append(dict(rigid(globe((.045, -.105, 1.40), (.036, .022, .15), LIN(one["shirt"])), "chest"), home=one["home"]))
    return out


def hair_colour(one):
    return faces.hair_light(faces.face(*one["face"]))


def held(one, act, parts):
    hands = [p["v"].mean(0) for p in parts if p["piece"] == "hand"]
    left, right = hands[0], hands[1]
    if act == "cup":
        return [globe(right + (0, -.05, .03), (.040, .040, .075), (.80, .06, .04)), globe(right + (0, -.05, .10), (.042, .042, .014), (.85, .85, .85))]
    if act == "phone":
        middle = (left + right) / 2 + (0, -.03, .06)
        return [globe(middle, (.042, .010, .075), (.010, .012, .02), kind="gloss")]
    if act == "shoot":
        middle = (left + right) / 2 + (0, -.02, .05)
        return [globe(middle, (.085, .045, .060), (.012, .013, .018), kind="gloss"), globe(middle + (0, -.13, 0), (.045, .13, .045), (.03, .03, .035), kind="gloss"),
                globe(middle + (0, -.235, 0), (.050, .03, .050), (.62, .62, .60))]
    if act == "film":
        middle = right + (0, -.05, .07)
        return [globe(middle, (.080, .010, .045), (.012, .014, .02), kind="gloss"), globe(middle + (-.05, -.012, .02), (.012, .010, .012), (5, 5.5, 6))]
    if act == "scarf":
        x = np.linspace(0, 1, 9)[:, None]
        line = left + (right - left) * (x * 1.5 - .25) + V(0, -.02, 0) - V(0, 0, .10) * (4 * x * (1 - x)) + V(0, 0, .06)
        return [dict(sheet(line, V(0, .02, .15), LIN(one["shirt"])), home=one["home"]), sheet(line + V(0, -.012, 0), V(0, .01, .05), (.85, .85, .84))]
    if act == "sign":
        middle = (left + right) / 2 + V(0, -.03, .22)
        x = np.linspace(-.34, .34, 4)[:, None] * V(1, 0, 0) + middle
        bright = [(.86, .86, .83), (.90, .52, .08), (.86, .84, .50)][one["number"] // 16 % 3]
        wide = [sheet(np.stack([middle + V(-w, -.012, dz), middle + V(w, -.012, dz)]), V(0, 0, .07), (.02, .04, .16)) for w, dz in ((.25, .07), (.17, -.05))]
        return [sheet(x, V(0, .04, .34), bright), *wide]
    if act == "foam":
        colour = LIN(one["shirt"]) if one["home"] else (.90, .34, .02)
        base = right + V(0, -.03, .10)
        return [dict(globe(base + V(*at), size, colour), home=one["home"]) for at, size in (((0, 0, 0), (.125, .06, .15)), ((0, 0, .23), (.045, .042, .20)), ((.12, 0, .03), (.04, .04, .08)))]
    return []


def figure_of(one, joyful, second):
    """All his parts, in his pose and at his place: metres, looking to -y."""
    child = one["kind"] == "child"
    old = dict(race=one["face"][0], face=one["face"][1], tone=one["face"][2])
    parts = who.player(**old, near=False, size=256, hair=1 if one["hat"] and one["hair"] else one["hair"], beard=one["beard"], glass=one["glass"])
    if one["old"]:
        parts = [dict(p, mat=dict(p["mat"], color=GREY)) if p["slot"] in ("hair", "beard") else p for p in parts]
    parts = dress(one, parts) + worn(one)
    if child:                                               # a larger head on a small body
        bone, joint = B.BONES.index("head"), V(*B.JOINTS["head"][0])
        parts = [dict(p, v=joint + (p["v"] - joint) * (1 + 0.30 * p["w"][:, bone:bone + 1])) for p in parts]
    act = one["joy" if joyful else "calm"]
    slim = {"man": 0.0, "woman": 0.9, "child": 0.6}[one["kind"]]
    parts = figure.pose(parts, pose(one, joyful, second), 1.0, slim)
    parts += held(one, act, parts)
    turn = poses.rot("z", one["heading"]).T
    return [dict(p, v=p["v"] @ turn * one["size"], n=p["n"] @ turn) for p in parts]


# ---------------------------------------------------------------- one picture each
STANDS = [((-0.35, -1.0, 0.75), (1.30, 1.08, 0.86), True), ((0.9, -0.6, 0.3), (0.26, 0.30, 0.42), False),
          ((0.9, 0.8, 0.7), (1.2, 1.7, 2.8), "rim"), ((-0.9, 0.8, 0.6), (1.0, 1.3, 2.2), "rim")]


def picture(parts, scale, pitch=12.0, wide=1.9, low=-0.12, high=2.75, lights=STANDS, behind=False):
    """Drawn so many pixels a metre; returns the picture, how much of each pixel is a shirt of the club at home, and where in it the
    spot between his feet is."""
    w, h = round(wide * scale), round((high - low) * scale)
    away, a, middle = 16.0, np.radians(pitch), (low + high) / 2
    k = -1 if behind else 1
    eye = V(0, -k * away * np.cos(a), away * np.sin(a) + middle)
    look = lambda ps: draw.draw(ps, eye, (0, 0, middle), h / scale, w, h, ss=2, shadow=360, fine=0.6, lights=lights)
    seen = look(parts)
    home = np.zeros(seen.shape[:2], np.float32)
    if any(p.get("home") for p in parts):
        flat = [dict(p, mat=dict(color=(0, 0, 0), kind="matt")) if p.get("home") else p for p in parts]
        dark = look(flat)
        home = np.clip((seen[..., :3] - dark[..., :3]).mean(2) / np.maximum(seen[..., :3].mean(2), 0.05) * 1.25, 0, 1)
    return seen, home, (w / 2, h / 2 + middle * np.cos(a) * scale)


def drawn(job):
    """The pictures of one spectator at his moments, kept until this file changes."""
    number, key, moments, how = job
    one = somebody(number, how.pop("at_home", 0.55))
    kept = os.path.join(HERE, "../build/fans/%s-%d-%s.npz" % (key, number, SOURCE))
    if os.path.exists(kept):
        with np.load(kept) as file:
            return number, [(file["seen%d" % i] / 255.0, file["home%d" % i] / 255.0, tuple(file["foot%d" % i])) for i in range(len(moments))]
    out = [picture(figure_of(one, *moment), **how) for moment in moments]
    os.makedirs(os.path.dirname(kept), exist_ok=True)
    byte = lambda a: (np.clip(a, 0, 1) * 255 + 0.5).astype(np.uint8)
    np.savez_compressed(kept, **{"seen%d" % i: byte(o[0]) for i, o in enumerate(out)}, **{"home%d" % i: byte(o[1]) for i, o in enumerate(out)},
                        **{"foot%d" % i: np.array(o[2]) for i, o in enumerate(out)})
    return number, out


def all_drawn(numbers, key, moments, threads=2, **how):
    paint.ONCE.kit, paint.ONCE.skin
    figure.build(False)
    with Pool(threads) as pool:
        return dict(pool.imap_unordered(drawn, [(n, key, moments, dict(how)) for n in numbers], 1))


class Canvas:
    """A picture that joins at its sides; x and y in pixels, y up from the lower edge."""

    def __init__(self, wide, high, ground=None):
        self.rgb, self.home, self.cover = np.zeros((high, wide, 3), np.float32), np.zeros((high, wide), np.float32), np.zeros((high, wide), np.float32)
        if ground is not None:
            self.rgb[:], self.cover[:] = ground, 1

    def lay(self, seen, home, foot, x, y, mirrored=False, light=1.0, tint=(1, 1, 1)):
        """A spectator with the spot between his feet there."""
        if mirrored:
            seen, home, foot = seen[:, ::-1], home[:, ::-1], (seen.shape[1] - foot[0], foot[1])
        high, wide = self.cover.shape
        left, top = round(x - foot[0]), round(high - y - foot[1])
        rows = np.arange(top, top + seen.shape[0])
        keep = (rows >= 0) & (rows < high)
        at = np.ix_(rows[keep], np.arange(left, left + seen.shape[1]) % wide)
        seen, home = seen[keep], home[keep]
        a = seen[..., 3:]
        self.rgb[at] = self.rgb[at] * (1 - a) + seen[..., :3] * (np.asarray(tint) * light) * a
        self.home[at] = self.home[at] * (1 - a[..., 0]) + home * a[..., 0]
        self.cover[at] = np.maximum(self.cover[at], a[..., 0])

    def box(self, x0, x1, y0, y1, colour):
        high, wide = self.cover.shape
        rows, columns = slice(max(round(high - y1), 0), max(round(high - y0), 0)), np.arange(round(x0), round(x1)) % wide
        self.rgb[rows, columns], self.home[rows, columns], self.cover[rows, columns] = colour, 0, 1

    def darken(self, y0, y1, least):
        """What stands behind the next row gets less light, the lower the less."""
        high = self.cover.shape[0]
        y = high - 0.5 - np.arange(high)
        self.rgb *= np.clip(least + (1 - least) * (y - y0) / (y1 - y0), least, 1)[:, None, None]


# ---------------------------------------------------------------- the stands
PERIOD, WIDE, HIGH = 32.0, 2048, 384       # a strip of five rows repeats after so many units; its picture, at each of four moments
PIXELS = WIDE / PERIOD
ROWS, PITCH, LOWEST, GAP, AISLE, WAYS = 5, 0.94, -0.22, 1.02, 0.95, 3
MOMENTS = [(False, False), (False, True), (True, False), (True, True)]
PEOPLE = 80


def stands():
    """Five rows at four moments one below the other: two calm ones, two of joy. What the game paints in a club's colour is white here
    and told by the alpha: a half means no, a whole yes."""
    cast = all_drawn(range(PEOPLE), "stands", MOMENTS, scale=PIXELS * UNIT)
    rng = np.random.default_rng(5)
    section = PERIOD / WAYS
    seats = int((section - AISLE) / GAP)
    order = np.concatenate([rng.permutation(PEOPLE) for _ in range(3)])
    places = [(row, way * section + AISLE / 2 + (seat + 0.5) * (section - AISLE) / seats) for row in range(ROWS) for way in range(WAYS) for seat in range(seats)]
    people = [dict(row=row, x=x + rng.uniform(-.06, .06), who=int(order[i]), empty=rng.random() < 0.03, mirrored=bool(rng.random() < 0.5 and order[i] % 16 != 7),
                   light=rng.uniform(0.88, 1.06), lift=rng.uniform(-0.03, 0.03)) for i, (row, x) in enumerate(places)]
    sheet = Image.new("RGBA", (WIDE, 4 * HIGH))
    for number, (joyful, second) in enumerate(MOMENTS):
        canvas = Canvas(WIDE, HIGH, np.array((0.055, 0.075, 0.16)))
        for row in reversed(range(ROWS)):
            foot = (LOWEST + row * PITCH) * PIXELS
            canvas.box(0, WIDE, foot - 0.42 * PIXELS, foot + 0.10 * PIXELS, (0.050, 0.068, 0.150))
            canvas.box(0, WIDE, foot + 0.06 * PIXELS, foot + 0.10 * PIXELS, (0.13, 0.17, 0.32))
            for way in range(WAYS):                         # steps with a small lamp
                x = way * section * PIXELS
                canvas.box(x - 0.55 * PIXELS, x + 0.55 * PIXELS, foot - 0.42 * PIXELS, foot + 0.06 * PIXELS, (0.085, 0.11, 0.21))
                canvas.box(x - 0.40 * PIXELS, x + 0.40 * PIXELS, foot + 0.02 * PIXELS, foot + 0.055 * PIXELS, (0.95, 0.66, 0.36))
            for person in people:
                if person["row"] == row:
                    x = person["x"] * PIXELS
                    canvas.box(x - 0.40 * PIXELS, x + 0.40 * PIXELS, foot + 0.55 * PIXELS, foot + 1.22 * PIXELS, (0.085, 0.125, 0.29))
                    canvas.box(x - 0.40 * PIXELS, x + 0.40 * PIXELS, foot + 1.19 * PIXELS, foot + 1.23 * PIXELS, (0.15, 0.21, 0.44))
            for person in sorted((p for p in people if p["row"] == row and not p["empty"]), key=lambda p: p["light"]):
                one = somebody(person["who"])
                seen, home, spot = cast[person["who"]][number]
                lift = person["lift"]
                if joyful:
                    lift += 0.26 * (one["first"] != second)
                    if row == ROWS - 1:
                        lift -= 0.78                        # the wall above would cut their arms
                canvas.lay(seen, home * one["home"], spot, person["x"] * PIXELS, foot + lift * PIXELS, person["mirrored"], person["light"])
            if row:
                canvas.darken(foot - 0.15 * PIXELS, foot + 1.25 * PIXELS, 0.35)
        mark = (127 + 128 * np.clip(canvas.home, 0, 1)).astype(np.uint8)
        rgb = (np.clip(canvas.rgb, 0, 1) * 255 + 0.5).astype(np.uint8)
        sheet.paste(Image.fromarray(np.dstack([rgb, mark])), (0, number * HIGH))
    sheet.save(OUT + "/crowd-strip.webp", quality=84, alpha_quality=70, method=5, exact=True)
    return sheet


# ---------------------------------------------------------------- the rows at the viewer's back
FROM_COURT = [((0.25, 1.0, 0.9), (0.16, 0.16, 0.26), True), ((0.1, -0.75, 1.0), (1.9, 1.30, 0.78), False), ((-0.5, -0.6, 0.75), (7.0, 4.6, 2.6), "rim"), ((0.6, -0.6, 0.7), (6.0, 4.0, 2.4), "rim")]


def near():
    """The nearest two rows from behind: backs and heads against the light of the court, between the backs of their seats."""
    cast = all_drawn(range(24), "near", [(False, False), (True, False)], scale=PIXELS * UNIT, pitch=4.0, behind=True, lights=FROM_COURT)
    canvas, rng = Canvas(WIDE, round(5 * PIXELS)), np.random.default_rng(4)
    for foot, seats, light in ((0.55, 26, 0.80), (-0.35, 27, 0.62)):
        order = rng.permutation(seats) % 24
        for seat in range(seats):
            up = rng.random() < 0.16
            seen, home, spot = cast[int(order[seat])][int(up)]
            x = (seat + 0.5 + 0.4 * (foot < 0) + rng.uniform(-.05, .05)) * WIDE / seats
            canvas.lay(seen, home, spot, x, (foot - 0.75 * up) * PIXELS, light=light)
        for seat in range(seats):
            x, top = (seat + 0.5 + 0.4 * (foot < 0)) * WIDE / seats, foot + 1.12
            canvas.box(x - 0.50 * PIXELS, x + 0.50 * PIXELS, 0, top * PIXELS, np.array((0.055, 0.070, 0.145)) * light)
            canvas.box(x - 0.50 * PIXELS, x + 0.50 * PIXELS, (top - 0.035) * PIXELS, top * PIXELS, np.array((0.62, 0.46, 0.34)) * light)
            canvas.box(x + 0.50 * PIXELS, x + 0.62 * PIXELS, 0, (top - 0.30) * PIXELS, np.array((0.020, 0.026, 0.060)))
    save(canvas, OUT + "/crowd-near.webp", (WIDE, round(5 * PIXELS)))


def save(canvas, path, size):
    """Where nobody is, the colour of the nearest edge goes on, so that no black shines in."""
    rgb, cover = canvas.rgb, canvas.cover
    for step in (1, 2, 4):
        bare = cover < 0.02
        for way in ((step, 0), (-step, 0), (0, step), (0, -step)):
            moved, full = np.roll(rgb, way, (0, 1)), np.roll(cover, way, (0, 1)) > 0.02
            rgb = np.where((bare & full)[..., None], moved, rgb)
    rgb = np.where((cover > 0.02)[..., None], canvas.rgb / np.maximum(cover, 0.02)[..., None], rgb)
    data = (np.clip(np.dstack([rgb, cover]), 0, 1) * 255 + 0.5).astype(np.uint8)
    Image.fromarray(data).resize(size, Image.LANCZOS).save(path, quality=84, method=5)


# ---------------------------------------------------------------- beside the court
SIDE_HIGH, SIDE_WIDE = 3.55, 28.4          # units of the picture; what lies where in it: export.py
BRIGHT = [((-0.35, -1.0, 0.85), (1.62, 1.36, 1.10), True), ((0.9, -0.6, 0.3), (0.34, 0.34, 0.42), False),
          ((0.9, 0.8, 0.7), (1.6, 1.9, 2.6), "rim"), ((-0.9, 0.8, 0.6), (2.0, 1.5, 1.0), "rim")]


def courtside():
    """The table's officials, guests in the dearest seats, and photographers who sit at the baseline: at rest, and two moments of joy."""
    moments = [(False, False), (True, False), (True, True)]
    scale = PIXELS * UNIT * 72 / 64
    cast = all_drawn([*OFFICIALS, *GUESTS, *PRESS], "courtside", moments, scale=scale, lights=BRIGHT, pitch=14.0)
    unit = scale / UNIT
    for number, (joyful, second) in enumerate(moments):
        canvas = Canvas(round(SIDE_WIDE * unit), round(SIDE_HIGH * unit))
        for k, who_ in enumerate(OFFICIALS):                # they never leave their table
            canvas.lay(*cast[who_][0], (0.85 + k * 1.7) * unit, 0.08 * unit)
        for k, who_ in enumerate(GUESTS):
            x = (11.15 + k * 1.25) * unit
            canvas.box(x - 0.42 * unit, x + 0.42 * unit, 0.62 * unit, 1.60 * unit, (0.10, 0.14, 0.30))
            canvas.box(x - 0.36 * unit, x - 0.30 * unit, 0.08 * unit, 0.62 * unit, (0.05, 0.06, 0.12))
            canvas.box(x + 0.30 * unit, x + 0.36 * unit, 0.08 * unit, 0.62 * unit, (0.05, 0.06, 0.12))
        for k, who_ in enumerate(GUESTS):
            canvas.lay(*cast[who_][number], (11.15 + k * 1.25) * unit, (0.08 + 0.2 * (joyful and (k % 2 == int(second)))) * unit, light=0.96)
        for k, who_ in enumerate(PRESS):
            canvas.lay(*cast[who_][0], (18.2 + k * 2.3) * unit, 0.06 * unit)
        save(canvas, "%s/courtside%s.webp" % (OUT, ("", "-1", "-2")[number]), (2048, 256))


# ---------------------------------------------------------------- friends at the street court
DAY = [((-0.55, -0.75, 1.10), (1.75, 1.60, 1.30), True), ((0.9, -0.6, 0.3), (0.30, 0.34, 0.44), False), ((0.8, 0.7, 0.8), (0.9, 1.0, 1.2), "rim")]
LAMPS = [((0.15, -0.55, 1.10), (1.30, 0.90, 0.52), True), ((-0.9, -0.6, 0.2), (0.08, 0.10, 0.26), False),
         ((0.9, 0.8, 0.9), (2.4, 1.6, 0.8), "rim"), ((-0.9, 0.8, 0.5), (0.5, 0.7, 1.8), "rim")]
BENCH, BENCH_WIDE, BENCH_HIGH = range(300, 324), 26.0, 4.0


def street():
    """Two rows of planks full of friends, by day and under the lamps: how they sit, and two moments of joy."""
    moments = [(False, False), (True, False), (True, True)]
    unit = 1536 / BENCH_WIDE
    for folder, key, lights, plank in ((OUT, "street", DAY, (0.56, 0.42, 0.30)), (NIGHT, "street-night", LAMPS, (0.34, 0.22, 0.15))):
        cast = all_drawn(BENCH, key, moments, scale=unit * UNIT, lights=lights, pitch=7.0, at_home=0.0)
        for number, (joyful, second) in enumerate(moments):
            canvas, rng = Canvas(1536, round(BENCH_HIGH * unit)), np.random.default_rng(9)
            order = list(rng.permutation(len(BENCH)))
            for up in (1, 0):
                for bench in range(3):
                    x0 = (bench + 0.5) * BENCH_WIDE / 3
                    foot = up * 0.62 * unit
                    canvas.box((x0 - 3.4) * unit, (x0 + 3.4) * unit, foot + 0.50 * unit, foot + 0.64 * unit, plank)
                    canvas.box((x0 - 3.4) * unit, (x0 + 3.4) * unit, foot + 0.44 * unit, foot + 0.50 * unit, np.array(plank) * 0.5)
                    for leg in (-2.9, 0, 2.9):
                        canvas.box((x0 + leg - 0.06) * unit, (x0 + leg + 0.06) * unit, 0, foot + 0.46 * unit, np.array(plank) * 0.35)
                    for seat in np.arange(-2.7, 2.8, 1.08):
                        taken, jitter, mirrored = rng.random() < (0.80, 0.92)[up], rng.uniform(-.14, .14), rng.random() < 0.5
                        if not taken:
                            continue
                        who_ = BENCH[order[0]]
                        order = order[1:] + order[:1]
                        leap = 0.24 * (joyful and somebody(who_)["first"] != second) - 0.30 * (joyful and up)
                        canvas.lay(*cast[who_][number], (x0 + seat + jitter) * unit, foot + (0.02 + leap) * unit, bool(mirrored))
            save(canvas, "%s/street-friends%s.webp" % (folder, ("", "-1", "-2")[number]), (1536, 237))


PICTURES = {"stands": stands, "near": near, "courtside": courtside, "street": street}

if __name__ == "__main__":
    for word in [w for w in sys.argv[1:] if w in PICTURES] or PICTURES:
        PICTURES[word]()
