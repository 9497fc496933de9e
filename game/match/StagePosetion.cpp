#include "game/match/StagePosetion.h"

#include <numeric>
#include <ranges>

#include "engine/core/Loop.h"
#include "engine/core/Tween.h"
#include "game/core/Chance.h"
#include "game/court_player/BallWay.h"
#include "game/court_player/Player.h"
#include "game/match/Ball.h"
#include "game/match/Court.h"
#include "game/match/IngameInfo.h"
#include "game/match/MatchView.h"
#include "game/match/PosetionManager.h"
#include "game/records/PlayerList.h"

using enum PlayerActionTypes;

namespace {

glm::quat Facing(float degrees) { return glm::angleAxis(glm::radians(degrees), glm::vec3(0, 1, 0)); }

/// How likely each attacker is to get one of the first parts: one of the three variants of his side's offence.
std::vector<int> DrawWeights(int tacticsOffenseId, size_t count) {
    const size_t variant = size_t(kuUtil::Random(0, 2));
    std::vector<int> weights;
    for (size_t n = 0; n < count; n++) {
        const auto row = TacticsPlayer::Get(tacticsOffenseId, int(n) + 1);
        weights.push_back(std::max(row ? row->RATE[variant] : 0, 1));  // at 0 he would never get a part
    }
    return weights;
}

Player* At(const std::vector<Ref<Player>>& men, int number) {
    return number >= 1 && size_t(number) <= men.size() ? men[size_t(number) - 1].Get() : nullptr;
}

}  // namespace

void StagePosetion::Init() { originalDefenseStats.clear(); }

Player* StagePosetion::GetDefender(int number) const { return At(defense, number); }

bool StagePosetion::Attacks(const Player& man) const {
    return std::ranges::count(offense, &man, &Ref<Player>::Get) > 0;
}

void StagePosetion::InitWithPosetion(const Posetion& play, bool simulate) {
    IngameInfo& match = Match();
    const bool mine = manager.IsPlayerTurn();
    PlayInfo& attacking = mine ? match.me : match.other;
    static_cast<PosetionRules&>(*this) = play;
    side = manager.dir;
    winner = nullptr;

    const std::vector<Ref<Player>> attackers = Attackers(match, mine);
    defense = mine ? match.other.players : match.me.players;
    MatchView::Get().OnAttack(mine, attackers);
    const Ref<Player> skillPlayer = attacking.skillPlayer;
    if (mine && skillPlayer && !manager.bClutchTime) {
        MatchView::Get().PlayerSkillProduction(*skillPlayer);
        if (!simulate) After(0.3f, [skillPlayer] { skillPlayer->condition.SkillFxFire(); });
    }

    if (manager.IsFreeThrow()) {
        if (manager.freeThrowCount <= 0 && play.freeThrowCount >= 2) manager.freeThrowCount = play.freeThrowCount - 1;
        if (!manager.freeThrowPlayer) manager.freeThrowPlayer = RandomPick(attackers);
        GiveParts(attackers, manager.freeThrowPlayer.Get());
        if (manager.freeThrowCount == 0) manager.freeThrowPlayer = nullptr;
    } else {
        manager.freeThrowPlayer = nullptr;
        GiveParts(attackers, skillPlayer.Get());
    }
    shotPlayer = At(offense, shotPlayerNumber);
    assistPlayer = At(offense, assist);
    reboundPlayer = At(offense, rebound);

    if (!simulate) PutOnCourt(play);
    GiveBall(match, play, simulate);

    bSuccessPoint = false;
    if (shotPlayer) {
        CheckCondition4();
        CheckCondition5();
        CheckCondition();
    }
    if (simulate && skillPlayer) bSuccessPoint = true;
}

/// In the order in which plays are made for them.
std::vector<Ref<Player>> StagePosetion::Attackers(IngameInfo& match, bool mine) const {
    const std::vector<Ref<Player>>& players = mine ? match.me.players : match.other.players;
    const std::vector<int>& option = VX::Data::Deck.option;
    if (!mine || !std::ranges::is_permutation(option, std::views::iota(0, int(players.size())))) return players;
    std::vector<Ref<Player>> ordered;
    for (int slot : option) ordered.push_back(players[size_t(slot)]);
    return ordered;
}

