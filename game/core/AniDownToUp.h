/// A floating widget from a pool: a text, a picture or both. It appears, rises a little, fades and hides itself. UIGood
/// takes them out of their pools and gives them back.
#pragma once

#include "engine/animation/Animator.h"
#include "engine/canvas/Element.h"
#include "engine/core/Tween.h"

class AniDownToUp : public Component {
public:
    /// The parts of the widget, which can be added up.
    enum Item : uint8_t { None = 0, Plain = 1, Outlined = 2, Icon = 4, Points = 8, Group = 16 };

    /// How the widget comes and goes.
    struct Way {
        int shows, hides;              // items; all others stay as the widget's file has them
        int moves;                     // items that are put to the place and rise
        int fades;                     // items that fade at the end; None: all vanish at once
        enum { Panel, Screen } place;  // the place is in units from the panel's middle, or in pixels
        float rise, seconds;           // units, and how long it is there before it fades
        enum { Rises, PlaysClip, Blinks, Passes } how = Rises;
        bool real = false;  // in real time, except for the fading
    };
    static const Way PlainText, Text, TimedText, TextOnScreen, TextOnCourt, PassingText, Picture, ColouredPicture,
        BlinkingPicture, PictureWithText, Stripe;

    struct Content {
        std::string text = {}, points = {}, picture = {};
        float fontSize = 0;  // 0: 80
        glm::vec2 size{0};   // of the picture; 0: as it was made
        Colour tint = {};
    };
    /// `done` is called when the widget has hidden itself.
    void Show(const Way& way, const Content& content, glm::vec3 place, std::function<void()> done = {});
    /// The colour of its text.
    void SetColor(Colour colour);

private:
    std::vector<Element*> All(int items) const;
    void Fill(const Content& content);
    void Come(const Way& way, glm::vec3 place);
    void Move(const Way& way, Object& moved);
    void Leave(const Way& way, Tween blinking, std::function<void()> done);

    Ref<::Text> textOutline;
    Maybe<::Text> text, textPoint;
    Maybe<Image> image;
    Ref<Element> group;
    Maybe<Animator> ani;

    NAMES(AniDownToUp, text, textOutline, textPoint, image, group, ani)
};
