/// Giving and taking: balances, account levels, hats.
#pragma once

#include "server/Request.h"

/// What the club holds of something that can be spent.
int64_t& Held(Club& club, int type, int param = 0);

/// What the number of a gift says.
enum class Amount {
    Final,      // what the club gets: results, returned prices
    Scheduled,  // what the economy's tables say, from which `Worth` reckons
    /// The same, where clients multiply by the level's factor themselves: in missions, on the wheels, for the free
    /// reward. There a new level counts at once.
    Announced
};
/// Adds the gift; experience may raise the level, pass points a step. Hats are opened with OpenHat.
void Give(Club& club, const Gift& gift, Amount amount = Amount::Final);
/// Takes the price, or refuses with the code of that currency or the one given.
void Pay(Club& club, int type, int param, int64_t price, int code = 0);

/// What a scheduled gift is worth to the club: dollars and balls grow with its league, and dollars with its level, too.
/// Clients show until their next login what they were told at the last one, and a new level waits for that.
int Worth(const Club& club, const Gift& gift);
/// What clients are told where they multiply by the level's factor themselves.
int Announced(const Club& club, int type, int num);

const Level& LevelOf(const Club& club);
/// Tells the factors of the level, and the dollars paid for those reached since.
void AddLevelUp(JsonBuilder& reply, const Club& club, int levelBefore);

/// Lists a gift among those that the client shows.
void AddGrant(JsonBuilder& reward, const Gift& gift);
/// Draws chips from a hat, credits them and tells the client what came out of which hat.
void OpenHat(Request& request, int hat);
void OpenHat(Request& request, int hat, const Gift& content);
/// A scheduled gift; chips and hats are opened before the user's eyes.
void Hand(Request& request, const Gift& gift);

std::string_view BalanceName(int type, int param);
/// Adds "asset", which holds the balances that differ from those before.
void AddBalances(JsonBuilder& reply, Club& before, Club& after, std::string_view unsent);