void StagePosetion::GiveParts(const std::vector<Ref<Player>>& attackers, const Player* first) {
    offense.clear();
    if (first) {
        offense = attackers;
        const auto place = std::ranges::find(offense, first, &Ref<Player>::Get);
        if (place != offense.end()) std::rotate(offense.begin(), place, place + 1);
        return;
    }
    std::vector<int> weights = DrawWeights(attackers.front()->playInfo->tacticsOffenseId, attackers.size());
    while (offense.size() < attackers.size()) {
        int drawn = kuUtil::Random(1, std::accumulate(weights.begin(), weights.end(), 0));
        // One draw can give several parts: to the first man whose weight reaches it, and to all behind him of whom that
        // is true as well.
        for (size_t n = 0; n < attackers.size(); n++) {
            if (drawn > weights[n]) {
                drawn -= weights[n];
            } else {
                offense.push_back(attackers[n]);
                weights[n] = 0;
            }
        }
    }
}

void StagePosetion::GiveBall(IngameInfo& match, const Posetion& play, bool simulate) {
    for (const auto* men : {&offense, &defense})
        for (const Ref<Player>& man : *men) man->ball = nullptr;
    Player* possessor = At(offense, play.ballPlayer);
    if (possessor) {
        possessor->ball = ball;
        if (!simulate) {
            possessor->hands.AttachBall();
            if (!goesOn) {
                ball->ClearTween();  // he needn't catch it first
                ball->object().SetPosition(glm::vec3(0));
            }
        }
        MatchView::Get().ShowPossessor(*possessor, shotPlayer.Get());
    }
    std::vector<Player*> others;
    for (const Ref<Player>& man : match.me.players)
        if (man != possessor) others.push_back(man.Get());
    if (others.size() >= 2) MatchView::Get().SelectTalkers(*others[0], *others[1]);
}

void StagePosetion::PutOnCourt(const Posetion& play) {
    MatchView::Get().TestUpdatePosetionText(play.name);
    began = Clock::now;
    if (posetionCamera) {
        const glm::quat down = glm::angleAxis(glm::radians(play.posetionCamera.pitch), glm::vec3(1, 0, 0));
        // The camera jumps there: if it moved, one would see an empty floor on the way.
        posetionCamera->SetPosition(Place(play.posetionCamera.position));
        posetionCamera->SetRotation(down);
    }
    if (!ball) ball = Ball::Make(&manager.object());
    if (ball && !goesOn) {
        ball->ClearTween();
        ball->object().SetWorldPosition(Place(play.ball));
        ball->Init();
    }

    // Nothing of the last possession goes on, not even for those who have just left the court.
    IngameInfo& match = Match();
    rebounders.clear();
    rebounded = 0;
    for (const PlayInfo* team : {&match.me, &match.other})
        for (const Ref<Player>& man : team->GetPlayers()) man->script.Stop();

    const auto place = [this](const std::vector<Ref<Player>>& men, const std::array<Posetion::Man, 5>& written) {
        for (size_t n = 0; n < std::min(men.size(), written.size()); n++) {
            Player& man = *men[n];
            man.object().SetActive(written[n].active);
            if (!written[n].active) continue;
            man.object().SetWorldPosition(Place(written[n].position));
            man.object().SetWorldRotation(Facing(written[n].face * float(side)));
            man.script.actionList = written[n].actionList;
            man.script.InitActions(goesOn);
        }
    };
    place(offense, play.teamLeft);
    place(defense, play.teamRight);

    manager.PlaySubPlayerAni(SubPlayerActionTypes::Sit, manager.dir);
    manager.PlayDirectorAni(SubPlayerActionTypes::Idle, manager.dir);
    if (play.judge && manager.judge) {
        manager.judge->SetActive(true);
        manager.judge->SetWorldPosition(Place(play.judge->position));
        manager.judge->SetWorldRotation(Facing(play.judge->face * float(side)));
        BringBallIntoPlay(play);
    }
}

