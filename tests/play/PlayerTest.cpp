/*
 * Plays the game through its screens to check what becomes of a club's players when they are
 * developed, treated, sold or retired. A test founds a club in a folder, lets a Person enter with
 * that folder, and then compares what the screen says with the records in Data. Those records are
 * global, so tests also write to them directly to set up a case before a popup is opened. Where a
 * request may go wrong, Disturb names it before the tap that sends it, Confirm follows the tap,
 * and after a refusal the tap is repeated. Agreement with the server is checked by writing the
 * state down as text, asking for everything again and comparing the two texts.
 */
#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/api/Gifts.h"
#include "game/api/Player.h"
#include "game/api/Shop.h"
#include "game/core/kuJsonTable.h"
#include "game/match_screens/GameStart.h"
#include "game/records/Account.h"
#include "game/records/League.h"
#include "game/records/PlayerList.h"
#include "game/records/Reward.h"
#include "game/records/Shop.h"
#include "game/team/ChampionRings.h"
#include "game/team/ClubInfo.h"
#include "game/team/Legends.h"
#include "game/team/PageRankUp.h"
#include "game/team/PanelSeasonRecord.h"
#include "game/team/PopupPlayer.h"
#include "game/team/PopupRetire.h"
#include "game/team/TeamPage.h"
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
        // Opens the popup directly through the hub instead of looking for the player's card, so a
        // test can pick a player by id wherever he is listed.
        Hub().Get<PopupPlayer>().Open(Data::PlayerList.Get(id));
        person.Wait(0.7f);
    }
    static void Close(Person& person, const char* popup) {
        person.Tap("btnX");
        // The tap only starts the closing. Waiting until the popup is no longer seen, and half a
        // second more, keeps the next step from meeting a popup that is still on its way out.
        person.WaitFor([&] { return !person.Sees(popup); }, "end of the popup");
        person.Wait(0.5f);
    }

    /// What the game takes for true, of the club and of this player.
    static std::string Told(int id) {
        // The text begins with what belongs to the club, dollars and pills, and goes on from the
        // word "level" with what belongs to the player. A later comparison cuts it at that word,
        // so the order of these parts matters.
        const auto player = Data::PlayerList.Get(id);
        std::ostringstream all;
        all << Data::Account.money << " dollars, " << Data::Inventory.GetNum(Data::RewardType::Pill) << " pills, level "
            << player->levelHidden << ", rank " << player->rankLv << " + " << player->exp << ", condition "
            << player->condition << ", ratings";
        // Ratings are numbered from 1 to 10, without a 0.
        for (int rating = 1; rating <= 10; rating++) all << " " << player->Stat(rating);
        return all.str();
    }
    static void ExpectAgreement(int id) {
        // The client's view has to be written down before the requests, because their answers
        // refresh the same records. Taken afterwards, it would only compare the server's answer
        // with itself.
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
        // The first pair is spelled out because it gives the list its type; the bare braces after
        // it are converted to that type. Each player meets one kind of trouble in all three of his
        // requests.
        for (const auto& [id, trouble] : {std::pair(208, Refused), {227, Lost}, {112, Late}}) {
            SCOPED_TRACE(trouble);
            // This comes before the snapshot because the condition is part of the text. Set
            // afterwards, it could make the texts differ even when the request was refused and
            // nothing else had changed.
            Data::PlayerList.Get(id)->condition = Data::PlayerCondition::Fatigue;
            const std::string before = Told(id);
            Open(person, id);

            Disturb("/levelUpCount", trouble);
            Hold(person, "btnUpgrade", 1);
            Confirm(person, trouble);
            // Only a refusal may leave everything as it was. After a lost or a late answer the
            // level-up must have taken effect, so there the two texts have to differ.
            EXPECT_EQ(Told(id) == before, trouble == Refused);
            while (person.Sees("btnUpgrade")) Hold(person, "btnUpgrade", 2);

            // By now the loop has pressed btnUpgrade until it was gone, which is when btnRankUp is
            // expected in its place.
            Disturb("/rankUp", trouble);
            person.Tap("btnRankUp");
            Confirm(person, trouble);
            if (trouble == Refused) person.Tap("btnRankUp");
            person.Find("pageRankUp");
            // One of the three rounds skips the show, the other two wait for it to end by itself,
            // so both ways to tabToContinue are used.
            if (trouble == Late) person.Tap("tabToSkip");
            person.Tap("tabToContinue");
            person.WaitFor([&] { return !person.Sees("pageRankUp"); }, "end of the page");
            EXPECT_EQ(person.Read("txtRank"), "2");

            Disturb("/useCare", trouble);
            person.Tap("tutoInjuryFocus");
            person.Tap("ButtonUse");
            Confirm(person, trouble);
            if (trouble == Refused) person.Tap("ButtonUse");
            // The confirmation has to be closed first. After it, the same button that led to the
            // treatment must no longer react, which is how the popup shows that the player is
            // well.
            person.Find("Common_Lang.CONFIRM");
            person.Tap("Common_Lang.CONFIRM");
            EXPECT_FALSE(person.Find("tutoInjuryFocus").Get<Button>()->Interactable()) << "he is well";
            Close(person, "popupPlayer");

            ExpectAgreement(id);
            // Kept for the second entry below. The text also holds the dollars and pills of this
            // moment, which the players after him will still change.
            left.emplace_back(id, Told(id));
        }
    }
    // The first person is gone with the block above, so this one starts from the folder and from
    // what the server tells, not from a screen that was already open.
    Person person({folder});
    Enter(person);
    // Only the part from "level" on is compared. The first player's text was written before the
    // other two were raised and treated, so its dollars and pills are out of date, while his own
    // level, rank, condition and ratings must have stayed.
    for (const auto& [id, state] : left)
        EXPECT_EQ(Told(id).substr(Told(id).find("level")), state.substr(state.find("level")));
}

