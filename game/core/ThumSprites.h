/// Pictures of the stage game's things, which lie under UI_NEW/ by kind and number; "" when there is no such picture.
#pragma once

#include "engine/Common.h"

enum SpriteKind {
    SpriteWeapon,
    SpriteCastle,
    SpriteCard,
    SpriteChestMiddle,
    SpriteChestSmall,
    SpriteGem,
    SpriteCoin,
    SpriteFlag,
    SpriteMedal,
    SpriteChapter,
    SpriteChapterTop,
    SpriteAbilityIcon,
    SpriteLeague,
    SpriteThumProfile,
    SpriteThumTrophy,
    SpriteTier,
    SpriteChapterBg,
    SpriteInfiBg,
    SpritePVPBg
};

std::string LoadThumSprite(SpriteKind kind, int number);
/// Flags by their country and trophies by their step, "W3"; a country without a flag has an unknown one.
std::string LoadThumSprite(SpriteKind kind, const std::string& name);