/// The referee's part: he whistles, shows how many free throws there are, or throws the ball up between two men.
void StagePosetion::BringBallIntoPlay(const Posetion& play) {
    Animator& referee = *manager.judge->Get<CourtSubPlayer>()->ani;
    if (play.ballPlayer != PlayerNum::None)
        return referee.SetTrigger(play.freeThrowCount == 3 ? "three" : play.freeThrowCount == 2 ? "two" : "whistle");
    constexpr float leaves = 0.1f, rises = 0.8f;
    referee.Play("toss");
    const glm::vec3 hands = glm::vec3(0, 2.2f, 0) + manager.judge->Forward() * 0.8f;
    ball->object().SetWorldPosition(manager.judge->WorldPosition() + hands);
    Sequence().Wait(leaves).Then(MoveWorldTo(&ball->object(), Place(play.ball), rises)).Owner(&ball->object());
}

// ---- After a shot

namespace {

bool Lies(const Player& man) {
    const PlayerActionTypes now = man.script.curAction ? man.script.curAction->action : stand;
    return now == down_back || now == down_forward;
}

}  // namespace

void StagePosetion::EachOther(const std::function<void(Player&)>& react) const {
    IngameInfo& match = Match();
    for (const PlayInfo* team : {&match.me, &match.other}) {
        for (const Ref<Player>& man : team->players) {
            if (man == shotPlayer || Lies(*man)) continue;  // who lies there stays there
            if (std::ranges::find(rebounders, man) != rebounders.end()) continue;
            react(*man);
        }
    }
}

void StagePosetion::LookHoopAll() {
    if (manager.IsFreeThrow()) return;
    EachOther([](Player& man) {
        constexpr PlayerActionTypes waiting[] = {stand, stand_low, walk_side_l, walk_side_r};
        if (std::ranges::find(waiting, man.script.prevAction) == std::end(waiting)) return;
        man.script.CancelActions();
        man.script.Later(kuUtil::Random(0.1f, 0.5f), [&man] {
            constexpr std::array<std::pair<PlayerActionTypes, float>, 3> turns{
                {{stand_turn, 0.3f}, {slowturn_01, 0.4f}, {slowturn_02, 0.5f}}};
            const auto [turn, duration] = RandomPick(turns);
            man.script.PlayAction(turn, duration);
        });
    });
}

void StagePosetion::GoForRebound(const std::vector<LooseBall>& falls) {
    if (manager.IsFreeThrow() && manager.freeThrowCount > 0) return;
    constexpr float chest = 3.5f, highest = 6;
    for (const LooseBall& ball : falls) {
        const bool jumps = ball.place.y > chest;
        if (ball.place.y > highest || !Send(defense, jumps ? get_twohands_jump : get_twohands, ball, 0.4f)) continue;
        if (jumps) Send(offense, onehand_jump, ball, 2.1f);
        rebounded = Clock::now + ball.moment;
        return;
    }
}

bool StagePosetion::Send(const std::vector<Ref<Player>>& men, PlayerActionTypes jump, const LooseBall& ball,
                         float behind) {
    constexpr float jumps = 0.4f, hands = 4.8f, fastest = 8;  // of a usual jump
    const float runs = ball.moment - (jump == get_twohands ? Grasp::early : 0.66f);
    // He stands where the ball goes on to, and looks to the ring.
    const glm::vec3 hoop = manager.GetTargetHoop()->WorldPosition();
    const glm::vec3 out(ball.place.x - hoop.x - 0.1f * float(side), 0, ball.place.z - hoop.z);
    const glm::vec3 place = glm::vec3(ball.place.x, 0, ball.place.z) + glm::normalize(out) * behind;

    const auto away = [&](const Ref<Player>& man) {
        const bool busy = man == shotPlayer || !man->object().Active() || Lies(*man) || man->object().Position().y > 0;
        return busy ? 1e3f : glm::distance(man->object().Position(), place);
    };
    const auto next = std::ranges::min_element(men, {}, away);
    if (next == men.end() || away(*next) > fastest * runs) return false;
    Player& man = **next;
    const PlayerActionTypes pace = away(*next) > 3 * runs ? run_forward : jogging_02;
    rebounders.push_back(&man);
    man.script.CancelActions();
    man.script.PlayAction(pace, runs, ActionTarget{Place(place)});
    man.script.Surely(runs, [=, &man] {
        man.moves.LookHoop();
        man.script.PlayAction(jump, 2);
    });
    if (ball.place.y > hands)
        man.script.Surely(runs + jumps, [=, &man] { man.moves.Jump(0.5f, ball.place.y - hands); });
    return true;
}

