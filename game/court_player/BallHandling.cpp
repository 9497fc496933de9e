/*
 * Moves the match ball between hands, floor and other men by timed motions, and frees it to
 * physics when a play is broken up. Taking the ball hangs it on the man's body, glides it to the
 * hand and then hangs it there; letting go clears `player.ball`, after which a throw starts its
 * flight. A pass asks the scripts who will catch it, bends round the other men and follows a
 * catcher who is late. Who has the ball is kept twice, in `player.ball` and as the ball's parent,
 * which HolderOf reads, so both have to change together.
 */
#include "game/court_player/BallHandling.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "game/core/GameSound.h"
#include "game/core/ObjectManager.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/CourtPlay.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"

using enum PlayerActionTypes;

namespace {

constexpr float middle = 2.2f;  // the height at which a man catches a pass
constexpr float high = 4.8f;    // the height at which he catches a lob in the air
constexpr float hops = 0.5f;    // how high a ball springs off the floor to him

glm::vec3 At(const ActionTarget& target, float height) {
    glm::vec3 place = Player::PlaceOf(target);
    return {place.x, height, place.z};
}

Motion Straight(Object* ball, const glm::vec3& to, float seconds) {
    return MoveWorldTo(ball, to, seconds).With(Ease::Linear);
}

/// All men but the two who pass the ball to each other, while it flies.
class Others {
public:
    // Foresees where each man will be at 20 moments of the flight, each in the middle of its
    // twentieth: for a pass of one second at 0.025, 0.075 and so on up to 0.975 seconds from now.
    // The hands are kept as offsets from where he stands and don't move during the flight.
    Others(float seconds, const Player* thrower, const Player* catcher) : seconds(seconds) {
        const CourtPlay& play = CourtPlay::Get();
        for (const PlayInfo* side : play.teams)
            for (const Ref<Player>& man : side->players) {
                if (man == thrower || man == catcher || !man->object().Active()) continue;
                const Character_Base& body = *man->character;
                const glm::vec3 stands = body.object().WorldPosition();
                Man& one = men.emplace_back();
                one.hands = {body.rightHand->WorldPosition() - stands, body.leftHand->WorldPosition() - stands};
                for (size_t n = 0; n < moments; n++) {
                    const double when = Clock::now + PartAt(n) * seconds;
                    // The qualified name calls CourtPlay's own WillBe for a man who is late, past
                    // any override of the play at hand.
                    one.way[n] = man->body.IsLate() ? play.CourtPlay::WillBe(*man, when) : play.WillBe(*man, when);
                }
            }
    }

