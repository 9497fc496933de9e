/// The match that is on, or comes next: both sides and where it stands.
#pragma once

#include "engine/core/Loop.h"
#include "game/core/GameInfo.h"
#include "game/core/Stored.h"
#include "game/court_player/PlayInfo.h"

namespace VX::Data {
struct LeagueOpponentInfo;
}

/// One stands in each scene that knows matches. `Match()` reaches it.
class IngameInfo : public Component {
public:
    // ---- Before a match
    /// Counts afresh when another league day has begun.
    void InitData();
    /// Whom the next match of that kind is against.
    static std::shared_ptr<VX::Data::LeagueOpponentInfo> OpponentIn(int gameType);
    /// Takes him as the opponent, and makes both sides.
    void InitOpponent();
    /// Makes both sides from the line-up and the opponent. While a match is on, only names and dress change.
    void InitPlayers();
    void InitTactics();
    void UpdateUserTactics();
    /// One player, with the training that he has had in his club.
    void InitPlayer(PlayInfo& side, Player& player, int id);

    // ---- During it
    /// From the beginning.
    void InitInfo();
    void OnQuaterBegin();
    void OnNextPosetion();
    /// They call half as many skills as a user who calls all of his, since he can do nothing about them, and still some
    /// when he calls none: then he can win, but hardly. Better clubs call more and weaker ones fewer, or it would
    /// matter little who is better.
    bool MayOthersCall() const;
    /// For the rest, more of their ordinary shots fall the more skills he calls: from 0 to 1. Those he can stop.
    float TheirAnswer() const;
    void CalculateDefenseBonus();
    /// It is the club's first one, which has rules of its own. Up to its last shot, which is the user's, it stays
    /// close. Each attack ends in a shot, and he can say who takes it or who stops it. His men get ready one after the
    /// other, and each break gives them all their strength. The rivals call no skills.
    static bool IsFirst();
    /// Whoever has come on for a starter goes back to the bench.
    static void StartersBack(PlayInfo& side);

    /// How many points the user's side is ahead.
    int Lead() const { return me.point - other.point; }

    PlayInfo me{true}, other;
    bool isWin = false;
    bool haveCalled = false;  // the others, for their last attack

    static inline int quater = 1;                        // above the last one it is overtime
    static inline int posetion = 0, totalPosetion = 15;  // of the quarter, both sides' together

private:
    void Created() override { InitData(); }
    /// Puts them into the present colours, without new bodies.
    void Redress();
    void ChooseDress();
    void InitOtherTeam();
    void SetUp(PlayInfo& side, const std::vector<int>& main, const std::vector<int>& sub);

    NAMES(IngameInfo)
};

/// Works only in those scenes: elsewhere this fails, and `Find` tells that there is none.
inline IngameInfo& Match() { return *Ref(Find<IngameInfo>()); }

struct UserInfo {
    // Matches of this league day. Those of the playoffs are counted afresh in each round, too.
    static inline Daily<int> PlayCount{"PlayCount"};
    static inline Daily<int> regularWin{"regularWin"}, regularLose{"regularLose"};
    static inline Daily<int> playoffWin{"playoffWin"}, playoffLose{"playoffLose"};
    static inline Daily<int> pickupWin{"pickupWin"}, pickupLose{"pickupLose"};
};
