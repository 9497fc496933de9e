/*
 * Shows a question and hands its answer to one of two callbacks. The longer forms of Show fill in
 * the labels and store the callbacks, then end in the plain one, which opens the panel and lets
 * the box swell. Each answer takes its callback out before calling it, so a second press finds
 * none.
 */
#include "game/developer/MsgBox.h"

#include "engine/core/Loop.h"

namespace {
Sequence Swell(const Maybe<Element>& box) {
    Sequence swell;
    swell.Real();
    if (box)
        swell.Then(ScaleTo(&box->object(), glm::vec3(1.1f), 0.1f)).Then(ScaleTo(&box->object(), glm::vec3(1), 0.1f));
    return swell;
}
}  // namespace

void MsgBox::Show() {
    panel->SetActive(true);
    ShowAnimation();
}

void MsgBox::Show(const std::string& msg, std::function<void()> yes, std::function<void()> no) {
    Put(text, msg);
    onYes = std::move(yes);
    onNo = std::move(no);
    Show();
}

void MsgBox::Show(const std::string& title, const std::string& msg, std::function<void()> yes,
                  std::function<void()> no) {
    Put(textTitle, title);
    Show(msg, std::move(yes), std::move(no));
}

void MsgBox::Show(const std::string& msg, float fSize, const std::string& tYes, const std::string& tNo,
                  std::function<void()> yes, std::function<void()> no) {
    if (text && fSize > 0) text->SetSize(fSize);
    if (!tYes.empty()) Put(textYes, tYes);
    if (!tNo.empty()) Put(textNo, tNo);
    Show(msg, std::move(yes), std::move(no));
}

void MsgBox::OnYes() {
    Clock::scale = 1;
    CloseAnimation([self = Ref(this)] {
        if (!self) return;
        // Emptied before the call, so that the answer may open this box again with new callbacks.
        if (const auto answer = std::exchange(self->onYes, {})) answer();
    });
}

void MsgBox::OnNo() {
    const Ref<MsgBox> self = this;  // `no` may destroy the screen
    if (const auto answer = std::exchange(onNo, {})) answer();
    if (self) CloseAnimation({});
}

void MsgBox::ShowAnimation() {
    motion.Kill();  // a movement that would still close the box
    motion = Swell(box);
}

void MsgBox::CloseAnimation(std::function<void()> callback) {
    // Holds its own reference to the panel, so it needs nothing from this object when the motion
    // ends.
    const auto close = [panel = panel, callback = std::move(callback)] {
        SetShown(panel, false);
        if (callback) callback();
    };
    // Without a box there is nothing to animate: the panel closes and the callback runs before
    // this returns.
    if (!box) return close();
    motion.Kill();
    motion = Swell(box).Call(close);
}
