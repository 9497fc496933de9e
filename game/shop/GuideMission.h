/// What to do next in the club, with a button that leads there and one that takes the reward. It stands at home, in
/// matches and, for a newcomer, before them.
#pragma once

#include "engine/canvas/Controls.h"

class GuideMission : public Component {
public:
    /// Shows the mission as the record has it now, or hides when nothing is left to do.
    void Init();
    /// Takes the reward, which flies from there to its counter.
    void Claim(const Element& from);

    // ---- Buttons
    void OnGetReward() { Claim(*btnReward->Get<Element>()); }
    void OnMove();

private:
    void Shown() override { Init(); }
    void MissionFirstClick();

    bool claiming = false;
    Ref<Text> txtTitle, txtMission, txtCount, txtReward;
    Ref<Image> imgReward;
    Ref<Object> btnMove, btnReward;
    Ref<Object> ArrowDown, FxRing;  // point at the buttons until one is pressed

    NAMES(GuideMission, txtTitle, txtMission, txtCount, txtReward, imgReward, btnMove, btnReward, ArrowDown, FxRing,
          OnGetReward, OnMove)
};
