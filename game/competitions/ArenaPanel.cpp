/*
 * Fills one panel that has two faces: a rival to challenge, or a row of the ranking. Each Init
 * method shows its own face and hides the other, so a panel can be used again for either. For a
 * rival, the result decides through `isLock` whether a click reaches the listener.
 */
#include "game/competitions/ArenaPanel.h"

#include "game/competitions/BadgeRow.h"
#include "game/core/GameLook.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"

using MatchTexts::Main;
using VX::Data::DualResultType;

// ---------------------------------------------------------------- A rival

void ArenaPanel::InitPanel(const VX::Data::DualOpponentInfo& rival, std::function<void()> chosen) {
    SetShown(arenaPanel, true);
    SetShown(arenaRankingPanel, false);
    listener = std::move(chosen);
    number = rival.number;
    panelRank_Img->SetColour(GameLook::ClubShade(rival.emblem));
    emblemImg->SetPicture(GameLook::Emblem(rival.emblem));
    levelText->Set(Format("Lv.{0}", rival.level));
    nickText->Set(Nick(rival.nick));
    ovrValueText->Set(std::to_string(rival.overall));
    rewardImg->SetPicture(GameLook::Reward(rival.rewardType));
    rewardCountText->Set(Format("{0:n0}", rival.rewardNum));
    // Sets `isLock` anew, so a panel that showed a beaten rival before can be clicked again for
    // one not yet played.
    IsWinUpdate(rival.result);
    ButtonImgSetting(false);
}

// Locks the panel for any result but NotPlayed.
void ArenaPanel::IsWinUpdate(int result) {
    isLock = result != DualResultType::NotPlayed;
    SetShown(lockImgObj, isLock);
    SetShown(selectButton, !isLock);  // the result takes its place
    SetShown(rewardNameText, !isLock);
    // Whatever isn't a win gets the losing text and look. That includes NotPlayed, for which
    // `lockImgObj` is hidden.
    const bool won = result == DualResultType::Win;
    lockText->Set(Main(won ? "SUBTEXT_WIN" : "SUBTEXT_LOSE"));
    stamp->SetLook(won ? "plate-won" : "plate-lost");
    // Sets the tilt outright to 8 degrees, so repeated updates don't add up.
    stamp->object().SetRotation(glm::angleAxis(glm::radians(8.f), glm::vec3(0, 0, 1)));
}

void ArenaPanel::ButtonImgSetting(bool isSelect) {
    selectButton->Get<Element>()->SetLook(isSelect ? "primary-small" : "secondary-small");
}

void ArenaPanel::OnClick() {
    // The button is hidden for a played rival, but the lock is checked here as well, so that no
    // other way to this method starts a second game. A panel without a listener ignores the click.
    if (isLock || !listener) return;
    listener();
}

// ---------------------------------------------------------------- A row of the ranking

void ArenaPanel::InitRankingPanel(const VX::Data::RankingInfo& info) {
    SetShown(arenaPanel, false);
    SetShown(arenaRankingPanel, true);
    RankImgUpdate(info.rank);
    // The club's own row is known by its nick alone. The comparison takes the raw nick, not the
    // text that `Nick` makes for display.
    rankingPanelImg->SetPicture(info.nick == VX::Data::Account.nick ? "mine" : "glass");
    rankingemblemImg->SetPicture(GameLook::Emblem(info.emblem));
    rankingNickText->Set(Nick(info.nick));
    rankingLevelText->Set(Format("LV.{0}", info.level));
    leagueText->Set(Main("INFOTEXT_LEAGUE_0001", info.league));
    rankingTierIcon->SetPicture(GameLook::ArenaTier(info.tier));
    flagCountText->Set(Format("{0:n0}", info.point));
    ShowBadges(achieveGroupObject, rankingBadgeSlotImg, info.badge);
}

// Null means that there is no own row: both faces are hidden then, and the texts keep what they
// had.
void ArenaPanel::InitMyRankingPanel(const std::shared_ptr<VX::Data::RankingInfo>& info) {
    SetShown(arenaPanel, false);
    SetShown(arenaRankingPanel, info != nullptr);
    if (info) InitRankingPanel(*info);
}

/// The first three places have a medal.
void ArenaPanel::RankImgUpdate(int rank) {
    // Ranks 1 to 3 use the medal's image and text; 4 and up, but also 0, use the plain pair.
    const bool medal = rank >= 1 && rank <= 3;
    SetShown(rankImg, medal);
    SetShown(rankText, medal);
    SetShown(rankImg_4_200, !medal);
    SetShown(rankText_4_200, !medal);
    // Asked for only with a medal, so the names run from "place-1" to "place-3".
    if (medal) rankImg->SetPicture(Format("place-{0}", rank));
    (medal ? rankText : rankText_4_200)->Set(std::to_string(rank));
}
