/// A man's shots and dunks. Whether one scores is settled before the play begins; the shot only shows it, and counts
/// when the ball has come to the end of its way.
#pragma once

#include "engine/core/Object.h"
#include "game/court_player/ShotTypes.h"

class Ball;
class Player;

class Shooter {
public:
    explicit Shooter(Player& player) : player(player) {}

    // ---- Shots. They leave the hand after the delay; power is the height of the first arc, duration its time.
    void Shot(float power, float duration, float delay, bool bLookHoop);
    void SpinRayupShot(float power, float duration, float delay);
    /// He shoots a ball that is in the air.
    void TipinShot(float power, float duration, float delay, bool bLookHoop);
    /// A miss from which the play goes on.
    void ShotFailing(float power, float duration, float delay, bool bLookHoop);

    // ---- Dunks
    struct Dunk {
        float move, hang, landing;  // seconds of the way up, on the ring and down
        float landingForward = 0, jumpDelay = 0, jumpOffset = 0.5f;
    };
    /// Brings that mark of the body, where the ball is at the slam, to the ring.
    void DunkNew(const Dunk& dunk, Object* mark);

    bool bDontPosetionEnd = false;  // the play goes on after his miss

private:
    enum class Kind { Shot, Spin, TipIn, Failing };
    void Prepare(Kind kind, float power, float duration, float delay, bool look);
    void Release(Kind kind, float power, float duration);
    /// Whether the shot scores. The first shot of some plays has to miss.
    bool Decide(bool dunk);
    void ShowSuccess(const Ref<Ball>& ball, float power, float duration);
    void ShowSwish(const std::string& net);
    void ShowFail(const Ref<Ball>& ball, float power, float duration);
    void ShowFailDunk(Ball& ball);
    void Slam(float hangs);
    void EndSkill();
    void NoticeDefense();

    Player& player;
    bool bPointSuccess = false;
    bool failsFirst = false;  // the play wants this shot to miss
    bool bShotFail = false;   // it is a miss from which the play goes on
};
