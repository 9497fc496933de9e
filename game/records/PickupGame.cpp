/*
 * Reads the state of the chapter game and, after a match, its result. Info and reward are optional
 * blocks: one that is missing leaves the earlier values in place, so a reply may update just a
 * part.
 */
#include "game/records/PickupGame.h"

#include "game/records/Competitions.h"

namespace VX::Data {

Only<struct PickupGame> PickupGame;
Only<struct PickupGameResult> PickupGameResult;

void PickupGame::SetData(const Json& reply) {
    if (const Json info = reply["info"]) {
        chapter = info["chapter"].Int();
        stage = info["stage"].Int();
        LocalTime time;
        time.ReadFrom(info["ticketTime"]);
        ticket.Init(info["ticket"].Int(), info["ticketMax"].Int(), time, info["ticketRegenMinute"].Int());
    }
    if (const Json reward = reply["reward"]) {
        rewardDollar = reward["rewardMoney"].Int();
        rewardExp = reward["rewardExp"].Int();
        rewardBP = reward["rewardBP"].Int();
        rewardSetplayCoin = reward["rewardSetplay"].Int();
        rewardTacticsCoin = reward["rewardTactics"].Int();
    }
    reply.ReadMember("clearRewardList", chapterClearRewardList);
    if (reply.Has("oppInfo")) {
        const int chapters = int(chapterClearRewardList.size());
        oppInfo->SetData(reply);
        // Relies on the reward list read above, whose length serves as the number of chapters.
        // With 10 chapters, chapter 11 shows emblem 10; with an empty list there is no cap.
        oppInfo->emblem = chapters > 0 ? std::min(chapter, chapters) : chapter;
        oppInfo->SetDefaultOption();
    }
}

int PickupGame::ChapterClearReward(int ofChapter) const {
    // Chapters count from 1, so chapter 1 reads index 0. The lower bound is tested before the
    // cast, as a negative number would turn into a huge size.
    const bool known = ofChapter >= 1 && size_t(ofChapter) <= chapterClearRewardList.size();
    return known ? chapterClearRewardList[size_t(ofChapter) - 1] : 0;
}

void PickupGameResult::SetData(const Json& reply) {
    // Without this member, win keeps the value of the match before.
    if (const Json won = reply["win"]) win = won.Int() == 1;
    if (const Json reward = reply["reward"]) {
        rewardMoney = reward["rewardMoney"].Int();
        rewardExp = reward["rewardExp"].Int();
        rewardBP = reward["rewardBP"].Int();
        rewardSetplayCoin = reward["rewardSetplay"].Int();
        rewardTacticsCoin = reward["rewardTactics"].Int();
        chapRewardCash = reward["chapRewardCash"].Int();
    }
    Reward.SetDataAsset(reply);
    lvupRewardDollar = ReadGameEnd(reply);
}

}  // namespace VX::Data
