/*
 * Arranges a club's players by taps, as starters, bench and playing order, trains them, and checks
 * that the same line-up reaches the deck's record, the next match and a later start of the game.
 * The tests keep their own copy of the expected line-up, make the same swap in it as on the
 * screen, and compare the two. One test replaces the way requests are posted, to refuse, lose and
 * delay the saving of the deck, and must put the usual way back before another Person starts.
 */
#include "engine/canvas/Controls.h"
#include "engine/core/Touches.h"
#include "game/court_player/Player.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/PlayerList.h"
#include "game/team/PageTeamSubstitution.h"
#include "game/team/TeamPage.h"
#include "tests/play/PlayTest.h"

namespace {

namespace Data = VX::Data;

class TeamTest : public PlayTest {
protected:
    static void Enter(Person& person) {
        EnterLobby(person);
        person.Tap("bottomButtonTeam");
        person.Find("teamPage");
    }
    /// One of the five on the boards is to get another place.
    static void Replace(Person& person, int slot) {
        // The slot counts within the team that is shown, so it means a starter or a player of the
        // bench, depending on what was tapped before. The page that opens then waits for the other
        // player to be chosen.
        person.Tap("players", slot);
        person.Tap("btnUse");
        person.Find("pageTeamSubstitution");
    }
    // Keeps the order of the side, so that a comparison with the deck also notices two players who
    // have changed places.
    static std::vector<int> Playing(const std::vector<Ref<Player>>& side) {
        std::vector<int> ids;
        for (const Ref<Player>& player : side) ids.push_back(player->data->itemId);
        return ids;
    }
};

/// A hundred and more levels, and nobody waits for them long. A touch anywhere hurries them.
TEST_F(TeamTest, LevelUpAllIsSoonOver) {
    for (const bool touched : {false, true}) {
        // Each round needs a club of its own: in a shared one the second round would find its
        // players trained already.
        const auto club = folder / (touched ? "touched" : "watched");
        Person::FoundClub(club);
        Person person({club});
        Enter(person);
        person.Tap("Team_Lang.TEAM_UPGRADE_ALL");
        person.Tap("txtYesNo_Yes");
        const double begun = Clock::realNow;
        person.Wait(0.4f);
        // The finger stays down until the button appears. The 0.4 seconds before it count towards
        // the limit of 1.5.
        if (touched) Touches::Down(0, {540, 1800});
        // The 60 seconds only keep the test from hanging. What "soon" means is decided by the
        // limits below, 1.5 seconds with a touch and 3 without.
        person.WaitFor([&] { return person.Sees("btnOk"); }, "end of the training", 60);
        Touches::Up(0);
        EXPECT_LT(Clock::realNow - begun, touched ? 1.5 : 3);
    }
}

/// What is arranged here plays the next match, and is still so another day.
TEST_F(TeamTest, TheLineupPlaysAsItWasArranged) {
    Person::FoundClub(folder);
    // These outlive the first Person, because the second one is checked against them.
    std::vector<int> main, sub;
    int levels = 0;
    const auto sum = [] {
        int all = 0;
        for (const auto& player : Data::PlayerList.GetMainTeam()) all += player->levelHidden;
        return all;
    };
    {
        Person person({folder});
        Enter(person);
        main = Data::Deck.main, sub = Data::Deck.sub;
        // The expected result of the taps that follow: starter 0 and player 3 of the bench change
        // places. The tap on btnMainTeam brings up the bench, so slot 3 there is sub[3], and row 0
        // of the list is main[0].
        std::swap(main[0], sub[3]);
        person.Tap("btnMainTeam");
        Replace(person, 3);
        person.Tap("bottomButtonTeam");  // the tab that is shown leads back to its beginning
        person.WaitFor([&] { return !person.Sees("pageTeamSubstitution"); }, "team page");
        Replace(person, 3);
        person.Tap("list", 0);
        person.Look("60-swapped");
        person.Tap("Common_Lang.SAVE");
        person.WaitFor([&] { return !person.Sees("pageTeamSubstitution"); }, "end of the substitution");
        EXPECT_EQ(Data::Deck.main, main);

        person.Tap("btnOption");
        person.Tap("Common_Lang.EDIT");
        // The order of the taps is the order that is kept: the deck's option must read 2, 0, 4, 1,
        // 3 at the end. Each of the five is tapped once.
        for (int slot : {2, 0, 4, 1, 3}) person.Tap("list", slot);
        person.Look("61-order");
        person.Tap("SavePosition");
        person.WaitFor([&] { return !person.Sees("pageTeamOption"); }, "end of the order");

        const int before = sum();
        person.Tap("Team_Lang.TEAM_UPGRADE_ALL");
        person.Tap("txtYesNo_Yes");
        person.WaitFor([&] { return person.Sees("btnOk"); }, "end of the training", 60);
        person.Look("62-grown");
        person.Tap("btnOk");
        // The exact sum is kept for the second start. Here it is only certain that it has grown.
        levels = sum();
        EXPECT_GT(levels, before);

        // The page is left open on purpose, to see that it doesn't follow him to the other tab.
        person.Tap("btnOption");
        person.Tap("bottomButtonPlay");
        person.Find("btnRegularGame");
        EXPECT_FALSE(person.Sees("pageTeamOption")) << "it belongs to the other tab";
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
        // The order tapped above is kept apart in the deck's option, so the players still stand as
        // in main, with the one swap.
        EXPECT_EQ(Playing(Match().me.players), main);
        EXPECT_EQ(Playing(Match().me.subPlayers), sub);
    }
    // A new start on the same folder has only what the server has kept, so this shows that
    // line-up, order and levels were all saved.
    Person person({folder});
    person.WaitFor([] { return Find<MainUIManager>(); }, "lobby", 60);
    EXPECT_EQ(Data::Deck.main, main);
    EXPECT_EQ(Data::Deck.sub, sub);
    EXPECT_EQ(Data::Deck.option, std::vector({2, 0, 4, 1, 3}));
    EXPECT_EQ(sum(), levels);
}

/// He may forget to save it before he taps another tab, or the shown one.
TEST_F(TeamTest, WhatHeHasArrangedStaysWhenHeGoesElsewhere) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    Preferences::Set("HOME_FIGURE", 1);
    std::vector<int> main = Data::Deck.main;
    for (const char* tab : {"bottomButtonPlay", "bottomButtonBuilt", "bottomButtonTeam"}) {
        SCOPED_TRACE(tab);
        // The copy is carried through the rounds, so players 1 and 2 are swapped, swapped back and
        // swapped again. Each round thus expects something other than the last, and a change that
        // was not saved is noticed.
        std::swap(main[1], main[2]);
        Replace(person, 2);
        person.Tap("btnSubTeam");  // another starter
        person.Tap("list", 1);
        // Nobody has tapped SAVE, so leaving by the tab must do it. The third round taps the tab
        // that is already shown.
        person.Tap(tab);
        person.Wait(1);
        EXPECT_EQ(Data::Deck.main, main);
        EXPECT_FALSE(person.Sees("pageTeamSubstitution"));
        person.Tap("bottomButtonTeam");
        person.Find("teamPage");
    }
    person.Tap("btnOption");
    person.Tap("Common_Lang.EDIT");
    for (int slot : {2, 0, 4, 1, 3}) person.Tap("list", slot);
    // SavePosition is left out here, unlike in the test above, and the order must be kept all the
    // same.
    person.Tap("bottomButtonPlay");
    person.Wait(1);
    EXPECT_EQ(Data::Deck.option, std::vector({2, 0, 4, 1, 3}));
    EXPECT_EQ(person.Find("namePlate").Get<PlayerCard>()->player, Data::PlayerList.Star()) << "he stands beside it";

