/// What a face does by itself when the camera is close: it blinks, and shows what the body feels.
#pragma once

#include "engine/world/Model.h"

class Animator;

class LivingFace : public Component {
public:
    std::vector<Ref<Model>> parts;  // the head, and a beard that goes with it
    Ref<Animator> body;
    float smile = 0;  // at rest, from 0 to 1; below 0 he is unhappy, however he stands

private:
    void Frame() override;
    void Show(std::string_view shape, float weight) const;

    float glad = 0, tense = 0;                   // as it is seen now
    const double offset = 1.7 * double(made++);  // so that no two men blink together
    static inline int made = 0;

    NAMES(LivingFace, smile)
};
