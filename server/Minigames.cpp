/*
 * Runs the minigames, whose stages earn up to three stars each, and hands out the rewards for the
 * sum of stars. Begin notes the running stage, and End, Fail or Pass closes it, so a result needs
 * a game begun before it. The stars are kept as a string with one digit for each stage.
 */
#include "server/Missions.h"
#include "server/Wallet.h"

namespace {

enum MiniGameType { Threes = 1, Dunk = 2 };

// Turns the digit into a number, '3' into 3. Stages count from 1, characters from 0.
int StarsOf(const Club& club, int stage) { return club.minigames.stars.at(stage - 1) - '0'; }

int AllStars(const Club& club) {
    int stars = 0;
    for (const char star : club.minigames.stars) stars += star - '0';
    return stars;
}

void GetTable(Request& request) {
    request.reply["stage"] =
        Rows(data.minigames, [](const Minigame& game) { return Row(game.number, game.type, game.level); });
    // The row is taken by value, so the amount reckoned for this club goes into the reply and not
    // into the shared table.
    request.reply["reward"] = Rows(data.starRewards, [&](StarReward row) {
        row.num2 = Worth(request.club, {row.type2, row.param2, row.num2});
        return Row(row);
    });
}

void GetInfo(Request& request) {
    const Minigames& games = request.club.minigames;
    request.reply["stage"] = Rows(games.stars, [](char star) { return star - '0'; });
    request.reply["reward_step"] = games.rewards;
    request.reply["ad_pass"] = games.passes;
    request.reply["ad_pass_max"] = data.rules.minigamePasses;
}

void Begin(Request& request) {
    const int stage = AskedNumber(request, "stage", data.minigames);
    // A stage opens once the one before it has a star; the first is open to everyone.
    Require(stage == 1 || StarsOf(request.club, stage - 1) > 0, NotPossible);
    request.club.minigames.running = stage;
    request.reply = data.minigames[stage - 1].begin;
    request.reply["type"] = data.minigames[stage - 1].type;
}

void Finish(Request& request, int stars) {
    Club& club = request.club;
    // Takes the running stage and clears it at once, so a second result for the same game is
    // refused.
    const int stage = std::exchange(club.minigames.running, 0);
    Require(stage > 0, NotPossible);
    const int type = data.minigames[stage - 1].type, before = StarsOf(club, stage);
    // These deeds count a stage only when it gets its first star; playing it again adds nothing to
    // them.
    if (!before && stars && type == Threes) Count(club, deeds::minigameThrees);
    if (!before && stars && type == Dunk) Count(club, deeds::minigameDunk);
    // The best result stays: one star after three leaves three. The reply below still tells the
    // stars of this game.
    club.minigames.stars[stage - 1] = char('0' + std::max(stars, before));
    Count(club, deeds::minigame);
    request.reply["stage"] = stage;
    request.reply["star"] = stars;
}

// The limit of 3 also keeps the stored value a single digit.
void End(Request& request) { Finish(request, std::clamp(request.form.Int("score"), 0, 3)); }

void Fail(Request& request) {
    // A failed game counts as played but leaves the stars alone. With no game running, nothing
    // happens.
    if (std::exchange(request.club.minigames.running, 0)) Count(request.club, deeds::minigame);
}

void Pass(Request& request) {
    Require(request.club.minigames.passes < data.rules.minigamePasses, NotPossible);
    ++request.club.minigames.passes;
    // A pass ends the running stage with one star, enough to open the next.
    Finish(request, 1);
}

void GetStarReward(Request& request) {
    Club& club = request.club;
    int& rewards = club.minigames.rewards;
    Require(rewards < int(data.starRewards.size()), NotPossible);
    const StarReward& row = data.starRewards[rewards];
    // Rewards are taken in the order of the table. The request must name the very next one, so a
    // repeat with the old id is refused once the step has gone up.
    Require(request.form.Int("star") == row.id && AllStars(club) >= row.stars, NotPossible);
    ++rewards;
    Give(club, {row.type2, row.param2, row.num2}, Amount::Scheduled);
    OpenHat(request, row.param);
    request.reply["step"] = rewards;
}

constexpr Operation operations[] = {
    {"/minigamestar/getTable", Asks::Queue, GetTable},
    {"/minigamestar/getInfo", Asks::Queue, GetInfo},
    {"/minigamestar/beginGame", Asks::Queue, Begin},
    {"/minigamestar/endGame", Asks::Queue, End},
    {"/minigamestar/failGame", Asks::Queue, Fail},
    {"/minigamestar/passGame", Asks::Queue, Pass},
    {"/minigamestar/getStarReward", Asks::Queue, GetStarReward},
};

}  // namespace

const Operations minigameOperations = operations;
