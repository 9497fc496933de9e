/*
 * Claims what a club can fetch day by day, such as the attendance gift, free dollars, advert
 * rewards, wheel prizes and parcels, while the requests are refused, lost or late, and checks that
 * each is granted once. The usual path is to found a club, start a Person, note a balance, disturb
 * one request, press the button and compare. Disturb must come before the press it is meant for,
 * and Pass moves the time on so that a claim is due again. ExpectAgreement mostly comes last, when
 * late answers have had time to arrive. Some tests put their own function in HttpRequest::post,
 * which then sees every request.
 */
#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/api/Gifts.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/Badge.h"
#include "game/records/Inventory.h"
#include "game/records/Mail.h"
#include "game/records/PlayerList.h"
#include "game/records/Reward.h"
#include "game/records/Spin.h"
#include "game/shop/FreeReward.h"
#include "game/shop/GiftBox.h"
#include "game/shop/PopupInventory.h"
#include "game/shop/Spin.h"
#include "tests/play/PlayTest.h"

namespace {

namespace Data = VX::Data;

/// What a club gets every day. Whatever becomes of the first try, it gets it once, and the screens say so.
class DailyTest : public PlayTest {
protected:
    // Needs the offer to watch an advert on the screen. It closes the advert only after txtEarned
    // has appeared, so that the reward has been earned by then.
    static void Watch(Person& person) {
        person.Tap("Shop_Lang.AD_WATCH");
        person.Find("txtEarned");
        person.Tap("btnClose");
        person.Wait(1);
    }
};

TEST_F(DailyTest, EachDayBringsItsGift) {
    Person::FoundClub(folder);
    // Each day has its own trouble and its own gift, and the rows must stay in this order: the
    // text for tomorrow is the gift of the next row, X150 for the 150 balls and X2 for the 2
    // chips. The counters are functions because they are read before and after the claim.
    const struct {
        Trouble trouble;
        std::function<int64_t()> counter;
        int gift;
        const char* tomorrow;
    } days[] = {{Refused, [] { return Data::Account.chip[2]; }, 10, "X150"},
                {Lost, [] { return int64_t(Data::Account.ball); }, 150, "X2"},
                {Late, [] { return Data::Account.chip[2]; }, 2, "X3"}};
    for (const auto& [trouble, counter, gift, tomorrow] : days) {
        SCOPED_TRACE(trouble);
        // The folder isn't emptied between the rounds, so it is the same club that comes back a
        // day later.
        Pass(aDay);
        Disturb("/attendDaily", trouble);
        Person person({folder});
        person.WaitFor([] { return Find<MainUIManager>(); }, "lobby", 60);
        const int64_t before = counter();
        // Only a refusal shows a message and needs the player: he confirms it, finds the alarm
        // still on at home and opens the gift himself. In the other two cases the gift must come
        // up without his help.
        if (trouble == Refused) {
            Confirm(person, trouble);
            GoHome(person);
            EXPECT_TRUE(person.Sees("alarmAttendance"));
            person.Tap("tomorrow");
        }
        person.Find("btnGet");
        person.Wait(1);
        // The hasty second tap must not fetch the gift twice; the exact sum further down would
        // show it.
        person.impatient = true;
        if (trouble != Refused) Known::matches = 1;  // on his first evening
        person.Tap("btnGet");
        person.impatient = false;
        person.Find("popupAttendanceTomorrow");
        // This value is global, so it is put back as soon as the pop-up is there; otherwise the
        // rest of the test would run as a first evening.
        Known::matches = Known::all;
        person.Wait(1);
        EXPECT_EQ(person.Read("txtQuantity"), tomorrow);
        // Both ways out are used in turn, the back key and the button, and each must close the
        // whole gift.
        trouble == Lost ? person.PressBack() : person.Tap("Common_Lang.CONFIRM");
        person.Wait(1);
        EXPECT_FALSE(person.Sees("popupAttendance"));
        EXPECT_EQ(counter(), before + gift);
        GoHome(person);
        EXPECT_FALSE(person.Sees("alarmAttendance"));
        EXPECT_TRUE(person.Sees("signHim")) << "the first day's chips pay him";
        person.Look("home-" + std::to_string(trouble));

        person.Tap("tomorrow");
        person.Find("btnConfirm");
        // The pop-up can still be opened after the gift was fetched, but only to look at: it has
        // no button to get anything.
        EXPECT_FALSE(person.Sees("btnGet"));
        Close(person, "popupAttendance");
        ExpectAgreement();
    }
}

TEST_F(DailyTest, WhomTheGiftPaysIsSignedAtHome) {
    Person::FoundClub(folder);
    Pass(aDay);
    Person person({folder});
    person.GoOnUntil([&] { return person.Sees("btnGet"); }, "gift");
    Preferences::Set("bTUTO_DRAFT_AGREE", 1);  // as the tour leaves it
    person.Tap("btnGet");
    person.Tap("Common_Lang.CONFIRM");
    GoHome(person);
    // Counted after the gift and before the signing, so that exactly one more player proves that
    // the chips were enough and he was signed once.
    const size_t players = Data::PlayerList.list.size();
    person.Tap("signHim");
    person.Tap("btnBuyPosition");
    person.Tap("tabToContinue");
    person.Wait(1);
    EXPECT_EQ(Data::PlayerList.list.size(), players + 1);
    EXPECT_TRUE(person.Sees("btnRegularGame"));
    EXPECT_FALSE(person.Sees("signHim"));
    ExpectAgreement();
}

TEST_F(DailyTest, WhoHasFetchedTheDaysGiftIsNotLedToItAgain) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    // Without the stored date the game can't tell from its preferences that today's gift is done.
    // It must know that from elsewhere, or the pop-up would return after being closed.
    Preferences::Delete("ATTENDACE_DATE");  // as in a new club's first match, which no popup interrupts
    person.Tap("tomorrow");
    person.Find("popupAttendance");
    Close(person, "popupAttendance");
    person.Wait(1);
    EXPECT_FALSE(person.Sees("popupAttendance"));
}

