/*
 * Shows one player and lets the user develop him. Open fills the character and stat panels, which
 * are filled again whenever something about him changes. Holding the level button makes HoldRepeat
 * call LevelUp step by step, which changes money and player on this device only. When the hold
 * ends, ReportLevels sends the number of levels in one request and takes everything back if the
 * server refuses. Rank-ups have their own request, while training, treatment, sale and
 * substitution are left to other pages and popups.
 */
#include "game/team/PopupPlayer.h"

#include "engine/canvas/Motions.h"
#include "game/api/Account.h"
#include "game/api/Player.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/people/PlayerFace.h"
#include "game/records/Account.h"
#include "game/records/Reward.h"
#include "game/team/PageRankUp.h"
#include "game/team/PageTeamSubstitution.h"
#include "game/team/PageTraining.h"
#include "game/team/PanelPlayerRecord.h"
#include "game/team/PopupCondition.h"
#include "game/team/PopupSellPlayer.h"
#include "game/team/TeamPage.h"
#include "game/team/Town.h"

namespace Data = VX::Data;
using MatchTexts::Main;
using MatchTexts::Team;

namespace {

// After the first time, a ring points to the level button two more times.
Stored<bool> bTeamUpgradeSecond{"bTeamUpgradeSecond", true}, bTeamUpgradeThird{"bTeamUpgradeThird", true};

// Replies of the server call this too, so a missing hub is passed over.
void UpdateDollars() {
    if (auto* hub = Find<MainUIManager>()) hub->UpdateCoin();
}
// Refreshes the team page only if there is one already; it isn't made just for this.
void UpdateTeam() {
    auto* hub = Find<MainUIManager>();
    if (TeamPage* page = hub ? hub->IfMade<TeamPage>() : nullptr) page->UpdateTeam();
}

/// What so many levels cost together.
uint64_t CostOfNext(const Data::Player& player, int levels) {
    // Reads the rows from his current level on: at levelHidden 12, three levels add up rows 12, 13
    // and 14. A missing row counts as 0.
    uint64_t dollars = 0;
    for (int n = 0; n < levels; n++) {
        const auto row = PlayerLevelTable::Get(player.levelHidden + n);
        dollars += row ? uint64_t(row->Cost(player.stat.GRADE)) : 0;
    }
    return dollars;
}

}  // namespace

// ---------------------------------------------------------------- Showing him

void PopupPlayer::Open(std::shared_ptr<Data::Player> who) {
    player = std::move(who);
    // ShowLevel compares with this, so the gain adds up over all holds since the popup was opened:
    // 500 then and 530 now show "+30".
    incomeBefore = player->Income();
    // ReportLevels needs this to tell a wanted tap from the second of a double tap.
    openedAt = Clock::realNow;
    playerCard->SetActive(true);
    SetShown(panelPlayerCharacter, false);
    InitCharacterPanel();
    InitStatPanel();
    OpenPopup();
    // While the tour runs, the ring stays hidden until bGuidePopup is set. After the tour it shows
    // until the first hold, and then until both later flags are used up, which takes two more
    // holds.
    const bool taught = bGuidePopup ? !bTeamUpgradeSecond && !bTeamUpgradeThird : bTuto;
    SetShown(FxRing, !taught);
    TeamPage::PopupDestory();
    SetShown(btnUse, !Tour::IsFirstEvening());
}

void PopupPlayer::InitCharacterPanel() {
    PlayerFace{.ground = BoxImage,
               .name = txtName,
               .rating = txtOverall,
               .position = Position,
               .trained = txtRank,
               .number = txtBackNum,
               .height = txtHeight,
               .weight = txtWeight,
               .capitals = true}
        .Show(*player, Data::Account.emblem);
    ALLStatsMaxLevelChangeStars(stars, redStars, *player);
    // Only the visible one of the two is filled, so whoever switches between them has to call this
    // afterwards.
    if (playerCard->OwnActive())
        SelectCard->Init(player, Data::Account.emblem);
    else
        panelPlayerCharacter->Init(*player);
}

void PopupPlayer::OnSwitchAppearance() {
    const bool inPerson = playerCard->OwnActive();
    // The visibility has to change first, because InitCharacterPanel goes by it when it picks what
    // to fill.
    playerCard->SetActive(!inPerson);
    SetShown(panelPlayerCharacter, inPerson);
    InitCharacterPanel();
}

