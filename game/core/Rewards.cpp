/*
 * Sends reward icons from a place on the screen to a counter. Fly takes each icon from the pool
 * through TakeIcon, plays its flight in real time, and on arrival gives it back, makes the target
 * jump and calls the caller. AnimationGetGold is the same flight with the lobby's gem counter as
 * its target. The icons share the pool, `sky` and `hops`, which other code may set between
 * flights.
 */
#include "game/core/Rewards.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/Loop.h"
#include "engine/core/Tween.h"
#include "game/core/Chance.h"
#include "game/core/GameSound.h"
#include "game/core/Lobby.h"
#include "game/core/LobbyWidgets.h"
#include "game/core/ObjectManager.h"
#include "game/core/ScreenParts.h"

namespace {
constexpr const char* pool = "ImageGem";  // a screen of its own with one picture
}

Ref<Object> Rewards::sky;
bool Rewards::hops = true;

Object* Rewards::TakeIcon(const std::string& picture, glm::vec3 screen) {
    auto* pools = Find<ObjectManager>();
    Object* widget = pools ? pools->GetObject(pool) : nullptr;
    if (!widget) return nullptr;
    auto* image = widget->GetBelow<Image>();
    image->SetPicture(picture);
    if (sky && IsWatched(*sky)) widget->SetParent(sky.Get(), false);
    widget->SetActive(true);
    widget->Get<Canvas>()->Arrange();
    image->object().SetWorldPosition(screen);
    image->object().SetScale(1);
    return &image->object();
}

void Rewards::GiveIcon(Object* icon) {
    // TakeIcon hands out the picture, but what belongs to the pool is the widget around it, hence
    // the parent.
    if (auto* pools = Find<ObjectManager>(); pools && icon) pools->PushObject(pool, icon->Parent());
}

void Rewards::PlayGetItemEffect(Object& target) {
    Tween::KillOf(&target, true);
    PlayReal(PunchScale(&target, glm::vec3(0.3f), 0.125f));
}

void Rewards::Fly(const std::string& picture, glm::vec2 from, Object& target, int count,
                  std::function<void(bool first)> arrived, float apart) {
    // Fly checks the clock again after each wait, so it keeps waiting as long as the game stands
    // still. If the target is destroyed meanwhile, nothing flies and `arrived` isn't called.
    if (Clock::scale == 0)  // under an advert nobody would see them reach their counter
        return void(After(0.1f, [=, target = Ref(&target)] {
            if (target) Fly(picture, from, *target, count, arrived, apart);
        }));
    if (auto* bar = target.GetAbove<PanelTop>()) bar->Reveal(target);
    constexpr float ways[] = {0, 1, -1, 2, -2};
    const glm::vec3 to(glm::vec2(target.WorldPosition()), 0);
    float spread = 0;  // each icon hops from where the one before came down
    for (int i = 0; i < std::clamp(count, 1, 5); i++) {
        Ref<Object> icon = TakeIcon(picture, {from, 0});
        if (!icon) return;
        // The random factor lies between -1 and 1. With `apart` 30 the first icon hops straight
        // up, the second and third land up to 30 aside, the last two up to 60. After hops of 0, 20
        // and -10, the fourth starts 10 from the origin.
        const float aside =
            std::cos(kuUtil::Random(0.f, 6.2832f)) * std::sqrt(kuUtil::Random(0.f, 1.f)) * ways[i] * apart;
        const float half = kuUtil::Random(0.15f, 0.25f);
        icon->SetPosition(icon->Position() + glm::vec3(spread, 0, 0));
        spread += aside;
        Sequence flight;
        if (hops)
            flight.Then(MoveBy(icon.Get(), {aside / 2, 50, 0}, half))
                .Then(MoveBy(icon.Get(), {aside / 2, -50, 0}, half).With(Ease::In))
                .Wait(0.25f);
        flight.Then(MoveWorldTo(icon.Get(), to, 0.5f).With(Ease::InCubic))
            .Call([icon, first = i == 0, target = Ref<Object>(&target), arrived] {
                GiveIcon(icon.Get());
                if (target) PlayGetItemEffect(*target);
                if (arrived) arrived(first);
            })
            .Real();
    }
}

void Rewards::AnimationGetGold(glm::vec2 from, int point, std::function<void()> callback, bool sound) {
    auto* lobby = Find<Lobby>();
    if (!lobby || !lobby->toGem) return;
    Fly("gem", from, *lobby->toGem, point, [callback, sound](bool first) {
        // The lobby is looked up anew, since it may have gone while the gem was flying.
        if (auto* counter = Find<Lobby>()) counter->MiniUpdateGem();
        if (sound) GameSound::Play(GameSound::gem);
        if (first && callback) callback();
    });
}
