// What the user's cards offer in each attack: a shot, or to stop the rivals' one.

#include "game/court_player/Player.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/PosetionPlans.h"

/// Before the first attack of a quarter, the cards already offer the shots of that attack.
static int OfferedAttack() { return std::max(IngameInfo::posetion, 1); }

const PosetionManager::Offer* PosetionManager::OfferOf(const Player& man) const {
    const Offer& offer = offers.at(size_t(man.index));
    return offer.man == &man && offer.attack == OfferedAttack() ? &offer : nullptr;
}

const PosetionManager::Offer& PosetionManager::MakeOffer(const Player& man) {
    BeginOffers();
    if (const Offer* made = OfferOf(man)) return *made;
    const int points = ShotOf(man);
    return offers.at(size_t(man.index)) = {&man, OfferedAttack(), points, stagePosetion.Chance(man, points)};
}

/// A man who was tapped too late for the last attack takes the shot that his card offered then.
void PosetionManager::KeepOffer() {
    const PlayInfo& me = Match().me;
    if (!IsPlayerTurn() || !me.awaited || me.awaited != tapped.man || me.leadsOff) return;
    tapped.attack = OfferedAttack();
    offers.at(size_t(me.awaited->index)) = tapped;
}

int PosetionManager::ShotOf(const Player& man) const {
    if (const Offer* offer = OfferOf(man)) return offer->points;
    if (PlaysLeft() <= 1 && Match().Lead() <= -3) return 3;
    const bool isDue = bPlaying && stagePosetion.shotPlayer == &man;
    if (isDue && IsShotFor(curPosetion->point, *curPosetion))
        return curPosetion->point;  // the planned shooter's card offers the planned shot
    const auto far = [](const Ref<Player>& one) {
        return one->stat().Stat(PlayerStat::Stat_3Point) - one->stat().Stat(PlayerStat::Stat_PaintZoneShot);
    };
    const auto [least, most] = std::ranges::minmax_element(man.playInfo->players, {}, far);
    return *most == &man ? 3 : *least == &man ? 2 : man.stat().BestShot();
}

bool PosetionManager::IsFree(const Player& man) {
    BeginOffers();
    return freeMen.at(size_t(man.index));
}

bool PosetionManager::CanSend(const Player& man) { return IsFree(man) && (IsLastMinute() || !man.condition.IsTired()); }

void PosetionManager::BeginOffers() {
    if (std::exchange(freeIn, OfferedAttack()) == OfferedAttack()) return;
    freeMen = {};
    IsPlayerTurn() || IngameInfo::posetion == 0 ? FreeShooters() : FreeDefenders();
}

namespace {

using Offer = PosetionManager::Offer;
using Offered = PosetionManager::Offered;

bool HasFresherThan(const Player& man, const Offered& offers) {
    constexpr float visible = 0.1f;  // on the green bars of two cards
    const float strength = man.condition.StaminaRatio() + visible;
    return std::ranges::any_of(offers,
                               [=](const Offer* offer) { return offer->man->condition.StaminaRatio() > strength; });
}

/// One of these cards is best in everything: in odds, in what they are worth and in its man's strength.
bool HasBest(const Offered& offers) {
    const auto worth = [](const Offer* offer) { return float(std::max(offer->points, 1)) * offer->odds; };
    const Offer* best = *std::ranges::max_element(offers, {}, worth);
    const bool isSurest = std::ranges::none_of(offers, [=](const Offer* one) { return one->odds > best->odds; });
    return isSurest && !HasFresherThan(*best->man, offers);
}

/// No two cards say the same odds, and none says less than `least`.
void KeepApart(Offered offers, float least) {
    constexpr float step = 0.05f, most = 0.7f, three = 0.5f;
    for (Offer* offer : offers)
        if (offer->points == 3) offer->odds = std::min(offer->odds, three);  // or nobody would think of a two
    std::ranges::stable_sort(offers, std::greater(), &Offer::odds);
    for (float limit = most; Offer * offer : offers) {
        offer->odds = std::min(offer->odds, limit);
        limit = offer->odds - step;
    }
    std::ranges::reverse(offers);
    for (Offer* offer : offers) {
        offer->odds = StagePosetion::Told(std::max(offer->odds, least));
        least = offer->odds + step;
    }
}

}  // namespace

