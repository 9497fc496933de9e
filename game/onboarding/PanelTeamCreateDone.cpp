#include "game/onboarding/PanelTeamCreateDone.h"

#include "game/api/Account.h"
#include "game/core/GameInfo.h"
#include "game/core/GameSound.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Reward.h"

void PanelTeamCreateDone::Shown() {
    closing = false;
    txtReward->Set(std::to_string(reward));
    animator->Play("Begin");
    Find<PlayPage>()->HideBtnGroup();
    // The gems count from nothing, so that the first ones are seen to arrive.
    auto* lobby = Find<MainUIManager>();
    lobby->InitGem(0);
    AfterReal(1, [self = Ref(this)] {
        if (!self || self->closing) return;
        self->animator->Play("Move");
        GameSound::Play("sport-golf-swing-whoosh");
    });
    AfterReal(2, [self = Ref(this), lobby = Ref(lobby)] {
        if (!self) return;
        lobby->IncreaseTargetGem(uint64_t(self->reward));
        lobby->AnimationGet(VX::Data::RewardType::Gold, self->imgReward->Middle(), 5, {}, true);
    });
}

void PanelTeamCreateDone::OnContinue() {
    namespace Account = VX::Http::Account;
    if (std::exchange(closing, true)) return;
    GameSound::Play(GameSound::click);
    animator->Play("Close");
    auto* tab = Find<PlayPage>();
    tab->SwitchFlow();
    tab->ShowPage();
    if (const auto* lobby = Find<MainUIManager>(); lobby->tutoController) lobby->tutoController->Send("InitGameStart");
    AfterReal(1, [self = Ref(this)] {
        if (self) self->object().SetActive(false);
    });
    Account::EventLog("TUTO_1_STEP_011", Account::bUnique);
    GameInfo::LogEvent("TUTO_TEAM_CREATE_DONE");
}
