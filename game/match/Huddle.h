/// What the user decides between two quarters: which of his men leads the attack, or which of the rivals' shots they
/// guard. A leader leads until there is another one; what they guard is for one quarter.
#pragma once

#include "game/court_player/PlayInfo.h"

class Player;

namespace Huddle {

/// Is called in the break: from his side's next attack on, this man takes the shots for which nobody is tapped or
/// called.
void Lead(Player& man);
/// The game proposes this man as the leader until the user chooses one.
void Advise(Player& man);
/// Points since the leader was chosen: his own, and those of his side. None while he hasn't had a shot.
std::pair<int, int> LedPoints();
/// Is called while they play: the next shot is this man's.
void Ask(Player& man);

/// Notes a shot: for the next break, which tells what the user's answer has brought, and for the rivals, who begin to
/// watch a leader after several shots.
void Count(const Player& shooter, bool called, int points, bool scored);

/// The man is on the court, has scored from the field, and the rivals don't watch him.
bool CanLead(const Player& man);
/// The man has led for several shots in a row, so the rivals watch him until another man has led for one.
bool IsWatched(const Player& man);
/// Most of the man's shots in this match have fallen, the last one too, more than anybody else's on his side, and the
/// rivals don't watch him.
bool IsHot(const Player& man);

/// Whoever shoots when the user taps nobody; null while there is no leader, or he is tired.
Ref<Player> Leader(const PlayInfo& side);
/// How many times his usual share a man gets of the other shots for which nobody is called: the rivals play for
/// whichever of their men is hot.
int Share(const Player& man);
/// What is added to the odds of a man's shots while he is hot, or else taken from them: the rivals learn from each shot
/// that he has had in a row.
float Form(const Player& man);
/// The same for the shots of whoever leads, from his second one on; 0 for anybody else.
float Bonus(const Player& shooter);

/// The best man of that side. The rivals mostly play for theirs.
Player* Star(const PlayInfo& side);
/// One of the user's men has stopped this rival while he was hot: from now on his teammates play for somebody else.
void Hold(Player& man);

/// Is called in the break: in the next quarter the user's men wait for the rivals' shots of so many points; 0 for none.
void Guard(int points);
/// The rivals' shot for which the user's men still wait in this quarter: it comes in their very next attack, and
/// misses. 0 when there is none.
int Awaited();
bool IsStopped(const Player& shooter, int points);
/// The rivals' shots of so many points in this match.
ShotCount TheirShots(int points);

}  // namespace Huddle
