/*
 * Plays whole matches without drawing and checks each for three faults: no end, error lines in the
 * log, and points that don't add up. Soak builds one stage and one Simulation for all of them, and
 * seeds, listens and clears up for each match. PlayOut sets up the clubs, steps the game loop with
 * random user actions and returns the first fault it finds, or an empty text.
 */
#include "game/main/Soak.h"

#include <chrono>

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"
#include "engine/services/Random.h"
#include "game/core/Chance.h"
#include "game/court_player/Player.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/Simulation.h"

namespace {

constexpr double longest = 3000;  // seconds of game time; a match takes about a third of it

std::string PlayOut(Simulation& clubs) {
    IngameInfo& match = Match();
    PosetionManager& manager = Manager();
    clubs.MakeClubs(75, 75);
    match.InitOpponent();
    match.InitTactics();
    manager.Init();
    manager.MakePosetionCount();
    GameInfo::state = GameState::Playing;
    manager.OnGameStart(0);
    // Skills of the user's side are then left to the random taps in the loop.
    match.me.bAutoSkill = false;

    const double begin = Clock::now;
    while (!GameInfo::IsGameOver() && Clock::now < begin + longest) {
        Loop::Step(1 / 30.f);
        Player& man = *RandomPick(match.me.players);  // a user taps at any moment
        if (kuUtil::RandomResult_0_1(0.02f)) man.condition.UseSkill();
        if (kuUtil::RandomResult_0_1(0.01f)) manager.Send(man);
        if (kuUtil::RandomResult_0_1(0.01f)) manager.Ask(man);
    }
    // The loop also ends when time runs out, so the state is asked again to tell the two apart.
    if (!GameInfo::IsGameOver())
        return Log::Line("hangs in quarter ", IngameInfo::quater, ", possession ", IngameInfo::posetion);
    // The points of all players of a side must come to the side's own score.
    for (const PlayInfo* side : {&match.me, &match.other}) {
        int points = 0;
        for (const Ref<Player>& player : side->GetPlayers()) points += player->instantRecord().PTS;
        if (points != side->point) return Log::Line("the box score says ", points, ", the score ", side->point);
    }
    return {};
}

}  // namespace

bool Soak(int matches, uint64_t seed) {
    Object* stage = Scenes::Build("stage", "Stage");
    Simulation clubs;
    Clock::scale = 2;
    int faults = 0;
    // The seed printed is that of the single match: with --seed 7, match 3 ran on 10, and --soak 1
    // --seed 10 starts from it. One match can add several faults.
    const auto complain = [&](int match, std::string_view what) {
        faults++;
        std::printf("match %d (--soak 1 --seed %s): %.*s\n", match, std::to_string(seed + uint64_t(match)).c_str(),
                    int(what.size()), what.data());
    };
    const auto begin = std::chrono::steady_clock::now();
    for (int match = 0; match < matches; match++) {
        // Seeded anew each time, so a match doesn't depend on how many numbers those before it
        // drew.
        Random::Seed(seed + uint64_t(match));
        Log::Listen([&](std::string_view line) {
            if (line.starts_with("error")) complain(match, line);
        });
        if (const std::string fault = PlayOut(clubs); !fault.empty()) complain(match, fault);
        // The listener holds references to this round's variables, so it has to go before the
        // round ends.
        Log::Listen({});
        // Otherwise tweens left from this match would run on into the next.
        Tween::KillAll();
    }
    stage->DestroyNow();
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - begin;
    std::printf("%d matches, %d faults, %.2f s a match\n", matches, faults, passed.count() / matches);
    return faults == 0;
}
