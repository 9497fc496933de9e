/// Asks the user whether a better man should play, and for whom. One tap puts him in, or leads to his page if the club
/// has yet to sign him and holds the chips for it. It is hidden while there is nobody better.
#pragma once

#include "game/people/Fives.h"

class PutIn : public Component {
public:
    /// Asks about the man who would make the line-up better most, or about that man alone. False when there is nothing
    /// to ask. While the tour is on, only the tour itself can ask (`inTour`), and only for a starter's place.
    bool Ask(const std::shared_ptr<VX::Data::Player>& man = nullptr, bool inTour = false);
    /// By how much he is better than the man who would make way.
    int Gain() const;
    void OnPutIn();
    /// The user turns the man down, and isn't asked about him again today.
    void OnLeaveOut();
    /// Gets the man who has been put in, or null when he was turned down.
    std::function<void(const std::shared_ptr<VX::Data::Player>&)> answered;
    static void LeaveOut(const VX::Data::Player& man);
    static bool IsLeftOut(const VX::Data::Player& man);
    static inline Daily<std::string> leftOut{"MEN_LEFT_OUT"};  // "12,7,": their itemIds

    Ref<Object> btnPutIn;  // for the tour

private:
    bool IsSigned() const;

    Fives::Exchange asked;
    double askedAt = -1;                           // in real time; or when the last question was answered
    Maybe<Text> txtBetter, txtBetterGain, txtOut;  // the last one only names the man who makes way

    NAMES(PutIn, btnPutIn, txtBetter, txtBetterGain, txtOut, OnPutIn, OnLeaveOut)
};
