/*
 * Plays a client's part against a fresh World and checks how rewards are earned, announced, paid
 * and posted. A test sends requests by path, then looks at the reply, at client.code, at a balance
 * or at the saved club. States that would take long to reach are set by editing the copy from
 * world.Saved() and handing it back with world.Save; without that last step the server wouldn't
 * see the change. World.Pass moves the clock, and what falls due in between is mostly looked for
 * after the next Login. Expected amounts are largely taken from the data tables, so a change of
 * balance there needn't break a test.
 */
#include "game/core/Deeds.h"
#include "server/Wallet.h"
#include "tests/server/World.h"

TEST(Gifts, ACodeIsGoodOnceForEachClub) {
    World world;
    // Both clubs live in the same World, so the second one proves that a code used by one club
    // stays open to another.
    for (const char* nick : {"Hoopers", "Dribblers"}) {
        Client client(world);
        EXPECT_EQ(client.Found(nick)["code_state"].Int(), 1);
        const int64_t gems = client.Balance("cash");
        client.Ask("/giftbox/getCodeGift", {{"code", "street"}});
        ASSERT_EQ(client.code, 0);
        // Capitals don't make another code: if they did, the club would get a second gift here,
        // and the list below would hold two.
        client.Ask("/giftbox/getCodeGift", {{"code", "STREET"}});
        EXPECT_EQ(client.code, NotFound);
        const Json gifts = client.Ask("/giftbox/getList")["list"];
        ASSERT_EQ(gifts.Size(), 1u);
        // The code only puts a parcel in the list, and fetching it by its seq pays. The balance
        // was read before the code was entered, so the 30 gems are the sum of both steps.
        client.Ask("/giftbox/getGift", {{"seq", gifts[0]["seq"].Int()}});
        EXPECT_EQ(client.Balance("cash"), gems + 30);
    }
}

/// A changed client claims missions that it hasn't done, and wears badges that it hasn't earned.
TEST(Gifts, MissionsAndBadgesMustBeEarned) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    const auto claim = [&] { client.Ask("/mission_guide/gainGuideMissionReward", {{"missionId", 1}}); };
    claim();
    EXPECT_EQ(client.code, NotPossible);
    client.Ask("/badge/updateBadges", {{"ids", "1,17,0"}});
    EXPECT_EQ(client.code, NotPossible);
    client.Ask("/badge/updateBadge", {{"id", 17}});
    EXPECT_EQ(client.code, NotPossible);
    // One lost game is enough for mission 1 and badge 1. The refusals before it must leave no
    // trace, or the same claim couldn't succeed now.
    client.PlayLeagueGame(false);
    claim();
    EXPECT_EQ(client.code, 0);
    client.Ask("/badge/updateBadges", {{"ids", "1,0,0"}});
    EXPECT_EQ(client.code, 0);
}

/// Older clubs' one-time deeds were never written down, so those are believed.
TEST(Gifts, TheGuidePaysForWhatTheServerHasSeen) {
    using Type = VX::Data::GuideMissionType;
    World world;
    Client client(world);
    client.Found("Hoopers");
    // Makes the mission of this type the current one by writing its index into the saved club,
    // then claims it by its ID. The type must occur in data.missionsGuide, since the row found is
    // used without a check.
    const auto claim = [&](int type) {
        const auto mission = std::ranges::find(data.missionsGuide, type, &GuideMission::MISSION_TYPE);
        Club club = world.Saved();
        club.missions.guide = int(mission - data.missionsGuide.begin());
        world.Save(club);
        client.Ask("/mission_guide/gainGuideMissionReward", {{"missionId", mission->ID}});
        return client.code;
    };
    // Nothing has been done yet, so each of these claims must be refused. Three of them are
    // repeated below, after their deeds.
    for (const int type : {Type::GetFreeReward, Type::ClickSpin, Type::GetFreeHat, Type::Build1, Type::UpgradeBuild1})
        EXPECT_EQ(claim(type), NotPossible) << type;
    EXPECT_EQ(claim(Type::GotoTactics), 0) << "which the client alone sees";
    client.Ask("/adreward/getFreeReward");
    client.Ask("/adreward/getFreeBox");
    client.Ask("/built/build", {{"id", 1}});
    for (const int type : {Type::GetFreeReward, Type::GetFreeHat, Type::Build1}) EXPECT_EQ(claim(type), 0) << type;

    // Clearing the record of one-time deeds makes this an older club. The spin is then believed
    // although none was made, but the upgrade is still refused: the lenience doesn't reach it.
    Club old = world.Saved();
    old.missions.once.reset();
    world.Save(old);
    EXPECT_EQ(claim(Type::ClickSpin), 0);
    EXPECT_EQ(claim(Type::UpgradeBuild1), NotPossible);
}

