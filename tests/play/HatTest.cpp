/*
 * Buys hats, chips and supplies in the shop and checks that the screens, the client's figures and
 * the server's agree afterwards. A test founds a club, opens one shop tab on its own and taps its
 * way through a purchase, in some cases with the request disturbed or the game ended in the
 * middle. Hat openings are followed to the result window, which is compared with the chips counted
 * before the purchase. The figures live in the shared Data tables, which the server's answers
 * overwrite, so what is to be compared must be noted beforehand.
 */
#include <numeric>

#include "game/api/Account.h"
#include "game/api/Gifts.h"
#include "game/api/Shop.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/Inventory.h"
#include "game/records/Reward.h"
#include "game/shop/DraftScene.h"
#include "game/shop/ShopPanelChipShop.h"
#include "game/shop/ShopPanelHat.h"
#include "tests/play/PlayTest.h"

namespace {

namespace Data = VX::Data;
using Data::RewardType;

/// Hats, the chip shop and supplies.
class HatTest : public PlayTest {
protected:
    /// The goods of a tab of the shop, without the page around them.
    static Object& Enter(Person& person, const char* tab) {
        person.Find("btnRegularGame");
        person.Wait(1);
        // The renewal has to be asked for before the panels below are filled, since they take
        // their rows from the shop's tables.
        Person::Ask(VX::Http::Shop::GetChipShopRenewal);
        Hub().Place<PlayPage>()->SetActive(false);
        Hub().ShowTabs(false);  // which the page would leave room for
        Object* goods = Screens::Open(tab, Hub().pageGroup.Get());
        // Pairs panels and rows by position. Spare rows are ignored, a missing one throws, and a
        // tab without panels of a kind simply skips that call.
        const auto fill = [](const auto& panels, const auto& rows) {
            for (size_t i = 0; i < panels.size(); i++) panels[i]->Init(rows.at(i));
        };
        fill(goods->AllBelow<ShopPanelHat>(), Data::Shop.hatTable);
        fill(goods->AllBelow<ShopPanelChipShop>(), Data::Shop.chipshopTable);
        person.Wait(0.5f);
        return *goods;
    }
    /// For what has no name of its own.
    static void Touch(Person& person, const Component& thing) {
        // The middle is read after this wait, so that a window still sliding or a list still
        // scrolling has had time to settle and the touch lands where the thing now is.
        person.Wait(0.5f);
        Touches::Down(0, thing.Get<Element>()->Middle());
        person.Wait(0.1f);
        Touches::Up(0);
        person.Wait(0.1f);
    }
    /// The best one, which always costs gems.
    static constexpr uint64_t price = 250;
    static void BuyHat(Person& person) {
        person.Tap("panelPrice");
        person.Tap("ButtonPosition");
    }
    /// What the club has, as the client knows it and then as the server does.
    static std::string Told() {
        // One line of text for everything makes a single comparison enough, and a failure prints
        // both purses in full. The chips are numbered from 1 to 4; index 0 is left out.
        std::ostringstream all;
        all << Data::Account.cash << " gems, " << Data::Account.money << " dollars, chips";
        for (int kind = 1; kind <= 4; kind++) all << " " << Data::Account.chip[size_t(kind)];
        all << ", coins " << Data::Inventory.GetNum(RewardType::SetplayCoin);
        return all.str();
    }
    // Fetches everything anew into the same tables that Told reads. The client's own view must
    // therefore be stored before this is called; called afterwards, Told would only repeat the
    // server's figures.
    static std::string ToldByServer() {
        Person::Ask(VX::Http::Account::Login);
        Person::Ask(VX::Http::Account::GetInfo);
        Person::Ask(VX::Http::Inventory::List);
        return Told();
    }
    /// Looks on, or skips after so many seconds, and reads what he got: it is what his purse has gained.
    static void SeeHatOpened(Person& person, const std::array<int, 5>& chipsBefore, float skipAfter = 0) {
        // The chips passed in must have been counted before the purchase, as the client may
        // already have added the new ones by the time the opening is seen.
        person.WaitFor([] { return Find<DraftScene>(); }, "opening");
        EXPECT_FALSE(person.Sees("popupBuyChipResult"));
        if (skipAfter > 0) {
            person.Wait(skipAfter);
            person.Tap("panelSkip");
        }
        person.Find("popupBuyChipResult");
        EXPECT_FALSE(Find<DraftScene>());
        // Neither a stopped clock nor one at the ordinary speed of 1 passes: the quicker pace must
        // be back once the opening is over.
        EXPECT_GT(Clock::scale, 1) << "the game goes on";
        int kinds = 0;
        // With 3 chips of kind 1 before, and now 3 of kind 1 and 4 of kind 2, only kind 2 differs:
        // the window must read "x 4" and show the picture of that kind. A second kind that changed
        // would make the count 2 and fail.
        for (size_t kind = 1; kind <= 4; kind++) {
            const int gained = Data::Account.chip[kind] - chipsBefore[kind];
            if (!gained) continue;
            kinds++;
            EXPECT_EQ(person.Read("txtChipCount"), Format("x {0}", gained));
            EXPECT_EQ(person.Find("imgChip").Get<Image>()->PictureName(),
                      GameLook::Reward(RewardType::DraftTicket, int(kind)));
        }
        EXPECT_EQ(kinds, 1);
        person.Tap("Common_Lang.CONFIRM");
        // Waits until the window is gone, so that the caller's next tap reaches the shop and not
        // the closing window.
        person.WaitFor([&] { return !person.Sees("popupBuyChipResult"); }, "shop");
    }
};

TEST_F(HatTest, OneHatAfterTheOtherIsOpened) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person, "ShopDraft");
    const uint64_t gems = Data::Account.cash;
    auto chips = Data::Account.chip;
    person.Tap("panelFree");
    SeeHatOpened(person, chips);
    EXPECT_EQ(Data::Account.cash, gems);
    // Skips at different points of the opening. The three purchases cost 750 gems together, while
    // the free hat before them costs none.
    for (const float skipAfter : {0.1f, 2.f, 4.f}) {
        SCOPED_TRACE(skipAfter);
        chips = Data::Account.chip;
        const auto isSure = [](const auto& chips) { return chips.percent == 100; };
        // The last hat has an entry of 100 percent before the first purchase and none before the
        // later ones, so buying must also renew the odds. Comparing floats is exact here because
        // both sides come from the same literal.
        EXPECT_EQ(std::ranges::any_of(Data::Shop.hatTable.back()->odds, isSure), skipAfter == 0.1f) << "the first one";
        BuyHat(person);
        SeeHatOpened(person, chips, skipAfter);
    }
    EXPECT_EQ(Data::Account.cash, gems - 3 * price);
    const std::string here = Told();
    EXPECT_EQ(ToldByServer(), here);
}