float StagePosetion::SecondsAfterMiss() const {
    constexpr float usual = 1, seen = 0.7f;  // then the camera swings to the other basket
    return std::max(usual, float(rebounded - Clock::now) + seen);
}

float StagePosetion::SpringBack() {
    constexpr float gravity = 9.81f, bounces = 0.04f, springs = 0.75f, high = 1.2f;
    if (!ball || !shotPlayer) return 0;
    const float height = std::max(ball->object().WorldPosition().y, 0.f), speed = ball->rb->Velocity().y;
    const float falls = (speed + std::sqrt(speed * speed + 2 * gravity * height)) / gravity + bounces;
    const Object& man = shotPlayer->object();
    const glm::vec3 hands = man.WorldPosition() + man.Forward() * 0.8f + glm::vec3(0, 2, 0);
    Sequence()
        .Wait(falls)
        .Call([ball = ball] { ball->TurnOffGravity(); })
        .Then(JumpTo(&ball->object(), hands, high, 1, springs))
        .Owner(&ball->object());
    shotPlayer->script.Surely(falls + springs - Grasp::early, [man = shotPlayer] { man->moves.arms.Await(); });
    return falls + springs;
}

void StagePosetion::MoveAll() {
    EachOther([this](Player& man) {
        if (kuUtil::RandomResult_0_1(0.3f)) return;
        man.script.Later(kuUtil::Random(0.1f, 0.5f), [this, &man] {
            if (!Attacks(man)) {
                man.script.PlayAction(jogging_01, 10);
                man.moves.MoveForward(4, 5);
            } else if (std::abs(man.object().WorldPosition().z) < 7) {
                man.moves.LookOffenseDirection(0.1f);
                man.script.PlayAction(walk_back, 10);
                man.moves.MoveBack(0.2f, 5, 10);
            } else {
                man.moves.LookDefenseDirection(0.1f);
                man.script.PlayAction(jogging_01, 10);
                man.moves.MoveForward(0.2f, 3, 5);
            }
        });
    });
}

void StagePosetion::Celebrate(Player& scorer) const {
    constexpr float lands = 0.1f, looksUp = 0.25f, near = 12;
    scorer.script.Surely(lands, [&scorer, far = point == 3] {
        if (Lies(scorer)) return;
        if (!far) scorer.moves.LookDefenseDirection(0.3f);
        scorer.animator->SetTrigger(far ? "stand_up_arm" : "fist");
    });

    const auto away = [&scorer](const Ref<Player>& man) {
        const bool busy = man == &scorer || Lies(*man) || man->object().Position().y > 0;
        return busy ? near : glm::distance(man->object().Position(), scorer.object().Position());
    };
    const auto mate = std::ranges::min_element(offense, {}, away);
    if (mate == offense.end() || away(*mate) >= near) return;
    (*mate)->script.Surely(looksUp, [&scorer, &man = **mate] {
        man.script.CancelActions();
        man.moves.LookAt(scorer.object().Position(), 0.2f);
        man.animator->SetTrigger("clap");
    });
}

void StagePosetion::ShowWinners(bool mine) {
    static const std::vector<std::string> joy = {"joy1", "joy2", "joy3"}, grief = {"grief1", "grief2"};
    IngameInfo& match = Match();
    const auto fromMiddle = [](const Player& man) { return std::abs(man.object().WorldPosition().z); };
    for (PlayInfo* team : {&match.me, &match.other})
        for (const Ref<Player>& one : team->players) {
            if (Lies(*one) || one->object().Position().y > 0) continue;
            Player& man = *one;
            const bool won = (team == &match.me) == mine;
            if (won && (!winner || fromMiddle(man) < fromMiddle(*winner))) winner = &man;
            man.script.CancelActions();
            man.animator->SetTrigger(RandomPick(won ? joy : grief));
            for (int leap = 0; won && leap < 3; leap++)
                man.script.Surely(kuUtil::Random(0.1f, 0.5f) + 1.1f * float(leap),
                                  [&man] { man.moves.Jump(0.5f, 0.8f); });
        }
}
