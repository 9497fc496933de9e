/// Both sides of the match that is on or comes next, and where it stands.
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
    /// Takes the next match's opponent from the records, and makes both sides.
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
    /// What is added to the odds of the rivals' ordinary shots, which the user can stop: the more skills he calls, the
    /// more of them fall.
    float TheirAnswer() const;
    void CalculateDefenseBonus();
    /// This is the club's first match, which has rules of its own. The score stays close up to the last shot, which is
    /// the user's. Each attack ends in a shot, and the user can say who takes it or who stops it. His men's skills get
    /// ready one after the other, and each break gives the men all their strength. The rivals call skills only when
    /// they are clearly behind.
    static bool IsFirst();
    /// All substitutes go back to the bench, and the starters come on again.
    static void StartersBack(PlayInfo& side);

    // ---- Where it stands
    /// How many points the user's side is ahead.
    int Lead() const { return me.point - other.point; }
    /// Quarters without overtime.
    static int MaxQuater();
    /// What is left of that quarter in both sides' plans.
    int PlannedIn(int quater) const;
    /// Possessions of the match after the present one. They matter only at its end: before the last quarter they are
    /// just many.
    static int PlaysLeft();
    /// The match ends with this possession, unless both sides are level. The last possession is always the user's.
    static bool IsLast() { return PlaysLeft() <= 0; }
    /// The last minute of the match has begun.
    static bool EndsSoon() { return PlaysLeft() < 8; }
    /// A break gives nearly everybody his strength back, so shortly before one a boost is wasted.
    static bool IsBreakNear() { return totalPosetion - posetion < 7; }
    /// Of each quarter, arena and street show only the last possessions.
    static bool ShowsOnlyEnds();
    /// The last minute of any quarter. In each attack of the rivals the user can then send somebody: they call nobody,
    /// no foul stops them, and his men give all that they have left. Arena and street show little else of each quarter,
    /// so there it is only the last minute of the match.
    static bool IsLastMinute() { return EndsSoon() || (IsBreakNear() && !ShowsOnlyEnds()); }
    /// At most `lastPlays` possessions are left to play in the match, and neither side is more than `points` ahead.
    bool IsClose(int lastPlays, int points) const { return PlaysLeft() < lastPlays && std::abs(Lead()) <= points; }
    /// The last possessions can still turn the match.
    bool IsThriller() const { return IsClose(6, 6); }
    /// The last possessions have a clock, unless one side is clearly ahead.
    bool IsTimed() const { return IsClose(4, 6); }
    /// Is asked after the last possession of a quarter.
    bool IsDecided() const { return quater >= MaxQuater() && Lead() != 0; }
    /// Is called after each basket. `picked`: the scorer was the user's choice.
    void NoteLead(const Player& scorer, int point, bool picked);

    PlayInfo me{true}, other;
    bool isWin = false;
    int lastCall = 0;  // the last quarter in which the rivals have called a skill
    struct {
        Ref<Player> man;
        int mine = 0, theirs = 0, quater = 0;
        bool picked = false;
    } ahead;  // the basket since which the user's side has led all the time

    static inline int quater = 1;                        // above the last one it is overtime
    static inline int posetion = 0, totalPosetion = 15;  // of the quarter, both sides' together

private:
    void Created() override { InitData(); }
    /// Puts both sides into the present colours, without new bodies.
    void Redress();
    void ChooseDress();
    void InitOtherTeam();
    /// Whether the rivals call a man in their next attack. Nobody can stop him, but the user can answer: they only do
    /// so while one of his own men is ready to be called, at most once a quarter, and not in its last minute. Nor do
    /// they call more than one man more than he does, or who only watches would hardly ever win.
    bool WillOthersCall() const;
    /// Between two possessions, the next skill of each side gets nearer to being ready.
    void ChargeSkills(bool theyAttack);
    void SetUp(PlayInfo& side, const std::vector<int>& main, const std::vector<int>& sub);

    NAMES(IngameInfo)
};

/// Works only in scenes that have one: elsewhere this fails, and `Find` tells that there is none.
inline IngameInfo& Match() { return *Ref(Find<IngameInfo>()); }

struct UserInfo {
    // Matches of this league day. Those of the playoffs are counted afresh in each round, too.
    static inline Daily<int> PlayCount{"PlayCount"};
    static inline Daily<int> regularWin{"regularWin"}, regularLose{"regularLose"};
    static inline Daily<int> playoffWin{"playoffWin"}, playoffLose{"playoffLose"};
    static inline Daily<int> pickupWin{"pickupWin"}, pickupLose{"pickupLose"};
};
