/*
 * Flies a reward's icons to the place where it is kept, and explains a kind of item that is new to
 * the user. AnimationGet picks target, counter and sound by kind and leaves the flight to
 * Rewards::Fly. The rest happens on arrival: counting, sound, the flash behind the dollars,
 * Introduce, and last the caller's callback. The lobby may be gone by then, so the arrival code
 * holds a Ref and tests it before each use.
 */
#include "engine/canvas/Motions.h"
#include "engine/core/Loop.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Rewards.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/lobby/RewardItem.h"
#include "game/records/Built.h"
#include "game/records/Reward.h"

using VX::Data::RewardType;

void MainUIManager::AnimationGet(int kind, glm::vec2 from, int count, std::function<void()> callback,
                                 bool updateWithTarget, bool sound) {
    struct Way {
        Ref<Object> target;
        void (MainUIManager::*toAccount)() = nullptr;
        void (MainUIManager::*toTarget)() = nullptr;
        const char* sound = nullptr;
    } way;
    switch (kind) {
        case RewardType::Dollar:
            way = {toGold, &MainUIManager::UpdateCoin, &MainUIManager::UpdateCoinWithTarget, "get_dollar_001"};
            break;
        case RewardType::Gold:
            way = {toGem, &MainUIManager::UpdateGem, &MainUIManager::UpdateGemWithTarget, GameSound::gem};
            break;
        case RewardType::Ball:
            way = {toBall, &MainUIManager::UpdateBall, &MainUIManager::UpdateBallWithTarget, "get_basketball"};
            break;
        case RewardType::Exp:
            // UpdateLevel stands in both places because the level has no separate target to count
            // to.
            way = {toExp->Active() ? toExp : Ref<Object>(&txtLevel->object()), &MainUIManager::UpdateLevel,
                   &MainUIManager::UpdateLevel};
            break;
        case RewardType::AdTicket:
        case RewardType::Cure:
        case RewardType::Pill:
        case RewardType::SetplayCoin:
        case RewardType::TacticsCoin:
            // The method pointers and the sound stay null for items: on arrival, no counter runs
            // and nothing is played.
            way.target = &Bag();
            break;
        default:
            return;
    }
    // Here, as for a kind that the switch doesn't list (DraftTicket is one), nothing flies and
    // callback is never called.
    if (!way.target) return;
    const auto update = updateWithTarget ? way.toTarget : way.toAccount;
    Rewards::Fly(GameLook::Reward(kind), from, *way.target, count, [=, self = Ref(this)](bool first) {
        // Counting, sound and flash don't look at `first`; only the explanation and the caller's
        // callback wait for it.
        if (self && update) (self.Get()->*update)();
        if (sound && way.sound) GameSound::Play(way.sound);
        if (self && kind == RewardType::Dollar) self->ShowCoinBoxFlash();
        if (self && first) self->Introduce(kind);
        if (first && callback) callback();
    });
}

Object& MainUIManager::Bag() const {
    // The loop doesn't stop at a match: with entries 0 and 2 active, entry 2 is taken.
    Ref<Object> seen = &bottomButtonPlay->object();
    for (const Ref<Object>& bag : toBag)
        if (bag && bag->Active()) seen = bag;
    return *seen;
}

void MainUIManager::Introduce(int type, int param) {
    // Meet runs whatever follows. The checks that only put the explanation off return before
    // Explain is asked, while the tour is tested after it.
    Known::Meet(type, param);
    if (newKind && newKind->OwnActive()) return;  // one at a time: this kind is explained when the user gets more of it
    if (GameInfo::IsPlaying() && bottomButtonPlay->IsOn()) return;  // it would cover the score: next time
    if (type == RewardType::Ball && VX::Data::Built.CountOwnBuilding() == 0) return;  // Mira tells it in the town
    if (!Known::Explain(type, param) || Tour::IsOn()) return;
    const std::string use = LoadChipItemText(type);
    if (use.empty()) return;
    constexpr float seconds = 5;
    // ShowOver counts game time, so the scale keeps the card up for 5 real seconds: at a scale of
    // 2 it asks for 10.
    newKind = ShowOver("NewKind", seconds * Clock::scale);
    if (newKind)
        newKind->GetBelow<RewardItem>()->Show(GameLook::Reward(type, param), use, RewardItem::NameOf(type, param));
}

void MainUIManager::ShowCoinBoxFlash() {
    if (draftScene && draftScene->Active()) return;
    // Dollar icons arrive in quick succession. Without the reset, the earlier fade would go on
    // pulling the alpha down against the new one.
    CoinBoxAnimReset();
    coinBoxAni->SetAlpha(1);
    PlayReal(FadeTo(coinBoxAni.Get(), 0, 0.25f));
}

void MainUIManager::CoinBoxAnimReset() {
    Tween::KillOf(coinBoxAni.Get());
    coinBoxAni->SetAlpha(0);
}

std::string MainUIManager::LoadChipItemText(int type) {
    constexpr std::pair<int, const char*> texts[] = {
        {RewardType::Cure, "DES_ITEMS_001"},        {RewardType::Pill, "DES_ITEMS_002"},
        {RewardType::DraftTicket, "DES_ITEMS_003"}, {RewardType::AdTicket, "DES_ITEMS_004"},
        {RewardType::Ball, "DES_ITEMS_005"},        {RewardType::SetplayCoin, "DES_ITEMS_006"},
        {RewardType::TacticsCoin, "DES_ITEMS_007"}};
    for (const auto& [item, key] : texts)
        if (item == type) return kuJsonTable::getLocalData("Shop_Lang", key);
    // Kinds without an entry, such as Dollar and Gold, get an empty text, and Introduce then shows
    // nothing.
    return "";
}
