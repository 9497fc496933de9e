/*
 * Shows one player figure and rebuilds it whenever a knob changes a setting. Settings lists each
 * value with its range and points straight at the members, so Change, InitPlayer and the saved
 * preferences all work on the same data. Started restores the kept values and makes the knobs;
 * from then on each turn goes through Change to InitPlayer, which dresses the figure, writes the
 * labels and saves. The frame methods keep the clip running and the head in view.
 */
#include "game/developer/PlayerMaker.h"

#include "engine/services/Files.h"
#include "engine/services/Preferences.h"
#include "game/core/GameInfo.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/Player.h"

namespace {

/// The first settings are kept for the next start, since people who work on a model look at it again and again.
constexpr size_t kept = 7;
std::string Key(const char* setting) { return std::string("PlayerMaker ") + setting; }

enum View { WholeMan, Jumps, Head };

}  // namespace

void Knob::Turn(int by) {
    // The first step is made at once, so a short press counts without waiting for the repeat.
    turned(by);
    repeat.Begin(
        0.4f, 0.07f, [this, by] { return turned(by), true; }, [] {});
}

void PlayerMaker::Started() {
    figure->Show(playerId, emblem);
    figure->player->animator->controller = "player";
    // Must come before Settings is called, which takes the number and names of the clips from this
    // list.
    clips = figure->player->animator->States();
    std::ranges::sort(clips);
    // If there is no such clip, this is one past the end; the clamp below brings it back to the
    // last one.
    clip = int(std::ranges::find(clips, "ui_idle") - clips.begin());
    const std::vector<Setting> settings = Settings();
    for (const auto& [name, value, first, count, words] : std::span(settings).first(kept))
        *value = std::clamp(Preferences::Int(Key(name), *value), first, first + count - 1);
    // Only now is the saved player known, so his looks can't be loaded earlier.
    looks.Load(playerId);
    ShowRows(knobs, settings, [this](Knob& knob, const Setting& setting) {
        knob.txtName->Set(setting.name);
        // The setting is copied, since the list ends with this method; the value it points to is a
        // member and stays.
        knob.turned = [this, setting](int by) { Change(setting, by); };
    });
    InitPlayer();
}

std::vector<PlayerMaker::Setting> PlayerMaker::Settings() {
    const Json wardrobe = Json::Parse(Resources::Read("baked/players/players.json"));
    const auto count = [&](const char* list) { return int(wardrobe[list].Size()); };
    // Words given by the caller come before the names of the list. So "none" stands at 0 and the
    // first hair at 1, which is why such settings have one choice more than the list.
    const auto names = [&](const char* list, std::vector<std::string> words = {}) {
        for (const Json& one : wardrobe[list]) words.push_back(one["name"].Text());
        return words;
    };
    PlayerStat& s = looks;
    constexpr int kinds = 3;  // of heads, of each of their three tones, and of bodies
    return {{"Player", &playerId, 1, kuJsonTable::getTableSize("Player")},
            {"Clip", &clip, 0, int(clips.size()), clips},
            {"Club", &emblem, 1, count("clubs"), names("clubs")},
            {"Dress", &dress, 0, 4, {"home", "away", "street", "street, guest"}},
            {"Turned", &turn, 0, 24},
            {"View", &view, 0, 3, {"whole man", "jumps", "head"}},
            {"Street shirt", &pickupIndex, 0, 5},
            {"Street trousers", &s.TYPE_TAKEOFF, 1, int(wardrobe["pickup"]["takeOff"].Size())},
            {"Number", &s.BACK_NUM, 0, 100},
            {"Height", &s.TYPE_HEIGHT, 1, count("heights")},
            {"Weight", &s.TYPE_WEIGHT, 1, kinds},
            {"Race", &s.TYPE_RACE, 1, kinds},
            {"Face", &s.TYPE_SKIN, 1, kinds},
            {"Tone", &s.TYPE_FACE, 1, kinds},
            {"Hair", &s.TYPE_HAIR, 0, count("hair") + 1, names("hair", {"none"})},
            {"Beard", &s.TYPE_BEARD, 0, count("beards") + 1, names("beards", {"none"})},
            {"Glasses", &s.TYPE_GLASS, 0, count("glasses") + 1},
            {"Left arm", &s.TYPE_LEFT_ARM, 0, count("sleeveArm") + 1},
            {"Right arm", &s.TYPE_RIGHT_ARM, 0, count("sleeveArm") + 1},
            {"Left leg", &s.TYPE_LEFT_LEG, 0, count("sleeveLeg") + 1},
            {"Right leg", &s.TYPE_RIGHT_LEG, 0, count("sleeveLeg") + 1},
            {"Shoes", &s.TYPE_SHOES, 1, count("shoes")}};
}