    /// How much a ball that takes this way would touch them.
    template <class Way>
    float Touched(const Way& ball) const {
        // Sums how deep the ball enters the space round each man and his hands; 0 means that it
        // misses them all. The margin grows with time, since places further ahead are less sure:
        // halfway through a pass of one second `more` is 0.25, so a ball passing 1 aside of a man,
        // below his height, adds 0.15.
        constexpr float broad = 0.9f, tall = 3.9f, arm = 0.6f, unsure = 0.5f;  // the last for each second ahead
        float sum = 0;
        for (size_t n = 0; n < moments; n++) {
            const glm::vec3 place = ball(PartAt(n));
            const float more = unsure * PartAt(n) * seconds;
            for (const Man& man : men) {
                const glm::vec3 off = place - man.way[n];
                if (off.y < tall + more) sum += std::max(broad + more - glm::length(glm::vec2(off.x, off.z)), 0.f);
                for (const glm::vec3& hand : man.hands) sum += std::max(arm - glm::distance(off, hand), 0.f);
            }
        }
        return sum;
    }

private:
    static constexpr size_t moments = 20;
    static float PartAt(size_t moment) { return (float(moment) + 0.5f) / float(moments); }
    struct Man {
        std::array<glm::vec3, moments> way;
        std::array<glm::vec3, 2> hands;
    };
    float seconds;
    std::vector<Man> men;
};

/// Returns how far aside and up a pass has to swing in the middle of its way, so that it flies past all others. Without
/// the swing it would go straight there, and rise by `lifted`.
glm::vec3 RoundOthers(const glm::vec3& from, const glm::vec3& to, float lifted, float seconds, const Player* thrower,
                      const Player* catcher) {
    // Aside and up, tried in this order. The straight way comes first and the search ends at the
    // first way that touches nobody, so small swings are preferred to large ones. If all of them
    // touch somebody, the least sum wins, and the earlier one on a tie.
    constexpr std::pair<float, float> ways[] = {{0, 0},        {0.4f, 0},     {-0.4f, 0},    {0.8f, 0},
                                                {-0.8f, 0},    {0, 1},        {0.8f, 0.8f},  {-0.8f, 0.8f},
                                                {1.4f, 0.3f},  {-1.4f, 0.3f}, {0, 1.8f},     {1.4f, 1.2f},
                                                {-1.4f, 1.2f}, {0.8f, 2.2f},  {-0.8f, 2.2f}, {0, 2.6f}};
    const glm::vec3 along = OnFloor(to - from);
    const float far = glm::length(along);
    // Without a direction on the floor there is no side to swing to, and the next line would
    // divide by almost zero.
    if (far < 0.1f) return glm::vec3(0);
    const glm::vec3 across = glm::vec3(along.z, 0, -along.x) / far;
    const Others others(seconds, thrower, catcher);
    glm::vec3 best{0};
    float least = 1000;
    for (const auto& [aside, up] : ways) {
        const glm::vec3 swing = across * aside + glm::vec3(0, up, 0);
        const float touched = others.Touched([&](float part) {
            // The factor 4 * part * (1 - part) is 0 at both ends and 1 in the middle, so the swing
            // changes neither where the ball leaves nor where it arrives. At a quarter of the way
            // it has reached 0.75 of its full size.
            return glm::mix(from, to, part) + (swing + glm::vec3(0, lifted, 0)) * (4 * part * (1 - part));
        });
        if (touched < least) best = swing, least = touched;
        if (touched == 0) break;
    }
    return best;
}

// Empty when no script has a catch at that time. If several have one, the last man found is taken.
Ref<Player> CatcherIn(float seconds) {
    Ref<Player> catcher;
    for (const PlayInfo* side : CourtPlay::Get().teams)
        for (const Ref<Player>& man : side->players)
            if (man->script.CatchesIn(seconds)) catcher = man;
    return catcher;
}

/// Whether a pass that touches the floor there, after so much of its way, misses everybody.
bool BouncesFreely(const glm::vec3& from, const glm::vec3& floor, const glm::vec3& to, float bounces, float seconds,
                   const Player& thrower) {
    // Must follow the same path as the flight that PassBound builds. With `bounces` at 0.62, part
    // 0.31 lies halfway down to the floor, and part 0.81 halfway from there to the hand, where the
    // hop adds its full height of 0.5.
    const auto way = [&](float part) {
        const float then = (part - bounces) / (1 - bounces);
        return then < 0 ? glm::mix(from, floor, part / bounces)
                        : glm::mix(floor, to, then) + glm::vec3(0, 4 * hops * then * (1 - then), 0);
    };
    return Others(seconds, &thrower, CatcherIn(seconds).Get()).Touched(way) == 0;
}

/// A man who still runs to where the play has him gets the ball where he is. It arrives in so many seconds; `way` is
/// the part of the flight in whose middle it swings out.
Motion ToCatcher(float seconds, Object* ball, Motion flight, float way = 1, const glm::vec3& swing = glm::vec3(0)) {
    // Wraps the flight's own move: that places the ball first, and the shift is added to the place
    // it has just set. The catcher is chosen once, when the motion is built, but how far he lags
    // is read at each step, so the ball still meets him if he catches up on the way.
    flight.move = [=, catcher = CatcherIn(seconds), move = flight.move](float part) {
        move(part);
        const glm::vec3 behind = catcher ? catcher->body.Behind() * way : glm::vec3(0);
        ball->SetWorldPosition(ball->WorldPosition() + (behind + swing * (4 * (1 - part))) * part);
    };
    return flight;
}

/// Throws the ball there, past the men who stand in the way.
Motion Thrown(const Player& thrower, Object* ball, const glm::vec3& to, float lifted, float seconds) {
    // Expects a ball that has already been let go, since DetachBall would forget `passedTo` again.
    // The place foreseen for a late catcher serves only to look for a free way; the flight itself
    // still aims at `to`, because ToCatcher adds his lag as it goes.
    const Ref<Player> catcher = CatcherIn(seconds);
    glm::vec3 end = to;
    if (catcher && catcher->body.IsLate())  // the catcher still runs
        end = catcher->character->object().WorldPosition() + catcher->body.Pace() * seconds + glm::vec3(0, to.y, 0);
    const glm::vec3 swing = RoundOthers(ball->WorldPosition(), end, lifted, seconds, &thrower, catcher.Get());
    ball->Get<Ball>()->passedTo = catcher;
    Motion flight = lifted > 0 ? JumpTo(ball, to, lifted, 1, seconds) : Straight(ball, to, seconds);
    return ToCatcher(seconds, ball, std::move(flight), 1, swing);
}

/// Puts the ball into that hand at the end of its way, unless the scene has been left by then.
std::function<void()> LieIn(const Ref<Object>& hand, Object* ball) {
    return [hand, ball = Ref(ball)] {
        if (!ball) return;
        ball->SetParent(hand.Get());
        ball->SetPosition(glm::vec3(0));
    };
}

/// Shows that something has happened there.
void Flash(const glm::vec3& place) {
    if (auto* pools = Find<ObjectManager>()) pools->ActivateObject("FX_Hit", place, 1);
}

/// Shows where these two have met.
void FlashBetween(const Player& one, const Player& other) {
    constexpr float chest = 2.2f;
    const glm::vec3 feet = (one.character->object().WorldPosition() + other.character->object().WorldPosition()) / 2.f;
    Flash(feet + glm::vec3(0, chest, 0));
}

/// Announces that the attack has lost the ball.
void TellStop(Player& by, Player& named, MatchView::Notice notice) {
    if (by.IsUser()) MatchView::Get().ShowNoticeDefense();
    MatchView::Get().ShowNotice(named, notice, 0);
    CourtPlay::Get().OnStop(&by);
}

}  // namespace

