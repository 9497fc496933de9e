/*
 * Keeps one side's running state in a match: its skills, its strength and the best men by box
 * score. Called men wait in skillPlayers; GetSkillPosetion takes one play at a time from the man
 * in front and marks him in skillPlayer and bSkillActivate until it is called again. The charge
 * itself lives in each man's Condition, where the fill methods raise it little by little between
 * possessions. Clear has to come before a match, since the plans, queue and counters otherwise
 * carry over from the last one.
 */
#include "game/court_player/PlayInfo.h"

#include "game/core/Chance.h"
#include "game/core/GameSound.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"

namespace {

/// The first of the men for whom `value` is largest.
template <class Value>
Player* Best(const std::vector<Ref<Player>>& players, Value value) {
    // max_element keeps the first of equal men, so the order of the list settles ties.
    const auto best = std::ranges::max_element(players, {}, [&](const auto& p) { return value(p->instantRecord()); });
    return best == players.end() ? nullptr : best->Get();
}

}  // namespace

std::vector<Ref<Player>> PlayInfo::GetPlayers() const {
    std::vector<Ref<Player>> all = players;
    all.insert(all.end(), subPlayers.begin(), subPlayers.end());
    return all;
}

void PlayInfo::Clear() {
    // The bench is wiped too, as GetPlayers holds both groups. The line-up, the tactics and
    // bAutoSkill are left as they are.
    for (const Ref<Player>& player : GetPlayers()) player->instantRecord().Clear();
    point = 0;
    luck = 0;
    pointPerQuater = {};
    posetion = {};
    posetionOT.clear();
    posetionTemp.clear();
    posetionSetPlay.clear();
    posetionSetPlayQuater.clear();
    posetionFreeThrowQuater.clear();
    posetionFreeThreeThrowQuater.clear();
    curSetPlayIndex = 0;
    owed = {};
    skillPlayers.clear();
    skillPlayer = nullptr;
    bSkillActivate = bSuccessDefense = false;
    leader = awaited = nullptr;
    isAdvised = leadsOff = false;
    led = {};
    guards = 0;
    shots = {};
    calledSkills = calledPoints = setPlayPoints = tacticsPoints = optionPoints = 0;
}

void PlayInfo::CalculateOvr() {
    int sum = 0;
    for (const Ref<Player>& player : players) sum += player->stat().Overall();
    // The division drops the remainder: a sum of 412 over five men gives 82. An empty side gets 0
    // instead of a division by zero.
    Overall = players.empty() ? 0 : sum / int(players.size());
}

// ---- Skills

const Posetion* PlayInfo::GetSkillPosetion() {
    // A substitute can wait here although the plays of his skill have all been played.
    while (!skillPlayers.empty() && skillPlayers.front()->condition.skillPosetions.empty())
        skillPlayers.erase(skillPlayers.begin());
    // The last skill ends here: if nobody waits, no man is marked and HasCalledSkill becomes
    // false.
    skillPlayer = nullptr;
    bSkillActivate = !skillPlayers.empty();
    if (!bSkillActivate) return nullptr;

    skillPlayer = skillPlayers.front();
    std::vector<const Posetion*>& waiting = skillPlayer->condition.skillPosetions;
    const Posetion* play = waiting.front();
    waiting.erase(waiting.begin());
    // A man with more plays stays in front, so the next call goes on with him before anybody
    // else's turn.
    if (waiting.empty()) skillPlayers.erase(skillPlayers.begin());
    if (IsUser()) skillPlayer->condition.SkillFxOn();  // a substitute who waited behind another one has no flames yet
    UpdateSkillArrow();                                // from now on nobody else can be called instead
    if (IsUser() && !Player::InClutchTime()) GameSound::Play("gun-howitzer1");
    return play;
}

void PlayInfo::UpdateSkillArrow() {
    for (const Ref<Player>& player : players) MatchView::Get().UpdateCard(*player);
}

bool PlayInfo::CanCall() const {
    return std::ranges::any_of(players, [](const auto& man) { return man->condition.IsSkillReady(); });
}

bool PlayInfo::MayGetReady() const {
    constexpr int most = 2;
    return std::ranges::count_if(players, [](const auto& man) { return man->condition.SkillRatio() >= 1; }) < most;
}

void PlayInfo::FillNextSkill(bool plays) {
    if (!MayGetReady()) return;
    constexpr int step = 6;  // the same for all, so that a quick skill is ready sooner than a slow one
    std::vector<Ref<Player>> charging = players;
    // Men without a skill and men already full can't be filled; if nobody is left, nothing
    // happens.
    std::erase_if(charging,
                  [](const Ref<Player>& man) { return man->stat().S_SKILL <= 0 || man->condition.SkillRatio() >= 1; });
    if (charging.empty()) return;
    const auto part = [](const Ref<Player>& man) { return man->condition.SkillRatio(); };
    const Ref<Player> furthest = *std::ranges::max_element(charging, {}, part);
    // While nobody is half ready it may be anybody, or the men would get ready in the same order in each match.
    const Ref<Player> next = part(furthest) < 0.5f ? RandomPick(charging) : furthest;
    const int needed = next->stat().S_SKILL_COOL;
    int& charged = next->condition.skillCoolTime;
    // A bar below half is first lifted to half. With 20 needed, 4 becomes 16 and 14 becomes 20;
    // the cap below turns that 20 into 18, so that the possession's own 1 doesn't make him ready
    // yet.
    charged = std::max(charged, needed / 2) + step;
    if (next->IsOffense() == plays) charged = std::min(charged, needed - 2);  // each possession adds 1 by itself
    MatchView::Get().UpdateCard(*next);
}

