#pragma once

#include "game/records/Player.h"

namespace VX::Data {

/// The line-up, as players' ids.
struct Deck {
    /// Lists that the reply lacks stay.
    void SetData(const Json& reply);
    void Remove(int itemId);

    std::vector<int> main, sub;  // five starters, and the player who comes on for each
    std::vector<int> option;     // the starters' slots in the order in which plays are made for them
};
extern Only<struct Deck> Deck;

/// The club's players.
struct PlayerList {
    /// Fills the list after a login.
    void SetData(const Json& rows);
    std::shared_ptr<Player> Get(int itemId) const { return Find(list, &Player::itemId, itemId); }
    bool IsMax() const { return int(list.size()) >= maxPlayer; }
    /// `number` is that on the player's shirt, as the server has sent it.
    void AddNewPlayer(int itemId, const Json& number = {});
    /// Removes the player and everything that this device has stored about him.
    void Remove(const std::shared_ptr<Player>& player);
    /// Removes the players whom the reply lists, who retire together.
    void SetDataRetire(const Json& reply);

    std::shared_ptr<Player> GetMainTeamAt(int slot) const;
    /// The starter for whom plays are made first. He represents the club on the front page.
    std::shared_ptr<Player> Star() const { return Deck.option.empty() ? nullptr : GetMainTeamAt(Deck.option.front()); }
    /// Starters and bench in the order of their slots, without players who have left.
    Rows<Player> GetMainTeam() const { return Team(Deck.main); }
    Rows<Player> GetSubTeam() const { return Team(Deck.sub); }
    std::shared_ptr<Player> GetByOrder(int orderId) const { return Find(list, &Player::orderId, orderId); }
    std::shared_ptr<Player> GetLastByOrder() const;
    std::shared_ptr<Player> GetFirstByOrder() const;
    /// The shirt number for a new man whose card has that one, which somebody may wear already.
    int FreeNumber(int usual) const;
    int GetNewItemCount() const;
    void ClearNewItemCount();
    void ClearUpdatedItem();

    Rows<Player> list;
    Rows<Player> retireList;                   // players whose time is over, the best first; the play tab lets them go
    std::vector<std::pair<int, int>> retired;  // the players who last retired together
    int maxPlayer = 16, maxRank = 1;
    double retireRankP = 0, retireRankP_Dollar = 0;  // what each rank adds to a retirement's gems and dollars

private:
    Rows<Player> Team(const std::vector<int>& ids) const;
};
extern Only<struct PlayerList> PlayerList;

/// A player who has retired as a legend, in the state of that day. `seasonBegin` tells him from another legend with the
/// same card.
class Legend : public Player {
public:
    /// Packs what the server keeps of a legend.
    static std::string PackLegendData(const Player& player);
    /// Reads what PackLegendData has packed, as an object or as its text.
    void SetDataStats(const Json& legend);

    using Player::SetData;
    /// Reads a row of the list of legends.
    void SetData(const Json& row) override;

    PlayerRecordLegend recordLegend;
    int rankId = 1, overall = 0;
};

struct LegendList {
    void SetData(const Json& reply);
    std::shared_ptr<Legend> Get(int itemId, int season) const;

    Rows<Legend> list;
};
extern Only<struct LegendList> LegendList;

}  // namespace VX::Data