// ---------------------------------------------------------------- Holding

glm::vec3 BallHandling::Hand() const {
    // The place is brought up to date before it is read. When the arms know where the hand is
    // seen, that point is relative to the body and has to be turned into the world; otherwise the
    // bone itself serves.
    player.body.KeepPlace();
    const std::optional<glm::vec3>& seen = player.body.arms.Hand();
    if (!seen) return player.character->rightHand->WorldPosition();
    return player.character->object().WorldMatrix() * glm::vec4(*seen, 1);
}

// Changes the ball's parent without a visible leap. Under the right hand the ball is seen shifted
// by what the arm reaches beyond its bone, so that shift is added when it leaves this hand and
// taken off when it comes to it. From this hand to itself the two cancel out.
void BallHandling::HangOn(Object* parent) {
    player.body.KeepPlace();
    const Object* hand = player.character ? player.character->rightHand.Get() : nullptr;
    Object& ball = player.ball->object();
    glm::vec3 seen = ball.WorldPosition();
    if (hand && ball.Parent() == hand) seen += player.body.arms.Reached();
    ball.SetParent(parent);
    if (hand && parent == hand) seen -= player.body.arms.Reached();
    ball.SetWorldPosition(seen);
}

Motion BallHandling::Into(Object* hand, Object* ball, float seconds) {
    const bool right = hand == player.character->rightHand.Get();
    // Shared, because the start is noted by one function when the motion begins and read by the
    // other at each step. The end isn't noted: the hand is asked for its place each time, so the
    // ball reaches it even while it moves.
    auto begin = std::make_shared<glm::vec3>();
    const auto from = [=, this](bool) {
        player.body.KeepPlace();
        *begin = ball->WorldPosition();
    };
    const auto come = [=, this](float part) {
        player.body.KeepPlace();
        ball->SetWorldPosition(glm::mix(*begin, right ? Hand() : hand->WorldPosition(), part));
    };
    return {ball, seconds, from, come, Ease::Linear};
}

void BallHandling::Hold(Object* hand) {
    constexpr float seconds = 0.08f;
    if (!player.ball) return;
    player.ball->TurnOffGravity();
    player.ball->StopRotate();
    player.ball->ClearTween();
    // However far the ball is from the hand, nobody should see it leap. Until it is there it moves along with his body,
    // since a hand that turns would swing it about.
    Object* ball = &player.ball->object();
    // Comes after ClearTween, so that no earlier motion pulls at the ball while it glides to the
    // hand. Only when it has arrived does LieIn make the hand its parent.
    HangOn(&player.character->object());
    Sequence().Then(Into(hand, ball, seconds)).Call(LieIn(hand, ball)).Owner(ball);
}

void BallHandling::AttachBall() { Hold(player.character->rightHand.Get()); }
void BallHandling::AttachBallLeft() { Hold(player.character->leftHand.Get()); }

