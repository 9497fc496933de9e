/// What each step of a player's growth means: his level, which runs on through all ranks, and his rank level.
#pragma once

#include "game/records/Record.h"

struct PlayerLevelTable {
    PlayerLevelTable(int number, const Json& row);

    static void Load();
    static std::shared_ptr<PlayerLevelTable> Get(int levelHidden);

    /// Dollars, by grade from 1 to 5: the price of the next level, and the income for each basket of his side.
    int Cost(int grade) const { return ByGrade(COST, grade); }
    int Income(int grade) const { return ByGrade(INCOME, grade); }
    bool IsMaxLv() const { return LEVEL_HIDEN == int(list.size()); }

    static inline VX::Data::Rows<PlayerLevelTable> list;

    int LEVEL_HIDEN = 0;
    int LEVEL_EXP = 0;  // experience that the next level adds
    std::array<int, 5> COST{}, INCOME{};

private:
    static int ByGrade(const std::array<int, 5>& values, int grade) {
        return grade >= 1 && grade <= 5 ? values[size_t(grade) - 1] : 0;
    }
};

struct PlayerRankTable {
    PlayerRankTable(int rankLv, const Json& row);

    static void Load();
    static std::shared_ptr<PlayerRankTable> Get(int rankLv);

    static inline VX::Data::Rows<PlayerRankTable> list;

    int RANK_LV = 0, RANK = 0;
    int RANK_LV_STACK = 0;  // the experience that completes it
    int RISE = 0;           // points that his ratings then get in all
};
