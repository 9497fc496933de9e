/*
 * Deals a stage's cards, turns them over in pairs and runs the clock that takes the stars away. A
 * tap goes from the card to OnFlipCard, which turns it; once it lies flat, Compare keeps it as the
 * first of the attempt or sends both to FoundPair or MissedPair. NextAttempt then frees the board
 * again, unless the round is over. iCounting, bBlockTouch and selected together decide whether a
 * tap turns a card at once or is kept in wanted.
 */
#include "game/minigames/PageMinigame2.h"

#include <numbers>

#include "engine/canvas/Motions.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "game/core/GameSound.h"
#include "game/core/ObjectManager.h"
#include "game/core/ScreenParts.h"
#include "game/people/MatchTexts.h"
#include "game/records/Minigame.h"
#include "game/records/Missions.h"

namespace Data = VX::Data;

// ---------------------------------------------------------------- A card

void Minigame2Card::Init(int face) {
    id = face;
    // A place with face 0 stays empty. It also doesn't count when FoundPair looks for cards that
    // are still closed.
    SetShown(object().Get<Element>(), id > 0);
    if (id > 0) imgCard->SetPicture(Format("memo-{0:D2}", id));
    Reset();
}

void Minigame2Card::Reset() {
    // Motions may be owned by the card or by its object, so both are stopped. One that is cut
    // short can leave the card narrow, moved, faded or darkened, which is why all of these are set
    // back below.
    Tween::KillOf(this);
    Tween::KillOf(&object());
    bOpen = isTouch = false;
    Get<Element>()->SetAlpha(1);
    SetShown(imgBg, true);
    SetShown(imgCard, false);
    imgCard->tint = Colour();
    object().SetScale(1);
    object().SetPosition(object().RestingPlace());
}

// Starts the card 90 units below its place and unseen, then lets it rise. Init has to come first,
// since its Reset would stop this motion.
void Minigame2Card::Deal(float wait) {
    const glm::vec3 below(0, -90, 0);
    object().SetPosition(object().RestingPlace() + below);
    Get<Element>()->SetAlpha(0);
    Sequence()
        .Wait(wait)
        .Then(MoveBy(&object(), -below, 0.3f).With(Ease::Soft))
        .With(FadeTo(Get<Element>(), 1, 0.1f))
        .Real()
        .Owner(this);
}

void Minigame2Card::OnClick() {
    if (auto* page = object().GetAbove<PageMinigame2>()) page->OnFlipCard(*this);
}

void Minigame2Card::FlipCard(std::function<void()> callback) {
    constexpr float seconds = 0.3f;
    // Changed at the start of the turn, so the card counts as open or closed before it lies flat.
    // isTouch covers the time in between, and OnFlipCard refuses a card with either of them set.
    bOpen = !bOpen;
    isTouch = true;
    const auto turn = [this](float part) {  // seen from the front a turning card gets narrow, and this one comes nearer
        const bool over = part >= 0.5f;
        // Face and back are exchanged halfway, when the card has no width and the change can't be
        // seen. Turning up, the back shows until then; turning down, the face does.
        SetShown(imgCard, over == bOpen);
        SetShown(imgBg, over != bOpen);
        // At a quarter of the turn the angle is 45 degrees: the card is about 1.07 high and 0.76
        // wide.
        const float angle = part * std::numbers::pi_v<float>, lift = 1 + 0.1f * std::sin(angle);
        object().SetScale({lift * std::abs(std::cos(angle)), lift, 1});
    };
    Sequence()
        .Then(Motion{this, seconds, {}, turn, Ease::Linear})
        .Call([self = Ref(this), callback = std::move(callback)] {
            if (!self) return;
            // An open card stays marked until it has been turned back. This is set before the
            // callback, which may already begin the next attempt.
            self->isTouch = self->bOpen;
            if (callback) callback();
        })
        .Real()
        .Owner(this);
}

void Minigame2Card::Cheer() {
    Sequence()
        .Then(ScaleTo(&object(), glm::vec3(1.14f), 0.1f))
        .Then(ScaleTo(&object(), glm::vec3(1), 0.3f).With(Ease::Lively))
        .Then(ColourTo(imgCard.Get(), Colour{0.45f, 0.5f, 0.68f}, 0.2f))  // what is left stands out
        .Real()
        .Owner(this);
}

void Minigame2Card::Shake() { Sequence().Then(PunchPosition(&object(), {16, 0, 0}, 0.4f, 12)).Real().Owner(this); }

// ---------------------------------------------------------------- The game

void PageMinigame2::Open(bool) {
    PageBase::Open(false);
    run.Begin(popupMiniGameEnd, Data::MinigameRenewal.stageInfoCardFlip, [this] { PageBase::Close(); });
    Init();
    Data::Count(deeds::cardGameOpened);
}

void PageMinigame2::Init() {
    const auto& stage = Data::MinigameRenewal.stageInfoCardFlip;
    heart = stage.heart;
    timer = 0;
    // A round starts with all stars on show, and Frame takes them away as time passes.
    TotalStar = int(starImgs.size());
    iCounting = streak = 0;
    bBlockTouch = false;
    selected = wanted = nullptr;
    ShowTime();
    ShowHearts(heart);
    PopupMiniGameEnd::HideStars(starImgs);
    PopupMiniGameEnd::ShowStarImg(TotalStar, starImgs);
    // The round goes on all the same: places without an entry stay empty, and surplus entries
    // aren't dealt.
    if (stage.c.size() != cards.size())
        Log::Error("stage ", stage.stage, " of the card flip deals ", stage.c.size(), " cards");
    for (size_t i = 0; i < cards.size(); i++) {
        cards[i]->Init(i < stage.c.size() ? stage.c[i] : 0);
        cards[i]->Deal(0.02f * float(i));
    }
}

