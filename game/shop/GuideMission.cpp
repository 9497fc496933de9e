/*
 * Shows the current guide mission with its count and reward, and offers a button that leads to its
 * place or, once the count is reached, one that claims the reward. Init alone decides from the
 * record what can be seen, and is meant to run again whenever something changes. GoTo turns the
 * mission's type into a screen. Claim hides the reward button and sets a flag that Init respects,
 * so a redraw before the answer can't bring the button back.
 */
#include "game/shop/GuideMission.h"

#include "game/api/Missions.h"
#include "game/competitions/PageEvent.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/core/Stored.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/GameStart.h"
#include "game/match_screens/PlayPage.h"
#include "game/match_screens/PopupAuto.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"
#include "game/records/Spin.h"
#include "game/shop/RewardIcons.h"
#include "game/team/TeamPage.h"
#include "game/team/Town.h"

namespace Data = VX::Data;
using Guide = Data::GuideMissionType;

namespace {

// Turns false at the first tap on either button, and nothing here sets it back.
Stored<bool> bGuideMissionClick{"bGuideMissionClick", true};  // the user hasn't tapped it yet

/// Opens the town and, if a building is named, its popup.
void GoToTown(int building = 0) {
    // The number 0 stands for no building: the town opens without a popup.
    const Ref<Toggle>& tab = Hub().bottomButtonBuilt;
    if (!tab->object().OwnActive()) return;  // the user doesn't know the town yet
    tab->Set(true);
    if (building) Built::Get().OpenSlotPopup(building);
}

TeamPage& GoToTeam() {
    Hub().bottomButtonTeam->Set(true);
    return Hub().Get<TeamPage>();
}

/// Home, and from there to the next league game.
void GoToMatch() {
    // Init already hides the button for these missions during a match, but one may have begun
    // since it last ran.
    if (GameInfo::IsPlaying()) return;
    Hub().bottomButtonPlay->Set(true);
    // The handler is found by its name in a string, so the compiler won't notice if it is renamed.
    // The same goes for the entries that are passed to GoToEvent.
    Tab().Place("panelMainPage")->Send("OnRegularMode");
}

/// Leads to one of the games beside the league.
void GoToEvent(const char* entry) {
    if (GameInfo::IsPlaying()) return;
    Hub().bottomButtonPlay->Set(true);
    // The page with the event games is opened first, and then the entry is sent to it.
    Tab().MovePage(PlayPageFlow::EventGameMenu);
    Tab().Place<PageEvent>()->Send(entry);
}

/// The mission leads to a match, which can't begin while another one is on.
bool IsMatch(int mission) {
    constexpr int matches[] = {Guide::PlayRegular, Guide::PlayPickup, Guide::PlayDailyTounerment, Guide::DuelPlay,
                               Guide::MiniGamePlay};
    return std::ranges::count(matches, mission) > 0;
}

bool IsInTown(int mission) {
    // Takes in all that the enumeration places between the first Build and the last Train, so a
    // type inserted there counts as a mission in the town.
    return mission == Guide::GetBall || (mission >= Guide::Build1 && mission <= Guide::Train10);
}

void GoTo(int mission) {
    constexpr int firstTraining = 2, numberGame = 22, cardGame = 23;  // buildings
    // The ranges are handled before the switch. A building that is yet to be built has no popup to
    // open, so these missions lead to the town alone.
    if (mission >= Guide::Build1 && mission <= Guide::Build23) return GoToTown();
    if (mission >= Guide::UpgradeBuild1 && mission <= Guide::UpgradeBuild10)
        return GoToTown(mission - Guide::UpgradeBuild1 + firstTraining);
    // Relies on consecutive values in the enumeration: Train1 leads to building 2, Train3 to
    // building 4 and Train10 to building 11. The upgrades above are counted the same way.
    if (mission >= Guide::Train1 && mission <= Guide::Train10) return GoToTown(mission - Guide::Train1 + firstTraining);

    MainUIManager& hub = Hub();
    // There is no default: a type that isn't listed leads nowhere, and the tap then only removes
    // the hints.
    switch (mission) {
        case Guide::GetBall:
            return GoToTown();
        case Guide::PlayGameCenter:
            return GoToTown(numberGame);
        case Guide::PlayBoardGame:
            return GoToTown(cardGame);

        case Guide::UpgradePlayer:
        case Guide::ChangePlayer:
        case Guide::ClickTeamInfo:
            GoToTeam();
            return;
        case Guide::GotoTactics:
            return GoToTeam().OnOffenseStrategy();
        case Guide::GotoOptions:
            return GoToTeam().OnEditOption();
        case Guide::GotoSetplay:
            return GoToTeam().OnTacticsLab();

        case Guide::PlayRegular:
            return GoToMatch();
        case Guide::PlayPickup:
            return GoToEvent("OnPickUpGame");
        case Guide::PlayDailyTounerment:
            return GoToEvent("OnDailyTournament");
        case Guide::DuelPlay:
            return GoToEvent("OnClickAreanPage");
        case Guide::MiniGamePlay:
            return GoToEvent("OnClickMiniGamePage");

        // These work at home, too: a boost that is switched on there helps in the next match.
        case Guide::UseAutoSkill:
            return hub.Get<PopupAuto>().InitAutoSkill();
        case Guide::UseSpeedUp:
            return hub.Get<PopupAuto>().InitSpeedUp();
        case Guide::UseClutchMode:
            return Tab().OnClutchTime();

        case Guide::GetFreeReward:
        case Guide::WatchAD:
            return Tab().OnFreeReward();
        case Guide::GetDailyMissionReward:
            return Tab().OnDailyMission();
        case Guide::ClickAttendance:
            return Tab().OnAttendance();
        case Guide::ClickGiftBox:
            return Tab().OnGiftBox();
        case Guide::ClickSpin:
            // The wheel opens only while a free spin is waiting; otherwise the user is told that
            // it is too early.
            return Data::Spin.isAvailableFree() ? Tab().OnSpin() : hub.ShowErrorPopup(ErrorCode::NotYet);

        case Guide::BuyDraftPlayer:
        case Guide::GetFreeHat:
            return hub.MoveToShop(hub.draft);
        case Guide::GetBattlePassReward:
            return hub.MoveToShop(hub.pass);
    }
}

}  // namespace

