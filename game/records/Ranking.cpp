/*
 * Turns replies about rankings into lists of clubs. Standings replace the list as a whole, while
 * pages of world-wide rankings are merged into it by rank. A page also looks up rivals in
 * LeagueRanking to take over their crests, so that record has to be filled before the page is
 * read.
 */
#include "game/records/Ranking.h"

#include "game/records/Account.h"
#include "game/records/League.h"

namespace VX::Data {

Only<RankingHolder> LeagueRanking, LeagueRankingPrev;
Only<RankingHolder> UserRanking, WeekRanking;
Only<RankingHolder> DualRanking, DualRankingPrev;
Only<struct RankingUserInfo> RankingUserInfo;
namespace {

/// Fills lists with the numbers that stand one behind the other in a row.
void ReadLists(const Json& row, size_t position, std::initializer_list<std::vector<int>*> lists) {
    // The position runs on from list to list. A list takes as many numbers as it already has
    // elements, so it must have its size beforehand.
    for (std::vector<int>* list : lists) {
        for (int& number : *list) number = row[position++].Int();
    }
}

}  // namespace

void RankingInfo::SetData(const Json& row) {
    row.ReadRow(point, rank, nick, level, emblem, league);
    // Columns 6 to 8 are badges and 9 to 14 trophies, which leaves 15 for the tier.
    badge.resize(3);
    trophy.resize(6);
    ReadLists(row, 6, {&badge, &trophy});
    tier = row[15].Int();
}

void Ranking::SetData(const Json& reply) {
    list.clear();
    for (const Json& row : reply["list"]) {
        const auto info = std::make_shared<RankingInfo>();
        // Without a rank of its own, a row gets its place in the reply: the third one gets 3.
        info->rank = int(list.size()) + 1;
        if (!row.ReadMember("rank", info->rank)) row.ReadMember("ranking", info->rank);
        info->point = row["point"].Int();
        info->win = row["win"].Int();
        info->lose = row["lose"].Int();
        info->nick = row["nick"].Text();
        info->level = row["lv"].Int();
        info->emblem = row["emblem"].Int();
        info->league = row["league"].Int();
        if (info->league == 0) info->league = League.league;
        info->number = row["number"].Int();
        row.ReadMember("badge", info->badge);
        row.ReadMember("trophy", info->trophy);
        list.push_back(info);
        // The list and myRankInfo share this row. If no nick matches, the earlier myRankInfo
        // stays.
        if (info->nick == Account.nick) myRankInfo = info;
    }
    myRank = reply["myRank"].Int();
    reply.ReadMember("league", league);
    reply.ReadMember("group", group);
    promotionRanking = reply["promotionRank"].Int();
    playoff = reply["po_need"].Int();
}

void Ranking::SetDataUserRanking(const Json& reply) {
    std::set<int> held;
    for (const auto& info : list) held.insert(info->rank);
    for (const Json& row : reply["list"]) {
        const auto info = std::make_shared<RankingInfo>();
        info->SetData(row);
        // In the own group, a rival with the user's crest wears another one. It wears the same one here.
        const auto rival = Find(LeagueRanking.ranking.list, &RankingInfo::nick, info->nick);
        if (rival && rival->nick != Account.nick) info->emblem = rival->emblem;
        // Pages may overlap: if ranks 1 to 50 are held, a page with 50 to 99 adds 49 rows.
        if (held.insert(info->rank).second) list.push_back(info);
    }
    std::ranges::stable_sort(list, {}, [](const auto& info) { return info->rank; });
}

void Ranking::SetDataMyRank(const Json& reply) {
    // Cleared first, so a reply without the own row leaves null, which PlaceReached answers with
    // 0.
    myRankInfo = nullptr;
    if (const Json row = reply["myRank"]) {
        myRankInfo = std::make_shared<RankingInfo>();
        myRankInfo->SetData(row);
    }
}

int Ranking::GetRankWithNick(std::string_view nick) const {
    const auto info = std::ranges::find(list, nick, [](const auto& row) -> std::string_view { return row->nick; });
    return info == list.end() ? 0 : (*info)->rank;
}

void RankingUserInfo::SetData(const Json& row) {
    // Columns 0 to 8 are read here, so main starts at 9 and sub at 14.
    row.ReadRow(nick, level, emblem, league, value, createdTime, playCount, win, lose);
    ReadLists(
        row, 9,
        {&main, &sub, &league_1st, &league_2nd, &league_top_score, &league_top_3point, &league_top_defense, &badge});
}

void RankingUserInfo::SetDataGroupMember(const Json& row) {
    row.ReadRow(nick, level, emblem);
    ReadLists(row, 3, {&main, &sub, &league_1st, &league_2nd, &badge});
}

}  // namespace VX::Data
