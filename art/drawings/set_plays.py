#!/usr/bin/python3
"""Draws the set plays of the play book as a coach would: assets/pictures/set-01.svg and so on.

Orange is the man who scores, with his way; a bar ends the way of a man who screens, dots are passes. Everybody else only
makes room: he gets no line."""
import sys
from pathlib import Path

import numpy as np

ROOT = Path(__file__).resolve().parents[2]
sys.path.append(str(ROOT / 'tools/plays'))
from compile import compiled

COURT = ('<rect width="300" height="260" rx="22" fill="#16306F"/><g fill="none" stroke="#fff" stroke-opacity=".34" stroke-width="5">'
         '<path d="M102 0V110H198V0M20 0V54A136 136 0 0 0 280 54V0"/><path d="M102 110a48 40 0 0 0 96 0"/></g>'
         '<path d="M128 10h44" stroke="#fff" stroke-width="6" stroke-linecap="round"/><circle cx="150" cy="24" r="11" fill="none" stroke="#FF8A1F" stroke-width="5"/>')
SCORER, HELPER = ('#FFB03D', 10), ('#A9BFF5', 7)     # colour and width of their ways
STEP = 24                                            # shorter ones would only make a way crooked


def spot(p):
    """Units of the floor to the picture: the attacked basket above."""
    return np.array([np.clip(150 - p[-1] * 11.2, 20, 280), np.clip(24 + (21.7 - p[0]) * 10.6, 30, 238)])


def path(points, colour, width):
    d = 'M' + ' '.join(f'{x:.0f} {y:.0f}' for x, y in points[:1])
    for before, a, b, after in zip([points[0], *points], points, points[1:], [*points[2:], points[-1]]):
        d += 'C' + ' '.join(f'{x:.0f} {y:.0f}' for x, y in (a + (b - before) / 6, b - (after - a) / 6, b))
    return f'<path d="{d}" fill="none" stroke="{colour}" stroke-width="{width}" stroke-linejoin="round" stroke-linecap="round"/>'


def end(a, b, colour, width, bar):
    """An arrow, or the bar of a screen."""
    ahead = (b - a) / max(np.linalg.norm(b - a), 1) * 16
    aside = np.array([-ahead[1], ahead[0]])
    corners = [b - aside, b + aside] if bar else [b - ahead - aside * .7, b, b - ahead + aside * .7]
    return (f'<path d="M{"L".join(f"{x:.0f} {y:.0f}" for x, y in corners)}" fill="none" stroke="{colour}" stroke-width="{width}" '
            'stroke-linecap="round" stroke-linejoin="round"/>')


def ways(man, until):
    """His ways to a screen and on from there, as (points, whether he screens at the end); and his passes."""
    at, time, way, found, passes = spot(man['position']), 0, [spot(man['position'])], [], []
    for name, seconds, *target in man['actionList']:
        if time > until:
            break
        time += seconds
        there = spot(target[0]) if target and not isinstance(target[0], str) else None
        if name.startswith('pass'):
            passes.append((at, there))
        elif name == 'cross_arm':
            found.append((way if at is way[-1] else way + [at], True))
            way = [at]
        elif there is not None and not name.startswith('look'):
            at = there
            if np.linalg.norm(at - way[-1]) > STEP:
                way.append(at)
    return found + [(way, False)], passes


def length(points):
    return sum(np.linalg.norm(b - a) for a, b in zip(points, points[1:]))


def circle(man, radius, colour):
    x, y = spot(man['position'])
    return f'<circle cx="{x:.0f}" cy="{y:.0f}" r="{radius}" fill="{colour}" stroke="#0B1230" stroke-width="4"/>'


def draw(play):
    below, above, throws = [], [], []
    scorer = play['teamLeft'][play['shotPlayerNumber'] - 1]
    shot = sum(action[1] for action in scorer['actionList'][:-1])
    for man in play['teamLeft']:
        found, passes = ways(man, shot - .1)
        throws += [f'<path d="M{a[0]:.0f} {a[1]:.0f}L{b[0]:.0f} {b[1]:.0f}" stroke="#FFE07A" stroke-width="6" stroke-dasharray="1 13" stroke-linecap="round"/>' for a, b in passes]
        for points, screens in found:
            if man is scorer and length(points) > STEP:
                points = points if length(points) > 4 * STEP else [points[0], points[-1]]
                above += [path(points, *SCORER), end(*points[-2:], *SCORER, screens)]
            elif screens and len(points) > 1:
                below.append(path(points, *HELPER))
                above.append(end(*points[-2:], *HELPER, True))
            elif passes and length(points) > 2 * STEP:
                below += [path(points, *HELPER), end(*points[-2:], *HELPER, False)]
    helpers = [circle(man, 13, '#7FA2F2') for man in play['teamLeft'] if man is not scorer]
    drawn = ''.join(below + helpers + above + throws + [circle(scorer, 17, '#FF8A1F')])
    return f'<!-- Drawn by art/drawings/set_plays.py. --><svg width="520" height="451" xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 260">{COURT}{drawn}</svg>\n'


if __name__ == '__main__':
    for key, play in compiled().items():
        if key[0] == 's':
            (ROOT / f'assets/pictures/set-{int(key[1:]):02}.svg').write_text(draw(play))
