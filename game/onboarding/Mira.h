/// The assistant manager, who shows a new player round: her picture and her bubble.
#pragma once

#include "engine/animation/Animator.h"
#include "engine/canvas/Element.h"
#include "engine/core/Tween.h"

/// Waves, points to what she speaks of, and moves her lips as long as it takes to read her words.
class Mira : public Animator {
public:
    enum Pose { Hello, Left, Right, Up, Down, Surprised };
    void Strike(Pose pose);
    void Speak(const std::string& words);
    void Hush();

private:
    void Hidden() override;

    std::optional<Pose> pose;
    Tween silence, nudge;

    Ref<Object> whole;
    Ref<Image> figure, lids, mouthShut, mouthOpen, mouthRound;

    NAMES(Mira, whole, figure, lids, mouthShut, mouthOpen, mouthRound)
};

/// The bubble with her beside it. Its clip slides both in and calls these.
class PopManager : public Animator {
public:
    /// She is on her way, and quiet.
    void Show();
    /// She is there.
    void SwitchCall();

private:
    NAMES(PopManager, Show, SwitchCall)
};
