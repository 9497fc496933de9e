/// A screen: arranges all its elements together and draws them in the order of their tree.
#pragma once

#include "engine/canvas/Element.h"

class Canvas : public Component {
public:
    /// Canvases of higher order are drawn over lower ones, those of equal order as they stand in the tree.
    int order = 0;
    /// Arranges the screen at once, when sizes are needed inside a call. Otherwise that happens before the next frame
    /// is drawn.
    void Arrange();
    void Changed() { changed = true; }

    /// Measures what has changed and puts everything in its place.
    static void PlaceAll();
    static void DrawAll(Painter& painter);
    /// Calls `visit` with each element at that place, from the front to the back, until it returns true.
    static bool EachAt(glm::vec2 pixel, const std::function<bool(Element&)>& visit);

    /// Puts one element where its parent's arrangement and scrolling have it.
    static void Rest(Element& element, const Element& parent);

    void Shown() override { changed = true; }
    NAMES(Canvas, order)

private:
    struct Item {
        Object* object;
        Element* element;
        uint32_t parent, next;  // places in the list; `next` is the first one not inside
        glm::mat3x2 toPixels;
        Colour tint;
    };
    static void Link(Object& object, LayoutNode& node, Canvas& canvas);
    static bool Stretch(Element& element);
    static void Settle(Element& element);
    void List(Object& object, uint32_t parent);
    void Place();
    void Draw(Painter& painter, uint32_t at);
    static std::vector<Canvas*>& Uppermost();

    std::vector<Item> items;
    uint32_t listedTree = 0, arrangedTree = 0;
    bool changed = true;
};
