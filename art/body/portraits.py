#!/usr/bin/python3
"""Card portraits of any player of the table, drawn from the exported files with the light of draw.py.

portraits.py                                   all cards and the shirts of all clubs into the game, 320 x 400, transparent; two minutes
portraits.py ID [OUT.png] [club 1..30]         one of them, in the practice shirt or a club's
portraits.py sheet [OUT.png]                   sixty on a picture
"""
import json, os, struct, sys, time
HERE = os.path.dirname(os.path.abspath(__file__)); sys.path.insert(0, HERE)
import numpy as np
import draw
OUT = os.path.join(HERE, '../build/body'); TABLE = os.path.join(HERE, '../../assets/tables/Player.json'); CARDS = os.path.join(HERE, '../../assets/baked/portraits'); SIZE = 320, 400
kept = {}
def once(k, f):
    if k not in kept: kept[k] = f()
    return kept[k]
def picture(n): from PIL import Image; return once(n, lambda: np.asarray(Image.open(f'{OUT}/{n}.webp')).astype(np.float32) / 255)
def linear(c): return np.array([int(c[i:i + 2], 16) / 255 for i in (1, 3, 5)]) ** 2.2
class Glb:
    """Reads what export.py wrote, mesh by mesh."""
    def __init__(s, f): b = open(f, 'rb').read(); n = struct.unpack('<I', b[12:16])[0]; s.j = json.loads(b[20:20 + n]); s.b = memoryview(b)[28 + n:]; s.nodes = {x['name']: x for x in s.j['nodes']}; s.index = {x['name']: i for i, x in enumerate(s.j['nodes'])}; s.up = {c: i for i, x in enumerate(s.j['nodes']) for c in x.get('children', ())}
    def get(s, i): a = s.j['accessors'][i]; v = s.j['bufferViews'][a['bufferView']]; t = {5126: 'f4', 5123: 'u2', 5121: 'u1', 5122: 'i2'}[a['componentType']]; k = {'SCALAR': 1, 'VEC2': 2, 'VEC3': 3, 'VEC4': 4, 'MAT4': 16}[a['type']]; return np.frombuffer(s.b, t, a['count'] * k, v['byteOffset']).reshape(-1, k)
    def at(s, name): i = s.index[name]; p = np.zeros(3); return p + sum(np.array(s.j['nodes'][j].get('translation', (0, 0, 0))) for j in s.chain(i))
    def chain(s, i):
        while i is not None: yield i; i = s.up.get(i)
    def mesh(s, name, shapes={}):
        m = s.j['meshes'][s.nodes[name]['mesh']]; names = m.get('extras', {}).get('targetNames', []); out = []
        for p in m['primitives']:
            a = p['attributes']; v = s.get(a['POSITION']).astype(float); v = v + sum(s.get(p['targets'][names.index(k)]['POSITION']) * x for k, x in shapes.items() if k in names and x); out.append(dict(material=s.j['materials'][p['material']]['name'], v=v, n=s.get(a['NORMAL']).astype(float), uv=s.get(a['TEXCOORD_0']), t=s.get(p['indices']).reshape(-1, 3).astype(np.int32), j=s.get(a['JOINTS_0']) if 'JOINTS_0' in a else None, w=s.get(a['WEIGHTS_0']) / 255. if 'WEIGHTS_0' in a else None))
        return out
# Smile, effort and lids, and how the head is held: turned, raised, tilted
MOODS = (1, 0, 0, 0, 0, 0), (.35, .35, .12, -5, 2, 2), (.9, 0, .10, 4, -1, -3), (0, .55, .05, -2, -2, 1), (.6, .1, .18, 6, 3, -1), (1.15, 0, .05, -6, 1, 4), (.15, .2, .22, 2, 4, -2)
BACK = lambda p: np.stack([p[..., 0], -p[..., 2], p[..., 1]], -1)           # glTF to z up

def pose(G, turns):
    """Matrices of all joints, from turns (glTF axes) given for some of them."""
    names = [G.j['nodes'][i]['name'] for i in G.j['skins'][0]['joints']]; D, H = {}, {}
    for i in G.j['skins'][0]['joints']: n = G.j['nodes'][i]; k = n['name']; u = G.up.get(i); u = G.j['nodes'][u]['name'] if u is not None else None; t = np.array(n['translation']); H[k] = H[u] + D[u] @ t if u else t; D[k] = (D[u] if u else np.eye(3)) @ turns.get(k, np.eye(3))
    return np.stack([D[k] for k in names]), np.stack([H[k] - D[k] @ G.at(k) for k in names]), D, H
