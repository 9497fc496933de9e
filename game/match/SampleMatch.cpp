#include "engine/core/Loop.h"
#include "game/core/GameProperty.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/Simulation.h"
#include "game/records/Account.h"
#include "game/records/League.h"

/// Lets two sample clubs play as soon as the scene stands, to look at a match without a lobby.
class SampleMatch : public Component {
    void Started() override {
        const GameProperty* property = GameInfo::Property();
        Clock::scale = property ? property->baseTimeScale : 2;
        clubs.emplace();
        clubs->MakeClubs(80, 80);
        VX::Data::Account.emblem = home;
        VX::Data::League.oppInfoRegular->emblem = guest;

        IngameInfo& match = *Find<IngameInfo>();
        match.InitOpponent();
        match.InitTactics();
        PosetionManager& manager = *Find<PosetionManager>();
        manager.Init();
        manager.MakePosetionCount();
        manager.OnGameStart(0);
    }

    std::optional<Simulation> clubs;
    int home = 1, guest = 2;  // emblems

    NAMES(SampleMatch, home, guest)
};
