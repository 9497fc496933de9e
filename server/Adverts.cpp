/*
 * Handles the requests for rewards, hats, boosts and clutch time that a club earns for free or by
 * adverts, plus the doubling of a match result and the daily attendance gift. Handlers change the
 * club's stored state, mostly its Adverts, and put the new state into the reply. Waiting times are
 * kept as the moment when something is available again, so nothing runs in the background: a
 * handler compares that moment with the request's time and renews what is due before it checks or
 * spends. AdvertsOf and AttendanceOf only read the club, and the handlers use them for their own
 * replies too.
 */
#include "server/Blocks.h"
#include "server/Competitions.h"
#include "server/Missions.h"
#include "server/Wallet.h"

namespace {

/// Rows of the ladder that were taken; it starts anew some hours after the first.
int Taken(const Adverts& adverts, Moment now) { return now >= adverts.ladderFrom ? 0 : adverts.ladder; }

/// The uses of clutch time come back some hours after the first.
void RefillClutch(Request& request) {
    // Nothing is stored when the wait ends, so whoever reads or spends the uses has to call this
    // first. Until a use sets clutchCool again, repeated calls change nothing further.
    Adverts& adverts = request.club.adverts;
    if (request.now < adverts.clutchCool) return;
    adverts.clutch = data.rules.boosts.clutch;
    adverts.clutchAdvert = false;
}

// Sets single entries instead of replacing the reply, so whatever a handler has already put there
// stays.
void AddInfo(Request& request) {
    JsonBuilder state = AdvertsOf(request.club, request.now);
    request.reply["table"] = state["table"];
    request.reply["info"] = state["info"];
}

void GetFreeReward(Request& request) {
    Adverts& adverts = request.club.adverts;
    Require(request.now >= adverts.free, NotYet);
    // Row 0 is the free reward; the ladder of adverts begins at row 1. AdvertsOf lists this row by
    // its announced amount as well, unlike the others.
    const Advert& row = data.adverts[0];
    Give(request.club, {row.TYPE, row.PARM, row.NUM}, Amount::Announced);
    adverts.free = request.now + data.rules.hours.freeReward * Moment::hour;
    Count(request.club, deeds::freeReward);
    AddInfo(request);
}

void GetAdReward(Request& request) {
    Adverts& adverts = request.club.adverts;
    const int taken = Taken(adverts, request.now);
    // With 6 rows, the ladder has 5 rewards: after the fifth, 5 + 1 < 6 fails until ladderFrom has
    // passed and Taken returns 0 again.
    Require(taken + 1 < int(data.adverts.size()), NotYet);
    // Only the first reward of a round starts the clock, so later ones don't put off the new
    // round.
    if (!taken) adverts.ladderFrom = request.now + data.rules.hours.advertLadder * Moment::hour;
    adverts.ladder = taken + 1;
    const Advert& row = data.adverts[adverts.ladder];
    Give(request.club, {row.TYPE, row.PARM, row.NUM}, Amount::Scheduled);
    AddInfo(request);
}

/// Grants a free hat; the next one comes after so many hours. The very first one may have a content of its own.
void GetBox(Request& request, Moment& next, int hours, int hat) {
    Require(request.now >= next, NotYet);
    // A default moment means that this hat was never opened. It has to be read before the next
    // line overwrites it.
    const bool isFirst = next == Moment();
    next = request.now + hours * Moment::hour;
    const auto& first = data.hats[hat - 1].first;
    if (isFirst && first)
        OpenHat(request, hat, *first);
    else
        OpenHat(request, hat);
    AddInfo(request);
}

void GetFreeBox(Request& request) { GetBox(request, request.club.adverts.freeBox, data.rules.hours.hatFree, 1); }
void GetAdBox2(Request& request) { GetBox(request, request.club.adverts.box2, data.rules.hours.hatAdvert, 2); }

// This box is bound to the league day, not to hours: BeginDay clears the flag. It opens the same
// hat as the free box but leaves that one's waiting time alone.
void GetAdBox(Request& request) {
    bool& taken = request.club.adverts.boxTaken;
    Require(!taken, NotYet);
    taken = true;
    OpenHat(request, 1);
    AddInfo(request);
}

// The handlers that grant rewards for adverts don't count this deed themselves.
void WatchAd(Request& request) { Count(request.club, deeds::advert); }

void AddBoost(Request& request, const Boost& boost) {
    request.reply["end"] = boost.end.Text();
    request.reply["kept"] = boost.kept;
    request.reply["free"] = boost.free;
    request.reply["count"] = boost.count;
    request.reply["cool"] = boost.cool.Text();
}

// The boost must be the club's own object, not a copy, because its address decides which deed is
// counted. Time is added to what is still running, and kept seconds are used up, which switches
// the boost on again: with 10 minutes per use and 300 seconds kept, an idle boost ends 900 seconds
// from now.
void Lengthen(Request& request, Boost& boost) {
    Count(request.club, &boost == &request.club.adverts.speed ? deeds::speedUp : deeds::autoSkill);
    boost.end = std::max(boost.end, request.now) + data.rules.boosts.speedMinutes * Moment::minute +
                std::exchange(boost.kept, 0);
}

/// Switches the speed boost on or off. While it is off, its time stands still.
void SwitchSpeedUp(Request& request) {
    Boost& speed = request.club.adverts.speed;
    // Adding both parts makes a repeated request harmless. Switched off with 120 seconds left, the
    // boost keeps 120; switched off again later, it has 0 running + 120 kept; switched on, it ends
    // 120 seconds from then.
    const int64_t left = std::max<int64_t>(speed.end - request.now, 0) + speed.kept;
    const bool on = request.form.Int("on") != 0;
    speed.end = request.now + (on ? left : 0);
    speed.kept = on ? 0 : left;
    AddBoost(request, speed);
}

// The boost is chosen by a template argument, so each instance is a plain function that fits into
// the table of operations.
template <Boost Adverts::*kind>
void UseFree(Request& request) {
    Boost& boost = request.club.adverts.*kind;
    Require(boost.free > 0, NotPossible);
    --boost.free;
    Lengthen(request, boost);
    AddBoost(request, boost);
}

template <Boost Adverts::*kind>
void UseAdvert(Request& request) {
    const Rules::Boosts& rules = data.rules.boosts;
    Boost& boost = request.club.adverts.*kind;
    // Uses are renewed only when none is left and the wait is over; a remainder isn't topped up.
    // BeginDay also renews them, without regard to the wait.
    if (!boost.count && request.now >= boost.cool) boost.count = rules.speedAdverts;
    Require(boost.count > 0, NotPossible);
    if (!--boost.count) boost.cool = request.now + rules.clutchHours * Moment::hour;
    Lengthen(request, boost);
    AddBoost(request, boost);
}

void AddClutch(Request& request) {
    const Adverts& adverts = request.club.adverts;
    request.reply["count"] = adverts.clutch;
    request.reply["cool"] = adverts.clutchCool.Text();
    request.reply["watchAd"] = int(adverts.clutchAdvert);
}

void UseClutch(Request& request) {
    Adverts& adverts = request.club.adverts;
    RefillClutch(request);
    Require(adverts.clutch > 0, NotPossible);
    // The wait starts with the first use of a full set. This must follow RefillClutch, which would
    // otherwise see a moment in the future and refill nothing.
    if (request.now >= adverts.clutchCool)
        adverts.clutchCool = request.now + data.rules.boosts.clutchHours * Moment::hour;
    --adverts.clutch;
    request.club.match.clutch = true;
    Count(request.club, deeds::clutch);
    AddClutch(request);
}

void RefillClutchByAdvert(Request& request) {
    Adverts& adverts = request.club.adverts;
    RefillClutch(request);
    // One refill by advert is allowed per wait; RefillClutch clears the flag once the wait is
    // over.
    Require(!adverts.clutchAdvert, NotPossible);
    adverts.clutch = data.rules.boosts.clutch;
    adverts.clutchAdvert = true;
    AddClutch(request);
}

void GetTwiceReward(Request& request) {
    Club& club = request.club;
    Result& result = club.result;
    const std::string& key = request.form.Text("key");
    // A used key is cleared, so an empty key from the client would match it without the first
    // check.
    Require(!key.empty() && (key == result.twiceKey || key == result.boxKey), NotFound);
    if (key == result.boxKey) {
        result.boxKey.clear();
        for (const Gift& gift : result.box) Give(club, gift);
        return;
    }
    // PayResult can raise the level, so the old one is kept to tell whether a level-up has to be
    // reported.
    const int level = club.level;
    result.twiceKey.clear();
    ++club.adverts.doubled;
    PayResult(club);
    request.reply["bpInfo"]["info"] = PassInfoOf(club);
    if (club.level > level) AddLevelUp(request.reply, club, level);
}

void Attend(Request& request) {
    Club& club = request.club;
    // Built before the gift is given, so the first reply of a day still shows today's gift as
    // open.
    request.reply = AttendanceOf(club);
    Count(club, deeds::attendance);
    if (club.attended == club.day) return;
    // The calendar starts over after its last row: with 7 rows, an attendance of 7 gives row 0.
    const Attendance& row = data.attendance[club.attendance % data.attendance.size()];
    Give(club, {row.type, row.param, row.num}, Amount::Scheduled);
    ++club.attendance;
    club.attended = club.day;
}

constexpr Operation operations[] = {
    {"/adreward/getInfo", Asks::Queue, AddInfo},
    {"/adreward/getFreeReward", Asks::Queue, GetFreeReward},
    {"/adreward/getAdReward", Asks::Queue, GetAdReward},
    {"/adreward/getFreeBox", Asks::Queue, GetFreeBox},
    {"/adreward/getAdBox", Asks::Queue, GetAdBox},
    {"/adreward/getAdBox2", Asks::Queue, GetAdBox2},
    {"/adreward/watchAd", Asks::Queue, WatchAd},
    {"/adreward/useFreeSpeedUp", Asks::Queue, UseFree<&Adverts::speed>},
    {"/adreward/switchSpeedUp", Asks::Queue, SwitchSpeedUp},
    {"/adreward/watchAdSpeedUp", Asks::Queue, UseAdvert<&Adverts::speed>},
    {"/adreward/useFreeAutoSkill", Asks::Queue, UseFree<&Adverts::skill>},
    {"/adreward/watchAdAutoSkill", Asks::Queue, UseAdvert<&Adverts::skill>},
    {"/adreward/useClutchTime", Asks::Queue, UseClutch},
    {"/adreward/watchAdClutchTime", Asks::Queue, RefillClutchByAdvert},
    {"/adreward/getTwiceReward", Asks::Queue, GetTwiceReward},
    {"/attendance/attendDaily", Asks::Queue, Attend},
};

}  // namespace