/// He has levelled up a player before the guide asks for it.
TEST(Gifts, TheGuideCountsWhatHasMadeTheClubBetterBefore) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    const auto counter = [&] { return client.Ask("/mission_guide/getGuideMission")["counter"].Int(); };
    // Adds six levels to the first player of the saved club; the id is looked up at each call.
    const auto levelUp = [&] {
        client.Ask("/player/levelUpCount", {{"itemId", world.Saved().players.front().id}, {"count", 6}});
    };
    // These levels come while mission 1 is still current. The counter must show 6 as soon as
    // mission 2 takes over, and 12 after the second round.
    levelUp();
    client.PlayLeagueGame(true);
    client.Ask("/mission_guide/gainGuideMissionReward", {{"missionId", 1}});
    EXPECT_EQ(counter(), 6);
    levelUp();
    EXPECT_EQ(counter(), 12);
    client.Ask("/mission_guide/gainGuideMissionReward", {{"missionId", 2}});
    Club club = world.Saved();
    EXPECT_EQ(club.missions.guide, 2);
    // Jumps to a later mission by its index. The twelve levels were used up by the mission claimed
    // before, so counting starts from 0 and not from 12.
    club.missions.guide = 32;  // the next one of its kind
    world.Save(club);
    EXPECT_EQ(counter(), 0) << "each level pays once";
}

// Follows one speed-up of 1800 seconds through running, waiting and being extended.
TEST(Gifts, SpeedUpKeepsItsTimeWhileItIsOff) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    constexpr int halfAnHour = 1800;
    // The reply's "kept" is the time laid aside: the rest when switching off, and 0 when switching
    // on, because the time is then running again.
    const auto turn = [&](bool on) { return client.Ask("/adreward/switchSpeedUp", {{"on", on}})["kept"].Int(); };
    // Measures by switching off, so the speed-up stands still after each call. The ten seconds of
    // tolerance allow for a clock that doesn't stop during the test.
    const auto expectLeft = [&](int seconds) { EXPECT_NEAR(turn(false), seconds, 10) << "the clock runs on"; };
    client.Ask("/adreward/useFreeSpeedUp");
    world.Pass(600);
    expectLeft(halfAnHour - 600);
    // A whole day passes while it is off, and the 1200 seconds left must survive it.
    world.Pass(Moment::day);
    EXPECT_EQ(turn(true), 0);
    expectLeft(halfAnHour - 600);
    EXPECT_GT(client.Login()["adReward"]["info"]["speedUpKept"].Int(), 0);

    // Taking another one while 1200 seconds are kept also switches it on, hence 0 kept. Both add
    // up: 1200 + 1800 = 3000, which is 2 * 1800 - 600.
    EXPECT_EQ(client.Ask("/adreward/useFreeSpeedUp")["kept"].Int(), 0) << "who wants more wants it now";
    expectLeft(2 * halfAnHour - 600);
    turn(true);
    // 3600 seconds are more than the 3000 left, and the rest must stop at 0 instead of going
    // below.
    world.Pass(2 * halfAnHour);
    EXPECT_EQ(turn(false), 0) << "it is used up";
}

