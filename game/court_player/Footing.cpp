#include "game/court_player/Footing.h"

#include "engine/core/Loop.h"
#include "game/court_player/CourtPlay.h"
#include "game/court_player/Floor.h"
#include "game/court_player/Limb.h"
#include "game/court_player/Player.h"
#include "game/court_player/Rest.h"

namespace {

constexpr float sole = 0.05f;    // the height of the toes' joint when he stands
constexpr float lowest = 0.13f;  // below this the foot may carry him

constexpr float quarter = glm::half_pi<float>();
constexpr std::pair<const char*, float> ways[] = {{"walk_forward", 0},
                                                  {"walk_back", 2 * quarter},
                                                  {"walk_side_l", -quarter},
                                                  {"walk_side_r", quarter},
                                                  {"dribble_walk_back", 2 * quarter}};
constexpr std::span unladen(ways, 4);  // those without the ball give way to each other

/// How much of a change of his steps this frame brings. They change gradually, like the clips: else his feet would leap
/// when one begins or ends.
float Fades() { return 1 - std::exp(-14 * Clock::delta); }

}  // namespace

const char* Footing::ClipFor(float way) {
    return std::ranges::min_element(unladen, {},
                                    [way](const auto& clip) { return std::abs(TurnBetween(clip.second, way)); })
        ->first;
}

bool Footing::Misfit(bool wrong, float longest) {
    misfits = wrong ? misfits + Clock::delta : 0;
    return misfits > longest;
}

float Footing::Match(const glm::vec3& speed, float faces, bool mayRun, bool mayStop) {
    constexpr float slowest = 1, glides = 2.2f, jogs = 4;
    Animator& animator = *player.animator;
    const Clip* clip = animator.Playing();
    const float pace = glm::length(speed), way = TurnBetween(faces, YawOf(speed));
    walks = clip && clip->stride != 0;
    if (!walks) {
        longer = glm::mix(longer, 1.f, Fades());
        animator.speed = 1;
        if (Misfit(clip && pace > glides && mayRun)) player.script.RunOn(pace > jogs ? "jogging_02" : ClipFor(way));
        return 0;
    }
    TakeSteps(*clip, pace);
    const auto now = std::ranges::find(ways, clip->name, [](const auto& one) { return one.first; });
    const float own = now == std::end(ways) ? 0 : now->second;
    ahead = glm::mix(ahead, glm::vec3(std::sin(own), 0, std::cos(own)), Fades());
    if (pace < slowest) {
        constexpr float treads = 0.3f, soon = 0.6f;
        if (Misfit(pace < treads && mayStop, soon))
            animator.SetTrigger(CourtPlay::Get().Attacks(player) ? "stand" : "stand_low");
        return 0;
    }
    const float off = TurnBetween(own, way);
    if (Misfit(now < ways + unladen.size() && std::abs(off) >= 0.7f * quarter)) animator.SetTrigger(ClipFor(way));
    return std::clamp(off, -quarter / 2, quarter / 2);
}

void Footing::TakeSteps(const Clip& clip, float pace) {
    // The faster he is, the quicker and a little longer are his steps: long ones look like lunges. A tall man takes
    // longer and slower steps than a short one. A dribble keeps its time: the ball has to meet the hand.
    const float tall = player.animator->object().WorldScale().y;
    const float faster = pace / (clip.stride * tall);
    float& quickness = player.animator->speed;
    quickness = player.ball ? 1 : std::clamp(std::pow(faster, 0.75f) / std::sqrt(tall), 0.5f, 1.7f);
    longer = glm::mix(longer, std::clamp(faster / quickness, 0.2f, 1.25f), Fades());
}

void Footing::Place(Skeleton& bones, float seconds) {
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
        Stand(foot, wanted, toes, upright, seconds);
        const float sunk = upright ? std::max(sole - wanted.y, 0.f) : 0;
        leg.Reach(bones, stretch + toBody * (foot.off + glm::vec3(0, foot.lift + sunk, 0)));
    }
}

void Footing::Stand(Foot& foot, const glm::vec3& wanted, const glm::vec3& inBody, bool upright, float seconds) {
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
