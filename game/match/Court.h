/// A court with everybody beside it, and everything there that moves when the ball comes. Sides are -1 for the left and
/// 1 for the right.
#pragma once

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/core/Tween.h"
#include "engine/world/Floor.h"
#include "engine/world/Particles.h"

class Character_Base;
class PlayInfo;

/// Somebody beside the court: a substitute on the bench, a coach, the referee.
class CourtSubPlayer : public Component {
public:
    /// Dresses him as one of that club.
    void Dress(int emblemId, bool isHome);
    /// Gives him a finer face and body while the camera is as near as it comes to the players, or takes that back.
    void ShowFace(bool near);

    Ref<Animator> ani;

private:
    void Created() override;

    int looks = 1;           // the player in the tables whose face he has
    std::string controller;  // his clips: assets/animators/…
    std::string staff;       // clothes of his own, instead of the club's
    bool close = false;      // stands among the players, so the camera sees him as well as them

    Ref<Character_Base> body;

    NAMES(CourtSubPlayer, looks, controller, staff, close)
};

class Court : public Component {
public:
    /// Paints it in the colours of the club that plays at home, with its name, and in the light of the hour. A third of
    /// the crowd has come with the guests.
    void Paint(const PlayInfo& home, const PlayInfo& guests);
    void DressBenches(const PlayInfo& left, const PlayInfo& right);
    /// Calls ShowFace for everybody on that side's bench.
    void ShowFaces(int side, bool near);
    /// The match is over: the winners' bench jumps up and dances, and the losers bury their faces.
    void EndBenches(int winners);

    void PlayRimAni(int side, const std::string& clip);
    void PlayNetAni(int side, const std::string& trigger);
    /// With each play the shot clocks begin anew.
    void StartClock();
    /// Only so much is left of the match: the shot clocks show no more than that.
    void LimitClock(int64_t seconds);
    void StopClock() { shotClock.Kill(); }
    /// The fans of one club jump up, lights flash, and all sit down again one after the other. The other club's fans
    /// fall silent.
    void Rejoice(bool guests);
    /// Between the plays, half of the stands don't sit down any more when a match is about to be decided.
    void Await(bool decision);
    /// Nobody stirs for a moment.
    void FallSilent();

    // Where shots aim: as high as the middle of a ball that lies on the ring
    Ref<Object> LeftHoop, RightHoop;
    std::vector<Ref<CourtSubPlayer>> courtSubPlayerLeft, courtSubPlayerRight;
    Ref<CourtSubPlayer> ani_director_left, ani_director_right;  // the coaches; the street has none

    // For minigames
    Ref<Object> Pos1, Pos2;                     // where to shoot from
    Ref<Object> MiniGameLimBackToDownPosition;  // where the ball comes down behind the ring
    Ref<Object> fx_Swish;                       // shown after a clean shot

private:
    void Stir(bool guests, float joy, float riseSeconds, float staySeconds);
    /// Lets those who sit beside the court leap: friends in the street, whose pictures are in another folder by night,
    /// and guests in the hall.
    void Leap();
    std::string FriendsSlot() const;
    std::string FriendsFolder() const;

    static constexpr int shotSeconds = 24;
    std::array<std::shared_ptr<WorldPicture>, shotSeconds + 1> clockFaces;
    std::array<std::shared_ptr<WorldPicture>, 3> friends;  // as they sit, and as they leap
    Tween shotClock, leap;
    int64_t shotLeft = 0, matchLeft = 0;     // seconds until the shot clock and the match run out
    std::array<Tween, 2> stir;               // of the fans at home, and of the guests'
    float mood = 0;                          // of the stands, to which they return
    Ref<Animator> fans;                      // in the nearest rows
    Ref<Particles> flashes;                  // in the rows behind them
    std::vector<Ref<Floor>> courtRenderers;  // those that every club has painted in its own way
    Ref<ClipPlayer> rim_left, rim_right;
    Ref<Animator> net_left, net_right;
    Ref<Object> day, night;  // what changes outdoors; a hall has neither

    NAMES(Court, LeftHoop, RightHoop, courtSubPlayerLeft, courtSubPlayerRight, ani_director_left, ani_director_right,
          fans, flashes, Pos1, Pos2, MiniGameLimBackToDownPosition, fx_Swish, courtRenderers, rim_left, rim_right,
          net_left, net_right, day, night)
};
