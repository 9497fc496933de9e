"""Lighter meshes for the court: fewer points, the same outline, and emblem and number printed on the shirt's own triangles."""
import ctypes

import numpy as np

LIB = ctypes.CDLL('libmeshoptimizer.so.2d')
SIZE, POINTER = ctypes.c_size_t, ctypes.c_void_p
LIB.meshopt_simplify.argtypes = [POINTER, POINTER, SIZE, POINTER, SIZE, SIZE, SIZE, ctypes.c_float, ctypes.c_uint, POINTER]
LIB.meshopt_simplifySloppy.argtypes = [POINTER, POINTER, SIZE, POINTER, SIZE, SIZE, SIZE, ctypes.c_float, POINTER]
LIB.meshopt_optimizeVertexCache.argtypes = [POINTER, POINTER, SIZE, SIZE]
LIB.meshopt_simplify.restype = LIB.meshopt_simplifySloppy.restype = SIZE
FIELDS = ('v', 'n', 'uv', 'w', 'shapes')                    # what a part has one of for each point


def pick(part, points, triangles):
    """The part with only these points, in this order."""
    out = dict(part, t=triangles)
    for field in FIELDS:
        if field in part:
            out[field] = [x[points] for x in part[field]] if field == 'shapes' else part[field][points]
    return out


def weld(part):
    """Points that agree in all but their number become one."""
    rows = np.concatenate([np.round(part['v'], 5), np.round(part['n'], 2), np.round(part['uv'], 4)], 1)
    _, first, new = np.unique(rows, axis=0, return_index=True, return_inverse=True)
    t = new.ravel()[part['t']]
    return pick(part, first, t[(t[:, 0] != t[:, 1]) & (t[:, 1] != t[:, 2]) & (t[:, 0] != t[:, 2])])


def used(part):
    """Only the points that it needs. Those of neighbouring triangles stand together, so that drawing works out few of them twice."""
    triangles = np.ascontiguousarray(part['t'], np.uint32)
    t = np.empty_like(triangles)
    LIB.meshopt_optimizeVertexCache(t.ctypes.data, triangles.ctypes.data, t.size, len(part['v']))
    points, first, new = np.unique(t, return_index=True, return_inverse=True)
    order = np.argsort(first)
    return pick(part, points[order], np.argsort(order)[new].reshape(-1, 3))


def simplified(v, t, most):
    """As many of the triangles as so many points allow."""
    def to(wish, rough):
        out = np.zeros(t.size, np.uint32)
        common = out.ctypes.data, t.ctypes.data, t.size, v.ctypes.data, len(v), 12, wish * 3, 1.
        n = LIB.meshopt_simplifySloppy(*common, None) if rough else LIB.meshopt_simplify(*common, 0, None)
        return out[:n].reshape(-1, 3)
    if len(np.unique(t)) <= most:
        return t
    for rough in (False, True):                             # loose locks of hair only melt together the rough way
        low, high, best = 0, len(t), None
        while high - low > 4:
            wish = (low + high) // 2
            got = to(wish, rough)
            if len(np.unique(got)) <= most:
                best, low = got, wish
            else:
                high = wish
        if best is not None and len(best):
            return best
    raise ValueError('cannot get down to %d points' % most)


def softened(part, around=.025):
    """Its normals, each like those `around` it: a large triangle between a nostril and a cheek would else gleam like a mirror."""
    far = np.linalg.norm(part['v'][None] - part['v'][:, None], axis=2)
    n = np.exp(-((far / around) ** 2)) @ part['n']
    return n / np.linalg.norm(n, axis=1, keepdims=True)


LOOKED_AT = {'eye': .030, 'skin': .080}                     # eyes and hands: from their middle so many metres around


def magnified(v, prims):
    """The same places with larger eyes and hands. What changes there then counts more, and they stay clean where all else gets coarse."""
    for slot, part in prims:
        for side in (-1, 1) if slot in LOOKED_AT else ():
            way = v - part['v'][part['v'][:, 0] * side > 0].mean(0)
            v = v + way * np.exp(-((way / LOOKED_AT[slot]) ** 2).sum(1, keepdims=True)) * 2
    return np.ascontiguousarray(v, np.float32)


def lighter(prims, most, tiny=False):
    """The same (slot, part) list with at most so many points. Parts stay closed where they meet. When it gets `tiny`, eyes and hands keep more."""
    prims = [(slot, weld(part)) for slot, part in prims]
    start = np.cumsum([0] + [len(p['v']) for _, p in prims])
    v = np.ascontiguousarray(np.concatenate([p['v'] for _, p in prims]), np.float32)
    t = np.ascontiguousarray(np.concatenate([p['t'] + o for (_, p), o in zip(prims, start)]), np.uint32)
    t = simplified(magnified(v, prims) if tiny else v, t, most).astype(int)
    part_of = np.searchsorted(start, t[:, 0], 'right') - 1
    return [(slot, used(dict(p, t=t[part_of == i] - start[i]))) for i, (slot, p) in enumerate(prims) if (part_of == i).any()]


def cut(uv):
    """What of a triangle lies in the picture, as rows of weights of its three corners."""
    shape = [(np.eye(3)[i], uv[i]) for i in range(3)]
    for axis, sign, edge in ((0, 1, 0), (0, -1, -1), (1, 1, 0), (1, -1, -1)):
        inside = [p[axis] * sign >= edge for _, p in shape]
        out = []
        for i, (share, p) in enumerate(shape):
            before, q = shape[i - 1]
            if inside[i] != inside[i - 1]:
                t = (edge - q[axis] * sign) / (p[axis] * sign - q[axis] * sign)
                out.append((before + (share - before) * t, q + (p - q) * t))
            if inside[i]:
                out.append((share, p))
        shape = out
    return np.array([share for share, _ in shape])


def printed(shirt, patch):
    """A patch that floats over the cloth, laid onto it: cut out of the shirt's own triangles, so that it never sinks in."""
    rows, triangles = [], []                                # three points of the shirt and the share of each
    uvs = []
    for side in (-1, 1):                                    # chest, back
        own = patch['v'][:, 1] * side > 0
        if not own.any():
            continue
        flat = lambda v: np.stack([v[:, 0], v[:, 2], np.ones(len(v))], 1)
        uv = flat(shirt['v']) @ np.linalg.lstsq(flat(patch['v'][own]), patch['uv'][own], rcond=None)[0]
        facing = (shirt['v'][shirt['t']][..., 1] * side > 0).all(1) & (shirt['n'][shirt['t']][..., 1] * side > .1).all(1)
        for corners in shirt['t'][facing]:
            shares = cut(uv[corners])
            if len(shares) < 3:
                continue
            first = len(rows)
            rows += [(corners, share) for share in shares]
            uvs += list(shares @ uv[corners])
            triangles += [(first, first + k, first + k + 1) for k in range(1, len(shares) - 1)]
    corners, shares = np.array([c for c, _ in rows]), np.array([s for _, s in rows])
    mixed = lambda x: np.einsum('pk,pkd->pd', shares, x[corners])
    v, n, w = (mixed(shirt[field]) for field in 'vnw')
    # Where a triangle's corners follow several bones, a piece of it bends a little otherwise, and has to lie higher.
    away = np.linalg.norm(shirt['v'][corners] - v[:, None], axis=2) * np.abs(shirt['w'][corners] - w[:, None]).sum(2)
    above = n * np.clip(.3 * (shares * away).sum(1, keepdims=True), .001, .025)
    return weld(dict(patch, v=v + above, n=n, w=w, uv=np.array(uvs), t=np.array(triangles), shapes=[mixed(x) + above for x in shirt['shapes']]))
