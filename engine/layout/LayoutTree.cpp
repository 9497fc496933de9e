#include "engine/layout/LayoutTree.h"

#include "engine/core/XmlFile.h"

std::string Binding::Place() const { return file ? file->Place(offset) : ""; }

bool SeenInside(const LayoutNode& parent, size_t child) {
    const Binding* binding = parent.binding;
    if (!parent.children[child]->shown) return false;
    if (!binding || binding->change.empty() || parent.kind == LayoutNode::Input || child > 2) return true;
    return (child != 1) == binding->on;
}

static void Visit(const LayoutNode& node, const CanvasRect& inside,
                  const std::function<void(const LayoutNode&, const CanvasRect&)>& visit) {
    CanvasRect rect{inside.x + node.x * inside.scale, inside.y + node.y * inside.scale, node.width * inside.scale,
                    node.height * inside.scale, inside.scale};
    visit(node, rect);
    rect.scale *= node.zoom;
    for (size_t i = 0; i < node.children.size(); ++i)
        if (SeenInside(node, i)) Visit(*node.children[i], rect, visit);
}

void EachSeen(const LayoutNode& root, const std::function<void(const LayoutNode&, const CanvasRect&)>& visit) {
    if (root.shown) Visit(root, {}, visit);
}
