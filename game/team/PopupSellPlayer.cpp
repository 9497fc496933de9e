#include "game/team/PopupSellPlayer.h"

void PopupSellPlayer::Init(std::shared_ptr<VX::Data::Player>) { OpenPopup(); }
