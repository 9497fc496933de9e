/// A player who stands in a scene: behind the title, beside a contest, on pictures of matches.
#pragma once

#include "engine/core/Object.h"

class Player;

class TitlePlayer : public Component {
public:
    int id = 1, emblem = 1;  // who, and in which club's dress
    std::string state;       // the movement, of the controller "idle"
    bool title = false;      // `state` is one of "title-men", and a ball turns on his fingers
    float smile = 0;         // how much more than usual
    bool ball = false;       // in his right hand
    bool near = false;       // with all his details, else as coarse as in a match

    void Created() override;
    void LateFrame() override;

private:
    Ref<Player> man;
    Ref<Object> spinning;

    NAMES(TitlePlayer, id, emblem, state, title, smile, ball, near)
};
