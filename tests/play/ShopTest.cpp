/*
 * Plays the shop as a person would: taps on named widgets drive the client, and the tests then
 * compare what the screen shows with the client's records in VX::Data. A test usually founds a
 * club in a folder, opens a Person on it, enters the shop and reads the offers before it touches
 * them. Those records are shared state that tests also change directly, to bring about a lack of
 * chips, a full team or a date that has passed. Pages read them when they are built, so such a
 * change comes before the page is entered or its Init is called.
 */
#include "engine/services/Calendar.h"
#include "game/api/Account.h"
#include "game/api/Shop.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/court_player/Player.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/GameStart.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/Fives.h"
#include "game/records/Account.h"
#include "game/records/Shop.h"
#include "game/shop/BattlePassPage.h"
#include "game/shop/ShopNew.h"
#include "game/team/PopupBuyPlayer.h"
#include "game/team/PopupPlayer.h"
#include "game/team/TeamPage.h"
#include "tests/play/PlayTest.h"

namespace {

namespace Data = VX::Data;

/// Players for chips. The first grand hat holds twenty blue ones, ten for each of two players.
class ShopTest : public PlayTest {
protected:
    // Both serve as an index into draftList on the screen and into Offered(), so the page has to
    // show the offers in the order of draftTable. The twenty blue chips of the hat pay for the
    // offer at 2 but not for the one at 0.
    static constexpr int affordable = 2, dear = 0;  // from 0
    // Handed to FoundClub, so the chips belong to the club before the tested client starts.
    static void OpenHat() { Person::Ask(VX::Http::Shop::BuyTreasureChest, 3); }

