// Whether a possession scores: settled when it is set up, before anybody moves.

#include <ranges>

#include "engine/core/Loop.h"
#include "game/core/Chance.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/records/League.h"

using Rating = PlayerStat::Rating;

void StagePosetion::CheckCondition() {
    shotPlayer->playInfo->bSuccessDefense = false;
    luck = promised = 0;
    if (manager.IsFoul()) return;
    if (isSetPlay)
        CheckSetPlay();
    else
        bSuccessPoint = asked ? DrawAsked() : CheckCondition1() && CheckCondition2() && CheckCondition3();
    if (IngameInfo::IsFirst()) KeepClose();
    guarded = !isSkill && !manager.HasFoul() && Huddle::IsStopped(*shotPlayer, point);
    if (guarded) {
        bSuccessPoint = false;
        luck = 0;
    }
    // The shooter may have been called when he was fouled, and now he throws.
    if (!shotPlayer->condition.skillPosetions.empty()) MakeSure();
}

float StagePosetion::KeptClose(float odds) const {
    // For each point: a basket is more fun than a miss. In the last minute the side that is behind hardly ever misses.
    const float lifts = IngameInfo::EndsSoon() ? 0.5f : 0.2f;
    constexpr float holds = 0.08f;
    // When the user's side is one point behind, its last shot can win the match. In the last minute both should be
    // level, so that a basket in the rivals' last attack still leaves it that shot. The last shot itself is helped only
    // when two points wouldn't be enough.
    const float best = IngameInfo::IsLast() ? -2 : IngameInfo::EndsSoon() ? 0 : -1;
    const float lead = float(Match().Lead()), ahead = manager.IsPlayerTurn() ? lead - best : best - lead;
    return ahead > 0 ? odds * std::max(1 - holds * ahead, 0.f) : glm::mix(odds, 1.f, std::min(-lifts * ahead, 1.f));
}

bool StagePosetion::IsTheirLast() const { return !manager.IsPlayerTurn() && IngameInfo::PlaysLeft() == 1; }

bool StagePosetion::LeavesLastShot() const {
    constexpr int reachable = 2;
    const int lead = Match().Lead();
    return IsTheirLast() && lead >= 0 && point - lead <= reachable;
}

void StagePosetion::KeepClose() {
    luck = 0;  // in the first match it is the lead that evens out
    if (isSkill || asked || manager.IsFreeThrow() || manager.HasFoul()) return;
    bSuccessPoint = IsTheirLast() ? LeavesLastShot() : kuUtil::RandomResult_0_1(KeptClose(float(bSuccessPoint)));
}

void StagePosetion::OnCalled() { manager.PlayCalled(); }

void StagePosetion::MakeSure() {
    if (manager.IsFoul() || outcome != Outcome::Open) return;
    bSuccessPoint = true;
    promised = 1;
    luck = 0;
}

void StagePosetion::BeSkill() {
    PlayInfo& me = *shotPlayer->playInfo;
    me.GetSkillPosetion();  // the called skill has had its turn
    isSkill = true;
    MatchView::Get().PlayerSkillProduction(*shotPlayer);
    MakeSure();
}

void StagePosetion::Ask(Player& man) {
    asked = &man;
    if (isSkill) return;
    ForgetDraw();
    CheckCondition();
}

void StagePosetion::ForgetDraw() {
    while (changes.size() > settled) changes.back()(), changes.pop_back();
    for (PlayInfo* team : teams) team->bSuccessDefense = team->bSuccessTactics = false;
    stopper = nullptr;
}

void StagePosetion::TakeBack() {
    for (const auto& change : std::views::reverse(changes)) change();
    if (const auto setPlay = SetPlay()) setPlay->bSuccess = false;
    for (const PlayInfo* team : teams)  // a man who has just been replaced still walks off
        std::ranges::copy_if(team->subPlayers, std::back_inserter(leaving),
                             [](const Ref<Player>& man) { return man->object().Active(); });
}

std::shared_ptr<VX::Data::SetPlayInfo> StagePosetion::SetPlay() const {
    if (!isSetPlay) return nullptr;
    return VX::Data::Find(VX::Data::SetPlay.list, &VX::Data::SetPlayInfo::id, shotPlayer->playInfo->curSetPlayIndex);
}

/// Luck evens out within a match, so that a side that is better and has chosen well mostly wins. A single basket
/// changes the next odds by a few percent only: too little to be seen.
static float Evened(float odds, const PlayInfo& side) {
    constexpr float evens = 0.02f;  // for each point
    return odds - evens * side.luck;
}

