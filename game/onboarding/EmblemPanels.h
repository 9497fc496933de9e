/// Choosing a crest: all of them, and then the chosen one with a player in its colours. Whoever shows these panels, the
/// founding of a club or the lobby, is told of each choice.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/team/PlayerFigure.h"

class PanelEmblem : public Component {
public:
    void Init(int emblem);
    void OnSelect();

private:
    Ref<Image> imgEmblem;
    Ref<Button> button;
    int emblemId = 0;

    NAMES(PanelEmblem, imgEmblem, button, OnSelect)
};

class SelectTeam : public Component {
public:
    std::function<void(int emblem)> onSelect;
    /// This one is worn already.
    void Close(int emblem);

private:
    void Started() override;
    std::vector<Ref<PanelEmblem>> list;

    NAMES(SelectTeam, list)
};

class ConfirmSelectTeam : public Component {
public:
    void Init(int emblem);
    std::function<void()> onConfirm, onBack;

    void OnConfirm();
    void OnBack();

private:
    Ref<Image> imgEmblem;
    Ref<PlayerFigure> player;

    NAMES(ConfirmSelectTeam, imgEmblem, player, OnConfirm, OnBack)
};
