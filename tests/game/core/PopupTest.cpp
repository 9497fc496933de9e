/*
 * Opens and closes the gallery's popups and pages by code, by button and by the back key, and
 * checks which one is in front afterwards. Popups share one backdrop, which moves among its
 * siblings to sit right behind the front popup. Callbacks add to one string, so its text shows
 * both how often and in which order they came. The lists of open popups and pages are static and
 * have to be reset after each test.
 */
#include "game/core/Gallery.h"
#include "tests/game/core/Played.h"

namespace {

class PopupTest : public Played {
protected:
    void SetUp() override {
        Played::SetUp();
        Show("Gallery");
        gallery = Find<Gallery>();
        ASSERT_TRUE(gallery) << complaints;
        Clock::scale = 1;
        // The message popup gets its own place and the others are appended in the order of the
        // tree. Since emplace_back stands in one branch of the choice, it makes no empty entry for
        // the message.
        for (Object* root : World::roots)
            for (auto* popup : root->AllBelow<PopUpController>())
                (dynamic_cast<MessagePopup*>(popup) ? message : popups.emplace_back()) = popup;
        // Before anything is opened, the backdrop is the first child beside the popups. The name
        // is checked because the other tests rely on this position.
        backdrop = popups[0]->object().Parent()->Children()[0];
        ASSERT_EQ(backdrop->name, "bgBlack");
    }
    void TearDown() override {
        // The static lists are emptied while the scene still exists; the fixture below destroys
        // it.
        PopUpController::Reset();
        PageBase::ResetPages();
        Played::TearDown();
    }
    std::function<void()> Note(std::string what) {
        return [this, what] { told += what; };
    }
    /// The popup that has the backdrop right behind it.
    Object* InFront() const {
        // A hidden backdrop means that no popup is in front. A visible one must have a sibling
        // after it, which is the front popup.
        if (!backdrop->Active()) return nullptr;
        return backdrop->Parent()->Children()[size_t(backdrop->SiblingIndex()) + 1];
    }

    Ref<Gallery> gallery;
    Ref<PopUpController> message;
    std::vector<Ref<PopUpController>> popups;
    Ref<Object> backdrop;
    std::string told;
};

}  // namespace

TEST_F(PopupTest, SpringsInAtTheGamesPace) {
    Object& popup = popups[0]->object();
    Clock::scale = 0;
    popups[0]->OpenPopup();
    Wait(1);
    EXPECT_EQ(popup.Scale().x, 0) << "the game stands still";
    EXPECT_TRUE(backdrop->Active());
    // At double pace, 0.1 real seconds are 0.2 of the game's, where the spring overshoots to about
    // 1.1. After 0.4 it rests at exactly 1.
    Clock::scale = 2;
    Wait(0.1);
    EXPECT_NEAR(popup.Scale().x, 1.1f, 0.01f);
    Wait(0.1);
    EXPECT_EQ(popup.Scale().x, 1);
    EXPECT_EQ(InFront(), &popup);
}

TEST_F(PopupTest, ClosesInStepsAndAnswersOnce) {
    Clock::scale = 0;  // closing doesn't wait for the game
    popups[0]->OpenPopup(Note("closed"));
    popups[0]->OnClose();
    // Closing has three stages: after 0.05 seconds the popup is hidden but still counts as open,
    // by 0.15 it is off the list and the backdrop is gone, and its callback comes later, by 0.65.
    Wait(0.05);
    EXPECT_FALSE(popups[0]->object().Active());
    EXPECT_TRUE(PopUpController::IsAnyOpen());
    EXPECT_TRUE(PopUpController::CloseFrontPopup()) << "the back key is for it, but it is closing already";
    Wait(0.1);
    EXPECT_FALSE(PopUpController::IsAnyOpen());
    EXPECT_FALSE(backdrop->Active());
    EXPECT_EQ(told, "");
    Wait(0.5);
    EXPECT_EQ(told, "closed");
    EXPECT_FALSE(PopUpController::CloseFrontPopup());

    // Switches the backdrop on and off by hand; a request left over from the popup would keep it
    // visible.
    gallery->SetActiveBlackBg(true, false);
    gallery->SetActiveBlackBg(false, false);
    EXPECT_FALSE(backdrop->Active()) << "popups have left nothing behind that wants it";
}

TEST_F(PopupTest, ClosingTheFrontOneShowsTheOneBehind) {
    // The distance from the start of the vector is the popup's index, so each one notes its own
    // digit.
    for (auto& popup : popups) popup->OpenPopup(Note(std::to_string(&popup - popups.data())));
    Wait(0.5);
    EXPECT_EQ(InFront(), &popups[2]->object());
    // This one lies below the front one, so its closing must not change what is in front.
    popups[1]->ClosePopup();
    Wait(0.5);
    EXPECT_EQ(InFront(), &popups[2]->object());
    Touches::PressBack();
    Wait(0.5);
    EXPECT_EQ(InFront(), &popups[0]->object());
    popups[1]->OpenPopup(Note("1"));
    PopUpController::CloseAllPopup();
    Wait(0.5);
    EXPECT_FALSE(InFront());
    // Popup 1 was closed by code, 2 by the back key, and then closing all took the reopened 1
    // before 0.
    EXPECT_EQ(told, "1210") << "the front one first";
}

