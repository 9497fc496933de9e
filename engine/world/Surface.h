/// How the parts of a model look: what they are made of, their colour and their picture. Models that share a surface
/// change together; each slot can have a copy of its own.
#pragma once

#include <glm/vec4.hpp>

#include "engine/core/Names.h"
#include "engine/graphics/PassingTexture.h"

class WorldPicture {
public:
    /// Names are those such as "players/kit-01-home", below assets/baked. A picture is shared as long as a surface uses
    /// it. `largest` saves memory on the court, where half the size is enough. An empty name gives none.
    static std::shared_ptr<WorldPicture> Load(const std::string& name, int largest = 2048);
    /// One that code makes, such as a number for a shirt.
    explicit WorldPicture(std::function<Bitmap()> draw) : draw(std::move(draw)) {}

    /// Shown with all its pixels on every screen, such as a floor, which is seen from near by.
    static constexpr int finest = 4096;
    bool fine = false;
    bool even = false;  // seen at about its own size everywhere, and so without the halves that far things need

    /// Begins to read it beside the game. To show many pictures, call this for all of them first.
    void Fetch();
    /// Uploads it when it is first seen, so that a game without a picture needs no graphics card. Then it is settled
    /// whether it repeats beyond its edges.
    const Texture& OnCard(bool repeats);
    /// How much of its width and height is empty on either side, once it is on the card.
    const glm::vec2& Margin() const { return margin; }

private:
    std::function<Bitmap()> draw;
    PassingTexture texture;
    glm::vec2 margin{0};
};

struct SurfaceLook {
    /// What light does on it.
    enum Kind {
        Paint,  // dull; the points' alpha shines from within, as windows do at night
        Gloss,
        Metal,  // mirrors a hall
        Skin,   // light creeps round it and turns red there
        Cloth,
        Hair,
        Eye,
        Leather,  // shoes
        Baked,    // the picture holds the light already
        Glow,     // adds to what lies behind: lamps, beams, signs
        Crowd,    // people in far stands: their picture holds two calm moments and two of joy, one below the other
    };

    Kind kind = Paint;
    Colour colour{};                          // times the picture's, times that of the points
    std::shared_ptr<WorldPicture> picture{};  // none: white
    std::shared_ptr<WorldPicture> relief{};   // seen in close-ups only
    glm::vec4 reliefPart{0, 0, 1, 1};         // where it begins in its picture and how large it is there
    glm::vec2 scroll{0};                      // pictures a second, in real time
    float joy = 0;                            // of a crowd: how many are on their feet, 0 to 1
    Colour guests{0, 0, 0, 0};                // shirts of the third that came with the other club; clear: none did
    float guestsJoy = 0;                      // how many of those are on their feet
    float softness = 0;                       // far things are out of focus: so many halvings of the picture
    bool even = false;                        // its picture is seen at one size everywhere, which costs less
    bool blended = false;                     // drawn after all others and hides nothing
    bool sticker = false;                     // lies on the surface below: emblems, numbers
    bool twoSided = false;

    bool operator==(const SurfaceLook&) const = default;
};

class Surface : public Named, public SurfaceLook {
public:
    /// The shared one that a part of a model wears unless it is told otherwise: as assets/surfaces.xml has it for the
    /// part's slot, with the picture of the slot's name in the model's own folder, if there is one.
    static const std::shared_ptr<Surface>& Of(const std::string& slot, const std::string& folder);
    /// Leaves a part unseen.
    static const std::shared_ptr<Surface>& Nothing();
    /// Is called when the graphics context ends, since the pictures end with it. Later models get new surfaces.
    static void ForgetShared();

    Surface() = default;
    explicit Surface(const SurfaceLook& look) : SurfaceLook(look) {}

private:
    NAMES(Surface, kind, colour, scroll, softness, even, blended, sticker, twoSided)
};
