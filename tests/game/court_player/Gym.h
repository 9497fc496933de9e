/// A court with two clubs, on which a test plays whatever it likes, moment by moment.
#pragma once

#include "engine/core/Loop.h"
#include "engine/core/Tween.h"
#include "engine/services/Random.h"
#include "game/core/GameSound.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/Court.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/Simulation.h"
#include "tests/engine/services/PlayerFolder.h"

class Gym : public PlayerFolder {
protected:
    static constexpr float ringX = 21.7f, ringY = 5.4f;
    static constexpr float frameTime = 1 / 60.f;

    Gym() {
        Random::Seed(5);
        Object* court = Object::Create("Court", &match.object());
        Court* parts = court->Add<Court>();
        for (auto [hoop, side] : {std::pair(&parts->LeftHoop, -1), std::pair(&parts->RightHoop, 1)}) {
            *hoop = Object::Create("Hoop", court);
            (*hoop)->SetPosition({float(side) * ringX, ringY, 0});
        }
        match.courtOfficial = court;
        match.court = parts;
        clubs.MakeClubs(75, 75);
        info.InitOpponent();
        info.InitTactics();
        info.InitInfo();
        GameSound::Play = [this](const std::string& key) { sounds.push_back(key); };
    }
    ~Gym() override {
        GameSound::Play = [](const std::string&) {};
        Tween::KillAll();
        World::DestroyAll();  // a ball in the air, too
    }

    /// Ten men stand about, the first attacker with the ball, ten units before the basket. The attack scores.
    static Posetion Practice(std::vector<PlayerAction> script) {
        Posetion play;
        for (int i = 0; i < 5; i++) {
            play.teamLeft[size_t(i)].position = {9 - float(i) * 4, 0, 6};
            play.teamRight[size_t(i)].position = {0, 0, float(i) * -2 - 4};
        }
        play.teamLeft[0].position = {ringX - 10, 0, 0};
        play.teamLeft[0].face = 90;
        play.teamLeft[0].actionList = std::move(script);
        play.ballPlayer = play.shotPlayerNumber = 1;
        play.condition1 = PosetionCondition1::Success100;
        return play;
    }

    /// Toward the right basket or the left one, by the user's side.
    void Begin(const Posetion& play, int dir = 1) {
        match.dir = match.playerDir = dir;
        sounds.clear();
        begun = Clock::now;
        match.Show(play);
    }
    void Run(float seconds) {
        for (double end = Clock::now + seconds; Clock::now < end - frameTime / 2;) Loop::Step(frameTime);
    }
    /// Seconds since the beginning until that is so; -1 when it doesn't happen for ten seconds.
    double Until(const std::function<bool()>& happens) {
        while (!happens())
            if (Loop::Step(frameTime); Clock::now > begun + 10) return -1;
        return Clock::now - begun;
    }
    double UntilEnd() {
        return Until([this] { return match.IsPosetionEnded(); });
    }

    Player& Man(int number) { return *match.stagePosetion.offense[size_t(number) - 1]; }
    Object& BallObject() { return match.stagePosetion.ball->object(); }
    Player* Holder() { return BallHandling::HolderOf(*match.stagePosetion.ball); }
    long Heard(const std::string& key) { return std::ranges::count(sounds, key); }

    Simulation clubs;
    IngameInfo& info = *Find<IngameInfo>();
    PosetionManager& match = *Find<PosetionManager>();
    std::vector<std::string> sounds;
    double begun = 0;
};
