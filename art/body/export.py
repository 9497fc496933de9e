#!/usr/bin/python3
"""Writes everything that the game needs of its players into one folder: meshes and clips as glTF binaries, pictures as WebP, and index.json.

export.py [FOLDER] [meshes] [pictures] [clips]        without further words: all
"""
import glob, importlib, json, os, struct, sys, types
from multiprocessing import Pool

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)
import numpy as np
import body as B, complexion, draw, emblems, faces, figure, hair, heads, levels, paint, poses, who
from body import V, W, HD, BONES, JOINTS, PARENT

OUT = sys.argv[1] if len(sys.argv) > 1 else os.path.join(HERE, '../build/body')
Y = lambda p: np.stack([p[..., 0], p[..., 2], -p[..., 1]], -1)  # glTF: y up, the player looks to +z
SLOTS = [  # bare skin in one piece, since neighbours that wear the same are drawn together
    'shirt',
    'skin',
    'leg.L',
    'shin.L',
    'leg.R',
    'shin.R',
    'arm.L',
    'forearm.L',
    'arm.R',
    'forearm.R',
    'shoulder',
    'sock',
    'emblem',
    'number',
]


class Glb:
    """Just enough of glTF 2.0: nodes, skinned meshes with shape keys, clips."""

    def __init__(s):
        s.b = bytearray()
        s.j = dict(
            asset=dict(version='2.0', generator='Rimward export.py'),
            scene=0,
            scenes=[dict(nodes=[])],
            nodes=[],
            meshes=[],
            materials=[],
            accessors=[],
            bufferViews=[],
            buffers=[],
        )
        s.mat = {}

    def put(s, a, kind, norm=False, target=None, box=False):
        a = np.ascontiguousarray(a)
        t = {'float32': 5126, 'uint16': 5123, 'uint8': 5121, 'int16': 5122}[str(a.dtype)]
        while len(s.b) % 4:
            s.b.append(0)
        v = dict(buffer=0, byteOffset=len(s.b), byteLength=a.nbytes)
        v.update({'target': target} if target else {})
        s.j['bufferViews'].append(v)
        s.b += a.tobytes()
        c = dict(bufferView=len(s.j['bufferViews']) - 1, componentType=t, count=len(a), type=kind)
        if norm:
            c['normalized'] = True
        if box:
            c['min'], c['max'] = (np.atleast_1d(f(a, 0)).astype(float).tolist() for f in (np.min, np.max))
        s.j['accessors'].append(c)
        return len(s.j['accessors']) - 1

    def node(s, parent=None, **k):
        s.j['nodes'].append(k)
        i = len(s.j['nodes']) - 1
        (s.j['scenes'][0]['nodes'] if parent is None else s.j['nodes'][parent].setdefault('children', [])).append(i)
        return i

    def material(s, n):
        if n not in s.mat:
            s.mat[n] = len(s.j['materials'])
            s.j['materials'].append(
                dict(
                    name=n,
                    pbrMetallicRoughness=dict(metallicFactor=0, roughnessFactor=0.6),
                    **(
                        {'alphaMode': 'BLEND'}
                        if n in ('emblem', 'number', 'lens')
                        else {'doubleSided': True}
                        if n == 'shirt'
                        else {}
                    ),
                )
            )
        return s.mat[n]

    def skeleton(s):
        at = {b: V(*JOINTS[b][0]) for b in BONES}
        s.bone = {}
        for b in BONES:
            p = PARENT.get(b)
            s.bone[b] = s.node(s.bone.get(p), name=b, translation=np.round(Y(at[b] - (at[p] if p else 0)), 5).tolist())
        m = np.tile(np.eye(4, dtype=np.float32), (len(BONES), 1, 1))
        for i, b in enumerate(BONES):
            m[i, 3, :3] = -Y(at[b])
        s.j['skins'] = [
            dict(name='player', joints=[s.bone[b] for b in BONES], inverseBindMatrices=s.put(m.reshape(-1, 16), 'MAT4'))
        ]

    def mesh(s, name, prims, targets=(), skin=True, parent=None):
        """prims: (material, part); a part may carry `shapes`, a list of moved places."""
        P = []
        for mat, p in prims:
            v, n, uv, w = (np.round(p[k], 5) for k in ('v', 'n', 'uv', 'w'))
            sh = [np.round(x - p['v'], 5) for x in p.get('shapes', [])]
            key = np.concatenate([v, np.round(n, 3), np.round(uv, 4), *sh], 1)
            used = np.unique(p['t'])
            _, f, inv = np.unique(key[used], axis=0, return_index=True, return_inverse=True)
            f = used[f]
            new = np.zeros(len(v), int)
            new[used] = inv.ravel()
            t = new[p['t']]
            t = t[(t[:, 0] != t[:, 1]) & (t[:, 1] != t[:, 2]) & (t[:, 0] != t[:, 2])]
            at = dict(
                POSITION=s.put(Y(v[f]).astype(np.float32), 'VEC3', target=34962, box=True),
                NORMAL=s.put(Y(draw.unit(n[f])).astype(np.float32), 'VEC3', target=34962),
                TEXCOORD_0=s.put(uv[f].astype(np.float32), 'VEC2', target=34962),
            )
            if skin:
                o = np.argsort(-w[f], 1)[:, :4]
                x = np.take_along_axis(w[f], o, 1)
                x = x / x.sum(1, keepdims=True)
                q = np.round(x * 255).astype(int)
                q[:, 0] += 255 - q.sum(1)
                at.update(
                    JOINTS_0=s.put(np.where(q > 0, o, 0).astype(np.uint8), 'VEC4', target=34962),
                    WEIGHTS_0=s.put(q.astype(np.uint8), 'VEC4', True, 34962),
                )
            pr = dict(attributes=at, indices=s.put(t.ravel().astype(np.uint16), 'SCALAR', target=34963), material=s.material(mat))
            if sh:
                pr['targets'] = [dict(POSITION=s.put(Y(x[f]).astype(np.float32), 'VEC3', target=34962, box=True)) for x in sh]
            P.append(pr)
        m = dict(name=name, primitives=P)
        if targets:
            m['extras'] = dict(targetNames=list(targets))
            m['weights'] = [0.0] * len(targets)
        s.j['meshes'].append(m)
        k = dict(name=name, mesh=len(s.j['meshes']) - 1)
        k.update({'skin': 0} if skin else {})
        s.node(parent, **k)
        return sum(s.j['accessors'][p['attributes']['POSITION']]['count'] for p in P)

    def save(s, path):
        while len(s.b) % 4:
            s.b.append(0)
        s.j['buffers'] = [dict(byteLength=len(s.b))]
        j = {k: v for k, v in s.j.items() if v != []}
        j = json.dumps(j, separators=(',', ':')).encode()
        j += b' ' * (-len(j) % 4)
        open(path, 'wb').write(
            struct.pack('<4sII', b'glTF', 2, 28 + len(j) + len(s.b))
            + struct.pack('<I4s', len(j), b'JSON')
            + j
            + struct.pack('<I4s', len(s.b), b'BIN\0')
            + bytes(s.b)
        )


