/// Small things that lie over the lobby's pages.
#pragma once

#include "engine/canvas/Element.h"
#include "game/core/PopUpController.h"
#include "game/people/PlayerCard.h"

/// A line of advice for moments of waiting, each time another one.
class PanelTip : public Component {
    void Shown() override;

    Ref<Text> txtTitle, txtTip;

    NAMES(PanelTip, txtTitle, txtTip)
};

/// Where the guided tour finds the button of the notice about the first draft.
class PopupNoticeDraft : public Component {
public:
    Ref<Element> OkButtonPosition;

private:
    NAMES(PopupNoticeDraft, OkButtonPosition)
};

/// How the line-up works, shown with three of the club's own men.
class PopupTip3 : public PopUpController {
    void Shown() override;

    std::vector<Ref<PlayerCard>> cards;

    NAMES(PopupTip3, cards)
};

/// The day's announcement, from the record of notices.
class PopupEventTitle : public PopUpController {
public:
    void Open();

private:
    Ref<Text> txtTitle, txtDesc;
    Ref<Image> BoxImg;

    NAMES(PopupEventTitle, txtTitle, txtDesc, BoxImg)
};

/// The club's crest and name above home; a tap tells more of the club.
class BtnTeamInfo : public Component {
public:
    void OnOpenTeamInfo();
    void OnUpdateEmblem(int emblem);
    void OnUpdateNick(const std::string& nick);

private:
    void Shown() override;

    Ref<Image> imgEmblem;
    Ref<Text> txtTeamInfo;

    NAMES(BtnTeamInfo, imgEmblem, txtTeamInfo, OnOpenTeamInfo)
};
