/*
 * Checks the shop's paid side: which packs it lists, when they come up by themselves, and how the
 * piggy bank, the season gift and the odds behave. Offer wraps the web call so that the answer to
 * /Shop/eventInfo carries extra packs, and a Person who goes home afterwards meets them in the
 * shop, on the cart or on a change of tab. So the order is club first, then packs, then Person.
 * Where play would take too long, a test writes into the client's records under Data once the
 * Person is home.
 */
#include "engine/services/Calendar.h"
#include "game/api/Account.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Tour.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/records/BattlePass.h"
#include "game/records/Inventory.h"
#include "game/records/Offers.h"
#include "game/records/PlayerList.h"
#include "game/records/Reward.h"
#include "game/shop/ShopNew.h"
#include "game/team/PopupCondition.h"
#include "tests/play/Offers.h"
#include "tests/play/PlayTest.h"

namespace {

namespace Data = VX::Data;
using namespace Offers;

/// What the shop offers beside its goods. The club server has no packs, since nothing here takes money: here its answer
/// gets some.
class OffersTest : public PlayTest {
protected:
    /// These offers stand in the shop from the next login on.
    void Offer(const std::string& offers) {
        // Forwards to usual and not to whatever post holds now, so a second Offer replaces the
        // first one's packs and does not add to them. Both lambdas copy what they need, since they
        // run after Offer has returned. The reply is taken by value because AddTo changes it
        // before done sees it.
        VX::Http::HttpRequest::post = [=, this](const std::string& uri, const Form& form, auto done) {
            if (!uri.ends_with("/Shop/eventInfo")) return usual(uri, form, done);
            usual(uri, form, [=](Http::Reply reply) {
                Offers::AddTo(uri, reply, offers);
                done(reply);
            });
        };
    }
    static void OpenSupplies(Person& person) {
        person.Tap("bottomButtonShop");
        person.Tap("toggleBtnArr", 2);
        person.Find("goldList");
        person.Wait(1);
    }
    static std::string Words(const char* key) { return kuJsonTable::getLocalData("Shop_Lang", key); }
    // The quotation marks are part of the text, so it can be pasted into an offer's array as a
    // finished JSON string, as with the fixed dates in honours. In(60) at noon UTC gives 12:01:00
    // of the same day, in quotes.
    static std::string In(int seconds) {
        return Calendar::Text(Calendar::Now() + seconds, Calendar::Zone::Utc, "\"%Y-%m-%d %H:%M:%S\"");
    }
};

TEST_F(OffersTest, TheShopListsThePacksThatAreOffered) {
    Person::FoundClub(folder);
    const struct {
        std::string offers;
        // Titles stand in the order of the posters, not in that of the answer: the second case
        // sends ultra first and finds it last. A pack that is sent may also be held back. Next to
        // the starter and super packs neither ultra nor legend is listed, and next to ultra no
        // legend.
        std::vector<const char*> titles;
    } cases[] = {{small + "," + great, {"INFOTEXT_STARTERPACK", "INFOTEXT_SUPERPACK"}},
                 {great + "," + useful,
                  {"INFOTEXT_BASKETBALLPACK", "INFOTEXT_TRAINPACK", "INFOTEXT_HEALPACK", "INFOTEXT_ULTRAPACK"}},
                 {"", {}}};
    for (const auto& [offers, titles] : cases) {
        SCOPED_TRACE(offers);
        Offer(offers);
        // A new Person for each case, because the packs are read at login. The folder stays the
        // same, so it is the same club that comes back.
        Person person({folder});
        GoHome(person);
        OpenSupplies(person);
        EXPECT_EQ(person.Sees("packItems"), !titles.empty());
        for (size_t i = 0; i < titles.size(); i++) {
            const Ref<Element> poster = person.Find("packItems", int(i)).Get<Element>();
            // The tap needs the poster in view, and a row of four may be longer than the screen.
            poster->object().GetAbove<Scroll>()->ScrollTo(*poster);
            person.Tap("packItems", int(i));
            person.Find("popupPackOffer");
            person.Wait(1);
            EXPECT_EQ(person.Read("txtTitle"), Words(titles[i]));
            Close(person, "popupPackOffer");
        }
        // One place behind the last title must be empty, so a pack too many fails as well. With
        // four titles this asks for place 4, with none for place 0.
        EXPECT_FALSE(person.Sees("packItems", int(titles.size())));
    }
}

/// The cart on the court shows the first thing that the club could have.
TEST_F(OffersTest, TheCartInAMatchShowsTheFirstOffer) {
    Person::FoundClub(folder);
    // The cases walk down the cart's order of preference. The starter pack beats the pass, the
    // pass beats the ball pack as long as the club has only the free one, and with no packs and
    // the diamond pass dollars are left.
    const struct {
        std::string offers;
        int pass;
        const char* title;
    } cases[] = {{small + "," + useful, Data::BattlePassType::FREE, "INFOTEXT_STARTERPACK"},
                 {useful, Data::BattlePassType::FREE, "PASS_TITLE"},
                 {useful, Data::BattlePassType::PREMIUM, "INFOTEXT_BASKETBALLPACK"},
                 {"", Data::BattlePassType::DIA, "DOLLARS_TITLE"}};
    for (const auto& [offers, pass, title] : cases) {
        Offer(offers);
        Person person({folder});
        GoHome(person);
        // Set in the client's record only, so no purchase is needed. It has to happen before the
        // cart is tapped, which chooses by it.
        Data::BattlePass.buyBattlepass = pass;
        Tab().Get<PanelIngame>().OnPurchasePopup();
        person.Wait(1);
        std::vector<std::string> texts;
        // Searches the whole hub for the title, so the test need not know which popup the cart has
        // opened.
        for (const Text* text : Hub().object().AllBelow<Text>(false)) texts.push_back(text->Get());
        EXPECT_TRUE(std::ranges::count(texts, Words(title))) << title;
    }
}

TEST_F(OffersTest, OnlyTheRunnersUpReadTheirNumbersInFull) {
    Person::FoundClub(folder);
    Offer(honours);
    Person person({folder});
    GoHome(person);
    OpenSupplies(person);
    // Poster 1 carries the winner's 40000, shortened and with a blank after the X. Poster 2
    // carries the runner-up's 30000, written out and without the blank. The texts are compared
    // whole, so the blank counts.
    const std::pair<int, const char*> dollars[] = {{1, "X 40K"}, {2, "X30000"}};
    for (const auto& [poster, count] : dollars) {
        std::vector<std::string> texts;
        for (const Text* text : person.Find("packItems", poster).AllBelow<Text>()) texts.push_back(text->Get());
        EXPECT_TRUE(std::ranges::count(texts, count)) << count;
    }
}

/// The offer is shown until the server withdraws it, also when its countdown has run out.
TEST_F(OffersTest, AnOfferStaysWhenItsCountdownEnds) {
    constexpr int minute = 60;
    Person::FoundClub(folder);
    Offer("\"winner\":[0,0,0,300,0,0,40000,0,0,3,0,0,5,0,0,400,250," + In(minute) + "]");
    Person person({folder});
    GoHome(person);
    OpenSupplies(person);
    EXPECT_TRUE(person.Sees("panelTimer"));
    // Two minutes on, the deadline lies one minute back. The timer must go while the poster stays.
    Calendar::Advance(2 * minute);
    person.Wait(1);
    EXPECT_FALSE(person.Sees("panelTimer"));
    EXPECT_TRUE(person.Sees("packItems"));
    // Stands for the server's withdrawal. Going to another tab and back makes the shop show its
    // packs afresh, since the flag is changed behind its back.
    Data::ShopEventNewInfo.winningProductPack.isAvailable = false;
    person.Tap("toggleBtnArr", 1);
    person.Tap("toggleBtnArr", 2);
    EXPECT_FALSE(person.Sees("packItems"));
}

/// Each comes by itself once, to a club that has played for a while and can use it.
TEST_F(OffersTest, PacksComeWhenTheyHelp) {
    Person::FoundClub(folder);
    Offer(useful);
    Person person({folder});
    GoHome(person);
    // Stands for the matches a club must have behind it before packs come by themselves.
    UserInfo::PlayCount = 3;
    const auto starter = Data::PlayerList.GetMainTeamAt(0);
    // Starts from the play tab, so that each call is a real change of tab even when the same one
    // is asked for twice. Returns the title of the pack that came up, or an empty text if none
    // did, and closes the popup so that the next visit starts clear.
    const auto visit = [&](const char* tab) {
        person.Tap("bottomButtonPlay");
        person.Tap(tab);
        person.Wait(1);
        if (!person.Sees("popupPackOffer")) return std::string();
        const std::string title = person.Read("txtTitle");
        Close(person, "popupPackOffer");
        return title;
    };
    EXPECT_EQ(visit("bottomButtonTeam"), Words("INFOTEXT_TRAINPACK"));
    EXPECT_EQ(visit("bottomButtonTeam"), "") << "nobody is ill";
    starter->condition = Data::PlayerCondition::Fatigue;
    EXPECT_EQ(visit("bottomButtonTeam"), Words("INFOTEXT_HEALPACK"));
    EXPECT_EQ(visit("bottomButtonTeam"), "");
    // A visit during the tour must not use up the pack's single appearance: the ball pack is held
    // back here and still comes on the next visit, when the tour is over.
    Tour::running = true;
    EXPECT_EQ(visit("bottomButtonBuilt"), "") << "Mira shows him round";
    Tour::running = false;
    EXPECT_EQ(visit("bottomButtonBuilt"), Words("INFOTEXT_BASKETBALLPACK"));
    EXPECT_EQ(visit("bottomButtonBuilt"), "");

    // Uses up the whole stock, so that treating the player in askForMore ends in the question
    // whether to get more.
    Data::Inventory.UseNum(Data::RewardType::Pill, Data::Inventory.GetNum(Data::RewardType::Pill));
    const auto askForMore = [&] {
        Hub().Get<PopupCondition>().Open(starter);
        person.Tap("ButtonUse");
        person.Tap("txtYesNo_Yes");
        person.Wait(1.5f);
    };
    // Place 2 is the cure pack, behind ball and training. Being listed is not enough: its button
    // must be in reach, so the shop has to scroll there by itself.
    askForMore();
    EXPECT_TRUE(person.Find("packItems", 2).GetBelow<Button>()->IsInReach()) << "the shop shows what he lacks";
    // Without the pack the same question has to lead to the single goods further on.
    Data::ShopEventNewInfo.curePack.isAvailable = false;
    askForMore();
    EXPECT_TRUE(person.Find("chipshopList", 6).GetBelow<Button>()->IsInReach()) << "which sells single ones";
}

TEST_F(OffersTest, APiggyBankFillsAndSaysSoOnce) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    auto& bank = Data::ShopEventNewInfo.piggyBankWin;
    const int room = bank.GOLD - bank.GOLD_START;
    // Leaves the bank exactly one deposit short of full. Say GOLD is 300, GOLD_START 100 and STACK
    // 10: room is 200 and gemStack 190. The popup then shows 290, which is GOLD less STACK, and
    // the slider stands at 190 / 200 = 0.95. One call of Stack brings them to 300 and 1.
    bank.gemStack = room - bank.STACK;
    OpenSupplies(person);
    EXPECT_FALSE(person.Sees("alarmGoldPiggy"));
    const auto look = [&](int amount, float part) {
        person.Tap("Shop_Lang.INFOTEXT_BANKTITLE_01");
        person.Find("popupBank");
        person.Wait(1);
        EXPECT_EQ(person.Read("txtDialougeBox"), std::to_string(amount));
        EXPECT_FLOAT_EQ(person.Find("PiggySlider").GetBelow<Image>()->Part(), part);
        Close(person, "popupBank");
    };
    look(bank.GOLD - bank.STACK, float(room - bank.STACK) / float(room));
    EXPECT_TRUE(bank.Stack()) << "he has won a game";
    Tab().CountGifts();  // as the result does then
    person.Find("alarmGoldPiggy");
    // Opening the bank is what puts the alarm out, so it must be seen before this look and be gone
    // after it.
    look(bank.GOLD, 1);
    EXPECT_FALSE(person.Sees("alarmGoldPiggy"));
}

