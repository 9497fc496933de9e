/// Several men have reached a new rank at once: they come forward one after the other, each with what he has gained.
#pragma once

#include "game/core/MessagePopup.h"
#include "game/people/PlayerCard.h"

class PopupRanks : public MessagePopup {
public:
    /// Each with how much his overall rating has risen.
    using Risen = std::vector<std::pair<std::shared_ptr<VX::Data::Player>, int>>;
    void Show(const Risen& risen, const std::string& text);

private:
    std::vector<Ref<PlayerCard>> players;
    std::vector<Ref<Text>> txtRise;

    NAMES(PopupRanks, players, txtRise)
};