/// Mostly the first three of these men. But no card should be best in everything, so that the score, the time left and
/// the men's strength decide. The first `fixed` men stay in any case, and only the first `able` ones are exchanged.
void PosetionManager::Free(const std::vector<Ref<Player>>& men, size_t fixed, size_t able) {
    std::array chosen{true, true, true, false, false};
    const auto take = [&] {
        Offered taken;
        auto next = taken.begin();
        for (size_t n = 0; n < men.size() && next != taken.end(); n++)
            if (chosen.at(n)) *next++ = &offers.at(size_t(men[n]->index));
        return taken;
    };
    // After the last permutation comes the first one again.
    while (HasBest(take()) &&
           std::prev_permutation(chosen.begin() + ptrdiff_t(fixed), chosen.begin() + ptrdiff_t(able))) {
    }
    const Offered taken = take();
    for (const Offer* offer : taken) freeMen.at(size_t(offer->man->index)) = true;
    // A tap should be worth it, but none offers more than the user's set play.
    constexpr float usual = 0.3f, besideSetPlay = 0.2f;
    const bool hasSetPlay = IsPlayerTurn() && curPosetion->isSetPlay;
    // When all of the user's men wait for this shot, each card says so.
    if (taken.front()->odds < 1) KeepApart(taken, hasSetPlay ? besideSetPlay : usual);
}

/// The second man offers the other kind of shot, if anybody does. Else the men take turns, first those who aren't
/// tired.
void PosetionManager::FreeShooters() {
    std::vector<Ref<Player>> men = Match().me.players;
    std::ranges::rotate(men, men.begin() + (IngameInfo::quater + IngameInfo::posetion / 2) % int(men.size()));
    std::ranges::stable_partition(men, [](const Ref<Player>& man) { return !man->condition.IsTired(); });
    const auto isSure = [](const Ref<Player>& man) { return man->condition.SkillRatio() >= 1; };
    constexpr size_t cards = std::tuple_size_v<Offered>;
    const auto offersSkill = std::ranges::stable_partition(men, std::not_fn(isSure));
    const size_t able = std::max(men.size() - offersSkill.size(), cards);
    for (const Ref<Player>& man : men) MakeOffer(*man);
    if (IsPlayerTurn() && curPosetion->isSetPlay) {
        constexpr float down = 0.025f;  // to the last full step
        const float most = StagePosetion::SetPlayOdds(Match().me) * float(curPosetion->point);
        for (Offer& offer : offers)  // the others only help: none of them has a better chance
            offer.odds = std::min(offer.odds, StagePosetion::Told(most / float(offer.points) - down));
    }
    const Ref<Player>& awaited = Match().me.awaited;  // a new leader has the first shot
    const auto bring = [&](size_t place, const auto& isHe) {
        const auto from = men.begin() + ptrdiff_t(place), end = men.begin() + ptrdiff_t(able);
        const auto he = std::find_if(from, end, isHe);
        if (he != end) std::rotate(from, he, he + 1);
    };
    const Ref<Player> due = awaited ? awaited : bPlaying ? stagePosetion.shotPlayer : nullptr;
    bring(0, [&](const Ref<Player>& man) { return man == due; });
    bring(1, [&](const Ref<Player>& man) { return ShotOf(*man) != ShotOf(*men.front()); });
    Free(men, 2, able);
}

/// Mostly the three who stand nearest to the shooter. Tired men come last, and in the last minute those whose cards
/// offer a skill instead.
void PosetionManager::FreeDefenders() {
    std::vector<Ref<Player>> men = Match().me.players;
    const auto cannot = [](const Ref<Player>& man) {
        const Condition& his = man->condition;
        const bool hasSkill = his.SkillRatio() >= 1 || !his.skillPosetions.empty();
        return IsLastMinute() ? hasSkill : his.IsTired();
    };
    std::ranges::sort(men, {},
                      [&](const Ref<Player>& man) { return std::pair(cannot(man), stagePosetion.HasToRun(*man)); });
    for (const Ref<Player>& man : men)
        offers.at(size_t(man->index)) = {man.Get(), OfferedAttack(), 0, stagePosetion.HoldChance(*man)};
    Free(men, 0, std::max<size_t>(size_t(std::ranges::count_if(men, std::not_fn(cannot))), 3));
}
