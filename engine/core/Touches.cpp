/*
 * Gathers what the window reports about fingers, wheel and back key, and deals it out frame by
 * frame. The reporting calls only queue or add up, except that the pointer follows at once; Next()
 * turns the queue into the list that Now() shows. It has to run before anybody reads, since
 * phases, wheel and back hold for one frame.
 */
#include "engine/core/Touches.h"

namespace {

struct News {
    int finger;
    Touch::Phase phase;
    glm::vec2 place;
};
std::vector<News> news;  // what has not been shown yet
std::vector<Touch> now;
bool multi = false;
float wheel = 0, wheelNews = 0;
glm::vec2 pointer{0};
bool back = false, backNews = false;

Touch* Find(int finger) {
    for (Touch& touch : now)
        if (touch.finger == finger) return &touch;
    return nullptr;
}

}  // namespace

// The span looks straight into the vector, so it holds good only until the next call of Next().
std::span<const Touch> Touches::Now() { return now; }
void Touches::SetMulti(bool on) { multi = on; }
float Touches::Wheel() { return wheel; }
glm::vec2 Touches::Place() { return pointer; }
bool Touches::Back() { return back; }
void Touches::PressBack() { backNews = true; }

void Touches::Down(int finger, glm::vec2 place) {
    pointer = place;
    news.push_back({finger, Touch::Began, place});
}
void Touches::Move(int finger, glm::vec2 place) {
    pointer = place;
    news.push_back({finger, Touch::Moved, place});
}
void Touches::Up(int finger) { news.push_back({finger, Touch::Ended, {}}); }
void Touches::Turn(float by) { wheelNews += by; }

void Touches::Next() {
    wheel = std::exchange(wheelNews, 0.f);
    back = std::exchange(backNews, false);
    std::erase_if(now, [](const Touch& touch) { return touch.phase == Touch::Ended; });
    for (Touch& touch : now) touch.phase = Touch::Stationary, touch.moved = {0, 0};

    std::vector<int> told;  // a finger that has begun or ended says no more in this frame
    bool late = false;      // where only one finger counts, all news stay in their order
    auto ended = [](const Touch& touch) { return touch.phase == Touch::Ended; };
    // News for which this returns false wait for the next frame. A tap whose Down and Up arrive
    // together shows Began now, Ended in the next frame, and is gone in the one after.
    std::erase_if(news, [&](const News& one) {
        // With one finger allowed, a new press waits while the ended touch is still listed;
        // otherwise the check for an empty list below would drop it.
        if (!multi && one.phase == Touch::Began && std::any_of(now.begin(), now.end(), ended)) late = true;
        if (late || std::find(told.begin(), told.end(), one.finger) != told.end()) {
            late = !multi;
            return false;
        }
        Touch* touch = Find(one.finger);
        if (one.phase == Touch::Began) {
            told.push_back(one.finger);
            if (!touch && (multi || now.empty())) now.push_back({one.finger, Touch::Began, one.place, {0, 0}});
        } else if (touch && one.phase == Touch::Moved) {
            touch->moved += one.place - touch->place;
            touch->place = one.place;
            touch->phase = Touch::Moved;
        } else if (touch) {
            told.push_back(one.finger);
            touch->phase = Touch::Ended;
        }
        return true;
    });
}