const Operations advertOperations = operations;

JsonBuilder AttendanceOf(const Club& club) {
    // Today's gift is taken off before the remainder, so a finished calendar stays ticked off:
    // with 7 rows and the seventh gift just taken, the day is 6 % 7 + 1 + 1 = 8, and 1 on the next
    // day.
    const bool done = club.attended == club.day;
    JsonBuilder reply;
    // Clients tick off all days before this one, so today's comes first, and tomorrow's once its gift is taken.
    reply["day"] = (club.attendance - done) % int(data.attendance.size()) + 1 + done;
    reply["done"] = done;
    reply["table"] = Rows(data.attendance, [&](const Attendance& row) {
        return Row(row.day, row.type, row.param, Worth(club, {row.type, row.param, row.num}));
    });
    return reply;
}

JsonBuilder AdvertsOf(const Club& club, Moment now) {
    const Adverts& adverts = club.adverts;
    const Rules::Boosts& rules = data.rules.boosts;
    const int taken = Taken(adverts, now);
    JsonBuilder reply;
    int row = 0;
    reply["table"] = Rows(data.adverts, [&](const Advert& advert) {
        JsonBuilder json = WriteJson(advert);
        // The client multiplies the free reward by the level's factor itself, but not the others.
        json["NUM"] =
            row ? Worth(club, {advert.TYPE, advert.PARM, advert.NUM}) : Announced(club, advert.TYPE, advert.NUM);
        // Of the ladder, just the row after the last taken one is open; once all are taken, none
        // matches.
        json["available"] = row ? row == taken + 1 : now >= adverts.free;
        ++row;
        return json;
    });

    JsonBuilder& info = reply["info"];
    info["freeRewardRemainTime"] = adverts.free.Text();
    info["adRewardRemainTime"] = adverts.ladderFrom.Text();
    info["freeBoxRemainTime"] = adverts.freeBox.Text();
    info["adBox"] = int(adverts.boxTaken);
    info["adBox2RemainTime"] = adverts.box2.Text();
    for (const auto& [name, boost] : {std::pair("autoSkill", &adverts.skill), {"speedUp", &adverts.speed}}) {
        info[std::string(name) + "Free"] = boost->free;
        info[std::string(name) + "Count"] = boost->count;
        info[std::string(name) + "EndTime"] = boost->end.Text();
        info[std::string(name) + "CoolTime"] = boost->cool.Text();
    }
    info["speedUpKept"] = adverts.speed.kept;
    // The club is const here, so a due refill is only shown as if done; RefillClutch stores it at
    // the next use.
    const bool refilled = now >= adverts.clutchCool;
    info["clutchCount"] = refilled ? rules.clutch : adverts.clutch;
    info["clutchMax"] = rules.clutch;
    info["clutchWatchAd"] = int(!refilled && adverts.clutchAdvert);
    info["clutchCoolTime"] = adverts.clutchCool.Text();
    info["freeMax"] = rules.speedFree;
    info["adMax"] = rules.speedAdverts;
    info["gainBallWatchAd"] = adverts.balls;
    info["gainBallAdCoolTime"] = Moment().Text();
    return reply;
}
