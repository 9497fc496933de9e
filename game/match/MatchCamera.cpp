#include "engine/core/Loop.h"
#include "engine/world/Camera.h"
#include "game/court_player/Ball.h"
#include "game/court_player/BallHandling.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/Player.h"
#include "game/match/PosetionManager.h"

namespace {

using enum PlayerActionTypes;

bool IsDunk(PlayerActionTypes action) { return action > ____DUNK____ && action < ____GET_PASS____; }

/// That is somebody's last action: from the moment he begins it, and as long as the ball is on its way.
bool Comes(const StagePosetion& stage, bool (*wanted)(PlayerActionTypes)) {
    return std::ranges::any_of(stage.offense, wanted, [](const Ref<Player>& man) { return man->script.prevAction; });
}

}  // namespace

/// Stands on a match's camera and follows the ball, as near as the basket allows. Its parent is where the play wants
/// the camera, from where one sees all of it: this one never looks beyond that. When the ball goes to the other side,
/// it goes there with the men.
class MatchCamera : public Component {
    void Shown() override { lost = true; }

    void LateFrame() override {
        const PosetionManager* match = Find<PosetionManager>();
        if (!match || !match->GetTargetHoop() || !match->stagePosetion.ball) return;
        const glm::vec3 hoop = match->GetTargetHoop()->WorldPosition();
        // Where the ball has left the court there is nothing to see, and after a miss the men below the ring are worth
        // as much as the ball.
        const Player* winner = match->stagePosetion.winner.Get();
        const Player* scorer = match->stagePosetion.scorer.Get();
        const bool shot = !winner && (scorer || Comes(match->stagePosetion, IsShot));
        const bool missed = shot && !scorer && match->IsPosetionEnded();
        const glm::vec3 ball = winner   ? winner->object().WorldPosition()
                               : scorer ? scorer->object().WorldPosition()
                               : missed
                                   ? glm::mix(hoop, match->stagePosetion.ball->object().WorldPosition(), 0.5f)
                                   : glm::clamp(match->stagePosetion.ball->object().WorldPosition(), -court, court);
        const float moves = Clock::delta > 0 && !shot ? (ball.x - ballWas) / Clock::delta : 0;
        ballWas = ball.x;
        const Player* carrier = match->FindBallPlayer();
        const bool carried = carrier;
        runs = glm::mix(carried ? std::clamp(moves, -fastest, fastest) : runs, runs, std::exp(-5 * Clock::delta));

        // Like a director who knows the play, it makes room for a shot before that begins: the farther, the earlier.
        // Only with a man who dares it from near the half line it stays until he lets the ball go, and then flies with
        // that.
        const float away = std::abs(hoop.x - ball.x);
        const Player* shooter = match->stagePosetion.shotPlayer.Get();
        const bool dares = away > daresFrom && (carrier || !shot) && shooter &&
                           std::abs(hoop.x - shooter->object().WorldPosition().x) > daresFrom;
        const double foresight = std::clamp(perUnitAway * (away - 8), 0.3f, 1.4f);
        const std::optional<float> first = match->stagePosetion.FirstShot();
        const bool comes = first && Clock::now - match->stagePosetion.began > *first - foresight && away < carriedFrom;
        const bool turned = scorer && scorer->script.prevAction == run_forward;
        const bool soon = shot || comes;
        const bool aims = soon && !winner && !turned && !dares;
        const bool large = winner || (soon && dares) || (!missed && Comes(match->stagePosetion, IsDunk));
        const bool another = std::exchange(cut, match->stagePosetion.cut) != match->stagePosetion.cut;
        const bool begins = std::exchange(lost, false) || another;
        if (begins) half = 0;  // there it comes near at once
        glm::vec3 place = PlaceFor(ball, hoop, aims, large);
        if (turned) place.x = ball.x - std::copysign(aheadOfScorer, hoop.x);
        // It foresees a long pass, and looks ahead of the men who run to the other side.
        if (!carried) place.x += std::clamp(0.15f * moves, -3.f, 3.f);
        // As long as a man ahead of it waits for the ball, he has to be seen: behind him the floor may be empty.
        const bool flies = !BallHandling::HolderOf(*match->stagePosetion.ball);
        const Player* waits = flies && !winner ? match->stagePosetion.FirstReceiver() : nullptr;
        const float receiver = waits ? waits->character->object().WorldPosition().x : now.x;
        if (waits) place.x = glm::mix(place.x, receiver, 0.5f);
        place.x += looksAhead * runs * glm::smoothstep(carriedFrom - 7, carriedFrom, std::abs(hoop.x - ball.x));
        if (winner) place = {ball.x, place.y, place.z + 0.7f * ball.z};  // he may be at the bench
        if (begins) {
            const bool near = !aims || match->stagePosetion.brief;
            now = glm::mix(place, ball, near ? 0.38f : 0);  // a cut: first one sees who has the ball, then the others
            speed = glm::vec3(0);
        }
        // It hurries when the ball is about to leave the picture, or when the basket isn't in it as a shot comes.
        const auto aside = [this](float x) { return std::abs(x - now.x) / half; };
        const float haste =
            glm::mix(3.2f, 8.f,
                     glm::smoothstep(0.6f, 1.1f, std::max({aside(ball.x), aside(receiver), aims ? aside(hoop.x) : 0})));
        constexpr float longestStep = 1 / 60.f;  // in long ones it would swing wider and wider
        for (float left = Clock::delta; left > 0; left -= longestStep) {
            const float step = std::min(left, longestStep);
            speed += (haste * haste * (place - now) - 2 * haste * speed) * step;
            now += speed * step;
        }
        object().SetWorldPosition(now);
    }

