/*
 * Keeps the shown floors and loads a floor's picture when it is first asked for, or when its name
 * has changed since. Among several floors on the asked layers the one shown first is found.
 */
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
    if (picture != loadedName) Show(picture, WorldPicture::Load(picture, WorldPicture::finest));
    return loaded.get();
}

void Floor::Show(const std::string& name, std::shared_ptr<WorldPicture> changed) {
    // Both names are set together, so that Picture takes the changed picture for the loaded one
    // and does not load over it.
    picture = loadedName = name;
    loaded = std::move(changed);
    if (loaded) loaded->fine = true;
}
