/// The tour that leads a new player round, as all other screens know it: they ask whether it is on, and tell what has
/// happened. TutorialController listens, and decides whether Mira has something to say about it.
#pragma once

#include "game/core/Stored.h"

class Tour {
public:
    /// The first evening lasts from the founding of the club to Mira's goodbye, after the result of its first match.
    static bool IsFirstEvening() { return bTutorial; }
    /// The first evening has come, but not Mira: first the new club is celebrated.
    static bool IsAhead() { return bTutorial && lesson < 0; }
    /// She leads him. Other screens keep for later what they would open by themselves, and the back key does nothing.
    static bool IsOn() { return bTutorial || running; }

    enum Event {
        // Pages that she explains when they are opened for the first time; during a match it waits for the next visit.
        SetPlaysOpened,
        PlayOrderOpened,
        TacticsOpened,
        SpecialGamesOpened,
        ChipShopOpened,  // for the second time
        MatchAhead,      // the page before it is shown
        // Whatever else happens
        StarterUnfit,  // the team's page shows one who is tired or injured
        LeagueMissionsOffered,
        AttackBegins,   // of either side
        LastShotAhead,  // of the first match
        SkillPlayed,
        StarterReplaced,
    };
    /// `then` follows when she has explained it; at once if there is nothing to explain.
    static void Tell(Event event, std::function<void()> then = {}) {
        if (listener)
            listener(event, std::move(then));
        else if (then)
            then();
    }

    // ---- What the tour itself keeps here
    static inline std::function<void(Event event, std::function<void()> then)> listener;
    static inline bool running = false;                              // a part of it is shown
    static inline bool holdsMatch = false;                           // it waits for him
    static inline bool holdsAttack = false;                          // the next one, while she speaks before it
    static inline float reading = 0;                                 // seconds that he needs for the rest of her words
    static inline Stored<bool> bTutorial{"TUTORIAL"};                // the first evening isn't over
    static inline Stored<bool> bFirstMatch{"TUTORIAL_GAME_RESULT"};  // nor is the first match
    static inline Stored<int> lesson{"TUTORIAL_LESSON", -1};         // how far he has come on the way to it, and in it
    static inline Stored<int> owedGems{"TUTORIAL_GEMS"};             // the club has them, and Mira will hand them over
};

/// What Mira is still to explain about preparing a match. Until then the match's news don't mention it.
namespace ToCome {
inline Stored<bool> setPlays{"bSETPLAYTUTO"}, playOrder{"bOPTIONTUTO"}, tactics{"bTACTICSTUTO"};
}  // namespace ToCome
