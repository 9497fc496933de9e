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
#include "game/api/NetworkManager.h"
#include "game/core/kuJsonTable.h"
#include "game/onboarding/Tables.h"

namespace {

constexpr float frame = 1 / 15.f;

/// Screens name objects after their field; the key of a text follows after a dot.
bool IsCalled(const Object& object, const std::string& name) {
    const std::string &own = object.name, key = "." + name;
    return own == name || own.starts_with(name + ".") || own.ends_with(key);
}

Object* Seen(const std::string& name, int number) {
    std::vector<Object*> found;
    for (Object* root : World::roots)
        root->Each([&](Object& object) {
            if (object.Active() && IsCalled(object, name)) found.push_back(&object);
        });
    const size_t wanted = number == Person::front ? found.size() - 1 : size_t(number);
    return wanted < found.size() ? found[wanted] : nullptr;
}

std::string Prepare(const Person::Device& device) {
    Resources::AddFolder(BUILT_ASSETS);
    PlayerFiles::SetFolder(device.folder);
    Preferences::Load();
    kuJsonTable::setLocalCode(device.language);
    LoadTables();
    return device.language;
}

}  // namespace

Person::Person(const Device& device)
    : server({"--data", device.folder / "clubs"}),
      app({"play", device.width, device.height, false, Prepare(device), BUILT_ASSETS}),
      place(device.language + "-" + std::to_string(device.width) + "x" + std::to_string(device.height) + "-") {
    Screens::Shared().words = [](const std::string& key) {
        const size_t dot = key.find('.');
        return kuJsonTable::getLocalData(key.substr(0, dot), key.substr(dot + 1));
    };
    NetworkManager::_addrGameServer = server.address;
    NetworkManager::_sessionKey.clear();
    NetworkManager::_reqSeq = 0;
    Scenes::Load("Title");
    Step();
}

Person::~Person() { Preferences::Save(); }

/// An answer takes no game time.
void Person::Step() {
    app.Step(frame);
    while (Http::Pending() > 0) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Http::Poll();
    }
}

void Person::Wait(float seconds) {
    for (float passed = 0; passed < seconds; passed += frame) Step();
}

void Person::WaitFor(const std::function<bool()>& event, const std::string& what, float patience) {
    for (float passed = 0; !event(); passed += frame) {
        if (passed > patience) throw std::runtime_error("in the scene " + Scenes::Active() + ", there is no " + what);
        Step();
    }
}

bool Person::Sees(const std::string& name, int number) { return Seen(name, number); }

Object& Person::Find(const std::string& name, int number) {
    WaitFor([&] { return Seen(name, number); }, name);
    return *Seen(name, number);
}

void Person::Tap(const std::string& name, int number) {
    Find(name, number);
    Wait(0.5f);  // a person waits until it stands still
    const glm::vec2 middle = Find(name, number).Get<Element>()->Middle();
    Touches::Down(0, middle);
    Wait(0.1f);
    Touches::Up(0);
    Wait(0.1f);
}

void Person::Write(const std::string& name, const std::string& text) {
    Tap(name);
    auto* line = Find(name).GetBelow<Input>();
    while (!line->Get().empty()) line->Erase();
    line->Type(text);
    Step();
}

std::string Person::Read(const std::string& name) { return Find(name).GetBelow<Text>()->Get(); }

void Person::Look(const std::string& picture) {
    if (const char* folder = std::getenv("PLAY_PICTURES"))
        app.Picture().SavePng(std::filesystem::path(folder) / (place + picture + ".png"));
}
