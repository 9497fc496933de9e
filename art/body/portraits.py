#!/usr/bin/python3
"""Card portraits of any player of the table, drawn from the exported files with the light of draw.py.

portraits.py                                   all cards and the shirts of all clubs into the game, 448 x 560, transparent; five minutes
portraits.py ID [OUT.png] [club 1..30]         one of them, in the practice shirt or a club's
portraits.py sheet [OUT.png]                   sixty on a picture
"""
import json
import os
import struct
import sys
from multiprocessing import Pool

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)
import numpy as np
from PIL import Image

import draw
from who import once

OUT = os.path.join(HERE, '../build/body')
TABLE = os.path.join(HERE, '../../assets/tables/Player.json')
CARDS = os.path.join(HERE, '../../assets/baked/portraits')
SIZE = 448, 560
WORKERS = 3

# Smile, effort and lids, and how the head is held: turned, raised, tilted
MOODS = ((1, 0, 0, 0, 0, 0), (.45, .15, .06, -5, 2, 2), (.9, 0, .04, 4, -1, -3), (.15, .40, .03, -2, -2, 1), (.7, .1, .08, 6, 3, -1), (1.15, 0, .02, -6, 1, 4), (.35, .15, .10, 2, 4, -2))


def picture(name):
    return once(('picture', name), lambda: np.asarray(Image.open(f'{OUT}/{name}.webp')).astype(np.float32) / 255)


def linear(colour):
    return np.array([int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5)]) ** 2.2


def table():
    return once('table', lambda: json.load(open(TABLE))['data'])


# ---------------------------------------------------------------- the exported files
TYPES = {5126: 'f4', 5123: 'u2', 5121: 'u1', 5122: 'i2'}
WIDTHS = {'SCALAR': 1, 'VEC2': 2, 'VEC3': 3, 'VEC4': 4, 'MAT4': 16}


class Glb:
    """Reads what export.py wrote, mesh by mesh."""

    def __init__(self, file):
        data = open(file, 'rb').read()
        length = struct.unpack('<I', data[12:16])[0]
        self.json = json.loads(data[20:20 + length])
        self.data = memoryview(data)[28 + length:]
        self.nodes = {node['name']: node for node in self.json['nodes']}
        self.index = {node['name']: i for i, node in enumerate(self.json['nodes'])}
        self.parent = {child: i for i, node in enumerate(self.json['nodes']) for child in node.get('children', ())}

    def get(self, number):
        accessor = self.json['accessors'][number]
        start = self.json['bufferViews'][accessor['bufferView']]['byteOffset']
        width = WIDTHS[accessor['type']]
        return np.frombuffer(self.data, TYPES[accessor['componentType']], accessor['count'] * width, start).reshape(-1, width)

    def at(self, name):
        """Place of a node in the rest pose."""
        i, place = self.index[name], np.zeros(3)
        while i is not None:
            place = place + self.json['nodes'][i].get('translation', (0, 0, 0))
            i = self.parent.get(i)
        return place

    def mesh(self, name, shapes={}):
        """Its parts, with so much of some shapes."""
        mesh = self.json['meshes'][self.nodes[name]['mesh']]
        names = mesh.get('extras', {}).get('targetNames', [])
        parts = []
        for primitive in mesh['primitives']:
            has = primitive['attributes']
            v = self.get(has['POSITION']).astype(float)
            for shape, share in shapes.items():
                if shape in names and share:
                    v = v + self.get(primitive['targets'][names.index(shape)]['POSITION']) * share
            part = dict(slot=self.json['materials'][primitive['material']]['name'], v=v, n=self.get(has['NORMAL']).astype(float),
                        uv=self.get(has['TEXCOORD_0']), t=self.get(primitive['indices']).reshape(-1, 3).astype(np.int32))
            if 'JOINTS_0' in has:
                part.update(joints=self.get(has['JOINTS_0']), weights=self.get(has['WEIGHTS_0']) / 255.)
            parts.append(part)
        return parts


def z_up(p):
    return np.stack([p[..., 0], -p[..., 2], p[..., 1]], -1)


def turn(axis, degrees):
    a = np.radians(degrees)
    c, s = np.cos(a), np.sin(a)
    return np.array({'x': [[1, 0, 0], [0, c, -s], [0, s, c]], 'y': [[c, 0, s], [0, 1, 0], [-s, 0, c]], 'z': [[c, -s, 0], [s, c, 0], [0, 0, 1]]}[axis])


