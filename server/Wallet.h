/// Giving and taking: balances, account levels, hats.
#pragma once

#include "server/Request.h"

/// The club's balance of something that can be spent.
int64_t& Held(Club& club, int type, int param = 0);

/// What the number of a gift means.
enum class Amount {
    Final,      // what the club gets: results, returned prices
    Scheduled,  // what the economy's tables say, from which `Worth` calculates the amount
    /// Also from the tables, but for gifts that clients multiply by the level's factor themselves: in missions, on the
    /// wheels, and for the free reward. There a new level counts at once.
    Announced
};
/// Adds the gift; experience may raise the level, pass points a step. Hats are opened with OpenHat.
void Give(Club& club, const Gift& gift, Amount amount = Amount::Final);
/// Takes the price, or refuses with the code of that currency or the one given.
void Pay(Club& club, int type, int param, int64_t price, int code = 0);

/// What a scheduled gift is worth to the club: dollars and balls grow with its league, and dollars with its level, too.
/// Until their next login, clients show the amounts of the last one, so a new level counts only from then on.
int Worth(const Club& club, const Gift& gift);
/// The number that clients get where they multiply by the level's factor themselves.
int Announced(const Club& club, int type, int num);

const Level& LevelOf(const Club& club);
/// Adds the factors of the club's level, and the dollars paid for levels reached since `levelBefore`.
void AddLevelUp(JsonBuilder& reply, const Club& club, int levelBefore);

/// Lists a gift among those that the client shows.
void AddGrant(JsonBuilder& reward, const Gift& gift);
/// Draws chips from a hat, credits them and tells the client what came out of which hat.
void OpenHat(Request& request, int hat);
void OpenHat(Request& request, int hat, const std::vector<HatRow::Draw>& contents);
void OpenHat(Request& request, int hat, const Gift& content);
/// Gives a scheduled gift, and lists chips and hats among those that the client shows.
void Hand(Request& request, const Gift& gift);

std::string_view BalanceName(int type, int param);
/// Adds "asset", which holds the balances that differ from those before.
void AddBalances(JsonBuilder& reply, Club& before, Club& after, std::string_view unsent);
