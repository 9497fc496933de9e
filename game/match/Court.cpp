#include "game/match/Court.h"

#include "game/core/GameInfo.h"
#include "game/core/kuUtil.h"
#include "game/match/Character_Base.h"
#include "game/match/PlayInfo.h"
#include "game/records/PlayerStat.h"

void CourtSubPlayer::Created() {
    PlayerStat row;
    row.Load(looks);
    body = Character_Base::InitHeight(row.TYPE_HEIGHT, Character_Base::Bench);
    body->object().SetParent(&object(), false);
    body->InitFace(row.TYPE_RACE, row.TYPE_SKIN, row.TYPE_FACE, row.TYPE_HAIR, row.TYPE_BEARD, row.TYPE_GLASS);
    body->InitSkin(row.TYPE_WEIGHT, 0, 0, 0, 0);
    body->InitShoes(row.TYPE_SHOES);
    if (!staff.empty()) body->InitStaff(staff);
    ani = body->Get<Animator>();
    ani->controller = controller;
}

void CourtSubPlayer::Dress(int emblemId, bool isHome) {
    body->InitEmblem(emblemId);
    body->InitUniform(false, isHome, emblemId, GameType::Regular, 0, 0);
}

void Court::Paint(int emblemId) {
    constexpr int floors = 30;
    char picture[20];
    std::snprintf(picture, sizeof picture, "arena/floor-%02d", (std::max(emblemId, 1) - 1) % floors + 1);
    for (const Ref<Floor>& floor : courtRenderers) floor->picture = picture;
    if (day) day->SetActive(!kuUtil::IsNight());
    if (night) night->SetActive(kuUtil::IsNight());
}

void Court::DressBenches(const PlayInfo& left, const PlayInfo& right) {
    for (const Ref<CourtSubPlayer>& man : courtSubPlayerLeft) man->Dress(left.emblem, !left.away);
    for (const Ref<CourtSubPlayer>& man : courtSubPlayerRight) man->Dress(right.emblem, !right.away);
}

void Court::PlayRimAni(int side, const std::string& clip) {
    if (const Ref<ClipPlayer>& rim = side < 0 ? rim_left : rim_right) rim->Play(clip);
}

void Court::PlayNetAni(int side, const std::string& trigger) {
    if (const Ref<Animator>& net = side < 0 ? net_left : net_right) net->SetTrigger(trigger);
}
