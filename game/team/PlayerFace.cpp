/*
 * Puts a player's looks and figures on the parts of a screen, with the grade choosing the ground,
 * the frame and the colour of some texts. Beside it stand two helpers that need no face: the words
 * for his remaining seasons and the switching of his stars.
 */
#include "game/team/PlayerFace.h"

#include "engine/text/Letters.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"

void PlayerFace::Show(const VX::Data::Player& player, int emblem) const {
    const PlayerStat& row = player.stat;
    Put(portrait, GameLook::Portrait(row.ID));
    // Without an emblem above 0 the shirt stays as it was.
    if (emblem > 0) Put(shirt, GameLook::Uniform(emblem));
    Put(ground, GameLook::Card(row.GRADE));
    Put(frame, GameLook::Frame(row.GRADE));

    // The name is shortened first and put in capitals afterwards.
    const std::string written = withoutFirst ? ShortName(row.NAME()) : row.NAME();
    Put(name, capitals ? UpperCase(written) : written);
    Put(rating, std::to_string(row.Overall()));
    Put(position, row.PositionDetail());
    Put(trained, std::to_string(player.Rank()));
    Put(number, "#" + std::to_string(row.BACK_NUM));
    Put(height, row.HEIGHT);
    Put(weight, row.WEIGHT + " lbs");
    // The grade's colour belongs to the ground, so without one the texts keep their own. Number,
    // height and weight keep theirs in either case.
    for (const Ref<Text>& words : {name, rating, position, trained})
        if (words && ground) words->SetColour(GameLook::GradeColour(row.GRADE));
}

std::string SeasonsLeft(const VX::Data::Player& player) {
    const int left = std::max(player.SeasonAvailable(), 0);  // below 0 when his farewell has been put off
    return kuJsonTable::getLocalFormatData("Team_Lang", "DES_TEAM_0004", OutOf(left, player.stat.SEASON));
}

// The grade is how many stars are lit: grade 4 lights indexes 0 to 3 of one set, while the other
// set goes dark.
void ALLStatsMaxLevelChangeStars(const std::vector<Ref<Object>>& stars, const std::vector<Ref<Object>>& redStars,
                                 const VX::Data::Player& player) {
    const size_t grade = size_t(player.stat.GRADE);
    const bool grown = player.IsStatAllMax();
    for (size_t i = 0; i < stars.size(); i++) stars[i]->SetActive(i < grade && !grown);
    for (size_t i = 0; i < redStars.size(); i++) redStars[i]->SetActive(i < grade && grown);
}
