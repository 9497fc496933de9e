/// Passes on what the match tells to the tab's display, the marks over the court and the lobby's counters, and asks the
/// server for the income.
#pragma once

#include "game/court_player/MatchView.h"

// Forward declarations are enough, as this header names both classes by reference only; whoever
// calls into them includes their own headers.
class PanelIngame;
class PlayPage;

// Everything public but the constructor overrides a method of MatchView, so a signature changed
// there has to change here too, or `override` stops the build.
class CourtView : public MatchView {
public:
    // The tab is held by reference: it is not owned, can't be exchanged later and has to outlive
    // this view.
    explicit CourtView(PlayPage& tab) : tab(tab) {}

    void UpdatePoint(bool bUseAnimation, bool bMe) override;
    void UpdatePosetion() override;
    const Player& OnBreak(Player& best) override;
    bool HoldBreak() override;
    bool IsAttackAwaited() const override;
    float SecondsToRead() const override;
    bool AskWhoShoots() override;
    void ShowQuaterStart() override;
    void CheckClutchTimeBtn() override;
    void ShowLastSeconds(float seconds) override;
    void StopLastSeconds() override;
    void OnLastWhistle(bool won) override;
    void ShowPossessionEarning(int dollars) override;

    void OnTipOff() override;
    void TestUpdatePosetionText(const std::string& name) override;
    void OnAttack(bool me, const std::vector<Ref<Player>>& attackers) override;
    // A pointer lets the caller name no shooter, so expect null there; `player` as a reference has
    // to exist.
    void ShowPossessor(Player& player, Player* shooter) override;
    void ShowMissMatch(const Player& defender, bool quick) override;
    void PlayerSkillProduction(Player& player) override;
    void PlayerSetPlayProduction(Player& shooter, const VX::Data::SetPlayInfo& play) override;
    bool IsCourtSeen() const override;
    FreePart FreeOfCourt() const override;
    void ShowNoticeFreeThrow() override;
    void ShowNoticeDefense() override;
    void CloseNoticeDefense() override;
    void ShowNotice(Player& shooter, Notice notice, int point) override;
    void OnGoal(Player& shooter, int point, uint64_t dollars) override;
    void OnPosetionEnd() override;

    void UpdateCard(Player& player) override;
    void UpdateLeader() override;
    void ShowStaminaUse(Player& player, int cost) override;
    void SkillFx(Player& player, bool on) override;
    void ShowChangeSubPlayers(Player& leaving, Player& entering) override;
    void SetPlayers() override;

    void ShowSkipped(int possessions, int me, int other) override;
    void DoneWaitForPosetionsEnd() override;
    void UpdateProgress(float part) override;
    void ShowBadwifi() override;
    // Taken by value, so that the function can be kept and called after this call has returned.
    void EndClutchTime(int income, std::function<void()> goOn) override;

    void Init() override;
    void TransitionStartOnLoadPrev(std::function<void()> goOn) override;
    void OnGameEnd() override;

    void Income(const std::vector<int>& deck, int quater, int goal) override;
    void GainClutchIncome(int goals, std::function<void(int income)> reply) override;

private:
    // Const, yet it hands out a display that can be changed, because the constness of the view
    // does not reach what it refers to. So const questions such as IsCourtSeen can use it as well.
    PanelIngame& Display() const;

    PlayPage& tab;
    double basketTold = 0;  // until then the income of a basket matters more than that of a possession
};
