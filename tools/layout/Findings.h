/// What is wrong with the screens, each finding with file and line.
#pragma once

#include "engine/layout/Kit.h"

struct Finding {
    std::string place, text;
    std::vector<std::string> words{};  // take the places of {} in the text; they differ from language to language
    std::string language{}, size{};    // where it was seen; empty: everywhere
};
using Findings = std::vector<Finding>;

/// Finds fields and operations that are unknown, missing or named twice.
void CheckNames(const std::string& screen, Kit& kit, Findings& findings);

/// An arranged screen: texts without room, controls that touch each other or leave the screen, things that lie on each
/// other, words on a look's drawing.
void CheckGeometry(const LayoutTree& screen, const Page& page, Findings& findings);
