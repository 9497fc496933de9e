/*
 * Runs the contest as a loop of turns. SpawnRandomPosition picks the next ball or ends the game,
 * and BeginBall opens canShoot once the shooter stands ready. Frame then passes the first finger
 * to SwipeCheck, which fills the bar, and Release turns the power into a rating and hands the shot
 * to the stage. The stage's `arrived` callback closes the loop by asking for the next ball after a
 * short wait. Release lowers CurrentShootCount and TotalChance together, so both must be set
 * before a turn begins.
 */
#include "game/minigames/MiniShootingManager.h"

#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Touches.h"
#include "game/core/GameSound.h"
#include "game/core/Rewards.h"
#include "game/core/ScreenParts.h"
#include "game/minigames/ContestStage.h"
#include "game/minigames/FreeTouch.h"
#include "game/people/MatchTexts.h"
#include "game/records/Minigame.h"

namespace {

ContestStage& Hall() { return *Ref(Find<ContestStage>()); }

}  // namespace

void MiniShootingManager::Started() {
    run.Begin(popupMiniGameEnd, VX::Data::MinigameRenewal.stageInfoThreePoint, [] { Scenes::Unload("Mini"); });
    GameSound::Say(GameSound::Speech::Greeting, "mini_shooting");
    Hall().arrived = [this] { BallArrived(); };
    const StarAims& aims = run.aims;
    for (size_t i = 0; const int points : {aims.one, aims.two, aims.three})
        txtAims.at(i++)->Set(std::to_string(points));
    ResetUICount();
}

/// Begins again with all balls.
void MiniShootingManager::ResetUICount() {
    // CurrentShootCount has to be 0 here: SpawnRandomPosition takes that as an empty rack and so
    // opens the first spot.
    iPoint = inRow = CurrentShootCount = 0;
    txtPoint->Set(MatchTexts::Points(0));
    PopupMiniGameEnd::HideStars(starImgs);
    MiniGameDataGet();
    SpawnRandomPosition();
}

// ---------------------------------------------------------------- Balls and spots

void MiniShootingManager::MiniGameDataGet() {
    const auto& stage = VX::Data::MinigameRenewal.stageInfoThreePoint;
    TotalChance = stage.chance;
    zones.clear();
    zone = 0;
    int spot = 0;
    for (const int count : {stage.z_1, stage.z_2, stage.z_3, stage.z_4, stage.z_5}) {
        // A spot without balls is left out, yet the others keep their index: counts of 5, 0 and 4
        // give spots 0 and 2. More balls than there are pictures would overrun BallImg later,
        // hence the cap.
        if (count > 0) zones.push_back({spot, std::min(count, int(BallImg.size()))});
        spot++;
    }
}

/// Goes on with the next ball, if there is one. After the last one of a spot, the shooter runs to the next spot.
void MiniShootingManager::SpawnRandomPosition() {
    const bool isRackEmpty = CurrentShootCount == 0;
    // `zone` already points at the next spot, so it equals the size once the last one has been
    // begun. The game ends there even if TotalChance is larger than the sum of the spots.
    if (TotalChance == 0 || (isRackEmpty && zone == zones.size())) return EndGameUI();
    if (isRackEmpty) BeginZone();
    // Counts from 0: with 5 balls of which 3 are left, this is ball 2, shown as the 3rd of 5.
    // Release also uses it to find the picture to hide.
    aim.ball = MaxCurrentShootCount - CurrentShootCount;
    shootingText->Set(MatchTexts::Main("MINIGAME_TOP_SHOT") + " " + OutOf(aim.ball + 1, MaxCurrentShootCount));
    ResetBar();
    const auto [spot, count] = zones[zone - 1];
    // ResetBar has closed canShoot, and BeginBall opens it again after the run, so no ball can be
    // thrown on the way. The first spot needs no run.
    if (isRackEmpty && zone > 1) return Hall().RunTo(spot, count, [this] { BeginBall(); });
    isRackEmpty ? Hall().StandAt(spot, count) : Hall().TakeBall(CurrentShootCount);
    BeginBall();
}

