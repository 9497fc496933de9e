/*
 * Runs a club's town: it builds and levels up buildings, collects the balls they make and trains
 * players. The club keeps a plot for each building it owns, with a level and the moment of the
 * last collection. Waiting balls aren't stored but worked out from these two whenever they are
 * collected. A building's id is its place in data.buildings, counted from 1, and the code uses it
 * as an index throughout.
 */
#include "server/Blocks.h"
#include "server/Wallet.h"

namespace {

constexpr int gameCoins = 5, coinMinutes = 60;  // of the two buildings with minigames

const Building& AskedBuilding(Request& request, std::string_view field = "id") {
    return data.buildings[AskedNumber(request, field, data.buildings) - 1];
}

Plot& OwnedPlot(Request& request, std::string_view field = "id") {
    auto& town = request.club.town;
    const auto plot = std::ranges::find(town, AskedBuilding(request, field).id, &Plot::id);
    Require(plot != town.end(), NotPossible);
    return *plot;
}

void Build(Request& request) {
    auto& town = request.club.town;
    const Building& building = AskedBuilding(request);
    // One plot for each building is the rule that lets OwnedPlot find it by id alone. A new plot
    // counts its balls from now on.
    Require(building.unlockLv <= request.club.level && !std::ranges::count(town, building.id, &Plot::id), NotPossible);
    Pay(request.club, building.priceType, 0, building.price);
    // Clients expect the plots in the order of the buildings.
    town.insert(std::ranges::upper_bound(town, building.id, {}, &Plot::id), {building.id, 1, request.now});
}

void LevelUp(Request& request) {
    Plot& plot = OwnedPlot(request);
    Require(plot.level < data.buildings[plot.id - 1].lvMax, AtTop);
    // The row of the current level holds the price of the next one: from level 1 to 2 the club
    // pays what row 0 says. Balls not yet collected are counted at the new level afterwards.
    const BuildingLevel& level = data.buildingLevels.at(plot.level - 1);
    Pay(request.club, level.costType, 0, level.cost);
    ++plot.level;
    request.reply["id"] = plot.id;
}

/// Counts the balls in the same way as the client: by whole periods, up to a limit that grows with the account's level.
int WaitingBalls(const Club& club, const Plot& plot, Moment now) {
    if (data.buildings[plot.id - 1].type == BuildingType::Minigame) return 0;
    const BuildingLevel& level = data.buildingLevels.at(plot.level - 1);
    // With 10 balls in 5 minutes, 23 minutes make 4 whole periods and 40 balls. The maximum with 0
    // keeps the number from getting negative if the collection lies after now.
    const int64_t made = std::max(int64_t(0), (now - plot.collected) / (5 * Moment::minute)) * level.ballsPer5min;
    // The account's level adds a percentage to the building's store: 15 percent of 200 are 30
    // more, so the limit is 230.
    const int more = int(std::nearbyint(float(LevelOf(club).store) * float(level.store) * 0.01f));
    return int(std::min(made, int64_t(level.store + more)));
}

void AddAdvertState(Request& request) {
    request.reply["adInfo"]["gainBallWatchAd"] = request.club.adverts.balls;
    request.reply["adInfo"]["gainBallAdCoolTime"] = Moment().Text();
}

void Collect(Request& request) {
    Plot& plot = OwnedPlot(request);
    const int balls = WaitingBalls(request.club, plot, request.now);
    Give(request.club, {Ball, 0, balls});
    plot.collected = request.now;
    if (balls) Count(request.club, deeds::balls);
    AddAdvertState(request);
}

void CollectAll(Request& request) {
    Club& club = request.club;
    const bool advert = request.form.Int("bWatchAd") == 1;
    Require(!advert || club.adverts.balls > 0, NotPossible);
    club.adverts.balls -= advert;
    int balls = 0, count = 0;
    for (Plot& plot : club.town) {
        const int waiting = WaitingBalls(club, plot, request.now);
        // An empty plot keeps its moment, so that a period already begun goes on. The others start
        // a new one.
        if (!waiting) continue;
        balls += waiting;
        ++count;
        plot.collected = request.now;
    }
    // An advert triples the balls, but the deed counts plots, just as if each had been collected
    // by itself.
    Give(club, {Ball, 0, balls * (advert ? 3 : 1)});
    Count(club, deeds::balls, count);
    request.reply["count"] = count;
    AddAdvertState(request);
}

void Train(Request& request) {
    const Building& building = data.buildings[OwnedPlot(request, "building").id - 1];
    Player* player = request.club.Find(request.form.Int("itemId"));
    Require(building.type == BuildingType::Training && player, NotPossible);
    const int rating = building.stat - 1;
    // Two limits apply: the price table must have a row for the next training, and the player's
    // own row must leave room in this rating. The player is known to exist only after the check
    // above.
    Require(
        player->trained[rating] < int(data.training.size()) && player->plus[rating] < RowOf(player->id).room[rating],
        AtTop);
    const Training& training = data.training[player->trained[rating]];
    Pay(request.club, training.priceType, 0, training.price, training.priceType == Ball ? TrainingBallsShort : 0);
    ++player->trained[rating];
    ++player->plus[rating];
    Count(request.club, deeds::Training(building.id));
}

/// The coins are always full, since no request ever takes one.
void GetGameCoins(Request& request) {
    for (const std::string suffix : {"", "2"}) {
        request.reply["coin" + suffix] = gameCoins;
        request.reply["timeRegen" + suffix] = Moment().Text();
        request.reply["adTime" + suffix] = Moment().Text();
    }
    request.reply["max"] = gameCoins;
    request.reply["interval"] = coinMinutes;
}

constexpr Operation operations[] = {
    {"/built/list", Asks::Queue, Succeed},
    {"/built/build", Asks::Queue, Build},
    {"/built/levelUp", Asks::Queue, LevelUp},
    {"/built/getCoin", Asks::Queue, Collect},
    {"/built/getAllCoin", Asks::Queue, CollectAll},
    {"/built/train", Asks::Queue, Train},
    {"/built/getMinigameInfo", Asks::Queue, GetGameCoins},
    {"/built/watchAdCoin", Asks::Queue, GetGameCoins},
    {"/built/beginGameNew", Asks::Queue, Succeed},
    {"/built/endGameNew", Asks::Queue, Succeed},
    {"/built/getGameReward", Asks::Queue, Succeed},
};

}  // namespace

const Operations townOperations = operations;

// Sends the tables along with the plots, since the client counts the waiting balls itself.
JsonBuilder TownOf(const Club& club) {
    JsonBuilder reply;
    reply["upgrade"] = Rows(data.buildingLevels);
    reply["building"] = Rows(data.buildings);
    reply["train"] = Rows(data.training);
    reply["list"] = Rows(club.town);
    return reply;
}
