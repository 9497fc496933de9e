/*
 * Shows the stages as a path spread over pages of fifty, with the page buttons and the reward for
 * collected stars around it. Shown refills the present page, moves on past finished ones, and soon
 * after offers the next stage in a pop-up. MiniGamePage::Show does the work for one page: it fills
 * the buttons, then measures, draws the path, scrolls and moves the mark, in that order. All of it
 * reads the shared stage and reward lists, so showing a page again is enough to bring in new
 * stars.
 */
#include "game/minigames/PageMiniGameMain.h"

#include "engine/canvas/Canvas.h"
#include "game/api/Minigame.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/minigames/PopupMiniGameEnd.h"
#include "game/minigames/PopupMiniGameSelect.h"
#include "game/people/MatchTexts.h"
#include "game/records/Reward.h"
#include "game/shop/PopupBuyChipResult.h"
#include "game/shop/RewardIcons.h"

namespace Data = VX::Data;

namespace {
constexpr size_t stagesOnPage = 50;

/// Says "2nd page"; other languages say "Seite 2".
std::string PageName(int number) {
    const std::string page = MatchTexts::Main("MINIGAME_QUARTER");
    if (kuJsonTable::getLocalCode() != "EN") return Format("{0} {1}", page, number);
    constexpr const char* endings[] = {"st", "nd", "rd"};
    // Needs a number from 1 up, since number - 1 picks the ending.
    return Format("{0}{1} {2}", number, number <= 3 ? endings[number - 1] : "th", page);
}

/// Each stage opens the one after it.
bool IsOpen(size_t place) { return place == 0 || Data::MinigameRenewal.stageList[place - 1]->star > 0; }
}  // namespace

// ---------------------------------------------------------------- A stage

void PageMiniGameButton::InitMiniGameButton(const std::shared_ptr<Data::MinigameRenewalStage>& row, bool unlocked) {
    // Compared before `stage` is replaced. The same row may have gained stars since it was last
    // shown, while a different row gets its stars without any motion.
    const bool again = stage == row;
    stage = row;
    isUnLock = row && unlocked;
    button->SetInteractable(isUnLock);
    if (!row) return;
    stageIndexText->Set(std::to_string(row->stage));
    if (again) return PopupMiniGameEnd::ShowStarImg(row->star, startImgs);  // only new stars spring in
    for (size_t i = 0; i < startImgs.size(); i++) SetShown(startImgs[i], int(i) < row->star);
}

void PageMiniGameButton::OnClick() { Hub().Get<PopupMiniGameSelect>().Open(stage); }

// ---------------------------------------------------------------- A page of the path

void MiniGamePage::Created() {
    scrollRect->OnMove([this](float) { PageActiveShowStage(); });
}

void MiniGamePage::Show(size_t first) {
    const auto& stages = Data::MinigameRenewal.stageList;
    for (size_t i = 0; i < buttonList.size(); i++) {
        const size_t place = first + i;
        // Buttons past the end of the list get no row and cannot be pressed: with 70 stages, the
        // page that starts at 50 fills its first 20.
        const bool there = place < stages.size();
        buttonList[i]->InitMiniGameButton(there ? stages[place] : nullptr, there && IsOpen(place));
    }
    miniGamePageObj->SetActive(true);
    auto* next = NextStage();
    SetShown(nextMark, next);  // first, since arranging the page would move the mark away again
    SetContentHeight();
    DrawPath();
    // Goes to the last button when the page has no next stage. The content must have its height by
    // now.
    scrollRect->ScrollTo(*(next ? *next : *buttonList.back()).Get<Element>());
    if (next) MarkNext(*next);
    PageActiveShowStage();
}

/// The ball that marks the next stage hops there from the stage that has just been won.
void MiniGamePage::MarkNext(PageMiniGameButton& next) {
    Object* mark = nextMark.Get();
    Tween::KillOf(mark);
    mark->SetWorldPosition(next.object().WorldPosition());
    // Remembered even when nothing hops, so showing the page again with the same next stage leaves
    // the mark still.
    const Ref<PageMiniGameButton> before = std::exchange(marked, &next);
    if (!before || before == &next) return;
    const glm::vec3 way = next.object().Position() - before->object().Position(), up(0, 110, 0);
    // The mark already stands on the new stage; going back by `way` puts it on the old one, and
    // the moves below bring it forward again.
    mark->SetPosition(mark->Position() - way);
    constexpr float wait = 0.1f, half = 0.2f;
    // The way takes 0.4 s at an even pace, while the mark rises from 0.1 to 0.3 s and falls from
    // 0.3 to 0.5 s. Rise and fall cancel out, so it lands on the stage.
    Sequence()
        .Wait(wait)
        .Then(MoveBy(mark, way, 2 * half).With(Ease::Linear))
        .At(wait, MoveBy(mark, up, half))
        .At(wait + half, MoveBy(mark, -up, half).With(Ease::In))
        .Real()
        .Owner(mark);
}

