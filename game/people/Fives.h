/// The line-up as screens show and arrange it: five starters, and who comes on for each of them.
#pragma once

#include "game/core/Stored.h"
#include "game/people/PlayerCard.h"

/// These stand in the order of their slots. A place may be empty.
using Five = std::array<std::shared_ptr<VX::Data::Player>, 5>;

struct Fives {
    Five main, sub;

    /// The club plays with these now.
    static Fives Present();
    const Five& Of(bool starters) const { return starters ? main : sub; }
    int Stars() const;
    /// `in` takes the place of `out`, who gets his, if he had any. False, and nothing changes, when the club would then
    /// exceed the stars that its league allows.
    bool Swap(const std::shared_ptr<VX::Data::Player>& in, const std::shared_ptr<VX::Data::Player>& out);
    /// The exchange that raises the overall rating of the five most: one of `men` comes in for a starter. If he doesn't
    /// play the position of that slot, another starter `moves` there and leaves him his own. Of equal starters, those
    /// whose skills score more stay; the hero of the last win always does. When the best men play already, it is the
    /// exchange that would make the bench much better.
    struct Exchange {
        std::shared_ptr<VX::Data::Player> in, out, moves = nullptr;
    };
    Exchange Advice(const VX::Data::Rows<VX::Data::Player>& men = VX::Data::PlayerList.list) const;
    static inline Stored<int> hero{"HERO"};  // his itemId; the user has just celebrated him
    /// The men who could play for that starter, the best first, and tired or injured ones last. A man who has just been
    /// signed counts as a little better.
    Five Substitutes(const std::shared_ptr<VX::Data::Player>& starter) const;
    /// Swaps the two. A starter who would leave the line-up takes the place of a weaker man on the bench, of his own
    /// position if there is one.
    bool Follow(const Exchange& advice);
    /// Once the server has agreed, the club plays with these.
    void Save(std::function<void()> saved) const;
    /// The slots in the order in which plays are made for them after that exchange, with the new starter before all
    /// weaker ones. The others keep the order that the user has given them.
    std::vector<int> OrderWith(const Exchange& done) const;

private:
    /// A starter who can play in the slot `free`, and `in` for him.
    std::shared_ptr<VX::Data::Player> Between(const VX::Data::Player& in, size_t free) const;
};

std::vector<int> Ids(const Five& five);
/// Writes "Vale (86)": his name and rating.
std::string Rated(const VX::Data::Player& man);
/// The mean of their ratings, and the same without its decimals.
double MeanRating(const Five& five);
int Overall(const Five& five);
/// Dollars that they earn with each basket.
uint64_t Income(const Five& five);
/// Their slots, the best player first; of equal ones guards come before centers.
std::vector<int> RecommendedOrder(const Five& five);

/// Fills five cards and their mean rating. There is no card for an empty place.
void Show(const Five& five, const std::vector<Ref<PlayerCard>>& cards, Text& overall);
