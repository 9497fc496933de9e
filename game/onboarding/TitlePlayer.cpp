#include "game/onboarding/TitlePlayer.h"

#include "engine/world/Model.h"
#include "game/core/GameInfo.h"
#include "game/court_player/Player.h"
#include "game/match/Character_Base.h"

void TitlePlayer::Created() {
    auto* player = object().Add<Player>();
    player->bNear = near;
    player->InitMainPageCharacter(id, emblem, false, GameType::Regular);
    player->animator->Play(state);
    if (ball) player->character->rightHand->Add<Model>()->Show("arena/ball", "");
}
