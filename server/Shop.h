/// What the shop offers to a club.
#pragma once

#include "server/Request.h"

void RenewDraft(Club& club);
/// Nothing is sold for money; each finished season stands for a purchase. From the first one on, clients leave out the
/// adverts between minigames.
int Purchases(const Club& club);
/// Adds a game's gems to the piggy bank for wins or that for losses. A full bank comes by post, and the next day brings
/// a new one.
void FillBank(Club& club, bool won);
void RenewBanks(Club& club);
/// Adds the members of "shop".
void AddShop(JsonBuilder& reply, const Club& club);
