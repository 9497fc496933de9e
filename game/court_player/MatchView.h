/// All that a match tells the screens round the court, and asks of the server. This class itself shows nothing and
/// answers at once: matches run without any screen. The play tab derives its own.
#pragma once

#include "game/court_player/PlayInfo.h"

namespace VX::Data {
struct SetPlayInfo;
}

class MatchView {
public:
    MatchView() = default;
    MatchView(const MatchView&) = delete;
    MatchView& operator=(const MatchView&) = delete;
    /// When the view in use is destroyed, the match goes on without one.
    virtual ~MatchView();

    static MatchView& Get();
    /// The match tells this view everything from now on, until another one is used.
    void Use();

    // ---- Score and time
    virtual void UpdatePoint(bool /*bUseAnimation*/, bool /*bMe*/) {}
    virtual void UpdatePosetion() {}
    virtual void ShowQuaterStart() {}
    virtual void CheckClutchTimeBtn() {}
    /// A quarter is over, and the user's men come to their bench.
    /// Returns the man whom the news name: he stands in front of the others.
    virtual const Player& OnBreak(Player& bestScorer) { return bestScorer; }
    /// The next quarter could begin. True while it has to wait, such as for the huddle; then this is asked again.
    virtual bool HoldBreak() { return false; }
    /// The user is being told something: the next attack waits until he has heard it.
    virtual bool IsAttackAwaited() const { return false; }
    /// The user still reads for so many real seconds: until then the ball is only brought up the court.
    virtual float SecondsToRead() const { return 0; }
    /// A last shot decides the match: asks the user who takes it. True while the shot waits for his answer.
    virtual bool AskWhoShoots() { return false; }
    /// One of the last possessions of a close match has begun, and lasts so many seconds of match time.
    virtual void ShowLastSeconds(float /*seconds*/) {}
    /// Until the next possession or throw, time stands still.
    virtual void StopLastSeconds() {}
    /// The match is decided. The court is still seen for a while.
    virtual void OnLastWhistle(bool /*won*/) {}
    virtual void ShowPossessionEarning(int /*dollars*/) {}

    // ---- A possession
    /// The match begins with the jump ball: nobody attacks yet.
    virtual void OnTipOff() {}
    virtual void TestUpdatePosetionText(const std::string& /*name of the play*/) {}
    virtual void OnAttack(bool /*me*/, const std::vector<Ref<Player>>& /*attackers*/) {}
    /// An attack that nobody sees is about to be settled: a measurement can tap here as a user would.
    virtual void TapUnseen() {}
    virtual void ShowPossessor(Player& /*with the ball*/, Player* /*shooter*/) {}
    /// Banners of the user's side.
    virtual void PlayerSkillProduction(Player& /*whose skill it is*/) {}
    virtual void PlayerSetPlayProduction(Player& /*shooter*/, const VX::Data::SetPlayInfo&) {}
    /// The shooter has a defender of another size, who is too slow or too small for him: see MissMatchPlayer.
    virtual void ShowMissMatch(const Player& /*defender*/, bool /*quick*/) {}
    /// False while another page or a banner covers the court.
    virtual bool IsCourtSeen() const { return true; }
    /// Says which heights of the court neither the cards nor the news cover, in parts of the screen's height. Where no
    /// display is shown, these are the usual ones.
    struct FreePart {
        float low = 0.25f, high = 0.83f;
    };
    virtual FreePart FreeOfCourt() const { return {}; }
    virtual void ShowNoticeFreeThrow() {}
    virtual void ShowNoticeDefense() {}  // is part of the next notice
    virtual void CloseNoticeDefense() {}
    /// The play-by-play line. Points are told when somebody has scored.
    enum Notice { Scored = 1, Missed, Violation, Blocked, Fouled, Charged };
    virtual void ShowNotice(Player& /*shooter*/, Notice, int /*point*/) {}
    virtual void OnGoal(Player& /*shooter*/, int /*point*/, uint64_t /*dollars, 0 for the opponent*/) {}
    /// Banners, talk bubbles and whatever else belonged to the possession go.
    virtual void OnPosetionEnd() {}

    // ---- A player's card
    virtual void UpdateCard(Player&) {}  // points, stamina, skill
    virtual void UpdateLeader() {}       // the user has chosen another one, or the game has
    virtual void ShowStaminaUse(Player&, int /*cost*/) {}
    virtual void SkillFx(Player&, bool /*on*/) {}
    virtual void ShowChangeSubPlayers(Player& /*leaving*/, Player& /*entering*/) {}
    /// Fills all cards anew, after a part of the match that wasn't shown.
    virtual void SetPlayers() {}

    // ---- Parts that aren't shown
    virtual void ShowSkipped(int /*possessions*/, int /*points of me*/, int /*of the other*/) {}
    virtual void DoneWaitForPosetionsEnd() {}
    virtual void UpdateProgress(float /*part of the jump*/) {}
    virtual void ShowBadwifi() {}
    /// Leaves the page of the jump; the match goes on when the court shows again.
    virtual void EndClutchTime(int /*income*/, std::function<void()> goOn) { goOn(); }

    // ---- Beginning and end
    /// The scene is there. A match of an earlier run may go on: then the state is Playing when this returns.
    virtual void Init() {}
    /// A match of an earlier run goes on: shows the play tab and the court, and then calls `goOn`.
    virtual void TransitionStartOnLoadPrev(std::function<void()> goOn) { goOn(); }
    virtual void OnGameEnd() {}

    // ---- The server
    /// Dollars for a possession; `goal` is 1 after a basket of the user's side.
    virtual void Income(const std::vector<int>& /*deck*/, int /*quater*/, int /*goal*/) {}
    virtual void GainClutchIncome(int /*goals*/, std::function<void(int income)> reply) { reply(0); }
};
