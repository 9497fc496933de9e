/// What the club has played in a season: its games, its playoff games, and the bracket.
#pragma once

#include "game/api/Operation.h"
#include "game/core/PopUpController.h"
#include "game/core/TabAndScrollView.h"
#include "game/records/Games.h"

class PopupPlayInfo : public PopUpController, public TabAndScrollView {
public:
    enum { Games, PlayoffGames, Bracket };  // its tabs
    void Open(int tab, bool thisSeason);
    bool thisSeason = true;

private:
    Ref<Object> popupPlayoffTable;  // the last tab

    NAMES(PopupPlayInfo, popupPlayoffTable)
};

/// A game: how it ended, and against whom.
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

/// The log of the season's games, the newest first. It is asked for whenever it is shown.
class PanelPlayInfo : public Component {
protected:
    /// Says where the server keeps such a log, and into which record it comes.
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
    bool thisSeason = true;  // whose games it holds

    NAMES(PanelPlayInfo, list, txtWinLose, notText)
};

/// The same for the playoffs.
class PanelPlayInfoPlayoff : public PanelPlayInfo {
    Log Source() const override;

    NAMES(PanelPlayInfoPlayoff)
};
