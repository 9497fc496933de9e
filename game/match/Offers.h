/// What the cards of the user's men offer in a match. In each attack, of either side, a tap can choose between three
/// men: one of them shoots, or runs at the rivals' shooter.
#pragma once

#include "engine/core/Ref.h"

class Player;
class PosetionManager;

/// The offers are made once for each attack, and both the cards and the draw read them: whatever happens meanwhile, a
/// tap brings exactly what was shown.
class Offers {
public:
    /// A shot for so many points, and how often that falls; or how often a rival's shot doesn't when that man runs at
    /// him, for 0 points.
    struct Offer {
        const Player* man = nullptr;
        int points = 0;
        float odds = 0;
    };
    using Three = std::array<Offer, 3>;

    explicit Offers(const PosetionManager& manager) : manager(manager) {}
    /// Another quarter begins.
    void Clear() { attack = 0; }

    /// The man is one of the three: the freshest, but first of all whoever shoots without a tap, and the leader.
    bool IsFree(const Player& man);
    /// A tap sends this man at the rivals' shooter. A tired one runs only in the last minute.
    bool CanSend(const Player& man);
    /// What the card of any man offers in this attack.
    const Offer& Get(const Player& man);
    /// The same; null when nobody has asked for it yet.
    const Offer* Made(const Player& man) const;
    /// What this man's shot would be worth: a three or a two, whichever he is better at. Before the end, when a two
    /// couldn't help, all offer threes.
    int ShotOf(const Player& man) const;

    /// The user has tapped this man for a shot.
    void OnTapped(const Player& man);
    /// If that was too late for the last attack, the man takes the shot that his card offered then. It has to be worth
    /// so many points.
    void Keep(int least);

private:
    /// Forgets what was offered in another attack. False when this one has already begun.
    bool IsNew();
    /// What a card says follows from its man alone. The three men are chosen so that mostly none of them is best in
    /// odds, worth and strength.
    void Begin();
    Three Shots() const;
    /// Notes what the others' cards would offer, too.
    Three Stops();
    Offer Shot(const Player& man) const;
    int Attack() const;
    bool NeedsThree() const;

    const PosetionManager& manager;
    int attack = 0;                 // of the quarter, for which all this holds
    std::array<Offer, 5> offers;    // by the men's places
    std::array<bool, 5> freeMen{};  // by their places, too
    Offer tapped;                   // what the card offered that the user has tapped last
};
