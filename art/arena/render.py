"""Renders what a camera sees and keeps its light apart by kind, so that `finish` can smooth and grade it."""
import os

import bpy

WORK = os.path.normpath(os.path.join(os.path.dirname(os.path.abspath(__file__)), "../build/arena"))

PASSES = {"DiffDir": "diffuse_direct", "DiffInd": "diffuse_indirect", "DiffCol": "diffuse_color", "GlossDir": "glossy_direct",
          "GlossInd": "glossy_indirect", "GlossCol": "glossy_color", "TransDir": "transmission_direct", "TransInd": "transmission_indirect",
          "TransCol": "transmission_color", "Emit": "emit", "Env": "environment", "Normal": "normal", "Depth": "z"}


def shoot(thing, size, samples, threads):
    """Renders what a camera sees and returns where its light passes lie."""
    scene, camera = bpy.context.scene, thing.name
    scene.camera = thing
    r, c = scene.render, scene.cycles
    r.engine = "CYCLES"
    r.resolution_x, r.resolution_y, r.resolution_percentage = *size, 100
    r.threads_mode, r.threads = "FIXED", threads
    c.device, c.samples, c.use_denoising, c.use_adaptive_sampling = "CPU", samples, False, False
    c.max_bounces, c.diffuse_bounces, c.glossy_bounces, c.transmission_bounces, c.transparent_max_bounces = 3, 1, 2, 2, 24
    c.sample_clamp_direct, c.sample_clamp_indirect, c.blur_glossy = 8, 2.5, 0.5
    c.caustics_reflective = c.caustics_refractive = False
    c.pixel_filter_type, c.filter_width = "BLACKMAN_HARRIS", 1.4
    layer = scene.view_layers[0]
    for name in PASSES.values():
        setattr(layer, "use_pass_" + name, True)
    scene.use_nodes = True
    tree = scene.node_tree
    tree.nodes.clear()
    source, out = tree.nodes.new("CompositorNodeRLayers"), tree.nodes.new("CompositorNodeOutputFile")
    folder = "%s/pass/%s-%d/" % (WORK, camera, os.getpid())
    out.base_path = folder
    out.format.file_format, out.format.color_depth, out.format.exr_codec = "OPEN_EXR", "32", "NONE"
    out.file_slots.clear()
    for name in PASSES:
        out.file_slots.new(name)
        tree.links.new(source.outputs[name], out.inputs[name])
    tree.nodes.new("CompositorNodeComposite")
    bpy.ops.render.render(write_still=False)
    return {name: "%s%s%04d.exr" % (folder, name, scene.frame_current) for name in PASSES}, folder
