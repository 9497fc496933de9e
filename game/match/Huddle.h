/// What both sides change between two quarters: the user says who leads his attack and how his men defend, and the
/// others attack in another way once theirs has been stopped.
#pragma once

#include "engine/core/Ref.h"

class Player;

namespace Huddle {

/// Notes a shot for the next break.
void Count(const Player& shooter, bool called, int points, bool scored);

/// How his shots have fallen in this match: 1 is hot, -1 is cold. It shows in the colour of his figures, and goes on
/// while he leads.
int Form(const Player& man);

/// Whether the others go on with what they have played in this quarter: they do when half of it has gone in.
bool TheyGoOn();
/// Makes their plans for the quarters to come accordingly.
void PlanTheirAttack();
void SetTheirAttack(int offense);

/// The defences that the user can choose from, at most three: the one in use, the best against threes, and the best
/// against those who play inside.
struct Defence {
    int tactic = 0;
    bool stopsThrees = false, stopsInside = false;
};
std::vector<Defence> Defences();

}  // namespace Huddle
