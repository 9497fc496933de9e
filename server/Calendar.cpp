#include "server/Calendar.h"

#include "server/Competitions.h"
#include "server/League.h"
#include "server/Missions.h"
#include "server/Players.h"
#include "server/Rankings.h"
#include "server/Shop.h"
#include "server/Wallet.h"

namespace {

/// Tired players recover in one night, injured ones in two.
void Rest(Club& club) {
    for (Player& player : club.players) player.condition = std::max(int(Player::Normal), player.condition - 1);
}

/// Mends a club's times after the clock was ahead and has been set right. Nothing takes longer than it would have, and
/// a league day that still lies in the future is replaced by today.
void TurnBack(Club& club, Moment now) {
    const int64_t ahead = std::max(club.seen, Moment::OfDay(club.day)) - now;
    if (ahead <= 0) return;
    EachMoment(club, [&](Moment& time) {
        if (time > now) time = time + -ahead;
    });
    if (club.day <= now.Day()) return;
    club.day = now.Day();
    club.pass.firstDay = std::min(club.pass.firstDay, club.day);
    club.season.noPlayoffs = !club.season.rounds && Moment::Weekday(club.day) == 7;
    BeginDay(club);
}

void EndWeek(Database& database, Club& club) {
    CloseWeek(database, club);
    EndSeason(club);
    EndNationsCup(database, club);
    club.earnedThisWeek = 0;
}

}  // namespace

void BeginDay(Club& club) {
    const Rules::Boosts& boosts = data.rules.boosts;
    // The tour leads a new player to a game of the league, on whatever day he comes. Whoever founded his club only
    // yesterday doesn't have to wait for Monday either.
    const bool isNew = HasNeverPlayed(club) || (club.created.Day() == club.day - 1 && !IsQualified(club));
    if (Moment::Weekday(club.day) == 7 && isNew) club.season.noPlayoffs = true;
    // The tour has promised the second day's gift for today, whether or not he has fetched the first one.
    if (club.day > club.created.Day()) club.attendance = std::max(club.attendance, 1);
    Rest(club);
    club.possessions = club.baskets = 0;
    club.adverts.boxTaken = false;
    club.adverts.doubled = 0;
    club.adverts.balls = boosts.speedAdverts;
    for (Boost* boost : {&club.adverts.speed, &club.adverts.skill}) {
        boost->free = boosts.speedFree;
        boost->count = boosts.speedAdverts;
    }
    // A match that runs into the new day goes on only if the new day can count it.
    const int match = club.match.type;
    const bool ended = match == GameType::Regular
                           ? IsPlayoffDay(club) || !club.season.opponent  // a new season has begun
                           : match == GameType::Playoff || match == GameType::Tournament;
    if (ended) club.match = {}, club.result = {};  // if the client still reports it, it earns nothing
    NewDailyMissions(club);
    EndSpecialMissions(club);
    RenewPass(club);
    RenewDraft(club);
    RenewBanks(club);
    club.tournament = {};
    NewArenaDay(club);
    club.minigames.eventPlays = 0;
    BeginLeagueDay(club);
}

int WeekOf(int day) { return (day + 3) / 7; }
int FirstDayOf(int week) { return week * 7 - 3; }

void Found(Club& club, Moment now) {
    const Start& start = data.start;
    club.created = club.seen = now;
    club.missions.once.emplace();
    club.day = now.Day();
    for (const auto& [type, amount] : {std::pair(Dollar, start.money),
                                       {Gem, start.gem},
                                       {Ball, start.ball},
                                       {PlayCoin, start.play},
                                       {TacticCoin, start.tactic},
                                       {Cure, start.cure},
                                       {Pill, start.pill},
                                       {AdTicket, start.ticket}}) {
        Held(club, type) = amount;
    }
    club.tactics.assign(data.offences.size(), 1);
    for (const SetPlays::Play& play : data.setplays.plays) club.setplays.push_back({1, play.unlockLv <= club.level});
    club.adverts.clutch = data.rules.boosts.clutch;
    club.pickup.tickets = data.rules.tickets.pickup;
    club.pickup.since = now;
    NewPickupOpponent(club);
    club.pass.firstDay = club.day;
    for (SpinState& spin : club.spins) spin.index = Luck(int(data.spins.freeTable.size()));
    club.minigames.stars.assign(data.minigames.size(), '0');
    BeginSeason(club, int(data.leagues.size()));
    BeginDay(club);
}

void PassDays(Database& database, Club& club, Moment now, bool login) {
    constexpr int64_t longestMatch = 2 * Moment::hour;
    TurnBack(club, now);
    if (club.away.since) club.away.longest = std::max(club.away.longest, now - club.seen);
    club.seen = now;
    const int today = now.Day();
    if (club.day >= today) return;
    if (club.players.empty()) {  // the user hasn't picked players yet, and shall begin with a first day
        Club fresh;
        fresh.nick = club.nick;
        fresh.emblem = club.emblem;
        fresh.loginDay = club.loginDay;
        fresh.chance = club.chance;
        Found(fresh, now);
        club = std::move(fresh);
        return;
    }
    const bool plays = club.match.type && club.match.begun.Day() == club.day && now - club.match.begun < longestMatch;
    if (plays && !login) return;
    while (club.day < today) {
        FinishLeagueDay(club);
        const bool weekOver = Moment::Weekday(club.day) == 7;
        if (weekOver) EndWeek(database, club);
        ++club.day;
        // Weeks without any login are not played, so a user who comes back finds his club as he left it.
        if (weekOver) {
            club.day += (today - club.day) / 7 * 7;
            BeginSeason(club, club.seasonResult->nextLeague);
        }
        BeginDay(club);
    }
}
