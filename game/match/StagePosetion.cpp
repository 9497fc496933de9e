#include "game/match/StagePosetion.h"

#include <numeric>
#include <ranges>

#include "engine/core/Loop.h"
#include "engine/core/Tween.h"
#include "engine/world/Camera.h"
#include "game/core/Chance.h"
#include "game/court_player/Ball.h"
#include "game/court_player/BallWay.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/Court.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/records/PlayerList.h"

using enum PlayerActionTypes;

namespace {

constexpr float sideLine = 13;   // before the benches
constexpr float letsGo = 0.35f;  // seconds, until whoever passes the ball runs on

/// Where somebody who stands there throws the ball in, beside the basket's stand.
glm::vec3 BehindLine(const glm::vec3& stands) {
    constexpr float away = 24.8f, beside = 1.8f;
    const float across = std::clamp(std::abs(stands.z), beside, 2 * beside);
    return {std::copysign(away, stands.x), 0, std::copysign(across, stands.z)};
}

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

/// Instead of shooting he waits for the horn.
void KeepBall(std::vector<PlayerAction>& actions) {
    constexpr float longest = 10;
    const auto shot = std::ranges::find_if(actions, IsShot, &PlayerAction::action);
    if (shot == actions.end()) return;
    actions.erase(shot, actions.end());
    actions.push_back({dribble_stand, longest, {}});
}

bool Lies(const Player& man) {
    const PlayerActionTypes now = man.script.curAction ? man.script.curAction->action : stand;
    return now > ____DOWN____ && now < ____ACTION____;  // or he is just getting up
}

Player* At(const std::vector<Ref<Player>>& men, int number) {
    return number >= 1 && size_t(number) <= men.size() ? men[size_t(number) - 1].Get() : nullptr;
}

/// Whoever has the ball runs on with it, unless the man who would bring it is the one to shoot. If he himself is that,
/// he passes it to the nearest man who isn't behind him.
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
    const Player* holder = ball ? BallHandling::HolderOf(*ball) : nullptr;
    const bool wins = holder && !Attacks(*holder), begins = IngameInfo::posetion == 0;
    manager.OnPosetionEnd(wins || begins ? atOnce : pause);  // whoever has won the ball or brings it in plays on
}

void StagePosetion::InitWithPosetion(const Posetion& play, bool simulate) {
    if (winner) ShowFaces(false);
    IngameInfo& match = Match();
    const bool mine = manager.IsPlayerTurn();
    PlayInfo& attacking = mine ? match.me : match.other;
    static_cast<PosetionRules&>(*this) = play;
    const bool attacked = std::exchange(side, manager.dir) == manager.dir;  // somebody has been called on the way
    teams = {&match.me, &match.other};
    match.me.bSuccessTactics = match.other.bSuccessTactics = false;
    winner = scorer = presser = asked = nullptr;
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
    if (const Player* has = ball ? BallHandling::HolderOf(*ball) : nullptr; has && runsIn) {
        constexpr float baseLine = 23;  // whoever is behind it throws the ball in
        const bool plays = attacked && std::abs(has->character->object().WorldPosition().x) < baseLine;
        if (stopped || plays) RunOnWithBall(offense, play, has, side);
    }
    shotPlayer = At(offense, shotPlayerNumber);
    assistPlayer = At(offense, assist);
    reboundPlayer = At(offense, rebound);

    Player* const holder = ball ? FindThrower(play) : nullptr;
    if (!simulate) PutOnCourt(play, holder);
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

/// The others keep their order.
static void BringToFront(std::vector<Ref<Player>>& men, const Player* first) {
    const auto place = std::ranges::find(men, first, &Ref<Player>::Get);
    if (place != men.end()) std::rotate(men.begin(), place, place + 1);
}

/// They stand in the order in which plays are made for them.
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
    // Whoever is behind his share is more likely to be next: so each match shows the order, not only a hundred of them.
    PlayInfo& side = *attackers.front()->playInfo;
    std::vector<int> shares = DrawShares(side.tacticsOffenseId, attackers.size());
    for (size_t n = 0; n < shares.size(); n++) shares[n] *= Huddle::Share(*attackers[n]);
    std::vector<int> weights = shares;
    for (size_t n = 0; n < weights.size(); n++) weights[n] = std::max(weights[n] + side.owed[n] / 2, 1);
    if (!manager.IsChanged()) offense.clear();  // else the others keep their parts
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
    if (side.awaited && shotPlayerNumber != PlayerNum::None) {
        asked = side.players.at(size_t(std::exchange(side.awaited, nullptr)->index));
        std::iter_swap(std::ranges::find(offense, asked), offense.begin() + shotPlayerNumber - 1);
    }
    LeaveToThrowIn();
    const Player* shooter = At(offense, shotPlayerNumber);
    if (!shooter || manager.IsFoul()) return;  // he will only throw
    const int sum = std::accumulate(shares.begin(), shares.end(), 0);
    for (size_t n = 0; n < shares.size(); n++) side.owed[n] += shares[n] - (attackers[n] == shooter ? sum : 0);
}