// Gives the first such button, or null if the page has none; callers have to check.
PageMiniGameButton* MiniGamePage::NextStage() const {
    const auto next = std::ranges::find_if(buttonList, [](const auto& stage) { return stage->IsNext(); });
    return next == buttonList.end() ? nullptr : next->Get();
}

/// Measures from the middle of the page's lower edge.
glm::vec2 MiniGamePage::PlaceOf(const Component& part) const {
    const glm::vec2 middle = uiLineRenderer->object().Position();
    return glm::vec2(part.object().Position()) - middle + glm::vec2(0, uiLineRenderer->Size().y / 2);
}

void MiniGamePage::SetContentHeight() {
    constexpr float above = 400;
    auto* canvas = object().GetAbove<Canvas>();
    // Arranged first so that the positions measured are up to date, and again afterwards so that
    // DrawPath and the scrolling work with the new height.
    canvas->Arrange();
    content->SetHeight(PlaceOf(*buttonList.back()).y + above);
    canvas->Arrange();
}

/// Draws one line through the stages that are done, and another one from there to the end.
void MiniGamePage::DrawPath() {
    std::vector<glm::vec2> done, ahead;
    for (const Ref<PageMiniGameButton>& stage : buttonList)
        (stage->IsClear() ? done : ahead).push_back(PlaceOf(*stage));
    unLockUILineRenderer->SetPoints(CustomUILineRenderer::Curve(done));
    // The second line starts at the last finished stage, which closes the gap between them. With
    // nothing finished, it runs through all the stages.
    if (!done.empty()) ahead.insert(ahead.begin(), done.back());
    uiLineRenderer->SetPoints(CustomUILineRenderer::Curve(ahead));
}

/// A stage fades while it leaves the window; less than half of it is neither seen nor pressed.
void MiniGamePage::PageActiveShowStage() {
    const auto window = scrollRect->Corners();
    const auto* next = NextStage();
    for (const Ref<PageMiniGameButton>& stage : buttonList) {
        auto& element = *stage->Get<Element>();
        const auto corners = element.Corners();
        // Half inside gives 0, 60% gives 0.4 and three quarters or more give 1. A stage wholly
        // outside has a negative `inside`, which is clamped to 0.
        const float height = corners[2].y - corners[0].y,
                    inside = std::min(corners[2].y, window[2].y) - std::max(corners[0].y, window[0].y),
                    alpha = std::clamp((inside / height - 0.5f) * 4, 0.f, 1.f);
        element.SetAlpha(alpha);
        if (stage.Get() == next) nextMark->Get<Element>()->SetAlpha(alpha);
    }
}

// ---------------------------------------------------------------- The map

void PageMiniGameMain::Shown() {
    Hub().panelTopMenu->object().SetActive(true);
    Hub().TopPanelBackToSmallLogoSetting();  // home's large logo would cover the title
    MainUIManager::ShowTabs(false);
    // Also needed when the page is the same, as it reads the stars anew.
    SwitchPage(currentPageNumber);
    AutoNextPage();
    ShowProgress();
    ShowReward();
    // A return after just the parent was switched off brings no pop-up; the exchange clears the
    // flag for the next time.
    if (!std::exchange(wasParentDisabled, false)) offer = CurrentPageUnlockStageShowPopup();
}

void PageMiniGameMain::Hidden() {
    // Still active itself while being hidden means that a parent was switched off.
    wasParentDisabled = object().OwnActive();
    auto* hub = Find<MainUIManager>();
    if (!hub) return;
    MainUIManager::ShowTabs(true);
    hub->panelTopMenu->object().SetActive(true);
}

void PageMiniGameMain::OnClickBackButton() {
    GameSound::Play(GameSound::close);
    Tab().MovePage(PlayPageFlow::EventGameMenu);
}

// ---------------------------------------------------------------- Pages

void PageMiniGameMain::OnClickPageButton(int pageIndex) {
    if (pageIndex == currentPageNumber) return;
    GameSound::Play(GameSound::tab);
    // Otherwise the delayed pop-up could open over the page just chosen.
    offer.Stop();
    SwitchPage(pageIndex);
}

void PageMiniGameMain::SwitchPage(int pageIndex) {
    // Uses the old page number, so it must come before the number changes.
    miniGamePages[size_t(currentPageNumber)]->Hide();
    currentPageNumber = pageIndex;
    miniGamePages[size_t(pageIndex)]->Show(size_t(pageIndex) * stagesOnPage);
    // openPages counts pages and never falls: finishing page 0 makes it at least 2, which opens
    // pages 0 and 1.
    if (miniGamePages[size_t(pageIndex)]->IsLastStageClear()) openPages = std::max(openPages, pageIndex + 2);
    ShowPageButtons();
    pageNumberText->Set(PageName(pageIndex + 1));
}

