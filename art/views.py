#!/usr/bin/python3
"""Pictures of matches for screens, taken in the game itself, so that they always show its present courts and men.

    views.py [NAME…]                            into assets/pictures; needs `rimward` of a build, $BUILD or build

A view is a scene of its own: a place, men in a moment of their movement, and an eye."""
import os
import subprocess
import sys
import xml.etree.ElementTree as ElementTree
from pathlib import Path

import numpy as np
from PIL import Image, ImageFilter

HERE = Path(__file__).resolve().parent
GAME, WORK = HERE.parent, HERE / 'build/views'
BUILD = Path(os.environ.get('BUILD', GAME / 'build'))

HALL, STREET, NIGHT = ('<Piece file="arena" name="%s"/>' % name for name in ('Hall', 'Street', 'StreetNight'))


def hall_without_fans():
    hall = ElementTree.parse(GAME / 'assets/scenes/arena.xml').find("Object[@name='Hall']")
    hall.remove(hall.find("Object[@name='Fans']"))
    return ElementTree.tostring(hall, 'unicode')


def hoop(side):
    """For the night, which is the street without its baskets."""
    return (f'<Object name="Hoop" position="{side * 21.7} 0 0" turn="0 {90 - side * 90} 0"><Model file="arena/hoop-street"/><Object name="rim">'
            '<Model file="arena/hoop-street" mesh="rim"/></Object><Object name="net"><Model file="arena/hoop-street" mesh="net"/></Object></Object>')


def man(who, club, does, x, z, turn, ball=False):
    return (f'<Object name="Man{who}" position="{x} 0 {z}" turn="0 {turn} 0">'
            f'<TitlePlayer id="{who}" emblem="{club}" state="{does}" ball="{"yes" if ball else "no"}"/></Object>')


def eye(x, y, z, pitch, yaw, view, soft=1):
    return f'<Object name="Eye" position="{x} {y} {z}" turn="{pitch} {yaw} 0"><Camera main="yes" view="{view}" softness="{soft}"/></Object>'


JUMP_BALL = [man(1, 1, 'get_onehand_jump', -0.8, 0, 90), man(26, 2, 'get_onehand_jump', 0.8, 0, -90), man(120, 1, 'stand_low', -4.4, 2.6, 120), man(44, 2, 'defence', -4.9, -2.2, 60),
             man(77, 2, 'stand_low', 4.6, 2.4, 240), man(9, 1, 'defence', 4.8, -2.5, -60), man(61, 2, 'stand_low', -1.5, 5, 165), man(133, 1, 'defence', 1.7, 5.1, 195)]


def three(side):
    """A shot from outside at one of the baskets, and who waits below it."""
    return [man(who, club, does, x * side, z, turn * side, ball=who == 1) for who, club, does, x, z, turn in (
        (1, 1, 'jumper', 12, -4, 60), (26, 2, 'stand_low', 14, -3.2, -120), (120, 1, 'run_forward', 6.5, 3, 90), (44, 2, 'run_forward', 8.5, 4.4, 95),
        (77, 2, 'defence', 18, 1.6, 230), (9, 1, 'stand_low', 19.5, 3.6, 215), (61, 2, 'defence', 16, 6.5, 190), (133, 1, 'stand_low', 15, 8.2, 190))]


THREE = three(1)
HALLS = [(JUMP_BALL, eye(0, 12, -37, -3, 0, 60)), (THREE, eye(14.5, 2.6, -11, -15, 22, 66)), (THREE, eye(24, 17, -30, 12, -22, 62)), (JUMP_BALL, eye(-14, 3.2, -17, -7, 36, 62))]
TALL = 810, 1440

# name: size, seconds, what it shows
VIEWS = {f'hall-{time}-{k + 1}': (TALL, 0.62, [HALL, *men, at]) for time in ('day', 'night') for k, (men, at) in enumerate(HALLS)}
VIEWS |= {'street': (TALL, 0.62, [STREET, *THREE, eye(13, 8, -23, 4, 8, 62)]), 'street-night': (TALL, 0.62, [NIGHT, hoop(1), *THREE, eye(13, 8, -23, 4, 8, 62)])}

