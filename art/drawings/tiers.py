#!/usr/bin/python3
"""Draws the arena's ten insignia: three of bronze, silver and gold each, then the crowned one."""
import math
from pathlib import Path

PICTURES = Path(__file__).resolve().parents[2] / 'assets/pictures'
INK = '#0A1130'
# Light, middle and dark side, and the gleam on the edge.
METALS = [('#F0B27A', '#8A4A1E', '#5A2C10', '#FFE2C4'), ('#EEF3FF', '#8C9CC4', '#4A5880', '#FFFFFF'),
          ('#FFE680', '#E08C10', '#7A4306', '#FFF8D8'), ('#E7C2FF', '#7A34D8', '#3A1478', '#FFF1FF')]
CROWNED = 3
STARS = {1: [100], 2: [80, 120], 3: [64, 100, 136]}          # where they stand


def path(points):
    return 'M' + 'L'.join(f'{x:.1f} {y:.1f}' for x, y in points) + 'Z'


def star(x, y, r):
    radii = [r if corner % 2 == 0 else r * .46 for corner in range(10)]
    return path((x + math.sin(i * math.pi / 5) * radius, y - math.cos(i * math.pi / 5) * radius) for i, radius in enumerate(radii))


def hexagon(r):
    return path((100 + r * math.sin(i * math.pi / 3), 88 - r * math.cos(i * math.pi / 3)) for i in range(6))


def wing(side, feathers, tier):
    drawn = ''
    for i in reversed(range(feathers)):
        x, y, tip = 100 + side * 40, 62 + i * 17, 100 + side * (98 - i * 9)
        drawn += (f'<path d="M{x} {y}Q{100 + side * 76} {y + 2} {tip} {y - 34 + i * 3}Q{tip - side * 2} {y + 8} {100 + side * 70} {y + 20}L{x} {y + 26}Z" '
                  f'fill="url(#t{tier}m)" stroke="{INK}" stroke-width="6" stroke-linejoin="round"/>')
    return drawn


def gradient(name, top, bottom):
    return f'<linearGradient id="{name}" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{top}"/><stop offset="1" stop-color="{bottom}"/></linearGradient>'


def draw(tier):
    metal, count = (tier - 1) // 3, (tier - 1) % 3 + 1
    light, middle, dark, gleam = METALS[metal]
    shine, shade = f'url(#t{tier}m)', f'url(#t{tier}n)'
    s = f'<defs>{gradient(f"t{tier}m", light, middle)}{gradient(f"t{tier}n", middle, dark)}</defs>'
    if metal:
        s += wing(-1, min(3, metal + 1), tier) + wing(1, min(3, metal + 1), tier)
    for r, fill, line, width in ((66, shine, INK, 14), (66, shine, gleam, 3), (49, shade, dark, 5)):
        s += f'<path d="{hexagon(r)}" fill="{fill}" stroke="{line}" stroke-width="{width}" stroke-linejoin="round"/>'
    s += (f'<circle cx="100" cy="86" r="31" fill="{shine}" stroke="{INK}" stroke-width="5"/>'
          f'<path d="M100 55V117M69 86H131M79 63Q100 86 79 109M121 63Q100 86 121 109" fill="none" stroke="{dark}" stroke-width="4.5"/>')
    if metal == CROWNED:
        s += f'<path d="M62 34L56 2L82 18L100 -8L118 18L144 2L138 34Z" fill="#FFD24A" stroke="{INK}" stroke-width="6" stroke-linejoin="round"/>'
        count = 3
    if count == 2:
        s += f'<circle cx="100" cy="150" r="6" fill="{INK}"/>'
    for x in STARS[count]:
        s += f'<path d="{star(x, 158 if x == 100 else 152, 21)}" fill="#FFE07A" stroke="{INK}" stroke-width="7" stroke-linejoin="round" paint-order="stroke"/>'
    return f'<!-- Drawn by art/drawings/tiers.py. --><svg width="430" height="430" xmlns="http://www.w3.org/2000/svg" viewBox="0 -14 200 200">{s}</svg>\n'


for tier in range(1, 11):
    (PICTURES / f'tier-{tier:02}.svg').write_text(draw(tier))
