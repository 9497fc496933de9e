/// The panel in which a club gets its name, when it is founded and once more later on. Whoever shows it is told the
/// name and what is wrong with it.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"

class TeamName : public Component {
public:
    /// Shows the name that the club has by now.
    void Init(int emblem);
    /// A name that hasn't `changed` needn't go to the server.
    std::function<void(const std::string& nick, bool changed)> onConfirm;
    std::function<void(int code, std::function<void()> ok)> onError;

    /// Is called while the user types, and tells him of a letter that no name may have.
    void Texting();
    void OnPen() { input->Focus(); }
    void OnConfirm();

private:
    Ref<Image> imgEmblem;
    Ref<Text> txtDesc, txtName;  // the name as it will look
    Ref<Input> input;
    Ref<PopUpController> warning;  // about such a letter
    double shownAt = 0;            // in real time

    NAMES(TeamName, imgEmblem, txtDesc, txtName, input, Texting, OnPen, OnConfirm)
};
