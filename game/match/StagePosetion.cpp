#include "game/match/StagePosetion.h"

#include <numeric>
#include <ranges>

#include "engine/core/Loop.h"
#include "engine/core/Tween.h"
#include "engine/world/Camera.h"
#include "game/core/Chance.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/Court.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/Variation.h"
#include "game/records/PlayerList.h"

using enum PlayerActionTypes;

namespace {

glm::quat Facing(float degrees) { return glm::angleAxis(glm::radians(degrees), glm::vec3(0, 1, 0)); }

/// How many of the plays each attacker gets: one of the three variants of his side's offence.
std::vector<int> DrawShares(int tacticsOffenseId, size_t count) {
    const size_t variant = size_t(kuUtil::Random(0, 2));
    std::vector<int> shares;
    for (size_t n = 0; n < count; n++) {
        const auto row = TacticsPlayer::Get(tacticsOffenseId, int(n) + 1);
        shares.push_back(std::max(row ? row->RATE[variant] : 0, 1));  // at 0 he would never get a part
    }
    return shares;
}

/// Instead of shooting, the man waits for the horn.
void KeepBall(std::vector<PlayerAction>& actions) {
    constexpr float longest = 10;
    const auto shot = std::ranges::find_if(actions, IsShot, &PlayerAction::action);
    if (shot == actions.end()) return;
    actions.erase(shot, actions.end());
    actions.push_back({dribble_stand, longest, {}});
}

/// The man with the ball runs on with it, unless the man who should bring it is the shooter. If the man with the ball
/// is the shooter himself, he passes it to the nearest man who isn't behind him.
void RunOnWithBall(std::vector<Ref<Player>>& men, const PosetionRules& play, const Player* holder, int side) {
    const auto has = std::ranges::find(men, holder, &Ref<Player>::Get);
    const int brings = play.ballPlayer, shoots = play.shotPlayerNumber, part = int(has - men.begin()) + 1;
    if (has == men.end() || brings == PlayerNum::None || brings == shoots) return;
    const auto away = [&](const Ref<Player>& man) {
        const glm::vec3 way = man->character->object().WorldPosition() - holder->character->object().WorldPosition();
        return std::tuple(man == holder, float(side) * way.x < 0, glm::length(way));
    };
    std::iter_swap(part == shoots ? std::ranges::min_element(men, {}, away) : has, men.begin() + brings - 1);
}

}  // namespace

Player* StagePosetion::At(const std::vector<Ref<Player>>& men, int number) {
    return number >= 1 && size_t(number) <= men.size() ? men[size_t(number) - 1].Get() : nullptr;
}

void StagePosetion::Init() {
    originalDefenseStats.clear();
    run = 0;
    seen = linedUp = false;
}

Player* StagePosetion::GetDefender(int number) const { return At(defense, number); }

Object* StagePosetion::GetTargetHoop() const { return manager.GetTargetHoop(); }
bool StagePosetion::IsPlayerTurn() const { return manager.IsPlayerTurn(); }
bool StagePosetion::ThrowsAgain() const { return manager.freeThrowCount > 0; }
bool StagePosetion::IsTooLate() const { return manager.IsTooLate(); }
bool StagePosetion::InClutchTime() const { return manager.bClutchTime; }
bool StagePosetion::HasCourt() const { return bool(manager.courtOfficial); }

void StagePosetion::OnFoul(Player& by, Player& fouled) {
    manager.freeThrowPlayer = &fouled;
    MatchView::Get().ShowNotice(fouled, MatchView::Fouled, 0);
    MakeRoom(by, fouled);
}

void StagePosetion::OnPosetionEnd(float pause) {
    constexpr float atOnce = 0.1f;
    const Player* holder = Holder();
    const bool wins = holder && !Attacks(*holder), begins = IngameInfo::posetion == 0;
    manager.OnPosetionEnd(wins || begins ? atOnce
                                         : pause);  // a side that has won the ball or brings it in plays on at once
}

