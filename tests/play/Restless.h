/// A player without a plan or patience: he looks what can be touched at this moment and touches any of it, preferably
/// what he has seldom touched before. He lives whole seasons in minutes, and checks after each step what must always
/// hold. The same seed takes the same steps.
#pragma once

#include <random>

#include "engine/canvas/Controls.h"
#include "game/api/HttpRequest.h"
#include "tests/play/Person.h"

class Restless {
public:
    struct Life {
        uint64_t seed = 1;
        int days = 7;
        int steps = 60;        // a day
        bool trouble = false;  // a bad network; client and server die at any moment
    };
    Restless(const std::filesystem::path& folder, const Life& life);
    ~Restless();

    void Play();

    /// Each fault is told with the steps that led to it.
    std::vector<std::string> faults;
    /// What he did and saw, for who wants to know what he never reached.
    std::string Report() const;

private:
    enum Reach { Hidden, Closed, Open, Pressed };
    struct Choice {
        std::string name;
        std::function<void()> act;
        std::string does = {};  // the operation that it calls
        bool calls = false;     // something on it says that it is worth a tap
    };

    // ---- What he has planned
    void LivePast();
    void AddOffers();
    void SetOut();
    void FollowDots();
    void Go(std::string_view way);
    bool Take(std::string thing);
    void PlayMinigame();
    bool OpenUnusedPlay();
    void HaveLuck();

    // ---- A day
    void PlayDay(int day);
    void Step();
    void Evening();
    void Night();

    // ---- What he does
    /// By its screen and its own name, or what it does when it has none; the rows of a list share theirs.
    static std::string NameOf(const Element& element);
    std::vector<Choice> Choices();
    /// What he has seldom touched before, as long as he is curious.
    void Choose(bool curious = true);
    void Press(const Element& element, float seconds = 0.1f);
    void Drag(const Element& element);
    void Swipe(glm::vec2 from, glm::vec2 to);
    /// Pulls its list until a finger can reach it.
    void Fetch(const Element& row);
    /// Pulls the town, and tells where it stands then.
    glm::vec2 Fetch(const class BuiltSlot& building);
    void Write(Input& line);
    void PlayMatch();
    void GoHome();
    bool IsHome();

    // ---- What happens to him
    void Live(float seconds);
    void Pass(double seconds);
    void StartGame();
    void EndGame(bool killed);
    void DisturbNetwork();

    // ---- What must hold
    void Check();
    void Know(const Element& control, Reach reach);
    /// Notes all controls of the screens, the hidden ones as well.
    void LearnControls();
    /// Of the lobby's screens that he has never opened as well.
    void LearnAllControls();
    void CheckBooks();
    void CheckRoom();
    void Note(const std::string& step);
    void Complain(const std::string& fault);

    int Chance(int below) { return int(dice() % uint64_t(below)); }

    const std::filesystem::path folder;
    const Life life;
    const bool isNew = life.seed % 6 == 0;  // without a club
    const std::string path = std::getenv("PATH") ? std::getenv("PATH") : "";
    std::mt19937_64 dice;
    decltype(VX::Http::HttpRequest::post) post;  // as long as the network isn't disturbed
    std::unique_ptr<Person> person;
    std::vector<std::string> steps;
    std::ofstream diary;                    // is still there when the game has crashed
    std::set<std::string> known;            // faults
    std::map<std::string, int> touched;     // what he chose
    std::map<std::string, Reach> controls;  // of the whole game, and how near he has come to them
    std::map<std::string, int> dots;        // by name: 1 seen, 2 gone, 3 both
    std::set<std::string> cutTexts, screens;
    std::mutex guard;
    std::vector<std::string> errors;  // of the log
    size_t lastSight = 0;             // and for how many steps it has been the same
    bool noticed = false;             // that something isn't open yet
    int idle = 0, daysPlayed = 0, matches = 0;
    std::vector<int> megabytes;  // each evening
};
