/*
 * Fills a popup with what the regular places and the playoff ends of a league season pay. The
 * static opener asks for the amounts of the club's present league and opens the popup from the
 * callback. The popup takes no arguments but reads shared records, so it must not be opened before
 * the answer is in.
 */
#include "game/competitions/PopupRankSeasonReward.h"

#include "game/api/League.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Competitions.h"
#include "game/records/League.h"
#include "game/records/Ranking.h"

namespace {

void ShowRewards(const std::vector<Ref<Text>>& places, const std::vector<int>& rewards) {
    // The shorter list sets the end, so texts without an amount keep what they had. Negative
    // amounts become 0 before the cast, since -1 would turn into a huge unsigned number.
    for (size_t place = 0; place < std::min(places.size(), rewards.size()); place++)
        places[place]->Set(GameInfo::NumberToUnitString(uint64_t(std::max(rewards[place], 0)), 2));
}

}  // namespace

void PopupRankSeasonReward::OpenFrom(Component& page) {
    VX::Http::League::GetSeasonReward(VX::Data::League.league, Bind(&page, [&page](int errorCode) {
                                          if (errorCode <= 0 && page.IsShown()) Hub().Open<PopupRankSeasonReward>();
                                      }));
}

void PopupRankSeasonReward::Shown() {
    const auto& rewards = VX::Data::LeagueSeasonReward;
    imgLeague->SetPicture(GameLook::Trophy(rewards.rewardLeague));
    txtLeague->Set(MatchTexts::Main("INFOTEXT_LEAGUE_0001", rewards.rewardLeague));
    constexpr const char* ends[] = {"INFOTEXT_FINALWIN", "INFOTEXT_FINAL", "INFOTEXT_SEMI", "INFOTEXT_PO"};
    for (size_t place = 0; place < std::min(std::size(ends), playoffRank.size()); place++)
        playoffRank[place]->Set(MatchTexts::Main(ends[place]));
    const auto& standings = VX::Data::LeagueRanking.ranking;
    // The place counts only if the table in memory is of the rewarded league. Otherwise own is 0,
    // which matches no row, as rows count from 1.
    const int own = standings.league == rewards.rewardLeague ? standings.PlaceReached() : 0;
    for (size_t place = 0; place < regularRank.size(); place++) {
        regularRank[place]->Set(kuJsonTable::getLocalRankFormat(int(place) + 1));
        regularPlaces[place]->SetLook(int(place) + 1 == own ? "mine" : "well");
    }
    ShowRewards(playoffReward, rewards.poReward);
    ShowRewards(regularReward, rewards.rankReward);
}