TEST_F(DailyTest, TheGiftWaitsAtHomeWhileHeWantsToPlay) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    person.Tap("btnRegularGame");
    person.Find("btnGameStart");
    Preferences::Delete("ATTENDACE_DATE");
    // Asks for the pop-ups while the start of a game is on the screen. The gift must hold back now
    // and come by itself once he has gone back.
    Hub().CheckPopup();
    person.Wait(1);
    EXPECT_FALSE(person.Sees("popupAttendance"));
    person.PressBack();
    person.Find("popupAttendance");
}

TEST_F(DailyTest, DollarsComeBackAndAdvertsBringMore) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    for (const Trouble trouble : {Refused, Lost, Late}) {
        SCOPED_TRACE(trouble);
        person.Tap("Main_Lang.MAIN_PAGE_04");
        person.Find("popupFreeReward");
        person.Wait(1);
        const uint64_t dollars = Data::Account.money;
        Press(person, "freeButton", "/getFreeReward", trouble);
        // Exactly one payment whatever became of the request: with 1,500 more a repeated claim
        // would show.
        EXPECT_EQ(Data::Account.money, dollars + 1500);
        EXPECT_FALSE(person.Find("freeButton").Get<Button>()->Interactable());
        EXPECT_TRUE(person.Sees("panelTime"));
        EXPECT_EQ(person.Read("numBottomText"), "+ 1,500") << "what is worth the wait";

        const std::string before = Purse();
        Disturb("/getAdReward", trouble);
        person.Tap("txtGetBtn", 0);
        Watch(person);
        Confirm(person, trouble);
        // A refused advert reward leaves the purse as it was, and another advert has to be
        // watched. In the other two cases the reward must still arrive from the first one.
        if (trouble == Refused) {
            EXPECT_EQ(Purse(), before);
            person.Tap("txtGetBtn", 0);
            Watch(person);
        }
        person.WaitFor([&] { return Purse() != before; }, "reward");
        // Leaves time for a second answer, so that a double payment would be in the account before
        // the agreement is checked.
        person.Wait(2);
        Close(person, "popupFreeReward");
        ExpectAgreement();
        // Four hours and a minute later the dollars are ready again for the next trouble; the same
        // club goes through all three.
        Pass(4 * anHour + 60);
    }
}

TEST_F(DailyTest, WhetherTheLadderBeginsAnewIsAskedOnce) {
    // Both rewards are taken while the club is founded, so the dollars are already being waited
    // for and the ladder has been used when the Person arrives.
    Person::FoundClub(folder, [] {
        Person::Ask(VX::Http::AdReward::GetFreeReward);
        Person::Ask(VX::Http::AdReward::GetAdReward);
    });
    Person person({folder});
    GoHome(person);
    int questions = 0;
    // Counts the questions and passes each request on unchanged. It is put in only after the way
    // home, so what was asked at login doesn't count.
    VX::Http::HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        questions += uri.ends_with("/adreward/getInfo");
        usual(uri, form, std::move(done));
    };
    Pass(5 * anHour);  // the dollars are back before he looks
    person.Tap("Main_Lang.MAIN_PAGE_04");
    person.Find("popupFreeReward");
    person.Wait(1);
    EXPECT_FALSE(Data::AdReward.list[1]->available);
    // With the 5 hours from before this makes 12 hours and a minute. Only now may the second entry
    // of the ladder be available again.
    Pass(7 * anHour + 60);
    person.WaitFor([] { return Data::AdReward.list[1]->available; }, "ladder");
    // If the question were repeated in every frame until the answer came, or afterwards, the count
    // would go beyond one.
    person.Wait(1);
    EXPECT_EQ(questions, 1);
}

