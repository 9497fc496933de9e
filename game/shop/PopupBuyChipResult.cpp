/*
 * Turns chips that the server has granted into a popup that counts them. OpenHat takes them from
 * the reward records, sends them through the stage of DraftScene and ends in Open; other callers
 * go to Open directly. Open fills the popup and, shortly after, starts the chips' flight to their
 * counter. The continuation `then` is handed along this path and runs in OnDone.
 */
#include "game/shop/PopupBuyChipResult.h"

#include "engine/core/Loop.h"
#include "game/core/Format.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/Reward.h"
#include "game/shop/DraftScene.h"
#include "game/shop/RewardIcons.h"
#include "game/shop/ShopDraft.h"
#include "game/shop/ShopNew.h"

using VX::Data::RewardInfo, VX::Data::RewardType;

FreeRoutine PopupBuyChipResult::OpenHat(std::function<void()> then) {
    auto& reward = VX::Data::Reward;
    reward.SetNextRewardList();
    const auto isChip = [](const RewardInfo& info) {
        return info.type == RewardType::DraftTicket && info.param >= 1 && info.param <= 4;
    };
    const auto chips = std::ranges::find_if(reward.list, isChip);  // dollars and gems may come along
    const int hat = reward.chestId;
    constexpr int hats = 3;
    // Without chips of kind 1 to 4, or with a hat number other than 1 to 3, the stage has nothing
    // to play, so the caller goes on at once.
    if (chips == reward.list.end() || hat < 1 || hat > hats) {
        if (then) then();
        co_return;
    }
    // Copied before the first wait: `chips` points into the shared reward list, which other code
    // may change while this routine sleeps.
    const int kind = chips->param, count = chips->num;
    while (Clock::scale == 0) co_await NextFrame{};  // the advert that has paid for it is still open
    if (!Find<MainUIManager>()) co_return;
    Screens::Open("DraftScene")->Get<DraftScene>()->Init(hat, kind, count, [kind, count, then] {
        PopupBuyChipResult& popup = Hub().Get<PopupBuyChipResult>();
        popup.Open(kuJsonTable::getLocalData("Shop_Lang", Format("REWARDTYPE_6_{0}", kind)), kind, count, then, true);
        Hub().DarkenAtOnce(popup.object());
    });
}

void PopupBuyChipResult::Open(const std::string& title, int chipNumber, int chipCount, std::function<void()> then,
                              bool revealed) {
    txtTitle->Set(title);
    glory->SetActive(!revealed);
    callback = std::move(then);
    imgChip->SetPicture(GameLook::Reward(RewardType::DraftTicket, chipNumber));
    constexpr const char* colours[] = {"#FFC83C", "#B06BFF", "#3E9CFF", "#2FDC82"};  // as on the stage
    // Kinds count from 1 and colours from 0, so kind 3 takes the third colour, at index 2. The
    // clamp gives a kind outside 1 to 4 the nearest colour.
    for (const Ref<Image>& light : lights) light->SetColour(*Colour::Read(colours[std::clamp(chipNumber, 1, 4) - 1]));
    txtChipCount->Set(Format("x {0}", chipCount));
    revealed ? OpenPopupImmediately() : OpenPopup();
    toSign->ShowFor(chipNumber, VX::Data::Account.chip[size_t(chipNumber)]);
    txtToSign->Set(toSign->chips);
    SetShown(toSign, !toSign->chips.empty());
    if (!revealed) ::SpringIn(imgChip->object(), 0.05f);
    ::SpringIn(txtChipCount->object(), 0.25f);
    ::SpringIn(toSign->object(), 0.5f);
    constexpr int icons = 5;
    After(0.3f, [self = Ref(this), chipNumber] {
        if (!self) return;
        if (auto* tab = Hub().Place<ShopNew>()->GetBelow<ShopDraft>(false))  // whose counters can be seen
            return tab->AnimationGet(chipNumber, self->imgChip->Middle(), icons);
        FlyChips(chipNumber, *self->imgChip);
    });
}

void PopupBuyChipResult::OnDone() {
    ClosePopup();
    // The callback is taken out before it runs. It may open this same popup with a new callback,
    // which clearing afterwards would wipe out, and a second OnDone finds nothing to call.
    if (const auto then = std::exchange(callback, nullptr)) then();  // may open the next hat
}
