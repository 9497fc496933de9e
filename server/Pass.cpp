/*
 * Runs the pass: points raise the step, and each step up to the current one offers a gift on every
 * track the club's tier opens. Steps count from 1, so the data of step n lies at n - 1; points
 * count only from the start of the current step. Each track notes the steps taken, and RenewPass
 * posts the others before it starts afresh.
 */
#include "server/Gifts.h"
#include "server/Missions.h"
#include "server/Wallet.h"

namespace {

const Gift& GiftOf(const PassStep& step, int track) {
    return track == 0 ? step.free : track == 1 ? step.vip : step.dia;
}
bool IsTaken(const PassState& pass, int track, int step) { return std::ranges::count(pass.taken[track], step) > 0; }

void GetInfo(Request& request) { request.reply = PassOf(request.club); }

void GetReward(Request& request) {
    PassState& pass = request.club.pass;
    const int step = request.form.Int("step"), track = request.form.Int("type") - 1;
    // Tracks run from 0 to the tier, so tier 0 opens the free one alone. Clients count them from
    // 1.
    Require(step >= 1 && step <= pass.step && track >= 0 && track <= pass.tier && !IsTaken(pass, track, step),
            NotPossible);
    pass.taken[track].push_back(step);
    Give(request.club, GiftOf(data.pass[step - 1], track), Amount::Scheduled);
    Count(request.club, deeds::passReward);
    request.reply["info"]["step"] = step;
    request.reply["info"]["type"] = track + 1;
}

void UnlockStep(Request& request) {
    PassState& pass = request.club.pass;
    // The client names the step it wants, so a repeated request no longer fits and isn't charged
    // twice.
    Require(request.form.Int("step") == pass.step + 1 && pass.step < int(data.pass.size()), NotPossible);
    Pay(request.club, Gem, 0, data.pass[pass.step - 1].gemUnlock);
    ++pass.step;
    pass.points = 0;
    request.reply["step"] = pass.step;
    request.reply["cash"] = Held(request.club, Gem);
}

constexpr Operation operations[] = {
    {"/battlepass/getInfo", Asks::Queue, GetInfo},
    {"/battlepass/getReward", Asks::Queue, GetReward},
    {"/battlepass/unlockStepByGem", Asks::Queue, UnlockStep},
};

}  // namespace

const Operations passOperations = operations;

void AddPassPoints(Club& club, int points) {
    PassState& pass = club.pass;
    pass.points += points;
    // One gain may pass several steps. With 280 points at step 1 and steps that need 100 and 120,
    // the club ends at step 3 with 60.
    while (pass.step < int(data.pass.size()) && pass.points >= data.pass[pass.step - 1].battlePoint) {
        pass.points -= data.pass[pass.step - 1].battlePoint;
        ++pass.step;
    }
    // On the last step the points stop at its requirement.
    if (pass.step == int(data.pass.size())) pass.points = std::min(pass.points, data.pass.back().battlePoint);
}

void RenewPass(Club& club) {
    PassState& pass = club.pass;
    // Whole periods only: with 30 days, first day 100 and today 165, two have passed and the new
    // pass begins on day 160.
    const int days = data.rules.pass.days, passed = (club.day - pass.firstDay) / days;
    if (passed <= 0) return;
    std::vector<Gift> left;
    for (int track = 0; track <= pass.tier; ++track) {
        for (int step = 1; step <= pass.step; ++step) {
            if (!IsTaken(pass, track, step)) left.push_back(GiftOf(data.pass[step - 1], track));
        }
    }
    SendLeftovers(club, "pass", left);
    // Everything not named here, such as step, tier and taken gifts, returns to its default. The
    // season rises by one however many periods passed.
    pass = {.season = pass.season + 1, .firstDay = pass.firstDay + passed * days, .left = !left.empty()};
}

JsonBuilder PassInfoOf(const Club& club) {
    const PassState& pass = club.pass;
    return Row(pass.season, pass.points, pass.step, pass.tier, Moment::OfDay(pass.firstDay + data.rules.pass.days),
               data.pass.at(pass.step - 1).battlePoint);
}

JsonBuilder PassOf(const Club& club) {
    const PassState& pass = club.pass;
    const bool fresh = pass.season > 1 && club.day == pass.firstDay;
    JsonBuilder reply;
    reply["new"] = int(fresh);
    reply["prevGift"] = int(fresh && pass.left);
    reply["info"] = PassInfoOf(club);
    // Takes each step as a copy, because the amounts are changed for this club and the shared
    // table must stay as it is.
    reply["table"] = Rows(data.pass, [&](PassStep step) {
        for (Gift* gift : {&step.free, &step.vip, &step.dia}) gift->num = Worth(club, *gift);
        return Row(0, step, 0, IsTaken(pass, 0, step.step), IsTaken(pass, 1, step.step), IsTaken(pass, 2, step.step));
    });
    return reply;
}
