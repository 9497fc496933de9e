/*
 * Keeps the lobby's top bar up to date: three balances that count towards their new values, and
 * the level with its gauges. TopUIFirstSetting must run first, as it gives the counters their
 * texts, sets the balances at once and picks one of two panels. After that the update methods set
 * a target and start a counter, and each Step brings the shown number closer to it.
 */
#include "engine/canvas/Motions.h"
#include "game/core/Format.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/Competitions.h"

using VX::Data::Account;

// ---------------------------------------------------------------- Balances

void MainUIManager::Counter::Step() {
    // Progress grows by a tenth per step, and each step covers that share of the way still left.
    // From 0 to 100 it shows 10, 28, 49 and so on, and the tenth step lands exactly on the target.
    if (shown == target) return;
    progress = std::min(progress + 0.1f, 1.f);
    // The numbers are unsigned, so the comparison has to come before the subtraction. A falling
    // balance with 2 or less to go jumps to its end.
    if (shown > target && shown - target <= 2) progress = 1;
    // Taken as doubles, so that the way to a lower target is negative instead of wrapping round.
    const double way = double(target) - double(shown);
    shown = progress >= 1 ? target : uint64_t(double(shown) + way * double(progress));
    Write();
}

void MainUIManager::Counter::Write() {
    Put(text, whole ? Format("{0:n0}", shown) : GameInfo::NumberToUnitString(shown, 2));
}

void MainUIManager::Run(Counter& counter) {
    counter.running = true;
    counter.Step();
}

// The shown number stays, so a counter that gets a new target under way goes on from where it is.
void MainUIManager::SetTarget(Counter& counter, uint64_t to) {
    counter.target = to;
    counter.progress = 0;
}

// No counting: shown equals target, so a later Step has nothing to do.
void MainUIManager::Set(Counter& counter, uint64_t to) {
    counter.shown = counter.target = to;
    counter.Write();
}

namespace {
/// Leaves out the gems that Mira is still to hand over to a new club.
uint64_t Gems() { return Account.cash - std::min(Account.cash, uint64_t(Tour::owedGems)); }
/// Leaves out the dollars of a new level, as long as its page is still to come.
uint64_t Dollars() {
    // The smaller of the two is taken off, so the unsigned result can't fall below zero: 300 with
    // 500 held back shows 0.
    return Account.money - (Account.bLevelUp ? std::min(Account.money, uint64_t(VX::Data::LevelUpDollars())) : 0);
}
}  // namespace

void MainUIManager::UpdateGem() {
    SetTarget(gem, Gems());
    Run(gem);
}
void MainUIManager::MiniUpdateGem() {
    SetTarget(gem, Gems());
    // Begins further along the ramp. It has to follow SetTarget, which puts progress back to 0.
    gem.progress = fMiniGem;
    Run(gem);
}
void MainUIManager::UpdateCoin() {
    SetTarget(coin, Dollars());
    Run(coin);
}
void MainUIManager::UpdateBall() {
    SetTarget(ball, Account.ball);
    Run(ball);
}

// ---------------------------------------------------------------- Level

namespace {

template <class Number>
float Part(Number some, Number all) {
    // An empty total gives 0 instead of a division by zero. A part above the total isn't cut to 1.
    return all > 0 ? float(some) / float(all) : 0;
}
float LevelPart() { return Part(Account.exp, Account.maxExp); }

}  // namespace

void MainUIManager::TopUIFirstSetting() {
    gem.text = gemText, coin.text = coinText, ball.text = ballText;
    gem.whole = true;
    Set(gem, Gems());
    Set(coin, Dollars());
    Set(ball, Account.ball);
    const Ref<Object> home = Place("panelMainPage");
    // When the main page isn't found, the small panel is taken as well.
    home && home->Active() ? TopPanelBigLogoSetting() : TopPanelBackToSmallLogoSetting();
}

// Both panels are brought up to date, whichever is seen. The bars are animated here, while the two
// panel methods below set them at once.
void MainUIManager::UpdateLevel() {
    levelText->Set(std::to_string(Account.level));
    txtLevel->Set(levelText->Get());
    Play(FillTo(levelGaugeBar.Get(), LevelPart(), 0.3f));
    Play(FillTo(BigLevelGaugeBar.Get(), LevelPart(), 0.3f));
}

void MainUIManager::TopPanelBigLogoSetting() {
    panelTopMenu->MainPageTopPanel->SetActive(true);
    panelTopMenu->EtcPageTopPanel->SetActive(false);
    AccountEmblem->SetPicture(GameLook::Emblem(Account.emblem));
    txtAccountName->Set(kuJsonTable::AsName(Account.nick));
    txtLevel->Set(std::to_string(Account.level));
    BigLevelGaugeBar->SetPart(LevelPart());
}

void MainUIManager::TopPanelBackToSmallLogoSetting() {
    panelTopMenu->MainPageTopPanel->SetActive(false);
    panelTopMenu->EtcPageTopPanel->SetActive(true);
    levelText->Set(std::to_string(Account.level));
    levelGaugeBar->SetPart(LevelPart());
}

// 7 of 20 shows "7/20" and fills 0.35 of the bar.
void MainUIManager::SetGauge(Text& text, Image& image, int current, int total) {
    text.Set(Format("{0}/{1}", current, total));
    image.SetPart(Part(current, total));
}