    // The last Find holds the test back until the list stands, because callers go on at once with
    // Offered() or a tap on an offer.
    static void Enter(Person& person) {
        EnterLobby(person);
        person.Tap("bottomButtonShop");
        person.Find("draftList");
    }
    /// Returns his number.
    static int SignOne(Person& person) {
        Enter(person);
        // The number is taken before the purchase, so the wait below looks for this very man and
        // not just for a longer list.
        const int id = Offered()[affordable];
        person.Tap("draftList", affordable);
        person.Tap("btnBuyPosition");
        person.WaitFor([id] { return bool(Data::PlayerList.Get(id)); }, "the new player");
        Data::Account.chip[3] = 0;  // else the others of his colour would be offered as well
        return id;
    }
    // Looked up again at each call, so no reference outlives a page that has been left or a client
    // that was restarted.
    static ShopDraft& Draft() { return *Hub().Get<ShopNew>().draft; }
    static std::vector<int> Offered() {
        std::vector<int> ids;
        for (const auto& offer : Data::Shop.draftTable) ids.push_back(offer->itemId);
        return ids;
    }
    // Puts chips, players and offers into one line, so two states can be compared at once and a
    // failure prints both. Offers already bought carry a star: "chips 0 0 0 10, players 5 6, draft
    // 11 12 13*". The order of the lists counts as well.
    static std::string Told() {
        std::ostringstream all;
        all << "chips";
        for (const int count : Data::Account.chip) all << " " << count;
        all << ", players";
        for (const auto& player : Data::PlayerList.list) all << " " << player->itemId;
        all << ", draft";
        for (const auto& offer : Data::Shop.draftTable) all << " " << offer->itemId << (offer->slotBuy ? "*" : "");
        return all.str();
    }
    // The client's state must be written down first, because the two requests load the records
    // anew. What Told() gives afterwards is the server's view, and a purchase booked on one side
    // only shows up as a difference.
    static void ExpectAgreement() {
        const std::string here = Told();
        Person::Ask(VX::Http::Account::Login);
        Person::Ask(VX::Http::Account::GetInfo);
        EXPECT_EQ(Told(), here);
    }
};

// Each trouble hits the purchase of a club of its own, and each time exactly one player and ten
// chips must change hands. The last of these clubs is then opened again, to see that the purchase
// has lasted and that the new man really plays.
TEST_F(ShopTest, APlayerIsPaidAndSignedOnceAfterAnyTroubleAndThenPlays) {
    std::string left;
    int id = 0;
    for (const Trouble trouble : {Refused, Lost, Late}) {
        SCOPED_TRACE(trouble);
        const auto club = folder / std::to_string(trouble);
        Person::FoundClub(club, OpenHat);
        Person person({club});
        Enter(person);
        id = Offered()[affordable];
        const size_t players = Data::PlayerList.list.size();
        EXPECT_EQ(person.Find("chips", 2).GetBelow<Text>()->Get(), "20");

        person.Tap("draftList", affordable);
        // Set up after the popup is open and just before the purchase, so the trouble meets this
        // request.
        Disturb("/buyDraftPlayer", trouble);
        // In the other two rounds the button is tapped twice while the answer is missing. The
        // counts below show that the second tap buys nothing more.
        person.impatient = trouble != Refused;  // else his second tap would be the next try
        person.Tap("btnBuyPosition");
        person.impatient = false;
        Confirm(person, trouble);
        // After a refusal nothing has been bought, so he has to try again himself. In the other
        // rounds the signing must arrive without another tap.
        if (trouble == Refused) person.Tap("btnBuyPosition");
        person.Tap("tabToContinue");
        person.WaitFor([&] { return !person.Sees("pageRankUp"); }, "end of the page");
        EXPECT_FALSE(PopUpController::IsAnyOpen());
        person.Look("83-signed");

        EXPECT_EQ(Data::PlayerList.list.size(), players + 1);
        // Twenty from the hat less ten for one player; a double payment would leave 0.
        EXPECT_EQ(Data::Account.chip[3], 10);
        EXPECT_TRUE(Draft().draftList[affordable]->panelOwned->Active());
        ExpectAgreement();
        left = Told();
    }
    // Late was the last round, so `left` and `id` still belong to this club.
    Person person({folder / std::to_string(Late)});
    Enter(person);
    EXPECT_EQ(Told(), left);
    EXPECT_TRUE(Draft().draftList[affordable]->panelOwned->Active());
    // Puts him at the head of the five, which is why the match below must have him as players[0].
    PutFirst(person, id);
    person.Tap("bottomButtonPlay");
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    EXPECT_EQ(Match().me.players[0]->data->itemId, id);
}

TEST_F(ShopTest, WhoHasJustSignedStartsAndWhoMakesWayStaysOnTheBench) {
    Person::FoundClub(folder, OpenHat);
    Person person({folder});
    const int id = SignOne(person);
    // Asked before the tap, since the advice depends on the present five. Given this one man, it
    // names the starter whose place he would take.
    const auto out = Fives::Present().Advice({Data::PlayerList.Get(id)}).out;
    const int leaves = out->itemId;
    EXPECT_NE(person.Read("txtOut").find(ShortName(out->stat.NAME())), std::string::npos) << "who makes way";
    person.Look("83-put-in");
    person.Tap("btnPutIn");
    // Both conditions are needed: the page may already be visible while a popup is still closing
    // over it.
    person.WaitFor([&] { return person.Sees("teamInfo") && !PopUpController::IsAnyOpen(); }, "the team's page");
    person.Look("83-put-in-team");
    // A count of exactly 1 also catches a man who was entered twice, which a mere search would
    // miss.
    EXPECT_EQ(std::ranges::count(Data::Deck.main, id), 1);
    EXPECT_EQ(std::ranges::count(Data::Deck.sub, leaves), 1);
}

// Goes through the offers of the page before a match in turn: two refusals, an exchange, a cure
// for a tired man and a better order of play. After each change to the records Init builds the
// page again, because it wouldn't notice otherwise.
TEST_F(ShopTest, OneTapBeforeTheMatchPutsHimIn) {
    Person::FoundClub(folder, OpenHat);
    Person person({folder});
    const int id = SignOne(person);
    person.Tap("tabToContinue");
    person.Tap("bottomButtonPlay");
    person.GoOnUntil([&] { return person.Sees("better"); }, "the match ahead");
    person.Wait(0.5f);
    person.Look("83-better");
    const std::vector<int> five = Data::Deck.main;
    // A substitute is made strong for a while, so two men are worth an offer. His real training is
    // kept in `trained` and given back below, or he would get in the way of the later offers.
    const auto second = Data::PlayerList.Get(Data::Deck.sub[0]);
    const Ratings trained = std::exchange(second->statIncrement, {});
    second->statIncrement.fill(40);
    Tab().Get<GameStart>().Init();
    // The strengthened substitute comes first, and each No must bring up the next best man. After
    // the second No nobody is left to offer.
    for (const auto& man : {second, Data::PlayerList.Get(id)}) {
        EXPECT_TRUE(person.Read("txtBetter").starts_with(Rated(*man))) << person.Read("txtBetter");
        person.Tap("Common_Lang.NO");
        person.Wait(0.5f);
    }
    second->statIncrement = trained;
    EXPECT_FALSE(person.Sees("better"));
    // Building the page again must not forget the refusals, which are kept in PutIn::leftOut.
    Tab().Get<GameStart>().Init();
    EXPECT_FALSE(person.Sees("better")) << "nobody asks again";
    EXPECT_EQ(Data::Deck.main, five);
    PutIn::leftOut = "";  // the next day
    Tab().Get<GameStart>().Init();
    const Fives::Exchange advice = Fives::Present().Advice();
    // The place in the five of the man who makes way. Deck.option holds such places in the order
    // in which plays are made for them.
    const int slot = int(std::ranges::find(five, advice.out->itemId) - five.begin());
    // Moves that place to the end of the order: with slot 4, {2, 0, 4, 1, 3} becomes {2, 0, 1, 3,
    // 4}. If the newcomer merely inherited it he would come last, so the checks below can tell
    // whether the order was adapted.
    std::erase(Data::Deck.option, slot);
    Data::Deck.option.push_back(slot);
    person.Tap("Team_Lang.PUT_IN");
    person.WaitFor([&] { return std::ranges::count(Data::Deck.main, id) == 1; }, "him among the starters");
    person.Wait(0.5f);
    const int his = int(std::ranges::find(Data::Deck.main, id) - Data::Deck.main.begin());
    // Who comes right after him in the order. This is the end of the list if he is last, so the
    // assertion has to stop the test before `next` is dereferenced.
    const auto next = std::ranges::find(Data::Deck.option, his) + 1;
    ASSERT_NE(next, Data::Deck.option.end()) << "plays are made for him before weaker ones";
    EXPECT_LT(Data::PlayerList.GetMainTeamAt(*next)->stat.Overall(), advice.in->stat.Overall());
    EXPECT_FALSE(std::ranges::count(Data::Deck.sub, id));

    // Written straight into the record, since no match has been played that could tire him.
    advice.in->condition = Data::PlayerCondition::Fatigue;
    Tab().Get<GameStart>().Init();
    person.Wait(0.5f);
    person.Look("83-tired");
    person.Tap("txtMend");
    person.WaitFor([&] { return !advice.in->NeedsCare(); }, "him well again");
    EXPECT_FALSE(person.Sees("warning"));

    const Five starters = Fives::Present().main;
    // Computed before the first man is strengthened, which can only confirm his lead. The deck
    // then gets the reverse, {2, 4, 1, 0, 3} for {3, 0, 1, 4, 2}, so the page has something to
    // recommend.
    const std::vector<int> order = RecommendedOrder(starters);
    starters[size_t(order.front())]->statIncrement.fill(20);
    Data::Deck.option.assign(order.rbegin(), order.rend());
    // With everybody on the list of refusals no exchange is offered, and the advice about the
    // order is what remains.
    for (const auto& man : Data::PlayerList.list) PutIn::leftOut += std::to_string(man->itemId) + ",";
    Known::Everything();
    Tab().Get<GameStart>().Init();
    Tab().Get<GameStart>().OnLeave();  // a second tap on the offer that has stood there
    person.Tap("Team_Lang.OPTION_RECOMMEND");
    person.WaitFor([&] { return Data::Deck.option == order; }, "the best man first in the order of play");
    EXPECT_FALSE(person.Sees("warning"));
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    EXPECT_TRUE(std::ranges::any_of(Match().me.players, [id](const auto& man) { return man->data->itemId == id; }));
}

// The same offer stands on the team's page and on the player's own. Each round takes one of them
// in a new club, and both must make exactly the advised exchange.
TEST_F(ShopTest, OneTapOnTheTeamsPageOrOnHisOwnPutsHimIn) {
    for (const bool own : {false, true}) {
        SCOPED_TRACE(own);
        const auto club = folder / std::to_string(own);
        Person::FoundClub(club, OpenHat);
        Person person({club});
        const int id = SignOne(person);
        person.Tap("tabToContinue");
        person.Tap("bottomButtonTeam");
        person.Find("better");
        const auto out = Fives::Present().Advice({Data::PlayerList.Get(id)}).out;
        if (own) Hub().Get<PopupPlayer>().Open(Data::PlayerList.Get(id));
        person.Wait(0.5f);
        person.Look(own ? "83-own-page" : "83-team");
        EXPECT_NE(person.Read(own ? "txtOut" : "txtBetter").find(ShortName(out->stat.NAME())), std::string::npos)
            << "who makes way";
        // The five as they should be afterwards: one man replaced and nobody else moved out. They
        // are compared as a permutation, so their places don't matter.
        std::vector<int> five = Data::Deck.main;
        std::ranges::replace(five, out->itemId, id);
        // Makes every substitute better than the starters, so another offer follows at once. The
        // second of his two quick taps would accept it if the page let it through.
        for (const int substitute : Data::Deck.sub) Data::PlayerList.Get(substitute)->stat.STAT.fill(99);
        person.impatient = true;
        person.Tap("btnPutIn");
        person.WaitFor([&] { return std::ranges::count(Data::Deck.main, id) == 1; }, "him among the starters");
        person.Wait(0.2f);
        EXPECT_TRUE(std::ranges::is_permutation(Data::Deck.main, five))
            << "a second tap doesn't answer the next question";
        person.Look(own ? "83-own-page-in" : "83-team-in");
        EXPECT_FALSE(std::ranges::count(Data::Deck.main, out->itemId));
        EXPECT_FALSE(PopUpController::IsAnyOpen());
        if (own) continue;
        const float height = person.Find("scrollView").WorldPosition().y;
        // Refuses one offer after another. The limit of 20 ends the loop even if the offers never
        // stop, and the check below then fails.
        for (int men = 0; person.Sees("better") && men < 20; men++) {
            person.Wait(0.5f);
            Hub().Get<TeamPage>().better->OnLeaveOut();
        }
        person.Wait(0.1f);
        person.Look("83-team-answered");
        EXPECT_FALSE(person.Sees("better"));
        EXPECT_EQ(person.Find("scrollView").WorldPosition().y, height) << "his next tap hits what has moved up";
    }
}

// Tries to sign a man first without chips and then without room, and nothing may change either
// time. SignOne has already emptied his blue chips and provides the player who is sold at the end.
TEST_F(ShopTest, WithoutChipsOrRoomNobodyIsSigned) {
    Person::FoundClub(folder, OpenHat);
    Person person({folder});
    const int spare = SignOne(person);
    person.Tap("tabToContinue");
    Preferences::Set("bTUTO_DRAFT_AGREE", 1);  // as the tour leaves it
    const std::string before = Told();
    // The first tap on an offer brings the notice, and only its button leads on to the popup with
    // the price.
    person.Tap("draftList", dear);
    EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("Shop_Lang", "DRAFT_NOTICE_DESC"));
    person.Tap("btnOk");
    person.Tap("btnBuyPosition");
    EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("Shop_Lang", "TEXT_DRAFT_NOTICE_6"));
    person.Tap("Common_Lang.CONFIRM");
    person.Wait(0.5f);
    person.Tap("btnX");
    person.Wait(0.5f);
    person.Tap("draftList", dear);
    person.Find("popupBuyPlayer");
    EXPECT_FALSE(person.Sees("popupNoticeDraft")) << "he has been told";
    const std::string wanted = person.Read("txtName");
    // Sets the limit to the present number, so the team is full. The chips are still missing too,
    // yet the message is now about room: that is examined first.
    Data::PlayerList.maxPlayer = int(Data::PlayerList.list.size());
    person.Tap("btnBuyPosition");
    EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("Team_Lang", "DES_TEAM_0006"));
    EXPECT_EQ(Told(), before);
    person.Tap("Common_Lang.CONFIRM");
    person.WaitFor([] { return Hub().bottomButtonTeam->IsOn(); }, "the team, where he can sell somebody");
    // The man signed at the beginning is sold. This makes room, and the way must then lead back to
    // the offer that was refused and not just to the shop.
    Hub().Get<PopupPlayer>().Open(Data::PlayerList.Get(spare));
    person.Tap("Team_Lang.PLAYER_SELL");
    person.Tap("btnOK");
    person.WaitFor([&] { return person.Sees("popupBuyPlayer"); }, "the player whom he wanted");
    EXPECT_EQ(person.Read("txtName"), wanted);
}

