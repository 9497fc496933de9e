"""From light passes to a picture: smoothing, haze, bloom and the film curve that the game's own shader uses.

The curve and the haze are written so that they can be copied into a fragment shader line by line.
"""
import numpy as np

EXPOSURE = 0.86
HAZE = np.array((0.012, 0.026, 0.075), np.float32)    # navy air
HAZE_FROM, HAZE_REACH, HAZE_MOST = 34.0, 60.0, 0.60
BLACK = np.array((0.003, 0.007, 0.022), np.float32)   # nothing is darker than this navy
STANDS = np.array((0.66, 0.90, 1.50), np.float32)     # what lies behind the court is graded towards navy


def load(path):
    import bpy
    image = bpy.data.images.load(path)
    w, h = image.size
    data = np.empty(w * h * 4, np.float32)
    image.pixels.foreach_get(data)
    bpy.data.images.remove(image)
    return np.nan_to_num(data.reshape(h, w, 4)[::-1, :, :3], nan=0.0, posinf=0.0, neginf=0.0)


def soft(a):
    """The mean of three by three."""
    p = np.pad(a, 1, mode="edge")
    rows = p[:-2] + p[1:-1] + p[2:]
    return (rows[:, :-2] + rows[:, 1:-1] + rows[:, 2:]) / 9


def smooth(light, normal, depth, rounds=4, grip=4.0):
    """Evens out sampling noise, without crossing edges of shape or strong edges of light."""
    around = ((1, 0, 2.0), (-1, 0, 2.0), (0, 1, 2.0), (0, -1, 2.0), (1, 1, 1.0), (1, -1, 1.0), (-1, 1, 1.0), (-1, -1, 1.0))
    h, w = depth.shape
    for k in range(rounds):
        step = 2 ** k
        pad = lambda a: np.pad(a, ((step, step), (step, step)) + ((0, 0),) * (a.ndim - 2), mode="edge")
        tone = soft(soft(light.mean(2)))
        pl, pn, pd, pt = pad(light), pad(normal), pad(depth), pad(tone)
        total, weight = np.zeros_like(light), np.zeros((h, w), np.float32)
        for dx, dy, amount in around:
            at = (slice(step + dy * step, step + dy * step + h), slice(step + dx * step, step + dx * step + w))
            like = np.clip(np.einsum("ijk,ijk->ij", pn[at], normal), 0, 1) ** 24
            near = np.exp(-np.abs(pd[at] - depth) / (0.012 * depth * step + 0.02))
            lit = np.exp(-np.abs(pt[at] - tone) * grip / (np.minimum(pt[at], tone) + 0.05))
            g = amount * like * near * lit + (0.02 if k == 0 else 0)
            total += pl[at] * g[..., None]
            weight += g
        own = 4 * np.clip(weight / 4, 0.02 if k == 0 else 1, 1)      # a pixel without a like one nearby takes the mean of those around
        light = (total + light * own[..., None]) / (weight + own)[..., None]
    return light


def blur(a, radius):
    """A soft blur by repeated box means."""
    r = max(int(radius), 1)
    for _ in range(3):
        for axis in (0, 1):
            pad = [(0, 0)] * a.ndim
            pad[axis] = (r + 1, r)
            c = np.cumsum(np.pad(a, pad, mode="edge"), axis=axis, dtype=np.float64)
            n = a.shape[axis]
            hi = np.take(c, np.arange(2 * r + 1, 2 * r + 1 + n), axis=axis)
            lo = np.take(c, np.arange(0, n), axis=axis)
            a = ((hi - lo) / (2 * r + 1)).astype(np.float32)
    return a


def lens(light, amount, radius):
    """Blurs what is far; what is sharp does not bleed into it."""
    keep = np.clip(amount * 4, 0, 1)[..., None]
    for r, low in ((radius * 0.5, 0.0), (radius, 0.5)):
        mask = np.clip(amount * 6, 0, 1)[..., None] + 1e-4
        wide = blur(np.minimum(light, 12) * mask, r) / blur(mask, r)
        a = np.clip((amount - low) * 2, 0, 1)[..., None] * keep
        light = light * (1 - a) + wide * a
    return light


def film(x):
    """The film curve: soft shoulder, firm blacks, colours kept in the lights."""
    x = x * 0.82
    return np.clip((x * (2.51 * x + 0.03)) / (x * (2.43 * x + 0.59) + 0.14), 0, 1)


def compose(passes, haze=HAZE, haze_from=HAZE_FROM, haze_reach=HAZE_REACH, haze_most=HAZE_MOST, exposure=EXPOSURE,
            bloom=0.10, rounds=4, focus=None, stands=STANDS):
    p = {k: load(v) for k, v in passes.items()}
    depth = np.minimum(p["Depth"][..., 0], 400.0)
    normal = p["Normal"]
    h, w = depth.shape
    diffuse = smooth(p["DiffDir"] + p["DiffInd"], normal, depth, rounds) * p["DiffCol"]
    gloss = smooth(p["GlossDir"] + p["GlossInd"], normal, depth, max(rounds - 1, 1), grip=1.5) * p["GlossCol"]
    clear = (p["TransDir"] + p["TransInd"]) * p["TransCol"]
    glow = p["Emit"] + p["Env"]
    light = diffuse + gloss + clear
    far = haze_most * (1 - np.exp(-np.maximum(depth - haze_from, 0) / haze_reach))[..., None]
    behind = np.clip((depth - haze_from - 8) / 16, 0, 1)[..., None]
    light = light * (1 + behind * (np.asarray(stands, np.float32) - 1))
    light = light * (1 - far) + np.asarray(haze, np.float32) * far + glow * (1 - far * 0.5)
    light = light * exposure
    if focus:                                            # the stands are baked soft, so that players stand out
        near, reach, most = focus
        amount = np.clip((depth - near) / reach, 0, 1)
        light = lens(light, amount, most * h / 960)
    bright = np.maximum(light - 0.9, 0)
    bright = np.minimum(bright, 6.0)
    size = h / 960
    halo = blur(bright, 3 * size) * 0.5 + blur(bright, 10 * size) * 0.3 + blur(bright, 34 * size) * 0.35
    light = light + halo * bloom * 6
    y, x = np.mgrid[0:h, 0:w].astype(np.float32)
    edge = ((x / w - 0.5) * 1.15) ** 2 + ((y / h - 0.47) * 1.12) ** 2
    light *= (1 - 0.85 * np.clip(edge - 0.05, 0, 1))[..., None]
    light *= 1 - 0.38 * np.clip((y / h - 0.70) / 0.30, 0, 1)[..., None]     # rest for the cards below
    out = film(light + BLACK)
    grey = out.mean(2, keepdims=True)
    return np.clip(grey + (out - grey) * 1.03, 0, 1)
