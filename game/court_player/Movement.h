/// How a man gets about: steps along his own axes, ways to a place, jumps, turns and looks. Movements that run at the
/// same time add up. While the match is wound forward, only the ways to a place and the long steps still move him.
///
/// All this moves the player's own object, exactly when the play wants it. His body follows that object like one that
/// has weight: it leans into a start and out of a stop, his legs run as fast as he moves, his feet stand still on the
/// floor, his eyes follow the ball, his hands reach for a pass, and it makes room for other bodies.
#pragma once

#include "engine/core/Tween.h"
#include "game/court_player/Bearing.h"
#include "game/court_player/Footing.h"
#include "game/court_player/Gaze.h"
#include "game/court_player/Grasp.h"
#include "game/court_player/PlayerAction.h"

class Player;
struct Clip;

/// A man's lane on the way up the court: so far ahead of the man who brings the ball, and at that z.
struct Lane {
    float ahead = 0, across = 0;
};

class Movement {
public:
    explicit Movement(Player& player) : player(player) {}

    // ---- Steps. With a delay, MoveForward reads his direction when the delay has passed, and MoveBack at once.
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
    /// Moves him there with his face toward it.
    void Move(const PlayerAction& action);
    /// Moves him without a turn, so that he walks backward when the target lies behind him.
    void MoveBack(const PlayerAction& action);
    /// The clip for MoveBack, once he has turned to the ball.
    const char* StepBackTo(const ActionTarget& target) const;
    /// Moves back as the present action says; does nothing without an action.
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

    // ---- Motions that callers build into longer ones
    /// Straight over the floor. His height is left to others, and so is whatever else moves him on the way; he still
    /// ends at `to`.
    static Motion Way(Object& man, const glm::vec3& to, float seconds);
    /// Takes him down to the floor, faster and faster.
    static Motion Fall(Object& man, float seconds);

    // ---- The body
    /// Up from the floor or down to it, for one who falls and gets up.
    void LiftBody(float height, float duration);
    /// Ends a jump that nothing else ends.
    void Land();
    /// He has been put somewhere else, so his body follows at once.
    void Settle();
    /// The next play has him somewhere else. His body runs there from `place`, in so many seconds if it can, and takes
    /// a short cut where nobody sees it. He keeps to his lane until the ball is nearly there, and doesn't hurry until
    /// the ball is `caught`.
    void RunFrom(const glm::vec3& place, float seconds, const Lane& lane, float caught);
    /// He goes on as before for so many seconds, and only then begins to run there.
    void Wait(float seconds);
    /// Before he runs there, he has so many seconds to go to `place` and throw the ball in.
    void ThrowInFrom(const glm::vec3& place, float seconds);
    bool IsLate() const { return late; }
    /// He jumps to the ring: if his body is still behind, it makes up for that in the air.
    void TakeOff() { late = false; }
    /// Whether his body still runs, because it is late or about to stop. He stands only once it has slowed down.
    bool RunsOn() const;
    /// Has to be called before his hands are needed in the middle of a frame: when the play has moved or turned a late
    /// man, his body follows only at the end of the frame.
    void KeepBody();
    /// How fast his body moves.
    glm::vec3 Pace() const { return speed + drift; }
    /// How far his body is from where the play has him.
    glm::vec3 Behind() const;
    /// He is near the top of his jump.
    bool IsHigh() const;
    /// Whether the picture shows that place of the court, or nearly.
    static bool IsSeen(const glm::vec3& place);
    /// Is called once a frame.
    void CarryBody();

    Grasp arms;
    // Until his next part begins
    bool downcast = false;  // he looks at the floor before his feet
    Ref<Player> mate;       // he looks at him instead of the ball

private:
    // ---- What CarryBody does, in this order
    /// The body follows the play, but like one that has weight.
    void FollowPlay();
    float Faces() const;
    void TurnBody();
    void StepAside();
    /// Two chests can't be in one place, whatever their men are doing.
    void PartBodies();
    /// Only the play leads a man over the lines of the court. Whoever is outside comes back.
    void StayInside();
    void PutBody();
    void FinishPose(Skeleton& bones, float seconds);

