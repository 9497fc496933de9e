#include "game/competitions/PanelFrontPagePickupGame.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Screens.h"
#include "game/api/PickupGame.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameProperty.h"
#include "game/core/GameSound.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"
#include "game/records/PickupGame.h"
#include "game/records/Reward.h"

namespace Data = VX::Data;
using MatchTexts::Main;

namespace {

constexpr float least = 768, most = 1100;  // the height of the chosen card, which taller screens give more room
constexpr float beside = 0.75f, resizing = 0.5f;

const std::vector<std::string>& Clubs() {
    static const std::vector<std::string> none;
    const GameProperty* property = GameInfo::Property();
    return property ? property->TeamNameList : none;
}

}  // namespace

// ---------------------------------------------------------------- A town

void TQ::StageInfo::Show(int chapter, const std::string& club, const std::string& before) {
    CityImage->SetPicture(GameLook::Town(chapter));
    TeamImg->SetPicture(GameLook::Emblem(chapter));
    txtTeamName->Set(club);
    txtStageName->Set(Main("PICKUP_TOWN", chapter));
    SetShown(LockImg, !before.empty());
    txtLockDesc->Set(Format("{0}. {1}{2}", chapter, before, Main("PICKUP_GAME_01")));
    SetShown(ClearImg, chapter < Data::PickupGame.chapter);
}

// ---------------------------------------------------------------- Showing

/// The place in the row of the town where the user plays now. After the last town is cleared, he goes on playing there.
int PanelFrontPagePickupGame::Current() {
    return std::clamp(Data::PickupGame.chapter, 1, std::max(int(Clubs().size()), 1)) - 1;
}

void PanelFrontPagePickupGame::Created() {
    snap->OnMove([this](float position) { OnTravel((1 - position) * (float(stageInstances.size()) - 1)); });
}

/// `Shown` is only called when the page comes into view: neither when it is there already, nor behind another tab.
void PanelFrontPagePickupGame::Init() {
    const bool again = IsShown();
    object().SetActive(true);
    if (again || !IsShown()) Refresh();
}

void PanelFrontPagePickupGame::Shown() { Refresh(); }

void PanelFrontPagePickupGame::Hidden() {
    travel.Kill();
    selected = -1;
}

void PanelFrontPagePickupGame::Refresh() {
    VX::Http::PickupGame::GetInfo(Bind(this, [this](int errorCode) {
        if (errorCode > 0 || !object().OwnActive()) return;
        InitSetting();
        if (!travel.Running()) Hub().UpdateGem();  // a town's reward counts without a celebration too
    }));
    InitSetting();
}

void PanelFrontPagePickupGame::InitSetting() {
    Tab().HideBtnGroup();
    ShowTowns();
    MatchTexts::ShowStreetRewards(ImgReward, txtlistReward);
    ticketTimer.Stop();
    ticketTimer = TicketTimer();
    if (IsClearToCelebrate()) return Celebrate();
    if (travel.Running()) return;
    if (IsShown()) snap->ScrollTo(*stageInstances[size_t(Current())]->Get<Element>());
    Select(Current());
}

void PanelFrontPagePickupGame::ShowTowns() {
    const auto& clubs = Clubs();
    int chapter = 0;
    ShowRows(stageInstances, clubs, [&](TQ::StageInfo& town, const std::string& club) {
        const std::string before = chapter > Current() ? clubs[size_t(chapter) - 1] : "";
        town.Show(++chapter, club, before);
    });
}

Routine PanelFrontPagePickupGame::TicketTimer() {
    while (MatchTexts::ShowStreetTickets(txtTicket, TimerBox, txtTimer)) co_await RealSeconds(1);
}

// ---------------------------------------------------------------- Choosing a town

/// The road below moves with the towns. Its dashes are all alike, so its picture never moves by more than one of them.
void PanelFrontPagePickupGame::OnTravel(float towns) {
    constexpr float dash = 84;
    const float way = std::fmod(towns * snap->snap, dash);
    road->SetPosition(road->RestingPlace() + glm::vec3(Screens::RightToLeft() ? way : -way, 0, 0));
    if (const int town = int(std::lround(towns)); town != selected) Select(town);
}