def rot(axis, deg): a = np.radians(deg); c, s = np.cos(a), np.sin(a); return np.array({'x': [[1, 0, 0], [0, c, -s], [0, s, c]], 'y': [[c, 0, s], [0, 1, 0], [-s, 0, c]], 'z': [[c, -s, 0], [s, c, 0], [0, 0, 1]]}[axis])

def practice():
    """What everybody wears on his card, for he may change his club."""
    import paint
    grey, orange, navy = (paint.LIN(c) for c in ('#A9B2C6', '#FF8E30', '#223C86')); return paint.kit(dict(ground=grey, pattern=orange, trim=navy), 'plain', 512)
def portrait(row, club=0, W=SIZE[0], H=SIZE[1], ss=2, away=False, back=None, shirt=None):
    mood = row['ID'] * 3 % len(MOODS); smile, effort, lids, turned, raised, tilted = MOODS[mood]
    g = lambda k: row['TYPE_' + k]; X = once('index', lambda: json.load(open(OUT + '/index.json'))); P = once('player', lambda: Glb(OUT + '/player.glb')); R = once('hair', lambda: Glb(OUT + '/hair.glb')); C = X['clubs'][max(club, 1) - 1]; kit = C['away' if away else 'home']
    F = next((f for f in X['faces'] if (f['race'], f['face'], f['tone']) == (g('RACE'), g('SKIN'), g('FACE'))), None) or next(f for f in X['faces'] if (f['race'], f['face']) == (g('RACE'), g('SKIN')))
    # Standing at ease, arms down, the head turned a little to the viewer. All sizes are the same, so that any club's shirt fits on top.
    T = {'chest': rot('y', -2), 'neck': rot('y', 3), 'head': rot('y', 4 + turned) @ rot('x', 1.5 - raised) @ rot('z', -1.5 + tilted)}
    for n, e in (('.L', 1), ('.R', -1)): T['shoulder' + n] = rot('z', -5 * e); T['upperarm' + n] = rot('z', -31 * e); T['delt' + n] = rot('z', -15 * e); T['forearm' + n] = rot('x', -8)
    M, O, D, J = once(('pose', mood), lambda: pose(P, T)); skin = picture(F['skin']); nm = picture('normal'); rect = X['normal']; parts = []
    def add(p, **m):
        if p['j'] is None: v = p['v'] @ D['head'].T + J['head']; n = p['n'] @ D['head'].T
        else:
            A = np.einsum('nk,nkij->nij', p['w'], M[p['j']]); v = np.einsum('nij,nj->ni', A, p['v']) + np.einsum('nk,nki->ni', p['w'], O[p['j']]); n = np.einsum('nij,nj->ni', A, p['n'])
        parts.append(dict(v=BACK(v), n=BACK(draw.unit(n)), uv=p['uv'], t=p['t'], mat=dict(color=(1, 1, 1), **m)))
    sleeve = {}
    for ab, i, L in ((('arm.L', 'forearm.L'), g('LEFT_ARM'), X['sleeveArm']), (('arm.R', 'forearm.R'), g('RIGHT_ARM'), X['sleeveArm'])):
        if i: sleeve.update({a: c for a, c in zip(ab, L[i - 1]) if c})
    for p in P.mesh('body', {'slim': .5}):
        m = p['material']
        if m in ('leg.L', 'leg.R', 'shin.L', 'shin.R', 'sock'): continue
        if m == 'shirt': add(p, tex=shirt if shirt is not None else picture(kit['texture']) if club else once('practice', practice), kind='cloth', normal=nm, rect=rect['cloth'])
        elif m in ('emblem', 'number') and not club: continue
        elif m == 'emblem': add(p, tex=picture(C['emblem']), kind='cloth', alpha=1.)
        elif m == 'number': add(p, tex=once(('no', row['BACK_NUM'], club, away), lambda: number(row['BACK_NUM'], kit)), kind='cloth', alpha=1.)
        elif m in sleeve: add(p, kind='cloth', normal=nm, rect=rect['skin'], depth=.4); parts[-1]['mat']['color'] = linear(sleeve[m])
        else: add(p, tex=skin, kind='skin', normal=nm, rect=rect['skin'])
    for p in P.mesh(F['mesh'], dict(smile=smile, effort=effort, blink=lids)):
        add(p, tex=skin if p['material'] == 'face' else picture(F['eye']), kind='skin' if p['material'] == 'face' else 'eye')
    own = {F['mesh']: 1}; hc = linear(F['hair'])
    if g('HAIR'): i = g('HAIR'); add(R.mesh('hair%d' % i)[0], tex=picture(X['hair'][i - 1]['texture']), tile=1, kind='hair'); parts[-1]['mat']['color'] = hc
    if g('BEARD'): add(R.mesh('beard%d' % g('BEARD'), own)[0], tex=picture('hair-strands'), tile=1, kind='hair'); parts[-1]['mat']['color'] = hc
    if g('GLASS'): q = X['glasses'][g('GLASS') - 1]; f, l = R.mesh('glasses%d' % g('GLASS'), own); add(f, kind='gloss'); parts[-1]['mat']['color'] = linear(q['frame']); add(l, kind='lens', alpha=q['alpha']); parts[-1]['mat']['color'] = linear(q['lens'])
    a = np.radians(13); z = 1.703; return draw.draw(parts, (np.sin(a) * 4.2, -np.cos(a) * 4.2, z + .04), (0, 0, z), .505, W, H, ss=ss, back=back, shadow=480, fine=.65)
