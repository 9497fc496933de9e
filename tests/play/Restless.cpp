/*
 * Plays the game at random as a human would, by touches, waits, restarts and, if asked, network
 * trouble, and records what goes wrong. A seed steers the dice, the language and the starting
 * date. Play runs day after day: each step picks one of the things that can be done at that
 * moment, Check then looks at the result, and the evening goes home to compare client and server
 * before the clock jumps to the next morning. Live moves game and clock together, while Pass moves
 * the clock alone. Faults, steps and the best reach of each control build up in the object, go to
 * a diary as they happen, and are summed up by Report.
 */
#include "tests/play/Restless.h"

#include <malloc.h>

#include <ranges>

#include "engine/canvas/Canvas.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Touches.h"
#include "engine/core/Tween.h"
#include "engine/services/Calendar.h"
#include "engine/services/Random.h"
#include "game/api/Account.h"
#include "game/api/Gifts.h"
#include "game/api/HttpRequest.h"
#include "game/core/GameInfo.h"
#include "game/core/GameProperty.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/onboarding/TutorialController.h"
#include "game/records/Account.h"
#include "game/team/Town.h"
#include "tests/play/PlayTest.h"

using VX::Http::HttpRequest;

namespace {

constexpr double hour = 3600, day = 24 * hour;
// Indexed by the reach, so the order has to follow the enum from far to near. Know relies on the
// same order when it keeps the greater of two.
constexpr const char* nearness[] = {"never seen", "closed", "in reach", "pressed"};  // Restless::Reach

template <class Visit>
void EachSeen(const Visit& visit) {
    for (Object* root : World::roots)
        root->Each([&](Object& object) {
            if (!object.Active()) return;
            if (auto* element = object.Get<Element>()) visit(*element);
        });
}

// The far edges are outside: on a glass 1080 wide, a middle at x = 0 counts and one at x = 1080
// doesn't.
bool IsOnGlass(const Element& element) {
    const glm::vec2 middle = element.Middle();
    return middle.x >= 0 && middle.y >= 0 && middle.x < float(Screens::Shared().width) &&
           middle.y < float(Screens::Shared().height);
}

/// A finger in its middle would move it.
bool IsInFront(const Scroll* list) {
    // Each element visited sets this anew, so the last one decides. The walk is told to end at the
    // list's own content, at anything with a look and at any control, since those would take the
    // touch first. Without a list the answer is false.
    bool front = false;
    if (list)
        Canvas::EachAt(list->Middle(), [&](const Element& element) {
            front = element.object().GetAbove<Scroll>() == list;
            return front || element.node.look || element.Get<Control>();
        });
    return front;
}

/// Everything that can be seen but figures, which may run by themselves. Dollars count: training all five of a rich
/// club takes minutes.
size_t Sight() {
    // Check compares this from step to step to notice when nothing changes any more. List
    // positions are part of it, so scrolling counts as a change, while a countdown in a text
    // doesn't, as its digits are left out.
    std::string all = Scenes::Active() + std::to_string(VX::Data::Account.money);
    EachSeen([&](const Element& element) {
        all += element.object().name;
        // The texts are UTF-8, and isdigit is undefined for the negative values that a plain char
        // can have there, hence the cast.
        if (const auto* text = dynamic_cast<const Text*>(&element))
            std::ranges::copy_if(text->Get(), std::back_inserter(all),
                                 [](char c) { return !std::isdigit(uint8_t(c)); });
        if (const auto* image = dynamic_cast<const Image*>(&element)) all += image->PictureName();
        if (const auto* list = dynamic_cast<const Scroll*>(&element)) all += std::to_string(list->Position());
    });
    return std::hash<std::string>()(all);
}

/// Which screens there are, from the back to the front.
std::string Standing() {
    std::string all;
    EachSeen([&](const Element& element) {
        if (element.self) all += (all.empty() ? "" : ", ") + element.object().name;
    });
    return all;
}

/// Controls that can't be reached on this system.
bool IsBeyondReach(const std::string& control) {
    // These are beginnings of the names that NameOf builds: "MsgBox/" covers all controls of that
    // screen, "PopupBuilt/btnWatchAd" just those whose names start so. Know drops them, so they
    // don't show up as unpressed in the report.
    static const std::vector<std::vector<const char*>> all = {
        {"UITestMenu/", "MsgBox/", "PageEvent/btnTests"},  // for whoever develops the game
        {"SignIn/btnApple", "SignIn/btnFacebook", "SignIn/btnGoogle"},
        {"Setting/btnApple", "Setting/btnFacebook", "Setting/btnGoogle", "Setting/btnLogout"},  // nobody to ask
        {"PopUpController/"},       // the title tells of a new version, or that a player is locked out
        {"MinigameRetry/"},         // the map of stages has taken its place
        {"PopupTraining/"},         // the way to a training leads past it
        {"PopupBuilt/btnWatchAd"},  // the server never takes the game centre's coins
        {"PopupUserArenaTier/"}};   // with so few clubs, each place in the arena pays
    return std::ranges::any_of(all | std::views::join, [&](const char* one) { return control.starts_with(one); });
}

// Looks at the first entry of press alone. Empty if there is no control, no entry or no operation
// in it.
std::string_view OperationOf(const Element& element) {
    const auto* control = element.Get<Control>();
    return control && !control->press.empty() && control->press[0].operation ? control->press[0].operation->name : "";
}

/// By a red dot, or as a gift that waits.
bool Calls(const Element& element) {
    // These have to match the whole name of a part, whereas "alarm" is enough as a beginning. One
    // active part anywhere below the element suffices.
    constexpr const char* signs[] = {"whiteBox", "panelFree"};
    bool calls = false;
    element.object().Each([&](const Object& part) {
        calls |= part.Active() && (part.name.starts_with("alarm") || std::ranges::count(signs, part.name));
    });
    return calls;
}

/// Without what is free again, and only waits for the next one who asks.
int MegabytesInUse() {
    const struct mallinfo2 all = mallinfo2();
    // From bytes to whole megabytes, rounded down: 150,000,000 bytes give 143. Large blocks that
    // malloc maps on their own are in hblkhd and not in uordblks, so both are added.
    return int((all.uordblks + all.hblkhd) >> 20);
}

}  // namespace

