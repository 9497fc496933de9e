/*
 * Shows how a minigame ended or asks whether to leave it, and animates the stars and hearts that
 * the game pages show too. Init fills in the result and hands Appear on, to run at once or through
 * Interstitial; CloseInit shows the question instead. Both begin with ResetUI and then set
 * buttons, the callbacks that the taps run through Do. The star functions work on whichever
 * pictures they are given and use each object's active state to tell which are on show.
 */
#include "game/minigames/PopupMiniGameEnd.h"

#include "engine/canvas/Motions.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ObjectManager.h"
#include "game/core/ScreenParts.h"
#include "game/minigames/PageMiniGameAdSO.h"
#include "game/people/MatchTexts.h"
#include "game/records/Minigame.h"

namespace Data = VX::Data;
using MiniGameType = Data::MinigameRenewalGameType;

namespace {

constexpr float grow = 0.3f, apart = 0.2f;  // seconds in which a star grows, and from one star to the next

}  // namespace

// ---------------------------------------------------------------- Result and offer

void PopupMiniGameEnd::Init(const Result& result, Buttons then) {
    ResetUI();
    buttons = std::move(then);
    // An offer to pass is never shown as a win, whatever the number of stars. The texts, colours,
    // cheering and button groups below follow from these two values.
    const bool canPass = buttons.pass != nullptr, won = !canPass && result.starCount > 0;

    ShowStage();
    stageClearInfoText->Set(MatchTexts::Main(won              ? "MINIGAME_STAGE_CLEAR"
                                             : result.isClose ? "MINIGAME_STAGE_OVER"
                                                              : "MINI_THREEPOINT_TITLE_01"));
    stageClearInfoText->SetColour(won ? stageClearColor : stageOverColor);
    endDesc->Set(won ? MatchTexts::Main("MINIGAME_CLEAR_DESC", result.starCount)
                     : MatchTexts::Main(result.losesStars ? "MINIGAME_OVER_HOOP" : "MINIGAME_OVER_DESC"));
    exitTextClear->Set(won ? kuJsonTable::getLocalData("Common_Lang", "NEXT")
                           : MatchTexts::Main("MINIGAME_EXIT_BUTTON"));
    ShowScore(result);
    SetShown(clearButtonGroup, !canPass);
    SetShown(passButtonGroup, canPass);
    passButton->SetInteractable(!pageMiniGameAdSO.IsClear);
    SetShown(passBlackBgImg, pageMiniGameAdSO.IsClear);

    // This may run after Init has returned, so it holds the popup by a Ref that is checked and
    // takes the star count by value, not the reference to result.
    const auto appear = [self = Ref(this), won, stars = result.starCount] {
        if (self) self->Appear(won, stars);
    };
    result.isAd ? appear() : pageMiniGameAdSO.Interstitial(result.starCount, appear);
}

void PopupMiniGameEnd::Appear(bool won, int starCount) {
    constexpr double pause = 0.6;
    // Meant for IsTooEarly, which guards the buttons: a result shown at 100.0 sets 100.6. A tap
    // left over from the game then doesn't press a button that has just sprung up.
    readyAt = Clock::realNow + pause;
    object().SetActive(true);
    SetShown(cheer, won);
    SetShown(gameClearObj, true);
    SpringIn(*gameClearObj, 0);
    GameSound::Play(won ? "win_show" : "lose_show");
    ShowWayToReward();
    if (won) Celebrate(starCount);
}

void PopupMiniGameEnd::ShowStage() {
    const std::string stage =
        MatchTexts::Main("MINIGAME_STAGE_NAME") + " " + std::to_string(pageMiniGameAdSO.CurrentStage);
    levelText->Set(stage);
    levelText1->Set(stage);
}

void PopupMiniGameEnd::ShowScore(const Result& result) {
    const std::string unit =
        MatchTexts::Main(pageMiniGameAdSO.MiniGameType == MiniGameType::Card ? "MINIGAME_SECONDS" : "MINIGAME_POINTS");
    scoreText->Set(Format("{0} {1}", result.point, unit));
    starMaxText->Set(Format("{0} {1}", result.maxPoint, unit));
    ballCountText->Set(Format("X {0}", result.maxPoint));
    // The number game is rated by hearts, so maxPoint appears there as "X 3" beside the heart and
    // not as points.
    const bool hearts = pageMiniGameAdSO.MiniGameType == MiniGameType::Number;
    SetShown(starMaxText, !hearts);
    SetShown(heartGroup, hearts);
}

void PopupMiniGameEnd::ShowWayToReward() {
    const auto& rewards = Data::MinigameRenewal.rewardList;
    const int stars = Data::MinigameRenewal.TotalStar();
    const size_t step = size_t(Data::MinigameRenewal.reward_step);
    // Once every reward has been taken, the step is past the end and the last reward stays the
    // goal: with 5 rewards, step 5 gives index 4. Without rewards the goal is 0, which the gauge
    // below must not divide by.
    const int next = rewards.empty() ? 0 : rewards[std::min(step, rewards.size() - 1)]->star;
    starGaugeText->Set(OutOf(stars, next));
    gauge->SetPart(0);
    PlayReal(FillTo(gauge.Get(), next > 0 ? float(stars) / float(next) : 0, 0.8f));
}

