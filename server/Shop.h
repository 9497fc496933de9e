/// What the shop offers to a club.
#pragma once

#include "server/Request.h"

void RenewDraft(Club& club);
/// Nothing is sold for money; each finished season stands for a purchase. From the first one on, clients leave out the
/// adverts between minigames.
int Purchases(const Club& club);
/// A game's gems go into the piggy bank of its outcome. When that is full, they come by post, and the next day brings a
/// new one.
void FillBank(Club& club, bool won);
void RenewBanks(Club& club);
/// Adds the members of "shop".
void AddShop(JsonBuilder& reply, const Club& club);
