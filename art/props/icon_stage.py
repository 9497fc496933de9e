"""Puts an icon together and photographs it: one light from the upper left, a dark rim around the whole.

A colour is "#rrggbb", or two of them, from the top to the foot of a part.
"""
import os
import sys

import bpy
import numpy as np
from mathutils import Euler, Matrix, Vector
from PIL import Image
from scipy import ndimage

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, "..", "arena")]
import finish
import rim
from rim import INK, RIM
from solid import linear

SIZE, FINE = 320, 2.0                                   # pixels of an icon; how many are drawn for each
EXPOSURE = 1.18
TILT = 9                                                # degrees by which the viewer looks down
WORK = os.path.join(HERE, "../build/icons")

# How light meets each kind of stuff: roughness, metal, clear coat
STUFF = {"plastic": (0.38, 0.0, 0.55), "matt": (0.65, 0.0, 0.0), "gold": (0.22, 0.42, 0.5), "steel": (0.26, 0.5, 0.3),
         "glass": (0.05, 0.0, 1.0), "skin": (0.5, 0.0, 0.12), "glow": (0.5, 0.0, 0.0), "jewel": (0.04, 0.0, 0.06), "shade": (1.0, 0.0, 0.0)}
GOLD, STEEL = ("#FFD832", "#FF9200"), ("#F2F6FF", "#9FB0DA")