Restless::Restless(const std::filesystem::path& folder, const Life& life)
    : folder(folder),
      life(life),
      dice(life.seed),
      diary(std::filesystem::temp_directory_path() /
            ("restless-" + std::to_string(life.seed) + (life.trouble ? "-trouble.txt" : ".txt"))) {
    // The destructor puts back the value kept in path.
    setenv("PATH", "", 1);  // no browser, mail or reminder comes up on the desktop of whoever runs this
    // The game's own random numbers get the same seed as the dice, or the same steps would lead to
    // different results.
    Random::Seed(life.seed);
    std::filesystem::create_directories(folder);
    // Always the same Mondays, or the same steps would meet other events; there is news for all clubs in March.
    constexpr double inJanuary = 1799049600, inMarch = inJanuary + 70 * day;
    // Even seeds begin in January, odd ones in March. The 70 days between are ten full weeks, so
    // both start on the same day of the week.
    Person::SetTime((life.seed % 2 ? inMarch : inJanuary) + 8 * hour);
    if (!isNew) Person::FoundClub(folder, [this] { LivePast(); });
    AddOffers();
    // Kept before the first StartGame, because DisturbNetwork wraps it and EndGame puts it back.
    post = HttpRequest::post;
    // Lines are just gathered here, under the lock. Check collects them later and passes them to
    // Complain, which works on steps and diary without a lock.
    Log::Listen([this](std::string_view line) {
        const std::lock_guard lock(guard);
        const bool killed = line.find("the club server doesn't run") != line.npos;  // by us
        if (line.starts_with("error") && !killed) errors.emplace_back(line);
    });
    // A control counts as pressed when it reports so itself, not when a finger was aimed at it. So
    // a hit by a blind tap counts, and a press that something else caught doesn't.
    Control::onPress = [this](const Control& control) { Know(*control.Get<Element>(), Pressed); };
    StartGame();
}

// Both callbacks hold this object and have to be gone before it is. The log is let go after the
// person, so errors during the shutdown still find their listener.
Restless::~Restless() {
    Control::onPress = {};
    GameInfo::Property()->useTestForceTotalPosetion = false;
    person = nullptr;
    Log::Listen({});
    setenv("PATH", path.c_str(), 1);
}

void Restless::Play() {
    for (int today = 1; today <= life.days; today++) {
        try {
            if (today == 1 && !isNew) Go("OnDailyMission rewardButton pointChest");
            PlayDay(today);
            daysPlayed++;
        } catch (const std::exception& error) {
            // A day that throws is given up, not the whole run: the fault is noted while the
            // person and the screens are still there, then the game is ended, the night passes and
            // the next day begins with a fresh start. Such a day isn't counted in daysPlayed.
            Complain(error.what() + ("; on the screen are " + Standing()));
            person->Look("restless-" + std::to_string(life.seed) + "-" + std::to_string(steps.size()));
            EndGame(false);
            Night();
            StartGame();
        }
    }
    // Comes after the last day, since it makes screens that play hasn't opened, and their objects
    // would otherwise enter the counts of CheckRoom.
    LearnAllControls();
    for (const auto& [name, reach] : controls) diary << "control\t" << name << "\t" << nearness[reach] << std::endl;
}

