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
from street import street
from kit import lamp, material, sky
from render import WORK, shoot
from shapes import Body, ball, box

OUT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/baked/arena")
PERIOD, SLOPE = 32.0, np.radians(9)      # the strip repeats every 32 units; seen 9 degrees from above, the cameras' middle


def flat_eye(at, turn, width):
    data = bpy.data.cameras.new("flat")
    data.type, data.ortho_scale, data.sensor_fit, data.clip_end = "ORTHO", width, "HORIZONTAL", 300
    thing = bpy.data.objects.new("flat", data)
    thing.location, thing.rotation_euler = at, turn
    bpy.context.scene.collection.objects.link(thing)
    return thing


def webp(rgb, name, size, quality=88):
    tx.save(rgb, WORK + "/bake.png")
    subprocess.run(["cwebp", "-quiet", "-q", str(quality), "-resize", *map(str, size), WORK + "/bake.png", "-o", "%s/%s.webp" % (OUT, name)], check=True)


def light(build, name, samples, threads):
    """The light that falls on a floor, with the soft shadows of hoops and table; floors.py lays it on every club's floor."""
    build(WORK + "/tex/")
    for thing in bpy.data.objects:
        if thing.type == "MESH" and thing.name.split(".")[0] != "floor":
            thing.visible_camera = False
        if thing.type == "FONT":
            thing.hide_render = True
    w, d = tx.FLOOR
    passes, _ = shoot(flat_eye((0, 0, 15), (0, 0, 0), w), (768, round(768 * d / w)), samples, threads)
    p = {k: finish.load(v) for k, v in passes.items()}
    np.save("%s/light-%s" % (WORK, name), finish.smooth(p["DiffDir"] + p["DiffInd"], p["Normal"], p["Depth"][..., 0], 5).astype(np.float16))


def crowd(samples, threads):
    """Seventeen rows of people, steps and phones, that join at both ends."""
    rng = np.random.default_rng(21)
    tier, cloth = material("tier", (0.016, 0.024, 0.060), 0.8), material("cloth", rough=0.75)
    rows = [(19.5 + 1.38 * r, 0.35 + 0.70 * r) for r in range(17)]
    stands, lights, places = Body("stands"), Body("lights"), []
    phone, step = material("phone", (0.75, 0.86, 1.0), glow=9), material("step light", (1.0, 0.62, 0.28), glow=0.5)
    for k, (y, z) in enumerate(rows):
        stands.add(box((-60, y - 0.7, z - 0.75), (60, y + 0.7, z)), material=tier)
        for n in range(32):
            x = -16 + n
            if n % 16 == 8:
                for turn in (-PERIOD, 0, PERIOD):
                    lights.add(box((x + turn - 0.35, y - 0.72, z - 0.07), (x + turn + 0.35, y - 0.71, z)), material=step)
            elif rng.random() < 0.95:
                places.append((x + rng.uniform(-0.12, 0.12), y, z, rng.normal(0, 0.1), 1 - 0.03 * k))
    for x, y, z, _, _ in places:
        if rng.random() < 0.02:
            lights.add(ball((x, y - 0.3, z + 2.0), (0.055, 0.03, 0.08), 5, 3), material=phone)
    stands.make()
    lights.make().visible_diffuse = False
    v, f, c = people.crowd(places, rng, 0.45)
    for turn in (-PERIOD, 0, PERIOD):
        b = Body("crowd")
        b.add((v + (turn, 0, 0), f), c, cloth)
        b.make(smooth=True)
    lamp("house", "AREA", (0, 10, 42), (0, 40, 8), 21000, (0.36, 0.52, 1.0), (140, 12), 150)
    lamp("spill", "AREA", (0, 4, 20), (0, 30, 5), 14000, (1.0, 0.80, 0.62), (140, 4), 140)
    sky((0.010, 0.018, 0.045), 1.0)
    up = np.array((0, np.sin(SLOPE), np.cos(SLOPE)))
    low, high = np.dot(up, (0, 19.0, 0.0)), np.dot(up, (0, 42.3, 13.6))
    middle = up * (low + high) / 2 - np.array((0, np.cos(SLOPE), -np.sin(SLOPE))) * 20
    passes, _ = shoot(flat_eye(middle, (np.pi / 2 - SLOPE, 0, 0), PERIOD), (1536, round(1536 * (high - low) / PERIOD)), samples, threads)
    p = {k: finish.load(v) for k, v in passes.items()}
    light = finish.smooth(p["DiffDir"] + p["DiffInd"], p["Normal"], p["Depth"][..., 0], 3) * p["DiffCol"]
    fade = np.linspace(0.34, 0.14, light.shape[0], dtype=np.float32)[:, None, None]
    webp(finish.film((light * finish.STANDS * (1 - fade) + finish.HAZE * fade + p["Emit"]) * finish.EXPOSURE), "crowd-strip", (1024, 512))
    print("strip: foot (y 19, z 0) to head (y 42.3, z 13.6), every %g units" % PERIOD)