/// All five at once: the question tells beforehand what will come of it, rank-ups included.
TEST_F(PlayerTest, LevelUpAllKeepsItsPromise) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    Person::Ask(VX::Http::Player::LevelUpCount, Data::Deck.main[0], 49);  // one more, and he is due
    person.Tap("bottomButtonTeam");
    person.Wait(1);
    // Turns the message into a map from label to gain. The first line is read and dropped by the
    // loop's start. Of the others, the label is what stands before the space and the first '<',
    // and the gain is everything after the first '>', so a closing tag stays part of the value, as
    // the expected rank gain below shows.
    const auto gains = [&] {
        std::istringstream text(person.Read("messageTxt"));
        std::map<std::string, std::string> lines;
        std::string line;
        for (std::getline(text, line); std::getline(text, line);)
            if (line.find('<') != line.npos)  // not what he pays
                lines[line.substr(0, line.find(" <"))] = line.substr(line.find('>') + 1);
        return lines;
    };
    Hub().Get<TeamPage>().OnUpgradeAll();
    person.Wait(0.7f);
    person.Look("question");
    // Read before the answer is tapped, because the result is later read from an element of the
    // same name, messageTxt.
    const auto promised = gains();
    person.Tap("txtYesNo_Yes");
    // Takes a picture every tenth of a second until btnOk appears. Counting from 1000 gives the
    // names the same length, so that 1002 sorts before 1010 and the pictures stay in order.
    for (int moment = 0; !person.Sees("btnOk"); moment++) person.Wait(0.1f), person.Look(std::to_string(1000 + moment));
    person.Wait(0.7f);
    person.Look("done");
    const auto kept = gains();
    // The number counts from zero: the third one is seen and a fourth is not, so there are exactly
    // three.
    EXPECT_TRUE(person.Sees("txtRise", 2) && !person.Sees("txtRise", 3)) << "those three are celebrated";
    EXPECT_EQ(kept.at("Rank"), "+3</color>") << "the dollars that he doesn't need are enough for two others";
    // The comparison of both maps would also hold if this line were absent from both, so its
    // presence is checked by itself.
    EXPECT_TRUE(kept.contains("Overall"));
    EXPECT_EQ(kept, promised);
}

