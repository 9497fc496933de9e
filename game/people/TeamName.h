/// Where a club gets its name, when it is founded and once more later on. Whoever shows this panel is told of the name
/// and of what is wrong with it.
#pragma once

#include "engine/canvas/Controls.h"

class TeamName : public Component {
public:
    /// Shows the name that the club has by now.
    void Init(int emblem);
    /// A new club still has the name that its account was made with. This one goes with its crest: "Foxes27".
    void Propose(int emblem);
    /// A name that hasn't `changed` needs no server.
    std::function<void(const std::string& nick, bool changed)> onConfirm;
    std::function<void(int code, std::function<void()> ok)> onError;

    /// While somebody types: a letter that no name may have turns the line below the name red.
    void Texting();
    void OnConfirm();

private:
    Ref<Image> imgEmblem;
    Ref<Text> txtDesc, txtName;  // the name as it will look
    Ref<Input> input;
    Ref<Object> wrong;   // the red line
    double shownAt = 0;  // in real time

    NAMES(TeamName, imgEmblem, txtDesc, txtName, input, wrong, Texting, OnConfirm)
};
