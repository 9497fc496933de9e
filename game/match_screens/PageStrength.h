/// Four ways to win the next game, after each of the club's first three defeats.
#pragma once

#include "game/core/PageBase.h"

class PageStrength : public PageBase {
public:
    /// Returns false when there is nothing to say; else `left` is called however the player leaves.
    bool CallPageStrenght(std::function<void()> left);
    void OnLeave() { Close(); }
    void Close() override;

    bool bCallStrength = false;  // it is open

private:
    std::function<void()> callback;

    NAMES(PageStrength, OnLeave)
};
