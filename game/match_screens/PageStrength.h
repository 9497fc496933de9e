/// Four ways to win the next game, after each of the club's first three defeats.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PageBase.h"

class PageStrength : public PageBase {
public:
    /// Returns false when there is nothing to say; else `left` is called however the user leaves the page.
    bool CallPageStrenght(std::function<void()> left);
    void OnLeave() { Close(); }
    /// Leads to where the user can follow that advice.
    void OnAdvice(int advice);
    void Close() override;

    bool bCallStrength = false;  // it is open

private:
    /// Frames the advice that fits this match best, and tells the figure that speaks for it.
    void MarkBest();

    std::function<void()> callback;
    std::vector<Ref<Element>> rows;
    std::vector<Ref<Text>> reasons;
    Ref<Text> skillTip;  // for a user who has called few skills

    NAMES(PageStrength, rows, reasons, skillTip, OnLeave, OnAdvice)
};
