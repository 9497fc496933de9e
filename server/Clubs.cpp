/*
 * Makes up clubs from the player and tactic tables and weighs clubs against each other. LeagueClub
 * and RatedClub both equip a member first and then fill its team; one takes the grades from the
 * league's rule, the other works back from a wanted strength. A team is ten player IDs, the five
 * starters before the five of the bench, and all code that splits a team relies on this order.
 * Made-up members and users' clubs end in the same strength formula, so that their values can be
 * compared.
 */
#include "server/Clubs.h"

namespace {

template <class Suits>
int PickPlayer(Chance& chance, std::span<const int> taken, Suits suits) {
    std::vector<int> ids;
    for (const PlayerRow& player : data.players) {
        if (suits(player) && std::ranges::find(taken, player.ID) == taken.end()) ids.push_back(player.ID);
    }
    return chance.Pick(ids);
}

/// Ten players with these grades, the first five as starters.
void FillTeam(Chance& chance, Member& member, std::span<const int> grades) {
    for (size_t n = 0; n < member.team.size(); ++n) {
        // Only the slots before n count as taken, as the later ones are not filled yet. n % 5
        // gives the bench the starters' positions: slot 7 asks for lineupPositions[2]. If all ten
        // grades are equal, that grade needs four players each for positions 3 and 2, and two for
        // position 1.
        member.team[n] = PickPlayer(chance, std::span(member.team).first(n), [&](const PlayerRow& player) {
            return player.GRADE == grades[n] && player.POSTION == lineupPositions[n % 5];
        });
    }
}

/// An account of that league, a name and an emblem that may stand anywhere.
void Equip(Chance& chance, Member& member, int league) {
    const LeagueRow::Opponents& rule = data.League(league).opponents;
    const ClubName& name = chance.Pick(data.clubs);
    member.nick = name.nick;
    member.emblem = name.emblem;
    // A draw of 2 gives level 30 in league 1, but 0 in league 6, which max lifts to 1. The level
    // must be set before known runs, which offers only tactics unlocked by then.
    member.level = std::max(1, 36 - 6 * league + chance.Below(5) - 2);
    member.skill = rule.tactic;
    member.town = rule.town;
    const auto known = [&](const std::vector<TacticRow>& tactics, int TacticRow::*id) {
        std::vector<int> ids;
        for (const TacticRow& tactic : tactics) {
            if (tactic.UNLOCK_LV <= member.level) ids.push_back(tactic.*id);
        }
        return chance.Pick(ids);
    };
    member.tactic = known(data.offences, &TacticRow::ID);
    member.defence = known(data.defences, &TacticRow::KEY);
}

double Mean(std::span<const int> team) {
    double sum = 0;
    for (const int id : team) sum += RowOf(id).Mean();
    return sum / double(team.size());
}

/// Starters play nine tenths of a match; a buff of 60 thousandths is worth 0.9 points, a level of all set plays 0.14.
double Strength(double starters, double bench, int tacticLevel, double setPlays) {
    return .9 * starters + .1 * bench + data.tacticsLevels.at(tacticLevel - 1).buff * .015 + .14 * setPlays;
}

double MeanOf(const Club& club, const std::array<int, 5>& ids) {
    double sum = 0;
    for (const int id : ids) {
        const auto player = std::ranges::find(club.players, id, &Player::id);
        // A slot without a player adds nothing but still counts in the division by 5: four players
        // at 80 and one gap make 64.
        if (player == club.players.end()) continue;
        const double grown = std::accumulate(player->plus.begin(), player->plus.end(), 0) / 10.0;
        sum += (RowOf(id).Mean() + grown) * (player->condition == Player::Normal  ? 1
                                             : player->condition == Player::Tired ? .9
                                                                                  : .8);
    }
    return sum / 5;
}

}  // namespace

const PlayerRow& RowOf(int player) { return data.players.at(player - 1); }

Member LeagueClub(Chance& chance, int league, double place) {
    const LeagueRow::Opponents& rule = data.League(league).opponents;
    std::vector<int> grades;
    for (int grade = 1; grade <= 5; ++grade) grades.insert(grades.end(), rule.grades[grade - 1], grade);
    chance.Shuffle(grades);
    // The sort changes only the order of the five starters, not who starts: the highest grades
    // then go to the first positions.
    if (chance.Happens(.5)) std::sort(grades.begin(), grades.begin() + 5, std::greater());

    Member member;
    Equip(chance, member, league);
    member.plus = int(std::lround(rule.plus[0] + (rule.plus[1] - rule.plus[0]) * place));
    FillTeam(chance, member, grades);
    return member;
}

