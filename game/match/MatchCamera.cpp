#include "engine/core/Loop.h"
#include "engine/world/Camera.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"

namespace {

using enum PlayerActionTypes;

/// That is somebody's last action: from the moment he begins it, and as long as the ball is on its way.
bool Comes(const StagePosetion& stage, bool (*wanted)(PlayerActionTypes)) {
    return std::ranges::any_of(stage.offense, wanted, [](const Ref<Player>& man) { return man->script.prevAction; });
}

/// Returns the nearest place that has three men within reach: the ball may have been knocked to where the floor is
/// empty.
float AmongMen(const StagePosetion& stage, float x, float reach) {
    std::array<float, 3> away{1e9f, 1e9f, 1e9f};  // the nearest ones
    const auto far = [](float way) { return std::abs(way); };
    for (const PlayInfo* team : stage.teams)
        for (const Ref<Player>& man : team->players) {
            const float way = man->character->object().WorldPosition().x - x;
            if (far(way) >= far(away.back())) continue;
            away.back() = way;
            std::ranges::sort(away, {}, far);
        }
    const float third = away.back();
    return x + third - std::clamp(third, -reach, reach);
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
        const StagePosetion& stage = match->stagePosetion;
        const glm::vec3 hoop = match->GetTargetHoop()->WorldPosition();
        free = MatchView::Get().FreeOfCourt();
        shape = std::max(Camera::Screen().y / Camera::Screen().x, 16 / 9.f);
        // Where the ball has left the court there is nothing to see until somebody has fetched it, and after a miss the
        // men below the ring are worth as much as the ball.
        const Player* winner = stage.winner.Get();
        // After a foul it shows line and basket at once, whoever has the ball meanwhile.
        const std::optional<glm::vec3> line = stage.LineAhead();
        const Player* hero = line ? nullptr : stage.scorer.Get();
        const bool stopped = hero && !stage.Attacks(*hero);  // after a block the ball may go far
        // The picture doesn't run back with whoever has scored from far away: the ball is about to be passed in behind
        // the base line.
        const bool apart = hero && (!together || std::abs(hoop.x - hero->object().WorldPosition().x) > besideBasket);
        const Player* scorer = stopped || apart ? nullptr : hero;
        const bool shot = !winner && !stopped &&
                          (line || scorer || Comes(stage, IsShot) || stage.outcome == CourtPlay::Outcome::InAir);
        const bool drops = shot && !scorer && apart;
        const bool missed = shot && !scorer && !line && match->IsPosetionEnded();
        const Player* holder = BallHandling::HolderOf(*stage.ball);
        const bool held = holder || line;
        lies = stage.ball->object().WorldPosition();
        flies = shot && !scorer && !held;
        if (!flies || lies.y > crest.y) crest = lies;
        const bool fetched = held && std::abs(lies.x) > court.x;
        glm::vec3 ball = line      ? *line
                         : winner  ? winner->object().WorldPosition()
                         : scorer  ? scorer->object().WorldPosition()
                         : drops   ? glm::vec3(std::copysign(passedIn, hoop.x), 0, lies.z)
                         : fetched ? lies
                         : missed  ? glm::mix(hoop, lies, 0.5f)
                                   : glm::clamp(lies, -court, court);
        // Whoever has shot near the basket is seen with it until one knows what has come of it, and after a basket or a
        // free throw until somebody takes the ball. From farther away he would be tiny then: the picture stays near him
        // until he throws, and flies to the ring with the ball.
        const bool waits = flies && (!missed || drops || match->IsFreeThrow());
        if (lost || !waits) plays = holder;
        glm::vec3 feet = plays && !line ? plays->character->object().WorldPosition() : ball;
        const std::optional<StagePosetion::Shot> first = stage.FirstShot();
        if (!flies && !hero) together = line || !first || Fit(first->from, hoop);
        const bool both = waits && plays && together;
        const bool chases = waits && !together;
        if (both) ball.x = feet.x, ball.z = feet.z;
        if (chases) feet = ball * glm::vec3(1, 0, 1);
        if (!winner && !shot && !held) ball.x = AmongMen(stage, ball.x, company);
        const float moves = Clock::delta > 0 && !shot ? (ball.x - ballWas) / Clock::delta : 0;
        ballWas = ball.x;
        runs = glm::mix(std::clamp(moves, -fastest, fastest), runs, std::exp(-5 * Clock::delta));
        // Whoever runs toward the viewer would be behind the cards before the picture has followed him.
        const float comesNear = Clock::delta > 0 && !shot ? (feet.z - feetWas) / Clock::delta : 0;
        feetWas = feet.z;
        approaches = glm::mix(std::clamp(comesNear, -fastest, 0.f), approaches, std::exp(-5 * Clock::delta));
        feet.z += 0.4f * approaches;

        // Whoever will bring the ball to the other side is seen before he has it.
        const Player* brings = stage.FindBallPlayer();
        if (brings == holder || shot || winner || std::abs(hoop.x - lies.x) < carriedFrom) brings = nullptr;
        passes = brings ? std::abs(BodyOf(*brings).x - ball.x) : 0;

        // Like a director who knows the play, it makes room for a shot before that begins: the farther, the earlier.
        const float away = std::abs(hoop.x - ball.x);
        const double played = Clock::now - stage.began, shoots = first ? first->begins : 2;
        const float far = first ? std::abs(hoop.x - first->from.x) : away;
        const float across = first ? first->from.z - ball.z : 0;
        const double foresight = std::clamp(perUnitAway * (std::hypot(far, across) - 5), 0.6f, 2.2f);
        decides = match->turns && !winner && !line && (hero ? !stopped : !missed);
        // Who has been called shows what he can from near by: his last trick before a shot, or his whole way to the
        // ring. Before that one sees who passes to him.
        constexpr float below = 8, reaches = 3.5f;              // units: from the ring, and from him to the ball
        constexpr double trick = 1.2, rises = 0.2, back = 0.8;  // seconds of game time
        const double since = played - shoots;
        const bool skill = first && stage.IsSkill() && match->IsPlayerTurn() && !winner && !line;
        const bool his = Clock::now < returns || (first && glm::distance(lies, BodyOf(*first->shooter)) < reaches);
        const bool closeUp =
            skill && his && !hero && !missed && away < carriedFrom && since > -trick && (far < below || since < rises);
        if (closeUp) returns = Clock::now + back;
        const bool comes = first && played > shoots - foresight && away < carriedFrom && (!skill || !his || since > 0);
        constexpr double passed = 1.2;  // seconds, in which he gets the ball
        const bool stays = comes && !winner && !together && !flies && !hero && !missed && !closeUp && since > -passed;
        const bool turned = scorer && scorer->script.prevAction == jogging_02;
        const bool aims = (shot || (comes && together)) && !winner && !turned;
        const bool dunk = !missed && Comes(stage, IsDunk);
        // A basket is seen slowly to the end; a miss is over as soon as one knows it. While the ball bounces on the
        // ring, time gets faster again, or one would wait too long.
        constexpr float atRing = 1.5f, patient = 0.3f, impatient = 1.2f;  // units; seconds of game time
        dances = flies && !hero && glm::distance(lies, hoop) < atRing ? dances + Clock::delta : 0;
        if (comes && together && !shot) feet.z = std::min(feet.z, first->from.z);  // he is about to get the ball there
        if (decides && shot) Clock::slowMotion = glm::mix(dramatic, 1.f, glm::smoothstep(patient, impatient, dances));
        if (closeUp && since > (far < below ? 0 : -trick / 2)) SlowDown();
        if (!closeUp) slowed = 0;
        const bool another = std::exchange(cut, stage.cut) != stage.cut;
        const bool begins = std::exchange(lost, false) || another;
        if (begins) half = runs = 0;  // there it comes near at once
        const float from = drops && !both  ? besideBasket
                           : aims && !shot ? (away + far) / 2  // the ball is still on its way there
                                           : away;
        const float close = winner ? nearWinner : dunk ? nearDunk : 0;
        const bool rests = stage.gathered && !winner;
        const bool near = rests || closeUp || stays;
        glm::vec3 place = rests     ? CloseTo(*stage.gathered + glm::vec3(0, 1, 0), nearAll)
                          : closeUp ? Beside(*first->shooter, hoop, far < below)
                          : stays   ? WithShooter(BodyOf(*first->shooter), hoop)
                                    : PlaceFor(ball, feet, from, hoop, aims, close);
        constexpr float climbs = 1.5f;  // before the picture has followed it
        const glm::vec3 higher(0, lies == crest ? climbs : 0, 0);
        if (flies && !near) place = Into(place, chases ? lies + higher : crest, 0, free.high);
        if (missed && !near) place = AboveCards(place, Under(hoop), standsAbove);  // there they fight for it
        if (turned) place.x = ball.x - std::copysign(aheadOfScorer, hoop.x);
        // It looks ahead of a ball that goes to the other side.
        const float leads =
            looksAhead * runs * glm::smoothstep(carriedFrom - 7, carriedFrom, std::abs(hoop.x - ball.x));
        place.x += leads;
        if (!begins && !near) {
            place.x = AmongMen(stage, place.x, half - 1);
            if (aims) place.x = AwayFromEdge(hoop, place);
            const float room = std::min(half - 2, 6.6f);
            const float next = ball.x + leads;
            place.x = aims ? AwayFromEdge(ball, place) : std::clamp(place.x, next - room, next + room);
            if (brings) place.x = std::clamp(place.x, BodyOf(*brings).x - room, BodyOf(*brings).x + room);
        }
        if (winner) place.x = ball.x;  // he may be at the bench
        if (begins) {
            // A cut: first one sees who has the ball, then the others.
            now = glm::mix(place, ball, aims || near ? 0 : 0.2f);
            const float room = half - 3;
            if (!winner && !near)
                now.x = std::clamp(now.x, lies.x - room, lies.x + room);  // it may be beyond the base line
            heads = now;
            speed = glm::vec3(0);
        }
        // It hurries only when the ball is about to leave the picture, or when the basket isn't in it as a shot comes.
        const auto aside = [this](float x) { return std::abs(x - now.x) / half; };
        const float leaves = std::max(aside(ball.x), aims ? aside(hoop.x) : 0);
        const float utmost = glm::mix(goes, hurries, glm::smoothstep(0.7f, 1.1f, leaves));
        const float shifts = shot ? 1 : calm;
        const bool hastens = (near && !rests) || chases || Clock::now < returns;
        MoveTo(place, glm::vec3(1, shifts, shifts) * utmost, hastens);
    }