/// The opening waits until the advert is closed; both stop the game, and afterwards it goes on.
TEST_F(HatTest, AnAdvertPaysForAHat) {
    Person::FoundClub(folder);
    Person person({folder});
    const auto hats = Enter(person, "ShopDraft").AllBelow<ShopPanelHat>();
    auto chips = Data::Account.chip;
    person.Tap("panelAD");
    person.Tap("Shop_Lang.AD_WATCH");
    person.WaitFor([&] { return person.Sees("txtEarned"); }, "reward", 40);
    // The reward is earned but the advert is still open: even after two more seconds the opening
    // must not have begun.
    person.Wait(2);
    EXPECT_FALSE(Find<DraftScene>());
    person.Tap("btnClose");
    SeeHatOpened(person, chips, 1);
    EXPECT_FALSE(person.Sees("panelAD")) << "the next one takes hours";
    EXPECT_FALSE(person.Read("txtTime").empty());

    // Its time comes while he is being asked for gems: that is what he agrees to.
    chips = Data::Account.chip;
    const uint64_t gems = Data::Account.cash;
    person.Tap("txtTime");
    // Puts the time of the next free hat into the past and fills the panel again while the
    // question about gems is still open. The 90 gems he was asked for must be taken all the same.
    Data::AdReward.adBox2RemainTime = LocalTime::Now(-1);
    hats[1]->Init(hats[1]->info);
    person.Tap("ButtonPosition");
    SeeHatOpened(person, chips, 1);
    EXPECT_EQ(Data::Account.cash, gems - 90);
}

