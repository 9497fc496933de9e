/*
 * Plays one round of the number hop, from laying out the blocks to the goal or the last heart.
 * Init sets up the climb and offers the bottom line; a tap goes through Move into the routine Hop,
 * and Land then works out the new number and offers the next blocks, or starts LoseHeart or Goal.
 * LoseHeart goes back to Init while hearts remain, and otherwise both endings report to run.
 * nextBlocks holds what may be tapped, selectedBlock is where the ball sits, and step is its line,
 * counted from 0 at the top.
 */
#include "game/minigames/PageMinigame1.h"

#include "engine/canvas/Motions.h"
#include "game/core/GameSound.h"
#include "game/core/ObjectManager.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/minigames/MinigameRetry.h"
#include "game/minigames/PageMiniGameAdSO.h"
#include "game/people/MatchTexts.h"
#include "game/records/Minigame.h"
#include "game/records/Missions.h"

namespace Data = VX::Data;

namespace {

constexpr float apart = 0.03f;  // from one block to the next
// Used both for the motions in JumpOnto and for the wait in Hop, so that Land is called just when
// the ball comes down.
constexpr float hopSeconds = 0.5f;

}  // namespace

// ---------------------------------------------------------------- The board

void PageMinigame1::Open(bool) {
    PageBase::Open(false);
    const auto& stage = Data::MinigameRenewal.stageInfoNumberGo;
    run.Begin(popupMiniGameEnd, stage, [this] { PageBase::Close(); });
    // Set here and not in Init, since Init also runs after a lost heart and must keep the count of
    // those that are left.
    heart = stage.heart;
    txtStage->Set(MatchTexts::Main("MINIGAME_STAGE_NAME") + " " + std::to_string(pageMiniGameAdSO.CurrentStage));
    PopupMiniGameEnd::HideStars(starImgs);
    Init();
    ShowHearts();
    PopupMiniGameEnd::ShowStarImg(run.aims.Reached(heart), starImgs);
    Data::Count(deeds::numberGameOpened);
}

void PageMinigame1::Init() {
    const auto& stage = Data::MinigameRenewal.stageInfoNumberGo;
    ballCount = stage.start_ball;
    step = streak = 0;
    // Without a selected block ShowCount only writes the points and returns, so a new climb begins
    // without a gain plate or a sound.
    selectedBlock = nullptr;
    for (size_t line = 0; line < blocks.size(); line++)
        for (size_t place = 0; place < blocks[line]->blocks.size(); place++) {
            const size_t at = line * blocks[line]->blocks.size() + place;
            Minigame1Block& block = *blocks[line]->blocks[place];
            block.step = int(line);
            // hidden_option counts the lines from 1, so 2 hides the line with index 1, and 0 hides
            // none.
            block.Init(Minigame1Calc::Read(at < stage.c.size() ? stage.c[at] : ""),
                       int(line) + 1 == stage.hidden_option);
            Connect(line, place);
        }

    // The last game may have ended in the middle of a movement.
    board->SetPosition(board->RestingPlace());
    for (Object* part : {goal.Get(), goalNet.Get()}) part->SetScale(1);
    ballLook->object().SetPosition(ballLook->object().RestingPlace());
    ballLook->object().SetRotation(glm::quat(1, 0, 0, 0));
    ball->SetPosition(ball->RestingPlace());
    ball->SetScale(0);
    ball->SetActive(true);
    SetShown(goalNet, false);
    SetShown(fire, false);
    SetShown(ballShadow, true);
    ballShadow->SetPosition(ballShadow->RestingPlace());
    ballShadow->SetScale(1);
    SetShown(gain, false);
    run.Moves().Then(ScaleTo(ball.Get(), glm::vec3(1), 0.35f).With(Ease::Lively)).Real();
    txtBallCount->Set(Format("{0:n0}", ballCount));
    ShowCount(ballCount);
    // The last line lies at the bottom of the court, and the first hop may go to any block in it.
    nextBlocks = blocks.back()->blocks;
    UpdateColorNextBlocks();
}

