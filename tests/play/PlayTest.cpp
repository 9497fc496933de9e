/*
 * Gathers the longer moves that tests of the playing game share: reaching home, finishing a match,
 * signing a player and comparing the client with the server. Those on the screen go through a
 * Person and wait for the game to settle before they return. Sign and ExpectAgreement ask the
 * server directly, which skips the screens. Several set the game's shared records or test
 * switches, so their effects outlast the call.
 */
#include "tests/play/PlayTest.h"

#include "game/api/Account.h"
#include "game/api/Gifts.h"
#include "game/api/Shop.h"
#include "game/core/GameProperty.h"
#include "game/match/IngameInfo.h"
#include "game/records/Account.h"
#include "game/records/Inventory.h"
#include "game/records/PlayerList.h"
#include "game/records/PlayerStat.h"
#include "game/records/Reward.h"
#include "game/records/Shop.h"
#include "game/team/PopupPlayer.h"

namespace Data = VX::Data;

void PlayTest::Press(Person& person, const std::function<void()>& tap, const char* request, Trouble trouble) {
    Disturb(request, trouble);
    person.impatient = true;
    tap();
    person.impatient = false;
    Confirm(person, trouble);
    // The disturbance is spent on the first matching request, so this tap goes to the server as
    // usual.
    if (trouble == Refused) tap();
    person.WaitFor([] { return !Hub().IsLoading(); }, "answer");
    person.Wait(2);
}

void PlayTest::OnEachScreen(const std::function<void(const Person::Device&)>& play) const {
    for (const char* language : {"EN", "DE", "AR"})
        for (const auto& [width, height] : {std::pair(540, 960), {540, 1200}, {768, 1024}})
            play({folder, language, width, height});
}

void PlayTest::EnterLobby(Person& person) {
    person.Find("btnRegularGame");
    person.Wait(1);
}

void PlayTest::GoHome(Person& person) {
    // Each round must reach an uncovered home and then waits a second, in which a late popup can
    // still appear for the next round to clear.
    for (int popups = 0; popups < 4; popups++) {  // one may follow the other after a request
        const auto covered = [&] { return PopUpController::IsAnyOpen() || person.Sees("VictoryScene"); };
        person.GoOnUntil([&] { return person.Sees("btnRegularGame") && !covered(); }, "home");
        person.Wait(1);
    }
}

void PlayTest::Close(Person& person, const char* popup) {
    // Loading has to end before the tap, and the named popup must be gone before the test goes on.
    person.WaitFor([] { return !Hub().IsLoading(); }, "answer");
    person.Tap("btnX");
    person.WaitFor([&] { return !person.Sees(popup); }, std::string("end of ") + popup);
    person.Wait(1);
}

void PlayTest::EndMatch(Person& person, bool won) {
    GameInfo::Property()->useTestForceTotalPosetion = true;
    GameInfo::Property()->testTotalPosetion = 2;
    const auto over = [&] {
        PlayInfo &me = Match().me, &other = Match().other;
        // WaitFor asks this before each step, so throughout the fourth quarter the chosen side is
        // put back to nine points ahead: 40 for the loser means 49 for the winner, whatever was
        // scored.
        if (IngameInfo::quater == 4) (won ? me : other).point = (won ? other : me).point + 9;
        return person.Sees("btnConfirm");
    };
    person.WaitFor(over, "result", 400);
}

void PlayTest::PutFirst(Person& person, int player) {
    person.Tap("bottomButtonTeam");
    // Opens his popup directly, so he needn't be searched for in a list on the screen.
    Hub().Get<PopupPlayer>().Open(Data::PlayerList.Get(player));
    person.Tap("btnUse");
    person.Tap("list", 0);
    person.Tap("Common_Lang.SAVE");
    person.WaitFor([&] { return !person.Sees("pageTeamSubstitution"); }, "end of the substitution");
}

int PlayTest::Sign(int stars) {
    // Takes the first offer of that grade from the client's draft table. An empty table, or one
    // without a match, throws, and so does a refusal by the server.
    for (const auto& offer : VX::Data::Shop.draftTable) {
        PlayerStat stat;
        stat.Load(offer->itemId);
        if (stat.GRADE != stars) continue;
        Person::Ask(VX::Http::Shop::BuyDraftPlayer, offer->slotId, offer->itemId);
        return offer->itemId;
    }
    throw std::runtime_error("nobody to sign");
}

std::string PlayTest::Purse() {
    // One line of text lets a single comparison cover the whole purse, and a failure shows which
    // amount differs.
    std::ostringstream all;
    all << Data::Account.money << " dollars, " << Data::Account.cash << " gems, " << Data::Account.ball
        << " balls, chips";
    for (const int chips : Data::Account.chip) all << " " << chips;
    all << ", items";
    for (int item = Data::RewardType::AdTicket; item <= Data::RewardType::TacticsCoin; item++)
        all << " " << Data::Inventory.GetNum(item);
    return all.str();
}

void PlayTest::ExpectAgreement(const std::function<std::string()>& told) {
    // Kept before the requests below, whose answers bring the server's own figures. If the client
    // has miscounted, the two texts differ.
    const std::string here = told();
    // The target is compared, not the number shown, which may still be counting up to it.
    EXPECT_EQ(Hub().gem.target, Data::Account.cash);
    EXPECT_EQ(Hub().coin.target, Data::Account.money);
    EXPECT_EQ(Hub().ball.target, Data::Account.ball);
    Person::Ask(VX::Http::Account::Login);
    Person::Ask(VX::Http::Account::GetInfo);
    Person::Ask(VX::Http::Inventory::List);
    EXPECT_EQ(told(), here);
}
