#pragma once

#include "game/records/Record.h"

namespace VX::Data {
class Player;
}

/// The ten ratings, numbered as in the tables; place 0 stays empty.
using Ratings = std::array<int, 11>;

/// A player as the tables know him, and the ratings that he brings into a match.
struct PlayerStat {
    enum Rating {
        Stat_3Point = 1,
        Stat_MiddelShot,
        Stat_PaintZoneShot,
        Stat_FreeThrow,
        Stat_Dribble,
        Stat_Physical,
        Stat_Power,
        Stat_Techniq,
        Stat_BQ,
        Stat_Defense
    };

    void Load(int id);
    /// Sets his ratings before a match, with all that he has trained, less when he is tired or hurt.
    void InitStats();

    /// Adds training to what the table says.
    int Stat(int rating) const;
    /// The overall rating, or what it would be with `more` points on his ratings.
    int Overall(int more = 0) const;
    /// The number of his highest rating; the first of equal ones.
    int Best() const;
    /// What his best shot is worth: 3 from far, else 2.
    int BestShot() const;
    /// The chance of a shot of that PointType.
    float ShotRate(int pointType) const;

    std::string NAME() const;
    std::string SkillName() const;
    std::string SkillDesc() const;
    std::string PositionDetail() const;
    /// The number of possessions after which his skill is ready again, on the average of whole matches. That is less
    /// than S_SKILL_COOL says, since the fullest skill of the five fills fastest.
    int SkillEvery() const { return S_SKILL_COOL * 4 / 7; }
    /// What the club gets when he retires.
    int GemRetire() const;
    int DollarRetire() const;

    const VX::Data::Player* player = nullptr;  // to whom these ratings belong; none for a mere row of the table
    Ratings match{};                           // as he brings them into a match: see InitStats

    int ID = 0;
    int SEASON = 0;  // how many seasons he plays
    std::string HEIGHT, WEIGHT;
    int GRADE = 0, POSTION = 0, POSTION_DETAIL = 0, OVERALL = 0;
    int S_SKILL = 0, S_SKILL_COOL = 0, STAMINA = 0;
    Ratings STAT{}, STAT_MAX{};  // STAT_MAX is how much each can grow
    int GEM_RETIRE = 0, DOLLAR_RETIRE = 0, PRICE = 0;

    // Looks
    int BACK_NUM = 0;
    int TYPE_HEIGHT = 0, TYPE_WEIGHT = 0, TYPE_RACE = 0, TYPE_SKIN = 0, TYPE_HEAD = 0, TYPE_FACE = 0, TYPE_MOUSE = 0;
    int TYPE_HAIR = 0, TYPE_BEARD = 0, TYPE_GLASS = 0, TYPE_TAKEOFF = 0;
    int TYPE_LEFT_ARM = 0, TYPE_RIGHT_ARM = 0, TYPE_LEFT_LEG = 0, TYPE_RIGHT_LEG = 0, TYPE_SHOES = 0;
};
