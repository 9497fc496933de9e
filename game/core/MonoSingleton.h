/// A manager for the whole game, such as the pools or the sounds. Each scene that needs it brings it along: the first
/// one stays when scenes change, all later ones end at once. Managers that live with their scene are plain components.
/// `Find<ObjectManager>()` finds either kind.
#pragma once

#include "engine/core/Loop.h"

template <class T>
class MonoSingleton : public Component {
protected:
    /// To be called first in Created. False when there is another one already.
    bool Stay() {
        static Ref<MonoSingleton> first;
        if (first && first != this) {
            object().SetActive(false);  // so that Find doesn't return it before it is destroyed
            object().Destroy();
            return false;
        }
        first = this;
        object().SurviveScenes();
        return true;
    }
};
