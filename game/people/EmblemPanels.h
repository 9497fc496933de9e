/// Choosing a crest: all of them, and then the chosen one with a player in its colours. Whoever shows these panels, the
/// founding of a club or the lobby, says what happens next.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/people/PlayerFigure.h"

class PanelEmblem : public Component {
public:
    void Init(int emblem, bool worn);
    void OnSelect();

private:
    Ref<Image> imgEmblem, ground;
    Ref<Button> button;
    int emblemId = 0;

    NAMES(PanelEmblem, imgEmblem, ground, button, OnSelect)
};

class ConfirmSelectTeam : public Component {
public:
    static constexpr int model = 31;  // the player who wears the dress
    void Init(int emblem);
    /// The server has saved the choice.
    void OnKept() const;
    std::function<void(int emblem)> onConfirm;
    std::function<void()> onBack;

    void OnConfirm();
    void OnBack();

private:
    Ref<Image> imgEmblem;
    Ref<PlayerFigure> player;
    int emblemId = 0;

    NAMES(ConfirmSelectTeam, imgEmblem, player, OnConfirm, OnBack)
};

class SelectTeam : public Component {
public:
    /// The crest that the club wears already can't be chosen.
    void Init(int worn = 0);
    std::function<void(int emblem)> onSelect;

private:
    std::vector<Ref<PanelEmblem>> list;

    NAMES(SelectTeam, list)
};
