/*
 * Keeps a man's strength and the charge of his skill through a match. Begin sets both up; then
 * each possession takes its cost, charges the skill and may call it by itself. CheckSubstitution
 * decides whether he goes, and Leave swaps him with the man in the same slot on the bench and
 * hands over the charge. A called skill is recorded both in his own list of waiting plays and in
 * his team's PlayInfo, so the two have to change together.
 */
#include "game/court_player/Condition.h"

#include "engine/core/Log.h"
#include "game/core/Chance.h"
#include "game/core/GameInfo.h"
#include "game/core/GameProperty.h"
#include "game/core/GameSound.h"
#include "game/core/ObjectManager.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/CourtPlay.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/court_player/PlayInfo.h"
#include "game/court_player/Posetion.h"
#include "game/records/Built.h"
#include "game/records/League.h"
#include "game/records/Ranking.h"

namespace {

// Cuts off the fraction: 0.05 of 50 is 2.
int Part(int value, float part) { return int(float(value) * part); }

constexpr glm::vec3 ABOVE_LAYER(0, 0.5f, 0);

// May be called again and again: while `effect` is held, no second one is taken from the pool. The
// layer comes as a pointer to a member, so that it is read only once the body is known to exist.
void ShowEffect(Ref<Object>& effect, const char* name, const Player& player, Ref<Object> Character_Base::*layer,
                float height) {
    ObjectManager* pools = Find<ObjectManager>();
    if (effect || !pools || !player.character) return;
    effect = pools->ActivateObjectLocalPos(name, ABOVE_LAYER, 0, (player.character.Get()->*layer).Get());
    if (effect) effect->SetScale({1, height, 1});
}

// The name must be the one with which the effect was taken. The handle is cleared even when there
// is no pool to return it to.
void HideEffect(Ref<Object>& effect, const char* name) {
    ObjectManager* pools = Find<ObjectManager>();
    if (effect && pools) pools->PushObject(name, effect.Get());
    effect = nullptr;
}

constexpr const char *sweatEffect = "FX_Sweat_Ingame", *fireEffect = "FX_FireOn", *flashEffect = "FX_Fire_01";

int SubStamina() {
    const GameProperty* property = GameInfo::Property();
    return property ? property->staminaOfSubPlayer : 3;
}

}  // namespace

void Condition::Begin() {
    const GameProperty* property = GameInfo::Property();
    // The test switches count only in a development build of the properties, so each of them is
    // combined with this.
    bool tests = property && property->IsDev();
    skillCoolTime = tests && property->testSkillImmediately ? player.stat().S_SKILL_COOL : 0;
    skillPosetions.clear();
    bSkippedFirstPosetionStamina = false;
    InitStamina();
    // Both test switches for stamina must come after InitStamina, which would overwrite them.
    if (tests && property->testBurnoutImmediately) stamina = 0;
    // This also changes the STAMINA in his stats, so a later InitStamina starts from 3 too.
    if (tests && property->testSubstitutionImmediately) stamina = staminaMax = player.stat().STAMINA = 3;
}

// ---------------------------------------------------------------- Stamina

/// Includes what the club's buildings add.
int Condition::TableStamina() const {
    int buff = player.IsUser() ? VX::Data::Built.staminaBuff : VX::Data::League.oppInfo->staminaBuff;
    // A negative bonus is ignored.
    return player.stat().STAMINA + std::max(buff, 0);
}

int Condition::BetterStarters() const {
    // Men with the same overall rating are ordered by index, the lower one first: of two men with
    // 80, index 1 beats index 3, since -1 is greater than -3. Without this, equals would both
    // count as the best.
    const auto rating = [](const Player& man) { return std::pair(man.stat().Overall(), -man.index); };
    const auto isBetter = [&](const Ref<Player>& man) { return !man->bSubPlayer && rating(*man) > rating(player); };
    const PlayInfo& team = *player.playInfo;
    // The bench is counted too, because a starter may be resting there. Substitutes are left out
    // wherever they are.
    return int(std::ranges::count_if(team.players, isBetter) + std::ranges::count_if(team.subPlayers, isBetter));
}

