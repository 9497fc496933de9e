#include "engine/canvas/Controls.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Screens.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Touches.h"
#include "engine/text/Letters.h"

std::function<void(Control&)> Control::onPress;
std::function<void()> Control::onUse;

// ---------------------------------------------------------------- Control

void Control::SetInteractable(bool on) {
    if (on == interactable) return;
    interactable = on;
    Element& face = Face();
    if (!on) {
        open = face.node.look;
        if (open && !open->off.empty()) face.SetLook(open->off);
    } else if (open) {
        face.SetLook(open->name);
        open = nullptr;
    }
}

void Control::Do(const std::vector<Call>& calls, const Value& own) {
    for (const Call& call : std::vector(calls)) {  // an operation may destroy this very control
        if (!call.target || !call.operation) continue;
        const Value& argument = std::holds_alternative<std::monostate>(call.argument) ? own : call.argument;
        Guarded([&] { call.operation->Call(*call.target, argument); }, call.operation->name);
    }
}

void Control::Down() {
    held = true;
    Element& face = Face();
    if (face.node.look) face.held = Screens::Shared().kit->FindLook(face.node.look->name + ".down");
    if (onPress) onPress(*this);
    const bool acts = !hold.empty();  // its action may destroy this very control
    Do(hold);
    if (acts && onUse) onUse();
}

void Control::Up(bool) {
    if (!std::exchange(held, false)) return;
    Face().held = nullptr;
    Do(release);
}

/// A pressed control sinks within 0.06 s; let go, it springs a little beyond its size.
void Control::Frame() {
    if (!held && depth == 0 && speed == 0) return;
    float seconds = std::min(Clock::realDelta, 0.05f);
    if (held) {
        depth = std::min(1.f, depth + seconds / 0.06f);
        speed = 0;
    } else {
        for (int i = 0; i < 4; i++) {  // stiffness 700, damping 28
            speed += (-700 * depth - 28 * speed) * seconds / 4;
            depth += speed * seconds / 4;
        }
        if (std::abs(depth) < 0.01f && std::abs(speed) < 0.1f) depth = speed = 0;
    }
    constexpr float tallest = 900;  // a taller one, such as a page, would bare what lies behind its edges
    Face().sunk = Face().Size().y > tallest ? 0 : depth;
}

void Control::Hidden() {
    Up(false);
    Face().sunk = depth = speed = 0;
}

// ---------------------------------------------------------------- Button

void Button::Press() {
    if (!Interactable() || !object().Active()) return;
    Ref<Button> self = this;
    auto now = action;  // it may set another one
    const bool acts = now || !press.empty();
    Do(press, Ref<Object>(&object()));
    if (self && now) Guarded(now, object().name);
    if (acts && onUse) onUse();
}

void Button::Up(bool inside) {
    Ref<Button> self = this;
    bool was = IsHeld();
    Control::Up(inside);
    if (self && was && inside) Press();
}

// ---------------------------------------------------------------- Toggle

void Toggle::Show() {
    int place = 0;
    for (Object* child : object().Children()) {
        if (!child->Get<Element>()) continue;
        if (place < 3) child->SetActive(on == (place != 1));
        place++;
    }
    if (shows) shows->SetActive(on);
}

void Toggle::SetSilently(bool to) {
    on = to;
    Show();
}

void Toggle::Set(bool to) {
    if (to == on) return;
    Ref<Toggle> self = this;
    if (changing) changing(to);
    SetSilently(to);
    if (to && group)
        for (Toggle* other : group->AllBelow<Toggle>())
            if (other != this && other->group == group) other->Set(false);
    if (self) Do(change, Value(to));  // the file's calls, then the code's; each may destroy this control
    if (!self || !changed) return;
    auto now = changed;  // it may set another one
    Guarded([&] { now(to); }, "change of a control");
}

/// A tap doesn't switch off the chosen toggle of a group. Code hears of the tap all the same, so that a tab can lead
/// back to the beginning of its page.
void Toggle::Up(bool inside) {
    Ref<Toggle> self = this;
    bool was = IsHeld();
    Control::Up(inside);
    if (!self || !was || !inside || !Interactable()) return;
    if (!on || !group)
        Set(!on);
    else if (auto now = changed)
        Guarded([&] { now(true); }, object().name);
    if (onUse) onUse();
}