void PageMiniGameMain::ShowPageButtons() {
    for (int page = 0; page < int(pageButtons.size()); page++) {
        const size_t i = size_t(page);
        const bool shown = page == currentPageNumber, open = page < openPages;
        pageButtons[i]->SetInteractable(open);
        SetShown(pageButtonLockImgs[i], !open);
        pageButtons[i]->object().GetBelow<Image>()->SetPicture(shown ? pageButtonClickSprite : pageButtonUnClickSprite);
        pageButtonIndexTexts[i]->SetColour(shown ? selectColor : unSelectColor);
    }
}

void PageMiniGameMain::AutoNextPage() {
    // SwitchPage raises currentPageNumber, so the loop ends at the last page at the latest.
    while (miniGamePages[size_t(currentPageNumber)]->IsLastStageClear() &&
           currentPageNumber + 1 < int(miniGamePages.size()))
        SwitchPage(currentPageNumber + 1);
}

Routine PageMiniGameMain::CurrentPageUnlockStageShowPopup() {
    co_await RealSeconds(0.5f);
    // Looked up after the wait, since the user may have opened something in the meantime.
    auto* next = miniGamePages[size_t(currentPageNumber)]->NextStage();
    if (next && !PopUpController::IsAnyOpen()) next->OnClick();
}

void PageMiniGameMain::OfferGame(int gameType) {
    const auto& stages = Data::MinigameRenewal.stageList;
    // Goes from the end to the start, so the furthest open stage of this type is offered. The test
    // lowers `place` before the body uses it, and an empty list ends the loop at once. If none
    // fits, nothing opens.
    for (size_t place = stages.size(); place--;) {
        if (stages[place]->gameType != gameType || !IsOpen(place)) continue;
        offer.Stop();
        return Hub().Get<PopupMiniGameSelect>().Open(stages[place]);
    }
}

// ---------------------------------------------------------------- Stars and their reward

void PageMiniGameMain::ShowProgress() {
    const auto& stages = Data::MinigameRenewal.stageList;
    const auto last = std::find_if(stages.rbegin(), stages.rend(), [](const auto& stage) { return stage->star > 0; });
    // With stage 12 the last one starred, this shows 13; without stars it shows 1, and after the
    // last stage it stays at the total.
    const int next = last == stages.rend() ? 1 : std::min((*last)->stage + 1, int(stages.size()));
    stageTotalText->Set(Counted(next, int(stages.size())));
    totalStarCountText->Set(std::to_string(Data::MinigameRenewal.TotalStar()));
}

void PageMiniGameMain::ShowReward() {
    const auto& rewards = Data::MinigameRenewal.rewardList;
    const size_t step = size_t(Data::MinigameRenewal.reward_step);
    const int stars = Data::MinigameRenewal.TotalStar();
    const bool left = step < rewards.size();
    SetShown(rewardGroupObj, left);
    // `left` guards the index: once all rewards are taken, `step` lies past the end of the list.
    getButton->SetInteractable(left && stars >= rewards[step]->star);
    if (rewards.empty()) return;
    // When none is left, the last reward still fills the fields, though its group is hidden.
    const auto& row = *rewards[std::min(step, rewards.size() - 1)];
    dollarValueText->Set(GameInfo::NumberToUnitString(uint64_t(row.gift_num_2), 2));
    hatImg->SetPicture(GameLook::Reward(row.gift_type_1, row.gift_param_1));
    starCountText->Set(OutOf(stars, row.star));
    gaugeImg->SetPart(row.star > 0 ? float(stars) / float(row.star) : 0);
}

void PageMiniGameMain::OnClickGetButtonReward() {
    const auto& rewards = Data::MinigameRenewal.rewardList;
    const size_t step = size_t(Data::MinigameRenewal.reward_step);
    if (step >= rewards.size()) return;
    offer.Stop();
    // Stays off until the answer, so that a second press sends no second request; ShowReward
    // decides anew whether it can be pressed.
    getButton->SetInteractable(false);
    // Holds the row itself, so HandOver gives what was asked for even if the step or the list has
    // changed by then. A positive code is a failure and just refreshes the display.
    const auto answered = [this, row = rewards[step]](int errorCode) { errorCode > 0 ? ShowReward() : HandOver(row); };
    VX::Http::MinigameRenewal::GetStarReward(rewards[step]->id, Bind(this, answered));
}

void PageMiniGameMain::HandOver(const std::shared_ptr<Data::MinigameRenewalReward>& row) {
    // For a hat this is handed to the hat's pop-up, and the page may be gone when it runs, hence
    // the check. A second gift of type 0 means there is none.
    const auto rest = [self = Ref(this), row] {
        if (!self) return;
        self->ShowReward();
        if (row->gift_type_2) FlyReward(row->gift_type_2, row->gift_param_2, *self->getButton->Get<Element>());
    };
    if (row->gift_type_1 == Data::RewardType::Hat) return void(PopupBuyChipResult::OpenHat(rest));
    // Before `rest`, which puts the next reward's picture on hatImg.
    FlyReward(row->gift_type_1, row->gift_param_1, *hatImg);
    rest();
}
