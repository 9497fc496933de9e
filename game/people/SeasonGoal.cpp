#include "game/people/SeasonGoal.h"

#include "game/api/League.h"
#include "game/core/GameLook.h"
#include "game/core/Tour.h"
#include "game/people/MatchTexts.h"
#include "game/records/Competitions.h"
#include "game/records/Games.h"
#include "game/records/Ranking.h"

namespace Data = VX::Data;
using MatchTexts::Main;

namespace {

/// A club, or a round of the playoffs.
struct Line {
    bool own = false;
    std::string place, picture, name, points;
    int prize = 0;  // gems at the season's end; 0 also before they are known
};

bool PrizesKnown() { return Data::LeagueSeasonReward.rewardLeague == Data::League.league; }

int Prize(const std::vector<int>& prizes, int place) {
    return PrizesKnown() && place >= 1 && place <= int(prizes.size()) ? prizes[size_t(place) - 1] : 0;
}

Line InTable(int place) {
    const Data::RankingInfo& club = *Data::LeagueRanking.ranking.list[size_t(place) - 1];
    return {place == std::max(Data::LeagueRanking.ranking.myRank, 1),
            kuJsonTable::getLocalRankFormat(club.win + club.lose > 0 ? place : 0),
            GameLook::Emblem(club.emblem),
            Nick(club.nick),
            kuJsonTable::getLocalFormatData("Rank_Lang", "INFOTEXT_POINT_NUM", club.point),
            Prize(Data::LeagueSeasonReward.rankReward, place)};
}

/// How the season may end, with the champion's gems.
Line Title() {
    const std::string name = MatchTexts::PlayoffEnd(PlayoffRound::Champion);
    const int gems = Prize(Data::LeagueSeasonReward.poReward, 1);
    return {false, "", GameLook::Trophy(Data::League.league), name, "", gems};
}

/// Before its first game, the places in the table mean nothing yet.
bool IsSeasonNew() {
    const Data::RankingInfo& leader = *Data::LeagueRanking.ranking.list.front();
    return leader.win + leader.lose == 0;
}

/// The club and the next place that pays more. The leader sees the club that follows him.
std::vector<Line> InSeason(int own, int clubs) {
    if (IsSeasonNew()) {
        Line club = InTable(own);
        club.place = "", club.prize = 0;
        return {Title(), club};
    }
    const int paid = PrizesKnown() ? int(Data::LeagueSeasonReward.rankReward.size()) : clubs;
    const int other = own == 1 ? 2 : std::min(own - 1, paid);
    if (other < 1 || other > clubs) return {};
    return {InTable(std::min(own, other)), InTable(std::max(own, other))};
}

/// The club in its round, and what comes after it. A club that doesn't play any more sees its place.
std::vector<Line> InPlayoffs(int own) {
    const auto& prizes = Data::LeagueSeasonReward.poReward;  // the champion's comes first
    const int round = Data::League.po_round, next = round + 1, last = PlayoffRound::Champion;
    Line club = InTable(own);
    if (round == 0 || Data::LeaguePlayoff.table.gameover) return {club};
    club.place = club.points = "";
    club.prize = Prize(prizes, last - round + 1);
    const std::string reached = next < last ? MatchTexts::PlayoffRound(next) : MatchTexts::PlayoffEnd(last);
    return {{false, "", GameLook::Trophy(Data::League.league), reached, "", Prize(prizes, last - next + 1)}, club};
}

constexpr int lastDay = 6;  // of the regular season

/// After its last game nobody can catch anybody.
bool IsSeasonPlayed() {
    return Data::LeaguePlayoff.isPlayoffDay || (Data::League.days >= lastDay && Data::League.IsRegularComplete());
}

/// Only the other club, with a word that tells what to do about it, and what that is worth.
std::vector<Line> Rival(const std::vector<Line>& lines) {
    if (lines.size() < 2 || IsSeasonNew() || IsSeasonPlayed()) return {};
    const bool leads = lines[0].own;
    Line rival = lines[leads ? 1 : 0];
    rival.name = Main(leads ? "GOAL_HOLD_OFF" : "GOAL_CATCH", rival.name);
    if (leads) rival.place = "", rival.prize = lines[0].prize;
    return {rival};
}

}  // namespace

void SeasonGoal::Show() {
    const auto& table = Data::LeagueRanking.ranking;
    const int own = std::max(table.myRank, 1), all = int(table.list.size());
    std::vector<Line> lines;
    if (own <= all) lines = Data::LeaguePlayoff.isPlayoffDay ? InPlayoffs(own) : InSeason(own, all);
    if (clubs.size() == 1) lines = Rival(lines);
    if (Tour::IsFirstEvening()) lines.clear();  // it isn't about a season yet
    object().SetActive(!lines.empty());
    for (size_t row = 0; row < clubs.size(); row++) {
        clubs[row]->object().Parent()->SetActive(row < lines.size());
        if (row >= lines.size()) continue;
        const Line& line = lines[row];
        clubs[row]->SetPicture(line.own ? "mine" : "row");
        places[row]->Set(line.place);
        SetShown(places[row], !line.place.empty());
        emblems[row]->SetPicture(line.picture);
        nicks[row]->Set(line.name);
        points[row]->Set(line.points);
        prizes[row]->Set(std::to_string(line.prize));
        prizes[row]->object().Parent()->SetActive(line.prize > 0);
    }
    if (PrizesKnown()) return;
    VX::Http::League::GetLeaguePrizes(Data::League.league, Bind(this, [this](int errorCode) {
                                          if (errorCode <= 0 && PrizesKnown()) Show();
                                      }));
}

bool SeasonGoal::KnowsTomorrow() { return Data::League.days < lastDay && !Data::League.oppInfoRegular->nick.empty(); }

/// A win brings one point more than a defeat, so a game moves two clubs by one point against each other.
std::string SeasonGoal::Stake(const std::string& rival) {
    const auto& table = Data::LeagueRanking.ranking;
    const auto other = Data::Find(table.list, &Data::RankingInfo::nick, rival);
    if (!other || table.PlaceReached() == 0) return "";
    const auto lead = [&](const Data::RankingInfo& club) { return club.point - table.myRankInfo->point; };
    if (lead(*other) == 1) return Main("RIVAL_LEVEL");
    if (lead(*other) == 0) return Main(other->rank < table.myRank ? "RIVAL_PASS" : "RIVAL_PASSES");
    const bool first = table.myRank == 1;
    const Data::RankingInfo& neighbour = *table.list.at(size_t(first ? 1 : table.myRank - 2));
    if (first) return lead(neighbour) < 0 ? Main("RIVAL_LEAD") : "";
    return lead(neighbour) == 0 ? Main("RIVAL_ABOVE", Nick(neighbour.nick)) : "";  // the server lets them lose
}

std::string SeasonGoal::Rematch(const std::string& rival) {
    const auto last = Data::Find(Data::PlayInfoList.list, &Data::PlayInfo::nickRight, rival);  // the newest comes first
    return last && last->win == 0 ? Main("RIVAL_WON") : "";
}