void StagePosetion::InitWithPosetion(const Posetion& play, bool simulate) {
    if (winner) ShowFaces(false);
    IngameInfo& match = Match();
    const bool mine = manager.IsPlayerTurn();
    PlayInfo& attacking = mine ? match.me : match.other;
    static_cast<PosetionRules&>(*this) = play;
    const bool attacked =
        std::exchange(side, manager.dir) == manager.dir;  // somebody has been called while this side was on its way
    teams = {&match.me, &match.other};
    match.me.bSuccessTactics = match.other.bSuccessTactics = false;
    winner = scorer = presser = stopper = asked = nullptr;
    duelWon = guarded = false;
    gathered.reset();
    changes.clear();

    const std::vector<Ref<Player>> attackers = Attackers(match, mine);
    defense = mine ? match.other.players : match.me.players;
    const bool chosen = attackers.front() == match.me.leader;
    firstOption =
        mine && (chosen || (!IngameInfo::IsFirst() && !attackers.front()->bSubPlayer)) ? attackers.front() : nullptr;
    const Ref<Player> skillPlayer = attacking.skillPlayer;
    isSkill = bool(skillPlayer);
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
    if (const Player* has = Holder(); has && runsIn) {
        constexpr float baseLine = 23;  // a man behind it throws the ball in
        const bool plays = attacked && std::abs(has->character->object().WorldPosition().x) < baseLine;
        if (stopped || plays) RunOnWithBall(offense, play, has, side);
    }
    shotPlayer = At(offense, shotPlayerNumber);
    assistPlayer = At(offense, assist);
    reboundPlayer = At(offense, rebound);

    Player* const holder = ball ? FindThrower(play) : nullptr;
    if (!simulate) PutOnCourt(runsIn && !manager.choice.isTest ? Vary(play, attacked) : play, holder);
    GiveBall(play, simulate, holder);
    MatchView::Get().OnAttack(mine, attackers);
    seen = !simulate;
    runsIn = stopped = false;

    bSuccessPoint = false;
    outcome = Outcome::Open;
    if (shotPlayer) {
        CheckCondition4();
        CheckCondition5();
        settled = changes.size();
        CheckCondition();
        if (!simulate) ContestInTime();
    }
    if (simulate && skillPlayer) bSuccessPoint = true;
}

/// Every other time a play happens on the other side of the court, unless its shot is seen better on one of them. Men
/// who attack already stay on theirs, and go on from where the ball is.
Posetion StagePosetion::Vary(const Posetion& play, bool attacked) const {
    if (play.judge) return play;  // he stands where the play has him
    const glm::vec3 now = ball ? Place(ball->object().WorldPosition()) : glm::vec3(0);
    const Posetion varied = AheadOf(now.x, Varied(play));
    if (HidesShotTurnedOver(play)) return varied;
    const bool isAcross =
        play.ballPlayer != PlayerNum::None && play.teamLeft[size_t(play.ballPlayer) - 1].position.z * now.z < 0;
    const Posetion turned = TurnedOver(varied);
    const bool isFar = HasFarShot(varied), isOneBetter = isFar != HasFarShot(turned);
    const bool turns = isOneBetter ? isFar : kuUtil::RandomResult_0_1(0.5f);
    return (attacked ? isAcross : turns) ? turned : varied;
}

void StagePosetion::BringToFront(std::vector<Ref<Player>>& men, const Player* first) {
    const auto place = std::ranges::find(men, first, &Ref<Player>::Get);
    if (place != men.end()) std::rotate(men.begin(), place, place + 1);
}

/// The men stand in the order in which plays are made for them.
std::vector<Ref<Player>> StagePosetion::Attackers(IngameInfo& match, bool mine) const {
    const std::vector<Ref<Player>>& players = mine ? match.me.players : match.other.players;
    const std::vector<int>& option = VX::Data::Deck.option;
    std::vector<Ref<Player>> ordered = players;
    if (mine && std::ranges::is_permutation(option, std::views::iota(0, int(players.size()))))
        std::ranges::transform(option, ordered.begin(), [&](int slot) { return players[size_t(slot)]; });
    BringToFront(ordered, mine ? match.me.leader.Get() : Huddle::Star(match.other));
    return ordered;
}

