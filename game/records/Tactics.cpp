/*
 * Keeps the tactics for offence and defence, the plays and the set plays. Tables come from files
 * through the Load methods, which have to run before the lists are of use; levels and costs come
 * from replies through the SetData methods. TacticsOffense::Get joins the two: it attaches the
 * line of TacticsOff.lvTable for the tactic's level, from which upgrades and buffs are worked out.
 * Lists from files outlive a change of account, while set plays and level tables are emptied.
 */
#include "game/records/Tactics.h"

#include "game/records/Account.h"
#include "game/records/Inventory.h"
#include "game/records/Reward.h"
#include "game/records/Tables.h"

namespace {

std::string Column(const char* name, size_t number) { return name + std::to_string(number); }

template <class Row>
int CountNewIn(const VX::Data::Rows<Row>& rows) {
    return int(std::ranges::count_if(rows, [](const auto& row) { return row->bNew; }));
}
template <class Row>
void ClearNewIn(const VX::Data::Rows<Row>& rows) {
    for (const auto& row : rows) row->bNew = false;
}

// Indexed by family and list, each less 1, because callers count from 1.
std::array<std::array<std::vector<int>, TacticsList::lists>, TacticsList::families> plays;

/// When the account changes, the tables stay, but levels and marks are reset.
[[maybe_unused]] const bool forgets = [] {
    // These lists aren't Only records, so their reset has to be registered by hand. The constant
    // exists just to run this once.
    VX::Data::Resets().push_back([] {
        for (const auto& tactic : TacticsOffense::list) tactic->level = 1;
        ClearNewIn(TacticsOffense::list);
        ClearNewIn(TacticsDefense::list);
    });
    return true;
}();

}  // namespace

// ---- Offence

TacticsOffense::TacticsOffense(int key, const Json& row) : KEY(key) {
    row.ReadMember("UNLOCK_LV", UNLOCK_LV);
    row.ReadMember("STEMINA_USE", STEMINA_USE);
    row.ReadMember("FAMILY", FAMILY);
    // Starts at 1, so SEQ[n] belongs to column SEQ_n and SEQ[0] isn't read.
    for (size_t n = 1; n < SEQ.size(); n++) row.ReadMember(Column("SEQ_", n), SEQ[n]);
    row.ReadMember("BUFF", BUFF);
    row.ReadMember("MAX_LV", MAX_LV);
    row.ReadMember("POS_BOUNS", POS_BOUNS);
}

void TacticsOffense::Load() { list = LoadRows<TacticsOffense>("TacticsOffenseTable", "ID"); }

std::shared_ptr<TacticsOffense> TacticsOffense::Get(int key) {
    auto row = VX::Data::Find(list, &TacticsOffense::KEY, key);
    // The lookup also writes to the shared row. Its level may have changed, or the table been
    // refilled, since the last call, and lvTable would then be out of date.
    if (row) row->lvTable = VX::Data::TacticsOff.Level(row->level);
    return row;
}

std::shared_ptr<TacticsOffense> TacticsOffense::Get(int key, int level) {
    const auto row = Get(key);
    if (!row) return nullptr;
    // A copy, because the row in the list has to keep the account's own level.
    auto copy = std::make_shared<TacticsOffense>(*row);
    copy->level = level;
    copy->lvTable = VX::Data::TacticsOff.Level(level);
    return copy;
}

std::shared_ptr<TacticsOffense> TacticsOffense::GetSelected() { return Get(TacticsOffense::tacticsOffenseId); }
int TacticsOffense::CountNew() { return CountNewIn(list); }
void TacticsOffense::ClearNew() { ClearNewIn(list); }

bool TacticsOffense::NeedUpgrade() {
    // Goes through Get so that needUpgrade compares the coins with the cost at the current level.
    return std::ranges::any_of(list, [](const auto& row) { return Get(row->KEY)->needUpgrade(); });
}

std::string TacticsOffense::NAME() const {
    return kuJsonTable::getLocalData("Skill_Lang", Format("TACTIC_{0:D3}", KEY));
}

bool TacticsOffense::IsLocked() const { return VX::Data::Account.level < UNLOCK_LV; }

