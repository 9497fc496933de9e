/*
 * Turns the number of a play into the phrase the announcer speaks. Three constant tables hold the
 * phrases for the start of a play, for its end and for set plays, and the Commentary functions
 * look them up. The Speech methods fetch a number and pass its phrase through Say, which may drop
 * it; the greeting before a game uses no table. Other functions compare phrases by their spelling,
 * so one that is renamed in a table has to be renamed there too.
 */
#include "game/match/Commentary.h"

#include "game/core/GameInfo.h"
#include "game/core/GameSound.h"
#include "game/core/kuUtil.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/records/Competitions.h"
#include "game/records/PickupGame.h"

using enum PlayerActionTypes;

namespace {

// Each phrase lists the numbers it is spoken for, so a phrase shared by many plays is written
// once.
struct Lines {
    int last;           // the highest number
    const char* usual;  // for those that aren't listed
    // An empty key makes its numbers silent: calls has 197 under "", so Call(197) gives "" and not
    // "Drive_in", while shouts still has "Treveling" for it.
    std::map<std::string, std::vector<int>> phrases;

    // Walks the phrases until one lists the number. In calls, 12 is found under
    // "Pick_and_Rollplay", 62 is found nowhere and becomes "Drive_in", and 0 or 201 are out of
    // range and give "".
    std::string Of(int number) const {
        if (number < 1 || number > last) return "";
        // A map is walked in the order of its keys, so a number listed under two phrases would get
        // the one that sorts first, wherever it stands in the table.
        const auto found =
            std::ranges::find_if(phrases, [=](auto& line) { return std::ranges::count(line.second, number); });
        return found == phrases.end() ? usual : found->first;
    }
};

/// The announcer says these as the play begins to show,
const Lines calls = {
    200,
    "Drive_in",
    {{"Three_Point", {1, 6, 107, 130, 146, 187, 198}},
     {"For_Three", {2, 7, 188, 196, 199}},
     {"Wide_Open", {3, 4}},
     {"Wide_Open_Three", {5}},
     {"Fire", {8, 200}},
     {"Trey", {9, 189}},
     {"For_Trey", {10}},
     {"Set_for_three", {11, 14}},
     {"Pick_and_Rollplay", {12, 134, 137}},
     {"Find_little_Room", {13, 16, 135, 138, 162, 169, 171, 190, 191}},
     {"Pick_and_Pop", {15}},
     {"Kickout_and_Trey", {17}},
     {"Kickout_and_Three", {18}},
     {"Kickout_forThree", {19}},
     {"Fast_break", {20, 21, 22, 54, 64, 74, 75, 76, 111, 192}},
     {"Stepback_for_Three", {23, 25}},
     {"Stepback_for_ThreePointer", {24, 173}},
     {"Deep_threepointer", {26, 166}},
     {"Midrange_Shot", {27, 29, 31, 32, 34, 36, 147, 181, 182, 195}},
     {"Fullup_Jumper", {28, 30, 33, 35, 108, 131, 167}},
     {"Tough_FadeAway", {37, 38, 39, 40, 41, 178}},
     {"Gets_Inside", {42, 43, 44, 176, 179, 180, 185, 186, 194}},
     {"Postup_Play", {45, 46, 47, 51, 52, 53, 163}},
     {"Cut_In_Play", {48, 49, 50, 55, 56, 65, 66, 160}},
     {"Beautiful_Euro", {57, 67, 77, 86, 93, 100, 112, 121, 151, 154, 157}},
     {"Beautiful_Spin", {58, 60, 68, 70, 78, 80, 87, 89, 94, 96, 101, 103, 113, 115, 122, 124, 152, 155, 158}},
     {"Cross_Over",
      {61, 63, 71, 73, 81, 83, 85, 90, 92, 97, 99, 104, 106, 116, 118, 120, 125, 127, 153, 156, 159, 175}},
     {"Free_ThrowShot", {110, 128, 129, 133, 165}},
     {"Setup_for_Chance", {136, 139}},
     {"Handoff_Play_Fake", {140, 142, 144}},
     {"Handoff_Fake", {141, 143, 145}},
     {"Kickout_and", {161}},
     {"Stepback", {172}},
     {"", {197}}}};

/// these when it has scored or been stopped,
const Lines shouts = {200,
                      "PunchIn",
                      {{"Bang", {1, 6, 11, 14, 18, 24, 27, 32, 37, 173, 175, 181, 182, 187, 190, 191}},
                       {"Downtown", {3, 8, 15, 20, 23}},
                       {"Another_ThreePointer", {5, 10}},
                       {"Catch_and_Three", {13, 17}},
                       {"Quick_ThreePoint", {21}},
                       {"FromAway_Downtown", {26, 166}},
                       {"Booms", {28, 33, 38}},
                       {"GotIt", {30, 35, 40, 95, 98, 128, 129, 179}},
                       {"Wow", {31, 36, 41, 178}},
                       {"Tough_Shot", {42, 43, 44, 86, 89, 92, 176}},
                       {"Too_Easy", {45, 48, 51, 169, 171}},
                       {"That_Good", {46, 49, 52}},
                       {"That_Nice", {47, 50, 53}},
                       {"Twohand_Slam", {54, 55, 57, 58, 60, 61, 63, 103, 105, 164, 180}},
                       {"Oh_myGod", {56, 66, 74, 100, 109, 136, 142, 168, 177, 183}},
                       {"That_is_Amazing", {59, 69, 101, 170, 193}},
                       {"Onehand_Slam", {64, 67, 70, 73, 134, 140, 165}},
                       {"Onehand_Throwdown", {65, 68, 71, 135, 141}},
                       {"Wow_rev", {75}},
                       {"Beautiful_finish", {76, 79, 82, 85, 87, 90, 99, 137, 143, 186, 194, 195, 196}},
                       {"Perfect_Finish", {77, 80, 83, 138, 144}},
                       {"Rayup_Gotit", {78, 81, 84, 139, 145, 185}},
                       {"Double_Clutch", {88, 91}},
                       {"High_Floater", {93, 96}},
                       {"Amazing_Floater", {94, 97}},
                       {"Nice_Alley", {104, 106, 184, 192}},
                       {"FollowUp", {107, 110}},
                       {"PutBack", {108}},
                       {"And_One", {111, 114, 117, 120, 123, 126}},
                       {"And_OneAmazing", {112, 115, 118, 121, 124, 127}},
                       {"And_OneTough", {113, 116, 119, 122, 125}},
                       {"Board_GotIt", {130, 131, 132, 133}},
                       {"Block", {146, 147, 149, 150}},
                       {"Great_Defense", {148}},
                       {"Turn_Over", {151, 152, 153}},
                       {"Treveling", {154, 155, 156, 197}},
                       {"Offense_Foul", {157, 158, 159}},
                       {"Nobody", {160, 161}},
                       {"Oops", {162}},
                       {"King_Is_Come", {163}},
                       {"Lucky_shot", {167, 198, 199, 200}},
                       {"Ankle_Breaker", {172}}}};

/// and these to set plays, by their ids.
const Lines setPlays = {16,
                        "Setup_for_Chance",
                        {{"Pick_and_Rollplay", {1, 2, 3}},
                         {"Find_little_Room", {7, 12, 14}},
                         {"Set_for_three", {8, 9, 10}},
                         {"Five_OutPlay", {15, 16}}}};

/// These phrases tell of an action. All others tell of the way to the basket.
const struct {
    // UntilSeen takes the first row that has the phrase, so repeating a phrase in a later row
    // would have no effect.
    std::vector<std::string> phrases;
    std::vector<PlayerActionTypes> actions;
} sights[] = {
    {{"Beautiful_Spin"}, {spinmove_l, spinmove_r, spin_rayup, spin_rayup_l, dunk_spin, dunk_spin_super}},
    {{"Beautiful_Euro"}, {euro_l, euro_r}},
    {{"Cross_Over"}, {crossover_l, crossover_r, stop_cross_over}},
    {{"Postup_Play"}, {dribble_postup_01, dribble_postup_02, dribble_postup_pushback}},
    {{"Pick_and_Rollplay", "Pick_and_Pop"}, {cross_arm}},
    {{"Handoff_Play_Fake", "Handoff_Fake"}, {handoff, handoff_stay}},
    {{"Wide_Open", "Wide_Open_Three", "Find_little_Room", "Kickout_and", "Kickout_and_Trey", "Kickout_and_Three",
      "Kickout_forThree"},
     {get_twohands, get_onehand, get_twohands_jump, get_onehand_jump}},
    {{"Three_Point", "For_Three", "Fire", "Trey", "For_Trey", "Set_for_three", "Deep_threepointer", "Stepback",
      "Stepback_for_Three", "Stepback_for_ThreePointer", "Midrange_Shot", "Fullup_Jumper", "Tough_FadeAway"},
     {jumper, fadeaway_l, fadeaway_r, stepback, stepback_side_l, stepback_side_r, dribble_stepback, midrange_higher}}};

/// Nobody comments on games in the street.
void Say(GameSound::Speech kind, const std::string& phrase) {
    // A pickup game counts as street unless it is held in a hall; the other types never do. Empty
    // phrases stop here too, so callers needn't check what the tables gave them.
    const bool street = GameInfo::gameType == GameType::Pickup && !VX::Data::PickupGame.IsInHall();
    if (!street && !phrase.empty()) GameSound::Say(kind, phrase);
}

}  // namespace

