#include "engine/graphics/PassingTexture.h"

namespace {
std::vector<PassingTexture*> present;
constexpr size_t room = 16 << 20;  // bytes; what is seen at once may take more
size_t taken = 0, moved = 0;
int paintings = 0;
}  // namespace

void PassingTexture::BeginPainting() {
    constexpr int patience = 300;  // whoever closes a page finds the world behind it as it was
    paintings++;
    MakeRoom(patience);
}

/// As long as there is too little, those leave that haven't been seen for so many paintings.
void PassingTexture::MakeRoom(int unseen) {
    while (taken > room && !present.empty()) {
        PassingTexture& last = **std::ranges::min_element(present, {}, &PassingTexture::lastSeen);
        if (last.lastSeen > paintings - unseen) break;
        last.Leave();
    }
}

size_t PassingTexture::AllThatCame() { return moved; }

bool PassingTexture::Stay() {
    lastSeen = paintings;
    return size > 0;
}

void PassingTexture::Come(std::span<const Bitmap> levels, const Texture::Options& options) {
    Leave();
    for (const Bitmap& level : levels) size += level.pixels.size();
    taken += size;
    moved += size;
    lastSeen = paintings;
    MakeRoom(2);
    present.push_back(this);
    texture = Texture(levels, options);
}

void PassingTexture::Leave() {
    if (size == 0) return;
    std::erase(present, this);
    moved += size;
    taken -= std::exchange(size, 0);
    texture = Texture();
}
