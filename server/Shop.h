/// What the shop offers to a club.
#pragma once

#include "server/Request.h"

void RenewDraft(Club& club);
/// Nothing is sold for money; each finished season stands for a purchase. From the first one on, clients leave out the
/// adverts between minigames.
int Purchases(const Club& club);
/// The members of "shop".
void AddShop(JsonBuilder& reply, const Club& club);