TEST(Gifts, WhoGoesOnPlayingIsNotAway) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    // The same club goes through the hour twice, first with a request after each minute and then
    // in silence.
    for (const bool plays : {true, false}) {
        client.Ask("/account/offlineBegin");
        for (int minutes = 0; minutes < 60; minutes++) {
            world.Pass(60);
            if (plays) client.Ask("/league/getLeagueInfo");
        }
        const int earned = client.Ask("/account/offlineEnd")["reward"]["money"][0]["reward"]["value"].Int();
        // Only the time since the last request counts as away. The player's last request comes
        // just before offlineEnd, yet one minute is paid; the silent hour pays all 60.
        EXPECT_EQ(earned, (plays ? 1 : 60) * data.rules.away.offlineAMinute);
    }
}

TEST(Gifts, FourResultsADayCanBeDoubled) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    int doubled = 0;
    // Two games more than can be doubled, so that the limit is passed within the day.
    for (int game = 0; game < 6; game++) {
        client.Ask("/league/beginGame", {{"gameType", 1}});
        const std::string key(client.Ask("/league/endGame", {{"win", 1}})["rewardTwiceKey"].Text());
        // No key means that this result isn't offered for doubling. A key that is offered but
        // refused isn't counted either, so the limit may show itself in both ways.
        if (key.empty()) continue;
        client.Ask("/adreward/getTwiceReward", {{"key", key}});
        doubled += client.code == 0;
    }
    EXPECT_EQ(doubled, 4);
}

/// A new level raises at once what clients reckon themselves, and the rest when they are told again.
TEST(Gifts, DollarsAreThoseThatAreShown) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    const Json info = client.Login();
    Club club = world.Saved();
    // The level rises after the Login, so info still holds the amounts told for the old level.
    club.level = 20;
    world.Save(club);
    // Compares with the club as the last call left it, and reads it anew afterwards. The first
    // call therefore starts from the club saved above.
    const auto earned = [&](std::string_view path, const Fieldset& fields = {}) {
        const int64_t before = Held(club, Dollar);
        client.Ask(path, fields);
        club = world.Saved();
        return Held(club, Dollar) - before;
    };
    // The shop still pays what the Login told. The free reward below follows the new level at
    // once: multi counts in tenths, so 25 would turn a NUM of 100 into 250.
    EXPECT_EQ(earned("/Shop/money", {{"itemId", 1}}), info["shop"]["tableDollar"][0]["NUM"].Int());
    EXPECT_EQ(earned("/adreward/getFreeReward"),
              info["adReward"]["table"][0]["NUM"].Int() * data.levels[club.level - 1].multi / 10);
}

TEST(Gifts, WhatIsLeftOfThePassComesInAParcelOfEachKindAndBallsGrowWithTheLeague) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    Club club = world.Saved();
    // All steps are reached, and tier 2 opens all three rows: free, vip and dia. Only the free
    // gift of the first step has been taken.
    club.pass.step = int(data.pass.size());
    club.pass.tier = 2;
    club.pass.taken[0] = {1};  // balls
    club.season.league = 3;
    world.Save(club);
    // Starts below zero by the gift already taken, because the loop adds up the balls of each
    // step, the first included.
    int balls = -data.pass[0].free.num;
    for (const PassStep& step : data.pass)
        for (const Gift& gift : {step.free, step.vip, step.dia}) balls += gift.type == Ball ? gift.num : 0;
    world.Pass(data.rules.pass.days * 86400);
    client.Login();
    // Read after the Login, since the league may have changed while the days passed. It is a
    // percentage: 40 balls at a worth of 150 come as 60.
    const int worth = data.League(world.Saved().season.league).worth;
    std::set<std::pair<int, int>> kinds;
    for (const Json& present : client.Ask("/giftbox/getList")["list"]) {
        if (present["title"].Text().find("pass") == std::string::npos) continue;
        // The insertion fails when a type and param come a second time, so this proves that equal
        // gifts were put together in one parcel.
        EXPECT_TRUE(kinds.emplace(present["type"].Int(), present["param"].Int()).second);
        if (present["type"].Int() != Ball) continue;
        EXPECT_EQ(present["num"].Int(), balls * worth / 100);
    }
    // Without this the loop would also pass if no parcel of balls had come at all.
    EXPECT_TRUE(kinds.contains({Ball, 0}));
}

