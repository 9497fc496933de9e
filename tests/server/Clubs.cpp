/*
 * Tests how clubs appear and survive on the server: rankings, cards, crests, names, the draft,
 * line-ups, shirt numbers and the repair of old saves. Each test builds its own World and sends
 * requests through a Client, whose code holds the result of the latest one. States that would take
 * long to reach by playing are made by changing a copy from Saved and writing it back with Save;
 * the next request then works on it. Many replies hold plain rows, so the tests depend on the
 * order of their columns.
 */
#include "server/Clubs.h"

#include "server/League.h"
#include "tests/server/World.h"

namespace {

constexpr int64_t day = 86400;

// Takes count numbers of a row, beginning with column from; the row must be long enough.
std::vector<int> Part(const Json& row, size_t from, size_t count) {
    std::vector<int> part;
    for (size_t n = 0; n < count; ++n) part.push_back(row[from + n].Int());
    return part;
}

std::vector<int> Backwards(std::vector<int> numbers) {
    std::ranges::reverse(numbers);
    return numbers;
}

}  // namespace

TEST(Clubs, EarnTheirWeeklyDollarsDayByDay) {
    World world;  // on a Monday morning
    Client client(world);
    const auto best = [&] { return client.AskAnyone("/ranking/getWeekRanking", {{"from", 1}, {"to", 1}})["list"][0]; };
    // The world starts at eight on Monday, so this is one minute past midnight, when the week has
    // just begun.
    world.SetTime(-8 * 3600 + 60);
    const int64_t midnight = best()[0].Long();
    // 8 + 72 + 4 = 84 hours after midnight, exactly half of the week's 168.
    world.SetTime(3 * day + 4 * 3600);
    const int64_t half = best()[0].Long();
    world.SetTime(7 * day - 8 * 3600 - 60);
    const int64_t whole = best()[0].Long();
    // One minute is about a ten-thousandth of the week, so even a thousand times its dollars must
    // stay below the whole.
    EXPECT_LT(midnight * 1000, whole);
    EXPECT_NEAR(double(half) / double(whole), .5, .01);

    const auto ever = [&] { return client.AskAnyone("/ranking/getUserRanking", {{"from", 1}, {"to", 1}})["list"][0]; };
    const int64_t before = ever()[0].Long();
    // This day leads into the next week. Weekly dollars begin anew there, but the overall sum must
    // go on growing.
    world.Pass(day);
    EXPECT_GT(ever()[0].Long(), before);
}

/// Cards list titles from the highest league down, rows list cups from the lowest up.
TEST(Clubs, AreTheSameInRankingsStandingsAndOnTheirCards) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    std::map<std::string, Json> ranked;
    for (const Json& row : client.AskAnyone("/ranking/getUserRanking", {{"from", 1}, {"to", 200}})["list"]) {
        const std::string nick = row[2].Text();
        // Kept by name, so that the league's table can be compared with the same rows below.
        ranked[nick] = row;
        const Json card = client.Ask("/account/getUserInfo", {{"nick", nick}})["info"];
        EXPECT_NEAR(double(card[4].Long()), double(row[0].Long()), 100) << nick << " earns dollars all the time";
        EXPECT_EQ(Part(card, 1, 3), Part(row, 3, 3)) << nick << ": level, crest, league";
        EXPECT_EQ(Part(card, 19, 6), Backwards(Part(row, 9, 6))) << nick << ": titles";
    }
    EXPECT_GT(ranked.size(), 100u);

    const Json league = client.Ask("/league/getLeagueInfo");
    std::map<std::string, Json> rivals;
    // The next opponents in the league and in the tournament; if both are the same club, the map
    // holds it once.
    for (const Json& match : {league["oppInfo"], league["tournament"]["oppInfo"]})
        rivals[std::string(match["nick"].Text())] = match;
    for (const Json& row : client.Ask("/league/getRanking")["list"]) {
        const std::string nick = row["nick"].Text();
        // A club of the league that the ranking lacks makes at() throw, which fails the test.
        const Json other = ranked.at(nick);
        const std::vector known = Part(other, 3, 3);
        EXPECT_EQ(std::vector({row["lv"].Int(), row["emblem"].Int(), row["league"].Int()}), known) << nick;
        EXPECT_EQ(row["trophy"].Ints(), Part(other, 9, 6)) << nick;
        // The league's card and the account's card show the same club in different columns: the
        // ten players start at 3 in the one and at 9 in the other.
        const Json member = client.Ask("/league/getUserInfo", {{"season", 1}, {"number", row["number"].Int()}}),
                   club = client.Ask("/account/getUserInfo", {{"nick", nick}}), card = member["info"],
                   full = club["info"];
        EXPECT_EQ(Part(card, 1, 2), std::vector(known.begin(), known.begin() + 2)) << nick;
        EXPECT_EQ(Part(card, 3, 10), Part(full, 9, 10)) << nick << ": players";
        EXPECT_EQ(member["plus"].Int(), club["plus"].Int()) << nick;
        // Taking the rival out of the map marks him as met, so whoever is left at the end was not
        // in the league's table.
        if (const auto rival = rivals.extract(nick)) {
            EXPECT_EQ(member["plus"].Int(), rival.mapped()["stat_plus"].Int()) << nick;
            EXPECT_EQ(row["emblem"].Int(), rival.mapped()["emblem"].Int()) << nick;
        }
    }
    EXPECT_TRUE(rivals.empty()) << "whom it meets plays in its league";
}