/// The records lie inside his popup.
TEST_F(PlayerTest, TheBackKeyGoesBackStepByStep) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    Open(person, Data::Deck.main[0]);
    person.Tap("Team_Lang.PLAYER_RECORDS");
    person.Find("panelRecord");
    // The first press may only lead from the records back to panelStat, with the popup still open.
    // The second one closes the popup.
    Touches::PressBack();
    person.Find("panelStat");
    EXPECT_FALSE(person.Sees("panelRecord"));
    Touches::PressBack();
    person.WaitFor([&] { return !person.Sees("popupPlayer"); }, "end of the popup");
}

// The answer about the rings is held up while he leaves with two presses of the back key, one for
// the records and one for the popup. When it comes at last, it must not open a popup over the
// screen he has gone to.
TEST_F(PlayerTest, WhoHasLeftIsNotShownHisRings) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    Open(person, Data::Deck.main[0]);
    person.Tap("Team_Lang.PLAYER_RECORDS");
    person.Tap("Team_Lang.PLAYER_RINGS");
    Disturb("/getVRing", Late);
    person.Tap("ChampionsRingPanel");
    for (int presses = 0; presses < 2; presses++) person.PressBack();
    Confirm(person, Late);
    EXPECT_FALSE(PopUpController::IsAnyOpen());
}

/// Neither popup stays behind, where it would be in the way of all others.
TEST_F(PlayerTest, WhoHasNoRemedyIsLedToTheShop) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    // Both values are changed only in the client's records, which is enough here because the popup
    // is to notice the missing remedy. That he is still injured at the end shows that nothing was
    // used on him.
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
    PageRankUp& page = Hub().Get<PageRankUp>();
    // Called while the increments are still untouched, so that the page can tell the old ratings
    // from the raised ones.
    page.SavePrevStats(*player);
    // The two lists belong together by position: rating 7 gets 2, rating 2 gets 4 and rating 10
    // gets 1. They are not sorted, and they must stay equally long because one index runs over
    // both.
    const std::vector<int> ratings = {7, 2, 10}, added = {2, 4, 1};
    for (size_t n = 0; n < ratings.size(); n++) player->statIncrement[size_t(ratings[n])] = added[n];

    // Plays the page once and returns what it has come to as text. Names are collected only from
    // active parts, but texts from all parts, so a wrong number in a hidden part is noticed as
    // well. The second of waiting lets the last movement end before anything is read.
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
    // The page must be closed before it is opened again, or the second run would start from what
    // the first one left on the screen.
    person.Tap("tabToContinue");
    person.WaitFor([&] { return !person.Sees("pageRankUp"); }, "end of the page");
    EXPECT_EQ(end(true), watched);
}

/// For the eyes: PLAY_PICTURES=folder keeps these screens in each language and size.
TEST_F(PlayerTest, APlayerCanBeLookedAt) {
    // Stands before the club is founded, so an ordinary run spends no time on it.
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    Person::FoundClub(folder);
    OnEachScreen([&](const Person::Device& device) {
        Person person(device);
        Enter(person);
        const auto player = Data::PlayerList.Get(24);
        // Set inside the callback, so that the pictures of each device start from the same injury
        // and the same 12000 dollars.
        player->condition = Data::PlayerCondition::Injury;
        player->UpdateLevelUp(0, 1, 1);
        Data::Account.money = 12000;
        Open(person, 24);
        person.Look("60-player");
        Hub().Get<PopupPlayer>().OnSwitchAppearance();
        person.Wait(1);
        person.Look("61-in-person");
        // The finger goes down and stays down while the picture is taken. The release further on
        // has to name the same finger, 0.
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
        PageRankUp& page = Hub().Get<PageRankUp>();
        page.SavePrevStats(*player);
        for (int rating : {2, 7, 10}) player->statIncrement[size_t(rating)] += 2;
        page.Open(player, {2, 7, 10}, {2, 2, 2});
        // Picture 64 is taken while the page is still at work, and picture 65 only after
        // tabToContinue was found.
        person.Wait(1.4f);
        person.Look("64-rank-up");
        person.Find("tabToContinue");
        person.Wait(1);
        person.Look("65-ranked-up");
    });
}

