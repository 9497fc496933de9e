/// The floor at its object's height. With a picture it is seen, and mirrors all that stands on it; without one it only
/// takes the shadows to whatever lies there.
///
///     <Floor picture="arena/floor-lit" width="57" depth="33" mirror="0.14"/>
#pragma once

#include "engine/core/Object.h"
#include "engine/world/Surface.h"

class Floor : public Component {
public:
    std::string picture;                    // below assets/baked, with the light in it; may be empty
    float width = 10, depth = 10;           // along x and z
    float mirror = 0.14f;                   // how much of the mirror image is seen
    Colour shadow{0.66f, 0.54f, 0.52f, 1};  // what shadows leave of its colours
    float gleam = 0;                        // streaks of lamps in the varnish

    WorldPicture* Picture();
    /// Shows that picture as the caller has changed it.
    void Show(const std::string& name, std::shared_ptr<WorldPicture> changed);

    /// The floor that a camera with these layers sees; null when there is none.
    static Floor* For(uint32_t layers);

private:
    void Shown() override;
    void Hidden() override;

    std::string loadedName;
    std::shared_ptr<WorldPicture> loaded;

    NAMES(Floor, picture, width, depth, mirror, shadow, gleam)
};
