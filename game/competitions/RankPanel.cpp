/*
 * Draws a club's row for two kinds of table, and the hint and dividing lines that go with such
 * rows. Init and InitUserRanking keep the club's record and share the drawing of crest, badges and
 * trophy, then add place and points in their own way. Which of the two ran last also decides how a
 * tap looks up the club.
 */
#include "game/competitions/RankPanel.h"

#include "game/competitions/BadgeRow.h"
#include "game/competitions/PopupRankTeamInfo.h"
#include "game/core/GameInfo.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"
#include "game/records/League.h"

namespace Data = VX::Data;

// ---------------------------------------------------------------- A club

void RankPanel::Init(const Club& club) {
    info = club;
    ShowClub(true);
    // Before the first match the rank says nothing yet, so the row shows a question mark and no
    // medal, even at rank 1.
    const bool played = club->win + club->lose > 0;
    ShowPlace(played ? std::to_string(club->rank) : "?", played);
    txtWinLose->Set(MatchTexts::Main("INFOTEXT_WL", club->win, club->lose));
    txtPoint->Set(kuJsonTable::getLocalFormatData("Rank_Lang", "INFOTEXT_POINT_NUM", club->point));
}

void RankPanel::InitUserRanking(const Club& club, int limitRank) {
    info = club;
    ShowClub(false);
    // With a limitRank of 100, rank 100 is told as a number, while rank 101 gets the
    // INFOTEXT_MY_OUTRANK words.
    const bool told = limitRank == -1 || club->rank <= limitRank;
    ShowPlace(told ? std::to_string(club->rank) : kuJsonTable::getLocalData("Rank_Lang", "INFOTEXT_MY_OUTRANK"), true);
    txtPoint->Set("$" + GameInfo::NumberToUnitString(uint64_t(std::max<int64_t>(club->point, 0)), 4));
}

bool RankPanel::IsMine() const { return info && info->nick == Data::Account.nick; }

void RankPanel::ShowClub(bool inGroup) {
    imgEmblem->SetPicture(GameLook::Emblem(info->emblem));
    txtNick->Set(Nick(info->nick));
    txtLevel->Set(Format("Lv {0}", info->level));
    txtLeague->Set(MatchTexts::Main("INFOTEXT_LEAGUE_0001", info->league));
    SetShown(txtLeague, !inGroup);
    // OnClick reads this switch back to learn which kind of table the row is in, so it must follow
    // inGroup.
    SetShown(teamValue, inGroup);
    SetShown(DialogueBox, false);
    ShowBadges(achieveGroupObject, badgeSlot, info->badge);
    ShowTrophy();

    panel->SetPicture(IsMine() ? mineSprite : otherSprite);
    for (const Ref<Text>& words : {txtLevel, txtLeague}) words->SetColour(IsMine() ? mineBlackColor : otherSkyColor);
}

void RankPanel::ShowPlace(const std::string& place, bool medal) {
    const bool first = medal && info->rank >= 1 && info->rank <= 3;
    SetShown(imgRankIconMedal, first);
    SetShown(imgRankIcon, !first);
    if (first) imgRankIconMedal->SetPicture(Format("place-{0}", info->rank));
    txtRank->Set(place);
}

/// Its best cup, and how many of that kind it has won. They are counted from the lowest league on.
void RankPanel::ShowTrophy() {
    const auto& cups = info->trophy;
    // The last entry belongs to league 1, so the search runs backwards. For {5, 0, 2, 0} it stops
    // at the 2, one step from the end, and shows Trophy(2) with "x 2"; the five lower cups are not
    // told.
    const auto best = std::ranges::find_if(cups.rbegin(), cups.rend(), [](int count) { return count > 0; });
    SetShown(trophyGroupObject, best != cups.rend());
    if (best == cups.rend()) return;
    trophyImg->SetPicture(GameLook::Trophy(1 + int(best - cups.rbegin())));
    trophyCountText->Set(Format("x {0}", *best));
}

void RankPanel::OnClick() {
    if (!info) return;
    if (IsMine()) DialogueBox->Dismiss();
    const bool inGroup = teamValue->OwnActive();
    inGroup ? Hub().Get<PopupRankTeamInfo>().Open(*info) : Hub().Get<PopupRankTeamInfo>().Open(info->nick);
}

// ---------------------------------------------------------------- What stands round it

void RankDialogue::Show() { object().SetActive(bRankDialogue && Data::League.IsFirst()); }

void RankDialogue::Dismiss() {
    // Later taps stop here, so the stored flag is written just once.
    if (!bRankDialogue) return;
    bRankDialogue = false;
    object().SetActive(false);
}

void RankSplit::Show(bool intoPlayoffs, bool intoNextLeague) {
    SetShown(playoff, intoPlayoffs);
    SetShown(promotion, intoNextLeague);
    // With neither sign to show, the whole line goes.
    object().SetActive(intoPlayoffs || intoNextLeague);
}
