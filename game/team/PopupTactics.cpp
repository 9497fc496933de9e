/*
 * Lists the attacks or the defences, one tab at a time, and shows which of each is in use. Open
 * and SelectTab set curTab, and UpdatePopup fills the view from it and from the two static ids
 * that hold the choice. Init gives a row its texts and the function that opens its detail popup on
 * a tap. Closing passes the choice on to the team page, the play tab and, when none is being
 * played, the match.
 */
#include "game/team/PopupTactics.h"

#include "engine/services/Preferences.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Inventory.h"
#include "game/records/League.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"
#include "game/team/PopupTacticsDetail.h"
#include "game/team/TeamPage.h"

namespace Data = VX::Data;

// ---------------------------------------------------------------- One tactic

void TacticInUse::Show(const std::string& picture, const std::string& name) {
    icon->SetPicture(picture);
    txtName->Set(name);
}

// Fills what both kinds of row share. The key becomes part of the text's name: with {0:D3}, key 7
// asks for TACTIC_DES_007.
template <class Tactic>
void TacticsValue::Show(const Tactic& tactic, const std::string& picture, const std::string& name, const char* text,
                        int inUse, const char* ground) {
    PlanRow::Show(picture, name, tactic.UNLOCK_LV, tactic.KEY == inUse, tactic.bNew, ground);
    txtDesc->Set(kuJsonTable::getLocalData("Skill_Lang", Format(text, tactic.KEY)));
    txtStamina->Set(Format("- {0}", tactic.STEMINA_USE));
}

void TacticsValue::ShowRival(int gain, const char* good, const char* bad) {
    SetShown(panelRival, gain != 0);
    imgRival->SetPicture(GameLook::Emblem(Data::League.oppInfo->emblem));
    txtRival->Set(Format("<color={0}>{1}</color>", gain > 0 ? "gain" : "loss",
                         kuJsonTable::getLocalData("Team_Lang", gain > 0 ? good : bad)));
}

void TacticsValue::Init(const std::shared_ptr<TacticsOffense>& tactic) {
    Show(*tactic, GameLook::OffenseTactics(tactic->KEY),
         Format("<color=gold>Lv {0}</color>  {1}", tactic->level, tactic->NAME()), "TACTIC_DES_{0:D3}",
         TacticsOffense::tacticsOffenseId, GameLook::offenseGround);
    const auto defence = TacticsDefense::Get(Data::League.oppInfo->tactic_def);
    // Bonus counts from the defence's side, so its sign is turned: a rival's defence that gains 2
    // against this attack gives -2, shown as a loss. When no defence is found for the rival, 0
    // hides the panel.
    ShowRival(defence ? -defence->Bonus(tactic->KEY) : 0, "INFOTEXT_TACTICS_007", "INFOTEXT_TACTICS_008");
    onSelectAction = [tactic] { Hub().Get<PopupTacticsDetail>("popupTacticsDetailOff").Open(tactic); };
}

void TacticsValue::Init(const std::shared_ptr<TacticsDefense>& tactic) {
    Show(*tactic, GameLook::DefenseTactics(tactic->KEY), tactic->NAME(), "TACTIC__DFS_DES_{0:D3}",
         TacticsDefense::tacticsDefenseId, GameLook::defenseGround);
    // Here the bonus is already our own, so the sign stays.
    ShowRival(tactic->Bonus(Data::League.oppInfo->tactic_off), "INFOTEXT_TACTICS_009", "INFOTEXT_TACTICS_010");
    onSelectAction = [tactic] { Hub().Get<PopupTacticsDetail>().Open(tactic); };
}

void TacticsValue::OnSelect() { onSelectAction(); }

// ---------------------------------------------------------------- The page

void PopupTactics::Open(int tabNum) {
    PageBase::Open();
    Data::Count(deeds::tacticsOpened);
    // Set before the toggle: if switching it on calls SelectTab, that finds the tab already
    // current and does nothing.
    curTab = tabNum;
    toggleBtnArr.at(size_t(tabNum))->Set(true);
    UpdatePopup();
    Tour::Tell(Tour::TacticsOpened);
}

void PopupTactics::UpdatePopup() {
    const TacticsOffense& attack = *TacticsOffense::GetSelected();
    const TacticsDefense& defence = *TacticsDefense::Get(TacticsDefense::tacticsDefenseId);
    tacticsOffense->Show(GameLook::OffenseTactics(attack.KEY), attack.NAME());
    tacticsDefense->Show(GameLook::DefenseTactics(defence.KEY), defence.NAME());
    txtCoin->Set(std::to_string(Data::Inventory.GetNum(Data::RewardType::TacticsCoin)));
    SetShown(Ref<Object>(txtCoin->object().Parent()), !ToCome::tactics);  // first he learns what tactics are
    const auto fill = [](TacticsValue& row, const auto& tactic) { row.Init(tactic); };
    curTab == offense ? ShowRows(list, TacticsOffense::list, fill) : ShowRows(list, TacticsDefense::list, fill);
    ScrollToChosen();
}

void PopupTactics::ScrollToChosen() {
    const int chosen = curTab == offense ? TacticsOffense::tacticsOffenseId : TacticsDefense::tacticsDefenseId;
    // Keys count from 1 and rows from 0, so key 3 is found in row 2. This needs the lists to be in
    // the order of their keys, and the rows to be filled first.
    scrollView->ScrollTo(*list.at(size_t(chosen) - 1)->Get<Element>(), 0.1f);
}

void PopupTactics::SelectTab(int menuNum) {
    // The toggle that goes off is ignored, and so is a tab that is shown already; only a real
    // change fills the list again.
    if (!toggleBtnArr.at(size_t(menuNum))->IsOn() || curTab == menuNum) return;
    curTab = menuNum;
    UpdatePopup();
}

void PopupTactics::OnInfo() {
    Hub().OpenPopupTip2(kuJsonTable::getLocalData("Team_Lang", "INFOTEXT_TACTICS_001"),
                        kuJsonTable::getLocalData("Tuto_Lang", "TIP_POP_015"));
}

/// A match that is being played keeps its tactics; the next one is played with what was chosen here.
void PopupTactics::Close() {
    PageBase::Close();
    if (!GameInfo::IsPlaying()) Match().UpdateUserTactics();
    // The team page is refreshed only when it exists already.
    if (TeamPage* page = Hub().IfMade<TeamPage>()) page->UpdateTeam();
    Tab().UpdateStar();  // before a match, the play tab names the tactics
}
