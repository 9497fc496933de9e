"""What needs rays of light: the sun on the street's floor, and the city behind its fence, by day and at dusk.

    blender -b --python-exit-code 1 --python bake.py [-- light-street-day backdrop …]        all, or those named
"""
import os
import subprocess
import sys

import bpy
import numpy as np

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import finish
import textures as tx
from street import street
from render import WORK, shoot

OUT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/baked/arena")
DUSK = WORK + "/dusk"                    # where pictures.py finds what it turns into night
DAY_EXPOSURE = 0.95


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
    """The light that falls on a floor; pictures.py lays it on the paint."""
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
    "light-street-day": lambda samples, threads: light(lambda tex: street(tex, by_day=True), "street-day", samples // 3, threads, 1024),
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