TEST_F(HatTest, ClientAndServerAgreeAfterAnyTrouble) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person, "ShopDraft");
    for (const Trouble trouble : {Refused, Lost, Late}) {
        SCOPED_TRACE(trouble);
        const auto chips = Data::Account.chip;
        const uint64_t gems = Data::Account.cash;
        // A refusal takes nothing and needs a second purchase. After a lost or late answer nobody
        // taps again, so the client has to reach the opening by itself, and the price may be taken
        // only once.
        Disturb("/buyTreasureChest", trouble);
        BuyHat(person);
        if (trouble == Refused) {
            Confirm(person, trouble);
            EXPECT_EQ(Data::Account.cash, gems);
            BuyHat(person);
        }
        SeeHatOpened(person, chips);
        EXPECT_EQ(Data::Account.cash, gems - price);
        // Stored first, because asking the server replaces the figures that the text is made from.
        const std::string here = Told();
        EXPECT_EQ(ToldByServer(), here);
    }
}

/// Whether the game ends before the answer has come or while the hat is being opened.
TEST_F(HatTest, WhoLeavesInTheMiddleHasPaidOnceAndReceivedOnce) {
    Person::FoundClub(folder);
    for (const bool answered : {false, true}) {
        SCOPED_TRACE(answered);
        uint64_t gems = 0;
        int chips = 0;
        const auto sum = [] { return std::accumulate(Data::Account.chip.begin(), Data::Account.chip.end(), 0); };
        {
            Person person({folder});
            Enter(person, "ShopDraft");
            // Noted anew in each round, since the second goes on with the club that already bought
            // a hat in the first.
            gems = Data::Account.cash, chips = sum();
            if (!answered) Disturb("/buyTreasureChest", Lost);
            BuyHat(person);
            // Either way the block ends the first session here: with the answer lost, or with the
            // opening just begun and its chips not yet confirmed.
            if (answered) person.WaitFor([] { return Find<DraftScene>(); }, "opening");
        }
        // The list of requests belongs to no Person and would outlast the first session, so it is
        // emptied before the next one starts in the same folder.
        VX::Http::HttpRequest::ClearList();
        Person person({folder});
        person.WaitFor([] { return Find<MainUIManager>(); }, "lobby", 60);
        EXPECT_EQ(Data::Account.cash, gems - price);
        EXPECT_GT(sum(), chips);
    }
}

TEST_F(HatTest, TheChipShopSellsAsOftenAsItSays) {
    Person::FoundClub(folder);
    Person person({folder});
    const auto slots = Enter(person, "ShopDraft").AllBelow<ShopPanelChipShop>();
    const auto tap = [&](int slot, const char* part) {
        // Slots are counted from 1 here, so slot 7 is slots[6]. The slot is scrolled into view
        // first, because a touch goes to a place on the screen, and the part is looked up below
        // its own slot, as the other slots have parts of the same name.
        const Object& goods = slots[size_t(slot - 1)]->object();
        goods.GetAbove<Scroll>()->ScrollTo(*goods.Get<Element>());
        Touch(person, *goods.Find(part)->Get<Element>());
    };
    constexpr int coins = 5, pills = 7;

    tap(pills, "btn");
    const auto steps = person.Find("panelChipShop").AllBelow<Button>();  // -10, -1, +1, +10
    // The amount starts at 1 and stays between 1 and the 2 that are on sale: +10 gives 2, -10
    // gives 1, +1 gives 2. One costs 250 and brings 5 chips, so two cost 500 and bring 10.
    for (const auto& [step, amount, cost, gained] :
         {std::tuple(3, "2", "500", "X 10"), {0, "1", "250", "X 5"}, {2, "2", "500", "X 10"}}) {
        Touch(person, *steps.at(size_t(step)));
        EXPECT_EQ(person.Read("amountText"), amount);
        EXPECT_EQ(person.Read("txtValue"), cost);
        EXPECT_EQ(person.Read("txtChipShopCount"), gained);
    }
    person.Tap("ButtonPosition");
    person.Tap("Common_Lang.CONFIRM");  // there are only 400 balls
    // The order for 500 was turned down, so the limit must not have been used up.
    EXPECT_EQ(slots[pills - 1]->limitCountText->Get(), "2/2");
    // Opened again, the window is back at an amount of 1: 400 - 250 leaves 150 balls, and one of
    // the two is still on sale.
    tap(pills, "btn");
    person.Tap("ButtonPosition");
    person.Wait(1);
    EXPECT_EQ(slots[pills - 1]->limitCountText->Get(), "1/2");
    EXPECT_EQ(Data::Account.ball, 150u);
    EXPECT_TRUE(person.Find("btnChipShopRefresh").Get<Button>()->Interactable()) << "something can be renewed";

    const int before = Data::Inventory.GetNum(RewardType::SetplayCoin);
    // After the first purchase the slot can be renewed, here with a ticket in place of an advert;
    // after the second it is closed for good and the loop ends. Two purchases of 5 make the 10
    // coins expected below.
    for (const char* end : {"refreshButton", "panelDeactive"}) {
        tap(coins, "btn");
        person.Tap("ButtonPosition");
        person.Wait(1);
        EXPECT_TRUE(slots[coins - 1]->object().Find(end)->Active()) << end;
        if (std::string_view(end) == "panelDeactive") break;
        tap(coins, end);
        person.Tap("Shop_Lang.AD_USE_TICKET");
        person.Wait(1);
        EXPECT_EQ(slots[coins - 1]->limitCountText->Get(), "1/1");
    }
    EXPECT_EQ(Data::Inventory.GetNum(RewardType::SetplayCoin), before + 10);
    const std::string here = Told();
    EXPECT_EQ(ToldByServer(), here);
}

