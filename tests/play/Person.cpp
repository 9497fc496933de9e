/*
 * Drives the running game from a test through the names of its objects, with fake touches instead
 * of a mouse. Waiting, tapping and finding come down to Step, which moves game time on by one
 * frame and then polls until no request is pending, so that tests see settled answers. Finding a
 * thing is a search through World::roots, repeated after each step until it turns up or patience
 * ends in an exception. The network and account state is shared by the whole process, so the
 * constructor resets it for each new Person. What a club has done stays in the device's folder,
 * where a later Person can pick it up.
 */
#include "tests/play/Person.h"

#include <chrono>
#include <thread>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Touches.h"
#include "engine/services/Files.h"
#include "engine/services/Http.h"
#include "engine/services/Preferences.h"
#include "engine/sound/SoundSource.h"
#include "game/api/Account.h"
#include "game/api/NetworkManager.h"
#include "game/api/Player.h"
#include "game/core/GameInfo.h"
#include "game/core/kuJsonTable.h"
#include "game/onboarding/Tables.h"
#include "game/records/Record.h"

namespace {

const float frame = std::getenv("PLAY_SOUNDS") ? 1 / 60.f : 1 / 15.f;  // ears are quicker than eyes

/// Screens name objects after their field; the key of a text follows after a dot.
bool IsCalled(const Object& object, const std::string& name) {
    const std::string &own = object.name, key = "." + name;
    // The dot keeps "list" from matching "listTitle", while "list.Common_Lang.SAVE" answers to
    // "list" as well as to "Common_Lang.SAVE".
    return own == name || own.starts_with(name + ".") || own.ends_with(key);
}

Object* Seen(const std::string& name, int number) {
    std::vector<Object*> found;
    for (Object* root : World::roots)
        root->Each([&](Object& object) {
            if (object.Active() && IsCalled(object, name)) found.push_back(&object);
        });
    // The front thing is the last one found. With nothing found, size() - 1 wraps round to the
    // largest size_t, which fails the range check below and gives nullptr.
    const size_t wanted = number == Person::front ? found.size() - 1 : size_t(number);
    return wanted < found.size() ? found[wanted] : nullptr;
}

// Returns the language so that it can run inside the initialiser of `app`, before the App is
// built. The folder is set before the preferences are loaded, and the language before the tables.
std::string Prepare(const Person::Device& device) {
    Resources::AddFolder(BUILT_ASSETS);
    PlayerFiles::SetFolder(device.folder);
    Preferences::Load();
    kuJsonTable::setLocalCode(device.language);
    LoadTables();
    return device.language;
}

}  // namespace

void Person::FoundClub(const std::filesystem::path& folder, const std::function<void()>& since) {
    Prepare({folder});
    // This server lives only as long as the function, but it uses the same "clubs" and "clock"
    // paths as a Person's own server, which is how the club is handed over.
    const ClubServer server({"--data", folder / "clubs", "--clock", folder / "clock"});
    if (server.address.empty()) throw std::runtime_error("the tests run in the project's own folder");
    NetworkManager::_addrGameServer = server.address;
    const std::string nick = "Hoops23";
    Ask(VX::Http::Account::Create, nick);
    Ask(VX::Http::Account::Login);
    Ask(VX::Http::Account::UpdateThum, 7);
    Ask(VX::Http::Player::AddNewPlayer, std::vector{1, 2, 3, 1, 4});
    // Runs while the server is still up and the club is logged in, so `since` can use Ask.
    if (since) since();
    Preferences::Set("NICK", nick);
    Preferences::Set("ServiceAgreement", 1);
    Preferences::Save();
}

