/// The dunk shot. Each tap throws the ball up a little, gravity takes it down, and the hall comes towards it: posts to
/// fly round, coins to gather, and a basket at the end. A ball that drops into it from above earns more.
///
/// The course lies below this object, which scrolls. Its pieces stand in `assets/scenes/dunk-pieces.xml`.
#pragma once

#include "game/minigames/DunkShotActors.h"
#include "game/minigames/DunkShotUI.h"
#include "game/minigames/StageRun.h"

class DunkShotManager : public Component {
public:
    enum class EDunkShotGameState { None, Play, GameOver };
    EDunkShotGameState CurrentState = EDunkShotGameState::None;

    // ---- The run, from its beginning to its end
    void StartRun();
    void GetCoin(int amount);
    /// Reaching the basket is worth at least one star.
    void GameOver(bool IsWin);
    void Leave() { run.AskToLeave(); }

    /// The ball has passed something by a hand's breadth.
    void NearMiss();

    bool IsRunning() const { return CurrentState == EDunkShotGameState::Play; }

    Ref<DunkShotBall> ball;
    Ref<DunkshotRim> BasketObject;
    int Coin = 0;
    GoldRow row;
    StageRun run{*this};

private:
    void Started() override;
    void Frame() override;
    void Destroyed() override { Tween::KillOf(this); }
    void SettingStage();

    float objectMoveSpeed = 3;         // units in a real second
    float offsetAdd = 0.5f;            // from the ball to the first piece, which is in sight from the start
    glm::vec2 goalbasketPos{5, 4.5f};  // how far behind the last thing the basket stands, and how high
    float stretchLength = 50;          // of the hall

    Ref<Object> eye;
    std::vector<Ref<Object>> stretches;  // of the hall, which overtake each other
    size_t stretchesPassed = 0;

    NAMES(DunkShotManager, ball, objectMoveSpeed, offsetAdd, goalbasketPos, stretchLength, eye, stretches)
};
