/// What the user says between two quarters: who leads his attack, or which of the others' shots his men guard. It holds
/// until he is asked again.
#pragma once

#include "game/court_player/PlayInfo.h"

class Player;

namespace Huddle {

/// In the break: from his side's next attack on, he takes most shots that nobody is called for, and the first one for
/// sure.
void Lead(Player& man);
/// The game proposes him, until the user chooses.
void Advise(Player& man);
/// Since he was chosen: the leader's points, and those of his side.
std::pair<int, int> LedPoints();
/// While they play: the next shot is his.
void Ask(Player& man);

/// Notes a shot: for the next break, which tells what his answer has brought, and for those who watch the leader.
void Count(const Player& shooter, bool called, int points, bool scored);

/// He is on the court, has scored from the field, and nobody watches him.
bool CanLead(const Player& man);
/// He has led for several shots in a row, and the others watch him until another man has led for one.
bool IsWatched(const Player& man);
/// Most of his shots in this match have fallen, the last one too, more than anybody else's of his side, and nobody
/// watches him.
bool IsHot(const Player& man);

/// How many times his usual share he gets of the shots that nobody is called for: 1 unless he leads. The others play
/// for whoever of them is hot.
int Share(const Player& man);
/// What is added to the odds of his shots while he is hot, and taken from them while he is watched.
float Form(const Player& man);
/// It counts for whoever leads, from his second shot on.
float Bonus(const Player& shooter);

/// Their best man, for whom they mostly play.
Player* Star(const PlayInfo& side);
/// One of the user's men has stopped him while he was hot: from now on his team mates play for somebody else.
void Hold(Player& man);

/// In the break: from now on his men wait for the others' shots of so many points.
void Guard(int points);
/// The first one in each quarter that nobody is called for misses.
bool IsStopped(const Player& shooter, int points);
/// Such shots of the others in this match.
ShotCount TheirShots(int points);

}  // namespace Huddle
