#include "game/team/PopupCondition.h"

void PopupCondition::Open(std::shared_ptr<VX::Data::Player>) { OpenPopup(); }