// Leads back from the records to the ratings and sets every button anew from the player's state.
// It therefore also serves after replies that have failed, to bring back buttons that were
// disabled for the request.
void PopupPlayer::InitStatPanel() {
    panelStat->SetActive(true);
    SetShown(panelRecord, false);
    panelPlayerStats->InitStatPanel(*player);
    txtAttendableSeason->Set(SeasonsLeft(*player));
    txtStamina->Set(std::to_string(player->stat.STAMINA));
    Put(txtUse, Main(player->DeckId() > 0 ? "BTN_CHANGE" : "BTN_LINEUP"));
    const bool isWell = player->condition == Data::PlayerCondition::Normal;
    if (tutoInjuryFocus) tutoInjuryFocus->SetInteractable(!isWell);
    if (btnTrain) {
        // Training needs a well player, a known town and a gym that suits him. If one of these is
        // missing, the treatment button takes the place, but can't be pressed while he is well.
        const bool trains = isWell && Known::Has(Known::Town) && PageTraining::GymFor(*player);
        SetShown(btnTrain, trains);
        SetShown(tutoInjuryFocus, !trains);
    }
    ShowSkill();
    ShowLevel();
    if (!better) return;
    // Set before Ask, so that an answer finds its handler. The popup closes first and the team
    // page then welcomes whoever comes in.
    better->answered = [this](const auto& in) {
        ClosePopup();
        Hub().Get<TeamPage>().Welcome(in);
    };
    panelPlayerCharacter->object().SetScale(better->Ask(player) ? 0.84f : 1);  // or the offer would hide his feet
}

void PopupPlayer::ShowSkill() {
    const PlayerStat& stat = player->stat;
    // An S_SKILL of 0 or less means that he has no skill: the group gives way to the text, and the
    // rest isn't filled.
    SetShown(skillGroup, stat.S_SKILL > 0);
    SetShown(txtSkillNA, stat.S_SKILL <= 0);
    if (stat.S_SKILL <= 0) return;
    imgSkillIcon->SetPicture(GameLook::Skill(stat.S_SKILL));
    txtSkillName->Set(stat.SkillName());
    txtSkillDesc->Set(stat.SkillDesc());
    txtSkillCooltime->Set(Format("~{0}", stat.SkillEvery()));
}

void PopupPlayer::OnSeasonQuestion() {
    Hub().OpenPopupTip(Main("INFOTEXT_GAMETIP_001"), kuJsonTable::getLocalData("Tuto_Lang", "TIP_POP_003"));
}

// Levels and ranks gained here change what the team page shows of him, so it is brought up to date
// on leaving.
void PopupPlayer::Hidden() { UpdateTeam(); }

// ---------------------------------------------------------------- Levels

bool PopupPlayer::CanLevelUp() const {
    return !player->IsMaxLv() && !player->IsNeedRankUp() && Data::Account.money >= uint64_t(player->Cost());
}

void PopupPlayer::ShowLevel() {
    std::string income = IncomeText(*player);
    if (const int more = player->Income() - incomeBefore; more > 0) income += Format(" <color=gain>+{0}</color>", more);
    Put(txtIncome, income);
    if (!btnUpgrade) return;  // a legend

    // Being at the top wins over a rank-up that is due, so the rank-up button can't show for a
    // player who has no rank left.
    const bool atTop = player->IsMaxLv(), rankUpDue = player->IsNeedRankUp() && !atTop;
    const RankLevels levels = LevelsOf(*player);
    // Each picture stands for two points. With 5 points the parts are 2.5, 1.5, 0.5, -0.5 and
    // -1.5: two full pictures, a half one and two empty ones.
    for (size_t i = 0; i < rankPoint.size(); i++)  // five pictures for ten points
        rankPoint[i]->SetPart(float(player->RankPoint()) / 2 - float(i));
    SetShown(panelNextRank, !atTop);
    // Overall is rounded, so that a rank may only bring a part of a point.
    const int better = player->OverallAtNextRank() - player->stat.Overall();
    // If the rounded overall doesn't rise, the line names the ratings and their rise instead, so
    // that it doesn't promise a gain of 0.
    Put(txtNextRank, Format("{0} {1}: {2} <color=gain>{3}</color>", Team("INFOTEXT_RANK_01"), player->Rank() + 1,
                            better > 0 ? kuJsonTable::getLocalData("Common_Lang", "OVERALL") : Team("PLAYER_RATINGS"),
                            Signed(better > 0 ? better : player->RiseAtNextRank())));
    // The price of the levels still missing in this rank: with 3 of 10 done, the next 7 are added
    // up.
    Put(txtRankCost, GameInfo::NumberToUnitString(CostOfNext(*player, levels.all - levels.done), 2));
    SetShown(panelRankCost, !rankUpDue);
    Put(txtLevel, Counted(levels.done, levels.all));
    // In a hold the next level can come before the bar has finished moving, so the old motion is
    // stopped before a new one starts.
    filling.Kill();
    filling = Play(FillTo(gaugeExp.Get(), levels.Part(), 0.1f));

    // Remembered for Frame, which draws the level part again only when this answer changes.
    payable = Data::Account.money >= uint64_t(player->Cost());
    const bool pays = upgrade.Running() && spent > 0;  // then the user sees what this hold has cost so far
    txtUpgradePrice->Set((pays ? "-" : "") + GameInfo::NumberToUnitString(pays ? spent : uint64_t(player->Cost()), 2));
    txtUpgrade->Set(Team(atTop ? "MAX_RANK" : "BTN_UPGRADE_001"));
    SetShown(panelUpgradeCost, !atTop);
    SetShown(txtHold, !atTop);
    btnUpgrade->SetInteractable(!atTop);
    if (!atTop) btnUpgrade->Get<Element>()->SetLook(payable ? "primary" : "closed");
    btnRankUp->SetInteractable(rankUpDue);
    SetShown(btnRankUp, rankUpDue);
    SetShown(btnUpgrade, !rankUpDue);  // last: hiding a button that is held releases it, which reports the levels
}