// Does nothing for a man without the ball. `player.ball` is cleared last because the steps before
// it need it, so callers that go on with the ball keep their own reference first. Without gravity
// the ball stays where it is let go until a motion takes it.
void BallHandling::DetachBall(bool bGravityOn) {
    if (!player.ball) return;
    player.ball->ClearTween();
    HangOn(nullptr);
    player.ball->SetRotate(player.object().Right());
    if (bGravityOn) player.ball->TurnOnGravity();
    player.ball = nullptr;
}

void BallHandling::GetPass() {
    constexpr float looksUp = 0.25f, turns = 0.5f;  // seconds
    const CourtPlay& play = CourtPlay::Get();
    if (play.bPassMiss || !play.ball) return;
    // The former holder has to let go first, or two men would have the same ball in `player.ball`.
    if (Player* holder = HolderOf(*play.ball); holder && holder != &player) holder->hands.DetachBall(false);
    player.ball = play.ball;
    AttachBall();
    const bool jumpBall = play.ballPlayer == PlayerNum::None;
    // Now he looks where his side will play, not at the ring behind which he may stand.
    if (!play.Attacks(player) && !jumpBall && play.GetTargetHoop())
        player.moves.LookAt(play.GetTargetHoop()->WorldPosition() * glm::vec3(-1, 0, 0), turns, looksUp);
    // A man whose side doesn't attack has caught a ball that was neither a jump ball nor a shot,
    // in a play not yet stopped: he has intercepted it, and the attack is told so.
    if (!play.Attacks(player) && !jumpBall && !play.shotPlayer && !play.stopped) {
        Flash(Hand());
        TellStop(player, *play.offense.front(), MatchView::Violation);  // the play was for him
    }
}

void BallHandling::GetTwoHands() {
    // The arms begin to reach now, and the ball is taken `Grasp::early` seconds later.
    player.body.arms.Await();
    player.script.Surely(Grasp::early, [this] { GetPass(); });
}

// Here the player is the catcher, and `player.ball` must already be set although the ball is still
// on its way. `seconds` runs from now to the catch, so with a thrower it has to exceed `aims` plus
// `carries`; the flight gets what is left. The arc grows with the time: 2 seconds with 0.4 of
// carrying give 2.4, and anything up to one second gives 1.5.
void BallHandling::RunOntoPass(Player* thrower, float seconds, float carries) {
    const float lifted = 1.5f * std::max(seconds - carries, 1.f);
    player.ball->TurnOffGravity();
    player.ball->StopRotate();
    player.ball->ClearTween();
    Object* ball = &player.ball->object();
    ball->SetParent(nullptr);  // a hand that turns would swing it about
    Sequence flight;
    if (thrower) {
        thrower->hands.TakeToThrow(flight, ball, carries);
        seconds -= aims + carries;
    }
    flight.Then(ToRunner(ball, thrower, lifted, seconds)).Call(LieIn(player.character->rightHand, ball)).Owner(ball);
}

void BallHandling::TakeToThrow(Sequence& flight, Object* ball, float carries) {
    const Ref<Object> hand = player.character->rightHand;
    player.body.arms.Await(aims);
    flight.Then(Into(hand.Get(), ball, aims));
    // Without carrying, the ball only glides to the hand and flies on from there, still without a
    // parent. Otherwise it hangs in the hand for so long and is then let go, with the man's place
    // brought up to date first so that it leaves from where the hand is.
    if (carries == 0) return;
    flight.Call(LieIn(hand, ball)).Wait(carries).Call([ball = Ref(ball), thrower = Ref(&player)] {
        if (thrower) thrower->body.KeepPlace();
        if (ball) ball->SetParent(nullptr);
    });
}

