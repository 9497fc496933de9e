/*
 * Turns the state of a match, the league and the street games into the words and pictures that the
 * screens round a match show. The functions keep nothing between calls: they read Match(),
 * GameInfo::gameType and the records of VX::Data at that moment, so a screen has to call them
 * again when these change. Small texts feed the larger parts. ShowClub fills a whole club with the
 * help of ShowTactics and DefenseBonus, and ShowCompetition prints what ThisCompetition has
 * gathered, joined by JoinedPlace.
 */
#include "game/people/MatchTexts.h"

#include "engine/canvas/Screens.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/Tour.h"
#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/StagePosetion.h"
#include "game/people/PlayerThum.h"
#include "game/records/Competitions.h"
#include "game/records/PickupGame.h"
#include "game/records/PlayerList.h"
#include "game/records/Reward.h"

namespace Data = VX::Data;
using Data::RewardType;

std::string MatchTexts::Points(int points) {
    // Only exactly 1 takes the singular text; 0 and negative numbers read the plural one.
    return Format("{0:n0} {1}", points, Main(points == 1 ? "MINIGAME_POINT" : "MINIGAME_POINTS"));
}

std::string MatchTexts::Day() { return Main("INFOTEXT_BATTLE_00") + " " + OutOf(Data::League.days, 7); }

MatchTexts::Competition MatchTexts::ThisCompetition() {
    const auto& league = Data::League;
    const auto& street = Data::PickupGame;
    switch (GameInfo::gameType) {
        case GameType::Pickup:
            // A street game goes by the name of the rival club. The stage number goes to the text
            // for the hall as well as to that for the street.
            return {Nick(Match().other.nick),
                    {Main(street.IsInHall() ? "STAGE_DESC_TYPE_0002" : "PICKUP_GAME", street.stage)}};
        case GameType::Tournament:
            return {Main("DAILY_TOUR_001"), {Main("DAILY_TOUR_002", Data::LeagueTournament.stage)}};
        case GameType::ArenaGame:
            return {Main("PICKUP_GAME_05"), {Day()}};
        default:
            // All remaining game types end here, so a type without a case of its own is shown like
            // a day of the regular season. Only this branch gives three parts of a place.
            return {Main(GameInfo::gameType == GameType::Playoff ? "INFOTEXT_PO" : "GAME_TYPE_0003"),
                    {league.LeagueString(), Main("INFOTEXT_GROUP_0001", league.league_group), Day()}};
    }
}

std::string MatchTexts::PlayoffRound(int round) {
    switch (round) {
        case ::PlayoffRound::First:
            return Main("INFOTEXT_ROUND", 1);
        case ::PlayoffRound::Semifinal:
            return Main("INFOTEXT_SEMI");
        case ::PlayoffRound::Final:
            return Main("INFOTEXT_FINAL");
        default:
            return "";
    }
}

std::string MatchTexts::WithoutPlayoffs(bool held) {
    return held ? Main("INFOTEXT_MISSPO") : kuJsonTable::getLocalData("Rank_Lang", "RANK_SHORT_SEASON");
}

std::string MatchTexts::PlayoffEnd(int round) {
    constexpr const char* ends[] = {"INFOTEXT_ROUND_LOSE", "INFOTEXT_SEMI_LOSE", "INFOTEXT_FINAL_LOSE",
                                    "INFOTEXT_FINALWIN"};
    // The clamp keeps the index inside the table: round 3 reads ends[2], the lost final, while 0
    // reads the first entry and 5 the last.
    return Main(ends[std::clamp(round, 1, 4) - 1], 1);
}

void MatchTexts::ShowTactics(const PlayInfo& side, const Ref<Image>& attack, const Ref<Text>& attackName,
                             const Ref<Image>& defence, const Ref<Text>& defenceName) {
    const auto offense = TacticsOffense::Get(side.tacticsOffenseId);
    const auto defense = TacticsDefense::Get(side.tacticsDefenseId);
    attack->SetPicture(GameLook::OffenseTactics(side.tacticsOffenseId));
    defence->SetPicture(GameLook::DefenseTactics(side.tacticsDefenseId));
    // A side whose tactics aren't in the table gets an empty name, which also wipes that of the
    // club shown before.
    attackName->Set(offense ? offense->NAME() : "");
    defenceName->Set(defense ? defense->NAME() : "");
}