// ---------------------------------------------------------------- A day

void Restless::PlayDay(int today) {
    Note("day " + std::to_string(today));
    // The matches are tied to one random step of the day. One day in five has six in a row, the
    // others have one.
    const int match = Chance(life.steps), matchesToday = Chance(5) == 0 ? 6 : 1;
    for (int step = 0; step < life.steps; step++) {
        for (int left = step == match ? matchesToday : 0; left > 0; left--) PlayMatch();
        Step();
        Check();
    }
    Evening();
    // One night in three passes with the game closed, so that it has to catch up from its saved
    // state. On the others it runs on and sees the date change.
    const bool closed = Chance(3) == 0;
    if (closed) EndGame(false);
    Night();
    if (closed) StartGame();
}

void Restless::Step() {
    // One throw is compared with rising limits, so each band begins where the one before ended.
    // With trouble some bands widen: a 7 restarts the game then, but is the back key otherwise.
    const int what = Chance(100);
    if (what < 3) {
        // Between 1 and 300 minutes go by on the clock at once. The game then gets one second to
        // react.
        const double seconds = 60 * (1 + Chance(300));
        Note("waits " + std::to_string(int(seconds / 60)) + " minutes");
        Pass(seconds);
        return Live(1);
    }
    if (what < 5) {
        Note("is called away");
        // The time has to pass between the two calls, so that the game finds a jump in the clock
        // when it resumes.
        Loop::Pause(true);
        person->Wait(0.2f);
        Pass(60 * Chance(200));
        Loop::Pause(false);
        return Live(1);
    }
    if (what < 6 || (life.trouble && what < 9)) {
        // With trouble, three of four ends are sudden. Without it the second throw isn't made at
        // all, as && stops before it.
        EndGame(life.trouble && Chance(4) > 0);
        return StartGame();
    }
    // This doesn't return. The number is below 12 here, so the back key follows at once and the
    // game has to cope with the dead server.
    if (life.trouble && what < 12) {
        Note("the server dies");
        person->KillServer();
    }
    if (what < 16) {
        Note("back key");
        Touches::PressBack();
        return Live(0.5f);
    }
    if (what < 19) return SetOut();
    if (GameInfo::IsPlaying() && what < 50) {
        Note("watches");
        return Live(10);
    }
    Choose();
}

void Restless::Evening() {
    if (Chance(3) == 0) FollowDots();
    // Home has to hold for four seconds before the books are checked. If something opened
    // meanwhile, he goes home again.
    do {  // a late reply may bring something
        GoHome();
        Live(4);
    } while (!IsHome());
    if (PopUpController::IsAnyOpen()) Complain("a popup counts as open, but none is there");
    CheckBooks();
    CheckRoom();
}

void Restless::Night() {
    const double now = Calendar::Now();
    // To the next midnight and then 8 to 10 hours more. From 16:00 with a throw of 1 that is 24 -
    // 16 + 9 = 17 hours, so 9:00 the next day. It also works while the game is closed, when only
    // the clock moves.
    Pass(day - std::fmod(now, day) + (8 + Chance(3)) * hour);
    Note("night");
    if (person) Live(2);
}

// ---------------------------------------------------------------- What he does

std::string Restless::NameOf(const Element& element) {
    // Gives names such as "Setting/btnLogout": the type of the nearest bound screen above, a slash
    // and the object's name. An object called "x" takes the name of its operation, if it has one,
    // to tell such buttons apart. Without a screen around it the plain name remains. The names are
    // keys in controls and touched, and IsBeyondReach compares them as well.
    std::string name = element.object().name;
    if (const std::string_view does = OperationOf(element); name == "x" && !does.empty()) name = does;
    for (const Object* at = element.object().Parent(); at; at = at->Parent())
        if (const auto* around = at->Get<Element>(); around && around->self && around->node.binding)
            return around->node.binding->type + "/" + name;
    return name;
}

