/// How a man gets about: steps along his own axes, ways to a place, jumps, turns and looks. Several that run together
/// add up. While the match is wound forward, only the ways to a place and the long steps still move him.
///
/// All this moves the player's own object, to the moment. His body follows it as one who weighs something: it leans
/// into a start and out of a stop, his legs run as fast as he gets on, his feet stand still on the floor, his eyes
/// follow the ball, his hands reach for a pass, and it doesn't stand where another one stands.
#pragma once

#include "engine/core/Tween.h"
#include "game/court_player/Bearing.h"
#include "game/court_player/Footing.h"
#include "game/court_player/Gaze.h"
#include "game/court_player/Grasp.h"
#include "game/court_player/PlayerAction.h"

class Player;
struct Clip;

/// Where a man runs on the way up the court: so far ahead of the one who brings the ball, and at that z.
struct Lane {
    float ahead = 0, across = 0;
};

class Movement {
public:
    explicit Movement(Player& player) : player(player) {}

    // ---- Steps. With a delay, forward is read when it has passed and back when it begins.
    void MoveForward(float duration, float distance = 1);
    void MoveForward(float delay, float duration, float distance);
    void MoveBack(float duration);
    void MoveBack(float delay, float duration, float distance);
    void MoveLeft(float duration);
    void MoveRight(float duration);
    void MoveSide(const PlayerAction& action, int direction, float distance);
    void SpinLeft(float duration);
    void SpinRight(float duration);
    /// One short step to the off side and a long one past the defender; -1 ends on his left.
    void EuroStep(int direction);
    /// The same feet, but slower, while the ball changes hands.
    void CrossStep(int direction);
    void PushMoveForward();
    void PushMoveBack();
    void PushBackPosition();
    void Jump(float duration, float height = 1.5f);

    // ---- To the action's target
    /// Facing it.
    void Move(const PlayerAction& action);
    /// Moves him without a turn, so that he walks backward when it lies behind him.
    void MoveBack(const PlayerAction& action);
    /// The clip for that, once he has turned to the ball.
    const char* StepBackTo(const ActionTarget& target) const;
    /// Does that of the present action; nothing without one.
    void StepBackMove(float duration);

    // ---- Turns
    void LookAt(const glm::vec3& place, float duration = 0.3f, float delay = 0);
    void LookHoop() { LookHoopDelay(0.1f); }
    void LookHoopDelay(float duration);
    /// Turns him toward his own side's basket.
    void LookDefenseDirection(float duration);
    void FaceAtOnce(const glm::vec3& place);
    void TurnAngle(float duration, float angle);
    void TurnLeft(float duration) { TurnAngle(duration, -180); }
    void TurnRight(float duration) { TurnAngle(duration, 180); }

    // ---- Motions for those who put together more
    /// Straight over the floor. His height, and whatever else moves him on the way, is left to others; it still ends
    /// there.
    static Motion Way(Object& man, const glm::vec3& to, float seconds);
    /// Takes him down to the floor, faster and faster.
    static Motion Fall(Object& man, float seconds);

    // ---- The body
    /// Up from the floor or down to it, for one who falls and gets up.
    void LiftBody(float height, float duration);
    /// Ends a jump that nobody else ends.
    void Land();
    /// He has been put somewhere else.
    void Settle();
    /// The next play has him somewhere else. His body runs there from where it was, in so many seconds if it can, and
    /// takes a short cut where nobody sees it. He keeps to his lane until the ball is nearly there, and takes it easy
    /// until it is `caught`.
    void RunFrom(const glm::vec3& place, float seconds, const Lane& lane, float caught);
    /// He goes on as he does for so long before he begins to run there.
    void Wait(float seconds);
    /// Before that, he has so many seconds to go there and throw the ball in.
    void ThrowInFrom(const glm::vec3& place, float seconds);
    bool IsLate() const { return late; }
    /// He leaves the floor for the ring: what he is still behind, he makes up for in the air.
    void TakeOff() { late = false; }
    /// Whether his body still runs, be he late or about to stop: he stands only once it has slowed down.
    bool RunsOn() const;
    /// Whoever needs his hands within a frame calls this before: when the play has moved or turned a late man, his body
    /// follows only at the end of it.
    void KeepBody();
    /// How fast his body moves.
    glm::vec3 Pace() const { return speed + drift; }
    /// How far his body is from where the play has him.
    glm::vec3 Behind() const;
    /// Whether the picture shows that place of the court, or nearly.
    static bool IsSeen(const glm::vec3& place);
    /// Is called once a frame.
    void CarryBody();