DUNK = man(1, 1, 'dunk_onehand', 21, 0, 90, ball=True)
GUARDS = [man(26, 2, 'stand_low', 22.9, -1.6, 250), man(120, 1, 'run_forward', 16.2, -2, 80), man(44, 2, 'defence', 18, 3, 120), man(77, 2, 'run_forward', 14.4, 3.6, 90), man(9, 1, 'stand_low', 15.6, 6, 130)]
VIEWS |= {
    'banner-0': ((1080, 788), 1, [HALL, DUNK, *GUARDS, eye(19.4, 3.6, -11.5, -2, 0, 44, 3)]),
    'banner-1': ((1080, 788), 0.62, [STREET, *THREE, eye(14, 5.4, -15, 0, 0, 50)]),
    'game-dunk': ((800, 430), 1, [HALL, DUNK, eye(20.6, 4.8, -10, -1, 3, 28, 4)]),
    'game-run': ((800, 430), 0.4, [HALL, man(1, 1, 'run_dribble', 2, 0, 90, ball=True), man(26, 2, 'defence', 5.6, 1, 265), eye(3.8, 2, -9, 2, 0, 28, 4)]),
    'game-three': ((800, 430), 0.62, [HALL, man(1, 1, 'jumper', 14, 0, 90, ball=True), eye(16.2, 3.4, -12, -1, 8, 30, 4)]),
    'court-wide': (TALL, 0.62, [HALL, *THREE, eye(13.2, 23, -34, 27, 0, 58)]),
    'court-normal': (TALL, 0.62, [HALL, *THREE, eye(16.5, 15, -24, 23, 0, 56)]),
}
# Towns to travel to, for street games: both baskets and the middle, before and after sunset
for town, (place, side) in enumerate((place, side) for side in (1, 0, -1) for place in (STREET, NIGHT)):
    men = three(side) if side else JUMP_BALL
    VIEWS[f'town-{town + 1}'] = (720, 900), 0.62, [place, hoop(side) if side and place == NIGHT else '', *men, eye(side * 12, 7, -21, 1, side * 4, 56)]
VIEWS['gym'] = TALL, 0.62, [hall_without_fans(), eye(0, 12, -37, 5, 0, 60)]


def by_day(picture):
    """The same hall with daylight from its roof."""
    rgb = np.asarray(picture) / 255
    above = np.linspace(1, 0, rgb.shape[0])[:, None, None]
    rgb = rgb ** 0.74
    rgb += (1 - rgb) * above * (0.26, 0.32, 0.40)
    return Image.fromarray((np.clip(rgb, 0, 1) * 255 + 0.5).astype(np.uint8))


def deserted(picture):
    """The same hall on a day without a match, a little out of focus: rows of seats take the place of the people."""
    rgb = np.asarray(picture) / 255
    height, width = ((np.arange(size) + 0.5) / size for size in rgb.shape[:2])
    height = height[:, None]
    column = (width - 0.5) / (0.55 + height) * 66 + 7  # the lower ones are nearer
    aisle, seat = np.floor(column) % 14 == 0, (abs(column % 1 - 0.5) < 0.36) & (height * 111 % 1 < 0.7)
    light = (rgb @ (0.3, 0.6, 0.1)).mean(1)[:, None] * np.where(aisle, 0.4, np.where(seat, 1.44, 0.52))
    stands = np.clip((height - 0.25) / 0.02, 0, 1) * np.clip((0.625 - height) / 0.01, 0, 1) * ((height < 0.365) | (height > 0.41))
    rgb += stands[..., None] * (light[..., None] * (0.46, 0.74, 1.62) - rgb)
    return Image.fromarray((np.clip(rgb, 0, 1) * 255 + 0.5).astype(np.uint8)).filter(ImageFilter.GaussianBlur(2.5))


def take(name):
    size, seconds, things = VIEWS[name]
    WORK.mkdir(parents=True, exist_ok=True)
    (WORK / f'{name}.xml').write_text('<Scene>\n' + '\n'.join(things) + '\n</Scene>\n')
    shot = WORK / f'{name}.png'
    shot.unlink(missing_ok=True)
    subprocess.run([BUILD / 'rimward', '--scene', f'../../art/build/views/{name}', '--shot', shot, '--size', '%dx%d' % size, '--after', str(seconds)], check=True)
    picture = Image.open(shot).convert('RGB')
    change = by_day if '-day-' in name else deserted if name == 'gym' else Image.Image.copy
    change(picture).save(GAME / f'assets/pictures/{name}.webp', quality=80, method=6)


if __name__ == '__main__':
    for name in sys.argv[1:] or VIEWS:
        take(name)