TEST(Gifts, WhatMissionsHaveEarnedComesByPostTheNextDayAndOnlyOnce) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    // Reads the saved club at each call and keeps only the parcels titled "missions", so other
    // post doesn't disturb the count.
    const auto parcels = [&] {
        std::vector<Present> found = world.Saved().presents;
        std::erase_if(found, [](const Present& present) { return present.title != "missions"; });
        return found;
    };
    client.PlayLeagueGame(false);
    const Json mission = client.Ask("/Mission/getDailyMission")["list"][0];
    // One game must fill the first daily mission, or there would be nothing to post. Its reward is
    // left unclaimed on purpose.
    ASSERT_EQ(mission["counter"].Int(), mission["NUM"].Int());
    world.Pass(86400);
    client.Login();
    ASSERT_EQ(parcels().size(), 1u);
    EXPECT_EQ(parcels()[0].type, Dollar);
    EXPECT_EQ(parcels()[0].num, data.missionsDaily.missions[0].REWARD_NUM);
    world.Pass(3 * 86400);
    client.Login();
    EXPECT_EQ(parcels().size(), 1u) << "nothing was earned on these days";
}

/// On this night the club also leaves its league.
TEST(Gifts, WhatLeagueAndSpecialMissionsHaveEarnedComesOnceAndWithoutWhatWasTaken) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    Club club = world.Saved();
    club.season.league = 1;
    // Counters this high are meant to complete all missions of both lists. Mission 1 of each is
    // marked as taken and must be missing from the post.
    club.missions.league.fill(9999);
    club.missions.special.fill(9999);
    club.missions.leagueTaken = club.missions.specialTaken = {1};
    // The special missions end on the day after the club's current one, so they are settled within
    // the first week that passes.
    club.missions.specialEnd = Moment::OfDay(club.day + 1);
    world.Save(club);
    // Both maps add up amounts by type and param. The comparison at the end thus doesn't depend on
    // the order of the parcels or on how rewards are split among them.
    std::map<std::pair<int, int>, int> earned, sent;
    for (const auto* missions : {&data.missionsLeague.back().missions, &data.missionsSpecial})
        for (const Mission& mission : *missions)
            if (mission.id != 1) earned[{mission.rewardType, mission.rewardParam}] += mission.rewardNum;
    // The second week must send nothing more: a repeated parcel would make the sums in sent too
    // large.
    for (int weeks = 0; weeks < 2; weeks++) {
        world.Pass(7 * 86400);
        client.Login();
    }
    ASSERT_NE(world.Saved().season.league, 1);
    for (const Present& present : world.Saved().presents) {
        if (present.title != "missions") continue;
        sent[{present.type, present.param}] += present.num;
        const Json reply = client.Ask("/giftbox/getGift", {{"seq", present.seq}});
        // Only a hat names its chest, by its param; for other gifts the field must read as 0.
        EXPECT_EQ(reply["reward"]["chestId"].Int(), present.type == Hat ? present.param : 0);
    }
    EXPECT_EQ(sent, earned);
}

/// Who picks his players only after midnight begins with a new first day.
TEST(Gifts, TheWelcomeTellsWhenItWasWritten) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    Club club = world.Saved();
    // Without players and letters the club is back where it has a name but hasn't picked anybody.
    club.players.clear();
    club.letters.clear();
    world.Save(club);
    world.Pass(86400);
    client.Ask("/player/addNewPlayer", {{"list", "1,2,3,1,4"}});
    // The World starts on 2027-01-04 at 08:00:00, so a letter written one day later bears the 5th.
    // A date kept from the founding would show the 4th.
    EXPECT_EQ(world.Saved().letters.at(0).time.Text(), "2027-01-05 08:00:00");
}

