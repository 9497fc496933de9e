/// Gives a club that exists another crest or another name, once each: the panels of its founding in a popup of the
/// lobby.
#pragma once

#include "game/core/PopUpController.h"
#include "game/people/EmblemPanels.h"
#include "game/people/TeamName.h"

class ChangeTeamLogo : public PopUpController {
public:
    void Open(bool isLogo);

private:
    void Created() override;
    void ShowCrests(bool shown);
    void OnChanged(int code);

    Ref<SelectTeam> selectTeam;
    Ref<ConfirmSelectTeam> confirmSelectTeam;
    Ref<TeamName> teamName;
    Ref<Object> buttonClose;

    NAMES(ChangeTeamLogo, selectTeam, confirmSelectTeam, teamName, buttonClose)
};
