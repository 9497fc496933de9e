#include "engine/world/Floor.h"

#include "engine/world/Layer.h"

namespace {
std::vector<Floor*> all;
}

Floor* Floor::For(uint32_t layers) {
    const auto found =
        std::find_if(all.begin(), all.end(), [&](const Floor* one) { return Layer::Of(one->object()) & layers; });
    return found == all.end() ? nullptr : *found;
}

void Floor::Shown() { all.push_back(this); }
void Floor::Hidden() { std::erase(all, this); }

WorldPicture* Floor::Picture() {
    if (picture != loadedName) {
        loaded = WorldPicture::Load(loadedName = picture, WorldPicture::finest);
        if (loaded) loaded->fine = true;
    }
    return loaded.get();
}