    /// Returns a place from which one sees the ball and what is to come of it.
    glm::vec3 PlaceFor(const glm::vec3& ball, const glm::vec3& hoop, bool shot, bool large) {
        const glm::vec3 eye = object().Parent()->WorldPosition(), along = object().Forward();
        const float side = hoop.x > 0 ? 1.f : -1.f;
        // The picture begins behind the ball and ends behind the board, if that isn't too far. It never is for a shot.
        const float begin = ball.x * side - (shot ? behindShooter : behindBall), high = std::max(ball.y - 5, 0.f);
        const float perUnit = 1 / (std::tan(glm::radians(Get<Camera>()->view) / 2) * 9 / 16);
        const float sight = eye.y / -along.y / perUnit;
        // Whoever carries the ball up is near; the picture opens when the basket comes into reach.
        const float reach = glm::smoothstep(carriedFrom, carriedFrom - 7, side * (hoop.x - ball.x));
        const float most = shot ? std::max(sight, farthest) : glm::mix(carried, farthest, reach);
        // It opens in time, but takes its time to come nearer: else it would never rest.
        const float wanted = large ? largeFrom : std::clamp((behindBoard - begin) / 2, nearest, most) + 0.25f * high;
        half = wanted > half || large ? wanted : glm::mix(wanted, half, std::exp(-nears * Clock::realDelta));
        const float spare = std::max(sight - half, 0.f);
        // A play that doesn't get there is where the ball is.
        const bool toBasket = std::abs(hoop.x - eye.x) < sight;
        // As long as it still shows more than that, the room is on both sides.
        const float more = std::max(half - (behindBoard - begin) / 2, 0.f);
        float middle = toBasket ? side * std::min(begin + half, behindBoard - half + 0.6f * more) : ball.x;
        if (toBasket) middle = std::clamp(middle, eye.x - spare, eye.x + spare);
        // Near the viewer one sees less of its length.
        const float room = half + std::min(0.2f * ball.z, 0.f) - 2;
        middle = std::clamp(middle, ball.x - room, ball.x + room);
        // From near by, the ring would be above the picture.
        const float up = std::max(0.7f * (ball.y - 2.5f), 0.4f * std::max(showsRing - half, 0.f) * reach);
        // On the way there nothing above them matters: they run in the middle of what the match display leaves free.
        const float beyond = (runsBelow + 0.3f * std::max(ball.z, 0.f)) * (1 - reach);
        return glm::vec3(middle, up, depth + beyond + (ball.z > 0 ? 0.3f : 0.45f) * ball.z) - along * half * perUnit;
    }

    glm::vec3 court{23, 15, 12};
    float behindBall = 2.6f, behindShooter = 3.6f, behindBoard = 23.7f;
    // Half of what is seen of the court's length: near the basket, in an attack, on the way there, at a dunk or a shot
    // from far away. Below the last one the ring would leave the picture.
    float nearest = 5.2f, farthest = 7.0f, carried = 6.2f, largeFrom = 4.5f, showsRing = 10.4f;
    float carriedFrom = 22;     // away from the basket
    float depth = -0.6f;        // where the middle of the view meets the floor, as long as the ball is in the middle
    float runsBelow = 2.6f;     // as long as the ball is carried there, it looks so much farther
    float perUnitAway = 0.17f;  // seconds in which it makes room for a shot
    float daresFrom = 15;       // away from the basket, too
    float fastest = 11, looksAhead = 0.35f;  // how fast the ball is carried, and seconds
    float aheadOfScorer = 3;                 // when he runs back
    float nears = 1.5f;                      // a second
    float ballWas = 0, runs = 0, half = 1;
    glm::vec3 now{0}, speed{0};
    bool lost = true;  // while somebody was on another page, the play went on
    double cut = 0;    // the last one that it has seen

    NAMES(MatchCamera, court, behindBall, behindShooter, behindBoard, nearest, farthest, carried, largeFrom, showsRing,
          carriedFrom, depth, runsBelow, perUnitAway, daresFrom, fastest, looksAhead, aheadOfScorer, nears)
};
