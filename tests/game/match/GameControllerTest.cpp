/*
 * Opens the match scene with bare objects and checks what stays visible, and that a match ends
 * once. The fixture is its own view: the controller calls back into Init, where resumes decides
 * whether a match goes on. The destructor removes both objects and sets the static state to Ready,
 * so no test inherits a running match.
 */
#include "game/match/GameController.h"

#include "game/core/StageManager.h"
#include "tests/game/court_player/Gym.h"

namespace {

struct SceneStart : Gym, MatchView {
    SceneStart() {
        Use();
        court = Object::Create("Scenery");
        stage = Object::Create("StageManager");
        stage->Add<StageManager>()->stageObject = court;
    }
    ~SceneStart() override {
        court->DestroyNow();
        stage->DestroyNow();
        GameInfo::state = GameState::Ready;
    }
    void Init() override {
        if (resumes) GameController::OnGameStart();
    }
    void OnGameEnd() override { ends++; }

    Ref<Object> court, stage;
    bool resumes = false;
    int ends = 0;
};

}  // namespace

TEST_F(SceneStart, TheCourtIsSeenOnlyWhenAMatchGoesOn) {
    for (bool goesOn : {true, false}) {
        resumes = goesOn;
        bool left = false;
        // Queued before the controller exists: it would run during the 0.1 seconds below unless
        // the new scene drops it.
        After(0, [&] { left = true; });
        Object* scene = Object::Create("GameController");
        scene->Add<GameController>();
        Run(0.1f);
        EXPECT_FALSE(left) << "nothing is left of what moved before";
        EXPECT_EQ(GameInfo::IsPlaying(), goesOn);
        EXPECT_EQ(court->Active(), goesOn);
        for (const PlayInfo* side : {&info.me, &info.other}) {
            ASSERT_FALSE(side->GetPlayers().empty());
            for (auto& player : side->GetPlayers()) EXPECT_FALSE(!goesOn && player->object().Active());
        }
        scene->DestroyNow();
    }
}

TEST_F(SceneStart, AMatchEndsOnce) {
    GameController::OnGameStart();
    const int before = UserInfo::PlayCount;
    GameController::OnGameEnd();
    // The second end must change nothing: ends stays 1 and PlayCount rises by one.
    GameController::OnGameEnd();
    EXPECT_TRUE(GameInfo::IsGameOver());
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(UserInfo::PlayCount, before + 1);
}
