#!/usr/bin/python3
"""Draws the small pictures that particles show, white so that they can take any colour: ../../assets/baked/effects.

    ./draw.py
"""
import os

import numpy as np
from PIL import Image

OUT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/baked/effects")
SIZE = 64
Y, X = (np.mgrid[0:SIZE * 4, 0:SIZE * 4] + 0.5) / (SIZE * 2) - 1  # four points a pixel each way, y down
R, ANGLE = np.hypot(X, Y), np.arctan2(X, -Y)


def fade(inner, outer, value):
    t = np.clip((outer - value) / (outer - inner), 0, 1)
    return t * t * (3 - 2 * t)


def star(outer, inner):
    """How far the outline of five points is from the middle in each direction."""
    half = np.pi / 5
    turn = np.abs((ANGLE + half) % (2 * half) - half)
    return outer * inner * np.sin(half) / (outer * np.sin(turn) + inner * np.sin(half - turn))


def smoke():
    """A puff of seven soft balls."""
    rng, out = np.random.default_rng(4), np.zeros_like(R)
    for k in range(7):
        a, d = k * 2.4, 0.42 * (k > 0)
        out = 1 - (1 - out) * (1 - 0.55 * fade(0, 0.55 + 0.1 * rng.random(), np.hypot(X - d * np.cos(a), Y - d * np.sin(a))))
    return out * fade(0.6, 1, R)


PICTURES = {
    "glow": fade(0, 1, R) ** 1.6,
    "spark": np.maximum(fade(0, 0.5, R) ** 2, fade(0, 0.09, np.abs(X)) * fade(0, 1, np.abs(Y)) + fade(0, 0.09, np.abs(Y)) * fade(0, 1, np.abs(X))),
    "smoke": smoke(),
    "star": fade(0.95, 1.0, R / star(0.98, 0.46)),
    "paper": fade(0.9, 0.98, np.maximum(np.abs(X) * 1.6, np.abs(Y))),
    "drop": fade(0.94, 1.0, np.where(Y > 0.3, np.hypot(X, Y - 0.3) / 0.62, np.abs(X) / np.maximum(0.62 * np.clip((Y + 0.95) / 1.25, 0, 1) ** 0.8, 1e-3))),
    "ring": fade(0, 0.13, np.abs(R - 0.82)),
    "ray": fade(0, 1, np.abs(X) / (0.2 + 0.39 * (Y + 1))) * fade(-1.4, 1, Y) * fade(-0.98, -1, Y),
    "plus": fade(0.9, 1.0, np.maximum(np.minimum(np.abs(X), np.abs(Y)) / 0.3, np.maximum(np.abs(X), np.abs(Y)) / 0.9)),
}

os.makedirs(OUT, exist_ok=True)
for name, cover in PICTURES.items():
    cover = np.clip(cover, 0, 1).reshape(SIZE, 4, SIZE, 4).mean((1, 3))
    picture = np.full((SIZE, SIZE, 4), 255, np.uint8)
    picture[..., 3] = np.round(cover * 255)
    Image.fromarray(picture).save(os.path.join(OUT, name + ".webp"), lossless=True, exact=True)
