"""Writes every prop as a glTF 2.0 binary, and an index with their names.

    blender -b --python export.py

Colours are linear, corners already darkened. COLOR_0's alpha is no transparency: 0.5 is a window lit from inside, 1 a sign.
The index speaks the game's axes, z away from the viewer; a building's shadow is its outline on the ground, (x, z), once it
stands on its plot.
"""
import json
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)
import numpy as np

import buildings as b
import courses
import game_light
import hats
import town
import trophies
from gltf import File
from solid import rotation

OUT = os.path.join(HERE, "../build/props")
BUILD = [(0.0, dict(h=0.03, w=0.7)), (0.28, dict(h=1.16, w=0.94)), (0.42, dict(h=0.92, w=1.04)), (0.54, dict(h=1.04, w=0.99)), (0.65, dict())]


index = {}


def save(group, name, solid, title=None, clips=(), shade=0.35, ground=True, both=False, **more):
    f = File()
    f.both = both
    node = f.node(name, f.mesh(solid, name, shade, ground))
    for clip, rows in clips:
        f.clip(clip, rows, node)
    path = "%s/%s.glb" % (group, name)
    f.write(os.path.join(OUT, path))
    index.setdefault(group, []).append({"name": name, **({"title": title} if title else {}), "file": path[:-4], "triangles": f.size, **({"clips": [c for c, _ in clips]} if clips else {}),
                                        "low": [round(float(v), 2) for v in (*f.low[:2], -f.high[2])], "high": [round(float(v), 2) for v in (*f.high[:2], -f.low[2])], **more})


def shadows(solid):
    """Outlines for both times of the day."""
    v = np.concatenate([p.v for p, *_ in solid.parts]) @ rotation(z=45).T
    return {name: [[round(float(x), 2), round(float(y), 2)] for x, y in game_light.shadow(name, v, 16)] for name in game_light.LIGHTS}


def village():
    """Everything of the town that is no building: one file, small things share their meshes."""
    f, meshes, triangles = File(), {}, 0
    f.node("ground", f.mesh(town.ground(), "ground", 0))
    f.node("arena", f.mesh(town.arena(), "arena", 0.35), *town.ARENA)
    triangles = f.size
    for k, (kind, x, y, turn, size) in enumerate(town.places()):
        if kind not in meshes:
            before = f.size
            meshes[kind] = (f.mesh(town.KINDS[kind](), kind, 0.45), f.size - before)
        mesh, count = meshes[kind]
        triangles += count
        f.node("%s.%d" % (kind, k), mesh, x, y, 8.5 if kind == "balloon" else 0.1 if abs(x) + abs(y) < 25 else 0.02, turn, size)
    for k, (x, y) in sorted(town.SLOTS.items()):
        f.node("slot.%02d" % k, None, x, y, 0.1, 45)
    f.write(os.path.join(OUT, "town/town.glb"))
    index["town"] = [{"name": "town", "file": "town/town", "triangles": triangles, "slots": {k: [round(x, 2), 0.1, round(y, 2)] for k, (x, y) in sorted(town.SLOTS.items())}, "slot_turn": -45,
                      "light": {name: game_light.filed(name) for name in game_light.LIGHTS}}]


if __name__ == "__main__":
    village()
    for k, (title, make) in enumerate(b.BUILDINGS):
        for g in range(3):
            solid = make(g)
            save("buildings", "building-%02d-%d" % (k + 1, g + 1), solid, title, [("Build", BUILD)], id=k + 1, shape=g + 1, shadow=shadows(solid))
    save("town", "site", b.site(), clips=[("Build", BUILD)])
    save("town", "empty", b.empty())
    save("town", "bubble", b.bubble(), shade=0.15, ground=False)
    for name, make in hats.HATS.items():
        save("hats", name, make(), clips=[("idle", hats.IDLE), ("jump", hats.JUMP), ("open", hats.OPEN)], shade=0.3, ground=False, both=True)
    for kind in hats.CHIPS:
        save("hats", "chip_" + kind, hats.chip(kind), clips=[("CoinUp1", hats.COIN_UP)], shade=0.2, ground=False)
    save("hats", "chip_covered", hats.covered(), clips=[("CoinUp1", hats.COIN_UP)], shade=0.2, ground=False)
    save("hats", "stage", hats.stage(), shade=0.3, ground=False)
    save("hats", "rays", hats.rays(), shade=0)
    for k, make in enumerate(trophies.CUPS):
        save("trophies", "cup_league_%d" % (k + 1), make(), shade=0.25, ground=False)
    for k, (name, *_) in enumerate(trophies.RINGS):
        save("trophies", name, trophies.make_ring(k), shade=0.2, ground=False)
    for name, look in trophies.MEDALS.items():
        save("trophies", name, trophies.medal(*look), shade=0.2, ground=False)
    save("trophies", "victory_stage", trophies.victory_stage(), shade=0.25, ground=False)
    for name, make in courses.PIECES.items():
        save("courses", name, make(), shade=0.3, ground=name not in ("dunk_basket", "dunk_coin", "dunk_hand", "run_gold_bar") and "hanging" not in name)
    with open(os.path.join(OUT, "index.json"), "w") as f:
        f.write("{\n" + ",\n".join(' "%s": [\n  %s\n ]' % (g, ",\n  ".join(json.dumps(r) for r in rows)) for g, rows in index.items()) + "\n}\n")
    print("TOWN", index["town"][0]["triangles"], "+", [sum(r["triangles"] for r in index["buildings"] if r["shape"] == g) for g in (1, 2, 3)])
    print("OVER", [(r["name"], r["triangles"]) for r in index["buildings"] if r["triangles"] > 900])
    print("WIDE", [(r["name"], r["low"], r["high"]) for r in index["buildings"] if max(r["high"][0], r["high"][2], -r["low"][0], -r["low"][2]) > 2.95])