/// Each side plays its set plays as well as it has learnt them.
float StagePosetion::SetPlayOdds(const PlayInfo& side) {
    using VX::Data::Find, VX::Data::SetPlayInfo;
    const auto play = Find(VX::Data::SetPlay.list, &SetPlayInfo::id, side.curSetPlayIndex);
    if (!play) return 0;
    SetPlayInfo learnt = *play;
    if (!side.IsUser()) {
        const auto theirs = Find(VX::Data::League.oppInfo->setplay, &SetPlayInfo::id, play->id);
        if (theirs) learnt.level = theirs->level;
    }
    return float(VX::Data::SetPlay.GetRate(learnt, side.tacticsOffenseId)) * 0.01f;
}

void StagePosetion::CheckSetPlay() {
    const auto play = SetPlay();
    if (!play) return;
    promised = Told(Evened(SetPlayOdds(*shotPlayer->playInfo), *shotPlayer->playInfo));
    bSuccessPoint = Draw(promised);
    if (!manager.IsPlayerTurn()) return;
    play->bSuccess = bSuccessPoint;
    if (!manager.bClutchTime) MatchView::Get().PlayerSetPlayProduction(*shotPlayer, *play);
}

bool StagePosetion::CheckCondition1() {
    using enum PosetionCondition1;
    const int athletic = shotPlayer->stat().match[Rating::Stat_Physical];
    switch (condition1) {
        case ThreePoint:
        case MidRangeShot:
        case PaintZoneShot:
        case FreeThrow:
            return DrawShot();
        case Athletic80:
            return athletic >= 80;
        case Athletic90:
            return athletic >= 90;
        case Dribble_VS_Defense:
            return Duel(Rating::Stat_Dribble, defender1);
        case Athletic_VS_Defense:
            return Duel(Rating::Stat_Physical, defender1);
        case Success100:
            return true;
        case None:
            break;
    }
    return false;
}

bool StagePosetion::CheckCondition2() {
    constexpr int ratings[] = {0,
                               Rating::Stat_3Point,
                               Rating::Stat_Techniq,
                               Rating::Stat_MiddelShot,
                               Rating::Stat_Physical,
                               Rating::Stat_PaintZoneShot,
                               Rating::Stat_Power,
                               Rating::Stat_BQ};
    using enum PosetionCondition2;
    if (condition2 == None) return true;
    const int sense = shotPlayer->stat().match[Rating::Stat_BQ];
    const bool won = condition2 == BQ80   ? sense >= 80
                     : condition2 == BQ70 ? sense >= 70
                                          : Duel(ratings[size_t(condition2)], defender2);
    return won || Falls(0.5f);  // a good defender makes it hard, not impossible
}

bool StagePosetion::CheckCondition3() { return condition3 != PosetionCondition3::FreeThrow || DrawShot(); }

/// The better the shooter is than the man who has his place on the other side, the more of his shots fall.
float StagePosetion::Edge(const Player& shooter) const {
    constexpr float forEachPoint = 0.015f;
    if (manager.IsFreeThrow()) return 0;
    const Player* defender = GetDefender(shooter.index + 1);
    return defender ? forEachPoint * float(shooter.stat().Overall() - defender->stat().Overall()) : 0;
}

/// What a card tells follows from what the user sees: the kind of shot, how good the man is at it for such a rival, how
/// fresh he is, whether he leads, is hot or is watched, and the tactics. Neither the score nor luck changes it.
float StagePosetion::OddsWhenAsked(const Player& man, int points) const {
    constexpr float two = 0.59f, three = 0.42f, forEachPoint = 0.05f, worst = -0.35f, best = 0.12f, leads = 0.05f;
    constexpr float least = 0.25f, most = 0.75f;  // nobody would tap a card that says less
    const bool isThree = points == 3;
    const float tactics = ByTactics(*man.playInfo, isThree ? PointType::ThreePoint : PointType::PaintZone);
    const int rating = man.stat().match[isThree ? Rating::Stat_3Point : Rating::Stat_PaintZoneShot];
    const float better = std::clamp(forEachPoint * float(rating - Match().other.Overall), worst, best);
    const float form = Huddle::Form(man) + (man.playInfo->leader == &man ? leads : 0);
    return std::clamp((isThree ? three : two) + better + tactics + form + Freshness(man), least, most);
}

float StagePosetion::Freshness(const Player& man) {
    constexpr float tired = 0.22f, fresh = 0.08f, opens = 0.08f;
    const bool begins = IngameInfo::IsFirst() && IngameInfo::quater == 1 && IngameInfo::posetion <= 6;
    return glm::mix(-tired, fresh, man.condition.StaminaRatio()) + (begins ? opens : 0);
}

float StagePosetion::Told(float odds) {
    constexpr float step = 0.05f, least = 0.05f, most = 0.95f;
    return odds <= 0 ? 0 : odds >= 1 ? 1 : std::clamp(step * std::round(odds / step), least, most);
}

