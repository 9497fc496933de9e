/// What fingers can use: buttons, toggles, lists to scroll, lines to type into.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Tween.h"

class Control : public Component {
public:
    struct Call {
        Ref<Named> target;
        const Name* operation;
        Value argument;  // nothing: the control's own value
    };

    /// A closed control wears its look's `off` and does nothing.
    void SetInteractable(bool on);
    bool Interactable() const { return interactable; }
    /// The control is seen and open, and nothing in front of it keeps fingers off it.
    bool IsInReach() const;
    /// Is called with every press in the game, so that somebody can count them.
    static std::function<void(Control&)> onPress;
    /// Is called whenever a button or toggle has been used, after everything that it does. For a button that works as
    /// long as it is held, the call comes at the beginning only.
    static std::function<void()> onUse;

    // ---- Called while a finger is on it
    void Down();
    /// `inside`: the finger was lifted over the control, and no list has taken the finger over.
    virtual void Up(bool inside);
    bool IsHeld() const { return held; }

    void Frame() override;
    void Hidden() override;

    std::vector<Call> press, hold, release, change;
    static void Do(const std::vector<Call>& calls, const Value& own = {});

protected:
    Element& Face() const { return *Get<Element>(); }

private:
    bool interactable = true, held = false;
    const Look* open = nullptr;  // its usual look, remembered while it is closed
    float depth = 0, speed = 0;  // how far it has sunk in, and how fast that changes
};

class Button : public Control {
public:
    /// Does what a tap would do; a closed or hidden button does nothing.
    void Press();
    /// Replaces the action that was set before. Whatever the file binds to the button stays.
    void SetAction(std::function<void()> to) { action = std::move(to); }
    void Up(bool inside) override;

    NAMES(Button)

private:
    std::function<void()> action;
};

/// Shows its first and third child while it is on, its second while it is off. In a group, one toggle is on.
class Toggle : public Control {
public:
    bool IsOn() const { return on; }
    /// Switches it and, if that changes anything, calls back before this call returns.
    void Set(bool on);
    void SetSilently(bool on);
    void OnChange(std::function<void(bool)> to) { changed = std::move(to); }
    /// `to` is called before the change shows or hides anything.
    void BeforeChange(std::function<void(bool)> to) { changing = std::move(to); }
    void Up(bool inside) override;
    void Created() override { Show(); }

    Ref<Object> group;  // the element that holds it and the others
    Ref<Object> shows;  // is seen as long as the toggle is on

    NAMES(Toggle, shows)

private:
    void Show();
    bool on = false;
    std::function<void(bool)> changing, changed;
};

/// Moves a column or row that is longer than its room. Position 1 is the beginning, 0 the end; a list that fits its
/// room is at 1.
class Scroll : public Element {
public:
    float Position() const;
    void SetPosition(float to);
    /// There is more in it than it can show at once.
    bool IsLong() const { return Longest() > 0; }
    /// Scrolls until this element of the list can be seen, in the middle if possible.
    void ScrollTo(const Element& row, float seconds = 0);
    /// Scrolls until `next` stands where `row` stands now, or as near as the list's ends allow. While the list still
    /// moves to a row, the place where `row` will come to rest counts.
    void ScrollOn(const Element& row, const Element& next, float seconds);
    /// `to` is called with the position after any change, be it by a finger, by code or by the list's length.
    void OnMove(std::function<void(float)> to) { moved = std::move(to); }
    /// The list comes to rest only at whole multiples of so many units; 0 allows any place.
    float snap = 0;

    void Pull(glm::vec2 units, float seconds);  // a finger moves it
    bool Follows(glm::vec2 finger) const { return std::abs(glm::dot(finger, glm::vec2(ScrollWay()))) > 14; }
    void LetGo() { pulled = false; }
    void Turn(float units);  // a wheel
    void Frame() override;

    NAMES(Scroll, snap)

private:
    float Room() const { return node.sideways ? node.width : node.height; }
    float Longest() const { return std::max(0.f, node.content - Room()); }
    float MiddleOf(const Element& row) const;  // how far from the list's beginning
    void GlideTo(float to, float seconds);
    void MoveTo(float to);
    void Halt();  // ends all movement
    bool pulled = false;
    float speed = 0, told = 1;
    std::function<void(float)> moved;
    std::optional<float> goal;  // where it comes to rest
    Tween way;                  // the movement to a row
    float wayEnd = 0;           // where that one leads
};

/// A line to type into. The system's keyboard comes while it has the caret.
class Input : public Text {
public:
    /// Number of letters as the server counts them, two for rare ones; 0: any.
    int most = 0;
    /// `to` is called after any change, by the player or by code.
    void OnChange(std::function<void(const std::string&)> to) { changed = std::move(to); }
    void OnDone(std::function<void(const std::string&)> to) { done = std::move(to); }
    void Set(std::string text) override;
    /// Gives the line the caret and marks its text, so that typing replaces it. A later tap takes the mark away, and
    /// typing goes on after the text.
    void Focus();
    /// Typing is over.
    void Leave();
    static Input* Focused();

    // ---- From the keyboard
    void Type(std::string_view letters);
    void Erase();

    void Draw(Painter& painter, const Rect& area) override;
    void Hidden() override { Leave(); }

    NAMES(Input, most)

private:
    std::function<void(const std::string&)> changed, done;
    bool marked = false;
    double beganAt = 0;
};

/// Hands this frame's touches to the controls and lists below them.
void TouchControls();
/// The finger went down on a control or a box: what lies behind the screens leaves it alone.
bool IsOnScreen(int finger);
/// A tap on a control may open or close a page. A quick second tap at that place isn't meant for the control that now
/// lies there.
bool IsSecondTap(glm::vec2 place);
