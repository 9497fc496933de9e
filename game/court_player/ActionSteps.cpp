/*
 * Holds, for each action, what happens beside its clip: steps that run as it begins, steps at
 * fixed seconds after, and whether they repeat. Named steps and small functions that make steps
 * form a vocabulary, and the table combines them into rows. Nothing here runs by itself:
 * ActionScript::PlayAction asks ActionSteps::Of for the row, runs the first group at once and puts
 * the rest on timers, handing each step the man and his action. Steps keep no state of their own;
 * they act on the man's hands, moves, body, shooter and script, or on the court.
 */
#include "game/court_player/ActionSteps.h"

#include "engine/core/Loop.h"
#include "game/core/GameSound.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/CourtPlay.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"

using enum PlayerActionTypes;

namespace {

using Step = ActionSteps::Step;
using Steps = std::vector<Step>;
using Action = const PlayerAction&;

// ---------------------------------------------------------------- The words of the table

const Step hold = [](Player& p, Action) { p.hands.AttachBall(); };
const Step holdLeft = [](Player& p, Action) { p.hands.AttachBallLeft(); };
const Step stopDribble = [](Player& p, Action) { p.hands.CancelDribble(); };
// Drops the man's Later steps and kept tweens. The row's own timed steps survive, since PlayAction
// puts those in `surely`: a lay-up that clears at 0 still shoots at 0.5 s.
const Step clear = [](Player& p, Action) { p.script.ClearPrevSeq(); };
// Comes Grasp::early seconds before catchBall in each row that has both, so that the arms are out
// when the ball arrives; whoever moves one moment must move the other.
const Step reach = [](Player& p, Action) { p.body.arms.Await(); };
const Step catchBall = [](Player& p, Action) { p.hands.GetPass(); };
// Makes the court's ball his by assignment, with no call to AttachBall. The tip-in rows run it at
// once, well before TipIn's launch at 0.72 s or later.
const Step takeFromAir = [](Player& p, Action) { p.ball = CourtPlay::Get().ball; };

// The number is handed to the bounce itself; its moment comes from the row. dribble_stand bounces
// at 0.03 and 0.63 s and repeats after 1.133, so the third bounce comes at 1.163 s.
Step Bounce(float seconds) {
    return [=](Player& p, Action) { p.hands.DribbleBegin(seconds); };
}
const Step bounceAhead = [](Player& p, Action) { p.hands.DribbleStand(0.3f); };
const Step rightToLeft = [](Player& p, Action) { p.hands.DribbleR2L(0.2f); };
const Step leftToRight = [](Player& p, Action) { p.hands.DribbleL2R(0.2f); };

// These go to the action's target if it has one.
const Step go = [](Player& p, Action a) {
    if (a.target) p.moves.Move(a);
};
const Step goAsHeStands = [](Player& p, Action a) {
    if (a.target) p.moves.MoveBack(a);
};
// The move gets 0.2 s of its own instead of the action's duration: begun at 0.26 s in stepback, it
// is over at 0.46, half a second before the shot at 0.96.
const Step hopToTarget = [](Player& p, Action a) {
    if (a.target) p.moves.MoveBack({a.action, 0.2f, a.target});
};
const Step goBack = [](Player& p, Action a) { a.target ? p.moves.MoveBack(a) : p.moves.MoveBack(a.duration); };
// A single number is seconds, not distance: Ahead(1) in down_forwardfar takes twice as long as
// Ahead(0.5f) in down_forward, over the same distance of 1.
Step Ahead(float seconds, float distance = 1) {
    return [=](Player& p, Action) { p.moves.MoveForward(seconds, distance); };
}
// The target only decides whether he moves; it isn't passed on. The move waits for `delay` and
// takes 0.5 s, so in get_twohands_jump it runs from 0.3 to 0.8 s, while the jump begins at 0.4.
Step AheadToCatch(float delay, float distance) {
    return [=](Player& p, Action a) {
        if (a.target) p.moves.MoveForward(delay, 0.5f, distance);
    };
}
Step Back(float seconds) {
    return [=](Player& p, Action) { p.moves.MoveBack(seconds); };
}
Step Aside(int direction) {
    return [=](Player& p, Action a) { p.moves.MoveSide(a, direction, 1); };
}
Step Jump(float seconds, float height) {
    return [=](Player& p, Action) { p.moves.Jump(seconds, height); };
}
const Step creepBack = [](Player& p, Action) { p.moves.PushBackPosition(); };
// A row with this needs a Then that leads to getUp, which passes 0 where this passes 0.3;
// otherwise he would stay lifted.
const Step lieDown = [](Player& p, Action) { p.body.Lift(0.3f, 0.1f); };
const Step getUp = [](Player& p, Action) { p.body.Lift(0, 0.28f); };
constexpr float lies = 0.7f, rises = 0.9f;  // seconds on the floor, and then until he stands: nobody stays out of play
/// The action ends with the next one, unless the man does something else by then.
Step Then(PlayerActionTypes next, float seconds) {
    // The timer fires even when the script has gone on, as PlayAction keeps it in `surely`; the
    // test then leaves the newer action alone. It compares with the action that was played, not
    // with a fixed name, so rows shared through `alike` chain too: down_forward_Up still leads to
    // stand. The next action is played at once, beside the script's own timers.
    return [=](Player& p, Action a) {
        if (p.script.curAction && p.script.curAction->action == a.action) p.script.PlayAction(next, seconds);
    };
}

const Step faceHoop = [](Player& p, Action) { p.moves.LookHoop(); };
// Reads the target unasked, so each row with it, or with `aim`, must set needsTarget; PlayAction
// then refuses the action when there is none.
const Step faceTarget = [](Player& p, Action a) { p.moves.LookAt(Player::PlaceOf(*a.target)); };
/// The man turns with small steps, a moment after the clip has begun.
Step TurnToHoop(float seconds = 0) {
    // 0 means as long as the action lasts: stand_turn fills its whole duration, while rebound_01
    // turns in 0.3 s however long it is.
    return [=](Player& p, Action a) {
        glm::vec3 hoop = CourtPlay::Get().GetTargetHoop()->WorldPosition();
        p.moves.LookAt(hoop, seconds > 0 ? seconds : a.duration, 0.1f);
    };
}

const Step chestPass = [](Player& p, Action a) { p.hands.PassTo(a.duration, *a.target); };
const Step lob = [](Player& p, Action a) { p.hands.PassUp(a.duration, *a.target); };
const Step loosePass = [](Player& p, Action a) { p.hands.PassThrow(*a.target); };

// Takes a method without arguments and calls it on the character the man has at that moment. The
// hook needs the action's duration, so its row has a lambda instead. The parentheses around the
// member access are needed, since a call binds tighter than ->*.
Step Shoot(void (Character_Base::*launch)()) {
    return [=](Player& p, Action) { (p.character.Get()->*launch)(); };
}
/// Small players jump in another way than all others.
Step TipIn(float small, float others) {
    return [=](Player& p, Action) {
        int height = p.stat().TYPE_HEIGHT;
        // For tipin_shoot a man of TYPE_HEIGHT 0 launches at 1.2 s, of 1 at 0.815 and of any other
        // at 0.72. This depends on the man, so it can't be a moment in `then`, which is the same
        // for all who share the row.
        float moment = height == 0 ? 1.2f : height == 1 ? small : others;
        // Put in `surely`, so that ClearPrevSeq doesn't drop it. Heights 0 and 1 share one launch,
        // though their moments differ.
        p.script.Surely(
            moment, [&p, height] { height <= 1 ? p.character->ShootTipInShoot2() : p.character->ShootTipInShoot(); });
    };
}
// The mark is a member pointer, so one row serves all characters: each man's own object is looked
// up as the dunk begins. Values left out at the end of the braces keep the defaults of
// Shooter::Dunk.
Step Dunk(Ref<Object> Character_Base::*mark, Shooter::Dunk dunk) {
    return [=](Player& p, Action) { p.shooter.DunkNew(dunk, (p.character.Get()->*mark).Get()); };
}
// `mine` is for the man who plays the action and `his` for the target, so Foul_Back_Forward gives
// the first down_back and the second down_forward. As this function takes the name Foul, the table
// writes the enumerator of that name with its type.
Step Foul(PlayerActionTypes mine, PlayerActionTypes his) {
    return [=](Player& p, Action a) { p.hands.Foul(*a.target, mine, his); };
}
/// The referee stops the play. The target is a man whom this one has run over.
Step Notice(MatchView::Notice notice) {
    // A target turns any notice into a charge: the row's own notice, Violation or Missed, shows
    // only without one. That is why these rows don't set needsTarget.
    return [=](Player& p, Action a) {
        if (a.target) p.hands.Charge(*a.target);
        MatchView::Get().ShowNotice(p, a.target ? MatchView::Charged : notice, 0);
        GameSound::Play("sport-whistle1");
        CourtPlay::Get().OnStop(nullptr);
    };
}

// ---------------------------------------------------------------- The table

const Steps runUp{go, clear, stopDribble, hold};  // to a lay-up
const Steps aim{stopDribble, hold, faceTarget};   // for a pass

using Body = Character_Base;
// Both play no clip, but they differ in PlayAction: after `none` the action counts as the present
// one, while `passing` leaves the previous action standing.
constexpr auto none = ActionSteps::none, passing = ActionSteps::passing;

// A row is read as: `atOnce` in the order written, `then` by seconds from the start, `round` the
// length after which those repeat, `clip` a name other than the action's own. Fields must keep the
// order in which ActionSteps declares them, as designated initializers demand.
const std::map<PlayerActionTypes, ActionSteps>& Table() {
    // Built at the first call and constant from then on. PlayAction's timers hold references to
    // steps in here, so rows must stay in place while the game runs. A key written twice would
    // compile, but only one of its rows would be kept.
    static const std::map<PlayerActionTypes, ActionSteps> table = {
        {Posetion_End,
         {.atOnce = {[](Player&, Action a) { CourtPlay::Get().OnPosetionEnd(a.duration); }}, .clip = passing}},

        // Standing and defending
        {stand_turn, {.atOnce = {TurnToHoop()}}},
        {lookhoop, {.atOnce = {[](Player& p, Action a) { p.moves.LookHoopDelay(a.duration); }}, .clip = none}},
        {lookback,
         {.atOnce = {[](Player& p, Action a) {
              // A point just behind him: from (2, 0, 3) facing (0, 0, 1) it is (2, 0, 2). He turns
              // to it over the whole action.
              p.moves.LookAt(p.object().WorldPosition() - p.object().Forward(), a.duration);
          }},
          .clip = none}},
        {dropball, {.atOnce = {[](Player& p, Action) { p.hands.DetachBall(true); }}}},
        {lookball,
         {.atOnce = {[](Player& p, Action) {
              // Without a ball on the court he keeps his direction.
              if (auto& ball = CourtPlay::Get().ball) p.moves.LookAt(ball->object().WorldPosition());
          }},
          .clip = none}},
        {looktarget, {.atOnce = {faceTarget}, .needsTarget = true, .clip = none}},
        {pivot, {.atOnce = {TurnToHoop(), [](Player& p, Action a) { p.moves.MoveForward(0.1f, a.duration, 1); }}}},
        {pivot_back,
         {.atOnce = {TurnToHoop(), [](Player& p, Action a) { p.moves.MoveBack(0, a.duration, 1); }}, .clip = "pivot"}},
        {position_01, {.then = {{0.86f, creepBack}}, .round = 1.767f}},
        {position_02, {.then = {{0.86f, creepBack}}, .round = 1.767f}},
        {rebound_01, {.atOnce = {TurnToHoop(0.3f)}}},
        {rebound_02, {.atOnce = {TurnToHoop(0.3f)}}},

        // Shots
        {jumper, {.atOnce = {faceHoop}, .then = {{0.96f, Shoot(&Body::ShootJumper)}}}},
        {jumper_fail, {.atOnce = {faceHoop}, .then = {{0.96f, Shoot(&Body::ShootFailJumper)}}}},
        {fadeaway_l,
         {.then = {{0.1f, Bounce(0.3f)},
                   {0.63f, Bounce(0.3f)},
                   {1.13f, Ahead(0.3f)},
                   {1.33f, [](Player& p, Action) { p.character->PivotLeft(0.3f); }},
                   {1.8f, Back(0.3f)},
                   {2.1f, Shoot(&Body::ShootJumper)}}}},
        {stepback, {.atOnce = {hold}, .then = {{0.26f, hopToTarget}, {0.96f, Shoot(&Body::ShootJumper)}}}},
        {paintzone, {.atOnce = {faceHoop}, .then = {{0.46f, Shoot(&Body::ShootPaintZone)}}}},
        {hook, {.then = {{0.5f, [](Player& p, Action a) { p.character->ShootHook(a.duration); }}}}},
        {layup, {.atOnce = runUp, .then = {{0.5f, Shoot(&Body::ShootLayup)}}}},
        {layup_fail, {.atOnce = runUp, .then = {{0.5f, Shoot(&Body::ShootLayupFail)}}}},
        {layup_reverse, {.atOnce = runUp, .then = {{0.91f, Shoot(&Body::ShootLayupReverse)}}}},
        {layup_double, {.atOnce = runUp, .then = {{1, Shoot(&Body::ShootLayupDouble)}}}},
        {floater, {.atOnce = runUp, .then = {{0.73f, Shoot(&Body::ShootFloater)}}}},
        {free_throw, {.then = {{0.24f, bounceAhead}, {0.6f, bounceAhead}, {1.7f, Shoot(&Body::ShootFreeThrow)}}}},
        {contact_shoot, {.atOnce = runUp, .then = {{0.98f, Ahead(0.4f)}, {0.98f, Shoot(&Body::ShootContactShoot)}}}},
        {shoot_fake, {.atOnce = {TurnToHoop()}}},
        {midrange_higher,
         {.atOnce = {clear, stopDribble, hold}, .then = {{0.2f, Back(0.33f)}, {0.9f, Shoot(&Body::ShootJumper)}}}},
        {layup_scoop, {.atOnce = runUp, .then = {{1.5f, Shoot(&Body::ShootLayupScoopShoot)}}}},
        {up_under, {.atOnce = runUp, .then = {{1, Shoot(&Body::ShootContactShoot)}}}},
        {spin_rayup, {.atOnce = runUp, .then = {{1.05f, Shoot(&Body::SpinRayupShoot)}}}},
        {tipin_shoot, {.atOnce = {takeFromAir, TipIn(0.815f, 0.72f)}}},
        {tipin_shoot2, {.atOnce = {takeFromAir, TipIn(0.98f, 0.81f)}}},
        {tipin_shoot3, {.atOnce = {takeFromAir, TipIn(0.95f, 0.77f)}}},

        // Dunks: seconds up, on the ring and down; then how far he lands from there, and his jump's delay and height
        {dunk_twohands, {.atOnce = {Dunk(&Body::twohandDunkPosition, {0.45f, 0.4f, 0.4f, -0.3f})}}},
        {dunk_twohands_super, {.atOnce = {Dunk(&Body::twohandDunkPosition, {0.6f, 0.6f, 0.3f, -0.3f})}}},
        {dunk_twohands_hang, {.atOnce = {Dunk(&Body::twohandDunkPosition, {0.5f, 1.2f, 0.1f})}}},
        {dunk_onehand, {.atOnce = {Dunk(&Body::onehandDunkPosition, {0.5f, 0.3f, 0.3f, -0.3f, 0, 1})}}},
        {dunk_onehand_super, {.atOnce = {Dunk(&Body::onehandDunkPosition, {0.5f, 0.3f, 0.5f, -0.3f})}}},
        {dunk_onehand_hang, {.atOnce = {Dunk(&Body::onehandDunkPosition, {0.5f, 1.1f, 0.05f})}}},
        {dunk_backhands, {.atOnce = {Dunk(&Body::backhandDunkPosition, {0.5f, 0.2f, 0.4f})}}},
        {dunk_backhands_super, {.atOnce = {Dunk(&Body::backhandDunkPosition, {0.5f, 0.2f, 0.5f})}}},
        {dunk_backhands_hang, {.atOnce = {Dunk(&Body::backhandDunkPosition, {0.4f, 0.5f, 0.5f})}}},
        {dunk_windmil, {.atOnce = {Dunk(&Body::windmillDunkPosition, {0.9f, 0.5f, 0.01f, 0, 0.3f})}}},
        {dunk_windmil_super, {.atOnce = {Dunk(&Body::windmillDunkPosition, {0.9f, 0.3f, 0.01f, 0, 0.3f, 1})}}},
        {dunk_double,
         {.atOnce = {Dunk(&Body::doubleDunkPosition, {1, 0.5f, 0.3f, 0, 0, 1})}, .then = {{0.56f, holdLeft}}}},
        {dunk_spin, {.atOnce = {Dunk(&Body::onehandDunkPosition, {0.5f, 0.5f, 0.15f, -0.1f})}}},
        {dunk_spin_super, {.atOnce = {Dunk(&Body::onehandDunkPosition, {0.5f, 0.65f, 0.1f, -0.3f})}}},
        {dunk_alley_oop,
         {.atOnce = {Dunk(&Body::allyoopDunkPosition, {0.5f, 0.3f, 0.5f})},
          .then = {{0.41f - Grasp::early, reach}, {0.41f, catchBall}}}},
        {dunk_alley_oop_miss_ball, {.atOnce = {Dunk(&Body::allyoopDunkPosition, {0.5f, 0.75f, 0.5f})}}},
        {sky_dunk, {.atOnce = {Dunk(&Body::onehandDunkPosition, {0.78f, 0.3f, 0.4f})}}},
        {t_hawk_dunk, {.atOnce = {Dunk(&Body::onehandDunkPosition, {0.78f, 0.3f, 0.5f})}}},
        {twohand_dunk_hang2,
         {.atOnce = {Dunk(&Body::twohandDunkLowPosition, {0.55f, 1.5f, 0.6f})},
          .then = {{0.6f - Grasp::early, reach}, {0.6f, catchBall}}}},

        // Catching and jumping
        {get_twohands, {.atOnce = {[](Player& p, Action) { p.hands.GetTwoHands(); }}}},
        {get_twohands_jump,
         {.atOnce = {AheadToCatch(0.3f, 1)},
          .then = {{0.4f, Jump(0.5f, 1)}, {0.66f - Grasp::early, reach}, {0.66f, catchBall}}}},
        {twohands_jump, {.then = {{0.8f, Jump(0.5f, 1.5f)}}}},
        {onehand_jump, {.then = {{0.4f, Jump(0.5f, 1)}}}},
        {onehand_jump_foward, {.atOnce = {go}, .then = {{0.4f, Jump(0.5f, 1)}}}},
        {onehand_jump_move,
         {.atOnce = {AheadToCatch(0.5f, 1.5f)}, .then = {{0.5f, Jump(0.4f, 1)}}, .clip = "onehand_jump"}},
        {onehand_jump_moveforwarding,
         {.atOnce = {AheadToCatch(0.5f, 3)}, .then = {{0.5f, Jump(0.6f, 1)}}, .clip = "onehand_jump"}},

        // Passes: the action lasts as long as the ball flies
        {pass_twohands,
         {.atOnce = {faceTarget, [](Player& p, Action a) { p.hands.Pass(a.duration, *a.target); }},
          .needsTarget = true}},
        {pass_twohands_up, {.atOnce = aim, .then = {{0.4f, lob}}, .needsTarget = true}},
        {pass_onehands_up, {.atOnce = aim, .then = {{0.3f, lob}}, .needsTarget = true}},
        {pass_onehands_behind, {.atOnce = {stopDribble, hold}, .then = {{0.2f, chestPass}}, .needsTarget = true}},
        {pass_onehands_behind_left,
         {.atOnce = {stopDribble, holdLeft}, .then = {{0.2f, chestPass}}, .needsTarget = true}},
        {pass_onehands_jump,
         {.atOnce = aim, .then = {{0.23f, Jump(0.5f, 1.5f)}, {0.36f, chestPass}}, .needsTarget = true}},
        {handoff, {.atOnce = aim, .needsTarget = true}},  // its clip lets the ball go
        {pass_twohands_bound,
         {.atOnce = {faceTarget, [](Player& p, Action a) { p.hands.PassBound(a.duration, *a.target); }},
          .needsTarget = true,
          .clip = "pass_twohands"}},
        {pass_twohands_roll, {.atOnce = {[](Player& p, Action) { p.hands.PassRoll(); }}, .clip = "pass_twohands"}},
        {pass_twohands_miss, {.atOnce = {faceTarget, loosePass}, .needsTarget = true, .clip = "pass_twohands"}},
        {pass_onehands_miss, {.atOnce = {faceTarget, loosePass}, .needsTarget = true, .clip = "pass_onehands"}},
        {pass_onehands_jump_miss,
         {.atOnce = aim,
          .then = {{0.23f, Jump(0.5f, 1.5f)}, {0.36f, loosePass}},
          .needsTarget = true,
          .clip = "pass_onehands_jump"}},
        {pass_twohands_up_miss,
         {.atOnce = aim, .then = {{0.3f, loosePass}}, .needsTarget = true, .clip = "pass_twohands_up"}},
        {pass_twohands_up_fake, {.atOnce = aim, .needsTarget = true, .clip = "pass_twohands_up"}},
        {pass_twohands_fake, {.atOnce = aim, .needsTarget = true, .clip = "pass_twohands"}},
        {pass_layup_pass, {.atOnce = {Ahead(0.5f, 2), stopDribble, hold}, .then = {{0.5f, lob}}, .needsTarget = true}},

        // Ways, and standing in them
        {walk_forward, {.atOnce = {go}}},
        {walk_side_l, {.atOnce = {Aside(-1)}}},
        {walk_side_r, {.atOnce = {Aside(1)}}},
        {walk_back, {.atOnce = {goBack}}},
        {hit_01, {.then = {{0.2f, Back(0.5f)}}}},

        // With the ball; legthough_1 and dribble_postup_pushback bounce it by their clips
        {dribble_stand, {.atOnce = {hold}, .then = {{0.03f, Bounce(0.3f)}, {0.63f, Bounce(0.3f)}}, .round = 1.133f}},
        {dribble_walk_forward,
         {.atOnce = {go, hold}, .then = {{0.07f, Bounce(0.3f)}, {0.7f, Bounce(0.3f)}}, .round = 1.333f}},
        {dribble_run_forward, {.atOnce = {go, hold}, .then = {{0.1f, Bounce(0.3f)}}, .round = 0.63f}},
        {dribble_walk_back,
         {.atOnce = {goAsHeStands, hold}, .then = {{0.06f, Bounce(0.25f)}, {0.7f, Bounce(0.25f)}}, .round = 1.367f}},
        {dribble_postup_01, {.atOnce = {go, hold}}},
        {dribble_postup_02,
         {.atOnce = {go, hold}, .then = {{0.1f, Bounce(0.25f)}, {0.13f, creepBack}}, .round = 0.63f}},
        {euro_l, {.atOnce = {hold, [](Player& p, Action) { p.moves.EuroStep(-1); }}}},
        {euro_r, {.atOnce = {hold, [](Player& p, Action) { p.moves.EuroStep(1); }}}},
        {spinmove_l, {.atOnce = {[](Player& p, Action) { p.moves.SpinLeft(0.5f); }}}},
        {spinmove_r, {.atOnce = {[](Player& p, Action) { p.moves.SpinRight(0.5f); }}}},
        {crossover_l, {.atOnce = {hold, [](Player& p, Action) { p.hands.CrossOver(-1); }}}},
        {crossover_r, {.atOnce = {hold, [](Player& p, Action) { p.hands.CrossOver(1); }}}},
        {dribble_stepback,
         {.then = {{0.1f, rightToLeft}, {0.23f, Ahead(0.2f, 0.2f)}, {0.63f, leftToRight}, {0.76f, Ahead(0.2f, 0.2f)}},
          .round = 0.93f}},
        {dribble_stepback_punch, {.then = {{0.5f, Bounce(0.3f)}}}},
        {postup_pivot, {.then = {{0.1f, rightToLeft}, {0.5f, leftToRight}}, .round = 0.67f}},
        {stop_cross_over, {.atOnce = {goAsHeStands, TurnToHoop()}, .then = {{0.5f, Bounce(0.3f)}}}},

        // Falling and getting up
        {down_back, {.atOnce = {lieDown, Back(0.5f)}, .then = {{lies, Then(down_back_Up, rises)}}}},
        {down_forward, {.atOnce = {lieDown}, .then = {{0.03f, Ahead(0.5f)}, {lies, Then(down_forward_Up, rises)}}}},
        {down_forwardfar, {.atOnce = {lieDown}, .then = {{0.03f, Ahead(1)}, {1.1f, Then(down_forward_Up, rises)}}}},
        {down_side_l,
         {.atOnce = {lieDown},
          .then = {{0.16f, [](Player& p, Action) { p.moves.MoveLeft(0.5f); }}, {lies, Then(down_Side_L_Up, rises)}}}},
        {down_side_r,
         {.atOnce = {lieDown},
          .then = {{0.16f, [](Player& p, Action) { p.moves.MoveRight(0.5f); }}, {lies, Then(down_Side_R_Up, rises)}}}},
        {down_back_Up, {.atOnce = {getUp}, .then = {{rises, Then(stand, 0.5f)}}}},

        // Against others
        {Steal, {.atOnce = {[](Player& p, Action) { p.hands.Steal(); }}, .clip = passing}},
        {StealShot, {.atOnce = {[](Player& p, Action a) { p.hands.StealShot(a.target); }}, .clip = passing}},
        {PlayerActionTypes::Foul,
         {.atOnce = {[](Player& p, Action a) { p.hands.Foul(*a.target); }}, .needsTarget = true, .clip = passing}},
        {Foul_Back_Forward, {.atOnce = {Foul(down_back, down_forward)}, .needsTarget = true, .clip = passing}},
        {Foul_Forward_Back, {.atOnce = {Foul(down_forward, down_back)}, .needsTarget = true, .clip = passing}},
        {Foul_Back_Back, {.atOnce = {Foul(down_back, down_back)}, .needsTarget = true, .clip = passing}},
        {Foul_Forward_Forward, {.atOnce = {Foul(down_forward, down_forward)}, .needsTarget = true, .clip = passing}},
        {Violation, {.atOnce = {Notice(MatchView::Violation)}, .clip = none}},
        {Missed, {.atOnce = {Notice(MatchView::Missed)}, .clip = none}},
        {BackboardAndDunk,
         {.atOnce = {[](Player& p, Action a) { p.hands.BackboardAndDunk(*a.target); }},
          .needsTarget = true,
          .clip = passing}},
    };
    return table;
}

/// Actions with the same steps as another one, but with a clip of their own.
const std::map<PlayerActionTypes, PlayerActionTypes> alike = {
    {slowturn_01, stand_turn},      {slowturn_02, stand_turn},       {fadeaway_r, fadeaway_l},
    {stepback_side_l, stepback},    {stepback_side_r, stepback},     {spin_rayup_l, spin_rayup},
    {pass_onehands, pass_twohands}, {run_forward, walk_forward},     {jogging_01, walk_forward},
    {jogging_02, walk_forward},     {down_forward_Up, down_back_Up}, {down_Side_L_Up, down_back_Up},
    {down_Side_R_Up, down_back_Up}};

}  // namespace

const ActionSteps& ActionSteps::Of(PlayerActionTypes action) {
    // An action without a row, such as stand, isn't an error: it has no steps and plays a clip as
    // a row with no `clip` does.
    static const ActionSteps nothing;
    // Followed once, not as a chain, so the right-hand side of `alike` must have a row in the
    // table. It also comes first: a row for an action that `alike` names on the left would never
    // be used. The shared rows leave `clip` empty, so jogging_01 moves like walk_forward but plays
    // its own clip.
    if (auto other = alike.find(action); other != alike.end()) action = other->second;
    auto found = Table().find(action);
    return found == Table().end() ? nothing : found->second;
}
