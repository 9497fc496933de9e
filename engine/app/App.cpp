/*
 * Ties the window, the pages, the world and the sound to one loop. The constructor fills the
 * shared Screens and registers the work of each phase; after that Run or Step only has to call
 * Loop::Step, which leads back to Listen, Draw and the others. Window events become touches, keys
 * or pauses, and a pause also quiets the sound and saves the preferences. Screens and the loop
 * hold pointers to this App, so the destructor has to clear both.
 */
#include "engine/app/App.h"

#include <SDL.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Steps.h"
#include "engine/core/Touches.h"
#include "engine/services/Files.h"
#include "engine/services/Http.h"
#include "engine/services/Preferences.h"
#include "engine/sound/SoundSource.h"
#include "engine/world/ModelFile.h"
#include "engine/world/Surface.h"

bool App::leaving = false;
const Device* App::screen = nullptr;

static std::optional<std::string> ReadResource(const std::string& path) {
    std::string text = Resources::Read(path);
    // An empty file counts as a missing one.
    if (text.empty()) return {};
    return text;
}

// Members are built in the order of their declaration, so `pictures` exists before the painter
// gets its address.
App::App(const Options& options)
    : device({options.title, options.width, options.height, options.window}),
      pictures(options.built / "pictures"),
      painter(&pictures) {
    screen = &device;
    world.smoothEdges |= options.fine;
    Scenes::SetReader(ReadResource);
    Scenes::Teach("Screen", [](Object* parent, const Scenes::Attributes& attributes) {
        Screens::Open(attributes.at("file"), parent);
    });
    OpenScreens(options.language);
    JoinLoop();
}

void App::OpenScreens(const std::string& language) {
    auto& screens = Screens::Shared();
    screens.kit = std::make_unique<Kit>(ReadResource, "screens");
    screens.kit->hasPicture = [this](std::string_view name) { return pictures.Has(name); };
    screens.type = std::make_unique<Typesetter>(language);
    // The typesetter gets its own copy of the kit's colours by name, so the kit must be there
    // first.
    for (auto& [name, colour] : screens.kit->Colours()) screens.type->colours[name] = colour;
    screens.pictures = &pictures;
    screens.width = device.Width(), screens.height = device.Height();
}

void App::JoinLoop() {
    const std::pair<Phase, std::function<void()>> work[] = {
        {Phase::Input, [this] { Listen(); }},
        {Phase::Input, TouchControls},
        {Phase::Requests, Http::Poll},
        {Phase::Late, [] { Sounds::Step(Clock::realDelta); }},
        {Phase::Drawing, [this] { Draw(); }},
        {Phase::Destruction, ModelFile::CloseUnused},
        {Phase::Destruction, Preferences::Update},
        {Phase::Destruction, [this] { GiveBackMemory(); }},
    };
    // `this` marks the entries as belonging to this App, so that Loop::Forget can take them all
    // out again.
    for (const auto& [phase, part] : work) Loop::At(phase, part, this);
}

App::~App() {
    // The objects go first, while the device, the pictures and the shared Screens still exist.
    // Screens is emptied last, because it holds the address of `pictures` and a function that
    // captures this App; the members themselves are destroyed only after this body.
    Loop::Quit();
    World::DestroyAll();
    steps::EndRoutines();
    Surface::ForgetShared();
    ModelFile::CloseUnused();
    Preferences::Save();
    Loop::Forget(this);
    Screens::Shared() = {};
}

void App::Leave() { leaving = true; }

void App::Run() {
    Uint64 last = SDL_GetPerformanceCounter();
    while (!leaving) {
        Uint64 now = SDL_GetPerformanceCounter();
        // Measured from the start of one round to the start of the next, so showing the picture or
        // sleeping counts as well.
        Loop::Step(float(double(now - last) / double(SDL_GetPerformanceFrequency())));
        last = now;
        // A paused game draws nothing new, so it sleeps and makes at most about 20 rounds a
        // second. The loop still steps, since events are heard through it, even the one that ends
        // the pause.
        if (paused)
            SDL_Delay(50);
        else
            device.Show();
    }
    // A player who closes the game is away, too. Requests that this causes get half a second.
    Pause(true);
    // The loop no longer steps, so the requests have to be polled here: up to 50 times with 10 ms
    // between, and less if none is pending.
    for (int tries = 0; tries < 50 && Http::Pending(); tries++) {
        Http::Poll();
        SDL_Delay(10);
    }
}

void App::Step(float seconds) { Loop::Step(seconds); }

/// While the player types into a line, all keys go to that line.
static void Press(SDL_Keycode key) {
    const bool back = key == SDLK_ESCAPE || key == SDLK_AC_BACK;
    Input* input = Input::Focused();
    // Back does one thing at a time: with a line in focus it only leaves that line, and the next
    // press reaches the page.
    if (!input && back) Touches::PressBack();
    if (!input) return;
    if (key == SDLK_BACKSPACE) input->Erase();
    if (back || key == SDLK_RETURN || key == SDLK_KP_ENTER) input->Leave();
}

