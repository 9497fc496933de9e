#!/usr/bin/python3
"""Draws the flags of the Nations Cup, all of one size: assets/pictures/icons/nation-1.svg and so on."""
import math
from pathlib import Path

ICONS = Path(__file__).resolve().parents[2] / 'assets/pictures/icons'
W, H = 96, 66


def bars(*colours, upright=False, sizes=None):
    sizes, at, drawn = sizes or [1] * len(colours), 0, ''
    for colour, size in zip(colours, sizes):
        part = size / sum(sizes)
        x, y, w, h = (at * W, 0, part * W, H) if upright else (0, at * H, W, part * H)
        drawn += f'<rect x="{x:.2f}" y="{y:.2f}" width="{w + .3:.2f}" height="{h + .3:.2f}" fill="{colour}"/>'
        at += part
    return drawn


def star(x, y, r, colour, turn=0.0, points=5, inner=0.4):
    at = [(x + math.sin(k * math.pi / points + turn) * r * (1, inner)[k % 2], y - math.cos(k * math.pi / points + turn) * r * (1, inner)[k % 2]) for k in range(2 * points)]
    return f'<path d="M{"L".join(f"{a:.2f} {b:.2f}" for a, b in at)}Z" fill="{colour}"/>'


def disc(x, y, r, colour):
    return f'<circle cx="{x}" cy="{y}" r="{r}" fill="{colour}"/>'


def united_states():
    stars = ''.join(star(4.5 + column * 7.3 + (row % 2) * 3.6, 4.6 + row * 5.3, 2.2, '#FFF') for row in range(6) for column in range(5 + (row % 2 == 0) - 1))
    return bars(*['#C8223A', '#FFF'] * 6, '#C8223A') + f'<rect width="42" height="{H * 7 / 13:.1f}" fill="#24397E"/>' + stars


def turkey():
    return bars('#E30A17') + disc(36, 33, 16.5, '#FFF') + disc(40.5, 33, 13.2, '#E30A17') + star(56, 33, 8.4, '#FFF', -math.pi / 2)


def korea():
    marks = ''
    for x, y, turn, broken in ((20, 15, -56, ''), (76, 51, -56, '012'), (76, 15, 56, '02'), (20, 51, 56, '1')):
        rows = ''.join(f'<path d="M-7.5 {k * 4 - 4}H{"-1M1 " + str(k * 4 - 4) + "H7.5" if str(k) in broken else 7.5}"/>' for k in range(3))
        marks += f'<g transform="translate({x} {y}) rotate({turn})" stroke="#111" stroke-width="2.6">{rows}</g>'
    return bars('#FFF') + (f'<g transform="translate(48 33) rotate(33.7)"><path d="M-16 0a16 16 0 0 1 32 0z" fill="#CD2E3A"/><path d="M-16 0a16 16 0 0 0 32 0z" fill="#0F4DA0"/>'
                           '<circle cx="-8" r="8" fill="#CD2E3A"/><circle cx="8" r="8" fill="#0F4DA0"/></g>') + marks


def brazil():
    return bars('#12A04A') + '<path d="M7 33L48 7L89 33L48 59Z" fill="#FFDF1F"/>' + disc(48, 33, 14.5, '#1C3488') + '<path d="M34.500 30Q50 28 61 38.500" fill="none" stroke="#FFF" stroke-width="3.2"/>'


def argentina():
    return bars('#74B8EC', '#FFF', '#74B8EC') + star(48, 33, 10, '#F5B324', points=12, inner=.62) + disc(48, 33, 5.4, '#FFC93A')


def portugal():
    return (bars('#0B7A3B', '#E3172A', upright=True, sizes=(2, 3)) + disc(38.4, 33, 14, '#FFD92E') + disc(38.4, 33, 10.5, '#E3172A')
            + '<path d="M32 26.500H44.800V35Q44.800 41 38.400 41.500Q32 41 32 35Z" fill="#FFF" stroke="#B4101F" stroke-width="1.6"/><path d="M38.400 29V38M34.500 33.500H42.300" stroke="#1C3488" stroke-width="3"/>')


