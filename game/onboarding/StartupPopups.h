/// What may stand between the user and the server: terms to accept, maintenance, a locked club; and the label that
/// moves while the game loads.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/core/LocalTime.h"
#include "game/core/PopUpController.h"

/// Asks the user to accept the terms and the privacy policy. It closes by itself once he has accepted both, and not
/// before.
class PopupServiceAgreement : public PopUpController {
public:
    void Open(std::function<void()> accepted);
    void OnServiceAgreement(bool on) { OnToggle(on, "TUTO_1_STEP_001"); }
    void OnPrivacyAgreement(bool on) { OnToggle(on, "TUTO_1_STEP_002"); }

    /// Accepts both texts.
    void OnAcceptBoth();

private:
    void OnToggle(bool on, const char* event);

    Ref<Toggle> toggleServiceAgreement, togglePrivacyPolicyAgreement;

    NAMES(PopupServiceAgreement, toggleServiceAgreement, togglePrivacyPolicyAgreement, OnServiceAgreement,
          OnPrivacyAgreement, OnAcceptBoth)
};

/// Counts down and then starts the game again.
class MaintenancePopup : public PopUpController {
public:
    /// `timeTo`: the end of the maintenance as the server tells it. Without one, the game tries again after a minute.
    void SetInfo(const std::string& timeTo);
    void FixedStep() override;

private:
    Ref<Text> messageTxt, remainTimeTxt;
    Ref<Object> panelTime;
    LocalTime timeTo;

    NAMES(MaintenancePopup, messageTxt, panelTime, remainTimeTxt)
};

/// Shows the code by which support knows the club.
class PopupUserBlock : public PopUpController {
    void Shown() override;
    Ref<Text> txtCSCode;

    NAMES(PopupUserBlock, txtCSCode)
};

class TitleLoadingText : public Component {
    void Shown() override { Dots(); }
    Routine Dots();
    Ref<Text> text;

    NAMES(TitleLoadingText, text)
};

/// Darkens what is behind the front popup and keeps fingers off it, where no lobby does so.
class PopupShade : public Component {
    void Frame() override;
    Ref<Element> shade;

    NAMES(PopupShade, shade)
};
