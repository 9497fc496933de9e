#!/usr/bin/python3
"""Card portraits of any player of the table, with the light of draw.py.

portraits.py                                   all cards and the shirts of all clubs into the game, 448 x 560, transparent; a quarter of an hour
portraits.py ID [OUT.png] [club 1..30]         one of them, in the practice shirt or a club's
portraits.py sheet [OUT.png]                   sixty on a picture
"""
import json
import os
import sys
from multiprocessing import Pool

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)
import numpy as np
from PIL import Image

import body as B
import draw
import faces
import heads
import paint
import who
from body import V
from who import once

TABLE = os.path.join(HERE, '../../assets/tables/Player.json')
CARDS = os.path.join(HERE, '../../assets/baked/portraits')
SIZE = 448, 560
WORKERS = int(os.environ.get('WORKERS', 3))


def table():
    return once('table', lambda: json.load(open(TABLE))['data'])


# ---------------------------------------------------------------- who he is, and how he looks at the reader
LOOKS = 'shout', 'grin', 'focused', 'raised', 'calm'
TURNS = ((-27, 1, -3), (3, 2, 2), (25, 1, 4))              # of the head in degrees: to his right, raised, tilted


def moment(player):
    """His look and his turn. Both go by his number, so that neighbours on a page differ."""
    mixed = player * 8 % 59
    return LOOKS[mixed % 5], mixed // 5 % 3


# How far he may differ from the other men with his face
OWN = dict(long=.35, jaw=.25, corner=.15, chin=.35, drop=.25, cheek=.3, hollow=.3, wide=.2, nose=.35, bridge=.35, tip=.35, nlen=.4, lips=.25, mouth=.3, eye=.25, tilt=.2, hood=.15,
           brow=.3, ridge=.3, ears=.5, smile=.15)


def face_of(row):
    """His face: that of his kind with traits of his own."""
    F = faces.face(row['TYPE_RACE'], row['TYPE_SKIN'], row['TYPE_FACE'])
    rng = np.random.default_rng(row['ID'])
    F = {**F, **{k: F.get(k, heads.USUAL[k]) + v * np.clip(rng.normal(0, .7), -1.3, 1.3) for k, v in OWN.items()}}
    heavy = row['TYPE_WEIGHT'] - 2
    F['weight'] = F.get('weight', 0) + (.35 * heavy if heavy > 0 else .15 * heavy) + .1 * rng.normal()
    F['neck'] -= .25 * heavy
    F['skin'] = tuple(np.array(F['skin']) * (1 + .07 * rng.normal()) * (1 + .025 * rng.normal(0, 1, 3)))
    F['bt'] = F.get('bt', 1) * (1 + .10 * rng.normal())
    F['ba'] = F.get('ba', 1) + .15 * rng.normal()
    F['stubble'] = np.clip(F.get('stubble', 0) + .18 * rng.normal(), 0, .75)
    F['lines'] = np.clip(F.get('lines', 0) + .35 * rng.normal(), 0, 1)
    return {**F, 'id': ('card', row['ID'])}


# ---------------------------------------------------------------- a pose of a few turned joints
def turn(axis, degrees):
    a = np.radians(degrees)
    c, s = np.cos(a), np.sin(a)
    return np.array({'x': [[1, 0, 0], [0, c, -s], [0, s, c]], 'y': [[c, 0, s], [0, 1, 0], [-s, 0, c]], 'z': [[c, -s, 0], [s, c, 0], [0, 0, 1]]}[axis])


def posed(parts, turns):
    turned, place = {}, {}
    for bone in B.BONES:
        over, rest = B.PARENT.get(bone), V(*B.JOINTS[bone][0])
        before = turned.get(over, np.eye(3))
        place[bone] = place[over] + before @ (rest - V(*B.JOINTS[over][0])) if over else rest
        turned[bone] = before @ turns.get(bone, np.eye(3))
    M = np.stack([turned[b] for b in B.BONES])
    o = np.stack([place[b] - turned[b] @ V(*B.JOINTS[b][0]) for b in B.BONES])
    out = []
    for part in parts:
        R = np.tensordot(part['w'], M, 1)
        out.append(dict(part, v=np.einsum('nij,nj->ni', R, part['v']) + part['w'] @ o, n=draw.unit(np.einsum('nij,nj->ni', R, part['n']))))
    return out


