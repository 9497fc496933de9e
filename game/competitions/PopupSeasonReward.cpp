/*
 * Sums up a finished season from the shared LeagueSeasonReward record: places and their pay, three
 * player honours, the coming league and newly won badges. Shown fills the blocks in one go, while
 * the badges follow in a routine that pauses between them. Results are pointers that may be null,
 * and a missing one shows a dash.
 */
#include "game/competitions/PopupSeasonReward.h"

#include "engine/services/Preferences.h"
#include "game/competitions/PopupPlayInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Badge.h"

namespace Data = VX::Data;
using MatchTexts::Main;

void PopupSeasonReward::Shown() {
    const auto& season = Data::LeagueSeasonReward;
    // The league is stored as soon as the popup is shown, not when it is closed, so a session that
    // ends in between still counts it as greeted.
    greeted = season.league;
    imgLeague->SetPicture(GameLook::Trophy(season.league));
    txtLeague->Set(Main("INFOTEXT_LEAGUE_0001", season.league));
    txtGroup->Set(Main("INFOTEXT_GROUP_0001", season.group));
    ShowPlaces();
    Show(0, {season.bestScoreResult, txtBestGoalPlayer, txtBestGoalPlayerAvg, txtBestGoalPlayerReward, "AWARD_POINTS",
             true});
    Show(1, {season.best3PointResult, txtBest3PointPlayer, txtBest3PointPlayerAvg, txtBest3PointPlayerReward,
             "AWARD_THREES"});
    Show(2, {season.bestReboundResult, txtBestDefensePlayer, txtBestDefensePlayerAvg, txtBestDefensePlayerReward,
             "AWARD_REBOUNDS"});
    ShowNextLeague();
    badges = ShowBadges();
}

void PopupSeasonReward::ShowPlaces() {
    const auto& season = Data::LeagueSeasonReward;
    const auto worth = [](const auto& result) { return result ? Format("{0:n0}", result->value) : "-"; };
    txtRegularRank->Set(season.leagueResult ? kuJsonTable::getLocalRankFormat(season.leagueResult->rank) : "-");
    txtRegularReward->Set(worth(season.leagueResult));
    txtPlayoffReward->Set(worth(season.playoffResult));
    if (!season.playoffResult) return txtPlayoffRank->Set("-");
    const int rank = season.playoffResult->rank;  // 1 for the champion to 4 for the first round
    const bool played = rank >= 1 && rank <= 4;
    // PlayoffEnd counts the other way round: rank 1 asks for 4, and rank 4 for 1. Ranks outside 1
    // to 4 take the smaller words instead, where 0 and above pass true and negative ones false.
    const std::string end = played ? MatchTexts::PlayoffEnd(5 - rank)
                                   : Format("<size=48>{0}</size>", MatchTexts::WithoutPlayoffs(rank >= 0));
    txtPlayoffRank->Set(rank == 1 ? Format("<color=gold>{0}</color>", end) : end);
}

void PopupSeasonReward::Show(size_t row, const Award& award) {
    const auto& [won, player, figure, reward, unit, perGame] = award;
    awards.at(row)->SetAlpha(won ? 1 : 0.45f);
    // At least 1, so a count of 0 cannot divide by zero. With perGame, 250 points in 10 games show
    // as 25; the other awards divide by 1 and show the sum.
    const int games = won && perGame ? std::max(won->count, 1) : 1;
    player->Set(won ? kuJsonTable::getLocalData("PlayerName_Lang", Format("PLAYER_{0:D3}", won->itemId)) : "-");
    reward->Set(won ? Format("{0:n0}", won->value) : "-");
    figure->Set((won ? Format("{0:0.#}", double(won->point) / games) : "-") + " " + Main(unit));
}

void PopupSeasonReward::ShowNextLeague() {
    const auto& season = Data::LeagueSeasonReward;
    // A smaller number is a higher league: from 3 to 2 is up. Going down is neither stays nor up,
    // so it shows notPromoted together with prevTrophy and imgWay.
    const bool stays = season.nextLeague == season.league, up = season.nextLeague < season.league;
    prevTrophy->SetPicture(GameLook::Trophy(season.league));
    SetShown(prevTrophy, !stays);
    SetShown(imgWay, !stays);
    SetShown(promoted, up);
    SetShown(notPromoted, !up);
    for (const Ref<Image>& cup : imgNextLeague) cup->SetPicture(GameLook::Trophy(season.nextLeague));
    for (const Ref<Text>& words : txtPromotionDesc)
        words->Set(stays ? Main("DES_LEAGUECHANGE_002") : Main("DES_LEAGUECHANGE", season.nextLeague));
    if (up) CelebratePromotion();
}

/// First the word, then with a bang the cup that the club will play for.
void PopupSeasonReward::CelebratePromotion() {
    constexpr float wordComes = 0.35f, cupComes = 0.8f;
    ::SpringIn(txtPromoted->object(), wordComes);
    ::SpringIn(imgNextLeague.front()->object(), cupComes);
    GameSound::Play("win_show");
    // The popup can be closed or destroyed within these 0.8 seconds, so the callback checks for
    // both before it plays or shows anything.
    AfterReal(cupComes, [self = Ref(this)] {
        if (!self || !self->IsOpen()) return;
        GameSound::Play("show_levelup");
        GameSound::Play("crowd_roar");
        MainUIManager::ShowFxConfetti();
    });
}

Routine PopupSeasonReward::ShowBadges() {
    using Type = Data::BadgeMissionType;
    constexpr std::pair<int, const char*> missionTypes[] = {
        {Type::WeekRank1st, "WeekRank1st"}, {Type::WeekRank2nd, "WeekRank2nd"},   {Type::WeekRank3rd, "WeekRank3rd"},
        {Type::Best3Point, "Best3Point"},   {Type::BestDefender, "BestDefender"}, {Type::BestScore, "BestScore"}};
    for (const auto& [type, name] : missionTypes) {
        const auto badge = Find(Data::Badge.list, &Data::BadgeInfo::mission_type, type);
        const std::string key = std::string("BadgeUpdate_") + name;
        if (!badge || !badge->unlocked || Preferences::Int(key) != 0) continue;
        MainUIManager::UnLockUpdateBadgeSeasonReward(type);
        // Saved before the wait, so the badge is not shown again if the popup goes away during
        // that second.
        Preferences::Set(key, 1);
        Preferences::Save();
        co_await RealSeconds(1);
    }
}

void PopupSeasonReward::OnClose() {
    // The second argument picks the season, as in Rank, which passes IsCurSeason there: false is
    // the last one.
    Hub().Get<PopupPlayInfo>().Open(PopupPlayInfo::Bracket, false, true);
    ClosePopup();
}
