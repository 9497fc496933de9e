/// Fills a screen with samples, so that it can be looked at without the game.
#pragma once

#include "engine/layout/Kit.h"

class PreviewFiller {
public:
    /// Which row of a sample set an element shows.
    using Rows = std::unordered_map<LayoutNode*, const Kit::Row*>;

    PreviewFiller(const Kit& kit, const Preview& preview, const Rows& rows) : kit(kit), preview(preview), rows(rows) {}
    void Fill(LayoutTree& tree);

private:
    void FillRow(LayoutNode& owner, const Kit::Row& row);
    void Put(LayoutNode& node, const Binding::Target& field, std::string_view value, size_t& count);
    LayoutNode& Carrier(LayoutNode& node, std::string_view value);
    void ShowState(LayoutNode& root);
    void ShowSample(LayoutTree::Element& element);
    std::string Say(const Binding& binding, std::string_view value);

    const Kit& kit;
    const Preview& preview;
    const Rows& rows;
};
