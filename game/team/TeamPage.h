/// The team tab: five large cards of starters or bench, above all men of the club.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/records/PlayerList.h"

class TeamPage : public Component {
public:
    /// The cards again, after anything about players or line-up has changed.
    void UpdateTeam();
    void TeamPageUpdate();
    void UpdateAlarm();
    /// After a new crest: every card in another shirt.
    void ChangeTeamEmblem() { UpdateTeam(); }
    /// The rings round the club's button are gone once it has been found.
    static void PopupDestory();

    bool bMainTeam = true;  // the large cards show the starters, else the bench

private:
    NAMES(TeamPage)
};