    /// Sets off and stops without a jerk. It goes at most so many units a second, unless it `hastens`.
    void MoveTo(const glm::vec3& place, const glm::vec3& utmost, bool hastens) {
        constexpr float longestStep = 1 / 60.f;  // in long ones it would swing wider and wider
        const float follows = hastens ? closely : haste;
        for (float left = Clock::delta; left > 0; left -= longestStep) {
            const float step = std::min(left, longestStep);
            const glm::vec3 most = utmost * step;
            heads += hastens ? place - heads : glm::clamp(place - heads, -most, most);
            speed += (follows * follows * (heads - now) - 2 * follows * speed) * step;
            now += speed * step;
        }
        object().SetWorldPosition(now);
    }

    /// Returns where along the court it has to be, as near to that place as possible, so that this thing isn't at the
    /// picture's edge.
    float AwayFromEdge(const glm::vec3& thing, const glm::vec3& place) const {
        const float seen = glm::dot(thing - place, object().Forward()) / PerUnit(), room = seen * (1 - margin);
        return std::clamp(place.x, thing.x - room, thing.x + room);
    }

    static glm::vec3 BodyOf(const Player& man) { return man.character->object().WorldPosition(); }

    /// So that one sees what he does; but the match doesn't wait for that longer than half a second in all.
    void SlowDown() {
        constexpr float slow = 0.55f, most = 0.45f;
        Clock::slowMotion = glm::mix(slow, 1.f, glm::smoothstep(most / 2, most, slowed));
        if (Clock::delta > 0) slowed += Clock::realDelta * (1 - Clock::slowMotion);
    }

