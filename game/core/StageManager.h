/// The court's scenery with its camera and light, which matches and minigames show and hide.
#pragma once

#include "engine/core/Object.h"

/// What a stage of the stage game would bring along.
class StageInfo : public Named {
    NAMES(StageInfo)
};

/// The stages in their order, as paths of property files; they begin anew after the last one.
class StageList : public Named {
public:
    /// From 1; none when there is no stage.
    StageInfo* GetStageInfo(int stageNumber) const;

    int mode = 0;  // any other: always the test stage
    std::string testStage;
    std::vector<std::string> stageList;

private:
    NAMES(StageList, mode, testStage, stageList)
};

class StageManager : public Component {
public:
    Ref<Object> stageObject, cameraObject, lightObject;

    /// Takes the stage that the player has reached.
    void InitStage();
    StageInfo* stageInfo = nullptr;

private:
    std::string stages = "StageList";

    NAMES(StageManager, stageObject, cameraObject, lightObject, stages)
};
