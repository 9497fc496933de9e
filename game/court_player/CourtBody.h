/// How a man's body gets about on the court. The play moves the player's own object, exactly as it is written: see
/// Movement. His body follows that object like one that has weight. It leans into a start and out of a stop, its feet
/// stand still on the floor, its eyes follow the ball, its hands reach for a pass, and it makes room for other bodies.
///
/// When the next play begins somewhere else, nobody leaps there: his body is late, and runs to where the play has him.
#pragma once

#include "engine/core/Tween.h"
#include "game/court_player/Bearing.h"
#include "game/court_player/Floor.h"
#include "game/court_player/Footing.h"
#include "game/court_player/Gaze.h"
#include "game/court_player/Grasp.h"
#include "game/court_player/PlayerAction.h"

/// A man's lane on the way up the court: so far ahead of the man who brings the ball, and at that z.
struct Lane {
    float ahead = 0, across = 0;
};

class CourtBody {
public:
    explicit CourtBody(Player& player) : player(player) {}

    /// Is called once a frame.
    void Follow();
    /// He has been put somewhere else, so his body follows at once.
    void Settle();
    /// Up from the floor or down to it, for one who falls and gets up.
    void Lift(float height, float duration);

    // ---- The next play has him somewhere else
    /// His body runs there from `place`, in so many seconds if it can, and takes a short cut where nobody sees it. He
    /// keeps to his lane until the ball is nearly there, and doesn't hurry until the ball is `caught`.
    void RunFrom(const glm::vec3& place, float seconds, const Lane& lane, float caught);
    /// He goes on as before for so many seconds, and only then begins to run there.
    void Wait(float seconds);
    /// Before he runs there, he has so many seconds to go to `place` and throw the ball in.
    void ThrowInFrom(const glm::vec3& place, float seconds);
    /// He jumps to the ring: if his body is still behind, it makes up for that in the air.
    void TakeOff() { late = false; }
    /// Has to be called before his hands are needed in the middle of a frame: when the play has moved or turned a late
    /// man, his body follows only at the end of the frame.
    void KeepPlace();

    // ---- What others ask
    bool IsLate() const { return late; }
    /// Whether his body still runs, because it is late or about to stop. He stands only once it has slowed down.
    bool RunsOn() const;
    /// How fast his body moves.
    glm::vec3 Pace() const { return speed + drift; }
    /// How far his body is from where the play has him.
    glm::vec3 Behind() const;
    /// He is near the top of his jump.
    bool IsHigh() const;

    Grasp arms;
    float leap = 0;  // how high his jump gets
    // Until his next part begins
    bool downcast = false;  // he looks at the floor before his feet
    Ref<Player> mate;       // he looks at him instead of the ball

private:
    // ---- What he does
    PlayerActionTypes Does() const;
    /// He needn't be on one spot: he neither plays the ball nor lies on the floor.
    bool GivesWay() const;
    /// He shoots, or is in the air for whatever reason.
    bool GoesUp() const;
    bool BlocksShot() const;
    bool Lies() const;
    /// He has his back or a forearm against another man.
    bool Leans() const;
    /// He comes closer to others than usual: he has an arm in somebody's back, or jumps to block a shot.
    bool Touches() const;
    /// Where he is seen, without the room that he makes for others; and with it.
    glm::vec3 Stands() const;
    glm::vec3 Is() const { return Stands() + aside; }

    // ---- CourtBody.cpp: what happens each frame, in this order
    /// The body follows the play, but like one that has weight.
    void FollowPlay();
    void Turn();
    void StepAside();
    /// Two chests can't be in one place, whatever their men are doing.
    void PartBodies();
    /// Only the play leads a man over the lines of the court. Whoever is outside comes back.
    void StayInside();
    void Put();
    void FinishPose(Skeleton& bones, float seconds);
    std::optional<glm::vec3> LooksAt() const;
    float Fly(float now);
    float Height() const;
    float Soars() const;

    // ---- LateRun.cpp: how he runs to his place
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
    /// Seconds until his part begins.
    float SecondsLeft() const;
    /// How fast he has to run to be at his place by then.
    float PaceInTime() const;
    /// He has the ball and needn't hurry.
    bool HasTime() const;
    /// Whom this defender guards while that man has time; or null.
    const Player* Rival() const;
    /// Where he passes the time until his part, relative to his place; none while he has to run.
    std::optional<glm::vec3> Waits() const;
    bool ThrowsIn() const;
    /// He will bring the ball, and goes to where he gets it.
    bool FetchesBall() const;
    /// Where his body turns, if his steps agree.
    float Faces() const;
    bool FacesBall() const;

    // ---- RoomForOthers.cpp: how he keeps away from other men
    /// The play has nobody else of his side as near to that man.
    bool IsNearest(const Player& to) const;
    /// What is added to his speed so that he doesn't run side by side with another man.
    glm::vec3 RoundOthers() const;
    /// How far he steps aside: before he would run into somebody, and when he waits close to another man or hidden by
    /// him.
    glm::vec3 RoomForOthers() const;
    /// How much room another man at `place` needs from him, when he himself is `here`, as one sees both.
    glm::vec3 RoomFor(const Player& other, const glm::vec3& place, const glm::vec3& here, const glm::vec3& sight) const;
    float KeepsFrom(const Player& other) const;
    /// How far he steps aside so that a pass doesn't go through him.
    glm::vec3 RoomForPass(const glm::vec3& stands) const;
    glm::vec3 Strays() const;
    /// The places that his body covers: a man who lies on the floor covers his whole length.
    std::array<glm::vec3, 3> Covers() const;
    /// How easily another body pushes his away, from 0 to 1. Of those in the air, only a man who blocks is pushed.
    float Yields() const;
    /// From the other body to his, where they are nearest to each other.
    glm::vec3 WayFrom(const Player& other) const;

    Player& player;
    glm::vec3 from{0};             // where the play had him in the last frame
    glm::vec3 speed{0};            // and how fast it moved him
    glm::vec3 away{0}, drift{0};   // how far the body is from there, and how that changes
    glm::vec3 aside{0}, dodge{0};  // how far it makes room for others, and how that changes
    glm::vec3 stood{0};            // where it was in the last frame
    glm::vec3 strays{0};           // how far it has wandered off while it waits
    bool roams = false;            // the play doesn't need him on one spot, so he keeps well away from others
    glm::vec3 usual{0}, push{0};   // how fast it has lately been, and how much speed a man without the ball gains
    float yaw = 0, spin = 0;       // its own direction, and how that changes
    float lift = 0;                // how far it is above the floor, without a jump
    float high = 0;                // how high the play has him now
    float knees = 0, sink = 0;     // how far his knees bend after a jump, and how that changes

    bool late = false;                  // the body still runs to where the play has begun without it
    double begins = 0;                  // when it should be there
    double setsOff = 0;                 // when he begins to run
    std::optional<glm::vec3> throwsIn;  // where he throws the ball in before that
    double catches = 0;                 // when the man who brings the ball has it
    Lane lane;                          // where the body runs on the way

    Bearing bearing;
    Gaze eyes{bearing.own};
    Footing feet{player};
    uint32_t finished = 0;  // the version of the pose that has eyes, arms and feet in their places
};