std::string Commentary::Call(int play) { return calls.Of(play); }
std::string Commentary::CallSetPlay(int id) { return setPlays.Of(id); }
std::string Commentary::Shout(int play) { return shouts.Of(play); }

// "Fast_break" comes from calls and "Five_OutPlay" from setPlays. "Setup_for_Chance" comes from
// both: for plays 136 and 139, and for set plays that aren't listed, such as 4.
bool Commentary::TellsOfAll(const std::string& phrase) {
    return phrase == "Fast_break" || phrase == "Setup_for_Chance" || phrase == "Five_OutPlay";
}
// Finds the row of sights that has the phrase and lets the play tell when one of its actions
// comes. "Cross_Over" waits for a crossover action, while "Drive_in" stands in no row and gets 0.
float Commentary::UntilSeen(const std::string& phrase, const StagePosetion& play) {
    const auto tells = [&](const auto& sight) { return std::ranges::count(sight.phrases, phrase) > 0; };
    const auto found = std::ranges::find_if(sights, tells);
    return found == std::end(sights) ? 0 : play.UntilAction(found->actions);
}

// The prefix also covers "Wide_Open_Three", so this concerns the calls of plays 3 to 5. Other
// phrases count as true without a look at the play.
bool Commentary::IsTrue(const std::string& phrase, const StagePosetion& play) {
    return !phrase.starts_with("Wide_Open") || play.IsShooterFree();
}

