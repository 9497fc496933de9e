/*
 * Shows one attack or one defence with the tactics it beats and those it loses to, and lets the
 * user choose it or raise an attack's level. The member attack tells the kinds apart: it is null
 * for a defence, and both Open functions set it before ShowHead reads it. They also store the
 * request that OnSelect will send, so the button needs no case of its own. A level-up runs through
 * OnUpgrade and OnLevelUp, and ShowLevel then writes the new figures.
 */
#include "game/team/PopupTacticsDetail.h"

#include "engine/canvas/Screens.h"
#include "game/api/Lineup.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Inventory.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"
#include "game/team/PlanRow.h"
#include "game/team/PopupTactics.h"

namespace Data = VX::Data;
using MatchTexts::Team;

namespace {

int Coins() { return Data::Inventory.GetNum(Data::RewardType::TacticsCoin); }

// BuffValue is a fraction: 0.125 becomes "12.5", and 0.05 becomes "5" without a decimal.
std::string Percent(const TacticsOffense& attack) { return Format("{0:0.#}", double(attack.BuffValue()) * 100); }

}  // namespace

// ---------------------------------------------------------------- Whom it meets

void PanelTacticsDetailStrongWeak::Show(const TacticsRival* rival) {
    panelData->SetActive(rival);
    txtNA->SetActive(!rival);
    if (!rival) return;
    icon->SetPicture(rival->picture);
    txtName->Set(rival->name);
    txtBonus->Set(Signed(rival->bonus));
}

void TacticsMatchups::Show(const char* picture, const char* title, const char* text,
                           const std::vector<TacticsRival>& rivals) {
    sign->SetPicture(picture);
    txtTitle->Set(Team(title));
    txtDesc->Set(Team(text));
    // Each place is filled or emptied, so nothing remains from the tactic shown before. With three
    // places and one rival, the first is filled and the others are hidden; with no rival, the
    // first stays and shows its note. Rivals beyond the number of places are left out.
    for (size_t i = 0; i < list.size(); i++) {
        list[i]->Show(i < rivals.size() ? &rivals[i] : nullptr);
        list[i]->object().SetActive(i == 0 || i < rivals.size());  // "none" is said once
    }
}

// ---------------------------------------------------------------- The tactic

template <class Tactic>
void PopupTacticsDetail::ShowHead(const Tactic& tactic, const std::string& picture, const char* text, int inUse) {
    BarImage->SetPicture(attack ? GameLook::offenseGround : GameLook::defenseGround);
    icon->SetPicture(picture);
    txtName->Set(tactic.NAME());
    txtDesc->Set(kuJsonTable::getLocalData("Skill_Lang", Format(text, tactic.KEY)));
    txtStamina->Set(Format("-{0}", tactic.STEMINA_USE));
    PlanButtons{panelLocked, panelUnlocked, txtUnlockLv}.Show(tactic.UNLOCK_LV);
    const bool used = tactic.KEY == inUse;
    btnUse->SetInteractable(!used);
    txtBtnUse->Set(used ? kuJsonTable::getLocalData("Common_Lang", "IN_USE")
                        : kuJsonTable::getLocalData("Main_Lang", "BTN_USE"));
    for (const Ref<Object>& part : {plateLevel, panelLevel, Ref(&btnUpgrade->object())}) SetShown(part, bool(attack));
}

void PopupTacticsDetail::Open(std::shared_ptr<TacticsOffense> tactic) {
    attack = std::move(tactic);
    onSelectAction = [this] {
        // The key is read at the tap, from whatever attack points to then, and the choice is
        // stored before the request goes out.
        TacticsOffense::tacticsOffenseId = attack->KEY;
        VX::Http::Deck::updateTacticsOff(attack->KEY, Bind(this, &PopupTacticsDetail::OnSelected));
    };
    ShowHead(*attack, GameLook::OffenseTactics(attack->KEY), "TACTIC_DES_2_{0:D3}", TacticsOffense::tacticsOffenseId);
    std::vector<TacticsRival> beaten, feared;
    // Bonus tells what the defence gains. A value of -2 turns into 2 and goes to beaten, 3 turns
    // into -3 and goes to feared, and 0 is in neither list.
    for (const auto& defence : TacticsDefense::list)
        if (const int bonus = -defence->Bonus(attack->KEY))  // their loss is our gain
            (bonus > 0 ? beaten : feared).push_back({GameLook::DefenseTactics(defence->KEY), defence->NAME(), bonus});
    strong->Show("ball", "INFOTEXT_TACTICS_007", "DES_TACTICS_001", beaten);
    weak->Show("shield", "INFOTEXT_TACTICS_008", "DES_TACTICS_002", feared);
    ShowLevel();
    OpenPopup();
}