TEST(Gifts, AnnouncementsHaveTheirDays) {
    World world;  // on the 4th of January
    Client client(world);
    int due = 0;
    for (int day = 0; day < 365; ++day, world.Pass(86400)) {
        // Asked without founding a club. The language picks the text, hence the German title
        // below.
        const Json notice = client.AskAnyone("/notice/getFrontPopup", {{"language", "DE"}});
        EXPECT_EQ(client.code, notice ? 0 : NotFound);
        if (!notice) continue;
        // The block runs for the first notice only, but the count rises with each. Day 0 is the
        // 4th of January, so day 75 is the 20th of March: 27 days to the end of January, 28 of
        // February and 20 more.
        if (!due++) {
            EXPECT_EQ(day, 75) << "the 20th of March";
            EXPECT_EQ(notice["title"].Text(), "Volles Haus");
        }
    }
    EXPECT_EQ(due, 9);
}

/// An advert for the whole chip shop does what one for each sold slot would do.
TEST(Gifts, TheChipShopRenewsWhatWasBought) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    Club club = world.Saved();
    club.purse.chips.fill(100);
    world.Save(club);
    // Slots count from 1 in requests but from 0 in the list: slotId 1 is row 0. The number bought
    // is read from column 9 of that row.
    const auto bought = [&](size_t slot) { return client.Ask("/chipshop/getChipShop")["list"][slot][9].Int(); };
    client.Ask("/chipshop/buyChipShop", {{"slotId", 1}, {"count", 1}});
    EXPECT_EQ(bought(0), 1);
    client.Ask("/Shop/refreshChipShopAD");
    EXPECT_EQ(bought(0), 0);
    // Buying again after the first advert gives the refused second advert something to spoil: the
    // count must stay at 1.
    client.Ask("/chipshop/buyChipShop", {{"slotId", 1}, {"count", 1}});
    client.Ask("/Shop/refreshChipShopAD");
    EXPECT_EQ(client.code, NotPossible) << "once a period";
    EXPECT_EQ(bought(0), 1);
}

/// The last one can be played again for ever.
TEST(Gifts, AStreetTownPaysGemsOnlyForTheFirstConquest) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    // The first round expects the gems of the last town, the second round none for the same win.
    for (const int gems : {data.pickup.back().clearGems, 0}) {
        Club club = world.Saved();
        // Raises the chapter to the last one but never lowers it. Setting it back could undo the
        // trace of the first conquest, and the second round would be paid again.
        club.pickup.chapter = std::max(club.pickup.chapter, int(data.pickup.size()));
        // A win at stage 6 completes the town, which shows in the return to stage 1 below.
        club.pickup.stage = 6;
        world.Save(club);
        const int64_t before = client.Balance("cash");
        client.Ask("/pickup/beginGame");
        EXPECT_EQ(client.Ask("/pickup/endGame", {{"win", 1}})["reward"]["chapRewardCash"].Int(), gems);
        EXPECT_EQ(client.Balance("cash"), before + gems);
        EXPECT_EQ(client.Ask("/pickup/getInfo")["info"]["stage"].Int(), 1);
    }
}