std::string MatchTexts::Plan() {
    const PlayInfo& me = Match().me;
    const std::vector<int>& order = Data::Deck.option;
    const std::vector<Ref<Player>> men = me.GetPlayers();
    // Looks for the starter in the slot that the order of play puts first; an empty order counts
    // as slot 0. Without such a man the whole plan stays empty.
    const auto first = std::ranges::find_if(men, [slot = order.empty() ? 0 : order.front()](const Ref<Player>& man) {
        return !man->bSubPlayer && man->index == slot;  // he may be on the bench now
    });
    if (first == men.end()) return "";
    // The order may have been changed during the match.
    const int ofFirst = std::min(me.optionPoints, (*first)->playerPoint);
    // The first man's share is the smaller of optionPoints and his own points: if the order
    // brought 6 but he has scored 4, it says 4. The flag at the end of a part is true while the
    // user hasn't been told of that preparation, and holds the part back.
    const std::tuple<std::string, int, bool> parts[] = {
        {ShortName((*first)->stat().NAME()), ofFirst, ToCome::playOrder},
        {Team("DES_TEAM_LAB_001"), me.setPlayPoints, ToCome::setPlays},
        {Team("INFOTEXT_TACTICS_001"), me.tacticsPoints, ToCome::tactics}};
    std::string line;
    // The separator depends on the line so far, not on the place in the table. Points of 4, 0 and
    // 6 give two parts with one dot between them.
    for (const auto& [name, points, unheard] : parts)
        if (points > 0 && !unheard)
            line += Format("{0}{1} <color=gain>{2}</color>", line.empty() ? "" : " · ", name, Signed(points));
    return line.empty() ? "" : Main("NOTICE_PLAN", line);
}

std::string MatchTexts::Score(int mine, int theirs) {
    // The places in the format are exchanged, not the arguments: Score(71, 70) writes "70 – 71"
    // where the canvas runs from right to left.
    return Format(Screens::RightToLeft() ? "{1} – {0}" : "{0} – {1}", mine, theirs);
}

std::string MatchTexts::Coloured(const Player& player) {
    return Format("<color={0}>{1}</color>", player.IsUser() ? "#00ff00ff" : "#FF6C64FF",
                  ShortName(player.stat().NAME()));
}

bool MatchTexts::IsNew(const Player& player) {
    const auto hasPlayed = [](const Ref<Player>& man) { return man->data->record.Game() > 0; };
    // While nobody on the side has played a match, nobody counts as new; otherwise the whole team
    // would be marked before its first game. Rivals are never marked.
    return player.IsUser() && player.data->record.Game() == 0 &&
           std::ranges::any_of(player.playInfo->GetPlayers(), hasPlayed);
}

std::string MatchTexts::Rivals() {
    const Player* star = Huddle::Star(Match().other);
    return star ? Main("RIVAL_STAR", ShortName(star->stat().NAME())) : "";
}

std::string MatchTexts::WonWith(const StagePosetion& end, const Player& hero) {
    // What decides is whether the hero's side had the ball in the last play.
    return Main(end.Attacks(hero) ? "NOTICE_WINNING_SHOT" : "NOTICE_SUCCESS_DEFENSE");
}

std::string MatchTexts::DefenseBonus(const PlayInfo& side) {
    // The colour is judged from the user's side, the sign from that of the club. A rival's bonus
    // of 4 gives a gain of -4, so "+4" is written in the colour of a loss. Zero counts as a gain.
    const int gain = side.IsUser() ? side.defenseBonus : -side.defenseBonus;
    return Format("<color={0}>{1}</color>", gain < 0 ? "loss" : "gain", Signed(side.defenseBonus));
}