bool Condition::IsBest() const { return !player.bSubPlayer && BetterStarters() == 0; }

/// The better a starter is, the longer he lasts: the men tire one after the other, and the best man last.
float Condition::Endurance() const {
    constexpr float most = 0.9f, less = 0.13f;  // of what the table says; less for each man who is better
    // The best starter gets 0.9 of his stamina, the second 0.783, and one with four better men
    // 0.432.
    return player.bSubPlayer ? 1 : most * (1 - less * float(BetterStarters()));
}

// The order matters, since each step works on the last one's result, except that the playoff bonus
// is taken from the bare stat. With STAMINA 100 and 10 from buildings, the best starter has 110,
// then 115 in the playoffs at rank 1 to 4, then 126 with the boost, and 113 after Endurance.
void Condition::InitStamina() {
    staminaMax = TableStamina();
    if (PlayInfo* team = player.playInfo) {
        const VX::Data::Ranking& ranking = VX::Data::LeagueRanking.ranking;
        int rank = player.IsUser() ? ranking.myRank : ranking.GetRankWithNick(team->nick);
        if (GameInfo::gameType == GameType::Playoff && rank >= 1 && rank <= 4) {
            staminaMax += Part(player.stat().STAMINA, 0.05f);
            team->bPlayoffStaminaBonus = true;
        }
        if (team->bStaminaBoost) staminaMax += Part(staminaMax, 0.1f);
        staminaMax = Part(staminaMax, Endurance());
    }
    stamina = staminaMax;
    keptOn = 0;
}

// A substitute's strength is measured against the common setting, not against his own staminaMax.
int Condition::FullStamina() const { return player.bSubPlayer ? SubStamina() : staminaMax; }

float Condition::PartOfFull(int strength) const {
    // Stamina can fall below 0, which counts as 0 here. A full strength of 0 also gives 0 instead
    // of a division by zero.
    return FullStamina() > 0 ? std::clamp(float(strength) / float(FullStamina()), 0.f, 1.f) : 0;
}

void Condition::UpdateStamina() {
    MatchView::Get().UpdateCard(player);
    // Both sides have their cards updated, but only the user's men sweat.
    if (!player.IsUser()) return;
    if (IsTired())
        ShowEffect(fxStaminaLow, sweatEffect, player, &Character_Base::fxLayer_Stamina, 1.3f);
    else
        HideEffect(fxStaminaLow, sweatEffect);
}

int Condition::Cost(bool attacks) const {
    // With the default strength of 3, a substitute can pay for three possessions, whatever the
    // tactics cost.
    if (player.bSubPlayer) return 1;
    if (attacks) {
        auto tactics = TacticsOffense::Get(player.playInfo->tacticsOffenseId);
        // Tactics that aren't found cost nothing.
        return tactics ? tactics->STEMINA_USE : 0;
    }
    auto tactics = TacticsDefense::Get(player.playInfo->tacticsDefenseId);
    return tactics ? tactics->STEMINA_USE : 0;
}

void Condition::OnNextPosetion() {
    played++;
    // exchange returns the old value, so the first possession only sets the flag and the later
    // ones pay.
    if (std::exchange(bSkippedFirstPosetionStamina, true)) {
        int cost = Cost(player.IsOffense());
        stamina -= cost;
        if (player.IsUser() && !Player::InClutchTime()) MatchView::Get().ShowStaminaUse(player, cost);
    }
    UpdateStamina();

    PlayInfo& team = *player.playInfo;
    // The skill doesn't charge while his team's special play is running, nor while a play of his
    // own already waits.
    if (player.stat().S_SKILL <= 0 || team.bSkillActivate || !skillPosetions.empty()) return;
    // The last step to full needs the team's consent. With S_SKILL_COOL 5 he goes from 3 to 4
    // freely, but from 4 to 5 only if MayGetReady allows it.
    if (skillCoolTime + 1 < player.stat().S_SKILL_COOL || team.MayGetReady()) skillCoolTime++;
    if (fxSkill && team.skillPlayers.empty() && team.skillPlayer != &player) SkillFxOff();
    MatchView::Get().UpdateCard(player);
    if (!team.bAutoSkill || !IsSkillReady()) return;
    CallSkill();  // in time for the last play, too: it isn't chosen yet
    // Must follow CallSkill, because Queue sets this to false.
    bAutoCalled = true;
}