/// Whatever crest the user chooses, no two clubs of his group have the same, and the first one that he meets has other
/// colours.
TEST(Clubs, WearDifferentCrests) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    for (int crest = 1; crest <= 30; ++crest) {
        client.Ask("/account/updateThum", {{"thumId", crest}});
        std::set<int> seen;
        for (const Json& row : client.Ask("/league/getRanking")["list"]) seen.insert(row["emblem"].Int());
        // A set drops doubles, so 16 crests mean that all 16 clubs differ, the user's own
        // included.
        EXPECT_EQ(seen.size(), 16u) << crest;
        const int first = client.Ask("/league/getLeagueInfo")["oppInfo"]["emblem"].Int();
        // Crests count from 1 and hues from 0, so crest 1 has hues[0].
        EXPECT_NE(data.hues.at(size_t(first) - 1), data.hues.at(size_t(crest) - 1)) << crest << ' ' << first;
    }
}

TEST(Clubs, KeepTheirCrestsInLastSeasonsTable) {
    constexpr int week = 7 * 86400;
    // Every fourth crest, 1, 5 and so on up to 29, each in a fresh world because the season has to
    // end.
    for (int crest = 1; crest <= 30; crest += 4) {
        World world;
        Client client(world);
        client.Found("Hoopers");
        client.Ask("/account/updateThum", {{"thumId", crest}});
        const auto crests = [&](const char* table) {
            std::map<std::string, int> seen;
            for (const Json& row : client.Ask(table, {{"season", 1}})["list"])
                seen[std::string(row["nick"].Text())] = row["emblem"].Int();
            return seen;
        };
        const auto before = crests("/league/getRanking");
        // Makes sure that the chosen crest was in the table at all before the two tables are
        // compared.
        EXPECT_EQ(before.at("Hoopers"), crest);
        world.Pass(week);
        // The login after a week opens the new season, which turns the table of season 1 into the
        // previous one.
        client.Login();
        EXPECT_EQ(crests("/league/getPrevRanking"), before) << crest;
    }
}

TEST(Clubs, ChangesAreSeenAtOnce) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    // Winning everything brings the club into the playoff table before its name and crest change,
    // so a copy made earlier would show.
    client.WinAllLeagueGames();
    client.Ask("/account/changeNickOnUserInfo", {{"newNick", "Dunkers"}});
    client.Ask("/account/changeEmblemOnUserInfo", {{"thumId", 7}});
    client.Ask("/deck/updateDeck", {{"main", "161,154,118,66,24"}, {"sub", "208,227,112,87,16"}});
    ASSERT_EQ(client.code, 0);

    const Json card = client.Ask("/league/getUserInfo", {{"season", 1}, {"number", 1}})["info"];
    EXPECT_EQ(card[0].Text(), "Dunkers");
    // Column 2 is the crest, and 3 to 7 are the main five in the order in which they were sent.
    EXPECT_EQ(Part(card, 2, 6), (std::vector{7, 161, 154, 118, 66, 24}));
    int found = 0;
    for (const Json& team : client.Ask("/league/getPlayoffTable", {{"season", 1}})["list"]) {
        if (team["number"].Int() != 1) continue;
        ++found;
        EXPECT_EQ(team["nick"].Text(), "Dunkers");
        EXPECT_EQ(team["emblem"].Int(), 7);
    }
    // Without the count, a table that lacks the club would pass unnoticed.
    EXPECT_EQ(found, 1);
}