void StagePosetion::GiveParts(const std::vector<Ref<Player>>& attackers, const Player* first) {
    if (first) {
        offense = attackers;
        BringToFront(offense, first);
        return LeaveToThrowIn();
    }
    // A man who is behind his share is more likely to be next: so each match shows the order, not only a hundred of
    // them.
    PlayInfo& side = *attackers.front()->playInfo;
    std::vector<int> shares = DrawShares(side.tacticsOffenseId, attackers.size());
    // In the first match the rivals' star has a third of their shots, not half of them: the user should meet a team.
    if (IngameInfo::IsFirst() && !side.IsUser())
        for (int& share : shares) share += 12;
    for (size_t n = 0; n < shares.size(); n++) shares[n] *= Huddle::Share(*attackers[n]);
    std::vector<int> weights = shares;
    for (size_t n = 0; n < weights.size(); n++) weights[n] = std::max(weights[n] + side.owed[n] / 2, 1);
    if (!manager.changed) offense.clear();  // else the others keep their parts
    while (offense.size() < attackers.size()) {
        int drawn = kuUtil::Random(1, std::accumulate(weights.begin(), weights.end(), 0));
        // One draw can give several parts: to the first man whose weight reaches it, and to all behind him whose weight
        // does so as well.
        for (size_t n = 0; n < attackers.size(); n++) {
            if (drawn > weights[n]) {
                drawn -= weights[n];
            } else {
                offense.push_back(attackers[n]);
                weights[n] = 0;
            }
        }
    }
    const bool shoots = shotPlayerNumber != PlayerNum::None;
    if (side.awaited && shoots) asked = side.players.at(size_t(std::exchange(side.awaited, nullptr)->index));
    const Ref<Player> chosen = asked ? asked : Huddle::Leader(side);
    if (chosen && shoots) std::iter_swap(std::ranges::find(offense, chosen), offense.begin() + shotPlayerNumber - 1);
    // In the first match, in which the user hasn't chosen any order, nobody shoots without a tap where he is the worst.
    if (IngameInfo::IsFirst() && side.IsUser() && !chosen && shoots) {
        const auto odds = [this](const Ref<Player>& man) { return OddsWhenAsked(*man, point); };
        const auto [worst, best] = std::ranges::minmax_element(offense, {}, odds);
        if (worst == offense.begin() + shotPlayerNumber - 1) std::iter_swap(worst, best);
    }
    // Whoever shoots without a tap takes the kind of shot that his card offers, if the five have a man for it.
    if (side.IsUser() && !chosen && shoots) {
        const auto fits = [this](const Ref<Player>& man) { return man->stat().BestShot() == point; };
        const auto shooter = offense.begin() + shotPlayerNumber - 1, other = std::ranges::find_if(offense, fits);
        if (!fits(*shooter) && other != offense.end()) std::iter_swap(shooter, other);
    }
    LeaveToThrowIn();
    const Player* shooter = At(offense, shotPlayerNumber);
    if (!shooter || chosen || manager.IsFoul()) return;  // the fouled man will only throw
    const int sum = std::accumulate(shares.begin(), shares.end(), 0);
    for (size_t n = 0; n < shares.size(); n++) side.owed[n] += shares[n] - (attackers[n] == shooter ? sum : 0);
}

