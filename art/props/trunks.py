"""The trunks of rewards, each as two pictures so that its lid can spring open: blender -b --python trunks.py [-- lids]

A screen lays both pictures over a panel of 800 x 760 units. Each is rendered on the whole panel and cut out of it, so they
always fit together. A hundred units of the panel are one unit here.
"""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)
from PIL import Image

import rim
from picture import Stage, WORK
from solid import SIGN, Solid, block, drum, globe, turned
from trophies import GOLD, SILVER, seams

OUT = os.path.join(HERE, "../../assets/pictures")
PANEL = 800, 760
LID_ROWS, BODY_ROWS = (84, 384), (240, 760)
WIDTH, DEPTH, HEIGHT, PITCH = 6.7, 3.6, 3.4, 9
BANDS = -2.1, 2.1

# number in the file's name: paint, its darker shade, metal
TRUNKS = {
    "": ("#2F62E8", "#16307F", GOLD),
    "-2": ("#8A3FE0", "#431C86", SILVER),
    "-3": ("#E02A46", "#7C1022", GOLD),
}


def arch(radius, length):
    """Half a barrel that lies along x, its flat side below; a long one gets narrower towards its ends."""
    end, shoulder = length / 2, min(length * 0.12, 0.9)
    narrow = 0.72 if length > 1 else 1.0
    curve = [(radius * (narrow + (1 - narrow) * (1 - (1 - k / 5) ** 2) ** 0.5), -end + shoulder * k / 5) for k in range(6)]
    profile = [(0, -end), *curve, *((r, -x) for r, x in reversed(curve)), (0, end)]
    barrel = turned(profile, 28, 40, arc=180)
    return barrel.turn(x=90).turn(z=90)


def body(paint, dark, metal):
    trunk = Solid()
    trunk.add(block(WIDTH, DEPTH, HEIGHT, 0.16, 1.04), paint, 0, "gloss")
    for height in (0.95, 1.85):
        trunk.add(block(WIDTH * 1.025, DEPTH * 1.03, 0.05).at(z=height), dark, 0, "gloss")
    for x in BANDS:
        trunk.add(block(0.62, DEPTH * 1.07, HEIGHT, 0.05, 1.03).at(x), metal, 0, "metal")
        for height in (0.45, 1.4, 2.35):
            trunk.add(globe(0.11, 12, 6).at(x, -DEPTH * 0.545, height), metal, 0, "metal")
    trunk.add(block(WIDTH * 1.08, DEPTH * 1.10, 0.42, 0.08).at(z=HEIGHT - 0.34), metal, 0, "metal")
    trunk.add(block(WIDTH * 0.98, DEPTH * 0.94, 0.02).at(z=HEIGHT + 0.08), "#FFD873", SIGN)
    ball = Solid().add(globe(0.78, 28, 16), "#F2741B", 0, "gloss").put(seams(0.785, 0.035, "#1B1420", "paint"))
    return trunk.put(ball, 0, -DEPTH * 0.42, 1.52)


def lid(paint, dark, metal):
    top = Solid()
    top.add(arch(DEPTH / 2 * 1.02, WIDTH * 1.02).size(1, 1, 1.12), paint, 0, "gloss")
    for x in BANDS:
        top.add(arch(DEPTH / 2 * 1.08, 0.62).size(1, 1, 1.12).at(x), metal, 0, "metal")
    top.add(block(WIDTH * 1.08, DEPTH * 1.10, 0.30, 0.08, floor=True), metal, 0, "metal")
    top.add(block(1.05, 0.30, 1.15, 0.12, floor=True).at(0, -DEPTH * 0.56, -0.20), metal, 0, "metal")
    keyhole = drum(0.15, 0.1, 16).turn(x=90)
    top.add(keyhole.at(0, -DEPTH * 0.56 - 0.12, 0.47), "#1B1420")
    top.add(block(0.13, 0.1, 0.36).at(0, -DEPTH * 0.56 - 0.15, 0.10), "#1B1420")
    closed = Solid()
    return closed.put(top, z=HEIGHT + 0.10)


def shoot(solid, rows, name):
    stage = Stage()
    stage.add(solid)
    for place, power, colour in (((-7, -9, 9), 900, (1.0, 0.88, 0.72)), ((8, -6, 5), 500, (0.55, 0.70, 1.0))):
        stage.lamp("AREA", place, (0, 0, 2.5), power, colour, 5)
    stage.eye(PITCH, PANEL[0] / 100, (0, 3.15))
    whole = "%s/trunk-%d.png" % (WORK, os.getpid())
    stage.shoot(whole, PANEL, 14)
    picture = rim.around(rim.premultiplied(Image.open(whole)), 0.014).crop((0, rows[0], PANEL[0], rows[1]))
    picture.save("%s/%s.webp" % (OUT, name), quality=88, alpha_quality=95, method=6)
    os.remove(whole)


def close(number, name):
    """Both pictures together, as an icon."""
    whole = Image.new("RGBA", PANEL)
    for part, rows in ("trunk", BODY_ROWS), ("trunk-lid", LID_ROWS):
        whole.alpha_composite(Image.open("%s/%s%s.webp" % (OUT, part, number)).convert("RGBA"), (0, rows[0]))
    whole = whole.crop(whole.getbbox())
    whole.thumbnail((320, 320))
    icon = Image.new("RGBA", (320, 320))
    icon.alpha_composite(whole, ((320 - whole.width) // 2, (320 - whole.height) // 2))
    icon.save("%s/icons/%s.webp" % (OUT, name), quality=88, alpha_quality=95, method=6)


if __name__ == "__main__":
    os.makedirs(WORK, exist_ok=True)
    only_lids = "lids" in sys.argv
    for number, look in TRUNKS.items():
        if not only_lids:
            shoot(body(*look), BODY_ROWS, "trunk" + number)
        shoot(lid(*look), LID_ROWS, "trunk-lid" + number)
    close("-3", "closed-trunk")
