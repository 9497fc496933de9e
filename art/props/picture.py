"""Pictures of props: puts solids into Blender under one of three lights and finishes them with the arena's film curve."""
import os
import shutil
import sys

import bpy
import numpy as np
from mathutils import Vector

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, "..", "arena")]
import finish
import game_light
from solid import rotation

WORK = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../build/props")
LAMP = (1.0, 0.40, 0.085)                               # light behind windows

# sun: direction it comes from, strength, colour, softness; sky: colour, strength; glow: how much windows and signs shine
LIGHTS = {
    "morning": dict(sun=((0.95, -0.42, 0.92), 4.3, (1.0, 0.78, 0.52), 2), sky=((0.30, 0.46, 0.95), 0.62), glow=0.10, exposure=0.80, haze=(0.30, 0.42, 0.62), most=0.50),
    "evening": dict(sun=((0.95, 0.62, 0.52), 1.9, (1.0, 0.34, 0.12), 3), sky=((0.12, 0.15, 0.58), 0.52), front=((-0.3, -0.9, 0.6), 0.85, (0.80, 0.64, 0.95), 20), glow=1.7, exposure=1.22, haze=(0.13, 0.065, 0.21), most=0.72),
    "hall": dict(sun=((0.35, -0.8, 0.9), 2.2, (1.0, 0.82, 0.66), 12), sky=((0.16, 0.22, 0.55), 0.55), glow=1.25, exposure=0.95, haze=(0.01, 0.02, 0.06), most=0.0),
}


def surface(kind, glow, solid=False):
    """The prop's own colours; windows shine like lamps, signs in their own colour."""
    m = bpy.data.materials.new(kind)
    m.use_nodes = True
    n, link = m.node_tree.nodes, m.node_tree.links.new
    if kind == "light":                                 # added to what lies behind
        n.clear()
        c, glow_, clear, add, out = (n.new("ShaderNode" + t) for t in ("Attribute", "Emission", "BsdfTransparent", "AddShader", "OutputMaterial"))
        c.attribute_name = "Col"
        link(c.outputs["Color"], glow_.inputs["Color"])
        clear.inputs[0].default_value = (0, 0, 0, 1) if solid else (1, 1, 1, 1)
        link(glow_.outputs[0], add.inputs[0])
        link(clear.outputs[0], add.inputs[1])
        link(add.outputs[0], out.inputs["Surface"])
        m.cycles.sample_as_light = False
        return one_sided(m)
    s = n["Principled BSDF"]
    s.inputs["Roughness"].default_value = {"paint": 0.62, "metal": 0.2, "gloss": 0.22, "glass": 0.08, "water": 0.08}[kind]
    s.inputs["Metallic"].default_value = 1.0 if kind == "metal" else 0.0
    s.inputs["Specular"].default_value = 0.5 if kind in ("glass", "water", "gloss") else 0.25
    s.inputs["Clearcoat"].default_value = 0.6 if kind == "gloss" else 0.0
    c = n.new("ShaderNodeAttribute")
    c.attribute_name = "Col"
    sign, mix, strong = n.new("ShaderNodeMath"), n.new("ShaderNodeMixRGB"), n.new("ShaderNodeMath")
    sign.operation, sign.inputs[1].default_value = "GREATER_THAN", 0.75
    strong.operation, strong.inputs[1].default_value = "MULTIPLY", glow
    mix.inputs[1].default_value = (*LAMP, 1)
    link(c.outputs["Alpha"], sign.inputs[0])
    link(c.outputs["Alpha"], strong.inputs[0])
    link(sign.outputs[0], mix.inputs[0])
    link(c.outputs["Color"], mix.inputs[2])
    dark = n.new("ShaderNodeMixRGB")                    # what shines by itself takes less light from outside
    dark.blend_type, dark.inputs[2].default_value = "MULTIPLY", (0.12, 0.10, 0.10, 1)
    dusk = n.new("ShaderNodeMath")
    dusk.operation, dusk.use_clamp, dusk.inputs[1].default_value = "MULTIPLY", True, 2.0 * (glow > 0.5)
    link(c.outputs["Alpha"], dusk.inputs[0])
    link(dusk.outputs[0], dark.inputs[0])
    link(c.outputs["Color"], dark.inputs[1])
    link(dark.outputs[0], s.inputs["Base Color"])
    link(mix.outputs[0], s.inputs["Emission"])
    link(strong.outputs[0], s.inputs["Emission Strength"])
    m.cycles.sample_as_light = False
    return one_sided(m)