    /// Near a called man, and near the ring too when he is on his way there.
    glm::vec3 Beside(const Player& man, const glm::vec3& hoop, bool below) {
        constexpr float chest = 2.4f, knees = 1.1f;  // whoever falls before him is seen as well
        const glm::vec3 feet = BodyOf(man), middle = feet + glm::vec3(0, below ? chest : knees, 0);
        constexpr float edge = 1.5f;
        if (!below) {  // with whoever stands in his way
            const auto away = [&](const Ref<Player>& other) { return glm::distance(BodyOf(*other), feet); };
            const Player& guard = **std::ranges::min_element(CourtPlay::Get().defense, {}, away);
            const float gap = (BodyOf(guard).x - feet.x) / 2,
                        wanted = std::clamp(std::abs(gap) + edge, nearCalled, nearest);
            return CloseTo(middle + glm::vec3(std::clamp(gap, edge - wanted, wanted - edge), 0, 0), wanted);
        }
        glm::vec3 way = (hoop - middle) / 2.f;
        const float wanted = std::max(std::clamp(std::abs(way.x) + edge, nearCalled, nearest), HalfFor(feet, hoop));
        way.x = std::clamp(way.x, edge - wanted, wanted - edge);  // as long as both don't fit, one sees him
        return AboveCards(CloseTo(middle + way, wanted), feet, standsAbove);
    }

