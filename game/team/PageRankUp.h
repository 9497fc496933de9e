/// A player's new rank: a light runs over his ratings and stops at those that have risen. New players are shown here,
/// too.
#pragma once

#include "game/core/PageBase.h"
#include "game/records/PlayerList.h"

class PageRankUp : public PageBase {
public:
    using PageBase::Open;
    /// Before the request, whose reply changes the player.
    void SavePrevStats(const VX::Data::Player& player);
    /// Which ratings have risen, by their numbers from 1, and what has been added to each by now.
    void Open(std::shared_ptr<VX::Data::Player> player, std::vector<int> statIndex, std::vector<int> stats, int count);
    void OpenNewPlayer(std::shared_ptr<VX::Data::Player> player);

private:
    NAMES(PageRankUp)
};
