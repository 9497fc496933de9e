/// A texture that can be loaded again whenever it is needed. All of them together keep to a fixed amount of memory:
/// when there is too little for a new one, those that haven't been drawn for the longest time are unloaded.
#pragma once

#include "engine/graphics/Texture.h"

class PassingTexture {
public:
    PassingTexture() = default;
    ~PassingTexture() { Leave(); }
    PassingTexture(const PassingTexture&) = delete;

    /// Keeps it in memory, since it is about to be drawn. False when it isn't loaded: then `Come` has to load it first.
    bool Stay();
    void Come(std::span<const Bitmap> levels, const Texture::Options& options = {});
    /// The reference stays valid; the texture is empty as long as it isn't loaded.
    const Texture& Get() const { return texture; }

    /// A new picture of the screen begins.
    static void BeginPainting();
    /// Bytes of pictures that were loaded or unloaded since the game began.
    static size_t AllThatCame();

private:
    static void MakeRoom(int unseen);
    void Leave();

    Texture texture;
    size_t size = 0;
    int lastSeen = 0;
};
