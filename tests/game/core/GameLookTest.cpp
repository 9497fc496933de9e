#include "game/core/GameLook.h"

#include "tests/game/core/Played.h"

/// Every picture that an id leads to is baked, drawn or part of the kit.
TEST_F(Played, EverythingHasItsPicture) {
    const Kit& kit = *Screens::Shared().kit;
    const auto there = [&](const std::string& name) {
        const auto file = [&](const std::string& path) {
            return std::filesystem::exists(SOURCE_DIR "/assets/" + path);
        };
        const std::string own = name.substr(name.find('/') + 1);
        return kit.HasPicture(name) || file(name) || file("pictures/" + name + ".svg") ||
               file("pictures/" + name + ".webp") || file("baked/thumbs/" + name + ".webp") ||
               file("baked/players/" + own + ".webp");
    };
    using namespace GameLook;
    std::string missing;
    for (int id = 1; id <= 240; id++) {
        for (auto& name : {Emblem(id), Portrait(id), Card(id), Frame(id), Skill(id), SetPlay(id), OffenseTactics(id),
                           DefenseTactics(id), Badge(id), Trophy(id), ChampionRing(id), ArenaTier(id)})
            if (!there(name)) missing += name + " ";
        for (int shape = 1; shape <= 3; shape++)
            if (!there(Building(id, shape))) missing += Building(id, shape) + " ";
    }
    for (int type = 1; type < 14; type++)
        for (int param = 1; param <= 3; param++)
            if (auto name = Reward(type, param); !name.empty() && !there(name)) missing += name + " ";
    EXPECT_EQ(missing, "");

    EXPECT_EQ(Emblem(31), Emblem(1));
    EXPECT_EQ(Emblem(0), Emblem(1));
    EXPECT_NE(Emblem(30), Emblem(1));
    EXPECT_EQ(Reward(6, 5), "");
}