Motion BallHandling::ToRunner(Object* ball, const Player* thrower, float lifted, float seconds) {
    struct Way {
        glm::vec3 begin, swing;
    };
    const auto way = std::make_shared<Way>();
    // Runs when the flight begins and not when it is built, since by then the thrower has moved
    // the ball and the runner has gone on.
    const auto from = [=, this](bool) {
        ball->Get<Ball>()->passedTo = &player;
        const glm::vec3 place = ball->WorldPosition(), hand = Hand();
        // Only the hand's place on the floor is taken off, so `begin` keeps the ball's full
        // height. In `fly` that height fades out as the hand's fades in: from 2 to a hand at 3,
        // with `lifted` at 1.5, the ball is halfway at 1 + 1.5 + 1.5 = 4, before any swing.
        way->begin = place - OnFloor(hand);
        way->swing = RoundOthers(place, hand + player.body.Pace() * seconds, lifted, seconds, thrower, &player);
    };
    const auto fly = [=, this](float part) {
        const glm::vec3 hand = Hand();
        // To a man who runs, the ball comes at an even pace, but it doesn't sink with his hands.
        const glm::vec3 to(hand.x, hand.y * part + 4 * lifted * part * (1 - part), hand.z);
        ball->SetWorldPosition(to + way->begin * (1 - part) + way->swing * (4 * part * (1 - part)));
    };
    return {ball, seconds, from, fly, Ease::Linear};
}

// Goes by the ball's parents and not by `player.ball`, so a ball in flight has no holder even when
// a runner already counts it as his.
Player* BallHandling::HolderOf(const Ball& ball) { return ball.object().GetAbove<Player>(); }

// ---------------------------------------------------------------- Bouncing

void BallHandling::Bounce(Object* hand, const glm::vec3& floor, float duration) {
    // Half the time goes down to the floor and half back up. The floor point comes in world
    // coordinates and is turned into the body's own, because the ball hangs on the body on its way
    // down.
    if (Player::InClutchTime() || !player.ball) return;
    player.ball->ClearTween();
    Object* ball = &player.ball->object();
    Object& body = player.character->object();
    HangOn(&body);  // on its way the ball moves along with him
    glm::vec3 place = glm::inverse(body.WorldMatrix()) * glm::vec4(floor, 1);
    dribbleSeq = Sequence()
                     .Then(MoveTo(ball, place, duration / 2).With(Ease::Linear))
                     .Call([ball = Ref(ball), hand = Ref(hand)] {
                         if (!ball) return;  // the scene has been left
                         GameSound::Play(Ball::bounce);
                         // From here the ball moves relative to the hand, so going to zero brings
                         // it into the hand wherever that has moved by then.
                         ball->SetParent(hand.Get());
                     })
                     .Then(MoveTo(ball, glm::vec3(0), duration / 2).With(Ease::Linear))
                     .Owner(ball);
}

void BallHandling::DribbleBegin(float duration) {
    player.body.KeepPlace();
    Object* hand = player.character->rightHand.Get();
    glm::vec3 floor = hand->WorldPosition();
    floor.y = 0.2f;
    Bounce(hand, floor, duration);
}

void BallHandling::DribbleStand(float duration) {
    glm::vec3 floor = player.object().WorldPosition() + player.object().Forward() + glm::vec3(0, 0.2f, 0);
    Bounce(player.character->rightHand.Get(), floor, duration);
}

void BallHandling::Switch(Object* to, float duration) {
    glm::vec3 floor =
        (player.character->leftHand->WorldPosition() + player.character->rightHand->WorldPosition()) / 2.f;
    floor.y = 0.3f;
    Bounce(to, floor, duration);
}

void BallHandling::DribbleL2R(float duration) { Switch(player.character->rightHand.Get(), duration); }
void BallHandling::DribbleR2L(float duration) { Switch(player.character->leftHand.Get(), duration); }

// A positive direction sends the ball to the left hand and back, any other to the right and back.
// The first bounce runs from 0.03 to 0.23 seconds, so the ball rests in the other hand until the
// second begins at 0.36.
void BallHandling::CrossOver(int direction) {
    player.moves.CrossStep(direction);
    auto away = [=, this] { direction > 0 ? DribbleR2L(0.2f) : DribbleL2R(0.2f); };
    auto back = [=, this] { direction > 0 ? DribbleL2R(0.2f) : DribbleR2L(0.2f); };
    player.script.Surely(0.03f, away);
    player.script.Surely(0.36f, back);
}

// ---------------------------------------------------------------- Passing

void BallHandling::Throw(const std::function<Motion(Object* ball)>& flight) {
    CancelDribble();
    // Kept here because DetachBall clears `player.ball`. In clutch time the ball is let go but
    // gets no flight.
    Ref<Ball> ball = player.ball;
    DetachBall(false);
    if (ball && !Player::InClutchTime()) Play(flight(&ball->object()));
}

