/// What is remembered of a small stage game. The framework's screens in `game/developer` show it; Rimward has none.
#pragma once

#include "engine/core/Object.h"
#include "game/core/Stored.h"

enum class GameResult { Win, Lose, None };

class StageGame {
public:
    using Counter = Stored<int>;
    using Flag = Stored<bool>;

    static inline Counter StageNumber{"StageNumber", 1}, WinCount{"WinCount"}, Level{"Level", 1}, Tier{"Tier", 1};
    static inline Counter Score{"Score"}, BestScore{"BestScore"}, ReviveLife{"ReviveLife"};
    static inline Counter Trophy{"Trophy"}, GainTrophy{"GainTrophy"}, GainCoin{"GainCoin"};
    static inline Counter TournamentPlayerCount{"TournamentPlayerCount", 32};
    static inline Flag UseVibrate{"UseVibrate", true}, UseSound{"UseSound", true};
    /// What a new player has comes from the tuning values.
    static Counter Dollar();
    static Counter Gold();
    static bool IsFinal() { return WinCount == 4; }

    // These start afresh with the scene.
    static inline bool NewBest = false, IsTutorial = false;
    static inline int tutoStep = 0, Reward = 0, RewardBonus = 0;
    static void BeginScene();

    static inline GameResult PrevGameResult = GameResult::None;
    static void Init();
    static void IncreaseScore(int score) { Score += score; }
    static void UpdateBestScore();

    /// The stack of open questions. ClosePopup answers the front one with "no"; false when there is none.
    static void AddPopup(Component* question);
    static bool ClosePopup();
};
