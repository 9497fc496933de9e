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

glm::vec3 BodyOf(const Player& man) { return man.character->object().WorldPosition(); }

/// From the moment somebody begins his shot, and as long as the ball is on its way.
bool IsThrown(const StagePosetion& stage) {
    const auto shoots = [](const Ref<Player>& man) { return IsShot(man->script.prevAction); };
    return stage.outcome == CourtPlay::Outcome::InAir || std::ranges::any_of(stage.offense, shoots);
}

/// Returns how far away along the court the fourth nearest man is: a picture that shows him doesn't look empty. Returns
/// 0 when the cards hide so many men that there is no fourth one.
float FourthFrom(const StagePosetion& stage, float x) {
    constexpr float behindCards = -9, none = 1e9f;
    std::array<float, 4> away{none, none, none, none};  // the nearest ones
    const auto far = [](float way) { return std::abs(way); };
    for (const PlayInfo* team : stage.teams)
        for (const Ref<Player>& man : team->players) {
            const float way = BodyOf(*man).x - x;
            if (far(way) >= far(away.back()) || BodyOf(*man).z < behindCards) continue;
            away.back() = way;
            std::ranges::sort(away, {}, far);
        }
    return away.back() < none ? away.back() : 0;
}

}  // namespace

/// Films a match like a director who knows the play. In each frame `WhatGoesOn` tells the moment, `PictureOf` returns
/// the place from where that is seen best, and `MoveTo` goes there.
class MatchCamera : public Component {
    /// What goes on, and what the picture shows of it.
    enum class Moment {
        Won,      // the match is over: the man who has won it
        Waits,    // nobody plays until the user has answered: all ten men
        Foul,     // they walk to the free-throw line: the line and the ring, wherever the ball is
        Trick,    // a called man shows what he can: he and his defender, or he and the ring when he is on his way there
        FarShot,  // a shot is near that may decide the match, or beside the ring the shooter would be tiny: he alone
        Flight,   // a shot from far away is in the air: the ball, as far as the ring
        Aims,     // any other shot is near: the man with the ball, and the ring
        Shot,     // any other shot is in the air: the shooter and the ring
        Scored,   // the shot has fallen, and the shooter is near the ring: still both, then how the shooter runs back
        AtRing,   // any other shot has come to its end: the ring, and the man who takes the ball
        ThrowIn,  // after a basket: the man who throws the ball in, and those who run up the court
        Play,     // anything else: the ball, and where it goes
    };

    void Shown() override { lost = true; }

    void LateFrame() override {
        const PosetionManager* match = Find<PosetionManager>();
        if (!match || !match->GetTargetHoop() || !match->stagePosetion.ball) return;
        const StagePosetion& stage = match->stagePosetion;
        if (std::exchange(cut, stage.cut) != stage.cut) lost = true;
        Look(*match);
        moment = WhatGoesOn(*match);
        Remember(match->IsFreeThrow());
        SetPace(*match);
        if (lost) half = 0;  // the picture doesn't come nearer then, but is there at once
        const glm::vec3 place = PictureOf(stage);
        if (std::exchange(lost, false)) now = heads = place, speed = glm::vec3(0);
        MoveTo(place, stage.IsSkill());
    }

    // ---- What goes on
    /// Reads what the other functions need to know of this frame.
    void Look(const PosetionManager& match) {
        const StagePosetion& stage = match.stagePosetion;
        free = MatchView::Get().FreeOfCourt();
        shape = std::max(16 / 9.f, Camera::Screen().y / Camera::Screen().x);
        hoop = match.GetTargetHoop()->WorldPosition();
        side = hoop.x > 0 ? 1.f : -1.f;
        ball = stage.ball->object().WorldPosition();
        holder = BallHandling::HolderOf(*stage.ball);
        next = stage.FirstShot();
        since = next ? float(Clock::now - stage.began) - next->begins : 0;
        // The first shot has missed, and a teammate has caught the ball: now the picture is about him.
        const bool caught = since > 0 && holder && holder != next->shooter && stage.Attacks(*holder);
        if (caught) next->shooter = holder, next->from = BodyOf(*holder);
    }

