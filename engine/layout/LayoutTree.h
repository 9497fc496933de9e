/// A screen as its file describes it, templates unfolded. It never changes; the nodes are copied to show it.
#pragma once

#include <deque>

#include "engine/layout/LayoutNode.h"

class XmlFile;

/// What code sees of an element. Names belong to the class of the nearest element above it that begins one.
struct Binding {
    struct Target {
        std::string owner;  // a class further out; empty: the nearest
        std::string name;
        bool list = false;  // adds to the field
        friend bool operator==(const Target&, const Target&) = default;
    };
    struct Call {
        Target operation;
        std::string argument;  // empty: none is fixed
        friend bool operator==(const Call&, const Call&) = default;
    };

    std::vector<Target> fields;                          // filled by this element
    std::string type;                                    // the class that begins here
    std::vector<Target> ownFields;                       // fields of that class which this element fills too
    std::vector<std::pair<Target, std::string>> values;  // fields of that class that are no elements
    int outside = 0;  // how many classes above the element are passed over to find the one to which it belongs

    std::vector<Call> press, hold, release, change;
    bool on = false;            // how a toggle begins
    bool group = false;         // of the toggles inside, one is on
    std::string shows;          // the field whose object is shown as long as the toggle is on
    bool isTemplate = false;    // for code to copy
    bool isPlace = false;       // the place of a screen that is made later, named after the first field: see Places
    std::optional<bool> awake;  // whether previews make the class; not said: unless it has a screen of its own

    std::string textKey;  // TABLE.KEY
    std::string sample;   // what previews show

    const XmlFile* file = nullptr;  // of the screen, also for what a template put there
    ptrdiff_t offset = 0;
    std::string Place() const;       // FILE:LINE
    const XmlFile* later = nullptr;  // a place's own file, of which only the root has been read: see Kit::Whole

    /// Whether it tells no more than where the element stands.
    bool SaysNothing() const;
    friend bool operator==(const Binding&, const Binding&) = default;
    bool IsControl() const { return !press.empty() || !hold.empty() || !change.empty(); }
};

/// An empty one for an element that says nothing to code.
const Binding& BindingOf(const LayoutNode& node);

struct LayoutTree {
    struct Element {
        LayoutNode node;
        std::unique_ptr<Binding> binding = std::make_unique<Binding>();  // none when it says nothing
    };
    std::deque<Element> elements;
    LayoutNode* root = nullptr;
    LayoutNode* screen = nullptr;     // below the root, when a preview stands behind or before it
    std::vector<std::string> states;  // other states that a preview should show
};

/// Where something lies on the canvas, from its upper left corner, y down.
struct CanvasRect {
    float x = 0, y = 0, width = 0, height = 0;
    float scale = 1;  // of the element's own units
};

/// A toggle shows its first and third child while it is on, its second while it is off.
bool SeenInside(const LayoutNode& parent, size_t child);