void PanelFrontPagePickupGame::Select(int town) {
    const bool first = selected < 0;  // when shown for the first time, the cards have their size at once
    if (town != selected) {
        selected = town;
        if (first) object().GetAbove<Canvas>()->Arrange();  // the room for the cards isn't known before
        const float high = std::clamp(snap->Size().y, least, most);
        for (int i = 0; i < int(stageInstances.size()); i++) {
            Element* card = stageInstances[size_t(i)]->Get<Element>();
            const float to = i == town ? high : high * beside;
            Tween::KillOf(card);
            if (first)
                card->SetHeight(to);
            else if (card->Size().y != to)
                PlayReal(Animate(
                    card, [card] { return card->Size().y; }, [card](float height) { card->SetHeight(height); }, to,
                    resizing));
        }
    }
    const int chapter = town == Current() ? Data::PickupGame.chapter : town + 1;  // the last town pays nothing again
    const int gems = Data::PickupGame.ChapterClearReward(chapter);
    txtGoldCount->Set(std::to_string(gems));
    SetShown(GoldBox, gems > 0);
    SetShown(txtStageClear, town + 1 < Data::PickupGame.chapter);
    SetShown(btnMyChapter, town != Current());
    ShowStages();
    CheckNext();
}

void PanelFrontPagePickupGame::ShowStages() {
    const int current = Current(), stage = Data::PickupGame.stage;
    const int won = selected < current ? int(StageActive.size()) : selected > current ? 0 : stage - 1;
    for (int i = 0; i < int(StageActive.size()); i++) {
        SetShown(StageActive[size_t(i)], i < won);
        SetShown(StageNext[size_t(i)], i == won && selected == current);
    }
}

void PanelFrontPagePickupGame::CheckNext() { BtnNext->SetInteractable(selected == Current() && !travel.Running()); }

void PanelFrontPagePickupGame::GoToMyChapter() {
    if (!travel.Running()) snap->ScrollTo(*stageInstances[size_t(Current())]->Get<Element>(), resizing);
}

// ---------------------------------------------------------------- A cleared town

/// The last town isn't celebrated, since no journey leads on from it.
bool PanelFrontPagePickupGame::IsClearToCelebrate() const {
    const int next = Data::PickupGame.chapter - 1;
    return IsShown() && !bPickupChapter && bPrePickUpGame < next && next < int(stageInstances.size());
}

void PanelFrontPagePickupGame::Celebrate() {
    bPickupChapter = true;
    const auto town = [this](int index) {
        return stageInstances[size_t(std::clamp(index, 0, int(stageInstances.size()) - 1))]->Get<Element>();
    };
    constexpr float pause = 3;
    travel = AfterReal(pause, [self = Ref(this), next = Ref(town(Current()))] {
        if (!self) return;
        self->travel = {};
        self->snap->ScrollTo(*next, 0.8f);
        self->CheckNext();
    });
    const int cleared = bPrePickUpGame;
    snap->ScrollTo(*town(cleared));
    Select(cleared);
    SpringIn(*stageInstances[size_t(cleared)]->ClearImg, 0.3f);
    GameSound::Play("show_levelup");
    MainUIManager::ShowFxConfetti();
    Hub().SetTargetGem(Data::Account.cash);
    Hub().AnimationGet(Data::RewardType::Gold, GoldBox->Middle(), 5, {}, true);
}

// ---------------------------------------------------------------- Buttons

void PanelFrontPagePickupGame::OnNext() {
    Tab().SwitchFlow();
    Tab().ShowPage();
}

void PanelFrontPagePickupGame::OnBackBtn() { Tab().MovePage(PlayPageFlow::EventGameMenu); }

void PanelFrontPagePickupGame::OnGoToShop() { Hub().MoveToShopClosePopUp(MainUIManager::resources); }