    Moment WhatGoesOn(const PosetionManager& match) {
        const StagePosetion& stage = match.stagePosetion;
        if (stage.winner) return Moment::Won;
        if (stage.gathered) return Moment::Waits;
        if (stage.LineAhead()) return Moment::Foul;
        if (IsThrownIn(match)) return Moment::ThrowIn;
        const bool thrown = IsThrown(stage);
        const bool flies = !holder && (thrown || (since > 0 && !match.IsPosetionEnded()));  // nobody has caught it yet
        if (const Player* hero = stage.scorer.Get()) {
            if (!stage.Attacks(*hero)) return Moment::Play;  // the hero has stopped the attack, and the ball may go far
            if (together && std::abs(hoop.x - BodyOf(*hero).x) < below) return Moment::Scored;
            return flies && together ? Moment::Shot : thrown ? Moment::AtRing : Moment::Play;
        }
        if (thrown && match.IsPosetionEnded() && !(flies && match.IsFreeThrow())) return Moment::AtRing;
        if (!flies) together = !next || FitsWithRing(next->from);
        if (IsTrick(match)) return Moment::Trick;
        if (flies) return together ? Moment::Shot : Moment::Flight;
        if (IsShotNear()) return together && (!match.turns || IsBelow()) ? Moment::Aims : Moment::FarShot;
        return thrown ? Moment::Aims : Moment::Play;
    }

    /// From when the ball has fallen out of the net until it has left the hands of the man who throws it in. After a
    /// foul and at the end of a quarter nobody does.
    bool IsThrownIn(const PosetionManager& match) const {
        constexpr float net = 3.8f, line = 22.5f;
        const StagePosetion& stage = match.stagePosetion;
        if (holder && stage.Attacks(*holder)) return IsOnTheWay() && std::abs(ball.x) > line;
        const bool scored = stage.scorer && stage.Attacks(*stage.scorer);
        const bool goesOn = !match.HasFoul() && IngameInfo::posetion < IngameInfo::totalPosetion;
        return scored && goesOn && (holder || ball.y < net);
    }

    /// A trick begins when the called man has the ball: before that the picture shows who passes to him.
    bool IsTrick(const PosetionManager& match) const {
        constexpr float reaches = 3.5f;                               // from the man to the ball
        constexpr float before = 1.2f, latest = -0.4f, after = 0.2f;  // seconds of game time
        if (!next || !match.stagePosetion.IsSkill() || !match.IsPlayerTurn() || IsOnTheWay()) return false;
        const bool has = Clock::now < returns || glm::distance(ball, BodyOf(*next->shooter)) < reaches;
        // A man who shoots from far away as soon as he has the ball shows no trick before that.
        return has && since > -before && (since < (moment == Moment::Trick ? after : latest) || IsBelow());
    }

    /// The picture makes room for a shot before it begins: the farther the ball has to go, the earlier.
    bool IsShotNear() const {
        if (!next || IsOnTheWay()) return false;
        const float way = std::hypot(hoop.x - next->from.x, next->from.z - ball.z);
        // Once it has made room, the ball may come nearer: the picture doesn't swing back for that.
        const float stays = moment == Moment::Aims || moment == Moment::FarShot ? 0.5f : 0;
        return since > -stays - (together ? std::clamp(0.25f * (way - 5), 0.6f, 2.2f) : 1.2f);
    }

    /// The ball is still being brought to this basket.
    bool IsOnTheWay() const { return std::abs(hoop.x - ball.x) > carriedFrom; }

    /// The next shot comes from below the ring.
    bool IsBelow() const { return std::hypot(hoop.x - next->from.x, hoop.z - next->from.z) < below; }

