/*
 * Begins a new match whenever none is being played. Started sets the clock's pace, the simulation
 * and both emblems once; Frame then asks for the state of the game each time. For a new match it
 * makes the clubs, gives the match its opponent and tactics, and sets up the manager before it
 * tells him of the start.
 */
#include "engine/canvas/Screens.h"
#include "engine/core/Loop.h"
#include "game/core/GameProperty.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/Simulation.h"
#include "game/records/Account.h"
#include "game/records/League.h"

/// Lets two sample clubs play match after match, to look at them without a lobby.
class SampleMatch : public Component {
    void Started() override {
        const GameProperty* property = GameInfo::Property();
        Clock::scale = property ? property->MatchTimeScale() : 2;
        clubs.emplace();
        VX::Data::Account.emblem = home;
        VX::Data::League.oppInfoRegular->emblem = guest;
        if (property && property->useTest) Screens::Open("PlayView");
    }

    void Frame() override {
        if (GameInfo::IsPlaying()) return;
        clubs->MakeClubs(80, 80);
        IngameInfo& match = Match();
        match.InitOpponent();
        match.InitTactics();
        PosetionManager& manager = Manager();
        manager.Init();
        manager.MakePosetionCount();
        GameInfo::state = GameState::Playing;
        manager.OnGameStart(0);
        if (const GameProperty* property = GameInfo::Property(); property && property->useTest)
            manager.ToNextPosetion();  // authors don't wait for the jump ball
    }

    // Empty until Started fills it; Frame uses it without asking, so Started has to come first.
    std::optional<Simulation> clubs;
    int home = 1, guest = 2;  // emblems

    NAMES(SampleMatch, home, guest)
};
