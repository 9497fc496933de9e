/*
 * Keeps the lights in the order in which they were shown and searches from the end; when the
 * latest is hidden, the one before it on those layers takes over.
 */
#include "engine/world/Light.h"

#include "engine/world/Layer.h"

namespace {
std::vector<const Light*> all;
}

const Light* Light::For(uint32_t layers) {
    const auto found =
        std::find_if(all.rbegin(), all.rend(), [&](const Light* one) { return Layer::Of(one->object()) & layers; });
    return found == all.rend() ? nullptr : *found;
}

void Light::Shown() { all.push_back(this); }
void Light::Hidden() { std::erase(all, this); }
