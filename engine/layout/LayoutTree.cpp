/*
 * Tells where an element is written, whether it says anything to code, and which children a toggle
 * shows.
 */
#include "engine/layout/LayoutTree.h"

#include "engine/core/XmlFile.h"

std::string Binding::Place() const { return file ? file->Place(offset) : ""; }

// `bare` takes over the four fields that don't count, so a field added to Binding counts as said
// unless it is copied here too.
bool Binding::SaysNothing() const {
    Binding bare;
    bare.outside = outside;
    bare.sample = sample;
    bare.file = file;
    bare.offset = offset;
    return *this == bare;
}

const Binding& BindingOf(const LayoutNode& node) {
    static const Binding none;
    return node.binding ? *node.binding : none;
}

bool SeenInside(const LayoutNode& parent, size_t child) {
    const Binding& binding = BindingOf(parent);
    if (!parent.children[child]->shown) return false;
    if (binding.change.empty() || parent.kind == LayoutNode::Input || child > 2) return true;
    // Child 1 is seen while the toggle is off, children 0 and 2 while it is on.
    return (child != 1) == binding.on;
}
