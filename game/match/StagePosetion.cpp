#include "game/match/StagePosetion.h"

#include <numeric>
#include <ranges>

#include "engine/core/Loop.h"
#include "engine/core/Tween.h"
#include "game/core/Chance.h"
#include "game/court_player/Ball.h"
#include "game/court_player/BallWay.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/Court.h"
#include "game/match/IngameInfo.h"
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

Object* StagePosetion::GetTargetHoop() const { return manager.GetTargetHoop(); }
bool StagePosetion::IsPlayerTurn() const { return manager.IsPlayerTurn(); }
bool StagePosetion::ThrowsAgain() const { return manager.freeThrowCount > 0; }
bool StagePosetion::InClutchTime() const { return manager.bClutchTime; }
bool StagePosetion::HasCourt() const { return bool(manager.courtOfficial); }
void StagePosetion::OnFoul(Player& fouled) { manager.freeThrowPlayer = &fouled; }
void StagePosetion::OnPosetionEnd(float pause) { manager.OnPosetionEnd(pause); }

void StagePosetion::InitWithPosetion(const Posetion& play, bool simulate) {
    IngameInfo& match = Match();
    const bool mine = manager.IsPlayerTurn();
    PlayInfo& attacking = mine ? match.me : match.other;
    static_cast<PosetionRules&>(*this) = play;
    side = manager.dir;
    teams = {&match.me, &match.other};
    winner = scorer = nullptr;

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
            ball->ClearTween();  // he needn't catch it first
            ball->object().SetPosition(glm::vec3(0));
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
    if (ball) {
        ball->ClearTween();
        ball->object().SetWorldPosition(Place(play.ball));
        ball->Init();
    }

    // Nothing of the last possession goes on, not even for those who have just left the court.
    rebounders.clear();
    rebounded = 0;
    for (const PlayInfo* team : teams)
        for (const Ref<Player>& man : team->GetPlayers()) man->script.Stop();

    const auto place = [this](const std::vector<Ref<Player>>& men, const std::array<Posetion::Man, 5>& written) {
        for (size_t n = 0; n < std::min(men.size(), written.size()); n++) {
            Player& man = *men[n];
            man.object().SetActive(written[n].active);
            if (!written[n].active) continue;
            man.object().SetWorldPosition(Place(written[n].position));
            man.object().SetWorldRotation(Facing(written[n].face * float(side)));
            man.script.actionList = written[n].actionList;
            brief ? ToTheRelease(man) : man.script.InitActions();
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

/// The picture cuts to a free throw as the ball is about to leave his hands. The others are where they were going.
void StagePosetion::ToTheRelease(Player& man) {
    constexpr float aimed = 1.3f;  // seconds, in which he has also bounced the ball
    std::vector<PlayerAction>& actions = man.script.actionList;
    if (&man == shotPlayer.Get()) {
        std::erase_if(actions, [](const PlayerAction& one) { return !IsShot(one.action); });
        return man.script.InitActions(aimed);
    }
    if (!actions.empty() && actions.front().target) {
        man.object().SetWorldPosition(Player::PlaceOf(*actions.front().target));
        man.moves.FaceAtOnce(ball->object().WorldPosition());
        actions.erase(actions.begin());
    }
    man.script.InitActions();
}

namespace {

/// How long after the set-up somebody jumps for the ball.
float UntilJump(const Posetion& play) {
    for (const Posetion::Man& man : play.teamRight) {
        float begins = 0;
        for (const PlayerAction& action : man.actionList) {
            if (action.action == get_onehand_jump) return begins;
            begins += action.duration;
        }
    }
    return 0;
}

}  // namespace

/// The referee's part: he whistles, shows how many free throws there are, or throws the ball up between two men.
void StagePosetion::BringBallIntoPlay(const Posetion& play) {
    Animator& referee = *manager.judge->Get<CourtSubPlayer>()->ani;
    referee.SetEnabled(true);
    if (play.ballPlayer != PlayerNum::None)
        return referee.SetTrigger(play.freeThrowCount == 3 ? "three" : play.freeThrowCount == 2 ? "two" : "whistle");
    constexpr float leaves = 0.1f, rises = 0.8f;
    referee.Play("toss");
    referee.SetEnabled(false);  // he holds it until they are ready
    const glm::vec3 hands = glm::vec3(0, 2.2f, 0) + manager.judge->Forward() * 0.8f;
    ball->object().SetWorldPosition(manager.judge->WorldPosition() + hands);
    Sequence()
        .Wait(UntilJump(play) - leaves)
        .Call([man = Ref(&referee)] { man->SetEnabled(true); })
        .Wait(leaves)
        .Then(MoveWorldTo(&ball->object(), Place(play.ball), rises))
        .Owner(&ball->object());
}

std::optional<float> StagePosetion::FirstShot() const {
    std::optional<float> first;
    for (const Ref<Player>& man : offense) {
        float begins = 0;
        for (const PlayerAction& action : man->script.actionList) {
            if (IsShot(action.action) && begins < first.value_or(1e9f)) first = begins;
            begins += action.duration;
        }
    }
    return first;
}

// ---- After a shot

namespace {

bool Lies(const Player& man) {
    const PlayerActionTypes now = man.script.curAction ? man.script.curAction->action : stand;
    return now == down_back || now == down_forward;
}

}  // namespace

void StagePosetion::EachOther(const std::function<void(Player&)>& react) const {
    for (const PlayInfo* team : teams) {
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
    constexpr float chest = 3.5f, highest = 6, usual = 8, utmost = 30;
    for (float fastest = usual; fastest < utmost; fastest *= 1.2f)  // when nobody is near, one of them has to hurry
        for (const LooseBall& ball : falls) {
            const bool jumps = ball.place.y > chest;
            const PlayerActionTypes jump = jumps ? get_twohands_jump : get_twohands;
            if (ball.place.y > highest || !Send(defense, jump, ball, 0.4f, fastest)) continue;
            if (jumps) Send(offense, onehand_jump, ball, 2.1f, usual);
            rebounded = Clock::now + ball.moment;
            return;
        }
}

bool StagePosetion::Send(const std::vector<Ref<Player>>& men, PlayerActionTypes jump, const LooseBall& ball,
                         float behind, float fastest) {
    constexpr float jumps = 0.4f, hands = 4.8f;  // of a usual jump
    const float runs = ball.moment - (jump == get_twohands ? Grasp::early : 0.66f);
    // He stands where the ball goes on to, and looks to the ring.
    const glm::vec3 hoop = GetTargetHoop()->WorldPosition();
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
    man.script.Stop();  // he may just be about to jump at the shooter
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

void StagePosetion::MoveAll() {
    EachOther([this](Player& man) {
        if (kuUtil::RandomResult_0_1(0.3f)) return;
        man.script.Later(kuUtil::Random(0.1f, 0.5f), [this, &man] { RunBack(man); });
    });
}

void StagePosetion::RunBack(Player& man) const {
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
}

void StagePosetion::Celebrate(Player& hero) {
    constexpr float lands = 0.1f, looksUp = 0.25f, near = 12, cheered = 0.9f;
    const bool attacks = Attacks(hero), far = attacks && point == 3;
    const bool fouled = manager.curPosetion->freeThrowCount > 0;  // he goes to the line instead
    const auto thenRunBack = [=, this](Player& man) {
        if (attacks && !fouled) man.script.Surely(cheered, [this, &man] { RunBack(man); });
    };
    if (attacks) scorer = &hero;
    hero.script.Surely(lands, [=, &hero] {
        if (Lies(hero) || hero.ball) return;
        if (attacks && !far) hero.moves.LookDefenseDirection(0.3f);
        hero.animator->SetTrigger(far ? "stand_up_arm" : "fist");
        thenRunBack(hero);
    });

    const auto react = [&](const std::vector<Ref<Player>>& men, const char* clip) {
        const auto away = [&hero](const Ref<Player>& man) {
            const bool busy = man == &hero || Lies(*man) || man->object().Position().y > 0;
            return busy ? near : glm::distance(man->object().Position(), hero.object().Position());
        };
        const auto next = std::ranges::min_element(men, {}, away);
        if (next == men.end() || away(*next) >= near) return;
        (*next)->script.Surely(looksUp, [=, &hero, &man = **next] {
            if (attacks) man.script.CancelActions();  // else one of them still has to end the play
            man.moves.LookAt(hero.object().Position(), 0.2f);
            man.animator->SetTrigger(clip);
            thenRunBack(man);
        });
    };
    react(attacks ? offense : defense, "clap");
    react(attacks ? defense : offense, "grief1");
}

void StagePosetion::ShowWinners(bool mine) {
    static const std::vector<std::string> joy = {"joy1", "joy2", "joy3"};
    constexpr glm::vec3 below{19, 0, 0.5f};  // the ring
    constexpr std::array<glm::vec3, 5> winners{
        {{0, 0, 0}, {1.7f, 0, 0.8f}, {-1.6f, 0, 0.8f}, {0.8f, 0, 2.2f}, {-0.9f, 0, 2.4f}}},
        losers{{{-4.2f, 0, -1.6f}, {-4.8f, 0, 1.6f}, {-6.2f, 0, -0.2f}, {-5.6f, 0, 3.6f}, {-7.4f, 0, 2.2f}}};
    constexpr glm::vec3 off{-9, 0, 0};
    began = Clock::now;
    brief = false;
    if (manager.judge) manager.judge->SetActive(false);
    for (const PlayInfo* team : teams) {
        const bool won = team->IsUser() == mine;
        std::vector<Ref<Player>> men = team->players;
        std::ranges::stable_sort(men, std::greater(), &Player::playerPoint);
        if (won) winner = men.front();
        for (size_t n = 0; n < men.size(); n++) {
            Player& man = *men[n];
            man.script.Stop();
            man.moves.Settle();
            man.object().SetActive(true);
            man.object().SetWorldPosition(Place(below + (won ? winners : losers)[n]));
            man.animator->SetEnabled(true);
            if (!won) {
                man.script.PlayAction(walk_forward, 6, ActionTarget{below + losers[n] + off});
                continue;
            }
            man.object().SetWorldRotation(Facing(180 + kuUtil::Random(-25.f, 25.f)));
            man.animator->Play(RandomPick(joy));
            for (int leap = 0; leap < 5; leap++)
                man.script.Surely(kuUtil::Random(0.1f, 0.5f) + 1.1f * float(leap),
                                  [&man] { man.moves.Jump(0.5f, 0.8f); });
        }
    }
    MatchView::Get().ShowPossessor(*winner, nullptr);  // his name stands over him
}
