/// The window and its GL ES 3 context. Without a display or without a window it draws the same pictures out of sight.
#pragma once

#include "engine/graphics/Bitmap.h"

struct SDL_Window;

class Device {
public:
    struct Options {
        std::string title;
        int width = 540, height = 960;  // the window's, or the picture's in pixels
        bool window = true;             // no: nothing is shown, `Picture` tells what was drawn
    };

    /// Without a display, which pictures out of sight don't need.
    struct NoDisplay : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    /// Throws std::runtime_error with a message for people when there is nothing to draw with.
    explicit Device(const Options& options);
    ~Device();
    Device(const Device&) = delete;

    int Width() const { return width; }
    int Height() const { return height; }
    /// Touches come in the window's own points: times this they are pixels.
    float PixelsPerPoint() const { return pixelsPerPoint; }

    /// Asks for the size, which the player may have changed.
    void Measure();
    /// Begins a new picture. It need not be cleared when all of it is drawn over.
    void Begin(bool clears = true);
    /// Shows what was drawn, and waits for the display; where the driver doesn't, for a sixtieth of a second.
    void Show();
    /// What was drawn since `Begin`; ask before `Show`.
    Bitmap Picture() const;
    /// Bytes of the whole process, without what lies there of files: most of that is the compiler of Mesa's renderer.
    static size_t MemoryInUse();
    /// What neither the game nor the driver needs any longer goes back to the system, if it was much at the last call
    /// as well. That takes a few milliseconds. Call it twice a second.
    void GiveBackMemory();

private:
    SDL_Window* window = nullptr;
    void* context = nullptr;
    int width = 0, height = 0;
    float pixelsPerPoint = 1;
    double shortest = 0;  // seconds between two frames that the display can show
    uint64_t shown = 0;   // when the last one was
    size_t unused = 0;    // bytes that the process held at the last call of `GiveBackMemory` …
    size_t unusable = 0;  // … and those that it couldn't give back
    int callsSince = 0;   // a world has gone
};
