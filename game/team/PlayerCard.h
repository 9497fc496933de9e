/// The card of a player, on every screen. Screens fill it and switch its marks; which of them a card has, its screen's
/// file says. A tap on it is the screen's matter: `press` names an operation of the card or of the screen around it.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/records/PlayerList.h"

/// As many as his grade, red ones once there is nothing left to train.
void ALLStatsMaxLevelChangeStars(const std::vector<Ref<Object>>& stars, const std::vector<Ref<Object>>& redStars,
                                 const VX::Data::Player& player);

class PlayerCard : public Component {
public:
    /// With `bCheck` a mark tells whether he is in the line-up.
    void Init(std::shared_ptr<VX::Data::Player> player, int emblem, bool bCheck = false);
    /// One of the club's own; others leave the card as it is.
    void Init(int id, int emblem);

    void Arrow(bool on) { Mark(arrow, on); }
    void Check(bool on) { Mark(check, on); }
    void SelectCheck(bool on) { Mark(Selected, on); }
    void ShowDisable(bool on) { Mark(disable, on); }
    void ParticleControll(bool on) { Mark(particleObj, on); }

    std::shared_ptr<VX::Data::Player> player;
    Ref<Text> txtBestStat, txtPrice;
    Ref<Image> imgPriceType;
    Ref<Object> upgradeArrow;

protected:
    static void Mark(const Ref<Object>& mark, bool on) {
        if (mark) mark->SetActive(on);
    }

    Ref<Image> thum, thumUniform, bg, frame;
    Ref<Text> playerName, txtOverall, backNum, txtRanking;
    std::vector<Ref<Object>> stars, redStars;
    Ref<Object> Selected, arrow, check, disable, fatigue, injury, particleObj;
    bool shortName = false;  // small cards have no room for more

    NAMES(PlayerCard, thum, thumUniform, bg, frame, playerName, txtOverall, backNum, txtRanking, stars, redStars,
          Selected, arrow, check, disable, fatigue, injury, particleObj, txtBestStat, txtPrice, imgPriceType,
          upgradeArrow, shortName)
};

/// One who has left as a legend; a tap tells of his seasons.
class PlayerCardLegend : public PlayerCard {
public:
    void Init(std::shared_ptr<VX::Data::Legend> info, int emblem);
    void OnGetLegend();

private:
    std::shared_ptr<VX::Data::Legend> info;
    Ref<Text> txtSeason;

    NAMES(PlayerCardLegend, txtSeason, OnGetLegend)
};
