/// The mailbox: parcels with gifts, and letters to read.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"
#include "game/records/Mail.h"

class GiftList : public Component {
public:
    void SetInfo(std::shared_ptr<VX::Data::GiftInfo> gift);
    void OnGetRelease();

private:
    /// Its content flies to where it is kept; a hat is opened first.
    void Unpack();

    std::shared_ptr<VX::Data::GiftInfo> gift;
    Ref<Image> img;
    Ref<Text> messageTxt, timeTxt, countTxt;
    Ref<Button> btn;

    NAMES(GiftList, img, messageTxt, timeTxt, countTxt, btn, OnGetRelease)
};

class MailList : public Component {
public:
    void SetInfo(std::shared_ptr<VX::Data::MailInfo> mail);
    void OnRelease();
    void OnDeleteRelease();

private:
    std::shared_ptr<VX::Data::MailInfo> mailInfo;
    Ref<Text> messageTxt, timeTxt;

    NAMES(MailList, messageTxt, timeTxt, OnRelease, OnDeleteRelease)
};

class GiftBox : public PopUpController {
public:
    enum Tab { Gifts, Mails };
    /// The open tab's rows, from the records.
    void ResetList();
    /// A tab was switched on or off.
    void OnTabRelease(int tab);

private:
    void Shown() override;
    void Hidden() override;
    /// Asks for each list once at an opening.
    void ShowTab(int tab);

    bool asked[2] = {};
    std::vector<Ref<Toggle>> toggleButtonArr;
    std::vector<Ref<GiftList>> giftList;
    std::vector<Ref<MailList>> mailList;
    Ref<Object> listView, empty;

    NAMES(GiftBox, toggleButtonArr, giftList, mailList, listView, empty, OnTabRelease)
};

/// A letter in full, with a link if it has one.
class MainNoticeDetailPopup : public PopUpController {
public:
    void Open(std::shared_ptr<VX::Data::MailInfo> mail);
    void OnLink();

private:
    std::shared_ptr<VX::Data::MailInfo> mailInfo;
    Ref<Text> title, msg, date;
    Ref<Object> btnLink;

    NAMES(MainNoticeDetailPopup, title, msg, date, btnLink, OnLink)
};