    /// Near a shooter whose shot comes from far away, and who is about to get the ball or has it.
    glm::vec3 WithShooter(const glm::vec3& feet, const glm::vec3& hoop) {
        constexpr float chest = 2.6f, before = 1.8f, edge = 1;
        const glm::vec3 way = hoop - feet;  // on the far side he stands higher, so that one sees the ring below him
        glm::vec3 middle = feet + glm::vec3(std::clamp(way.x, -before, before), chest, std::min(0.4f * way.z, 0.f));
        middle.x = std::clamp(middle.x, lies.x + edge - nearest, lies.x - edge + nearest);
        return AboveCards(CloseTo(middle, nearest), feet, standsAbove);
    }

    /// So far away it sees one unit of the court to either side.
    float PerUnit() const { return 1 / (std::tan(glm::radians(Get<Camera>()->view) / 2) * 9 / 16); }

    /// Returns how many units the middle of what the match display leaves free is above the picture's own.
    float Higher() const { return ((free.low + free.high) / 2 - 0.5f - Get<Camera>()->lift) * 2 * half * shape; }

    /// Returns how much has to be seen so that a shooter, the ring and whoever fights for the ball below it fit in
    /// between the cards and the score.
    float HalfFor(const glm::vec3& feet, const glm::vec3& hoop) const {
        constexpr float leaps = 4.5f;  // with the ball over his head
        const glm::vec3 along = object().Forward(), up(0, along.z, -along.y);
        const float closer = 0.12f * std::abs(feet.z);  // he or the ring is nearer to the viewer and takes more room
        const float low = std::min(glm::dot(up, feet), glm::dot(up, Under(hoop)));
        float high = std::max(glm::dot(up, hoop), glm::dot(up, feet + glm::vec3(0, leaps, 0)));
        if (flies) high = std::max(high, glm::dot(up, crest));
        return (high - low) / (free.high - free.low - standsAbove) / 2 / shape + closer;
    }

    /// Returns where men fight for the ball. While a shot may end the match, one only sees whether it falls.
    glm::vec3 Under(const glm::vec3& hoop) const {
        constexpr float net = 2;
        return decides ? hoop - glm::vec3(0, net, 0) : glm::vec3(hoop.x, 0, -2);
    }

