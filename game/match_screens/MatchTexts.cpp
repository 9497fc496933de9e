/*
 * Turns the records of a match into the words and pictures of cards and headers, and moves such
 * elements into view. ThisCompetition picks a name and a list of places by the current game type;
 * JoinedPlace makes one line of that list, and ShowCompetition puts both at the head of a page.
 * The records are only read here, so the texts are as current as the last call.
 */
#include "game/match_screens/MatchTexts.h"

#include "engine/canvas/Screens.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/records/Competitions.h"
#include "game/records/PickupGame.h"

namespace Data = VX::Data;

std::string MatchTexts::Nick(std::string nick) {
    constexpr const char* joiner = "\u2060";  // unseen, and no mark begins with it
    // The joiner goes right behind each "<", so "<b>" no longer reads as a tag but looks the same.
    // The search resumes at the joiner, past the bracket just handled, so it ends even for "<<".
    for (size_t at = 0; (at = nick.find('<', at)) != std::string::npos;) nick.insert(++at, joiner);
    return nick;
}

std::string MatchTexts::ShortName(const std::string& name) {
    // Only the part up to the first separator goes: "Juan Carlos Diaz" gives "Carlos Diaz". A
    // space is tried before the dots, and a name without a separator stays whole.
    for (const std::string_view between : {" ", "・", "·"})  // Japanese and Chinese put a dot into foreign names
        if (const size_t at = name.find(between); at != std::string::npos) return name.substr(at + between.size());
    return name;
}

std::string MatchTexts::Signed(int number) { return Format(number < 0 ? "{0}" : "+{0}", number); }

std::string MatchTexts::Counted(int count, int most) {
    // std::clamp needs an upper bound that isn't below the lower one, hence the inner max. 8 of 6
    // gives "6/6".
    return Format("{0}/{1}", std::clamp(count, 0, std::max(most, 0)), most);
}

std::string MatchTexts::OutOf(int number, int all) {
    const std::string text = Format("{0} / {1}", number, all);
    return kuJsonTable::getLocalCode() == "AR" ? ArabicText(text) : text;
}

MatchTexts::Competition MatchTexts::ThisCompetition() {
    const auto& league = Data::League;
    const std::string day = OutOf(league.days, 7);
    const auto& street = Data::PickupGame;
    switch (GameInfo::gameType) {
        case GameType::Pickup:
            return {Nick(Find<IngameInfo>()->other.nick),
                    {Main(street.IsInHall() ? "STAGE_DESC_TYPE_0002" : "PICKUP_GAME", street.stage)}};
        case GameType::Tournament:
            return {Main("DAILY_TOUR_001"), {Main("DAILY_TOUR_002", Data::LeagueTournament.stage)}};
        case GameType::ArenaGame:
            return {Main("PICKUP_GAME_05"), {Main("INFOTEXT_BATTLE_00") + " " + day}};
        // The season and the playoffs share their places and differ only in name.
        default:
            return {Main(GameInfo::gameType == GameType::Playoff ? "INFOTEXT_PO" : "GAME_TYPE_0003"),
                    {Main("INFOTEXT_LEAGUE_0001", league.league), Main("INFOTEXT_GROUP_0001", league.league_group),
                     Main("INFOTEXT_BATTLE_00") + " " + day}};
    }
}

std::string MatchTexts::PlayoffRound() {
    switch (Data::League.po_round) {
        case 1:
            return Main("INFOTEXT_ROUND", 1);
        case 2:
            return Main("INFOTEXT_SEMI");
        case 3:
            return Main("INFOTEXT_FINAL");
        default:
            return "";
    }
}

void MatchTexts::ShowTactics(const PlayInfo& side, const Ref<Image>& attack, const Ref<Text>& attackName,
                             const Ref<Image>& defence, const Ref<Text>& defenceName) {
    // An id without a record leaves its name empty instead of keeping the previous club's.
    const auto offense = TacticsOffense::Get(side.tacticsOffenseId);
    const auto defense = TacticsDefense::Get(side.tacticsDefenseId);
    attack->SetPicture(GameLook::OffenseTactics(side.tacticsOffenseId));
    defence->SetPicture(GameLook::DefenseTactics(side.tacticsDefenseId));
    attackName->Set(offense ? offense->NAME() : "");
    defenceName->Set(defense ? defense->NAME() : "");
}

std::string MatchTexts::DefenseBonus(const PlayInfo& side) {
    // Zero counts as a gain and shows as "+0".
    return Format("<color={0}>{1}</color>", side.defenseBonus < 0 ? "loss" : "gain", Signed(side.defenseBonus));
}

std::string MatchTexts::JoinedPlace(const Competition& competition) {
    std::string line;
    for (const std::string& part : competition.place) line += (line.empty() ? "" : " · ") + part;
    return line;
}

void MatchTexts::ShowCompetition(const Competition& competition, const Ref<Image>& trophy, const Ref<Text>& name,
                                 const Ref<Text>& place) {
    const int type = GameInfo::gameType;
    trophy->SetPicture(GameLook::Trophy(Data::League.league));
    trophy->object().SetActive(type == GameType::Regular || type == GameType::Playoff);
    name->Set(competition.name);
    place->Set(JoinedPlace(competition));
}

void ShowTabs(bool on) {
    if (auto* hub = Find<MainUIManager>()) SetShown(hub->MainBottomButton, on);
}

void SlideIn(Object& thing, float side, float wait) {
    // Where text runs from right to left, the sides swap: -1 then starts 1500 to the right.
    const glm::vec3 aside(Screens::RightToLeft() ? -side * 1500 : side * 1500, 0, 0);
    Tween::KillOf(&thing);
    // Starting from the resting place, not the current one, lets a repeated call end in the right
    // spot, even if it interrupts an earlier slide.
    thing.SetPosition(thing.RestingPlace() + aside);
    Sequence().Wait(wait).Then(MoveBy(&thing, -aside, 0.5f).With(Ease::Soft)).Real().Owner(&thing);
}
