/*
 * Turns ids from tables and records into picture names and colours. Club looks come from
 * players.json through Club, while most other names are built from a pattern and a number, usually
 * clamped so that an odd id still gives a picture. The colour functions work on brightness: they
 * darken or lighten a club's colour for words, set substitutes apart from players and judge
 * whether two shirts can meet.
 */
#include "game/core/GameLook.h"

#include "engine/json/Json.h"
#include "engine/services/Files.h"
#include "game/core/Format.h"
#include "game/core/Protocol.h"

namespace {

constexpr int grades = 5, leagues = 6;

/// The picture with that number; the first or last one for an id that has none.
std::string Numbered(const char* pattern, int id, int last) { return Format(pattern, std::clamp(id, 1, last)); }

/// A club's entry in players.json.
Json Club(int emblem) {
    // Read and parsed at the first call and kept from then on.
    static const Json clubs = Json::Parse(Resources::Read("baked/players/players.json"))["clubs"];
    // Emblems count from 1, and with 30 clubs emblem 31 is the first again. The lower bound of 1
    // avoids a division by zero when the list is empty.
    return clubs[size_t(std::max(emblem - 1, 0)) % std::max(clubs.Size(), size_t(1))];
}

// The weights add up to 1, so a grey has the brightness of its channels.
float Brightness(Colour colour) { return 0.3f * colour.r + 0.59f * colour.g + 0.11f * colour.b; }
bool IsWarm(Colour colour) { return colour.r - colour.b > 0.4f; }

}  // namespace

std::string GameLook::Emblem(int emblem) { return "emblems/" + Club(emblem)["emblem"].Text(); }
Colour GameLook::ClubColour(int emblem, bool away) {
    return Colour::Read(Club(emblem)[away ? "away" : "home"]["ground"].Text()).value_or(Colour());
}

Colour GameLook::ClubShade(int emblem, bool away) {
    constexpr float darkest = 0.18f, brightest = 0.39f;
    const Colour pure = ClubColour(emblem, away);
    const float bright = std::max(Brightness(pure), 0.01f);
    // Scales the colour into the range and keeps its hue: white gets 0.39. A dark blue of (0, 0,
    // 0.5) has brightness 0.055 and a part of 3.27, which would lift blue to 1.64, hence the caps
    // below.
    const float part = std::clamp(bright, darkest, brightest) / bright;
    return {std::min(pure.r * part, 1.f), std::min(pure.g * part, 1.f), std::min(pure.b * part, 1.f)};
}

Colour GameLook::TracksuitColour(int emblem, bool away) {
    // A dark dress gets the lighter tracksuit and any other the darker one.
    const float bright = Brightness(ClubColour(emblem, away)) < 0.25f ? 0.4f : 0.26f;
    const Colour club = ClubShade(emblem);
    const float hue = IsWarm(ClubColour(emblem)) ? 0.1f : 0.55f;  // a dark orange would look like skin
    // Colour and grey share the brightness: of 0.4, a cool club gives 0.22 and grey 0.18, a warm
    // one only 0.04 and 0.36.
    const float part = hue * bright / Brightness(club), grey = (1 - hue) * bright;
    return {club.r * part + grey, club.g * part + grey, club.b * part + grey};
}

bool GameLook::AreUnlike(Colour shirt, Colour other) {
    const float light = Brightness(shirt) - Brightness(other);
    if (std::abs(light) >= 0.5f) return true;
    // Two warm shirts count as alike unless the light alone has told them apart.
    if (IsWarm(shirt) && IsWarm(other)) return false;
    // Men are small: what is dark and what is light counts for more than the hue.
    const float red = shirt.r - other.r - light, green = shirt.g - other.g - light, blue = shirt.b - other.b - light;
    // The light is taken out of the three channels, so shirts of one hue need a difference of 0.4,
    // whose square is 0.16. Red against blue has only 0.19 in light but reaches 0.25 with the hue.
    return light * light + 0.1f * (red * red + green * green + blue * blue) >= 0.16f;
}

std::string GameLook::Portrait(int player) { return Format("baked/portraits/{0}.webp", player); }
std::string GameLook::Uniform(int emblem, bool away) {
    // The name must have at least these seven characters, or substr throws.
    const std::string number = Club(emblem)["emblem"].Text().substr(7);  // after "emblem-"
    return Format("baked/portraits/uniform-{0}{1}.webp", number, away ? "-away" : "");
}
std::string GameLook::Card(int grade) { return Numbered("card-{0}", grade, grades); }
std::string GameLook::Frame(int grade) { return Numbered("frame-{0}", grade, grades); }
std::string GameLook::Skill(int skill) { return Numbered("skill-{0}", skill, 12); }

Colour GameLook::GradeColour(int grade) {
    constexpr const char* tints[grades] = {"#EEF2FC", "#DDFBEF", "#E0F0FF", "#F4EAFF", "#FFF6D8"};
    return *Colour::Read(tints[std::clamp(grade, 1, grades) - 1]);
}

std::string GameLook::Reward(int type, int param) {
    // The place in the list is the reward's type, so the order must follow RewardType.
    constexpr const char* single[] = {"", "dollar", "gem",    "ball", "pass", "star", "",
                                      "", "",       "ticket", "cure", "pill", "coin", "tactics-coin"};
    constexpr const char* chips[] = {"chip-gold", "chip-violet", "chip-blue", "chip-green"};
    constexpr const char* hats[] = {"street_hat", "derby_hat", "grand_hat"};
    const auto one = [](std::span<const char* const> all, int at) {
        return std::string(at >= 0 && size_t(at) < all.size() ? all[size_t(at)] : "");
    };
    // Params count from 1: 2 gives chip-violet, and the default 0 becomes -1 and gives "".
    if (type == VX::Data::RewardType::DraftTicket) return one(chips, param - 1);
    if (type == VX::Data::RewardType::Hat) return one(hats, param - 1);
    return one(single, type);
}

std::string GameLook::SetPlay(int id) { return Format("set-{0:D2}", id); }
std::string GameLook::OffenseTactics(int id) { return Numbered("attack-{0}", id, 10); }
std::string GameLook::DefenseTactics(int id) { return Numbered("defence-{0}", id, 8); }
std::string GameLook::Badge(int id) { return Format("badge-{0}", id); }
std::string GameLook::Building(int id, int shape) {
    // Both numbers are clamped, so id 30 with shape 0 gives building-23-1.
    return Format("building-{0:D2}-{1}", std::clamp(id, 1, 23), std::clamp(shape, 1, 3));
}
std::string GameLook::Trophy(int league) { return Numbered("cup_league_{0}", league, leagues); }
std::string GameLook::ChampionRing(int league) {
    // Tested first, because Numbered would raise 0 to 1 and show the first league's ring.
    return league < 1 ? "ring_empty" : Numbered("ring_{0}", league, leagues);
}
std::string GameLook::ArenaTier(int tier) { return Numbered("tier-{0:D2}", tier, 10); }

std::string GameLook::Hall(bool night, int view) {
    return Numbered(night ? "hall-night-{0}" : "hall-day-{0}", view, 4);
}
std::string GameLook::Street(bool night) { return night ? "street-night" : "street"; }
std::string GameLook::Town(int chapter) {
    constexpr int pictures = 10;  // for 30 chapters: each town is seen three times
    // Chapter 10 gives town-10 and chapter 11 town-1 again; 0 counts as the first.
    return Format("town-{0}", std::max(chapter - 1, 0) % pictures + 1);
}