def mexico():
    return (bars('#0B7A4B', '#FFF', '#D4213D', upright=True) + '<path d="M40 40Q48 46 56 40" fill="none" stroke="#1E8A4C" stroke-width="3.4" stroke-linecap="round"/>'
            '<path d="M41 36Q40 25 50 23L55 26L51 28Q56 34 52 38Q46 41 41 36Z" fill="#8A5A2A"/>')


def spain():
    return (bars('#C6142C', '#FFC61E', '#C6142C', sizes=(1, 2, 1)) + '<path d="M24 25H40V36Q40 43 32 44Q24 43 24 36Z" fill="#C6142C" stroke="#8E4A10" stroke-width="1.800"/>'
            '<path d="M32 26V43M25 34H39" stroke="#FFC61E" stroke-width="2.600"/><path d="M25 23L24 17L29 20L32 16L35 20L40 17L39 23Z" fill="#D98A10"/>')


def egypt():
    return bars('#D1142C', '#FFF', '#161616') + '<path d="M48 25L52 28L57 27V38L50 40L48 42L46 40L39 38V27L44 28Z" fill="#C8931E"/>'


def new_zealand():
    union = ('<g><rect width="48" height="33" fill="#1A2F7A"/><path d="M0 0L48 33M48 0L0 33" stroke="#FFF" stroke-width="7"/><path d="M0 0L48 33M48 0L0 33" stroke="#D1142C" stroke-width="2.600"/>'
             '<path d="M24 0V33M0 16.500H48" stroke="#FFF" stroke-width="11"/><path d="M24 0V33M0 16.500H48" stroke="#D1142C" stroke-width="6.200"/></g>')
    stars = ''.join(star(x, y, 5.4, '#FFF') + star(x, y, 3.8, '#D1142C') for x, y in ((72, 13), (62, 29), (83, 27), (72, 52)))
    return bars('#1A2F7A') + f'<svg width="48" height="33">{union}</svg>' + stars


FLAGS = (united_states(), bars('#2440A0', '#FFF', '#E5303F', upright=True), bars('#0E9A4C', '#FFF', '#D9303F', upright=True), turkey(), korea(), brazil(), bars('#1A1A1A', '#E0141E', '#FFCB1E'), argentina(),
         portugal(), mexico(), spain(), bars('#0A8A45', '#FFE22E', '#E0202F', upright=True) + star(48, 33, 10, '#0A8A45'), bars('#FFF', '#DC1C40'), egypt(), new_zealand())


def draw(flag):
    """Gives it the icons' dark rim, a pole's fold of light, and round corners."""
    return (f'<!-- Drawn by art/drawings/flags.py. --><svg width="320" height="320" xmlns="http://www.w3.org/2000/svg" viewBox="-4 -19 104 104">'
            f'<defs><clipPath id="c"><rect width="{W}" height="{H}" rx="10"/></clipPath><linearGradient id="l"><stop offset="0" stop-color="#FFF" stop-opacity=".34"/><stop offset=".2" stop-color="#FFF" stop-opacity="0"/>'
            f'<stop offset=".42" stop-color="#000" stop-opacity=".16"/><stop offset=".62" stop-color="#FFF" stop-opacity=".22"/><stop offset="1" stop-color="#000" stop-opacity=".2"/></linearGradient></defs>'
            f'<rect y="2" width="{W}" height="{H}" rx="10" fill="#080C22" stroke="#080C22" stroke-width="5.500"/><rect width="{W}" height="{H}" rx="10" fill="#080C22" stroke="#080C22" stroke-width="5.500"/>'
            f'<g clip-path="url(#c)">{flag}<rect width="{W}" height="{H}" fill="url(#l)"/><rect x="1.500" y="1.500" width="{W - 3}" height="{H - 3}" rx="8.500" fill="none" stroke="#FFF" stroke-opacity=".4" stroke-width="2"/></g></svg>\n')


if __name__ == '__main__':
    for number, flag in enumerate(FLAGS, 1):
        (ICONS / f'nation-{number}.svg').write_text(draw(flag))