float Condition::ShotCost() const {
    constexpr float usual = 0.2f, leads = 0.15f;
    return player.playInfo->leader == &player ? leads : usual;
}

int Condition::LeftAfter(float part) const {
    constexpr float kept = 0.25f;
    // The cost is rounded up, so even a small part takes at least one point.
    const int left = stamina - int(std::ceil(part * float(FullStamina())));
    const bool stays = IsBest() || player.playInfo->leader == &player;
    // With a full strength of 50, the best man at 25 who spends 0.4 would fall to 5, but keeps 12.
    // At 8 he is already below that and loses nothing. Other men can fall below 0.
    return stays ? std::max(left, std::min(stamina, Part(FullStamina(), kept))) : left;
}

void Condition::Spend(float part) {
    stamina = LeftAfter(part);
    UpdateStamina();
}

void Condition::CheckSubstitution(bool atOnce) {
    const PlayInfo& team = *player.playInfo;
    const size_t slot = size_t(player.index);
    // A man whose index has no partner on the bench can't be replaced.
    if (slot >= team.subPlayers.size() || team.awaited == &player) return;  // his card has promised a shot
    const Player& entering = *team.subPlayers[slot];
    constexpr int mostRest = 2, soonest = 2, timeToCall = 4;  // men; possessions
    const auto isSub = [](const Ref<Player>& man) { return man->bSubPlayer; };
    // The limit concerns only starters who want to go; a substitute who leaves makes room himself.
    const bool mayRest = player.bSubPlayer || std::ranges::count_if(team.players, isSub) < mostRest;
    const bool chosen = !skillPosetions.empty() || team.leader == &player;
    // After a boost, a rested starter needn't wait any longer. But nobody goes and comes in one breath.
    const Condition& his = entering.condition;
    // Compares what the starter would come back with to the same share of strength that the
    // substitute has left. With a maximum of 60, a substitute who has played 2 of 3 possessions
    // and has 1 point left compares 40 with 20, so the starter returns. One whose stamina is used
    // up doesn't return on this ground.
    const bool isRested = his.stamina > 0 && float(Regained(his)) >= StaminaRatio() * float(his.staminaMax);
    // With a substitute strength of 3, the best man is wanted back after 2 possessions.
    const bool isMissed = his.IsBest() && 2 * played >= SubStamina();
    const bool comesBack = player.bSubPlayer && (atOnce || isRested || isMissed) && !chosen && played >= soonest;
    // Either the starter comes back, or this man is exhausted and may rest; otherwise nothing
    // changes.
    if (!comesBack && (stamina > 0 || !mayRest)) return;
    const bool canBeCalled = player.IsUser() && !team.bAutoSkill && !Player::InClutchTime() && SkillRatio() >= 1;
    // keptOn counts only when he is exhausted or due to go but can still be called. He stays for
    // four such checks and leaves at the fifth.
    if (!canBeCalled || atOnce || keptOn++ >= timeToCall) Leave();
}

int Condition::Regained(const Condition& starter) const {
    // `this` is the substitute: the longer he has played, the more the starter has back. After 1
    // of 3 possessions, a starter with a maximum of 60 has 20, or what he had left if that is
    // more.
    const float rested = std::min(float(played) / float(SubStamina()), 1.f);
    return std::max(starter.stamina, Part(starter.staminaMax, rested));
}

