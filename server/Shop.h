/// What the shop offers to a club.
#pragma once

#include "server/Request.h"

void RenewDraft(Club& club);
/// The members of "shop".
void AddShop(JsonBuilder& reply, const Club& club);
