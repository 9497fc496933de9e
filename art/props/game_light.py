"""The town's light as the game draws it: a few constants, no rays.

Directions as in the scripts (z up, y away); `filed` gives them in the game's axes.
"""
import numpy as np

unit = lambda *v: np.array(v) / np.linalg.norm(v)

LIGHTS = {
    "morning": dict(sun=(unit(0.95, -0.42, 0.92), (1.42, 1.08, 0.70)), front=(unit(-0.6, -0.6, 0.5), (0.16, 0.17, 0.20)), sky=(0.24, 0.32, 0.56), ground=(0.33, 0.27, 0.20),
                    shadow=(0.36, 0.44, 0.66), shine=0.1, dusk=0.0, exposure=0.66, air=(0.30, 0.42, 0.62)),
    "evening": dict(sun=(unit(0.95, 0.62, 0.52), (0.62, 0.21, 0.075)), front=(unit(-0.3, -0.9, 0.6), (0.24, 0.18, 0.27)), sky=(0.085, 0.085, 0.29), ground=(0.20, 0.105, 0.085),
                    shadow=(0.60, 0.70, 0.92), shine=1.7, dusk=1.0, exposure=1.0, air=(0.13, 0.065, 0.21)),
}
LAMP = np.array((1.0, 0.40, 0.085))


def shade(name, normal, colour):
    """Light that leaves a surface, before exposure and film curve; colour has four values."""
    l = LIGHTS[name]
    dot = lambda way: np.maximum(normal @ way, 0)[..., None]
    up = normal[..., 2:3] * 0.5 + 0.5
    light = dot(l["sun"][0]) * l["sun"][1] + dot(l["front"][0]) * l["front"][1] + np.array(l["ground"]) * (1 - up) + np.array(l["sky"]) * up
    c, a = colour[..., :3], colour[..., 3:]
    return c * light * (1 - 0.88 * l["dusk"] * np.minimum(a * 2, 1)) + np.where(a > 0.75, c, LAMP) * a * l["shine"]


def shadow(name, points, n=24):
    """The outline of a thing's shadow on the ground: the hull of its points, pushed down along the light."""
    way = LIGHTS[name]["sun"][0]
    p = np.asarray(points)[:, :2] - np.asarray(points)[:, 2:3] * way[:2] / way[2]
    a = np.arange(n) * 2 * np.pi / n                    # the farthest point in each of n directions
    pick = np.unique([int(np.argmax(p @ (np.cos(t), np.sin(t)))) for t in a])
    q = p[pick]
    mid = q.mean(0)
    return q[np.argsort(np.arctan2(q[:, 1] - mid[1], q[:, 0] - mid[0]))]


def filed(name):
    """The same constants for the index."""
    l = LIGHTS[name]
    turn = lambda v: [round(float(q), 3) for q in (v[0], v[2], v[1])]
    return {k: {"from": turn(v[0]), "colour": list(v[1])} if k in ("sun", "front") else list(v) if isinstance(v, tuple) else v for k, v in l.items()}