void Condition::Leave() {
    PlayInfo& team = *player.playInfo;
    const size_t slot = size_t(player.index);
    Player& entering = *team.subPlayers[slot];
    // Partners share one slot number, so both indices stay right after the swap. `entering` refers
    // to the man, not to the slot, and still means the same one.
    std::swap(team.players[slot], team.subPlayers[slot]);
    entering.object().SetActive(true);  // the next play hides the man who leaves; it may have to wait

    // His waiting plays stay with him on the bench, but the team must forget him. When he comes
    // back, the block below enters him in the team's list again.
    if (!skillPosetions.empty()) {
        std::erase(team.skillPlayers, Ref<Player>(&player));
        if (team.skillPlayer == &player) team.skillPlayer = nullptr;
        SkillFxOff();
    }
    Condition& fresh = entering.condition;
    if (!fresh.skillPosetions.empty()) {
        if (team.skillPlayers.empty() && entering.IsUser()) fresh.SkillFxOn();
        team.skillPlayers.push_back(&entering);
    }

    // The fresh man takes over how far the skill is charged: the next skill mustn't come late because somebody is
    // tired.
    fresh.ChargeSkill(SkillRatio());
    // Nobody is replaced by a more tired man.
    fresh.stamina =
        entering.bSubPlayer ? SubStamina() : std::max(Regained(fresh), Part(fresh.staminaMax, StaminaRatio()));
    // The counts start anew for the man who comes on. Those of the man who leaves are reset when
    // he next comes on.
    fresh.played = fresh.keptOn = 0;
    if (player.IsUser() && !Player::InClutchTime()) {
        fresh.UpdateStamina();
        MatchView::Get().ShowChangeSubPlayers(player, entering);
    }
}

void Condition::CatchBreath() {
    stamina = std::max(stamina, staminaMax / 2);
    UpdateStamina();
}

void Condition::Rest() {
    constexpr float part = 0.65f;
    // Strength below 0 counts as 0 before the gain. With a maximum of 100, a man at -5 gets 65 and
    // one at 50 gets 100.
    stamina = std::min(std::max(stamina, 0) + Part(staminaMax, part), staminaMax);
    UpdateStamina();
}

void Condition::ClearBurnout() {
    // The count isn't lowered here. Until it has reached 0, only the card is refreshed.
    if (burnoutCount == 0) {
        bBurnout = false;
        stamina = staminaMax;
    }
    MatchView::Get().UpdateCard(player);
}

void Condition::Glow() {
    if (auto* pools = Find<ObjectManager>()) pools->ActivateObjectLocalPos("FX_Heal", ABOVE_LAYER, 2, &player.object());
}

// ---------------------------------------------------------------- Skill

float Condition::SkillRatio() const {
    const int needed = player.stat().S_SKILL_COOL;
    // A skill without a charging time stays at 0 and so is never ready.
    return needed > 0 ? std::min(float(skillCoolTime) / float(needed), 1.f) : 0;
}

// Since a part is stored and not a count, men with different charging times can take over from
// each other: 0.6 becomes 6 of 10, or 2 of 4 after rounding down.
void Condition::ChargeSkill(float part) { skillCoolTime = int(part * float(player.stat().S_SKILL_COOL)); }

int Condition::SkillPoint() const { return PosetionList::Get().SkillPoint(player.stat().S_SKILL); }

bool Condition::IsSkillReady() const { return SkillRatio() >= 1 && !player.playInfo->HasCalledSkill(); }

bool Condition::IsAvailableSkill() const { return IsSkillReady() && !CourtPlay::Get().IsTooLate(); }

void Condition::UseSkill() {
    if (!IsAvailableSkill()) return;
    CallSkill();
    CourtPlay::Get().OnCalled();
}

void Condition::CallSkill() {
    const auto* plays = SkillPlays();
    if (!plays) return;
    // Each play is there twice, with the same name: the second one is turned over.
    const auto isFresh = [this](const Posetion& play) {
        // lastSkills starts with null pointers, which match no play.
        return std::ranges::none_of(lastSkills, [&](const Posetion* last) { return last && last->name == play.name; });
    };
    // Fast breaks are left out when the defence is already back.
    const bool isBack = CourtPlay::Get().IsDefenceBack(player);
    std::vector<const Posetion*> others;
    for (const Posetion& play : *plays)
        if (isFresh(play) && !(isBack && play.IsBreak())) others.push_back(&play);
    // If every play was used lately or doesn't fit, the first one is taken, so a call is always
    // followed by a play.
    Queue(others.empty() ? plays->front() : *RandomPick(others));
}

