/// The prize wheel: one free turn, and then one for an advert. The server has already decided where it stops.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/api/HttpRequest.h"
#include "game/core/PageBase.h"
#include "game/core/Stored.h"
#include "game/records/Spin.h"

class SpinItem : public Component {
public:
    void Show(const VX::Data::SpinInfo& prize);

private:
    Ref<Image> imgReward;
    Ref<Text> textNum;

    NAMES(SpinItem, imgReward, textNum)
};

class Spin : public PageBase {
public:
    enum Wheel { Free = 1, Advert = 2 };
    static inline Daily<bool> bSpinOfDay{"bSpinOfDay", true};  // until it was opened today
    void Open(bool attachBG = true) override;
    void SetInfo(Wheel kindNum);
    /// Does nothing while the wheel turns or a prize is being claimed. When the user leaves without claiming his prize,
    /// it is claimed for him.
    void Close() override;

    // ---- Buttons
    void OnStartRelease();
    void OnGemStartRelease();
    void OnItemGet();
    void OnPlayAd();
    void BackButton();

private:
    void Shown() override { lights = Lights(); }
    void Hidden() override;
    /// While the page is busy, nothing can be pressed, and the user can't leave it.
    void SetBusy(bool on);
    Routine Lights();
    /// Turns the wheel, on which the prizes stay upright.
    void TurnTo(float degrees);
    void Roll();
    /// The wheel has stopped: its prize stands out.
    void ShowChosen();
    void OpenPopup();
    void Claim(bool twice);
    void Ask(bool twice, VX::Http::HttpResponseCallback answered) const;
    void ShowTwice();
    /// The prize flies to its counter. Then comes the second wheel if it is due, else the page closes.
    void OnClose();

    Wheel spinKindNum = Free;
    std::shared_ptr<VX::Data::SpinInfo> prize;
    int mySpinIdx = 0;
    bool busy = false;
    float lightSpeed = 0;
    Routine lights;
    Tween roll;

    Ref<Text> labelTxt, itemNumTxt, itemTxt;
    Ref<Image> itemImg;
    Ref<Object> labelBar, spinAllObj, spinObj, tongue, btn1, btn2, bg2, popupPanel, itemObj;
    Ref<Button> btnStart, btnGemStart, backButton, adBtn, noThanksBtn;
    std::vector<Ref<SpinItem>> items;
    std::vector<Ref<Image>> lightImgs;

    NAMES(Spin, labelTxt, itemNumTxt, itemTxt, itemImg, labelBar, spinAllObj, spinObj, tongue, btn1, btn2, bg2,
          popupPanel, itemObj, btnStart, btnGemStart, backButton, adBtn, noThanksBtn, items, lightImgs, OnStartRelease,
          OnGemStartRelease, OnItemGet, OnPlayAd, BackButton)
};