class Icon:
    """`turn`: how far the top leans to the viewer and to the right, and how far the front looks to the right, in degrees.
    `fill`: how much of the picture it takes."""

    def __init__(self, turn=(0, 0, 0), fill=1.0, lines=0.55, pixels=SIZE, edge=RIM):
        bpy.ops.wm.read_factory_settings(use_empty=True)
        lean, roll, yaw = (Matrix.Rotation(np.radians(a), 3, axis) for a, axis in zip(turn, "XYZ"))
        self.pose, self.fill, self.lines, self.parts, self.count = roll @ lean @ yaw, fill, lines, [], 0
        self.pixels, self.edge = pixels, edge           # across; more pixels and a thinner rim for what fills a popup

    def add(self, shape, colour, stuff="plastic", at=(0, 0, 0), turn=(0, 0, 0), size=1.0, sharp=48, tint=None, own=True):
        """`own`: a thin dark line parts it from what lies behind; `tint` gives each point its colour."""
        v, f = shape
        v = (np.asarray(v) * size) @ np.array(Euler(np.radians(turn)).to_matrix()).T + at
        if tint is None:
            two = [linear(c) for c in (colour if isinstance(colour, (tuple, list)) else (colour, colour))]
            z = v[:, 2]
            t = ((z.max() - z) / max(np.ptp(z), 1e-6))[:, None]
            rgb = two[0] * (1 - t) + two[1] * t
        else:
            rgb = tint
        m = bpy.data.meshes.new("part")
        m.vertices.add(len(v))
        m.vertices.foreach_set("co", (v @ np.array(self.pose).T).ravel())
        m.loops.add(len(f) * 3)
        m.loops.foreach_set("vertex_index", np.asarray(f, np.int32).ravel())
        m.polygons.add(len(f))
        m.polygons.foreach_set("loop_start", np.arange(0, len(f) * 3, 3, dtype=np.int32))
        m.polygons.foreach_set("loop_total", np.full(len(f), 3, np.int32))
        m.polygons.foreach_set("use_smooth", np.full(len(f), bool(sharp)))
        m.update(calc_edges=True)
        m.validate()
        m.color_attributes.new("Col", "FLOAT_COLOR", "POINT").data.foreach_set("color", np.column_stack([rgb, np.ones(len(v))]).astype(np.float32).ravel())
        if sharp:
            m.use_auto_smooth, m.auto_smooth_angle = True, np.radians(sharp)
        m.materials.append(self.surface(stuff))
        thing = bpy.data.objects.new("part", m)
        bpy.context.scene.collection.objects.link(thing)
        self.count += bool(own)
        thing.pass_index = self.count
        self.parts.append(thing)
        return self

    def surface(self, stuff):
        if stuff in bpy.data.materials:
            return bpy.data.materials[stuff]
        m = bpy.data.materials.new(stuff)
        m.use_nodes = True
        n, link = m.node_tree.nodes, m.node_tree.links.new
        s, c = n["Principled BSDF"], n.new("ShaderNodeAttribute")
        c.attribute_name = "Col"
        rough, metal, coat = STUFF[stuff]
        s.inputs["Roughness"].default_value, s.inputs["Metallic"].default_value, s.inputs["Clearcoat"].default_value = rough, metal, coat
        s.inputs["Clearcoat Roughness"].default_value = 0.07
        s.inputs["Specular"].default_value = {"jewel": 0.05, "shade": 0.0}.get(stuff, 0.5)
        if stuff in ("jewel", "shade"):                 # painted: lamps leave them as they are
            s.inputs["Base Color"].default_value = (0.01, 0.03, 0.10, 1) if stuff == "jewel" else (0, 0, 0, 1)
        else:
            link(c.outputs["Color"], s.inputs["Base Color"])
        link(c.outputs["Color"], s.inputs["Emission"])
        s.inputs["Emission Strength"].default_value = {"glow": 1.1, "jewel": 0.82, "shade": 0.85, "gold": 0.20}.get(stuff, 0.06)
        m.cycles.sample_as_light = False
        return m

    def lamp(self, at, power, colour, size):
        data = bpy.data.lights.new("lamp", "AREA")
        data.energy, data.color, data.size, data.shape = power, colour, size, "DISK"
        thing = bpy.data.objects.new("lamp", data)
        thing.location, thing.rotation_euler = at, (-Vector(at)).to_track_quat("-Z", "Y").to_euler()
        bpy.context.scene.collection.objects.link(thing)

    def shoot(self, path, draft=False):
        os.makedirs(WORK, exist_ok=True)
        scene = bpy.context.scene
        v = []
        for part in self.parts:
            co = np.empty(len(part.data.vertices) * 3)
            part.data.vertices.foreach_get("co", co)
            v.append(co.reshape(-1, 3))
        v = np.concatenate(v)
        eye = bpy.data.cameras.new("eye")
        eye.angle, distance = np.radians(16), 12.0
        look = Matrix.Rotation(np.radians(90 - TILT), 3, "X")
        thing = bpy.data.objects.new("eye", eye)
        seen = v @ np.array(look)                       # in the camera's own directions
        middle, wide = (seen.min(0) + seen.max(0)) / 2, np.ptp(seen[:, :2], axis=0).max()
        distance = (wide / 2 * 1.10) / np.tan(eye.angle / 2) + np.ptp(seen[:, 2]) / 2
        thing.location = look @ Vector(middle + (0, 0, distance))
        thing.rotation_euler = look.to_euler()
        scene.collection.objects.link(thing)
        scene.camera = thing
        s = wide / 2                                    # lamps grow with the thing
        for at, power, colour, size in (((-4.2, -5.0, 6.0), 900, (1.0, 0.96, 0.90), 2.6), ((5.5, -4.0, 1.0), 150, (1.0, 0.66, 0.80), 4),
                                        ((3.5, 5.0, 4.5), 520, (0.72, 0.82, 1.0), 3.0), ((-1, -4, -5.0), 110, (1.0, 0.55, 0.42), 4)):
            self.lamp(tuple(np.array(at) * s + np.array(look @ Vector(middle))), power * s * s, colour, size * s)
        world = bpy.data.worlds.new("air")
        world.use_nodes = True
        tree = world.node_tree
        where, part, span, ray, mirrored, mix = (tree.nodes.new("ShaderNode" + t) for t in ("TexCoord", "SeparateXYZ", "MapRange", "LightPath", "Background", "MixShader"))
        span.inputs["From Min"].default_value = -1
        tree.links.new(where.outputs["Generated"], part.inputs[0])
        tree.links.new(part.outputs["Z"], span.inputs["Value"])
        plain = tree.nodes["Background"]
        for back, power, stops in ((plain, 0.46, ((0.0, (0.55, 0.30, 0.36)), (0.5, (0.62, 0.56, 0.74)), (1.0, (0.95, 0.98, 1.05)))),
                                   (mirrored, 0.85, ((0.0, (0.50, 0.20, 0.12)), (0.40, (0.16, 0.07, 0.10)), (0.50, (0.45, 0.22, 0.22)), (0.58, (1.5, 1.3, 1.1)), (0.70, (0.9, 0.85, 0.9)), (0.80, (0.35, 0.33, 0.45)), (1.0, (0.9, 0.95, 1.1))))):
            ramp = tree.nodes.new("ShaderNodeValToRGB")
            while len(ramp.color_ramp.elements) < len(stops):
                ramp.color_ramp.elements.new(0.5)
            for e, (at, c) in zip(ramp.color_ramp.elements, stops):
                e.position, e.color = at, (*c, 1)
            tree.links.new(span.outputs[0], ramp.inputs[0])
            tree.links.new(ramp.outputs[0], back.inputs[0])
            back.inputs[1].default_value = power
        tree.links.new(ray.outputs["Is Glossy Ray"], mix.inputs[0])
        tree.links.new(plain.outputs[0], mix.inputs[1])
        tree.links.new(mirrored.outputs[0], mix.inputs[2])
        tree.links.new(mix.outputs[0], tree.nodes["World Output"].inputs[0])
        scene.world = world

        size = int(self.pixels * (1.2 if draft else FINE))
        r, c = scene.render, scene.cycles
        r.engine, r.film_transparent = "CYCLES", True
        r.resolution_x = r.resolution_y = size
        c.device, c.samples, c.use_denoising, c.use_adaptive_sampling = "CPU", 24 if draft else 32 if self.pixels == SIZE else 20, False, False
        c.max_bounces, c.diffuse_bounces, c.glossy_bounces = 2, 1, 2
        c.sample_clamp_direct, c.sample_clamp_indirect = 6, 1.5
        c.caustics_reflective = c.caustics_refractive = False
        layer = scene.view_layers[0]
        layer.use_pass_object_index = True
        scene.use_nodes = True
        tree = scene.node_tree
        tree.nodes.clear()
        source, save = tree.nodes.new("CompositorNodeRLayers"), tree.nodes.new("CompositorNodeOutputFile")
        folder = "%s/%d/" % (WORK, os.getpid())
        save.base_path, save.format.file_format, save.format.color_depth, save.format.exr_codec = folder, "OPEN_EXR", "32", "NONE"
        save.file_slots.clear()
        for name in ("Image", "Alpha", "IndexOB"):
            save.file_slots.new(name)
            tree.links.new(source.outputs[name], save.inputs[name])
        tree.nodes.new("CompositorNodeComposite")
        bpy.ops.render.render(write_still=False)
        image, cover, index = (finish.load("%s%s%04d.exr" % (folder, name, scene.frame_current)) for name in ("Image", "Alpha", "IndexOB"))
        develop(image, cover[..., 0], index[..., 0], self.fill, self.lines, self.pixels, self.edge).save(path, quality=91, method=6, exact=False)


