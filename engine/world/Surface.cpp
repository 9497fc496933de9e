/*
 * Decides what each slot of a model wears and brings the pictures for it to the graphics card.
 * Surfaces come from surfaces.xml, joined with a picture from the model's folder, and are kept by
 * folder and slot until ForgetShared. A picture is only a recipe at first: Fetch starts drawing
 * and shrinking it, and OnCard takes the result and uploads it.
 */
#include "engine/world/Surface.h"

#include <pugixml.hpp>

#include "engine/core/Log.h"
#include "engine/services/Files.h"
#include "engine/world/Camera.h"

namespace {

// The order must match SurfaceLook::Kind, because KindNamed casts the index: "metal" is at 2,
// which is Metal.
constexpr std::string_view kinds[] = {"paint", "gloss",   "metal", "skin", "cloth", "hair",
                                      "eye",   "leather", "baked", "glow", "crowd"};

Surface::Kind KindNamed(std::string_view name) {
    const auto* found = std::find(std::begin(kinds), std::end(kinds), name);
    if (found == std::end(kinds))
        throw std::runtime_error("there is no surface of the kind \"" + std::string(name) + '"');
    return Surface::Kind(found - kinds);
}

/// assets/surfaces.xml: what the slots of all models wear at first.
std::map<std::string, std::shared_ptr<Surface>> ReadSurfaces() {
    std::map<std::string, std::shared_ptr<Surface>> surfaces;
    const std::string text = Resources::Read("surfaces.xml");
    pugi::xml_document document;
    // After a parse error the loop below still runs over whatever pugixml could read up to there.
    if (const auto result = document.load_buffer(text.data(), text.size()); !result)
        Log::Error("surfaces.xml: ", result.description());
    for (pugi::xml_node node : document.document_element().children()) {
        auto surface = std::make_shared<Surface>();
        const std::string slot = node.attribute("slot").value();
        for (pugi::xml_attribute attribute : node.attributes())
            Guarded(
                [&] {
                    const std::string name = attribute.name(), value = attribute.value();
                    // Leaves only the lambda; the loop goes on with the next attribute.
                    if (name == "slot") return;
                    if (name == "kind") {
                        surface->kind = KindNamed(value);
                    } else if (name == "picture") {
                        surface->picture = WorldPicture::Load(value);
                    } else {
                        const Name* field = FindName(*surface, name);
                        if (!field) throw std::runtime_error("a surface has no " + name);
                        field->Set(*surface, value == "yes" ? Value(true) : Value(value));
                    }
                },
                "surfaces.xml: ", slot);
        // If a slot is listed twice, the later entry replaces the earlier one.
        surfaces[slot] = std::move(surface);
    }
    return surfaces;
}

struct Shared {
    std::map<std::string, std::shared_ptr<Surface>> usual = ReadSurfaces();
    std::map<std::string, std::map<std::string, std::shared_ptr<Surface>>> known;  // by folder and slot
};
Shared* shared = nullptr;  // never destroyed by itself: the graphics card would be gone by then

/// What is this faint can't be seen.
glm::vec2 MarginOf(const Bitmap& picture) {
    constexpr int faint = 1;
    const glm::ivec2 size{picture.width, picture.height};
    // Starts at the most that can be cut and shrinks to the narrowest empty border, since one
    // margin serves both opposite sides. With 100 pixels across, 10 empty on the left and 20 on
    // the right, it ends at 10 and yields 0.09.
    glm::ivec2 margin = size / 2;
    for (int y = 0; y < size.y && margin != glm::ivec2(0); y++)  // a floor is large, and full from its first pixel on
        for (int x = 0; x < size.x; x++)
            if (picture.pixels[size_t(y * size.x + x) * 4 + 3] > faint)
                margin = glm::min(margin, glm::min(glm::ivec2(x, y), size - 1 - glm::ivec2(x, y)));
    return glm::vec2(glm::max(margin - 1, 0)) / glm::vec2(size);  // the first full pixel is blurred into the one before
}

}  // namespace

