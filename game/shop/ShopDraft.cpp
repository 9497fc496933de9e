#include "game/shop/ShopDraft.h"

void ShopDraft::Init() {}
void ShopDraft::UpdateChips(bool) {}
void ShopDraft::UpdateHat() {}
void ShopDraft::UpdateChipShop() {}
void ShopDraft::AnimationGet(int, glm::vec2, int) {}
