#include "engine/core/Loop.h"
#include "engine/world/Camera.h"
#include "game/court_player/Ball.h"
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

/// Returns the nearest place that has somebody within reach: the ball may have been knocked to where the floor is
/// empty.
float AmongMen(const StagePosetion& stage, float x, float reach) {
    float nearest = 1e9f;
    for (const PlayInfo* team : stage.teams)
        for (const Ref<Player>& man : team->players) {
            const float away = man->character->object().WorldPosition().x - x;
            if (std::abs(away) < std::abs(nearest)) nearest = away;
        }
    return x + nearest - std::clamp(nearest, -reach, reach);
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
        const Player* hero = match->stagePosetion.scorer.Get();
        const bool stopped = hero && !match->stagePosetion.Attacks(*hero);  // after a block the ball may go far
        const Player* scorer = stopped ? nullptr : hero;
        const bool shot = !winner && !stopped && (scorer || Comes(match->stagePosetion, IsShot));
        const bool missed = shot && !scorer && match->IsPosetionEnded();
        const glm::vec3 ball = winner   ? winner->object().WorldPosition()
                               : scorer ? scorer->object().WorldPosition()
                               : missed
                                   ? glm::mix(hoop, match->stagePosetion.ball->object().WorldPosition(), 0.5f)
                                   : glm::clamp(match->stagePosetion.ball->object().WorldPosition(), -court, court);
        const float moves = Clock::delta > 0 && !shot ? (ball.x - ballWas) / Clock::delta : 0;
        ballWas = ball.x;
        runs = glm::mix(std::clamp(moves, -fastest, fastest), runs, std::exp(-5 * Clock::delta));

        // Like a director who knows the play, it makes room for a shot before that begins: the farther, the earlier.
        const float away = std::abs(hoop.x - ball.x);
        const double foresight = std::clamp(perUnitAway * (away - 6), 0.4f, 1.8f);
        const std::optional<float> first = match->stagePosetion.FirstShot();
        const bool comes = first && Clock::now - match->stagePosetion.began > *first - foresight && away < carriedFrom;
        const bool turned = scorer && scorer->script.prevAction == run_forward;
        const bool soon = shot || comes;
        const bool aims = soon && !winner && !turned;
        const bool dunk = !missed && Comes(match->stagePosetion, IsDunk);
        const bool another = std::exchange(cut, match->stagePosetion.cut) != match->stagePosetion.cut;
        const bool begins = std::exchange(lost, false) || another;
        if (begins) half = runs = 0;  // there it comes near at once
        glm::vec3 place = PlaceFor(ball, hoop, aims, winner ? nearWinner : dunk ? nearDunk : 0);
        if (turned) place.x = ball.x - std::copysign(aheadOfScorer, hoop.x);
        // It looks ahead of a ball that goes to the other side.
        place.x += looksAhead * runs * glm::smoothstep(carriedFrom - 7, carriedFrom, std::abs(hoop.x - ball.x));
        if (!begins) place.x = AmongMen(match->stagePosetion, place.x, half - 3);
        if (winner) place = {ball.x, place.y, place.z + 0.7f * ball.z};  // he may be at the bench
        if (begins) {
            const bool near = !aims || match->stagePosetion.brief;
            now = glm::mix(place, ball, near ? 0.38f : 0);  // a cut: first one sees who has the ball, then the others
            const float lies = match->stagePosetion.ball->object().WorldPosition().x, room = half - 3;
            if (!winner) now.x = std::clamp(now.x, lies - room, lies + room);  // it may be beyond the base line
            speed = glm::vec3(0);
        }
        // It hurries when the ball is about to leave the picture, or when the basket isn't in it as a shot comes.
        const auto aside = [this](float x) { return std::abs(x - now.x) / half; };
        const float hurry =
            glm::mix(3.2f, 7.f, glm::smoothstep(0.6f, 1.1f, std::max(aside(ball.x), aims ? aside(hoop.x) : 0)));
        haste = glm::mix(hurry, haste, std::exp(-hurries * Clock::delta));
        constexpr float longestStep = 1 / 60.f;  // in long ones it would swing wider and wider
        for (float left = Clock::delta; left > 0; left -= longestStep) {
            const float step = std::min(left, longestStep);
            speed += (haste * haste * (place - now) - 2 * haste * speed) * step;
            now += speed * step;
        }
        object().SetWorldPosition(now);
    }

    /// Returns a place from which one sees the ball and what is to come of it.
    glm::vec3 PlaceFor(const glm::vec3& ball, const glm::vec3& hoop, bool shot, float near) {
        const glm::vec3 eye = object().Parent()->WorldPosition(), along = object().Forward();
        const float side = hoop.x > 0 ? 1.f : -1.f;
        const float perUnit = 1 / (std::tan(glm::radians(Get<Camera>()->view) / 2) * 9 / 16);
        const float sight = eye.y / -along.y / perUnit;
        const float reach = glm::smoothstep(carriedFrom, carriedFrom - 7, side * (hoop.x - ball.x));
        // The picture begins behind the ball and ends behind the board, if that isn't too far.
        const float begin = ball.x * side - (shot ? behindShooter : glm::mix(behindRunner, behindBall, reach));
        const float high = std::max(ball.y - 5, 0.f);
        const float most = shot ? std::clamp(sight, farthest, widest) : farthest;
        // It opens in time, but takes its time to come nearer: else it would never rest.
        const float wanted = near > 0 ? near : std::clamp((behindBoard - begin) / 2, nearest, most) + 0.25f * high;
        half =
            half > 0 ? glm::mix(wanted, half, std::exp(-(wanted > half ? opens : nears) * Clock::realDelta)) : wanted;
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
        middle = side * std::max(side * middle, half - behindBoard);  // nor is there anything behind the other basket
        // From near by, the ring would be above the picture.
        const float up = std::max(0.5f * (ball.y - 5), 0.4f * std::max(showsRing - half, 0.f) * reach);
        // On the way there nothing above them matters: they run in the middle of what the match display leaves free.
        const float beyond = (runsBelow + 0.3f * std::max(ball.z, 0.f)) * (1 - reach);
        return glm::vec3(middle, up, depth + beyond + (ball.z > 0 ? 0.2f : 0.35f) * ball.z) - along * half * perUnit;
    }

    glm::vec3 court{23, 15, 12};
    float behindRunner = 6, behindBall = 2.6f, behindShooter = 3.6f, behindBoard = 23.7f;
    // Half of what is seen of the court's length. The first two are close to each other: a picture that grows and
    // shrinks with every pass makes one dizzy. Then at a shot from far away, at a dunk, and of whoever has won; below
    // the last one the ring would leave the picture.
    float nearest = 6.2f, farthest = 7, widest = 10, nearDunk = 5.6f, nearWinner = 4.5f, showsRing = 10.4f;
    float carriedFrom = 22;    // away from the basket
    float depth = -0.6f;       // where the middle of the view meets the floor, as long as the ball is in the middle
    float runsBelow = 1.0f;    // as long as the ball is carried there, it looks so much farther
    float perUnitAway = 0.2f;  // seconds in which it makes room for a shot
    float fastest = 11, looksAhead = 0.5f;       // how fast the ball is carried, and seconds
    float aheadOfScorer = 3;                     // when he runs back
    float opens = 4, nears = 0.8f, hurries = 4;  // a second
    float ballWas = 0, runs = 0, half = 0, haste = 0;
    glm::vec3 now{0}, speed{0};
    bool lost = true;  // while somebody was on another page, the play went on
    double cut = 0;    // the last one that it has seen

    NAMES(MatchCamera, court, behindRunner, behindBall, behindShooter, behindBoard, nearest, farthest, widest, nearDunk,
          nearWinner, showsRing, carriedFrom, depth, runsBelow, perUnitAway, fastest, looksAhead, aheadOfScorer, opens,
          nears, hurries)
};
