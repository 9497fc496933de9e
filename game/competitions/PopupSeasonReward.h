/// How the last season ended: the club's places, its best players and the league to come. Opens once after the login
/// that tells of it.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Routine.h"
#include "game/core/PopUpController.h"
#include "game/core/Stored.h"
#include "game/records/Competitions.h"

class PopupSeasonReward : public PopUpController {
public:
    /// Leads on to that season's games.
    void OnClose() override;
    static inline Stored<int> greeted{"PrevSeaonLeague", -1};  // the league that this popup has shown last

private:
    void Shown() override;
    void ShowPlaces();
    void ShowNextLeague();
    void CelebratePromotion();

    /// One of the three honours of a club's players.
    struct Award {
        const std::shared_ptr<VX::Data::LeagueSeasonRewardInfo>& won;
        const Ref<Text>&player, &figure, &reward;
        const char* unit;      // the key of its text
        bool perGame = false;  // tells the player's mean of a game, not the sum
    };
    void Show(size_t row, const Award& award);
    /// The season's badges go on show, one after the other, each once.
    Routine ShowBadges();
    Routine badges;

    Ref<Object> promoted, notPromoted;  // two ways to show the league to come; the lists hold what both have
    std::vector<Ref<Image>> imgNextLeague;
    std::vector<Ref<Text>> txtPromotionDesc;
    Ref<Image> imgLeague, prevTrophy, imgWay;
    Ref<Text> txtPromoted, txtLeague, txtGroup, txtRegularRank, txtRegularReward, txtPlayoffRank, txtPlayoffReward;
    std::vector<Ref<Element>> awards;
    Ref<Text> txtBestGoalPlayer, txtBestGoalPlayerAvg, txtBestGoalPlayerReward;
    Ref<Text> txtBest3PointPlayer, txtBest3PointPlayerAvg, txtBest3PointPlayerReward;
    Ref<Text> txtBestDefensePlayer, txtBestDefensePlayerAvg, txtBestDefensePlayerReward;

    NAMES(PopupSeasonReward, promoted, notPromoted, imgNextLeague, txtPromotionDesc, imgLeague, prevTrophy, imgWay,
          txtPromoted, txtLeague, txtGroup, txtRegularRank, txtRegularReward, txtPlayoffRank, txtPlayoffReward, awards,
          txtBestGoalPlayer, txtBestGoalPlayerAvg, txtBestGoalPlayerReward, txtBest3PointPlayer, txtBest3PointPlayerAvg,
          txtBest3PointPlayerReward, txtBestDefensePlayer, txtBestDefensePlayerAvg, txtBestDefensePlayerReward)
};