float StagePosetion::Chance(const Player& man, int points) const { return Told(OddsWhenAsked(man, points)); }

bool StagePosetion::DrawAsked() {
    Condition& man = shotPlayer->condition;
    const Offers::Offer& offer = manager.offers.Get(*shotPlayer);
    promised = offer.points == point ? offer.odds : Chance(*shotPlayer, point);  // his card may offer a skill instead
    changes.push_back([who = shotPlayer, before = man.stamina] {
        who->condition.stamina = before;
        who->condition.UpdateStamina();
    });
    man.Spend(man.ShotCost());
    return Draw(promised);
}

float StagePosetion::OwnOdds(const Player& shooter) const {
    const float answer = shooter.IsUser() || manager.IsFreeThrow() ? 0 : Match().TheirAnswer();
    return shooter.stat().ShotRate(pointType) + Edge(shooter) + Huddle::Bonus(shooter) + answer;
}

/// What the side's offence adds to such shots.
static float ByOffence(const PlayInfo& side, int pointType) {
    const auto tactic =
        side.IsUser() ? TacticsOffense::Get(side.tacticsOffenseId) : VX::Data::League.oppInfo->tacticsOffense;
    return tactic ? tactic->GetBuffValueIf(pointType) : 0;
}

float StagePosetion::ByTactics(const PlayInfo& side, int pointType) {
    constexpr float forEachPoint = 0.004f;
    const PlayInfo& others = side.IsUser() ? Match().other : Match().me;
    return IngameInfo::IsFirst() ? 0 : ByOffence(side, pointType) - forEachPoint * float(others.defenseBonus);
}

/// Decides by the kind of shot that the play says, and by what the side's offence adds to such shots.
bool StagePosetion::DrawShot() {
    const Player& shooter = *shotPlayer;
    const float own = OwnOdds(shooter);
    const float all = own + ByOffence(*shooter.playInfo, pointType);
    if (!Falls(all)) return false;
    if (kuUtil::RandomResult_0_1(1 - own / all)) shooter.playInfo->bSuccessTactics = true;
    return true;
}

bool StagePosetion::Falls(float odds) { return Draw(Evened(odds, *shotPlayer->playInfo)); }

bool StagePosetion::Draw(float odds) {
    const bool falls = kuUtil::RandomResult_0_1(odds);
    luck += (float(falls) - odds) * float(Worth());
    return falls;
}

bool StagePosetion::Duel(int rating, int number) {
    Player* defender = GetDefender(number);
    if (!defender) return true;
    PlayInfo& side = *defender->playInfo;
    const int skill = shotPlayer->stat().match[size_t(rating)], defence = defender->stat().match[Rating::Stat_Defense];
    if (skill >= defence + side.defenseBonus) {
        if (skill < defence) shotPlayer->playInfo->bSuccessTactics = true;
        return true;
    }
    defender->instantRecord().DEF++;
    changes.push_back([man = Ref(defender)] { man->instantRecord().DEF--; });
    stopper = defender;
    side.bSuccessDefense = true;
    side.bSuccessTactics = skill >= defence;
    return false;
}

// ---- Mismatches. Positions count from the centre, who is 1, to the guards.

void StagePosetion::CheckCondition4() {
    Player* defender = GetDefender(defender3);
    if (condition4 == PosetionCondition4::None || !defender) return;
    if (shotPlayer->stat().POSTION >= defender->stat().POSTION) return;
    MatchView::Get().ShowMissMatch(*defender, false);
    CutDefense(*defender, 0.98f);
}

void StagePosetion::CheckCondition5() {
    using enum PosetionCondition5;
    Player* defender = GetDefender(defender4);
    if (condition5 == None || !defender) return;
    const int shooterPosition = shotPlayer->stat().POSTION, position = defender->stat().POSTION;
    if (condition5 == Defense98) {
        if (shooterPosition >= position) CutDefense(*defender, 0.98f);
    } else if (shooterPosition > position) {
        MatchView::Get().ShowMissMatch(*defender, true);
        CutDefense(*defender, condition5 == MissMatchA_Def97 ? 0.97f : 0.98f);
    }
}

/// Cuts the defender's rating for the rest of the match. Further cuts start from his original rating.
void StagePosetion::CutDefense(Player& defender, float part) {
    int& defence = defender.stat().match[Rating::Stat_Defense];
    changes.push_back([man = Ref(&defender), defence] { man->stat().match[Rating::Stat_Defense] = defence; });
    const int before = originalDefenseStats.try_emplace(&defender, defence).first->second;
    defence = int(float(before) * part);
}
