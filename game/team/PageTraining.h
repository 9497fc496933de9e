/// Whom to train in one of the town's gyms. Each gym trains one rating, for a price that grows from one session of a
/// player to the next.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PageBase.h"
#include "game/people/PlayerCard.h"
#include "game/records/Built.h"

class PageTraining : public PageBase {
public:
    void Open(bool attachBG = true) override;
    void Close() override;
    /// Fills the cards; those of players who can't get better here are dimmed.
    void InitList();
    void OnSelectTrainingPlayer(const Ref<PlayerCard>& card);
    void OnClose();

    /// The building that the player of the game has opened in the town.
    static const VX::Data::BuildingInfo& Gym();
    static std::string GymPicture();
    /// There are sessions left for him, and the rating isn't at its limit.
    static bool CanTrain(const VX::Data::Player& player, int rating = Gym().training);
    /// The club's gym where his next session costs least, and of equal ones that for what he does best. Or none.
    static std::shared_ptr<VX::Data::BuildingInfo> GymFor(const VX::Data::Player& player);

    std::vector<Ref<PlayerCard>> cardlist;  // the best first; guides point to them

private:
    void Frame() override;

    Ref<Scroll> scrollView;
    Ref<Text> txtTitle, txtTrainingStat;
    Ref<Image> imgBuilding;

    NAMES(PageTraining, cardlist, scrollView, txtTitle, txtTrainingStat, imgBuilding, OnSelectTrainingPlayer, OnClose)
};
