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
    /// He has seen enough of it.
    void OnSkipDrill();
    void OnCancel();

    Ref<Button> btnTraining;  // guides point to it

private:
    void ShowTraining();
    /// Tells whoever is short of balls when his town will have made them.
    void ShowWait();
    /// The man shows what he has trained. What he has got from it is written at the end.
    void BeginDrill();
    void ShowAround(bool on);
    void Celebrate();

    std::shared_ptr<VX::Data::Player> player;
    std::shared_ptr<VX::Data::TrainInfo> trainInfo;  // the next session; none after the last one
    int overall = 0;                                 // as it is written

    Ref<PanelPlayerCharacter> panelPlayerCharacter;
    std::vector<Ref<Element>> around;  // what makes room for a drill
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