/// The popup of the player to be signed must not open elsewhere when the notice before the first deal was left.
TEST_F(ShopTest, ANoticeThatIsLeftLeadsNowhere) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    // Gives the back key a page to return to, which is where the notice is left for below.
    person.Tap("bottomButtonBuilt");
    person.Tap("bottomButtonShop");
    Preferences::Set("bTUTO_DRAFT_AGREE", 1);
    person.Tap("draftList", dear);
    person.Find("popupNoticeDraft");
    person.Wait(0.5f);
    person.PressBack();
    person.Find("builtObject");
    // A popup that opens with a delay would be there by then.
    person.Wait(1);
    EXPECT_FALSE(PopUpController::IsAnyOpen());
}

/// Other refusals are silent then, and the question has closed as after a purchase.
TEST_F(ShopTest, DuringAMatchHeIsToldWhatHeCannotPay) {
    Person::FoundClub(folder);
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.Wait(1);
    // Switched on directly, because the lobby's bar isn't what he sees during a match.
    Hub().bottomButtonShop->Set(true);
    person.Find("draftList");
    constexpr int blueForViolet = 1;
    person.Wait(1);
    // This club has opened no hat, so it lacks the blue chips that this exchange costs.
    Draft().object().AllBelow<ShopPanelChipShop>().at(blueForViolet)->OnClick();
    person.Tap("ButtonPosition");
    EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("OS_error_Lang", ErrorCode::ChipsShort));
}