/// Two seasons have been played to their end, and each is thanked for once.
TEST_F(OffersTest, EachSeasonIsThankedForOnce) {
    // Two weeks with a login after each leave two gifts waiting, one for each trouble in the loop
    // below.
    Person::FoundClub(folder, [] {
        for (int week = 1; week <= 2; week++) {
            Pass(7 * aDay);
            Person::Ask(VX::Http::Account::Login);
        }
    });
    Person person({folder});
    GoHome(person);
    OpenSupplies(person);
    EXPECT_TRUE(person.Sees("alarmGoldBox"));
    person.Tap("GoldBoxButton");
    for (const Trouble trouble : {Refused, Lost}) {
        SCOPED_TRACE(trouble);
        const uint64_t gems = Data::Account.cash, dollars = Data::Account.money;
        const auto& gift = Data::ShopEventNewInfo.thankyouPurchasePack;
        // Copies the amounts before the purchase. The reference goes on pointing into the record,
        // which describes the next gift or none once this one is taken.
        const auto [gold, dollar] = std::pair(gift.gold, gift.dollar);
        Disturb("/Shop/buyThankYouPurchaseGiftPack", trouble);
        person.impatient = true;
        person.Tap("btnBuyButton");
        person.impatient = false;
        // A refusal is told to him, and he has to press the button again. When only the answer is
        // lost, his one tap must do, and the sums below show that the gift was still paid once.
        if (trouble == Refused) {
            person.Tap("Common_Lang.CONFIRM");
            person.Tap("btnBuyButton");
        }
        person.Tap("panelSkip");
        person.Tap("Common_Lang.CONFIRM");  // which chips there were
        person.Find("messagePopup");
        EXPECT_EQ(person.Read("messageTxt"), Words("INFOTEXT_TITLE_05"));
        person.Tap("btnOk");
        person.Wait(1.5f);
        EXPECT_EQ(Data::Account.cash, gems + uint64_t(gold));
        EXPECT_EQ(Data::Account.money, dollars + uint64_t(dollar));
    }
    EXPECT_FALSE(person.Sees("popupGoldBox")) << "there is nothing else to thank for";
    EXPECT_FALSE(person.Sees("alarmGoldBox"));
    person.Tap("GoldBoxButton");
    EXPECT_FALSE(person.Sees("btnBuyButton"));
    // A copy of the purse, so that one more login can be shown to pay nothing.
    const auto held = std::pair(Data::Account.cash, Data::Account.money);
    Person::Ask(VX::Http::Account::Login);
    EXPECT_EQ(std::pair(Data::Account.cash, Data::Account.money), held);
}

