/// Each time a play is shown, its men do the same a little differently.
#pragma once

#include "game/court_player/Posetion.h"

/// The play on the other side of the court: left and right are exchanged.
Posetion TurnedOver(Posetion play);
/// Turned over, ring and board would hide this play's shot from the viewer.
bool HidesShotTurnedOver(const Posetion& play);
/// Somebody shoots from near the far side line, where the viewer sees him small and before the benches.
bool HasFarShot(const Posetion& play);
/// The play of a side that has the ball at this x: nobody begins behind it, or behind the half-way line once the ball
/// is past that. So the ball never goes back.
Posetion AheadOf(float ball, Posetion play);
/// The men begin a few steps from where the play is written, take other ways to their places, and may finish with
/// another dunk of the same length. Who does what and when stays the same, and so does each place's distance from the
/// ring: a shot for three stays one.
Posetion Varied(Posetion play);
