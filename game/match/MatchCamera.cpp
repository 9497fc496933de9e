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

}  // namespace

/// Films a match like a director who knows the play. In each frame `WhatGoesOn` tells the moment, `PictureOf` returns
/// the place from where that is seen best, and `MoveTo` goes there.
class MatchCamera : public Component {
    /// What goes on, and what the picture shows of it. From `Aims` on it goes with the men.
    enum class Moment {
        TipOff,   // the referee throws the ball up: the two men who jump for it
        Won,      // the match is over: the man who has won it; or a quarter is: the user's men
        Waits,    // nobody plays until the user has answered: all ten men
        Foul,     // they walk to the free-throw line: the line and the ring, wherever the ball is
        Trick,    // a called man shows what he can: he and his defender, or he and the ring when he is on his way there
        Joy,      // one of the user's men has scored: he is glad, while the others fetch the ball
        Alone,    // a shot from far away is near that may decide the match: the shooter
        Aims,     // any other shot is near: as in `Play`, and closer to the shooter once the ball is his
        Shot,     // the ball flies: it, the ring and the shooter
        AtRing,   // the shot has come to its end: the ring, and the man who takes the ball
        ThrowIn,  // after a basket: the men who run up the court, and at its edge the man who throws the ball in
        Play,     // anything else: the ball, the man who will shoot, and the ring
    };

    void Shown() override { lost = true; }

    void LateFrame() override {
        const PosetionManager* match = Find<PosetionManager>();
        if (!match || !match->GetTargetHoop() || !match->stagePosetion.ball) return;
        const StagePosetion& stage = match->stagePosetion;
        if (std::exchange(cut, stage.cut) != stage.cut) lost = true;
        Look(*match);
        moment = WhatGoesOn(*match);
        Turn();
        Remember(match->IsFreeThrow());
        SetPace(*match);
        const glm::vec3 place = PictureOf(*match);
        if (std::exchange(lost, false)) now = heads = place, speed = glm::vec3(0);
        MoveTo(place, stage.IsSkill());
    }

    // ---- What goes on
    /// Reads what the other functions need to know of this frame.
    void Look(const PosetionManager& match) {
        const StagePosetion& stage = match.stagePosetion;
        hoop = match.GetTargetHoop()->WorldPosition();
        middle = 0;
        for (const PlayInfo* team : stage.teams)
            for (const Ref<Player>& man : team->players) {
                man->body.KeepPlace();  // else he, and a ball in his hands, could be where his play has him already
                middle += BodyOf(*man).x / float(stage.teams.size() * team->players.size());
            }
        ball = stage.ball->object().WorldPosition();
        holder = stage.Holder();
        catcher = FindCatcher(stage);
        next = stage.FirstShot();
        since = next ? float(Clock::now - stage.began) - next->begins : 0;
        // The first shot has missed, and a teammate has caught the ball: now the picture is about him.
        const bool caught = since > 0 && holder && holder != next->shooter && stage.Attacks(*holder);
        if (caught) next->shooter = holder, next->from = BodyOf(*holder);
    }

    /// Returns the man to whom the ball flies, or will be passed soon; null when there is none.
    const Player* FindCatcher(const StagePosetion& stage) const {
        constexpr float soon = 2;  // seconds of game time
        if (!holder) return stage.ball->passedTo.Get();
        if (!stage.Attacks(*holder)) return nullptr;
        const auto waits = [](const Ref<Player>& man) { return man->script.UntilCatch(); };
        const Ref<Player>& first = *std::ranges::min_element(stage.offense, {}, waits);
        return waits(first) < soon ? first.Get() : nullptr;
    }

    bool GoesWithMen() const { return moment >= Moment::Aims; }

