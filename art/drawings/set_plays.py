#!/usr/bin/python3
"""Draws the set plays of the play book as a coach would: assets/pictures/set-01.svg and so on."""
import sys
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
sys.path.append(str(ROOT / 'tools/plays'))
from compile import compiled

COURT = ('<rect width="300" height="260" rx="22" fill="#16306F"/><g fill="none" stroke="#fff" stroke-opacity=".34" stroke-width="5">'
         '<path d="M102 0V110H198V0M20 0V54A136 136 0 0 0 280 54V0"/><path d="M102 110a48 40 0 0 0 96 0"/></g>'
         '<path d="M128 10h44" stroke="#fff" stroke-width="6" stroke-linecap="round"/><circle cx="150" cy="24" r="11" fill="none" stroke="#FF8A1F" stroke-width="5"/>')


def spot(p):
    """Units of the floor to the picture: the attacked basket above."""
    return min(286, max(14, 150 - p[1] * 11.2)), min(244, max(18, 24 + (21.7 - p[0]) * 10.6))


def arrow(a, b, colour, width):
    dx, dy = b[0] - a[0], b[1] - a[1]
    n = max(1, (dx * dx + dy * dy) ** .5)
    dx, dy = dx / n * 15, dy / n * 15
    return (f'<path d="M{b[0] - dx + dy * .7:.0f} {b[1] - dy - dx * .7:.0f}L{b[0]:.0f} {b[1]:.0f}L{b[0] - dx - dy * .7:.0f} {b[1] - dy + dx * .7:.0f}" '
            f'fill="none" stroke="{colour}" stroke-width="{width}" stroke-linecap="round" stroke-linejoin="round"/>')


def draw(play):
    lines, men, passes = [], [], []
    for slot, man in enumerate(play['teamLeft'], 1):
        way = [spot(man['position'])]
        for name, _, *target in man['actionList']:
            if not target or isinstance(target[0], str): continue
            if name.startswith('pass'): passes.append((way[-1], spot((target[0][0], target[0][-1]))))
            elif len(target[0]) == 2 and abs(spot(target[0])[0] - way[-1][0]) + abs(spot(target[0])[1] - way[-1][1]) > 30: way.append(spot(target[0]))
        hero = slot == play['shotPlayerNumber']
        colour, width = ('#FFB03D', 10) if hero else ('#A9BFF5', 6)
        if len(way) > 1 and (hero or sum(abs(a - b) for a, b in zip(way[0], way[-1])) > 50):       # small steps only confuse
            lines.append(f'<path d="M{"L".join(f"{x:.0f} {y:.0f}" for x, y in way)}" fill="none" stroke="{colour}" stroke-width="{width}" '
                         f'stroke-linejoin="round" stroke-linecap="round"/>' + arrow(way[-2], way[-1], colour, width))
        x, y = way[0]
        men.append(f'<circle cx="{x:.0f}" cy="{y:.0f}" r="{17 if hero else 13}" fill="{"#FF8A1F" if hero else "#7FA2F2"}" stroke="#0B1230" stroke-width="4"/>')
    throws = [f'<path d="M{a[0]:.0f} {a[1]:.0f}L{b[0]:.0f} {b[1]:.0f}" stroke="#FFE07A" stroke-width="6" stroke-dasharray="3 13" stroke-linecap="round"/>' for a, b in passes]
    return f'<svg width="520" height="451" xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 260">{COURT}{"".join(lines + throws + men)}</svg>\n'


book = compiled()
for number in range(1, 17):
    (ROOT / f'assets/pictures/set-{number:02}.svg').write_text(draw(book[f's{number}']))
