/*
 * Credits and debits a club's balances and writes the outcome into the JSON reply. Gifts end in
 * Give, which first scales scheduled and announced amounts, then changes experience, pass points
 * or a balance reached through Held. Hats go through the OpenHat overloads, from number to
 * contents to one drawn gift, and Hand chooses between the two ways. AddBalances compares two
 * states of a club, so its caller needs a copy from before the changes.
 */
#include "server/Wallet.h"

#include "server/Missions.h"

namespace {

struct Balance {
    std::string_view name;
    int type, param;
};
// The names are keys in the reply. AddBalances walks this table, so it never reports a balance
// that has no row here.
constexpr Balance balances[] = {{"money", Dollar, 0},      {"cash", Gem, 0},         {"ball", Ball, 0},
                                {"ticket1", Chip, 1},      {"ticket2", Chip, 2},     {"ticket3", Chip, 3},
                                {"ticket4", Chip, 4},      {"setplay", PlayCoin, 0}, {"tactics", TacticCoin, 0},
                                {"adticket", AdTicket, 0}, {"cure", Cure, 0},        {"pill", Pill, 0}};

int ShortageOf(int type) {
    switch (type) {
        case Dollar:
            return DollarsShort;
        case Gem:
            return GemsShort;
        case Ball:
            return BallsShort;
        case Chip:
            return ChipsShort;
        case PlayCoin:
            return PlayCoinsShort;
        case TacticCoin:
            return TacticCoinsShort;
        default:
            return ItemsShort;
    }
}

// Subtracts weights until the number drawn falls below zero. With weights 5, 3 and 2 and a draw of
// 6, 6 - 5 = 1 and 1 - 3 = -2, so the second entry wins. Without contents the gift is empty.
Gift Draw(const std::vector<HatRow::Draw>& contents) {
    int weights = 0;
    for (const auto& content : contents) weights += content.weight;
    int left = Luck(weights);
    for (const auto& content : contents) {
        if ((left -= content.weight) < 0) return {content.type, content.param, content.num};
    }
    return {};
}

/// Clients calculate with a factor of single precision and round down.
int Multiplied(const Club& club, const Gift& gift, int multi) {
    // The league's share is rounded down before the level's factor, which is in tenths: 101
    // dollars with a multi of 15 give floor(151.5) = 151.
    const int announced = Announced(club, gift.type, gift.num);
    return gift.type == Dollar ? int(std::floor(multi / 10.f * float(announced))) : announced;
}

}  // namespace

int64_t& Held(Club& club, int type, int param) {
    return type == Chip ? club.purse.chips.at(param) : club.purse.goods.at(type);
}

const Level& LevelOf(const Club& club) { return data.levels.at(club.level - 1); }

void Give(Club& club, const Gift& gift, Amount amount) {
    if (amount != Amount::Final) {
        const int multi = amount == Amount::Scheduled ? club.multi : LevelOf(club).multi;
        Give(club, {gift.type, gift.param, Multiplied(club, gift, multi)});
    } else if (gift.type == Exp) {
        club.exp += gift.num;
        // Experience counts from the start of the current level, so one gift can pass several.
        // With 80 held, 90 more and a maxExp of 100, 70 remain for the next level. At the last
        // level it just adds up.
        while (club.level < int(data.levels.size()) && club.exp >= LevelOf(club).maxExp) {
            club.exp -= LevelOf(club).maxExp;
            ++club.level;
            Give(club, {Dollar, 0, LevelOf(club).dollars});
        }
    } else if (gift.type == PassPoint) {
        AddPassPoints(club, gift.num);
    } else {
        Held(club, gift.type, gift.param) += gift.num;
        if (gift.type == Dollar) {
            club.earned += gift.num;
            club.earnedThisWeek += gift.num;
        }
    }
}

void Pay(Club& club, int type, int param, int64_t price, int code) {
    int64_t& held = Held(club, type, param);
    Require(held >= price, code ? code : ShortageOf(type));
    held -= price;
}

int Announced(const Club& club, int type, int num) {
    const bool grows = type == Dollar || type == Ball;  // with the league, as their prices do
    // Widened first, so that the product doesn't overflow an int. Worth is in percent and
    // fractions are dropped: 5 at a worth of 150 become 7.
    return grows ? int(int64_t(num) * data.League(club.season.league).worth / 100) : num;
}

int Worth(const Club& club, const Gift& gift) { return Multiplied(club, gift, club.multi); }

void AddLevelUp(JsonBuilder& reply, const Club& club, int levelBefore) {
    int dollars = 0;
    // Rows count from 0 and levels from 1, so a rise from 3 to 5 adds rows 3 and 4, which Give
    // paid for levels 4 and 5.
    for (int level = levelBefore; level < club.level; ++level) dollars += data.levels[level].dollars;
    if (dollars) reply["lvupReward"] = dollars;
    reply["multi"] = LevelOf(club).multi;
    reply["store"] = LevelOf(club).store;
}

void AddGrant(JsonBuilder& reward, const Gift& gift) {
    JsonBuilder entry;
    entry["reward"]["type"] = gift.type;
    entry["reward"]["value"] = gift.num;
    entry["reward"]["param"] = gift.param;
    reward[BalanceName(gift.type, gift.param)].Add(entry);
}

void OpenHat(Request& request, int hat) { OpenHat(request, hat, data.hats.at(hat - 1).contents); }

void OpenHat(Request& request, int hat, const std::vector<HatRow::Draw>& contents) {
    OpenHat(request, hat, Draw(contents));
}

void OpenHat(Request& request, int hat, const Gift& content) {
    Give(request.club, content);
    constexpr int first = 1;
    if (hat == first) Count(request.club, deeds::firstHat);
    AddGrant(request.reply["reward"], content);
    request.reply["reward"]["chestId"] = hat;
}

void Hand(Request& request, const Gift& gift) {
    // A hat's param is its number, and one hat is opened whatever num says.
    if (gift.type == Hat) return OpenHat(request, gift.param);
    Give(request.club, gift, Amount::Scheduled);
    if (gift.type == Chip) AddGrant(request.reply["reward"], gift);
}

std::string_view BalanceName(int type, int param) {
    const auto found =
        std::ranges::find_if(balances, [&](const Balance& b) { return b.type == type && b.param == param; });
    return found == std::end(balances) ? "" : found->name;
}

void AddBalances(JsonBuilder& reply, Club& before, Club& after, std::string_view unsent) {
    for (const auto& [name, type, param] : balances) {
        const int64_t held = Held(after, type, param);
        if (held != Held(before, type, param) && name != unsent) reply["asset"][name] = held;
    }
    // Both are compared, because a rise in level can leave exp at its old number.
    if (after.level != before.level || after.exp != before.exp) {
        reply["asset"]["level"] = after.level;
        reply["asset"]["exp"] = after.exp;
        reply["asset"]["maxExp"] = LevelOf(after).maxExp;
    }
}