    /// The ring and a shooter at that place fit into one picture in which he isn't small.
    bool FitsWithRing(const glm::vec3& feet) const {
        const float along = std::abs(hoop.x - feet.x) + behindShooter + behindBoard - std::abs(hoop.x);
        return std::max(along / 2, HalfFor(feet, Rebound())) < widest;
    }

    /// Slows the match down for a shot that may decide it, and for a called man's trick.
    void SetPace(const PosetionManager& match) {
        // A shot that may decide the match is slow until one knows whether it falls, and the user's basket is shown
        // slowly, too. While the ball bounces on the ring, time gets faster again, or one would wait too long.
        constexpr float dramatic = 0.4f, atRing = 1.5f, patient = 0.3f, impatient = 1.2f;
        const Player* hero = match.stagePosetion.scorer.Get();
        const bool known = hero ? !match.IsPlayerTurn() : moment == Moment::AtRing;
        const bool elsewhere =
            moment == Moment::Won || moment == Moment::Waits || moment == Moment::Foul || moment == Moment::Play;
        decides = match.turns && !known && !elsewhere;
        dances = !holder && !hero && glm::distance(ball, hoop) < atRing ? dances + Clock::delta : 0;
        if (decides && (hero || IsThrown(match.stagePosetion)))
            Clock::slowMotion = glm::mix(dramatic, 1.f, glm::smoothstep(patient, impatient, dances));

        // The match doesn't wait for a trick longer than half a second in all.
        constexpr float slow = 0.55f, most = 0.45f;
        if (moment != Moment::Trick) slowed = 0;
        if (moment != Moment::Trick || since < (IsBelow() ? 0 : -0.6f)) return;
        Clock::slowMotion = glm::mix(slow, 1.f, glm::smoothstep(most / 2, most, slowed));
        if (Clock::delta > 0) slowed += Clock::realDelta * (1 - Clock::slowMotion);
    }

    /// Keeps what the next frames need to know of this one.
    void Remember(bool freeThrow) {
        constexpr float fastest = 11, ahead = 0.3f, high = 3, back = 0.8f;  // units; seconds of game time
        if (moment == Moment::Trick) returns = Clock::now + back;
        if (lost) was = ball, runs = 0;  // the ball has been put there
        const glm::vec3 moves = Clock::delta > 0 ? (ball - was) / Clock::delta : glm::vec3(0);
        was = ball;
        runs = glm::mix(std::clamp(moves.x, -fastest, fastest), runs, std::exp(-5 * Clock::delta));
        if (moment != Moment::Shot || lost) shooter = holder;
        // The picture makes room for a ball that still rises, and keeps it from one free throw to the next.
        if ((moment == Moment::Shot || (freeThrow && !lost)) && ball.y < crest.y) return;
        const bool rises = moment == Moment::Aims && since > 0;  // soon the ball will leave his hands
        crest = ball + glm::vec3(0, rises ? high : std::clamp(ahead * moves.y, 0.f, high), 0);
    }

    // ---- From where that is seen best
    glm::vec3 PictureOf(const StagePosetion& stage) {
        const glm::vec3 floor(1, 0, 1), feet = (shooter ? BodyOf(*shooter) : ball) * floor;
        switch (moment) {
            case Moment::Won:
                return CloseTo(BodyOf(*stage.winner) + glm::vec3(0, 2.4f, 0), nearWinner);
            case Moment::Waits:
                return CloseTo(*stage.gathered + glm::vec3(0, 1, 0), nearAll);
            case Moment::Foul:
                return WithRing(*stage.LineAhead(), *stage.LineAhead());
            case Moment::Trick:
                return Beside(*next->shooter);
            case Moment::FarShot:
                return WithShooter(BodyOf(*next->shooter));
            case Moment::Flight:
                return WithRing(ball, ball * floor, Company(stage, ball.x, onTheWay), inFlight);
            case Moment::Aims:
                // A man who catches a lob at the ring is seen before he has it.
                if (!holder && next && IsBelow()) return AwayFromEdge(hoop, WithRing(ball, feet));
                return WithRing(ball, feet);
            case Moment::Shot:
                return AwayFromEdge(hoop,
                                    WithRing(feet, feet));  // toward the ball's goal, whatever room the shooter needs
            case Moment::Scored:
                return WithScorer(*stage.scorer);
            case Moment::AtRing:
                return WithRing(glm::mix(hoop, ball, 0.5f), feet, std::max(farthest, Company(stage, hoop.x, onTheWay)));
            case Moment::ThrowIn:
                return WithThrower();
            case Moment::Play:
                break;
        }
        return WithBall(stage);
    }