    Moment WhatGoesOn(const PosetionManager& match) {
        const StagePosetion& stage = match.stagePosetion;
        if (IsTipOff(match)) return Moment::TipOff;
        if (stage.winner) return Moment::Won;
        if (stage.gathered) return Moment::Waits;
        if (stage.LineAhead()) return Moment::Foul;
        if (IsGlad(stage)) return Moment::Joy;
        if (IsThrownIn(match)) return Moment::ThrowIn;
        const bool thrown = IsThrown(stage);
        const bool flies = !holder && (thrown || (since > 0 && !match.IsPosetionEnded()));  // nobody has caught it yet
        if (moment == Moment::AtRing && IsQuarterOver(match)) return Moment::AtRing;
        if (const Player* hero = stage.scorer.Get())  // who has stopped the attack may have sent the ball far away
            return stage.Attacks(*hero) && thrown ? Moment::AtRing : Moment::Play;
        if (thrown && match.IsPosetionEnded() && !(flies && match.IsFreeThrow())) return Moment::AtRing;
        if (IsTrick(match)) return Moment::Trick;
        if (flies) return Moment::Shot;
        if (!IsShotNear()) return thrown ? Moment::Aims : Moment::Play;
        return match.turns && !IsBelow() ? Moment::Alone : Moment::Aims;
    }

    /// All that comes is the cut to the break or to the winners.
    static bool IsQuarterOver(const PosetionManager& match) {
        return match.IsPosetionEnded() && !match.HasFoul() && !match.turns &&
               IngameInfo::posetion >= IngameInfo::totalPosetion;
    }

    /// Until somebody has caught the ball.
    bool IsTipOff(const PosetionManager& match) const {
        const bool begins = match.curPosetion && match.curPosetion->ballPlayer == PlayerNum::None;
        return begins && !holder && (lost || moment == Moment::TipOff);
    }

    /// The ball is still nearer to him than to the ring, which isn't far away.
    bool IsWith(const Player& shooter) const {
        const glm::vec3 his = BodyOf(shooter), rings = OnFloor(hoop), balls = OnFloor(ball);
        return glm::distance(his, rings) < roomFor && glm::distance(his, balls) < glm::distance(rings, balls);
    }

    /// From when the ball has fallen out of the net. At the end of a quarter there is time enough for him and the ring.
    bool IsGlad(const StagePosetion& stage) const {
        const bool isGlad =
            !lost && stage.joy.man && Clock::now < stage.joy.until && IngameInfo::posetion < IngameInfo::totalPosetion;
        return isGlad && (moment == Moment::Joy || holder || ball.y < net);
    }

    /// From when the ball has fallen out of the net until somebody on the court has caught the throw-in. After a foul
    /// and at the end of a quarter there is none.
    bool IsThrownIn(const PosetionManager& match) const {
        constexpr float line = 22.5f;
        const StagePosetion& stage = match.stagePosetion;
        if (holder && stage.Attacks(*holder)) return IsOnTheWay() && std::abs(ball.x) > line;
        if (!holder && IsOnTheWay() && !match.IsPosetionEnded())
            return moment == Moment::ThrowIn || moment == Moment::Joy;
        const bool scored = stage.scorer && stage.Attacks(*stage.scorer);
        const bool goesOn = !match.HasFoul() && IngameInfo::posetion < IngameInfo::totalPosetion;
        return scored && goesOn && (holder || ball.y < net);
    }

    /// A trick begins when the called man has the ball: before that the picture shows who passes to him.
    bool IsTrick(const PosetionManager& match) const {
        constexpr float reaches = 3.5f;                                // from the man to the ball
        constexpr float before = 1.5f, latest = -0.8f, after = -0.3f;  // seconds of game time
        if (!next || !match.stagePosetion.IsSkill() || !match.IsPlayerTurn() || IsOnTheWay()) return false;
        // He leaps for a lob that is still on its way to him.
        const bool lob = !holder && since > 0 && IsBelow() && !IsThrown(match.stagePosetion);
        const bool has = lob || Clock::now < returns || glm::distance(ball, BodyOf(*next->shooter)) < reaches;
        // A man who shoots from far away as soon as he has the ball shows no trick before that.
        return has && since > -before && (since < (moment == Moment::Trick ? after : latest) || IsBelow());
    }

    /// The next shot begins soon.
    bool IsShotNear() const { return next && !IsOnTheWay() && since > -2.2f; }

    /// Any shooter is then about as tall in the picture. From the far side the ball flies across it, and the ring has
    /// to be seen, too.
    bool IsCloseUp() const { return moment == Moment::Aims && next && next->from.z < farSide; }

    /// The ball is still being brought to this basket.
    bool IsOnTheWay() const { return std::abs(hoop.x - ball.x) > carriedFrom; }

    /// A man who has won the ball is already on his way to the other basket.
    bool IsGoingBack(const StagePosetion& stage) const { return holder && !stage.Attacks(*holder); }

