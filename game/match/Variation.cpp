#include "game/match/Variation.h"

#include "game/core/Chance.h"
#include "game/court_player/Floor.h"

using enum PlayerActionTypes;

namespace {

constexpr glm::vec3 ring(21.7f, 0, 0);  // on the floor below it

void ForEachMan(Posetion& play, const std::function<void(Posetion::Man&)>& change) {
    for (auto* team : {&play.teamLeft, &play.teamRight}) std::ranges::for_each(*team, change);
}

/// Moves all places of the floor, each about as far as its neighbours: whoever stood together still does.
void MovePlaces(Posetion& play, const std::function<void(glm::vec3&)>& move) {
    ForEachMan(play, [&](Posetion::Man& man) {
        move(man.position);
        for (PlayerAction& action : man.actionList)
            if (action.target) move(action.target->place);
    });
    move(play.ball);
}

/// Dunks that look different and reach the ring at the same moment.
constexpr std::array<std::pair<PlayerActionTypes, PlayerActionTypes>, 4> alike{{{dunk_onehand, dunk_onehand_super},
                                                                                {dunk_windmil, dunk_windmil_super},
                                                                                {dunk_backhands, dunk_backhands_super},
                                                                                {dunk_spin, dunk_spin_super}}};

PlayerActionTypes AnotherFinish(PlayerActionTypes shot) {
    for (const auto& [one, other] : alike)
        if (shot == one || shot == other) return kuUtil::RandomResult_0_1(0.5f) ? one : other;
    return shot;
}

}  // namespace

Posetion TurnedOver(Posetion play) {
    MovePlaces(play, [](glm::vec3& place) { place.z = -place.z; });
    ForEachMan(play, [](Posetion::Man& man) {
        man.face = 180 - man.face;
        for (PlayerAction& action : man.actionList) action.action = Mirrored(action.action);
    });
    return play;
}

Posetion AheadOf(float ball, Posetion play) {
    constexpr float room = 2.4f;  // past the half-way line, for a step back
    constexpr float flat = 0.1f;  // what lies behind is pressed together, but nobody stands inside another
    const float least = std::min(ball, 0.f) + room;
    MovePlaces(play, [=](glm::vec3& place) { place.x = std::max(place.x, least + flat * (place.x - least)); });
    return play;
}

/// Somebody shoots from such a place.
template <class Condition>
static bool HasShotFrom(const Posetion& play, const Condition& isThere) {
    return std::ranges::any_of(play.teamLeft, [&](const Posetion::Man& man) {
        glm::vec3 place = man.position;
        for (const PlayerAction& action : man.actionList) {
            if (IsShot(action.action) && isThere(place)) return true;
            if (action.action > ____MOVE____ && action.action < ____DOWN____ && action.target)
                place = action.target->place;
        }
        return false;
    });
}

bool HidesShotTurnedOver(const Posetion& play) {
    constexpr float deep = 20, wide = 6;
    return HasShotFrom(play, [](const glm::vec3& place) { return place.x > deep && place.z < -wide; });
}

bool HasFarShot(const Posetion& play) {
    constexpr float far = 4;
    return HasShotFrom(play, [](const glm::vec3& place) { return place.z > far; });
}

Posetion Varied(Posetion play) {
    constexpr float most = 0.13f, twists = 0.05f, wave = 0.4f;  // radians round the ring, and how that changes outward
    constexpr float sideLine = 12.3f, bends = 9, far = 15;      // nobody leaves the court, or comes from far away
    const float turn = kuUtil::Random(-most, most), twist = kuUtil::Random(-twists, twists);
    const float begin = kuUtil::Random(0.f, glm::two_pi<float>());
    MovePlaces(play, [=](glm::vec3& place) {
        const glm::vec3 out = OnFloor(place - ring);
        const float away = glm::length(out), room = std::clamp((sideLine - std::abs(place.z)) / bends, 0.f, 1.f);
        const float angle = room * (turn + twist * std::sin(begin + wave * away)) * std::min(far / (away + 0.1f), 1.f);
        place += glm::angleAxis(angle, glm::vec3(0, 1, 0)) * out - out;
    });
    ForEachMan(play, [](Posetion::Man& man) {
        for (PlayerAction& action : man.actionList) action.action = AnotherFinish(action.action);
    });
    return play;
}
