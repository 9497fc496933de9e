/*
 * Fills the arena's small popups from the records in Data::Dual. The reward table is drawn in two
 * steps: the bands appear at once without a mark, then the answer to GetMyData marks the band of
 * the user's club. The popup for last week's reward runs from Init through one accepted claim to
 * the flight of the icon, and then closes itself.
 */
#include "game/competitions/ArenaPopups.h"

#include "game/api/Ranking.h"
#include "game/core/FigureSigns.h"
#include "game/core/GameLook.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Ranking.h"
#include "game/shop/RewardIcons.h"

namespace Data = VX::Data;
using MatchTexts::Main;

/// The text has one rule a line.
void PopupArenaInfo::Shown() {
    // Rules and text fields are paired in order: lines beyond the last field are dropped, and
    // fields beyond the last line keep what they had.
    std::istringstream lines(Main("DUEL_INFO_DES"));
    std::string line;
    for (const Ref<Text>& rule : rules)
        if (std::getline(lines, line)) rule->Set(line);
}

// ---------------------------------------------------------------- The week's rewards

void PopupArenaInfoPanel::Init(const Data::DualSeasonRewardTable& band) {
    // The bounds are kept because Mark is called again later, when the club's own place is known.
    from = band.rankFrom;
    to = band.rankTo;
    const bool single = from < 4;  // a place with a medal
    // A band from 2 gets the picture "place-2" and the text "2", whatever its end. A band from 10
    // to 50 gets the plain picture and both numbers. A start of 0 takes the picture of the first
    // place.
    rankImg->SetPicture(single ? Format("place-{0}", std::max(from, 1)) : "place");
    rankText->Set(single ? std::to_string(from) : Format("{0}{2}{1}", from, to, figureSigns.range));
    rankInfoText->Set(single ? Main("DUEL_WEEKLY_RANK_PLACE", from) : Main("DUEL_WEEKLY_RANK_PLACE_TO", from, to));
    rewardImg->SetPicture(GameLook::Reward(band.rewardInfo.type));
    rewardCountText->Set(Format("{0:n0}", band.rewardInfo.num));
    Mark(0);
}

// Both ends belong to the band. Places count from 1, so 0 stands for no place and marks no band
// that starts at 1 or later.
void PopupArenaInfoPanel::Mark(int rank) { Get<Element>()->SetLook(rank >= from && rank <= to ? "chosen" : "well"); }

void PopupArenaInfoReward::Init() {
    ShowRows(infoPanelList, Data::Dual.seasonRewardTable,
             [](PopupArenaInfoPanel& row, const auto& band) { row.Init(*band); });
    OpenPopup();
    GetMyData();
}

void PopupArenaInfoReward::GetMyData() {
    // The rows are complete by now, so if no answer comes the table can still be read, just
    // without a mark.
    VX::Http::Ranking::GetMyDualRanking(Bind(this, [this] {
        const auto& own = Data::DualRanking.ranking.myRankInfo;
        // The pointer is empty when the ranking holds no entry for the user's club, so it is
        // tested before the rank is read.
        const bool counts = own && Data::Dual.flag > 0;  // a club without flags gets nothing
        for (const Ref<PopupArenaInfoPanel>& row : infoPanelList) row->Mark(counts ? own->rank : 0);
    }));
}

// ---------------------------------------------------------------- Last week's

void PopupUserRankReward::Init() {
    const Data::DualSeasonRewardInfo& reward = Data::Dual.seasonRewardInfo;
    rankingText->Set(kuJsonTable::getLocalRankFormat(reward.rank));
    rewardImg->SetPicture(GameLook::Reward(reward.rewardInfo.type));
    rewardCountText->Set(Format("{0:n0}", reward.rewardInfo.num));
    // OnClaimReward switches the button off, so it has to be switched on again each time the popup
    // is filled.
    btnX->Get<Button>()->SetInteractable(true);
    OpenPopup();
    MainUIManager::ShowFxConfetti();
}

void PopupUserRankReward::OnClaimReward() {
    Button& claim = *btnX->Get<Button>();
    // The state of the button doubles as the note that the claim has been made. The back key comes
    // here too, through OnClose, and is stopped in the same way.
    if (!claim.Interactable()) return;  // a second tap
    claim.SetInteractable(false);
    FlyReward(Data::Dual.seasonRewardInfo.rewardInfo.type, 0, *claim.Get<Element>());
    constexpr float flight = 1.15f;  // of the first icon
    // The popup may be gone when the time is up, hence the test of the reference.
    AfterReal(flight, [self = Ref(this)] {
        if (self) self->ClosePopup();
    });
}

// ---------------------------------------------------------------- The own tier

void PopupUserArenaTier::Init() {
    tierImage->SetPicture(GameLook::ArenaTier(Data::Dual.tier));
    flagCountText->Set(Format("{0:n0}", Data::Dual.flag));
    OpenPopup();
}