    /// Near a called man, with the ring or the man who stands in his way. When both don't fit, the picture shows the
    /// called man.
    glm::vec3 Beside(const Player& man) {
        constexpr float chest = 2.4f, knees = 1.1f,
                        edge = 1.5f;  // a defender who falls in front of him is seen as well
        const glm::vec3 feet = BodyOf(man), middle = feet + glm::vec3(0, IsBelow() ? chest : knees, 0);
        const auto away = [&](const Ref<Player>& other) { return glm::distance(BodyOf(*other), feet); };
        const Player& guard = **std::ranges::min_element(CourtPlay::Get().defense, {}, away);
        glm::vec3 way = (IsBelow() ? hoop - middle : glm::vec3(BodyOf(guard).x - feet.x, 0, 0)) / 2.f;
        float wanted = std::clamp(std::abs(way.x) + edge, nearCalled, nearest);
        if (IsBelow()) wanted = std::max(wanted, HalfFor(feet, Rebound()));
        way.x = std::clamp(way.x, edge - wanted, wanted - edge);
        const glm::vec3 highest = IsBelow() ? hoop + aboveRing : feet + glm::vec3(0, leaps, 0);
        const glm::vec3 place = AboveCards(OverCourt(CloseTo(middle + way, wanted), highest), feet);
        return AwayFromEdge(feet, IsBelow() && !holder ? AwayFromEdge(hoop, place) : place, sways);
    }

    /// Returns how much has to be seen round that place so that nobody seems to play alone.
    static float Company(const StagePosetion& stage, float x, float most = farthest) {
        constexpr float edge = 1;
        return std::clamp(std::abs(FourthFrom(stage, x)) + edge, nearest, most);
    }

    /// Near a man who is about to shoot, with as much as possible of the court before him. He is in the middle of the
    /// picture's height: men nearer to the viewer may be behind the cards for that moment.
    glm::vec3 WithShooter(const glm::vec3& feet) {
        constexpr float chest = 2.2f, edge = 2, risen = 5.4f;
        const glm::vec3 high = ball + glm::vec3(0, 1, 0);
        // As the shooter rises, the picture already opens toward the ring. A shot that may decide the match is slow
        // enough to wait with that until the ball has left his hands.
        const float alone = decides ? nearCalled : since > 0 ? risen : nearShooter;
        // Before that the picture also shows the ball on its way to him.
        const float along = (std::abs(ball.x - feet.x) + sways + edge) / 2;
        const float wanted = std::max({alone, along, std::min(HalfBetween(feet, high), inFlight)});
        glm::vec3 middle = feet + glm::vec3(side * (wanted - sways), chest, 0);
        middle.x = std::clamp(middle.x, ball.x + edge - wanted, ball.x - edge + wanted);
        const glm::vec3 place = Into(CloseTo(middle, wanted), high, free.low, free.high);
        return AwayFromEdge(feet, AboveCards(place, feet), sways);
    }