void StagePosetion::LeaveToThrowIn() {
    if (!fromNet || !runsIn || !ball || ballPlayer == PlayerNum::None) return;
    const auto away = [this](const Ref<Player>& man) {
        return glm::distance(man->character->object().WorldPosition(), ball->object().WorldPosition());
    };
    const Player* holder = Holder();
    std::vector<Ref<Player>> near = offense;
    std::ranges::sort(near, {}, away);
    const auto brings = offense.begin() + ballPlayer - 1;
    if (*brings != (holder ? holder : near.front().Get())) return;
    const bool shoots = ballPlayer == shotPlayerNumber, isChosen = Huddle::Leader(*(*brings)->playInfo) == *brings;
    if (shoots && (isSkill || asked || isChosen)) return;  // this play has to be his
    const Player* shooter = At(offense, shotPlayerNumber);
    const auto other = std::ranges::find_if(
        near, [&](const Ref<Player>& man) { return man != *brings && (shoots || man != shooter); });
    std::iter_swap(brings, std::ranges::find(offense, *other));
}

void StagePosetion::GiveBall(const Posetion& play, bool simulate, Player* holder) {
    for (const auto* men : {&offense, &defense})
        for (const Ref<Player>& man : *men) man->ball = nullptr;
    Player* possessor = At(offense, play.ballPlayer);
    if (possessor) {
        possessor->ball = ball;
        if (!simulate && untilPassed > 0) {
            possessor->hands.RunOntoPass(holder, untilPassed, stepsOut);
        } else if (!simulate) {
            possessor->hands.AttachBall();
            ball->ClearTween();  // the new owner needn't catch it first
            ball->object().SetParent(possessor->character->rightHand.Get());
            ball->object().SetPosition(glm::vec3(0));
            const bool watched = IsSeen(possessor->character->object().WorldPosition());
            if (!watched) cut = began;  // the picture has lost him and the ball
        }
        MatchView::Get().ShowPossessor(*possessor, &Rival());
    }
}

void StagePosetion::PutOnCourt(const Posetion& play, const Player* holder) {
    MatchView::Get().TestUpdatePosetionText(play.name);
    began = Clock::now;
    const bool stays = IsAtTheLine();
    if (!manager.IsFreeThrow()) linedUp = false;
    if (!runsIn && !stays) cut = began, joy = {};
    AimCamera(play, runsIn || stays);
    if (!ball) ball = Ball::Make(&manager.object());
    if (ball && !runsIn) {
        ball->object().SetActive(true);
        ball->ClearTween();
        ball->object().SetWorldPosition(Place(play.ball));
        ball->Init();
    }

    // Nothing of the last possession goes on, not even for those who have just left the court.
    rebounders.clear();
    rebounded = 0;
    for (const PlayInfo* team : teams) {
        for (const Ref<Player>& man : team->GetPlayers()) man->script.Stop();
        for (const Ref<Player>& man : team->subPlayers) man->object().SetActive(false);
    }
    GoOff();

    if (runsIn) ComeForPass(play, holder);
    untilPassed = runsIn && ball ? SecondsToPass(play, holder, ball->object().WorldPosition()) : 0;
    ThrowIn(play, holder);
    const float comes = runsIn ? SecondsToRunIn(play, holder) : 0;
    const auto place = [&](const std::vector<Ref<Player>>& men, const std::array<Posetion::Man, 5>& written) {
        const Lanes lanes = runsIn ? DealLanes(men, written, play) : Lanes();
        for (size_t n = 0; n < std::min(men.size(), written.size()); n++) {
            Player& man = *men[n];
            man.object().SetActive(written[n].active);
            if (!written[n].active) continue;
            const glm::vec3 stood = man.character->object().WorldPosition();
            man.object().SetWorldPosition(Place(written[n].position));
            man.object().SetWorldRotation(Facing(written[n].face * float(side)));
            man.script.actionList = written[n].actionList;
            if (manager.HoldsBall()) KeepBall(man.script.actionList);
            runsIn  ? RunIn(man, stood, play, holder, comes, lanes[n])
            : brief ? ToTheRelease(man)
                    : man.script.InitActions();
        }
    };
    const bool walked = linedUp && atLine[0].front() == offense.front();
    place(walked ? atLine[0] : offense, play.teamLeft);
    place(walked ? atLine[1] : defense, play.teamRight);

    manager.PlaySubPlayerAni(SubPlayerActionTypes::Sit, manager.dir);
    manager.PlayDirectorAni(SubPlayerActionTypes::Idle, manager.dir);
    // The referee doesn't appear out of nothing where everybody has walked to the line.
    const bool isThere = play.judge && manager.judge && (!stays || manager.judge->Active());
    if (manager.judge) manager.judge->SetActive(isThere);
    if (isThere) {
        manager.judge->SetWorldPosition(Place(play.judge->position));
        manager.judge->SetWorldRotation(Facing(play.judge->face * float(side)));
        BringBallIntoPlay(play);
    }
}

