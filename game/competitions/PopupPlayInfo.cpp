/*
 * Shows the game logs of a season, for the regular games and for the playoffs with the same code.
 * The popup holds the season, and each log reads it from there when it is shown, requests its
 * games and draws them from the record. Source is the one thing that the playoff log replaces: its
 * requests, its list and its texts.
 */
#include "game/competitions/PopupPlayInfo.h"

#include "game/api/League.h"
#include "game/core/GameLook.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"

namespace Data = VX::Data;

void PopupPlayInfo::Open(int tab, bool ofThisSeason, bool isTold) {
    // Set before the tab is chosen, since the tabs read these fields from the popup as soon as
    // they are shown.
    thisSeason = ofThisSeason;
    told = isTold;
    SetTabButton(tab);  // before it is shown, so that only this tab asks for its games
    OpenPopup();
}

// ---------------------------------------------------------------- The logs

PanelPlayInfo::Log PanelPlayInfo::Source() const {
    return {VX::Http::League::GetPlayInfo, VX::Http::League::GetPlayInfoPrev, Data::PlayInfoList.list};
}

PanelPlayInfo::Log PanelPlayInfoPlayoff::Source() const {
    return {VX::Http::League::GetPlayInfoPlayoff, VX::Http::League::GetPlayInfoPlayoffPrev,
            Data::PlayInfoList.listPlayoff, "PLAYOFF_LOG_WIN", "PLAYOFF_LOG_LOSE"};
}

void PanelPlayInfo::Shown() {
    const auto* popup = object().GetAbove<PopupPlayInfo>();
    if (!popup) return;
    // Both seasons share one record and the same rows. For an unchanged season the old rows stay
    // until the answer replaces them.
    if (thisSeason != popup->thisSeason) Show({});  // so that another season's games aren't seen until the answer comes
    thisSeason = popup->thisSeason;
    (thisSeason ? Source().present : Source().last)(Bind(this, [this](int errorCode) {
        if (errorCode <= 0) Show(Source().games);
    }));
}

void PanelPlayInfo::Show(const Data::Rows<Data::PlayInfo>& games) {
    const Log log = Source();
    ShowRows(list, games, [&log](PanelPlayInfoNode& row, const auto& game) {
        row.Show(*game, MatchTexts::Main(game->win == 1 ? log.won : log.lost));
    });
    // A win value other than 1 counts as lost, as in the rows: 5 games with 3 wins give 3 and 2.
    const auto won = std::ranges::count(games, 1, [](const auto& game) { return game->win; });
    txtWinLose->Set(MatchTexts::Main("INFOTEXT_WL", won, std::ssize(games) - won));
    // Also appears while waiting after a change of season, because the emptied list passes through
    // here.
    SetShown(notText, games.empty());
}

void PanelPlayInfoNode::Show(const Data::PlayInfo& game, const std::string& result) {
    const bool won = game.win == 1;
    panelImg->SetColour(won ? winColor : loseColor);
    SetShown(winImg, won);
    SetShown(defeatImg, !won);
    resultText->Set(result);
    resultText->SetColour(won ? victoryColor : defeatColor);
    txtGame->Set(kuJsonTable::getLocalFormatData("Rank_Lang", "INFOTEXT_GAME_NUM", game.number));
    // Just the loser's points are muted, on whichever side they stand.
    const auto write = [](const Ref<Text>& score, int points, bool better) {
        score->Set(Format(better ? "{0}" : "<color=mute>{0}</color>", points));
    };
    write(txtPoint, game.score, won);
    write(txtPointRight, game.scoreRight, !won);
    emblemRight->SetPicture(GameLook::Emblem(game.emblemRight));
    txtNickRight->Set(Nick(game.nickRight));
}
