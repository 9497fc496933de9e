#!/usr/bin/python3
"""Paints what the town's ground is made of, into ../../assets/baked/town: `village`, one plot with its half of the streets
around it, `lawn`, grass, and `lake`, water. All go on without a seam. The points of the ground have the colours; these pictures only
lighten and darken them: middle grey leaves a colour as it is.

    ./village_ground.py
"""
import os

import numpy as np
from PIL import Image

OUT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/baked/town")
STEP, STREET = 20 / 8 ** 0.5, 1.75                      # as in town.py
SLABS = 12                                              # on one plot's length, three of them across a street
rng = np.random.default_rng(4)


def soft(inner, outer, value):
    """1 up to `inner`, 0 from `outer` on."""
    t = np.clip((outer - value) / (outer - inner), 0, 1)
    return t * t * (3 - 2 * t)


def noise(size, finest, widest):
    """Clouds between two sizes in pixels, about -1 to 1, which go on beyond the edges."""
    f = np.hypot(*np.meshgrid(np.fft.fftfreq(size), np.fft.fftfreq(size)))
    waves = np.fft.fft2(rng.normal(size=(size, size))) * ((f > 1 / widest) & (f < 1 / finest)) / np.maximum(f, 1e-6)
    out = np.fft.ifft2(waves).real
    return np.clip(out / out.std() / 2.2, -1, 1)


def save(name, light):
    Image.fromarray(np.round(np.clip(light * 0.5, 0, 1) * 255).astype(np.uint8)).save(os.path.join(OUT, name + ".webp"), quality=90)


def grass(size):
    return (1 + 0.05 * noise(size, 3, 9) + 0.06 * noise(size, 24, 140))[..., None] * (1 + 0.05 * noise(size, 30, 200)[..., None] * np.array((1.0, 0.1, -0.6)))


def paving(size, u, v):
    """Slabs, each of its own tone; where two streets meet, a ball is laid out in darker stone."""
    i, j = u / STEP * SLABS + 0.5, v / STEP * SLABS + 0.5
    pick = lambda q: np.floor(q).astype(int) % SLABS
    tone = rng.uniform(-1, 1, (SLABS, SLABS))[pick(j), pick(i)]
    gap = np.minimum(0.5 - np.abs(i % 1 - 0.5), 0.5 - np.abs(j % 1 - 0.5))
    lit = soft(0.05, 0.13, np.minimum(i % 1, 1 - j % 1)) - soft(0.05, 0.13, np.minimum(1 - i % 1, j % 1))
    stone = (1 + 0.045 * tone + 0.03 * noise(size, 2, 8)) * (1 - 0.20 * soft(0.02, 0.055, gap)) + 0.035 * lit
    x, y = (np.where(w > 0, w - STEP / 2, w + STEP / 2) for w in (u, v))  # from the crossing's middle
    right, up, far = (x - y) / 2 ** 0.5, (x + y) / 2 ** 0.5, np.hypot(x, y)
    line = lambda d: soft(0.025, 0.05, np.abs(d))
    inside = soft(0.70, 0.73, far)
    seams = np.maximum.reduce([line(right), line(up), line(np.hypot(np.abs(right) - 0.98, up) - 0.66)]) * inside
    ball = (1 + 0.03 * noise(size, 2, 8))[..., None] * np.array((1.06, 0.85, 0.62)) * (1 - 0.5 * np.maximum(seams, line(far - 0.72)))[..., None]
    return stone[..., None] * (1 - inside[..., None]) + ball * inside[..., None]


def water(size, cells=26):
    """Sunlight on ripples: bright lines that lie where two of some strewn points are equally near."""
    points = rng.random((cells, 2))
    at = (np.arange(size) + 0.5) / size
    bend = lambda: 0.035 * noise(size, 24, 200)[..., None]
    x, y = (at[None, :, None] + bend() - points[:, 0] + 0.5) % 1 - 0.5, (at[:, None, None] + bend() - points[:, 1] + 0.5) % 1 - 0.5
    near = np.sort(np.hypot(x, y), 2)
    line = np.exp(-(near[..., 1] - near[..., 0]) / 0.022)
    return (0.97 + 0.06 * noise(size, 20, 120) + 0.24 * line)[..., None] * np.ones(3)


size = 384
at = ((np.arange(size) + 0.5) / size - 0.5) * STEP
u, v = np.meshgrid(at, at)
edge = np.maximum(np.abs(u), np.abs(v)) - (STEP - STREET) / 2   # below 0 on the plot
shade = np.array((1.0, 0.90, 0.62))
ground = np.where(edge[..., None] < 0, grass(size), paving(size, u, v))
ground *= 1 - 0.24 * (soft(0, 0.22, edge) * (edge > 0))[..., None] * shade      # the kerb keeps light from the street,
ground *= 1 - 0.50 * soft(-0.62, -0.10, edge)[..., None] * shade                # and a house from its lawn
save("village", ground)
save("lawn", grass(256))
save("lake", water(192))
