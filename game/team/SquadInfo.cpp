#include "game/team/SquadInfo.h"

#include "game/core/Format.h"
#include "game/core/GameInfo.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/League.h"
#include "game/team/TeamPage.h"

namespace Data = VX::Data;

void PanelTeamSquadInfo::UpdateInfo(const Five& shown, const Five& others) {
    txtIncome->Set(GameInfo::NumberToUnitString(Income(shown), 2));
    txtStar->Set(Format("{0} / {1}", Fives{shown, others}.Stars(), Data::League.starCab));
}

void PanelTeamSquadInfo::OnTipPopup() {
    TeamPage::PopupDestory();
    Hub().Open<PopupTip3>();
}

void PopupTip3::Shown() {
    for (size_t slot = 0; slot < cards.size(); slot++)
        if (const auto man = Data::PlayerList.GetMainTeamAt(int(slot))) cards[slot]->Init(man, Data::Account.emblem);
}