def stance(way):
    """Standing, arms down and shoulders broad. They are the same for all, so that any club's shirt fits on top."""
    aside, raised, tilted = way
    turns = {'neck': turn('z', aside * .25), 'head': turn('z', aside * .75) @ turn('x', -raised) @ turn('y', tilted)}
    for side, sign in (('.L', 1), ('.R', -1)):
        turns['shoulder' + side] = turn('y', -7 * sign)
        turns['upperarm' + side] = turn('y', 30 * sign)
        turns['delt' + side] = turn('y', 13 * sign)
        turns['forearm' + side] = turn('x', -8)
    return turns


# ---------------------------------------------------------------- a portrait
def practice():
    """What everybody wears on his card, for he may change his club."""
    white, orange, navy = (paint.LIN(c) for c in ('#B9C3D8', '#FF8E30', '#223C86'))
    return paint.kit(dict(ground=white, pattern=orange, trim=navy), 'plain', 512)


def gaze(parts, way):
    """His eyes stay on the reader, however he holds his head."""
    aside, raised, _ = way
    shift = V(np.clip(np.sin(np.radians(aside)) * .30, -.13, .13), np.sin(np.radians(raised)) * .2)
    return [dict(p, uv=.5 + (p['uv'] - .5) * .93 + shift) if p['slot'] == 'eye' else p for p in parts]


LIGHTS = [
    ((-0.60, -1.0, 0.85), (1.56, 1.38, 1.16), True),
    ((0.95, -0.75, 0.10), (0.30, 0.38, 0.56), False),
    ((1.0, 0.70, 0.45), (2.2, 2.8, 3.8), 'rim'),
    ((-1.0, 0.65, 0.55), (3.2, 2.3, 1.5), 'rim'),
]


def portrait(row, club=0, size=SIZE, away=False, shirt=None):
    """rgba, 0 to 1. Without a club he wears the practice shirt."""
    F = face_of(row)
    name, way = moment(row['ID'])
    way = TURNS[way]
    kit = shirt if shirt is not None else None if club else once('practice', practice)
    parts = who.player(race=row['TYPE_RACE'], face=row['TYPE_SKIN'], tone=row['TYPE_FACE'], own=F, look=name, hair=row['TYPE_HAIR'], beard=row['TYPE_BEARD'], glass=row['TYPE_GLASS'],
                       arms=(row['TYPE_LEFT_ARM'], row['TYPE_RIGHT_ARM']), number=row['BACK_NUM'], club=max(club, 1), away=away, kit=kit)
    who.forget(('skin', F['id'], 1024))                    # nobody else has it
    parts = [p for p in parts if p['v'][:, 2].max() > 1.25 and (club or p['slot'] not in ('emblem', 'number'))]
    parts = [dict(p, v=p['v'] - V(0, 0, LOWER) * p['w'][:, B.BONES.index('head')][:, None]) for p in posed(gaze(parts, way), stance(way))]
    light = float(np.interp(np.mean(F['skin']), (.05, .35), (1.28, .99)))      # dark skin needs more of it, or a small card shows no face
    for part in parts:
        if part['slot'] in ('hair', 'beard'):               # black hair stays black
            part['mat'] = {**part['mat'], 'color': np.array(part['mat']['color']) * .80 / light}
    return rimmed(draw.draw(parts, *camera(), *size, ss=2, shadow=640, fine=.8, lights=LIGHTS, expose=light))


LOWER = .014                                               # his chin comes down to his shoulders, so that a card shows both


def camera():
    """Close before him and a little above: his head is large, his shoulders fill the foot of the card."""
    return (0, -1.75, 1.76), (0, 0, 1.667), .565