    /// The next shot comes from below the ring.
    bool IsBelow() const { return std::hypot(hoop.x - next->from.x, hoop.z - next->from.z) < below; }

    /// Slows the match down for a shot that may decide it, and for a called man's trick.
    void SetPace(const PosetionManager& match) {
        // A shot that may decide the match is slow until one knows whether it falls, and the user's basket is shown
        // slowly, too. While the ball bounces on the ring, time gets faster again, or one would wait too long.
        constexpr float dramatic = 0.4f, atRing = 1.5f, patient = 0.3f, impatient = 1.2f;
        const Player* hero = match.stagePosetion.scorer.Get();
        const bool known = hero ? !match.IsPlayerTurn() : moment == Moment::AtRing;
        const bool elsewhere =
            moment == Moment::Won || moment == Moment::Waits || moment == Moment::Foul || moment == Moment::Play;
        const bool decides = match.turns && !known && !elsewhere;
        dances = !holder && !hero && glm::distance(ball, hoop) < atRing ? dances + Clock::delta : 0;
        if (decides && (hero || IsThrown(match.stagePosetion)))
            Clock::slowMotion = glm::mix(dramatic, 1.f, glm::smoothstep(patient, impatient, dances));

        // The match doesn't wait for a trick longer than half a second in all.
        constexpr float slow = 0.4f, most = 0.45f;
        if (moment != Moment::Trick) slowed = 0;
        if (moment != Moment::Trick || (IsBelow() ? !next->shooter->body.IsHigh() : since < -1)) return;
        Clock::slowMotion = glm::mix(slow, 1.f, glm::smoothstep(most / 2, most, slowed));
        if (Clock::delta > 0) slowed += Clock::realDelta * (1 - Clock::slowMotion);
    }

    /// Keeps what the next frames need to know of this one.
    void Remember(bool freeThrow) {
        constexpr float fastest = 11, ahead = 0.3f, high = 3, back = 0.8f;  // units; seconds of game time
        if (moment == Moment::Trick) returns = Clock::now + back;
        if (lost) was = {middle, ball.y}, pace = 0;  // they have been put there
        const glm::vec2 is(middle, ball.y), moves = Clock::delta > 0 ? (is - was) / Clock::delta : glm::vec2(0);
        was = is;
        pace = glm::mix(std::clamp(moves.x, -fastest, fastest), pace, std::exp(-5 * Clock::delta));
        if (moment != Moment::Shot || lost) shooter = holder;
        // The picture makes room for a ball that still rises, and keeps it from one free throw to the next.
        if ((moment == Moment::Shot || (freeThrow && !lost)) && ball.y < crest.y) return;
        const bool rises = moment == Moment::Aims && since > 0;  // soon the ball will leave his hands
        crest = ball + glm::vec3(0, rises ? high : std::clamp(ahead * moves.y, 0.f, high), 0);
    }

    // ---- From where that is seen best
    glm::vec3 PictureOf(const PosetionManager& match) {
        const StagePosetion& stage = match.stagePosetion;
        const Thing flying = At(ball, besideBall), top = At(crest, 0), ring = Ring(hoop);
        switch (moment) {
            case Moment::TipOff:
                return Showing({{{ball.x, 0, ball.z}, {ball.x, leaps, ball.z}, besideMan}}, nearJump);
            case Moment::Won:
                return stage.gathered ? Showing({Team(*stage.gathered)}, nearTeam)
                                      : Showing({Man(*stage.winner)}, nearWinner);
            case Moment::Waits:
                return Showing({At(*stage.gathered, 0)}, nearAll);
            case Moment::Foul:
                return Showing({ring, At(*stage.LineAhead(), besideMan)});
            case Moment::Trick: {
                const Player& man = *next->shooter;
                const auto away = [&](const Ref<Player>& other) { return glm::distance(BodyOf(*other), BodyOf(man)); };
                const Player& guard = **std::ranges::min_element(CourtPlay::Get().defense, {}, away);
                return IsBelow() ? Showing({Man(man), {hoop, hoop + glm::vec3(0, 1.5f, 0), 0.8f}, flying}, nearCalled)
                                 : Showing({Man(man, sways), Man(guard)}, nearTrick);
            }
            case Moment::Joy:
                return Showing({flying, Man(*stage.joy.man, 2 * besideMan), AllMen()}, nearest, throwsIn, 2);
            case Moment::Alone:
                return Showing({Man(*next->shooter, sways), flying}, nearShooter);
            case Moment::Shot:
                // If there isn't room for both, he counts until the ball is halfway. From half court the ring counts
                // more.
                if (shooter && IsWith(*shooter)) return Showing({At(ball, 0.4f), Man(*shooter), ring, top});
                return Showing({At(ball, 0.4f), ring, top, shooter ? Man(*shooter) : ring});
            case Moment::AtRing:
                if (IsQuarterOver(match)) return Showing({ring, stage.scorer ? Man(*stage.scorer) : ring}, afterShot);
                return Showing({flying, ring, shooter ? Man(*shooter) : ring}, afterShot);
            case Moment::ThrowIn: {
                constexpr float behindLine = 25;  // where a man stands who throws the ball in
                const Thing line = At({std::copysign(behindLine, ball.x), 0, ball.z}, besideBall);
                const Thing catches = Runner(catcher, line);
                return Showing({Runner(holder, catches, besideBall), catches, flying, AllMen()}, nearest, throwsIn);
            }
            case Moment::Aims:
            case Moment::Play:
                break;
        }
        return WithBall(stage);
    }