    /// The ring and that thing, with the feet of the man who has it and with the men below the ring. To either side, at
    /// `least` so much is seen, and no more than `most` unless the men need it.
    glm::vec3 WithRing(const glm::vec3& thing, const glm::vec3& feet, float least = nearest, float most = widest) {
        // While a shot may decide the match, one only has to see whether it falls.
        const glm::vec3 under = decides ? hoop - glm::vec3(0, 2, 0) : Rebound();
        const float begin = side * thing.x - behindShooter, needed = (behindBoard - begin) / 2;
        const float wanted = std::clamp(std::max(needed, HalfFor(feet, under)), least, std::max(least, most));
        // When there is more room than needed, most of it is before the board.
        const float middle = side * std::min(begin + wanted, behindBoard - glm::mix(needed, wanted, 0.4f));
        glm::vec3 place = CloseTo({middle, hoop.y / 2, thing.z / 2}, wanted, nears);
        place = AboveCards(Into(place, under, free.low + gap, 1), feet);
        // The picture of a ball in flight goes up and down with it anyway.
        if (moment != Moment::Flight) place = OverCourt(place, hoop + aboveRing);
        place = Into(place, crest, 0, free.high);
        // Neither is at the picture's edge, but if only one of them fits in, the ring may be.
        return AwayFromEdge(thing, AwayFromEdge(hoop, place));
    }

    /// The scorer is glad, and then runs back: the picture shows where to.
    glm::vec3 WithScorer(const Player& man) {
        constexpr float ahead = 3;
        const glm::vec3 feet = BodyOf(man);
        glm::vec3 place = WithRing(feet, feet);
        if (man.script.prevAction == jogging_02) place.x = feet.x - side * ahead;
        if (holder) place.x = Showing(place.x, ball.x, besideBall);  // the man who throws the ball in
        return place;
    }

    /// Behind the man who throws the ball in there is only the basket's stand, so he is near the picture's edge.
    glm::vec3 WithThrower() {
        constexpr float chest = 2.2f, wanted = 8.2f, line = 24.8f, behind = 1.6f;
        glm::vec3 place = CloseTo({0, chest, ball.z / 2}, wanted);
        // The camera is still on its way back and doesn't see as much yet, unless it is put there at once.
        const float sees = lost ? half : std::min(half, glm::dot(ball - heads, object().Forward()) / PerUnit());
        place.x = std::copysign(line + behind - sees, ball.x);
        return OverCourt(AboveCards(place, ball * glm::vec3(1, 0, 1)), ball + aboveBall);
    }

    /// The ball, and the court ahead of it. A called man is also seen while he comes for the ball.
    glm::vec3 WithBall(const StagePosetion& stage) {
        constexpr float chest = 2.2f, widestPass = 8.2f;
        const Carried way = WayOfBall(stage);
        const Player* called = next && stage.IsSkill() && stage.IsPlayerTurn() ? next->shooter : nullptr;
        const glm::vec3 feet = called ? BodyOf(*called) : ball, head = ball + glm::vec3(0, 2, 0);
        // The called man and the ball may be far apart across the court.
        const float across = called ? std::min(HalfBetween(feet, head), widestPass) : 0;
        const float wanted = std::max(HalfWithBall(stage, way), across);
        // The camera doesn't follow the ball to the far side when the called man is near: he would fill the picture.
        const float deep = std::min(ball.z, std::max(ball.z + feet.z, 0.f)) / 2;
        glm::vec3 place = CloseTo({0, chest, deep}, wanted, nears);
        place.x = AlongWithBall(stage, way, wanted);  // CloseTo has just set `half`
        if (holder) place = AboveCards(place, BodyOf(*holder));
        place = OverCourt(place, ball + aboveBall);
        if (!called) return place;
        place = AboveCards(Into(place, head, free.low, free.high), feet);
        if (IsOnTheWay()) return place;
        // The picture lags behind by about as much.
        const glm::vec3 soon = ball + glm::vec3(looksAhead * runs, 0, 0);
        return AwayFromEdge(soon, AwayFromEdge(feet, place));
    }