/// Dollars may arrive while the popup is open.
void PopupPlayer::Frame() {
    // The popup of a legend has no level button, and before the first Open there is no player.
    if (!btnUpgrade || !player) return;
    if (payable != (Data::Account.money >= uint64_t(player->Cost()))) ShowLevel();
    if (!upgradeGlow->OwnActive()) return;
    // The tip follows the end of the bar: at 0.3 it sits at x = 0.3, or at 0.7 where the screen
    // runs from right to left.
    const float part = gaugeExp->Part(), x = Screens::RightToLeft() ? 1 - part : part;
    gaugeTip->SetAnchors({.low = {x, 0.5f}, .high = {x, 0.5f}, .size = glm::vec2(90)});
}

void PopupPlayer::OnUpgradeHold() {
    // A second start would reset the counters of a hold whose levels haven't been reported yet.
    if (upgrade.Running()) return;
    if (!MainUIManager::CheckPrice(Data::RewardType::Dollar, uint64_t(player->Cost())))
        return GameSound::Play("sport-golf-putt2");

    SetShown(FxRing, false);
    // Each hold uses up one step of the hints: the first one after the tour sets bGuidePopup, the
    // next clears bTeamUpgradeSecond and the one after that bTeamUpgradeThird. During the tour
    // bGuidePopup stays false, so none of them is used up.
    if (!bGuidePopup)
        bGuidePopup = !bTuto;
    else if (bTeamUpgradeSecond)
        bTeamUpgradeSecond = false;
    else if (bTeamUpgradeThird)
        bTeamUpgradeThird = false;

    // From here on the hold keeps its own account. ReportLevels needs it to undo everything, so it
    // has to be set up before the first LevelUp.
    levelUpCount = 0;
    spent = 0;
    left = Data::Account.money;
    before = {player->exp, player->levelHidden, player->rankLv};
    // The first callback is repeated as long as it returns true. The second runs when the hold
    // ends, even if the tap was too short for a single step.
    upgrade.Begin(
        0.5f, Tour::IsFirstEvening() ? 0.03f : 0.12f,  // later he has to be able to let go in time
        [this] {
            SetShown(upgradeGlow, true);
            SetShown(gaugeTip, true);
            return LevelUp();
        },
        [this] { ReportLevels(); });
}

/// Pays for a level and adds it, on this device only. Returns false when the player can't have another one.
bool PopupPlayer::LevelUp() {
    // A match goes on behind this popup, and the balances that it brings don't know yet of what this hold has spent.
    if (Data::Account.money > left) Data::Account.UseMoney(spent);
    if (!CanLevelUp()) return false;
    // Read before player->LevelUp(), after which Cost() would give the price of the following
    // level.
    const uint64_t cost = uint64_t(player->Cost());
    Data::Account.UseMoney(cost);
    // The balance that the next step expects. With 1000 dollars and a cost of 300 it is 700; if a
    // match then sets the balance to 1200, the next step sees more than 700 and first takes off
    // the 300 already spent, which leaves 900.
    left = Data::Account.money;
    spent += cost;
    player->LevelUp();
    // Counted before ShowLevel, which may hide the held button and so end the hold on the spot.
    // ReportLevels would otherwise miss this level.
    levelUpCount++;
    GameSound::Play("Pmg_e_unlockstage");
    panelPlayerCharacter->Play("Upgrade");
    UpdateDollars();
    ShowLevel();
    // The income jumps, since that is what a level brings. Its icon grows with it, so that the text doesn't cover the
    // icon.
    kuUtil::DOBigToSmallFixed(txtIncome->object().Parent(), 1.25f, 1, 0.25f);
    if (player->IsNeedRankUp()) ::SpringIn(btnRankUp->object(), 0);
    // False ends the hold: at the top level, when a rank-up is due or when the dollars don't reach
    // for the next level.
    return CanLevelUp();
}

