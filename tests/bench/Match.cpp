/*
 * Measures the rules and movements of a match alone, by stepping the loop without waiting for a
 * picture. The stage has to stand before the clubs are made and the managers are started on it.
 */
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"
#include "engine/services/Files.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/Simulation.h"
#include "tests/bench/Bench.h"

namespace {

/// Two clubs in the hall, in the middle of a possession.
struct Match {
    Object* stage = Scenes::Piece("stage", "Stage")->Build(nullptr);
    Simulation clubs;

    Match() {
        Resources::AddFolder(BUILT_ASSETS);
        clubs.MakeClubs(80, 80);
        Find<IngameInfo>()->InitOpponent();
        Find<IngameInfo>()->InitTactics();
        PosetionManager& manager = *Find<PosetionManager>();
        manager.Init();
        manager.MakePosetionCount();
        manager.OnGameStart(0);
        // Nearly seven seconds of play pass before the clock starts, so the setup and the opening
        // moments aren't measured.
        for (int i = 0; i < 400; i++) Step();
    }
    ~Match() {
        Tween::KillAll();
        World::DestroyAll();
    }
    static void Step() { Loop::Step(1 / 60.f); }
};

Budget played{"a frame of a match, without its drawing", 0.5, "ms", [] {
                  Match match;
                  // The median of about 17 seconds of play.
                  return Milliseconds(1000, Match::Step);
              }};

}  // namespace
