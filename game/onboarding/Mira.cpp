/*
 * Swaps the layers of Mira's picture for a new pose, nudges her towards what she points at, and
 * moves her lips for a time that grows with the text. Strike and Speak each keep one tween, and
 * kill the old one before they start another. Hidden ends both and forgets the pose, so that the
 * next Strike draws it afresh.
 */
#include "game/onboarding/Mira.h"

#include "engine/core/Loop.h"
#include "game/core/GameSound.h"
#include "game/onboarding/TutorialController.h"

void Mira::Strike(Pose now) {
    if (pose == now) return;
    pose = now;
    // There is no pose for "down": the hand at the frame points to what is below her.
    constexpr const char* names[] = {"hello", "left", "right", "up", "hello", "surprised"};
    const std::string picture = std::string("mira-") + names[now];
    figure->SetPicture(picture);
    lids->SetPicture(picture + "-lids");
    mouthShut->SetPicture(picture + "-shut");
    mouthOpen->SetPicture(picture + "-open");
    mouthRound->SetPicture(picture + "-round");

    // She pushes towards what she means, again and again.
    constexpr glm::vec3 ways[] = {{0, 14, 0}, {-22, 0, 0}, {22, 0, 0}, {0, 20, 0}, {0, -18, 0}, {0, 26, 0}};
    Object* her = whole.Get();
    nudge.Kill();
    // A killed nudge may leave her halfway. The moves below are relative, so without this step she
    // would drift from her place.
    her->SetPosition(her->RestingPlace());
    const bool points = now != Hello && now != Surprised;
    nudge = Sequence()
                .Then(MoveBy(her, ways[now], 0.16f))
                .Then(MoveBy(her, -ways[now], 0.3f))
                .Then(MoveBy(her, ways[now], 0.16f))
                .Then(MoveBy(her, -ways[now], 0.3f))
                .Wait(1.6f)
                .Loops(points ? -1 : 1)
                .Real()
                .Owner(her);
}

void Mira::Speak(const std::string& words) {
    constexpr float aLetter = 0.035f, shortest = 1, longest = 4;
    SetFlag("Speak 0", true);
    silence.Kill();
    // 60 bytes of text give 2.1 seconds; 10 are raised to 1 second, and 200 are cut to 4.
    silence = AfterReal(std::clamp(aLetter * float(words.size()), shortest, longest), [self = Ref(this)] {
        if (self) self->Hush();
    });
}

void Mira::Hush() { SetFlag("Speak 0", false); }

void Mira::Hidden() {
    Animator::Hidden();
    silence.Kill();
    nudge.Kill();
    pose.reset();
}

void PopManager::Show() {
    GameSound::Play(GameSound::open);
    Find<TutorialController>()->popManagerAni->Hush();
}
void PopManager::SwitchCall() { Find<TutorialController>()->Speak(); }
