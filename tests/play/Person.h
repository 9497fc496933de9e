/// Plays the game like a person who is told what stands on the screen: finds things by the name that their screen gives
/// them, or by the key of their text, taps and reads them. Of several, `number` counts from 0; else it is the front
/// one. The club server is the real one, and the clock runs as fast as the machine can.
#pragma once

#include "engine/app/App.h"
#include "engine/json/Json.h"
#include "game/api/ClubServer.h"

class Person {
public:
    static constexpr int front = -1;
    struct Device {
        std::filesystem::path folder;  // what the game keeps there lives on
        std::string language = "EN";
        int width = 270, height = 480;
    };
    /// Makes a club there without showing a screen: "Hoops23" with the seventh crest, which has had the day's
    /// gift. `since` may ask the server for what has happened to it since.
    static void FoundClub(const std::filesystem::path& folder, const std::function<void()>& since = {});
    /// Sends a request and waits for its answer, which must not be a refusal.
    template <class Request, class... Arguments>
    static void Ask(const Request& request, const Arguments&... arguments) {
        std::optional<int> code;
        request(arguments..., [&](int errorCode, const Json&) { code = errorCode; });
        WaitForAnswer(code);
    }

    /// On his clock and on the server's. His then stands still until it is set again.
    static void SetTime(double moment);
    static void ResumeTime();

    /// Starts the game, which shows the title.
    explicit Person(const Device& device);
    ~Person();

    /// Waits until a thing of that name can be seen, and throws when it doesn't come.
    Object& Find(const std::string& name, int number = front);
    bool Sees(const std::string& name, int number = front);
    bool impatient = false;  // taps everything twice
    bool isNew = false;      // and is shown round; everybody else has done that before
    /// Seconds between two looks. Ears are quicker than eyes, and so are fingers in a game of skill.
    float frame = std::getenv("PLAY_SOUNDS") ? 1 / 60.f : 1 / 15.f;
    /// Taps with a finger, in the middle of it.
    void Tap(const std::string& name, int number = front);
    /// Taps a line and writes into it.
    void Write(const std::string& name, const std::string& text);
    std::string Read(const std::string& name);
    void PressBack();
    /// Does whatever leads a player on who wants to play, from the title to his next match and the one after it.
    void GoOnUntil(const std::function<bool()>& event, const std::string& what);
    void KillServer();
    void Wait(float seconds);
    void WaitFor(const std::function<bool()>& event, const std::string& what, float patience = 20);
    /// PLAY_PICTURES=folder keeps what he sees, to be looked at.
    void Look(const std::string& picture);
    std::function<void()> watch;  // called at each step, for whoever takes notes

private:
    static void KnowTheGame();
    static void WaitForAnswer(const std::optional<int>& code);
    /// PLAY_SOUNDS=file keeps what he hears, to be listened to by art/sound/listen.py.
    void Listen() const;
    void Step();
    void Touch(Object& thing);

    ClubServer server;
    App app;
    std::string place;  // where the pictures are named after
    int steps = 0;
};
