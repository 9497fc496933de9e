#include "game/match_screens/PageStrength.h"

#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/core/Stored.h"
#include "game/court_player/Player.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/GameResultStat.h"
#include "game/records/League.h"
#include "game/records/Tactics.h"
#include "game/team/TeamPage.h"

namespace {

enum Advice { LevelUp, Draft, Train, Outsmart };

/// The preferences have this key from the club's founding until the page was shown three times.
constexpr const char* key = "bPAGESTRENGTH";

std::string Compared(const std::string& name, int mine, int theirs) {
    return Format("{0} {1} : {2}", name, mine, theirs);
}

/// The kind of shot that cost the most points against a rival who made a higher share of them; empty when the rival
/// didn't.
std::string WorstShots(const IngameInfo& match) {
    using Record = PlayerInstantRecord;
    const struct {
        const char* name;
        int Record::*made, Record::*taken;
        int points;
    } kinds[] = {{"RECORD_NAME_004", &Record::FGM, &Record::FGA, 2},
                 {"RECORD_NAME_007", &Record::TPM, &Record::TPA, 3},
                 {"RECORD_NAME_012", &Record::FTM, &Record::FTA, 1}};
    const Record me = Sums(match.me), other = Sums(match.other);
    std::string worst;
    int most = 0;
    for (const auto& kind : kinds) {
        const int taken = me.*kind.taken;
        const int mine = Percent(me.*kind.made, taken);
        const int theirs = Percent(other.*kind.made, other.*kind.taken);
        const int lost = (theirs - mine) * taken * kind.points;
        if (lost <= most) continue;
        most = lost;
        worst = Compared(kuJsonTable::getLocalData("Skill_Lang", kind.name), mine, theirs);
    }
    return worst;
}

/// Names a defence that will hold the next rival better than the one chosen; empty when the user has none.
std::string BetterDefense() {
    const int offense = VX::Data::League.oppInfo->tactic_off;
    const auto chosen = TacticsDefense::Get(TacticsDefense::tacticsDefenseId);
    std::string better;
    int most = chosen ? chosen->Bonus(offense) : 0;
    for (const auto& defense : TacticsDefense::list) {
        const int bonus = defense->Bonus(offense);
        if (defense->IsLocked() || bonus <= most) continue;
        most = bonus;
        better = defense->NAME() + " " + Signed(bonus);
    }
    return better;
}

bool HasOtherDefense() {
    return std::ranges::any_of(TacticsDefense::list, [](const auto& defense) {
        return !defense->IsLocked() && defense->KEY != TacticsDefense::tacticsDefenseId;
    });
}

}  // namespace

bool PageStrength::CallPageStrenght(std::function<void()> left) {
    if (!Preferences::Has(key)) return false;
    static Stored<bool> defeats[] = {Stored("bFirstDefeat", true), Stored("bSecondDefeat", true),
                                     Stored("bThirdDefeat", true)};
    const auto next = std::ranges::find_if(defeats, [](bool unused) { return unused; });
    if (next == std::end(defeats)) {
        Preferences::Delete(key);
        return false;
    }
    const IngameInfo& match = *Find<IngameInfo>();
    if (match.me.point > match.other.point) return false;
    *next = false;
    bCallStrength = true;
    callback = std::move(left);
    Open();
    MarkBest();
    return true;
}

void PageStrength::MarkBest() {
    const IngameInfo& match = *Find<IngameInfo>();
    constexpr int few = 5;     // of about thirteen
    constexpr int basket = 3;  // one more skill would have won it; neither levels nor training were missing
    const bool close = match.other.point - match.me.point <= basket;
    SetShown(skillTip, close || match.me.calledSkills < few);
    SetShown(rows[Outsmart], HasOtherDefense());
    SetShown(rows[Train], Known::Has(Known::Town));
    std::pair<Advice, std::string> best{Outsmart, BetterDefense()};
    if (best.second.empty() && !close && match.me.Overall < match.other.Overall)
        best = {LevelUp,
                Compared(kuJsonTable::getLocalData("Common_Lang", "OVERALL"), match.me.Overall, match.other.Overall)};
    if (best.second.empty() && !close) best = {Train, WorstShots(match)};
    for (size_t row = 0; row < rows.size(); row++) {
        const bool fits = row == best.first && !best.second.empty();
        rows[row]->SetLook(fits ? "chosen" : "glass");
        SetShown(reasons[row], fits);
        reasons[row]->Set(fits ? best.second : "");
    }
}

/// Opening another tab closes this page, and the page that the user leaves goes on to the next match.
void PageStrength::OnAdvice(int advice) {
    MainUIManager& hub = Hub();
    if (advice == Draft) return hub.MoveToShop(MainUIManager::draft);
    (advice == Train ? hub.bottomButtonBuilt : hub.bottomButtonTeam)->Set(true);
    if (advice == Outsmart) hub.Get<TeamPage>().OnDefenseStrategy();
}

void PageStrength::Close() {
    PageBase::Close();
    if (!std::exchange(bCallStrength, false)) return;
    if (const auto left = std::exchange(callback, {})) left();
}
