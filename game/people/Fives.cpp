/*
 * Works out changes to a club's starters and bench on a copy of the stored line-up. Advice looks
 * for the best exchange without changing anything, and Follow carries it out in this object alone.
 * The stored line-up changes only in Save, once the server has answered without an error.
 * OrderWith looks for the newcomer among the starters, so it has to come after Follow.
 */
#include "game/people/Fives.h"

#include "game/api/Lineup.h"
#include "game/core/Deeds.h"
#include "game/core/Format.h"
#include "game/core/ScreenParts.h"
#include "game/court_player/Posetion.h"
#include "game/records/Account.h"
#include "game/records/League.h"
#include "game/records/Missions.h"

namespace Data = VX::Data;

namespace {

/// What speaks for one of several men with the same rating: the points that his called skills bring.
int Merit(const Data::Player& man) {
    constexpr int aPoint = 4;
    return aPoint * PosetionList::Get().SkillPoint(man.stat.S_SKILL);
}

enum Position { None, Center, Forward, Guard };
constexpr std::array<int, 5> positions{Guard, Guard, Forward, Forward, Center};  // of the slots

/// Some men play two positions: the second one stands behind the first on their cards.
bool Plays(const Data::Player& man, int position) {
    // POSTION_DETAIL is an index here and must lie between 0 and 7. A man with 5 has Guard as his
    // second position.
    constexpr int second[] = {None, None, Forward, Center, None, Guard, Forward, None};  // C, C-F, F-C, F, F-G, G-F, G
    return man.stat.POSTION == position || second[man.stat.POSTION_DETAIL] == position;
}

}  // namespace

Fives Fives::Present() {
    Fives present;
    const auto fill = [](Five& five, const std::vector<int>& ids) {
        for (size_t slot = 0; slot < std::min(five.size(), ids.size()); slot++)
            five[slot] = Data::PlayerList.Get(ids[slot]);
    };
    fill(present.main, Data::Deck.main);
    fill(present.sub, Data::Deck.sub);
    return present;
}

int Fives::Stars() const {
    int stars = 0;
    for (const Five* five : {&main, &sub})
        for (const auto& player : *five) stars += player ? player->stat.GRADE : 0;
    return stars;
}

// If both men are in the line-up, they trade places. `out` must not be null, or each empty slot
// would take `in`. With a limit of 20 stars, a club that has 22 may stay at 22 but not go to 23.
// On false, nothing has changed.
bool Fives::Swap(const std::shared_ptr<Data::Player>& in, const std::shared_ptr<Data::Player>& out) {
    Fives next = *this;
    for (Five* five : {&next.main, &next.sub})
        for (auto& player : *five) {
            if (player == out)
                player = in;
            else if (player == in)
                player = out;
        }
    // A club that has too many stars already may still swap, as long as it doesn't get even more.
    if (next.Stars() > std::max(Stars(), Data::League.starCab)) return false;
    *this = std::move(next);
    return true;
}

Fives::Exchange Fives::Advice(const Data::Rows<Data::Player>& men) const {
    constexpr int atHome = 3;   // merit of a man who plays in his own position
    constexpr int ofBench = 4;  // for less, nobody is asked about the bench
    Exchange best;
    for (const Five* five : {&main, &sub}) {
        // A new starter must bring at least 1 rating point, a new man for the bench at least 4.
        // Merit only decides between equal gains.
        std::pair most(five == &main ? 1 : ofBench, std::numeric_limits<int>::min());
        for (const auto& in : men) {
            if (std::ranges::count(main, in) || std::ranges::count(*five, in) || in->ConditionRate() < 1) continue;
            for (size_t slot = 0; slot < five->size(); slot++) {
                const auto& out = (*five)[slot];
                if (!out || (five == &main && out->itemId == hero)) continue;
                const bool direct = Plays(*in, positions[slot]);
                const auto moves = direct || five == &sub ? nullptr : Between(*in, slot);
                if (!direct && !moves) continue;
                // With skill points of 2 against 1, and in his own position, the newcomer gets 8 -
                // 4 + 3 = 7.
                const int merit = Merit(*in) - Merit(*out) + (in->stat.POSTION == positions[slot] ? atHome : 0);
                const std::pair gain(in->stat.Overall() - out->stat.Overall(), merit);
                if (gain <= most || !Fives(*this).Swap(in, out)) continue;
                best = {in, out, moves};
                most = gain;
            }
        }
        // The bench is only looked at when no exchange improves the starters.
        if (best.in) break;
    }
    return best;
}

// Finds a starter who can move to the free slot and leave his own to the newcomer. If a forward's
// slot 2 gets free and the newcomer is a guard, a starter in slot 1 who also plays forward moves
// to 2, and the newcomer takes 1.
std::shared_ptr<Data::Player> Fives::Between(const Data::Player& in, size_t free) const {
    for (size_t slot = 0; slot < main.size(); slot++)
        if (slot != free && main[slot] && Plays(in, positions[slot]) && Plays(*main[slot], positions[free]))
            return main[slot];
    return nullptr;
}