// Each choice carries an act that refers to its element, so it has to be used before the screen
// changes. Callers ask anew for each move.
std::vector<Restless::Choice> Restless::Choices() {
    std::vector<Choice> choices;
    EachSeen([&](Element& element) {
        auto* control = element.Get<Control>();
        // Controls outside the glass stay in, as a list may bring them in.
        if (!IsOnGlass(element) && !control) return;
        const auto add = [&](const char* how, auto act) {
            choices.push_back({how + NameOf(element), [=, at = Ref(&element)] { act(*at); },
                               std::string(OperationOf(element)), Calls(element)});
        };
        if (control) {
            if (!control->IsInReach()) {
                // A row scrolled out of sight is offered if its list can be moved. Outside a list
                // there is nothing to pull, and the control is left out.
                if (control->Interactable() && IsInFront(element.object().GetAbove<Scroll>()))
                    add("", [this](Element& button) {
                        // The pulls let time pass, and the list may drop the row meanwhile, so it
                        // is pressed only if it still exists.
                        const Ref<Element> still = &button;
                        Fetch(button);
                        if (still) Press(button);
                    });
                return;
            }
            Know(element, Open);
            // One press in twenty is held for 1.5 seconds, which reaches whatever reacts to a long
            // touch.
            add("", [this](Element& button) { Press(button, Chance(20) ? 0.1f : 1.5f); });
        } else if (IsInFront(dynamic_cast<Scroll*>(&element))) {
            add("pulls ", [this](Element& list) { Drag(list); });
        } else if (dynamic_cast<Input*>(&element)) {
            add("writes into ", [this](Element& line) { Write(dynamic_cast<Input&>(line)); });
        }
    });
    const auto tap = [this](glm::vec2 place) {
        Touches::Down(0, place);
        Live(0.1f);
        Touches::Up(0);
        Live(0.1f);
    };
    // This is there on any screen, so the choices are never empty, and Choose may take one without
    // asking.
    choices.push_back({"anywhere", [=, this] {
                           const auto& glass = Screens::Shared();
                           tap({Chance(glass.width), Chance(glass.height)});
                       }});
    // The number after the dash tells the buildings apart, while Choose cuts it off to weigh them
    // as one kind.
    if (std::ranges::count(choices, "Built/btnGetAll", &Choice::name))  // the town is in front
        for (const auto& slot : Built::Get().slots)
            choices.push_back({"building-" + std::to_string(slot->buildingId), [=, this] { tap(Fetch(*slot)); }});
    return choices;
}

void Restless::Choose(bool curious) {
    // When curious, each choice weighs 1 / (1 + times touched)², divided by how many of its kind
    // there are. Something new weighs 1, after three touches 1/16. Ten new rows of one list get
    // 1/10 each, so a long list doesn't drown the single buttons. When not curious, only the
    // division remains.
    std::vector<Choice> choices = Choices();
    // Up to the first dash, or the whole name if there is none: "building-3" and "building-7" are
    // both "building".
    const auto kind = [](const Choice& choice) { return choice.name.substr(0, choice.name.find('-')); };
    std::map<std::string, int> alike;  // the rows of a list, the buildings of the town
    for (const Choice& choice : choices) alike[kind(choice)]++;
    std::vector<double> weights;
    for (const Choice& choice : choices)
        weights.push_back((curious ? 1 / std::pow(1 + touched[choice.name], 2) : 1) / alike[kind(choice)]);
    // A point on the line of all weights laid end to end. With weights 1, 0.25 and 0.25, a point
    // at 1.1 leaves 0.1 after the first and falls into the second. The loop stops at the last
    // choice whatever rounding leaves over.
    double at = double(Chance(1'000'000)) / 1e6 * std::accumulate(weights.begin(), weights.end(), 0.);
    size_t chosen = 0;
    while (chosen + 1 < choices.size() && (at -= weights[chosen]) > 0) chosen++;
    // Counted and noted before acting, so that if the act throws, the steps already name its
    // cause.
    touched[choices[chosen].name]++;
    Note(choices[chosen].name);
    const bool twice = Chance(8) == 0;
    choices[chosen].act();
    if (twice) {
        // Check knows this note by its "and " and doesn't blame a button for what follows.
        Note("and whatever is there now");
        Touches::Down(0, Touches::Place());
        Live(0.1f);
        Touches::Up(0);
        Live(0.1f);
    }
    // With 0 the next step comes before the game has answered this one.
    constexpr float patience[] = {0, 0.1f, 0.4f, 0.8f, 0.8f, 1.5f, 3};
    Live(patience[Chance(int(std::size(patience)))]);
}

// The element is read before any time passes, so it may vanish under the finger.
void Restless::Press(const Element& element, float seconds) {
    Touches::Down(0, element.Middle());
    Live(seconds);
    Touches::Up(0);
    Live(0.1f);
}

void Restless::Drag(const Element& element) {
    const auto corners = element.Corners();
    // Any two points between opposite corners, so that direction and length vary, down to hardly
    // any movement.
    const auto somewhere = [&] {
        const glm::vec2 part(float(Chance(100)) / 100, float(Chance(100)) / 100);
        return corners[0] + part * (corners[2] - corners[0]);
    };
    Swipe(somewhere(), somewhere());
}

