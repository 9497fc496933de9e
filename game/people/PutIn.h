/// Asks whether a better man should play, and for whom. One tap puts him in. It is hidden while there is nobody better.
#pragma once

#include "game/people/Fives.h"

class PutIn : public Component {
public:
    /// About whoever would make the line-up better most, or about that man alone. False when there is nothing to ask.
    /// The tour only leads to a starter's place; otherwise it isn't disturbed.
    bool Ask(const std::shared_ptr<VX::Data::Player>& man = nullptr, bool inTour = false);
    void OnPutIn();
    /// Turned down, and not asked again today.
    void OnLeaveOut();
    /// Gets whoever has been put in, or nobody when he was turned down.
    std::function<void(const std::shared_ptr<VX::Data::Player>&)> answered;
    static inline Daily<int> leftOut{"LEFT_OUT"};  // an itemId

    Ref<Object> btnPutIn;  // for the tour

private:
    Fives::Exchange asked;
    double answeredAt = -1;                        // in real time, when he has put in the man before
    Maybe<Text> txtBetter, txtBetterGain, txtOut;  // the last one only names who makes way

    NAMES(PutIn, btnPutIn, txtBetter, txtBetterGain, txtOut, OnPutIn, OnLeaveOut)
};