/// One for wins, one for losses.
TEST(Gifts, AFullPiggyBankComesByPost) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    const struct {
        const char* name;
        const Offers::Bank& bank;
        // Points to the field of the saved club that belongs to this bank, so that one loop can
        // fill either.
        int ShopState::*added;
        bool won;
    } cases[] = {{"pigWin", data.offers.winBank, &ShopState::winBank, true},
                 {"pigLose", data.offers.loseBank, &ShopState::loseBank, false}};
    for (const auto& [name, bank, added, won] : cases) {
        SCOPED_TRACE(name);
        const auto held = [&, name = name] { return client.Ask("/Shop/eventInfo")[name][0].Int(); };
        const auto presents = [&] { return client.Ask("/giftbox/getList")["list"]; };
        // Counted anew for each bank, as the parcel of the first one is still in the list when the
        // second begins.
        const size_t before = presents().Size();
        client.PlayLeagueGame(won);
        EXPECT_EQ(held(), bank.step);
        EXPECT_EQ(presents().Size(), before);
        Club club = world.Saved();
        // One short of full, so the next game must fill it. With a start of 100 and 500 for full,
        // 399 are added and the bank stands at 499.
        club.shop.*added = bank.full - bank.start - 1;
        world.Save(club);
        // The first game fills the bank and sends the parcel. The second finds it full on the same
        // day and must not send another.
        for (int game = 0; game < 2; ++game) {
            client.PlayLeagueGame(won);
            EXPECT_GE(bank.start + held(), bank.full);
            ASSERT_EQ(presents().Size(), before + 1) << "it fills once a day";
        }
        // The new parcel stands last, at the index that was the old size. The bonus is a
        // percentage: 1000 with a bonus of 20 brings 1200.
        EXPECT_EQ(presents()[before]["num"].Int(), bank.full * (100 + bank.bonus) / 100);
        world.Pass(86400);
        client.Login();
        EXPECT_EQ(held(), 0);
    }
}

/// A changed client never logs in again, to keep a good slot.
TEST(Gifts, EachSpinOfAWheelHasItsOwnSlot) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    for (const auto& [path, index] :
         {std::pair("/spin/getFreeReward", "freeIndex"), {"/spin/getGemReward", "gemIndex"}}) {
        std::set<int> slots;
        for (int spins = 0; spins < 12; ++spins) {
            // The reply to a spin already names the slot of the next one, and getInfo must agree
            // with it.
            const int next = client.Ask(path)[index].Int();
            EXPECT_EQ(client.Ask("/spin/getInfo")[index].Int(), next);
            slots.insert(next);
            // Time passes without a Login, so the slots have to change through the spins
            // themselves.
            world.Pass(12 * 3600);
        }
        EXPECT_GT(slots.size(), 1u) << path;
    }
}

// Gives the club enough gems for long rows of purchases. Held returns a reference into the copy,
// so Save is needed to make the gems count.
static void FoundRichClub(World& world, Client& client) {
    client.Found("Hoopers");
    Club club = world.Saved();
    Held(club, Gem) = 1'000'000;
    world.Save(club);
}

/// A changed client would try at home what the hats give to a club of that name.
TEST(Gifts, ClubsOfOneNameHaveTheirOwnLuck) {
    std::set<std::string> hats;
    for (int server = 0; server < 2; ++server) {
        World world;
        Client client(world);
        FoundRichClub(world, client);
        std::string replies;
        for (int hat = 0; hat < 40; ++hat) {
            client.Ask("/Shop/buyTreasureChest", {{"boxId", 2}});
            // All forty replies are joined to one text per World. If luck hung on the name alone,
            // both texts would be equal and the set would hold one.
            replies += client.lastText;
        }
        hats.insert(replies);
    }
    EXPECT_EQ(hats.size(), 2u);
}

TEST(Gifts, TheFirstFreeHatSignsAPlayer) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    // Tells how many ticket3 a request has brought, from the balance before and after it.
    const auto gains = [&](const char* path, const Fieldset& fields = {}) {
        const int64_t before = client.Balance("ticket3");
        client.Ask(path, fields);
        return client.Balance("ticket3") - before;
    };
    // A bought hat comes first, to show that it neither brings the ten chips nor uses up the
    // promise for the first free one.
    EXPECT_LT(gains("/Shop/buyTreasureChest", {{"boxId", 1}}), 10) << "a bought one";
    EXPECT_EQ(gains("/adreward/getFreeBox"), 10);
    // Two days later a free hat can be had again, but now with ordinary luck.
    world.Pass(2 * Moment::day);
    EXPECT_LT(gains("/adreward/getFreeBox"), 10);
}

