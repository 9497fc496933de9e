/// Throws out small pictures that fly, change and end: sparks, sweat, dust, fire, confetti. They leave along the
/// object's y axis and then go their own way through the world. All lengths grow with the object.
///
///     <Particles picture="effects/confetti" burst="60" life="1.5 2.5" speed="4 7" spread="40"
///                gravity="3" colours="#FF2222 #22FF22"
///                anyColour="yes"/>
///
/// It begins anew whenever it is shown.
#pragma once

#include "engine/world/Sprites.h"

class Particles : public Sprites {
public:
    // ---- How many
    float rate = 0;        // a second
    int burst = 0;         // at once, at the beginning of each round
    float seconds = 1;     // how long a round lasts
    bool repeats = false;  // round after round

    // ---- How they begin: from the first to the second number
    glm::vec2 life{1, 1}, speed{1, 1}, size{0.1f, 0.1f};
    float spread = 0;   // degrees away from the y axis, 180: in all directions
    glm::vec3 area{0};  // they begin anywhere in this box

    // ---- What becomes of them
    float gravity = 0;            // units a second, each second
    float drag = 0;               // how much speed is lost in a second
    float growth = 1;             // times their size, at the end of their life
    float spin = 0;               // degrees a second, in either direction
    float tumble = 0;             // turns a second about their own length, as paper falls
    std::vector<Colour> colours;  // one after the other over their life …
    bool anyColour = false;       // … or each one a colour of its own
    int columns = 1, rows = 1;    // the picture holds so many, played over their life …
    bool anyPart = false;         // … or each one a picture of its own

    float carried = 0;  // how much of the object's own movement they follow: flames stay with a runner
    bool real = false;  // in real time, whatever the game's pace

    void Play();
    /// Throws out no more particles. Those that fly already go on to their end.
    void Stop() { playing = false; }
    bool IsPlaying() const { return playing || !flying.empty(); }

    void Shown() override;
    void LateFrame() override;
    void AddTo(SpriteList& list) const override;

private:
    struct Particle {
        glm::vec3 at, speed;
        float age, life, size, turn, spin;
        uint8_t colour, part;
    };
    void Advance(float seconds);
    void Emit(const glm::vec3& behind);

    std::vector<Particle> flying;
    bool playing = false;
    float time = 0, due = 0;  // into the round; particles that are still owed
    glm::vec3 was{0};         // where the object has been

    NAMES(Particles, rate, burst, seconds, repeats, life, speed, size, spread, area, gravity, drag, growth, spin,
          tumble, colours, anyColour, columns, rows, anyPart, carried, real, Play, Stop)
};