// Pulls the list until the row can be pressed, at most twelve times. The row needs a control and a
// list above it. Callers have to check afterwards whether it still exists.
void Restless::Fetch(const Element& row) {
    const Ref<const Element> still = &row;
    for (int pulls = 0; pulls < 12 && still && !still->Get<Control>()->IsInReach(); pulls++) {
        const Element& list = *still->object().GetAbove<Scroll>();
        const glm::vec2 middle = list.Middle(), room = (list.Corners()[2] - list.Corners()[0]) * 0.4f;
        // Half the distance on either side of the middle makes the finger travel all of it. With
        // the list's middle at 500 and the row at 900, way is -200: the finger goes from 700 to
        // 300 and takes the row to 500. The limit of 0.4 of the size keeps both ends inside the
        // list, so far rows need several pulls.
        const glm::vec2 way = glm::clamp((middle - still->Middle()) * 0.5f, -glm::abs(room), glm::abs(room));
        Swipe(middle - way, middle + way);
        Live(0.5f);
    }
}

glm::vec2 Restless::Fetch(const BuiltSlot& building) {
    const glm::vec2 glass(Screens::Shared().width, Screens::Shared().height), middle = glass * 0.5f;
    const auto place = [&] {
        // Halfway between foot and roof. Worked out anew after each pull, as the picture has
        // moved.
        const glm::vec3 low = building.object().WorldPosition();
        return Built::Get().builtCamera->ToScreen((low + building.Roof()) * 0.5f);
    };
    const auto isFar = [&](glm::vec2 from) {
        // Up to 40% of the width and 25% of the height from the middle is near enough to tap.
        return glm::any(glm::greaterThan(glm::abs(from - middle), glass * glm::vec2(0.4f, 0.25f)));
    };
    for (int pulls = 0; pulls < 8 && isFar(place()); pulls++) {
        // The town is dragged towards the middle, at most a quarter of the glass at a time. For a
        // building at x = 950 on a glass 1000 wide, the finger goes from 500 to 250.
        Swipe(middle, middle + glm::clamp(middle - glm::vec2(place()), -glass * 0.25f, glass * 0.25f));
        Live(0.5f);
    }
    return place();
}

void Restless::Swipe(glm::vec2 from, glm::vec2 to) {
    Touches::Down(0, from);
    // Five small moves with time between them, 0.42 seconds in all, so the game sees a finger
    // travel rather than jump. The last pause lets it handle the final move before the finger
    // lifts.
    for (int moves = 1; moves <= 5; moves++) {
        Live(0.07f);
        Touches::Move(0, from + (to - from) * (float(moves) / 5));
    }
    Live(0.07f);
    Touches::Up(0);
}

void Restless::Write(Input& line) {
    const Ref<Input> still = &line;
    Press(line);
    // Empty, with a space, with letters outside ASCII, with markup and quotes, and long: the cases
    // where names tend to break something.
    constexpr const char* words[] = {"",    "Dunk", "Hoops23", "BUZZER",  "12345",
                                     "a b", "Ünï",  "篮球",    "<b>&\"'", "verylongnameindeed"};
    // The press may have closed the screen or been caught by something else. Then there is nothing
    // to write into.
    if (!still || Input::Focused() != still.Get()) return;
    while (!line.Get().empty()) line.Erase();
    line.Type(words[Chance(int(std::size(words)))]);
}

bool Restless::IsHome() {
    // Asks whether the button is among the choices, not whether the lobby is loaded.
    return std::ranges::any_of(Choices(),
                               [](const Choice& choice) { return choice.name == "PanelMainPage/btnOption"; });
}