/// Others have to read the name, and so has every client.
TEST(Clubs, HaveNamesThatOthersCanRead) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    // Case doesn't make a name different, and digits alone are no name. The names with percent
    // codes are judged after decoding: they have 6, 8, 9, 6 and 5 bytes, all within the allowed
    // length, so it is their characters that are refused. Undecoded, the one with the zero byte
    // would have 11 characters and fail for its length instead.
    for (const auto& [nick, code] : {std::pair<std::string, int>{"TEAMab12cd", 0},
                                     {"hoopers", NickTaken},
                                     {"Anvil77", NickTaken},
                                     {"", NickLength},
                                     {"Four", NickLength},
                                     {"ElevenChars", NickLength},
                                     {"1234567", NickLetters},
                                     {"%3Cb%3Ered", NickLetters},
                                     {"Line%0AOne", NickLetters},
                                     {"Zero%00Zero", NickLetters},
                                     {"Caf%C3%A9s", NickLetters},
                                     {"Bad%FF%FE", NickLetters}}) {
        client.AskAnyone("/account/create", {{"", "nick=" + nick}});
        EXPECT_EQ(client.code, code) << nick;
    }
}

TEST(Clubs, AreCalledAfterTheirEmblemUntilTheyAreNamed) {
    World world;
    Client client(world);
    client.Found("TEAMab12cd");
    const auto choose = [&](int emblem) {
        return client.Ask("/account/updateThum", {{"thumId", emblem}})["nick"].Text();
    };
    std::set<std::string> words;
    for (int emblem = 1; emblem <= 30; ++emblem) {
        const std::string nick = choose(emblem);
        // The last two characters are cut off before comparing, so the 30 emblems must differ in
        // the word itself and not just in its ending.
        words.insert(nick.substr(0, nick.size() - 2));
        EXPECT_TRUE(nick.size() >= 5 && nick.size() <= 10) << nick;
        EXPECT_EQ(choose(emblem), nick) << "he has gone back and chosen the same";
    }
    EXPECT_EQ(words.size(), 30u);
    client.Ask("/account/changeNick", {{"newNick", "Hoopers"}});
    // Once the user has chosen a name, a new emblem leaves it alone.
    EXPECT_EQ(choose(7), "Hoopers");
}

TEST(Clubs, KeepTheirNamesWhenALaterRivalHasTheSame) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    const ClubRow& rival = data.clubs.front();
    // The name is written straight into the save, since the server would refuse it as taken. This
    // is the state of a club that had the name before the rival came.
    Club club = world.Saved();
    club.nick = rival.nick;
    world.Save(club);
    EXPECT_EQ(client.Login()["nick"].Text(), rival.nick);
    // Looking up the shared name must find the user's club, which is recognised by its level.
    EXPECT_EQ(client.Ask("/account/getUserInfo", {{"nick", rival.nick}})["info"][1].Int(), club.level);
    // Among the clubs that this user meets, no rival may bear the name any more.
    EXPECT_FALSE(std::ranges::count(ClubsOf(club, rival.league), rival.nick, &ClubRow::nick));
}

TEST(Clubs, ADamagedOneIsRefusedAndKept) {
    World world;
    Client client(world), other(world);
    client.Found("Hoopers");
    other.Found("Dribblers");
    Database database(world.folder / "clubs.db");
    // Cuts the stored text in half behind the server's back. Hoopers was founded first and
    // therefore has id 1.
    database.Run("UPDATE accounts SET club = substr(club, 1, length(club) / 2) WHERE id = 1");
    const auto text = [&] { return database.Run("SELECT club FROM accounts WHERE id = 1")[0][0]; };
    const std::string half = text();
    client.Ask("/league/getLeagueInfo");
    EXPECT_EQ(client.code, SessionEnded);
    client.SignIn();
    EXPECT_EQ(client.code, SignInFailed);
    other.Ask("/account/getUserInfo", {{"nick", "Hoopers"}});
    EXPECT_EQ(other.code, NotFound);
    // None of the refused requests may have written over the remains, for instance with a new
    // club.
    EXPECT_EQ(text(), half);
}

