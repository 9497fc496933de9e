/// The stage that is being played, known to the lobby and to the games in scenes of their own. Paces the adverts
/// between stages.
#pragma once

#include "engine/Common.h"

struct PageMiniGameAdSO {
    int CurrentStage = 0;
    int MiniGameType = 0;                   // a VX::Data::MinigameRenewalGameType
    bool IsClear = false;                   // the stage had a star before this try
    std::function<void()> OnRetryMiniGame;  // begins it anew

    /// Every third result shows an advert, of the early stages only those that were won. `callback` comes
    /// when the advert has closed, or at once.
    void Interstitial(int totalStar, std::function<void()> callback = {}) const;
    /// Begins the count anew, after an advert that the user has chosen to watch.
    static void ForgetInterstitials();
};

inline PageMiniGameAdSO pageMiniGameAdSO;