    /// The man with the ball, the man who gets it next and, in time before his shot, the shooter and his place: for
    /// them the picture opens. While the ball is carried up the court, it also shows the men who run there, and then as
    /// much as possible of the way to the ring. Until a shot is near, the ball stays near the middle, so that the
    /// picture never runs ahead to an empty floor.
    glm::vec3 WithBall(const StagePosetion& stage) {
        constexpr float inTime = 4;  // seconds of game time
        const bool carried = IsOnTheWay() || IsGoingBack(stage), near = next && since > -inTime;
        const bool called = stage.IsSkill() && stage.IsPlayerTurn();
        const Thing soon = At(ball + Ahead(), moment == Moment::Play ? besidePlay : besideBall);
        const Thing holds = Runner(holder ? holder : catcher, soon), catches = Runner(catcher, holds);
        const float beside = carried || IsBelow() ? besideMan : sways;
        const bool shown = next && (near || called || !carried);
        const Thing awaited = Runner(shown ? next->shooter : nullptr, holds, beside);
        const Thing from = next && !carried ? Standing(next->from, beside) : awaited;
        const Thing last = carried ? AllMen() : Ring(hoop);
        // Nobody else gets the ball before the shot: the picture comes closer to the shooter.
        if (IsCloseUp() && (holder ? holder : catcher) == next->shooter)
            return Showing({awaited, from, At(ball, besideBall), last}, nearShot, atShot, 3);
        if (near) return Showing({holds, catches, awaited, from, soon, last}, nearest, inPlay, 4);
        return Showing({holds, catches, soon, awaited, from, last}, nearest, inPlay, 2);
    }
    /// How far the ball gets while the picture follows it. The man who has it may be faster than the others.
    glm::vec3 Ahead() const { return trails * (holder ? holder->body.Pace() : glm::vec3(pace, 0, 0)); }

    // ---- Where it looks
    /// Towards the basket where the men are. It turns as they run from one end to the other.
    float WantedYaw() {
        constexpr float ends = 11;  // units from the court's middle
        constexpr Moment straight[] = {Moment::TipOff, Moment::Won, Moment::Waits};
        if (std::ranges::find(straight, moment) != std::end(straight)) return 0;
        if (middle * hoop.x > 0) atBasket = YawAtBasket();
        return atBasket * std::clamp(middle / ends, -1.f, 1.f);
    }
    /// So far that the way from the shooter to the ring goes up the picture, which is higher than wide. From the far
    /// side of the court and from the near corners it does so anyway.
    float YawAtBasket() const {
        constexpr float usual = 38, most = 45;               // degrees
        constexpr float straightFrom = 10, turnedUntil = 6;  // units from the court's middle
        if (!next || IsBelow()) return usual;
        const glm::vec3& from = next->from;
        const float toRing = from.z < 0 ? glm::degrees(std::atan2(std::abs(hoop.x - from.x), -from.z)) : most;
        return std::min(toRing, most) * (1 - glm::smoothstep(turnedUntil, straightFrom, from.z));
    }

