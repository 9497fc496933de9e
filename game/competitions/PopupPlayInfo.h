/// What the club has played in a season: its games, its playoff games, and the bracket.
#pragma once

#include "game/api/Operation.h"
#include "game/core/PopUpController.h"
#include "game/core/TabAndScrollView.h"
#include "game/records/Games.h"

class PopupPlayInfo : public PopUpController, public TabAndScrollView {
public:
    enum { Games, PlayoffGames, Bracket };  // its tabs
    /// `told`: the user has just read how the season has ended for him, so the bracket doesn't say it again.
    void Open(int tab, bool thisSeason, bool told = false);
    bool thisSeason = true, told = false;

private:
    Ref<Object> popupPlayoffTable;  // the last tab

    NAMES(PopupPlayInfo, popupPlayoffTable)
};

/// A row for a game: how it ended, and against whom.
class PanelPlayInfoNode : public Component {
public:
    void Show(const VX::Data::PlayInfo& game, const std::string& result);

private:
    Ref<Image> panelImg, winImg, defeatImg, emblemRight;
    Ref<Text> resultText, txtGame, txtPoint, txtNickRight, txtPointRight;
    Colour winColor, loseColor, victoryColor, defeatColor;

    NAMES(PanelPlayInfoNode, panelImg, winImg, defeatImg, emblemRight, resultText, txtGame, txtPoint, txtNickRight,
          txtPointRight, winColor, loseColor, victoryColor, defeatColor)
};

/// The log of the season's games, the newest first. The server is asked for it whenever it is shown.
class PanelPlayInfo : public Component {
protected:
    /// The requests for such a log, of this season and the last one, and the record that receives it.
    struct Log {
        const VX::Http::Operation<>&present, &last;
        const VX::Data::Rows<VX::Data::PlayInfo>& games;
        const char *won = "SUBTEXT_WIN", *lost = "SUBTEXT_LOSE";  // texts of a won game and a lost one
    };
    virtual Log Source() const;

private:
    void Shown() override;
    void Show(const VX::Data::Rows<VX::Data::PlayInfo>& games);

    std::vector<Ref<PanelPlayInfoNode>> list;
    Ref<Text> txtWinLose;
    Ref<Object> notText;
    bool thisSeason = true;  // the log holds this season's games, else the last one's

    NAMES(PanelPlayInfo, list, txtWinLose, notText)
};

/// The same for the playoffs.
class PanelPlayInfoPlayoff : public PanelPlayInfo {
    Log Source() const override;

    NAMES(PanelPlayInfoPlayoff)
};
