// What the user's cards offer in each attack: a shot, or to stop the rivals' one.

#include "game/court_player/Player.h"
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
    const int points = ShotOf(man);
    return offers.at(size_t(man.index)) = {&man, OfferedAttack(), points, stagePosetion.Chance(man, points)};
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
    IsPlayerTurn() || IngameInfo::posetion == 0 || asksWho ? FreeShooters() : FreeDefenders();
}

namespace {

using Offer = PosetionManager::Offer;
using Offered = std::array<Offer, 3>;

constexpr float visible = 0.1f;  // on the green bars of two cards

float Strength(const Offer& offer) { return offer.man->condition.StaminaRatio(); }
const Offer& Surest(const Offered& offers) { return *std::ranges::max_element(offers, {}, &Offer::odds); }

/// One of these cards is best in everything: in odds, in what they are worth and in its man's strength.
bool HasBest(const Offered& offers) {
    const auto worth = [](const Offer& offer) { return float(std::max(offer.points, 1)) * offer.odds; };
    const Offer& best = *std::ranges::max_element(offers, {}, worth);
    return &best == &Surest(offers) &&
           Strength(*std::ranges::max_element(offers, {}, Strength)) <= Strength(best) + visible;
}

/// Beside the user's set play, the others only help: none of them has a better chance.
float MostOdds(int points) {
    constexpr float down = 0.025f;  // to the last full step
    const PosetionManager& match = Manager();
    if (!match.IsPlayerTurn() || !match.curPosetion->isSetPlay) return 1;
    const float most = StagePosetion::SetPlayOdds(Match().me) * float(match.curPosetion->point);
    return StagePosetion::Told(most / float(points) - down);
}

/// If all three offer the same kind of shot, one of the last two offers the other kind.
void Mix(Offered& offers) {
    const auto [least, most] = std::ranges::minmax(offers, {}, &Offer::points);
    if (least.points != most.points || NeedsThree()) return;
    const int other = most.points == 3 ? 2 : 3;
    const auto odds = [=](const Offer& offer) { return Manager().stagePosetion.Chance(*offer.man, other); };
    Offer& mixed = *std::ranges::max_element(offers.begin() + 1, offers.end(), {}, odds);
    mixed.odds = std::min(odds(mixed), MostOdds(other));
    mixed.points = other;
}

/// Beside two twos the planned three would be the least sure shot, so another man offers a three as well.
void Join(Offered& offers, const Player* due) {
    const auto planned = std::ranges::find(offers, due, &Offer::man);
    const auto isThree = [](const Offer& offer) { return offer.points == 3; };
    if (planned == offers.end() || !isThree(*planned) || std::ranges::count_if(offers, isThree) > 1) return;
    const auto odds = [=](const Offer& offer) {
        return offer.man == due ? 1 : Manager().stagePosetion.Chance(*offer.man, 3);
    };
    Offer& joins = *std::ranges::min_element(offers, {}, odds);
    joins.odds = std::min(odds(joins), MostOdds(3));
    joins.points = 3;
}

/// Whoever shoots without a tap is among the three, and isn't the least sure of them.
bool IsSensible(const Offered& offers, const Player* due) {
    const auto planned = std::ranges::find(offers, due, &Offer::man);
    return !due || (planned != offers.end() && planned->odds > std::ranges::min(offers, {}, &Offer::odds).odds);
}

/// How many of them are more tired than a man who isn't asked, though they don't make up for it by the best odds.
int CountTired(const Offered& offers, float freshest) {
    const Offer& surest = Surest(offers);
    return int(std::ranges::count_if(
        offers, [&](const Offer& offer) { return &offer != &surest && Strength(offer) + visible < freshest; }));
}

/// The odds on the cards differ by at least one `step`, and none says less than `least`.
void KeepApart(Offered& offers, float least, float step) {
    constexpr float most = 0.75f, three = 0.75f;  // of the odds of a two
    std::array<Offer*, std::tuple_size_v<Offered>> sorted;
    std::ranges::transform(offers, sorted.begin(), [](Offer& offer) { return &offer; });
    float two = 0;
    for (const Offer& offer : offers)
        if (offer.points == 2) two = std::max(two, std::min(offer.odds, most));
    for (Offer& offer : offers)  // or nobody would think of a two
        if (offer.points == 3) offer.odds = std::min(offer.odds, three * (two > 0 ? two : most));
    std::ranges::stable_sort(sorted, std::greater(), &Offer::odds);
    for (float limit = most; Offer * offer : sorted) {
        offer->odds = std::min(offer->odds, limit);
        limit = offer->odds - step;
    }
    std::ranges::reverse(sorted);
    for (Offer* offer : sorted) {
        offer->odds = StagePosetion::Told(std::max(offer->odds, least));
        least = offer->odds + step;
    }
}

}  // namespace