    /// Turns round the men or the ball, which stay where they are in the picture. While somebody shoots, nothing turns.
    void Turn() {
        constexpr float follows = 3, fastest = 24, eases = 6;  // the second one in degrees a second
        constexpr float before = 0.3f, after = 2;              // seconds of game time
        const bool runs = moment == Moment::Play || moment == Moment::ThrowIn;
        const bool rests =
            moment == Moment::Shot || moment == Moment::Joy || (!runs && next && since > -before && since < after);
        const float wanted = WantedYaw();
        if (lost) yaw = wanted, turns = 0;
        for (float left = Clock::delta > 0 ? Clock::passing : 0; left > 0; left -= longestStep) {
            const float step = std::min(left, longestStep);
            const float quick = rests ? 0 : std::clamp((wanted - yaw) * follows, -fastest, fastest);
            turns += (quick - turns) * eases * step;
            yaw += turns * step;
        }
        const glm::vec3 focus = GoesWithMen() ? glm::vec3(middle, 0, 0) : OnFloor(ball), was = Seen(focus);
        const glm::quat aside = glm::angleAxis(glm::radians(yaw), glm::vec3(0, 1, 0)),
                        down = glm::angleAxis(glm::radians(pitch), glm::vec3(1, 0, 0));
        object().SetWorldRotation(aside * down);
        MeasureView();
        const glm::vec3 shifts = Seen(focus) - was;
        now += shifts, heads += shifts, deep += shifts.z;
    }
    /// The same place in the camera's own directions.
    glm::vec3 Seen(const glm::vec3& place) const {
        return {glm::dot(place, right), glm::dot(place, up), glm::dot(place, along)};
    }

    // ---- How it gets there
    /// Sets off and stops without a jerk. It hurries only where one would miss something, such as a called man who
    /// comes for the ball.
    void MoveTo(const glm::vec3& place, bool called) {
        constexpr float usual = 5, closely = 9;  // how fast it catches up
        // Units a second along the court: a little faster than men run, so that the picture doesn't sweep past them
        // when the ball changes sides. The last two are up and into the picture.
        constexpr float goes = 10, hurries = 16, drifts = 6, shifts = 10;
        const bool hastens = moment == Moment::Trick || moment == Moment::Alone;
        const float follows = hastens || moment == Moment::Shot ? closely : usual;
        const float deeper = moment == Moment::Play && !called ? drifts : shifts;
        const float closer = called && moment != Moment::Play ? hurries : deeper;
        const glm::vec3 fastest(hastens || called ? hurries : goes, deeper, closer);
        // Slow motion doesn't slow the camera: it catches up with a man who leaps aside.
        for (float left = Clock::delta > 0 ? Clock::passing : 0; left > 0; left -= longestStep) {
            const float step = std::min(left, longestStep);
            const glm::vec3 most = fastest * step;
            heads += glm::clamp(place - heads, -most, most);
            // A long pass is faster than these limits.
            if (moment == Moment::Play) {
                const float soon = glm::dot(ball + Ahead(), right),
                            room = upper.x * (glm::dot(ball, along) - heads.z) - besideBall;
                heads.x = std::clamp(heads.x, soon - room, soon + room);
            }
            speed += (follows * follows * (heads - now) - 2 * follows * speed) * step;
            now += speed * step;
        }
        object().SetWorldPosition(right * now.x + up * now.y + along * now.z);
    }

    // ---- The picture in figures
    /// What has to be seen: everything from its lowest to its highest point, and so much to either side.
    struct Thing {
        glm::vec3 low, high;
        float beside;
    };
    static Thing At(const glm::vec3& place, float beside) { return {place, place, beside}; }
    /// From his feet to the ball over his head.
    static Thing Standing(const glm::vec3& place, float beside) {
        return {OnFloor(place), place + glm::vec3(0, leaps, 0), beside};
    }
    /// The men in a break, above the question that they are about.
    static Thing Team(const glm::vec3& place) {
        constexpr float question = 2.8f;
        return {place - glm::vec3(0, question, 0), place + glm::vec3(0, leaps, 0), 0};
    }
    static Thing Man(const Player& man, float beside = besideMan) { return Standing(BodyOf(man), beside); }
    /// The man where he is and where he will be when the picture has followed him, or else that other thing.
    static Thing Runner(const Player* man, const Thing& other, float beside = besideMan) {
        if (!man) return other;
        const glm::vec3 place = BodyOf(*man);
        return {OnFloor(place), place + trails * man->body.Pace() + glm::vec3(0, leaps, 0), beside};
    }
    /// They come to the middle of the picture, since it can't be as wide as that.
    Thing AllMen() const {
        constexpr float side = 10, high = 3.3f, wide = 100;
        const glm::vec3 soon(middle + (moment == Moment::Play ? trails * pace : 0), 0, 0);
        return {soon - glm::vec3(0, 0, side), soon + glm::vec3(0, high, side), wide};
    }
    /// With the board, and with the men who fight for the ball after a miss.
    static Thing Ring(const glm::vec3& hoop) { return {{hoop.x, 0, 0}, hoop + glm::vec3(0, 1.5f, 0), 1.6f}; }

