/*
 * Decodes picture files into packed rows of four bytes a pixel, and paints, shrinks and writes
 * such pixels. Loading and measuring both try WebP first and leave the rest to stb_image, which is
 * compiled into this file with static linkage. Every reading path ends in a usable result or an
 * exception with the path in it.
 */
#include "engine/graphics/Bitmap.h"

#include <webp/decode.h>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace {
std::string Contents(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error(path.string() + ": can't be opened");
    return {std::istreambuf_iterator<char>(file), {}};
}

// Being `[[noreturn]]`, it lets its callers end without a return value.
[[noreturn]] void Refuse(const std::filesystem::path& path) {
    throw std::runtime_error(path.string() + ": is no picture, or a damaged one");
}
}  // namespace

Bitmap Bitmap::Load(const std::filesystem::path& path) {
    const std::string file = Contents(path);
    const auto* bytes = reinterpret_cast<const uint8_t*>(file.data());
    Bitmap bitmap;
    // Once the WebP header is accepted, a failed decode goes straight to Refuse; stb_image isn't
    // tried.
    if (WebPGetInfo(bytes, file.size(), &bitmap.width, &bitmap.height)) {
        bitmap.pixels.resize(size_t(bitmap.width) * bitmap.height * 4);
        if (WebPDecodeRGBAInto(bytes, file.size(), bitmap.pixels.data(), bitmap.pixels.size(), bitmap.width * 4))
            return bitmap;
    } else if (uint8_t* read =
                   stbi_load_from_memory(bytes, int(file.size()), &bitmap.width, &bitmap.height, nullptr, 4)) {
        bitmap.pixels.assign(read, read + size_t(bitmap.width) * bitmap.height * 4);
        stbi_image_free(read);
        return bitmap;
    }
    Refuse(path);
}

std::pair<int, int> Bitmap::SizeOf(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error(path.string() + ": can't be opened");
    std::array<char, 64> head;
    file.read(head.data(), head.size());
    int width = 0, height = 0;
    // Only the bytes really read are passed on, as a file may be shorter than `head`. stbi_info
    // opens the file anew by its path.
    if (WebPGetInfo(reinterpret_cast<const uint8_t*>(head.data()), size_t(file.gcount()), &width, &height) ||
        stbi_info(path.c_str(), &width, &height, nullptr))
        return {width, height};
    Refuse(path);
}

void Bitmap::SavePng(const std::filesystem::path& path) const {
    if (!stbi_write_png(path.c_str(), width, height, 4, pixels.data(), width * 4))
        throw std::runtime_error(path.string() + ": can't be written");
}

void Bitmap::Paint(int x, int y, const Colour& colour, float part) {
    if (x < 0 || y < 0 || x >= width || y >= height) return;
    uint8_t* pixel = &pixels[size_t(y * width + x) * 4];
    const float parts[] = {colour.r, colour.g, colour.b};
    // Adding 0.5 rounds to the nearest: 100 painted halfway to 255 gives 177.5, stored as 178. The
    // colour's parts and `part` must lie within 0 to 1 to fit a byte.
    for (int i = 0; i < 3; i++) pixel[i] = uint8_t(std::lerp(float(pixel[i]), parts[i] * 255, part) + 0.5f);
    pixel[3] = 255;
}

void Bitmap::Premultiply() {
    for (size_t i = 0; i < pixels.size(); i += 4) {
        const unsigned alpha = pixels[i + 3];
        if (alpha == 255) continue;
        // Adding 127 rounds: 200 at alpha 130 becomes 102, not 101. A second call would darken
        // translucent pixels again.
        for (size_t part = i; part < i + 3; part++) pixels[part] = uint8_t((pixels[part] * alpha + 127) / 255);
    }
}

Bitmap Bitmap::Half() const {
    if (width < 2 || height < 2) return {};
    // An odd last column or row is dropped: 5 by 3 becomes 2 by 1.
    Bitmap half{width / 2, height / 2, {}};
    half.pixels.resize(size_t(half.width) * half.height * 4);
    const size_t row = size_t(width) * 4;
    uint8_t* to = half.pixels.data();
    for (int y = 0; y < half.height; y++) {
        const uint8_t* from = &pixels[2 * y * row];
        // Each step skips two source pixels of 4 bytes; `row` reaches the pair below.
        for (int x = 0; x < half.width; x++, from += 8)
            for (int part = 0; part < 4; part++)
                *to++ = uint8_t((from[part] + from[part + 4] + from[row + part] + from[row + part + 4] + 2) / 4);
    }
    return half;
}

std::vector<Bitmap> Bitmap::WithHalves(Bitmap bitmap) {
    std::vector<Bitmap> levels;
    // Half reads the stored level, since `bitmap` has been moved from. 8x4 gives 4x2 and 2x1; then
    // Half returns an empty picture, whose zero width ends the loop.
    for (; bitmap.width > 0; bitmap = levels.back().Half()) levels.push_back(std::move(bitmap));
    return levels;
}
