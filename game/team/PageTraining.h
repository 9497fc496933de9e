/// The list from which the user chooses whom to train in one of the town's gyms. Each gym trains one rating, for a
/// price that grows from one session of a player to the next.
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

    /// The building that the user has opened in the town.
    static const VX::Data::BuildingInfo& Gym();
    static std::string GymPicture();
    /// The player has sessions left for that rating, and it isn't at its limit.
    static bool CanTrain(const VX::Data::Player& player, int rating = Gym().training);
    /// The gym of the club where the player's next session costs least. Among equal ones, the gym that trains his best
    /// rating. None when no gym can train him.
    static std::shared_ptr<VX::Data::BuildingInfo> GymFor(const VX::Data::Player& player);

    std::vector<Ref<PlayerCard>> cardlist;  // the best first; guides point to them

private:
    void Frame() override;

    Ref<Scroll> scrollView;
    Ref<Text> txtTitle, txtTrainingStat;
    Ref<Image> imgBuilding;

    NAMES(PageTraining, cardlist, scrollView, txtTitle, txtTrainingStat, imgBuilding, OnSelectTrainingPlayer)
};