    /// Where the ball gets to, along the court.
    struct Carried {
        float goal;   // the basket to which it is brought
        float comes;  // 1 on the way there, and down to 0 as it arrives
        float soon;   // where it will be in a moment
        float taken;  // where the man is who will bring the ball but doesn't have it yet; else the same as `soon`
    };
    Carried WayOfBall(const StagePosetion& stage) const {
        constexpr float arrives = 7;
        Carried way;
        // A man who has won the ball is already on his way to the other basket.
        way.goal = holder && !stage.Attacks(*holder) ? -hoop.x : hoop.x;
        way.comes = glm::smoothstep(carriedFrom - arrives, carriedFrom, std::abs(way.goal - ball.x));
        way.soon = ball.x + looksAhead * runs * way.comes;
        const Player* brings = IsOnTheWay() ? stage.FindBallPlayer() : nullptr;
        way.taken = brings && brings != holder ? BodyOf(*brings).x : way.soon;
        return way;
    }

    /// Returns how much has to be seen round the ball: more on the way to the other basket.
    float HalfWithBall(const StagePosetion& stage, const Carried& way) const {
        constexpr float lonely = 7.8f;
        const float near =
            std::clamp(std::abs(way.taken - ball.x) / 2 + besideBall, glm::mix(farthest, onTheWay, way.comes), nearAll);
        // A man who waits for the others to get ready, far from the basket, would seem to play alone.
        const float company = (std::abs(FourthFrom(stage, ball.x)) + behindBall + besideBall / 2) / 2;
        return std::max(near, std::min(company, lonely));
    }

    /// Returns where along the court the camera has to be. Each of the last four lines may overrule those before it, so
    /// the ball itself comes last.
    float AlongWithBall(const StagePosetion& stage, const Carried& way, float wanted) const {
        constexpr float outside = 26, atBasket = 12;
        // The place that the play has for the camera tells whether it gets to the basket: the jump ball doesn't.
        const bool arrives = std::abs(way.goal - object().Parent()->WorldPosition().x) < atBasket;
        const float front = arrives ? std::min(wanted - behindBall, behindBoard - wanted - side * ball.x) : 0;
        float x = way.soon + side * front;
        x = Showing(x, x + FourthFrom(stage, x), besideBall / 2);  // the ball may have been knocked to where nobody is
        x = std::clamp(x, half - outside, outside - half);  // only the man who throws the ball in stands out there
        x = Showing(x, way.taken, besideBall / 2);
        return Showing(x, way.soon, besideBall);
    }

    /// Returns `x`, or the nearest place along the court from which so much is seen beside the thing.
    float Showing(float x, float thing, float beside) const {
        return std::clamp(x, thing - half + beside, thing + half - beside);
    }

    // ---- How it gets there
    /// Sets off and stops without a jerk. It hurries only where one would miss something, such as a called man who
    /// comes for the ball.
    void MoveTo(const glm::vec3& place, bool called) {
        constexpr float usual = 5, closely = 9;  // how fast it catches up
        // Units a second along the court: a little faster than men run, so that the picture doesn't sweep past them
        // when the ball changes sides. The last one is the part of that speed across the court and up.
        constexpr float goes = 10, hurries = 16, calm = 0.6f;
        constexpr float longestStep = 1 / 60.f;  // with longer steps the picture would swing wider and wider
        const bool hastens =
            moment == Moment::Trick || moment == Moment::FarShot || moment == Moment::Flight || Clock::now < returns;
        const float follows = hastens || moment == Moment::Shot ? closely : usual;
        // A shot that may decide the match flies so slowly that the camera needn't hurry after it.
        const bool calmly = moment == Moment::Flight ? decides : !hastens && !called;
        const float shifts = moment == Moment::Play ? calm : 1;
        // Slow motion doesn't slow the camera: it catches up with a man who leaps aside.
        for (float left = Clock::delta > 0 ? Clock::passing : 0; left > 0; left -= longestStep) {
            const float step = std::min(left, longestStep);
            const glm::vec3 most = glm::vec3(1, shifts, shifts) * (calmly ? goes : hurries) * step;
            heads += glm::clamp(place - heads, -most, most);
            // A long pass is faster than these limits.
            if (moment == Moment::Play && !called) heads.x = Showing(heads.x, ball.x + looksAhead * runs, besideBall);
            speed += (follows * follows * (heads - now) - 2 * follows * speed) * step;
            now += speed * step;
        }
        object().SetWorldPosition(now);
    }