def rimmed(image):
    """A fine line of light round him, brightest above: it parts him from any ground."""
    from scipy.ndimage import gaussian_filter
    solid = image[..., 3]
    edge = np.clip((1 - gaussian_filter(solid, 2.6, mode='nearest')) * 2.1, 0, 1) ** 1.5 * solid
    high = 1 - np.linspace(0, 1, len(image))[:, None] * .45
    light = (edge * high * .62)[..., None]
    return np.concatenate([image[..., :3] * (1 - light) + V(1., .97, .93) * light, image[..., 3:]], -1)


# ---------------------------------------------------------------- what the game shows
def uniform(club, away=False):
    """A club's shirt alone, to lie on any card: seen where black cloth differs from white."""
    plain = dict(TYPE_HAIR=0, TYPE_BEARD=0, TYPE_GLASS=0, TYPE_LEFT_ARM=0, TYPE_RIGHT_ARM=0, TYPE_RACE=2, TYPE_SKIN=1, TYPE_FACE=3)
    row = {**table()[0], **plain}
    black, white = (once(('cloth', tone), lambda: portrait(row, shirt=np.full((8, 8, 3), tone, np.float32))) for tone in (0., 1.))
    image = portrait(row, club, away=away)
    image[..., 3] *= np.clip((white - black)[..., :3].max(-1) * 4, 0, 1)
    return image


def save(image, file):
    pixels = (np.clip(image, 0, 1) * 255 + .5).astype(np.uint8)
    Image.fromarray(pixels).save(file, quality=75, method=6, alpha_quality=80)


def save_card(player):
    save(portrait(table()[player - 1]), f'{CARDS}/{player}.webp')


def save_uniforms(club):
    """The second one is what its men wear in a match when the clubs' colours are too much alike."""
    save(uniform(club), f'{CARDS}/uniform-{club:02}.webp')
    save(uniform(club, away=True), f'{CARDS}/uniform-{club:02}-away.webp')


def every():
    os.makedirs(CARDS, exist_ok=True)
    with Pool(WORKERS) as pool:
        pool.map(save_uniforms, range(1, 31), 5)
        pool.map(save_card, [row['ID'] for row in table()], 5)


def carded(player):
    """Shows him on the ground of his grade, at half size."""
    grades = ((.51, .58, .75), (.14, .17, .32)), ((.22, .78, .60), (.04, .24, .26)), ((.31, .65, 1.), (.07, .17, .45)), ((.75, .48, 1.), (.21, .09, .44)), ((1., .87, .37), (.48, .26, .02))
    light, dark = (np.array(c) for c in grades[table()[player - 1]['GRADE'] - 1])
    image = portrait(table()[player - 1])
    y, x = np.mgrid[0:SIZE[1], 0:SIZE[0]]
    t = np.clip(np.hypot((x / SIZE[0] - .5) / .82, (y / SIZE[1] - .34) / .78), 0, 1)[..., None]
    image = image[..., :3] * image[..., 3:] + (light * .92 * (1 - t) + dark * t) * (1 - image[..., 3:])
    image[:5] = image[-5:] = image[:, :5] = image[:, -5:] = (.03, .05, .12)
    return image


def sheet(file, players=range(1, 241, 4), columns=12):
    with Pool(WORKERS) as pool:
        cards = pool.map(carded, players, 2)
    rows = [np.concatenate(cards[i:i + columns], 1) for i in range(0, len(cards), columns)]
    whole = Image.fromarray((np.clip(np.concatenate(rows), 0, 1) * 255).astype(np.uint8))
    whole.resize((whole.width // 2, whole.height // 2), Image.LANCZOS).save(file, quality=88)


if __name__ == '__main__':
    words = sys.argv[1:]
    if not words:
        every()
    elif words[0] == 'sheet':
        sheet(words[1] if len(words) > 1 else HERE + '/portraits.jpg')
    else:
        player = int(words[0])
        draw.save(portrait(table()[player - 1], int(words[2]) if len(words) > 2 else 0), words[1] if len(words) > 1 else 'player-%d.png' % player)
