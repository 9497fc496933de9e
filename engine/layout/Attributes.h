/// The attributes of screen files: which elements know them, which form they have, what they set.
#pragma once

#include "engine/layout/Kit.h"

/// Thrown for a value that makes no sense.
struct WrongForm : std::runtime_error {
    using std::runtime_error::runtime_error;
    WrongForm() : std::runtime_error("") {}
};

std::optional<LayoutNode::Kind> KindOf(std::string_view element);
std::string_view NameOf(LayoutNode::Kind kind);

/// False when such an element has no such attribute.
bool SetAttribute(LayoutTree::Element& element, std::string_view name, std::string_view value, const Kit& kit);

std::vector<std::string_view> WordsOf(std::string_view text, char between = ' ');
float ReadUnits(std::string_view text);
bool ReadFlag(std::string_view text);
bool IsTextKey(std::string_view text);