/// Takes the ways back, or else any way.
void Restless::GoHome() {
    Note("goes home");
    const auto isInside = [] {
        constexpr const char* before[] = {"Title", "Story", "CreateTeam"};
        return std::ranges::find(before, Scenes::Active()) == std::end(before);
    };
    if (person->Sees("teamName")) person->Find("teamName").GetBelow<Input>()->Set("Hoops23");  // his own may be refused
    person->GoOnUntil(isInside, "lobby");
    // Guides lead a long way, and the games of a whole day may lie before home.
    for (int tries = 0; tries < 3000; tries += Tour::IsOn() ? 1 : 5) {
        if (IsHome()) {
            // Something may still open over the lobby, so home counts only if it lasts a second.
            Live(1);
            if (IsHome()) return;
        }
        const bool stopped = Clock::scale == 0;  // under an advert
        const bool moves = idle < 3;             // else Mira waits for a tap
        if (GameInfo::IsPlaying() && moves && !stopped && !PopUpController::IsAnyOpen()) {
            // Three times in four he watches, else he tries a button.
            Chance(4) ? Live(10) : Choose();  // some of its buttons are rarely open
            Check();
            continue;
        }
        const auto choices = Choices();
        const auto tab = std::ranges::find_if(choices, [](auto& c) { return c.name.ends_with("/bottomButtonPlay"); });
        // The last one found wins. EachSeen runs from back to front, so that is the foremost.
        const Element* on = nullptr;  // what automatic play would press
        EachSeen([&](const Element& element) {
            if (element.Get<WayOn>() && element.Get<Control>()->IsInReach()) on = &element;
        });
        const int way = Chance(3);
        // A button that leads on is taken half the time. Otherwise a guide mostly gets any choice,
        // and the rest is split evenly between back key, play tab and chance. So no single way
        // that leads nowhere can hold him for good.
        if (on && Chance(2)) {
            Note(NameOf(*on));
            Press(*on);
        } else if (Tour::IsOn() && Chance(8)) {
            // Not curious here: the weights leave out what was touched before, or a way back that
            // was used often would hardly be taken again.
            Choose(false);
        } else if (way == 0) {
            Note("back key");
            Touches::PressBack();
        } else if (way == 1 && tab != choices.end()) {
            Note(tab->name);
            tab->act();
        } else {
            Choose(false);
        }
        Live(1);
        Check();
    }
    throw std::runtime_error("in the scene " + Scenes::Active() + ", nothing leads home");
}

void Restless::PlayMatch() {
    GoHome();
    // No match can be started now, which is no fault, so the step goes on without one.
    if (!person->Find("btnRegularGame").Get<Button>()->Interactable()) return;
    Note("wants to play a match");
    // A guide may step in before the match. Then it isn't counted as one.
    person->GoOnUntil([] { return GameInfo::IsPlaying() || Tour::IsOn(); }, "match");
    matches += GameInfo::IsPlaying();
    HaveLuck();
}

// ---------------------------------------------------------------- What happens to him

void Restless::Live(float seconds) {
    person->Wait(seconds);
    Pass(double(seconds));
}

/// Lets time pass on the player's clock and on the server's.
void Restless::Pass(double seconds) { Person::SetTime(Calendar::Now() + seconds); }

void Restless::StartGame() {
    Note("starts the game");
    // Each seed plays in another language.
    constexpr const char* languages[] = {"EN", "DE",     "AR", "RU", "FR", "KR", "JP",
                                         "CN", "CN_OLD", "ES", "PT", "TR", "IT"};
    // Seed 15, for example, leaves 2 of 13 and so plays in "AR".
    person = std::make_unique<Person>(Person::Device{folder, languages[life.seed % std::size(languages)]});
    person->isNew = true;  // to whatever he hasn't been shown yet
    GameInfo::Property()->useTestForceTotalPosetion = true;
    GameInfo::Property()->testTotalPosetion = 2;
    // Set once the person exists, so its construction still uses the ordinary post.
    if (life.trouble) DisturbNetwork();
    Live(1);
}

/// Who is killed neither writes anything nor says goodbye.
void Restless::EndGame(bool killed) {
    Note(killed ? "the game dies" : "ends the game");
    // Destroying the person runs an orderly shutdown. To make that look like a sudden death, the
    // saved files are put aside first, requests sent meanwhile are dropped without an answer, and
    // the files are laid back over what the shutdown wrote.
    const std::filesystem::path kept = folder.string() + "-kept";
    const auto copy = [](const std::filesystem::path& from, const std::filesystem::path& to) {
        std::filesystem::create_directories(to);
        for (const auto& file : std::filesystem::directory_iterator(from))
            if (file.path().extension() == ".json")
                std::filesystem::copy_file(file, to / file.path().filename(),
                                           std::filesystem::copy_options::overwrite_existing);
    };
    if (killed) {
        copy(folder, kept);
        HttpRequest::post = [](auto&, auto&, auto) {};
    }
    person = nullptr;
    // Also removes the disturbance. StartGame sets it up again.
    HttpRequest::post = post;
    if (!killed) return;
    copy(kept, folder);
    std::filesystem::remove_all(kept);
}