/// Tells the server how many levels a hold has brought, once it has ended. A short tap brings one, unless it was the
/// second of two that opened this popup.
void PopupPlayer::ReportLevels() {
    SetShown(upgradeGlow, false);
    SetShown(gaugeTip, false);
    if (levelUpCount == 0 && !IsTooSoon(openedAt)) LevelUp();
    // Without a level there is nothing to pay or to undo, so the server isn't asked.
    if (levelUpCount == 0) return;
    // The handler works on copies, since by the time of the reply another hold may have reset the
    // members, or the popup may show someone else.
    VX::Http::Player::LevelUpCount(
        player->itemId, levelUpCount,
        [self = Ref(this), grown = player, before = before, spent = spent, left = left](int errorCode, const Json&) {
            // A refusal is undone before `self` is tested, because money and player have to be put
            // right even when the popup is gone.
            if (errorCode > 0) {
                Data::Account.GiveBack(spent, left);
                grown->UpdateLevelUp(before.exp, before.levelHidden, before.rankLv);
            }
            if (!self) return;
            self->InitStatPanel();
            UpdateDollars();
            UpdateTeam();
        });
}

// ---------------------------------------------------------------- Ranks

void PopupPlayer::OnRankUp() {
    // Stays off until the reply, so that one rank-up isn't asked for twice. ShowRankUp enables it
    // again through InitStatPanel if a rank-up is still due.
    btnRankUp->SetInteractable(false);
    // The page compares old and new ratings, so the old ones are saved before the request can
    // change them.
    Hub().Get<PageRankUp>().SavePrevStats(*player);
    VX::Http::Player::RankUp(player->itemId, Bind(this, &PopupPlayer::ShowRankUp));
}

void PopupPlayer::ShowRankUp(int errorCode, const Json& reply) {
    // Comes before the error check, since a refused rank-up has to bring the button back too.
    InitStatPanel();
    if (errorCode > 0) return;
    const Json info = reply["itemInfo"];
    Hub().Get<PageRankUp>().Open(player, info["statIndex"].Ints(), info["stat"].Ints());
    InitCharacterPanel();
    UpdateTeam();
    VX::Http::Account::EventLog(Format("RANKUP_STAR{0}", player->stat.GRADE), VX::Http::Account::bSendUser);
}

// ---------------------------------------------------------------- Records

void PopupPlayer::OnRecordPanel() {
    // The records open with this season, whatever was chosen the last time.
    bStatSeason = true;
    InitRecordPanel();
}

void PopupPlayer::OnStatPanel() { InitStatPanel(); }

void PopupPlayer::OnSwitchRecordType(bool season) {
    bStatSeason = season;
    InitRecordPanel();
}

void PopupPlayer::InitRecordPanel() {
    panelStat->SetActive(false);
    SetShown(panelRecord, true);
    panelRecord->InitRecordPanel(player, bStatSeason);
    SetShown(btnStatSeason, bStatSeason);
    SetShown(btnStatTotal, !bStatSeason);
}

// ---------------------------------------------------------------- What else can be done with him

void PopupPlayer::OnUse() {
    ClosePopup();
    PageTeamSubstitution& page = Hub().Get<PageTeamSubstitution>();
    page.bDone = false;
    page.Open(player, !player->IsMainTeam(), true);  // for a starter it shows the bench, for others the starters
}

void PopupPlayer::OnSell() {
    // Whoever has a place in a deck can't be sold; the user only gets a message.
    if (player->DeckId() > 0) return Hub().OpenPopupMessage(Team("DES_TEAM_0007"), {}, true);
    Hub().Get<PopupSellPlayer>().Init(player);
}

void PopupPlayer::OnTrain() {
    // Asks for the gym again, and does nothing if there is none for him now.
    if (const auto gym = PageTraining::GymFor(*player)) Built::Get().OpenTraining(gym->building, player);
}

void PopupPlayer::OnCondition() {
    if (player->condition != Data::PlayerCondition::Normal) Hub().Get<PopupCondition>().Open(player);
}