TEST_F(ShopTest, AnAdvertBringsOtherPlayersOnceADay) {
    Person::FoundClub(folder);
    // Lives outside the block, because the first client must be closed before a second one opens
    // the same folder and is compared with it.
    std::vector<int> renewed;
    {
        Person person({folder});
        Enter(person);
        const std::vector<int> before = Offered();
        // The server changes the players, but its answer doesn't arrive. The client must still end
        // up with the same list as the server, which ExpectAgreement checks.
        Disturb("/refreshDraftAD", Lost);
        person.Tap("btnDraftRefresh");
        person.Tap("Shop_Lang.AD_WATCH");  // he has a ticket, and keeps it: nothing else asks him
        person.WaitFor([&] { return person.Sees("txtEarned"); }, "reward", 60);
        person.Tap("btnClose");
        person.WaitFor([&] { return Offered() != before && !Hub().IsLoading(); }, "other players");
        // Time for a repeated request to change the players a second time, before they are written
        // down.
        person.Wait(2);
        renewed = Offered();
        EXPECT_FALSE(person.Find("btnDraftRefresh").Get<Button>()->Interactable());
        EXPECT_FALSE(Hub().IsLoading());
        ExpectAgreement();
    }
    Person person({folder});
    Enter(person);
    EXPECT_EQ(Offered(), renewed);
    EXPECT_FALSE(person.Find("btnDraftRefresh").Get<Button>()->Interactable());
}

