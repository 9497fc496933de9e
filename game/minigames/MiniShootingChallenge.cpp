/*
 * Runs a shooting game ball by ball, with Count as the number of balls left. PlayerSpawnPosition
 * hands out a ball, has him walk where a new zone is due, and BeginBall then allows shooting.
 * Frame turns a swipe into a direction and throws through the ChallengeStage, which calls back
 * BallThrown, GetPointUI and BallArrived; the last lowers Count and, after a pause, leads to
 * PlayerSpawnPosition again. At 0 the end popup opens, from which one retry starts the game anew.
 */
#include "game/minigames/MiniShootingChallenge.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/world/Camera.h"
#include "game/api/PickupGame.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Rewards.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/minigames/ChallengeStage.h"
#include "game/minigames/FreeTouch.h"
#include "game/minigames/StageRun.h"
#include "game/people/MatchTexts.h"
#include "game/records/Competitions.h"

namespace {

ChallengeStage& Street() { return *Ref(Find<ChallengeStage>()); }

}  // namespace

void MiniShootingChallenge::Started() {
    if (Find<MainUIManager>()) {
        StageRun::HideLobby(true);
        object().GetAbove<Canvas>()->order = -1;  // behind the lobby's canvas, which shows questions and adverts
    }
    Street().thrown = [this] { BallThrown(); };
    Street().arrived = [this] { BallArrived(); };
    Street().scored = [this](bool purple) { GetPointUI(purple); };
    StartGameUI();
}

void MiniShootingChallenge::StartGameUI() {
    Count = all;
    iPoint = 0;
    txtScore->Set("0");
    EndGamePopup->SetActive(false);
    PlayerSpawnPosition();
}

// ---------------------------------------------------------------- Balls and spots

void MiniShootingChallenge::PlayerSpawnPosition() {
    if (Count == 0) return EndGamePopupUI();
    // The argument is true for the last ball of a zone: with all = 15 and perZone = 5, at Count
    // 11, 6 and 1. New zones begin at 15, 10 and 5.
    Street().TakeBall(Count % perZone == 1);
    if (Count % perZone != 0) return BeginBall();
    for (const Ref<Image>& ball : ballImg) ball->object().SetActive(true);
    const int zone = (all - Count) / perZone;
    if (zone > 0) return Street().WalkBackTo(zone, [this] { BeginBall(); });
    Street().StandAt(zone);
    BeginBall();
}

void MiniShootingChallenge::BeginBall() {
    ShootingZoneText((all - Count) % perZone);
    canShoot = true;
}

void MiniShootingChallenge::BallThrown() {
    // Count falls only when the ball arrives, so at Count 12 of 15, with 5 a zone, this is 3: the
    // fourth picture falls and the text says 4.
    const int before = (all - Count) % perZone;
    ShootingZoneText(before + 1);
    constexpr float falls = 0.45f;
    Object* ball = &ballImg.at(size_t(before))->object();
    Sequence()
        .Then(MoveBy(ball, {0, -80, 0}, falls).With(Ease::In))
        .With(ScaleTo(ball, glm::vec3(0), falls).With(Ease::In))
        .Call([ball] {
            // Hidden first and then put back, so that the next zone only has to show it again.
            ball->SetActive(false);
            ball->SetPosition(ball->RestingPlace());
            ball->SetScale(1);
        })
        .Real()
        .Owner(this);
}

void MiniShootingChallenge::BallArrived() {
    Count--;
    // High balls take longer to drop through the net, and the last basket should be seen.
    const float untilNext = Count > 10 ? 0.6f : Count > 5 ? 0.7f : Count > 0 ? 0.75f : 1.25f;
    Sequence().Real().Owner(this).Wait(untilNext).Call([this] { PlayerSpawnPosition(); });
}

void MiniShootingChallenge::ShootingZoneText(int thrown) {
    const int zone = (all - Count) / perZone;
    txtShotingZone->Set(
        Format("{0}{1} ({2}/{3})", MatchTexts::Main("MINI_THREEPOINT_TITLE_04"), zone + 1, thrown, perZone));
}