// ---------------------------------------------------------------- Scroll

float Scroll::Position() const {
    float longest = Longest();
    return longest <= 0 ? 1 : 1 - std::clamp(scrolled / longest, 0.f, 1.f);
}

void Scroll::MoveTo(float to) {
    if (to != scrolled) {
        scrolled = to;
        for (Object* child : object().Children())
            if (auto* row = child->Get<Element>()) Canvas::Rest(*row, *this);
    }
    if (float now = Position(); now != told) {
        told = now;
        if (moved) Guarded([&] { moved(now); }, object().name);
    }
}

void Scroll::Halt() {
    speed = 0;
    goal.reset();
    way.Kill();
}

void Scroll::SetPosition(float to) {
    Halt();
    MoveTo((1 - std::clamp(to, 0.f, 1.f)) * Longest());
}

float Scroll::MiddleOf(const Element& row) const {
    const bool backwards = ScrollWay().x > 0;  // then the row runs from the right edge to the left
    const auto begin = [this](const LayoutNode& inner) { return node.sideways ? inner.x : inner.y; };
    float middle = begin(row.node) + (node.sideways ? row.node.width : row.node.height) / 2;
    for (const Object* at = row.object().Parent(); at && at != &object(); at = at->Parent())
        if (auto* around = at->Get<Element>()) middle += begin(around->node);
    return backwards ? Room() - middle : middle;
}

void Scroll::ScrollTo(const Element& row, float seconds) {
    // A new list doesn't know its canvas yet.
    if (auto* page = object().GetAbove<Canvas>()) page->Arrange();
    GlideTo(MiddleOf(row) - Room() / 2, seconds);
}

void Scroll::ScrollOn(const Element& row, const Element& next, float seconds) {
    GlideTo((way.Running() ? wayEnd : scrolled) + MiddleOf(next) - MiddleOf(row), seconds);
}

void Scroll::GlideTo(float to, float seconds) {
    to = std::clamp(to, 0.f, Longest());
    Halt();
    if (seconds <= 0) return MoveTo(to);
    wayEnd = to;
    way = PlayReal(Animate(
        this, [this] { return scrolled; }, [this](float v) { MoveTo(v); }, to, seconds));
}

void Scroll::Pull(glm::vec2 finger, float seconds) {
    const float units = glm::dot(finger, glm::vec2(ScrollWay()));
    pulled = true;
    const float before = speed;
    Halt();
    bool beyond = scrolled < 0 || scrolled > Longest();
    MoveTo(scrolled + units * (beyond ? 0.35f : 1));
    speed = before * 0.4f + 0.6f * units / std::max(seconds, 0.001f);
}

void Scroll::Turn(float units) {
    Halt();
    MoveTo(std::clamp(scrolled + units, 0.f, Longest()));
}

void Scroll::Frame() {
    float seconds = Clock::realDelta, longest = Longest();
    if (pulled) {
        speed *= std::exp(-12 * seconds);  // a finger that rests before it is lifted doesn't throw the list
        return;
    }
    if (way.Running()) return;
    float to = scrolled;
    if (speed != 0) {
        to += speed * seconds;
        speed *= std::exp(-2.2f * seconds);
        if (std::abs(speed) < 30) speed = 0;
    }
    if (snap > 0 && speed == 0 && !goal) goal = std::round(to / snap) * snap;
    float rest = std::clamp(goal.value_or(to), 0.f, longest);
    if (to < 0 || to > longest || (goal && speed == 0)) {
        speed *= std::exp(-18 * seconds);
        to = rest + (to - rest) * std::exp(-14 * seconds);
        if (std::abs(to - rest) < 0.5f) to = rest;
    }
    MoveTo(to);
}

// ---------------------------------------------------------------- Input

namespace {
Ref<Input> focused;
}  // namespace

Input* Input::Focused() { return focused.Get(); }