def joined(parts):
    m = figure.merge_w(parts)
    return {
        **m,
        **{k: np.concatenate([p[k] for p in parts]) for k in ('n', 'uv', 'w')},
        **({'thin': np.concatenate([p['thin'] for p in parts])} if all('thin' in p for p in parts) else {}),
        **(
            {'shapes': [np.concatenate(x) for x in zip(*(p['shapes'] for p in parts))]}
            if all('shapes' in p for p in parts)
            else {}
        ),
    }


def slots(parts, order):
    """One primitive a slot; the base shape is the broad man, the shape key makes him slim."""
    out = []
    for s in order:
        ps = [p for p in parts if p['slot'] == s]
        if s == 'shoulder':
            skin = dict(out)['skin']
            near = np.abs(skin['v'][skin['t']].mean(1)[:, 0]) < 0.45
            out[1] = ('skin', levels.used(dict(skin, t=skin['t'][~near])))
            out.append((s, levels.used(dict(skin, t=skin['t'][near]))))  # a jacket covers the shoulders, never the hands
        elif ps:
            p = joined(ps)
            v = p['v']
            lo, hi = who.SLIM[3], who.SLIM[1]
            p['v'] = v + p['thin'] * lo
            p['shapes'] = [v + p['thin'] * hi]
            out.append((s, p))
    return out