class Pose:
    """Where all joints are when some of them are turned."""

    def __init__(self, glb, turns):
        self.turned, self.place = {}, {}
        names = []
        for i in glb.json['skins'][0]['joints']:
            node = glb.json['nodes'][i]
            name, parent = node['name'], glb.parent.get(i)
            over = glb.json['nodes'][parent]['name'] if parent is not None else None
            offset = np.array(node['translation'])
            own = turns.get(name, np.eye(3))
            self.place[name] = self.place[over] + self.turned[over] @ offset if over else offset
            self.turned[name] = self.turned[over] @ own if over else own
            names.append(name)
        self.turns = np.stack([self.turned[n] for n in names])
        self.moves = np.stack([self.place[n] - self.turned[n] @ glb.at(n) for n in names])

    def move(self, part):
        """Places and normals of a part; one without joints hangs on the head."""
        if 'joints' not in part:
            head = self.turned['head']
            return part['v'] @ head.T + self.place['head'], part['n'] @ head.T
        turns = np.einsum('nk,nkij->nij', part['weights'], self.turns[part['joints']])
        moves = np.einsum('nk,nki->ni', part['weights'], self.moves[part['joints']])
        return np.einsum('nij,nj->ni', turns, part['v']) + moves, np.einsum('nij,nj->ni', turns, part['n'])


# ---------------------------------------------------------------- a portrait
class Files:
    """Everything that export.py wrote, read at first use."""
    index = property(lambda self: once('index', lambda: json.load(open(OUT + '/index.json'))))
    body = property(lambda self: once('body', lambda: Glb(OUT + '/player.glb')))
    hair = property(lambda self: once('hair', lambda: Glb(OUT + '/hair.glb')))


FILES = Files()


def at_ease(mood):
    """Standing, arms down, the head turned a little to the viewer. All sizes are the same, so that any club's shirt fits on top."""
    _, _, _, turned, raised, tilted = MOODS[mood]
    turns = {'chest': turn('y', -2), 'neck': turn('y', 3), 'head': turn('y', 4 + turned) @ turn('x', 1.5 - raised) @ turn('z', -1.5 + tilted)}
    for side, sign in (('.L', 1), ('.R', -1)):
        turns['shoulder' + side] = turn('z', -5 * sign)
        turns['upperarm' + side] = turn('z', -31 * sign)
        turns['delt' + side] = turn('z', -15 * sign)
        turns['forearm' + side] = turn('x', -8)
    return Pose(FILES.body, turns)


def practice():
    """What everybody wears on his card, for he may change his club."""
    import paint
    grey, orange, navy = (paint.LIN(c) for c in ('#A9B2C6', '#FF8E30', '#223C86'))
    return paint.kit(dict(ground=grey, pattern=orange, trim=navy), 'plain', 512)


def number(figures, kit):
    """One or two digits in the kit's colours, as the game does it at run time."""
    digits = picture('digits')
    high, wide = digits.shape[0], digits.shape[1] // 10
    text = str(figures)
    gap = int(wide * .94)
    left = (high - (gap * (len(text) - 1) + wide)) // 2
    both = np.zeros((high, high, 2), np.float32)
    for i, figure in enumerate(text):
        place = both[:, left + i * gap:left + i * gap + wide]
        np.maximum(place, digits[:, int(figure) * wide:(int(figure) + 1) * wide, :2], out=place)
    border, inside = linear(kit['border']), linear(kit['number'])
    return np.concatenate([(border * (1 - both[..., :1]) + inside * both[..., :1]) ** (1 / 2.2), both[..., 1:]], -1).astype(np.float32)


def face_of(row):
    """The entry of his face; a tone that there is not falls back to the first."""
    race, face, tone = (row['TYPE_' + k] for k in ('RACE', 'SKIN', 'FACE'))
    same = [f for f in FILES.index['faces'] if (f['race'], f['face']) == (race, face)]
    return next((f for f in same if f['tone'] == tone), same[0])


def clothes(row, club, away, shirt):
    """What the body's slots wear; None is left out."""
    index = FILES.index
    entry = index['clubs'][max(club, 1) - 1]
    kit = entry['away' if away else 'home']
    cloth, relief = index['normal']['cloth'], dict(normal=picture('normal'), rect=index['normal']['skin'])
    if shirt is None:
        shirt = picture(kit['texture']) if club else once('practice', practice)
    worn = dict.fromkeys(('leg.L', 'leg.R', 'shin.L', 'shin.R', 'sock'))
    worn['shirt'] = dict(tex=shirt, kind='cloth', normal=picture('normal'), rect=cloth)
    worn['emblem'] = dict(tex=picture(entry['emblem']), kind='cloth', alpha=1.) if club else None
    worn['number'] = dict(tex=once(('number', row['BACK_NUM'], club, away), lambda: number(row['BACK_NUM'], kit)), kind='cloth', alpha=1.) if club else None
    for limbs, sleeve in ((('arm.L', 'forearm.L'), row['TYPE_LEFT_ARM']), (('arm.R', 'forearm.R'), row['TYPE_RIGHT_ARM'])):
        if sleeve:
            for limb, colour in zip(limbs, index['sleeveArm'][sleeve - 1]):
                if colour:
                    worn[limb] = dict(color=linear(colour), kind='cloth', depth=.4, **relief)
    return worn, dict(tex=picture(face_of(row)['skin']), kind='skin', **relief)