void Input::Focus() {
    const bool begins = focused.Get() != this;
    if (begins && focused) focused->Leave();
    focused = this;
    if (begins) beganAt = Clock::realNow;
    constexpr double quick = 0.4;  // seconds; two quick taps mark the text, as elsewhere
    marked = (begins || (marked && Clock::realNow - beganAt < quick)) && !Get().empty();
}

void Input::Leave() {
    if (focused.Get() != this) return;
    focused = nullptr;
    auto now = done;  // it may set another one
    if (now) Guarded([&] { now(Get()); }, object().name);
}

void Input::Set(std::string text) {
    if (text == Get()) return;
    Text::Set(std::move(text));
    auto now = changed;
    if (now) Guarded([&] { now(Get()); }, object().name);
}

void Input::Type(std::string_view letters) {
    const std::string before = std::exchange(marked, false) ? "" : Get();
    if (most && CountLetters(before) + CountLetters(letters) > size_t(most)) return;
    Set(before + std::string(letters));
}

void Input::Erase() {
    if (std::exchange(marked, false)) return Set("");
    std::string text = Get();
    while (!text.empty() && (text.back() & 0xC0) == 0x80) text.pop_back();
    if (text.empty()) return;
    text.pop_back();
    Set(text);
}

/// While the player types, a cursor blinks after the last letter. When the next letter will replace the text, the text
/// is marked instead.
void Input::Draw(Painter& painter, const Rect& area) {
    const float size = node.text.Size(), wide = node.text.FittedWidth(), free = area.width - wide;
    const bool middle = node.aligned == LayoutNode::Middle, leftwards = !middle && Screens::RightToLeft();
    const float left = area.x + (middle ? free / 2 : leftwards ? free : 0), top = area.y + (area.height - size) / 2;
    const bool typing = focused.Get() == this;
    if (typing && marked) painter.DrawFill(GetColour().Faded(0.3f), {left - 8, top, wide + 16, size});
    Text::Draw(painter, area);
    if (!typing || marked || std::fmod(Clock::realNow, 1.0) > 0.6) return;
    painter.DrawFill(GetColour(), {leftwards ? left - 4 : left + wide + 4, top, 4, size});
}

// ---------------------------------------------------------------- Touching

namespace {

struct Hold {
    int finger;
    Ref<Control> control;
    Ref<Scroll> list;
    glm::vec2 begin;
    bool scrolls = false, onScreen = false, types = false;
};
std::vector<Hold> holds;

/// A control that a box covers wholly can't be pressed through the box, unless the box belongs to the control.
bool Hides(const Element& box, const Element& target) {
    for (const Object* at = &box.object(); at; at = at->Parent())
        if (at == &target.object()) return false;
    const auto corners = target.Corners();
    return box.Covers(corners[0]) && box.Covers(corners[2]);
}

/// A finger may miss the control a little. Whatever rises above a control, such as a card's sign or the icon of the
/// chosen tab, belongs to it.
bool Reaches(const Control& control, glm::vec2 place) {
    constexpr float least = leastControl + 40, above = 48;
    const Element& element = *control.Get<Element>();
    const auto corners = element.Corners();
    const glm::vec2 rise = (corners[3] - corners[0]) * (above / std::max(element.Size().y, 1.f));
    return element.Covers(place, least) || element.Covers(place - rise, least);
}

/// Finds the control in front at the place of the touch.
Hold Catch(const Touch& touch) {
    Hold hold{touch.finger, {}, {}, touch.place};
    std::vector<const Element*> boxes;
    Canvas::EachAt(touch.place, [&](Element& element) {
        auto* control = element.object().GetAbove<Control>();
        if (control && !Reaches(*control, touch.place)) {        // a part of it that stands out
            if (element.node.look) return hold.onScreen = true;  // a hint: a box that covers what lies behind it
            control = nullptr;                                   // decoration, such as flames: fingers go through
        }
        if (!control && !element.node.look && !dynamic_cast<Scroll*>(&element) && !dynamic_cast<Input*>(&element))
            return false;
        const Element& target = control ? *control->Get<Element>() : element;
        if (std::ranges::any_of(boxes, [&](auto* box) { return Hides(*box, target); })) return true;
        hold.onScreen = true;
        if (!hold.list) hold.list = element.object().GetAbove<Scroll>();
        if (control) {
            if (control->Interactable()) hold.control = control;
            return true;
        }
        if (auto* input = dynamic_cast<Input*>(&element)) {
            input->Focus();
            return hold.types = true;
        }
        if (element.node.look) boxes.push_back(&element);
        return false;
    });
    return hold;
}

struct Tap {
    Ref<Control> control;
    Ref<Object> around;  // its parent
    glm::vec2 place;
    double at = -1;  // in real time
} lastTap;

float PixelsAUnit() {
    float pixels = 1;
    Page::Of(float(Screens::Shared().width), float(Screens::Shared().height), pixels);
    return pixels;
}

}  // namespace