# ---------------------------------------------------------------- meshes
def anchors(g):
    """Named empties. Hands carry the middle of the ball; the dunk markers are where the ball hand is at the slam."""
    at = lambda b: V(*JOINTS[b][0])
    PN = V(-0.714, 0, -0.70)
    add = lambda name, bone, p: g.node(
        g.bone[bone] if bone else None, name=name, translation=np.round(Y(V(*p) - (at(bone) if bone else 0)), 4).tolist()
    )
    wrist = B.settle(W)
    for side, end, hand in ((1, '.L', 'leftHand'), (-1, '.R', 'rightHand')):
        ball = wrist + PN * B.BALL_OFF_PALM + HD * B.BALL_ALONG_HAND
        add(hand, 'hand' + end, ball * V(side, 1, 1))
        add(hand + 'End', 'tips' + end, B.settle(W + HD * 0.187) * V(side, 1, 1))
    h = at('head')
    add('hairPos', 'head', h)
    add('mustachePos', 'head', h)
    add('glassPos', 'head', h)
    add('NeckPosition', 'neck', at('neck'))
    add('hipPos', 'hips', at('hips'))
    add('fxLayer', 'chest', (0, 0, 1.25))
    add('fxLayer_Stamina', 'head', (0, 0, 2.06))
    add('NamePosition', None, (0, 0, 2.28))
    add('DialoguePosition', None, (0, 0, 2.42))
    add('MainPageDiaglouePosition', None, (0, 0, 2.42))
    try:
        C = importlib.import_module('clips_shots').CLIPS
        for name, clip in (
            ('onehandDunkPosition', 'dunk_onehand'),
            ('twohandDunkPosition', 'dunk_twohands'),
            ('twohandDunkLowPosition', 'dunk_twohands_super'),
            ('windmillDunkPosition', 'dunk_windmil'),
            ('doubleDunkPosition', 'dunk_double'),
            ('backhandDunkPosition', 'dunk_backhands'),
            ('allyoopDunkPosition', 'dunk_alley_oop'),
        ):
            if clip in C and 'mark' in C[clip]:
                add(name, None, C[clip]['mark'])
    except Exception as e:
        print('dunk markers:', e)


# Points at most: '' is close up, where `body` leaves out the shirt; `.stage` a man at some distance, `.court` one in a match, `.far` one on its
# bench. `.shade` is what the floor shows of anybody: his shadow and a faint mirror image.
MOST = {
    '': dict(body=1600, head=2100, shoes=640, hair=4000, beard=800, glasses=600),
    '.stage': dict(body=1420, head=600, shoes=220, hair=400, beard=150, glasses=100),
    '.court': dict(body=600, head=180, shoes=64, hair=130, beard=56, glasses=56),
    '.far': dict(body=400, head=76, shoes=40, hair=60),
    '.shade': dict(body=260, head=40, shoes=28),
}


def tags(kind):
    return [tag for tag, most in MOST.items() if kind in most]


def tucked(skin, shirt):
    """Few triangles bend more coarsely than many: what the shirt covers keeps well away from it, and the straps lie on neck and shoulders."""
    points, normals = skin['v'], draw.unit(skin['n'])
    corners = shirt['v'][shirt['t']]
    cloth = np.concatenate([shirt['v'], corners.mean(1), *((corners[:, i] + corners[:, i - 1]) / 2 for i in range(3))])
    way = cloth[None] - points[:, None]
    far = np.linalg.norm(way, axis=2)
    nearest = np.arange(len(points)), far.argmin(1)
    far = far[nearest]
    above = (way[nearest] * normals).sum(1)  # how high the cloth lies over the skin
    aside = np.sqrt(np.maximum(far**2 - above**2, 0))
    covered = (far < 0.035) & (above > 0.45 * far)
    under_strap = (aside < 0.022) & (above > -0.035) & (np.abs(points[:, 0]) < 0.150) & (points[:, 2] > 1.50)
    depth = np.maximum(np.where(covered, 0.018, 0), np.where(under_strap, 0.012 - above, 0))
    move = normals * depth[:, None]
    return dict(skin, v=points - move, shapes=[shape - move for shape in skin.get('shapes', [])])