def on_head(row, face):
    """(part, material) of hair, beard and glasses."""
    index, own, colour = FILES.index, {face['mesh']: 1}, linear(face['hair'])
    if row['TYPE_HAIR']:
        look = index['hair'][row['TYPE_HAIR'] - 1]
        yield FILES.hair.mesh('hair%d' % row['TYPE_HAIR'])[0], dict(tex=picture(look['texture']), tile=1, kind='hair', color=colour)
    if row['TYPE_BEARD']:
        look = index['beards'][row['TYPE_BEARD'] - 1]
        yield FILES.hair.mesh('beard%d' % row['TYPE_BEARD'], own)[0], dict(tex=picture(look['texture']), kind='hair', color=colour, alpha=1.)
    if row['TYPE_GLASS']:
        look = index['glasses'][row['TYPE_GLASS'] - 1]
        frame, lenses = FILES.hair.mesh('glasses%d' % row['TYPE_GLASS'], own)
        yield frame, dict(kind='gloss', color=linear(look['frame']))
        yield lenses, dict(kind='lens', color=linear(look['lens']), alpha=look['alpha'])


def portrait(row, club=0, size=SIZE, away=False, shirt=None):
    """rgba, 0 to 1. Without a club he wears the practice shirt."""
    mood = row['ID'] * 3 % len(MOODS)
    smile, effort, lids = MOODS[mood][:3]
    pose = once(('pose', mood), lambda: at_ease(mood))
    face = face_of(row)
    worn, skin = clothes(row, club, away, shirt)
    pieces = [(part, worn.get(part['slot'], skin)) for part in FILES.body.mesh('body', {'slim': .5})]
    looks = {'face': dict(tex=skin['tex'], kind='skin'), 'eye': dict(tex=picture(face['eye']), kind='eye')}
    pieces += [(part, looks[part['slot']]) for part in FILES.body.mesh(face['mesh'], dict(smile=smile, effort=effort, blink=lids))]
    pieces += on_head(row, face)

    parts = []
    for part, material in pieces:
        if material is not None:
            v, n = pose.move(part)
            parts.append(dict(v=z_up(v), n=z_up(draw.unit(n)), uv=part['uv'], t=part['t'], mat={'color': (1, 1, 1), **material}))
    return draw.draw(parts, *camera(), *size, ss=2, shadow=480, fine=.65)


def camera():
    """Before him and a little to his side: the head fills the upper two thirds, whatever its size."""
    import body
    chin, crown = (body.settle(body.V(0, 0, z))[2] for z in (1.722, 1.955))
    high = (crown - chin) * 1.62
    middle = chin + (crown - chin) * .37
    a = np.radians(13)
    return (np.sin(a) * 4.2, -np.cos(a) * 4.2, middle + .04), (0, 0, middle), high


# ---------------------------------------------------------------- what the game shows
def uniform(club):
    """A club's shirt alone, to lie on any card: seen where black cloth differs from white."""
    plain = dict(TYPE_HAIR=0, TYPE_BEARD=0, TYPE_GLASS=0, TYPE_LEFT_ARM=0, TYPE_RIGHT_ARM=0, TYPE_RACE=2, TYPE_SKIN=1, TYPE_FACE=3)
    row = {**table()[0], **plain}
    black, white = (once(('cloth', tone), lambda: portrait(row, shirt=np.full((8, 8, 3), tone, np.float32))) for tone in (0., 1.))
    image = portrait(row, club)
    image[..., 3] *= np.clip((white - black)[..., :3].max(-1) * 4, 0, 1)
    return image


def save(image, file):
    pixels = (np.clip(image, 0, 1) * 255 + .5).astype(np.uint8)
    Image.fromarray(pixels).save(file, quality=80, method=6, alpha_quality=85)


def save_card(player):
    save(portrait(table()[player - 1]), f'{CARDS}/{player}.webp')


def save_uniform(club):
    save(uniform(club), f'{CARDS}/uniform-{club:02}.webp')


def every():
    os.makedirs(CARDS, exist_ok=True)
    with Pool(WORKERS) as pool:
        pool.map(save_uniform, range(1, 31), 5)
        pool.map(save_card, [row['ID'] for row in table()], 5)


def carded(player):
    """On the ground of his grade, half size."""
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
