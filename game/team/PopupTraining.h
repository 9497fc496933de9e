/// A player whom a gym could train: all that he can do, and how often he has trained there.
#pragma once

#include "game/team/PopupPlayer.h"

class PopupTraining : public PopupPlayer {
public:
    void Open(std::shared_ptr<VX::Data::Player> player) override;
    /// Opens the page on which he trains.
    void OnSelect();

    Ref<Object> btnSelected;  // guides point to it

private:
    Ref<Text> txtTrainingCount;
    Ref<Image> imgGaugeTrainingCount;

    NAMES(PopupTraining, btnSelected, txtTrainingCount, imgGaugeTrainingCount, OnSelect)
};
