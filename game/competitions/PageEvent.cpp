/*
 * Offers the arena, the tournament, pickup games and the minigames, and shows what is left of
 * each. Pickup and tournament set the game type and opponent before they move to the same front
 * page. The arena asks the server first and opens only if it agrees. Single minigames go through
 * Launch, which adds their scene over the lobby.
 */
#include "game/competitions/PageEvent.h"

#include "engine/core/Scenes.h"
#include "game/api/Dual.h"
#include "game/api/PickupGame.h"
#include "game/core/GameInfo.h"
#include "game/core/GameProperty.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/records/Competitions.h"
#include "game/records/Dual.h"
#include "game/records/Minigame.h"
#include "game/records/PickupGame.h"

namespace Data = VX::Data;

namespace {

// The type is kept in two places, which have to agree, so both are set here together.
void SetGameType(int type) { Data::League.gameType = GameInfo::gameType = type; }

}  // namespace

// ---------------------------------------------------------------- Showing

void PageEvent::Shown() {
    Tab().HideBtnGroup();
    Tour::Tell(Tour::SpecialGamesOpened);
    ShowNextMiniGame();
    ShowWhatIsLeft();
    // The button is offered only if the game's class is found by its name.
    SetShown(btnShootingChallenge, Class::Find("MiniShootingChallenge"));
    const GameProperty* property = GameInfo::Property();
    // The order has to match that of btnTests, as the loop below pairs them by index.
    constexpr bool GameProperty::*tests[] = {&GameProperty::testEventThreePointGame, &GameProperty::testEventDunkGame,
                                             &GameProperty::testEventDribbleGame};
    // Without a property record the test buttons are all hidden.
    for (size_t i = 0; i < std::size(tests); i++) SetShown(btnTests[i], property && property->*tests[i]);
}

/// Shows the first stage without a star.
void PageEvent::ShowNextMiniGame() {
    const auto& stages = Data::MinigameRenewal.stageList;
    if (stages.empty()) return;
    const auto open = std::ranges::find_if(stages, [](const auto& stage) { return stage->star == 0; });
    // When every stage has a star, the last one is named. The early return above makes sure that
    // there is a last one.
    txtEventMiniGame->Set((open == stages.end() ? stages.back() : *open)->Name());
}

void PageEvent::ShowWhatIsLeft() {
    const auto& cup = Data::LeagueTournament;
    const auto count = [](const Data::Ticket& ticket) { return Format("{0}/{1}", ticket.Get(), ticket.max); };
    const int stages = int(cup.stageList.size());
    // The stage runs past the end once the cup is won: with 5 stages, a stage of 6 is still shown
    // as 5.
    txtStage->Set(MatchTexts::Main("DAILY_TOUR_002", std::min(cup.stage, stages)));
    // A cup that isn't over is open. One that is over was won if the stage has passed the last
    // one, and lost otherwise.
    imgStage->SetPicture(cup.gameover != 1 ? "game-open" : cup.stage > stages ? "game-won" : "game-lost");
    txtStreet->Set(count(Data::PickupGame.ticket));
    txtDuels->Set(count(Data::Dual.ticket));
    SetShown(duelsLeft, Data::Dual.ticket.max > 0);  // unknown until the user has been in the arena
}

// ---------------------------------------------------------------- The four modes

void PageEvent::OnPickUpGame() {
    SetGameType(GameType::Pickup);
    // The front page is shared with the tournament, so the opponent has to be exchanged along with
    // the type.
    Data::League.oppInfo = Data::League.oppInfoPickup;
    Tab().MovePage(PlayPageFlow::Front);
}

void PageEvent::OnDailyTournament() {
    SetGameType(GameType::Tournament);
    Data::League.oppInfo = Data::LeagueTournament.oppInfo;
    Tab().MovePage(PlayPageFlow::Front);
}

void PageEvent::OnClickAreanPage() {
    VX::Http::Dual::GetInfo(Bind(this, [this](int errorCode) {
        // The answer may come after the user has left, and must not pull him into the arena then.
        if (errorCode <= 0 && object().OwnActive()) Tab().MovePage(PlayPageFlow::ArenaPage);
    }));
}

void PageEvent::OnClickMiniGamePage() { Tab().MovePage(PlayPageFlow::MiniGamePage); }

void PageEvent::OnBackBtn() { Tab().MovePage(PlayPageFlow::MainPage); }

// ---------------------------------------------------------------- Single minigames

void PageEvent::ThreePointMiniGame() { Launch("Mini", &GameProperty::testEventThreePointGame, "SampleContest"); }
void PageEvent::ShootingChallengeGame() {
    Launch("MiniShooting", &GameProperty::testEventShootingChallenge, "SampleChallenge");
}
void PageEvent::FloppyDunktMiniGame() { Launch("DunkShot", &GameProperty::testEventDunkGame, "SampleDunk"); }
void PageEvent::DribbleChallengeMiniGame() {
    Launch("DribbleChallenge", &GameProperty::testEventDribbleGame, "SampleRun");
}

// Starts a minigame in one of two ways. With its test switch on, the sample scene is started at
// once and the server isn't asked. Otherwise the game's scene starts only after the server has
// accepted the beginning.
void PageEvent::Launch(const std::string& scene, bool GameProperty::*test, const std::string& sample) {
    // Both ways share these steps: the type is set before the scene is added, and the page, its
    // buttons and the lobby's tabs make room for it.
    const auto start = [this](const std::string& begun) {
        SetGameType(GameType::EventGame);
        object().SetActive(false);
        Scenes::Add(begun);
        Tab().HideBtnGroup();
        MainUIManager::ShowTabs(false);
    };
    const GameProperty* property = GameInfo::Property();
    if (property && property->*test) {
        start(sample);
        Scenes::Unload(sample);  // the sample has loaded the game's own scene by then
        return;
    }
    VX::Http::LeagueEventGame::BeginGame(Bind(this, [this, start, scene](int errorCode) {
        // If the page was left during the request, no scene is added over whatever the user is
        // looking at now.
        if (errorCode <= 0 && IsShown()) start(scene);
    }));
}
