/// The card of something that the user gets or has: its picture and how much of it.
#pragma once

#include "engine/canvas/Element.h"
#include "game/records/Reward.h"

class RewardItem : public Component {
public:
    void Fill(const VX::Data::RewardInfo& reward);
    /// In the user's language; `param` tells the kinds of chips apart.
    static std::string NameOf(int type, int param);
    void Show(const std::string& picture, const std::string& count, const std::string& name);
    void Turn();
    /// An advert has brought the same reward once more: counts up to twice the amount.
    void Double(int64_t amount) { Double(object(), *txtCount, amount, "X {0:n0}"); }
    /// The same for other pictures of a reward.
    static void Double(Object& picture, Text& figure, int64_t amount, const std::string& written);

private:
    Ref<Image> imgIcon;
    Ref<Text> txtCount, txtName;

    NAMES(RewardItem, imgIcon, txtCount, txtName)
};
