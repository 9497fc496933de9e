#include "server/Wallet.h"
#include "tests/server/World.h"

TEST(Gifts, ACodeIsGoodOnceForEachClub) {
    World world;
    for (const char* nick : {"Hoopers", "Dribblers"}) {
        Client client(world);
        EXPECT_EQ(client.Found(nick)["code_state"].Int(), 1);
        const int64_t gems = client.Balance("cash");
        client.Ask("/giftbox/getCodeGift", {{"code", "street"}});
        ASSERT_EQ(client.code, 0);
        client.Ask("/giftbox/getCodeGift", {{"code", "STREET"}});
        EXPECT_EQ(client.code, NotFound);
        const Json gifts = client.Ask("/giftbox/getList")["list"];
        ASSERT_EQ(gifts.Size(), 1u);
        client.Ask("/giftbox/getGift", {{"seq", gifts[0]["seq"].Int()}});
        EXPECT_EQ(client.Balance("cash"), gems + 30);
    }
}

/// A new level raises at once what clients reckon themselves, and the rest when they are told again.
TEST(Gifts, DollarsAreThoseThatAreShown) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    const Json info = client.Login();
    Club club = world.Saved();
    club.level = 20;
    world.Save(club);
    const auto earned = [&](std::string_view path, const Fieldset& fields = {}) {
        const int64_t before = Held(club, Dollar);
        client.Ask(path, fields);
        club = world.Saved();
        return Held(club, Dollar) - before;
    };
    EXPECT_EQ(earned("/Shop/money", {{"itemId", 1}}), info["shop"]["tableDollar"][0]["NUM"].Int());
    EXPECT_EQ(earned("/adreward/getFreeReward"),
              info["adReward"]["table"][0]["NUM"].Int() * data.levels[club.level - 1].multi / 10);
}

/// Who picks his players only after midnight begins with a new first day.
TEST(Gifts, TheWelcomeTellsWhenItWasWritten) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    Club club = world.Saved();
    club.players.clear();
    club.letters.clear();
    world.Save(club);
    world.Pass(86400);
    client.Ask("/player/addNewPlayer", {{"list", "1,2,3,1,4"}});
    EXPECT_EQ(world.Saved().letters.at(0).time.Text(), "2027-01-05 08:00:00");
}

TEST(Gifts, AnnouncementsHaveTheirDays) {
    World world;  // on the 4th of January
    Client client(world);
    int due = 0;
    for (int day = 0; day < 365; ++day, world.Pass(86400)) {
        const Json notice = client.AskAnyone("/notice/getFrontPopup", {{"language", "DE"}});
        EXPECT_EQ(client.code, notice ? 0 : NotFound);
        if (!notice) continue;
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
    const auto bought = [&](size_t slot) { return client.Ask("/chipshop/getChipShop")["list"][slot][9].Int(); };
    client.Ask("/chipshop/buyChipShop", {{"slotId", 1}, {"count", 1}});
    EXPECT_EQ(bought(0), 1);
    client.Ask("/Shop/refreshChipShopAD");
    EXPECT_EQ(bought(0), 0);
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
    for (const int gems : {data.pickup.back().clearGems, 0}) {
        Club club = world.Saved();
        club.pickup.chapter = std::max(club.pickup.chapter, int(data.pickup.size()));
        club.pickup.stage = 6;
        world.Save(club);
        const int64_t before = client.Balance("cash");
        client.Ask("/pickup/beginGame");
        EXPECT_EQ(client.Ask("/pickup/endGame", {{"win", 1}})["reward"]["chapRewardCash"].Int(), gems);
        EXPECT_EQ(client.Balance("cash"), before + gems);
        EXPECT_EQ(client.Ask("/pickup/getInfo")["info"]["stage"].Int(), 1);
    }
}
