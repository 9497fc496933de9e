// What a game has changed: the day's number of games, the series of the playoffs, or how the tournament ended.

#include "engine/canvas/Motions.h"
#include "game/competitions/PanelFrontPage.h"
#include "game/core/GameLook.h"
#include "game/core/kuUtil.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"
#include "game/records/Competitions.h"
#include "game/shop/RewardIcons.h"

namespace Data = VX::Data;
using MatchTexts::Main;

// Picks the layout by the type of the game just played. Regular and pickup games share InitResult,
// while a playoff game has one page for a series that goes on and another for its end.
void PanelFrontPage::InitResultPage() {
    switch (Data::LeagueGameResult.gameType) {
        case GameType::Regular:
            txtTitle->Set(Main("INFOTEXT_OFFICIAL_001"));
            return InitResult();
        case GameType::Pickup:
            txtTitle->Set(Main("INFOTEXT_PICKUP_001"));
            return InitResult();
        case GameType::Playoff:
            txtTitle->Set(Main("INFOTEXT_PO_001"));
            return Data::LeagueGameResult.gameover ? InitPlayoffFinalResult() : InitPlayOffResult();
        case GameType::Tournament:
            txtTitle->Set(Main("DAILY_TOUR_001"));
            return InitTournamentResult();
    }
}

/// Lets the number of played games and its gauge run on to `count`.
void PanelFrontPage::CountOn(int count) {
    // At least 1, since the gauge divides by it.
    const int most = std::max(Data::LeagueGameResult.playCountMax, 1);
    // The count is captured by value and the page is tested, because a second passes before they
    // are used. The gauge stops at full even if the count is above the maximum.
    AfterReal(1, [self = Ref(this), count, most] {
        if (!self) return;
        self->txtPlayCount->Set(Counted(count, most));
        PlayReal(FillTo(self->imgPlayCount.Get(), std::min(float(count) / float(most), 1.f), 0.5f));
    });
}

void PanelFrontPage::InitResult() {
    const auto& result = Data::LeagueGameResult;
    // playCount is still the number before this game. With 4 played of 5, the page opens at 4, 4 +
    // 1 equals 5 and the day is full, and CountOn then runs the gauge to its end.
    const bool season = result.gameType == GameType::Regular, full = result.playCount + 1 == result.playCountMax;
    ShowLeague(result.playCount);
    if (!season)
        Describe("DES_STARTPAGE_005", "DES_STARTPAGE_006");
    else
        full ? Describe("DES_STARTPAGE_003", "DES_STARTPAGE_004") : Describe("DES_STARTPAGE_001", "DES_STARTPAGE_002");
    CountOn(result.playCount + 1);
    ShowNext(2);
    Hub().SetTargetGem(Data::Account.cash);
    Hub().SetTargetCoin(Data::Account.money);
    // On an ordinary game the coins are brought up to their target now. When the day is full the
    // method goes on to the reward instead: its icon pops after 1.5 seconds and flies off at 1.8.
    if (!full) return Hub().UpdateCoinWithTarget();
    Object* icon = &imgReward->object();
    AfterReal(1.5f, [icon = Ref(icon)] {
        if (icon) kuUtil::DOBigToSmall(icon.Get(), 0.5f, -0.5f, 1);
    });
    // The type is copied now, so a later change of the result record can't alter which reward
    // flies.
    AfterReal(1.8f, [icon = imgReward, type = result.rewardType] {
        if (icon) FlyReward(type, 0, *icon);
    });
}

void PanelFrontPage::InitPlayOffResult() {
    const auto& series = Data::LeagueGameResult;
    ShowLeague(series.playCount);
    // In the playoffs the gauge runs to the games won, not to the games played.
    CountOn(series.winCount);
    ShowNext(1.5f);
    SetShown(panelGameTip, false);
    Describe("DES_STARTPAGE_007", "PLAYOFF_WIN_01");
    txtPOStage->Set(MatchTexts::PlayoffRound(series.round));
    // The record before this game stands for a second and then gives way to the new one, for
    // example 1 and 1 before 2 and 1. The new text is made at once, so it doesn't depend on the
    // record staying as it is.
    txtPOWinLose->Set(Main("INFOTEXT_WL", series.prevWinCount, series.prevLoseCount));
    AfterReal(1, [record = txtPOWinLose, now = Main("INFOTEXT_WL", series.winCount, series.loseCount)] {
        if (record) record->Set(now);
    });
}

void PanelFrontPage::InitPlayoffFinalResult() {
    const auto& series = Data::LeagueGameResult;
    SetShown(panelPlayoffResult, true);
    SetShown(panelGameTip, false);
    // A victory counts as 1 and a defeat as 0, so losing in round 2 gives the text for 2 and
    // winning there the text for 3.
    txtPOResult->Set(MatchTexts::PlayoffEnd(series.round + Match().isWin));
    imgPOCup->SetPicture(GameLook::Trophy(Data::League.league));
    ShowNext(1.5f);
    AfterReal(1, [] { MainUIManager::ShowFxConfetti(); });
}

// After a victory the stage has already moved on. With 5 stages, a stage of 6 means that the cup
// is won, and a stage of 3 names 2 as the last one won. After a defeat it is the stage that was
// lost.
std::string PanelFrontPage::TournamentEnd(bool won) {
    const int stage = Data::LeagueTournament.stage, stages = int(Data::LeagueTournament.stageList.size());
    if (!won) return Main("DAILY_TOUR_007", stage);
    return stage > stages ? Main("DAILY_TOUR_006") : Main("DAILY_TOUR_005", stage - 1);
}

void PanelFrontPage::InitTournamentResult() {
    auto& cup = Data::LeagueTournament;
    const bool won = Match().isWin;
    SetShown(panelTournamentResult, true);
    SetShown(victoryLight, won);
    SetShown(defeatLight, !won);
    txtTournamentResult->Set(TournamentEnd(won));
    txtTournamentWinLoseResult->Set(Main(won ? "INFOTEXT_WINNER" : "INFOTEXT_LOSER"));
    txtTournamentWinLoseResult->SetStyle(won ? "victory" : "defeat");
    imgCup->SetAlpha(won ? 1 : 0.5f);
    SpringIn(imgCup->object(), 0.1f);
    for (int i = 0; i < int(marks.size()); i++) {
        // Marks count from 0 and stages from 1. A defeat in stage 3 gives two won marks, one lost
        // and the rest open. With 5 marks, a stage of 6 shows all of them as won.
        marks[size_t(i)]->SetPicture(i + 1 < cup.stage ? "game-won" : i + 1 == cup.stage ? "game-lost" : "game-open");
        // Each mark starts 0.08 seconds after the one before, beginning at 0.3.
        SpringIn(marks[size_t(i)]->object(), 0.3f + 0.08f * float(i));
    }
    ShowNext(1.5f);
    // The result is on the page now, so the record no longer asks for it.
    cup.bNeedReward = false;
}
