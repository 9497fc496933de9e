/*
 * Fills the opponent's card from the current match each time it comes into view, and hides it
 * again with a sound when closed.
 */
#include "game/competitions/PanelOpponentInfo.h"

#include "game/core/GameInfo.h"
#include "game/core/GameSound.h"
#include "game/match/IngameInfo.h"
#include "game/people/MatchTexts.h"
#include "game/people/PlayerThum.h"
#include "game/records/Ranking.h"

void PanelOpponentInfo::Shown() {
    // Without an IngameInfo, the card keeps what it had.
    if (!Find<IngameInfo>()) return;
    PlayInfo& opponent = Match().other;
    // The league rank is passed on only for regular and playoff games; other types hand over no
    // rank.
    const bool ranked = GameInfo::gameType == GameType::Regular || GameInfo::gameType == GameType::Playoff;
    const int rank = VX::Data::LeagueRanking.ranking.GetRankWithNick(opponent.nick);
    MatchTexts::ShowClub({BoxImg, otherLogo, otherTacticOff, otherTacticDef, otherNick, otherRank, otherOverall,
                          otherTacticDefBonus, otherTacticOffName, otherTacticDefName, otherPlayers},
                         opponent, ranked ? std::optional(rank) : std::nullopt);
}

void PanelOpponentInfo::OnClose() {
    GameSound::Play(GameSound::close);
    object().SetActive(false);
}
