#include "game/court_player/Footing.h"

#include "game/court_player/Limb.h"
#include "game/court_player/PlayerAction.h"
#include "game/court_player/Rest.h"

namespace {

constexpr float sole = 0.05f;    // the height of the toes' joint when he stands
constexpr float lowest = 0.13f;  // below this the foot may carry him

}  // namespace

void Footing::Place(Skeleton& bones, const glm::vec3& ahead, float longer, bool walks, float seconds) {
    static const std::pair<Limb, int> legs[] = {
        {{bones.Find("thigh.L"), bones.Find("shin.L"), bones.Find("foot.L")}, bones.Find("toes.L")},
        {{bones.Find("thigh.R"), bones.Find("shin.R"), bones.Find("foot.R")}, bones.Find("toes.R")}};
    const glm::mat4& world = bones.object().WorldMatrix();
    const glm::mat3 toBody = glm::inverse(glm::mat3(world));
    const glm::vec3 hips = bones.Pose()[0][3];
    const bool upright = (world * glm::vec4(hips, 1)).y > 0.9f;

    for (size_t i = 0; i < feet.size(); i++) {
        Foot& foot = feet[i];
        const auto& [leg, joint] = legs[i];
        const glm::vec3 toes = bones.Pose()[size_t(joint)][3];
        const glm::vec3 stretch = ahead * (glm::dot(toes - hips, ahead) * (longer - 1));
        const glm::vec3 wanted = world * glm::vec4(toes + stretch, 1);
        Stand(foot, wanted, toes, ahead, upright, walks, seconds);
        const float sunk = upright ? std::max(sole - wanted.y, 0.f) : 0;
        leg.Reach(bones, stretch + toBody * (foot.off + glm::vec3(0, foot.lift + sunk, 0)));
    }
}

void Footing::Stand(Foot& foot, const glm::vec3& wanted, const glm::vec3& inBody, const glm::vec3& ahead, bool upright,
                    bool walks, float seconds) {
    const glm::vec3 glides = OnFloor(wanted - foot.wanted), moves = OnFloor(inBody - foot.inBody), was = foot.off;
    const bool known = std::exchange(foot.known, true);
    foot.wanted = wanted;
    foot.inBody = inBody;
    if (!known || seconds <= 0) return;

    constexpr float slip = 1.3f, shuffle = 0.8f;
    const bool slides = glm::length(glides) > slip * seconds;
    const bool swings =
        walks && slides && glm::dot(moves, ahead) > 0;  // his clip takes it forward: it leaves the floor
    const bool rests = !slides || (walks ? glm::dot(moves, ahead) < 0 : glm::length(moves) < shuffle * seconds);
    const bool low = wanted.y < lowest, stays = upright && low && !swings && !foot.catchesUp && (foot.down || rests);
    if (stays && !foot.down) foot.stands = wanted + foot.off;
    foot.down = stays;
    if (stays) {
        foot.off = OnFloor(foot.stands - wanted);
        foot.change = (foot.off - was) / seconds;
        const float far = glm::length(foot.off), reach = walks ? 0.4f : 0.25f;
        const Foot& other = feet[&foot == &feet[0]];
        const bool carried = other.down && !other.catchesUp;  // the other foot carries him meanwhile
        foot.catchesUp = far > 2 * reach || (far > reach && carried);
    } else {
        // A foot has weight, too: it gathers speed and slows down again. One that is left behind has to hurry.
        const float steps = 10 + 14 * std::min(glm::length(foot.off), 0.7f);
        Rest(foot.off, foot.change, walks ? 15 : steps, seconds);
        if (glm::length(foot.off) < 0.04f) foot.catchesUp = false;
    }
    // A foot that moves is lifted.
    const float speed = glm::length(glides + foot.off - was) / seconds;
    const float high = low && !foot.down ? std::min(0.05f * speed + 0.2f * glm::length(foot.off), 0.16f) : 0;
    foot.lift += (high - foot.lift) * (1 - std::exp((foot.down ? -50 : -25) * seconds));
}