void PopupTacticsDetail::Open(const std::shared_ptr<TacticsDefense>& defence) {
    attack = nullptr;
    // The key is copied, because attack is null here and the parameter is only a reference.
    onSelectAction = [this, key = defence->KEY] {
        TacticsDefense::tacticsDefenseId = key;
        VX::Http::Deck::updateTacticsDef(key, Bind(this, &PopupTacticsDetail::OnSelected));
    };
    ShowHead(*defence, GameLook::DefenseTactics(defence->KEY), "TACTIC__DFS_DES_2_{0:D3}",
             TacticsDefense::tacticsDefenseId);
    std::vector<TacticsRival> beaten, feared;
    // No change of sign here: the bonus is this defence's own, so 2 means beaten and -2 feared.
    for (const auto& offence : TacticsOffense::list)
        if (const int bonus = defence->Bonus(offence->KEY))
            (bonus > 0 ? beaten : feared).push_back({GameLook::OffenseTactics(offence->KEY), offence->NAME(), bonus});
    strong->Show("shield", "INFOTEXT_TACTICS_009", "DES_TACTICS_004", beaten);
    weak->Show("ball", "INFOTEXT_TACTICS_010", "DES_TACTICS_003", feared);
    OpenPopup();
}

// ---------------------------------------------------------------- Using it

/// The device decides which tactic is played, and the server is only told. So a refusal doesn't take the choice back;
/// the popup just stays open for another try.
void PopupTacticsDetail::OnSelect() {
    onSelectAction();
    // The choice has been stored by now, so the page marks the new tactic without waiting for the
    // reply.
    Hub().Get<PopupTactics>().UpdatePopup();
}

void PopupTacticsDetail::OnSelected(int errorCode) {
    if (errorCode <= 0) ClosePopup();
}

// ---------------------------------------------------------------- Its level

void PopupTacticsDetail::ShowLevel() {
    attack = TacticsOffense::Get(attack->KEY);  // the row for its present level
    const bool atTop = attack->bMaxLv();
    txtLevel->Set(Format("Lv. {0}", attack->level));
    txtBuffDesc->Set(
        kuJsonTable::getLocalFormatData("Team_Lang", Format("SETPLAY_BUFF_DES_{0}", attack->BUFF), Percent(*attack)));
    // The next level is looked up only below the top, since the conditional evaluates just one of
    // its branches.
    txtNextBuffDesc->Set(
        atTop ? Format("<color=gold>{0}</color>", kuJsonTable::getLocalData("Common_Lang", "MAX_LEVEL"))
              : Format("{0} {1} <color=gain>{2}%</color>", Team("SETPLAY_BUFF_2"), Screens::RightToLeft() ? "◀" : "▶",
                       Percent(*TacticsOffense::Get(attack->KEY, attack->level + 1))));
    txtCoin->Set(std::to_string(Coins()));
    // A dash stands for the price at the top level and when the row has no table; the second case
    // also disables the button.
    txtPrice->Set(atTop || !attack->lvTable ? "–" : std::to_string(attack->lvTable->coin));
    btnUpgrade->SetInteractable(bool(attack->lvTable));
    btnUpgrade->Get<Element>()->SetLook(attack->needUpgrade() ? "primary" : "closed");
}

/// Leads to the shop when the coins are missing.
void PopupTacticsDetail::OnUpgrade() {
    if (attack->bMaxLv()) return Hub().ShowErrorPopup(ErrorCode::AtTop);
    if (!attack->lvTable) return ShowLevel();  // the server has taken back its prices meanwhile
    // Reached only with a table, since its price is read here. When the check fails, no request is
    // sent.
    if (!MainUIManager::CheckingPrice(Data::RewardType::TacticsCoin, uint64_t(attack->lvTable->coin))) return;
    VX::Http::Tactics::LevelUp(attack->KEY, Bind(this, &PopupTacticsDetail::OnLevelUp));
}

void PopupTacticsDetail::OnLevelUp(int errorCode) {
    if (errorCode > 0) return;
    attack->level++;
    Data::Count(deeds::tacticLevelUp);
    ShowLevel();
    CelebrateLevel(*panelBuff);
    kuUtil::DOBigToSmallFixed(plateLevel.Get(), 1.4f, 1, 0.5f);
    kuUtil::DOBigToSmallFixed(&txtBuffDesc->object(), 1.1f, 1, 0.5f);
    // The list behind the popup shows the level in each attack's name, so it has to be filled
    // again.
    Hub().Get<PopupTactics>().UpdatePopup();
    Hub().UpdateAlarm();
    if (attack->bMaxLv()) Hub().ShowErrorPopup(ErrorCode::AtTop);
}