TEST(Clubs, TheBestPlayerOfANewOneGetsTheBallFirst) {
    World world;
    const Json deck = Client(world).Found("Hoopers")["deck"];
    std::vector<double> ratings;
    // The option list holds places within the main five, not player ids, so each one is looked up
    // in the deck first.
    for (const int place : deck["option"].Ints()) ratings.push_back(RowOf(deck["main"][size_t(place)].Int()).Mean());
    // An empty list also counts as sorted, so the number is checked as well.
    EXPECT_EQ(ratings.size(), 5u);
    EXPECT_TRUE(std::ranges::is_sorted(ratings, std::greater()));
}

/// The tour signs the third whom a new club is offered, and nobody who costs the same may be better.
TEST(Clubs, ANewOneIsOfferedTheBestFirst) {
    World world;
    const Json draft = Client(world).Found("Hoopers")["shop"]["draft"]["list"];
    std::map<int, std::vector<double>> ratings;  // by the kind of chip
    // In an offer, column 0 is the player and column 2 the kind of chip that he costs. Players are
    // compared only with those of the same price.
    for (const Json& offer : draft) ratings[offer[2].Int()].push_back(RowOf(offer[0].Int()).Mean());
    std::set<int> positions;
    for (const Json& offer : draft)
        if (offer[2].Int() == draft[2][2].Int()) positions.insert(RowOf(offer[0].Int()).POSTION);
    EXPECT_EQ(positions.size(), 3u) << "he can choose what he lacks";
    // A single offer would always be sorted, so the third man needs at least one rival of his
    // price.
    EXPECT_GT(ratings[draft[2][2].Int()].size(), 1u);
    for (const auto& [chip, same] : ratings) EXPECT_TRUE(std::ranges::is_sorted(same, std::greater())) << chip;
}

/// Home shows him today as the one whom tomorrow's chips sign.
TEST(Clubs, TheFirstOfEachColourWaitsInTheDraftUntilHeIsSigned) {
    constexpr int aDay = 24 * 3600, blue = 3;
    World world;
    Client client(world);
    client.Found("Hoopers");
    client.PlayLeagueGame(true);
    // Logs in and lists the blue offers that are still open, in the order of the draft; a set
    // column 1 leaves an offer out.
    const auto offered = [&] {
        std::vector<int> men;
        const Json draft = client.Login()["shop"]["draft"]["list"];
        for (const Json& offer : draft)
            if (offer[2].Int() == blue && !offer[1].Int()) men.push_back(offer[0].Int());
        return men;
    };
    Club club = world.Saved();
    // Enough chips are put into the save to sign the first man at once instead of earning them.
    club.purse.chips[blue] = 10;
    world.Save(club);
    const std::vector<int> first = offered();
    client.Ask("/Shop/buyDraftPlayer", {{"slotId", 3}, {"itemId", first.at(0)}});
    ASSERT_EQ(client.code, 0);
    for (int day = 0; day < 8; ++day) {  // into the next season
        world.Pass(aDay);
        // With the first one signed, the second moves up and must stay in front on each of the
        // eight days, also across the change of season.
        EXPECT_EQ(offered().at(0), first.at(1)) << day;
    }
}

/// On his first day he has been promised a man for tomorrow, and may renew the draft before.
TEST(Clubs, AnAdvertBringsOthersThanTheOneWhoComesTomorrow) {
    constexpr int purple = 2;
    World world;
    Client client(world);
    // Gives the first player of a kind, or 0 if the draft has none.
    const auto first = [](const Json& draft, int kind) {
        for (const Json& offer : draft["list"])
            if (offer[2].Int() == kind) return offer[0].Int();
        return 0;
    };
    const Json before = client.Found("Hoopers")["shop"]["draft"];
    const Json after = client.Ask("/Shop/refreshDraftAD")["draft"];
    EXPECT_EQ(first(after, purple), first(before, purple));
    for (const int other : {1, 3, 4}) EXPECT_NE(first(after, other), first(before, other)) << other;
}

