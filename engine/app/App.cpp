#include "engine/app/App.h"

#include <SDL.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Touches.h"
#include "engine/services/Files.h"
#include "engine/services/Handover.h"
#include "engine/services/Http.h"
#include "engine/services/Preferences.h"
#include "engine/sound/SoundSource.h"
#include "engine/world/Surface.h"

bool App::leaving = false;
const Device* App::screen = nullptr;

App::App(const Options& options)
    : device({options.title, options.width, options.height, options.window}),
      pictures(options.built / "pictures"),
      painter(&pictures) {
    screen = &device;
    world.smoothEdges |= options.fine;
    Scenes::SetReader([](const std::string& path) -> std::optional<std::string> {
        std::string text = Resources::Read(path);
        if (text.empty()) return {};
        return text;
    });
    Scenes::Teach("Screen", [](Object* parent, const Scenes::Attributes& attributes) {
        Screens::Open(attributes.at("file"), parent);
    });
    auto& screens = Screens::Shared();
    screens.kit = std::make_unique<Kit>([](const std::string& path) -> std::optional<std::string> {
        std::ifstream file(path, std::ios::binary);
        if (!file) return {};
        return std::string(std::istreambuf_iterator<char>(file), {});
    });
    screens.type = std::make_unique<Typesetter>(options.language);
    for (auto& [name, colour] : screens.kit->Colours()) screens.type->colours[name] = colour;
    screens.pictures = &pictures;
    screens.width = device.Width(), screens.height = device.Height();

    Loop::At(
        Phase::Input, [this] { Listen(); }, this);
    Loop::At(Phase::Input, TouchControls, this);
    Loop::At(
        Phase::Requests,
        [] {
            Handover::Drain();
            Http::Poll();
        },
        this);
    Loop::At(
        Phase::Late, [] { Sounds::Step(Clock::realDelta); }, this);
    Loop::At(
        Phase::Drawing, [this] { Draw(); }, this);
    Loop::At(
        Phase::Destruction, [] { Preferences::Update(); }, this);
}

App::~App() {
    Loop::Quit();
    while (!World::roots.empty()) World::roots.back()->DestroyNow();
    Surface::ForgetShared();
    Preferences::Save();
    Loop::Forget(this);
    Screens::Shared() = {};
}

void App::Leave() { leaving = true; }

void App::Run() {
    Uint64 last = SDL_GetPerformanceCounter();
    while (!leaving) {
        Uint64 now = SDL_GetPerformanceCounter();
        Loop::Step(float(double(now - last) / double(SDL_GetPerformanceFrequency())));
        last = now;
        device.Show();
        if (paused) SDL_Delay(50);  // nobody looks
    }
}

void App::Step(float seconds) { Loop::Step(seconds); }

/// While a line is typed into, the keys are its own.
static void Press(SDL_Keycode key) {
    const bool back = key == SDLK_ESCAPE || key == SDLK_AC_BACK;
    Input* input = Input::Focused();
    if (!input && back) Touches::PressBack();
    if (!input) return;
    if (key == SDLK_BACKSPACE) input->Erase();
    if (back || key == SDLK_RETURN || key == SDLK_KP_ENTER) input->Leave();
}

/// Hands the window's news to whom they concern.
void App::Listen() {
    auto pixel = [this](float x, float y) {
        return glm::vec2(x * device.PixelsPerPoint(), float(device.Height()) - y * device.PixelsPerPoint());
    };
    auto finger = [&](const SDL_TouchFingerEvent& touch) {
        return glm::vec2(touch.x * float(device.Width()), (1 - touch.y) * float(device.Height()));
    };
    auto pause = [this](bool on) {
        if (paused == on) return;
        paused = on;
        Sounds::SetPaused(on);
        Loop::Pause(on);
        if (on) Preferences::Save();
    };
    SDL_Event event;
    while (SDL_PollEvent(&event)) switch (event.type) {
            case SDL_QUIT:
                leaving = true;
                break;
            case SDL_MOUSEBUTTONDOWN:
                if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
                    Touches::Down(0, pixel(float(event.button.x), float(event.button.y)));
                break;
            case SDL_MOUSEMOTION:
                if (event.motion.which != SDL_TOUCH_MOUSEID)
                    Touches::Move(0, pixel(float(event.motion.x), float(event.motion.y)));
                break;
            case SDL_MOUSEBUTTONUP:
                if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT) Touches::Up(0);
                break;
            case SDL_MOUSEWHEEL:
                Touches::Turn(event.wheel.preciseY);
                break;
            case SDL_FINGERDOWN:
                Touches::Down(int(event.tfinger.fingerId), finger(event.tfinger));
                break;
            case SDL_FINGERMOTION:
                Touches::Move(int(event.tfinger.fingerId), finger(event.tfinger));
                break;
            case SDL_FINGERUP:
                Touches::Up(int(event.tfinger.fingerId));
                break;
            case SDL_TEXTINPUT:
                if (Input* input = Input::Focused()) input->Type(event.text.text);
                break;
            case SDL_KEYDOWN:
                Press(event.key.keysym.sym);
                break;
            case SDL_WINDOWEVENT:
                if (event.window.event == SDL_WINDOWEVENT_MINIMIZED || event.window.event == SDL_WINDOWEVENT_HIDDEN)
                    pause(true);
                if (event.window.event == SDL_WINDOWEVENT_RESTORED || event.window.event == SDL_WINDOWEVENT_SHOWN)
                    pause(false);
                break;
            case SDL_APP_WILLENTERBACKGROUND:
                pause(true);
                break;
            case SDL_APP_DIDENTERFOREGROUND:
                pause(false);
                break;
        }
    Touches::Next();
    if (bool wanted = Input::Focused(); wanted != typing) {
        typing = wanted;
        wanted ? SDL_StartTextInput() : SDL_StopTextInput();
    }
}

void App::Draw() {
    device.Measure();
    const int width = device.Width(), height = device.Height();
    auto& screens = Screens::Shared();
    if (screens.width != width || screens.height != height) {
        screens.width = width, screens.height = height;
        for (Object* root : World::roots)
            for (Canvas* canvas : root->AllBelow<Canvas>()) canvas->Changed();
    }
    Camera::SetScreen(width, height);
    Canvas::PlaceAll();
    if (!draws) return;

    device.Begin();
    world.Draw(width, height);
    if (const Camera* camera = Camera::Main(); camera && camera->grey > 0) {
        if (!grey) grey.emplace();
        grey->Draw(painter, width, height, camera->grey);
    }
    painter.Begin(width, height);
    Canvas::DrawAll(painter);
    painter.End();
}
