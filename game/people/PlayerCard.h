/// The card of a player, on every screen. Screens fill it and switch its marks; which marks a card has is up to its
/// screen's file. What a tap does is up to the screen, too: `press` names one of its operations, which gets the card.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/ScreenParts.h"
#include "game/records/PlayerList.h"

class PlayerCard : public Component {
public:
    /// With `bCheck` a mark tells whether he is in the line-up.
    void Init(std::shared_ptr<VX::Data::Player> player, int emblem, bool bCheck = false);
    /// One of the club's own; others leave the card as it is.
    void Init(int id, int emblem);

    void Arrow(bool on) { SetShown(arrow, on); }
    void Check(bool on) { SetShown(check, on); }
    void SelectCheck(bool on) { SetShown(Selected, on); }
    void ShowDisable(bool on) { SetShown(disable, on); }
    void ParticleControll(bool on) { SetShown(particleObj, on); }

    std::shared_ptr<VX::Data::Player> player;
    Maybe<Text> txtBestStat, txtRating;  // one of his ten ratings, where the screen speaks of it
    Maybe<Image> skillIcon;
    Maybe<Object> upgradeArrow;

protected:
    Maybe<Image> thum, thumUniform, bg, frame;
    Ref<Text> playerName, txtOverall, backNum;  // the last one tells his position
    Maybe<Text> txtRanking;
    std::vector<Ref<Object>> stars, redStars;
    Maybe<Object> Selected, arrow, check, disable, fatigue, injury, particleObj;
    bool shortName = false;  // small cards have no room for more

    NAMES(PlayerCard, thum, thumUniform, bg, frame, playerName, txtOverall, backNum, txtRanking, stars, redStars,
          Selected, arrow, check, disable, fatigue, injury, particleObj, txtBestStat, txtRating, skillIcon,
          upgradeArrow, shortName)
};
