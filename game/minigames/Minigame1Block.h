/// What the board of the number hop is made of: lines of blocks, each with a sum for the ball that lands on it.
#pragma once

#include "engine/canvas/Controls.h"

/// What a block does to the number.
struct Minigame1Calc {
    enum Type { Plus, Minus, Multiple, Divide };
    /// Reads "+5", "-3", "*2" and "/2"; what begins with anything else is added.
    static Minigame1Calc Read(const std::string& block);
    int64_t Land(int64_t count) const;
    std::string Label() const;

    Type type = Plus;
    int64_t number = 0;
};

class Minigame1Block : public Component {
public:
    void Init(const Minigame1Calc& calc, bool hidden);
    /// Shows that the block can be chosen. It pops after a moment, but can be pressed at once.
    void AsBlue(float wait);
    /// Shows it out of reach.
    void AsNormal();
    void Reveal(float wait);
    void Leave(float wait);
    void Sink();
    void OnClick();

    /// Tells where a ball lies on it, and how large it looks there.
    glm::vec3 Top() const;
    float Width() const;

    Minigame1Calc calc;
    bool bHidden = false;
    int step = 0;  // the block's line, 0 next to the basket
    std::vector<Ref<Minigame1Block>> nextBlocks;

private:
    void Show(const char* look, bool open);

    Ref<Text> txtNumber;
    Ref<Image> imgBlock;
    Ref<Button> btn;

    NAMES(Minigame1Block, txtNumber, imgBlock, btn, OnClick)
};

class Minigame1BlockLine : public Component {
public:
    std::vector<Ref<Minigame1Block>> blocks;

private:
    NAMES(Minigame1BlockLine, blocks)
};
