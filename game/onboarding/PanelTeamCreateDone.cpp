#include "game/onboarding/PanelTeamCreateDone.h"

#include "game/api/Account.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/onboarding/TutorialController.h"
#include "game/records/Account.h"
#include "game/records/Reward.h"

namespace {
constexpr int reward = 20;
}  // namespace

void PanelTeamCreateDone::Shown() {
    auto* tab = Find<PlayPage>();
    if (!tab) return;     // a picture of the panel alone
    if (closing) return;  // the user has been on another tab while the panel closed
    txtReward->Set(std::to_string(reward));
    Tour::owedGems = int(VX::Data::Account.cash);  // Mira hands them over during the tour
    imgEmblem->SetPicture(GameLook::Emblem(VX::Data::Account.emblem));
    const auto five = VX::Data::PlayerList.GetMainTeam();
    for (size_t i = 0; i < players.size(); i++) {
        Object* card = &players[i]->object();
        card->SetActive(i < five.size());
        if (i >= five.size()) continue;
        players[i]->Init(five[i], VX::Data::Account.emblem);
        card->SetScale(0);
        Sequence().Wait(0.4f + 0.12f * float(i)).Then(ScaleTo(card, glm::vec3(1), 0.4f).With(Ease::Soft)).Real();
    }
    animator->Play("Begin");
    tab->HideBtnGroup();
    // The gems count from nothing, so that they are seen to arrive.
    auto* lobby = Find<MainUIManager>();
    lobby->InitGem(0);
    lobby->MainBottomButton->SetActive(false);
    AfterReal(1, [self = Ref(this)] {
        if (!self || self->closing) return;
        self->animator->Play("Move");
        GameSound::Play("sport-golf-swing-whoosh");
    });
    gift = AfterReal(2, [self = Ref(this), lobby = Ref(lobby)] {
        if (!self) return;
        Tour::owedGems += -reward;
        lobby->AnimationGet(VX::Data::RewardType::Gold, self->imgReward->Middle(), 5);
    });
}

void PanelTeamCreateDone::OnContinue() {
    namespace Account = VX::Http::Account;
    if (std::exchange(closing, true)) return;
    animator->Play("Close");
    auto* tab = Find<PlayPage>();
    tab->SwitchFlow();
    tab->ShowPage();
    Find<MainUIManager>()->MainBottomButton->SetActive(true);
    gift.Complete();  // also when the user taps before the gems fly
    if (auto* tour = Find<TutorialController>()) tour->InitGameStart();
    AfterReal(1, [self = Ref(this)] {
        if (self) self->object().SetActive(false);
    });
    Account::EventLog("TUTO_1_STEP_011", Account::bUnique);
    GameInfo::LogEvent("TUTO_TEAM_CREATE_DONE");
}
