#include "engine/core/Loop.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/CourtBody.h"
#include "game/court_player/CourtPlay.h"
#include "game/court_player/Player.h"
#include "game/court_player/Rest.h"

using enum PlayerActionTypes;

namespace {

/// The man bends over the ball that the other one has.
bool ReachesFor(const Player& man, const Player& other) {
    return other.ball && (man.script.prevAction == trying_steal || man.script.prevAction == get_twohands);
}

/// Calls `what` for every other man on the court.
template <class Do>
void WithOthers(const Player& man, Do what) {
    for (const PlayInfo* side : CourtPlay::Get().teams)
        for (const Ref<Player>& other : side->players)
            if (other != &man && other->object().Active()) what(*other);
}

constexpr float minds = 7;  // he makes room for men who are nearer than that

/// How far a man has to go across the picture so that he and the other one don't hide each other. `is` leads from the
/// other one to him, and `sight` from the viewer to both.
glm::vec3 OutOfSight(const Player& other, const glm::vec3& is, const glm::vec3& sight) {
    constexpr float beside = 1.9f, before = 2.2f;
    const glm::vec3 right(sight.z, 0, -sight.x);
    const float across = glm::dot(is, right), depth = glm::dot(is, sight);
    // Most of all, nobody stays between the viewer and the ball.
    const float hides = (other.ball && depth < 0 ? before : beside) * std::min(2 * (1 - std::abs(depth) / minds), 1.f);
    return right * std::copysign(std::max(hides - std::abs(across), 0.f), across);
}

/// In so many seconds somebody is nearest who `is` there and comes nearer at that speed; negative when he goes away.
float UntilNearest(const glm::vec3& is, const glm::vec3& nears) {
    const float fast = glm::dot(nears, nears);
    return fast > 0 ? -glm::dot(is, nears) / fast : 0;
}

}  // namespace

bool CourtBody::Leans() const { return Does() == position_01 || Does() == position_02; }
bool CourtBody::Touches() const { return Does() == cross_arm || BlocksShot(); }

bool CourtBody::IsNearest(const Player& to) const {
    const auto apart = [&to](const Player& man) {
        return glm::distance(man.object().Position(), to.object().Position());
    };
    bool nearest = true;
    WithOthers(player, [&](const Player& other) {
        nearest &= other.playInfo != player.playInfo || apart(other) > apart(player);
    });
    return nearest;
}

glm::vec3 CourtBody::RoundOthers() const {
    constexpr float keeps = 4.4f, arrives = 6, swerves = 7;
    // At his goal he may have to stand close to somebody.
    const float parts = 3.5f * std::min(glm::length(away) / arrives, 1.f);
    // The picture shows only a part of the depth, so one man hides another from farther away. The shooter has to be in
    // time and doesn't care about that.
    const float flat = CourtPlay::Get().shotPlayer == &player ? 1 : 0.55f;
    const glm::vec3 sight = SightTo(Stands());
    glm::vec3 round{0};
    WithOthers(player, [&](const Player& other) {
        const glm::vec3 way = OnFloor(Is() - other.body.Is());
        const glm::vec3 is = way - sight * (glm::dot(way, sight) * (1 - flat));
        const float near = glm::length(is);
        if (near < keeps && near > 0.05f) round += is * ((keeps - near) / near * parts);
    });
    // A man who is needed in the play runs round anybody who stands in his way: otherwise he would wait behind him for
    // ever.
    const glm::vec3 goes = -Unit(away), across(goes.z, 0, -goes.x);
    const float stops = -glm::dot(round, goes);
    if ((SecondsLeft() == 0 || player.ball) && stops > 0)
        round += goes * stops + across * std::copysign(stops, glm::dot(round, across));
    const float much = glm::length(round);
    return much > swerves ? round * (swerves / much) : round;
}

void CourtBody::StepAside() {
    constexpr float wanders = 5, yields = 6, returns = 4;  // a second
    const float hastiest = late ? 2.5f : 5;                // a late man already runs as fast as he can
    const bool presses = mate && mate->playInfo != player.playInfo;
    roams = !presses && player.script.OnlyMoves();
    strays = glm::mix(Strays(), strays, std::exp(-wanders * Clock::delta));
    const glm::vec3 room = Lies() ? aside : RoomForOthers(), stood = aside;
    aside -= room;
    // When nobody needs the room any more, he takes his time to come back.
    const bool isFree = glm::dot(room, stood) < glm::dot(stood, stood);
    Rest(aside, dodge, isFree ? returns : yields, Clock::delta);
    aside += room;
    if (const float much = glm::distance(aside, stood) / Clock::delta; much > hastiest) {  // a step, not a leap
        aside = glm::mix(stood, aside, hastiest / much);
        dodge *= hastiest / much;
    }
}

glm::vec3 CourtBody::RoomForOthers() const {
    if (!GivesWay() && !Leans() && !Touches()) return glm::vec3(0);
    const glm::vec3 sight = SightTo(Stands());
    glm::vec3 room = strays + aside / 2.f;  // a man who has dodged to one side stays there as long as he has to
    for (int tries = 0; tries < 4; tries++) {
        const glm::vec3 before = room;
        WithOthers(player, [&](const Player& other) {
            for (const glm::vec3& place : other.body.Covers()) room += RoomFor(other, place, Stands() + room, sight);
        });
        if (room == before) break;  // else he may have stepped from one man into another
    }
    room += RoomForPass(Stands() + room);
    // Nobody steps back below the ring: from there he would jump into the board.
    constexpr float belowRing = 20;
    const float is = Stands().x, deepest = std::max(belowRing, std::abs(is));
    room.x = std::clamp(room.x, -deepest - is, deepest - is);
    return room;
}