TEST_F(OffersTest, TheOddsAreThoseOfTheServer) {
    Person::FoundClub(folder);
    Person person({folder, "KR"});  // only there the shop has a button for them
    GoHome(person);
    person.Tap("bottomButtonShop");
    person.Tap("btnPercentage");
    std::vector<std::string> shown, drawn;
    for (const Text* text : person.Find("popupShopPercentage").AllBelow<Text>())
        if (text->Get().ends_with("%") || text->Get() == "-") shown.push_back(text->Get());
    std::ostringstream hats;
    // The path is relative, so the tests have to run in the directory that holds server.
    hats << std::ifstream("server/data/hats.json").rdbuf();
    for (const Json& hat : Json::Parse(hats.str())) {
        // Each hat fills four places on the screen, and a grade it does not contain keeps its
        // dash. The param counts from 1: a param of 2 with weight 25 puts 25% in the second place.
        // A param outside 1 to 4 makes at throw.
        std::array<std::string, 4> odds = {"-", "-", "-", "-"};
        for (const Json& chips : hat["contents"])
            odds.at(size_t(chips["param"].Int()) - 1) = chips["weight"].Text() + "%";
        drawn.insert(drawn.end(), odds.begin(), odds.end());
    }
    // Compares order as well as values: hats as they stand in the file, and within each hat the
    // grades from 1 to 4.
    EXPECT_EQ(shown, drawn);
    for (const auto& hat : Data::Shop.hatTable)
        EXPECT_EQ(hat->odds[0].percent + hat->odds[1].percent + hat->odds[2].percent, 100) << "a purchase tells them";
}

