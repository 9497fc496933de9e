#include "game/match/Offers.h"

#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/PosetionPlans.h"

/// Before the first attack of a quarter and before the last shot, the cards already offer the shots of that attack.
int Offers::Attack() const { return std::max(IngameInfo::posetion, manager.asksWho ? IngameInfo::totalPosetion : 1); }

bool Offers::IsNew() {
    const int now = Attack();
    if (std::exchange(attack, now) == now) return false;
    offers = {};
    freeMen = {};
    return true;
}

void Offers::Begin() {
    if (!IsNew()) return;
    const bool attacks = manager.IsPlayerTurn() || IngameInfo::posetion == 0 || manager.asksWho;
    for (const Offer& offer : attacks ? Shots() : Stops()) {
        const auto place = size_t(offer.man->index);
        offers.at(place) = offer;
        freeMen.at(place) = true;
    }
}

bool Offers::IsFree(const Player& man) {
    Begin();
    return freeMen.at(size_t(man.index));
}

bool Offers::CanSend(const Player& man) {
    return IsFree(man) && (IngameInfo::IsLastMinute() || !man.condition.IsTired());
}

const Offers::Offer* Offers::Made(const Player& man) const {
    const Offer& offer = offers.at(size_t(man.index));
    return offer.man == &man && attack == Attack() ? &offer : nullptr;
}

const Offers::Offer& Offers::Get(const Player& man) {
    Begin();
    if (const Offer* made = Made(man)) return *made;
    return offers.at(size_t(man.index)) = Shot(man, ShotOf(man));
}

int Offers::ShotOf(const Player& man) const {
    if (const Offer* offer = Made(man)) return offer->points;
    if (NeedsThree()) return 3;
    const Posetion* play = manager.IsPosetionEnded() ? nullptr : manager.curPosetion;
    const bool isDue = play && manager.stagePosetion.shotPlayer == &man && IsShotFor(play->point, *play);
    return isDue ? play->point : man.stat().BestShot();
}

void Offers::OnTapped(const Player& man) {
    const Offer* offer = Made(man);
    tapped = offer && offer->points > 0 ? *offer : Offer();  // none while the rivals attack
}

/// Nobody else offers anything in this attack, so there is nothing to compare it with.
void Offers::Keep(int least) {
    const PlayInfo& me = Match().me;
    const bool isDue = manager.IsPlayerTurn() && me.awaited && me.awaited == tapped.man && !me.leadsOff;
    if (!isDue || tapped.points < least) return;
    IsNew();
    offers.at(size_t(me.awaited->index)) = tapped;
}

bool Offers::HasSetPlay() const { return manager.IsPlayerTurn() && manager.curPosetion->isSetPlay; }

/// At the end only a three can save the user's side, or bring more than a sure two.
bool Offers::NeedsThree() const {
    const int behind = manager.asksWho ? 2 : 3;
    return IngameInfo::PlaysLeft() <= 1 && Match().Lead() <= -behind;
}