/// The client asks before each purchase, and tells what this one may bring.
TEST(Gifts, TopHatsHoldWhatTheShopHasTold) {
    World world;
    Client client(world);
    FoundRichClub(world, client);
    const HatRow& hat = data.hats[2];
    Json shop = client.Ask("/Shop/list");
    const int full = shop["stackMax"].Int();
    // One hat more than the meter holds, so the loop also sees that nothing is certain right after
    // the full one.
    for (int bought = 1; bought <= full + 1; ++bought) {
        const auto& sure = bought == 1 ? hat.first : bought == full ? hat.full : std::nullopt;
        // Odds come in pairs for each place: the chance at 2 * place, the amount behind it. They
        // are taken before the purchase, whose reply replaces shop with the odds for the next hat.
        const Json odds = shop["hatOdds"][2];
        for (int place = 0; place < 3; ++place) {
            const bool isSure = sure && sure->param == hat.chips[place];
            EXPECT_EQ(odds[2 * place].Int() == 100, isSure) << bought;
        }
        shop = client.Ask("/Shop/buyTreasureChest", {{"boxId", 3}});
        int kinds = 0;
        for (int place = 0; place < 3; ++place) {
            const Json gained = shop["reward"]["ticket" + std::to_string(hat.chips[place])];
            EXPECT_EQ(gained[0]["reward"]["value"].Int(), gained ? odds[2 * place + 1].Int() : 0) << bought;
            kinds += bool(gained);
        }
        EXPECT_EQ(kinds, 1);
    }
}

/// The shop says after how many top hats they come, beside a meter that counts them.
TEST(Gifts, TheHatThatFillsTheMeterBringsTheLuckyChips) {
    World world;
    Client client(world);
    FoundRichClub(world, client);
    const int full = client.Ask("/Shop/list")["stackMax"].Int();
    for (int hat = 1; hat <= 2 * full; ++hat) {
        const int64_t before = client.Balance("ticket1");
        // The meter returns to 0 with the hat that fills it: if full were 10, hat 9 would show 9
        // and hat 10 would show 0 and bring the lucky chips.
        EXPECT_EQ(client.Ask("/Shop/buyTreasureChest", {{"boxId", 3}})["stack"].Int(), hat % full);
        if (hat % full != 0) continue;
        EXPECT_EQ(client.Balance("ticket1"), before + data.hats[2].full->num) << hat;
    }

    Club club = world.Saved();
    club.shop.meter = full;  // an earlier version gave them with the next hat
    world.Save(club);
    const int64_t before = client.Balance("ticket1");
    // This hat pays what was still owed and leaves the meter at 0, not at 1.
    EXPECT_EQ(client.Ask("/Shop/buyTreasureChest", {{"boxId", 3}})["stack"].Int(), 0);
    EXPECT_EQ(client.Balance("ticket1"), before + data.hats[2].full->num);
}

// Five Worlds with the same name and the same bets must not all have the same winners; otherwise
// the result could be found out by trying.
TEST(Gifts, NobodyKnowsTheCupOfNationsBeforehand) {
    std::set<std::vector<int>> winners;
    for (int server = 0; server < 5; ++server) {
        World world;
        Client client(world);
        client.Found("Hoopers");
        client.Ask("/event/olympic24_select", {{"man", 1}, {"woman", 1}});
        world.Pass(7 * 86400);
        client.Login();
        winners.insert(client.Ask("/giftbox/getList")["list"][0]["nations"].Ints());
    }
    EXPECT_GT(winners.size(), 1u);

    World world;
    Client client(world);
    client.Found("Hoopers");
    world.Pass(6 * 86400 + 16 * 3600 - 60);  // Sunday, 23:59
    client.Ask("/pickup/beginGame");
    // It is now Monday, 00:01, but the game begun on Sunday is still open. Until it ends, a bet is
    // refused.
    world.Pass(120);
    client.Ask("/event/olympic24_select", {{"man", 1}, {"woman", 1}});
    EXPECT_EQ(client.code, NotPossible) << "others have seen who has won";
    client.Ask("/pickup/endGame");
    client.Ask("/event/olympic24_select", {{"man", 1}, {"woman", 1}});
    EXPECT_EQ(client.code, 0);
}