/// Sets the blocks to which the ball can hop from here: those above and beside it. From the last line, only the basket
/// is left.
void PageMinigame1::Connect(size_t line, size_t place) {
    auto& next = blocks[line]->blocks[place]->nextBlocks;
    next.clear();
    // A block in the top line leads nowhere: Land starts Goal there instead of offering more
    // blocks.
    if (line == 0) return;
    const auto add = [&](size_t toLine, size_t toPlace) {
        if (toPlace < blocks[toLine]->blocks.size()) next.push_back(blocks[toLine]->blocks[toPlace]);
    };
    // Left, above, right is also the order in which UpdateColorNextBlocks starts them. At the
    // right edge place + 1 is past the end of the line, and add drops it.
    if (place > 0) add(line, place - 1);
    add(line - 1, place);
    add(line, place + 1);
}

// Highlights the blocks in nextBlocks and calls itself again every 4 seconds, until Move kills the
// invitation or the game is over. Blocks that are switched off are taken out first, which also
// makes Move refuse them.
void PageMinigame1::UpdateColorNextBlocks() {
    std::erase_if(nextBlocks, [](const auto& block) { return !block->object().OwnActive(); });
    float wait = 0;
    // exchange hands over the old value, so three blocks start at 0, 0.03 and 0.06 seconds.
    for (const auto& block : nextBlocks) block->AsBlue(std::exchange(wait, wait + apart));

    constexpr float patience = 4;  // seconds until they pop once more, for a user who doesn't see what to do
    // Init, Hop and Land all come here. Without this, each call would leave one more chain of
    // reminders running beside the new one.
    invitation.Kill();
    invitation = run.Moves()
                     .Wait(patience)
                     .Call([this] {
                         if (run.IsPlaying()) UpdateColorNextBlocks();
                     })
                     .Real();
}

void PageMinigame1::ShowHearts() {
    PopupMiniGameEnd::SetHearts(heart, ballImg);
    txtHeart->Set(std::to_string(heart));
}

/// The number of pixels in a unit of the layout.
float PageMinigame1::Unit() const {
    // A board 800 units high that covers 1600 pixels gives 2. World distances such as the height
    // of a jump are multiplied by this, so that they keep their proportion to the board.
    const auto& area = *board->Get<Element>();
    return (area.Corners()[2].y - area.Corners()[1].y) / area.Size().y;
}

// ---------------------------------------------------------------- A hop

void PageMinigame1::Move(Minigame1Block& block) {
    // A tap counts only while the game is on, the ball is at rest, no ending is playing and the
    // block is among those offered. This keeps two hops from changing ballCount and selectedBlock
    // at once.
    if (!run.IsPlaying() || hop.Running() || finale.Running() || !std::ranges::count(nextBlocks, &block)) return;
    invitation.Kill();
    hop = Hop(&block);
}

Routine PageMinigame1::Hop(Ref<Minigame1Block> block) {
    if (block->bHidden) {
        RevealLine(block->step);
        co_await RealSeconds(0.25f);
        // Highlights the choices again now that their line has been revealed. This also restarts
        // the invitation which Move has killed; Land replaces it later.
        UpdateColorNextBlocks();
        co_await RealSeconds(0.5f);  // so that the user sees where the ball will land
    }
    for (const auto& other : nextBlocks)
        if (other != block) other->AsNormal();  // the choice is made
    if (selectedBlock) selectedBlock->Leave(0);
    selectedBlock = block;
    JumpOnto(*block);
    co_await RealSeconds(hopSeconds);
    Land();
}

void PageMinigame1::RevealLine(int line) {
    float wait = 0;
    for (const auto& block : blocks[size_t(line)]->blocks)
        if (block->bHidden) block->Reveal(std::exchange(wait, wait + apart));
}

