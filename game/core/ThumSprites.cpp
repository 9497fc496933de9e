/*
 * Turns a kind and a number or name into the path of a picture. Numbers are put into a pattern
 * from a table, except for trophies and the chests that need names of their own. IfThere checks
 * every candidate, so a path comes back only if its file exists. Profiles and flags then fall back
 * on a general picture, other kinds on "".
 */
#include "game/core/ThumSprites.h"

#include "engine/services/Files.h"
#include "game/core/Format.h"

namespace {

std::string IfThere(const std::string& name) {
    const std::string file = "UI_NEW/" + name + ".webp";
    return std::filesystem::exists(Resources::Path(file)) ? file : "";
}

// D3 and D2 pad with zeros, so chapter 7 gives btn_chapter_007, while a plain {0} after fixed
// zeros doesn't shorten them. The last two patterns ignore the number.
constexpr std::pair<SpriteKind, const char*> pictures[] = {{SpriteChestMiddle, "chest/icon_box_middle_00{0}"},
                                                           {SpriteChestSmall, "chest/icon_box_small_00{0}"},
                                                           {SpriteGem, "shop/shop_img_gem_{0}"},
                                                           {SpriteCoin, "shop/shop_img_gold_{0}"},
                                                           {SpriteMedal, "icon/icon_rank_top_0{0}"},
                                                           {SpriteChapter, "chapter/btn_chapter_{0:D3}"},
                                                           {SpriteChapterTop, "chapter/bar_chapter_top_0{0}"},
                                                           {SpriteAbilityIcon, "icon/icon_item_00{0}"},
                                                           {SpriteLeague, "icon/icon_tier_000{0}"},
                                                           {SpriteThumProfile, "thum/thum_cha_{0:D2}"},
                                                           {SpriteTier, "icon/icon_tier_0{0}"},
                                                           {SpriteChapterBg, "bg/bg_chapter_{0:D2}"},
                                                           {SpriteInfiBg, "bg/bg_tower"},
                                                           {SpritePVPBg, "bg/bg_pvp"}};

// The order is the numbering: 1 stands for L3, 4 for W3 and 11 for W100.
constexpr const char* trophies[] = {"L3", "L2", "L1", "W3", "W2", "W1", "C3", "C2", "C1", "W10", "W100"};

}  // namespace

std::string LoadThumSprite(SpriteKind kind, int number) {
    constexpr int plainChests = 5, lastPlainChest = 11;  // all others have pictures by their class
    if (kind == SpriteThumTrophy)
        return number < 1 || number > std::ssize(trophies) ? "" : LoadThumSprite(kind, trophies[number - 1]);
    // Must come before the next check, which would also catch 11 and ask for class chest 6.
    if (kind == SpriteChestSmall && number == lastPlainChest) return IfThere("chest/icon_box_small_006");
    // Small chest 6 is the first class chest and gives icon_classbox_small_001.
    if (kind == SpriteChestSmall && number > plainChests)
        return IfThere(Format("chest/icon_classbox_small_00{0}", number - plainChests));

    // Kinds without a row, such as SpriteWeapon, end up with "".
    const auto name = std::ranges::find(pictures, kind, &std::pair<SpriteKind, const char*>::first);
    const std::string picture = name == std::end(pictures) ? "" : IfThere(Format(name->second, number));
    return picture.empty() && kind == SpriteThumProfile ? IfThere("thum/thum_guest_01") : picture;
}

std::string LoadThumSprite(SpriteKind kind, const std::string& name) {
    if (kind == SpriteThumTrophy) return IfThere("icon/icon_trophy_thum_" + name);
    if (kind != SpriteFlag) return "";
    const std::string flag = IfThere("flags/language_small_" + name);
    return flag.empty() ? IfThere("flags/language_small_unknown") : flag;
}