TEST_F(DailyTest, TheWheelPaysOnce) {
    for (const Trouble trouble : {Refused, Lost, Late}) {
        SCOPED_TRACE(trouble);
        // A club can't spin again on the same day, so each trouble gets a new one.
        std::filesystem::remove_all(folder);
        Person::FoundClub(folder);
        Person person({folder});
        GoHome(person);
        person.Tap("btnSpinofWheel");
        person.Find("btnStart");
        person.Wait(1);
        const std::string before = Purse();
        // The second tap must not start the wheel again, and the back key must not close the page
        // while it turns.
        person.impatient = true;
        person.Tap("btnStart");
        person.impatient = false;
        person.PressBack();
        EXPECT_TRUE(person.Sees("spinPage")) << "it turns";
        person.Find("noThanksBtn");
        person.Wait(1);
        // The prize is visible but not yet paid; the button pressed next sends the claim.
        EXPECT_EQ(Purse(), before);
        Press(person, "noThanksBtn", "/spin/getFreeReward", trouble);
        EXPECT_NE(Purse(), before);

        const std::string once = Purse();
        person.Find("btnGemStart");
        person.Tap("btnGemStart");
        Watch(person);
        person.Find("noThanksBtn");
        Disturb("/spin/getGemReward", trouble);
        person.Tap("adBtn");
        Watch(person);
        Confirm(person, trouble);
        // After a refusal the prize of the second wheel is still there and is taken without an
        // advert. If the answer is lost or late, the game must finish by itself and leave the
        // wheel.
        if (trouble == Refused) {
            EXPECT_EQ(Purse(), once);
            person.Tap("noThanksBtn");
        }
        person.WaitFor([&] { return !person.Sees("spinPage"); }, "end of the wheel");
        EXPECT_NE(Purse(), once);
        person.Wait(2);
        EXPECT_FALSE(person.Find("btnSpinofWheel").Get<Button>()->Interactable());
        // The slots of both wheels are compared along with the purse, because two different slots
        // might leave the same sums. Slots 3 and 5 would read ", slots 35".
        ExpectAgreement([] {
            const auto& wheels = Data::Spin;
            return Purse() + ", slots " + std::to_string(wheels.freeSpinIndex) + std::to_string(wheels.gemSpinIndex);
        });
    }
}

TEST_F(DailyTest, WhoLeavesThePrizeOfTheWheelHasItAllTheSame) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    person.Tap("btnSpinofWheel");
    person.Tap("btnStart");
    person.Find("noThanksBtn");
    const std::string before = Purse();
    person.PressBack();
    EXPECT_FALSE(person.Sees("spinPage"));
    // The page is already closed here, so the prize has to be claimed without the player's doing.
    person.WaitFor([&] { return Purse() != before; }, "prize");
    person.Wait(2);
    EXPECT_FALSE(person.Find("btnSpinofWheel").Get<Button>()->Interactable());
    ExpectAgreement();
}

TEST_F(DailyTest, ATicketIsSpentOnceHoweverOftenItIsPressed) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    const int tickets = Data::Inventory.GetNum(Data::RewardType::AdTicket);
    // One ticket wouldn't be enough for this test: a second spending could then fail for want of a
    // ticket and go unnoticed.
    ASSERT_GT(tickets, 1);
    int rewards = 0;
    Disturb("/inventory/use", Late);
    Hub().WatchAd([&] { rewards++; });
    person.Tap("Shop_Lang.AD_USE_TICKET");
    // The late answer leaves a gap in which the loading screen would keep the second tap away.
    // Hiding it lets the tap reach the button while the first use is still open.
    Hub().HideLoading();  // as the answer to any other request does
    person.Tap("Shop_Lang.AD_USE_TICKET");
    person.Wait(4);
    EXPECT_EQ(rewards, 1);
    EXPECT_EQ(Data::Inventory.GetNum(Data::RewardType::AdTicket), tickets - 1);
}

