/// The club's hall of legends: great players who have left, as they were on their last day.
#pragma once

#include "game/team/PopupPlayer.h"

/// The card of a legend. A tap shows his career.
class PlayerCardLegend : public PlayerCard {
public:
    void Init(std::shared_ptr<VX::Data::Legend> info, int emblem);
    void OnGetLegend();

private:
    std::shared_ptr<VX::Data::Legend> info;
    Ref<Text> txtSeason;

    NAMES(PlayerCardLegend, txtSeason, OnGetLegend)
};

/// A card for each legend, and what the club has won in every league.
class PanelLegend : public Component {
    void Shown() override;
    void ShowCards();
    static bool KnowsHonours();
    void ShowHonours();

    bool asked = false;
    std::vector<Ref<PlayerCardLegend>> list;
    Ref<Object> txtNone;
    std::vector<Ref<Text>> recordWinner, recordWinner2, recordBestScore, recordBest3Point, recordBestRebound;

    NAMES(PanelLegend, list, txtNone, recordWinner, recordWinner2, recordBestScore, recordBest3Point, recordBestRebound)
};

/// One legend, with his career.
class PopupPlayerLegend : public PopupPlayer {
public:
    using PopupPlayer::Open;
    void Open(std::shared_ptr<VX::Data::Legend> legend);
    void InitCharacterPanel() override;
    void InitStatPanel() override;
    void InitRecordPanel() override;

private:
    std::shared_ptr<VX::Data::Legend> legend;

    NAMES(PopupPlayerLegend)
};
