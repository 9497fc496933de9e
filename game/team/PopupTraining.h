/// A player whom a gym could train: all that he can do, and how often he has been there.
#pragma once

#include "game/team/PopupPlayer.h"

class PopupTraining : public PopupPlayer {
public:
    void Open(std::shared_ptr<VX::Data::Player> player) override;
    /// Leads on to his training.
    void OnSelect();

    Ref<Object> btnSelected;  // guides point to it

private:
    Ref<Text> txtTrainingCount;
    Ref<Image> imgGaugeTrainingCount;

    NAMES(PopupTraining, btnSelected, txtTrainingCount, imgGaugeTrainingCount, OnSelect)
};