void MatchTexts::ShowClub(const ClubBox& club, PlayInfo& side, std::optional<int> rank) {
    club.box->SetColour(GameLook::ClubShade(side.emblem, side.away));
    club.logo->SetPicture(GameLook::Emblem(side.emblem));
    club.nick->Set(Nick(side.nick));
    SetShown(club.rank, rank.has_value());
    // The text is written even when the rank is hidden, with 0 for a missing one.
    club.rank->Set(kuJsonTable::getLocalRankFormat(rank.value_or(0)));
    club.overall->Set(std::to_string(side.Overall));
    ShowTactics(side, club.off, club.offName, club.def, club.defName);
    club.bonus->Set(DefenseBonus(side));
    // Stops at the shorter of the two lists, so cards beyond the last man keep what they showed.
    // No slot of `players` before that may be empty.
    for (size_t slot = 0; slot < std::min(club.cards.size(), side.players.size()); slot++)
        club.cards[slot]->RenewalInit(*side.players[slot]);
}

void MatchTexts::ShowStreetRewards(const std::vector<Ref<Image>>& icons, const std::vector<Ref<Text>>& amounts) {
    const auto& street = Data::PickupGame;
    // The place in this list decides which icon shows which reward, so a page with three icons
    // shows the first three and leaves out the others.
    const std::pair<int, int> rewards[] = {{RewardType::SetplayCoin, street.rewardSetplayCoin},
                                           {RewardType::TacticsCoin, street.rewardTacticsCoin},
                                           {RewardType::Dollar, street.rewardDollar},
                                           {RewardType::BP, street.rewardBP},
                                           {RewardType::Exp, street.rewardExp}};
    for (size_t place = 0; place < std::min({icons.size(), amounts.size(), std::size(rewards)}); place++) {
        const auto& [type, amount] = rewards[place];
        icons[place]->SetPicture(GameLook::Reward(type));
        // A negative amount becomes 0 before the cast, as it would turn into a huge unsigned
        // number.
        amounts[place]->Set(GameInfo::NumberToUnitString(uint64_t(std::max(amount, 0)), 1));
        SetShown(Ref<Object>(icons[place]->object().Parent()), amount > 0);
    }
}

bool MatchTexts::ShowStreetTickets(const Ref<Text>& count, const Ref<Object>& timerBox, const Ref<Text>& timer) {
    const auto& ticket = Data::PickupGame.ticket;
    const int now = ticket.Get(), period = ticket.regenMin * 60;
    // A period of 0 counts as full, too; this also protects the remainder below from a division by
    // zero.
    const bool full = now >= ticket.max || period <= 0;
    count->Set(Format("{0}/{1}", now, ticket.max));
    SetShown(timerBox, !full);
    if (full) return false;
    // Whole periods that have passed are dropped: with 30 minutes a ticket and 2000 seconds gone,
    // 200 of 1800 count and 1600 are left, shown as 26:40. At an exact multiple the full period is
    // left, never 0. A negative elapsed time counts as none.
    const int left = period - std::max(int(ticket.time.Elapsed()), 0) % period, minutes = left / 60;
    timer->Set(minutes < 60 ? Format("{0:D2}:{1:D2}", minutes, left % 60)
                            : Format("{0}:{1:D2}:{2:D2}", minutes / 60, minutes % 60, left % 60));
    return true;
}

std::string MatchTexts::JoinedPlace(const Competition& competition) {
    std::string line;
    // An empty place gives an empty line, and a single part stands without a separator.
    for (const std::string& part : competition.place) line += (line.empty() ? "" : " · ") + part;
    return line;
}

void MatchTexts::ShowCompetition(const Competition& competition, const Ref<Image>& trophy, const Ref<Text>& name,
                                 const Ref<Text>& place) {
    const int type = GameInfo::gameType;
    trophy->SetPicture(GameLook::Trophy(Data::League.league));
    // The trophy follows the present game type and league, not the argument, so `competition`
    // should come from ThisCompetition for the same match.
    trophy->object().SetActive(type == GameType::Regular || type == GameType::Playoff);
    name->Set(competition.name);
    place->Set(JoinedPlace(competition));
}
