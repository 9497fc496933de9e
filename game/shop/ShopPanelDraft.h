/// A player of the draft, whom the club can sign for chips.
#pragma once

#include "game/core/Stored.h"
#include "game/people/PlayerCard.h"
#include "game/records/Shop.h"

class ShopPanelDraft : public Component {
public:
    void Init(std::shared_ptr<VX::Data::DraftInfo> info);
    void OnClick();
    /// Signs him without opening his page, which the user has already seen elsewhere.
    void Sign();
    /// The player can still be signed, and the club has the chips for him.
    bool IsAffordable() const;
    /// On the first evening, the user's chips suffice for any of several players. All of them stand out, so that he
    /// sees that he can choose.
    void ShowChoice();

    Ref<Object> panelOwned;  // the player is in the club already
    /// After the tour the user is told once what chips are for.
    static inline Stored<bool> isNoticeDue{"bTUTO_DRAFT_AGREE"};

private:
    void Explain();
    void Buy(const std::shared_ptr<VX::Data::DraftInfo>& offer);
    void OnBuy(VX::Data::DraftInfo& offer);

    std::shared_ptr<VX::Data::DraftInfo> info;
    bool super = false;   // of the super draft
    bool buying = false;  // waits for the server's answer

    Ref<PlayerCard> card;
    Ref<Text> txtPrice;
    Ref<Image> imgType;
    Ref<Button> btn;
    Ref<Object> panelDeactive, objNew, choice;

    NAMES(ShopPanelDraft, panelOwned, super, card, txtPrice, imgType, btn, panelDeactive, objNew, choice, OnClick)
};