void App::Listen() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) Hear(event);
    Touches::Next();
    // SDL is told only when the focus appears or goes, not in each frame; on phones this also
    // opens and closes the keyboard.
    if (bool wanted = Input::Focused(); wanted != typing) {
        typing = wanted;
        wanted ? SDL_StartTextInput() : SDL_StopTextInput();
    }
}

/// Hands the window's events to the parts of the engine that they concern.
void App::Hear(const SDL_Event& event) {
    const auto pixel = [this](int x, int y) {
        // SDL counts the mouse in points from the top, touches are in pixels from the bottom. With
        // a height of 1920 and 2 pixels a point, y = 100 becomes 1920 - 200 = 1720.
        return glm::vec2(float(x) * device.PixelsPerPoint(),
                         float(device.Height()) - float(y) * device.PixelsPerPoint());
    };
    const auto finger = [&] {
        // Fingers come as fractions of the window: 0.25 from the top of 1920 pixels is 1440 from
        // the bottom.
        return glm::vec2(event.tfinger.x * float(device.Width()), (1 - event.tfinger.y) * float(device.Height()));
    };
    const auto isClick = [&] {  // and not a finger that SDL also reports as a mouse
        return event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT;
    };
    switch (event.type) {
        case SDL_QUIT:
            return Leave();
        case SDL_MOUSEBUTTONDOWN:
            if (isClick()) Touches::Down(0, pixel(event.button.x, event.button.y));
            return;
        case SDL_MOUSEMOTION:
            if (event.motion.which != SDL_TOUCH_MOUSEID) Touches::Move(0, pixel(event.motion.x, event.motion.y));
            return;
        case SDL_MOUSEBUTTONUP:
            if (isClick()) Touches::Up(0);
            return;
        case SDL_MOUSEWHEEL:
            return Touches::Turn(event.wheel.preciseY);
        case SDL_FINGERDOWN:
            return Touches::Down(int(event.tfinger.fingerId), finger());
        case SDL_FINGERMOTION:
            return Touches::Move(int(event.tfinger.fingerId), finger());
        case SDL_FINGERUP:
            return Touches::Up(int(event.tfinger.fingerId));
        case SDL_TEXTINPUT:
            if (Input* input = Input::Focused()) input->Type(event.text.text);
            return;
        case SDL_KEYDOWN:
            return Press(event.key.keysym.sym);
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED || event.window.event == SDL_WINDOWEVENT_HIDDEN)
                Pause(true);
            if (event.window.event == SDL_WINDOWEVENT_RESTORED || event.window.event == SDL_WINDOWEVENT_SHOWN)
                Pause(false);
            return;
        case SDL_APP_WILLENTERBACKGROUND:
            return Pause(true);
        case SDL_APP_DIDENTERFOREGROUND:
            return Pause(false);
    }
}

void App::Pause(bool on) {
    // One change can arrive as several events, such as minimized and hidden; the repeats do
    // nothing.
    if (paused == on) return;
    paused = on;
    Sounds::SetPaused(on);
    Loop::Pause(on);
    // In the background, a phone may end the program without another word, so this can be the last
    // chance to save.
    if (on) Preferences::Save();
}

/// Building a world or opening a page takes far more memory than what stays in use afterwards.
void App::GiveBackMemory() {
    constexpr double pause = 0.5;  // seconds
    // Runs at most twice a second: after a call at 10.0, one at 10.4 returns here and one at 10.5
    // goes through.
    if (Clock::realNow < memoryGivenBack + pause) return;
    memoryGivenBack = Clock::realNow;
    device.GiveBackMemory();
}

void App::Draw() {
    device.Measure();
    const int width = device.Width(), height = device.Height();
    auto& screens = Screens::Shared();
    // Elements are arranged for the size in Screens, so a new size marks the canvases as changed
    // and PlaceAll arranges them again below. That happens even when nothing is painted, so places
    // stay right for touches.
    if (screens.width != width || screens.height != height) {
        screens.width = width, screens.height = height;
        for (Object* root : World::roots)
            for (Canvas* canvas : root->AllBelow<Canvas>()) canvas->Changed();
    }
    Camera::SetScreen(width, height);
    Canvas::PlaceAll();
    if (!draws || paused) return;  // nobody would see the picture

    // The canvases are painted before the world, because world.Draw takes what the painter then
    // reports as hidden and covered.
    painter.Begin(width, height);
    world.DrawPanels();
    Canvas::DrawAll(painter);
    painter.Keep();
    device.Begin(false);
    world.Draw(width, height, painter.Hidden(), painter.Covered());
    painter.End();
}
