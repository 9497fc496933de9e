#include "game/api/Account.h"
#include "game/api/Gifts.h"
#include "game/core/kuJsonTable.h"
#include "game/records/Account.h"
#include "game/records/PlayerList.h"
#include "game/records/Reward.h"
#include "game/team/PageRankUp.h"
#include "game/team/PopupPlayer.h"
#include "tests/play/PlayTest.h"

namespace {

namespace Data = VX::Data;

/// One player of the club, looked at and developed.
class PlayerTest : public PlayTest {
protected:
    static void Enter(Person& person) {
        person.Find("btnRegularGame");
        person.Wait(1);
    }
    static void Open(Person& person, int id) {
        Hub().popupPlayer->Open(Data::PlayerList.Get(id));
        person.Wait(0.7f);
    }
    static void Close(Person& person, const char* popup) {
        person.Tap("btnX");
        person.WaitFor([&] { return !person.Sees(popup); }, "end of the popup");
        person.Wait(0.5f);
    }

    /// What the game takes for true, of the club and of this player.
    static std::string Told(int id) {
        const auto player = Data::PlayerList.Get(id);
        std::ostringstream all;
        all << Data::Account.money << " dollars, " << Data::Inventory.GetNum(Data::RewardType::Pill) << " pills, level "
            << player->levelHidden << ", rank " << player->rankLv << " + " << player->exp << ", condition "
            << player->condition << ", ratings";
        for (int rating = 1; rating <= 10; rating++) all << " " << player->Stat(rating);
        return all.str();
    }
    static void ExpectAgreement(int id) {
        const std::string here = Told(id);
        Person::Ask(VX::Http::Account::Login);  // it tells all once more
        Person::Ask(VX::Http::Account::GetInfo);
        Person::Ask(VX::Http::Inventory::List);
        EXPECT_EQ(Told(id), here);
    }
};

/// He is raised to his next rank and gets well, whatever becomes of the first try.
TEST_F(PlayerTest, ClientAndServerAgreeAfterAnyTrouble) {
    Person::FoundClub(folder);
    std::vector<std::pair<int, std::string>> left;
    {
        Person person({folder});
        Enter(person);
        for (const auto& [id, trouble] : {std::pair(208, Refused), {227, Lost}, {112, Late}}) {
            SCOPED_TRACE(trouble);
            Data::PlayerList.Get(id)->condition = Data::PlayerCondition::Fatigue;
            const std::string before = Told(id);
            Open(person, id);

            Disturb("/levelUpCount", trouble);
            Hold(person, "btnUpgrade", 1);
            Confirm(person, trouble);
            EXPECT_EQ(Told(id) == before, trouble == Refused);
            while (person.Sees("btnUpgrade")) Hold(person, "btnUpgrade", 2);

            Disturb("/rankUp", trouble);
            person.Tap("btnRankUp");
            Confirm(person, trouble);
            if (trouble == Refused) person.Tap("btnRankUp");
            person.Find("pageRankUp");
            if (trouble == Late) person.Tap("tabToSkip");
            person.Tap("tabToContinue");
            person.WaitFor([&] { return !person.Sees("pageRankUp"); }, "end of the page");
            EXPECT_EQ(person.Read("txtRank"), "2");

            Disturb("/useCare", trouble);
            person.Tap("tutoInjuryFocus");
            person.Tap("ButtonUse");
            Confirm(person, trouble);
            if (trouble == Refused) person.Tap("ButtonUse");
            person.Find("Common_Lang.CONFIRM");
            person.Tap("Common_Lang.CONFIRM");
            EXPECT_FALSE(person.Find("tutoInjuryFocus").Get<Button>()->Interactable()) << "he is well";
            Close(person, "popupPlayer");

            ExpectAgreement(id);
            left.emplace_back(id, Told(id));
        }
    }
    Person person({folder});
    Enter(person);
    for (const auto& [id, state] : left)
        EXPECT_EQ(Told(id).substr(Told(id).find("level")), state.substr(state.find("level")));
}

/// Neither popup stays behind, where it would be in the way of all others.
TEST_F(PlayerTest, WhoHasNoRemedyIsLedToTheShop) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    Data::PlayerList.Get(208)->condition = Data::PlayerCondition::Injury;
    Data::Inventory.SetNum(Data::RewardType::Cure, 0);
    Open(person, 208);
    person.Tap("tutoInjuryFocus");
    person.Tap("ButtonUse");
    EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("OS_error_Lang", ErrorCode::RemediesShort));
    person.Tap("Common_Lang.YES");
    person.Wait(1);
    EXPECT_FALSE(PopUpController::IsAnyOpen());
    EXPECT_EQ(Data::PlayerList.Get(208)->condition, Data::PlayerCondition::Injury);
}

/// The light over the ratings can be watched or skipped: what it has shown is the same.
TEST_F(PlayerTest, ASkippedRankUpEndsLikeAWatchedOne) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    const auto player = Data::PlayerList.Get(208);
    PageRankUp& page = *Hub().pageRankUp.Get();
    page.SavePrevStats(*player);
    const std::vector<int> ratings = {7, 2, 10}, added = {2, 4, 1};
    for (size_t n = 0; n < ratings.size(); n++) player->statIncrement[size_t(ratings[n])] = added[n];

    const auto end = [&](bool skips) {
        page.Open(player, ratings, added);
        EXPECT_FALSE(person.Sees("statHighlight"));
        if (skips) person.Tap("tabToSkip");
        person.Find("tabToContinue");
        person.Wait(1);
        std::string seen;
        page.object().Each([&](Object& part) {
            if (part.Active()) seen += part.name + " ";
            if (auto* text = part.Get<Text>()) seen += text->Get() + "\n";
        });
        return seen;
    };
    const std::string watched = end(false);
    person.Tap("tabToContinue");
    person.WaitFor([&] { return !person.Sees("pageRankUp"); }, "end of the page");
    EXPECT_EQ(end(true), watched);
}

/// For the eyes: PLAY_PICTURES=folder keeps these screens in each language and size.
TEST_F(PlayerTest, APlayerCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    Person::FoundClub(folder);
    for (const char* language : {"EN", "DE", "AR"})
        for (const auto& [width, height] : {std::pair(540, 960), {540, 1200}, {768, 1024}}) {
            Person person({folder, language, width, height});
            Enter(person);
            const auto player = Data::PlayerList.Get(24);
            player->condition = Data::PlayerCondition::Injury;
            player->UpdateLevelUp(0, 1, 1);
            Data::Account.money = 12000;
            Open(person, 24);
            person.Look("60-player");
            Hub().popupPlayer->OnSwitchAppearance();
            person.Wait(1);
            person.Look("61-in-person");
            Touches::Down(0, person.Find("btnUpgrade").Get<Element>()->Middle());
            person.Wait(0.8f);
            person.Look("62-held");
            Touches::Up(0);
            person.Wait(1);
            person.Tap("tutoInjuryFocus");
            person.Wait(1);
            person.Look("63-treatment");
            PopUpController::CloseAllPopup();
            person.Wait(1);
            PageRankUp& page = *Hub().pageRankUp.Get();
            page.SavePrevStats(*player);
            for (int rating : {2, 7, 10}) player->statIncrement[size_t(rating)] += 2;
            page.Open(player, {2, 7, 10}, {2, 2, 2});
            person.Wait(1.4f);
            person.Look("64-rank-up");
            person.Find("tabToContinue");
            person.Wait(1);
            person.Look("65-ranked-up");
        }
}

}  // namespace