void StagePosetion::AimCamera(const Posetion& play, bool goes) const {
    if (!posetionCamera) return;
    const glm::quat down = glm::angleAxis(glm::radians(play.posetionCamera.pitch), glm::vec3(1, 0, 0));
    Object& eye = posetionCamera->GetBelow<Camera>()->object();
    const glm::vec3 now = eye.WorldPosition();
    posetionCamera->SetPosition(Place(play.posetionCamera.position));
    if (!goes) return posetionCamera->SetRotation(down);
    eye.SetWorldPosition(now);
    Play(TurnTo(posetionCamera.Get(), down, 1));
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
    const Ref<Animator>& ani = manager.judge->Get<CourtSubPlayer>()->ani;
    if (!ani) return;  // the referee is dressed when the court is seen for the first time
    Animator& referee = *ani;
    referee.SetEnabled(true);
    if (play.ballPlayer != PlayerNum::None)
        return referee.SetTrigger(play.freeThrowCount == 3 ? "three" : play.freeThrowCount == 2 ? "two" : "whistle");
    constexpr float leaves = 0.1f, rises = 0.8f;
    referee.Play("toss");
    referee.SetEnabled(false);  // the referee holds the ball until they are ready
    const glm::vec3 hands = glm::vec3(0, 2.2f, 0) + manager.judge->Forward() * 0.8f;
    ball->object().SetWorldPosition(manager.judge->WorldPosition() + hands);
    Sequence()
        .Wait(UntilJump(play) - leaves)
        .Call([man = Ref(&referee)] { man->SetEnabled(true); })
        .Wait(leaves)
        .Then(MoveWorldTo(&ball->object(), Place(play.ball), rises))
        .Owner(&ball->object());
}

std::optional<StagePosetion::Shot> StagePosetion::FindShot(bool last) const {
    std::optional<Shot> found;
    for (const Ref<Player>& man : offense) {
        Shot shot{0, man->object().Position(), man.Get()};
        for (const PlayerAction& action : man->script.actionList) {
            shot.kind = action.action;
            const bool counts = !found || (last ? shot.begins > found->begins : shot.begins < found->begins);
            if (IsShot(action.action) && counts) found = shot;
            if (action.action > ____MOVE____ && action.action < ____DOWN____ && action.target)
                shot.from = Player::PlaceOf(*action.target);
            shot.begins += action.duration;
        }
    }
    return found;
}

bool StagePosetion::IsRising() const {
    constexpr float before = 0.3f;
    const std::optional<Shot> shot = FirstShot();
    const bool isDue = shot && Clock::now > began + shot->begins - before;
    return isDue && !manager.IsPosetionEnded() && !stopped && !IsShooting();
}

bool StagePosetion::IsShooting() const {
    if (manager.IsPosetionEnded() || stopped) return false;
    const std::optional<Shot> shot = FirstShot();
    return outcome == Outcome::InAir || (shot && began + shot->begins < Clock::now);
}

bool StagePosetion::CanChange() const {
    const std::optional<Shot> shot = FirstShot();
    const Player* holder = Holder();
    const float ahead = manager.awaitsBall ? 0 : settles;
    return !stopped && (!holder || Attacks(*holder)) && (!shot || began + shot->begins > Clock::now + ahead);
}
