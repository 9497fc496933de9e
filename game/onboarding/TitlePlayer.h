/// One of the players who stand in the hall behind the title.
#pragma once

#include "engine/core/Object.h"

class TitlePlayer : public Component {
public:
    int id = 1, emblem = 1;  // who, and in which club's dress
    std::string state;       // the movement, of the controller "idle"
    bool ball = false;       // in his right hand
    bool near = false;       // with all his details

    void Created() override;

    NAMES(TitlePlayer, id, emblem, state, ball, near)
};
