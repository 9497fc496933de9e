/*
 * Writes the income and stars of the line-up, and fills the tip that explains it with cards of
 * three of the club's men.
 */
#include "game/team/SquadInfo.h"

#include "game/core/Format.h"
#include "game/core/GameInfo.h"
#include "game/core/Known.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/League.h"
#include "game/team/TeamPage.h"

namespace Data = VX::Data;

void PanelTeamSquadInfo::UpdateInfo(const Five& shown, const Five& others) {
    txtIncome->Set(GameInfo::NumberToUnitString(Income(shown), 2));
    // Both fives count, so the total stays the same whichever of them is shown.
    txtStar->Set(Format("{0} / {1}", Fives{shown, others}.Stars(), Data::League.starCab));
}

void PanelTeamSquadInfo::OnTipPopup() {
    TeamPage::PopupDestory();
    Hub().Open<PopupTip3>();
}

void PopupTip3::Shown() {
    for (const Ref<Object>& mark : later) SetShown(mark, Known::Has(Known::Missions));
    constexpr int attacked[] = {3, 4, 0};  // the team page marks them, too
    // An empty place leaves its card as it was.
    for (size_t place = 0; place < cards.size(); place++)
        if (const auto man = Data::PlayerList.GetMainTeamAt(attacked[place]))
            cards[place]->Init(man, Data::Account.emblem);
}