Five Fives::Substitutes(const std::shared_ptr<Data::Player>& starter) const {
    constexpr int bonus = 3;
    auto others = Data::PlayerList.list;
    std::erase_if(others,
                  [&](const auto& man) { return std::ranges::count(main, man) || !Fives(*this).Swap(man, starter); });
    // Condition counts first, then rating, then the starter's position. A man without a game who
    // isn't on the bench gets the bonus: rated 70, he comes before a 72 in equal condition.
    std::ranges::stable_sort(others, std::greater(), [&](const auto& man) {
        const bool isNew = man->record.Game() == 0 && !std::ranges::count(sub, man);
        return std::tuple(man->ConditionRate(), man->stat.Overall() + (isNew ? bonus : 0),
                          man->stat.POSTION == starter->stat.POSTION);
    });
    Five best;
    std::copy_n(others.begin(), std::min(others.size(), best.size()), best.begin());
    return best;
}

bool Fives::Follow(const Exchange& advice) {
    const auto& [in, out, moves] = advice;
    const bool started = std::ranges::count(main, out) > 0;
    if (!in || !Swap(in, out)) return false;
    // The newcomer stands in the slot of `out` by now, so this trade brings both to their final
    // places.
    if (moves) Swap(in, moves);
    if (!started || std::ranges::count(main, out) || std::ranges::count(sub, out)) return true;
    const auto rating = [](const auto& player) { return player ? player->stat.Overall() : 0; };
    Five bench = sub;
    // A starter who has dropped out may still take a bench place. Men of his position come first,
    // the weakest in front: a guard rated 75 replaces a guard with 70 even if a forward has 60.
    std::ranges::sort(bench, {}, [&](const auto& man) {
        return std::pair(man && man->stat.POSTION != out->stat.POSTION, rating(man));
    });
    for (const auto& man : bench)
        if (man && rating(man) < rating(out) && Swap(out, man)) break;
    return true;
}

void Fives::Save(std::function<void()> saved) const {
    const std::vector<int> starters = Ids(main), bench = Ids(sub);
    VX::Http::Deck::updateDeck(starters, bench, [=](int errorCode, const Json&) {
        // After an error the stored line-up stays as it was, and `saved` isn't called.
        if (errorCode > 0) return;
        Data::Deck.main = starters;
        Data::Deck.sub = bench;
        Data::Count(deeds::lineup);
        saved();
    });
}

std::vector<int> Fives::OrderWith(const Exchange& done) const {
    const auto& [newcomer, out, moves] = done;
    const auto rating = [&](int slot) { return main[size_t(slot)] ? main[size_t(slot)]->stat.Overall() : 0; };
    const int his = int(std::ranges::find(main, newcomer) - main.begin());
    std::vector<int> order = Data::Deck.option;
    const int moved = int(std::ranges::find(main, moves) - main.begin());
    if (moves)  // he takes his place in the order along
        for (int& slot : order) slot = slot == his ? moved : slot == moved ? his : slot;
    // The newcomer goes before the first starter with a lower rating; the others keep their order.
    // If slot 1 has 75, slot 2 has 80 and slot 0 has 70, then 2, 0, 1 becomes 2, 1, 0.
    if (std::erase(order, his) > 0)
        order.insert(std::ranges::find_if(order, [&](int slot) { return rating(slot) < rating(his); }), his);
    return order;
}

std::vector<int> Ids(const Five& five) {
    std::vector<int> ids;
    // An empty slot becomes 0, so that each id keeps the place of its slot.
    for (const auto& player : five) ids.push_back(player ? player->itemId : 0);
    return ids;
}

std::string Rated(const Data::Player& man) {
    return Format("{0} ({1})", ShortName(man.stat.NAME()), man.stat.Overall());
}

double MeanRating(const Five& five) {
    int sum = 0, count = 0;
    for (const auto& player : five) {
        if (!player) continue;
        sum += player->stat.Overall();
        count++;
    }
    // Empty slots don't lower the mean, and a five without players gives 0.
    return double(sum) / std::max(count, 1);
}

int Overall(const Five& five) { return int(MeanRating(five)); }

uint64_t Income(const Five& five) {
    uint64_t income = 0;
    for (const auto& player : five) income += player ? uint64_t(player->Income()) : 0;
    return income;
}

std::vector<int> RecommendedOrder(const Five& five) {
    std::vector<int> order = {0, 1, 2, 3, 4};
    std::ranges::stable_sort(order, std::greater(), [&](int slot) {
        const auto& player = five[size_t(slot)];
        // Empty slots go to the end. Equal ratings are ordered by the position's text, then by
        // slot.
        return player ? std::pair(player->stat.Overall(), player->stat.PositionDetail()) : std::pair(0, std::string());
    });
    return order;
}

void Show(const Five& five, const std::vector<Ref<PlayerCard>>& cards, Text& overall) {
    for (size_t slot = 0; slot < cards.size(); slot++) {
        cards[slot]->object().SetActive(bool(five[slot]));
        // An empty slot's card is cleared too, so it doesn't keep the player it showed before.
        cards[slot]->player = nullptr;
        if (five[slot]) cards[slot]->Init(five[slot], Data::Account.emblem);
    }
    overall.Set(std::to_string(Overall(five)));
}
