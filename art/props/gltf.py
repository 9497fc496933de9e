"""Writes glTF 2.0 binaries: solids with their colours, pictured faces, clips.

Axes in the files: x to the right, y up, z towards the viewer; `turn` brings a solid's z up to them. Colours are linear.
"""
import json
import os
import struct

import numpy as np
from mathutils import Matrix

from motion import value
from solid import rotation

KINDS = {"paint": (0.0, 0.62), "gloss": (0.0, 0.22), "metal": (1.0, 0.2), "water": (0.0, 0.08), "light": (0.0, 1.0)}


def turn(v):
    return np.stack([v[..., 0], v[..., 2], -v[..., 1]], -1)


class File:
    """One glTF binary in the making."""

    def __init__(self):
        self.data, self.meshes, self.nodes, self.clips = bytearray(), [], [], []
        self.views, self.accessors, self.materials = [], [], []
        self.bones, self.both, self.size, self.low, self.high = [], False, 0, np.full(3, 1e9), np.full(3, -1e9)

    def store(self, a, kind, component, target=None, bounds=False, normalized=False):
        raw = np.ascontiguousarray(a).tobytes()
        self.data += b"\0" * (-len(self.data) % 4)
        self.views.append({"buffer": 0, "byteOffset": len(self.data), "byteLength": len(raw), **({"target": target} if target else {})})
        self.data += raw
        self.accessors.append({"bufferView": len(self.views) - 1, "componentType": component, "count": len(a), "type": kind,
                               **({"normalized": True} if normalized else {}), **({"min": np.atleast_1d(a.min(0)).tolist(), "max": np.atleast_1d(a.max(0)).tolist()} if bounds else {})})
        return len(self.accessors) - 1

    def material(self, kind):
        names = [m["name"] for m in self.materials]
        if kind not in names:
            metal, rough = KINDS.get(kind, (0.0, 1.0))
            m = {"name": kind, "pbrMetallicRoughness": {"metallicFactor": metal, "roughnessFactor": rough}}
            if self.both:
                m["doubleSided"] = True
            if kind == "light":
                m.update(alphaMode="BLEND", doubleSided=True, extras={"blend": "add"})
            self.materials.append(m)
            names.append(kind)
        return names.index(kind)

    def mesh(self, solid, name, shade, ground=True):
        return self.triangles(name, *solid.get(shade, ground))

    def triangles(self, name, place, normal, colour, kind, uv=None, bone=None):
        """Three corners a triangle, one kind of material each. `uv` and `bone` (its number) are given for each corner, or not at all."""
        place, normal, colour = turn(place).astype(np.float32), turn(normal).astype(np.float32), np.clip(colour, 0, 1)
        self.size += len(place)
        self.low, self.high = np.minimum(self.low, place.min((0, 1))), np.maximum(self.high, place.max((0, 1)))
        more = [a[..., None] if a.ndim == 2 else a for a in (uv, bone) if a is not None]
        parts = []
        for k in sorted(set(kind)):
            own = np.asarray(kind) == k
            rows = np.concatenate([np.round(place[own], 4), np.round(normal[own], 2), np.round(colour[own], 4), *(np.round(a[own], 4) for a in more)], 2)
            rows = rows.reshape(-1, rows.shape[-1])
            _, first, index = np.unique(rows, axis=0, return_index=True, return_inverse=True)
            pick = lambda a: a[own].reshape(-1, a.shape[-1])[first]
            at = {"POSITION": self.store(pick(place), "VEC3", 5126, 34962, True), "NORMAL": self.store(pick(normal), "VEC3", 5126, 34962),
                  "COLOR_0": self.store((pick(colour) * 65535 + 0.5).astype(np.uint16), "VEC4", 5123, 34962, normalized=True)}
            if uv is not None:
                at["TEXCOORD_0"] = self.store(pick(uv).astype(np.float32), "VEC2", 5126, 34962)
            if bone is not None:
                one = np.zeros((len(first), 4), np.uint8)
                one[:, 0] = bone[own].ravel()[first]
                at["JOINTS_0"] = self.store(one, "VEC4", 5121, 34962)
                at["WEIGHTS_0"] = self.store(np.tile(np.array([255, 0, 0, 0], np.uint8), (len(first), 1)), "VEC4", 5121, 34962, normalized=True)
            parts.append({"attributes": at, "indices": self.store(index.astype(np.uint16 if len(first) < 65536 else np.uint32), "SCALAR", 5123 if len(first) < 65536 else 5125, 34963), "material": self.material(k)})
        self.meshes.append({"name": name, "primitives": parts})
        return len(self.meshes) - 1

    def node(self, name, mesh=None, x=0, y=0, z=0, turn=0, size=1, parent=None):
        a, n = np.radians(turn) / 2, {"name": name}
        if parent is not None:
            self.nodes[parent].setdefault("children", []).append(len(self.nodes))
        if mesh is not None:
            n["mesh"] = mesh
        if x or y or z:
            n["translation"] = [round(float(v), 4) for v in (x, z, -y)]
        if turn:
            n["rotation"] = [0, round(float(np.sin(a)), 5), 0, round(float(np.cos(a)), 5)]
        if size != 1:
            n["scale"] = [size] * 3
        self.nodes.append(n)
        return len(self.nodes) - 1

    def bent(self, mesh):
        """A mesh that follows the nodes in `bones`."""
        self.nodes.append({"name": self.meshes[mesh]["name"], "mesh": mesh, "skin": 0})

    def clip(self, name, rows, node, fps=30):
        """Thirty moments a second of a movement, on place, turn and size of one node. Several nodes may share a clip's name."""
        home = self.nodes[node].get("translation", (0, 0, 0))
        t = np.arange(int(round(rows[-1][0] * fps)) + 1) / fps
        v = [value(rows, min(s, rows[-1][0])) for s in t]
        q = []
        for w in v:
            r = Matrix((rotation(z=w["turn"]) @ rotation(x=w["lean"]) @ rotation(y=w["roll"])).tolist()).to_quaternion()
            p = np.array((r.x, r.z, -r.y, r.w))
            q.append(-p if q and p @ q[-1] < 0 else p)
        time = self.store(t.astype(np.float32), "SCALAR", 5126, bounds=True)
        tracks = {"translation": [np.add(home, (w["x"], w["z"], -w["y"])) for w in v], "rotation": q, "scale": [(w["w"], w["h"], w["w"]) for w in v]}
        made = next((c for c in self.clips if c["name"] == name), None)
        if not made:
            made = {"name": name, "samplers": [], "channels": []}
            self.clips.append(made)
        for path, rows_ in tracks.items():
            a = np.array(rows_, np.float32)
            if np.ptp(a, axis=0).max() < 1e-5:
                continue
            made["samplers"].append({"input": time, "output": self.store(a, "VEC4" if path == "rotation" else "VEC3", 5126)})
            made["channels"].append({"sampler": len(made["samplers"]) - 1, "target": {"node": node, "path": path}})

    def write(self, path):
        self.data += b"\0" * (-len(self.data) % 4)
        doc = {"asset": {"version": "2.0", "generator": "Rimward props"}, "scene": 0, "scenes": [{"nodes": sorted(set(range(len(self.nodes))) - {c for n in self.nodes for c in n.get("children", ())})}], "nodes": self.nodes, "meshes": self.meshes,
               "materials": self.materials, "accessors": self.accessors, "bufferViews": self.views, "buffers": [{"byteLength": len(self.data)}], **({"animations": self.clips} if self.clips else {}), **({"skins": [{"joints": self.bones}]} if self.bones else {})}
        text = json.dumps(doc, separators=(",", ":")).encode()
        text += b" " * (-len(text) % 4)
        os.makedirs(os.path.dirname(path), exist_ok=True)
        with open(path, "wb") as f:
            f.write(struct.pack("<III", 0x46546C67, 2, 28 + len(text) + len(self.data)) + struct.pack("<II", len(text), 0x4E4F534A) + text + struct.pack("<II", len(self.data), 0x004E4942) + self.data)
