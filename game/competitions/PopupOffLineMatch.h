/// Shows once a day the games that the club has played by itself, and lets the user collect their dollars. What the
/// club has earned with tickets meanwhile stands among them.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"
#include "game/records/Games.h"

class OffLinePanel : public Component {
public:
    void Init(const VX::Data::OfflineMatchInfo& match);

private:
    Ref<Text> txtDollarCount, txtLevel, txtTeaminfo, txtOvrCount;
    Ref<Image> EmblemImg, ThrophyImg;
    Ref<Object> groupWin, groupLose;

    NAMES(OffLinePanel, txtDollarCount, txtLevel, txtTeaminfo, txtOvrCount, EmblemImg, ThrophyImg, groupWin, groupLose)
};

class PopupOffLineMatch : public PopUpController {
public:
    void OnGetReward();
    void OnClose() override;

private:
    void Shown() override;

    int64_t dollars = 0;  // of all games together
    Ref<Object> tickets;
    Ref<Text> txtResultCount, txtPlayoffEnd, txtDay, txtDollarCount, txtTickets;
    Ref<Button> btnClaim;
    std::vector<Ref<OffLinePanel>> list;

    NAMES(PopupOffLineMatch, tickets, txtResultCount, txtPlayoffEnd, txtDay, txtDollarCount, txtTickets, btnClaim, list,
          OnGetReward)
};
