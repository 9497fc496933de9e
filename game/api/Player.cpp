/*
 * Brings the player list into line with the server's replies when players grow, leave or are
 * replaced. The parsers find a player by his item id, and those for departures share `Leave` and
 * `FillUp`. Rewards go to `Data::Reward`, and progress is counted for the missions.
 */
#include "game/api/Player.h"

#include "game/records/Account.h"
#include "game/records/Missions.h"
#include "game/records/PlayerList.h"
#include "game/records/Reward.h"

namespace VX::Http {
namespace {

void Leave(int itemId) { Data::PlayerList.Remove(Data::PlayerList.Get(itemId)); }

/// Adds the young players who take the places of those who have left.
void FillUp(const Json& reply) {
    size_t place = 0;
    // "fill" and "numbers" run side by side: the second id in "fill" takes the second entry of
    // "numbers". The deck follows afterwards, as it may name players who were only just added.
    for (int itemId : reply["fill"].Ints()) Data::PlayerList.AddNewPlayer(itemId, reply["numbers"][place++]);
    if (const Json deck = reply["deck"]) Data::Deck.SetData(deck);
}

}  // namespace

void PlayerRes::LevelUp(const Json& reply) {
    const Json info = reply["itemInfo"];
    if (const Json money = reply["money"]) Data::Account.money = Data::Balance(money);
    // An id that the list doesn't hold is skipped, while the money and the count below are still
    // taken from the reply.
    if (const auto player = Data::PlayerList.Get(info["itemId"].Int())) {
        player->UpdateLevelUp(info["exp"].Int(), info["level_hidden"].Int(), info["rank_level"].Int());
    }
    if (const Json count = reply["count"]) Data::Count(deeds::levelUp, count.Int());
}

void PlayerRes::RankUp(const Json& reply) {
    const Json info = reply["itemInfo"];
    const auto player = Data::PlayerList.Get(info["itemId"].Int());
    if (!player) return;
    player->UpdateRankUp(info["exp"].Int(), info["level_hidden"].Int(), info["rank_level"].Int(), info["stat"].Ints(),
                         info["statIndex"].Ints());
    // Asked only after `UpdateRankUp`, so that the new rank decides whether the deed counts.
    if (player->IsMaxLv()) Data::Count(deeds::topRank);
}

void PlayerRes::Sell(const Json& reply) {
    Leave(reply["itemId"].Int());
    Data::Reward.Renew(reply);
}

void PlayerRes::RetirePlayer_35(const Json& reply) {
    Data::Reward.SetData(reply);
    Leave(reply["id"].Int());
    FillUp(reply);
}

void PlayerRes::ResetPlayer_35(const Json& reply) {
    Data::Reward.SetData(reply);
    // The old entry has to go first: the new one has the same id, and in the other order `Leave`
    // would look up an id that is there twice.
    Leave(reply["id"].Int());
    Data::PlayerList.AddNewPlayer(reply["id"].Int(), reply["number"]);
}

void PlayerRes::RetirePlayers_12(const Json& reply) {
    if (const Json list = reply["list"]) {
        // Cleared only when a list has come; a reply without one keeps the earlier retirements.
        // The first number of each row is the item id, which is noted before the player leaves.
        Data::PlayerList.retired.clear();
        for (const Json& row : list) {
            Data::PlayerList.retired.emplace_back(row[0].Int(), row[1].Int());
            Leave(row[0].Int());
        }
    }
    FillUp(reply);
    Data::Reward.SetDataAsset(reply);
}

void PlayerRes::GetLegend(const Json& reply) {
    // A legend that isn't in the list is ignored, so his stats find a place only once the list has
    // him.
    if (const auto legend = Data::LegendList.Get(reply["id"].Int(), reply["season"].Int())) {
        legend->SetDataStats(reply["data"]);
    }
}

void PlayerRes::LegendList(const Json& reply) { Data::LegendList.SetData(reply); }

}  // namespace VX::Http