// Builds the name of the greeting from the kind of game and the hour: a semifinal by night gives
// "Semi_Night", a regular game by day "Regular_day". The capital letter in only one of the endings
// is part of the name. Kinds of game that aren't listed, such as pickup games, get no greeting.
void PosetionManager::InitGameVoiceActor() {
    constexpr float fanfare = 1.5f;
    const int type = GameInfo::gameType, round = VX::Data::LeagueGameResult.round;
    const std::string game = type == GameType::Regular          ? "Regular"
                             : type == GameType::Tournament     ? "Tournament"
                             : type != GameType::Playoff        ? ""
                             : round == PlayoffRound::Final     ? "Final"
                             : round == PlayoffRound::Semifinal ? "Semi"
                                                                : "PlayOff";
    if (game.empty()) return;
    // A tournament is greeted with "Tournament_day" at any hour.
    const bool isNight = kuUtil::IsNight() && type != GameType::Tournament;
    // The callback owns a copy of the phrase, because the local strings are gone when it runs.
    // Whether a match is being played is asked only then, so the greeting is dropped if that has
    // changed during the wait.
    AfterReal(fanfare, [phrase = game + (isNight ? "_Night" : "_day")] {
        if (GameInfo::IsPlaying()) GameSound::Say(GameSound::Speech::Greeting, phrase);
    });
}

// Takes the id from the side whose turn it is. A test gives 0, which lies below the range of
// setPlays, so CallSetPlay returns "" and nothing is said.
int PosetionManager::iGetSetPlaySpeech() const {
    return choice.isTest ? 0 : (IsPlayerTurn() ? Match().me : Match().other).curSetPlayIndex;
}

void PosetionManager::SpeechShot() { Say(GameSound::Speech::Call, Commentary::Call(iGetSpeech())); }
// The number comes from the play kept for free throws and not from iGetSpeech, but it is looked up
// in the same table as other calls.
void PosetionManager::SpeechFreeThrow() {
    Say(GameSound::Speech::Call, Commentary::Call(PosetionList::Get().posetionFreeThrow.speech));
}
void PosetionManager::SpeechGoal() {
    // The count matters only during free throws, so a value left over from earlier can't silence a
    // shout in open play. During them he shouts once it is down to 0.
    const bool throwsOn =
        IsFreeThrow() && freeThrowCount > 0;  // the next throw would fall, or miss, while he still speaks
    if (!throwsOn) Say(GameSound::Speech::Shout, Commentary::Shout(iGetSpeech()));
}
void PosetionManager::SpeechSetPlayShot() {
    Say(GameSound::Speech::Call, Commentary::CallSetPlay(iGetSetPlaySpeech()));
}
