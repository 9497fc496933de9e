"""Plump shapes for icons, each as (points, faces): an icon is about two units wide and stands around the origin.

x to the right, y away from the viewer, z up. Outlines are lists of (x, z).
"""
import bpy
import numpy as np
from scipy import sparse, spatial
from scipy.sparse import linalg

# ---------------------------------------------------------------- outlines

def arc(r, a=0, b=360, at=(0, 0), n=None, ry=None):
    t = np.radians(np.linspace(a, b, n or max(int(abs(b - a) / 6), 3), endpoint=abs(b - a) < 360))
    return np.stack([np.cos(t) * r + at[0], np.sin(t) * (ry or r) + at[1]], 1)


def rounded(points, r):
    """Rounds the corners; r may be a list, one for each."""
    p, out = np.asarray(points, float), []
    r = np.broadcast_to(r, len(p))
    for k in range(len(p)):
        a, b, c = p[k - 1], p[k], p[(k + 1) % len(p)]
        u, v = (a - b) / np.linalg.norm(a - b), (c - b) / np.linalg.norm(c - b)
        half = np.arccos(np.clip(u @ v, -1, 1)) / 2
        cut = min(r[k] / max(np.tan(half), 1e-3), 0.49 * np.linalg.norm(a - b), 0.49 * np.linalg.norm(c - b))
        if cut < 1e-3 or half > 1.54:
            out.append(b)
            continue
        s, e = b + u * cut, b + v * cut
        for t in np.linspace(0, 1, 9):
            w = 0.80 / max(np.sin(half), 0.3) * np.sin(half) + 0.2      # close to a circle
            out.append(((1 - t) ** 2 * s + 2 * w * t * (1 - t) * b + t ** 2 * e) / ((1 - t) ** 2 + 2 * w * t * (1 - t) + t ** 2))
    return np.array(out)


def rect(w, h, r=0.1, at=(0, 0)):
    x, y = w / 2, h / 2
    return rounded([(-x, -y), (x, -y), (x, y), (-x, y)], r) + at


def spline(points, n=8, closed=True):
    """A smooth line through the points."""
    p = np.asarray(points, float)
    m, out = len(p), []
    for k in range(m if closed else m - 1):
        a, b, c, d = (p[(k + i) % m] if closed else p[np.clip(k + i, 0, m - 1)] for i in (-1, 0, 1, 2))
        t = np.linspace(0, 1, n, endpoint=False)[:, None]
        out.append(b + 0.5 * t * (c - a) + t ** 2 * (a - 2.5 * b + 2 * c - 0.5 * d) + t ** 3 * (-0.5 * a + 1.5 * b - 1.5 * c + 0.5 * d))
    return np.concatenate(out + ([] if closed else [p[-1:]]))


def star(n=5, r=1.0, inner=0.5, soft=0.1, turn=0):
    a = np.arange(2 * n) * np.pi / n + np.pi / 2 + np.radians(turn)
    k = np.where(np.arange(2 * n) % 2, inner, 1.0) * r
    return rounded(np.stack([np.cos(a) * k, np.sin(a) * k], 1), np.where(np.arange(2 * n) % 2, soft * 0.7, soft))


def turned2(points, a, at=(0, 0)):
    c, s = np.cos(np.radians(a)), np.sin(np.radians(a))
    return np.asarray(points) @ np.array(((c, s), (-s, c))) + at


def even(loop, step):
    """The same line with points at equal distances."""
    p = np.concatenate([loop, loop[:1]])
    way = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(p, axis=0), axis=1))])
    at = np.linspace(0, way[-1], max(int(way[-1] / step), 8), endpoint=False)
    return np.stack([np.interp(at, way, p[:, i]) for i in (0, 1)], 1)


# ---------------------------------------------------------------- shapes: (points, faces)

