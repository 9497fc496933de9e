/// Small behaviours that a file gives to an element or object: things that turn, bounce, blink, fade or count down.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/world/Model.h"

/// Turns for ever: half a turn in `duration` seconds.
class RotateAni : public Component {
    void Frame() override;

    bool rotateX = false, rotateY = false, rotateZ = false;
    float duration = 0.3f;

    NAMES(RotateAni, rotateX, rotateY, rotateZ, duration)
};

/// Grows and shrinks again, on top of whatever else moves it.
class BounceAni : public Component {
    void Started() override;
    void Destroyed() override;

    float bounceAmount = 1, duration = 1;
    bool bUseAxisX = true, bUseAxisY = true, bUseAxisZ = true, bLoop = true;
    bool bReal = false;  // keeps its pace while the game is slow

    NAMES(BounceAni, bounceAmount, duration, bUseAxisX, bUseAxisY, bUseAxisZ, bLoop, bReal)
};

/// Makes its element blink: it can't be seen for half of the time.
class Blink : public Component {
    void Frame() override;

    float duration = 1, time = 0;

    NAMES(Blink, duration)
};

/// Comes and goes, round after round. With `fall` 0 it comes slowly and is gone at once, with `rise` 0 the other way
/// round.
class FadeInOut : public Component {
    void Shown() override;
    void Frame() override;

    float rise = 0.4f, fall = 0.4f;  // parts of a round; between them the object is fully seen
    float duration = 1, time = 0;
    bool repeat = true;

    NAMES(FadeInOut, rise, fall, duration, repeat)
};

/// Throws copies of the picture inside it about, out of its middle; it begins anew whenever it is shown.
class Sparks : public Component {
    void Created() override;
    void Shown() override;
    void Frame() override;

    struct Spark {
        Ref<Image> image;
        glm::vec2 speed;
        float age, turn, spin;
    };
    void Throw(Spark& spark, float age);

    int count = 12;
    float life = 1, speed = 600;      // seconds; units a second
    float spread = 360, gravity = 0;  // degrees about straight up; units a second, each second
    float spin = 360;                 // at most so many degrees a second; 0: all stay upright
    float width = 0;                  // of the line from which they come
    bool repeats = false;             // one after the other instead of all at once
    std::vector<Colour> colours;      // each copy takes one

    std::vector<Spark> sparks;

    NAMES(Sparks, count, life, speed, spread, gravity, spin, width, repeats, colours)
};

/// A countdown: the picture empties, then the object is hidden.
class ActionRadial : public Component {
public:
    void Begin(std::function<void()> callback = {});
    /// Stops the countdown without calling back.
    void Stop();

private:
    void Frame() override;

    Ref<Image> image;
    float duration = 1, time = 0;
    bool fire = false;
    std::function<void()> callback;

    NAMES(ActionRadial, image, duration, Stop)
};

/// The whole screen white for a moment.
class EffectFlash : public Component {
public:
    void Show(float duration);

private:
    Ref<Element> panel;

    NAMES(EffectFlash, panel, Show)
};

/// Takes the colour out of what its camera shows.
class GrayScale : public Component {
    void LateFrame() override;
    void Hidden() override;

    float ScaleAmount = 1;  // 0: as it is

    NAMES(GrayScale, ScaleAmount)
};

/// Makes all parts of the model flash up in that colour and return to that of their usual surfaces.
void Shine(Model& model, Colour shineColor, const std::vector<std::shared_ptr<Surface>>& usual, float duration);