def one_sided(m):
    """With PROPS_CULL=1 back faces are left out, as the game does: holes show themselves."""
    if os.environ.get("PROPS_CULL"):
        n, link = m.node_tree.nodes, m.node_tree.links.new
        out = next(k for k in n if k.type == "OUTPUT_MATERIAL")
        side, clear, mix = n.new("ShaderNodeNewGeometry"), n.new("ShaderNodeBsdfTransparent"), n.new("ShaderNodeMixShader")
        link(side.outputs["Backfacing"], mix.inputs[0])
        link(out.inputs["Surface"].links[0].from_socket, mix.inputs[1])
        link(clear.outputs[0], mix.inputs[2])
        link(mix.outputs[0], out.inputs["Surface"])
    return m


class Stage:
    """An empty scene under one light. "game-morning" and "game-evening" show the game's own shader instead of rays."""

    def __init__(self, light="morning", even=2):
        bpy.ops.wm.read_factory_settings(use_empty=True)
        self.game = light[5:] if light.startswith("game-") else None
        light = self.game or light
        self.light, self.even = LIGHTS[light], even
        self.kinds, self.meshes = {}, {}
        if self.game:
            bpy.context.scene.world = bpy.data.worlds.new("none")
            bpy.context.scene.world.color = (0, 0, 0)
            return
        way, power, colour, soft = self.light["sun"]
        self.lamp("SUN", way, (0, 0, 0), power, colour).data.angle = np.radians(soft)
        if "front" in self.light:                       # what is left of the sky's light on the viewer's side
            way, power, colour, soft = self.light["front"]
            self.lamp("SUN", way, (0, 0, 0), power, colour).data.angle = np.radians(soft)
        w = bpy.data.worlds.new("air")
        w.use_nodes = True
        back = w.node_tree.nodes["Background"]
        back.inputs[0].default_value, back.inputs[1].default_value = (*self.light["sky"][0], 1), self.light["sky"][1]
        bpy.context.scene.world = w
        if light == "hall":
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

    def lamp(self, kind, at, to, power, colour, size=1.0, spread=60):
        data = bpy.data.lights.new(kind, kind)
        data.energy, data.color = power, colour
        if kind == "AREA":
            data.size = size
        if kind in ("SPOT", "POINT"):
            data.shadow_soft_size = size
        if kind == "SPOT":
            data.spot_size, data.spot_blend = np.radians(spread), 0.7
        thing = bpy.data.objects.new(kind, data)
        thing.location = at
        thing.rotation_euler = (Vector(to) - Vector(at)).to_track_quat("-Z", "Y").to_euler()
        bpy.context.scene.collection.objects.link(thing)
        return thing

    def mesh(self, solid, shade=0.35, ground=True, turn=0):
        place, normal, colour, kind = solid.get(shade, ground)
        if self.game:
            colour[..., :3] = game_light.shade(self.game, normal @ rotation(z=turn).T, colour) * game_light.LIGHTS[self.game]["exposure"] / 0.82 / self.light["exposure"]
            kind[:] = "light"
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
            if k not in self.kinds:
                self.kinds[k] = surface(k, self.light["glow"], bool(self.game))
            m.materials.append(self.kinds[k])
        return m

    def add(self, solid, at=(0, 0, 0), turn=0, scale=1.0, shade=0.35, ground=True, key=None):
        """Places a solid; the same key shares one mesh."""
        mesh = self.meshes.get(key) or self.mesh(solid, shade, ground, turn)
        if key:
            self.meshes[key] = mesh
        thing = bpy.data.objects.new("prop", mesh)
        thing.location, thing.rotation_euler, thing.scale = at, (0, 0, np.radians(turn)), (scale,) * 3
        bpy.context.scene.collection.objects.link(thing)
        if self.game and ground and shade:
            self.flat_shadow(mesh, at, turn, scale)
        return thing

    def flat_shadow(self, mesh, at, turn, scale):
        """One dark face on the ground, multiplied over it."""
        v = np.empty(len(mesh.vertices) * 3)
        mesh.vertices.foreach_get("co", v)
        v = v.reshape(-1, 3) @ rotation(z=turn).T * scale + (at[0], at[1], max(at[2] - 0.1, 0))
        m = bpy.data.meshes.new("shadow")
        p = [(x, y, 0.135) for x, y in game_light.shadow(self.game, v)]
        m.from_pydata(p, [], [tuple(range(len(p)))])
        if "shadow" not in self.kinds:
            s = self.kinds["shadow"] = bpy.data.materials.new("shadow")
            s.use_nodes = True
            s.node_tree.nodes.clear()
            clear, out = s.node_tree.nodes.new("ShaderNodeBsdfTransparent"), s.node_tree.nodes.new("ShaderNodeOutputMaterial")
            clear.inputs[0].default_value = (*game_light.LIGHTS[self.game]["shadow"], 1)
            s.node_tree.links.new(clear.outputs[0], out.inputs["Surface"])
        m.materials.append(self.kinds["shadow"])
        bpy.context.scene.collection.objects.link(bpy.data.objects.new("shadow", m))

    def eye(self, at, pitch, wide=None, angle=None, turn=0, far=80, shift=0.0):
        """A camera that looks at a point; `wide` units across, or with an angle of view."""
        data = bpy.data.cameras.new("eye")
        data.clip_end, data.sensor_fit, data.shift_y = 1000, "HORIZONTAL", shift
        if wide:
            data.type, data.ortho_scale = "ORTHO", wide
        else:
            data.angle = np.radians(angle)
        thing = bpy.data.objects.new("eye", data)
        p, t = np.radians(pitch), np.radians(turn)
        thing.location = Vector(at) + Vector((np.sin(t) * np.cos(p), -np.cos(t) * np.cos(p), np.sin(p))) * far
        thing.rotation_euler = (np.pi / 2 - p, 0, t)
        bpy.context.scene.collection.objects.link(thing)
        bpy.context.scene.camera = thing
        return thing

    def shoot(self, out, size, samples=48, clear=False, threads=7, haze=None, bloom=0.10, quality=None):
        """Renders, smooths and writes a picture; `clear` leaves the background transparent."""
        scene = bpy.context.scene
        size = [int(v * float(os.environ.get("PROPS_SCALE", 1))) for v in size]          # 0.4 for a quick look
        r, c = scene.render, scene.cycles
        r.engine, r.film_transparent = "CYCLES", clear
        r.resolution_x, r.resolution_y, r.resolution_percentage = *size, 100
        r.threads_mode, r.threads = "FIXED", threads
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
        write(self.develop(p, clear, haze, bloom), out, quality)

    def develop(self, p, clear, haze, bloom):
        depth, normal = np.minimum(p["Depth"][..., 0], 400.0), p["Normal"]
        h, w = depth.shape
        light = (finish.smooth(p["DiffDir"] + p["DiffInd"], normal, depth, self.even) * p["DiffCol"]
                 + finish.smooth(p["GlossDir"] + p["GlossInd"], normal, depth, 1, grip=1.5) * p["GlossCol"] + p["Emit"])
        if not clear:
            light += p["Env"]
        if haze:                                        # (from, reach): air between the viewer and what is far
            much = self.light["most"] * (1 - np.exp(-np.maximum(depth - haze[0], 0) / haze[1]))[..., None]
            light = light * (1 - much) + np.array(self.light["haze"], np.float32) * much
        light *= self.light["exposure"]
        if bloom:
            bright, s = np.clip(light - 0.9, 0, 6), h / 960
            light = light + (finish.blur(bright, 3 * s) * 0.5 + finish.blur(bright, 10 * s) * 0.3 + finish.blur(bright, 34 * s) * 0.3) * bloom * 6
        cover = p["Alpha"][..., :1]
        if clear:
            light = light / np.maximum(cover, 1e-3) * (cover > 1e-3)
        out = finish.film(light + finish.BLACK)
        grey = out.mean(2, keepdims=True)
        out = np.clip(grey + (out - grey) * 1.08, 0, 1)
        return np.concatenate([out, cover], 2) if clear else out


def write(picture, path, quality=None):
    """Linear values to an sRGB file, PNG or JPEG by its ending."""
    rgb = np.clip(picture, 0, 1)
    rgb = np.concatenate([np.where(rgb[..., :3] <= 0.0031308, rgb[..., :3] * 12.92, 1.055 * rgb[..., :3] ** (1 / 2.4) - 0.055), rgb[..., 3:]], 2)
    h, w, n = rgb.shape
    raw = "%s/raw-%d.%s" % (WORK, os.getpid(), "rgba" if n == 4 else "rgb")
    (rgb * 255 + 0.5).astype(np.uint8).tofile(raw)
    os.system("convert -size %dx%d -depth 8 %s %s -strip %s" % (w, h, raw, "-quality %d" % (quality or 87), path))
    os.remove(raw)