def cutout(passes, name, size, exposure, dim=1.0):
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
    Image.fromarray(data).resize(size, 1).save("%s/%s.webp" % (OUT, name), quality=84, method=5)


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


def friends(samples, threads):
    """Two benches of friends at the street court, as a row that repeats every 26 units."""
    global PERIOD
    PERIOD = 26.0
    rng, b = np.random.default_rng(12), Body("friends")
    cloth, plank = material("cloth", rough=0.8, specular=0.2), material("plank", (0.16, 0.085, 0.045), 0.6)
    seated = []
    for x in np.arange(-13 - 26 + 4, 40, 26 / 3):
        for row in range(2):
            b.add(box((x - 3.4, row * 0.95, 0.55 + row * 0.6), (x + 3.4, row * 0.95 + 0.55, 0.66 + row * 0.6)), material=plank)
            if abs(x) < 13:
                seated += [(x + k * 0.98 + rng.uniform(-0.12, 0.12), row * 0.95 + 0.25, row * 0.6, rng.normal(0, 0.3), 1.0) for k in range(-3, 4) if rng.random() < 0.72]
    repeated(b, seated, rng, 0.2, cloth)
    b.make(smooth=True)
    lamp("post", "AREA", (0, -6, 13), (0, 0, 1), 3000, (1.0, 0.76, 0.50), (60, 4), 150)
    lamp("sun", "SUN", (60, 60, 26), (0, 0, 0), 2.6, (1.0, 0.40, 0.19))
    sky((0.16, 0.13, 0.28), 0.9)
    passes, _ = shoot(flat_eye((0, -30, 2), (np.pi / 2, 0, 0), PERIOD), (2048, 316), samples, threads)
    cutout(passes, "street-friends", (1024, 158), 1.12)


def backdrop(samples, threads):
    """All behind the street's fence as seen from the middle, cast onto an upright sheet 84 units wide and 36 high at the wall."""
    street(WORK + "/tex/")
    for thing in bpy.data.objects:
        if thing.name.split(".")[0] in ("fence", "friends", "hoop", "floor", "lamps", "beams"):
            thing.hide_render = True
    bpy.data.objects["sky"].scale = (1.5, 1, 1.4)
    data = bpy.data.cameras.new("far")
    wide, high, away = 84.0, 36.0, 21 + 25.5
    data.sensor_fit, data.angle, data.shift_y, data.clip_end = "HORIZONTAL", 2 * np.arctan(wide / 2 / away), (high / 2 - 9.6) / wide, 500
    eye = bpy.data.objects.new("far", data)
    eye.location, eye.rotation_euler = (0, 21 - away, 9.6), (np.pi / 2, 0, 0)
    bpy.context.scene.collection.objects.link(eye)
    passes, _ = shoot(eye, (1536, round(1536 * high / wide)), samples, threads)
    look = finish.compose(passes, stands=(1, 1, 1), exposure=1.12, haze=(0.22, 0.085, 0.12), haze_from=45, haze_reach=170, haze_most=0.75)
    webp(look, "street-back", (2048, round(2048 * high / wide)), 80)


BAKES = {"light-official": lambda *a: light(official, "official", *a), "light-street": lambda *a: light(street, "street", *a), "crowd": crowd, "near": near,
         "friends": friends, "backdrop": backdrop}

if __name__ == "__main__":
    words = sys.argv[sys.argv.index("--") + 1:]
    os.makedirs(OUT, exist_ok=True)
    for name in words or BAKES:
        bpy.ops.wm.read_factory_settings(use_empty=True)
        BAKES[name](24, 4)