void StagePosetion::LeaveToThrowIn() {
    if (!fromNet || !runsIn || !ball || ballPlayer == PlayerNum::None) return;
    const auto away = [this](const Ref<Player>& man) {
        return glm::distance(man->character->object().WorldPosition(), ball->object().WorldPosition());
    };
    const Player* holder = BallHandling::HolderOf(*ball);
    std::vector<Ref<Player>> near = offense;
    std::ranges::sort(near, {}, away);
    const auto brings = offense.begin() + ballPlayer - 1;
    if (*brings != (holder ? holder : near.front().Get())) return;
    const bool shoots = ballPlayer == shotPlayerNumber;
    if (shoots && (isSkill || asked)) return;  // it has to be him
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
            ball->ClearTween();  // he needn't catch it first
            ball->object().SetParent(possessor->character->rightHand.Get());
            ball->object().SetPosition(glm::vec3(0));
            const bool watched = Movement::IsSeen(possessor->character->object().WorldPosition());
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
    if (!runsIn && !stays) cut = began;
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
    // He doesn't appear out of nothing where everybody has walked to the line.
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

/// Whoever has the ball, or another attacker than its next owner who is near enough to take it.
Player* StagePosetion::FindThrower(const Posetion& play) const {
    constexpr float near = 5;
    Player* holder = BallHandling::HolderOf(*ball);
    if (holder || !runsIn) return holder;
    const auto away = [this](const Ref<Player>& man) {
        const glm::vec3 way = man->character->object().WorldPosition() - ball->object().WorldPosition();
        return glm::length(glm::vec2(way.x, way.z));
    };
    const auto next = std::ranges::min_element(offense, {}, away);
    const bool takes = next != offense.end() && away(*next) < near && *next != At(offense, play.ballPlayer);
    return takes ? next->Get() : nullptr;
}

/// Who is to bring the ball and has run ahead turns back for it, as far as that isn't seen: a pass over half the court
/// would be all that one sees.
void StagePosetion::ComeForPass(const Posetion& play, const Player* holder) const {
    constexpr float near = 5.5f, step = 0.5f;
    Player* possessor = At(offense, play.ballPlayer);
    if (!ball || !possessor || possessor == holder) return;
    Object& body = possessor->character->object();
    glm::vec3 place = body.WorldPosition();
    const float goal = ball->object().WorldPosition().x;
    if (Movement::IsSeen(place) || std::abs(goal - place.x) <= near) return;
    possessor->moves.Settle();  // or his feet would stay behind
    while (!Movement::IsSeen(place) && std::abs(goal - place.x) > near) {
        body.SetWorldPosition(place);
        place.x += std::copysign(step, goal - place.x);
    }
}

/// Until the man who brings the ball has it: at once when nobody sees him or the ball.
float StagePosetion::SecondsToPass(const Posetion& play, const Player* holder, const glm::vec3& from) const {
    constexpr float quickest = 0.4f, slowest = 2.2f, fast = 12;
    const Player* possessor = At(offense, play.ballPlayer);
    if (!ball || !possessor || possessor == holder) return 0;
    const glm::vec3 to = possessor->character->object().WorldPosition();
    if (!Movement::IsSeen(from) && !Movement::IsSeen(to)) return 0;
    const float far = glm::distance(from, to);
    return BallHandling::aims + std::clamp(far / fast, quickest, slowest);
}

void StagePosetion::ThrowIn(const Posetion& play, const Player* holder) {
    constexpr float fast = 6, setsOff = 0.2f, most = 1.1f;
    stepsOut = 0;
    if (!std::exchange(fromNet, false) || !holder || untilPassed == 0) return;
    const glm::vec3 stands = holder->character->object().WorldPosition();
    if (!Movement::IsSeen(stands)) return;
    line = BehindLine(stands);
    stepsOut = std::min(setsOff + glm::distance(stands * glm::vec3(1, 0, 1), line) / fast, most);
    untilPassed = stepsOut + std::max(untilPassed, SecondsToPass(play, holder, line));
}

/// Until everybody can be where he first has to do with the ball, and the man who brings it has it in his hand.
float StagePosetion::SecondsToRunIn(const Posetion& play, const Player* holder) const {
    constexpr float bounce = 0.63f, inHand = 0.42f, fast = 7.2f, slack = 0.6f, toChoose = 3.4f;
    const bool shoots = play.shotPlayerNumber != PlayerNum::None;  // which nobody should miss while he reads
    const float reads = shoots ? MatchView::Get().SecondsToRead() * Clock::scale : 0;
    // There is always time to say who stops a shot, and in the first match also who shoots, until he has done so.
    const bool chooses = !isSkill && !manager.IsChanged() && (!IsPlayerTurn() || (shoots && IngameInfo::IsFirst()));
    float seconds = std::max({untilPassed + 0.01f, reads, chooses ? toChoose : 0});
    const auto wait = [&](const std::vector<Ref<Player>>& men, const std::array<Posetion::Man, 5>& written) {
        for (size_t n = 0; n < men.size(); n++) {
            const glm::vec3 stands = men[n]->character->object().WorldPosition();
            glm::vec3 place = Place(written[n].position);  // where he is by then
            float until = -slack;
            for (const PlayerAction& action : written[n].actionList) {
                const bool plays = action.action > ____SHOOT____ && action.action < ____MOVE____;
                const bool meets = action.action == hit_01 || action.action == hit_02;  // a defender, who is there
                if (plays || meets) until += slack;  // then he can't catch up any more
                if (plays || meets || action.action > ____DOWN____) break;
                if (action.action > ____MOVE____ && action.target) place = Player::PlaceOf(*action.target);
                until -= action.duration;
            }
            until += glm::distance(stands, place) / fast;
            const bool brings = men[n] == At(offense, play.ballPlayer);  // with the ball he takes no short cut
            if (brings) until += untilPassed;
            if (stepsOut > 0 && men[n] == holder) until += stepsOut + letsGo;
            if (brings || Movement::IsSeen(stands)) seconds = std::max(seconds, until);
        }
    };
    wait(offense, play.teamLeft);
    wait(defense, play.teamRight);
    const float bounced = std::fmod(seconds - untilPassed, bounce);
    if (bounced > 0.1f && bounced < inHand) seconds += inHand - bounced;
    return seconds;
}

/// His body comes from where it `stood`, and his part begins after so many seconds.
void StagePosetion::RunIn(Player& man, const glm::vec3& stood, const Posetion& play, const Player* holder,
                          float seconds, const Lane& lane) {
    constexpr float soonest = 0.88f;
    const Player* possessor = At(offense, play.ballPlayer);
    const glm::vec3 here = man.object().Position();
    const ActionTarget place{Place(here)};
    const float far = glm::distance(here, stood);
    // Without the ball everybody has his own pace, but nobody leaves the man who brings it alone.
    const bool plays = &man == possessor || &man == holder;
    const float comes = plays ? seconds : seconds * kuUtil::Random(soonest, 1.f);
    const float pace = far / comes;
    const PlayerActionTypes runs = pace < 0.8f ? stand : pace < 3 ? walk_forward : pace < 7 ? jogging_02 : run_forward;
    std::vector<PlayerAction> way{{runs, comes, place}};
    if (seconds - comes > 0.1f) way.push_back({Attacks(man) ? stand : stand_low, seconds - comes, {}});
    if (&man == possessor && untilPassed == 0)
        way = {{dribble_run_forward, seconds, place}};
    else if (&man == possessor)
        way = {{runs, untilPassed, place}, {dribble_run_forward, seconds - untilPassed, place}};
    else if (&man == holder)
        way = {{pass_twohands_fake, letsGo, ActionTarget{{0, 0, 0}}}, {runs, seconds - letsGo - stepsOut, place}};
    if (&man == holder && stepsOut > 0) way.insert(way.begin(), {jogging_02, stepsOut, place});
    std::vector<PlayerAction>& actions = man.script.actionList;
    actions.insert(actions.begin(), way.begin(), way.end());
    man.script.GoOn(&man == holder);
    man.moves.RunFrom(stood, comes, lane, untilPassed);
    if (&man == holder && stepsOut > 0) man.moves.ThrowInFrom(line, stepsOut + letsGo);
}

/// Up the court the ball comes in the middle. Two attackers run near the side lines, one is far ahead and one behind
/// the ball. One defender stays before it, and the others are on their way back. Of all ways to deal these lanes, the
/// men get the one that suits best where they come from and where they go to, so that few of them cross.
StagePosetion::Lanes StagePosetion::DealLanes(const std::vector<Ref<Player>>& men,
                                              const std::array<Posetion::Man, 5>& written, const Posetion& play) const {
    constexpr Lanes attack{{{0, 0}, {2.5f, -8.5f}, {3.5f, 9.5f}, {7, -5}, {-1, 6}}},
        defence{{{4.5f, 0}, {5.5f, -6.5f}, {6.5f, 6.5f}, {9, -2.5f}, {10, 3}}};
    const Player* brings = At(offense, play.ballPlayer);
    if (!brings || men.size() != written.size()) return {};
    const bool attacks = Attacks(*men.front());
    const Lanes& lanes = attacks ? attack : defence;
    const float from = Place(brings->character->object().WorldPosition()).x;
    const float to = play.teamLeft[size_t(play.ballPlayer) - 1].position.x;

    std::array<std::array<float, 5>, 5> costs;  // of each man in each lane
    for (size_t man = 0; man < men.size(); man++) {
        const glm::vec3 stands = Place(men[man]->character->object().WorldPosition()), goes = written[man].position;
        for (size_t n = 0; n < lanes.size(); n++) {
            const auto& [ahead, across] = lanes[n];
            const glm::vec2 first(stands.x - from - ahead, stands.z - across),
                last(goes.x - to - ahead, goes.z - across);
            const bool wrong = attacks && (men[man] == brings) != (n == 0);
            costs[man][n] = wrong ? 1e6f : glm::dot(first, first) + glm::dot(last, last);
        }
    }
    std::array<size_t, 5> order{0, 1, 2, 3, 4}, best = order;
    const auto cost = [&](const std::array<size_t, 5>& deal) {
        float sum = 0;
        for (size_t man = 0; man < deal.size(); man++) sum += costs[man][deal[man]];
        return sum;
    };
    while (std::ranges::next_permutation(order).found)
        if (cost(order) < cost(best)) best = order;
    Lanes dealt;
    for (size_t man = 0; man < best.size(); man++) dealt[man] = lanes[best[man]];
    return dealt;
}

void StagePosetion::Exchange(Player& tired, Player& fresh) {
    if (!seen || &tired == &fresh) return;
    leaving.push_back(&tired);
    glm::vec3 place = tired.object().Position();
    place.z = sideLine;
    constexpr float beyond = 40;  // no picture reaches as far
    while (Movement::IsSeen(place) && std::abs(place.x) < beyond) place.x -= float(side);
    fresh.object().SetWorldPosition(place);
    fresh.moves.Settle();
}

void StagePosetion::GoOff() {
    for (const Ref<Player>& man : std::exchange(leaving, {})) {
        if (!runsIn || !Movement::IsSeen(man->object().Position())) continue;
        man->object().SetActive(true);
        const glm::vec3 off = Place({man->object().Position().x, 0, sideLine});
        man->script.actionList = {{jogging_02, 2, ActionTarget{off}}, {stand, 0, {}}};
        man->script.GoOn(true);
    }
}

bool StagePosetion::IsAtTheLine() const {
    return brief && (linedUp || manager.freeThrowCount + 1 < manager.freeThrows);
}

namespace {

/// Where he stands once the play has begun.
ActionTarget FirstPlace(const Posetion::Man& man) {
    const bool moves = !man.actionList.empty() && man.actionList.front().target;
    return moves ? *man.actionList.front().target : ActionTarget{man.position};
}

/// Of all ways to deal these places, the one in which they have the least to go, so that nobody crosses another's way.
/// The first ones keep theirs.
std::vector<Ref<Player>> DealPlaces(const std::vector<Ref<Player>>& men, const std::array<Posetion::Man, 5>& written,
                                    size_t keep) {
    std::vector<Ref<Player>> dealt = men;
    std::vector<size_t> order(std::min(men.size(), written.size()));
    std::iota(order.begin(), order.end(), 0);
    float least = 1e9f;
    do {
        float ways = 0;
        for (size_t n = 0; n < order.size(); n++) {
            const glm::vec3 way = Player::PlaceOf(FirstPlace(written[n])) - men[order[n]]->object().Position();
            ways += way.x * way.x + way.z * way.z;
        }
        if (ways >= least) continue;
        least = ways;
        for (size_t n = 0; n < order.size(); n++) dealt[n] = men[order[n]];
    } while (std::next_permutation(order.begin() + std::ptrdiff_t(keep), order.end()));
    return dealt;
}

}  // namespace

float StagePosetion::LineUp(const Posetion& throws, Player& thrower) {
    constexpr float getsUp = 1, cheers = 0.8f, lands = 0.3f;       // before they set off
    constexpr float slow = 3, fast = 4.5f, near = 4, step = 0.5f;  // how they go, and those who are near
    constexpr float longest = 3.2f, passes = 0.9f;
    linedUp = true;
    AimCamera(throws, true);
    std::vector<Ref<Player>> attackers = Attackers(Match(), manager.IsPlayerTurn());
    BringToFront(attackers, &thrower);
    const glm::vec3 line = Place(throws.teamLeft.front().position), hoop = GetTargetHoop()->WorldPosition();
    const float caught = std::max(float(rebounded - Clock::now), 0.f) + lands;
    float seconds = rebounders.empty() ? 0 : caught + passes;
    const auto go = [&](const std::vector<Ref<Player>>& men, const std::array<Posetion::Man, 5>& written) {
        for (size_t n = 0; n < std::min(men.size(), written.size()); n++) {
            Player& man = *men[n];
            const ActionTarget goal = FirstPlace(written[n]);
            const glm::vec3 place = Player::PlaceOf(goal);
            const bool lies = Lies(man), catches = std::ranges::count(rebounders, &man) > 0;
            const float begins = lies ? getsUp : catches ? caught : kuUtil::Random(0.1f, 0.4f) + (scorer ? cheers : 0);
            // Who has been left behind on a break comes from where the picture ends.
            glm::vec3 stands = man.object().Position() * glm::vec3(1, 0, 1);
            const float reach = fast * (longest - begins);
            if (!Movement::IsSeen(stands) && glm::distance(stands, place) > reach) {
                while (!Movement::IsSeen(stands) && glm::distance(stands, place) > reach)
                    stands += glm::normalize(place - stands) * step;
                man.object().SetWorldPosition(stands);
                man.moves.Settle();
            }
            const float far = glm::distance(stands, place), pace = far < near ? slow : fast;
            const float walks = std::min(std::max(far / pace, 0.3f), longest - begins);
            man.script.Surely(begins, [=, &man] {
                man.script.CancelActions();
                man.script.PlayAction(pace == slow ? walk_forward : jogging_02, walks, goal);
            });
            man.script.Surely(begins + walks, [=, &man, throws = &man == &thrower] {
                man.script.PlayAction(stand, 0.5f);
                man.moves.LookAt(throws ? hoop : line);
            });
            seconds = std::max(seconds, begins + walks);
        }
    };
    atLine = {DealPlaces(attackers, throws.teamLeft, 1), DealPlaces(defense, throws.teamRight, 0)};
    go(atLine[0], throws.teamLeft);
    go(atLine[1], throws.teamRight);
    thrower.script.Surely(seconds - passes, [=, this, &thrower] { PassToTheLine(thrower, passes); });
    return seconds;
}

std::optional<glm::vec3> StagePosetion::LineAhead() const {
    if (!linedUp || manager.IsFreeThrow()) return {};
    return Place(PosetionList::Get().posetionFreeThrow.teamLeft.front().position);
}

void StagePosetion::PassToTheLine(Player& thrower, float seconds) const {
    Player* holder = BallHandling::HolderOf(*ball);
    if (holder == &thrower) return;
    if (!holder) {
        const auto away = [&](const Ref<Player>& man) {
            const bool can = man != &thrower && !Lies(*man);
            return can ? glm::distance(man->object().Position(), ball->object().WorldPosition()) : 1e3f;
        };
        holder = std::ranges::min_element(defense, {}, away)->Get();
    }
    holder->ball = nullptr;
    thrower.ball = ball;
    thrower.hands.RunOntoPass(holder, seconds);
    thrower.moves.arms.Await(seconds);
    holder->script.PlayAction(pass_twohands_fake, seconds, ActionTarget{Place(thrower.object().Position())});
}

void StagePosetion::PassToNearest(const Player& holder, float seconds) const {
    const auto away = [&](const Ref<Player>& man) {
        return Lies(*man) ? 1e3f : glm::distance(man->object().Position(), holder.object().Position());
    };
    PassToTheLine(**std::ranges::min_element(defense, {}, away), seconds);
}

void StagePosetion::PassBack(float seconds) const {
    shotPlayer->ball = ball;
    shotPlayer->hands.RunOntoPass(nullptr, seconds);
    shotPlayer->moves.arms.Await(seconds);
}

/// A free throw is seen from when the ball is about to leave his hands. The others are where they were going.
void StagePosetion::ToTheRelease(Player& man) {
    // Seconds, in which he has also bounced the ball. After the first throw one knows who stands there.
    const bool first = manager.freeThrowCount + 1 >= manager.freeThrows;
    const float aimed = !first ? 1.5f : linedUp ? 1.1f : 1.3f;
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
    IsAtTheLine() ? man.script.GoOn() : man.script.InitActions();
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
    if (!ani) return;  // he is dressed when the court is seen for the first time
    Animator& referee = *ani;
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

float StagePosetion::UntilShot() const {
    constexpr float withoutShot = 5;
    const std::optional<Shot> shot = FirstShot();
    return float(began - Clock::now) + (shot ? shot->begins : withoutShot);
}

bool StagePosetion::IsShooting() const {
    if (manager.IsPosetionEnded() || stopped) return false;
    const std::optional<Shot> shot = FirstShot();
    return outcome == Outcome::InAir || (shot && began + shot->begins < Clock::now);
}

bool StagePosetion::CanChange() const {
    constexpr float ahead = 1;
    const std::optional<Shot> shot = FirstShot();
    const Player* holder = BallHandling::HolderOf(*ball);
    return !stopped && (!holder || Attacks(*holder)) && (!shot || began + shot->begins > Clock::now + ahead);
}

// ---- After a shot

/// He holds his place under the ring, with his arms up and his eyes on the ball.
static void BoxOut(Player& man) {
    constexpr float longest = 3;
    man.script.PlayAction(kuUtil::RandomResult_0_1(0.5f) ? rebound_01 : rebound_02, longest);
}

void StagePosetion::EachOther(const std::function<void(Player&)>& react) const {
    for (const PlayInfo* team : teams) {
        for (const Ref<Player>& man : team->players) {
            if (man == shotPlayer || Lies(*man)) continue;  // who lies there stays there
            if (std::ranges::find(rebounders, man) != rebounders.end()) continue;
            react(*man);
        }
    }
}

/// Whoever waits looks up. Those near the ring go toward it and get ready to jump, since the ball may come off.
void StagePosetion::LookHoopAll() {
    if (manager.IsFreeThrow() || manager.IsPosetionEnded()) return;  // by then they run back
    const glm::vec3 ring = GetTargetHoop()->WorldPosition() * glm::vec3(1, 0, 1);
    EachOther([&](Player& man) {
        constexpr PlayerActionTypes waiting[] = {stand, stand_low, walk_side_l, walk_side_r};
        if (std::ranges::find(waiting, man.script.prevAction) == std::end(waiting)) return;
        man.script.CancelActions();
        man.script.Later(kuUtil::Random(0.1f, 0.5f), [&man, ring] {
            constexpr float below = 3.6f, near = 13, most = 3, fast = 3.5f, fights = 8;
            const glm::vec3 stands = man.object().Position() * glm::vec3(1, 0, 1);
            const float away = glm::distance(stands, ring), step = std::min(away - below, most);
            const auto waits = [&man, near = away - std::max(step, 0.f) < fights] {
                near ? BoxOut(man) : man.script.PlayAction(stand_turn, 0.3f);
            };
            if (away < near && step > 0.5f) {
                const glm::vec3 goal = stands + (ring - stands) * (step / away);
                man.script.PlayAction(walk_forward, step / fast, ActionTarget{CourtPlay::Get().Place(goal)});
                return man.script.Later(step / fast, waits);
            }
            if (away < fights) return waits();
            constexpr std::array<std::pair<PlayerActionTypes, float>, 3> turns{
                {{stand_turn, 0.3f}, {slowturn_01, 0.4f}, {slowturn_02, 0.5f}}};
            const auto [turn, duration] = RandomPick(turns);
            man.script.PlayAction(turn, duration);
        });
    });
}

void StagePosetion::GoForRebound(const std::vector<LooseBall>& falls) {
    if (manager.freeThrowCount > 0 && !manager.IsFoul()) return;
    constexpr float chest = 3.5f, highest = 6, usual = 8, utmost = 30;
    for (float fastest = usual; fastest < utmost; fastest *= 1.2f)  // when nobody is near, one of them has to hurry
        for (const LooseBall& ball : falls) {
            const bool jumps = ball.place.y > chest;
            const PlayerActionTypes jump = jumps ? get_twohands_jump : get_twohands;
            if (ball.place.y > highest || !Send(defense, jump, ball, 0.4f, fastest)) continue;
            if (jumps) {
                constexpr float behind = 0.3f, beside = 1.9f;
                Send(offense, onehand_jump, ball, 2.1f, usual);
                std::vector<Ref<Player>> others = offense;
                others.insert(others.end(), defense.begin(), defense.end());
                std::erase_if(others, [&](const Ref<Player>& man) { return std::ranges::count(rebounders, man) > 0; });
                Send(others, onehand_jump, ball, behind, usual, beside);
            }
            rebounded = Clock::now + ball.moment;
            if (!bSuccessPoint && !manager.IsFoul()) LeaveRoom(ball.place);
            return;
        }
}

void StagePosetion::LeaveRoom(const glm::vec3& falls) const {
    constexpr float room = 4.2f, near = 9, farthest = 5, deep = 0.7f, fast = 5.5f, soonest = 0.35f;
    constexpr PlayerActionTypes jumps[] = {onehand_jump, onehand_jump_foward, twohands_jump};
    const auto apart = [](const glm::vec3& one, const glm::vec3& other) {
        return glm::length(glm::vec2(one.x - other.x, deep * (one.z - other.z)));  // as the picture shows it
    };
    std::vector<glm::vec3> taken{falls};
    if (shotPlayer) taken.push_back(shotPlayer->object().Position());
    std::vector<std::pair<float, Player*>> others;
    EachOther([&](Player& man) {
        const glm::vec3 stands = man.object().Position();
        const bool busy = stands.y > 0 || std::ranges::count(jumps, man.script.prevAction) > 0;
        const float away = apart(stands, falls);
        busy || away > near ? taken.push_back(stands) : others.push_back({away, &man});
    });
    std::ranges::sort(others);  // so the inner ones step out first, and the next ones make way for them
    const auto free = [&](const glm::vec3& place) {
        const bool outside = std::abs(place.x) > 22.5f || std::abs(place.z) > 12;
        float least = outside ? 0 : room;
        for (const glm::vec3& other : taken) least = std::min(least, apart(place, other));
        return least;
    };
    for (const auto& [away, man] : others) {
        const glm::vec3 stands = man->object().Position();
        glm::vec3 best = stands;
        for (float step = 1; step <= farthest && free(best) < room; step++)
            for (float way = 0; way < 6; way += 0.4f) {  // all round him
                const glm::vec3 place = stands + step * glm::vec3(std::sin(way), 0, std::cos(way));
                if (free(place) > free(best) + 0.1f) best = place;
            }
        taken.push_back(best);
        if (best == stands) continue;
        const float seconds = std::max(glm::distance(best, stands) / fast, soonest);
        man->script.CancelActions();
        man->script.PlayAction(walk_back, seconds, ActionTarget{Place(best)});
        man->script.Later(seconds, [man = man] {
            if (man->script.prevAction == walk_back) BoxOut(*man);
        });
    }
}

void StagePosetion::TipToTeammate(const Player* blocker) {
    constexpr float near = 3, fast = 8, soonest = 0.8f, latest = 1.1f, chest = 3, falls = 9.81f / 2;
    std::vector<Ref<Player>> others = defense;
    std::erase_if(others, [&](const Ref<Player>& man) { return man == blocker || Lies(*man); });
    const glm::vec3 from = ball->object().WorldPosition();
    const auto away = [&](const Ref<Player>& man) {
        const float far = glm::distance(man->object().Position(), from * glm::vec3(1, 0, 1));
        return far < near ? 2 * near - far : far;  // over the head of one who stands beside it
    };
    const Player& next = **std::ranges::min_element(others, {}, away);
    const glm::vec3 way = next.object().Position() * glm::vec3(1, 0, 1) + glm::vec3(0, chest, 0) - from;
    const float seconds = std::clamp(glm::length(way) / fast, soonest, latest);
    const glm::vec3 speed = way / seconds + glm::vec3(0, falls * seconds, 0);
    ball->rb->SetVelocity(speed);
    for (const LooseBall& one : LooseBall::Fall(from, speed))
        if (one.place.y < chest + 0.5f && Send(others, get_twohands, one, 0.4f, fast)) return;
}

void StagePosetion::TakeFromNet(float hangs) {
    constexpr float chest = 3.4f, behind = 0.3f;
    const float latest = hangs + 0.9f;  // before the next play begins
    constexpr float basketStand = 24.5f, beside = 0.9f;
    const glm::vec3 net = ball->object().WorldPosition(), speed = ball->rb->Velocity();
    std::vector<LooseBall> falls = LooseBall::Fall(net, speed);
    std::ranges::copy(LooseBall::Bounce(net, speed), std::back_inserter(falls));
    // So he stands below the board, and farther out on the viewer's side of the ball, where nothing is in his way.
    for (LooseBall& one : falls) {
        const bool far = one.place.x * float(side) > basketStand;
        one.place += far ? glm::vec3(-behind * float(side), 0, -beside) : glm::vec3(behind * float(side), 0, 0);
    }
    std::erase_if(falls, [=](const LooseBall& one) { return one.place.y > chest || one.moment > latest; });
    fromNet = true;
    GoForRebound(falls);
    const float caught = float(rebounded - Clock::now);
    if (rebounders.empty() || caught < 0 || manager.HasFoul() || manager.IsFreeThrow()) return;
    // He doesn't wait for the next play to bring it behind the line.
    constexpr float holds = 0.25f, walks = 0.8f;
    Player& man = *rebounders.back();
    man.script.Surely(caught + holds, [=, this, &man] {
        if (gathered || BallHandling::HolderOf(*ball) != &man) return;
        man.script.PlayAction(jogging_02, walks, ActionTarget{Place(BehindLine(man.object().Position()))});
    });
}

bool StagePosetion::Send(const std::vector<Ref<Player>>& men, PlayerActionTypes jump, const LooseBall& ball,
                         float behind, float fastest, float beside) {
    constexpr float jumps = 0.4f, hands = 4.8f, room = 1.6f;  // of a usual jump; for the shooter
    constexpr float turns = 0.25f, before = 0.2f;             // seconds, so that he waits for it with raised hands
    const float runs = ball.moment - (jump == get_twohands ? Grasp::early : 0.66f);
    // He stands where the ball goes on to, and looks to the ring.
    const glm::vec3 hoop = GetTargetHoop()->WorldPosition();
    const glm::vec3 out(ball.place.x - hoop.x - 0.1f * float(side), 0, ball.place.z - hoop.z);
    const glm::vec3 way = glm::normalize(out), across = glm::vec3(-way.z, 0, way.x) * std::copysign(1.f, way.x);
    glm::vec3 place = glm::vec3(ball.place.x, 0, ball.place.z) + way * behind + across * beside;
    if (shotPlayer) {  // he has to land, too; from beside him one can still reach the ball
        const glm::vec3 off = place - shotPlayer->object().Position() * glm::vec3(1, 0, 1);
        const float missing = room - glm::length(off);
        if (missing > 0 && missing < room) place += glm::normalize(off) * missing;
    }

    const auto away = [&](const Ref<Player>& man) {
        const PlayInfo& team = *man->playInfo;  // whoever shoots next can't throw the ball in to himself
        const bool shoots = fromNet && (team.awaited == man || std::ranges::count(team.skillPlayers, man) > 0);
        const bool busy =
            shoots || man == shotPlayer || !man->object().Active() || Lies(*man) || man->object().Position().y > 0;
        return busy ? 1e3f : glm::distance(man->object().Position(), place);
    };
    const auto next = std::ranges::min_element(men, {}, away);
    if (next == men.end() || away(*next) > fastest * runs) return false;
    Player& man = **next;
    const PlayerActionTypes pace = away(*next) > 3 * runs ? run_forward : jogging_02;
    rebounders.push_back(&man);
    man.script.Stop();  // he may just be about to jump at the shooter
    man.script.PlayAction(pace, runs, ActionTarget{Place(place)});
    man.script.Surely(std::max(runs - before, 0.f), [=, &man] {
        man.moves.LookHoopDelay(turns);
        if (jump == get_twohands) man.moves.arms.Await(std::min(runs, before) + Grasp::early);
    });
    man.script.Surely(runs, [=, &man] { man.script.PlayAction(jump, 2); });
    if (ball.place.y > hands)
        man.script.Surely(runs + jumps, [=, &man] { man.moves.Jump(0.5f, ball.place.y - hands); });
    return true;
}

void StagePosetion::MakeRoom(const Player& by, const Player& fouled) const {
    // They fall away from each other. Who stands on the viewer's side of them would hide them.
    constexpr float falls = 3, beside = 1.8f, before = 5, fast = 5, soonest = 0.4f;
    const glm::vec3 one = by.object().Position(), other = fouled.object().Position(), middle = (one + other) / 2.f;
    const glm::vec3 way = (other - one) * glm::vec3(1, 0, 1);
    const glm::vec3 reach = glm::length(way) > 0.01f ? glm::abs(glm::normalize(way)) * falls : glm::vec3(falls, 0, 0);
    const float left = middle.x - reach.x - beside, right = middle.x + reach.x + beside;
    const float near = middle.z - reach.z - before, far = middle.z + reach.z + beside;
    EachOther([&](Player& man) {
        const glm::vec3 stands = man.object().Position();
        const bool inTheWay = stands.x > left && stands.x < right && stands.z > near && stands.z < far;
        if (&man == &by || &man == &fouled || stands.y != 0 || !inTheWay) return;
        const std::array<glm::vec3, 4> steps{
            {{left - stands.x, 0, 0}, {right - stands.x, 0, 0}, {0, 0, near - stands.z}, {0, 0, far - stands.z}}};
        const glm::vec3 step =
            *std::ranges::min_element(steps, {}, [](const glm::vec3& by) { return glm::length(by); });
        man.script.CancelActions();
        man.script.PlayAction(walk_back, std::max(glm::length(step) / fast, soonest),
                              ActionTarget{Place(stands + step)});
    });
}

float StagePosetion::SecondsAfterMiss() const {
    constexpr float usual = 1, seen = 0.3f;  // then he passes on
    return std::max(usual, float(rebounded - Clock::now) + seen);
}

void StagePosetion::MoveAll() {
    // Below the ring they fight for the ball until somebody has it, and nobody stays there with his arms up.
    constexpr float below = 9;
    const float caught = bSuccessPoint ? 0 : std::max(float(rebounded - Clock::now), 0.f);
    const glm::vec3 ring = GetTargetHoop()->WorldPosition() * glm::vec3(1, 0, 1);
    EachOther([=, this](Player& man) {
        const bool fights = glm::distance(man.object().Position(), ring) < below;
        if (man.ball || (!fights && kuUtil::RandomResult_0_1(0.15f))) return;
        man.script.Later(kuUtil::Random(0.1f, 0.5f) + (fights ? caught : 0), [this, &man] { RunBack(man); });
    });
}

/// They fan out on their way to the other basket: nobody crosses the lane of a teammate.
float StagePosetion::WayBack(const Player& man, float z) const {
    constexpr float broad = 4.4f;
    const bool attacks = Attacks(man);
    const auto nearer = std::ranges::count_if(attacks ? offense : defense, [&](const Ref<Player>& other) {
        return other != &man && other->character->object().WorldPosition().z < z;
    });
    return broad * (float(nearer) - 2) + (attacks ? 1.1f : -1.1f);
}

void StagePosetion::RunBack(Player& man) const {
    if (gathered) return;
    constexpr float seconds = 3.2f, far = 11;  // not too far from the ball, which is still to come
    const glm::vec3 here = Place(man.object().Position());
    man.script.DropActions();
    man.script.PlayAction(jogging_02, seconds, ActionTarget{{std::max(here.x - far, -20.f), 0, WayBack(man, here.z)}});
}

void StagePosetion::StandBy() {
    if (winner || !ball) return;  // they stand at ease before their bench, or leap
    constexpr float seconds = 5, reach = 5, farthest = 18.3f, broad = 6, beyond = 2.5f, step = 1, fast = 5;
    const bool begins = !gathered;  // some of them are on their way back
    if (begins) gathered = {std::clamp(ball->object().WorldPosition().x, -farthest, farthest), 0, beyond};
    const Player* holder = BallHandling::HolderOf(*ball);
    for (const PlayInfo* team : teams)
        for (const Ref<Player>& man : team->GetPlayers()) {
            // Whoever attacks next stays near the ball.
            const glm::vec3 middle = *gathered + glm::vec3(float(Attacks(*man) ? -side : side) * reach / 2, 0, 0);
            const glm::vec3 low = middle - glm::vec3(reach / 2, 0, broad),
                            high = middle + glm::vec3(reach / 2, 0, broad);
            const glm::vec3 here = man->object().Position() * glm::vec3(1, 0, 1);
            // Whoever has the ball comes back if he is behind the base line.
            const glm::vec3 room(reach, 0, broad);
            const glm::vec3 goal =
                man == holder ? glm::clamp(here, *gathered - room, *gathered + room) : glm::clamp(here, low, high);
            const float far = glm::distance(here, goal);
            const bool runs = man->script.prevAction == jogging_02 && man->moves.RunsOn();
            const bool stands = man->script.prevAction == stand && far < step;
            if (!man->object().Active() || stands || (runs && !begins) || Lies(*man)) continue;
            man->script.CancelActions();
            far < step ? man->script.PlayAction(stand, seconds)
                       : man->script.PlayAction(jogging_02, far / fast, ActionTarget{Place(goal)});
        }
}

void StagePosetion::Celebrate(Player& hero, float hangs) {
    constexpr float lands = 0.1f, looksUp = 0.25f, near = 12, cheered = 0.9f;
    const bool attacks = Attacks(hero), far = attacks && point == 3;
    const bool fouled = manager.HasFoul();  // he goes to the line instead
    const bool fell = Lies(hero);           // then he gets up first
    const auto thenRunBack = [=, this](Player& man) {
        if (attacks && !fouled) man.script.Surely(cheered, [this, &man] { RunBack(man); });
    };
    scorer = &hero;
    const bool great = far || (attacks && IsDunk(hero.script.prevAction));
    hero.script.Surely(hangs + lands, [=, &hero] {
        if (fell || Lies(hero) || hero.ball) return;
        if (great && !fouled) hero.script.Surely(cheered, [&hero] { hero.moves.arms.Rejoice(1.5f); });
        if (attacks && !far) hero.moves.LookDefenseDirection(0.3f);
        hero.animator->SetTrigger(far ? "stand_up_arm" : "fist");
        thenRunBack(hero);
    });

    const auto react = [&](const std::vector<Ref<Player>>& men, const char* clip) {
        const auto away = [&hero, this](const Ref<Player>& man) {
            const bool busy =
                man == &hero || Lies(*man) || man->object().Position().y > 0 || std::ranges::count(rebounders, man) > 0;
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

namespace {

/// He looks to the viewer, and leaps with joy.
void Leap(Player& man, float begins) {
    static const std::vector<std::string> joy = {"joy1", "joy2", "joy3"};
    constexpr int leaps = 4;
    man.script.Surely(begins, [&man] {
        man.moves.LookAt(man.object().Position() - glm::vec3(0, 0, 5), 0.2f);
        man.animator->SetTrigger(RandomPick(joy));
    });
    for (int leap = 0; leap < leaps; leap++)
        man.script.Surely(begins + kuUtil::Random(0.f, 0.2f) + 0.75f * float(leap),
                          [&man] { man.moves.Jump(0.5f, 0.9f); });
}

}  // namespace

void StagePosetion::WalkOff(Player& man, const glm::vec3& winners) const {
    constexpr float far = 9, edge = 23, walks = 3.5f, jogs = 1.5f, behind = 3.5f, near = 6;
    const glm::vec3 stands = Place(man.object().Position() * glm::vec3(1, 0, 1)), off = stands - winners;
    const ActionTarget goal{{std::clamp(stands.x + std::copysign(far, off.x), -edge, edge), 0, stands.z}};
    man.script.CancelActions();
    man.moves.downcast = true;
    if (off.z < behind && std::abs(off.x) < near) return man.script.PlayAction(jogging_02, jogs, goal);
    man.animator->SetTrigger("hips");
    man.script.Surely(kuUtil::Random(0.6f, 1.6f), [=, &man] { man.script.PlayAction(walk_forward, walks, goal); });
}

void StagePosetion::Mob(Player& hero, float hangs) {
    constexpr float net = 0.3f, lands = 0.1f, fast = 8.5f, soonest = 0.3f;
    std::array<glm::vec3, 4> round{{{1.7f, 0, 0.6f}, {-1.7f, 0, 0.7f}, {0.9f, 0, 2.1f}, {-0.9f, 0, 2.3f}}};
    scorer = &hero;
    const glm::vec3 here = Place(hero.object().Position());
    const glm::vec3 middle(std::min(here.x - 1.5f, 16.f), 0, std::clamp(here.z - 1, -9.f, 4.f));
    // Each takes the free place that is next to him.
    size_t free = round.size();
    for (const Ref<Player>& man : offense) {
        if (man == &hero || free == 0 || Lies(*man)) continue;
        const glm::vec3 stands = Place(man->object().Position() * glm::vec3(1, 0, 1));
        const auto away = [&](const glm::vec3& place) { return glm::distance(middle + place, stands); };
        const auto next = std::min_element(round.begin(), round.begin() + free,
                                           [&](const auto& a, const auto& b) { return away(a) < away(b); });
        const ActionTarget goal{middle + *next};
        std::swap(*next, round[--free]);
        const float begins = kuUtil::Random(0.1f, 0.35f);
        const float seconds = std::max(glm::distance(goal.place, stands) / fast, soonest);
        man->script.CancelActions();
        man->script.Surely(begins, [=, &man = *man] {
            man.script.PlayAction(run_forward, seconds, goal);
            man.moves.arms.Rejoice(seconds);
        });
        Leap(*man, begins + seconds);
    }
    for (const Ref<Player>& man : defense)
        if (!Lies(*man)) WalkOff(*man, middle);

    const float seconds = std::max(glm::distance(middle, here) / fast, soonest), down = hangs + lands;
    hero.script.DropActions();
    if (!Lies(hero)) {
        hero.script.Surely(down, [=, &hero] {
            hero.script.PlayAction(run_forward, seconds, ActionTarget{middle});
            hero.moves.arms.Rejoice(seconds);
        });
        Leap(hero, down + seconds);
    }
    hero.script.Surely(std::max(net, hangs), [this, &hero] {  // first one has seen the net
        winner = &hero;
        ShowFaces(true);
        MatchView::Get().ShowPossessor(hero, nullptr);
    });
}

Player* StagePosetion::GetHero(bool mine) const {
    return manager.decides && scorer && scorer->IsUser() == mine ? scorer.Get() : nullptr;
}

void StagePosetion::ShowFaces(bool near) const {
    for (const PlayInfo* team : teams)
        for (const Ref<Player>& man : team->GetPlayers()) {
            const bool seen = near && man->object().Active() && man->playInfo == winner->playInfo;
            if (!man->character) continue;
            man->character->ShowHead(seen ? Character_Base::Near : Character_Base::Court);
            man->character->ShowBody(seen ? Character_Base::Stage : Character_Base::Court);
        }
    if (manager.court) manager.court->ShowFaces(side, near);
}

void StagePosetion::ShowBreak() {
    constexpr glm::vec3 bench{11.4f, 0, 8.6f}, come{-2.2f, 0, -2.2f};
    constexpr std::array<glm::vec3, 5> circle{
        {{0, 0, 0}, {2.5f, 0, 0.6f}, {-2.4f, 0, 0.9f}, {1.3f, 0, 2.6f}, {-1.2f, 0, 2.8f}}};
    constexpr float walks = 1.2f;
    cut = Clock::now;
    brief = false;
    side = manager.playerDir;  // each side sits beside the basket that it attacks
    if (manager.judge) manager.judge->SetActive(false);
    if (posetionCamera) posetionCamera->SetPosition(Place(manager.curPosetion->posetionCamera.position));
    for (const PlayInfo* team : teams)
        for (const Ref<Player>& man : team->GetPlayers()) {
            man->script.Stop();
            man->object().SetActive(false);
        }

    if (ball) ball->object().SetActive(false);  // whoever held it is gone

    // The same five as on the cards, where the leader is marked.
    const PlayInfo& mine = Match().me;
    const Player& named = MatchView::Get().OnBreak(*mine.GetBestScorer());
    std::vector<Ref<Player>> men = mine.players;
    std::ranges::stable_sort(men, std::greater(), [&](const Ref<Player>& man) {
        return std::tuple(man == &named, man == mine.leader, man->playerPoint);
    });
    winner = men.front();
    for (size_t n = 0; n < men.size(); n++) {
        Player& man = *men[n];
        const glm::vec3 place = bench + circle[n];
        man.object().SetActive(true);
        man.object().SetWorldPosition(Place(place + come));
        man.moves.FaceAtOnce(Place(place));
        man.moves.Settle();
        man.animator->SetEnabled(true);
        man.script.PlayAction(walk_forward, walks, ActionTarget{place});
        man.animator->Play("walk_forward");
        if (n == 0) man.script.Surely(walks, [this] { Cheer(*winner); });
    }
    ShowFaces(true);
    MatchView::Get().ShowPossessor(*winner, nullptr);
}

void StagePosetion::Cheer(Player& man) {
    if (!man.object().Active()) return;  // he has come on since
    winner = &man;
    for (const Ref<Player>& one : Match().me.GetPlayers()) {
        if (!one->object().Active()) continue;
        const glm::vec3 place = man.object().Position();
        one->moves.LookAt(one == winner ? place - glm::vec3(0, 0, 5) : place, 0.2f);
        one->animator->SetTrigger(one == winner ? "leader" : one->index % 2 ? "praise1" : "praise2");
    }
    MatchView::Get().ShowPossessor(man, nullptr);
}

void StagePosetion::ShowWinners(bool mine) {
    if (winner) return;  // they leap round him already
    constexpr glm::vec3 beforeBench{14.5f, 0, -0.5f};
    struct Way {
        glm::vec3 from, to;
        float seconds;
    };
    // He runs out toward the viewer, and the others catch up with him.
    constexpr std::array<Way, 5> winners{{{{4.2f, 0, 5}, {0, 0, 0}, 1.3f},
                                          {{8, 0, 3.5f}, {1.7f, 0, 0.6f}, 1.7f},
                                          {{-7, 0, 4}, {-1.7f, 0, 0.7f}, 1.7f},
                                          {{8, 0, 6}, {0.9f, 0, 2.1f}, 1.9f},
                                          {{-5.5f, 0, 6}, {-0.9f, 0, 2.3f}, 2}}};
    constexpr std::array<glm::vec3, 5> losers{
        {{-3.7f, 0, 7.5f}, {3.8f, 0, 8.5f}, {-5.5f, 0, 9}, {6, 0, 7.5f}, {-7.5f, 0, 6.5f}}};
    cut = Clock::now;
    brief = false;
    side = mine ? manager.playerDir : -manager.playerDir;
    if (manager.judge) manager.judge->SetActive(false);
    if (posetionCamera) posetionCamera->SetPosition(Place(manager.curPosetion->posetionCamera.position));
    // A last shot has made its scorer the hero of the evening.
    const Player* hero = GetHero(mine);
    for (const PlayInfo* team : teams)
        for (const Ref<Player>& man : team->players) man->script.Stop();
    if (ball) ball->object().SetActive(false);
    for (const PlayInfo* team : teams) {
        const bool won = team->IsUser() == mine;
        std::vector<Ref<Player>> men = team->players;
        std::ranges::stable_sort(men, std::greater(),
                                 [hero](const Ref<Player>& man) { return std::pair(man == hero, man->playerPoint); });
        if (won) winner = men.front();
        for (size_t n = 0; n < men.size(); n++) {
            Player& man = *men[n];
            const Way& way = winners[n];
            man.object().SetActive(true);
            man.object().SetWorldPosition(Place(beforeBench + (won ? way.from : losers[n])));
            man.moves.FaceAtOnce(Place(beforeBench + way.to));
            man.moves.Settle();
            man.animator->SetEnabled(true);
            if (!won) {
                man.animator->Play("hips");
                WalkOff(man, beforeBench);
                continue;
            }
            man.script.PlayAction(run_forward, way.seconds, ActionTarget{beforeBench + way.to});
            man.animator->Play("run_forward");
            man.animator->Skip(kuUtil::Random(0.f, 0.5f));
            man.moves.arms.Rejoice(way.seconds);
            Leap(man, way.seconds);
        }
    }
    ShowFaces(true);
    MatchView::Get().ShowPossessor(*winner, nullptr);  // his name stands over him
}
