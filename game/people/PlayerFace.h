/// What shows who a player is, on cards of every kind: his picture in the club's dress, the ground and frame of his
/// grade, name and rating. A screen hands over the parts that it has:
///
///     PlayerFace{.portrait = thum, .shirt = thumUniform, .name = txtName}.Show(*player, Data::Account.emblem);
#pragma once

#include "engine/canvas/Element.h"
#include "game/records/PlayerList.h"

struct PlayerFace {
    Ref<Image> portrait = {}, shirt = {}, ground = {}, frame = {};
    Ref<Text> name = {}, rating = {}, position = {}, trained = {};  // trained: how far
    Ref<Text> number = {}, height = {}, weight = {};
    bool capitals = false, withoutFirst = false;  // how the name is written

    /// Emblem 0 leaves the shirt as it is. On a ground of his grade the words take its colour, too.
    void Show(const VX::Data::Player& player, int emblem, bool away = false) const;
};

/// Small cards show the training only of players who are beyond the first rank.
inline bool IsTrained(const VX::Data::Player& player) { return player.Rank() > 1; }

/// How many levels of his rank he has trained.
struct RankLevels {
    int done, all;
    float Part() const { return float(done) / float(std::max(all, 1)); }
};
RankLevels LevelsOf(const VX::Data::Player& player);

/// Says "+45 per basket".
std::string IncomeText(const VX::Data::Player& player);
/// Says "Seasons left: 3 / 8".
std::string SeasonsLeft(const VX::Data::Player& player);
/// Shows as many stars as his grade, red ones once there is nothing left to train.
void ALLStatsMaxLevelChangeStars(const std::vector<Ref<Object>>& stars, const std::vector<Ref<Object>>& redStars,
                                 const VX::Data::Player& player);