/// The ball is squeezed and stretched on its way, and looks smaller farther up the court.
void PageMinigame1::JumpOnto(const Minigame1Block& block) {
    const auto& own = *ball->Get<Element>();
    // The scale at which the ball gets as wide as the block. For a block of 150 pixels, a ball of
    // 100 units and 2 pixels to a unit, it is 150 / 200 = 0.75.
    const float unit = Unit(), size = block.Width() / (own.Size().x * unit);
    const glm::vec3 to = block.Top(), whole(size);
    Object* it = ball.Get();
    // The ball stretches at take-off, has its even shape again after 0.4 seconds, is flattened as
    // it touches down at 0.5 and then springs back. All scales are multiples of the final size, so
    // the shape changes and the shrinking go together.
    run.Moves()
        .Then(JumpTo(it, to, 100 * unit, 1, hopSeconds))
        .At(0, ScaleTo(it, whole * glm::vec3(0.88f, 1.14f, 1), 0.12f))
        .At(0.2f, ScaleTo(it, whole, 0.2f))
        .At(hopSeconds, ScaleTo(it, whole * glm::vec3(1.2f, 0.74f, 1), 0.05f))
        .At(hopSeconds + 0.05f, ScaleTo(it, whole, 0.28f).With(Ease::Lively))
        .Real();
    run.Moves()
        .Then(MoveWorldTo(ballShadow.Get(), to, hopSeconds).With(Ease::Linear))
        .With(ScaleTo(ballShadow.Get(), whole, hopSeconds))
        .Real();
    // A hop to the right turns clockwise, any other one the opposite way. The turn is given to
    // ballLook, because the ball itself is being squeezed along its upright axis.
    run.Moves().Then(TurnBy(&ballLook->object(), {0, 0, to.x > it->WorldPosition().x ? -360 : 360}, hopSeconds)).Real();
}

// Applies the block's sum to the number and decides how the game goes on. The old choices are
// cleared before that, so nothing can be tapped while an ending plays.
void PageMinigame1::Land() {
    const int64_t before = ballCount;
    ballCount = selectedBlock->calc.Land(ballCount);
    step = selectedBlock->step;
    for (const auto& block : nextBlocks) block->AsNormal();
    nextBlocks.clear();
    selectedBlock->Sink();
    GameSound::Play(GameSound::tab);
    ShowCount(before);
    // Tested before the goal: a ball that reaches the top line with nothing left loses a heart and
    // doesn't score.
    if (ballCount <= 0) {
        finale = LoseHeart();
        return;
    }
    HidePrevBlocks();
    if (step == 0) {
        finale = Goal();
        return;
    }
    nextBlocks = selectedBlock->nextBlocks;
    UpdateColorNextBlocks();
}

/// The ball's number counts up or down, and the difference shows below the ball, where it hides no block to choose.
void PageMinigame1::ShowCount(int64_t before) {
    pointText->Set(MatchTexts::Points(int(ballCount)));
    if (!selectedBlock) return;
    Text* number = txtBallCount.Get();
    run.Moves()
        .Then(Count(number, before, ballCount, 0.3f, [number](int64_t now) { number->Set(Format("{0:n0}", now)); }))
        .Real();

    // A sum that leaves the number unchanged counts as no gain: it ends the streak and shows a 0
    // in the loss colour.
    const bool more = ballCount > before;
    streak = more ? streak + 1 : 0;
    constexpr int hot = 3;
    SetShown(fire, streak >= hot);
    if (more) {
        // The sounds go up with the streak, from 1 to 6, and stay at 6 from then on.
        GameSound::Play(Format("compliment{0}", std::min(streak, 6)));
        Burst("MinigameGain_FX");
    }
    // Only the plus has to be added, as a negative difference brings its own sign: from 12 to 7
    // gives -5.
    txtGain->Set((more ? "+" : "") + Format("{0:n0}", ballCount - before));
    txtGain->SetColour(more ? gainColor : lossColor);
    Object* plate = gain.Get();
    // The plate from the last hop may still be fading. Its sequence is owned by the plate, so this
    // stops it before position, size and alpha are set anew.
    Tween::KillOf(plate);
    plate->SetActive(true);
    plate->SetWorldPosition(ball->WorldPosition() - glm::vec3(0, Unit() * 130 * ball->Scale().y, 0));
    plate->SetScale(0.4f);
    plate->Get<Element>()->SetAlpha(1);
    Sequence()
        .Then(ScaleTo(plate, glm::vec3(1), 0.2f).With(Ease::Lively))
        .With(MoveBy(plate, {0, -40, 0}, 0.8f))
        .At(0.65f, FadeTo(plate->Get<Element>(), 0, 0.2f))
        .Real()
        .Owner(plate);
    constexpr int64_t close = 2;
    if (!more && ballCount > 0 && ballCount <= close) {  // the number has nearly fallen to zero
        GameSound::Play("elec-comp-beep-blip");
        run.Moves().Then(PunchPosition(&ballLook->object(), {14, 0, 0}, 0.5f, 12)).Real();
    }
}

