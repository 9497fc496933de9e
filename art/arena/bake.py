"""What never changes, as textures for the game: the lit floor and a tileable strip of the lower tier.

    blender -b --python-exit-code 1 --python bake.py [-- light-official crowd …]        all, or those named
"""
import os
import subprocess
import sys

import bpy
import numpy as np

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import finish
import people
import textures as tx
from hall import official
from street import midday, street
from kit import lamp, material, sky
from render import WORK, shoot
from shapes import Body, ball, box

OUT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/baked/arena")
DUSK = WORK + "/dusk"                    # where pictures.py finds what it turns into night
DAY_EXPOSURE = 0.95
PERIOD, SLOPE = 32.0, np.radians(9)      # the strip repeats every 32 units; seen 9 degrees from above, the cameras' middle


def flat_eye(at, turn, width):
    data = bpy.data.cameras.new("flat")
    data.type, data.ortho_scale, data.sensor_fit, data.clip_end = "ORTHO", width, "HORIZONTAL", 300
    thing = bpy.data.objects.new("flat", data)
    thing.location, thing.rotation_euler = at, turn
    bpy.context.scene.collection.objects.link(thing)
    return thing


def webp(rgb, name, size, quality=88, folder=OUT):
    raw = "%s/bake-%s.png" % (WORK, name)
    tx.save(rgb, raw)
    subprocess.run(["cwebp", "-quiet", "-q", str(quality), "-resize", *map(str, size), raw, "-o", "%s/%s.webp" % (folder, name)], check=True)


def light(build, name, samples, threads, wide=768):
    """The light that falls on a floor, with the soft shadows of hoops and table; pictures.py lays it on every club's floor."""
    build(WORK + "/tex/")
    for thing in bpy.data.objects:
        kind = thing.name.split(".")[0]
        if thing.type == "MESH" and kind != "floor":
            thing.visible_camera = False
        if name == "street-day" and kind == "hoop":        # the game draws these shadows, as sharp as the players'
            thing.hide_render = True
        if thing.type == "FONT":
            thing.hide_render = True
    w, d = tx.FLOOR
    passes, _ = shoot(flat_eye((0, 0, 15), (0, 0, 0), w), (wide, round(wide * d / w)), samples, threads)
    p = {k: finish.load(v) for k, v in passes.items()}
    rounds = 5 if wide == 768 else 2                        # a sharp shadow stays sharp
    np.save("%s/light-%s" % (WORK, name), finish.smooth(p["DiffDir"] + p["DiffInd"], p["Normal"], p["Depth"][..., 0], rounds).astype(np.float16))


ROWS = [(19.5 + 1.38 * row, 0.35 + 0.70 * row) for row in range(17)]       # of seats: how far away and how high
STRIP_FOOT, STRIP_HEAD = (19.0, 0.0), (42.3, 13.6)


def tier(rng):
    """The steps of the lower tier, the lights in its ways and a few phones; returns the seats that are taken."""
    concrete = material("tier", (0.016, 0.024, 0.060), 0.8)
    phone = material("phone", (0.75, 0.86, 1.0), glow=9)
    step_light = material("step light", (1.0, 0.62, 0.28), glow=0.5)
    stands, lights, places = Body("stands"), Body("lights"), []
    for row, (y, z) in enumerate(ROWS):
        stands.add(box((-60, y - 0.7, z - 0.75), (60, y + 0.7, z)), material=concrete)
        for seat in range(32):
            x = seat - 16
            if seat % 16 == 8:
                for turn in (-PERIOD, 0, PERIOD):
                    lights.add(box((x + turn - 0.35, y - 0.72, z - 0.07), (x + turn + 0.35, y - 0.71, z)), material=step_light)
            elif rng.random() < 0.95:
                places.append((x + rng.uniform(-0.12, 0.12), y, z, rng.normal(0, 0.18), 1 - 0.02 * row))
    for x, y, z, _, _ in places:
        if rng.random() < 0.02:
            lights.add(ball((x, y - 0.3, z + 2.0), (0.055, 0.03, 0.08), 5, 3), material=phone)
    stands.make()
    lights.make().visible_diffuse = False
    return places