    // ---- A late man runs to his place
    /// Moves his body, while the play moves him.
    void Hurry();
    void TakeShortCut();
    /// How fast he wants to run, and in which direction: to his place in the play, but in his lane and round the
    /// others.
    glm::vec3 WantedPace() const;
    glm::vec3 PaceToPlace() const;
    /// On the way up the court all keep their lanes relative to the man who brings the ball: else they would run as one
    /// heap.
    glm::vec3 InLane(glm::vec3 pace) const;
    /// What is added to his speed so that he doesn't run side by side with another man.
    glm::vec3 RoundOthers() const;
    /// Seconds until his part begins.
    float SecondsLeft() const;
    /// How fast he has to run to be at his place by then.
    float PaceInTime() const;
    /// He has the ball and needn't hurry.
    bool HasTime() const;
    /// Whom this defender guards while that man has time; or null.
    const Player* Rival() const;
    /// The play has nobody else of his side as near to that man.
    bool IsNearest(const Player& to) const;
    bool PassesTime() const { return HasTime() || Rival(); }
    /// Where he passes the time until his part, relative to his place.
    std::optional<glm::vec3> Waits() const;
    bool BacksUp() const;
    bool AwaitsPass() const;

    // ---- His steps
    /// Returns how far his body has to turn so that his clip walks in the direction in which he moves. A clip that
    /// walks in another direction is replaced.
    float MatchSteps(const glm::vec3& velocity, float faces);
    /// His clip stands, but he would glide over the floor for too long: begins a clip that runs. `way` is his
    /// direction, relative to where he faces.
    void BeginToRun(float pace, float way);
    void TakeSteps(const Clip& clip, float pace);
    float Fly(float now);
    float Height() const;
    float Soars() const;

    // ---- Room for others
    /// Calls `what` for every other man on the court.
    template <class Do>
    void WithOthers(Do what) const;
    bool GivesWay() const;
    bool GoesUp() const;
    bool Lies() const;
    /// Where he is seen, without the room that he makes for others.
    glm::vec3 Stands() const;
    /// The places that his body covers: a man who lies on the floor covers his whole length.
    std::array<glm::vec3, 3> Covers() const;
    /// How far he steps aside: before he would run into somebody, and when he waits close to another man or hidden by
    /// him.
    glm::vec3 RoomForOthers() const;
    /// How much room another man at `place` needs from him, when he himself is `here`, as one sees both.
    glm::vec3 RoomFor(const Player& other, const glm::vec3& place, const glm::vec3& here, const glm::vec3& sight) const;
    float KeepsFrom(const Player& other) const;
    /// How far he steps aside so that a pass doesn't go through him.
    glm::vec3 RoomForPass(const glm::vec3& stands) const;
    glm::vec3 Strays() const;
    /// How easily another body pushes his away, from 0 to 1. A man who shoots or jumps isn't pushed,
    /// unless he jumps at a shot.
    float Yields() const;
    /// From the other body to his, where they are nearest to each other.
    glm::vec3 WayFrom(const Player& other) const;

    Player& player;
    glm::vec3 from{0};            // where the play had him in the last frame
    glm::vec3 speed{0};           // and how fast it moved him
    glm::vec3 stood{0};           // where the body was in the last frame
    glm::vec3 away{0}, drift{0};  // how far the body is from there, and how that changes
    glm::vec3 usual{0},
        push{0};        // how fast the body has lately been, and how much speed it gains; not while he shoots or passes
    bool late = false;  // the body still runs to where the play has begun without it
    double begins = 0;  // when it should be there
    double setsOff = 0;                 // when he begins to run
    std::optional<glm::vec3> throwsIn;  // where he throws the ball in before that
    double catches = 0;                 // when the man who brings the ball has it
    Lane lane;                          // where the body runs on the way
    float yaw = 0, spin = 0;            // the body's own direction
    float lift = 0;
    float high = 0, leap = 0;      // how high the play has him now, and how high his jump gets
    float knees = 0, sink = 0;     // how far his knees bend after it, and how that changes
    glm::vec3 aside{0}, dodge{0};  // how far the body makes room for others, and how that changes
    glm::vec3 strays{0};           // how far it has wandered off while it waits
    bool roams = false;            // the play doesn't need him on one spot, so he keeps well away from others
    Bearing bearing;
    Gaze eyes;
    Footing feet;
    uint32_t finished = 0;  // the version of the pose that has eyes, arms and feet in their places
    glm::vec3 ahead{0};     // where his clip walks to, as the body sees it
    float longer = 1;       // the length of his steps, in parts of the clip's
    bool walks = false;     // his clip walks or runs
    float misfits = 0;      // seconds for which he has moved in another direction than his clip
};
