/// A club that was tapped in a ranking: crest, titles, badges, and its ten players.
#pragma once

#include "game/core/PopUpController.h"
#include "game/people/Fives.h"
#include "game/people/PlayerThum.h"
#include "game/records/Ranking.h"

class PopupRankTeamInfo : public PopUpController {
public:
    // Both ask the server first, and open with its answer.
    /// Any club of the game.
    void Open(const std::string& nick);
    /// One of the group whose table the ranking page shows.
    void Open(const VX::Data::RankingInfo& club);

private:
    void Init(int errorCode);

    Ref<Image> emblem;
    Ref<Element> topTeamGroupImg;
    Ref<Text> txtLevel, txtNick, txtOVerallAverage;
    std::vector<Ref<PlayerThum>> players, subPlayers;
    std::vector<Ref<Element>> leagues;
    std::vector<Ref<Text>> RecordWinner, RecordRunupWinner;  // by league, the top one first
    Ref<Object> badgeGroup;
    std::vector<Ref<Object>> badgeSlots;
    std::vector<Ref<Image>> badgeImgs;
    std::vector<Ref<Text>> badgeNameText;

    NAMES(PopupRankTeamInfo, emblem, topTeamGroupImg, txtLevel, txtNick, txtOVerallAverage, players, subPlayers,
          leagues, RecordWinner, RecordRunupWinner, badgeGroup, badgeSlots, badgeImgs, badgeNameText)
};