    /// Reads which part of the picture is free.
    void MeasureView() {
        constexpr float shade = 0.08f;  // of the cards, in parts of the picture's height
        const Camera& eye = *Get<Camera>();
        const auto [low, high] = MatchView::Get().FreeOfCourt();
        const float shape = std::max(16 / 9.f, Camera::Screen().y / Camera::Screen().x);
        const float wide = std::tan(glm::radians(eye.view) / 2) * 9 / 16;
        const auto rises = [&](float height) { return (height - 0.5f - eye.lift) * 2 * wide * shape; };
        along = object().Forward();
        right = object().Right();
        up = glm::cross(along, right);
        lower = {-wide, rises(low + shade)};
        upper = {wide, rises(high)};
    }

    /// Where the camera may be, across and up, so that something is seen.
    struct Room {
        glm::vec2 least{-1e9f}, most{1e9f};
        glm::vec2 Nearest(const glm::vec2& place) const {
            const glm::vec2 middle = (least + most) / 2.f, spare = glm::max((most - least) / 2.f, 0.f);
            return glm::clamp(place, middle - spare, middle + spare);
        }
    };
    /// Returns the room for a camera that is so deep in the scene.
    Room RoomFor(std::span<const Thing> things, float depth) const {
        Room room;
        for (const Thing& thing : things)
            for (const glm::vec3& end : {thing.low, thing.high}) {
                const glm::vec2 flat(glm::dot(end, right), glm::dot(end, up)), beside(thing.beside, 0);
                const float away = glm::dot(end, along) - depth;
                room.least = glm::max(room.least, flat + beside - upper * away);
                room.most = glm::min(room.most, flat - beside - lower * away);
            }
        return room;
    }

    /// Returns the nearest place from which all these things are in the part that the match display leaves free. There
    /// half of what is seen of the court's length, at the men or the first thing, is between `least` and `most`; when
    /// that is too little for all, the last things are left out. For the first `needed` things it may be `widest`.
    glm::vec3 Showing(std::initializer_list<Thing> things, float least = nearest, float most = widest,
                      size_t needed = 0) {
        const bool aims = IsCloseUp();
        const glm::vec3 subject = GoesWithMen() && !aims ? glm::vec3(middle, 0, 0) : OnFloor(things.begin()->low);
        const float first = glm::dot(subject, along);
        const auto depthFor = [&](std::span<const Thing> seen, float farthest) {
            const Room room = RoomFor(seen, 0);
            const glm::vec2 fits = (room.most - room.least) / (upper - lower);
            return std::clamp(std::min(fits.x, fits.y), first - farthest / upper.x, first - least / upper.x);
        };
        const float wanted = std::min(depthFor(things, most), depthFor(std::span(things).first(needed), widest));
        // The picture opens in time, but comes nearer slowly: else it would never rest.
        constexpr float enough = 2;  // units by which it may be farther away than necessary
        const float goal = GoesWithMen() ? std::clamp(deep, wanted - enough, wanted) : wanted;
        const float quick = goal < deep ? (moment == Moment::Shot ? 2 * opens : opens) : aims ? nearsShot : nears;
        deep = lost ? wanted : glm::mix(goal, deep, std::exp(-quick * Clock::realDelta));
        // While the camera is still on its way back, it doesn't see as much yet.
        const glm::vec2 place = Between(things, lost ? deep : std::max(deep, now.z));
        return {place, deep};
    }

