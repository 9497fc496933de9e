/*
 * Checks that the names and colours looked up by id can be used: pictures exist, white text stands
 * out on club colours, and thumbnails lead to the right files. The picture test looks into the
 * real assets and the kit of the fixture, while the thumbnail test fills a temporary folder with
 * files of its own.
 */
#include "game/core/GameLook.h"

#include "engine/services/Files.h"
#include "game/core/ThumSprites.h"
#include "tests/game/core/Played.h"
#include "tests/TemporaryFolder.h"

/// Every picture that an id leads to is baked, drawn or part of the kit.
TEST_F(Played, EverythingHasItsPicture) {
    const Kit& kit = *Screens::Shared().kit;
    const auto there = [&](const std::string& name) {
        const auto file = [&](const std::string& path) {
            return std::filesystem::exists(SOURCE_DIR "/assets/" + path);
        };
        // Without a slash, find gives npos and adding 1 wraps it to 0, so the whole name is kept.
        const std::string own = name.substr(name.find('/') + 1);
        return kit.HasPicture(name) || file(name) || file("pictures/" + name + ".svg") ||
               file("pictures/icons/" + name + ".svg") || file("pictures/icons/" + name + ".webp") ||
               file("pictures/" + name + ".webp") || file("baked/thumbs/" + name + ".webp") ||
               file("baked/players/" + own + ".webp");
    };
    using namespace GameLook;
    // Missing names are collected, so that one failure lists them all.
    std::string missing;
    // Emblems repeat after 30 ids, so 240 ids go round eight times and cover the wrapping too.
    for (int id = 1; id <= 240; id++) {
        for (auto& name : {Emblem(id), Portrait(id), Card(id), Frame(id), Skill(id), OffenseTactics(id),
                           DefenseTactics(id), Trophy(id), ChampionRing(id), ArenaTier(id)})
            if (!there(name)) missing += name + " ";
        for (int shape = 1; shape <= 3; shape++)
            if (!there(Building(id, shape))) missing += Building(id, shape) + " ";
    }
    // An empty name means that there is no picture for this type and param, which is no mistake.
    for (int type = 1; type < 14; type++)
        for (int param = 1; param <= 3; param++)
            if (auto name = Reward(type, param); !name.empty() && !there(name)) missing += name + " ";
    EXPECT_EQ(missing, "");

    EXPECT_EQ(Emblem(31), Emblem(1));
    EXPECT_EQ(Emblem(0), Emblem(1));
    EXPECT_NE(Emblem(30), Emblem(1));
    EXPECT_EQ(Reward(6, 5), "");
}

TEST_F(Played, WhiteWordsCanBeReadOnEveryClubsColour) {
    // A power of 2.2 approximates the way from stored colour parts to linear light.
    const auto linear = [](float part) { return std::pow(part, 2.2f); };
    for (int emblem = 1; emblem <= 30; emblem++) {
        const Colour colour = GameLook::ClubShade(emblem);
        const float light = 0.2126f * linear(colour.r) + 0.7152f * linear(colour.g) + 0.0722f * linear(colour.b);
        // This is the contrast between white and the colour, with white's light being 1. To stay
        // above 4, the colour's light must be below 1.05 / 4 - 0.05 = 0.2125.
        EXPECT_GT(1.05f / (light + 0.05f), 4) << emblem;
    }
}

TEST(ThumSprites, LeadToTheFileOfTheirKind) {
    const TemporaryFolder folder;
    // The number in the file name can differ from the one asked for: small chest 11 leads to 006,
    // and 12 to 007 under another name. An empty file stands for a number or kind that has no
    // sprite.
    const struct {
        SpriteKind kind;
        int number;
        std::string file;
    } cases[] = {{SpriteChestSmall, 5, "chest/icon_box_small_005"},
                 {SpriteChestSmall, 11, "chest/icon_box_small_006"},
                 {SpriteChestSmall, 12, "chest/icon_classbox_small_007"},
                 {SpriteChapter, 7, "chapter/btn_chapter_007"},
                 {SpriteThumTrophy, 4, "icon/icon_trophy_thum_W3"},
                 {SpriteThumProfile, 3, "thum/thum_cha_03"},
                 {SpriteThumProfile, 99, "thum/thum_guest_01"},
                 {SpriteThumTrophy, 12, ""},
                 {SpriteCard, 1, ""}};
    const auto picture = [](const std::string& file) { return file.empty() ? "" : "UI_NEW/" + file + ".webp"; };
    for (const auto& one : cases) {
        // Asked before the file exists, and again after the folder is added, so a miss must not be
        // remembered.
        EXPECT_EQ(LoadThumSprite(one.kind, one.number), "") << "there is none yet";
        if (one.file.empty()) continue;
        std::filesystem::create_directories((folder / picture(one.file)).parent_path());
        std::ofstream(folder / picture(one.file)) << "picture";
    }
    Resources::AddFolder(folder);
    for (const auto& one : cases) EXPECT_EQ(LoadThumSprite(one.kind, one.number), picture(one.file));
    EXPECT_EQ(LoadThumSprite(SpriteFlag, "fr"), "") << "not even an unknown one";
}