TEST_F(ShopTest, TheRedDotGoesWithTheFreeHat) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    // The dot has to be seen first, or its absence at the end would prove nothing.
    EXPECT_TRUE(person.Sees("alarmDraft"));
    person.Tap("panelFree");
    person.Tap("panelSkip");
    person.Tap("Common_Lang.CONFIRM");
    person.Wait(0.5f);
    EXPECT_FALSE(person.Sees("alarmDraft"));
}

TEST_F(ShopTest, TheBackKeySaysNoToAPrice) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    const std::string before = Purse();
    person.Tap("panelPrice");
    person.Find("popupBuyDraft");
    person.PressBack();
    // The key closes the question but not the shop beneath it, and pays nothing.
    EXPECT_FALSE(person.Sees("popupBuyDraft"));
    EXPECT_TRUE(person.Sees("draftList"));
    EXPECT_EQ(Purse(), before);
}

/// After the tour: first the chip shop, on the visit after that a hint that there is more below, then nothing more.
TEST_F(ShopTest, EachOfTheFirstVisitsExplainsSomethingElse) {
    Person::FoundClub(folder);
    Person person({folder, "EN", 540, 960});
    Enter(person);
    // Leaves the shop and comes back. The first value tells whether the list has been pushed down
    // from its top, which is position 1, the second whether the hint is visible.
    const auto visit = [&] {
        person.Tap("bottomButtonTeam");
        person.Tap("bottomButtonShop");
        person.Wait(1);
        return std::pair(Draft().object().GetBelow<Scroll>()->Position() < 1, person.Sees("scrollHint"));
    };
    // The first visit after this pushes the list to the chip shop and explains it, the next one
    // shows the hint at the top, and the third does neither.
    ShopNew::bSecondVisiting = true;
    EXPECT_EQ(visit(), std::pair(true, false));
    person.Look("82-chip-shop");
    EXPECT_EQ(person.Read("txtPopText"), kuJsonTable::getLocalData("Tuto_Lang", "TUTO_062"));
    person.Tap("panelNext");
    EXPECT_EQ(visit(), std::pair(false, true));
    person.Wait(4);
    // 480 is half the height of 960 that this Person was given. After four seconds of moving, the
    // hint must still be in the lower half.
    EXPECT_LT(person.Find("scrollHint").Get<Element>()->Middle().y, 480) << "it begins below each time";
    EXPECT_EQ(visit(), std::pair(false, false));

    // Each tab's list is pushed by its own hint only.
    BattlePassPage::OneDayBattlePassPopup = false;
    const auto hinted = [&](int tab) {
        person.Tap("toggleBtnArr", tab);
        person.Wait(1);
        return person.Sees("scrollHint");
    };
    EXPECT_TRUE(hinted(1));
    EXPECT_FALSE(hinted(0));
    person.Tap("bottomButtonTeam");
    // Set while he is away, and the shop is then opened at its second tab. The hint that this flag
    // calls for belongs to the first one and must not appear here.
    ShopNew::bThirdVisiting = true;
    Hub().MoveToShop(1);
    person.Wait(1);
    EXPECT_FALSE(person.Sees("scrollHint"));
}

