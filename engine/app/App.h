/// The running program: window, sound and drawing, and the loop that drives them.
#pragma once

#include "engine/canvas/Screens.h"
#include "engine/graphics/Device.h"
#include "engine/world/WorldPainter.h"

union SDL_Event;

class App {
public:
    struct Options {
        std::string title;
        int width = 540, height = 960;
        bool window = true;  // no: nothing is shown, and time only passes in `Step`
        std::string language = "EN";
        std::filesystem::path built;  // where the build has put pictures and tables
        bool fine = false;            // smooth edges whatever they cost, for single pictures
    };

    explicit App(const Options& options);
    ~App();

    /// Runs the game until the player leaves.
    void Run();
    /// Runs one frame, as if so much time had passed.
    void Step(float seconds);
    /// The picture that was drawn last. A routine asks for it after waiting for FrameDrawn.
    static Bitmap Picture() { return screen->Picture(); }
    static void Leave();

    bool draws = true;  // no: everything is laid out but nothing painted, which saves time

private:
    void OpenScreens(const std::string& language);
    void JoinLoop();

    void Listen();
    void Hear(const SDL_Event& event);
    void Pause(bool on);
    void GiveBackMemory();
    void Draw();

    Device device;
    Pictures pictures;
    Painter painter;
    WorldPainter world;
    bool typing = false, paused = false;
    double memoryGivenBack = 0;  // when GiveBackMemory was last called
    static bool leaving;
    static const Device* screen;  // a program has one App
};
