/*
 * Turns the events of a match into what the user sees and hears, handing them to the display of
 * the court, to the labels and pages of the hub, or to the tab it was made for. Many methods only
 * pass a call on; the others join several receivers or leave an effect out when nobody could see
 * it. Money runs through several paths: earnings of a possession or of clutch time raise the coin
 * counter's target here, while Income refreshes the counter after the server's answer.
 */
#include "game/match_screens/CourtView.h"

#include "engine/world/Camera.h"
#include "game/api/League.h"
#include "game/core/ObjectManager.h"
#include "game/core/PageBase.h"
#include "game/core/PopUpController.h"
#include "game/core/Rewards.h"
#include "game/core/Transition.h"
#include "game/core/UIGood.h"
#include "game/court_player/Player.h"
#include "game/lobby/GameSoundController.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/Character_Base.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/CourtLabels.h"
#include "game/match_screens/MatchTexts.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Reward.h"

namespace {
// Needs a living hub, as nothing is tested here.
MainUIManager& Hub() { return *Find<MainUIManager>(); }
}  // namespace

PanelIngame& CourtView::Display() const { return *tab.panelIngame.Get(); }

// ---------------------------------------------------------------- Score and time

void CourtView::UpdatePoint(bool bUseAnimation, bool bMe) { Display().UpdatePoint(bUseAnimation, bMe); }
void CourtView::UpdatePosetion() { Display().UpdatePosetion(); }
void CourtView::ShowQuaterStart() {
    Display().ShowQuaterStart();
    // Only in the first quarter: switched on at every quarter, the button would come back after
    // clutch time has been used. The call also resets the flag for the tip.
    if (IngameInfo::quater == 1) tab.ClutchTimeBtn(true);
}
void CourtView::CheckClutchTimeBtn() { tab.CheckClutchTimeBtn(); }

void CourtView::ShowPossessionEarning(int dollars) {
    // A negative amount would turn into a huge one in the conversion to uint64_t below.
    if (dollars <= 0) return;
    Hub().IncreaseTargetCoin(uint64_t(dollars));
    Display().ShowPossessionEarning(uint64_t(dollars));
}

// ---------------------------------------------------------------- A possession

void CourtView::OnTipOff() {
    Display().ShowBallSide({});
    // Empties the name over the last holder, so that it doesn't hang there until somebody has the
    // ball again.
    Hub().shotPlayerName->Follow(nullptr);
}

void CourtView::TestUpdatePosetionText(const std::string& name) { Display().TestUpdatePosetionText(name); }

void CourtView::OnAttack(bool me, const std::vector<Ref<Player>>& attackers) {
    Display().ShowBallSide(me);
    Hub().dialogueBox->Speak(me, attackers);
}

void CourtView::ShowPossessor(Player& player, Player* shooter) {
    Hub().shotPlayerName->Follow(&player);
    // The shooter may be another man than the one named above, or null. ShowMissMatch later
    // ignores its own argument and depends on what the display was told here.
    Display().SetMissMatch(shooter);
}
void CourtView::ShowMissMatch(Player&) { Display().ShowMissMatch(); }

void CourtView::SelectTalkers(Player& first, Player& second) {
    Hub().myTeamListFirst->Follow(&first);
    Hub().myTeamListSecond->Follow(&second);
}

void CourtView::PlayerSkillProduction(Player& player) { Display().ShowSkill(player); }
void CourtView::PlayerSetPlayProduction(Player& shooter, const VX::Data::SetPlayInfo& play) {
    Display().ShowSetPlay(shooter, play);
}

bool CourtView::IsCourtSeen() const {
    // Each of these can cover the court by itself: the display's own panels, a page in front, the
    // clutch time page, and what the tab opens with IsMoreOpen.
    return Display().IsCourtFree() && !PageBase::Front() && !Hub().clutchTimePage.place->OwnActive() &&
           !tab.IsMoreOpen();
}

void CourtView::ShowNoticeDefense() { Display().ShowNoticeDefense(); }
void CourtView::CloseNoticeDefense() { Display().CloseNoticeDefense(); }
void CourtView::ShowNotice(Player& shooter, int type, int point) { Display().ShowNotice(shooter, type, point); }

