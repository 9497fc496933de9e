#pragma once

#include "game/records/Inventory.h"
#include "game/records/League.h"

namespace VX::Data {

/// A chain of chapters with six stages each, played for tickets.
struct PickupGame {
    void SetData(const Json& reply);
    /// Gems for the end of a chapter.
    int ChapterClearReward(int ofChapter) const;
    /// Two stages of a chapter lead off the street into a hall.
    bool IsInHall() const { return stage == 3 || stage == 6; }

    int chapter = 0, stage = 0;  // from 1; the chapter is also its opponents' emblem. Beyond the last: all cleared
    int rewardDollar = 0, rewardExp = 0, rewardBP = 0, rewardSetplayCoin = 0, rewardTacticsCoin = 0;  // for a win
    std::vector<int> chapterClearRewardList;
    Ticket ticket;
    std::shared_ptr<LeagueOpponentInfo> oppInfo = std::make_shared<LeagueOpponentInfo>();
};
extern Only<struct PickupGame> PickupGame;

struct PickupGameResult {
    void SetData(const Json& reply);

    bool win = false;
    int chapRewardCash = 0;  // for the end of a chapter
    int rewardMoney = 0, rewardExp = 0, rewardBP = 0, rewardSetplayCoin = 0, rewardTacticsCoin = 0,
        lvupRewardDollar = 0;
};
extern Only<struct PickupGameResult> PickupGameResult;

}  // namespace VX::Data