bool TacticsOffense::needUpgrade() const {
    return !bMaxLv() && lvTable && VX::Data::Inventory.GetNum(VX::Data::RewardType::TacticsCoin) >= lvTable->coin;
}

float TacticsOffense::BuffValue() const {
    if (!lvTable) return 0;
    // Values are in thousandths: pos 150 and pos_bonus 50 give 0.2 if POS_BOUNS is 1, else 0.15.
    return float(POS_BOUNS == 1 ? VX::Data::Sum(lvTable->pos, lvTable->pos_bonus) : lvTable->pos) / 1000;
}

void VX::Data::TacticsOff::SetData(const Json& reply) {
    for (const Json& row : reply["list"]) {
        // A row is a key and a level; keys that the table lacks are skipped.
        if (const auto tactic = Find(TacticsOffense::list, &TacticsOffense::KEY, row[0].Int()))
            tactic->level = row[1].Int();
    }
    Refill(lvTable, reply["lvTable"]);
}

std::shared_ptr<VX::Data::TacticsLvInfo> VX::Data::TacticsOff::Level(int level) const {
    if (lvTable.empty()) return nullptr;
    // Level n is at index n - 1. With 10 lines, levels 0 and 11 both get the first line; null
    // comes only from an empty table.
    return level >= 1 && size_t(level) <= lvTable.size() ? lvTable[size_t(level) - 1] : lvTable.front();
}

// ---- Defence

TacticsDefense::TacticsDefense(int key, const Json& row) : KEY(key) {
    row.ReadMember("UNLOCK_LV", UNLOCK_LV);
    row.ReadMember("STEMINA_USE", STEMINA_USE);
    for (size_t n = 0; n < STRONG.size(); n++) {
        row.ReadMember(Column("STRONG_", n + 1), STRONG[n]);
        row.ReadMember(Column("WEAK_", n + 1), WEAK[n]);
    }
    row.ReadMember("STRONG_POINT", STRONG_POINT);
    row.ReadMember("WEAK_POINT", WEAK_POINT);
}

void TacticsDefense::Load() { list = LoadRows<TacticsDefense>("TacticsDefenseTable", "KEY"); }
std::shared_ptr<TacticsDefense> TacticsDefense::Get(int key) { return VX::Data::Find(list, &TacticsDefense::KEY, key); }
int TacticsDefense::CountNew() { return CountNewIn(list); }
void TacticsDefense::ClearNew() { ClearNewIn(list); }

std::string TacticsDefense::NAME() const {
    return kuJsonTable::getLocalData("Skill_Lang", Format("TACTIC_DFS_{0:D3}", KEY));
}

bool TacticsDefense::IsLocked() const { return VX::Data::Account.level < UNLOCK_LV; }

int TacticsDefense::Bonus(int offense) const {
    const auto among = [offense](const auto& tactics) { return std::ranges::find(tactics, offense) != tactics.end(); };
    // A tactic in both lists counts as strong. A WEAK_POINT of 3 gives -3.
    return among(STRONG) ? STRONG_POINT : among(WEAK) ? -WEAK_POINT : 0;
}

// ---- Plays

void TacticsList::Load(int family) {
    const std::string name = Column("TacticsList", size_t(family));
    kuJsonTable::loadFromFileWithTwoKeys("9_Table/" + name, name, "SEQ", "P_NUM");
    for (int list = 1; list <= lists; list++) {
        // For a family out of range, at() throws, where [] would reach outside the array.
        std::vector<int>& numbers = plays.at(size_t(family) - 1)[size_t(list) - 1];
        numbers.clear();
        // Ends at the first place without a row, so plays behind a gap in P_NUM aren't read.
        for (int place = 1; const Json row = kuJsonTable::getRow(name, {list, place}); place++) {
            numbers.push_back(row["P_KEY"].Int());
        }
    }
}

std::vector<int> TacticsList::Get(int family, int list) {
    const bool known = family >= 1 && family <= families && list >= 1 && list <= lists;
    return known ? plays[size_t(family) - 1][size_t(list) - 1] : std::vector<int>();
}

TacticsPlayer::TacticsPlayer(int key, const Json& row) : KEY(key) {
    for (size_t n = 0; n < RATE.size(); n++) row.ReadMember(Column("RATE_", n + 1), RATE[n]);
}