namespace {

using Offer = Offers::Offer;
using Three = Offers::Three;

// Odds on the three cards. One of them always gives hope.
constexpr float least = 0.25f, hope = 0.45f, most = 0.7f, step = 0.05f;

/// Nobody is clearly fresher than this man.
bool IsFreshest(const Offer& offer, const Three& offers) {
    constexpr float visible = 0.1f;  // on the green bars of two cards
    return std::ranges::all_of(offers, [&](const Offer& other) {
        return other.man->condition.StaminaRatio() <= offer.man->condition.StaminaRatio() + visible;
    });
}

/// The surest comes first, and no two say the same.
void KeepApart(Three& offers) {
    std::ranges::stable_sort(offers, std::greater(), &Offer::odds);
    auto& [first, second, third] = offers;
    first.odds = std::clamp(first.odds, hope, most);
    second.odds = std::clamp(second.odds, least + step, first.odds - step);
    third.odds = std::clamp(third.odds, least, second.odds - step);
}

/// The surest card isn't best in everything: if its man is the freshest as well, a three is worth more. Whoever shoots
/// without a tap is never the least sure.
void WeighShots(Three& shots) {
    constexpr float part = 0.75f;  // of the surest two: more, and nobody would think of a two
    auto& [planned, far, near] = shots;
    const bool isFar = planned.points == 3;
    if (isFar && planned.odds < far.odds) std::swap(planned.odds, far.odds);
    Offer& two = !isFar && planned.odds > near.odds ? planned : near;
    Offer& three = isFar ? planned : far;
    two.odds = std::clamp(two.odds, hope, most);
    const float fits = StagePosetion::Told(part * two.odds);
    three.odds = IsFreshest(two, shots) ? fits : std::min(three.odds, fits);
    if (isFar)
        far.odds = std::min(far.odds, planned.odds - step);
    else
        planned.odds = std::max(planned.odds, far.odds + step);
    KeepApart(shots);
}

/// The surest stop isn't that of the freshest man, but of the most tired one.
void WeighStops(Three& stops) {
    KeepApart(stops);
    const auto strength = [](const Offer& stop) { return stop.man->condition.StaminaRatio(); };
    if (IsFreshest(stops.front(), stops))
        std::swap(stops.front().odds, std::ranges::min_element(stops, {}, strength)->odds);
}

}  // namespace

/// Beside the user's set play the others only help: none of them offers more.
Offers::Offer Offers::Shot(const Player& man, int points) const {
    constexpr float down = 0.025f;  // to the last full step
    float odds = manager.stagePosetion.Chance(man, points);
    if (HasSetPlay()) {
        const float worth = StagePosetion::SetPlayOdds(Match().me) * float(manager.curPosetion->point);
        odds = std::min(std::max(odds, least), StagePosetion::Told(worth / float(points) - down));
    }
    return {&man, points, odds};
}

/// Whoever shoots without a tap, the leader, and the freshest of the others: a shot costs strength, so they take turns.
/// One of the last two offers a three, and the other a two.
Offers::Three Offers::Shots() const {
    const PlayInfo& me = Match().me;
    const Ref<Player> due = manager.IsPosetionEnded() ? nullptr : manager.stagePosetion.shotPlayer;
    const Ref<Player> planned = me.awaited ? me.awaited : due;
    const Ref<Player> leader = Huddle::Leader(me);
    std::vector<Ref<Player>> men = me.players;
    std::ranges::sort(men, {}, [&](const Ref<Player>& man) {
        const Condition& his = man->condition;
        return std::tuple(his.SkillRatio() >= 1, man != planned, man != leader, -his.StaminaRatio());
    });
    const auto far = [](const Player& man) {
        return man.stat().Stat(PlayerStat::Stat_3Point) - man.stat().Stat(PlayerStat::Stat_PaintZoneShot);
    };
    if (far(*men[1]) < far(*men[2])) std::swap(men[1], men[2]);
    Three shots = {Shot(*men[0], ShotOf(*men[0])), Shot(*men[1], 3), Shot(*men[2], NeedsThree() ? 3 : 2)};
    if (!HasSetPlay()) WeighShots(shots);
    return shots;
}

/// The freshest men, and of those who are equally fresh the ones nearest to the shooter. The leader rather saves his
/// strength for the attack.
Offers::Three Offers::Stops() {
    const StagePosetion& stage = manager.stagePosetion;
    std::vector<Ref<Player>> men = Match().me.players;
    std::ranges::sort(men, {}, [&](const Ref<Player>& man) {
        const Condition& his = man->condition;
        const bool hasSkill = his.SkillRatio() >= 1 || !his.skillPosetions.empty();
        const float saves = man->playInfo->leader == man ? Condition::sprint : 0;
        return std::tuple(hasSkill, -int(10 * (his.StaminaRatio() - saves)), stage.HasToRun(*man));
    });
    for (const Ref<Player>& man : men) offers.at(size_t(man->index)) = {man.Get(), 0, stage.StopChance(*man)};
    const auto stop = [&](size_t place) { return offers.at(size_t(men[place]->index)); };
    Three stops = {stop(0), stop(1), stop(2)};
    if (!stage.guarded) WeighStops(stops);
    return stops;
}
