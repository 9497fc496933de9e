// What the user's cards offer in each attack: a shot, or to stop the rivals' one.

#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/PosetionPlans.h"

/// Before the first attack of a quarter and before the last shot, the cards already offer the shots of that attack.
int PosetionManager::OfferedAttack() const {
    return std::max(IngameInfo::posetion, asksWho ? IngameInfo::totalPosetion : 1);
}

const PosetionManager::Offer* PosetionManager::OfferOf(const Player& man) const {
    const Offer& offer = offers.at(size_t(man.index));
    return offer.man == &man && offer.attack == OfferedAttack() ? &offer : nullptr;
}

const PosetionManager::Offer& PosetionManager::MakeOffer(const Player& man) {
    BeginOffers();
    if (const Offer* made = OfferOf(man)) return *made;
    return offers.at(size_t(man.index)) = OfferShot(man, ShotOf(man));
}

/// A man who was tapped too late for the last attack takes the shot that his card offered then. Nobody else offers
/// anything in this attack, so there is nothing to compare it with.
void PosetionManager::KeepOffer() {
    const PlayInfo& me = Match().me;
    if (!IsPlayerTurn() || !me.awaited || me.awaited != tapped.man || me.leadsOff) return;
    tapped.attack = OfferedAttack();
    offers.at(size_t(me.awaited->index)) = tapped;
    if (std::exchange(freeIn, tapped.attack) != tapped.attack) freeMen = {};
}

/// At the end only a three can save the user's side, or bring more than a sure two.
static bool NeedsThree() {
    const int behind = Manager().asksWho ? 2 : 3;
    return PosetionManager::PlaysLeft() <= 1 && Match().Lead() <= -behind;
}

int PosetionManager::ShotOf(const Player& man) const {
    if (const Offer* offer = OfferOf(man)) return offer->points;
    if (NeedsThree()) return 3;
    const bool isDue = bPlaying && stagePosetion.shotPlayer == &man && IsShotFor(curPosetion->point, *curPosetion);
    return isDue ? curPosetion->point : man.stat().BestShot();
}

bool PosetionManager::IsFree(const Player& man) {
    BeginOffers();
    return freeMen.at(size_t(man.index));
}

bool PosetionManager::CanSend(const Player& man) { return IsFree(man) && (IsLastMinute() || !man.condition.IsTired()); }

void PosetionManager::BeginOffers() {
    if (std::exchange(freeIn, OfferedAttack()) == OfferedAttack()) return;
    freeMen = {};
    IsPlayerTurn() || IngameInfo::posetion == 0 || asksWho ? OfferShots() : OfferStops();
}

namespace {

using Offer = PosetionManager::Offer;
using Offered = std::array<Offer, 3>;

// Odds on the three cards. One of them always gives hope.
constexpr float least = 0.25f, hope = 0.45f, most = 0.7f, step = 0.05f;

bool HasSetPlay() { return Manager().IsPlayerTurn() && Manager().curPosetion->isSetPlay; }

/// Nobody is clearly fresher than this man.
bool IsFreshest(const Offer& offer, const Offered& offers) {
    constexpr float visible = 0.1f;  // on the green bars of two cards
    return std::ranges::all_of(offers, [&](const Offer& other) {
        return other.man->condition.StaminaRatio() <= offer.man->condition.StaminaRatio() + visible;
    });
}

/// The surest comes first, and no two say the same.
void KeepApart(Offered& offers) {
    std::ranges::stable_sort(offers, std::greater(), &Offer::odds);
    auto& [first, second, third] = offers;
    first.odds = std::clamp(first.odds, hope, most);
    second.odds = std::clamp(second.odds, least + step, first.odds - step);
    third.odds = std::clamp(third.odds, least, second.odds - step);
}

/// The surest card isn't best in everything: if its man is the freshest as well, a three is worth more. Whoever shoots
/// without a tap is never the least sure.
void WeighShots(Offered& shots) {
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
void WeighStops(Offered& stops) {
    KeepApart(stops);
    const auto strength = [](const Offer& stop) { return stop.man->condition.StaminaRatio(); };
    if (IsFreshest(stops.front(), stops))
        std::swap(stops.front().odds, std::ranges::min_element(stops, {}, strength)->odds);
}

}  // namespace

void PosetionManager::Free(const Offered& offered) {
    for (const Offer& offer : offered) {
        const auto place = size_t(offer.man->index);
        offers.at(place) = offer;
        freeMen.at(place) = true;
    }
}

/// Beside the user's set play the others only help: none of them offers more.
PosetionManager::Offer PosetionManager::OfferShot(const Player& man, int points) const {
    constexpr float down = 0.025f;  // to the last full step
    float odds = stagePosetion.Chance(man, points);
    if (HasSetPlay()) {
        const float worth = StagePosetion::SetPlayOdds(Match().me) * float(curPosetion->point);
        odds = std::min(std::max(odds, least), StagePosetion::Told(worth / float(points) - down));
    }
    return {&man, OfferedAttack(), points, odds};
}

/// Whoever shoots without a tap, the leader, and the freshest of the others: a shot costs strength, so they take turns.
/// One of the last two offers a three, and the other a two.
void PosetionManager::OfferShots() {
    const PlayInfo& me = Match().me;
    const Ref<Player> planned = me.awaited ? me.awaited : bPlaying ? stagePosetion.shotPlayer : nullptr;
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
    Offered shots = {OfferShot(*men[0], ShotOf(*men[0])), OfferShot(*men[1], 3),
                     OfferShot(*men[2], NeedsThree() ? 3 : 2)};
    if (!HasSetPlay()) WeighShots(shots);
    Free(shots);
}

/// The freshest men, and of those who are equally fresh the ones nearest to the shooter. The leader rather saves his
/// strength for the attack.
void PosetionManager::OfferStops() {
    std::vector<Ref<Player>> men = Match().me.players;
    std::ranges::sort(men, {}, [&](const Ref<Player>& man) {
        const Condition& his = man->condition;
        const bool hasSkill = his.SkillRatio() >= 1 || !his.skillPosetions.empty();
        const float saves = man->playInfo->leader == man ? Condition::sprint : 0;
        return std::tuple(hasSkill, -int(10 * (his.StaminaRatio() - saves)), stagePosetion.HasToRun(*man));
    });
    for (const Ref<Player>& man : men)
        offers.at(size_t(man->index)) = {man.Get(), OfferedAttack(), 0, stagePosetion.StopChance(*man)};
    const auto stop = [&](size_t place) { return offers.at(size_t(men[place]->index)); };
    Offered stops = {stop(0), stop(1), stop(2)};
    if (!stagePosetion.guarded) WeighStops(stops);
    Free(stops);
}
