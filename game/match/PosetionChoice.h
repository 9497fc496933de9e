/// Chooses the plays that a match shows: which one comes next, and which one takes the place of the present one when
/// the user taps a man.
#pragma once

#include "game/court_player/PlayInfo.h"

class PosetionManager;

/// What is chosen leaves the side's plans.
class PosetionChoice {
public:
    explicit PosetionChoice(PosetionManager& manager) : manager(manager) {}

    /// What the attackers' side plays next: the skill of a called man, a set play or a foul that is due, or a play of
    /// its plan as far as the score allows.
    const Posetion& GetPosetion();
    /// The same for an attack that is shown: it differs from the last ones, and a man whom the user has tapped shoots.
    const Posetion& NextAttack();
    /// Gives the man whom the user has tapped the shot that his card offers. `play`, which may also be a lost ball,
    /// stays due. Where a foul is due, the man is fouled in that shot. A set play comes again in the user's next
    /// attack. If the user taps it away there as well, its turn is over, and it may come when the next set play is due.
    const Posetion& WithShot(const Posetion& play);
    /// `play` is a shot for so many points, or the foul before so many free throws.
    bool Suits(int points, const Posetion& play) const;
    /// A play that has just been shown, or looks like one that has, gives way to another play of the same side with the
    /// same odds.
    const Posetion& Fresh(const Posetion& drawn) const;
    void OnShown(const Posetion& play);
    const Posetion& NextFreeThrow();

    PosetionPlans plans;    // of the user's side, before the present play left them
    bool isTest = false;    // an author tries the present play out: it is shown as it is written, without a commentator
    bool lostBall = false;  // the rivals have lost the ball in this quarter without a shot

private:
    const Posetion* TestPosetion();
    /// Or null.
    const Posetion* DueSetPlay(PlayInfo& side);
    const Posetion& DrawAttack(PlayInfo& side);
    /// For how many points the rivals want to shoot; 0 when that is left to their plan.
    int RivalsShot() const;
    /// In the last two possessions everybody shoots, and a side that needs three points shoots for three. Returns 0
    /// when the ball may be lost, too.
    int PointsNeeded() const;
    /// In a close end the side that leads takes its time, and the side that is behind hurries. That changes nothing
    /// about the odds.
    const Posetion& AtItsPace(const Posetion& drawn) const;
    /// A side that has just won the ball often runs away with it before the other side is back. That changes no odds
    /// either.
    const Posetion& OnTheRun(const Posetion& drawn) const;
    /// Free throws that are shown begin with the foul.
    const Posetion& FoulBefore(const Posetion& throws);

    PosetionManager& manager;
    std::array<const Posetion*, 6> shown{};  // the last plays
    int tested = 0;                          // plays that authors have asked for
};