HIDDEN = {'shoulder': 0.045, 'leg.L': 0.030, 'leg.R': 0.030}  # so far from its openings, a shirt or shorts never show the skin below


def uncovered(slot, skin, shirt):
    """Without what is hidden in every pose: it costs as much as what is seen, and comes through where few triangles bend coarsely."""
    _, first, corners = np.unique(np.round(shirt['v'], 4), axis=0, return_index=True, return_inverse=True)
    corners = corners.ravel()[shirt['t']]
    sides, uses = np.unique(np.sort(np.concatenate([corners[:, [i, i - 1]] for i in range(3)]), 1), axis=0, return_counts=True)
    openings = shirt['v'][first[np.unique(sides[uses == 1])]]
    cloth = np.concatenate([shirt['v'], shirt['v'][shirt['t']].mean(1)])
    way = cloth[None] - skin['v'][:, None]
    far = np.linalg.norm(way, axis=2)
    above = (way[np.arange(len(way)), far.argmin(1)] * skin['n']).sum(1) > 0
    deep = np.linalg.norm(openings[None] - skin['v'][:, None], axis=2).min(1) > HIDDEN[slot]
    hidden = above & deep & (far.min(1) < 0.060)
    return dict(skin, t=skin['t'][~hidden[skin['t']].all(1)])


def dressed(prims, tag):
    """The body of one level; on the court, emblem and number are printed on the thinned shirt itself."""
    kept = ('emblem', 'number') if tag else ('shirt', 'emblem', 'number')  # close up, fewer points would bend the shirt's stripes
    floating = {s: p for s, p in prims if s in kept}
    if tag in ('.court', '.far'):
        prims = [(s, uncovered(s, p, dict(prims)['shirt']) if s in HIDDEN else p) for s, p in prims]
    out = levels.lighter([x for x in prims if x[0] not in floating], MOST[tag]['body'], tag == '.court')
    if not tag:
        return sorted([*out, *floating.items()], key=lambda x: SLOTS.index(x[0]))
    out = [(s, tucked(p, dict(prims)['shirt']) if s == 'shoulder' else p) for s, p in out]
    return out + [(s, levels.printed(dict(out)['shirt'], p)) for s, p in floating.items() if tag in ('.stage', '.court')]


def seamless(prims):
    """Cloth of one colour, whose few triangles would show as creases."""
    cloth = [p for slot, p in prims if slot != 'skin']
    soft = levels.softened({field: np.concatenate([p[field] for p in cloth]) for field in 'vn'}, 0.05)
    for part, n in zip(cloth, np.split(soft, np.cumsum([len(p['v']) for p in cloth])[:-1])):
        part['n'] = n


def level(prims, kind, tag):
    return levels.lighter(prims, MOST[tag][kind], tag == '.court')


