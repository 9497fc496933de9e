/// Leads from one state of the game to the next: a match is prepared with its scene, begins, and ends once.
#pragma once

#include "engine/core/Object.h"

/// One stands in each scene with a court.
class GameController : public Component {
public:
    /// Is called for each new scene: only the first finger counts, and all tweens of the scene before end.
    static void InitDefaultSetting();

    static void OnGameStart();
    static void OnGameEnd();
    /// Begins with the title scene again.
    static void OnRestart();

    // ---- The stage game
    void OnSuccess();
    void OnDead();

private:
    void Created() override;
    void Started() override;
    int CreationPriority() const override { return -100; }

    NAMES(GameController, OnSuccess, OnDead)
};
