/// What each of the six leagues pays, and who may play for its cup.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/json/Json.h"
#include "game/core/PopUpController.h"

class PageLeagueInfoPanel : public Component {
public:
    void Init(int league, const Json& row);

private:
    Ref<Image> imgTrophy;
    Ref<Text> txtLeague, txtWinnerValue, txtWinner2Value, txtPOLimit;

    NAMES(PageLeagueInfoPanel, imgTrophy, txtLeague, txtWinnerValue, txtWinner2Value, txtPOLimit)
};

class PageLeagueInfo : public PopUpController {
    void Shown() override;
    void Fill(const Json& leagues);

    std::vector<Ref<PageLeagueInfoPanel>> list;
    bool known = false;  // has been loaded; it never changes

    NAMES(PageLeagueInfo, list)
};