/// What becomes of players in the end.
class FarewellTest : public PlayerTest {
protected:
    /// Three weeks of daily gifts bring a player of three, four and five stars each, none of whom plays. So many
    /// seasons later the last two have played enough to become legends.
    void FoundClub(int seasons) {
        Person::FoundClub(folder, [&] {
            int day = thursday;
            const auto login = [&] {
                GoTo(day);
                Person::Ask(VX::Http::Account::Login);
                Person::Ask(VX::Http::Account::GetInfo);
            };
            // Logs in on 21 days in a row and asks for the attendance each time. Afterwards day is
            // the first one past the gifts, from which the seasons go on in steps of seven days:
            // 12 seasons take 84 more days.
            for (constexpr int gifts = 21; day < thursday + gifts; day++) {
                login();
                Person::Ask(VX::Http::Attendance::GetInfo);
            }
            for (int grade = 3; grade <= 5; grade++) stars.push_back(Sign(grade));
            for (; seasons > 0; seasons--) {
                day += 7;
                login();
            }
            // Gives the three stars 299, 300 and 301 games. The first stays one game short of a
            // legend and the second just reaches it, so the limit is tested from both sides.
            for (int place = 0; place < 3; place++) PlayGames(*Data::PlayerList.Get(stars[size_t(place)]), 299 + place);
        });
    }
    static void PlayGames(Data::Player& player, int games) {
        for (; games > 0; games--) {
            // Each game has the same figures, so averages stay equal to them and totals are easy
            // to foretell. The points fit the shots: six baskets of two, one of three and three
            // free throws make 12 + 3 + 3 = 18.
            player.instantRecord = {
                .PTS = 18, .FGA = 13, .FGM = 7, .TPA = 3, .TPM = 1, .REB = 5.5f, .FTA = 4, .FTM = 3};
            player.record.UpdateStat();
            player.record.Regular() += 1;
        }
    }

    /// Who plays for the club since when, in which places, and what it has.
    static std::string Club() {
        // A set sorts the players by id, so a list that comes back in another order still counts
        // as the same club. The line-up is written as it stands, because there the order tells the
        // places.
        std::set<std::pair<int, int>> players;
        for (const auto& player : Data::PlayerList.list) players.emplace(player->itemId, player->seasonBegin);
        std::ostringstream all;
        all << Data::Account.money << " dollars, " << Data::Account.cash << " gems, players";
        for (const auto& [id, since] : players) all << " " << id << " since " << since;
        all << ", line-up";
        for (const auto* ids : {&Data::Deck.main, &Data::Deck.sub})
            for (int id : *ids) all << " " << id;
        return all.str();
    }
    static void ExpectSameClub() {
        const std::string here = Club();
        Person::Ask(VX::Http::Account::Login);
        Person::Ask(VX::Http::Account::GetInfo);
        EXPECT_EQ(Club(), here);
    }
    static bool CanPress(Person& person, const char* button) {
        // Sees is asked first, so that Find is not called for a button that isn't there.
        return person.Sees(button) && person.Find(button).Get<Button>()->Interactable();
    }
    static void CloseAll(Person& person) {
        // Waits a second before each look, the first one included, so that a popup that opens
        // after a delay, or after another one has closed, is caught too.
        for (; person.Wait(1), PopUpController::IsAnyOpen();) PopUpController::CloseAllPopup();
    }

    // Ids in the order of signing: place 0 has three stars, place 1 four and place 2 five.
    // FoundClub fills it, so it is empty before that.
    std::vector<int> stars;
};

