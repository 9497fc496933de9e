/// The values that a designer can change: how fast a match runs, what a test build skips. They stand in
/// assets/properties/0_GameProperty/GameProperty.xml.
#pragma once

#include "engine/core/Names.h"

enum class DevType { RELEASE, DEV, VIDEO };
enum class InputType { TouchOnly, Touch_Plus_Button, ButtonOnly, MoveButton_Plus_TouchFire };

class GameProperty : public Named {
public:
    static constexpr int maxQuater = 4;

    bool IsDev() const { return devType == DevType::DEV; }
    float MatchTimeScale() const { return baseTimeScale * matchPace; }
    /// Quarters of a match.
    int MaxQuater() const { return devType == DevType::RELEASE ? maxQuater : testMaxQuater; }

    std::string gameServerAddress;
    std::vector<std::string> TeamNameList;  // the opponents of each pickup chapter

    // The match
    float baseTimeScale = 2;
    float matchPace = 1;         // a part of baseTimeScale: slower, so that one can see who does what
    int staminaOfSubPlayer = 3;  // of a player who comes on
    int stageMode = 0;
    int miniGame_CharacterBase = 37;  // the player of the tables who plays the minigames for a club without players

    // The town's camera
    int builtZoomMin = 10, builtZoomMax = 45, builtLength = 20;

    // Tests
    DevType devType = DevType::RELEASE;
    float devBtnAlpha = 0.2f, testTimeScale = 1;
    int testMaxQuater = 4;
    bool showFPS = false, bShowCurrentPossessionName = false, testSkipAd = false;
    bool testNoAdvert = false, testAdvertFails = false, testAdvertCloses = false;  // before it has earned anything
    bool testSkillImmediately = false, testBurnoutImmediately = false, testSubstitutionImmediately = false;
    bool testVictoryScene = false, testSetPlay = false;
    bool useTest = false;  // repeats one play of the book, or plays all in their order
    bool useTestFirstPosetion = false, useTestPlayPosetionSequencialy = false, useTestForceTotalPosetion = false;
    std::string testPosetion = "1";  // as PosetionList::Find knows it
    int testPosetionFrom = 1, testTotalPosetion = 10;
    bool testEventThreePointGame = false, testEventDunkGame = false, testEventDribbleGame = false;
    bool testEventShootingChallenge = false;

    // The stage game
    int beginGold = 10, beginDollar = 100;
    InputType inputType = InputType::Touch_Plus_Button;

private:
    NAMES(GameProperty, gameServerAddress, TeamNameList, baseTimeScale, matchPace, staminaOfSubPlayer, stageMode,
          miniGame_CharacterBase, builtZoomMin, builtZoomMax, builtLength, devType, devBtnAlpha, testTimeScale,
          testMaxQuater, showFPS, bShowCurrentPossessionName, testSkipAd, testNoAdvert, testAdvertFails,
          testAdvertCloses, testSkillImmediately, testBurnoutImmediately, testSubstitutionImmediately, testVictoryScene,
          testSetPlay, useTest, useTestFirstPosetion, useTestPlayPosetionSequencialy, useTestForceTotalPosetion,
          testPosetion, testPosetionFrom, testTotalPosetion, testEventThreePointGame, testEventDunkGame,
          testEventDribbleGame, testEventShootingChallenge, beginGold, beginDollar, inputType)
};
