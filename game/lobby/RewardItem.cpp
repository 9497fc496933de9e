/*
 * Fills a reward's card and animates it. Fill chooses the ground and leaves picture and amount to
 * Show. Turn and the card's own Double make the card's object the owner of their tweens, which
 * lets a later Fill stop them, so a card should be filled before it is turned.
 */
#include "game/lobby/RewardItem.h"

#include "engine/canvas/Motions.h"
#include "game/core/Format.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"

namespace Data = VX::Data;

/// The ground of its card tells what a reward is worth.
static const char* GroundOf(const Data::RewardInfo& reward) {
    using Data::RewardType;
    const bool chip = reward.type == RewardType::DraftTicket;
    return chip || reward.type == RewardType::Hat ? "goods-3" : reward.type == RewardType::Gold ? "goods-2" : "panel";
}

void RewardItem::Fill(const Data::RewardInfo& reward) {
    Tween::KillOf(&object());  // the amount that it showed last may still be doubling
    Get<Element>()->SetLook(GroundOf(reward));
    Show(GameLook::Reward(reward.type, reward.param), Format("X {0:n0}", reward.num), "");
}

std::string RewardItem::NameOf(int type, int param) {
    // Only chips have a name for each param: if DraftTicket were 9, param 2 would give
    // REWARDTYPE_9_2, while any other type ends after its number.
    const std::string kind = type == Data::RewardType::DraftTicket ? Format("_{0}", param) : "";
    return kuJsonTable::getLocalData("Main_Lang", Format("REWARDTYPE_{0}{1}", type, kind));
}

void RewardItem::Show(const std::string& picture, const std::string& count, const std::string& name) {
    imgIcon->SetPicture(picture);
    txtCount->Set(count);
    txtName->Set(name);
    SetShown(txtName, !name.empty());  // without a name, the other parts are centred
}

void RewardItem::Turn() {
    Object* card = &object();
    card->SetActive(true);
    card->SetScale({0, 1, 1});
    Sequence().Then(ScaleTo(card, glm::vec3(1), 0.3f).With(Ease::Soft)).Real().Owner(card);
    GameSound::Play(GameSound::open);
}

void RewardItem::Double(Object& picture, Text& figure, int64_t amount, const std::string& written) {
    // figure is held by reference, so it has to live as long as the tween, whose owner is picture.
    // `written` is a pattern with a place for the number.
    const auto show = [&figure, format = "<color=gold>" + written + "</color>"](int64_t now) {
        figure.Set(Format(format, now));
    };
    // An amount of 30 stands for 0.5 s, counts to 60 in 0.6 s while the picture grows, holds for
    // 0.8 s and shrinks back in 0.3 s.
    Sequence()
        .Wait(0.5f)
        .Then(ScaleTo(&picture, glm::vec3(1.17f), 0.6f))
        .With(Count(&figure, amount, 2 * amount, 0.6f, show))
        .Wait(0.8f)
        .Then(ScaleTo(&picture, glm::vec3(1), 0.3f))
        .Owner(&picture);
}