TEST_F(PopupTest, OpenedTwiceItIsClosedTwice) {
    Object& popup = popups[0]->object();
    // Each opening brings its own callback, and each closing answers one of them. After the first
    // closing the same popup has to come back, with its backdrop.
    for (int times = 0; times < 2; times++) popups[0]->OpenPopup(Note("closed "));
    Wait(0.5);
    Touches::PressBack();
    Wait(0.5);
    EXPECT_EQ(InFront(), &popup) << "never a dark screen without a popup";
    EXPECT_TRUE(popup.Active());
    Touches::PressBack();
    Wait(0.5);
    EXPECT_FALSE(popup.Active());
    EXPECT_FALSE(backdrop->Active());
    EXPECT_FALSE(PopUpController::IsAnyOpen());
    EXPECT_EQ(told, "closed closed ");
}

/// Such as a complaint that came just before the next scene, which darkens itself while one is open.
TEST_F(PopupTest, WhatWentWithItsSceneIsInNobodysWay) {
    popups[0]->OpenPopup();
    Wait(0.5);
    // Destroyed without being closed, it must not count as open any longer.
    popups[0]->object().DestroyNow();
    EXPECT_FALSE(PopUpController::IsAnyOpen());
}

TEST_F(PopupTest, OpenedWhileAllOthersCloseItStaysOpen) {
    popups[0]->OpenPopup();
    popups[1]->OpenPopup();
    PopUpController::CloseAllPopup();
    // The others are still closing at this moment; their late steps must not take the new popup or
    // its backdrop with them.
    popups[2]->OpenPopup();
    Wait(0.5);
    EXPECT_EQ(InFront(), &popups[2]->object());
    EXPECT_EQ(PopUpController::openedPopupList.size(), 1u);

    PopUpController::CloseAllPopup();
    // Reopened in the middle of its own closing, it has to stay and to be listed once, not twice.
    popups[2]->OpenPopup();  // the same one has something new to say
    Wait(0.5);
    EXPECT_EQ(InFront(), &popups[2]->object());
    EXPECT_EQ(PopUpController::openedPopupList.size(), 1u);
}

TEST_F(PopupTest, AMessageTakesOneAnswer) {
    auto& popup = dynamic_cast<MessagePopup&>(*message);
    const struct {
        int buttons;
        const char* press;
        const char* answer;
    } cases[] = {{MessagePopup::Ok, "OnOkRelease", "yes"},
                 {MessagePopup::YesNo, "OnOkRelease", "yes"},
                 {MessagePopup::YesNo, "OnCancelRelease", "no"}};
    for (auto& one : cases) {
        told.clear();
        popup.Open();
        popup.SetInfo("Sell him?", one.buttons, Note("yes"), Note("no"));
        Wait(0.4);
        Press(one.press);
        // The back key comes while the popup is still closing after the button. A second answer
        // would show up as extra text in told.
        Touches::PressBack();
        Wait(0.4);
        EXPECT_EQ(told, one.answer) << one.press;
    }
}

// ---------------------------------------------------------------- Pages

namespace {

/// A page that refuses to close the first time, or fails.
struct Stubborn : PageBase {
    // Closing works from the ask with this number on, so 2 refuses once. A negative number makes
    // Close throw. The count of asks is not reset by opening again.
    int asked = 0, gives = 2;
    void Close() override {
        if (gives < 0) throw std::runtime_error("the page is broken");
        if (++asked >= gives) PageBase::Close();
    }
};

}  // namespace

TEST_F(PopupTest, PagesCloseInReverseOrder) {
    auto* first = Object::Create("first", &gallery->object())->Add<PageBase>();
    auto* second = Object::Create("second", &gallery->object())->Add<PageBase>();
    first->Open();
    second->Open();
    Touches::PressBack();
    Wait(0.1);
    EXPECT_EQ(PageBase::Front(), first);
    // The page is closed already, so closing it again must not touch the one now in front.
    second->Close();  // a late reply
    EXPECT_EQ(PageBase::Front(), first);
    second->Open();
    first->Close();  // below the other one
    EXPECT_FALSE(first->object().Active());
    EXPECT_EQ(PageBase::Front(), second) << "the back key is for the page that is seen";
    EXPECT_TRUE(PageBase::CloseFront());
    EXPECT_FALSE(second->object().Active());
    EXPECT_FALSE(PageBase::CloseFront());
}

TEST_F(PopupTest, AStubbornPageDoesntHoldUpTheOthers) {
    auto* plain = Object::Create("plain", &gallery->object())->Add<PageBase>();
    auto* stubborn = Object::Create("stubborn", &gallery->object())->Add<Stubborn>();
    plain->Open();
    stubborn->Open();
    EXPECT_FALSE(PageBase::CloseAll());
    EXPECT_EQ(PageBase::Front(), stubborn);
    EXPECT_TRUE(PageBase::CloseAll());
    stubborn->gives = -1;
    stubborn->Open();
    // The page that throws makes the result false, yet it leaves the list; otherwise it would stay
    // in front for good. The error is logged, not passed on.
    EXPECT_FALSE(PageBase::CloseAll());
    EXPECT_FALSE(PageBase::Front());
    EXPECT_NE(complaints.find("the page is broken"), std::string::npos);
    // This complaint was expected; left in place, it would fail the fixture's teardown.
    complaints.clear();
}
