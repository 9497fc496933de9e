/// A scene that a test plays like a person: show, press, wait, read. Nothing is drawn.
#pragma once

#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/Screens.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Touches.h"
#include "engine/core/Tween.h"
#include "engine/services/Files.h"
#include "engine/world/Particles.h"
#include "game/core/ObjectManager.h"
#include "tests/TemporaryFolder.h"

// SetUp fills the shared screen state and TearDown empties it again, so a derived fixture has to
// call both. A test that provokes a log line on purpose must clear complaints before it ends.
class Played : public testing::Test {
protected:
    void SetUp() override {
        PlayerFiles::SetFolder(folder);
        Log::Listen([this](std::string_view line) { complaints += std::string(line) + "\n"; });
        auto& shared = Screens::Shared();
        shared.kit = std::make_unique<Kit>(Read);
        shared.type = std::make_unique<Typesetter>("EN");
        // Each key serves as its own text, so no language table is needed.
        shared.words = [](const std::string& key) { return key; };
        shared.width = 1080, shared.height = 1920;
        // Scene paths begin below assets, while those of the kit begin at the source folder.
        Scenes::SetReader([](const std::string& path) { return Read("assets/" + path); });
        Particles();  // effects name it; only classes that somebody uses are in this program
        Scenes::Define("Gallery", [] {
            Object::Create("ObjectManager")->Add<ObjectManager>();
            Screens::Open("Gallery");
        });
    }
    void TearDown() override {
        // Tweens go first, then the objects, then the shared state, so that nothing outlives what
        // it works on. The listener holds this fixture and has to be removed before it is
        // destroyed.
        Tween::KillAll();
        World::DestroyAll();
        Screens::Shared() = {};
        Clock::scale = 1;
        Log::Listen({});
        EXPECT_EQ(complaints, "");
    }

    void Show(const std::string& scene) {
        Scenes::Load(scene);
        Wait(0.1f);
    }
    /// Lets real seconds pass, in frames of a sixtieth.
    static void Wait(double seconds) {
        // Time is rounded to whole frames: 0.1 seconds are 6 frames, and less than half a frame
        // runs none.
        for (int frames = int(std::lround(seconds * 60)); frames > 0; frames--) {
            // Touches come before the step, so the game reacts in the same frame; placing comes
            // last, so Press finds controls where the step has left them.
            Touches::Next();
            TouchControls();
            Loop::Step(1 / 60.f);
            Canvas::PlaceAll();
        }
    }
    static void Press(const Component& control) {
        // Held for two frames, then one more frame lets the release arrive.
        Touches::Down(0, control.Get<Element>()->Middle());
        Wait(1 / 30.0);
        Touches::Up(0);
        Wait(1 / 60.0);
    }
    /// The control that calls this operation, with this argument if it has one.
    static void Press(const std::string& operation, const std::string& argument = {}) {
        // The first match is pressed. When an argument is given, calls of that operation must hold
        // a string, since std::get throws on anything else.
        for (Object* root : World::roots)
            for (Control* control : root->AllBelow<Control>(false))
                for (auto& call : control->press)
                    if (call.operation->name == operation &&
                        (argument.empty() || std::get<std::string>(call.argument) == argument))
                        return Press(*control);
        FAIL() << "nothing to press for " << operation << " " << argument;
    }

    // Gives nothing when the file can't be opened, and otherwise its bytes unchanged.
    static std::optional<std::string> Read(const std::string& path) {
        std::ifstream file(SOURCE_DIR "/" + path, std::ios::binary);
        if (!file) return {};
        return std::string(std::istreambuf_iterator<char>(file), {});
    }

    std::string complaints;
    const TemporaryFolder folder;
};