def filled(loops, rings, step=0.035):
    """Triangles inside the first loop and outside the others. `rings`: how far from the edge lines of points run along it,
    so that round edges come out clean."""
    loops = [even(np.asarray(q, float), step) for q in loops]
    edge = np.concatenate(loops)
    line = np.concatenate([q * (1 - t) + np.roll(q, -1, 0) * t for q in loops for t in (0, 0.25, 0.5, 0.75)])
    tree = spatial.cKDTree(line)
    found = []
    for q in loops:
        way = np.roll(q, -1, 0) - np.roll(q, 1, 0)
        aside = np.column_stack([-way[:, 1], way[:, 0]]) / np.linalg.norm(way, axis=1)[:, None]
        if not inside(q[:1] + aside[:1] * 0.002, loops)[0]:
            aside = -aside
        for far in rings:
            p = q + aside * far
            found.append(p[(tree.query(p)[0] > far * 0.96) & inside(p, loops)])
    low, high = edge.min(0), edge.max(0)
    x, y = np.meshgrid(np.arange(low[0], high[0], step), np.arange(low[1], high[1], step * 0.866))
    x[1::2] += step / 2
    grid = np.stack([x.ravel(), y.ravel()], 1)
    grid = grid[inside(grid, loops) & (tree.query(grid)[0] > rings[-1] + step * 0.6)]
    points = np.concatenate([edge, *found, grid])
    faces = spatial.Delaunay(points).simplices
    a, b, c = (points[faces[:, i]] for i in range(3))
    area = (b[:, 0] - a[:, 0]) * (c[:, 1] - a[:, 1]) - (b[:, 1] - a[:, 1]) * (c[:, 0] - a[:, 0])
    faces = np.where((area > 0)[:, None], faces, faces[:, ::-1])[(np.abs(area) > 1e-8) & inside((a + b + c) / 3, loops)]
    distance = tree.query(points)[0]
    distance[:len(edge)] = 0
    return points, faces, loops, distance


def inside(points, loops):
    count = np.zeros(len(points), int)
    for q in loops:
        r = np.roll(q, -1, 0)
        for (ax, ay), (bx, by) in zip(q, r):
            hit = (ay > points[:, 1]) != (by > points[:, 1])
            if hit.any():
                count += hit & (points[:, 0] < (bx - ax) * (points[:, 1] - ay) / (by - ay + 1e-12) + ax)
    return count % 2 == 1


def body(loops, points, faces, high, wall):
    """A front and a back, each `high` above a wall around the edge."""
    n, start = len(points), 0
    v = np.concatenate([np.column_stack([points[:, 0], -wall - high, points[:, 1]]), np.column_stack([points[:, 0], wall + high, points[:, 1]])])
    f = [faces, faces[:, ::-1] + n]
    for q in loops if wall > 0 else []:
        i = np.arange(len(q)) + start
        j = np.roll(i, -1)
        f += [np.stack([i, i + n, j + n], 1), np.stack([i, j + n, j], 1)]
        start += len(q)
    return v, np.concatenate(f)


def slab(outline, depth=0.4, edge=0.12, holes=(), step=0.035):
    """A thick plate with round edges."""
    edge = min(edge, depth / 2)
    points, faces, loops, far = filled([outline, *holes], edge * (1 - np.cos(np.radians((20, 40, 60, 80, 90)))), step)
    k = np.minimum(far / edge, 1)
    return body(loops, points, faces, edge * np.sqrt(np.maximum(1 - (1 - k) ** 2, 0)), depth / 2 - edge)


