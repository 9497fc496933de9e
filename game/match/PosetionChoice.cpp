#include "game/match/PosetionChoice.h"

#include "game/core/Chance.h"
#include "game/core/GameProperty.h"
#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/PosetionPlans.h"

namespace {

// Numbers in the book; what they show is fixed.
constexpr int firstFoul = 111, lastFoul = 127, twoShots = 128, threeShots = 129;

/// Finds a possession of the book by its number, from 1.
const Posetion& Numbered(int number) { return PosetionList::Get().list.at(size_t(number) - 1); }

/// Whether the first of these points has been reached. It is then taken out of the list. What couldn't come in its
/// quarter comes early in the next one: it would keep all later ones waiting.
bool FallsDue(std::vector<PlayInfo::DuePoint>& points) {
    const std::pair now(IngameInfo::quater, IngameInfo::posetion / 2);
    if (points.empty() || now < std::pair(points.front().quater, points.front().at)) return false;
    points.erase(points.begin());
    return true;
}

/// What is left of the side's plan for this quarter.
std::vector<int>& PlanOf(PlayInfo& side) {
    const size_t quater = size_t(IngameInfo::quater) - 1;
    return quater < side.posetion.size() ? side.posetion[quater] : side.posetionOT;
}

auto FindShot(std::vector<int>& plan, int points) {
    return std::ranges::find_if(plan, [=](int number) { return IsShotFor(points, Numbered(number)); });
}

int DrawNumber(PlayInfo& side) {
    std::vector<int>& plan = PlanOf(side);
    if (!plan.empty()) return RandomSlice(plan);
    if (side.posetionTemp.empty()) side.posetionTemp = MakeQuaterList(side.tacticsOffenseId, DrawPosetionCount());
    return RandomSlice(side.posetionTemp);
}

/// How it is decided whether the play scores, and what that is worth.
auto Settles(const Posetion& play) {
    return std::tuple(play.point, play.pointType, play.condition1, play.condition2, play.condition3,
                      play.freeThrowCount, play.shotPlayerNumber, play.isSetPlay, HasOneShot(play),
                      play.UntilShot().has_value());
}

}  // namespace

int PosetionChoice::PointsNeeded() const {
    const bool ends = IngameInfo::PlaysLeft() <= 1;
    if (!ends && !IngameInfo::IsFirst()) return 0;
    const bool hurry = IngameInfo::IsFirst() && !manager.IsPlayerTurn();
    const int far = hurry && ends ? 2 : 3;  // they would rather lead than draw level before the user's last shot
    return manager.Behind() >= far && (ends || (hurry && IngameInfo::EndsSoon())) ? 3 : 2;
}

const Posetion& PosetionChoice::GetPosetion() {
    plans = Match().me;
    PlayInfo& side = manager.IsPlayerTurn() ? Match().me : Match().other;
    manager.freeThrowPlayer = nullptr;  // that man was fouled in the last possession
    manager.freeThrows = 0;
    const Posetion* test = TestPosetion();
    isTest = test;
    if (isTest) return *test;
    if (const Posetion* skill = side.GetSkillPosetion()) {
        if (!side.bAutoSkill && side.awaited != side.leader) side.awaited = nullptr;  // the user's last tap counts
        return *skill;
    }
    const Posetion* setPlay = DueSetPlay(side);
    return setPlay ? *setPlay : AtItsPace(DrawAttack(side));
}

const Posetion& PosetionChoice::NextAttack() {
    const Posetion& drawn = OnTheRun(GetPosetion());
    manager.offers.Keep(PointsNeeded());  // a two could lose the match for certain
    return FoulBefore(Fresh(manager.IsPlayerTurn() && Match().me.awaited ? WithShot(drawn) : drawn));
}

const Posetion* PosetionChoice::DueSetPlay(PlayInfo& side) {
    const bool isPromised = side.IsUser() && side.awaited;  // the asked man takes another shot
    // In the last seconds the user's side keeps its lead, and a set play would end without a shot.
    const bool keepsBall = side.IsUser() && IngameInfo::IsLast() && Match().IsTimed() && manager.Behind() < 0;
    const bool isStopped = !side.IsUser() && Huddle::Awaited() > 0;
    const bool isFree = !IngameInfo::IsFirst() && PointsNeeded() <= 2 && !isPromised && !keepsBall && !isStopped;
    if (!isFree || side.posetionSetPlay.empty() || !FallsDue(side.posetionSetPlayQuater)) return nullptr;
    side.curSetPlayIndex = RandomSlice(side.posetionSetPlay);
    return &PosetionList::Get().posetionSetPlay.at(size_t(side.curSetPlayIndex) - 1);
}