/// The server has granted it, and the game is killed before it hears so.
TEST_F(DailyTest, WhoIsKilledRightAfterAClaimHasItOnce) {
    // begin is null where the reward can be claimed as soon as the page is open; the wheel has to
    // be turned first.
    const struct {
        const char *request, *open, *begin, *claim;
    } claims[] = {{"/getFreeReward", "Main_Lang.MAIN_PAGE_04", nullptr, "freeButton"},
                  {"/spin/getFreeReward", "btnSpinofWheel", "btnStart", "noThanksBtn"}};
    for (const auto& claim : claims) {
        SCOPED_TRACE(claim.request);
        std::filesystem::remove_all(folder);
        Person::FoundClub(folder);
        std::string before;
        int granted = 0;
        {
            // The inner block stands for the life of one game: at its end the Person is destroyed
            // while the claim is still unanswered for him.
            Person person({folder});
            GoHome(person);
            before = Purse();
            person.Tap(claim.open);
            if (claim.begin) person.Tap(claim.begin);
            // The claim goes to the server as usual, but its answer is only counted and never
            // handed to the game. All other requests pass untouched. The counter lives outside the
            // block, so an answer may still come in when the Person has gone.
            VX::Http::HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
                if (!uri.ends_with(claim.request)) return usual(uri, form, done);
                usual(uri, form, [&granted](auto) { granted++; });
            };
            person.Tap(claim.claim);
            EXPECT_EQ(Purse(), before);
        }
        // Must be undone before the next Person starts, or his claims would lose their answers
        // too.
        VX::Http::HttpRequest::post = usual;
        EXPECT_EQ(granted, 1);
        Person person({folder});
        GoHome(person);
        const std::string after = Purse();
        // The new start has to bring the reward from the server's account, and the button must be
        // closed, so that he can't claim it a second time.
        EXPECT_NE(after, before);
        if (claim.begin) {
            EXPECT_TRUE(person.Sees("btnSpinBlock"));
        } else {
            person.Tap(claim.open);
            EXPECT_FALSE(person.Find(claim.claim).Get<Button>()->Interactable());
        }
        ExpectAgreement();
        // The purse must not have grown since he came home, which a claim repeated in the
        // background would cause.
        EXPECT_EQ(Purse(), after);
    }
}

/// The red dot tells of a letter, so the first look must not fall on the empty side of the mailbox.
TEST_F(DailyTest, TheMailboxOpensWhereSomethingWaits) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    person.Tap("Main_Lang.MENU_SUB_008");
    person.Find("Attend_Lang.MAIL_READ");
    EXPECT_FALSE(person.Sees("empty"));
}

TEST_F(DailyTest, ParcelsThatWerentToldAreAskedForAgain) {
    // The code puts a parcel into the box before the Person starts, so an empty list can only come
    // from the refused request.
    Person::FoundClub(folder, [] { Person::Ask(VX::Http::GiftBox::GetCodeGift, "BUZZER"); });
    Person person({folder});
    GoHome(person);
    Disturb("/giftbox/getList", Refused);
    person.Tap("Main_Lang.MENU_SUB_008");
    Confirm(person, Refused);
    EXPECT_TRUE(person.Sees("empty"));
    // Going to the letters and back makes the game ask for the list again; without that, the
    // parcel would stay hidden after one failure.
    person.Tap("Attend_Lang.MAIL_TAB_LETTERS");
    person.Tap("Attend_Lang.MAIL_TAB_GIFTS");
    person.Find("countTxt");
}