/// Shows the effect behind the ball, so that its number stays legible.
void PageMinigame1::Burst(const char* effect) {
    const glm::vec2 middle = ball->Get<Element>()->Middle();
    if (auto* pools = Find<ObjectManager>()) pools->ActivateObject(effect, glm::vec3(middle, 0), 2, fxPos.Get());
}

void PageMinigame1::HidePrevBlocks() {
    float wait = 0;
    for (size_t line = blocks.size(); int(--line) > step;)
        for (const auto& block : blocks[line]->blocks)
            if (block->object().OwnActive()) block->Leave(std::exchange(wait, wait + apart));
}

// ---------------------------------------------------------------- How it ends

Routine PageMinigame1::LoseHeart() {
    // Takes a heart and the stars that can no longer be reached with the rest. After a second,
    // long enough for the ball to shrink away, the climb starts again or the run ends with 0
    // stars.
    heart--;
    const int stars = run.aims.Reached(heart);
    PopupMiniGameEnd::ShowStarImgReverse(heart, ballImg);
    txtHeart->Set(std::to_string(heart));
    PopupMiniGameEnd::ShowStarImgReverse(stars, starImgs);
    GameSound::Play("rim_smash_001");
    Burst("MinigameBall_FX");
    run.Moves().Then(PunchPosition(board.Get(), {18, 8, 0}, 0.4f, 14)).Real();
    SetShown(ballShadow, false);
    run.Moves().Then(ScaleTo(ball.Get(), glm::vec3(0), 0.5f).With(Ease::In)).Real();
    co_await RealSeconds(1);
    if (heart > 0)
        Init();
    else
        run.End(0, int(ballCount));
}

/// The ball takes a run-up, flies over the board and falls through the net.
Routine PageMinigame1::Goal() {
    Object *it = ball.Get(), *basket = goal.Get(), *net = goalNet.Get();
    run.Moves().Then(PunchScale(basket, glm::vec3(0.1f), 0.9f, 5)).Real();
    const glm::vec3 size = it->Scale();
    run.Moves()
        .Wait(0.45f)
        .Then(ScaleTo(it, size * glm::vec3(1.2f, 0.7f, 1), 0.5f))
        .Then(ScaleTo(it, size * glm::vec3(0.86f, 1.2f, 1), 0.1f))
        .Real();
    co_await RealSeconds(1);

    selectedBlock->Leave(0);
    step = -1;
    HidePrevBlocks();
    SetShown(ballShadow, false);
    GameSound::Play("sport-golf-swing-whoosh");
    const glm::vec3 mouth = rim->WorldPosition();
    run.Moves()
        .Then(JumpTo(it, mouth, 300 * Unit(), 1, 1))
        .With(ScaleTo(it, glm::vec3(0.5f), 1))
        .With(TurnBy(&ballLook->object(), {0, 0, -540}, 1))
        .Real();
    // The net appears 0.6 seconds into the flight, which lasts 1 second. The remaining 0.4 are
    // waited for below, so that the fall starts from the rim.
    co_await RealSeconds(0.6f);
    SetShown(goalNet, true);
    co_await RealSeconds(0.4f);

    GameSound::Play("shoot_clean_001");
    Burst("MinigameGain_FX");
    run.Moves()
        .Then(MoveBy(it, {0, -620, 0}, 0.55f).With(Ease::In))
        .With(PunchScale(net, {0.08f, 0.16f, 0}, 0.6f, 6))
        .Then(MoveBy(it, {0, 170, 0}, 0.24f))
        .Then(MoveBy(it, {0, -170, 0}, 0.24f).With(Ease::In))
        .Real();
    // Stars that are already on show are left alone by ShowStarImg.
    PopupMiniGameEnd::ShowStarImg(run.aims.Reached(heart), starImgs);
    co_await RealSeconds(0.35f);
    run.End(run.aims.Reached(heart), int(ballCount));
}

void PageMinigame1::OnClickMiniGameBackButton() { run.AskToLeave(); }

void PageMinigame1::NextStage() { Hub().Get<MinigameRetry>().OpenNext(); }