    // ---- The picture in figures
    /// Returns a place farther along the court, if need be, from which the thing isn't at the picture's edge, nor
    /// anything that is up to `around` units beside it.
    glm::vec3 AwayFromEdge(const glm::vec3& thing, const glm::vec3& place, float around = 0) const {
        constexpr float margin = 0.24f;  // in parts of half the picture
        const float seen = glm::dot(thing - place, object().Forward()) / PerUnit();
        const float room = std::clamp(seen - around, 0.f, seen * (1 - margin));
        return {std::clamp(place.x, thing.x - room, thing.x + room), place.y, place.z};
    }

    /// How far away the camera has to be for each unit of the court that it sees to either side.
    float PerUnit() const { return 1 / (std::tan(glm::radians(Get<Camera>()->view) / 2) * 9 / 16); }

    /// Returns how many units the middle of the part that the match display leaves free is above the picture's own
    /// middle.
    float Higher() const { return ((free.low + free.high) / 2 - 0.5f - Get<Camera>()->lift) * 2 * half * shape; }

    /// Returns how much has to be seen so that a shooter, the ring and the men who fight for the ball below it fit in
    /// between the cards and the score.
    float HalfFor(const glm::vec3& feet, const glm::vec3& under) const {
        const glm::vec3 along = object().Forward(), up(0, along.z, -along.y);
        const float closer =
            0.12f * std::abs(feet.z);  // the shooter or the ring is nearer to the viewer and takes more room
        const float low = std::min(glm::dot(up, feet), glm::dot(up, under));
        const float high =
            std::max({glm::dot(up, hoop), glm::dot(up, feet + glm::vec3(0, leaps, 0)), glm::dot(up, crest)});
        return (high - low) / (free.high - free.low - gap) / 2 / shape + closer;
    }

    /// Returns how much has to be seen so that a man's feet and a ball elsewhere fit in.
    float HalfBetween(const glm::vec3& feet, const glm::vec3& thing) const {
        constexpr float closer = 0.06f;  // the nearer one takes more room
        const glm::vec3 along = object().Forward(), up(0, along.z, -along.y);
        const float room = free.high - free.low - 2 * gap;
        return std::abs(glm::dot(up, thing - feet)) / room / 2 / shape + closer * std::abs(thing.z - feet.z);
    }

    /// Where men fight for the ball after a miss.
    glm::vec3 Rebound() const { return {hoop.x, 0, -2}; }

    /// Returns a place from which the thing is seen between these heights, in parts of the picture's height.
    glm::vec3 Into(const glm::vec3& place, const glm::vec3& thing, float lowest, float highest) const {
        const glm::vec3 along = object().Forward(), up(0, along.z, -along.y), way = thing - place;
        const float seen = 2 * glm::dot(way, along) / PerUnit() * shape;  // units from bottom to top, there
        const float is = 0.5f + Get<Camera>()->lift + glm::dot(way, up) / seen;
        return place + up * ((is - std::clamp(is, lowest, highest)) * seen);
    }

    /// Returns a place from which a man at `feet` stands neither behind the cards nor in their shade.
    glm::vec3 AboveCards(const glm::vec3& place, const glm::vec3& feet) const {
        constexpr float shade = 0.08f;  // in parts of the picture's height
        return Into(place, feet, free.low + shade, 1);
    }

