/// A texture that can be loaded again whenever it is needed. All of them together keep to a fixed amount of memory:
/// when a new one needs room, those that haven't been drawn for the longest time are unloaded. Pictures that were
/// fetched for a page and never shown are dropped, too.
#pragma once

#include "engine/core/Workers.h"
#include "engine/graphics/Texture.h"

class PassingTexture {
public:
    PassingTexture() = default;
    ~PassingTexture();
    PassingTexture(const PassingTexture&) = delete;

    /// Keeps the texture in memory, since it is about to be drawn. False when it isn't loaded: then `Come` has to load
    /// it first.
    bool Stay();
    /// Begins to read the picture on another thread, unless it is loaded or being read already.
    void Fetch(std::function<std::vector<Bitmap>()> read);
    /// Waits for the picture that was fetched. Throws what `read` has thrown.
    std::vector<Bitmap> Take();
    void Come(std::span<const Bitmap> levels, const Texture::Options& options = {});
    /// The reference stays valid; the texture is empty as long as it isn't loaded.
    const Texture& Get() const { return texture; }

    /// A new picture of the screen begins.
    static void BeginPainting();

private:
    static void MakeRoom(int unseen);
    static void DropUnwanted();
    void Leave();

    Errand<std::vector<Bitmap>> fetched;
    Texture texture;
    size_t size = 0;
    int lastSeen = 0;
};
