/*
 * Plays a club through 28 days by sending the requests of a busy user, then checks how far it has
 * come. Each day logs in, collects rewards, plays pickup, duel and league games with spending in
 * between, and moves the clock on. Many requests are expected to be refused, for want of money for
 * instance, so their codes are ignored; only the ends of games and the sale of a player must
 * succeed. Decisions rest on copies of the saved club, which are read again after requests have
 * changed it.
 */
#include "server/League.h"
#include "tests/server/World.h"

namespace {

/// Plays as somebody would who has an hour a day, and spends everything at once.
class Manager {
public:
    explicit Manager(World& world) : world(world), client(world) { client.Found("Hoopers"); }

    void PlayDay() {
        info = client.Login();
        client.Ask("/attendance/attendDaily");
        client.Ask("/adreward/getFreeReward");
        client.Ask("/adreward/getFreeBox");
        client.Ask("/spin/getFreeReward", {{"twiceReward", "False"}});
        client.Ask("/built/getAllCoin", {{"bWatchAd", 0}});
        for (int game = 0; game < 3; ++game) {
            PlayPickup();
            PlayDuel(game + 1);
        }
        // Taken from the morning's login and kept for the whole day; it decides both the game type
        // and the request that ends the game.
        const bool playoffs = info["league"]["gameType"].Int() == GameType::Playoff;
        for (int game = 0; game < 12; ++game) {
            // He spends before games 0, 3, 6 and 9, so that income from earlier games can
            // strengthen the team for later ones.
            if (game % 3 == 0) Spend();
            if (!PlayLeague(playoffs)) break;
        }
        client.Ask("/Mission/gainAllDailyMissionReward");
        client.Ask("/Mission/getDailyMissionPointReward");
        for (int step = 1; step <= 30; ++step) client.Ask("/battlepass/getReward", {{"step", step}, {"type", 1}});
        world.Pass(86400);
    }

    Club Read() { return world.Saved(); }

private:
    // Adds possession1 to possession4, 15 each, to a copy of the caller's fields, and leaves the
    // answer in client.code.
    void Begin(std::string_view path, const Fieldset& fields) {
        Fieldset all = fields;
        for (int quarter = 1; quarter <= 4; ++quarter) all.emplace_back("possession" + std::to_string(quarter), 15);
        client.Ask(path, all);
    }

    bool PlayLeague(bool playoffs) {
        // The opponent is looked up before the game begins; pickups and duels read the club only
        // after their beginGame has been accepted.
        const Club club = Read();
        const bool won = Wins(chance, Strength(club), Strength(NextOpponent(club)));
        Begin("/league/beginGame", {{"gameType", playoffs ? 3 : 1}});
        if (client.code) return false;
        client.Ask("/adreward/useClutchTime");
        client.Ask("/league/gainClutchIncome", {{"goal", 33}});
        // The score must agree with the result: 60 or 50 against 55, so there is never a draw.
        client.Ask(playoffs ? "/league/endGamePlayoff" : "/league/endGame",
                   {{"win", won}, {"score", won ? 60 : 50}, {"score_opp", 55}});
        EXPECT_EQ(client.code, 0);
        return true;
    }

    void PlayPickup() {
        Begin("/pickup/beginGame", {});
        if (client.code) return;
        const Club club = Read();
        client.Ask("/pickup/endGame", {{"win", Wins(chance, Strength(club), Strength(club.pickup.opponent))}});
        EXPECT_EQ(client.code, 0);
    }

    // Duels are numbered from 1 and opponents stored from 0, so number 1 meets opponents[0].
    void PlayDuel(int number) {
        Begin("/dual/beginGame", {{"index", number}});
        if (client.code) return;
        const Club club = Read();
        client.Ask("/dual/endGame",
                   {{"win", Wins(chance, Strength(club), Strength(club.arena.opponents[number - 1].club))}});
        EXPECT_EQ(client.code, 0);
    }

