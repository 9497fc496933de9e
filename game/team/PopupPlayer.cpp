#include "game/team/PopupPlayer.h"

void PopupPlayer::Open(std::shared_ptr<VX::Data::Player> who) {
    player = std::move(who);
    OpenPopup();
}
void PopupPlayer::InitCharacterPanel() {}
void PopupPlayer::InitStatPanel() {}