glm::vec3 CourtBody::RoomFor(const Player& other, const glm::vec3& place, const glm::vec3& here,
                             const glm::vec3& sight) const {
    constexpr float foresight = 0.45f, passes = 4;
    // What counts is how near they will come: a man who runs past somebody steps aside before.
    const glm::vec3 is = OnFloor(here - place), nears = Pace() - other.body.Pace();
    if (glm::dot(is, is) > minds * minds) return glm::vec3(0);
    const glm::vec3 way = is + nears * std::clamp(UntilNearest(is, nears), 0.f, foresight);
    const float apart = glm::length(way), missing = std::max(KeepsFrom(other) - apart, 0.f);
    glm::vec3 off = (apart > 0.01f ? way / apart : player.object().Right()) * missing;
    const float passing = std::abs(glm::dot(nears, glm::vec3(sight.z, 0, -sight.x)));
    if (!other.body.Lies()) off += OutOfSight(other, is, sight) * std::max(1 - passing / passes, 0.f);
    return other.body.GivesWay() ? off / 2.f : off;
}

float CourtBody::KeepsFrom(const Player& other) const {
    const bool touches = Touches(), mates = player.playInfo == other.playInfo, spread = roams && other.body.roams;
    if (other.body.GoesUp()) return touches ? 1.5f : 2.8f;  // the other man has to land, too
    // One defender stays with the man who has the ball. All others leave those two alone.
    if (other.ball && spread && (mates || !IsNearest(other))) return 4.5f;
    if (other.ball) return touches ? 1.4f : Leans() ? 1.7f : 1.9f;
    if (spread) return mates ? 3 : 2.4f;
    return touches ? 1.25f : 2.1f;  // arms need room, but one brushes past a screen
}

glm::vec3 CourtBody::RoomForPass(const glm::vec3& stands) const {
    constexpr float foresight = 0.35f, wide = 1.3f, tall = 3.8f;
    const Ref<Ball>& ball = CourtPlay::Get().ball;
    if (!ball || !ball->passedTo || ball->passedTo == &player) return glm::vec3(0);
    const glm::vec3 place = ball->object().WorldPosition(), is = OnFloor(stands - place);
    const glm::vec3 nears = Pace() - OnFloor(ball->speed);
    const float soon = UntilNearest(is, nears);
    if (soon <= 0 || soon > foresight || place.y + ball->speed.y * soon > tall) return glm::vec3(0);
    const glm::vec3 way = is + nears * soon;
    return Unit(way) * std::max(wide - glm::length(way), 0.f);
}

/// Nobody waits on one spot. Every second or so a man takes a small step another way, each at times of his own.
glm::vec3 CourtBody::Strays() const {
    constexpr float near = 0.12f, far = 0.36f, golden = 0.618f, round = 2.4f;
    if (feet.Walks() || late || !GivesWay()) return glm::vec3(0);
    const float own = float(player.index) + (player.IsUser() ? 0.5f : 0), time = 1 + 0.5f * glm::fract(own * golden);
    const float step = std::floor(float(Clock::now) / time + own * golden), way = round * step + own;
    return glm::vec3(std::sin(way), 0, std::cos(way)) * glm::mix(near, far, glm::fract(step * golden));
}

std::array<glm::vec3, 3> CourtBody::Covers() const {
    if (!Lies()) return {Is(), Is(), Is()};
    const Skeleton& bones = *player.character->Get<Skeleton>();
    return {bones.World("head")[3], bones.World("thigh.L")[3], bones.World("foot.L")[3]};
}

void CourtBody::PartBodies() {
    constexpr float broad = 1.35f, leaning = 1.9f, flat = 1.1f, parts = 40, most = 14;
    constexpr float soon = 0.03f;  // seconds: whoever runs at somebody is pushed off a little before they meet
    const float mine = Yields();
    if (mine == 0) return;
    glm::vec3 off{0};
    WithOthers(player, [&](const Player& other) {
        if (Lies() && !other.body.Lies()) return;
        const bool down = Lies() || other.body.Lies();
        const bool bend = ReachesFor(player, other) || ReachesFor(other, player);
        const glm::vec3 is = WayFrom(other), nears = Pace() - other.body.Pace();
        const float apart = glm::length(is), closing = std::max(-glm::dot(Unit(is), nears), 0.f);
        const float needs = down ? flat : bend ? leaning : broad + soon * closing;
        if (apart >= needs) return;
        const glm::vec3 way = apart > 0.01f ? is / apart : player.object().Right();
        off += way * ((needs - apart) * mine / (mine + other.body.Yields()));
    });
    const float much = glm::length(off) * (1 - std::exp(-parts * Clock::delta));
    if (much > 0) (late ? away : aside) += Unit(off) * std::min(much, most * Clock::delta);
}

float CourtBody::Yields() const {
    constexpr float heavy = 0.05f;  // a man who lies there is only moved by another who does
    if (Lies()) return heavy;
    if (BlocksShot()) return 0.5f;
    return GoesUp() ? 0.f : GivesWay() ? 1.f : 0.5f;
}

glm::vec3 CourtBody::WayFrom(const Player& other) const {
    glm::vec3 nearest = OnFloor(Is() - other.body.Is());
    if (!Lies() && !other.body.Lies()) return nearest;
    for (const glm::vec3& own : Covers())
        for (const glm::vec3& his : other.body.Covers())
            if (const glm::vec3 way = OnFloor(own - his); glm::length(way) < glm::length(nearest)) nearest = way;
    return nearest;
}
