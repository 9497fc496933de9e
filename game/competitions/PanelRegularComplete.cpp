/*
 * Fills the page from the league record at once, then completes it when the server answers with
 * the list of games. Until then the scores are missing and the stake comes from SeasonGoal::Stake;
 * afterwards Rematch may replace it. Celebrate runs beside this on its own timers and hides
 * txtTap, which is also the lock that OnNext checks.
 */
#include "game/competitions/PanelRegularComplete.h"

#include "game/api/League.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/records/Games.h"
#include "game/records/League.h"

using VX::Data::League;

void PanelRegularComplete::Init() {
    object().SetActive(true);
    InitSetting();
    ShowTomorrow();
    Celebrate();
    VX::Http::League::GetPlayInfo(Bind(this, [this](int errorCode) {
        // On an error the page stays as it was first drawn, without scores.
        if (errorCode > 0) return;
        ShowScores();
        const std::string rematch = SeasonGoal::Rematch(League.oppInfoRegular->nick);
        // An empty rematch text keeps the stake that ShowTomorrow has set, as ShowStake("") would
        // hide the line.
        if (!rematch.empty()) ShowStake(rematch);
    }));
}

void PanelRegularComplete::ShowTomorrow() {
    // League.oppInfoRegular must be set before Init, since it is dereferenced here without a
    // check.
    const auto& rival = *League.oppInfoRegular;
    SetShown(tomorrow, SeasonGoal::KnowsTomorrow());
    imgNext->SetPicture(GameLook::Emblem(rival.emblem));
    txtNext->Set(Nick(rival.nick));
    ShowStake(SeasonGoal::Stake(rival.nick));
    goal->Show();
}

void PanelRegularComplete::InitSetting() {
    const MatchTexts::Competition season = MatchTexts::ThisCompetition();
    imgTrophy->SetPicture(GameLook::Trophy(League.league));
    txtBarName->Set(season.name);
    // Stops at the shorter of the two lists. The first title has no dot before it: places A, B, C
    // become "A", "· B", "· C".
    for (size_t i = 0; i < std::min(RegularTitle.size(), season.place.size()); i++)
        RegularTitle[i]->Set((i > 0 ? "· " : "") + season.place[i]);
    txtTodaysGame->Set(MatchTexts::Main("GAME_TYPE_0001") + "(" +
                       Counted(League.playCountRegularToday, League.playCountRegularMax) + ")");
    txtWinLose->Set(Format("<color=gain>{0}</color>/<color=loss>{1}</color>", League.win, League.lose));
    GoldImg->SetPicture(GameLook::Reward(League.fullGameRewardType));
    txtGoldCount->Set(Format("{0:n0}", League.fullGameRewardValue));
    for (size_t game = 0; game < ProgressBar.size(); game++)
        SetShown(ProgressBar[game], int(game) < League.playCountRegularToday);
}

void PanelRegularComplete::ShowStake(const std::string& stake) {
    txtStake->Set(stake);
    SetShown(txtStake, !stake.empty());
}

/// Shows today's scores: they are the newest of the season.
void PanelRegularComplete::ShowScores() {
    const auto& games = VX::Data::PlayInfoList.list;
    // The list may hold fewer games than the day's count, so the smaller number keeps the index
    // below in range.
    const size_t today = std::min(games.size(), size_t(League.playCountRegularToday));
    for (size_t n = 0; n < std::min(txtScore.size(), today); n++) {
        // Turns the order round, so that the scores run from the day's first game to its last.
        // With 3 games today, n = 0 reads games[2] and n = 2 reads games[0].
        const auto& game = *games[today - 1 - n];
        txtScore[n]->Set(Format("<color={0}>{1}:{2}</color>", game.win ? "gain" : "loss", game.score, game.scoreRight));
    }
}

/// The server has paid the bonus with the last game, but the counter only shows it now.
void PanelRegularComplete::Celebrate() {
    constexpr float marks = 0.3f, apart = 0.08f, flight = 1.1f;
    SpringIn(GoldImg->object(), 0.1f);
    // The marks follow one another: the first starts at 0.3, the third at 0.3 + 2 * 0.08 = 0.46.
    for (size_t game = 0; game < ProgressBar.size(); game++) SpringIn(*ProgressBar[game], marks + apart * float(game));
    GameSound::Play("Pmg_e_unlockstage");
    txtTap->object().SetActive(false);  // a second tap on the box score's button isn't meant for this page
    AfterReal(flight, [self = Ref(this)] {
        if (!self) return;
        self->txtTap->object().SetActive(true);
        constexpr int icons = 5;
        // If the page is no longer active or there is no bonus, nothing flies and the top bar is
        // just set anew.
        if (League.fullGameRewardValue > 0 && self->object().Active())
            Hub().AnimationGet(League.fullGameRewardType, self->GoldImg->Middle(), icons);
        else
            Hub().TopUIFirstSetting();
    });
}

void PanelRegularComplete::OnNext() {
    // Taps are ignored until Celebrate has shown txtTap again, and while the league day still has
    // games to play.
    if (!txtTap->object().OwnActive() || !League.IsRegularComplete()) return;
    Tab().MovePage(PlayPageFlow::MainPage);
}
