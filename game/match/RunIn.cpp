// How the men get from the last play to the next one: they run with the ball while the court is seen.

#include "engine/core/Loop.h"
#include "game/core/Chance.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/Court.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/StagePosetion.h"

using enum PlayerActionTypes;

namespace {
constexpr float sideLine = 13;   // before the benches
constexpr float letsGo = 0.35f;  // seconds, until the man who passes the ball runs on
}  // namespace

glm::vec3 StagePosetion::BehindLine(const glm::vec3& stands) {
    constexpr float away = 24.8f, beside = 3, most = 4;
    // On the far side the stand's arm would hide him, so he stays there only if he is there already.
    const float across = stands.z > beside ? std::min(stands.z, most) : std::clamp(stands.z, -most, -beside);
    return {std::copysign(away, stands.x), 0, across};
}

/// Returns the man with the ball, or an attacker other than its next owner who is near enough to take it.
Player* StagePosetion::FindThrower(const Posetion& play) const {
    constexpr float near = 5;
    Player* holder = Holder();
    if (holder || !runsIn) return holder;
    const auto away = [this](const Ref<Player>& man) {
        const glm::vec3 way = man->character->object().WorldPosition() - ball->object().WorldPosition();
        return glm::length(glm::vec2(way.x, way.z));
    };
    const auto next = std::ranges::min_element(offense, {}, away);
    const bool takes = next != offense.end() && away(*next) < near && *next != At(offense, play.ballPlayer);
    return takes ? next->Get() : nullptr;
}

/// The man who is to bring the ball turns back for it if he has run ahead, as far as that isn't seen: else a pass over
/// half the court would be all that one sees.
void StagePosetion::ComeForPass(const Posetion& play, const Player* holder) const {
    constexpr float near = 5.5f, step = 0.5f;
    Player* possessor = At(offense, play.ballPlayer);
    if (!ball || !possessor || possessor == holder) return;
    Object& body = possessor->character->object();
    glm::vec3 place = body.WorldPosition();
    const float goal = ball->object().WorldPosition().x;
    if (IsSeen(place) || std::abs(goal - place.x) <= near) return;
    possessor->body.Settle();  // or his feet would stay behind
    while (!IsSeen(place) && std::abs(goal - place.x) > near) {
        body.SetWorldPosition(place);
        place.x += std::copysign(step, goal - place.x);
    }
}

/// How long it takes until the man who brings the ball has it: no time when neither he nor the ball is seen.
float StagePosetion::SecondsToPass(const Posetion& play, const Player* holder, const glm::vec3& from) const {
    constexpr float quickest = 0.4f, slowest = 2.2f, fast = 12, catchesUp = 7;
    const Player* possessor = At(offense, play.ballPlayer);
    if (!ball || !possessor || possessor == holder) return 0;
    const glm::vec3 to = possessor->character->object().WorldPosition();
    if (!IsSeen(from) && !IsSeen(to)) return 0;
    // A man who comes from behind has time to catch up, or the ball would go back to him.
    const float far = glm::distance(from, to), behind = float(side) * (from.x - to.x);
    return BallHandling::aims + std::clamp(std::max(far / fast, behind / catchesUp), quickest, slowest);
}

void StagePosetion::ThrowIn(const Posetion& play, const Player* holder) {
    constexpr float fast = 6, setsOff = 0.2f, most = 1.1f;
    stepsOut = 0;
    if (!std::exchange(fromNet, false) || !holder || untilPassed == 0) return;
    const glm::vec3 stands = holder->character->object().WorldPosition();
    if (!IsSeen(stands)) return;
    line = BehindLine(stands);
    stepsOut = std::min(setsOff + glm::distance(OnFloor(stands), line) / fast, most);
    untilPassed = stepsOut + std::max(untilPassed, SecondsToPass(play, holder, line));
}

/// How long the user needs to read, to choose a man and to tap him before somebody shoots.
float StagePosetion::SecondsToDecide(const Posetion& play) const {
    constexpr float toChoose = 3.4f;
    constexpr float decides = 2.5f;  // real seconds, however fast the match runs
    constexpr float latest = 4;      // a shot that comes later, or not at all, counts as one at that time
    const bool shoots = play.shotPlayerNumber != PlayerNum::None;  // nobody should miss a shot while he reads
    const float reads = shoots ? MatchView::Get().SecondsToRead() * Clock::scale : 0;
    // The user always has time to say who stops a shot, and in the first match also who shoots, until he has done so.
    const bool isOpen = !isSkill && !manager.changed;
    const bool chooses = isOpen && (!IsPlayerTurn() || (shoots && IngameInfo::IsFirst()));
    const float shot = std::min(play.UntilShot().value_or(latest), latest);
    return std::max({reads, chooses ? toChoose : 0, isOpen ? decides * Clock::scale + settles - shot : 0});
}

