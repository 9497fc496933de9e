/// Figures that tune a match beyond the tactics.
#pragma once

#include "game/records/Record.h"

/// How many possessions each side has in a quarter: those with a shot, and those that end without one.
struct LeaguePosetion {
    LeaguePosetion(int league, const Json& row);

    static void Load();
    static std::shared_ptr<LeaguePosetion> Get(int league);

    static inline VX::Data::Rows<LeaguePosetion> list;

    int LEAGUE = 0, POSE_MIN = 0, POSE_MAX = 0, TO_MIN = 0, TO_MAX = 0;
};

/// The part of a rebound that each defender gets after a miss.
struct ReboundTable {
    ReboundTable(int player, const Json& row);

    static void Load();
    static std::shared_ptr<ReboundTable> Get(int player);

    static inline VX::Data::Rows<ReboundTable> list;

    int PLAYER = 0;  // his place in the line-up, from 1
    float POINT_O_REB_MIN = 0, POINT_O_REB_MAX = 0, POINT_D_REB_MIN = 0, POINT_D_REB_MAX = 0;
};

/// The factors for a player's assists after a match: one of three, by his position.
struct AssistTable {
    AssistTable(int position, const Json& row);

    static void Load();
    static std::shared_ptr<AssistTable> Get(int position);

    static inline VX::Data::Rows<AssistTable> list;

    int POSITION = 0;
    std::array<float, 3> NUM{};
};

/// Two types for each of the five places on the bench.
struct PlayerSelectBench {
    void Load();

    std::array<std::array<int, 2>, 5> TYPE{};
};

/// Which colour a team plays in: two of the same can't be told apart, so the guests change.
struct TeamUniform {
    static int ColorType(int emblem);
};
