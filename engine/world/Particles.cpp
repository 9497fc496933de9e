/*
 * Moves the flying particles, removes those whose life is over, and then throws out new ones. Play
 * and the end of a round put a burst into `due`, the rate adds to it in each step, and Advance
 * calls Emit for every whole particle owed. AddTo works out colour, picture and size from the age
 * alone, so drawing changes nothing.
 */
#include "engine/world/Particles.h"

#include "engine/core/Loop.h"

namespace {

/// Random numbers of their own: how a spark flies must not change how a match goes.
float Any() {
    // Must not be 0, since shifts and xors would then give 0 forever. The upper 24 bits fit a
    // float exactly, so the result stays below 1 and can pick from a list without going past its
    // end.
    static uint32_t state = 2463534242;
    state ^= state << 13, state ^= state >> 17, state ^= state << 5;
    return float(state >> 8) / (1 << 24);
}
float Between(const glm::vec2& range) { return range.x + (range.y - range.x) * Any(); }

}  // namespace

void Particles::Play() {
    playing = true;
    time = 0;
    due = float(burst);  // they leave in the next step, when the object has been put in its place
}

void Particles::Shown() {
    Sprites::Shown();
    flying.clear();
    Play();
}

void Particles::LateFrame() { Advance(real ? Clock::realDelta : Delta()); }

void Particles::Advance(float passed) {
    const glm::vec3 here = object().WorldPosition(), way = here - std::exchange(was, here), along = way * carried;
    const float fall = gravity * glm::length(glm::vec3(object().WorldMatrix()[1])) * passed;
    for (Particle& one : flying) {
        one.age += passed;
        one.speed.y -= fall;
        // The exponential makes the loss independent of the frame rate: two half steps slow a
        // particle as much as one whole step.
        one.speed *= std::exp(-drag * passed);
        one.at += one.speed * passed + along;
        one.turn += one.spin * passed;
    }
    std::erase_if(flying, [](const Particle& one) { return one.age >= one.life; });
    if (!playing) return;
    // Those of this frame are spread along the way that the object has come: a fast one draws a line, not dots. An
    // object that has been put somewhere else has come no way.
    constexpr float farthest = 3;
    // In the first step after Play, time is still 0, so the jump to the object's starting place
    // draws no line.
    const bool moved = time > 0 && glm::length(way) < farthest;
    time += passed;
    const float fresh = rate * passed;
    // With rate 10, a step of 0.25 s and 0.2 left over, due is 2.7: two leave, set back by 0.68
    // and 0.28 of the way, and 0.7 remains. Those of a burst exceed `fresh` and start at the
    // object itself. With rate 0 this test also prevents a division by zero.
    for (due += fresh; due >= 1; due--)
        Emit(moved && due - 1 < fresh ? (way - along) * ((1 - due) / fresh) : glm::vec3(0));
    if (time < seconds) return;
    playing = repeats;
    // Keeps what ran over the end of the round, so 1.05 of 1 second goes on at 0.05. The lower
    // limit avoids a remainder by zero.
    time = std::fmod(time, std::max(seconds, 0.01f));
    due += float(burst);
}

void Particles::Emit(const glm::vec3& behind) {
    const glm::mat4& place = object().WorldMatrix();
    const float scale = glm::length(glm::vec3(place[1]));
    // Picks the cosine evenly, not the angle, or particles would crowd around the axis. With
    // spread 90 and a random 0.5, the cosine is 0.5 and the angle 60 degrees.
    const float away = std::acos(1 - (1 - std::cos(glm::radians(spread))) * Any()),
                round = 2 * glm::pi<float>() * Any();
    const glm::vec3 way{std::sin(away) * std::cos(round), std::cos(away), std::sin(away) * std::sin(round)};
    const glm::vec3 from = area * (glm::vec3(Any(), Any(), Any()) - 0.5f);
    flying.push_back({.at = glm::vec3(place * glm::vec4(from, 1)) + behind,
                      .speed = glm::mat3(place) * way * Between(speed),
                      .age = 0,
                      .life = Between(life),
                      .size = Between(size) * scale,
                      .turn = spin != 0 ? 2 * glm::pi<float>() * Any() : 0,
                      .spin = glm::radians(spin) * (Any() * 2 - 1),
                      .colour = uint8_t(Any() * float(colours.size())),
                      .part = uint8_t(Any() * float(columns * rows))});
}

void Particles::AddTo(SpriteList& list) const {
    for (const Particle& one : flying) {
        const float part = one.age / one.life;
        Colour colour;
        if (anyColour && !colours.empty()) {
            colour = colours[one.colour];
        } else if (!colours.empty()) {
            // With three colours and 0.75 of the life gone, `at` is 1.5: halfway between the
            // second and the third.
            const float at = part * float(colours.size() - 1);
            const size_t first = std::min(size_t(at), colours.size() - 1);
            colour = Mix(colours[first], colours[std::min(first + 1, colours.size() - 1)], at - float(first));
        }
        // With 4 columns, 2 rows and 0.6 of the life gone, int(4.8) gives frame 4, the first one
        // in the second row.
        const int frame = anyPart ? one.part : std::min(int(part * float(columns * rows)), columns * rows - 1);
        const glm::vec2 step{1.f / float(columns), 1.f / float(rows)};
        const glm::vec2 low = step * glm::vec2(frame % columns, frame / columns);
        glm::vec2 half(one.size * (1 + (growth - 1) * part) / 2);
        if (tumble != 0)
            half.x *= std::cos(2 * glm::pi<float>() * tumble * (one.age + one.life * 7));  // each from elsewhere
        list.Add(one.at, half, one.turn, colour, {low, low + step});
    }
}
