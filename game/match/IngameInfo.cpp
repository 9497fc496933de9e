#include "game/match/IngameInfo.h"

#include "engine/core/Tween.h"
#include "game/core/Chance.h"
#include "game/core/GameLook.h"
#include "game/core/GameProperty.h"
#include "game/core/LocalTime.h"
#include "game/core/Tour.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/PosetionManager.h"
#include "game/records/Account.h"
#include "game/records/Competitions.h"
#include "game/records/Dual.h"
#include "game/records/MatchTables.h"
#include "game/records/PickupGame.h"
#include "game/records/PlayerList.h"

using VX::Data::Deck;
using VX::Data::League;
using VX::Data::PlayerCondition;

namespace {

constexpr size_t slots = 5;
constexpr int tutorialStarter = 154;  // while this man plays for the club, its first opponent is weak

}  // namespace

// ---- Before a match

void IngameInfo::InitData() {
    const std::string regularEnd = Preferences::Text("RegularEndTime");
    const LocalTime end(regularEnd);
    if (end.state == LocalTime::Known && !end.Passed()) return;
    Preferences::Set("RegularEndTime", League.timeEnd.Text());
    BeginDay();
}

std::shared_ptr<VX::Data::LeagueOpponentInfo> IngameInfo::OpponentIn(int gameType) {
    switch (gameType) {
        case GameType::Pickup:
            return VX::Data::PickupGame.oppInfo;
        case GameType::Tournament:
            return VX::Data::LeagueTournament.oppInfo;
        case GameType::ArenaGame:
            return VX::Data::Dual.oppInfo;
        default:
            return League.oppInfoRegular;
    }
}

void IngameInfo::InitOpponent() {
    League.oppInfo = OpponentIn(GameInfo::gameType);
    InitPlayers();
}

void IngameInfo::InitPlayers() {
    me.nick = VX::Data::Account.nick;
    me.emblem = VX::Data::Account.emblem;
    if (GameInfo::IsPlaying()) return Redress();  // a man who joins or leaves the club now does so for the next match
    me.bPlayoffStaminaBonus = other.bPlayoffStaminaBonus = false;
    if (League.oppInfo) other.emblem = League.oppInfo->emblem;
    ChooseDress();
    SetUp(me, Deck.main, Deck.sub);
    InitOtherTeam();
}

void IngameInfo::Redress() {
    ChooseDress();
    for (const PlayInfo* side : {&me, &other})
        for (const Ref<Player>& player : side->GetPlayers())
            if (player->character) player->Dress(side->emblem, side->away, GameInfo::gameType);
    Manager().SeatClubs();
}

/// The guests wear their other dress when both would look alike, and the user's club does so, too, where that isn't
/// enough, as for yellow against orange. Nor do two clubs have one crest: the opponent was drawn before the user
/// changed his own crest, and each town of the street has a crest of its own.
void IngameInfo::ChooseDress() {
    if (other.emblem == me.emblem) other.emblem = other.emblem % emblems + 1;
    me.team_color = TeamUniform::ColorType(me.emblem);
    other.team_color = TeamUniform::ColorType(other.emblem);
    const bool same = me.team_color == other.team_color;
    for (const bool mine : {false, true})
        for (const bool theirs : {same, true}) {
            me.away = mine;
            other.away = theirs;
            if (GameLook::AreUnlike(GameLook::ClubColour(me.emblem, mine), GameLook::ClubColour(other.emblem, theirs)))
                return;
        }
    me.away = false;
}

void IngameInfo::InitOtherTeam() {
    const auto opponent = League.oppInfo;
    if (!opponent || opponent->main.empty()) return;
    other.nick = opponent->nick;
    opponent->UpdateBuff();
    SetUp(other, opponent->main, opponent->sub);
}

void IngameInfo::SetUp(PlayInfo& side, const std::vector<int>& main, const std::vector<int>& sub) {
    const auto place = [&](bool bench, size_t slot, int id) {
        std::vector<Ref<Player>>& list = bench ? side.subPlayers : side.players;
        if (slot == list.size()) {
            Player* player = Object::Create("Player", &object())->Add<Player>();
            player->index = int(slot);
            player->bSubPlayer = bench;
            list.push_back(player);
        }
        list[slot]->object().SetActive(false);  // the first play puts the man on the court
        InitPlayer(side, *list[slot], id);
    };
    StartersBack(side);
    for (size_t slot = 0; slot < std::min(main.size(), slots); slot++) place(false, slot, main[slot]);
    for (size_t slot = 0; slot < std::min(sub.size(), slots); slot++) place(true, slot, sub[slot]);
    for (; side.subPlayers.size() > sub.size(); side.subPlayers.pop_back()) side.subPlayers.back()->object().Destroy();
    side.CalculateOvr();
    // How long a starter lasts depends on his teammates, who are known only now.
    for (const Ref<Player>& player : side.players) player->condition.Begin();
}

void IngameInfo::InitPlayer(PlayInfo& side, Player& player, int id) {
    player.Init(&side, id);
    if (&side == &me) return;

    // The rivals have the ratings of their cards; the training in their club comes on top.
    player.data->InitStats(League.oppInfo->stats[size_t(player.index) + (player.bSubPlayer ? slots : 0)]);
    if (Tour::bFirstMatch && std::ranges::count(Deck.main, tutorialStarter))
        player.data->condition = PlayerCondition::Tutorial_Weak;
    player.stat().InitStats();
}

