/*
 * Reads a block's text into a sum, works out what the sum does to a number, and gives the block
 * its looks and motions. Init must come first: it sets the sum and undoes what an earlier round
 * left behind. Show is the one place where picture, label and pressing are set together; AsNormal
 * and AsBlue go through it. A click is passed up to the page, which makes the move.
 */
#include "game/minigames/Minigame1Block.h"

#include <charconv>

#include "game/core/GameSound.h"
#include "game/minigames/PageMinigame1.h"

namespace {

constexpr int64_t most = 999'999'999;  // what the ball has room for

// Gives the size without its sign, at most `most`, or -1 if the text is empty, too large for 64
// bits or not a number to its end. from_chars takes a minus but no plus, so the plus is cut off
// first.
int64_t DigitsOf(std::string_view text) {
    if (text.starts_with('+')) text.remove_prefix(1);
    int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::min(std::abs(number), most) : -1;
}

}  // namespace

// ---------------------------------------------------------------- A sum

Minigame1Calc Minigame1Calc::Read(const std::string& block) {
    Minigame1Calc calc;
    calc.number = DigitsOf(block);
    // "*2" fails as a whole and is read again as "2". "-3" passes the first time as 3, and its
    // minus is found again below. What cannot be read either way becomes 0.
    if (calc.number < 0 && !block.empty()) calc.number = DigitsOf(std::string_view(block).substr(1));
    calc.number = std::max<int64_t>(calc.number, 0);
    // The order of the signs must match the enum Type. For "12" the first character is not among
    // them, so the type stays Plus and the block adds 12.
    if (const size_t type = std::string_view("+-*/").find(block.empty() ? '+' : block[0]); type != std::string::npos)
        calc.type = Type(type);
    return calc;
}

// With both factors at most 999,999,999, the product stays below 10^18 and fits before it is
// capped. Minus may go below zero, and division drops the rest: 7 / 2 gives 3.
int64_t Minigame1Calc::Land(int64_t count) const {
    switch (type) {
        case Plus:
            return std::min(count + number, most);
        case Minus:
            return count - number;
        case Multiple:
            return std::min(count * number, most);
        case Divide:
            return number ? count / number : 0;
    }
    return count;
}

std::string Minigame1Calc::Label() const {
    // In the order of Type, which is the index.
    constexpr const char* signs[] = {"+", "-", "x", "÷"};
    return signs[type] + std::to_string(number);
}

// ---------------------------------------------------------------- A block

void Minigame1Block::Init(const Minigame1Calc& sum, bool hidden) {
    calc = sum;
    bHidden = hidden;
    // Before the resets, as a motion still running would overwrite the scale and place set below.
    Tween::KillOf(this);
    btn->object().SetPosition(btn->object().RestingPlace());
    btn->object().SetScale(1);
    object().SetScale(1);
    object().SetActive(true);
    AsNormal();
}

void Minigame1Block::Show(const char* look, bool open) {
    btn->SetInteractable(open);
    imgBlock->SetPicture(look);
    txtNumber->Set(bHidden ? "?" : calc.Label());
    txtNumber->SetAlpha(open || bHidden ? 1 : 0.75f);
}

void Minigame1Block::AsNormal() { Show(bHidden ? "block-hidden" : "block-gray", false); }

void Minigame1Block::AsBlue(float wait) {
    Show("block-blue", true);
    Object* face = &imgBlock->object();
    Sequence()
        .Wait(wait)
        .Then(ScaleTo(face, glm::vec3(1.1f), 0.08f))
        .Then(ScaleTo(face, glm::vec3(1), 0.22f).With(Ease::Lively))
        .Real()
        .Owner(this);
}

void Minigame1Block::Reveal(float wait) {
    bHidden = false;
    Object* face = &btn->object();
    Sequence()
        .Wait(wait)
        .Then(ScaleTo(face, {1, 0, 1}, 0.07f).With(Ease::In))
        .Call([self = Ref(this)] {
            if (self) self->AsNormal();
            GameSound::Play("pickchip");
        })
        .Then(ScaleTo(face, glm::vec3(1), 0.2f).With(Ease::Lively))
        .Real()
        .Owner(this);
}

void Minigame1Block::Leave(float wait) {
    btn->SetInteractable(false);
    // Shrinks the whole object, not just the button; Init brings back both its scale and its
    // activity.
    Sequence()
        .Wait(wait)
        .Then(ScaleTo(&object(), glm::vec3(0), 0.16f).With(Ease::In))
        .Call([self = Ref(this)] {
            if (self) self->object().SetActive(false);
        })
        .Real()
        .Owner(this);
}

void Minigame1Block::Sink() {
    txtNumber->SetAlpha(0);  // the ball lies on it
    Object* face = &btn->object();
    const glm::vec3 down(0, -14, 0);
    // The two moves cancel out, so the block ends where it began.
    Sequence().Then(MoveBy(face, down, 0.05f)).Then(MoveBy(face, -down, 0.24f).With(Ease::Lively)).Real().Owner(this);
}

void Minigame1Block::OnClick() {
    if (auto* page = object().GetAbove<PageMinigame1>()) page->Move(*this);
}

glm::vec3 Minigame1Block::Top() const {
    const auto corners = btn->Get<Element>()->Corners();
    // Starts at the middle of the lower edge and goes up 28% of the height: 28 above it on a block
    // 100 high.
    return {(corners[0] + corners[1] + 0.28f * (corners[3] - corners[0] + corners[2] - corners[1])) / 2.f, 0};
}

float Minigame1Block::Width() const {
    const auto corners = btn->Get<Element>()->Corners();
    return corners[1].x - corners[0].x;
}
