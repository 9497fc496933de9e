#include "game/match/Offers.h"

#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"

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
    return offers.at(size_t(man.index)) = Shot(man);
}

int Offers::ShotOf(const Player& man) const {
    if (const Offer* offer = Made(man)) return offer->points;
    return NeedsThree() ? 3 : man.stat().BestShot();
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

/// At the end only a three can save the user's side, or bring more than a sure two.
bool Offers::NeedsThree() const {
    const int behind = manager.asksWho ? 2 : 3;
    return IngameInfo::PlaysLeft() <= 1 && Match().Lead() <= -behind;
}

namespace {

using Offer = Offers::Offer;
using Three = Offers::Three;

/// Men of the same level look equally fresh.
int Freshness(const Player& man) {
    constexpr float levels = 5;
    return int(levels * man.condition.StaminaRatio());
}

/// None of the others is surer, worth more, or clearly fresher.
bool IsBest(const Offer& offer, const Three& offers) {
    constexpr float visible = 0.1f;  // on the green bars of two cards
    const auto worth = [](const Offer& one) { return float(std::max(one.points, 1)) * one.odds; };
    return std::ranges::all_of(offers, [&](const Offer& other) {
        return other.odds <= offer.odds && worth(other) <= worth(offer) &&
               other.man->condition.StaminaRatio() <= offer.man->condition.StaminaRatio() + visible;
    });
}

/// How little these offers leave to decide.
int Dullness(const Three& offers) {
    constexpr int dull = 4, alike = 40;
    const auto& [a, b, c] = offers;
    const bool isPlain = std::ranges::any_of(offers, [&](const Offer& one) { return IsBest(one, offers); });
    const bool isEqual = a.odds == b.odds || b.odds == c.odds || a.odds == c.odds;
    const bool isOneKind = a.points > 0 && a.points == b.points && b.points == c.points;
    return dull * (isPlain + isEqual) + alike * isOneKind;
}

/// The men come in the order in which they should be on offer, and the first `fixed` of them always are. Others give
/// way to later ones where that leaves more to decide.
Three Choose(const std::vector<Offer>& offers, size_t fixed) {
    Three best;
    int least = std::numeric_limits<int>::max();
    for (size_t i = 0; i < (fixed > 0 ? 1 : offers.size()); i++)
        for (size_t j = i + 1; j < (fixed > 1 ? 2 : offers.size()); j++)
            for (size_t k = j + 1; k < offers.size(); k++) {
                const Three three{offers[i], offers[j], offers[k]};
                const int cost = int(i + j + k) + Dullness(three);
                if (cost < least) least = cost, best = three;
            }
    return best;
}

}  // namespace

Offers::Offer Offers::Shot(const Player& man) const {
    const int points = ShotOf(man);
    return {&man, points, manager.stagePosetion.Chance(man, points)};
}

/// Whoever shoots without a tap, the leader, and the freshest of the others, who take turns while they are equally
/// fresh. If the five have men for twos and for threes, both are on offer.
Offers::Three Offers::Shots() const {
    const PlayInfo& me = Match().me;
    const Ref<Player> due = manager.IsPosetionEnded() ? nullptr : manager.stagePosetion.shotPlayer;
    const Ref<Player> planned = me.awaited ? me.awaited : due;
    const Ref<Player> leader = Huddle::Leader(me);
    const auto isCharged = [](const Ref<Player>& man) { return man->condition.SkillRatio() >= 1; };
    const auto isFixed = [&](const Ref<Player>& man) { return !isCharged(man) && (man == planned || man == leader); };
    std::vector<Ref<Player>> men = me.players;
    std::ranges::sort(men, {}, [&](const Ref<Player>& man) {
        const int turn = (man->index + Attack()) % int(men.size());
        return std::tuple(isCharged(man), man != planned, man != leader, -Freshness(*man), turn);
    });
    std::vector<Offer> shots;
    for (const Ref<Player>& man : men)
        if (!isCharged(man) || shots.size() < 3) shots.push_back(Shot(*man));
    return Choose(shots, size_t(std::ranges::count_if(men, isFixed)));
}

/// The freshest men, and of those who are equally fresh the ones nearest to the shooter.
Offers::Three Offers::Stops() {
    const StagePosetion& stage = manager.stagePosetion;
    const auto hasSkill = [](const Ref<Player>& man) {
        return man->condition.SkillRatio() >= 1 || !man->condition.skillPosetions.empty();
    };
    std::vector<Ref<Player>> men = Match().me.players;
    std::ranges::sort(men, {}, [&](const Ref<Player>& man) {
        return std::tuple(hasSkill(man), -Freshness(*man), stage.HasToRun(*man));
    });
    std::vector<Offer> stops;
    for (const Ref<Player>& man : men) {
        const Offer stop = offers.at(size_t(man->index)) = {man.Get(), 0, stage.StopChance(*man)};
        if ((!hasSkill(man) && !man->condition.IsTired()) || stops.size() < 3) stops.push_back(stop);
    }
    return Choose(stops, 0);
}
