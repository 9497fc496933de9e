/// What each final place of the club's league pays.
#pragma once

#include "engine/canvas/Element.h"
#include "game/core/PopUpController.h"

class PopupRankSeasonReward : public PopUpController {
public:
    /// Asks for the amounts and then opens, unless the user has left the page meanwhile.
    static void OpenFrom(Component& page);

private:
    void Shown() override;

    Ref<Image> imgLeague;
    Ref<Text> txtLeague;
    std::vector<Ref<Element>> regularPlaces;
    std::vector<Ref<Text>> playoffRank, playoffReward, regularRank, regularReward;

    NAMES(PopupRankSeasonReward, imgLeague, txtLeague, playoffRank, playoffReward, regularPlaces, regularRank,
          regularReward)
};