std::shared_ptr<WorldPicture> WorldPicture::Load(const std::string& name, int largest) {
    if (name.empty()) return nullptr;
    static std::map<std::pair<std::string, int>, std::weak_ptr<WorldPicture>> loaded;
    // The weak pointer lets a picture go with its last user, after which the next call makes it
    // anew. The size is part of the key, so one name at two sizes is two pictures.
    std::weak_ptr<WorldPicture>& known = loaded[{name, largest}];
    std::shared_ptr<WorldPicture> picture = known.lock();
    if (!picture)
        known = picture = std::make_shared<WorldPicture>([name, largest] {
            Bitmap bitmap = Bitmap::Load(Resources::Path("baked/" + name + ".webp"));
            while (std::max(bitmap.width, bitmap.height) > largest) bitmap = bitmap.Half();
            return bitmap;
        });
    return picture;
}

void WorldPicture::Fetch() {
    constexpr float wide = 800;  // pixels; a smaller screen never shows the finest level of the largest pictures
    // This limit comes on top of the one given to Load: `fine` can't bring back pixels that `draw`
    // has already halved away.
    const int largest = fine ? finest : Camera::Screen().x > wide ? 2048 : 1024;
    texture.Fetch([this, largest] {
        Bitmap bitmap = draw();
        while (std::max(bitmap.width, bitmap.height) > largest) bitmap = bitmap.Half();
        // `even` is read when this runs, so it has to be set before Fetch is called.
        return even ? std::vector{std::move(bitmap)} : Bitmap::WithHalves(std::move(bitmap));
    });
}

const Texture& WorldPicture::OnCard(bool repeats) {
    if (!texture.Stay()) {
        Fetch();
        // One white pixel stands in if Take brings nothing, and MarginOf finds a margin of 0 for
        // it.
        std::vector<Bitmap> fetched{{1, 1, {255, 255, 255, 255}}};
        Guarded([&] { fetched = texture.Take(); }, "picture");
        texture.Come(fetched, {.repeat = repeats});
        // A repeating picture keeps its margin of 0, as its empty border is part of the pattern.
        if (!repeats) margin = MarginOf(fetched[0]);
    }
    return texture.Get();
}

// The reference points into the map and holds only until ForgetShared; copy the pointer to keep
// the surface longer.
const std::shared_ptr<Surface>& Surface::Of(const std::string& slot, const std::string& folder) {
    if (!shared) shared = new Shared;
    auto& [usual, known] = *shared;
    std::shared_ptr<Surface>& surface = known[folder][slot];
    if (surface) return surface;

    const std::string picture = folder + '/' + slot;
    const auto entry = usual.find(slot);
    const bool listed = entry != usual.end();
    // A picture named in surfaces.xml wins, and the folder is then not even searched.
    const bool drawn =
        !(listed && entry->second->picture) && std::filesystem::exists(Resources::Path("baked/" + picture + ".webp"));
    if (listed && !drawn) return surface = entry->second;
    // A copy, because the folder's picture must not show on other models that wear the listed
    // surface. Without such a picture, all folders share the entry itself.
    surface = listed ? std::make_shared<Surface>(static_cast<const SurfaceLook&>(*entry->second))
                     : std::make_shared<Surface>();
    if (drawn) {
        surface->picture = WorldPicture::Load(picture);
        surface->picture->even = surface->even;
    }
    // A slot known only by its picture counts as already lit; one with neither entry nor picture
    // stays Paint.
    if (drawn && !listed) surface->kind = Baked;
    return surface;
}

const std::shared_ptr<Surface>& Surface::Nothing() {
    // Kept on the heap and never freed. It holds no picture, so it can outlive ForgetShared.
    static const auto& unseen =
        *new auto(std::make_shared<Surface>(SurfaceLook{.colour = {0, 0, 0, 0}, .sticker = true}));
    return unseen;
}

// The pointer is cleared before the deletion, and the next call of Of reads surfaces.xml again.
// Surfaces that models still hold live on with their pictures.
void Surface::ForgetShared() { delete std::exchange(shared, nullptr); }