/// A tenth of all requests or replies is lost, comes twice, comes late or is garbled.
void Restless::DisturbNetwork() {
    HttpRequest::post = [this, usual = post](const std::string& uri, const Form& form,
                                             std::function<void(Http::Reply)> done) {
        constexpr const char* kinds[] = {"isn't sent", "gets no reply", "is sent twice", "is late",
                                         "gets a garbled reply"};
        // Five of fifty numbers stand for a trouble, the others let the request through. Each kind
        // so has a chance of 1 in 50.
        const size_t trouble = size_t(Chance(50));
        const std::string name = uri.substr(uri.rfind('/'));
        // Undisturbed requests go to the diary alone, or they would crowd the moves out of the
        // last steps that Complain quotes.
        trouble < std::size(kinds) ? Note(name + " " + kinds[trouble]) : void(diary << "    " << name << std::endl);
        switch (trouble) {
            case 0:
                return AnswerLater([=] { done({Http::Outcome::NoConnection, ""}); });
            case 1:
                // The server has done its part, but the client hears of no connection and may ask
                // again.
                return usual(uri, form, [=](auto) { done({Http::Outcome::NoConnection, ""}); });
            case 2:
                // The repeat is sent once the first answer is there, and the client gets just the
                // second. Requests with a "reqseq" have to be answered the same both times. Others
                // may differ, and a lost connection proves nothing.
                return usual(uri, form, [=, this](const Http::Reply& first) {
                    usual(uri, form, [=, this](const Http::Reply& second) {
                        const bool counted =
                            std::ranges::any_of(form.Fields(), [](auto& f) { return f.first == "reqseq"; });
                        if (counted && first.text != second.text && second.outcome != Http::Outcome::NoConnection &&
                            first.outcome != Http::Outcome::NoConnection)
                            Complain(name + " answers a repeat differently");
                        done(second);
                    });
                });
            case 3:
                return void(AfterReal(2.5f, [=] { usual(uri, form, done); }));
            case 4:
                return usual(uri, form, [=](Http::Reply reply) {
                    // Half of the text with a foreign ending, while the outcome still says what
                    // the server gave.
                    reply.text = reply.text.substr(0, reply.text.size() / 2) + "<html>";
                    done(reply);
                });
        }
        usual(uri, form, done);
    };
}

// ---------------------------------------------------------------- What must hold

void Restless::Check() {
    std::vector<std::string> heard;
    {
        const std::lock_guard lock(guard);
        // Taken out in one go, so the lock isn't held while Complain works.
        heard.swap(errors);
    }
    for (const std::string& error : heard) Complain(error);
    // What is only closed for a while says so by the same notice, from a button of that name.
    const bool notice = person->Sees("NotProgressPopUp");
    // One complaint for as long as the notice stays up. Steps that name no particular button are
    // left out, since there is nothing to blame.
    if (notice && !std::exchange(noticed, notice) && !steps.back().ends_with("InvisibleButton") &&
        !steps.back().starts_with("and ") && steps.back() != "anywhere")
        Complain("not open yet: " + steps.back());
    noticed = notice;

    const size_t sight = Sight();
    // Counts the checks in a row that found the same sight. GoHome reads it too, to stop waiting
    // for a match that has come to a halt.
    idle = sight == lastSight ? idle + 1 : 0;
    lastSight = sight;
    if (idle == 30)  // Mira may be waiting for the one man who is ready
        for (int card = 0; person->Sees("players", card); card++) person->Tap("players", card);
    // At 30 the cards were tried once. Ten more checks without a change, and the day is given up.
    // The count goes back to 0 first, or the next day would start out stuck.
    if (idle > 40) {
        idle = 0;
        throw std::runtime_error("nothing changes anything in the scene " + Scenes::Active());
    }
    EachSeen([&](const Element& element) {
        const std::string& name = element.object().name;
        // Bit 1 means the dot was seen lit, bit 2 below that it was gone at a later look. A value
        // of 1 at the end is a dot that never went out, 3 one that did.
        if (name.starts_with("alarm")) dots[name] |= 1;
        if (element.self) screens.insert(name);
        const auto* text = dynamic_cast<const Text*>(&element);
        if (text && IsOnGlass(element) && text->node.text.IsCut())
            cutTexts.insert(NameOf(element) + ": " + text->Get());
    });
    for (auto& [name, seen] : dots)
        if (!person->Sees(name)) seen |= 2;
    LearnControls();
}

void Restless::Know(const Element& control, Reach reach) {
    const std::string name = NameOf(control);
    if (IsBeyondReach(name)) return;
    // Only ever rises: a control once pressed stays so when its screen closes.
    Reach& known = controls[name];
    known = std::max(known, reach);
}

void Restless::LearnControls() {
    for (const Object* root : World::roots)
        root->Each([&](const Object& object) {
            // Gives the two lowest grades. The higher ones come from Choices and from the press
            // itself.
            if (object.Get<Control>()) Know(*object.Get<Element>(), object.Active() ? Closed : Hidden);
        });
}