TEST_F(ShopTest, EachBalanceLeadsToWhereThereIsMore) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    // Each row names the page to start from, the button at a balance and the list to which it must
    // lead.
    const struct {
        const char *tab, *balance, *goods;
    } ways[] = {{"bottomButtonTeam", "toGold", "dollarList"}, {"bottomButtonBuilt", "toBall", "chipshopList"}};
    for (const auto& [tab, balance, goods] : ways) {
        person.Tap(tab);
        person.Wait(0.5f);
        person.Tap(balance);
        person.Wait(1);
        // That the goods exist isn't enough, since they may lie outside the visible part of the
        // list. IsInReach asks whether he could tap them.
        EXPECT_TRUE(person.Find(goods, 0).GetBelow<Button>()->IsInReach()) << balance;
    }
}

/// He may have chips that nobody has shown him, and look for goods whose price is new to him.
TEST_F(ShopTest, TheChipShopSellsANewcomerWhatHeCanPay) {
    Person::FoundClub(folder, OpenHat);
    Person person({folder});
    EnterLobby(person);
    Known::Nothing();
    Known::matches = Known::all;
    // Joins the numbers of the slots on show. They have one digit each, so "24" means slots 2 and
    // 4.
    const auto offers = [&] {
        person.Wait(1);
        std::string slots;
        for (const auto* goods : Draft().object().AllBelow<ShopPanelChipShop>(false))
            slots += std::to_string(goods->info->slotId);
        return slots;
    };
    person.Tap("bottomButtonShop");
    EXPECT_EQ(offers(), "24") << "for blue chips";
    // Asked for the chip shop itself, the page shows more goods than on an ordinary visit, here 5
    // to 8 as well.
    Hub().Get<ShopNew>().ShowChipShop();
    EXPECT_EQ(offers(), "245678") << "no chips for chips that he has never had";
    EXPECT_TRUE(person.Sees("toBall")) << "some cost balls";
}

