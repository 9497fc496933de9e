/// Mira, the assistant manager, who shows a new user round: her picture and her bubble.
#pragma once

#include "engine/animation/Animator.h"
#include "engine/canvas/Element.h"
#include "engine/core/Tween.h"

/// Mira's picture. She waves, points to what she speaks of, and moves her lips as long as it takes to read her words.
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

/// The bubble, with Mira beside it. Its animation slides both in and calls these operations.
class PopManager : public Animator {
public:
    /// Mira is sliding in, and still quiet.
    void Show();
    /// Mira has arrived, and speaks.
    void SwitchCall();

private:
    NAMES(PopManager, Show, SwitchCall)
};
