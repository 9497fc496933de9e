/// The court's scenery, which matches show and other places hide. It can also choose the stage of the stage game.
#pragma once

#include "engine/core/Object.h"

/// What a stage of the stage game would bring along.
class StageAsset : public Named {
    NAMES(StageAsset)
};

/// The stages in their order, as paths of property files; they begin anew after the last one.
class StageList : public Named {
public:
    /// Counts from 1; none when there is no stage.
    StageAsset* GetStageInfo(int stageNumber) const;

    int mode = 0;  // any other: always the test stage
    std::string testStage;
    std::vector<std::string> stageList;

private:
    NAMES(StageList, mode, testStage, stageList)
};

class StageManager : public Component {
public:
    Ref<Object> stageObject;

    /// Takes the stage that the player has reached.
    void InitStage();
    StageAsset* stageInfo = nullptr;

private:
    std::string stages = "StageList";

    NAMES(StageManager, stageObject, stages)
};