    /// He buys buildings before hats, and players before levels.
    void Spend() {
        // One building refused for lack of gems is enough to hold back the chest, so that the gems
        // add up for the building.
        bool saving = false;
        for (const Building& building : data.buildings) {
            client.Ask("/built/build", {{"id", building.id}});
            saving |= client.code == GemsShort;
        }
        if (!saving) client.Ask("/Shop/buyTreasureChest", {{"boxId", 3}});
        Draft();
        LineUp();
        // The club is read anew in each round, so whoever ranks up in the first is asked to level
        // up again in the second. Within a round the loops run over a copy that the requests can't
        // change.
        for (int round = 0; round < 2; ++round) {
            const Club club = Read();
            for (const auto* ids : {&club.lineup.main, &club.lineup.sub}) {
                for (const int id : *ids) {
                    client.Ask("/player/levelUpCount", {{"itemId", id}, {"count", 20}});
                    client.Ask("/player/rankUp", {{"itemId", id}});
                }
            }
            for (const Plot& plot : club.town) client.Ask("/built/levelUp", {{"id", plot.id}});
            for (const int id : club.lineup.main)
                client.Ask("/built/train", {{"building", 2 + chance.Below(10)}, {"itemId", id}});
        }
        for (int time = 0; time < 5; ++time) client.Ask("/league/tacticslvup", {{"id", 1}});
        for (int id = 1; id <= 5; ++id) client.Ask("/league/setplaylvup", {{"id", id}});
        client.Ask("/player/retirePlayers_12");
        // The loop binds to a member of the temporary club, which keeps the whole club alive until
        // the loop ends.
        for (const Player& player : Read().players) {
            client.Ask("/player/retirePlayer_35", {{"id", player.id}, {"data", ""}});
        }
    }

    // Tries to sign everybody on offer, then sells one man if the roster is full, which leaves
    // room for the next draft.
    void Draft() {
        const Json slots = client.Ask("/Shop/list")["draft"]["list"];
        for (size_t slot = 0; slot < slots.Size(); ++slot) {
            client.Ask("/Shop/buyDraftPlayer", {{"slotId", int64_t(slot + 1)}, {"itemId", slots[slot][0].Int()}});
        }
        Club club = Read();
        if (int(club.players.size()) < data.rules.club.roster) return;
        const auto worst = std::ranges::min_element(club.players, {}, [&](const Player& player) {
            const bool plays =
                std::ranges::count(club.lineup.main, player.id) + std::ranges::count(club.lineup.sub, player.id);
            // Ratings lie far below 1000, so nobody from the line-up is sold while somebody else
            // is left.
            return plays ? 1000 : RatingOf(player);
        });
        client.Ask("/player/sell", {{"itemId", worst->id}});
        EXPECT_EQ(client.code, 0);
    }

    // The average rating plus the average gain: 25 points spread over ten ratings add 2.5.
    // Dividing by 10.0 keeps the fraction.
    static double RatingOf(const Player& player) {
        return RowOf(player.id).Mean() + std::accumulate(player.plus.begin(), player.plus.end(), 0) / 10.0;
    }

    /// The best ten, as long as the league's stars allow them.
    void LineUp() {
        Club club = Read();
        std::ranges::sort(club.players, std::greater(), RatingOf);
        int stars = data.League(club.season.league).starCab, missing = 10;
        std::string main, sub;
        for (const Player& player : club.players) {
            const int grade = RowOf(player.id).GRADE;
            // Stars are kept back for the places still open. With ten missing, the first man must
            // leave at least 2 * 9 - 4 = 14 stars, or a cheaper one further down the list is
            // tried.
            if (!missing || stars - grade < 2 * (missing - 1) - 4) continue;
            stars -= grade;
            // The count is compared before it falls: 10 to 6 fill the main five, 5 to 1 the bench,
            // so the better men start.
            std::string& part = missing-- > 5 ? main : sub;
            part += (part.empty() ? "" : ",") + std::to_string(player.id);
        }
        client.Ask("/deck/updateDeck", {{"main", main}, {"sub", sub}});
    }

    World& world;
    Client client;
    // A fixed start repeats the same results and training choices in every run.
    Chance chance{5};
    Json info;
};

}  // namespace

/// Four seasons with nearly everything that a club can do: nothing breaks, and it rises as the economy promises.
TEST(Career, AClubRisesSeasonBySeason) {
    World world;
    Manager manager(world);
    for (int day = 0; day < 28; ++day) {
        manager.PlayDay();
        const Club club = manager.Read();
        for (const int64_t held : club.purse.goods) ASSERT_GE(held, 0);
        for (const int64_t held : club.purse.chips) ASSERT_GE(held, 0);
    }
    const Club club = manager.Read();
    // Leagues are numbered from the top, so a smaller number means that the club has risen.
    EXPECT_LE(club.season.league, 5);
    EXPECT_GE(club.level, 18);
    // The last day ends by moving the clock without a login, so the save still stands in the
    // fourth week.
    EXPECT_EQ(club.season.number, 4);
}
