"""Photographs props under the hall's lamps and finishes them with the arena's film curve."""
import os
import shutil
import sys

import bpy
import numpy as np
from mathutils import Vector

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, "..", "arena")]
import finish

WORK = os.path.join(HERE, "../build/props")
SUN = (0.35, -0.8, 0.9), 2.2, (1.0, 0.82, 0.66), 12     # direction it comes from, strength, colour, softness
SKY, GLOW, EXPOSURE = ((0.16, 0.22, 0.55), 0.55), 1.25, 0.95


def surface(kind):
    """The prop's own colours; signs shine, and take less light from outside."""
    m = bpy.data.materials.new(kind)
    m.use_nodes = True
    n, link = m.node_tree.nodes, m.node_tree.links.new
    s = n["Principled BSDF"]
    s.inputs["Roughness"].default_value = {"paint": 0.62, "metal": 0.2, "gloss": 0.22}[kind]
    s.inputs["Metallic"].default_value = 1.0 if kind == "metal" else 0.0
    s.inputs["Specular"].default_value = 0.5 if kind == "gloss" else 0.25
    s.inputs["Clearcoat"].default_value = 0.6 if kind == "gloss" else 0.0
    c, strong, dark = n.new("ShaderNodeAttribute"), n.new("ShaderNodeMath"), n.new("ShaderNodeMixRGB")
    c.attribute_name = "Col"
    strong.operation, strong.inputs[1].default_value = "MULTIPLY", GLOW
    dark.blend_type, dark.inputs[2].default_value = "MULTIPLY", (0.12, 0.10, 0.10, 1)
    link(c.outputs["Alpha"], strong.inputs[0])
    link(c.outputs["Alpha"], dark.inputs[0])
    link(c.outputs["Color"], dark.inputs[1])
    link(dark.outputs[0], s.inputs["Base Color"])
    link(c.outputs["Color"], s.inputs["Emission"])
    link(strong.outputs[0], s.inputs["Emission Strength"])
    m.cycles.sample_as_light = False
    return m