def puff(outline, high=0.4, wall=0.0, holes=(), step=0.035):
    """Blown up like a cushion."""
    points, faces, loops, _ = filled([outline, *holes], (0.006, 0.02, 0.045), step)
    n, rim = len(points), sum(map(len, loops))
    rows, cols, values = [], [], []
    for i in range(3):
        a, b, c = faces[:, i], faces[:, (i + 1) % 3], faces[:, (i + 2) % 3]
        u, v = points[b] - points[a], points[c] - points[a]
        cot = np.clip((u * v).sum(1) / np.maximum(np.abs(u[:, 0] * v[:, 1] - u[:, 1] * v[:, 0]), 1e-9), -5, 5) / 2
        rows += [b, c, b, c]
        cols += [c, b, b, c]
        values += [-cot, -cot, cot, cot]
    lap = sparse.csr_matrix((np.concatenate(values), (np.concatenate(rows), np.concatenate(cols))), (n, n))
    area = np.zeros(n)
    a, b, c = (points[faces[:, i]] for i in range(3))
    each = np.abs((b[:, 0] - a[:, 0]) * (c[:, 1] - a[:, 1]) - (b[:, 1] - a[:, 1]) * (c[:, 0] - a[:, 0])) / 6
    for i in range(3):
        np.add.at(area, faces[:, i], each)
    free = np.arange(rim, n)
    u = np.zeros(n)
    u[free] = linalg.spsolve(lap[free][:, free].tocsc(), area[free])
    u = np.sqrt(np.maximum(u, 0))
    return body(loops, points, faces, u / u.max() * high, wall)


def grid_faces(rows, n, closed=True, wrap=False):
    i, j = np.meshgrid(np.arange(rows if wrap else rows - 1), np.arange(n if closed else n - 1), indexing="ij")
    i, j = i.ravel(), j.ravel()
    a, b, c, d = i * n + j, i * n + (j + 1) % n, (i + 1) % rows * n + (j + 1) % n, (i + 1) % rows * n + j
    return np.concatenate([np.stack([a, b, c], 1), np.stack([a, c, d], 1)])


def lathe(profile, n=72, smooth=0, at=(0, 0, 0)):
    """(radius, height) from the foot to the top, turned around z."""
    p = np.asarray(profile, float)
    p = spline(p, smooth, closed=False) if smooth else p
    t = np.arange(n) * 2 * np.pi / n
    r = np.maximum(p[:, 0], 1e-4)
    v = np.stack([np.cos(t)[None] * r[:, None], np.sin(t)[None] * r[:, None], np.broadcast_to(p[:, 1:2], (len(p), n))], 2)
    return v.reshape(-1, 3) + at, grid_faces(len(p), n)


def globe(r=1.0, at=(0, 0, 0), size=(1, 1, 1), n=64, rings=40):
    a = np.radians(np.linspace(-90, 90, rings + 1))
    v, f = lathe(np.stack([np.cos(a) * r, np.sin(a) * r], 1), n)
    return v * size + at, f


def tube(points, r=0.1, smooth=8, closed=False, n=24, flat=1.0):
    """A round bar with round ends; r may be a list along the way."""
    p = np.asarray(points, float)
    if p.shape[1] == 2:
        p = np.column_stack([p[:, 0], np.zeros(len(p)), p[:, 1]])
    r = np.broadcast_to(np.asarray(r, float), len(p))
    q = np.column_stack([p, r])
    q = spline(q, smooth, closed) if smooth else q
    if not closed:                                      # domes at both ends
        a = np.radians(np.linspace(0, 80, 7))
        first, last = q[0, :3] - q[1, :3], q[-1, :3] - q[-2, :3]
        first, last = first / np.linalg.norm(first), last / np.linalg.norm(last)
        head = [np.append(q[0, :3] + first * np.sin(t) * q[0, 3], q[0, 3] * np.cos(t)) for t in a[:0:-1]]
        tail = [np.append(q[-1, :3] + last * np.sin(t) * q[-1, 3], q[-1, 3] * np.cos(t)) for t in a[1:]]
        q = np.concatenate([head, q, tail])
    p, r = q[:, :3], q[:, 3]
    way = np.roll(p, -1, 0) - np.roll(p, 1, 0)
    if not closed:
        way[0], way[-1] = p[1] - p[0], p[-1] - p[-2]
    way /= np.maximum(np.linalg.norm(way, axis=1), 1e-9)[:, None]
    up = np.array((0, 1.0, 0)) if abs(way[0][1]) < 0.9 else np.array((1.0, 0, 0))
    t, v = np.arange(n) * 2 * np.pi / n, []
    for at, w, s in zip(p, way, r):
        up = up - w * (up @ w)
        up /= np.linalg.norm(up)
        side = np.cross(w, up)
        v.append(at + s * (np.cos(t)[:, None] * side + np.sin(t)[:, None] * up * flat))
    m = len(p)
    f = grid_faces(m, n, wrap=closed)
    if not closed:
        f = np.concatenate([f, [(0, i + 1, i) for i in range(1, n - 1)], [((m - 1) * n, (m - 1) * n + i, (m - 1) * n + i + 1) for i in range(1, n - 1)]])
    return np.concatenate(v), f