TEST(Clubs, WhoWaitsInTheDraftMakesWayForBetterOnesAfterAPromotion) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    client.PlayLeagueGame(true);
    Club club = world.Saved();
    // A reference into the copied club: the loop changes the draft itself. Each weaker player of
    // the same grade replaces the one before, so the weakest of the grade is left waiting.
    int& waits = club.shop.draft.front().itemId;
    for (const PlayerRow& row : data.players)
        if (row.GRADE == RowOf(waits).GRADE && row.Mean() < RowOf(waits).Mean()) waits = row.ID;
    // The top league stands in for a promotion; the new day then lets the server renew the draft.
    club.season.league = 1;
    world.Save(club);
    world.Pass(day);
    client.Login();
    EXPECT_NE(world.Saved().shop.draft.front().itemId, waits);
}

/// The line-up must stay complete when half of the team retires at once.
TEST(Clubs, WhoRetiresIsGoneAndEveryPlaceIsTakenOnce) {
    for (int seed = 0; seed < 20; ++seed) {
        World world;
        Client client(world);
        client.Found("Hoopers");
        Club club = world.Saved();
        // Each seed leads to other successors, so rare doubles get twenty chances to appear.
        club.chance.state = uint64_t(seed);
        // A start this far back makes the players old enough to retire.
        for (Player& player : club.players) player.since = -20, player.number = -1;  // saved before there were numbers
        world.Save(club);

        std::set<int> left;
        const Json reply = client.Ask("/player/retirePlayers_12");
        for (const Json& row : reply["list"]) left.insert(row[0].Int());
        // At least five have to leave, or the test would say little about filling the gaps.
        ASSERT_GT(left.size(), 4u);
        std::set<int> places;
        for (const char* part : {"main", "sub"}) {
            for (const Json& id : reply["deck"][part]) {
                EXPECT_FALSE(left.contains(id.Int())) << id.Int() << " has come back";
                // insert reports false for an id that is already there, so this covers doubles
                // within and between both parts.
                EXPECT_TRUE(places.insert(id.Int()).second) << id.Int() << " plays twice";
            }
        }
        const Json players = client.Login()["player"]["list"];
        // The team is back at ten, so everyone who left has been replaced.
        EXPECT_EQ(players.Size(), 10u);
        std::set<int> shirts;
        for (const Json& row : players) EXPECT_TRUE(shirts.insert(row[26].Int()).second) << "two wear the same number";
    }
}

TEST(Clubs, MeetEachStarInOneRivalOnly) {
    for (int seed = 0; seed < 10; ++seed) {
        World world;
        Client client(world);
        client.Found("Hoopers");
        Club club = world.Saved();
        club.chance.state = uint64_t(seed);
        BeginSeason(club, 6);
        // The first member is the user's own club, so the rivals begin with the second.
        const std::span<const Member> rivals = std::span(club.season.members).subspan(1);
        for (size_t n = 0; n < rivals.size(); ++n) {
            // The star is looked for in the rivals before and after his own, never in his own. For
            // the first rival the part before is empty.
            EXPECT_FALSE(Starts(rivals.first(n), StarOf(rivals[n]))) << rivals[n].nick;
            EXPECT_FALSE(Starts(rivals.subspan(n + 1), StarOf(rivals[n]))) << rivals[n].nick;
        }
    }
}

TEST(Clubs, OpenWithMorePlayersThanThereAreShirtNumbers) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    Club club = world.Saved();
    for (const PlayerRow& row : data.players) {
        // Filled up to 130 men without doubles; they come without shirt numbers, which the login
        // has to give out.
        if (!club.Find(row.ID) && club.players.size() < 130) club.players.push_back({.id = row.ID});
    }
    world.Save(club);
    std::set<int> shirts;
    for (const Json& row : client.Login()["player"]["list"]) shirts.insert(row[26].Int());
    // 130 men share 100 numbers, so some must repeat, but none may stay unused while others are
    // doubled.
    EXPECT_EQ(shirts.size(), 100u);
    EXPECT_EQ(*shirts.begin(), 0);
}

