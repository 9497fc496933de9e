/// Puts its object and all below it on a layer, which cameras and lights choose from: `<Layer number="3"/>`. Everything
/// else lies on layer 0.
#pragma once

#include "engine/core/Object.h"

class Layer : public Component {
public:
    int number = 0;

    /// The bit of the layer on which an object lies.
    static uint32_t Of(const Object& object) {
        const Layer* layer = object.GetAbove<Layer>();
        return 1u << (layer ? layer->number : 0);
    }

private:
    NAMES(Layer, number)
};