class Stage:
    """An empty scene in the hall's light; `even` is how often noise is smoothed."""

    def __init__(self, even=1):
        bpy.ops.wm.read_factory_settings(use_empty=True)
        self.even = even
        way, power, colour, soft = SUN
        self.lamp("SUN", way, (0, 0, 0), power, colour).data.angle = np.radians(soft)
        w = bpy.data.worlds.new("air")
        w.use_nodes = True
        back = w.node_tree.nodes["Background"]
        back.inputs[0].default_value, back.inputs[1].default_value = (*SKY[0], 1), SKY[1]
        bpy.context.scene.world = w
        self.mirrored(w.node_tree)

    def mirrored(self, tree):
        """What metal sees of the hall: dark floor, a warm band of stands in the light, navy air, bright lamps above."""
        n, link = tree.nodes, tree.links.new
        where, part, span, ramp, path, seen, mix = (n.new("ShaderNode" + t) for t in ("TexCoord", "SeparateXYZ", "MapRange", "ValToRGB", "LightPath", "Background", "MixShader"))
        span.inputs["From Min"].default_value, span.inputs["From Max"].default_value = -1, 1
        stops = ((0.0, (0.02, 0.03, 0.10)), (0.40, (0.10, 0.09, 0.20)), (0.49, (0.95, 0.50, 0.22)), (0.56, (1.0, 0.80, 0.58)), (0.64, (0.10, 0.16, 0.52)), (0.80, (0.30, 0.42, 0.90)), (0.88, (0.66, 0.62, 0.60)), (1.0, (0.60, 0.58, 0.58)))
        while len(ramp.color_ramp.elements) < len(stops):
            ramp.color_ramp.elements.new(0.5)
        for e, (at, c) in zip(ramp.color_ramp.elements, stops):
            e.position, e.color = at, (*c, 1)
        seen.inputs[1].default_value = 1.5
        link(where.outputs["Generated"], part.inputs[0])
        link(part.outputs["Z"], span.inputs["Value"])
        link(span.outputs[0], ramp.inputs[0])
        link(ramp.outputs[0], seen.inputs[0])
        link(path.outputs["Is Glossy Ray"], mix.inputs[0])
        link(n["Background"].outputs[0], mix.inputs[1])
        link(seen.outputs[0], mix.inputs[2])
        link(mix.outputs[0], n["World Output"].inputs[0])

    def lamp(self, kind, at, to, power, colour, size=1.0):
        data = bpy.data.lights.new(kind, kind)
        data.energy, data.color = power, colour
        if kind == "AREA":
            data.size = size
        thing = bpy.data.objects.new(kind, data)
        thing.location = at
        thing.rotation_euler = (Vector(to) - Vector(at)).to_track_quat("-Z", "Y").to_euler()
        bpy.context.scene.collection.objects.link(thing)
        return thing

    def add(self, solid, turn=0, shade=0.35):
        place, normal, colour, kind = solid.get(shade, ground=False)
        m = bpy.data.meshes.new("prop")
        count = len(place)
        m.vertices.add(count * 3)
        m.vertices.foreach_set("co", place.ravel())
        m.loops.add(count * 3)
        m.loops.foreach_set("vertex_index", np.arange(count * 3, dtype=np.int32))
        m.polygons.add(count)
        m.polygons.foreach_set("loop_start", np.arange(0, count * 3, 3, dtype=np.int32))
        m.polygons.foreach_set("loop_total", np.full(count, 3, np.int32))
        m.polygons.foreach_set("use_smooth", np.ones(count, bool))
        names = sorted(set(kind))
        m.polygons.foreach_set("material_index", np.array([names.index(k) for k in kind], np.int32))
        m.update(calc_edges=True)
        m.color_attributes.new("Col", "FLOAT_COLOR", "POINT").data.foreach_set("color", colour.ravel().astype(np.float32))
        m.use_auto_smooth = True
        m.normals_split_custom_set_from_vertices(normal.reshape(-1, 3))
        for k in names:
            m.materials.append(surface(k))
        thing = bpy.data.objects.new("prop", m)
        thing.rotation_euler = (0, 0, np.radians(turn))
        bpy.context.scene.collection.objects.link(thing)

    def eye(self, pitch, wide, at=(0, 0)):
        """A camera that sees `wide` units across; the middle of its picture lies `at` so far to the right of the origin and above it."""
        data = bpy.data.cameras.new("eye")
        data.type, data.ortho_scale, data.sensor_fit = "ORTHO", wide, "HORIZONTAL"
        thing = bpy.data.objects.new("eye", data)
        p = np.radians(pitch)
        thing.location = Vector((at[0], -40 * np.cos(p) + at[1] * np.sin(p), 40 * np.sin(p) + at[1] * np.cos(p)))
        thing.rotation_euler = (np.pi / 2 - p, 0, 0)
        bpy.context.scene.collection.objects.link(thing)
        bpy.context.scene.camera = thing

    def shoot(self, out, size, samples, clear=True):
        """Renders, smooths and writes a picture; `clear` leaves the background transparent."""
        scene = bpy.context.scene
        r, c = scene.render, scene.cycles
        r.engine, r.film_transparent = "CYCLES", clear
        r.resolution_x, r.resolution_y, r.resolution_percentage = *size, 100
        c.device, c.samples, c.use_denoising, c.use_adaptive_sampling = "CPU", samples, False, False
        c.max_bounces, c.diffuse_bounces, c.glossy_bounces, c.transparent_max_bounces = 3, 2, 2, 8
        c.sample_clamp_direct, c.sample_clamp_indirect = 8, 2.0
        c.caustics_reflective = c.caustics_refractive = False
        passes = {"DiffDir": "diffuse_direct", "DiffInd": "diffuse_indirect", "DiffCol": "diffuse_color", "GlossDir": "glossy_direct",
                  "GlossInd": "glossy_indirect", "GlossCol": "glossy_color", "Emit": "emit", "Env": "environment", "Normal": "normal", "Depth": "z"}
        for name in passes.values():
            setattr(scene.view_layers[0], "use_pass_" + name, True)
        scene.use_nodes = True
        tree = scene.node_tree
        tree.nodes.clear()
        source, save = tree.nodes.new("CompositorNodeRLayers"), tree.nodes.new("CompositorNodeOutputFile")
        folder = "%s/pass-%d/" % (WORK, os.getpid())
        save.base_path = folder
        save.format.file_format, save.format.color_depth, save.format.exr_codec = "OPEN_EXR", "32", "NONE"
        save.file_slots.clear()
        for name in [*passes, "Alpha"]:
            save.file_slots.new(name)
            tree.links.new(source.outputs[name], save.inputs[name])
        tree.nodes.new("CompositorNodeComposite")
        bpy.ops.render.render(write_still=False)
        p = {name: finish.load("%s%s%04d.exr" % (folder, name, scene.frame_current)) for name in [*passes, "Alpha"]}
        shutil.rmtree(folder)
        write(self.develop(p, clear), out)

    def develop(self, p, clear):
        depth, normal = np.minimum(p["Depth"][..., 0], 400.0), p["Normal"]
        light = (finish.smooth(p["DiffDir"] + p["DiffInd"], normal, depth, self.even) * p["DiffCol"]
                 + finish.smooth(p["GlossDir"] + p["GlossInd"], normal, depth, 1, grip=1.5) * p["GlossCol"] + p["Emit"])
        if not clear:
            light += p["Env"]
        light *= EXPOSURE
        cover = p["Alpha"][..., :1]
        if clear:
            light = light / np.maximum(cover, 1e-3) * (cover > 1e-3)
        out = finish.film(light + finish.BLACK)
        grey = out.mean(2, keepdims=True)
        out = np.clip(grey + (out - grey) * 1.08, 0, 1)
        return np.concatenate([out, cover], 2) if clear else out


def write(picture, path):
    """Linear values to an sRGB file."""
    rgb = np.clip(picture, 0, 1)
    rgb = np.concatenate([np.where(rgb[..., :3] <= 0.0031308, rgb[..., :3] * 12.92, 1.055 * rgb[..., :3] ** (1 / 2.4) - 0.055), rgb[..., 3:]], 2)
    h, w, n = rgb.shape
    raw = "%s/raw-%d.%s" % (WORK, os.getpid(), "rgba" if n == 4 else "rgb")
    (rgb * 255 + 0.5).astype(np.uint8).tofile(raw)
    os.system("convert -size %dx%d -depth 8 %s -strip %s" % (w, h, raw, path))
    os.remove(raw)
