/// A texture that can be made again. All of them share so much room: who comes takes that of those which haven't been
/// seen for the longest time. So an evening with many faces and worlds needs no more memory than its largest one.
#pragma once

#include "engine/graphics/Texture.h"

class PassingTexture {
public:
    PassingTexture() = default;
    ~PassingTexture() { Leave(); }
    PassingTexture(const PassingTexture&) = delete;

    /// It is being painted, or soon will be. False when it isn't there and has to come first.
    bool Stay();
    void Come(std::span<const Bitmap> levels, const Texture::Options& options = {});
    /// Always at the same place, but empty as long as it isn't there.
    const Texture& Get() const { return texture; }

    /// A new picture of the screen begins.
    static void BeginPainting();
    /// So many bytes of pictures have come or gone since the game began.
    static size_t AllThatCame();

private:
    static void MakeRoom(int unseen);
    void Leave();

    Texture texture;
    size_t size = 0;
    int lastSeen = 0;
};
