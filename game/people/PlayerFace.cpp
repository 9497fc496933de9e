/*
 * Turns a player's record into the words, pictures and stars of his card. Show builds each value
 * from his row in the table and puts it into the part that the screen has handed over. Units,
 * levels, income and seasons are worked out in functions of their own, so that other screens can
 * show the last three without a face.
 */
#include "game/people/PlayerFace.h"

#include "engine/text/Letters.h"
#include "game/core/Format.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"

namespace {

/// The table has feet and pounds. Readers of other languages than English are used to centimetres and kilograms.
bool ReadsMetric() { return kuJsonTable::getLocalCode() != "EN"; }

// A height of "6-7" is 79 inches, which makes 200.66 and is written as 201 in centimetres.
std::string HeightText(const PlayerStat& row) {
    constexpr double inch = 2.54;
    std::string height = row.HEIGHT;
    int feet = 0, inches = 0;
    // A height that isn't two numbers with a dash between them is passed on as it stands.
    if (std::sscanf(height.c_str(), "%d-%d", &feet, &inches) == 2)
        height =
            ReadsMetric() ? std::to_string(std::lround(inch * (12 * feet + inches))) : Format("{0}′{1}″", feet, inches);
    return kuJsonTable::getLocalFormatData("Team_Lang", "PLAYER_HEIGHT", height);
}

std::string WeightText(const PlayerStat& row) {
    constexpr double pound = 0.4536;
    // Text that doesn't begin with a number gives 0. 220 pounds make 99.8 and are written as 100
    // kilograms.
    const int pounds = std::atoi(row.WEIGHT.c_str());
    return kuJsonTable::getLocalFormatData("Team_Lang", "PLAYER_WEIGHT",
                                           ReadsMetric() ? std::lround(pound * pounds) : pounds);
}

}  // namespace

void PlayerFace::Show(const VX::Data::Player& player, int emblem, bool away) const {
    const PlayerStat& row = player.stat;
    Put(portrait, GameLook::Portrait(row.ID));
    if (emblem > 0) Put(shirt, GameLook::Uniform(emblem, away));
    Put(ground, GameLook::Card(row.GRADE));
    Put(frame, GameLook::Frame(row.GRADE));

    const std::string written = withoutFirst ? ShortName(row.NAME()) : row.NAME();
    Put(name, capitals ? UpperCase(written) : written);
    Put(rating, std::to_string(row.Overall()));
    Put(position, row.PositionDetail());
    Put(trained, std::to_string(player.Rank()));
    Put(number, "#" + std::to_string(row.BACK_NUM));
    Put(height, HeightText(row));
    Put(weight, WeightText(row));
    // Number, height and weight keep the colour that the screen has given them.
    for (const Ref<Text>& words : {name, rating, position, trained})
        if (words && ground) words->SetColour(GameLook::GradeColour(row.GRADE));
}

/// A rank has ten points, and each of them takes equally many levels.
RankLevels LevelsOf(const VX::Data::Player& player) {
    constexpr int points = 10;
    // Without a table, or with 0 in it, a level takes one point of experience, so the divisions
    // below can't fail.
    const int level = player.levelTable ? std::max(player.levelTable->LEVEL_EXP, 1) : 1, point = player.ExpMax();
    // rankLv counts from 1, so 10 is the last point of the first rank and 11 begins the next one.
    // With 100 for a level, 500 for a point, rankLv 13 and 250 gained, (2 * 500 + 250) / 100 gives
    // 12 levels of 50; a level that has only been begun doesn't count.
    return {((player.rankLv - 1) % points * point + player.exp) / level, points * point / level};
}

std::string IncomeText(const VX::Data::Player& player) {
    return kuJsonTable::getLocalFormatData("Team_Lang", "PLAYER_INCOME",
                                           GameInfo::NumberToUnitString(uint64_t(player.Income()), 2));
}

std::string SeasonsLeft(const VX::Data::Player& player) {
    const int whole = player.stat.SEASON;  // is still ahead of whoever isn't signed yet
    const int left = player.isUser ? std::max(player.SeasonAvailable(), 0) : whole;  // 0 when his farewell was put off
    return kuJsonTable::getLocalFormatData("Team_Lang", "DES_TEAM_0004", OutOf(left, whole));
}

void ALLStatsMaxLevelChangeStars(const std::vector<Ref<Object>>& stars, const std::vector<Ref<Object>>& redStars,
                                 const VX::Data::Player& player) {
    const size_t grade = size_t(player.stat.GRADE);
    const bool grown = player.IsStatAllMax();
    // Both rows are set in full each time, which clears what a former player left on the card. At
    // most one of them has stars lit.
    for (size_t i = 0; i < stars.size(); i++) stars[i]->SetActive(i < grade && !grown);
    for (size_t i = 0; i < redStars.size(); i++) redStars[i]->SetActive(i < grade && grown);
}
