/// The mark over a shooter whose defender is of another size. It follows him as long as it is shown.
#pragma once

#include "engine/animation/Animator.h"

class Player;

class MissMatchPlayer : public Component {
public:
    /// Shows it, unless something covers the court.
    void InitActive();
    /// Makes it ready for the next possession's shooter: hidden until a mismatch calls it.
    void Reset(Player* shooter);

private:
    void Frame() override { InitActive(); }

    Ref<Player> MissMatch;
    Ref<Object> MissMatchImg;
    Ref<Animator> anim;

    NAMES(MissMatchPlayer, MissMatchImg, anim)
};