/// Mostly the first three of these men. But none of them should be tired while a fresh one isn't asked, unless he is
/// the surest. Nor should a card be best in everything, so that the score, the time left and the men's strength decide.
/// The first `fixed` men stay in any case, and only the first `able` ones are exchanged. `due` shoots without a tap.
void PosetionManager::Free(const std::vector<Ref<Player>>& men, size_t fixed, size_t able, const Player* due) {
    // A tap should be worth it, but none offers more than the user's set play.
    constexpr float usual = 0.25f, besideSetPlay = 0.2f, visibly = 0.1f, slightly = 0.05f;
    const bool hasSetPlay = IsPlayerTurn() && curPosetion->isSetPlay;
    std::array chosen{true, true, true, false, false};
    Offered best;
    int least = std::numeric_limits<int>::max();
    do {
        Offered taken;
        float freshest = 0;  // of the others
        for (size_t n = 0, next = 0; n < men.size(); n++) {
            if (chosen.at(n))
                taken.at(next++) = offers.at(size_t(men[n]->index));
            else if (n < able)
                freshest = std::max(freshest, men[n]->condition.StaminaRatio());
        }
        if (taken.front().points > 0) Mix(taken), Join(taken, due);
        // When all of the user's men wait for this shot, each card says so.
        const bool isOpen = taken.front().points > 0 && !hasSetPlay;
        if (taken.front().odds < 1) KeepApart(taken, hasSetPlay ? besideSetPlay : usual, isOpen ? visibly : slightly);
        const int cost = 8 * int(!IsSensible(taken, due)) + 2 * CountTired(taken, freshest) + int(HasBest(taken));
        if (cost < least) least = cost, best = taken;
        // After the last permutation comes the first one again.
    } while (least > 0 && std::prev_permutation(chosen.begin() + ptrdiff_t(fixed), chosen.begin() + ptrdiff_t(able)));
    for (const Offer& offer : best) {
        const auto place = size_t(offer.man->index);
        offers.at(place) = offer;
        freeMen.at(place) = true;
    }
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
    for (Offer& offer : offers) offer.odds = std::min(offer.odds, MostOdds(offer.points));
    const Ref<Player>& awaited = Match().me.awaited;  // a new leader has the first shot
    const auto bring = [&](size_t place, const auto& isHe) {
        const auto from = men.begin() + ptrdiff_t(place), end = men.begin() + ptrdiff_t(able);
        const auto he = std::find_if(from, end, isHe);
        if (he != end) std::rotate(from, he, he + 1);
    };
    const Ref<Player> due = awaited ? awaited : bPlaying ? stagePosetion.shotPlayer : nullptr;
    bring(0, [&](const Ref<Player>& man) { return man == due; });
    bring(1, [&](const Ref<Player>& man) { return ShotOf(*man) != ShotOf(*men.front()); });
    const bool isPromised = awaited || stagePosetion.asked || (IsPlayerTurn() && curPosetion->isSetPlay);
    Free(men, isPromised ? 1 : 0, able, due.Get());
}

/// Mostly the three who stand nearest to the shooter. Tired men come last, and those whose cards offer a skill instead.
void PosetionManager::FreeDefenders() {
    std::vector<Ref<Player>> men = Match().me.players;
    const auto cannot = [](const Ref<Player>& man) {
        const Condition& his = man->condition;
        const bool hasSkill = his.SkillRatio() >= 1 || !his.skillPosetions.empty();
        return hasSkill ? 2 : int(his.IsTired() && !IsLastMinute());
    };
    std::ranges::sort(men, {},
                      [&](const Ref<Player>& man) { return std::pair(cannot(man), stagePosetion.HasToRun(*man)); });
    for (const Ref<Player>& man : men)
        offers.at(size_t(man->index)) = {man.Get(), OfferedAttack(), 0, stagePosetion.StopChance(*man)};
    Free(men, 0, std::max<size_t>(size_t(std::ranges::count_if(men, std::not_fn(cannot))), 3));
}