void MiniShootingChallenge::GetPointUI(bool purple) {
    const auto& game = VX::Data::LeagueEventGame;
    iPoint += purple ? game.ballPoint2 : game.ballPoint1;
    txtScore->Set(std::to_string(iPoint));
    Rewards::PlayGetItemEffect(txtScore->object());
}

// ---------------------------------------------------------------- Aiming

void MiniShootingChallenge::Frame() {
    constexpr float pace = 1.2f;
    if (Clock::scale > 0) Clock::scale = pace;  // adverts and boosts set the speed of a match again
    const auto fingers = Touches::Now();
    if (fingers.empty()) return;
    const Touch& touch = fingers.front();
    if (IsFreeTouch(*this, touch)) {
        // Only a touch that began free sets this, so a finger that went down on a button never
        // aims. It is set even while canShoot is false, and then aims as soon as BeginBall allows
        // it.
        pressed = true;
        howTo->SetActive(false);
        vStartTouch = touch.place;
    }
    const bool lifted = touch.phase == Touch::Ended;
    const bool swipes = lifted ? std::exchange(pressed, false) : pressed;
    if (!swipes || !canShoot) return;
    const auto way = Way(touch.place - vStartTouch);
    // A swipe too short or downwards gives no direction. Lifting the finger then keeps the ball,
    // and the user can swipe again.
    if (!way) return Street().HideAim();
    if (!lifted) return Street().Aim(*way);
    // Blocks further throws until BeginBall.
    canShoot = false;
    Street().Shoot(*way);
}

std::optional<glm::vec3> MiniShootingChallenge::Way(glm::vec2 swipe) const {
    constexpr float screen = 1920;
    // The least length is meant for a screen 1920 high: at 960, half of it is enough. If it is
    // above 0, a swipe of length 0 ends here and never reaches normalize.
    if (glm::length(swipe) < fMinLenght * Camera::Screen().y / screen || swipe.y < 0) return {};
    swipe = glm::normalize(swipe);
    // Straight up becomes -x and right becomes +z, with length 1: (0, 1) gives (-1, 0, 0).
    return glm::vec3(-swipe.y, 0, swipe.x);
}

// ---------------------------------------------------------------- The end

void MiniShootingChallenge::EndGamePopupUI() {
    txtGetEndPoint->Set(std::to_string(iPoint));
    SetShown(txtOffer, !bAlreadyRetry);
    SetShown(btnRetry, !bAlreadyRetry);
    SetShown(btnNoThanks, !bAlreadyRetry);
    SetShown(btnGameEndOK, bAlreadyRetry);
    EndGamePopup->SetActive(true);
}

void MiniShootingChallenge::OnRetry() {
    if (bAlreadyRetry) return;
    Hub().WatchAd(
        [self = Ref(this)] {
            // Asked again, since the scene may have gone or a retry been granted while the advert
            // ran.
            if (!self || self->bAlreadyRetry) return;
            VX::Http::LeagueEventGame::OneMoreGame(Bind(self.Get(), [self](int errorCode) {
                // After an error the flag stays false, so the offer can be taken again.
                if (errorCode > 0) return;
                self->bAlreadyRetry = true;
                self->StartGameUI();
            }));
        },
        false);
}

void MiniShootingChallenge::OnGameOver() {
    SetEnabled(false);
    Scenes::Unload("MiniShooting");
    Hub().panelTopMenu->object().SetActive(true);
    MainUIManager::ShowTabs(true);
    Tab().InitSpeedUp();
    StageRun::ShowLobby(PlayPageFlow::EventGameMenu);
}

void MiniShootingChallenge::OnBackbtnClick() {
    // The answer may come when this component is gone, so the callback holds a Ref and checks it.
    Hub().OpenPopupMessageYesNo(kuJsonTable::getLocalData("Built_Lang", "MINI_LEAVE_POPUP_DESC"), [self = Ref(this)] {
        if (self) self->OnGameOver();
    });
}