/// The figures on the user's cards don't depend on the score. What keeps the first match open is that the rivals
/// rather shoot for three while they are behind, and for two while they lead.
int PosetionChoice::RivalsShot() const {
    const int lead = Match().Lead();
    constexpr int clear = 3;
    constexpr float mixed = 0.5f;                               // until the last minute
    if (const int awaited = Huddle::Awaited()) return awaited;  // the user sees at once what his answer does
    if (!IngameInfo::IsFirst()) return 0;
    if (IngameInfo::PlaysLeft() <= 1) return 2;  // the user's last shot has to decide the match
    if (!IngameInfo::EndsSoon() && lead > -clear) return lead > clear || kuUtil::RandomResult_0_1(mixed) ? 3 : 2;
    if (std::abs(lead) >= clear) return lead > 0 ? 3 : 2;
    return RandomPick(Match().other.players)->stat().BestShot();  // each of them shoots what he is good at
}

const Posetion& PosetionChoice::DrawAttack(PlayInfo& side) {
    const int needed = PointsNeeded();
    // No foul may end an attack that the user has to be able to stop.
    const bool canStop = !side.IsUser() && (IngameInfo::IsLastMinute() || Huddle::Awaited() > 0);
    const int number = needed > 0 || canStop                         ? DrawNumber(side)  // it decides more than a foul
                       : FallsDue(side.posetionFreeThrowQuater)      ? twoShots
                       : FallsDue(side.posetionFreeThreeThrowQuater) ? threeShots
                                                                     : DrawNumber(side);
    const bool isFirst = IngameInfo::IsFirst();
    // The rivals lose their first ball, so that the man whom the user has just called soon scores. Later they lose it
    // when they are clearly ahead, and in their last attack whenever they are ahead.
    const bool begins = IngameInfo::quater == 1 && IngameInfo::posetion == 2;
    const bool isAhead = !side.IsUser() && Match().Lead() < (IngameInfo::PlaysLeft() > 1 ? -2 : 0);
    // One such gift a quarter is enough, and the last quarter keeps it for that attack.
    const bool isSaved = IngameInfo::quater >= IngameInfo::MaxQuater() && IngameInfo::PlaysLeft() > 1;
    const bool keepsBall = isFirst && !side.IsUser() && (lostBall || isSaved);
    const bool losesBall = isFirst && !keepsBall && (begins || isAhead) && Huddle::Awaited() == 0;
    const int best = side.IsUser() || needed == 3 ? 0 : RivalsShot();
    const auto fits = [=](const Posetion& play) {
        const bool shoots = play.condition1 != PosetionCondition1::None;
        if (losesBall) return !shoots && !play.UntilShot();
        if (keepsBall && !shoots) return false;
        const bool isFoul = play.freeThrowCount > 0;  // a foul would leave the user no choice in his first match
        if (canStop && isFoul) return false;
        const bool isWorthIt = best > 0 ? play.point == best : play.point >= needed;
        if (needed == 0 && best == 0) return true;
        return shoots && !((isFirst || best > 0) && isFoul) && isWorthIt;
    };
    const Posetion* play = &Numbered(number);
    if (needed == 0 && !canStop && play->freeThrowCount > 0) return *play;  // as planned, but no other play becomes one
    while (!fits(*play)) play = &RandomPick(PosetionList::Get().list);
    lostBall |= !side.IsUser() && play->condition1 == PosetionCondition1::None;
    return *play;
}

const Posetion& PosetionChoice::AtItsPace(const Posetion& drawn) const {
    constexpr int looks = 30;
    const int behind = manager.Behind();
    if (behind == 0 || !drawn.UntilShot() || !Match().IsTimed()) return drawn;
    const Posetion* best = &drawn;
    for (int look = 0; look < looks; look++) {
        const Posetion& other = RandomPick(PosetionList::Get().list);
        const bool later = other.UntilShot() > best->UntilShot();
        if (Settles(other) == Settles(drawn) && later == (behind < 0)) best = &other;
    }
    return *best;
}

const Posetion& PosetionChoice::OnTheRun(const Posetion& drawn) const {
    constexpr float afterMiss = 0.5f;
    const StagePosetion& last = manager.stagePosetion;
    const Player* holder = last.Holder();
    const bool runs = last.stopped ? bool(last.scorer) : kuUtil::RandomResult_0_1(afterMiss);  // not after a whistle
    const bool won = holder && !last.Attacks(*holder) && runs, shoots = drawn.shotPlayerNumber != PlayerNum::None;
    if (!won || !shoots || isTest || last.bSuccessPoint || Match().IsTimed()) return drawn;
    std::vector<const Posetion*> fitting;
    for (const Posetion& play : PosetionList::Get().list)
        if (play.IsBreak() && Settles(play) == Settles(drawn)) fitting.push_back(&play);
    return fitting.empty() ? drawn : *RandomPick(fitting);
}