    /// Returns a place from which men on the viewer's side of the court stand above the cards too, as far as that thing
    /// stays below the news.
    glm::vec3 OverCourt(const glm::vec3& place, const glm::vec3& highest) const {
        constexpr float nearSide = -11;
        return Into(Into(place, {place.x, 0, nearSide}, free.low, 1), highest, 0, free.high);
    }

    /// Returns a place from which `middle` is in the middle of what the match display leaves free. The picture opens in
    /// time, but comes nearer slowly: else it would never rest.
    glm::vec3 CloseTo(const glm::vec3& middle, float wanted, float comesNear = opens) {
        const glm::vec3 along = object().Forward(), up(0, along.z, -along.y);
        const float quickness = wanted > half ? opens : comesNear;
        half = half > 0 ? glm::mix(wanted, half, std::exp(-quickness * Clock::realDelta)) : wanted;
        return middle - along * half * PerUnit() - up * Higher();
    }

    // Half of what is seen of the court's length. The first two are close to each other: a picture that grows and
    // shrinks with every pass makes one dizzy. The others are for the way to the other basket, the most for a man
    // together with the ring, a called man's trick, a man who shoots from far away, the man who has won, all ten men,
    // and a far shot in flight.
    static constexpr float nearest = 4.75f, farthest = 5.65f, onTheWay = 7.3f, widest = 5.85f, nearCalled = 3.1f,
                           nearShooter = 4.2f, nearWinner = 2.9f, nearAll = 7.3f, inFlight = 8.2f;
    static constexpr float behindShooter = 1.9f, behindBoard = 23.4f;  // a shot is seen from one to the other
    static constexpr float carriedFrom = 22, below = 8;                // away from the ring
    static constexpr float behindBall = 2.4f;  // so much of the court is seen behind it on its way to a basket
    static constexpr float besideBall = 2.6f;  // and always to either side of it
    static constexpr float looksAhead = 0.4f;  // seconds, in which the ball gets on
    static constexpr glm::vec3 aboveRing{0, 2, 0}, aboveBall{0, 3, 0};  // so much is seen there
    static constexpr float leaps = 4.5f;             // so high gets a man who jumps with the ball over his head
    static constexpr float gap = 0.04f;              // above the cards, in parts of the picture's height
    static constexpr float opens = 4, nears = 1.3f;  // how fast the picture grows and shrinks
    static constexpr float sways = 2.4f;  // how far a called man moves back or aside as he shoots: all of him is seen

    // What goes on at this moment
    Moment moment = Moment::Play;
    glm::vec3 hoop{0}, ball{0};
    float side = 1;  // toward the right basket
    const Player* holder = nullptr;
    std::optional<StagePosetion::Shot> next;  // the first shot of the play
    float since = 0;                          // how long ago it has begun: seconds of game time, below 0 before it
    MatchView::FreePart free;
    float shape = 0;  // the picture's height, in parts of the width in which `half` is measured

    // What it remembers
    Ref<const Player> shooter;             // the man who has the ball, or has shot it
    glm::vec3 was{0};                      // the ball in the last frame
    float runs = 0;                        // how fast it is carried along the court
    glm::vec3 crest{0};                    // the top of its flight
    bool together = true;                  // the shooter and the ring fit into one picture
    bool decides = false;                  // the present shot can turn the match at its end
    float dances = 0;                      // so many seconds the ball has been at the ring
    float slowed = 0;                      // real seconds by which a called man's trick has been slowed down
    double returns = 0;                    // until then the camera is on its way back from the called man
    bool lost = true;                      // after a cut, or while somebody was on another page and the play went on
    double cut = 0;                        // the last cut that it has seen
    float half = 0;                        // so many units of the court are seen to either side; 0 lets it begin anew
    glm::vec3 now{0}, heads{0}, speed{0};  // where the camera is, and where it goes

    NAMES(MatchCamera)
};
