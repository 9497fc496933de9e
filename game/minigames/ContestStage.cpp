/*
 * Moves the shooter between the spots and follows each ball from the rack until it counts as
 * arrived. StandAt and RunTo set the spot, fill its rack and take the first ball; Shoot throws the
 * ball in play. Its end may be reported by the volume at the basket, by ClearAway or by a timer,
 * and all three meet in OnBallArrived, which accepts the first report and calls `arrived`. Made
 * balls are reported separately through `scored`.
 */
#include "game/minigames/ContestStage.h"

#include "engine/core/Loop.h"
#include "engine/world/Surface.h"
#include "game/core/GameSound.h"

namespace {

constexpr int leftBasket = -1;
constexpr float lookAround = 1.6f;  // seconds of the camera's way to another spot

}  // namespace

void ContestStage::Created() {
    GamePlayer->MiniGamePlayer(PlayerStat::Stat_3Point);
    boards = {WorldPicture::Load("arena/board-name"), WorldPicture::Load("arena/cube")};
    SwapBoards();
}

void ContestStage::Destroyed() {
    Tween::KillOf(this);
    SwapBoards();
}

// Exchanges the pictures instead of copying them, so a second call undoes the first. Created and
// Destroyed must therefore stay paired.
void ContestStage::SwapBoards() {
    std::swap(Surface::Of("board-name", "arena")->picture, boards[0]);
    std::swap(Surface::Of("cube", "arena")->picture, boards[1]);
}

// ---------------------------------------------------------------- From spot to spot

void ContestStage::ShowRack(int spot, int balls) {
    rack.clear();
    const Object* all = PlayerAppearPosition.at(size_t(spot))->Find("Spot/Rack");
    const int count = int(all->Children().size());
    for (int i = 0; i < count; i++) {
        Object* one = all->Children()[size_t(i)];
        // Keeps the last `balls` places of the rack: with 5 children and 3 balls, those at 2, 3
        // and 4 are shown and the first two hidden.
        one->SetActive(i >= count - balls);
        if (one->OwnActive()) rack.push_back(one);
    }
}

void ContestStage::StandAt(int at, int balls) {
    spot = size_t(at);
    const Object& place = *PlayerAppearPosition.at(spot);
    GamePlayer->object().SetWorldPosition(place.WorldPosition());
    GamePlayer->object().SetWorldRotation(place.WorldRotation());
    ShowRack(at, balls);
    TakeBall(balls, 0.1f);
}

void ContestStage::RunTo(int to, int balls, std::function<void()> there) {
    // Set before TakeBall, which picks the camera by `spot`. The view thus travels to the new spot
    // while he still turns and runs, 1.8 seconds in all.
    spot = size_t(to);
    const Object& place = *PlayerAppearPosition.at(spot);
    Object& man = GamePlayer->object();
    constexpr float turn = 0.5f, run = 0.8f;
    ShowRack(to, balls);
    TakeBall(balls, lookAround);
    GamePlayer->Face(place.WorldPosition());
    Sequence()
        .Owner(this)
        .Wait(turn)
        .Call([this] { GamePlayer->SetTrigger("minidribble_runforward"); })
        .Then(MoveTo(&man, place.WorldPosition(), run).With(Ease::Linear))
        .Then(TurnTo(&man, place.WorldRotation(), turn).With(Ease::Linear))
        .Call([this, there] {
            GamePlayer->SetTrigger("minidribble_stand");
            there();
        });
}

// ---------------------------------------------------------------- A ball

void ContestStage::TakeBall(int left, float lookBack) {
    ball = GamePlayer->TakeNewBall(left == 1);
    // Hides the ball that he now holds, from the front of the rack: of 5 shown, left = 5 hides the
    // one at 0 and left = 4 the one at 1. `left` must be at least 1, or the index would lie past
    // the end.
    if (size_t(left) <= rack.size()) rack[rack.size() - size_t(left)]->SetActive(false);
    GamePlayer->SetTrigger("minidribble_stand");
    eyes->ChangeCamera(*cameras.at(spot), lookBack, true, 0);
}

void ContestStage::Shoot(const Outcome& shot, std::function<void()> scored) {
    const Object& ring = shot.toTheBack ? *Court_->MiniGameLimBackToDownPosition : *Court_->LeftHoop;
    const auto touch = [court = Court_] {
        if (!court) return;
        court->PlayRimAni(leftBasket, "Rim_Ani_01");
        GameSound::Play("rim_smash_001");
    };
    const bool clean = shot.way == BallWay::FindForContest(ShotSuccessType::CleanShot);
    // `flying` holds the ball of this throw. The member `ball` is cleared on arrival and may
    // already be the next one when this runs.
    const auto ends = [=, this, self = Ref(this), flying = ball](const std::string& net) {
        if (!self) return;
        if (clean) DriftOn(flying, GamePlayer->object().WorldPosition());
        if (flying) ClearAway(flying);
        if (!shot.way->past) Court_->PlayNetAni(leftBasket, !shot.made ? "Shake" : clean ? net : "Clean_Big");
        GameSound::Play(!shot.made ? "crowd_ooh" : shot.hot ? "crowd_roar" : "crowd_applause");
        if (!shot.made) return;
        GameSound::Play("shoot_clean_001");
        // Switched off first, so that the effect starts afresh when two swishes follow each other.
        Court_->fx_Swish->SetActive(false);
        Court_->fx_Swish->SetActive(shot.swish);
        scored();
    };
    GamePlayer->Shoot(
        {.way = shot.way, .ring = ring.WorldPosition(), .side = leftBasket, .touch = touch, .arrived = ends},
        [=, this, flying = ball] {
            flying->object().Find("trail")->SetActive(shot.hot);
            eyes->ChangeCamera(*near.at(spot), 0.9f, true, 0);
            // Reports the ball even if it never touches the volume at the basket, or the contest
            // would wait for it forever.
            Sequence().Real().Owner(this).Wait(MiniGameShooter::surelyDown).Call([=, this] {
                if (flying) OnBallArrived(*flying);
            });
        });
}

/// Lets a thrown ball bounce once or twice and then removes it, or it would lie between the shooter and the basket.
void ContestStage::ClearAway(const Ref<Ball>& thrown) {
    constexpr float bounces = 0.9f, shrinks = 0.25f;
    Sequence()
        .Real()
        .Owner(this)
        .Wait(bounces)
        .Then(ScaleTo(thrown->object().Find("leather"), glm::vec3(0), shrinks))
        .Call([=, this] {
            if (!thrown) return;
            // Must come before Destroy, because OnBallArrived still switches off the trail of this
            // ball.
            OnBallArrived(*thrown);  // wherever it went
            thrown->object().Destroy();
        });
}

void ContestStage::OnBallArrived(const Ball& which) {
    // Later reports of the same ball end here, since `ball` is then null or already another one.
    if (ball != &which) return;
    ball->object().Find("trail")->SetActive(false);
    // Cleared before the callback, which may take the next ball; clearing it afterwards would drop
    // that one.
    ball = nullptr;
    if (arrived) arrived();
}

void MiniShottingNextRound::OnTriggerEnter(Ref<Collider> other) {
    if (const auto* ball = other->Get<Ball>()) Find<ContestStage>()->OnBallArrived(*ball);
}
