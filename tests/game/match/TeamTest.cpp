/*
 * Changes the deck, league, account or preferences, has info set itself up again and reads both
 * sides back. These inputs are globals, and the match state among them decides whether InitPlayers
 * takes the user's men from the deck or keeps those already playing. Tests therefore set what they
 * need before that call. The last one only fills in records and asks for the best men.
 */
#include "game/core/GameLook.h"
#include "game/records/Account.h"
#include "game/records/League.h"
#include "game/records/MatchTables.h"
#include "game/records/PlayerList.h"
#include "tests/game/court_player/Gym.h"

using VX::Data::Deck;

namespace {

// Some tests leave the state at Playing, which would make InitPlayers keep the old men in whatever
// runs next.
struct Team : Gym {
    ~Team() override { GameInfo::state = GameState::Ready; }
};

}  // namespace

TEST_F(Team, CountsAfreshInANewSeason) {
    VX::Data::League.timeEnd = LocalTime::Now(5000);
    // With a stored end 100 seconds ahead both counts stay at 3; with one a second ago both drop
    // to 0.
    for (const auto& [secondsLeft, wins] : {std::pair(100, 3), std::pair(-1, 0)}) {
        Preferences::Set("RegularEndTime", LocalTime::Now(secondsLeft).Text());
        UserInfo::regularWin = UserInfo::PlayCount = 3;
        info.InitData();
        EXPECT_EQ(UserInfo::regularWin, wins);
        EXPECT_EQ(UserInfo::PlayCount, wins);
    }
    // The last pass stored an end in the past, so InitData has put the league's own end in its
    // place.
    EXPECT_EQ(Preferences::Text("RegularEndTime"), VX::Data::League.timeEnd.Text());
}

TEST_F(Team, WhoJoinsDuringAMatchPlaysInTheNextOne) {
    const int before = info.me.players[0]->data->itemId;
    info.me.players[0]->playerPoint = 12;
    // The deck now disagrees with the team, which shows whether the men are read from it again.
    std::swap(Deck.main[0], Deck.sub[0]);
    VX::Data::Account.nick = "Harbour";
    VX::Data::Account.emblem = 4;
    GameInfo::state = GameState::Playing;
    info.InitPlayers();
    EXPECT_EQ(info.me.nick, "Harbour");
    EXPECT_EQ(info.me.emblem, 4);
    EXPECT_EQ(info.me.players[0]->data->itemId, before);
    EXPECT_EQ(info.me.players[0]->playerPoint, 12);

    GameInfo::state = GameState::Ready;
    info.InitPlayers();
    EXPECT_EQ(info.me.players[0]->data->itemId, Deck.main[0]);
    EXPECT_EQ(info.me.players[0]->playerPoint, 0);
    for (const Ref<Player>& player : info.me.GetPlayers())
        EXPECT_FALSE(player->object().Active()) << "nobody stands about between matches";
}

TEST_F(Team, StartersBeginEvenAfterAMatchThatWasLeft) {
    // Leaves a bench man in a starting place, as a substitution does.
    std::swap(info.other.players[2], info.other.subPlayers[2]);
    info.InitPlayers();
    for (size_t slot = 0; slot < 5; slot++) {
        EXPECT_FALSE(info.other.players[slot]->bSubPlayer);
        EXPECT_EQ(info.other.players[slot]->data->itemId, VX::Data::League.oppInfo->main[slot]);
    }
}

TEST_F(Team, AShortBenchKeepsNobodyOfTheLastOpponent) {
    VX::Data::League.oppInfo->sub.resize(2);
    info.InitPlayers();
    // Stops on a wrong size, since the next line reads index 1.
    ASSERT_EQ(info.other.subPlayers.size(), 2u);
    EXPECT_EQ(info.other.subPlayers[1]->data->itemId, VX::Data::League.oppInfo->sub[1]);
    EXPECT_EQ(info.me.subPlayers.size(), 5u);
}

TEST_F(Team, AnyTwoClubsAreToldApartAtAGlance) {
    // The weights add up to 1, so on channels from 0 to 1 pure red gives 0.3 and pure green 0.59,
    // far enough apart for the limit of 0.2.
    const auto light = [](Colour shirt) { return 0.3f * shirt.r + 0.59f * shirt.g + 0.11f * shirt.b; };
    GameInfo::state = GameState::Playing;
    int changes = 0;
    for (int mine = 1; mine <= emblems; mine++)
        for (int theirs = 1; theirs <= emblems; theirs++) {
            VX::Data::Account.emblem = mine;
            info.other.emblem = theirs;
            info.InitPlayers();
            EXPECT_NE(info.other.emblem, mine) << "the player may have chosen it just now";
            const Colour own = GameLook::ClubColour(mine, info.me.away),
                         other = GameLook::ClubColour(info.other.emblem, info.other.away);
            EXPECT_GT(std::abs(light(own) - light(other)), 0.2f) << mine << ' ' << theirs;  // for who sees no colours
            // A plain distance between colours: shades 0.1 apart in each channel are about 0.17
            // apart and just pass.
            const Colour score = GameLook::ClubShade(mine, info.me.away),
                         against = GameLook::ClubShade(info.other.emblem, info.other.away);
            EXPECT_GT(std::hypot(score.r - against.r, score.g - against.g, score.b - against.b), 0.15f)
                << mine << ' ' << theirs << ": behind score and names";
            changes += info.me.away;
        }
    EXPECT_LT(changes, 50) << "the user's men nearly always wear their own colours";
}

TEST_F(Team, TheFirstOpponentIsWeak) {
    Preferences::Set("TUTORIAL_GAME_RESULT", 1);
    VX::Data::PlayerList.AddNewPlayer(154);
    Deck.main[4] = 154;
    // A copy, because the ratings are read again by reference after the call.
    const Ratings before = info.other.players[0]->stat().match;
    info.InitPlayers();
    const Ratings& now = info.other.players[0]->stat().match;
    // Five percent off, cut to a whole number: 77 gives 73.15 and so 73.
    for (size_t rating = 1; rating <= 10; rating++) EXPECT_EQ(now[rating], int(0.95f * float(before[rating])));
}

TEST_F(Team, FindsTheBestPlayers) {
    const auto box = [this](size_t number) -> PlayerInstantRecord& {
        return info.me.GetPlayers()[number]->instantRecord();
    };
    // Players 1 and 3 tie at 20 points and the earlier one wins. Both hit 3 threes, but 3 of 5
    // beats 3 of 6. Numbers from 5 on are the bench, so 8 is subPlayers[3].
    box(1) = {.PTS = 20, .TPA = 6, .TPM = 3};
    box(3) = {.PTS = 20, .TPA = 5, .TPM = 3, .DEF = 4};
    box(6) = {.PTS = 9};
    box(8) = {.PTS = 12, .DEF = 4};
    EXPECT_EQ(info.me.GetBestScorer(), info.me.players[1].Get());
    EXPECT_EQ(info.me.GetBest3Point(), info.me.players[3].Get());
    EXPECT_EQ(info.me.GetBestDef(), info.me.players[3].Get());
    EXPECT_EQ(info.me.GetBestSub(), info.me.subPlayers[3].Get());
    EXPECT_EQ(PlayInfo().GetBestScorer(), nullptr);
}
