/*
 * Keeps the line-up, the club's players and its legends, and fills them from the server's Json.
 * PlayerList holds the players themselves, Deck only their ids, so a team is found by looking each
 * id up in `list`. Remove drops a player together with his stored record, while SetDataRetire
 * moves players from `list` to `retireList`. A legend's state is written by PackLegendData and
 * read back by SetDataStats, and the two must agree on names and on the order of the figures.
 */
#include "game/records/PlayerList.h"

#include "engine/core/Log.h"
#include "engine/json/JsonBuilder.h"
#include "game/core/ShirtNumber.h"
#include "game/records/League.h"

namespace VX::Data {

Only<struct Deck> Deck;
Only<struct PlayerList> PlayerList;
Only<struct LegendList> LegendList;

void Deck::SetData(const Json& reply) {
    reply.ReadMember("main", main);
    reply.ReadMember("sub", sub);
    reply.ReadMember("option", option);
}

// Puts 0 in his place instead of erasing it, since a slot is a position in the list: without 7,
// {4, 7, 9} becomes {4, 0, 9}, and 9 keeps his slot.
void Deck::Remove(int itemId) {
    std::ranges::replace(main, itemId, 0);
    std::ranges::replace(sub, itemId, 0);
}

// ---- The roster

namespace {

/// A row without the number of a card would become a player without name and face.
bool IsPlayer(const Json& row) {
    if (row[0].Int() > 0) return true;
    Log::Error("the server sent something that is no player");
    return false;
}

}  // namespace

void PlayerList::SetData(const Json& rows) {
    list.clear();
    retireList.clear();
    for (const Json& row : rows) {
        if (!IsPlayer(row)) continue;
        const auto player = std::make_shared<Player>();
        player->isUser = true;
        player->SetData(row);
        list.push_back(player);
        // A player whose seasons are over stands in both lists, so Get still finds him until
        // Remove or SetDataRetire takes him out of `list`.
        if (player->SeasonAvailable() <= 0) retireList.push_back(player);
    }
    std::ranges::stable_sort(retireList, std::greater(), [](const auto& player) { return player->stat.GRADE; });
}

void PlayerList::AddNewPlayer(int itemId, const Json& number) {
    if (!itemId || Get(itemId)) return;
    const auto player = std::make_shared<Player>();
    player->isUser = true;
    if (number) player->number = number.Int();
    player->SetData(itemId);
    player->seasonBegin = League.season;
    list.push_back(player);
}

int PlayerList::FreeNumber(int usual) const {
    std::set<int> worn;
    for (const auto& own : list) worn.insert(own->stat.BACK_NUM);
    return FreeShirtNumber(usual, worn);
}

void PlayerList::Remove(const std::shared_ptr<Player>& player) {
    if (!player) return;
    const std::shared_ptr<Player> leaving = player;  // the caller's reference may stand in one of the lists
    leaving->record.Delete();
    std::erase(list, leaving);
    std::erase(retireList, leaving);
}

void PlayerList::SetDataRetire(const Json& reply) {
    retireList.clear();
    for (const Json& id : reply["list"]) {
        // Get searches only `list`, so an id that is unknown, or that comes a second time after he
        // was taken out, adds nothing. His stored record stays, unlike after Remove.
        if (const auto player = Get(id.Int())) {
            retireList.push_back(player);
            std::erase(list, player);
        }
    }
}

std::shared_ptr<Player> PlayerList::GetMainTeamAt(int slot) const {
    const auto player = std::ranges::find(list, slot, [](const auto& p) { return p->GetMainTeamIndex(); });
    // Players who aren't starters report -1, so a search for slot -1 would hit one of them; the
    // check for a negative slot turns that away.
    return player == list.end() || slot < 0 ? nullptr : *player;
}

Rows<Player> PlayerList::Team(const std::vector<int>& ids) const {
    Rows<Player> team;
    for (int id : ids) {
        const auto player = Get(id);
        // Skips the 0 that Deck::Remove leaves, ids without a player and repeats, so ids 7, 0, 9,
        // 7 give players 7 and 9. A place in the result therefore need not be the slot.
        if (player && std::ranges::find(team, player) == team.end()) team.push_back(player);
    }
    return team;
}

std::shared_ptr<Player> PlayerList::GetLastByOrder() const {
    const auto player = std::ranges::max_element(list, {}, [](const auto& p) { return p->orderId; });
    return player == list.end() ? nullptr : *player;
}
std::shared_ptr<Player> PlayerList::GetFirstByOrder() const {
    const auto player = std::ranges::min_element(list, {}, [](const auto& p) { return p->orderId; });
    return player == list.end() ? nullptr : *player;
}

int PlayerList::GetNewItemCount() const {
    return int(std::ranges::count_if(list, [](const auto& player) { return player->newItem; }));
}
void PlayerList::ClearNewItemCount() {
    for (const auto& player : list) player->newItem = false;
}
void PlayerList::ClearUpdatedItem() {
    for (const auto& player : list) player->bUpdated = false;
}

// ---- Legends

namespace {

/// The figures of a legend's career that follow those of the box score.
constexpr struct {
    Stored<int> (PlayerRecord::*played)() const;
    int PlayerRecordLegend::*told;
} careerCounts[] = {{&PlayerRecord::Season, &PlayerRecordLegend::Season},
                    {&PlayerRecord::Game, &PlayerRecordLegend::Game},
                    {&PlayerRecord::Regular, &PlayerRecordLegend::Regular},
                    {&PlayerRecord::PlayOff, &PlayerRecordLegend::PlayOff},
                    {&PlayerRecord::Pickup, &PlayerRecordLegend::Pickup},
                    {&PlayerRecord::BestScorePlayer, &PlayerRecordLegend::BestScorePlayer},
                    {&PlayerRecord::Best3P, &PlayerRecordLegend::Best3P},
                    {&PlayerRecord::BestDef, &PlayerRecordLegend::BestDef}};

std::span<const int> Numbered(const Ratings& ratings) { return std::span(ratings).subspan(1); }

void ReadRatings(const Json& list, Ratings& ratings) {
    // Rating 1 comes from place 0 of the list, the reverse of Numbered, which leaves out the
    // unused place. A missing list leaves the ratings as they are.
    for (size_t rating = 1; list && rating <= 10; rating++) ratings[rating] = list[rating - 1].Int();
}

}  // namespace

// Has to run before PlayerList::Remove, because the career comes from the stored record that
// Remove deletes.
std::string Legend::PackLegendData(const Player& player) {
    JsonBuilder legend;
    legend["ID"] = player.itemId;
    legend["SEASON"] = player.seasonBegin;
    legend["RANK"] = player.Rank();
    legend["OVR"] = player.stat.Overall();
    legend["STAT"]["SKILL"] = player.stat.S_SKILL;
    legend["STAT"]["STAMINA"] = player.stat.STAMINA;
    legend["STAT"]["STAT"] = Numbered(player.stat.STAT);
    legend["STAT"]["INCR"] = Numbered(player.statIncrement);
    legend["STAT"]["MAX"] = Numbered(player.stat.STAT_MAX);
    std::vector<int> career;
    // The sums are taken once, in the capture, since each call of Career() reads all figures from
    // storage. REB goes in as a whole number, for `career` holds ints.
    ForEachCareerFigure([&, sums = player.record.Career()](const BoxScoreLine&, auto figure) {
        career.push_back(Whole(sums.*figure));
    });
    // The packed list has no names, only places: nine figures of the box score take 0 to 8, these
    // eight counts 9 to 16. Another order in `careerCounts` or `boxScore` would make SetDataStats
    // misread legends that are already packed.
    for (const auto& count : careerCounts) career.push_back((player.record.*count.played)());
    legend["RECORD"] = career;
    return legend.QuotedText();
}

void Legend::SetDataStats(const Json& source) {
    const Json legend = source.IsObject() ? source : Json::Parse(std::string(source.RawText()));
    if (!legend.Has("ID")) return;
    itemId = legend["ID"].Int();
    seasonBegin = legend["SEASON"].Int();
    rankId = legend["RANK"].Int();
    overall = legend["OVR"].Int();
    if (const Json own = legend["STAT"]) {
        stat.S_SKILL = own["SKILL"].Int();
        stat.STAMINA = own["STAMINA"].Int();
        ReadRatings(own["STAT"], stat.STAT);
        ReadRatings(own["INCR"], statIncrement);
        ReadRatings(own["MAX"], stat.STAT_MAX);
    }
    if (const Json career = legend["RECORD"]) {
        size_t place = 0;
        ForEachCareerFigure([&]<class Number>(const BoxScoreLine&, Number PlayerInstantRecord::*figure) {
            recordLegend.*figure = Number(career[place++].Int());
        });
        for (const auto& count : careerCounts) recordLegend.*count.told = career[place++].Int();
    }
}

void Legend::SetData(const Json& row) {
    int id = 0;
    row.ReadRow(id, seasonBegin, rankId, overall);
    // The row tells only the rank, and each rank has ten levels, so rank 3 gives rank level 21.
    rankLv = Whole(10.0 * (rankId - 1.0) + 1);  // the first of that rank
    SetData(id);
}

void LegendList::SetData(const Json& reply) {
    const Json rows = reply["list"];
    // A reply without the list keeps the legends read before.
    if (!rows) return;
    list.clear();
    for (const Json& row : rows) {
        if (!IsPlayer(row)) continue;
        list.push_back(std::make_shared<Legend>());
        list.back()->SetData(row);
    }
}

std::shared_ptr<Legend> LegendList::Get(int itemId, int season) const {
    for (const auto& legend : list) {
        if (legend->itemId == itemId && legend->seasonBegin == season) return legend;
    }
    return nullptr;
}

}  // namespace VX::Data