/// The players were due to change while he was elsewhere: the server is asked at once, and then at growing intervals.
TEST_F(ShopTest, AServerWithoutNewPlayersIsAskedEverMoreRarely) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    int asked = 0;
    // Counts the requests for the list and passes them on. After each answer the date of the next
    // players is set back into the past, so the client finds them due again. This must follow
    // done(), which takes in the server's own date.
    VX::Http::HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        asked += uri.ends_with("/Shop/list");
        usual(uri, form, [&, done](const Http::Reply& reply) {
            done(reply);
            Data::Shop.draftRegenTime = LocalTime::Now(-5);
        });
    };
    person.Tap("bottomButtonTeam");
    Data::Shop.draftRegenTime = LocalTime::Now(-5);
    person.Tap("bottomButtonShop");
    person.Wait(1);
    EXPECT_EQ(asked, 1);
    // Moves the calendar and the running game on together, second by second, so waits measured by
    // either of them pass. The second request must come more than 20 and at most 60 seconds after
    // the first checks.
    const auto pass = [&](int seconds) {
        for (; seconds > 0; seconds--) {
            Calendar::Advance(1);
            person.Wait(1);
        }
    };
    pass(20);
    EXPECT_EQ(asked, 1);
    pass(40);
    EXPECT_EQ(asked, 2);
}

/// For the eyes: PLAY_PICTURES=folder keeps the shop in each language and size.
TEST_F(ShopTest, TheShopCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    Person::FoundClub(folder, OpenHat);
    // Nothing is bought here, and the popup is closed with btnX, so each screen finds the same
    // chips and offers.
    OnEachScreen([&](const Person::Device& device) {
        Person person(device);
        Enter(person);
        person.Wait(1);
        person.Look("80-shop");
        person.Tap("draftList", affordable);
        person.Wait(1);
        person.Look("81-player");
        Hub().Get<PopupBuyPlayer>().OnSwitchAppearance();
        person.Wait(1);
        person.Look("82-in-person");
        person.Tap("btnX");
        person.Wait(1);
        Draft().SetFocusOnChipShop([] {});
        person.Wait(1);
        person.Look("84-chip-shop");
        // Has to be set before he leaves and returns, because the hint appears on entering.
        ShopNew::bThirdVisiting = true;
        person.Tap("bottomButtonTeam");
        person.Tap("bottomButtonShop");
        person.Wait(1);
        person.Look("85-hint");
    });
}

}  // namespace
