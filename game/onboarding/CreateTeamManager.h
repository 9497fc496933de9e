/// Founds a club in five panels, each of which opens the next: crest, its colours, name, five starters, bench. This
/// class holds what has been chosen so far, and the server stores each choice.
#pragma once

#include "game/api/RequestScreen.h"
#include "game/core/MessagePopup.h"
#include "game/onboarding/PlayerPick.h"
#include "game/people/EmblemPanels.h"
#include "game/people/TeamName.h"

class CreateTeamManager : public Component, public RequestScreen {
public:
    void Started() override;
    void Frame() override;

    int emblemId = 1;  // also the number of the club's dress
    std::string nick;
    bool bDebug = false;  // only shows the last panel, again and again

    Ref<SelectTeam> selectTeam;
    Ref<ConfirmSelectTeam> confirmSelectTeam;
    Ref<TeamName> teamName;
    Ref<SelectPlayer> selectPlayer;
    Ref<BenchPlayer> benchPlayer;

    /// Whether the server has stored a choice. During maintenance it answers without storing anything; then this leads
    /// back to the title, which tells more.
    static bool Kept(int code);

    void ShowLoading(bool setBadWifi = false) override;
    void HideLoading() override;
    void ShowErrorPopup(int code, std::function<void()> onOk) override;

private:
    void OnEmblem();
    void OnName(const std::string& name);
    void OpenPopupError(int code, std::function<void()> onOk);

    Ref<Object> panelLoading;
    Ref<MessagePopup> messagePopup;

    NAMES(CreateTeamManager, emblemId, bDebug, selectTeam, confirmSelectTeam, teamName, selectPlayer, benchPlayer,
          panelLoading, messagePopup)
};