// `duration` counts from the start of the flight, which is 0.2 seconds after this call: a pass of
// 0.5 arrives after 0.7.
void BallHandling::Pass(float duration, const ActionTarget& target) {
    CancelDribble();
    if (Player::InClutchTime()) return DetachBall(false);
    if (!player.ball) return;
    // The ball leaves the hand a moment before it flies.
    player.script.Surely(0.1f, [=, this] {
        Ref<Ball> ball = player.ball;
        DetachBall(false);
        player.script.Surely(0.1f, [=, this] {
            // Somebody may have taken the ball in the moment since it was let go; it must not fly
            // out of his hand.
            if (!ball || HolderOf(*ball)) return;
            Object* flying = &ball->object();
            Play(Thrown(player, flying, At(target, middle), 0, duration));
        });
    });
}

void BallHandling::PassTo(float duration, const ActionTarget& target) {
    // Capturing by reference is right here, since Throw calls the function before it returns. The
    // passes that wait for the script have to copy the target instead.
    Throw([&](Object* ball) { return Thrown(player, ball, At(target, middle), 0, duration); });
}

void BallHandling::PassUp(float duration, const ActionTarget& target) {
    glm::vec3 to = At(target, Player::PlaceOf(target).y + high);
    Throw([&](Object* ball) { return Thrown(player, ball, to, 2, duration); });
}

void BallHandling::Passupdown(float duration, const ActionTarget& target) {
    Throw([&](Object* ball) { return Thrown(player, ball, At(target, 3), 3, duration); });
}

void BallHandling::PassBound(float duration, const ActionTarget& target) {
    CancelDribble();
    if (Player::InClutchTime()) return DetachBall(false);
    constexpr float bounces = 0.62f;  // of the way
    glm::vec3 end = At(target, middle);
    // The receiver's lag is taken off because ToCatcher adds it again during the flight; without
    // this it would count twice.
    if (Player* receiver = Player::FindPlayerOfDummy(target))
        end = receiver->character->rightHand->WorldPosition() - receiver->body.Behind() + glm::vec3(0, 0.5f, 0);
    player.script.Surely(0.2f, [=, this] {
        Ref<Ball> ball = player.ball;
        if (!ball) return;
        DetachBall(false);
        Object* flying = &ball->object();
        const glm::vec3 from = flying->WorldPosition();
        // For a pass from x = 0 to x = 10 the ball meets the floor at 6.2, and with a duration of
        // 1 it takes 0.62 seconds to get there and 0.38 to come up.
        glm::vec3 floor = glm::mix(from, end, bounces);
        floor.y = 0.3f;
        // When somebody stands in the way of the bounce, the pass goes through the air instead,
        // where it can swing round him.
        if (!BouncesFreely(from, floor, end, bounces, duration, player))
            return void(Play(Thrown(player, flying, At(target, middle), 0, duration)));
        // Set only after DetachBall, which forgets it.
        ball->passedTo = CatcherIn(duration);
        Sequence()
            .Then(ToCatcher(duration, flying, Straight(flying, floor, bounces * duration), bounces))
            .Call([] { GameSound::Play(Ball::bounce); })
            .Then(ToCatcher(duration, flying, JumpTo(flying, end, hops, 1, (1 - bounces) * duration)))
            .Owner(flying);
    });
}

// The impulse is worked out after the release, 0.2 seconds from now, from where the ball is then.
// `player.ball` is empty by that time, so the ball comes from the play; if somebody holds it, it
// is left alone.
void BallHandling::ThrowFreely(const std::function<glm::vec3(const Ball& ball)>& impulse) {
    CancelDribble();
    if (Player::InClutchTime()) return DetachBall(false);
    player.script.Surely(0.2f, [=, this] {
        DetachBall(true);
        Ref<Ball> ball = CourtPlay::Get().ball;
        if (!ball || HolderOf(*ball)) return;
        ball->TurnOnGravity();
        ball->rb->Push(impulse(*ball));
    });
}

void BallHandling::PassRoll() {
    ThrowFreely([this](const Ball&) { return player.object().Forward() * 5.f + glm::vec3(0, 3, 0); });
}

void BallHandling::PassThrow(const ActionTarget& target) {
    // The impulse is the whole way to the target, so a farther target gets a harder throw.
    ThrowFreely([=](const Ball& ball) { return Player::PlaceOf(target) - ball.object().WorldPosition(); });
}

// ---------------------------------------------------------------- Against others