void PopupMiniGameEnd::Celebrate(int starCount) {
    ShowStarImg(starCount, starImgs);
    // Each sound comes when its star has grown: after 0.3, 0.5 and 0.7 seconds for three stars.
    // These times follow the waits in ShowStarImg, so the two must be changed together. A popup
    // closed in the meantime stays silent.
    for (int star = 0; star < starCount; star++)
        After(apart * float(star) + grow, [self = Ref(this), star] {
            if (self && self->object().Active()) GameSound::Play(Format("compliment{0}", star + 1));
        });
    if (auto* pools = Find<ObjectManager>())
        particleObj = pools->ActivateObjectLocalPos("UIFXConfetti", {}, 2, &object(), 0.5f);
}

// ---------------------------------------------------------------- Leaving

void PopupMiniGameEnd::CloseInit(std::function<void()> okListener) {
    ResetUI();
    // The question can be answered at once, without the pause that Appear sets.
    readyAt = 0;
    // Only leaving is possible here. The other two are emptied, so that nothing from an earlier
    // result can run.
    buttons = {.exit = std::move(okListener), .retry = {}, .pass = {}};
    ShowStage();
    object().SetActive(true);
    SetShown(gameCloseObj, true);
    SpringIn(*gameCloseObj, 0);
    GameSound::Play(GameSound::open);
}

// Hides the popup with both of its panels but leaves buttons as they are. Init, CloseInit and
// OnStay use it; the stars must be hidden here, because ShowStarImg passes over those still
// active.
void PopupMiniGameEnd::ResetUI() {
    HideStars(starImgs);
    if (particleObj && particleObj->Parent() == &object())
        particleObj->SetActive(false);  // else it is back in its pool
    SetShown(cheer, false);
    SetShown(gameClearObj, false);
    SetShown(gameCloseObj, false);
    object().SetActive(false);
}

// ---------------------------------------------------------------- Buttons

void PopupMiniGameEnd::Do(const std::function<void()>& what) const {
    if (IsTooEarly()) return;
    // what may refer to a member of buttons, which the call can overwrite by opening the popup
    // again. The copy keeps the running function alive until it returns.
    if (const auto now = what) now();  // which may give the buttons something else to do
}

void PopupMiniGameEnd::OnPass() {
    // Do asks this too, but too late for the line below: a tap that is dropped must not forget the
    // interstitials.
    if (IsTooEarly()) return;
    PageMiniGameAdSO::ForgetInterstitials();
    Do(buttons.pass);
}

void PopupMiniGameEnd::OnStay() { ResetUI(); }

// ---------------------------------------------------------------- Stars

void PopupMiniGameEnd::ShowStarImg(int starCount, const std::vector<Ref<Image>>& stars) {
    for (size_t i = 0; i < stars.size() && int(i) < starCount; i++) {
        Object& star = stars[i]->object();
        // Makes repeated calls harmless: going from one star to three only brings in the second
        // and third. The wait goes by the index, so the third starts after 0.4 seconds even if it
        // is the only new one.
        if (star.OwnActive()) continue;
        Tween::KillOf(&star);
        star.SetScale(0);
        star.SetActive(true);
        Sequence()
            .Wait(apart * float(i))
            .Then(ScaleTo(&star, glm::vec3(1.1f), grow).With(Ease::Lively))
            .Then(ScaleTo(&star, glm::vec3(1), 0.1f))
            .Owner(&star);
    }
}

void PopupMiniGameEnd::ShowStarImgReverse(int starCount, const std::vector<Ref<Image>>& stars) {
    float wait = 0;
    // Runs from the last picture down to the first one to go: with three pictures and a count of
    // 1, indices 2 and 1. A count equal to the number of pictures changes nothing.
    for (size_t i = stars.size(); i-- > size_t(starCount); wait += apart) {
        Object& star = stars[i]->object();
        if (!star.OwnActive()) continue;
        Tween::KillOf(&star);
        Sequence()
            .Wait(wait)
            .Then(ScaleTo(&star, glm::vec3(1.3f), 0.1f))
            .Then(ScaleTo(&star, glm::vec3(0), grow).With(Ease::In))
            .Call([star = stars[i]] { SetShown(star, false); })
            .Owner(&star);
    }
}

void PopupMiniGameEnd::HideStars(const std::vector<Ref<Image>>& stars) {
    for (const Ref<Image>& star : stars) {
        Tween::KillOf(&star->object());
        star->object().SetScale(0);
        SetShown(star, false);
    }
}

// Sets the hearts without a motion. The size has to be restored, since ShowStarImgReverse leaves a
// lost heart at scale 0 and it would stay unseen in the next round.
void PopupMiniGameEnd::SetHearts(int count, const std::vector<Ref<Image>>& hearts) {
    for (size_t i = 0; i < hearts.size(); i++) {
        Tween::KillOf(&hearts[i]->object());
        hearts[i]->object().SetScale(1);
        SetShown(hearts[i], int(i) < count);
    }
}
