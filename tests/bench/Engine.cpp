/*
 * Measures two costs of the engine without the game's rules: one tick of many tweens, and a drawn
 * frame of a busy court. Both set up their world and let it settle outside the clock, then take
 * the median of repeated steps.
 */
#include "engine/app/App.h"
#include "engine/canvas/Canvas.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"
#include "tests/bench/Bench.h"
#include "tests/engine/world/Squad.h"

namespace {

void Clear() {
    Tween::KillAll();
    World::DestroyAll();
}

Budget tweens{"10,000 running tweens, one tick", 0.3, "ms", [] {
                  Clear();
                  for (int i = 0; i < 10000; i++) {
                      Object* object = Object::Create("dot");
                      Play(MoveTo(object, {1, 2, 3}, 1000));
                  }
                  // The first ticks stay out of the measurement. All 103 together advance the loop
                  // by 1.03, far less than the 1000 given to each tween, so none ends early.
                  for (int i = 0; i < 3; i++) Loop::Step(0.01f);
                  double cost = Milliseconds(100, [] { Loop::Step(0.01f); });
                  Clear();
                  return cost;
              }};

/// Ten men on the court below a display of 458 elements.
struct Match {
    // Declared before the squad, so the app is made first and goes last. The destructor's Clear
    // runs while both still exist.
    App app;
    Squad squad{"shot"};

    Match() : app({"bench", 720, 1280, false, "EN", BUILT_ASSETS}) {
        Scenes::Piece("arena", "Hall")->Build(nullptr);
        Object* eye = Object::Create("Camera");
        eye->SetPosition({16.5f, 15, -24});
        eye->SetRotation(glm::quat(glm::radians(glm::vec3(27.5f, 0, 0))));
        eye->Add<Camera>()->main = true;
        Screens::Open("PanelIngame");
        for (int i = 0; i < 20; i++) Step();
    }
    void Step() {
        squad.Move(1 / 60.f);
        DrawFrame();
    }
    ~Match() { Clear(); }
};

Budget frame{"a frame with ten players and a full display, 720 x 1280, drawn by Mesa", 12, "ms", [] {
                 Match match;
                 return Milliseconds(60, [&] { match.Step(); });
             }};

}  // namespace