void PlayerMaker::Change(const Setting& setting, int by) {
    int& value = *setting.value;
    // Adding the count keeps the remainder from going negative. With first 1 and count 3, one step
    // down from 1 gives 1 + (0 - 1 + 3) % 3 = 3, and one up from 3 gives 1.
    value = setting.first + (value - setting.first + by + setting.count) % setting.count;
    // Another player brings his own looks from the table, and the changes made to the last one are
    // lost.
    if (&value == &playerId) looks.Load(playerId);
    InitPlayer();
}

void PlayerMaker::InitPlayer() {
    // Dress 0 is home, 1 away, 2 street and 3 street as a guest: the upper half is street and the
    // odd ones are guests.
    const bool street = dress >= 2, guest = dress % 2 == 1;
    Player& man = *figure->player;
    figure->object().SetActive(false);  // the new body finds its studio when it is shown
    man.data->stat = looks;
    man.InitBody(emblem, guest, GameType::Regular);
    if (street) {
        man.character->InitUniform(!guest, !guest, emblem, GameType::Pickup, pickupIndex, looks.TYPE_TAKEOFF);
        man.character->InitNumber(looks.BACK_NUM);
    }
    man.animator->fireEvents = false;  // there is no ball and no match here
    figure->size = view == WholeMan ? 0 : view == Jumps ? 4 : 0.6f;
    figure->object().SetActive(true);
    man.object().SetPosition(glm::vec3(0));
    // He starts half a turn round, and each step adds 15 degrees, so 24 steps make a full circle.
    man.object().SetRotation(glm::angleAxis(glm::pi<float>() * (1 + float(turn) / 12), glm::vec3(0, 1, 0)));
    man.animator->Play(clips[size_t(clip)]);

    const std::vector<Setting> settings = Settings();
    for (size_t i = 0; i < settings.size(); i++) {
        const auto& [name, value, first, count, words] = settings[i];
        // Words begin at the first choice, not at 0: club 1 shows the first name. The knobs are in
        // the order of the settings, so one index serves both.
        knobs[i]->txtValue->Set(words.empty() ? std::to_string(*value) : words[size_t(*value - first)]);
        if (i < kept) Preferences::Set(Key(name), *value);
    }
}

/// A clip that ends begins again.
void PlayerMaker::Frame() {
    Animator& animator = *figure->player->animator;
    if (const std::string& wanted = clips[size_t(clip)]; animator.State() != wanted) animator.Play(wanted);
}

/// The camera stays where it is, so the player's head is moved in front of it.
void PlayerMaker::LateFrame() {
    if (view != Head) return;
    constexpr glm::vec3 fromNeck(0, 0.3f, 0);
    // The last column of the bone's matrix holds its position.
    const glm::vec3 head = glm::vec3(figure->player->character->Get<Skeleton>()->World("head")[3]) + fromNeck;
    glm::vec3 way = figure->Eye() - head;
    // The distance in depth is kept, so the head moves only sideways and up or down into the line
    // of sight.
    way.z = 0;
    Object& man = figure->player->object();
    man.SetWorldPosition(man.WorldPosition() + way);
}
