/// One player in a gym: each training raises one of his ratings by a point.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PageBase.h"
#include "game/records/Built.h"
#include "game/team/PanelPlayerCharacter.h"

class PageTrainingPlayer : public PageBase {
public:
    using PageBase::Open;
    void Open(std::shared_ptr<VX::Data::Player> player);
    /// Leads back to the list.
    void Close() override;

    // ---- Buttons
    void OnTraining();
    /// The user doesn't want to watch the drill to its end.
    void OnSkipDrill();
    void OnCancel();

    Ref<Button> btnTraining;  // guides point to it

private:
    void ShowTraining();
    /// When balls are missing for the next session, tells how long the town will take to make them.
    void ShowWait();
    /// The player does a drill for the rating that he has trained. The new figures appear when it ends.
    void BeginDrill();
    void ShowAround(bool on);
    void Celebrate();

    std::shared_ptr<VX::Data::Player> player;
    std::shared_ptr<VX::Data::TrainInfo> trainInfo;  // the next session; none after the last one
    int overall = 0;                                 // the overall rating that is shown

    Ref<PanelPlayerCharacter> panelPlayerCharacter;
    std::vector<Ref<Element>> around;  // parts that are hidden during a drill
    Ref<Object> tabToSkip;
    Ref<Text> txtGain;
    Ref<Image> imgPlayerBg, imgBuilding;
    std::vector<Ref<Object>> stars, redStars;
    Ref<Text> txtName, txtOverall, txtPosition, txtHeight, txtWeight, txtRank;
    Ref<Text> txtTitle, txtTrainingStat, txtTrainingPoint, txtTrainingPointAfter, txtTrainingPointMax;
    Ref<Text> txtTrainingCount, txtTrainingPrice;
    std::vector<Ref<Image>> GaugeBar;
    Ref<Object> panelWait;
    Ref<Text> txtWait;

    NAMES(PageTrainingPlayer, btnTraining, panelPlayerCharacter, around, tabToSkip, txtGain, imgPlayerBg, imgBuilding,
          stars, redStars, txtName, txtOverall, txtPosition, txtHeight, txtWeight, txtRank, txtTitle, txtTrainingStat,
          txtTrainingPoint, txtTrainingPointAfter, txtTrainingPointMax, txtTrainingCount, txtTrainingPrice, GaugeBar,
          panelWait, txtWait, OnTraining, OnSkipDrill, OnCancel)
};
