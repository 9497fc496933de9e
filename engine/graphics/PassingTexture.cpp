#include "engine/graphics/PassingTexture.h"

namespace {
// Never destroyed: at the program's end a tween may still hold a picture.
auto &present = *new std::vector<PassingTexture*>, &waiting = *new std::vector<PassingTexture*>;
constexpr int patience = 300;      // paintings: so the world behind a page is still there when the page closes
constexpr size_t room = 10 << 20;  // bytes; the textures of a single painting may take more
size_t taken = 0;
int paintings = 0;
}  // namespace

void PassingTexture::BeginPainting() {
    paintings++;
    MakeRoom(patience);
    DropUnwanted();
}

/// Unloads textures that haven't been seen for so many paintings, until there is room again.
void PassingTexture::MakeRoom(int unseen) {
    while (taken > room && !present.empty()) {
        PassingTexture& last = **std::ranges::min_element(present, {}, &PassingTexture::lastSeen);
        if (last.lastSeen > paintings - unseen) break;
        last.Leave();
    }
}

/// Drops pictures that were read for a page but never shown. Of a long list of portraits, only a part is ever seen.
void PassingTexture::DropUnwanted() {
    constexpr size_t many = 16;
    const int soon = waiting.size() > many ? 10 : patience;
    std::erase_if(waiting, [soon](PassingTexture* one) {
        const bool unwanted = one->lastSeen < paintings - soon;
        if (unwanted) one->fetched = {};
        return unwanted;
    });
}

PassingTexture::~PassingTexture() {
    if (fetched) std::erase(waiting, this);
    Leave();
}

bool PassingTexture::Stay() {
    lastSeen = paintings;
    return size > 0;
}

void PassingTexture::Fetch(std::function<std::vector<Bitmap>()> read) {
    if (Stay() || fetched) return;
    fetched = Errand<std::vector<Bitmap>>(std::move(read));
    waiting.push_back(this);
}

std::vector<Bitmap> PassingTexture::Take() {
    std::erase(waiting, this);
    return fetched.Take();
}

void PassingTexture::Come(std::span<const Bitmap> levels, const Texture::Options& options) {
    Leave();
    for (const Bitmap& level : levels) size += level.pixels.size();
    taken += size;
    lastSeen = paintings;
    MakeRoom(2);
    present.push_back(this);
    texture = Texture(levels, options);
}

void PassingTexture::Leave() {
    if (size == 0) return;
    std::erase(present, this);
    taken -= std::exchange(size, 0);
    texture = Texture();
}