void PageMinigame2::Frame() {
    if (!run.IsPlaying()) return;
    const int second = int(timer);
    timer += StageRun::Passed();
    const auto& aims = run.aims;
    // The bar covers the stretch between two limits. With limits of 60, 40 and 20 seconds for one,
    // two and three stars, 25 seconds leave two stars, and the bar shows (40 - 25) / 20 = 0.75.
    // The zeros at both ends serve three stars, whose stretch begins at 0, and none, for which the
    // bar is empty.
    const int stars = aims.Within(timer), ends[] = {0, aims.one, aims.two, aims.three, 0};
    const int until = ends[stars], since = ends[stars + 1];
    imgTime->SetPart(until > since ? (float(until) - timer) / float(until - since) : 0);
    if (int(timer) != second) {
        ShowTime();
        constexpr int hurry = 3;
        // Beeps once a second shortly before a star goes: for a limit of 20, just after 17, 18 and
        // 19.
        if (stars && until - timer < hurry) GameSound::Play("elec-comp-beep-blip");
    }
    if (stars == TotalStar) return;
    // Remembered so that the star shrinks and the sound plays once for each change, not in every
    // frame.
    TotalStar = stars;
    PopupMiniGameEnd::ShowStarImgReverse(stars, starImgs);
    GameSound::Play(GameSound::close);
}

void PageMinigame2::ShowTime() { pointText->Set(Format("{0} {1}", int(timer), MatchTexts::Main("MINIGAME_SECONDS"))); }

void PageMinigame2::ShowHearts(int shown) {
    PopupMiniGameEnd::SetHearts(heart, ballImgs);
    txtHeart->Set(std::to_string(shown));
}

void PageMinigame2::OnFlipCard(Minigame2Card& card) {
    if (!run.IsPlaying() || card.bOpen || card.isTouch) return;
    // Two cards are already up or a miss is being shown. The tap isn't lost but waits for
    // NextAttempt; a later tap replaces it.
    if (bBlockTouch || iCounting > 1) {
        wanted = &card;
        return;
    }
    iCounting++;
    card.FlipCard([self = Ref(this), card = Ref(&card)] {
        if (self && card) self->Compare(*card);
    });
}

// Called for each card when it has finished turning, so the second may be tapped while the first
// still moves. Both can't be the same card, because OnFlipCard refuses an open one.
void PageMinigame2::Compare(Minigame2Card& card) {
    if (!selected) {
        selected = &card;
        return;
    }
    card.id == selected->id ? FoundPair(card) : MissedPair(card);
}

void PageMinigame2::FoundPair(Minigame2Card& card) {
    constexpr int hot = 3;
    streak++;
    for (Minigame2Card* one : {selected.Get(), &card}) {
        one->Cheer();
        if (auto* pools = Find<ObjectManager>())
            pools->ActivateObject(streak >= hot ? "MinigameHot_FX" : "MinigameGain_FX",
                                  glm::vec3(one->Get<Element>()->Middle(), 0), 2, fxPos.Get());
    }
    GameSound::Play(Format("compliment{0}", std::min(streak, 6)));
    // Found cards stay open, so the round is won as soon as no place with a face is closed.
    if (std::ranges::any_of(cards, [](const auto& one) { return one->id > 0 && !one->bOpen; })) return NextAttempt();
    run.Moves()
        .Wait(0.3f)
        .Call([this] {
            bBlockTouch = true;
            run.End(run.aims.Within(timer), int(timer));
        })
        .Real();
}

void PageMinigame2::MissedPair(Minigame2Card& card) {
    heart--;
    streak = 0;
    bBlockTouch = true;
    GameSound::Play("rim_smash_001");
    // The count has just gone down, so it is the index of the lost heart: from 3 to 2, the third
    // picture goes.
    if (size_t(heart) < ballImgs.size()) {
        auto& lost = *ballImgs[size_t(heart)];
        if (auto* pools = Find<ObjectManager>())
            pools->ActivateObject("MinigameBall_FX", glm::vec3(lost.Middle(), 0), 2, fxPos.Get());
        PopupMiniGameEnd::ShowStarImgReverse(heart, ballImgs);
    }
    selected->Shake();
    card.Shake();
    if (heart <= 0) {
        txtHeart->Set("0");
        return run.End(0, int(timer));
    }
    run.Moves()
        .Wait(0.5f)
        .Call([this, first = selected, second = Ref(&card)] {
            // Both cards are held by the callback itself, as NextAttempt clears selected. They
            // turn back without a callback, so Compare isn't called, and isTouch keeps them from
            // being tapped until they lie flat.
            ShowHearts(heart);
            first->FlipCard();
            second->FlipCard();
            NextAttempt();
        })
        .Real();
}

/// Two more cards can be turned, beginning with one that was tapped while the last two were still turning.
void PageMinigame2::NextAttempt() {
    iCounting = 0;
    selected = nullptr;
    bBlockTouch = false;
    // wanted is emptied before the call, since OnFlipCard may fill it again. The card passes the
    // same checks as a fresh tap.
    if (const Ref<Minigame2Card> next = std::exchange(wanted, nullptr)) OnFlipCard(*next);
}

void PageMinigame2::OnClickMiniGameBackButton() { run.AskToLeave(); }
