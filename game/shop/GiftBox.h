/// The mailbox: parcels with gifts, and letters to read.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/core/PopUpController.h"
#include "game/records/Mail.h"

class GiftList : public Component {
public:
    void SetInfo(std::shared_ptr<VX::Data::GiftInfo> gift);
    void OnGetRelease();

private:
    void Unpack(const VX::Data::GiftInfo& parcel);

    /// The row whose parcel the server has been asked for. Until it has answered, no other one can be taken: the rows
    /// then move up and hold other parcels.
    static inline Ref<GiftList> receiving;

    std::shared_ptr<VX::Data::GiftInfo> gift;
    Ref<Image> img;
    Ref<Text> messageTxt, timeTxt, countTxt;
    Ref<Object> cup;  // the winners of the cup of nations, for a gift from the bet on it
    std::vector<Ref<Image>> winners;
    Ref<Button> btn;

    NAMES(GiftList, img, messageTxt, timeTxt, countTxt, cup, winners, btn, OnGetRelease)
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
    /// Fills the open tab from the records.
    void ResetList();
    /// A tab was switched on or off.
    void OnTabRelease(int tab);

private:
    void Shown() override;
    void Hidden() override;
    /// Loads the tab's list the first time that it is shown since the popup was opened.
    void ShowTab(int tab);

    bool asked[2] = {};
    Cancellation changed;  // since the list was last filled
    std::vector<Ref<Toggle>> toggleButtonArr;
    std::vector<Ref<GiftList>> giftList;
    std::vector<Ref<MailList>> mailList;
    Ref<Object> listView, empty;

    NAMES(GiftBox, toggleButtonArr, giftList, mailList, listView, empty, OnTabRelease)
};

/// A letter's title and date; a tap opens it.
class MainNoticeList : public Component {
public:
    void SetInfo(std::shared_ptr<VX::Data::MailInfo> mail);
    void OnRelease();

private:
    std::shared_ptr<VX::Data::MailInfo> mailInfo;
    Ref<Text> title, date;

    NAMES(MainNoticeList, title, date, OnRelease)
};

/// The letters alone, without parcels. The settings lead here.
class MainNoticePopup : public PopUpController {
    void Shown() override;
    void Hidden() override;
    void DrawList();

    Cancellation changed;
    std::vector<Ref<MainNoticeList>> list;
    Ref<Object> listView, empty;

    NAMES(MainNoticePopup, list, listView, empty)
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