void TacticsPlayer::Load() {
    list.clear();
    // The table for offence n lands at index n - 1, which Get and PlaysFor rely on.
    for (size_t offense = 1; offense <= 10; offense++) {
        list.push_back(LoadRows<TacticsPlayer>(Column("TacticsPlayer", offense), "KEY"));
    }
}

std::shared_ptr<TacticsPlayer> TacticsPlayer::Get(int offense, int slot) {
    if (offense < 1 || size_t(offense) > list.size()) return nullptr;
    return VX::Data::Find(list[size_t(offense) - 1], &TacticsPlayer::KEY, slot);
}

int TacticsPlayer::PlaysFor(int offense, int slot) {
    const auto row = Get(offense, slot);
    if (!row) return 0;
    float share = 0;
    for (size_t variant = 0; variant < row->RATE.size(); variant++) {
        int all = 0;
        for (const auto& each : list[size_t(offense) - 1]) all += each->RATE[variant];
        // Adds this slot's share of the variant's total. With two variants, 30 of 100 and 10 of
        // 100 make 0.4, and the result is 20 percent. A variant whose rates add up to 0 gives
        // nothing but still counts in the average.
        if (all > 0) share += float(row->RATE[variant]) / float(all);
    }
    return int(std::lround(100 * share / float(row->RATE.size())));
}

// ---- Set plays

namespace VX::Data {

Only<struct TacticsOff> TacticsOff;
Only<struct SetPlay> SetPlay;

void SetPlayInfo::SetData(const Json& row) {
    row.ReadRow(id, point, level_max, link_tactics_1, link_tactics_2, link_tactics_bonus, lv_lock, level);
    used = row[8].Int() == 1;
}

std::string SetPlayInfo::Name() const { return kuJsonTable::getLocalData("Team_Lang", Format("SETPLAY_NAME_{0}", id)); }
bool SetPlayInfo::bUnlocked() const { return Account.level >= lv_lock; }

void SetPlay::SetData(const Json& reply) {
    Refill(list, reply["list"]);
    Refill(lvTable, reply["lvTable"]);
}

Rows<SetPlayInfo> SetPlay::GetUsedList(bool isUsed) const {
    Rows<SetPlayInfo> rows;
    std::ranges::copy_if(list, std::back_inserter(rows), [&](const auto& row) { return row->used == isUsed; });
    return rows;
}

int SetPlay::GetMissingCount() const {
    const int known = int(std::ranges::count_if(list, [](const auto& row) { return row->bUnlocked(); }));
    // With 3 unlocked, 2 in use and MaxCount no lower than 3, one is missing.
    return std::min(known, MaxCount) - GetUsedCount();
}

int SetPlay::CountNew() const { return CountNewIn(list); }
void SetPlay::ClearNew() { ClearNewIn(list); }

int SetPlay::GetRate(int level, int point) const {
    const auto row = Find(lvTable, &SetPlayLvInfo::lv, level);
    return !row ? 0 : point == 3 ? row->pos_3p : point == 2 ? row->pos_2p : 0;
}

int SetPlay::GetRate(const SetPlayInfo& info, int offense) const {
    // A rate of 40 with a link bonus of 5 makes 45 when offense is link_tactics_1, else 40.
    return Sum(GetRate(info.level, info.point), offense == info.link_tactics_1 ? info.link_tactics_bonus : 0);
}

float SetPlay::GetAVG() const {
    const Rows<SetPlayInfo> used = GetUsedList();
    double sum = 0;
    for (const auto& row : used) sum += GetRate(*row, TacticsOffense::tacticsOffenseId);
    // Without a set play in use, the average would divide by 0.
    return used.empty() ? 0 : float(sum) / float(used.size());
}

bool SetPlay::RedDotState() const {
    const int coins = Inventory.GetNum(RewardType::SetplayCoin);
    return std::ranges::any_of(list, [&](const auto& row) {
        const bool known = row->level >= 1 && size_t(row->level) <= lvTable.size();
        // Reads lvTable by place, while GetRate searches it by lv, so its lines have to be in
        // order of level, from 1.
        const bool affordable = known && coins >= lvTable[size_t(row->level) - 1]->coin(row->point);
        return row->bUnlocked() && (row->bNew || affordable);
    });
}

}  // namespace VX::Data