void MiniShootingManager::BeginZone() {
    // Moves `zone` past the spot being begun. From here on the present spot is zones[zone - 1],
    // and `zone` itself reads as its number counted from 1.
    const int count = MaxCurrentShootCount = CurrentShootCount = zones[zone++].balls;
    for (size_t i = 0; i < BallImg.size(); i++) {
        BallImg[i]->object().SetActive(int(i) < count);
        BallImg[i]->SetPicture(int(i) == count - 1 ? "ball-purple" : "ball");
    }
}

void MiniShootingManager::BeginBall() {
    zoneText->Set(OutOf(int(zone), int(zones.size())));
    canShoot = true;
}

void MiniShootingManager::BallArrived() {
    // In real seconds, so slowed game time does not stretch the pause.
    constexpr float untilNext = 0.51f;
    run.Moves().Real().Wait(untilNext).Call([this] { SpawnRandomPosition(); });
}

void MiniShootingManager::ShotPoint(int points) {
    iPoint += points;
    txtPoint->Set(MatchTexts::Points(iPoint));
    Rewards::PlayGetItemEffect(txtPoint->object());
    PopupMiniGameEnd::ShowStarImg(run.aims.Reached(iPoint), starImgs);
}

void MiniShootingManager::EndGameUI() { run.End(run.aims.Reached(iPoint), iPoint); }

// ---------------------------------------------------------------- Aiming

void MiniShootingManager::Frame() {
    // ShowHow comes before SwipeCheck, so the touch that takes the rules away also empties what
    // the demonstration has just filled.
    if (MiniInfoText->OwnActive()) ShowHow();
    const auto fingers = Touches::Now();
    if (!fingers.empty()) SwipeCheck(fingers.front());
    constexpr float patience = 0.5f;  // game time: the ball is thrown when the finger rests that long
    // Runs after SwipeCheck, which sets `held` to 0 on a move. If the finger was lifted in this
    // same frame, Release has cleared `aiming` and the ball is not thrown twice.
    if (aiming && (held += Clock::delta) > patience) Release();
}

/// Fills the bar over and over as a finger would, while the rules are read.
void MiniShootingManager::ShowHow() {
    constexpr float pause = 1.2f;
    const float best = aim.Best();
    // FillBar caps the power at `best`, so it ends exactly there and the test for equality below
    // holds. `held` stays 0 while the bar fills and then times the pause.
    if (power < best) {
        FillBar(best);
        SetShown(finger, power < best);
        if (power == best) ShowAtMark(GreateImg->object());
    } else if ((held += Clock::realDelta) > pause) {
        held = 0;
        EmptyBar();
    }
}

void MiniShootingManager::SwipeCheck(const Touch& touch) {
    if (touch.phase == Touch::Began) pressed = false;  // an earlier touch may have ended unnoticed
    if (IsFreeTouch(*this, touch)) {
        pressed = !MiniInfoText->OwnActive();
        if (!pressed) BeginPlay();  // the first touch only takes the rules away
        startY = touch.place.y;
    }
    // A press made while the shooter still runs is remembered: `pressed` and startY are kept, and
    // the finger can aim as soon as canShoot opens.
    if (!pressed || !canShoot || popupMiniGameEnd.place->OwnActive() || EndGame.place->OwnActive()) return;
    if (touch.phase == Touch::Moved) {
        if (!std::exchange(aiming, true)) {
            Hall().Aim();
            held = 0;
        }
        // Moves below the starting height leave the bar as it is, and the power never sinks while
        // aiming. FillBar reads `held`, so it must be called before the reset that follows.
        if (touch.place.y > startY) FillBar();
        held = 0;
    }
    if (touch.phase == Touch::Ended) Release();
}

void MiniShootingManager::BeginPlay() {
    MiniInfoText->SetActive(false);
    SetShown(finger, false);
    held = 0;
    EmptyBar();
}