    /// A shooter there and the ring can be seen at once, and he isn't small.
    bool Fit(const glm::vec3& feet, const glm::vec3& hoop) const {
        const float along = std::abs(hoop.x - feet.x) + behindShooter + behindBoard - std::abs(hoop.x);
        return std::max(along / 2, HalfFor(feet, hoop)) < widest;
    }

    /// Returns a place from which one sees the ball and what is to come of it.
    glm::vec3 PlaceFor(const glm::vec3& ball, const glm::vec3& man, float away, const glm::vec3& hoop, bool shot,
                       float near) {
        const glm::vec3 eye = object().Parent()->WorldPosition(), along = object().Forward();
        const float side = hoop.x > 0 ? 1.f : -1.f, perUnit = PerUnit();
        const float sight = eye.y / -along.y / perUnit;
        const float reach = glm::smoothstep(carriedFrom, carriedFrom - 7, side * (hoop.x - ball.x));
        // The picture begins behind the ball and ends behind the board, if that isn't too far. Near the viewer one sees
        // less of the court's length.
        const float behind = shot ? std::max(behindShooter, 0.2f * away) + std::max(-0.1f * man.z, 0.f)
                                  : glm::mix(behindRunner, behindBall, reach);
        const float begin = hoop.x * side - away - behind;
        const float most = shot ? widest : glm::mix(onTheWay, farthest, reach);
        // It opens in time, but takes its time to come nearer: else it would never rest.
        float wanted = near > 0 ? near
                                : std::max(std::clamp((behindBoard - begin) / 2, nearest, most),
                                           std::min(nearest + 0.35f * (ball.y - 5), widest));
        wanted = std::max(wanted, std::min(passes / 2 + 2.5f, nearAll));
        const glm::vec3 up(0, along.z, -along.y), floor(man.x, 0, man.z);
        const float above = shot ? standsAbove : runsAbove;
        if (shot) wanted = std::clamp(HalfFor(floor, hoop), wanted, widest);
        const float quickness = wanted > half || flies ? opens : near > 0 ? 2 * nears : nears;
        half = half > 0 ? glm::mix(wanted, half, std::exp(-quickness * Clock::realDelta)) : wanted;
        const float spare = std::max(sight - half, 0.f);
        // A play that doesn't get there is where the ball is.
        const bool toBasket = std::abs(hoop.x - eye.x) < sight;
        // As long as it still shows more than that, the room is on both sides.
        const float more = std::max(half - (behindBoard - begin) / 2, 0.f);
        float middle = toBasket ? side * std::min(begin + half, behindBoard - half + 0.6f * more) : ball.x;
        if (toBasket) middle = std::clamp(middle, eye.x - spare, eye.x + spare);
        // There is nothing behind the other basket, but for the man who passes the ball in.
        middle = side * std::max(side * middle, half - behindBoard);
        const float room = half + std::min(0.12f * ball.z, 0.f) - 2;
        middle = std::clamp(middle, ball.x - room, ball.x + room);
        // Whoever has the ball, and as he gets near it the ring above him, are in the middle of what the match display
        // leaves free.
        const float ring = near == nearWinner ? 0 : reach;
        const float leaps = near == nearWinner ? 0.7f : 0;
        const float high =
            glm::mix(tall, board, ring) / 2 + leaps + std::max(0.5f * (ball.y - 5), 0.f) * nearest / half;
        const glm::vec3 place =
            glm::vec3(middle, high, ball.z * (1 - ring / 2)) - along * half * perUnit - up * Higher();
        if (near == nearWinner) return place;
        return AboveCards(shot ? AboveCards(place, Under(hoop), above) : place, floor, above);
    }

    /// Returns a place from which that is seen between these heights, in parts of the picture's.
    glm::vec3 Into(const glm::vec3& place, const glm::vec3& thing, float lowest, float highest) const {
        const glm::vec3 along = object().Forward(), up(0, along.z, -along.y), way = thing - place;
        const float seen = 2 * glm::dot(way, along) / PerUnit() * shape;  // units from bottom to top, there
        const float now = 0.5f + Get<Camera>()->lift + glm::dot(way, up) / seen;
        return place + up * ((now - std::clamp(now, lowest, highest)) * seen);
    }

