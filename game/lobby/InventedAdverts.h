/// Where the platform has no advert service, the shops of the club's town advertise. With switches of GameProperty they
/// fail, so that a developer can see how the game copes.
#pragma once

#include "engine/canvas/Element.h"
#include "game/lobby/AdvertModule.h"

/// An advert that covers the whole screen. It earns nothing when it is closed before its clock has run out.
class AdvertCard : public Component {
public:
    /// `earned` is called as soon as the clock has run out, so that the reward is safe even if the user ends the game
    /// without closing the advert.
    void Begin(std::function<void()> earned, std::function<void()> closed);
    /// Shows one between two games: it earns nothing and can be closed at once.
    void BeginBetween(std::function<void()> closed);
    /// The game goes on at once. The card needs a moment to fade, in which it still catches touches: a second tap on
    /// the cross must not press what lies behind it.
    void OnClose();

private:
    void ShowSponsor();
    void Earn();

    std::function<void()> earned;
    std::function<void()> closed;  // empty once it has been called

    Ref<Image> imgSponsor, imgTimer;
    Ref<Text> txtSponsor, txtSlogan, txtTimer;
    Ref<Object> groupTimer, groupReward, txtStay, txtEarned, btnClose;

    NAMES(AdvertCard, imgSponsor, imgTimer, txtSponsor, txtSlogan, txtTimer, groupTimer, groupReward, txtStay,
          txtEarned, btnClose, OnClose)
};

class InventedAdverts : public AdvertService {
public:
    void Start(std::function<void()> started) override { started(); }
    void Load(Kind kind) override;
    bool IsReady(Kind kind) const override;
    void Show(Kind kind) override;
    void OpenTestSuite() override;

private:
    std::array<bool, 2> loaded{};
};