// Shows a goal in up to three steps: the points at the hoop, money rising from the scoring team,
// and a second later the sum beside the coin counter. The first two need a visible display;
// without dollars only the first remains.
void CourtView::OnGoal(Player& shooter, int point, uint64_t dollars) {
    const bool seen = Display().object().Active();
    Object* hoop = Find<PosetionManager>()->GetTargetHoop();
    if (seen && hoop) Display().ShowScore(point, *hoop);
    if (dollars == 0) return;
    if (const Camera* camera = Camera::Main(); seen && camera && !PopUpController::IsAnyOpen()) {
        // Rewards::sky is shared, so it is borrowed just for the calls in this loop. An early
        // return before it is put back would leave later rewards using this display's object.
        const Ref<Object> usual = std::exchange(Rewards::sky, Display().earned);
        for (const Ref<Player>& man : shooter.playInfo->players) {
            const glm::vec2 head = camera->ToScreen(man->character->NamePosition->WorldPosition());
            // The count is 1 for each man, whatever the goal brought; the real sum appears only in
            // the text below.
            Hub().AnimationGet(VX::Data::RewardType::Dollar, head, 1, {}, true, false);
        }
        Rewards::sky = usual;
    }
    AfterReal(1, [hub = Ref(&Hub()), dollars] {
        // Much can change in that second: the hub may be gone, the match over or the draft scene
        // open, and then the sum is dropped.
        if (!hub || !GameInfo::IsPlaying() || (hub->draftScene && hub->draftScene->Active())) return;
        Object* menu = &hub->panelTopMenu->object();
        const glm::vec3 counter(hub->coin.text->Middle(), 0);
        // Both offsets follow the layout: `below` grows with the counter's scale, and `aside` is
        // 0.7 of its distance from the menu's middle. A counter at 1500 with the middle at 1000
        // gives 350; one on the left gives a negative value.
        const float below = -70 * hub->coin.text->object().WorldScale().y,
                    aside = 0.7f * (counter.x - menu->Get<Element>()->Middle().x);  // of the quarter in the middle
        UIGood::ShowText("+" + GameInfo::NumberToUnitString(dollars, 2), counter, {aside, below, 0}, menu);
        hub->ShowCoinBoxFlash();
    });
}

void CourtView::OnPosetionEnd() {
    Display().HideBanners();
    // ShowStaminaUse hangs the costs under `drops`; those still to be seen are switched off here,
    // not destroyed, so that none reaches into the next possession.
    for (Object* cost : Display().drops->Children()) cost->SetActive(false);
    Hub().dialogueBox->Hush();
}

// ---------------------------------------------------------------- Cards

void CourtView::UpdateCard(Player& player) {
    PlayerThum* card = Display().CardOf(player);
    // Not everybody on the court needs to have a card; for a player without one there is nothing
    // to update.
    if (!card) return;
    card->UpdatePoint();
    card->UpdateStamina();
    card->UpdateSkill();
}

void CourtView::ShowStaminaUse(Player& player, int cost) {
    const PlayerThum* card = Display().CardOf(player);
    // Only the floating number is left out in these cases. The gauge itself is brought up to date
    // by UpdateCard.
    if (!card || !card->guageStamina || !Display().object().Active() || Preferences::Int("TUTORIAL") == 1) return;
    UIGood::ShowStaminaUse(cost, {card->guageStamina->Middle(), 0}, {0, 20, 0}, Display().drops.Get());
}

void CourtView::SkillFx(Player& player, bool on) {
    if (PlayerThum* card = Display().CardOf(player)) on ? card->SkillFxOn() : card->SkillFxOff();
}

void CourtView::ShowChangeSubPlayers(Player& leaving, Player& entering) {
    Display().ShowChangeSubPlayers(leaving, entering);
}
void CourtView::SetPlayers() { Display().SetPlayers(); }

// ---------------------------------------------------------------- Parts that aren't shown

void CourtView::ShowSkipped(int possessions, int me, int other) {
    // The possession that was running gets no other end here, so its banners, costs and talk are
    // cleared before the skipped ones are summed up.
    OnPosetionEnd();
    Display().ShowSkipped(possessions, me, other);
}
void CourtView::DoneWaitForPosetionsEnd() { Hub().clutchTimePage->DoneWaitForPosetionsEnd(); }
void CourtView::UpdateProgress(float part) { Hub().clutchTimePage->UpdateProgress(part); }
void CourtView::ShowBadwifi() { Hub().ShowBadwifi(); }

// Fills the bar, then lets the transition cover the change: the page goes and the sound returns to
// normal before goOn continues the match. The income follows a second later, when the court can be
// seen again.
void CourtView::EndClutchTime(int income, std::function<void()> goOn) {
    Hub().HideLoading();
    Hub().clutchTimePage->UpdateProgress(1);
    Find<Transition>()->Show([=, display = Ref(&Display())] {
        if (auto* hub = Find<MainUIManager>()) SetShown(hub->clutchTimePage.place, false);
        if (auto* sounds = Find<GameSoundController>()) sounds->SetClutchTime(false);
        goOn();
        AfterReal(1, [=] {
            // An income of 0 is what GainClutchIncome replies after an error, and nothing is shown
            // for it. If the display is gone, the counter's target isn't raised either.
            if (!display || income <= 0) return;
            Hub().IncreaseTargetCoin(uint64_t(income));
            display->ShowClutchEarning(uint64_t(income));
        });
    });
}

// ---------------------------------------------------------------- Beginning, end and the server

void CourtView::Init() { tab.Init(); }
void CourtView::TransitionStartOnLoadPrev(std::function<void()> goOn) {
    tab.TransitionStartOnLoadPrev(std::move(goOn));
}
void CourtView::OnGameEnd() { tab.OnGameEnd(); }

void CourtView::Income(const std::vector<int>& deck, int quater, int goal) {
    VX::Http::League::Income(deck, quater, goal, Bind(&Hub(), [hub = &Hub()](int errorCode) {
                                 // Codes above 0 are errors; after one of them the counter keeps
                                 // what it shows.
                                 if (errorCode <= 0) hub->UpdateCoin();
                             }));
}

void CourtView::GainClutchIncome(int goals, std::function<void(int income)> reply) {
    VX::Http::League::GainClutchIncome(
        goals, [reply](int errorCode, const Json& data) { reply(errorCode <= 0 ? data["income"].Int() : 0); });
}