/// Nobody scores any more, and the ball is free. Returns the man who had it, if there was one.
Player* BallHandling::Rob() {
    // Returns null, and changes nothing, when the play finds no man with the ball; callers push
    // the ball only after a holder was found. The theft is noted on the hands of the man who lost
    // it, not on the thief's.
    Player* holder = CourtPlay::Get().FindBallPlayer();
    if (!holder) {
        Log::Error("a steal in ", CourtPlay::Get().name, " finds nobody with the ball");
        return nullptr;
    }
    holder->hands.DetachBall(true);
    holder->hands.bBallStolen = true;
    CourtPlay::Get().bSuccessPoint = false;
    return holder;
}

void BallHandling::Steal() {
    if (Rob()) CourtPlay::Get().ball->rb->Push(player.object().Forward() * 5.f);
}

void BallHandling::StealShot(const std::optional<ActionTarget>& target) {
    Player* holder = Rob();
    if (!holder) return;
    // Without a target the ball is knocked toward the man who had it. Only the direction counts,
    // so the push is 15 however far away that is.
    glm::vec3 to = target ? Player::PlaceOf(*target) : holder->object().WorldPosition();
    CourtPlay::Get().ball->rb->Push(Unit(to - player.object().WorldPosition()) * 15.f);
    CourtPlay::Get().TipToTeammate(&player);
    TellStop(player, player, MatchView::Blocked);
}

void BallHandling::Hit(Player& fouled) {
    FlashBetween(player, fouled);
    CourtPlay::Get().OnFoul(player, fouled);
}

void BallHandling::Foul(const ActionTarget& target) {
    if (Player* fouled = Player::FindPlayerOfDummy(target)) {
        // Whatever his script still held is dropped before the fall, so that it can't interrupt
        // it. The fouling man falls and the whistle sounds even when the target names nobody.
        fouled->script.CancelActions();
        fouled->script.PlayAction(down_forward, 1);
        Hit(*fouled);
    }
    player.script.PlayAction(down_back, 1);
    GameSound::Play("sport-whistle1");
}

void BallHandling::Foul(const ActionTarget& target, PlayerActionTypes myAction, PlayerActionTypes targetAction) {
    if (Player* fouled = Player::FindPlayerOfDummy(target)) {
        // When a frame has taken long, this man may still look past the fouled one, and would fall onto him.
        player.moves.FaceAtOnce(fouled->object().Position());
        fouled->script.PlayAction(targetAction, 1);
        Hit(*fouled);
    }
    // He falls a moment after the fouled man, whose action has begun at once.
    player.script.Surely(0.1f, [=, this] { player.script.PlayAction(myAction, 1); });
    GameSound::Play("sport-whistle1");
}

// Only the man who is run into falls, backward and facing the one who hit him. No foul is reported
// to the play here, unlike in Hit.
void BallHandling::Charge(const ActionTarget& target) {
    Player* hit = Player::FindPlayerOfDummy(target);
    if (!hit) return;
    FlashBetween(player, *hit);
    if (hit->IsUser()) MatchView::Get().ShowNoticeDefense();
    hit->script.CancelActions();
    hit->moves.FaceAtOnce(player.object().Position());
    hit->script.PlayAction(down_back, 1);
}

void BallHandling::BackboardAndDunk(const ActionTarget& target) {
    player.animator->fireEvents = false;  // the clip's own throw would be a shot
    player.animator->SetTrigger("hook");
    // Seconds from the start. The ball leaves at 0.5, flies for 0.6 to the target, and from 1.1
    // takes the remaining 0.5 back to the hand, to be there at 1.6. Meanwhile the dunk begins at
    // 0.9, so that he is already in it when the ball comes.
    constexpr float throws = 0.5f, flies = 0.6f, catches = 1.6f;
    player.script.Surely(throws, [=, this] {
        if (!player.ball) return;
        Object* ball = &player.ball->object();
        DetachBall(false);
        Sequence()
            .Then(JumpTo(ball, Player::PlaceOf(target), 0.5f, 1, flies))
            .Then(Into(player.character->rightHand.Get(), ball, catches - throws - flies))
            .Owner(ball);
    });
    player.script.Surely(0.9f, [this] { player.script.PlayAction(dunk_onehand, 1); });
    player.script.Surely(catches - Grasp::early, [this] { player.body.arms.Await(); });
    // Into only brings the ball to the hand; GetPass makes it his again, at the moment it arrives.
    player.script.Surely(catches, [this] { GetPass(); });
}