// `code` refers to the variable in Ask that the callback fills, so it changes while this loop
// polls. Zero counts as accepted; a number above it throws.
void Person::WaitForAnswer(const std::optional<int>& code) {
    while (!code) {
        Loop::Step(0.01f);
        for (; Http::Pending() > 0; Http::Poll()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    if (*code > 0) throw std::runtime_error("the server refuses with " + std::to_string(*code));
}

// Members are built in the order of their declaration: the server first, then the app, whose
// language argument runs Prepare on the way.
Person::Person(const Device& device)
    : server({"--data", device.folder / "clubs", "--clock", device.folder / "clock"}),
      app({.title = "play",
           .width = device.width,
           .height = device.height,
           .window = false,
           .language = Prepare(device),
           .built = BUILT_ASSETS}),
      place(device.language + "-" + std::to_string(device.width) + "x" + std::to_string(device.height) + "-") {
    Screens::Shared().words = TextForScreen;
    NetworkManager::_addrGameServer = server.address;
    // These outlive a Person, so a second one in the same test would otherwise go on with the
    // session and request number of the first.
    NetworkManager::_sessionKey.clear();
    NetworkManager::_reqSeq = 0;
    VX::Data::ForgetAccount();
    GameInfo::state = GameState::Ready;
    Scenes::Load("Title");
    Step();
}

Person::~Person() { Preferences::Save(); }

/// An answer takes no game time.
void Person::Step() {
    constexpr int blink = 200;  // he sees one step in so many: painting takes far longer than playing
    // Steps 200, 400 and so on are painted. Painting is switched on again after the step, because
    // Look steps the app directly and needs the picture.
    app.draws = ++steps % blink == 0;
    app.Step(frame);
    app.draws = true;
    Listen();
    while (Http::Pending() > 0) {
        std::this_thread::sleep_for(std::chrono::microseconds(100));
        Http::Poll();
    }
}

void Person::Listen() {
    static const char* file = std::getenv("PLAY_SOUNDS");
    if (!file) return;
    // Opened once for the process and only when PLAY_SOUNDS is set. Both the stream and `time`
    // carry on from one Person to the next, so the times in the file keep rising.
    static std::ofstream sounds(file);
    static double time = 0;
    time += frame;
    for (const auto& [id, clip, volume] : Sounds::Now())
        sounds << time << '\t' << id << '\t' << volume << '\t' << clip << '\n';
}

void Person::Wait(float seconds) {
    // Rounds up to whole frames: at 1/15 s, Wait(0.1f) makes two steps, and Wait(0) makes none.
    for (float passed = 0; passed < seconds; passed += frame) Step();
}

void Person::WaitFor(const std::function<bool()>& event, const std::string& what, float patience) {
    // The event is asked before the first step, so something already true costs no game time.
    // Patience is counted in game seconds, not in real ones.
    for (float passed = 0; !event(); passed += frame) {
        if (passed > patience) throw std::runtime_error("in the scene " + Scenes::Active() + ", there is no " + what);
        Step();
    }
}

bool Person::Sees(const std::string& name, int number) { return Seen(name, number); }

Object& Person::Find(const std::string& name, int number) {
    WaitFor([&] { return Seen(name, number); }, name);
    // No step lies between the wait and this second search, so it finds what the wait has just
    // seen.
    return *Seen(name, number);
}

void Person::Tap(const std::string& name, int number) {
    Find(name, number);
    Wait(0.5f);  // a person waits until it stands still
    // Searched anew, since during the half second the thing may have been replaced or another of
    // that name may have come to the front.
    Touch(Find(name, number));
}

void Person::Touch(Object& thing) {
    const glm::vec2 place = thing.Get<Element>()->Middle();
    // A second tap would turn a toggle back, so those get one even from the impatient. The place
    // is kept from before, so the second tap lands there even if the first has removed the thing.
    for (int taps = impatient && !thing.Get<Toggle>() ? 2 : 1; taps > 0; taps--) {
        Touches::Down(0, place);
        Wait(0.1f);
        Touches::Up(0);
        Wait(0.1f);
    }
}

void Person::Write(const std::string& name, const std::string& text) {
    Tap(name);
    auto* line = Find(name).GetBelow<Input>();
    while (!line->Get().empty()) line->Erase();
    line->Type(text);
    Step();
}

std::string Person::Read(const std::string& name) { return Find(name).GetBelow<Text>()->Get(); }

void Person::GoOnUntil(const std::function<bool()>& event, const std::string& what) {
    // The first row whose `sees` is visible wins, so the order is a priority. `taps` may hold
    // several names parted by spaces, or none, and `number` picks among things of the same name: 6
    // is the seventh entry of the list.
    static constexpr struct {
        const char *sees, *taps;
        int number = front;
    } road[] = {{"maintenancePopup", ""},             // goes by itself
                {"msgPopup", "Common_Lang.CONFIRM"},  // what comes before everything else stands first
                {"messagePopup", "Common_Lang.CONFIRM"},
                {"popupServiceAgreement", "toggleServiceAgreement togglePrivacyPolicyAgreement"},
                {"btnX", "btnX"},
                {"btnStart", "btnStart"},
                {"objTeamCreate", "objTeamCreate"},
                {"StoryScene", "StoryScene"},
                {"selectTeam", "list", 6},
                {"confirmSelectTeam", "Common_Lang.CONFIRM"},
                {"teamName", "Common_Lang.CONFIRM"},
                {"panelSelect", "selectList", 0},
                {"selectPlayer", "Common_Lang.CONFIRM"},
                {"benchPlayer", "Common_Lang.CONFIRM"},
                {"panelTeamCreateDone", "panelTeamCreateDone"},
                {"panelNext", "Common_Lang.CONFIRM"},
                {"tapToContinue", "tapToContinue"},
                {"pageStrength", "Common_Lang.CONFIRM"},
                {"gameResultStat", "Common_Lang.CONFIRM"},
                {"btnConfirm", "btnConfirm"},
                {"btnGameStart", "btnGameStart"},
                {"btnRegularGame", "btnRegularGame"}};
    // At 1/15 s a round waits 11 steps, about 0.73 s, so 600 rounds give up after some 440 game
    // seconds, plus the time for taps.
    for (int steps = 0; steps < 600; steps++) {
        for (float passed = 0; passed < 0.7f; passed += frame) {  // what closes needs a moment to go
            if (event()) return;
            Step();
        }
        const auto next = std::ranges::find_if(road, [&](const auto& part) { return Sees(part.sees); });
        if (next == std::end(road)) continue;
        Look(std::string("on-") + next->sees);
        // Seen is used instead of Find, so a name that is missing is passed over instead of
        // throwing after a wait.
        std::istringstream things(next->taps);
        for (std::string thing; things >> thing;)
            if (Object* seen = Seen(thing, next->number)) Touch(*seen);
    }
    Look("stuck");
    throw std::runtime_error("in the scene " + Scenes::Active() + ", nothing leads to the " + what);
}

void Person::Look(const std::string& picture) {
    const char* folder = std::getenv("PLAY_PICTURES");
    if (!folder) return;
    // Steps of no length paint without moving the game on, and they bypass Person::Step with its
    // sounds and its polling. The file is then called something like "EN-270x480-on-btnX.png".
    for (int frames = 0; frames < 2; frames++) app.Step(0);  // what a camera sees comes a frame later
    app.Picture().SavePng(std::filesystem::path(folder) / (place + picture + ".png"));
}