/// Each nation is picked by somebody, for both cups.
TEST(Gifts, BetsOnNationsArePaidWhenTheWeekIsOver) {
    World world;
    // The clients must stay in this vector unmoved, since each one's pick is worked out below from
    // its place in it.
    std::vector<Client> clients(12, Client(world));
    for (size_t i = 0; i < clients.size(); ++i) {
        clients[i].Found("Hoopers" + std::to_string(i));
        clients[i].Ask("/event/olympic24_select", {{"man", int64_t(i + 1)}, {"woman", int64_t(i + 1)}});
    }
    EXPECT_EQ(clients[0].Ask("/event/event_info")["olympic24"]["end"].Text(), "2027-01-10 23:59:59");
    world.Pass(7 * 86400);
    const auto [both, one, second, none] = nationsPrizes;
    std::map<int, int> paid;
    for (Client& client : clients) {
        client.Login();
        const Json presents = client.Ask("/giftbox/getList")["list"];
        ASSERT_EQ(presents.Size(), 1u);
        const int prize = presents[0]["num"].Int(), pick = int(&client - clients.data()) + 1;
        const Json winners = presents[0]["nations"];
        // The prize must tell how many picks were right: none, one or both. This needs the prize
        // for both to be larger than that for one, and the others to be smaller.
        EXPECT_EQ((winners[0].Int() == pick) + (winners[1].Int() == pick), (prize >= one) + (prize >= both));
        ++paid[prize];
        EXPECT_EQ(client.Ask("/event/event_info")["olympic24"]["man"].Int(), 0) << "there is another cup";
    }
    // Each nation has exactly one backer. Either one client is right twice, 2 * 1 + 0, or two are
    // right once, 0 + 2.
    EXPECT_EQ(2 * paid[both] + paid[one], 2);
    EXPECT_GE(paid[second], paid[both] ? 1 : 0);
    EXPECT_EQ(paid[both] + paid[one] + paid[second] + paid[none], 12);
}

TEST(Gifts, AnArenaRewardThatNobodyFetchesComesByPost) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    Club club = world.Saved();
    club.arena.points = 1'000'000;
    world.Save(club);
    // After one week the reward waits to be fetched and nothing is posted. After the second week
    // the first reward comes by post, while the new one takes its place.
    for (const size_t sent : {0, 1}) {
        world.Pass(7 * 86400);
        client.Login();
        const Json presents = client.Ask("/giftbox/getList")["list"];
        ASSERT_EQ(presents.Size(), sent);
        for (const Json& present : presents) EXPECT_EQ(present["num"].Int(), data.arena.week[0].num);
    }
    EXPECT_EQ(client.Ask("/dual/getRankingReward")["rank"].Int(), 1) << "the last one still waits there";
}

/// They come back by themselves some hours after the last one.
TEST(Gifts, AnAdvertForTicketsTakesOneRefillAtMost) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    Club club = world.Saved();
    // Taken from the new club, before an advert has used one.
    const int refills = club.arena.refills;
    club.arena.tickets = 0;  // since long ago
    world.Save(club);
    // The first advert uses one refill, and the second finds the tickets full and must use none.
    // With 5 refills both replies would say 4.
    for (int adverts = 0; adverts < 2; adverts++) {
        const Json reply = client.Ask("/dual/refillTicket");
        EXPECT_EQ(reply["ticket"].Int(), data.rules.tickets.arena);
        EXPECT_EQ(reply["ticketTimerCount"].Int(), refills - 1);
    }
}
