/// The order in which the five starters take the plays.
#pragma once

#include "game/core/PageBase.h"
#include "game/team/SquadInfo.h"

/// A place in that order.
class PanelOptionSlot : public Component {
public:
    Ref<Object> Check;  // marks the place that the next tap fills
    Ref<PlayerCard> card;
    Ref<Text> txtOption, txtPlays;

private:
    NAMES(PanelOptionSlot, Check, card, txtOption, txtPlays)
};

class PageTeamOption : public PageBase {
public:
    /// Opens and fills the page.
    void Init();
    void Close() override;
    void SaveAndClose() override;
    /// A card was tapped.
    void OnClickCard(const Ref<PlayerCard>& card);
    bool IsEditing() const { return bEditingMode; }

    // ---- Buttons
    void OnEdit();
    void RecommandButton();
    void OnSave();
    void OnCancel();
    void OnLeave();

    Ref<Object> panelSlots, RecommandPosition, SavePosition;  // for the tour

private:
    /// Shows the order that the club has now.
    void InitOptions();
    void Edit(std::vector<int> order);
    void ShowOrder();

    Five starters;
    std::vector<int> options;  // the starters' slots in the new order, as far as it is chosen
    bool bEditingMode = false;

    std::vector<Ref<PlayerCard>> list;
    std::vector<Ref<PanelOptionSlot>> slots;
    Ref<PanelTeamSquadInfo> panelSquadeinfo;
    Ref<Text> txtOverall, txtDesc;
    Ref<Object> panelCancelEdit, panelCancelSave, btnSave, btnLongCancel;

    NAMES(PageTeamOption, OnClickCard, panelSlots, RecommandPosition, SavePosition, list, slots, panelSquadeinfo,
          txtOverall, txtDesc, panelCancelEdit, panelCancelSave, btnSave, btnLongCancel, OnEdit, RecommandButton,
          OnSave, OnCancel, OnLeave)
};