def develop(light, cover, index, fill, lines, size, edge):
    """Film curve, thin lines between parts, the dark rim, and the picture's final size."""
    light = light / np.maximum(cover, 1e-3)[..., None] * EXPOSURE
    grey = light @ np.array((0.3, 0.59, 0.11))
    light = np.maximum(grey[..., None] + (light - grey[..., None]) * 1.22, 0)
    light = np.where(light < 0.6, light, 0.6 + 0.4 * (1 - np.exp(-(light - 0.6) / 0.4)))            # bright spots keep their colour for long
    rgb = np.where(light <= 0.0031308, light * 12.92, 1.055 * np.maximum(light, 1e-6) ** (1 / 2.4) - 0.055)
    n = len(cover)
    if lines:
        part = np.rint(index)
        near = ndimage.maximum_filter(part, 3) != ndimage.minimum_filter(part, 3)
        near &= ndimage.minimum_filter(cover, 5) > 0.99
        d = ndimage.distance_transform_edt(~near)
        much = ndimage.gaussian_filter(np.clip(1.5 - d / (n * 0.0036), 0, 1), n * 0.0016)[..., None] * lines
        rgb = rgb * (1 - much) + (rgb * 0.30 + INK * 0.25) * much
    ys, xs = np.nonzero(cover > 0.5)
    top, bottom, left, right = ys.min(), ys.max() + 1, xs.min(), xs.max() + 1
    foot = size * edge * 0.45                           # by so much the rim is heavier there
    room = size * fill * (1 - 2 * edge) - 2
    scale = min((room - foot) / (bottom - top), room / (right - left))
    whole = np.concatenate([rgb * cover[..., None], cover[..., None]], 2)[top:bottom, left:right]
    h, w = round((bottom - top) * scale), round((right - left) * scale)
    small = np.stack([np.asarray(Image.fromarray(whole[..., i].astype(np.float32)).resize((w, h), Image.BOX if scale < 0.4 else Image.LANCZOS)) for i in range(4)], 2)
    page = np.zeros((size, size, 4), np.float32)
    y, x = int(size - h - foot) // 2, (size - w) // 2
    page[y:y + h, x:x + w] = np.clip(small, 0, 1)
    return rim.around(page, edge)