def meshes():
    g = Glb()
    g.skeleton()
    anchors(g)
    info = {}
    for tag in tags('body'):
        near = not tag
        shirt = None
        for kind, bare, long in (('body', False, False), ('bare', True, False), ('staff', False, True), ('suit', True, True)):
            if long and tag in ('', '.stage'):  # nobody sees them from so near
                continue
            pieces = [p for p in figure.build(near, bare, 0, long) if p['slot'] != 'shoe']
            prims = dressed(slots(pieces, SLOTS), tag)
            if kind == 'suit':
                seamless(prims)
            info[kind + tag] = g.mesh(kind + tag, prims, ['slim'])
            shirt = shirt or dict(prims)['shirt']
        for m in (0, 1):
            ps = figure.normals([p for p in figure.shoes(m, near)])
            for p in ps:
                p['v'], p['w'] = B.settle(p['v']), figure.four(p['w'])
            info['shoes%d' % (m + 1) + tag] = g.mesh('shoes%d' % (m + 1) + tag, level([('shoe', joined(ps))], 'shoes', tag))
        for r, f in faces.SHAPES:
            small = tag in ('.far', '.shade')  # what there is of eyes then is the line between their lids
            pieces = who.head_parts(faces.face(r, f, 1), near, lids=1.0 if small else None)
            parts = [('face', joined([p for p in pieces if p['slot'] == 'head']))]
            if tag == '.court' or small:
                parts[0][1]['n'] = levels.softened(parts[0][1])
            if not small:
                parts.append(('eye', joined([p for p in pieces if p['slot'] == 'eye'])))
            prims = level(parts, 'head', tag)
            if tag:
                prims = [(material, tucked(p, shirt) if material == 'face' else p) for material, p in prims]
            name = 'head%d%d' % (r, f) + tag
            info[name] = g.mesh(name, prims, who.MOODS if near else ())
    g.save(OUT + '/player.glb')
    g = Glb()
    h = V(*JOINTS['head'][0])
    F = [faces.face(r, f, 1) for r, f in faces.SHAPES]
    still = {**heads.USUAL, 'smile': 0}

    def part(p, shapes=()):
        """A piece in its place over the head's joint, and on every face."""
        v = who.placed(p['v'], still)
        out = dict(p, v=v - h, n=hair.normals(p, v), w=np.zeros((len(v), 1)))
        if shapes:
            out['shapes'] = [who.placed(p['v'], F) - h for F in shapes]
        return out

    def bearded(i, near):
        """Close up, a beard goes with the jaw."""
        beard = part(hair.beard(paint.heads_once(), i), F)
        for mood, (G, mouth, _) in zip(who.MOODS, who.moods(still)):
            if near and mood != 'blink':
                moved = who.placed(hair.beard(paint.heads_once(), i, mouth)['v'], G) - h
                beard['shapes'].append(moved)
        return beard

    on_heads = ['head%d%d' % k for k in faces.SHAPES]
    for tag in tags('hair'):
        for i in sorted(hair.STYLES):
            prims = level([('hair', part(hair.hair(i, not tag)))], 'hair', tag)
            if tag in ('.court', '.far'):  # else ears and scalp come through between its few points
                prims = [(s, dict(p, v=p['v'] + 0.005 * draw.unit(p['n']))) for s, p in prims]
            info['hair%d' % i + tag] = g.mesh('hair%d' % i + tag, prims, skin=False)
    for tag in tags('beard'):
        for i in hair.BEARDS:
            beard, names = bearded(i, not tag), on_heads + ([] if tag else [mood for mood in who.MOODS if mood != 'blink'])
            info['beard%d' % i + tag] = g.mesh('beard%d' % i + tag, level([('hair', beard)], 'beard', tag), names, skin=False)
        for i in hair.GLASSES:
            frame, lenses, _ = hair.glasses(i)
            info['glasses%d' % i + tag] = g.mesh(
                'glasses%d' % i + tag,
                level([('frame', part(frame, F)), ('lens', part(lenses, F))], 'glasses', tag),
                on_heads,
                skin=False,
            )
    g.save(OUT + '/hair.glb')
    return info


# ---------------------------------------------------------------- pictures
def webp(im, name, q=86, size=None):
    from PIL import Image

    a = Image.fromarray((np.clip(im, 0, 1) * 255 + 0.5).astype(np.uint8))
    a = a.resize((size, round(size * a.height / a.width)), 1) if size else a
    a.save(OUT + '/' + name + '.webp', quality=q, method=5, alpha_quality=90)


# the patterns of either side's five men
STREET = dict(home=('chest', 'waves', 'hoops', 'sash', 'fade'), away=('claws', 'hoops', 'sides', 'waves', 'fade'))
STAFF = dict(coach=('#3B4768', '#F3F5FA', 'jacket'), referee=('#C4C8D2', '#2A2C35', 'referee'))