def uniform(club):
    """A club's shirt alone, to lie on any card: seen where black cloth differs from white."""
    row = dict(table()[0], TYPE_HAIR=0, TYPE_BEARD=0, TYPE_GLASS=0, TYPE_LEFT_ARM=0, TYPE_RIGHT_ARM=0, TYPE_RACE=2, TYPE_SKIN=1, TYPE_FACE=3); black, white = (once(('cloth', c), lambda: portrait(row, shirt=np.full((8, 8, 3), c, np.float32))) for c in (0., 1.))
    im = portrait(row, club); im[..., 3] *= np.clip((white - black)[..., :3].max(-1) * 4, 0, 1); return im
def number(n, kit):
    """One or two digits in the kit's colours, as the game does it at run time."""
    d = picture('digits'); w = d.shape[0]; k = d.shape[1] // 10; im = np.zeros((w, w, 2), np.float32); s = str(n); gap = int(k * .94); x = (w - (gap * (len(s) - 1) + k)) // 2
    for i, c in enumerate(s): b = im[:, x + i * gap:x + i * gap + k]; np.maximum(b, d[:, int(c) * k:(int(c) + 1) * k, :2], out=b)
    a, b = linear(kit['border']), linear(kit['number']); t = im[..., :1]; return np.concatenate([(a * (1 - t) + b * t) ** (1 / 2.2), im[..., 1:]], -1).astype(np.float32)
def table(): return once('table', lambda: json.load(open(TABLE))['data'])
SHOWN = [i for i in range(1, 241, 4)]
def card(i): return portrait(table()[i - 1])
def kept_card(i):
    from PIL import Image
    im, name = (uniform(-i), 'uniform-%02d' % -i) if i < 0 else (card(i), i); Image.fromarray((np.clip(im, 0, 1) * 255 + .5).astype(np.uint8)).save('%s/%s.webp' % (CARDS, name), quality=80, method=6, alpha_quality=85)
def every():
    from multiprocessing import Pool
    os.makedirs(CARDS, exist_ok=True)
    with Pool(3) as p: p.map(kept_card, [-c for c in range(1, 31)] + [r['ID'] for r in table()], 5)
def sheet(f):
    from multiprocessing import Pool
    from PIL import Image
    grade = [(.51, .58, .75), (.22, .78, .60), (.31, .65, 1.), (.75, .48, 1.), (1., .87, .37)]; low = [(.14, .17, .32), (.04, .24, .26), (.07, .17, .45), (.21, .09, .44), (.48, .26, .02)]
    with Pool(8) as p: ims = p.map(card, SHOWN, 2)
    y, x = np.mgrid[0:320, 0:256]; t = np.clip(np.hypot((x - 128) / 210, (y - 110) / 250), 0, 1)[..., None]; out = []
    for i, im in zip(SHOWN, ims): g = table()[i - 1]['GRADE'] - 1; b = np.array(grade[g]) * .92 * (1 - t) + np.array(low[g]) * t; c = im[..., :3] * im[..., 3:] + b * (1 - im[..., 3:]); c[:4] = c[-4:] = (.03, .05, .12); c[:, :4] = c[:, -4:] = (.03, .05, .12); out.append(c)
    S = np.concatenate([np.concatenate(out[k:k + 12], 1) for k in range(0, 60, 12)], 0); Image.fromarray((np.clip(S, 0, 1) * 255).astype(np.uint8)).resize((1920, 1000), 1).save(f, quality=88)
if __name__ == '__main__':
    t = time.time()
    if not sys.argv[1:]: every()
    elif sys.argv[1:2] == ['sheet']: sheet(sys.argv[2] if len(sys.argv) > 2 else HERE + '/portraits.jpg')
    else: i = int(sys.argv[1]); draw.save(portrait(table()[i - 1], int(sys.argv[3]) if len(sys.argv) > 3 else 0), sys.argv[2] if len(sys.argv) > 2 else 'player-%d.png' % i)
    print('%.2f s' % (time.time() - t))
