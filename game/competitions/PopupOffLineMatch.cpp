/*
 * Lists the offline games with their sum, and adds the ticket earnings once the server has
 * answered. `dollars` holds that running sum: Shown starts it from the games, and the answer to
 * TakeOfflineEarning raises it. The games' reward is claimed separately in OnGetReward, which
 * marks the day as done only after the server has accepted it.
 */
#include "game/competitions/PopupOffLineMatch.h"

#include "engine/services/Preferences.h"
#include "game/api/League.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/kuUtil.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Competitions.h"
#include "game/records/Reward.h"
#include "game/shop/RewardIcons.h"

namespace Data = VX::Data;

namespace {

// Negative sums become 0 before the cast, since -1 as uint64_t would be 18446744073709551615.
std::string Dollars(int64_t sum) { return GameInfo::NumberToUnitString(uint64_t(std::max<int64_t>(sum, 0)), 2); }

}  // namespace

void OffLinePanel::Init(const Data::OfflineMatchInfo& match) {
    txtDollarCount->Set(Dollars(match.dollar));
    txtLevel->Set(Format("LV {0}", match.level));
    txtTeaminfo->Set(Nick(match.nick));
    txtOvrCount->Set(std::to_string(match.ovr));
    EmblemImg->SetPicture(GameLook::Emblem(match.emblem));
    ThrophyImg->SetPicture(GameLook::Trophy(match.league));
    SetShown(groupWin, match.win == 1);
    SetShown(groupLose, match.win != 1);
}

void PopupOffLineMatch::Shown() {
    const auto& matches = Data::OfflineMatch.list;
    // Starts again at 0 each time, or the sum of an earlier showing would be counted twice.
    dollars = 0;
    for (const auto& match : matches) dollars += match->dollar;
    const int wins = int(std::ranges::count(matches, 1, &Data::OfflineMatchInfo::win));
    ShowRows(list, matches, [](OffLinePanel& row, const auto& match) { row.Init(*match); });
    txtDollarCount->Set(Dollars(dollars));
    const int losses = int(matches.size()) - wins;
    // A balanced record counts as a gain: 2 to 2 is "gain", 2 to 3 is "loss".
    txtResultCount->Set(Format("<color={0}>{1}</color>", wins < losses ? "loss" : "gain",
                               MatchTexts::Main("INFOTEXT_WL", wins, losses)));
    const std::string& day = Data::OfflineMatch.date;  // "261224"
    // "261224" becomes "2026.12.24". A text of another length leaves the day empty.
    txtDay->Set(day.size() == 6 ? Format("20{0}.{1}.{2}", day.substr(0, 2), day.substr(2, 2), day.substr(4)) : "");
    // On the season's last night, these were playoff games. The ceremony tells of a cup.
    const auto& season = Data::LeagueSeasonReward;
    const int rank = season.isAvailable && season.playoffResult ? season.playoffResult->rank : 0;
    // Rank 1 is left out, as the cup is told of elsewhere, and so is 0, which stands for no
    // result.
    const bool isOut = rank >= 2 && rank <= 4 && !matches.empty();
    SetShown(txtPlayoffEnd, isOut);
    SetShown(txtDay, !isOut);
    // Turns a rank into the round of the defeat: 2 gives 3, 3 gives 2, 4 gives 1.
    if (isOut) txtPlayoffEnd->Set(MatchTexts::PlayoffEnd(5 - rank));
    // A successful claim leaves the button locked, so it has to be released for the next showing.
    btnClaim->SetInteractable(true);
    SetShown(tickets, false);
    Hub().TakeOfflineEarning([self = Ref(this)](int earned) {
        if (!self) return;
        // OnClose has then already updated the coins, before these earnings were known, so it is
        // done once more.
        if (!self->IsOpen()) Hub().UpdateCoin();  // the user has closed the popup before the answer
        SetShown(self->tickets, true);
        self->txtTickets->Set(Dollars(earned));
        self->txtDollarCount->Set(Dollars(self->dollars += earned));
    });
}

/// Closes without collecting: the games are listed again the next day, but the ticket earnings are already paid.
void PopupOffLineMatch::OnClose() {
    Hub().UpdateCoin();
    ClosePopup();
}

void PopupOffLineMatch::OnGetReward() {
    // Locked before the request goes out, so that a second tap can't send another claim. An error
    // releases it.
    btnClaim->SetInteractable(false);
    VX::Http::League::GainOfflineMatch(Bind(this, [this](int errorCode) {
        if (errorCode > 0) return btnClaim->SetInteractable(true);
        Preferences::Set("OFFLINEMATCH", kuUtil::GetDate_UTC());
        FlyReward(Data::RewardType::Dollar, 0, *txtDollarCount);
        constexpr float untilCounted = 1.5f;  // the user sees the dollars reach their counter
        AfterReal(untilCounted, [self = Ref(this)] {
            if (self) self->ClosePopup();
        });
    }));
}