void IngameInfo::StartersBack(PlayInfo& side) {
    for (size_t slot = 0; slot < side.players.size(); slot++)
        if (side.players[slot]->bSubPlayer) std::swap(side.players[slot], side.subPlayers[slot]);
}

void IngameInfo::InitTactics() {
    const auto& opponent = GameInfo::gameType == GameType::Pickup ? VX::Data::PickupGame.oppInfo : League.oppInfo;
    other.tacticsOffenseId = opponent->tactic_off;
    other.tacticsDefenseId = opponent->tactic_def;
    UpdateUserTactics();
}

void IngameInfo::UpdateUserTactics() {
    me.tacticsOffenseId = TacticsOffense::tacticsOffenseId;
    me.tacticsDefenseId = TacticsDefense::tacticsDefenseId;
    CalculateDefenseBonus();
}

void IngameInfo::CalculateDefenseBonus() {
    const auto mine = TacticsDefense::Get(me.tacticsDefenseId), theirs = TacticsDefense::Get(other.tacticsDefenseId);
    if (!mine || !theirs) return;
    me.defenseBonus = mine->Bonus(other.tacticsOffenseId);
    other.defenseBonus = theirs->Bonus(me.tacticsOffenseId);
}

// ---- During it

void IngameInfo::InitInfo() {
    quater = 1;
    posetion = 0;
    me.Clear();
    other.Clear();
    isWin = false;
    lastCall = 0;
    ahead = {};
}

int IngameInfo::MaxQuater() {
    const GameProperty* property = GameInfo::Property();
    return property ? property->MaxQuater() : GameProperty::maxQuater;
}

int IngameInfo::PlannedIn(int quater) const {
    const size_t n = size_t(quater) - 1;
    return n < me.posetion.size() ? int(me.posetion[n].size() + other.posetion[n].size()) : 0;
}

int IngameInfo::PlaysLeft() {
    constexpr int many = 99;
    return quater < MaxQuater() ? many : totalPosetion - posetion;
}

bool IngameInfo::ShowsOnlyEnds() {
    return GameInfo::gameType == GameType::Pickup || GameInfo::gameType == GameType::ArenaGame;
}

void IngameInfo::NoteLead(const Player& scorer, int point, bool picked) {
    if (Lead() <= 0)
        ahead = {};
    else if (scorer.IsUser() && Lead() <= point)
        ahead = {me.players.at(size_t(scorer.index)), me.point, other.point, quater, picked};
}

void IngameInfo::OnQuaterBegin() {
    CalculateDefenseBonus();
    if (Manager().bClutchTime) return;
    After(0.5f, [] { MatchView::Get().ShowQuaterStart(); });
}

bool IngameInfo::IsFirst() { return Tour::bFirstMatch && GameInfo::gameType == GameType::Regular; }

float IngameInfo::TheirAnswer() const {
    constexpr float forEachSkill = 0.12f;  // that the user calls in a quarter
    return IsFirst() ? 0 : forEachSkill * float(me.calledSkills) / float(quater);
}

static bool IsFull(const Ref<Player>& man) { return man->condition.SkillRatio() >= 1; }

bool IngameInfo::WillOthersCall() const {
    const int clear = PlaysLeft() > 1 ? 3 : 0;
    const bool isOpen = IsFirst() ? Lead() > clear : !IsLastMinute();
    const bool isDue = lastCall < quater && other.calledSkills <= me.calledSkills;
    const bool canAnswer = me.bAutoSkill ? me.HasCalledSkill() : me.CanCall();
    return isOpen && isDue && canAnswer && Huddle::Awaited() == 0;
}

void IngameInfo::ChargeSkills(bool theyAttack) {
    constexpr int soon = 2, saved = 4, quick = 3;  // possessions; steps
    const int left = totalPosetion - posetion;
    // A card gets ready when the rivals begin an attack: it can answer their skill. A match begins with something to
    // do.
    int mine = quater == 1 && posetion <= soon ? quick : theyAttack || IsFirst();
    if (IsFirst()) {
        // The tour charges the first card itself. From then on, a user who calls every man can do so in every third
        // attack: called shots never miss, and more of them would leave him little to choose.
        if (Lead() > 1 || me.HasCalledSkill() || std::ranges::count_if(me.players, IsFull) > 1) mine = 0;
    } else if (IsThriller()) {
        // One card is soon ready, and then no other: the user plays it at once or saves it for the last shot.
        mine = left >= saved ? quick : 0;
    }
    for (int n = 0; n < mine; n++) me.FillNextSkill(IsFirst());
    // With a sure shot in each attack, the user wouldn't need the last one.
    const bool runsAway = Lead() > 3 && left > 1;
    if (IsFirst() && quater >= MaxQuater() && !runsAway) me.FillForLastShot(left);
    // The rivals have a skill ready in time for their answer.
    for (int n = 0; n < quick && std::ranges::none_of(other.players, IsFull); n++) other.FillNextSkill();
}

void IngameInfo::OnNextPosetion() {
    const bool theyAttack = Manager().IsPlayerTurn();  // in the next possession
    ChargeSkills(theyAttack);
    for (const Ref<Player>& player : me.players) player->condition.OnNextPosetion();
    other.bAutoSkill = theyAttack && WillOthersCall();
    for (const Ref<Player>& player : other.players) player->condition.OnNextPosetion();
    if (other.HasCalledSkill()) lastCall = quater;
}