TEST_F(HatTest, SuppliesAreGemsForAnAdvertAndDollarsForGems) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person, "ShopResources");
    uint64_t gems = Data::Account.cash, dollars = Data::Account.money;
    person.Tap("btnWatchAd");
    person.Tap("Shop_Lang.AD_USE_TICKET");
    person.Wait(2);
    // The assignment inside the check moves the expected figure along, so that each later check
    // builds on the one before. The macro evaluates its arguments once.
    EXPECT_EQ(Data::Account.cash, gems += 15);
    EXPECT_FALSE(person.Find("btnWatchAd").Get<Button>()->Interactable());

    for (const Trouble trouble : {Refused, Lost, Late}) {
        SCOPED_TRACE(trouble);
        const auto buy = [&] {
            person.Tap("priceTxt", 0);
            person.Tap("ButtonPosition");
        };
        Disturb("/Shop/money", trouble);
        buy();
        if (trouble == Refused) {
            Confirm(person, trouble);
            buy();
        }
        person.Tap("Common_Lang.CONFIRM");
        person.Wait(2);
        // Once per round, whatever the trouble: three rounds take 120 gems and bring 18000
        // dollars.
        EXPECT_EQ(Data::Account.cash, gems -= 40);
        EXPECT_EQ(Data::Account.money, dollars += 6000);
        EXPECT_EQ(person.Read("gemText"), Format("{0:n0}", gems));
    }
    const std::string here = Told();
    EXPECT_EQ(ToldByServer(), here);

    // One gem less than the price of 40. Only the client's figure is changed, so this has to come
    // after the comparison with the server.
    Data::Account.cash = 39;
    person.Tap("priceTxt", 0);
    person.Tap("ButtonPosition");
    EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("OS_error_Lang", ErrorCode::GemsShort));
}

/// For the eyes: PLAY_PICTURES=folder keeps these screens.
TEST_F(HatTest, TheShopCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    Person::FoundClub(folder);
    for (const char* language : {"EN", "AR"}) {
        // Both languages use the same folder, so the second round continues with the club and the
        // purchases of the first.
        Person person({folder, language, 540, 960});
        Object& draft = Enter(person, "ShopDraft");
        person.Look("80-hats");
        person.Tap("panelPrice");
        person.Wait(1);
        person.Look("81-buy-hat");
        person.Tap("ButtonPosition");
        person.WaitFor([] { return Find<DraftScene>(); }, "opening");
        // Pictures of the opening at its start and after about two and four seconds; the last wait
        // gives it time to reach the result.
        for (const char* moment : {"82-opening-0", "82-opening-1", "82-opening-2"}) {
            person.Look(moment);
            person.Wait(2);
        }
        person.Find("popupBuyChipResult");
        person.Wait(1);
        person.Look("83-chips");
        person.Tap("Common_Lang.CONFIRM");
        draft.GetBelow<Scroll>()->SetPosition(0);
        person.Wait(0.5f);
        person.Look("84-chip-shop");
        draft.AllBelow<ShopPanelChipShop>()[0]->OnClick();
        person.Wait(1);
        person.Look("85-buy-chips");
        PopUpController::CloseAllPopup();
        // Enter looks for the button of the lobby and puts the page away itself, so the first tab
        // is hidden and the page brought back before it is called again.
        draft.SetActive(false);
        Hub().Place<PlayPage>()->SetActive(true);
        Enter(person, "ShopResources");
        person.Look("86-supplies");
        person.Tap("priceTxt", 0);
        person.Wait(1);
        person.Look("87-buy-dollars");
    }
}

}  // namespace