/// For the eyes: PLAY_PICTURES=folder keeps these screens.
TEST_F(OffersTest, OffersCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    Person::FoundClub(folder);
    for (const char* language : {"EN", "DE", "AR"}) {
        Offer(small + "," + great + "," + useful + ",\"winner\":[0,0,0,300,0,0,40000,0,0,3,0,0,5,0,0,400,250," +
              In(9999) + "]");
        Person person({folder, language, 540, 960});
        GoHome(person);
        OpenSupplies(person);
        person.Look("95-packs");
        Hub().Get<ShopNew>().ShowEnd();
        person.Wait(1);
        person.Look("98-supplies");
        // Opened directly and not by their posters, because beside the starter pack the shop does
        // not list the legend pack.
        for (const Pack pack : {Pack::Starter, Pack::Ball, Pack::Winner, Pack::Legend}) {
            Hub().Get<PopupPackOffer>().Open(pack);
            person.Wait(1);
            person.Look("96-pack-" + std::to_string(int(pack)));
            PopUpController::CloseAllPopup();
            person.Wait(1);
        }
        const Ref<Object> shop = Hub().Place<ShopNew>();
        for (const char* button : {"OnGoldPiggyBank", "OnThankBuyReward", "OnShopPopupPercentage"}) {
            // Calls the button's handler by its name, so the button itself need not be in view.
            shop->Send(button);
            person.Wait(1);
            person.Look(std::string("97-") + button);
            PopUpController::CloseAllPopup();
            person.Wait(1);
        }
    }
}

}  // namespace
