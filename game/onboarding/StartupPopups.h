/// What may stand between the player and the server: terms to accept, maintenance, a locked club; and the label that
/// moves while the game loads.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/core/LocalTime.h"
#include "game/core/PopUpController.h"

/// Closes by itself once both texts are accepted, and that is the only way out.
class PopupServiceAgreement : public PopUpController {
public:
    void Open(std::function<void()> accepted);
    void OnServiceAgreement(bool on) { OnToggle(on, "TUTO_1_STEP_001"); }
    void OnPrivacyAgreement(bool on) { OnToggle(on, "TUTO_1_STEP_002"); }

    /// Sets both marks.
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
    /// Takes the time as the server tells it; without one the game just tries again after a minute.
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