/// How long the play has to wait for this man, so that he is in time for the first moment at which it needs him.
float StagePosetion::SecondsToArrive(const Player& man, const Posetion::Man& written) const {
    constexpr float fast = 7.2f, slack = 0.6f;
    glm::vec3 place = Place(written.position);  // where the man is by then
    float until = -slack;
    for (const PlayerAction& action : written.actionList) {
        const bool plays = action.action > ____SHOOT____ && action.action < ____MOVE____;
        const bool meets =
            action.action == hit_01 || action.action == hit_02;  // he runs into a defender, who has to be there
        if (plays || meets) until += slack;                      // after that he can't catch up any more
        if (plays || meets || action.action > ____DOWN____) break;
        if (action.action > ____MOVE____ && action.target) place = Player::PlaceOf(*action.target);
        until -= action.duration;
    }
    return until + glm::distance(man.character->object().WorldPosition(), place) / fast;
}

/// How long it takes until all men can be where the play needs them, and the man who brings the ball has it in his
/// hand.
float StagePosetion::SecondsToRunIn(const Posetion& play, const Player* holder) const {
    constexpr float bounce = 0.63f, inHand = 0.42f;
    float seconds = std::max(untilPassed + 0.01f, SecondsToDecide(play));
    const auto wait = [&](const std::vector<Ref<Player>>& men, const std::array<Posetion::Man, 5>& written) {
        for (size_t n = 0; n < men.size(); n++) {
            const bool brings = men[n] == At(offense, play.ballPlayer);  // a man with the ball takes no short cut
            if (!brings && !IsSeen(men[n]->character->object().WorldPosition())) continue;
            float until = SecondsToArrive(*men[n], written[n]);
            if (brings) until += untilPassed;
            if (stepsOut > 0 && men[n] == holder) until += stepsOut + letsGo;
            seconds = std::max(seconds, until);
        }
    };
    wait(offense, play.teamLeft);
    wait(defense, play.teamRight);
    const float bounced = std::fmod(seconds - untilPassed, bounce);
    if (bounced > 0.1f && bounced < inHand) seconds += inHand - bounced;
    return seconds;
}

/// The man's body comes from where it `stood`, and his part begins after so many seconds.
void StagePosetion::RunIn(Player& man, const glm::vec3& stood, const Posetion& play, const Player* holder,
                          float seconds, const Lane& lane) {
    constexpr float soonest = 0.88f;
    const Player* possessor = At(offense, play.ballPlayer);
    const glm::vec3 here = man.object().Position();
    const ActionTarget place{Place(here)};
    const float far = glm::distance(here, stood);
    // Men without the ball have a pace of their own, but nobody leaves the man who brings it alone.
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
    const float rejoices = joy.man == &man ? float(joy.until - Clock::now) : 0;
    rejoices > 0 && !plays ? man.script.GoOnIn(rejoices) : man.script.GoOn(&man == holder);
    man.body.RunFrom(stood, comes, lane, untilPassed);
    if (&man == holder && stepsOut > 0) man.body.ThrowInFrom(line, stepsOut + letsGo);
}

/// The ball comes up the middle of the court. Two attackers run near the side lines, one is far ahead and one behind
/// the ball. One defender stays in front of it, and the others are on their way back. Each man gets a lane that suits
/// where he comes from and where he goes to, so that few men cross.
StagePosetion::Lanes StagePosetion::DealLanes(const std::vector<Ref<Player>>& men,
                                              const std::array<Posetion::Man, 5>& written, const Posetion& play) const {
    constexpr Lanes attack{{{0, 0}, {2, -9.5f}, {4, 9.5f}, {8, -5.5f}, {-2, 5.5f}}},
        defence{{{4.5f, 0}, {6.5f, -9.5f}, {8.5f, 8.5f}, {11.5f, -2}, {9, 3.5f}}};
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
    while (IsSeen(place) && std::abs(place.x) < beyond) place.x -= float(side);
    fresh.object().SetWorldPosition(place);
    fresh.body.Settle();
}

void StagePosetion::GoOff() {
    for (const Ref<Player>& man : std::exchange(leaving, {})) {
        if (!runsIn || !IsSeen(man->object().Position())) continue;
        man->object().SetActive(true);
        const glm::vec3 off = Place({man->object().Position().x, 0, sideLine});
        man->script.actionList = {{jogging_02, 2, ActionTarget{off}}, {stand, 0, {}}};
        man->script.GoOn(true);
    }
}