def street(cut):
    """Shirt and shorts in white and grey, which the game dyes in the colour of the side."""
    grey = lambda share: np.full(3, share)
    return paint.kit(dict(ground=grey(0.95), pattern=grey(0.06), trim=grey(0.3)), cut, 512)


def one(job):
    kind, k = job
    if kind == 'skin':
        webp(paint.skin(faces.face(*k), 1024), 'skin-%d%d%d' % k, 84)
    if kind == 'kit':
        c = emblems.clubs()[k[0]]
        webp(paint.kit(paint.dress(c, k[1]), c['stripes'], 1024), 'kit-%02d-%s' % (k[0] + 1, 'away' if k[1] else 'home'), 86)
    if kind == 'street':
        webp(street(k), 'street-' + k, 86)
    if kind == 'staff':
        ground, pattern, cut = STAFF[k]
        trim = pattern if k == 'referee' else ground  # no bright hem on black trousers
        webp(
            paint.kit(dict(ground=paint.LIN(ground), pattern=paint.LIN(pattern), trim=paint.LIN(trim)), cut, 512),
            'staff-' + k,
            86,
        )
    if kind == 'shoe':
        webp(paint.shoe(k), 'shoe-%d' % (k + 1), 88)
    if kind == 'emblem':
        webp(who.picture('emblems/emblem-%02d.png' % (k + 1)), 'emblem-%02d' % (k + 1), 88)
    if kind == 'hair':
        webp(hair.strands(k), 'hair-' + k, 88)
    if kind == 'beard':
        webp(hair.beard_picture(paint.heads_once(), k), 'beard-%d' % k, 84)
    if kind == 'eye':
        webp(complexion.paint_eye(k[1], 256), 'eye-%d' % k[0], 90)
    return job


IRIS = sorted({p['iris'] for p in faces.PAINT.values()})


def pictures():
    if not os.path.exists(HERE + '/emblems/emblem-30.png'):
        emblems.draw(HERE + '/emblems')
    paint.ONCE.kit, paint.ONCE.skin
    webp(paint.normal_map(), 'normal', 92)
    webp(paint.digits() / 255.0, 'digits', 95)
    jobs = (
        [('skin', k) for k in faces.PAINT]
        + [('kit', (i, a)) for i in range(30) for a in (False, True)]
        + [('street', cut) for cut in sorted({*STREET['home'], *STREET['away']})]
        + [('staff', k) for k in STAFF]
        + [('shoe', i) for i in range(6)]
        + [('emblem', i) for i in range(30)]
        + [('hair', k) for k in ('strands', 'curls', 'braid')]
        + [('beard', k) for k in hair.BEARDS]
        + [('eye', k) for k in enumerate(IRIS)]
    )
    with Pool(8) as p:
        list(p.imap_unordered(one, jobs, 1))


# ---------------------------------------------------------------- clips
def stand_in():
    """Two turns of Blender's mathutils, for clips that use them."""
    if 'mathutils' in sys.modules:
        return
    try:
        import mathutils
    except ImportError:
        m = types.ModuleType('mathutils')

        class Matrix:
            def __init__(s, a):
                s.a = np.array(a, float)

            def to_quaternion(s):
                return Quaternion(poses.quat(s.a))

        class Quaternion(list):
            def to_matrix(s):
                w, x, y, z = s
                return [
                    [1 - 2 * (y * y + z * z), 2 * (x * y - w * z), 2 * (x * z + w * y)],
                    [2 * (x * y + w * z), 1 - 2 * (x * x + z * z), 2 * (y * z - w * x)],
                    [2 * (x * z - w * y), 2 * (y * z + w * x), 1 - 2 * (x * x + y * y)],
                ]

        m.Matrix, m.Quaternion, m.Vector = Matrix, Quaternion, lambda a: np.array(a, float)
        sys.modules['mathutils'] = m


