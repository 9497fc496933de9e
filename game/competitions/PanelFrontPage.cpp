/*
 * Prepares the page around a competition game and fills it from the shared records of the league,
 * the tournament and the last result. Init first hides what an earlier competition may have left,
 * then branches to the result or to the page before a game, which picks its texts and panel by
 * game type. The button that leads on appears only after a delay, and pressing it hands control
 * back to the tab's flow.
 */
#include "game/competitions/PanelFrontPage.h"

#include "game/core/Chance.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/kuUtil.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/records/Competitions.h"

namespace Data = VX::Data;
using MatchTexts::Main;

// A stage of 0 wraps around to a huge row and is turned away with those past the end. The shorter
// of the two lists sets the limit, as both are read at the same row.
void PanelTournamentInfo::Init(int stage) {
    const auto& cup = Data::LeagueTournament;
    const size_t row = size_t(stage) - 1;
    if (row >= std::min(cup.stageList.size(), cup.rewardList.size())) return;
    const auto& [type, amount] = cup.rewardList[row];
    // With the cup at stage 3, stages 1 and 2 are ticked and 3 is highlighted. If the cup is over
    // there, 3 gets the mark of a lost game instead of the highlight.
    const bool lost = cup.gameover == 1 && cup.stage == stage;
    imgBox->SetPicture(cup.stage == stage && !lost ? "mine" : "glass");
    imgEmblem->SetPicture(GameLook::Emblem(cup.stageList[row]));
    txtStage->Set(Main("DAILY_TOUR_002", stage));
    imgRewardType->SetPicture(GameLook::Reward(type));
    txtRewardNum->Set(Format("{0:n0}", amount));
    check->SetPicture(lost ? "game-lost" : "game-won");
    SetShown(check, lost || stage < cup.stage);
}

// ---------------------------------------------------------------- Coming and going

void PanelFrontPage::Init() {
    object().SetActive(true);
    Tab().HideBtnGroup();
    txtPOStage->Set("");
    txtPOWinLose->Set("");
    txtDays->Set(MatchTexts::Day());
    // The branches below mostly switch parts on, so all of them have to start hidden.
    for (const Ref<Object>& part : {panelTournamentInfo, panelTournamentResult, panelInfo, panelPlayoffResult,
                                    victoryLight, defeatLight, btnBack})
        SetShown(part, false);
    SetShown(panelGameTip, true);
    txtGameTip->Set(kuJsonTable::getLocalData("Tuto_Lang", Format("TIP_{0:D3}", kuUtil::Random(1, 21))));

    // The last game may have belonged to another competition.
    const bool result = std::exchange(bShowResult, false) && Data::LeagueGameResult.gameType == GameInfo::gameType;
    // The flag was cleared above even if the game types differ, so an old result can't turn up on
    // a later visit.
    result ? InitResultPage() : InitFrontPage();
}

void PanelFrontPage::Shown() {
    PlayAni();
    Hub().CheckPopup();
}

void PanelFrontPage::PlayAni() {
    // Rows come in from alternating sides, each 0.05 seconds after the one before. With five rows
    // the last starts at 0.2, together with the sound.
    for (size_t row = 0; row < listDailyTournamentStage.size(); row++)
        SlideIn(listDailyTournamentStage[row]->object(), row % 2 ? 1 : -1, 0.05f * float(row));
    AfterReal(0.2f, [] { GameSound::Play("sport-golf-swing-whoosh"); });
}

void PanelFrontPage::ShowNext(float wait) {
    SetShown(tabToContinue, false);
    // A timer still running from an earlier call would bring the button back too soon.
    next.Kill();
    next = AfterReal(wait, [button = tabToContinue] { SetShown(button, true); });
}

void PanelFrontPage::OnNext() {
    object().SetActive(false);
    Tab().SwitchFlow();
    Tab().ShowPage();
}

void PanelFrontPage::OnBackToEventMenu() {
    object().SetActive(false);
    Tab().MovePage(PlayPageFlow::EventGameMenu);
}

// ---------------------------------------------------------------- Before a game

void PanelFrontPage::InitFrontPage() {
    const int type = GameInfo::gameType;
    const auto& league = Data::League;
    auto& state = Data::LeagueGameResult;
    // Comes before the cases, which read their counts and rewards from this record.
    state.SetBefore(type);
    ShowNext(1);
    SetShown(btnBack, true);
    switch (type) {
        case GameType::Regular:
            txtTitle->Set(Main("INFOTEXT_OFFICIAL_001"));
            Describe("DES_STARTPAGE_001", "DES_STARTPAGE_002");
            return ShowLeague(state.playCount);
        case GameType::Pickup:
            Describe("DES_STARTPAGE_005", "DES_STARTPAGE_006");
            return ShowLeague(state.playCount);
        case GameType::Playoff:
            txtTitle->Set(Main("INFOTEXT_PO_001"));
            txtPOStage->Set(MatchTexts::PlayoffRound(league.po_round));
            txtPOWinLose->Set(Main("INFOTEXT_WL", league.po_win, league.po_lose));
            Describe("DES_STARTPAGE_007", "PLAYOFF_WIN_01");
            return ShowLeague(state.playCount);
        case GameType::Tournament:
            txtTitle->Set(Main("DAILY_TOUR_001"));
            return ShowTournament();
    }
}

void PanelFrontPage::ShowLeague(int count) {
    const auto& state = Data::LeagueGameResult;
    SetShown(panelInfo, true);
    imgLeague->SetPicture(GameLook::Trophy(Data::League.league));
    txtLeague->Set(Data::League.LeagueString());
    txtGroup->Set(Main("INFOTEXT_GROUP_0001", Data::League.league_group));
    txtPlayCount->Set(Counted(count, state.playCountMax));
    // The lower bound of 1 keeps an empty maximum from dividing by zero; 3 games of 10 fill 0.3 of
    // the picture.
    imgPlayCount->SetPart(float(count) / float(std::max(state.playCountMax, 1)));
    // Playoff games show no reward, so both its picture and its number go.
    const bool pays = state.gameType != GameType::Playoff;
    SetShown(imgReward, pays);
    imgReward->SetPicture(GameLook::Reward(state.rewardType));
    txtReward->Set(pays ? Format("{0:n0}", state.rewardValue) : "");
}

void PanelFrontPage::Describe(const char* first, const char* second) {
    txtDesc1->Set(Main(first));
    txtDesc2->Set(Main(second));
}

/// A stage that was just won is ticked off before the user's eyes. Its prize came with the result.
void PanelFrontPage::ShowTournament() {
    auto& cup = Data::LeagueTournament;
    SetShown(panelTournamentInfo, true);
    for (size_t row = 0; row < listDailyTournamentStage.size(); row++)
        listDailyTournamentStage[row]->Init(int(row) + 1);
    const size_t stages = listDailyTournamentStage.size(), won = size_t(std::max(cup.stage - 1, 0));
    // Replaces the random tip that Init has set before.
    if (cup.gameover == 1) txtGameTip->Set(TournamentEnd(won >= stages));
    // At cup stage 3, `won` is 2 and the second row's mark springs in. The flag is tested last, so
    // it is used up only when there is a row to celebrate, and the next visit doesn't repeat the
    // effect.
    if (won < 1 || won > std::min(stages, cup.rewardList.size()) || !std::exchange(cup.bNeedReward, false)) return;
    SpringIn(listDailyTournamentStage[won - 1]->check->object(), 0.6f);
}