/// Whoever has stars in reserve can't bring them in by retiring somebody, nor with a changed client.
TEST(Clubs, TheBenchStepsInAndTheLimitOfStarsHolds) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    Club club = world.Saved();
    const int leaving = club.lineup.main[0], best = club.lineup.sub[0];
    club.Find(leaving)->since = -20;
    // The large bonus makes him the best on the bench, so it is known beforehand who has to step
    // in.
    club.Find(best)->plus.fill(20);
    std::vector<int> stars;
    for (const PlayerRow& row : data.players) {
        // Picks five men of the highest grade whom the club doesn't have. They join the roster but
        // not the line-up.
        if (row.GRADE != 5 || club.Find(row.ID) || stars.size() == 5) continue;
        stars.push_back(row.ID);
        club.players.push_back({.id = row.ID});
    }
    world.Save(club);
    const int limit = client.Login()["league"]["STARCAB"].Int();

    // Five men of grade 5 cost 25 stars before the bench is counted, which must go over the limit.
    client.Ask("/deck/updateDeck", {{"main", Joined(stars)}, {"sub", Joined(club.lineup.sub)}});
    EXPECT_EQ(client.code, NotPossible);
    // Lower grades retire together through one request and higher ones singly, so the leaving
    // man's grade decides which is sent. Ids count from 1 and rows from 0.
    const bool young = data.players[size_t(leaving) - 1].GRADE <= 2;
    const Json deck =
        client.Ask(young ? "/player/retirePlayers_12" : "/player/retirePlayer_35", {{"id", leaving}})["deck"];
    EXPECT_EQ(client.code, 0);
    // The best substitute takes the very place that has become free.
    EXPECT_EQ(deck["main"][0].Int(), best);
    int sum = 0;
    for (const char* part : {"main", "sub"})
        for (const int id : deck[part].Ints()) sum += data.players[size_t(id) - 1].GRADE;
    // Filling the bench again must not bring in the reserve stars beyond the limit either.
    EXPECT_LE(sum, limit);
}

/// Ranks once brought fewer points than now. What a player has trained doesn't count, and he never gets them twice.
TEST(Clubs, WhoRankedUpEarlierCatchesUp) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    Club club = world.Saved();
    Player& veteran = club.players[0];
    veteran.rankLv = 21;
    // The ratings add up to 11, of which 3 were trained, so only 8 points came from ranks.
    veteran.plus = {2, 2, 2, 5};
    veteran.trained = {0, 0, 0, 3};
    // All 4 points of this one were trained and his rank brings none, so he must stay as he is.
    club.players[1].plus = club.players[1].trained = {4};
    world.Save(club);
    // Rows count from 0, so these are ranks 10 and 20, both behind a player of rank 21. They must
    // bring more than his 8 points, or nothing would be missing.
    const int owed = data.playerRanks[9].RISE + data.playerRanks[19].RISE;
    ASSERT_GT(owed, 8);
    // The second login must find nothing left to pay.
    for (int login = 0; login < 2; ++login) {
        client.Login();
        const Club now = world.Saved();
        const auto sum = [&](int man) {
            return std::accumulate(now.players[man].plus.begin(), now.players[man].plus.end(), 0);
        };
        EXPECT_EQ(sum(0), owed + 3);
        EXPECT_EQ(sum(1), 4);
        // The missing points may only be added: no rating may fall while the sum is put right.
        for (int rating = 0; rating < 10; ++rating) EXPECT_GE(now.players[0].plus[rating], veteran.plus[rating]);
    }
}

TEST(Clubs, ALineupThatWasSavedWithADoubleIsRepaired) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    Club club = world.Saved();
    // The same man now starts and sits on the bench, a state written straight into the save.
    club.lineup.sub[4] = club.lineup.main[0];
    world.Save(club);
    const Json deck = client.Login()["deck"];
    // The deck from the login is sent back unchanged, so the server's own check decides whether
    // the repair gave a valid line-up.
    client.Ask("/deck/updateDeck", {{"main", Joined(deck["main"].Ints())}, {"sub", Joined(deck["sub"].Ints())}});
    EXPECT_EQ(client.code, 0);
}