def all_clips():
    stand_in()
    C = dict(poses.CLIPS)
    for f in sorted(glob.glob(HERE + '/clips_*.py')):
        try:
            C.update(importlib.import_module(os.path.basename(f)[:-3]).CLIPS)
        except Exception as e:
            print(os.path.basename(f), 'left out:', repr(e)[:200])
    return C


FRAMES = 30  # a second


def bake(job):
    """Local turns of all bones, as w, x, y, z, and the way of the hips."""
    name, clip = job
    last = max(round(clip['length'] * FRAMES), 1)
    loops = bool(clip.get('loop'))
    times = [0 if loops and i == last else clip['length'] * i / last for i in range(last + 1)]
    solved = [poses.solve(poses.sample(clip, t)) for t in times]

    turns = np.zeros((last + 1, len(BONES), 4))
    for i, (turn, _) in enumerate(solved):
        before = i - 1 if i else last - 1 if loops else 0
        swing_hem(turn, solved[before][0])
        for k, bone in enumerate(BONES):
            above = turn[PARENT[bone]].T if bone in PARENT else np.eye(3)
            turns[i, k] = poses.quat(above @ turn[bone])
    for i in range(1, last + 1):
        turns[i] *= np.where((turns[i] * turns[i - 1]).sum(-1, keepdims=True) < 0, -1, 1)
    return name, clip['length'], turns, np.array([place['hips'] for _, place in solved])


def swing_hem(turn, before):
    """The shorts' hem comes a moment after the thigh."""
    for side in ('.L', '.R'):
        thigh_was = before['hips'].T @ before['thigh' + side]
        turn['hem' + side] = turn['hips'] @ poses.part(thigh_was, 0.9)


def thin(x, tol):
    """The frames that a straight line between their neighbours can't replace."""
    keep = {0, len(x) - 1}
    todo = [(0, len(x) - 1)]
    if np.abs(x - x[0]).max() < tol:
        return [0]
    while todo:
        a, b = todo.pop()
        if b - a < 2:
            continue
        t = np.arange(1, b - a)[:, None] / (b - a)
        e = np.abs(x[a] * (1 - t) + x[b] * t - x[a + 1 : b]).max(1)
        i = int(e.argmax())
        if e[i] > tol:
            keep.add(a + 1 + i)
            todo += [(a, a + 1 + i), (a + 1 + i, b)]
    return sorted(keep)


def clips():
    C = all_clips()
    g = Glb()
    g.skeleton()
    g.j['animations'] = []
    times = {}
    with Pool(8) as p:
        baked = p.map(bake, C.items(), 1)
    for name, L, q, h in baked:
        S_, Ch = [], []
        n = len(q) - 1

        def track(x, k, path, node):
            key = tuple(np.round(np.array(k) * L / n, 4))
            times.setdefault(key, g.put(np.array(key, np.float32), 'SCALAR', box=True) if key not in times else 0)
            S_.append(dict(input=times[key], output=x, interpolation='LINEAR'))
            Ch.append(dict(sampler=len(S_) - 1, target=dict(node=node, path=path)))

        for i, b in enumerate(BONES):
            k = thin(q[:, i], 0.0035)
            if len(k) == 1 and abs(q[0, i, 0]) > 0.99999:
                continue
            w = q[k, i]
            w = w / np.linalg.norm(w, axis=1, keepdims=True)
            track(
                g.put(np.round(np.stack([w[:, 1], w[:, 3], -w[:, 2], w[:, 0]], 1) * 32767).astype(np.int16), 'VEC4', True),
                k,
                'rotation',
                g.bone[b],
            )
        k = thin(h, 0.0025)
        track(g.put(Y(h[k]).astype(np.float32), 'VEC3'), k, 'translation', g.bone['hips'])
        g.j['animations'].append(dict(name=name, samplers=S_, channels=Ch))
        c = C[name]
        about = {
            'length': round(L, 3),
            **{
                k: c[k]
                for k in ('loop', 'events', 'stride', 'slow', 'hold')
                if c.get(k) not in (None, [], False) and not (k == 'hold' and isinstance(c[k], list))
            },
        }
        g.j['animations'][-1]['extras'] = json.loads(json.dumps(about, default=float))
    g.save(OUT + '/clips.glb')