TEST_F(DailyTest, ParcelsAreEmptiedOnce) {
    Person::FoundClub(folder, [] {
        for (const char* code : {"BUZZER", "ENCORE", "STREET"}) Person::Ask(VX::Http::GiftBox::GetCodeGift, code);
    });
    Person person({folder});
    GoHome(person);
    // Returns copies, so the values taken here stay as they were while the account changes.
    const auto held = [] { return std::tuple(Data::Account.ball, Data::Account.chip[3], Data::Account.cash); };
    const auto [balls, chips, gems] = held();
    person.Tap("Main_Lang.MENU_SUB_008");
    person.Find("countTxt");
    person.Wait(1);
    const auto button = [&] { return person.Find("btn", 0).Get<Element>()->Middle().y; };
    const float thumb = button();
    for (const Trouble trouble : {Refused, Lost, Late}) {
        const size_t left = Data::GiftBox.list.size();
        // The list moves up after each parcel, so the first button must be within one pixel of its
        // old height and the thumb can stay where it is.
        EXPECT_NEAR(button(), thumb, 1) << "the next button comes to where the last one was";
        Press(person, "btn", "/getGift", trouble);
        // Three parcels become two, one and none, one for each trouble; a parcel emptied twice
        // would show in the sums after the loop.
        EXPECT_EQ(Data::GiftBox.list.size(), left - 1) << trouble;
        if (person.Sees("popupBuyChipResult")) person.Tap("Common_Lang.CONFIRM");
    }
    EXPECT_EQ(held(), std::tuple(balls + 200, chips + 5, gems + 30));
    EXPECT_TRUE(person.Sees("empty"));
    person.Tap("Attend_Lang.MAIL_TAB_LETTERS");
    person.Wait(1);
    // Asks for the account again, as a login would. The letters have just been looked at, so the
    // server's answer must not bring the red dot back.
    Person::Ask(VX::Http::Account::GetInfo);
    EXPECT_FALSE(Data::MailBox.newNotice) << "a letter that was seen is news again at the next login";
    Hub().Open<MainNoticePopup>();
    person.Tap("date", 0);
    EXPECT_EQ(person.Read("title"), Data::MailBox.list[0]->title);
    Close(person, "mainNoticeDetailPopup");
    Close(person, "mainNoticePopup");
    while (!Data::MailBox.list.empty()) {
        const size_t left = Data::MailBox.list.size();
        person.Tap("Attend_Lang.MAIL_READ", 0);
        EXPECT_EQ(person.Read("title"), Data::MailBox.list[0]->title);
        Close(person, "mainNoticeDetailPopup");
        person.Tap("Attend_Lang.MAIL_DELETE", 0);
        // The next round takes the first letter again, so it has to wait until the deleted one has
        // left the list; otherwise it would read and delete the same letter twice.
        person.WaitFor([&] { return Data::MailBox.list.size() < left; }, "end of the letter");
        person.Wait(1);
    }
    EXPECT_TRUE(person.Sees("empty"));
    Close(person, "giftBoxPopup");
    ExpectAgreement();

    person.Tap("btnInventory");
    person.Find("popupInventory");
    person.Wait(1);
    // The seventh entry of the inventory shows the same chips as chip[3] in the account, now with
    // the 5 from the parcels.
    EXPECT_EQ(person.Find("list", 6).GetBelow<Text>()->Get(), std::to_string(chips + 5));
}

/// For the eyes: PLAY_PICTURES=folder keeps these screens in English and Arabic.
TEST_F(DailyTest, GiftsCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    Person::FoundClub(folder, [] {
        for (const char* code : {"BUZZER", "ENCORE"}) Person::Ask(VX::Http::GiftBox::GetCodeGift, code);
    });
    for (const char* language : {"EN", "AR"}) {
        // A day passes before each language, so that the same club has a gift to fetch and a wheel
        // to turn again.
        Pass(aDay);
        Person person({folder, language, 540, 960});
        person.Find("btnGet");
        person.Wait(1.5f);
        person.Look("80-check-in");
        person.Tap("btnGet");
        person.Find("popupAttendanceTomorrow");
        person.Wait(1);
        person.Look("81-tomorrow");
        GoHome(person);
        const std::pair<const char*, Ref<Object>> screens[] = {{"83-free", Hub().Place<FreeRewardPopup>()},
                                                               {"88-parcels", Hub().Place<GiftBox>()},
                                                               {"90-inventory", Hub().Place<PopupInventory>()},
                                                               {"92-letters", Hub().Place<MainNoticePopup>()}};
        for (const auto& [name, screen] : screens) {
            MainUIManager::Open(screen);
            person.Wait(1.5f);
            person.Look(name);
            PopUpController::CloseAllPopup();
            person.Wait(1);
        }
        // The letters are replaced by one made here, only in the game's memory, so that the
        // picture always shows the same text with a time three hours back.
        Data::MailBox.list = {std::make_shared<Data::MailInfo>()};
        Data::MailBox.list[0]->title = "A new hall";
        Data::MailBox.list[0]->msg = "Your fans have asked for it.";
        Data::MailBox.list[0]->time = LocalTime::Now(-3 * anHour);
        Hub().Get<MainNoticeDetailPopup>().Open(Data::MailBox.list[0]);
        person.Wait(1.5f);
        person.Look("91-letter");
        PopUpController::CloseAllPopup();
        person.Wait(1);
        Hub().Open<Spin>();
        person.Wait(1.5f);
        person.Look("85-wheel");
        person.Tap("btnStart");
        person.Find("noThanksBtn");
        person.Wait(1);
        person.Look("86-prize");
        person.Tap("noThanksBtn");
        person.Find("btnGemStart");
        person.Wait(1);
        person.Look("87-second-wheel");
    }
}

}  // namespace
