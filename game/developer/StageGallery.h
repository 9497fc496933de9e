/// Shows the screens of the stage game one by one and moves them: `./play --scene StageGallery`.
#pragma once

#include "engine/canvas/Element.h"

class StageGallery : public Component {
    void Started() override;
    /// Shows this screen alone.
    void Bring(const std::string& screen);

    Ref<Text> txtAnswer;
    Ref<Object> stage, show;  // a button for each operation

    NAMES(StageGallery, txtAnswer, stage, show)
};