def crowd(samples, threads):
    """Seventeen rows of people that join at both ends, at four moments one above the other: two calm ones, two of joy. What
    the game paints in a club's colour is white here and told by the alpha: a half means no, a whole yes."""
    from PIL import Image
    rng = np.random.default_rng(21)
    stand = people.Stand(tier(rng), rng)
    cloth = material("cloth", rough=0.75)
    lamp("house", "AREA", (0, 10, 42), (0, 40, 8), 21000, (0.46, 0.60, 1.0), (140, 12), 150)
    lamp("spill", "AREA", (0, 4, 20), (0, 30, 5), 20000, (1.0, 0.84, 0.68), (140, 4), 140)
    sky((0.010, 0.018, 0.045), 1.0)
    up = np.array((0, np.sin(SLOPE), np.cos(SLOPE)))
    low, high = np.dot(up, (0, *STRIP_FOOT)), np.dot(up, (0, *STRIP_HEAD))
    middle = up * (low + high) / 2 - np.array((0, np.cos(SLOPE), -np.sin(SLOPE))) * 20
    eye = flat_eye(middle, (np.pi / 2 - SLOPE, 0, 0), PERIOD)
    size = 1024, round(1024 * (high - low) / PERIOD)
    moments = []
    for joyful, second in ((False, False), (False, True), (True, False), (True, True)):
        points, faces, colours, home = stand.moment(joyful, second)
        bodies = []
        for turn in (-PERIOD, 0, PERIOD):
            body = Body("crowd")
            body.add((points + (turn, 0, 0), faces), colours, cloth)
            bodies.append(body.make(smooth=True))
        passes, _ = shoot(eye, size, samples // 2, threads)
        p = {k: finish.load(v) for k, v in passes.items()}
        light = finish.smooth(p["DiffDir"] + p["DiffInd"], p["Normal"], p["Depth"][..., 0], 2) * p["DiffCol"]
        rgb = finish.film((light * (0.86, 0.95, 1.22) + p["Emit"]) * finish.EXPOSURE * 1.25)

        # The same picture once more, in which only the shirts of the home club are white
        for thing in bodies:
            white = np.repeat(home, 4)
            thing.data.color_attributes["Col"].data.foreach_set("color", white.astype(np.float32))
        passes, _ = shoot(eye, size, 3, threads)
        shirts = finish.load(passes["DiffCol"]).mean(2)
        for thing in bodies:
            bpy.data.objects.remove(thing)
        mark = (127 + 128 * np.clip(shirts, 0, 1)).astype(np.uint8)      # never 0, where colours would be lost
        layers = [Image.fromarray(np.ascontiguousarray(layer)) for layer in (*np.moveaxis(tx.encode(rgb), 2, 0), mark)]
        moments.append(Image.merge("RGBA", [layer.resize((1024, 512), Image.LANCZOS) for layer in layers]))
    strip = Image.new("RGBA", (1024, 2048))
    for number, moment in enumerate(moments):
        strip.paste(moment, (0, 512 * number))
    strip.save(OUT + "/crowd-strip.webp", quality=84, alpha_quality=70, method=5, exact=True)


def cutout(passes, name, size, exposure, dim=1.0, folder=OUT):
    """A picture that is clear where nothing stands, from one rendered at twice its size."""
    from PIL import Image
    p = {k: finish.load(v) for k, v in passes.items()}
    solid = (p["Depth"][..., 0] < 1000).astype(np.float32)
    light = (finish.smooth(p["DiffDir"] + p["DiffInd"], p["Normal"], np.minimum(p["Depth"][..., 0], 400), 2) * p["DiffCol"] + p["Emit"]) * dim
    half = lambda a: (a[::2, ::2] + a[1::2, ::2] + a[::2, 1::2] + a[1::2, 1::2]) / 4
    cover, light = half(solid), half(light * solid[..., None])
    around = finish.blur(light, 4) / np.maximum(finish.blur(cover, 4), 1e-3)[..., None]      # so that no black shines in at the edges
    rgb = np.where(cover[..., None] > 0.02, light / np.maximum(cover, 0.02)[..., None], around)
    data = np.dstack([tx.encode(np.maximum(finish.film(rgb * exposure), (0.0006, 0.0018, 0.0097))), (cover * 255 + 0.5).astype(np.uint8)])
    Image.fromarray(data).resize(size, 1).save("%s/%s.webp" % (folder, name), quality=84, method=5)


def repeated(body, places, rng, excited, cloth):
    """People in a row that joins at both ends."""
    v, f, c = people.crowd(places, rng, excited)
    for turn in (-1, 0, 1):
        body.add((v + (turn * PERIOD, 0, 0), f), c, cloth)


def near(samples, threads):
    """The heads of the nearest rows from behind: nearly black, with an edge of light from the court."""
    rng, cloth, b = np.random.default_rng(4), material("cloth", rough=0.75), Body("near")
    rows = [(k + 0.5 + 0.5 * r - PERIOD / 2 + rng.uniform(-0.1, 0.1), -1.4 * r, 0.45 - 0.45 * r, np.pi, 0.6) for r in range(3) for k in range(int(PERIOD))]
    repeated(b, rows, rng, 0.3, cloth)
    b.make(smooth=True)
    lamp("court", "AREA", (0, 8, 12), (0, 0, 2), 70000, (1.0, 0.80, 0.58), (70, 5), 150)
    sky((0.010, 0.018, 0.050), 1.0)
    passes, _ = shoot(flat_eye((0, -30, 2.1), (np.pi / 2, 0, 0), PERIOD), (2048, 320), samples, threads)
    cutout(passes, "crowd-near", (1024, 160), finish.EXPOSURE)


def friends(samples, threads, by_day=False):
    """Two benches of friends at the street court, as a row that repeats every 26 units: how they sit, and two moments of joy."""
    global PERIOD
    PERIOD = 26.0
    rng = np.random.default_rng(12)
    benches = np.arange(-13 - 26 + 4, 40, 26 / 3)
    row = people.Stand([(x + k * 0.98 + rng.uniform(-0.12, 0.12), up * 0.95 + 0.25, up * 0.6, rng.normal(0, 0.3), 1.0)
                        for x in benches if abs(x) < 13 for up in range(2) for k in range(-3, 4) if rng.random() < 0.72], rng)
    for person in row.people:                               # nobody wears a club's colours here
        person["tints"][2] = people.SHIRT[rng.integers(len(people.SHIRT))]
    cloth, plank = material("cloth", rough=0.8, specular=0.2), material("plank", (0.16, 0.085, 0.045), 0.6)
    if by_day:
        midday()
    else:
        lamp("post", "AREA", (0, -6, 13), (0, 0, 1), 3000, (1.0, 0.76, 0.50), (60, 4), 150)
        lamp("sun", "SUN", (60, 60, 26), (0, 0, 0), 2.6, (1.0, 0.40, 0.19))
        sky((0.16, 0.13, 0.28), 0.9)
    eye = flat_eye((0, -30, 2), (np.pi / 2, 0, 0), PERIOD)
    for name, joyful, second in ("street-friends", False, False), ("street-friends-1", True, False), ("street-friends-2", True, True):
        b = Body(name)
        for x in benches:
            for up in range(2):
                b.add(box((x - 3.4, up * 0.95, 0.55 + up * 0.6), (x + 3.4, up * 0.95 + 0.55, 0.66 + up * 0.6)), material=plank)
        points, faces, colours, _ = row.moment(joyful, second)
        for turn in (-1, 0, 1):
            b.add((points + (turn * PERIOD, 0, 0), faces), colours, cloth)
        thing = b.make(smooth=True)
        passes, _ = shoot(eye, (3072, 474), samples, threads)
        cutout(passes, name, (1536, 237), DAY_EXPOSURE if by_day else 1.12, folder=OUT if by_day else DUSK)
        bpy.data.objects.remove(thing)


def backdrop(samples, threads, by_day=False):
    """All behind the street's fence as seen from the middle, cast onto an upright sheet 84 units wide and 36 high at the wall."""
    street(WORK + "/tex/", by_day)
    for thing in bpy.data.objects:
        if thing.name.split(".")[0] in ("fence", "friends", "hoop", "floor", "lamps", "beams", "shade"):
            thing.hide_render = True
    bpy.data.objects["sky"].scale = (1.5, 1, 1.4)
    data = bpy.data.cameras.new("far")
    wide, high, away = 84.0, 36.0, 21 + 25.5
    data.sensor_fit, data.angle, data.shift_y, data.clip_end = "HORIZONTAL", 2 * np.arctan(wide / 2 / away), (high / 2 - 9.6) / wide, 500
    eye = bpy.data.objects.new("far", data)
    eye.location, eye.rotation_euler = (0, 21 - away, 9.6), (np.pi / 2, 0, 0)
    bpy.context.scene.collection.objects.link(eye)
    passes, _ = shoot(eye, (1536, round(1536 * high / wide)), samples, threads)
    air = dict(exposure=DAY_EXPOSURE, haze=(0.34, 0.52, 0.80), haze_most=0.5) if by_day else dict(exposure=1.12, haze=(0.22, 0.085, 0.12), haze_most=0.75)
    look = finish.compose(passes, stands=(1, 1, 1), haze_from=45, haze_reach=170, **air)
    webp(look, "street-back", (2048, round(2048 * high / wide)), 80, OUT if by_day else DUSK)


BAKES = {
    "light-official": lambda *how: light(official, "official", *how),
    "light-street-day": lambda samples, threads: light(lambda tex: street(tex, by_day=True), "street-day", samples // 3, threads, 1024),
    "crowd": crowd,
    "near": near,
    "friends": lambda *how: friends(*how, by_day=True),
    "friends-dusk": friends,
    "backdrop": lambda samples, threads: backdrop(samples // 2, threads, by_day=True),
    "backdrop-dusk": backdrop,
}

if __name__ == "__main__":
    words = sys.argv[sys.argv.index("--") + 1:]
    os.makedirs(OUT, exist_ok=True)
    os.makedirs(DUSK, exist_ok=True)
    for name in words or BAKES:
        bpy.ops.wm.read_factory_settings(use_empty=True)
        BAKES[name](24, 4)
