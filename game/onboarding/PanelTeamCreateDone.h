/// The founder's first moment in the lobby: congratulations, and the gems that the club begins with. A tap leads home.
#pragma once

#include "engine/animation/Animator.h"
#include "engine/core/Tween.h"
#include "game/people/PlayerCard.h"

class PanelTeamCreateDone : public Component {
public:
    void Shown() override;
    void OnContinue();

private:
    Ref<Animator> animator;
    Ref<Element> imgReward, panelWords, panelReward;
    Ref<Image> imgEmblem;
    std::vector<Ref<PlayerCard>> players;
    Ref<Text> txtReward;
    Tween gift;  // the gems are about to fly
    bool closing = false;

    NAMES(PanelTeamCreateDone, animator, panelWords, panelReward, imgEmblem, players, imgReward, txtReward, OnContinue)
};
