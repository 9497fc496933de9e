/// The mark over a shooter whose defender is of another size: it tells what the shooter has over the defender. It
/// follows the shooter as long as it is shown.
#pragma once

#include "engine/animation/Animator.h"
#include "engine/canvas/Element.h"

class Player;

class MissMatchPlayer : public Component {
public:
    void Show(const std::string& what);
    /// Shows it as soon as the shooter comes near the basket, unless something covers the court.
    void InitActive();
    void Hide();
    /// Makes it ready for the next possession's shooter: hidden until a mismatch calls it.
    void Reset(Player* shooter);
    /// Is called in each frame, once the shooter and the camera have moved. The mark stays on the screen and below
    /// `high`, and isn't seen while it would lie below `low`.
    void Follow(float low, float high);
    bool IsSeen() const { return MissMatchImg->Active(); }
    bool IsOver(const Ref<Player>& man) const { return IsSeen() && MissMatch == man; }

private:
    float lowest = 0;  // the top of the cards
    Ref<Player> MissMatch;
    Ref<Object> MissMatchImg;
    Ref<Text> txtMissMatch;
    Ref<Animator> anim;

    NAMES(MissMatchPlayer, MissMatchImg, txtMissMatch, anim)
};
