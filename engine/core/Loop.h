/// One thread, one loop: a frame runs through these phases, always in this order.
#pragma once

#include "engine/core/Object.h"

enum class Phase {
    Input,
    Requests,
    SceneChanges,
    Starts,
    Physics,
    Frames,
    Routines,
    Animation,
    Tweens,
    Late,
    Drawing,
    Destruction
};

/// Time as the game sees it. A game may run faster than real time, and a film stops it.
struct Clock {
    static float scale;          // 0 to 3
    static float slowMotion;     // a part of `scale`, for the next frame only: no caller can leave the game slow
    static float delta;          // seconds of game time since the last frame
    static float passing;        // the same for objects that Loop::Hold doesn't stop
    static float realDelta;      // the same for motions that a match's pace must not touch
    static double now, realNow;  // since the start
    static uint64_t frame;
    static constexpr float fixedStep = 0.02f;  // seconds of game time
    static constexpr float longest = 1 / 3.f;  // after a hitch or a break the game goes on as if no more had passed
};

struct Loop {
    /// A module's work in each frame; physics work runs in each fixed step, before the objects' own.
    static void At(Phase phase, std::function<void()> work, const void* owner = nullptr);
    /// Ends all work that was given with that owner.
    static void Forget(const void* owner);
    static void Step(float realSeconds);
    /// While the application is in the background, game time stands still. Real time and requests go on.
    static void Pause(bool paused);
    /// Stops game time for everything that is there now. It goes on for whatever begins or is shown later, so that a
    /// screen over the game moves as usual while the game waits behind it.
    static void Hold(bool held);
    static bool IsHeld();
    static void Quit();
};

/// While an Assembly lives, new objects are only put together. They come to life when the last Assembly ends: first all
/// are created, then all are shown.
class Assembly {
public:
    Assembly();
    ~Assembly();
};

/// The first active object's component of that class in all loaded scenes. The component that was found is remembered
/// as long as it lives, even while it is hidden. Asking never makes one.
template <class T>
T* Find();

// ---- How it is done

struct World {
    static void Wake(const std::vector<Object*>& tops);
    static void Sleep(Object& top);
    static void Wake(Component& component);
    static void Sleep(Component& component);
    static void Run(uint8_t kind);
    static void Starts();
    static void Destruction();
    static void DestroyAll();
    /// Calls each component that is shown, in the order of the scenes.
    static void Tell(const std::function<void(Component&)>& news);
    static int SceneOf(const Object& object);
    static std::vector<Object*> roots;  // in the order of their scenes
    static uint64_t showings;           // grows whenever there may be something new to find
};

template <class T>
T* Find() {
    static Ref<T> found;
    static uint64_t lookedAt = ~0ull;
    if (T* known = found.Get()) return known;
    if (lookedAt == World::showings) return nullptr;
    lookedAt = World::showings;
    for (Object* root : World::roots)
        if (T* one = root->GetBelow<T>(false)) {
            found = one;
            return one;
        }
    return nullptr;
}
