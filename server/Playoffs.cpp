/*
 * Plays a knock-out of eight clubs whose three rounds lie one after another in a single array:
 * slots 0 to 7, 8 to 11, and 12 and 13. Opponents stand in an even slot and the odd one after it,
 * so slot ^ 1 is always the other side. SeedPlayoffs fills the first eight slots, AdvancePlayoffs
 * enters the games of club 1 one by one, and FinishRound decides the remaining series by chance.
 * The step is 1 to 3 while a round runs and 4 after the final; at 0 PlayoffsOf replies with
 * nothing.
 */
#include "server/League.h"

namespace {

struct Round {
    int first, count, needed;  // slots, wins that decide a series
};
constexpr std::array<Round, 3> rounds = {{{0, 8, playoffWins[0]}, {8, 4, playoffWins[1]}, {12, 2, playoffWins[2]}}};

/// The slot of a club in that round, or -1.
int SlotIn(const Playoffs& playoffs, const Round& round, int number = 1) {
    for (int slot = round.first; slot < round.first + round.count; ++slot) {
        if (playoffs.slots[slot] == number) return slot;
    }
    return -1;
}

/// Plays all series of the running round to their end and fills the next round.
void FinishRound(Season& season, Chance& chance) {
    Playoffs& playoffs = season.playoffs;
    const Round& round = rounds[playoffs.step - 1];
    for (int slot = round.first; slot < round.first + round.count; slot += 2) {
        // Points at the two counters of the pair. A series that is decided already, as that of
        // club 1 is when AdvancePlayoffs calls, skips the loop and keeps its result.
        int* wins = &playoffs.wins[slot];
        const double strength = Strength(season.members[playoffs.slots[slot] - 1]);
        const double other = Strength(season.members[playoffs.slots[slot + 1] - 1]);
        while (std::max(wins[0], wins[1]) < round.needed) ++wins[Wins(chance, strength, other) ? 0 : 1];
        if (playoffs.step < 3) {
            // Each pair sends one club on: the series in slots 2 and 3 fills slot 0 + 8 + 2 / 2 =
            // 9, the one in slots 10 and 11 fills 8 + 4 + 1 = 13. The comparison adds 1 if the
            // second club has won.
            playoffs.slots[round.first + round.count + (slot - round.first) / 2] =
                playoffs.slots[slot + (wins[1] > wins[0])];
        }
    }
    ++playoffs.step;
}

}  // namespace

void SeedPlayoffs(Season& season, Chance& chance, bool qualified) {
    std::vector<int> places = Places(season);
    // Without club 1 all clubs behind it move up one place, so the seeds still find eight clubs.
    if (!qualified) std::erase(places, 1);
    Playoffs& playoffs = season.playoffs = {};
    playoffs.step = 1;
    int slot = 0;
    for (const int seed : playoffSeeds) playoffs.slots[slot++] = places[seed - 1];
    // Nobody will enter games if club 1 isn't seeded, so all three rounds are played at once.
    if (SlotIn(playoffs, rounds[0]) < 0) {
        while (playoffs.step < 4) FinishRound(season, chance);
    }
}

// Enters one game of club 1, which must still stand in the running round: its slot is used as an
// index without a check.
void AdvancePlayoffs(Season& season, Chance& chance, bool won) {
    Playoffs& playoffs = season.playoffs;
    const Round& round = rounds[playoffs.step - 1];
    const int slot = SlotIn(playoffs, round);
    const int winner = won ? slot : slot ^ 1;
    // The other series of the round wait until this one is decided.
    if (++playoffs.wins[winner] < round.needed) return;
    FinishRound(season, chance);
    // FinishRound has raised the step, so a winner below step 4 already stands in the next round.
    // Otherwise club 1 is out or has won the final, and the rest is played without it.
    if (won && playoffs.step < 4) return;
    playoffs.over = true;
    while (playoffs.step < 4) FinishRound(season, chance);
}

int PlayoffOpponent(const Season& season) {
    // Clubs that get on keep their earlier slots too, so the search starts at the final to find
    // the latest opponent.
    for (int n = 2; n >= 0; --n) {
        const int slot = SlotIn(season.playoffs, rounds[n]);
        if (slot >= 0) return season.playoffs.slots[slot ^ 1];
    }
    return 0;
}

Series SeriesOf(const Season& season) {
    const Playoffs& playoffs = season.playoffs;
    for (int n = 2; n >= 0; --n) {
        const int slot = SlotIn(playoffs, rounds[n]);
        if (slot >= 0) return {n + 1, playoffs.wins[slot], playoffs.wins[slot ^ 1], rounds[n].needed};
    }
    return {};
}

int ReachedRound(const Season& season, int number) {
    for (int n = 2; n >= 0; --n) {
        const int slot = SlotIn(season.playoffs, rounds[n], number);
        // Gives 1 to 3 for the round, and 4 for the club that has won the final.
        if (slot >= 0) return n + 1 + (n == 2 && season.playoffs.wins[slot] == rounds[n].needed);
    }
    return 0;
}

JsonBuilder PlayoffsOf(const Club& club, const Season& season) {
    const Playoffs& playoffs = season.playoffs;
    JsonBuilder reply;
    if (!playoffs.step) return reply;
    reply["league"] = season.league;
    reply["step"] = playoffs.step;
    reply["gameover"] = int(playoffs.over);
    reply["win"] = Rows(rounds, [](const Round& round) { return round.needed; });
    reply["list"] = Rows(std::span(playoffs.slots).first(8), [&](int number) {
        const Member member = MemberOf(club, season, number);
        JsonBuilder team;
        team["nick"] = member.nick;
        team["lv"] = member.level;
        team["emblem"] = member.emblem;
        team["number"] = number;
        return team;
    });
    static constexpr std::array<std::string_view, 3> names = {"match", "semi", "final"};
    for (size_t n = 0; n < rounds.size(); ++n) {
        const std::string name(names[n]);
        const Round& round = rounds[n];
        for (int slot = round.first; slot < round.first + round.count; ++slot) {
            const std::string place = name + std::to_string(slot - round.first + 1);
            // A club that lost in the first round without a single win is shown with -1, which
            // tells it from one whose series stands at 0 because it has just begun.
            const bool out = n == 0 && playoffs.wins[slot] == 0 && playoffs.wins[slot ^ 1] == round.needed;
            reply[place] = playoffs.slots[slot];
            reply[place + "_win"] = out ? -1 : playoffs.wins[slot];
        }
        const int slot = SlotIn(playoffs, round);
        // Positions count from 1 within their round, so slot 9 gives 2 and its opponent in slot 8
        // gives 1; 0 means that club 1 isn't in this round.
        reply[name + "_pos"] = slot < 0 ? 0 : slot - round.first + 1;
        reply[name + "_pos_opp"] = slot < 0 ? 0 : (slot ^ 1) - round.first + 1;
    }
    return reply;
}
