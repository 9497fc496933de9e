/// The window and its GL ES 3 context. Without a display or without a window it draws the same pictures out of sight.
#pragma once

#include "engine/graphics/Bitmap.h"

struct SDL_Window;

class Device {
public:
    struct Options {
        std::string title;
        int width = 540, height = 960;  // the window's, or the picture's in pixels
        bool window = true;             // no: nothing is shown, and `Picture` returns what was drawn
    };

    /// Thrown when a window is wanted and there is no display.
    struct NoDisplay : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    /// Throws std::runtime_error with a message for people when there is nothing to draw with.
    explicit Device(const Options& options);
    ~Device();
    Device(const Device&) = delete;

    int Width() const { return width; }
    int Height() const { return height; }
    /// Touches come in the window's own points; multiplied by this, they are pixels.
    float PixelsPerPoint() const { return pixelsPerPoint; }

    /// Asks for the window's size, which the player may have changed.
    void Measure();
    /// Begins a new picture. It need not be cleared when all of it is drawn over.
    void Begin(bool clears = true);
    /// Shows what was drawn and waits for the display or, where the driver doesn't do that, until a sixtieth of a
    /// second is over.
    void Show();
    /// What was drawn since `Begin`; ask before `Show`.
    Bitmap Picture() const;
    /// Bytes of the whole process, without mapped files: most of those are the compiler of Mesa's renderer.
    static size_t MemoryInUse();
    /// Gives memory that neither the game nor the driver needs any longer back to the system, if there was much of it
    /// at the last call as well. That takes a few milliseconds. Call it twice a second.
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
    int callsSince = 0;   // calls since the textures of a whole world were deleted
};
