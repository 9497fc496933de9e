/// The plays that the club has learnt, and the five in use.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PageBase.h"
#include "game/records/Tactics.h"
#include "game/team/PlanRow.h"

/// One of the five places for plays in use.
class PageSetPlaySlot : public Component {
public:
    /// A place without a play is vacant as long as the club has another one to put there, or else empty.
    void Show(std::shared_ptr<VX::Data::SetPlayInfo> play, bool vacant);
    void OnOpenPopup();

private:
    std::shared_ptr<VX::Data::SetPlayInfo> info;
    Ref<Object> panelPlay, imgVacnt;
    Ref<Image> img;
    Ref<Text> txtName, txtLv;

    NAMES(PageSetPlaySlot, panelPlay, imgVacnt, img, txtName, txtLv, OnOpenPopup)
};

/// One of the plays that the club has learnt.
class SetPlayRow : public PlanRow {
public:
    void Init(std::shared_ptr<VX::Data::SetPlayInfo> play);
    void OnOpenPopup();

private:
    std::shared_ptr<VX::Data::SetPlayInfo> info;
    Ref<Text> txtLv, txtGain, txtSuccessRate, txtSuccessBonusRate;

    NAMES(SetPlayRow, txtLv, txtGain, txtSuccessRate, txtSuccessBonusRate, OnOpenPopup)
};

class PageSetPlay : public PageBase {
public:
    void Open(bool attachBG = true) override;
    void Close() override;
    /// Is called after any change of a play.
    void Init();

    // ---- Buttons
    void OnInfo();

    // ---- For the tour
    std::vector<Ref<SetPlayRow>> list;
    Ref<Object> SlotButtonPosition;

private:
    Ref<Scroll> scrollView;
    std::vector<Ref<PageSetPlaySlot>> slots;
    Ref<Text> txtSetPlayCount, txtSetPlayGain, txtCoin;

    NAMES(PageSetPlay, list, SlotButtonPosition, scrollView, slots, txtSetPlayCount, txtSetPlayGain, txtCoin, OnInfo)
};
