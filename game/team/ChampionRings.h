/// A player's championships with the club: a ring for each of the six leagues, the lowest first.
#pragma once

#include "game/core/PopUpController.h"
#include "game/people/PlayerCard.h"

/// The six rings with their leagues and counts. Whatever shows them has this as a second base class.
class ChampionRings {
public:
    virtual ~ChampionRings() = default;
    /// Shows the rings that the server has told of.
    void OpenChampionRing(const VX::Data::Player& player);

protected:
    ChampionRings() = default;

private:
    std::vector<Ref<Image>> imgEmptyRing, imgRing;
    std::vector<Ref<Text>> txtLeague, txtLeagueWinner;

    NAMES(ChampionRings, imgEmptyRing, imgRing, txtLeague, txtLeagueWinner)
};

class PopupChampionRing : public PopUpController, public ChampionRings {
public:
    void OpenChaimpionPopup(const std::shared_ptr<VX::Data::Player>& player);

private:
    Ref<PlayerCard> card;

    NAMES(PopupChampionRing, card)
};
