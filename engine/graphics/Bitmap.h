/// A picture in memory: red, green, blue and alpha, a byte each, rows from the top.
#pragma once

#include "engine/core/Colour.h"

struct Bitmap {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;

    /// Reads WebP, PNG and JPEG. Throws std::runtime_error that names the file.
    static Bitmap Load(const std::filesystem::path& path);
    /// The picture's width and height, for which only the beginning of the file is read. Throws like Load.
    static std::pair<int, int> SizeOf(const std::filesystem::path& path);
    void SavePng(const std::filesystem::path& path) const;

    /// Paints so much of a pixel in a colour, which hides what was there; nothing beyond the edges.
    void Paint(int x, int y, const Colour& colour, float part = 1);
    /// Multiplies the colours by their alpha, as everything that blends wants them.
    void Premultiply();
    /// Half as wide and high, each pixel the mean of four; nothing when there aren't four.
    Bitmap Half() const;
    /// The picture and its halves, down to the smallest, as a Texture that is drawn smaller than it is wants them.
    static std::vector<Bitmap> WithHalves(Bitmap bitmap);
};