bool IsSecondTap(glm::vec2 place) {
    // Seconds from one tap to the next. After closing something, people need longer to see that it has gone.
    constexpr double quick = 0.3, surprised = 0.45;
    constexpr float fingertip = 60;  // units
    const bool gone = !lastTap.control || !lastTap.control->object().Active();
    return Clock::realNow - lastTap.at <= (gone ? surprised : quick) &&
           glm::distance(place, lastTap.place) <= fingertip * PixelsAUnit();
}

namespace {

void Begin(const Touch& touch) {
    Hold& hold = holds.emplace_back(Catch(touch));
    // Two buttons below the same parent may take turns as a switch, which can be tapped as quickly as one likes.
    if (hold.control && hold.control->object().Parent() != lastTap.around.Get() && IsSecondTap(touch.place))
        hold.control = nullptr;
    Ref<Control> control = hold.control;
    if (Input* input = hold.types ? nullptr : Input::Focused()) input->Leave();
    if (control) control->Down();
}

void Follow(Hold& hold, const Touch& touch) {
    const float pixelsAUnit = PixelsAUnit();
    if (!hold.scrolls && hold.list && hold.list->Follows((touch.place - hold.begin) / pixelsAUnit)) {
        hold.scrolls = true;
        if (hold.control) hold.control->Up(false);
        hold.control = nullptr;
    }
    if (hold.scrolls && hold.list) hold.list->Pull(touch.moved / pixelsAUnit, Clock::realDelta);
}

void End(const Hold& hold, glm::vec2 place) {
    if (hold.list) hold.list->LetGo();
    if (!hold.control) return;
    const bool inside = !hold.scrolls && Reaches(*hold.control, place);
    if (inside) lastTap = {hold.control, hold.control->object().Parent(), place, Clock::realNow};
    hold.control->Up(inside);
}

/// Without a finger on the glass, the mouse wheel scrolls the list in front.
void TurnList(float wheel) {
    Canvas::EachAt(Touches::Place(), [wheel](Element& element) {
        auto* list = element.object().GetAbove<Scroll>();
        if (list) list->Turn(-wheel * 160);
        return list || element.node.look;
    });
}

}  // namespace

bool Control::IsInReach() const {
    bool reached = false;
    if (interactable && object().Active())
        Canvas::EachAt(Face().Middle(), [&](const Element& element) {
            reached = &element == &Face();
            return reached || ((element.node.look || element.Get<Control>()) && Hides(element, Face()));
        });
    return reached;
}

void TouchControls() {
    for (const Touch& touch : std::vector(Touches::Now().begin(), Touches::Now().end())) {
        const auto known = std::ranges::find(holds, touch.finger, &Hold::finger);
        if (touch.phase == Touch::Began) {
            if (known != holds.end()) holds.erase(known);
            Begin(touch);
        } else if (known == holds.end()) {
            continue;
        } else if (touch.phase == Touch::Ended) {
            const Hold last = *known;
            holds.erase(known);
            End(last, touch.place);
        } else {
            Follow(*known, touch);
        }
    }
    if (const float wheel = Touches::Wheel()) TurnList(wheel);
}

bool IsOnScreen(int finger) {
    return std::any_of(holds.begin(), holds.end(),
                       [finger](const Hold& hold) { return hold.finger == finger && hold.onScreen; });
}
