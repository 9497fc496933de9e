/*
 * Changes pictures, objects, surfaces and the camera over time. Some behaviours count time in each
 * frame and work out alpha, turn or place from it, beginning anew in `Shown` or `Begin`. Others
 * set up a tween sequence once and let it run; an owner makes it possible to end one early, as
 * `BounceAni` does when destroyed.
 */
#include "game/core/Effects.h"

#include "engine/canvas/Motions.h"
#include "engine/core/Loop.h"
#include "engine/world/Camera.h"
#include "game/core/Chance.h"

void RotateAni::Frame() {
    const glm::vec3 axes(rotateX, rotateY, rotateZ);
    const glm::vec3 turn = axes * glm::radians(180 * Delta() / duration);
    object().SetRotation(object().Rotation() * glm::quat(turn));
}

void BounceAni::Started() {
    const glm::vec3 by = bounceAmount * glm::vec3(bUseAxisX, bUseAxisY, bUseAxisZ);
    Sequence bounce;
    if (bReal) bounce.Real();
    // The two halves change the size by opposite amounts and cancel out, so it doesn't drift over
    // endless rounds.
    bounce.Then(ScaleBy(&object(), by, duration / 2))
        .Then(ScaleBy(&object(), -by, duration / 2))
        .Loops(bLoop ? -1 : 1)
        .Owner(this);
}

void BounceAni::Destroyed() { Tween::KillOf(this); }

void Blink::Frame() {
    time = std::fmod(time + Delta(), duration);
    Get<Element>()->SetAlpha(time < duration / 2 ? 0 : 1);
}

void FadeInOut::Shown() {
    time = 0;
    Get<Element>()->SetAlpha(rise > 0 ? 0 : 1);
}

void FadeInOut::Frame() {
    if (!repeat && time >= duration) return;
    time += Delta();
    if (repeat) time = std::fmod(time, duration);
    const float part = time / duration;
    // With 0.4 for both, a `part` of 0.2 gives 0.2 / 0.4 = 0.5, and 0.9 gives 0.1 / 0.4 = 0.25. A
    // `rise` or `fall` of 0 never applies while `part` is below 1, so no division by 0 reaches the
    // element.
    float alpha = 1;
    if (part < rise) alpha = part / rise;
    if (part > 1 - fall) alpha = (1 - part) / fall;
    Get<Element>()->SetAlpha(part < 1 ? alpha : 0);
}

void Sparks::Created() {
    auto* first = object().GetBelow<Image>();
    while (first && int(sparks.size()) < count) {
        // The picture from the file is itself the first spark, so 12 sparks take 11 copies.
        Object& copy = sparks.empty() ? first->object() : *first->object().Copy();
        sparks.push_back({copy.Get<Image>(), {}, 0, 0, 0});
        if (!colours.empty()) sparks.back().image->SetColour(colours[sparks.size() % colours.size()]);
    }
}

void Sparks::Throw(Spark& spark, float age) {
    const float away = glm::radians(kuUtil::Random(-spread / 2, spread / 2));
    spark.speed = speed * kuUtil::Random(0.5f, 1.f) * glm::vec2(std::sin(away), std::cos(away));
    spark.turn = spin > 0 ? kuUtil::Random(0.f, 360.f) : 0;
    spark.spin = kuUtil::Random(-spin, spin);
    spark.age = age;
    spark.image->SetAlpha(0);  // or all of them would be seen lying in a heap before the first one flies
    Object& place = spark.image->object();
    place.SetPosition(place.RestingPlace() + glm::vec3(kuUtil::Random(-width / 2, width / 2), 0, 0));
}

void Sparks::Shown() {
    // Negative ages are waiting times: four sparks with a life of 1 begin at 0, -0.25, -0.5 and
    // -0.75, and so follow each other evenly.
    for (size_t i = 0; i < sparks.size(); i++) Throw(sparks[i], repeats ? -life * float(i) / float(sparks.size()) : 0);
}

void Sparks::Frame() {
    const float seconds = Clock::realDelta;
    for (Spark& spark : sparks) {
        spark.age += seconds;
        // The time beyond its life counts towards the next flight, or the even gaps would shift
        // with the frame rate.
        if (repeats && spark.age > life) Throw(spark, spark.age - life);
        const float part = spark.age / life;
        spark.image->SetAlpha(part < 0 || part > 1 ? 0 : std::min(1.f, 3 * (1 - part)));
        if (part < 0) continue;
        Object& place = spark.image->object();
        place.SetPosition(place.Position() + glm::vec3(spark.speed * seconds, 0));
        place.SetRotation(glm::angleAxis(glm::radians(spark.turn + spark.spin * spark.age), glm::vec3(0, 0, 1)));
        spark.speed.y -= gravity * seconds;
    }
}

void ActionRadial::Begin(std::function<void()> to) {
    callback = std::move(to);
    fire = true;
    time = 0;
    image->SetPart(1);
}

void ActionRadial::Stop() {
    fire = false;
    Sequence()
        .Then(ScaleTo(&image->object(), glm::vec3(1.1f), 0.1f))
        .Then(ScaleTo(&image->object(), glm::vec3(1), 0.1f));
}

void ActionRadial::Frame() {
    if (!fire) return;
    time += Delta();
    image->SetPart(1 - time / duration);
    if (time < duration) return;
    // Both come before the call, so that a callback which begins anew and shows the object again
    // has the last word.
    fire = false;
    object().SetActive(false);
    if (const auto call = std::exchange(callback, nullptr)) call();  // the callback may begin the next countdown
}

void EffectFlash::Show(float duration) {
    Sequence()
        .Then(FadeTo(panel.Get(), 1, duration / 2).With(Ease::Linear))
        .Then(FadeTo(panel.Get(), 0, duration / 2).With(Ease::Linear));
}

void GrayScale::LateFrame() { Get<Camera>()->grey = std::clamp(ScaleAmount, 0.f, 1.f); }
void GrayScale::Hidden() { Get<Camera>()->grey = 0; }

void Shine(Model& model, Colour shineColor, const std::vector<std::shared_ptr<Surface>>& usual, float duration) {
    for (int slot = 0; slot < model.SlotCount(); slot++) {
        Surface* own = &model.OwnSurface(slot);
        const auto turn = [=](Colour to) {
            return Animate(
                own, [=] { return own->colour; }, [=](Colour now) { own->colour = now; }, to, duration / 2);
        };
        // An earlier flash may still be running, and two would write the same colour. Ending it
        // can leave the surface halfway, so the way back aims at the colour in `usual`, which
        // needs an entry for each slot.
        Tween::KillOf(own);
        Sequence().Then(turn(shineColor)).Then(turn(usual.at(size_t(slot))->colour)).Owner(own);
    }
}
