#!/usr/bin/python3
"""Draws the small pictures that particles show, into ../../assets/baked/effects. They are white, so that they can take any
colour; only the flames bring their own.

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
    "plus": fade(0.25, 0.31, np.minimum(np.hypot(X, np.maximum(np.abs(Y) - 0.62, 0)), np.hypot(Y, np.maximum(np.abs(X) - 0.62, 0)))),
}

os.makedirs(OUT, exist_ok=True)
for name, cover in PICTURES.items():
    cover = np.clip(cover, 0, 1).reshape(SIZE, 4, SIZE, 4).mean((1, 3))
    picture = np.full((SIZE, SIZE, 4), 255, np.uint8)
    picture[..., 3] = np.round(cover * 255)
    Image.fromarray(picture).save(os.path.join(OUT, name + ".webp"), lossless=True, exact=True)


# ---------------------------------------------------------------- flames: one tongue of fire, from its birth to its last wisp
FLAME_SIZE, FLAME_COLUMNS, FLAME_ROWS = 96, 4, 4


def cloud(x, y, seed):
    """Smooth noise from 0 to 1 at any places; it repeats after eight cells."""
    cells = np.random.default_rng(seed).random((8, 8))
    column, row = np.floor(x).astype(int), np.floor(y).astype(int)
    across, along = x - column, y - row
    across, along = across * across * (3 - 2 * across), along * along * (3 - 2 * along)
    at = lambda i, j: cells[(row + j) % 8, (column + i) % 8]
    return (at(0, 0) * (1 - across) + at(1, 0) * across) * (1 - along) + (at(0, 1) * (1 - across) + at(1, 1) * across) * along


def flame(age):
    """`age` runs from 0 to 1. Returns colours with their cover, at twice the size. Its edges are thin: many tongues
    that overlap make one fire."""
    side = np.linspace(-1, 1, FLAME_SIZE * 2)[None, :]
    height = np.linspace(1, 0, FLAME_SIZE * 2)[:, None]
    rise = height * 2.4 - age * 3.4
    lick = (cloud(side * 0.5 + 3, rise, 1) - 0.5) * 0.9 + (cloud(side * 1.6, rise * 2.1, 2) - 0.5) * 0.35
    bent = side + (lick - 0.11) * height  # on the whole it stands upright
    tall = 0.97 * (0.6 + 0.4 * min(age * 4, 1))
    up = np.clip(height / tall, 0, 1)
    width = 0.62 * np.sqrt(np.clip(up * 3.5, 0, 1)) * (1 - up) ** 0.85 * (1 - 0.3 * age)
    heat = 1 - np.abs(bent) / np.maximum(width, 1e-3)
    heat = heat - (cloud(side * 2.2 + 1, rise * 1.5, 3) - 0.3) * 1.6 * age * (0.5 + height)  # it tears as it dies
    cover = np.clip(heat / 0.6, 0, 1) ** 1.3 * (height < tall) * fade(0.3, 0.02, height)  # it stands on nothing: its root melts away
    warmth = np.clip(heat * 1.25 - height * 0.55 - age * 0.3 + 0.1, 0, 1)
    steps = (0, 0.15, 0.4, 0.7, 0.95)
    tones = np.array([(0.93, 0.16, 0.02), (1.0, 0.33, 0.03), (1.0, 0.58, 0.08), (1.0, 0.84, 0.28), (1.0, 0.97, 0.74)])
    rgb = np.dstack([np.interp(warmth, steps, tones[:, channel]) for channel in range(3)])
    return np.dstack([rgb, np.clip(cover, 0, 1)])


def flames():
    sheet = np.zeros((FLAME_SIZE * FLAME_ROWS, FLAME_SIZE * FLAME_COLUMNS, 4))
    for number in range(FLAME_COLUMNS * FLAME_ROWS):
        picture = flame((number + 0.5) / (FLAME_COLUMNS * FLAME_ROWS))
        picture = picture.reshape(FLAME_SIZE, 2, FLAME_SIZE, 2, 4).mean((1, 3))
        top, left = number // FLAME_COLUMNS * FLAME_SIZE, number % FLAME_COLUMNS * FLAME_SIZE
        sheet[top:top + FLAME_SIZE, left:left + FLAME_SIZE] = picture
    Image.fromarray(np.round(sheet * 255).astype(np.uint8)).save(os.path.join(OUT, "flames.webp"), quality=90, exact=True)


flames()