    Grasp arms;
    bool downcast = false;  // he looks at the floor before his feet, until he is put somewhere else

private:
    // ---- What CarryBody does, in this order
    /// The body comes after the play, with a weight of its own.
    void FollowPlay();
    void TurnBody();
    void StepAside();
    /// Two chests can't be in one place, whatever their men are doing.
    void PartBodies();
    void PutBody(const Skeleton& bones);
    void FinishPose(Skeleton& bones, float seconds);

    // ---- A late man runs to his place
    /// Moves his body, while the play moves him.
    void Hurry();
    void TakeShortCut();
    /// How fast he wants to run, and where to: to his place in the play, but in his lane and round the others.
    glm::vec3 WantedPace() const;
    glm::vec3 PaceToPlace() const;
    /// On the way all keep their places round the man who brings the ball: else they would run the length of the court
    /// as one heap.
    glm::vec3 InLane(glm::vec3 pace) const;
    /// Nobody runs side by side with another one. This is added to his pace.
    glm::vec3 RoundOthers() const;
    /// Seconds until his part begins.
    float SecondsLeft() const;
    /// How fast he has to run to be there by then.
    float PaceInTime() const;
    bool BacksUp() const;
    bool AwaitsPass() const;

    // ---- His steps
    /// Returns how far his body has to turn for his clip to walk where he goes. A clip that walks in another direction
    /// is replaced.
    float MatchSteps(const glm::vec3& velocity, float faces);
    /// He would glide over the floor for too long: `way` is where he goes, as seen from where he faces.
    void BeginToRun(float pace, float way);
    void TakeSteps(const Clip& clip, float pace);
    float Fly(float now);

    // ---- Room for others
    /// Calls `what` for every other man on the court.
    template <class Do>
    void WithOthers(Do what) const;
    bool GivesWay() const;
    bool GoesUp() const;
    bool Lies() const;
    /// Where he is seen, but for the way that he makes for others.
    glm::vec3 Stands() const;
    /// Where his body is in the way of others: one who lies on the floor is so with all his length.
    std::array<glm::vec3, 3> Covers() const;
    /// Who would run into somebody steps aside before, and nobody waits close to another one or hidden by him.
    glm::vec3 RoomForOthers() const;
    /// What one of them at that place needs of it, when he himself is `here`.
    glm::vec3 RoomFor(const Player& other, const glm::vec3& place, const glm::vec3& here) const;
    float KeepsFrom(const Player& other) const;
    /// A pass goes past him who stands there, and not through him.
    glm::vec3 RoomForPass(const glm::vec3& stands) const;
    glm::vec3 Strays() const;
    /// How easily another body pushes his away, from 0 to 1. Who shoots or jumps isn't moved by that.
    float Yields() const;
    /// From the other body to his, where they are nearest to each other.
    glm::vec3 WayFrom(const Player& other) const;

    Player& player;
    glm::vec3 from{0};            // where the player was in the last frame
    glm::vec3 speed{0};           // and how fast
    glm::vec3 away{0}, drift{0};  // the body's place from there, and how that changes
    glm::vec3 usual{0}, push{0};  // how fast the body has lately been, and what it gains; not while he shoots or passes
    bool late = false;            // the body still runs to where the play has begun without it
    double begins = 0;            // when it should be there
    double setsOff = 0;           // when he begins to run
    std::optional<glm::vec3> throwsIn;  // where he throws the ball in before that
    double catches = 0;                 // when the man who brings the ball has it
    Lane lane;                          // where it runs on the way
    float yaw = 0, spin = 0;            // the body's own direction
    float lift = 0;
    float high = 0, leap = 0;      // how high the play has him now, and at the top of his jump
    float knees = 0, sink = 0;     // how deep he is in them after it, and how that changes
    glm::vec3 aside{0}, dodge{0};  // how far the body makes room for others, and how that changes
    glm::vec3 strays{0};           // how far it has wandered off while it waits
    Bearing bearing;
    Gaze eyes;
    Footing feet;
    uint32_t finished = 0;  // the version of the pose that has eyes, arms and feet in their places
    glm::vec3 ahead{0};     // where his clip walks to, as the body sees it
    float longer = 1;       // his steps, than the clip's
    bool walks = false;     // his clip does, at any pace
    float misfits = 0;      // for so many seconds he has gone another way than his clip
};
