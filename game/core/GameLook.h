/// Pictures and colours of the game's things, by their ids in tables and records.
#pragma once

#include "engine/core/Colour.h"

namespace GameLook {

// ---- Clubs. Emblems beyond the last one begin with the first again.
std::string Emblem(int emblem);
/// The colour of its shirts. `away`: of the guests' dress.
Colour ClubColour(int emblem, bool away = false);
Colour ClubShade(int emblem, bool away = false);  // of the same colour, but white words can be read on it
/// What its substitutes wear over that dress: greyer, and so dark or light that a man before them stands out.
Colour TracksuitColour(int emblem, bool away = false);
/// Whether one sees at a glance who plays for whom when these two meet.
bool AreUnlike(Colour shirt, Colour other);

// ---- Players, by id and by grade
std::string Portrait(int player);
/// The club's shirt, to be laid over any portrait. `away`: the guests' dress.
std::string Uniform(int emblem, bool away = false);
std::string Card(int grade);
std::string Frame(int grade);
Colour GradeColour(int grade);
std::string Skill(int skill);

// ---- Rewards, by type and param; "" for rewards without a picture of their own
std::string Reward(int type, int param = 0);

// ---- What a club has
std::string SetPlay(int id);  // tools/economy/check.py sees to it that each set play and badge has one
std::string OffenseTactics(int id);
std::string DefenseTactics(int id);
inline constexpr const char *offenseGround = "goods-2", *defenseGround = "goods-3";  // what tells the two apart
std::string Badge(int id);
std::string Building(int id, int shape);
std::string Trophy(int league);
std::string ChampionRing(int league);  // 0: the empty box
std::string ArenaTier(int tier);

// ---- Where matches are played
std::string Hall(bool night, int view);  // 1 to 4
std::string Street(bool night);
std::string Town(int chapter);  // of the street's tour

}  // namespace GameLook