    /// Near the viewer's side line he would stand behind the cards: returns a place from which his shoes are at least
    /// so far above them.
    glm::vec3 AboveCards(const glm::vec3& place, const glm::vec3& shoes, float above) const {
        return Into(place, shoes, free.low + above, 1);
    }

    /// Returns a place from which that is in the middle of what the match display leaves free.
    glm::vec3 CloseTo(const glm::vec3& middle, float wanted) {
        const glm::vec3 along = object().Forward(), up(0, along.z, -along.y);
        half = half > 0 ? glm::mix(wanted, half, std::exp(-opens * Clock::realDelta)) : wanted;
        return middle - along * half * PerUnit() - up * Higher();
    }

    glm::vec3 court{23, 15, 12};
    float behindRunner = 3.6f, behindBall = 2.2f, behindShooter = 1.9f, behindBoard = 23.4f;
    // Half of what is seen of the court's length. The first two are close to each other: a picture that grows and
    // shrinks with every pass makes one dizzy. Then on the way to the other basket, at most when a shooter and the ring
    // are seen at once, at a dunk or a called man's move, and of whoever has won.
    float nearest = 4.4f, farthest = 5.4f, onTheWay = 6.4f, widest = 5.6f, nearDunk = 4.8f, nearCalled = 3.1f,
          nearWinner = 2.9f;
    float nearAll = 7;                             // of all ten while the match waits
    float carriedFrom = 22;                        // away from the basket
    float tall = 3.4f, board = 5.6f;               // how high they are
    float standsAbove = 0.03f, runsAbove = 0.05f;  // the cards, in parts of the picture's height: a shooter, and others
    float margin = 0.24f;                    // no shooter and no ring is so near to it, in parts of half the picture
    float company = 3;                       // a loose ball is no nearer to the middle than three men are to it
    float perUnitAway = 0.25f;               // seconds in which it makes room for a shot
    float fastest = 11, looksAhead = 0.35f;  // how fast the ball is carried, and seconds
    float aheadOfScorer = 3;                 // when he runs back
    float opens = 4, nears = 1.3f, haste = 5, closely = 9;  // a second
    float goes = 15, hurries = 18;                          // units a second along the court
    float calm = 0.6f;                                      // across it and up, in parts of that; not at a shot
    float besideBasket = 8, passedIn = 24;
    float dramatic = 0.4f;  // the pace of a last shot
    MatchView::FreePart free;
    float shape = 0;  // the picture's height, in parts of the width in which `half` is measured
    float ballWas = 0, runs = 0, feetWas = 0, approaches = 0, half = 0;
    glm::vec3 now{0}, heads{0}, speed{0};
    glm::vec3 lies{0}, crest{0};  // the ball, and the top of its flight so far
    float passes = 0;             // so far the ball is from whoever will bring it
    float slowed = 0;             // so many real seconds a called man has been given
    double returns = 0;           // until then it is on its way back from him
    float dances = 0;             // so many seconds a shot has been at the ring
    bool flies = false;           // a shot is in the air
    bool decides = false;         // the present shot can turn the match at its end
    bool together = true;         // the shooter and the ring are seen at once
    Ref<const Player> plays;      // has the ball, or has shot it
    bool lost = true;             // while somebody was on another page, the play went on
    double cut = 0;               // the last one that it has seen

    NAMES(MatchCamera, court, behindRunner, behindBall, behindShooter, behindBoard, nearest, farthest, onTheWay, widest,
          nearDunk, nearCalled, nearWinner, nearAll, carriedFrom, tall, board, standsAbove, runsAbove, margin, company,
          perUnitAway, fastest, looksAhead, aheadOfScorer, opens, nears, haste, closely, goes, hurries, calm,
          besideBasket, passedIn, dramatic)
};