    /// All things are in the middle, but no more than necessary is seen of what is outside the court. A picture that
    /// goes with the men rests as long as their middle stays near its own and nothing leaves it.
    glm::vec2 Between(std::span<const Thing> things, float depth) const {
        constexpr float end = 26, nearSide = -14;
        const Room all = RoomFor(things, depth);
        const float half = -upper.x * depth;
        glm::vec2 place = (all.least + all.most) / 2.f;
        if (GoesWithMen() && !lost) {
            constexpr glm::vec2 near(4, 0.7f);
            place.x = glm::dot(glm::vec3(middle, 0, 0), right);
            place = glm::clamp(glm::vec2(heads), place - near, place + near);
        }
        place.x = std::clamp(place.x, half - end, end - half);
        const glm::vec3 edge(things[0].low.x, 0, nearSide);
        place.y = std::max(place.y, glm::dot(edge, up) - lower.y * (glm::dot(edge, along) - depth));
        for (size_t n = things.size(); n-- > 0;) place = RoomFor(things.subspan(n, 1), depth).Nearest(place);
        return place;
    }

    // Half of what is seen of the court's width there: at least, after a shot, at a throw-in, until somebody shoots,
    // and at most; of a man about to shoot, at least and at most; of the two who jump for the ball, of a called man and
    // his defender, of a called man at the ring, of the man whose shot decides, of the man who has won, of his side in
    // a break, and of all men.
    static constexpr float nearest = 4.75f, afterShot = 7.2f, throwsIn = 8.3f, inPlay = 6.2f, widest = 8.7f,
                           nearShot = 4, atShot = 5.1f, nearJump = 4.2f, nearTrick = 4, nearCalled = 3.4f,
                           nearShooter = 3.1f, nearWinner = 2.9f, nearTeam = 4, nearAll = 7.3f;
    static constexpr float pitch = 22;                   // degrees, by which it looks down
    static constexpr float carriedFrom = 22, below = 8;  // away from the ring
    static constexpr float farSide = 4;                  // from the court's middle
    static constexpr float roomFor = 15;                 // between a shooter and the ring
    static constexpr float net = 3.8f;                   // its lower end
    // So much is always seen to either side of the ball, of the ball before a shot is near, and of a man.
    static constexpr float besideBall = 1.2f, besidePlay = 4.5f, besideMan = 1.7f;
    static constexpr float sways = 2.4f;   // how far a man moves back or aside as he shoots: all of him is seen
    static constexpr float leaps = 4.5f;   // so high gets a man who jumps with the ball over his head
    static constexpr float trails = 0.4f;  // seconds by which the picture is behind what it shows
    static constexpr float longestStep = 1 / 60.f;  // with longer ones the picture would swing wider and wider
    static constexpr float opens = 3, nears = 2, nearsShot = 4.5f;  // how fast the picture grows and shrinks

    // What goes on at this moment
    Moment moment = Moment::Play;
    glm::vec3 hoop{0}, ball{0};
    float middle = 0;  // of all men, along the court
    const Player *holder = nullptr, *catcher = nullptr;
    std::optional<StagePosetion::Shot> next;  // the first shot of the play
    float since = 0;                          // how long ago it has begun: seconds of game time, below 0 before it
    glm::vec3 right{0}, up{0}, along{0};      // the camera's directions
    glm::vec2 lower{0}, upper{0};             // corners of the free part, seen from the picture's middle, a unit away

    // What it remembers
    Ref<const Player> shooter;             // the man who has the ball, or has shot it
    glm::vec2 was{0};                      // in the last frame: the men's middle, and the ball's height
    float pace = 0;                        // how fast the men run along the court
    glm::vec3 crest{0};                    // the top of its flight
    float dances = 0;                      // so many seconds the ball has been at the ring
    float slowed = 0;                      // real seconds by which a called man's trick has been slowed down
    double returns = 0;                    // until then a trick goes on, wherever the ball is
    bool lost = true;                      // after a cut, or while somebody was on another page and the play went on
    double cut = 0;                        // the last cut that it has seen
    float deep = 0;                        // how far along its direction the camera is in the scene: below 0
    glm::vec3 now{0}, heads{0}, speed{0};  // where the camera is, and where it goes: right, up, along
    float atBasket = 0;                    // how far it turns when the men are at the last attacked basket
    float yaw = 0, turns = 0;              // where it looks, and how fast that changes: degrees, a second

    NAMES(MatchCamera)
};