void Restless::LearnAllControls() {
    // What is made may hold further screens to make, so rounds go on until one makes nothing.
    for (bool more = true; more;) {
        std::vector<Object*> all;
        // Collected first, because making a screen adds objects to the tree that is being walked.
        for (Object* root : World::roots) root->Each([&](Object& object) { all.push_back(&object); });
        more = std::ranges::count_if(all, [](Object* object) {
            const auto* place = object->Get<Element>();
            return place && !place->self && Screens::Make(*object);
        });
    }
    LearnControls();
}

/// Client and server have to agree on what the club has. Called when nothing is under way.
void Restless::CheckBooks() {
    // Taken before the questions below, whose replies write over the client's own figures.
    const std::string here = PlayTest::Purse();
    const auto& account = VX::Data::Account;
    if (Hub().gem.target != account.cash || Hub().coin.target != account.money || Hub().ball.target != account.ball)
        Complain(Log::Line("the top bar shows ", Hub().gem.target, " gems, ", Hub().coin.target, " dollars, ",
                           Hub().ball.target, " balls, but there are ", account.cash, ", ", account.money, ", ",
                           account.ball));
    // The questions go out undisturbed, or a garbled or lost reply would look like a difference in
    // the books.
    const auto disturbed = std::exchange(
        HttpRequest::post, [](const std::string& uri, const Form& form, auto done) { Http::Post(uri, form, 3, done); });
    Person::Ask(VX::Http::Account::Login);
    Person::Ask(VX::Http::Account::GetInfo);
    Person::Ask(VX::Http::Inventory::List);
    HttpRequest::post = disturbed;
    if (const std::string there = PlayTest::Purse(); there != here)
        Complain("the client has " + here + "\n  the server     " + there);
}

/// Screens and worlds stay once they are made, so a day needs what he has looked at since the game began. Over some
/// weeks, the least of it must remain the same.
void Restless::CheckRoom() {
    // Here weeks is a number of evenings, 21 for three weeks, and more is in megabytes.
    constexpr int mostObjects = 20'000, weeks = 21, more = 80;
    int objects = 0;
    for (Object* root : World::roots) root->Each([&](Object&) { objects++; });
    megabytes.push_back(MegabytesInUse());
    diary << "    " << objects << " objects, " << megabytes.back() << " MB" << std::endl;
    if (objects > mostObjects) Complain("there are " + std::to_string(objects) + " objects");
    // Two spans that don't overlap need 42 evenings. If the least of the first 21 was 300 MB, a
    // least of 380 in the last 21 still passes and 381 is a fault. The minimum is used because a
    // single evening may be high for good reasons.
    if (megabytes.size() < 2 * weeks) return;
    const std::span all(megabytes);
    if (std::ranges::min(all.last(weeks)) > std::ranges::min(all.first(weeks)) + more)
        Complain("the game needs ever more memory");
}

// The number in the diary is the count of steps so far, the same that Complain gives, so a fault
// can be found there.
void Restless::Note(const std::string& step) {
    steps.push_back(step);
    const auto& popup = PopUpController::curOpenPopup;
    diary << steps.size() << " " << step << (popup ? "\t\t[" + popup->object().name + "]" : "") << std::endl;
}

void Restless::Complain(const std::string& fault) {
    diary << "FAULT " << fault << std::endl;
    // The diary gets every occurrence, the list of faults just the first. The text is the key, so
    // two faults that differ in a figure count as two.
    if (!known.insert(fault).second) return;
    std::string told =
        fault + "\n  seed " + std::to_string(life.seed) + ", step " + std::to_string(steps.size()) + ", after:";
    // The last twelve steps, or all if there are fewer. The minimum keeps the unsigned subtraction
    // from wrapping: 30 steps start at 18, 5 steps at 0.
    for (size_t step = steps.size() - std::min<size_t>(steps.size(), 12); step < steps.size(); step++)
        told += "\n    " + steps[step];
    faults.push_back(told);
}

std::string Restless::Report() const {
    std::ostringstream all;
    all << daysPlayed << " days, " << matches << " matches, " << steps.size() << " steps, " << touched.size()
        << " different things touched\n"
        << std::ranges::count(controls, Pressed, &decltype(controls)::value_type::second) << " of " << controls.size()
        << " controls pressed\n";
    for (const auto& [name, reach] : controls)
        if (reach != Pressed) all << "never pressed: " << name << ", " << nearness[reach] << "\n";
    for (const auto& [name, seen] : dots)
        if (seen == 1) all << "never went out: " << name << "\n";
    for (const auto& text : cutTexts) all << "cut: " << text << "\n";
    all << "seen:";
    for (const auto& name : screens) all << " " << name;
    all << "\n";
    for (const auto& [name, times] : touched) all << times << "\t" << name << "\n";
    return all.str();
}