def main():
    os.makedirs(OUT, exist_ok=True)
    f = OUT + '/index.json'
    todo = sys.argv[2:] or ['meshes', 'pictures', 'clips']
    r = lambda a: [round(float(x), 4) for x in a]
    hexc = lambda c: '#%02X%02X%02X' % tuple(int(round(float(x) * 255)) for x in paint.srgb(np.array(c)))
    if 'pictures' in todo:
        pictures()
    C = emblems.clubs()
    D = [(paint.dress(c), paint.dress(c, True)) for c in C]
    idx = dict(
        about='See README.md beside export.py. Colours are sRGB; lists start with entry 1 of the tables.',
        slots=SLOTS,
        heights=[
            dict(zip(('scale', 'head', 'slim'), r((a, b, -c / (who.SLIM[1] - who.SLIM[3]))))) for a, b, c in who.HEIGHTS.values()
        ],
        normal=dict(file='normal', cloth=r(paint.CLOTH_RECT), skin=r(paint.SKIN_RECT)),
        faces=[
            dict(
                race=k[0],
                face=k[1],
                tone=k[2],
                mesh='head%d%d' % k[:2],
                skin='skin-%d%d%d' % k,
                hair=hexc(faces.hair_light(p)),
                eye='eye-%d' % IRIS.index(p['iris']),
            )
            for k, p in faces.PAINT.items()
        ],
        hair=[dict(name=hair.STYLES[i][0], texture='hair-' + hair.STYLES[i][1]) for i in sorted(hair.STYLES)],
        beards=[dict(name=b[0], texture='beard-%d' % i) for i, b in hair.BEARDS.items()],
        glasses=[
            dict(
                frame=hexc((0.70, 0.71, 0.75) if i == 1 else (0.02, 0.02, 0.025)),
                lens=hexc(hair.GLASS[i][0]),
                alpha=hair.GLASS[i][1],
            )
            for i in range(1, 5)
        ],
        shoes=[dict(type=s[0], texture='shoe-%d' % (i + 1)) for i, s in enumerate(paint.SHOES)],
        sleeveArm=paint.SLEEVE_ARM,
        sleeveLeg=paint.SLEEVE_LEG,
        clubs=[
            dict(
                name=c['name'],
                emblem='emblem-%02d' % (i + 1),
                colour=c['main'],
                second=c['second'],
                **{
                    k: dict(texture='kit-%02d-%s' % (i + 1, k), **{part: hexc(d[part]) for part in ('ground', 'number', 'border')})
                    for k, d in zip(('home', 'away'), D[i])
                },
            )
            for i, c in enumerate(C)
        ],
        pickup=dict(
            **{side: ['street-' + cut for cut in cuts] for side, cuts in STREET.items()},
            takeOff=[dict(mesh='bare', texture='street-' + STREET['home'][i % 5]) for i in range(9)],
        ),
        staff=dict(
            coach=dict(texture='staff-coach', sleeve=STAFF['coach'][0], trousers=STAFF['coach'][0]),
            referee=dict(texture='staff-referee', sleeve=STAFF['referee'][0], trousers=STAFF['referee'][1]),
        ),
    )
    if 'meshes' in todo:
        print('vertices', meshes())
    if 'clips' in todo:
        clips()
    num = lambda o: o.item() if hasattr(o, 'item') else o.tolist() if hasattr(o, 'tolist') else str(o)
    line = lambda v: json.dumps(v, ensure_ascii=False, default=num)
    body = ',\n'.join(
        f' "{k}": '
        + ('[\n  ' + ',\n  '.join(map(line, v)) + ']' if isinstance(v, list) and v and isinstance(v[0], dict) else line(v))
        for k, v in idx.items()
    )
    open(f, 'w').write('{\n' + body + '\n}\n')
    json.load(open(f))
    print(sum(os.path.getsize(p) for p in glob.glob(OUT + '/*')) / 1e6, 'MB')


if __name__ == '__main__':
    main()