void Condition::UseSkillImmediately() {
    skillPosetions.clear();
    if (const auto* plays = SkillPlays()) Queue(plays->front());
}

const std::vector<Posetion>* Condition::SkillPlays() const {
    const auto& plays = PosetionList::Get().skillPosetionList;
    // Skills count from 1. For 0 the subtraction wraps round to a huge number, which the size
    // check then refuses.
    const size_t skill = size_t(player.stat().S_SKILL) - 1;
    if (skill < plays.size() && !plays[skill].empty()) return &plays[skill];
    Log::Error("there is no play for skill ", player.stat().S_SKILL);
    return nullptr;
}

void Condition::Queue(const Posetion& play) {
    skillCoolTime = 0;
    // Covers two attacks and two defences: with costs of 3 and 2 he has at least 10. Strength
    // above that is kept.
    stamina = std::max(stamina, 2 * (Cost(true) + Cost(false)));  // he stays until his play is over
    // Only a pointer is stored, so the play book mustn't move or drop its plays while one waits or
    // is remembered.
    skillPosetions.push_back(&play);
    // Moves the oldest entry to the end, where the new play replaces it.
    std::ranges::rotate(lastSkills, lastSkills.begin() + 1);
    lastSkills.back() = &play;
    bAutoCalled = false;
    player.playInfo->skillPlayers.push_back(&player);
    player.playInfo->calledSkills++;
    if (player.IsUser()) {
        SkillFxOn();
        if (!Player::InClutchTime()) GameSound::Play("gun-handgun-foley");
    }
    player.playInfo->UpdateSkillArrow();
}

// Undoes the entries that Queue made in the team's records and gives him the full charge back, so
// that he can be called at once.
void Condition::TakeCallBack() {
    PlayInfo& team = *player.playInfo;
    skillPosetions.clear();
    std::erase(team.skillPlayers, Ref<Player>(&player));
    team.calledSkills--;
    ChargeSkill();
    SkillFxOff();
    team.UpdateSkillArrow();
}

void Condition::SkillFxOn() {
    const CourtPlay& play = CourtPlay::Get();
    // His card says that his skill comes next, but the flames wait until his present shot has come down: it may miss.
    const bool flies = play.shotPlayer == &player && play.outcome == CourtPlay::Outcome::InAir;
    if (Player::InClutchTime() || flies) return;
    // While his side still plays another attack, only his card says that his skill comes next: a miss would look like
    // his.
    if (player.playInfo->skillPlayer == &player || !player.IsOffense())
        ShowEffect(fxSkill, fireEffect, player, &Character_Base::fxLayer, 2.1f);
    MatchView::Get().SkillFx(player, true);
}

void Condition::SkillFxOff() {
    // The flames go by their own handle, so this does no harm when they were never lit.
    HideEffect(fxSkill, fireEffect);
    MatchView::Get().SkillFx(player, false);
}

void Condition::EffectsOff() {
    SkillFxOff();
    HideEffect(fxStaminaLow, sweatEffect);
}

void Condition::SkillFxDone() {
    SkillFxOff();
    // While this flag was set, OnNextPosetion charged nobody on his team; from now on it does
    // again.
    player.playInfo->bSkillActivate = false;
    player.playInfo->UpdateSkillArrow();
}

void Condition::SkillFxFire() {
    if (Player::InClutchTime()) return;
    ObjectManager* pools = Find<ObjectManager>();
    if (!pools || !player.character) return;
    // No handle is kept, unlike for the flames and the sweat, so HideEffect never has to return
    // this one.
    Object* flash = pools->ActivateObjectLocalPos(flashEffect, ABOVE_LAYER, 1, player.character->fxLayer.Get());
    if (flash) flash->SetScale(1.15f);
}
