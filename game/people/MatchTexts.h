/// Texts that several screens round a match share.
#pragma once

#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"

class Player;
class PlayerThum;
class PlayInfo;
class StagePosetion;

namespace MatchTexts {

/// Reads the game's main table of texts.
template <class... Values>
std::string Main(const char* key, const Values&... values) {
    if constexpr (sizeof...(Values) == 0)
        return kuJsonTable::getLocalData("Main_Lang", key);
    else
        return kuJsonTable::getLocalFormatData("Main_Lang", key, values...);
}
/// Reads the table about players and line-ups.
inline std::string Team(const char* key) { return kuJsonTable::getLocalData("Team_Lang", key); }

/// Writes a score with its unit: "1 pt", "12 pts".
std::string Points(int points);
/// Says "Day 3 / 7", of the season.
std::string Day();
/// What is played, and where in it the club stands: league, group and day, or a stage.
struct Competition {
    std::string name;
    std::vector<std::string> place;
};
Competition ThisCompetition();
/// The same in one line.
std::string JoinedPlace(const Competition& competition);
/// Fills the head of a page; the trophy belongs to the league alone.
void ShowCompetition(const Competition& competition, const Ref<Image>& trophy, const Ref<Text>& name,
                     const Ref<Text>& place);
/// Says "Semi-final"; nothing before the first and after the last.
std::string PlayoffRound(int round);
/// What stands there instead of a playoff result: the club has missed the playoffs, or the season had none.
std::string WithoutPlayoffs(bool held);
/// How the playoffs ended for a club that lost in that round; 4 is the champion's.
std::string PlayoffEnd(int round);

/// What a club plays in attack and defence.
void ShowTactics(const PlayInfo& side, const Ref<Image>& attack, const Ref<Text>& attackName, const Ref<Image>& defence,
                 const Ref<Text>& defenceName);
/// Writes how many points the user's preparations have brought in this match, as far as he has heard of them; nothing
/// when there are none.
std::string Plan();
/// Writes "71 – 70". The figures stand like those of the scoreboard, which is turned round in Arabic.
std::string Score(int mine, int theirs);
/// His name, in the colour of his side.
std::string Coloured(const Player& player);
/// Whether he has never played a match, while his club has.
bool IsNew(const Player& player);
/// Names the rivals' best man.
std::string Rivals();
/// Why that man is the hero of the match: for its last basket, or for a stop.
std::string WonWith(const StagePosetion& end, const Player& hero);
/// Writes "+4", in red when that is bad for the user.
std::string DefenseBonus(const PlayInfo& side);

/// The parts of a page that show one club of the next match.
struct ClubBox {
    const Ref<Image>&box, &logo, &off, &def;
    const Ref<Text>&nick, &rank, &overall, &bonus, &offName, &defName;
    const std::vector<Ref<PlayerThum>>& cards;
};
/// Hides the rank where the league's table doesn't count.
void ShowClub(const ClubBox& club, PlayInfo& side, std::optional<int> rank);

/// What a win in the street brings; what it doesn't bring takes no room.
void ShowStreetRewards(const std::vector<Ref<Image>>& icons, const std::vector<Ref<Text>>& amounts);
/// The tickets for street games, and the time to the next one. False when there is none to wait for.
bool ShowStreetTickets(const Ref<Text>& count, const Ref<Object>& timerBox, const Ref<Text>& timer);

}  // namespace MatchTexts
