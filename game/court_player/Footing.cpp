#include "game/court_player/Footing.h"

namespace {

constexpr float sole = 0.05f;    // the height of the toes' joint when he stands
constexpr float lowest = 0.13f;  // below this the foot may carry him

struct Leg {
    int thigh, shin, ankle, toes;
};

glm::vec3 OnFloor(const glm::vec3& way) { return {way.x, 0, way.z}; }

/// Bends the leg so that the foot gets so far, and stands as it stood.
void Reach(Skeleton& bones, const Leg& leg, const glm::vec3& by) {
    const auto place = [&](int bone) { return glm::vec3(bones.Pose()[size_t(bone)][3]); };
    const auto turn = [&](int bone) { return glm::normalize(glm::quat_cast(glm::mat3(bones.Pose()[size_t(bone)]))); };
    const glm::vec3 hip = place(leg.thigh), knee = place(leg.shin), ankle = place(leg.ankle), to = ankle + by;
    const float upper = glm::distance(hip, knee), lower = glm::distance(knee, ankle);
    const auto bend = [&](float length) {
        length = std::clamp(length, std::abs(upper - lower) + 0.01f, 0.998f * (upper + lower));
        return std::acos((length * length - upper * upper - lower * lower) / (2 * upper * lower));
    };
    const glm::vec3 axis = glm::cross(knee - hip, ankle - knee);
    if (glm::length(axis) < 1e-5f) return;
    const glm::quat fold =
        glm::angleAxis(bend(glm::distance(hip, to)) - bend(glm::distance(hip, ankle)), glm::normalize(axis));
    const glm::quat swing(glm::normalize(knee + fold * (ankle - knee) - hip), glm::normalize(to - hip));

    const glm::quat pelvis = turn((*bones.GetBones())[size_t(leg.thigh)].parent);
    const glm::quat thigh = swing * turn(leg.thigh), shin = swing * fold * turn(leg.shin);
    std::vector<BonePlace>& places = bones.Places();
    places[size_t(leg.ankle)].turn = glm::inverse(shin) * turn(leg.ankle);
    places[size_t(leg.shin)].turn = glm::inverse(thigh) * shin;
    places[size_t(leg.thigh)].turn = glm::inverse(pelvis) * thigh;
}

}  // namespace

void Footing::Place(Skeleton& bones, const glm::vec3& ahead, float longer, float seconds) {
    static const Leg legs[] = {
        {bones.Find("thigh.L"), bones.Find("shin.L"), bones.Find("foot.L"), bones.Find("toes.L")},
        {bones.Find("thigh.R"), bones.Find("shin.R"), bones.Find("foot.R"), bones.Find("toes.R")}};
    const glm::mat4& world = bones.object().WorldMatrix();
    const glm::mat3 toBody = glm::inverse(glm::mat3(world));
    const glm::vec3 hips = bones.Pose()[0][3];
    const bool upright = (world * glm::vec4(hips, 1)).y > 0.9f;

    for (size_t i = 0; i < feet.size(); i++) {
        Foot& foot = feet[i];
        const glm::vec3 toes = bones.Pose()[size_t(legs[i].toes)][3];
        const glm::vec3 stretch = ahead * (glm::dot(toes - hips, ahead) * (longer - 1));
        const glm::vec3 wanted = world * glm::vec4(toes + stretch, 1);
        Stand(foot, wanted, toes, upright && wanted.y < lowest, ahead != glm::vec3(0), seconds);
        const float sunk = upright ? std::max(sole - wanted.y, 0.f) : 0;
        Reach(bones, legs[i], stretch + toBody * (foot.off + glm::vec3(0, foot.lift + sunk, 0)));
    }
}

void Footing::Stand(Foot& foot, const glm::vec3& wanted, const glm::vec3& inBody, bool low, bool walks, float seconds) {
    const glm::vec3 glides = OnFloor(wanted - foot.wanted), moves = OnFloor(inBody - foot.inBody), was = foot.off;
    const bool known = std::exchange(foot.known, true);
    foot.wanted = wanted;
    foot.inBody = inBody;
    if (!known || seconds <= 0) return;

    constexpr float slip = 1.3f, shuffle = 0.8f;
    const bool rests = glm::length(glides) < slip * seconds || (!walks && glm::length(moves) < shuffle * seconds);
    const bool stays = low && !foot.catchesUp && (foot.down || rests);
    if (stays && !foot.down) foot.stands = wanted + foot.off;
    foot.down = stays;
    if (stays) {
        foot.off = OnFloor(foot.stands - wanted);
        const float far = glm::length(foot.off), reach = walks ? 0.4f : 0.25f;
        const bool alone = !feet[0].catchesUp && !feet[1].catchesUp;  // the other one carries him meanwhile
        foot.catchesUp = far > 2 * reach || (far > reach && alone);
    } else {
        foot.off *= std::exp(-14 * seconds);
        if (glm::length(foot.off) < 0.04f) foot.catchesUp = false;
    }
    // Who moves a foot lifts it.
    const float speed = glm::length(glides + foot.off - was) / seconds;
    const float high = low && !foot.down ? std::min(0.025f * speed, 0.14f) : 0;
    foot.lift += (high - foot.lift) * (1 - std::exp(-25 * seconds));
}
