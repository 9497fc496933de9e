#!/usr/bin/python3
"""Draws the arena's ten insignia: three of bronze, silver and gold each, then the crowned one."""
import math, os
OUT = os.path.join(os.path.dirname(os.path.abspath(__file__)), '../../assets/pictures')
METALS = [('#F0B27A', '#8A4A1E', '#5A2C10', '#FFE2C4'), ('#EEF3FF', '#8C9CC4', '#4A5880', '#FFFFFF'), ('#FFE680', '#E08C10', '#7A4306', '#FFF8D8'), ('#E7C2FF', '#7A34D8', '#3A1478', '#FFF1FF')]
def star(x, y, r):
    p = [(x + math.sin(i * math.pi / 5) * (r if i % 2 == 0 else r * .46), y - math.cos(i * math.pi / 5) * (r if i % 2 == 0 else r * .46)) for i in range(10)]
    return 'M' + 'L'.join(f'{a:.1f} {b:.1f}' for a, b in p) + 'Z'
def feather(side, rows, tier):
    out = ''
    for i in reversed(range(rows)):
        x, y, tip = 100 + side * 40, 62 + i * 17, 100 + side * (98 - i * 9)
        out += f'<path d="M{x} {y}Q{100 + side * 76} {y + 2} {tip} {y - 34 + i * 3}Q{tip - side * 2} {y + 8} {100 + side * 70} {y + 20}L{x} {y + 26}Z" fill="url(#t{tier}m)" stroke="#0A1130" stroke-width="6" stroke-linejoin="round"/>'
    return out
for tier in range(1, 11):
    metal, stars = (tier - 1) // 3, (tier - 1) % 3 + 1
    a, b, c, d = METALS[metal]
    s = (f'<defs><linearGradient id="t{tier}m" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{a}"/><stop offset="1" stop-color="{b}"/></linearGradient>'
         f'<linearGradient id="t{tier}n" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{b}"/><stop offset="1" stop-color="{c}"/></linearGradient></defs>')
    if metal: s += feather(-1, min(3, metal + 1), tier) + feather(1, min(3, metal + 1), tier)
    hexa = lambda r: 'M' + 'L'.join(f'{100 + r * math.sin(i * math.pi / 3):.1f} {88 - r * math.cos(i * math.pi / 3):.1f}' for i in range(6)) + 'Z'
    s += f'<path d="{hexa(66)}" fill="url(#t{tier}m)" stroke="#0A1130" stroke-width="14" stroke-linejoin="round"/><path d="{hexa(66)}" fill="url(#t{tier}m)" stroke="{d}" stroke-width="3" stroke-linejoin="round"/>'
    s += f'<path d="{hexa(49)}" fill="url(#t{tier}n)" stroke="{c}" stroke-width="5" stroke-linejoin="round"/>'
    s += (f'<circle cx="100" cy="86" r="31" fill="url(#t{tier}m)" stroke="#0A1130" stroke-width="5"/><path d="M100 55V117M69 86H131M79 63Q100 86 79 109M121 63Q100 86 121 109" fill="none" stroke="{c}" stroke-width="4.5"/>')
    if metal == 3: s += '<path d="M62 34L56 2L82 18L100 -8L118 18L144 2L138 34Z" fill="#FFD24A" stroke="#0A1130" stroke-width="6" stroke-linejoin="round"/>'; places = []
    places = {1: [100], 2: [80, 120], 3: [64, 100, 136]}[3 if metal == 3 else stars]
    if places == [80, 120]: s += '<circle cx="100" cy="150" r="6" fill="#0A1130"/>'
    for x in places:
        y = 158 if x == 100 else 152
        s += f'<path d="{star(x, y, 21)}" fill="#FFE07A" stroke="#0A1130" stroke-width="7" stroke-linejoin="round" paint-order="stroke"/>'
    with open(f'{OUT}/tier-{tier:02d}.svg', 'w') as f: f.write(f'<svg width="430" height="430" xmlns="http://www.w3.org/2000/svg" viewBox="0 -14 200 200">{s}</svg>\n')
