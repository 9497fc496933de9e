/*
 * Shows where the playoffs have brought the club, and remembers that it has been told. Init writes
 * the present season and round into `told`, so IsNews turns false from then on, until either of
 * them changes. IsBeginning outranks IsOut, and the two of them choose the title, the result line,
 * the sounds and the colours. The round comes from League, while the score of the series and the
 * end of the run come from LeagueGameResult.
 */
#include "game/competitions/PanelPlayoffAdvance.h"

#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/Stored.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/records/Competitions.h"
#include "game/records/Ranking.h"

namespace Data = VX::Data;
using MatchTexts::Main;

namespace {

Stored<std::string> told{"PLAYOFFADVANCE"};  // season and round

std::string Present() { return Format("{0}:{1}", Data::League.season, Data::League.po_round); }

// Holds until a playoff game is counted: with 0 wins and 0 losses it is true, with 1 and 0 no
// longer.
bool IsBeginning() {
    const auto& league = Data::League;
    return league.po_round == PlayoffRound::First && league.po_win + league.po_lose == 0;
}
// A gameover of 1 counts for nothing at the beginning, so it can't put out a club that has no
// playoff game yet.
bool IsOut() { return !IsBeginning() && Data::LeagueGameResult.gameover == 1; }

std::string Title() {
    if (IsOut()) return MatchTexts::PlayoffEnd(Data::LeagueGameResult.round);
    return Main(Data::League.po_round == PlayoffRound::Semifinal ? "PLAYOFF_ADVANCE_SEMI"
                : Data::League.po_round == PlayoffRound::Final   ? "PLAYOFF_ADVANCE_FINAL"
                                                                 : "PLAYOFF_ADVANCE");
}

}  // namespace

bool PanelPlayoffAdvance::IsNews() { return std::string(told) != Present(); }

void PanelPlayoffAdvance::Init() {
    object().SetActive(true);
    told = Present();
    const auto& series = Data::LeagueGameResult;
    const bool out = IsOut(), beginning = IsBeginning();
    // Being out dims the cup, except after a lost final. The medal needs both conditions, so it
    // appears after a lost final alone.
    const bool honoured = !out || series.round == PlayoffRound::Final;
    imgLeague->SetPicture(GameLook::Trophy(Data::League.league));
    imgLeague->SetAlpha(honoured ? 1 : 0.5f);
    SetShown(imgMedal, out && honoured);
    for (const Ref<Image>& bar : imgBar) bar->SetPicture(out ? "away" : "home");
    txtTitle->Set(Title());
    txtResultName->Set(beginning ? kuJsonTable::getLocalData("Team_Lang", "INFOTEXT_REGULAR_001") : Main("RECORD"));
    // A rank of 0 or less is shown as 1.
    txtResult->Set(beginning ? kuJsonTable::getLocalRankFormat(std::max(Data::LeagueRanking.ranking.myRank, 1))
                             : Main("INFOTEXT_WL", series.winCount, series.loseCount));
    // After a restart between two rounds, the record of the last series isn't known any more.
    SetShown(panelResult, beginning || series.winCount + series.loseCount > 0);

    SetShown(skeletonGraphic, honoured);
    SpringIn(txtTitle->object(), 0);
    SpringIn(imgLeague->object(), 0.15f);
    GameSound::Play(out ? "lose_show" : "win_show");
    if (imgMedal->OwnActive()) {
        SpringIn(*imgMedal, 0.6f);
        AfterReal(0.6f, [] { GameSound::Play("crowd_applause"); });
    }
    if (!out) MainUIManager::ShowFxConfetti();
    panelTapToContinue->SetActive(false);
    AfterReal(0.6f, [prompt = panelTapToContinue] { SetShown(prompt, true); });
}

/// Leads into the first round, or else home, which tells how the playoffs stand.
void PanelPlayoffAdvance::OnTapToContinue() {
    object().SetActive(false);
    // Leads to the match during the whole first round, not just before its first game.
    Tab().MovePage(Data::League.po_round == PlayoffRound::First && !IsOut() ? PlayPageFlow::Match
                                                                            : PlayPageFlow::MainPage);
}