void GuideMission::Init() {
    auto& missions = Data::GuideMission;
    // A mission in the town stays hidden until the user knows the town, because GoToTown would do
    // nothing before that.
    const bool isToCome = IsInTown(missions.info.mission_type) && !Known::Has(Known::Town);
    const bool open = !Tour::IsFirstEvening() && !missions.isDone && !isToCome;
    object().SetActive(open);
    if (!open) return;
    // Must run before the counter is read below, or the count and the choice of button could rest
    // on an old state.
    missions.UpdateMissionState();
    const auto& info = missions.info;
    const int counter = info.Counter();
    txtTitle->Set(Format("{0} {1}", kuJsonTable::getLocalData("Mission_Lang", "MISSION_TEXT_003"), info.id));
    txtMission->Set(info.Desc());
    // The count is kept within the goal for display only: 7 of 5 shows as (5/5). The buttons below
    // compare the real counter.
    txtCount->Set(Format("({0}/{1})", std::clamp(counter, 0, info.num), info.num));
    txtReward->Set(std::to_string(info.reward_num));
    imgReward->SetPicture(GameLook::Reward(info.reward_type));
    // On the screen where a league game starts, the user is already where this mission leads.
    const bool isHere = info.mission_type == Guide::PlayRegular && object().GetAbove<GameStart>();
    // The two buttons exclude each other, since one needs a counter below the goal and the other a
    // counter that has reached it. Both are hidden if the way is barred or a claim is under way.
    btnMove->SetActive(counter < info.num && !isHere && !(GameInfo::IsPlaying() && IsMatch(info.mission_type)));
    btnReward->SetActive(counter >= info.num && !claiming);
    // While Mira points at something, nothing else does.
    const bool points = bGuideMissionClick && !Tour::running && (btnMove->OwnActive() || btnReward->OwnActive());
    // The hints need a visible button to point at, and go for good after the first tap.
    for (const Ref<Object>& hint : {ArrowDown, FxRing}) hint->SetActive(points);
}

void GuideMission::MissionFirstClick() {
    bGuideMissionClick = false;
    // Hidden here directly, as no call to Init follows a tap on the move button.
    for (const Ref<Object>& hint : {ArrowDown, FxRing}) hint->SetActive(false);
}

void GuideMission::Claim(const Element& from) {
    // Guards against a second request for the same mission before the first one has been dealt
    // with.
    if (claiming) return;
    MissionFirstClick();
    const auto& info = Data::GuideMission.info;
    claiming = true;
    btnReward->SetActive(false);
    // The type is copied, because the record may hold the next mission when the answer comes. The
    // element is held as a Ref and tested, since it may be gone by then.
    const auto show = [this, type = info.reward_type, from = Ref(&from)](int errorCode) {
        if (errorCode <= 0 && from) FlyReward(type, 0, *from);
        // Runs after a failure too, so that the reward button can return. On success the reward
        // gets 0.3 seconds to fly before the panel changes.
        After(0.3f, [self = Ref(this)] {
            if (!self) return;
            // Must be cleared before the update, or the reward button would be kept hidden.
            self->claiming = false;
            if (self->object().OwnActive()) Tab().UpdateGuideMission();
        });
    };
    VX::Http::GuideMission::GainGuideMissionReward(info.id, Bind(this, show));
}

void GuideMission::OnMove() {
    MissionFirstClick();
    GoTo(Data::GuideMission.info.mission_type);
}
