// Reads the play book, which tools/plays has compiled.
#include <charconv>

#include "engine/json/Json.h"
#include "engine/services/Files.h"
#include "game/court_player/Posetion.h"

namespace {

using ShotLists = std::map<std::string, std::shared_ptr<const PosetionShotSuccessFailList>, std::less<>>;

/// Two numbers are a place on the floor; of three, the middle one is its height.
glm::vec3 PlaceIn(const Json& numbers) {
    if (numbers.Size() == 2) return {numbers[0].Float(), 0, numbers[1].Float()};
    return {numbers[0].Float(), numbers[1].Float(), numbers[2].Float()};
}

template <class Type>
std::vector<Type> TypesIn(const Json& numbers) {
    // The numbers are cast without a check, so the book has to use the values of the enum.
    std::vector<Type> types;
    for (int number : numbers.Ints()) types.push_back(Type(number));
    return types;
}

PosetionShotSuccessFailList ShotsIn(const Json& lists) {
    return {TypesIn<ShotSuccessType>(lists["shotSuccessTypes"]), TypesIn<ShotFailType>(lists["shotFailTypes"])};
}

/// Takes the part of the text before the next such sign, and drops the sign.
std::string_view Cut(std::string_view& text, char sign) {
    // Without the sign the whole text is the part, and the min keeps remove_prefix from running
    // past the end. "lookball 0.02" cut at a space gives "lookball" and leaves "0.02"; a second
    // cut gives "0.02" and leaves nothing.
    const std::string_view part = text.substr(0, text.find(sign));
    text.remove_prefix(std::min(part.size() + 1, text.size()));
    return part;
}

float NumberIn(std::string_view text) {
    // Text that isn't a number, or an empty one, leaves the 0, so an action written without
    // seconds lasts no time.
    float number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

/// A place of the floor, or with its height in the middle, or a man by his side and number: "A3", "D2".
ActionTarget TargetIn(std::string_view words, const Posetion& play) {
    // The words must not be empty; ScriptIn sees to that. "D2" gives the position of teamRight[1]
    // and the number -2, as defenders are counted below zero. For "A0" the index wraps round to a
    // huge value and at() throws, as it does for a man beyond the fifth.
    if (std::isalpha(words.front())) {
        const int number = words.at(1) - '0';
        const bool attacks = words.front() == 'A';
        return {(attacks ? play.teamLeft : play.teamRight).at(size_t(number) - 1).position, attacks ? number : -number};
    }
    // Each Cut shortens the words, and the two run from left to right. "8.1 0" leaves nothing over
    // and becomes (8.1, 0, 0); in "8.1 2 3" the 3 is left, so 2 is the height.
    const float x = NumberIn(Cut(words, ' ')), next = NumberIn(Cut(words, ' '));
    return {words.empty() ? glm::vec3(x, 0, next) : glm::vec3(x, next, NumberIn(words))};
}

/// "run_forward 0.53 8.1 0,lookball 0.02": names, seconds and targets.
std::vector<PlayerAction> ScriptIn(std::string_view text, const Posetion& play) {
    std::vector<PlayerAction> script;
    // Each round takes one action off the front, so an empty text gives an empty script. In the
    // example, run_forward gets 0.53 seconds and the target "8.1 0", while lookball has no words
    // left after its seconds and stays without a target.
    while (!text.empty()) {
        std::string_view words = Cut(text, ',');
        const std::string_view name = Cut(words, ' ');
        const std::optional<PlayerActionTypes> type = ActionNamed(name);
        // One unknown name ends the reading of the whole book, since nothing here catches this.
        if (!type) throw std::runtime_error("there is no action " + std::string(name));
        PlayerAction& action = script.emplace_back(*type, NumberIn(Cut(words, ' ')));
        if (!words.empty()) action.target = TargetIn(words, play);
    }
    return script;
}

void ReadRules(const Json& from, PosetionRules& rules) {
    from.ReadMember("point", rules.point);
    from.ReadMember("pointType", rules.pointType);
    from.ReadMember("shotPlayerNumber", rules.shotPlayerNumber);
    from.ReadMember("assist", rules.assist);
    from.ReadMember("rebound", rules.rebound);
    from.ReadMember("condition1", rules.condition1);
    from.ReadMember("condition2", rules.condition2);
    from.ReadMember("condition3", rules.condition3);
    from.ReadMember("condition4", rules.condition4);
    from.ReadMember("condition5", rules.condition5);
    from.ReadMember("defender1", rules.defender1);
    from.ReadMember("defender2", rules.defender2);
    from.ReadMember("defender3", rules.defender3);
    from.ReadMember("defender4", rules.defender4);
    from.ReadMember("isSetPlay", rules.isSetPlay);
    from.ReadMember("bFailFirstShot", rules.bFailFirstShot);
}

Posetion PlayIn(const Json& from, const ShotLists& shots) {
    Posetion play;
    ReadRules(from, play);
    from.ReadMember("name", play.name);
    from.ReadMember("ballPlayer", play.ballPlayer);
    from.ReadMember("freeThrowCount", play.freeThrowCount);
    from.ReadMember("bPassMiss", play.bPassMiss);
    from.ReadMember("speech", play.speech);
    from.ReadMember("idea", play.idea);
    if (const Json ball = from["ball"]) play.ball = PlaceIn(ball);
    const Json camera = from["posetionCamera"];
    // PlaceIn takes three numbers here because the list doesn't have two; the fourth is read
    // separately.
    play.posetionCamera = {PlaceIn(camera), camera[3].Float()};
    // PlaceIn wouldn't do for these three numbers: it would take the second for a height, but here
    // it is the z of the floor.
    if (const Json judge = from["judge"]) play.judge = {{judge[0].Float(), 0, judge[1].Float()}, judge[2].Float()};
    play.shotTypes = ShotsIn(from);
    // Plays that name the same list share one object. A name that the book's shots don't hold
    // makes at() throw.
    if (const Json list = from["shotSuccessFailTypes"]) play.shotSuccessFailTypes = shots.at(list.Text());

    const std::pair<std::string_view, std::array<Posetion::Man, 5>&> teams[] = {{"teamLeft", play.teamLeft},
                                                                                {"teamRight", play.teamRight}};
    for (const auto& [name, team] : teams) {
        for (size_t n = 0; n < team.size(); n++) {
            const Json man = from[name][n];
            team[n].position = PlaceIn(man["position"]);
            team[n].face = man["face"].Float();
        }
    }
    for (const auto& [name, team] : teams) {  // targets need everybody's place
        for (size_t n = 0; n < team.size(); n++)
            team[n].actionList = ScriptIn(from[name][n]["actionList"].RawText(), play);
    }
    return play;
}

std::vector<Posetion> PlaysIn(const Json& from, const ShotLists& shots) {
    std::vector<Posetion> plays;
    plays.reserve(from.Size());
    for (const Json& play : from) plays.push_back(PlayIn(play, shots));
    return plays;
}

PosetionList ReadBook() {
    const Json book = Json::Parse(Resources::Read("plays.json"));
    PosetionList plays;
    // Without a readable book every list stays empty, and Find returns null for the numbered
    // plays.
    if (!book) return plays;
    ShotLists shots;
    // These lists must be gathered before any play is read, because PlayIn looks them up by name.
    for (const Json& lists : book["shots"])
        shots.emplace(lists.Name(), std::make_shared<PosetionShotSuccessFailList>(ShotsIn(lists)));

    plays.list = PlaysIn(book["list"], shots);
    // The first play gets speech 1, the second 2, to match the numbers that Find takes. Plays in
    // the other lists keep what the book gives them.
    for (size_t n = 0; n < plays.list.size();
         n++)  // the commentator has words for each number, unless the play borrows another's
        if (plays.list[n].speech == 0) plays.list[n].speech = int(n) + 1;
    plays.posetionStart = PlaysIn(book["posetionStart"], shots);
    plays.posetionPass = PlaysIn(book["posetionPass"], shots);
    plays.posetionFoulAtArc = PlaysIn(book["posetionFoulAtArc"], shots);
    plays.posetionSetPlay = PlaysIn(book["posetionSetPlay"], shots);
    for (const Json& skill : book["skillPosetionList"]) plays.skillPosetionList.push_back(PlaysIn(skill, shots));
    plays.posetionFreeThrow = PlayIn(book["posetionFreeThrow"], shots);
    return plays;
}

}  // namespace

std::optional<float> Posetion::UntilShot() const {
    // Each attacker's actions run one after another, so a shot begins when the durations before it
    // have passed: after 1.2 and 0.5 seconds it begins at 1.7. The earliest of the side counts,
    // and without a shot the result is empty.
    std::optional<float> soonest;
    for (const Man& man : teamLeft) {
        float begins = 0;
        for (const PlayerAction& action : man.actionList) {
            if (IsShot(action.action) && (!soonest || begins < *soonest)) soonest = begins;
            begins += action.duration;
        }
    }
    return soonest;
}

const PosetionList& PosetionList::Get() {
    // The book is read at the first call and then stays unchanged until the program ends, so
    // pointers into it can be kept.
    static const PosetionList book = ReadBook();
    return book;
}

int PosetionList::SkillPoint(int skill) const {
    // Skills count from 1. For 0 the subtraction wraps round to a huge number, which fails the
    // size check and gives 0 points. The first way to show a skill speaks for all its ways.
    const size_t place = size_t(skill) - 1;
    return place < skillPosetionList.size() && !skillPosetionList[place].empty()
               ? skillPosetionList[place].front().point
               : 0;
}

const Posetion* PosetionList::Find(std::string_view play) const {
    // "k4b" splits into kind k, number 4 and way 1; "12" has no letter and means the twelfth play
    // of the main list. Without digits the number stays 0 and no play is found.
    const size_t letters = !play.empty() && std::isalpha(play.front());
    const char kind = letters ? play.front() : '0';
    size_t number = 0;
    const char* end = std::from_chars(play.data() + letters, play.data() + play.size(), number).ptr;
    const size_t way = end < play.data() + play.size() ? size_t(*end - 'a') : 0;  // k4b: another way to show k4

    // There is a single free throw play, so only f1 names one.
    if (kind == 'f') return number == 1 ? &posetionFreeThrow : nullptr;
    if (kind == 'k') {
        // Number 0 wraps round when 1 is taken off and fails the check, as does a way sign before
        // 'a'.
        const bool known = number - 1 < skillPosetionList.size() && way < skillPosetionList[number - 1].size();
        return known ? &skillPosetionList[number - 1][way] : nullptr;
    }
    const std::vector<Posetion>* plays = kind == '0'   ? &list
                                         : kind == 's' ? &posetionSetPlay
                                         : kind == 't' ? &posetionStart
                                         : kind == 'i' ? &posetionPass
                                         : kind == 'a' ? &posetionFoulAtArc
                                                       : nullptr;
    // The pointer leads into this list's own vectors, so it is valid only as long as they are
    // unchanged.
    return plays && number - 1 < plays->size() ? &(*plays)[number - 1] : nullptr;
}