void MiniShootingManager::FillBar(float most) {
    constexpr float seldom = 0.05f;  // some screens report a finger only every few frames
    // Makes up for frames without a report, up to 0.05 s. At normal speed and 60 frames a second,
    // a move reported after three frames finds `held` at 0.05 and adds 1.3 * 0.05 = 0.065; after a
    // rest of 0.3 s it adds no more than that. Dividing by the scale turns game time into real
    // time.
    const float moved = std::max(Clock::realDelta, std::min(held / Clock::scale, seldom));
    power = std::min(power + fSliderIncrease * moved, most);
    const float height = BarSlider->Size().y;
    Fill->SetHeight(height * power);
    SetShown(Fill, true);
    SetShown(shotArrow, true);
    Object& arrow = shotArrow->object();
    // Half power is the arrow's resting place: on a bar 400 high, a power of 0.75 puts it 100
    // above.
    arrow.SetPosition(arrow.RestingPlace() + glm::vec3(0, height * (power - 0.5f), 0));
}

void MiniShootingManager::EmptyBar() {
    power = 0;
    for (const Ref<Element>& part : {Ref<Element>(GoodImg), Ref<Element>(GreateImg), Fill, Ref<Element>(shotArrow)})
        SetShown(part, false);
    SetShown(missed, false);
}

void MiniShootingManager::ResetBar() {
    aiming = canShoot = false;
    EmptyBar();
    SetShown(BarPlusRate, true);
    Object& mark = BarPlusRate->object();
    // Counted from the resting place and not from where the mark is now, so the offsets of earlier
    // balls do not add up.
    Play(MoveTo(&mark, mark.RestingPlace() + glm::vec3(0, aim.Mark(), 0), 0.2f));
}

/// Throws the ball with the bar's power. The next shot needs a new press.
void MiniShootingManager::Release() {
    pressed = aiming = canShoot = false;
    const ContestAim::Rating rating = aim.Rate(power);
    const bool made = rating != ContestAim::Missed;
    const ShotSuccessType make = aim.Make(power);
    const ShotFailType miss = aim.Miss(power);
    // Read before the count is lowered: 1 left means that this is the last ball of the spot, the
    // purple one.
    const int points = CurrentShootCount == 1 ? purpleBall : 1;
    made ? ShowRating(rating) : ShowMiss();
    CurrentShootCount--;
    TotalChance--;

    constexpr int hot = 2;  // balls made in a row before this one
    // inRow still leaves out this ball, so the third one made in a row is the first to be hot. The
    // points travel with the callback, since CurrentShootCount has moved on by the time it is
    // called.
    Hall().Shoot({.way = made ? BallWay::FindForContest(make) : BallWay::FindForContest(miss),
                  .made = made,
                  .toTheBack = made && make == ShotSuccessType::RimBackToDown,
                  .swish = made && make == ShotSuccessType::CleanShot,
                  .hot = made && inRow >= hot},
                 [this, points] { ShotPoint(points); });
    inRow = made ? inRow + 1 : 0;
    // Copied, because aim.ball may belong to the next ball when the timer fires.
    const size_t thrown = size_t(aim.ball);
    run.Moves().Real().Wait(1.07f).Call([this, thrown] { SetShown(BallImg[thrown], false); });
}

void MiniShootingManager::ShowRating(ContestAim::Rating rating) {
    GameSound::Play(aim.Compliment(power));
    ShowAtMark((rating == ContestAim::Great ? GreateImg : GoodImg)->object());
    Rewards::PlayGetItemEffect(BarPlusRate->object());
}

/// Tells the user whether the ball was short or long, so that he aims better with the next one.
void MiniShootingManager::ShowMiss() {
    txtMissed->Set(MatchTexts::Main(aim.IsShort(power) ? "MINI_SHOT_SHORT" : "MINI_SHOT_LONG"));
    ShowAtMark(*missed);
}

// Places the object afresh from its resting place, so it can be shown for ball after ball without
// drifting.
void MiniShootingManager::ShowAtMark(Object& shown) {
    shown.SetPosition(shown.RestingPlace() + glm::vec3(0, aim.Mark(), 0));
    SpringIn(shown, 0);
    shown.SetActive(true);
}