    person.Tap("btnRegularGame");
    // The page before the match is open before the line-up changes, so it has to take over the new
    // players when he comes back to it.
    person.Find("btnGameStart");
    person.Tap("bottomButtonTeam");
    person.Tap("btnMainTeam");
    Replace(person, 3);  // of the bench
    person.Tap("list", 0);
    person.Tap("bottomButtonPlay");
    person.Wait(1);
    // Without this the next check would also pass if the swap had never happened, since the match
    // and the deck would then agree on the old line-up.
    EXPECT_NE(Data::Deck.main, main);
    EXPECT_EQ(Playing(Match().me.players), Data::Deck.main) << "the page before the match shows them";

    Tab().MovePage(PlayPageFlow::ArenaPage);
    // The old number is kept for the same reason: the new one must fit the present five and also
    // differ from what stood there.
    const std::string before = person.Read("overallText");
    person.Tap("bottomButtonTeam");
    Replace(person, 4);
    person.Tap("list", 0);  // the best one
    person.Tap("bottomButtonPlay");
    person.Wait(1);
    EXPECT_EQ(person.Read("overallText"), std::to_string(Overall(Fives::Present().main)));
    EXPECT_NE(person.Read("overallText"), before);
}

/// Whatever happens on the way to the server, it and the game know the same line-up.
TEST_F(TeamTest, ClientAndServerAgree) {
    Person::FoundClub(folder);
    std::vector<int> main;
    {
        Person person({folder});
        Enter(person);
        using enum Http::Outcome;
        std::function<void()> late;
        int tries = 0;
        // Only the saving of the deck is disturbed and counted; all other requests go their usual
        // way. From the fourth try on the deck does too.
        VX::Http::HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
            if (!uri.ends_with("/updateDeck")) return usual(uri, form, done);
            switch (tries++) {
                case 0:
                    // The server is never asked in this case, so neither side may change.
                    return AnswerLater([=] { done({Refused, "3001"}); });
                case 1:  // done, but the answer doesn't arrive
                    return usual(uri, form, [=](auto) { done({NoConnection, ""}); });
                case 2:
                    // The server has done its work, but its answer is held back until the test
                    // calls late(). The inner lambda copies both done and reply, because the reply
                    // is only lent to the callback.
                    return usual(uri, form, [&, done](const Http::Reply& reply) { late = [=] { done(reply); }; });
            }
            usual(uri, form, done);
        };
        main = Data::Deck.main;
        const std::vector<int> before = main;
        std::swap(main[1], main[2]);
        Replace(person, 2);
        person.Tap("btnSubTeam");  // another starter
        person.Tap("list", 1);
        person.Tap("Common_Lang.SAVE");
        person.Tap("btnOk");
        person.Wait(1);
        EXPECT_EQ(Data::Deck.main, before) << "the server has refused";
        // This is the try whose answer gets lost. Nothing is tapped after it, so the third request
        // is the game's own repetition, and the server gets the same line-up twice.
        person.Tap("Common_Lang.SAVE");
        // An empty function is false, so this waits until the held answer has come in.
        person.WaitFor([&] { return bool(late); }, "second try");
        Touches::PressBack();  // he doesn't wait for it
        person.Wait(1);
        // The answer meets a page he has already left. It must still reach the deck, and leave
        // neither the page nor the loading sign behind.
        late();
        person.Wait(1);
        EXPECT_EQ(Data::Deck.main, main);
        EXPECT_FALSE(person.Sees("pageTeamSubstitution"));
        EXPECT_FALSE(Hub().IsLoading());
    }
    // The replacement refers to tries and late, which have ended with the block, so it must be
    // gone before the next Person sends anything.
    VX::Http::HttpRequest::post = usual;
    Person person({folder});
    person.Find("btnRegularGame");
    // The deck now comes from the server, which must have ended with one swap in spite of the
    // refusal and the repetition.
    EXPECT_EQ(Data::Deck.main, main);
}

/// For the eyes: PLAY_PICTURES=folder keeps the team's pages in each language and size.
TEST_F(TeamTest, TheTeamCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    Person::FoundClub(folder);
    OnEachScreen([&](const Person::Device& device) {
        Person person(device);
        Enter(person);
        person.Wait(1);
        person.Look("63-team");
        Replace(person, 3);
        person.Wait(1);
        person.Look("64-substitution");
        person.Tap("list", 2);
        person.Wait(1);
        person.Look("65-swapped");
        Hub().Get<PageTeamSubstitution>().Close();
        person.Tap("btnOption");
        person.Wait(1);
        person.Look("66-order");
        person.Tap("Common_Lang.EDIT");
        // One tap only, so that the picture shows an order that is begun and not complete.
        person.Tap("list", 3);
        person.Wait(1);
        person.Look("67-new-order");
        Hub().Open<PopupTip3>();
        person.Wait(1);
        person.Look("68-help");
    });
}

}  // namespace