Member RatedClub(Chance& chance, double rating, int league) {
    Member member;
    Equip(chance, member, league);
    // The grade whose players come nearest leaves the least to add.
    std::array<double, 5> sums{}, counts{};
    for (const PlayerRow& player : data.players) {
        sums[player.GRADE - 1] += player.Mean();
        ++counts[player.GRADE - 1];
    }
    // sums counts grades from 0, so sums[grade] belongs to the next grade up. With means of 60, 68
    // and 75, a rating of 70 stops at grade 2. A grade without players gives 0 / 0, which compares
    // as false and ends the climb.
    int grade = 1;
    while (grade < 5 && sums[grade] / counts[grade] <= rating) ++grade;
    const std::vector<int> grades(10, grade);
    FillTeam(chance, member, grades);
    // The weights .9 and .1 add up to 1, so one point of plus raises the strength by one point and
    // the gap can be used directly: 70 wanted and 67.3 reached give 3.
    member.plus = int(std::lround(rating - Strength(member)));
    return member;
}

Club MadeUpClub(const ClubName& name, Moment now) {
    Club club;
    club.nick = name.nick;
    club.emblem = name.emblem;
    // The name is the seed, so that one name brings the same age, league and team at each call
    // while the server runs. An extra draw in between would change all that follow it.
    Chance chance{std::hash<std::string>()(name.nick)};
    const int age = 30 + chance.Below(600);
    club.created = now + -age * Moment::day;
    club.season.league = 1 + chance.Below(6);
    const Member member = LeagueClub(chance, club.season.league, .5);
    club.level = member.level;
    std::ranges::copy(std::span(member.team).first(5), club.lineup.main.begin());
    std::ranges::copy(std::span(member.team).last(5), club.lineup.sub.begin());
    club.played = age * 6;
    club.won = int(club.played * (.4 + .25 * chance.Share()));
    club.earned = int64_t(club.played) * data.League(club.season.league).win.money;
    return club;
}

double Strength(const Member& member) {
    return Strength(Mean(std::span(member.team).first(5)) + member.plus,
                    Mean(std::span(member.team).last(5)) + member.plus, member.skill, std::min(member.skill, 10));
}

double StartersMean(const Club& club) { return MeanOf(club, club.lineup.main); }

double Strength(const Club& club) {
    double setPlays = 0;
    // Five plays in use at level 4 add up to 4, the level of a whole set; plays not in use count
    // as 0.
    for (const SetPlay& play : club.setplays) setPlays += play.used ? play.level / 5.0 : 0;
    return Strength(StartersMean(club), MeanOf(club, club.lineup.sub), club.tactics.at(club.lineup.offence - 1),
                    setPlays);
}

bool Wins(Chance& chance, double strength, double other) {
    return chance.Happens(1 / (1 + std::exp(-.3 * (strength - other))));
}

double UsualPoints(int league) { return 88 - 5.5 * league; }

std::pair<int, int> Score(Chance& chance, int league) {
    // With .5 from both draws, league 1 gives int(82.5 + 4 + 3) = 89 for the winner and a lead of
    // 5. The 1 in the lead rules out a draw before the floor of 20 applies.
    const int winner = int(UsualPoints(league) + 4 + 6 * chance.Spread());
    const int lead = 1 + int(std::abs(8 * chance.Spread()));
    return {winner, std::max(20, winner - lead)};
}

Member Portrait(const Club& club) {
    Member member;
    member.nick = club.nick;
    member.emblem = club.emblem;
    member.level = club.level;
    std::ranges::copy(club.lineup.main, member.team.begin());
    std::ranges::copy(club.lineup.sub, member.team.begin() + 5);
    return member;
}

int Overall(const Member& member) { return int(std::lround(Mean(std::span(member.team).first(5)) + member.plus)); }

JsonBuilder OpponentOf(const Member& member) {
    JsonBuilder info;
    info["nick"] = member.nick;
    info["emblem"] = member.emblem;
    info["level"] = member.level;
    info["tactic_off"] = member.tactic;
    info["tactic_off_lv"] = member.skill;
    info["tactic_def"] = member.defence;
    info["main"] = Joined(std::span(member.team).first(5));
    info["sub"] = Joined(std::span(member.team).last(5));
    info["option"] = "0,1,2,3,4";
    info["stat_plus"] = member.plus;
    std::vector<JsonBuilder> plays;
    for (const SetPlays::Play& play : data.setplays.plays) {
        if (play.unlockLv <= member.level) plays.push_back(Row(play.id, std::min(member.skill, play.levelMax)));
    }
    // Keeps the last five unlocked plays in table order. The check is needed because end() - 5 is
    // invalid in a shorter list.
    if (plays.size() > 5) plays.erase(plays.begin(), plays.end() - 5);
    info["setplay"] = plays;
    info["build"] = std::vector{Row(1, member.town)};
    return info;
}