/// Good players are sold only after a word was typed.
TEST_F(FarewellTest, WhoIsSoldIsPaidForOnceAfterAnyTrouble) {
    FoundClub(0);
    Person person({folder});
    Enter(person);
    for (const auto& [star, trouble] : {std::pair(0, Refused), {1, Lost}, {2, Late}}) {
        SCOPED_TRACE(trouble);
        const int id = stars[size_t(star)];
        // The price must be read before the sale, since the player can't be found in the list
        // afterwards. The sum is exact, so a price paid twice or not at all is noticed.
        const uint64_t paid = Data::Account.money + uint64_t(Data::PlayerList.Get(id)->stat.PRICE);
        Open(person, id);
        person.Tap("Team_Lang.PLAYER_SELL");
        person.Find("btnOK");
        // The player of three stars can be sold at once. For the other two the button must stay
        // locked until the word is there.
        EXPECT_EQ(CanPress(person, "btnOK"), star == 0);
        if (star > 0) {
            // A longer word that merely begins with the right letters must not unlock the button,
            // while the word itself may be typed in small letters.
            person.Write("inputField", "Outside");
            EXPECT_FALSE(CanPress(person, "btnOK"));
            person.Write("inputField", "out");
        }
        Disturb("/player/sell", trouble);
        person.Tap("btnOK");
        Confirm(person, trouble);
        if (trouble == Refused) person.Tap("btnOK");
        person.WaitFor([&] { return !person.Sees("popupSellPlayer") && !person.Sees("popupPlayer"); },
                       "end of the sale");
        EXPECT_FALSE(Data::PlayerList.Get(id));
        EXPECT_EQ(Data::Account.money, paid);
        ExpectSameClub();
    }
}

/// The stars leave one by one, then all others together, and the hall shows the new legends at once.
TEST_F(FarewellTest, ContractsEndAndLegendsEnterTheHall) {
    FoundClub(12);
    Person person({folder});
    // The rows follow the order in which the farewells appear. The star with 301 games retires,
    // the one with 300 gets a new contract, the one with 299 retires without becoming a legend,
    // and the last row is for all the others together.
    const struct {
        const char *button, *request;
        Trouble trouble;
        bool legend;
    } farewells[] = {{"btnRetire", "/retirePlayer_35", Refused, true},
                     {"btnReset", "/resetPlayer_35", Lost, true},
                     {"btnRetire", "/retirePlayer_35", Late, false},
                     {"btnRetire", "/retirePlayers_12", Refused, false}};
    for (const auto& [button, request, trouble, legend] : farewells) {
        SCOPED_TRACE(request);
        // Successive farewells use the same name for their button, so it isn't enough that it is
        // seen: it must react again before the next row begins.
        person.WaitFor([&] { return CanPress(person, button); }, "farewell");
        EXPECT_EQ(person.Sees("legend"), legend);
        Disturb(request, trouble);
        person.Tap(button);
        if (trouble == Late) Touches::PressBack();  // those who are next still get their farewell
        Confirm(person, trouble);
        if (trouble == Refused) person.Tap(button);
    }
    CloseAll(person);
    EXPECT_FALSE(Data::PlayerList.Get(stars[0]));
    EXPECT_FALSE(Data::PlayerList.Get(stars[2]));
    // The one with a new contract is still in the club, but begins anew: his first season is the
    // present one and his games are back at zero.
    const auto fresh = Data::PlayerList.Get(stars[1]);
    ASSERT_TRUE(fresh);
    EXPECT_EQ(fresh->seasonBegin, Data::League.season);
    EXPECT_EQ(fresh->record.Game(), 0);
    EXPECT_TRUE(Data::PlayerList.retireList.empty());
    ExpectSameClub();

    person.Tap("btnTeamInfo");
    person.Tap("Team_Lang.CLUB_LEGENDS");
    person.Find("list");
    EXPECT_EQ(Hub().Get<PopupTeamInfo>().object().AllBelow<PlayerCardLegend>(false).size(), 2u);
    person.Tap("list");
    person.Find("popupPlayerLegend");
    // The legend bears the name of a player who still plays, since his finished career went to the
    // hall when his contract began again.
    EXPECT_EQ(person.Read("txtName"), fresh->stat.NAME());
    person.Tap("Team_Lang.PLAYER_RECORDS");
    EXPECT_EQ(person.Read("txtRegularSeason"), "300");
    // 300 games of 18 points each make 5400. The hall keeps them although his present record is
    // empty.
    EXPECT_EQ(person.Read("txtPTS"), "18  <color=mute>(5400)</color>");
    Close(person, "popupPlayerLegend");
    person.Tap("Team_Lang.CLUB_HISTORY");
    person.Find("txtPlayoff");
    person.Wait(0.5f);
    EXPECT_GE(Hub().Get<PopupTeamInfo>().object().AllBelow<PanelSeasonRecordInfo>(false).size(), 12u);
    Close(person, "popupTeamInfo");

    Open(person, stars[1]);
    person.Tap("Team_Lang.PLAYER_RECORDS");
    person.Tap("Team_Lang.PLAYER_RINGS");
    person.Tap("ChampionsRingPanel");
    person.Find("popupChampionRing");
    EXPECT_EQ(person.Read("txtLeague"), kuJsonTable::getLocalData("Main_Lang", "LEAGUE_01"));
}