def box(w, d, h, r=0.08, at=(0, 0, 0)):
    """With round edges on all sides; `at` is its middle."""
    n = 6
    a = np.radians(np.linspace(0, 90, n))
    t = np.concatenate([a + k * np.pi / 2 for k in range(4)])
    cx, cy = np.repeat([1, -1, -1, 1], n) * (w / 2 - r), np.repeat([1, 1, -1, -1], n) * (d / 2 - r)
    rows = [(np.cos(s) * r, -h / 2 + r - np.sin(s) * r) for s in a[::-1]] + [(np.cos(s) * r, h / 2 - r + np.sin(s) * r) for s in a]
    v = np.concatenate([np.column_stack([cx + np.cos(t) * k, cy + np.sin(t) * k, np.full(len(t), z)]) for k, z in rows])
    m, c = len(t), len(rows)
    f = [grid_faces(c, m), [(0, i + 1, i) for i in range(1, m - 1)], [((c - 1) * m, (c - 1) * m + i, (c - 1) * m + i + 1) for i in range(1, m - 1)]]
    return v + at, np.concatenate(f)


def words(text, size=1.0, depth=0.1, edge=0.02, bold=True):
    """Figures in the game's own type, standing upright, in the middle."""
    c = bpy.data.curves.new("words", "FONT")
    c.font = bpy.data.fonts.load("/usr/share/fonts/opentype/bebas-neue/BebasNeue-%s.otf" % ("Bold" if bold else "Regular"))
    c.body, c.size, c.align_x, c.align_y = text, size, "CENTER", "CENTER"
    c.extrude, c.bevel_depth, c.bevel_resolution, c.resolution_u = depth / 2, edge, 2, 8
    thing = bpy.data.objects.new("words", c)
    bpy.context.scene.collection.objects.link(thing)
    m = thing.evaluated_get(bpy.context.evaluated_depsgraph_get()).to_mesh()
    m.calc_loop_triangles()
    v = np.array([tuple(p.co) for p in m.vertices])
    f = np.array([tuple(t.vertices) for t in m.loop_triangles])
    bpy.data.objects.remove(thing)
    v = v - (v.min(0) + v.max(0)) / 2
    return np.column_stack([v[:, 0], -v[:, 2], v[:, 1]]), f


def merged(*shapes, fine=0.028, smooth=14):
    """One skin around several shapes, with soft hollows where they meet."""
    m, v, f, count = bpy.data.meshes.new("all"), [], [], 0
    for a, b in shapes:
        v.append(np.asarray(a))
        f.append(np.asarray(b) + count)
        count += len(a)
    m.from_pydata(np.concatenate(v).tolist(), [], np.concatenate(f).tolist())
    thing = bpy.data.objects.new("all", m)
    bpy.context.scene.collection.objects.link(thing)
    skin, soft = thing.modifiers.new("skin", "REMESH"), thing.modifiers.new("soft", "SMOOTH")
    skin.mode, skin.voxel_size, soft.factor, soft.iterations = "VOXEL", fine, 0.5, smooth
    done = thing.evaluated_get(bpy.context.evaluated_depsgraph_get()).to_mesh()
    done.calc_loop_triangles()
    out = np.array([tuple(p.co) for p in done.vertices]), np.array([tuple(t.vertices) for t in done.loop_triangles])
    bpy.data.objects.remove(thing)
    return out
