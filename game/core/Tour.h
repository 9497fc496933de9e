/// The tour that leads a new player round, as all other screens know it: they ask whether it is on, and tell what has
/// happened. TutorialController listens, and decides whether Mira has something to say about it.
#pragma once

#include "game/core/Stored.h"

class Tour {
public:
    /// The first evening lasts from the founding of the club to Mira's goodbye, after the result of its first match.
    static bool IsFirstEvening() { return bTutorial; }
    /// The first evening has begun, but Mira hasn't come yet: the new club is celebrated first.
    static bool IsAhead() { return bTutorial && lesson < 0; }
    /// Mira leads the user. Meanwhile other screens don't open anything by themselves, and the back key does nothing.
    static bool IsOn() { return bTutorial || running; }

    enum Event {
        // Pages that Mira explains when they are opened for the first time. If that happens during a match, she waits
        // for the next visit.
        SetPlaysOpened,
        PlayOrderOpened,
        TacticsOpened,
        SpecialGamesOpened,
        ChipShopOpened,  // for the second time
        MatchAhead,      // the page before a match is shown
        // Other events
        StarterUnfit,  // the team's page shows a starter who is tired or injured
        LeagueMissionsOffered,
        AttackBegins,   // of either side
        LastShotAhead,  // of the first match
        SkillPlayed,
        StarterReplaced,
    };
    /// `then` is called when Mira has explained the event, or at once if there is nothing to explain.
    static void Tell(Event event, std::function<void()> then = {}) {
        if (listener)
            listener(event, std::move(then));
        else if (then)
            then();
    }

    // ---- What the tour itself keeps here
    static inline std::function<void(Event event, std::function<void()> then)> listener;
    static inline bool running = false;                              // a part of it is shown
    static inline bool holdsMatch = false;                           // the match waits for the user
    static inline bool holdsAttack = false;                          // the next attack waits until Mira has spoken
    static inline float reading = 0;                                 // seconds it takes to read the rest of her words
    static inline Stored<bool> bTutorial{"TUTORIAL"};                // the first evening isn't over
    static inline Stored<bool> bFirstMatch{"TUTORIAL_GAME_RESULT"};  // the first match isn't over
    static inline Stored<int> lesson{"TUTORIAL_LESSON", -1};         // steps done until the first match is over
    static inline Stored<int> owedGems{"TUTORIAL_GEMS"};             // in the account already; Mira will hand them over
};

/// What Mira is still to explain about preparing a match. Until then the match's news don't mention it.
namespace ToCome {
inline Stored<bool> setPlays{"bSETPLAYTUTO"}, playOrder{"bOPTIONTUTO"}, tactics{"bTACTICSTUTO"};
}  // namespace ToCome
