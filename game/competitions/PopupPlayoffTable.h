/// The bracket of the playoffs: eight clubs, four, two, and the champion.
#pragma once

#include "engine/canvas/Element.h"
#include "game/records/Competitions.h"

/// A club in one of the rounds: its card in the first one, its plate in the others.
class PlayoffTableTeam : public Component {
public:
    using Club = VX::Data::LeaguePlayoffTableInfo;
    void Clear();
    /// `place`: in the order of the bracket, from 0.
    void Show(const std::shared_ptr<Club>& club, size_t place, int wins);
    void EndSeries(bool won, bool title);

    std::shared_ptr<Club> team;  // none before the round begins
    int wins = -1;

private:
    Ref<Element> card;
    Ref<Image> imgEmblem;
    Ref<Text> txtScore;
    Ref<Object> way;        // to the next round, lit for a winner
    Maybe<Object> wayHere;  // from the round before, lit once a club has come
    Maybe<Text> txtNick, txtNumber, txtLevel;
    Maybe<Object> imgCheck, X;

    NAMES(PlayoffTableTeam, card, imgEmblem, txtScore, way, wayHere, txtNick, txtNumber, txtLevel, imgCheck, X)
};

class PopupPlayoffTable : public Component {
private:
    void Shown() override;
    void UpdateData(const VX::Data::LeaguePlayoffTable& table, bool thisSeason);
    /// Fills a round. Returns the text on how it stands for the user's club, or nothing when that isn't in it.
    std::string ShowRound(const VX::Data::LeaguePlayoffTable& table, size_t round);

    Ref<Object> panel, waiting;
    std::vector<Ref<Image>> imgLeague;
    Ref<Text> txtPlayoffState, txtLeague, txtFinal;  // txtFinal names the champion
    std::vector<Ref<PlayoffTableTeam>> teamList, semiList, finalList;

    NAMES(PopupPlayoffTable, panel, waiting, imgLeague, txtPlayoffState, txtLeague, txtFinal, teamList, semiList,
          finalList)
};