const Posetion& PosetionChoice::Fresh(const Posetion& drawn) const {
    const auto isSeen = [this](const Posetion& play) {
        const auto looksAlike = [&](const Posetion* one) { return one && one->idea == play.idea; };
        return std::ranges::count(shown, &play) || std::any_of(shown.end() - 3, shown.end(), looksAlike);
    };
    // The pass that opens a quarter has brought the ball this far, and nobody should turn back with it.
    const auto isBehind = [](const Posetion& play) {
        constexpr float brought = 5;
        const bool opens = IngameInfo::posetion == 1 && IngameInfo::quater > 1 && play.ballPlayer != PlayerNum::None;
        return opens && play.teamLeft[size_t(play.ballPlayer) - 1].position.x < brought;
    };
    const PlayInfo& side = manager.IsPlayerTurn() ? Match().me : Match().other;
    const bool isBack = manager.stagePosetion.IsDefenceBack(*side.players.front());
    const auto isLate = [=](const Posetion& play) { return isBack && play.IsBreak(); };
    const auto suits = [&](const Posetion& play) { return !isSeen(play) && !isBehind(play) && !isLate(play); };
    if (isTest || suits(drawn) || (Match().IsTimed() && !isLate(drawn))) return drawn;
    std::vector<const Posetion*> fitting;
    for (const std::vector<int>& list : PlaysOf(side.tacticsOffenseId))
        for (int number : list) {
            const Posetion& play = Numbered(number);
            if (suits(play) && Settles(play) == Settles(drawn)) fitting.push_back(&play);
        }
    return fitting.empty() ? drawn : *RandomPick(fitting);
}

void PosetionChoice::OnShown(const Posetion& play) {
    std::ranges::rotate(shown, shown.begin() + 1);
    shown.back() = &play;
}

bool PosetionChoice::Suits(int points, const Posetion& play) const {
    return manager.IsFoul() ? manager.freeThrowCount == points : IsShotFor(points, play);
}

const Posetion& PosetionChoice::WithShot(const Posetion& play) {
    PlayInfo& me = Match().me;
    const int points = manager.offers.ShotOf(*me.players.at(size_t(me.awaited->index)));
    if (me.skillPlayer || isTest || Suits(points, play)) return play;
    if (play.isSetPlay) {
        constexpr PlayInfo::DuePoint again;  // is always due, and differs from all that are planned
        me.posetionSetPlay = plans.posetionSetPlay;
        if (plans.posetionSetPlayQuater.front() != again)
            me.posetionSetPlayQuater.insert(me.posetionSetPlayQuater.begin(), again);
        return WithShot(DrawAttack(me));
    }
    if (manager.IsFoul() || play.freeThrowCount > 1) return FoulBefore(Numbered(points == 3 ? threeShots : twoShots));
    const std::vector<Posetion>& list = PosetionList::Get().list;
    std::vector<int>& plan = PlanOf(me);
    const auto planned = FindShot(plan, points);
    const int due = int(&play - list.data()) + 1;
    if (planned != plan.end()) return AtItsPace(Numbered(std::exchange(*planned, due)));
    plan.push_back(due);
    const Posetion* other = nullptr;
    do other = &RandomPick(list);
    while (!IsShotFor(points, *other));
    return AtItsPace(*other);
}

const Posetion* PosetionChoice::TestPosetion() {
    const PosetionList& book = PosetionList::Get();
    const GameProperty* property = GameInfo::Property();
    if (!property || !property->useTest || (property->useTestFirstPosetion && tested > 0)) return nullptr;
    const bool inOrder = property->useTestPlayPosetionSequencialy && !property->useTestFirstPosetion;
    const int number = property->testPosetionFrom + tested++;
    PlayInfo& me = Match().me;
    const bool skill = !inOrder && property->testPosetion.starts_with('k');
    if (skill && manager.IsPlayerTurn()) me.skillPlayer = me.players.front(), me.bSkillActivate = true;  // as if called
    return inOrder ? &book.list.at(size_t(number - 1) % book.list.size()) : book.Find(property->testPosetion);
}

const Posetion& PosetionChoice::FoulBefore(const Posetion& throws) {
    if (throws.freeThrowCount < 2 || isTest) return throws;
    manager.freeThrowCount = throws.freeThrowCount;
    return manager.freeThrowCount == 3 ? RandomPick(PosetionList::Get().posetionFoulAtArc)
                                       : Fresh(Numbered(kuUtil::Random(firstFoul, lastFoul)));
}

const Posetion& PosetionChoice::NextFreeThrow() {
    if (!manager.IsFreeThrow()) manager.freeThrowPlayer = manager.Thrower();
    const int number = manager.freeThrowCount-- == 3 ? threeShots : twoShots;
    return manager.freeThrowCount > 0 ? Numbered(number) : PosetionList::Get().posetionFreeThrow;
}