void PlayInfo::FillForLastShot(int left) {
    constexpr int begins = 8;
    constexpr float quickest = 0.4f;  // of a bar; more at once would look like a gift
    // Outside the last 8 possessions, and once none are left, nothing is charged.
    if (left < 1 || left > begins) return;
    const auto part = [](const Ref<Player>& man) { return man->condition.SkillRatio(); };
    for (const int point : {2, 3}) {
        std::vector<Ref<Player>> charging = players;
        std::erase_if(charging, [&](const auto& man) { return man->condition.SkillPoint() != point; });
        // Full men are taken out so that the next fullest is charged, and their number tells
        // whether this kind of skill is ready already.
        const bool hasOne = std::erase_if(charging, [&](const auto& man) { return part(man) >= 1; }) > 0;
        if (hasOne && left == 1) continue;  // until the last possession that man may still be called
        if (charging.empty()) continue;
        const Ref<Player> next = *std::ranges::max_element(charging, {}, part);
        // The rest is spread over the possessions left. From 0.4 with 3 left the bar goes to 0.6,
        // 0.8 and 1; from 0.4 with only 1 left the limit stops it at 0.8.
        next->condition.ChargeSkill(part(next) + std::min((1 - part(next)) / float(left), quickest));
    }
}

std::vector<float> PlayInfo::Charges() const {
    std::vector<float> charges;
    for (const Ref<Player>& man : players) charges.push_back(man->condition.SkillRatio());
    return charges;
}

void PlayInfo::SetCharges(const std::vector<float>& charges) {
    // Charges go by slot, so the line-up must be the one that Charges read, and the list must not
    // be longer than it.
    for (size_t n = 0; n < charges.size(); n++) players[n]->condition.ChargeSkill(charges[n]);
    if (HasCalledSkill()) return;
    // The -1 puts men without a skill behind everybody else, and the check below passes over them
    // if there is no other. If the fullest man is already full, nobody is charged further.
    const auto part = [](const Ref<Player>& man) { return man->stat().S_SKILL > 0 ? man->condition.SkillRatio() : -1; };
    const auto next = std::ranges::max_element(players, {}, part);
    if (next != players.end() && part(*next) >= 0 && part(*next) < 1) (*next)->condition.ChargeSkill();
}

bool PlayInfo::IsFresh() const {
    const auto isRested = [](const Ref<Player>& man) {
        // bSubPlayer belongs to the man and not to his slot, so a starter on the bench is still
        // tested here, while substitutes only count on the court, through IsTired.
        return man->bSubPlayer || man->condition.StaminaRatio() >= 0.5f;
    };
    return std::ranges::all_of(GetPlayers(), isRested) &&
           std::ranges::none_of(players, [](const Ref<Player>& man) { return man->condition.IsTired(); });
}

void PlayInfo::Recharge(float part) {
    for (const Ref<Player>& player : GetPlayers()) {
        Condition& man = player->condition;
        // Must be read before InitStamina changes it. Strength below zero counts as none, so it
        // doesn't eat into what is given back.
        const int before = std::max(man.stamina, 0);
        man.burnoutCount = 0;
        man.InitStamina();
        man.ClearBurnout();
        // What InitStamina has set is the upper limit. With a maximum of 100, a man at 30 who gets
        // a part of 0.25 ends at 55 if that limit allows it. Rounding up gives at least one point
        // for a part above zero.
        man.stamina = std::min(man.stamina, before + int(std::ceil(part * float(man.staminaMax))));
        man.UpdateStamina();
        man.Glow();
    }
}

// ---- The best of the match

Player* PlayInfo::GetBestScorer() const {
    return Best(GetPlayers(), [](const PlayerInstantRecord& r) { return r.PTS; });
}
Player* PlayInfo::GetBest3Point() const {
    // Pairs compare their first value first: most threes made wins, and the percentage only
    // settles ties, so 5 of 8 beats 5 of 11.
    return Best(GetPlayers(), [](const PlayerInstantRecord& r) { return std::pair(r.TPM, Percent(r.TPM, r.TPA)); });
}
Player* PlayInfo::GetBestDef() const {
    return Best(GetPlayers(), [](const PlayerInstantRecord& r) { return r.DEF; });
}
Player* PlayInfo::GetBestSub() const {
    // Only those on the bench now are compared, so a substitute who is on the court is left out.
    return Best(subPlayers, [](const PlayerInstantRecord& r) { return r.PTS; });
}