TEST_F(FarewellTest, ThePageBeforeAMatchShowsWhoPlaysNow) {
    FoundClub(12);
    Person person({folder});
    person.WaitFor([] { return PopUpController::IsAnyOpen(); }, "the first farewell");
    CloseAll(person);
    person.Tap("btnRegularGame");
    person.Find("btnGameStart");
    CloseAll(person);
    // Joins the texts of all player cards on the page into one string, so that any change of a
    // name or number on them can be noticed.
    const auto shown = [&] {
        std::string all;
        for (const PlayerThum* card : Find<GameStart>()->object().AllBelow<PlayerThum>(false))
            for (const Text* text : card->object().AllBelow<Text>(false)) all += text->Get() + " ";
        return all;
    };
    const std::string before = shown();
    Hub().Get<PopupRetire>().Open_12(Data::PlayerList.list);
    person.Tap("btnRetire");
    CloseAll(person);
    // Taken before Init builds the page anew. The first check shows that the retirement changed
    // the cards, the second that the page had already come to the same result by itself.
    const std::string after = shown();
    EXPECT_NE(after, before);
    Find<GameStart>()->Init();
    EXPECT_EQ(after, shown());
}

/// For the eyes: PLAY_PICTURES=folder keeps these screens in each language and size.
TEST_F(FarewellTest, FarewellsCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    FoundClub(12);
    {
        // This person is gone before the devices take their turn, so their hall already has a
        // legend to show.
        Person person({folder});
        person.Tap("btnRetire");  // a legend for the hall
        person.Wait(1);
    }
    OnEachScreen([&](const Person::Device& device) {
        Person person(device);
        person.Find("panel_3_5");
        person.Wait(1);
        person.Look("70-star");
        CloseAll(person);
        const auto star = Data::PlayerList.Get(stars[0]);
        Hub().Get<PopupRetire>().Open_12(Data::PlayerList.list);
        person.Wait(1);
        person.Look("71-others");
        CloseAll(person);
        Open(person, stars[1]);
        person.Tap("Team_Lang.PLAYER_SELL");
        person.Wait(1);
        person.Look("72-sale");
        CloseAll(person);
        star->vrings = {2, 0, 1};
        Open(person, stars[0]);
        person.Tap("Team_Lang.PLAYER_RECORDS");
        person.Wait(0.5f);
        person.Look("73-records");
        person.Tap("Team_Lang.PLAYER_RINGS");
        person.Wait(0.5f);
        person.Look("74-rings");
        // Written once more right before the popup opens, so the picture has these rings whatever
        // the steps in between did to them.
        star->vrings = {2, 0, 1};
        Hub().Get<PopupChampionRing>().OpenChaimpionPopup(star);
        person.Wait(1);
        person.Look("75-ring-popup");
        CloseAll(person);
        person.Tap("btnTeamInfo");
        person.Tap("Team_Lang.CLUB_LEGENDS");
        person.Wait(1);
        person.Look("76-hall");
        person.Tap("list");
        person.Wait(1);
        person.Look("77-legend");
        person.Tap("Team_Lang.PLAYER_RECORDS");
        person.Wait(0.5f);
        person.Look("78-career");
        Close(person, "popupPlayerLegend");
        person.Tap("Team_Lang.CLUB_HISTORY");
        person.Wait(1);
        person.Look("79-seasons");
    });
}

}  // namespace
