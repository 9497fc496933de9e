/*
 * Fills one row per league label with a ring picture, the league's name and the number of titles,
 * and the popup adds the player's card before it opens.
 */
#include "game/team/ChampionRings.h"

#include "game/core/GameLook.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"

void ChampionRings::OpenChampionRing(const VX::Data::Player& player) {
    const size_t leagues = txtLeague.size();
    for (size_t i = 0; i < leagues; i++) {
        // Slots run against league numbers: with six labels, slot 0 shows league 6 and slot 5
        // league 1. A missing count is 0.
        const int league = int(leagues - i), won = i < player.vrings.size() ? player.vrings[i] : 0;
        imgRing[i]->SetPicture(GameLook::ChampionRing(league));
        SetShown(imgRing[i], won > 0);
        SetShown(imgEmptyRing[i], won <= 0);
        txtLeague[i]->Set(MatchTexts::Main(Format("LEAGUE_{0:D2}", league).c_str()));
        txtLeagueWinner[i]->Set(std::to_string(won));
    }
}

void PopupChampionRing::OpenChaimpionPopup(const std::shared_ptr<VX::Data::Player>& player) {
    card->Init(player, VX::Data::Account.emblem);
    OpenChampionRing(*player);
    OpenPopup();
}
