/*
 * Fills and plays the page that celebrates a new club level. Open stores the callback and the
 * rewards, writes the texts and picks the unlock cards while the page is still off, then switches
 * it on. Shown starts Celebrate, a routine in real time that brings the parts in one after the
 * other and lets the user tap on only at its end. OnClose switches the page off and hands control
 * back through the stored callback. The rewards kept by Open are what Celebrate later turns over,
 * so both work on the same list.
 */
#include "game/match_screens/PageLevelUp.h"

#include "engine/canvas/Motions.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/Known.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"
#include "game/records/Built.h"
#include "game/records/Competitions.h"

namespace Data = VX::Data;
using MatchTexts::Main;

void LvupRewardInfo::Hide() { object().Get<Element>()->SetAlpha(0); }

// Fades the line in over 0.15 seconds and springs its mark. Hide changes only the alpha, so the
// line keeps its place until then.
void LvupRewardInfo::Appear() {
    PlayReal(FadeTo(object().Get<Element>(), 1, 0.15f));
    SpringIn(*ani, 0);
}

void LevelupUnlockContents::Show(const std::string& picture, const std::string& name, const std::string& kind) {
    object().SetActive(true);
    UnlockImage->SetPicture(picture);
    txtUnlockName->Set(name);
    txtUnlockText->Set(kind);
}

// The box must pass HasRoomFor: cards are filled only as far as there are places, but Celebrate
// turns one card for each reward. An empty box shows panelGifts instead of panelBox.
void PageLevelUp::Open(std::function<void()> closed, const std::vector<Data::RewardInfo>& box) {
    callback = std::move(closed);
    rewards = box;
    SetShown(panelBox, !rewards.empty());
    SetShown(panelGifts, rewards.empty());
    for (size_t place = 0; place < listReward.size(); place++) {
        SetShown(listReward[place], false);
        if (place < rewards.size()) listReward[place]->Fill(rewards[place]);
    }
    const int level = Data::Account.level;
    txtLevel->Set(std::to_string(level));
    txtDesc->Set(Main("DES_LVUP_ACCOUNT", level));
    // Celebrate counts up from this zero; when the level pays no dollars, it stays.
    txtLvupRewardDollar->Set("0");
    SetShown(lvupRewardList.back(), Data::Built.CountOwnBuilding() > 0);  // balls come from buildings
    ShowUnlocked(level);
    object().SetActive(true);
}

/// After his first match a new user hears only of two boosts. After the next ones, new tactics and set plays are shown
/// only once he has been taught what they are.
void PageLevelUp::ShowUnlocked(int level) {
    size_t place = 0;
    // All kinds of unlock share one row of cards, filled in the order of the calls. Once the cards
    // are used up, further calls do nothing, so set plays come before tactics and buildings when
    // room is short.
    const auto show = [&](const std::string& picture, const std::string& name, const std::string& kind) {
        if (place >= lvupUnlockContents.size()) return;
        lvupUnlockContents[place++]->Show(picture, name, kind);
    };
    if (Tour::IsFirstEvening()) {
        show("robot", kuJsonTable::getLocalData("Tuto_Lang", "TUTO_017"), Main("MENU_SUB_014"));
        show("bolt", kuJsonTable::getLocalData("Tuto_Lang", "TUTO_019"), Main("MENU_SUB_015"));
        return ShowCards(place);
    }
    // What isn't marked as still to come passes at once; the rest needs Known::Missions.
    const auto knows = [](bool isToCome) { return !isToCome || Known::Has(Known::Missions); };
    const std::string setPlay = Main("LVUP_DES_011") + (ToCome::setPlays ? ": " + Main("SETPLAY_EASIER") : "");
    for (const auto& play : Data::SetPlay.list)
        if (play->lv_lock == level && knows(ToCome::setPlays)) show(GameLook::SetPlay(play->id), play->Name(), setPlay);
    const bool knowsTactics = knows(ToCome::tactics);
    if (const auto attack = Data::Find(TacticsOffense::list, &TacticsOffense::UNLOCK_LV, level); attack && knowsTactics)
        show(GameLook::OffenseTactics(attack->KEY), attack->NAME(),
             kuJsonTable::getLocalData("Team_Lang", "TACTICS_TAB_OFF"));
    if (const auto defence = Data::Find(TacticsDefense::list, &TacticsDefense::UNLOCK_LV, level);
        defence && knowsTactics)
        show(GameLook::DefenseTactics(defence->KEY), defence->NAME(),
             kuJsonTable::getLocalData("Team_Lang", "TACTICS_TAB_DEF"));
    for (const auto& building : Data::Built.building)
        if (building->unlock_lv == level)
            show(GameLook::Building(building->building, 1), building->Name(), Main("LVUP_DES_012"));
    ShowCards(place);
}

// Show has already switched on the first cards, so only those from count on are hidden here. A
// count of 0 hides the whole panel.
void PageLevelUp::ShowCards(size_t count) {
    SetShown(panelUnlock, count > 0);
    for (size_t place = count; place < lvupUnlockContents.size(); place++) SetShown(lvupUnlockContents[place], false);
}

void PageLevelUp::Shown() {
    MainUIManager::ShowTabs(false);
    Celebrate();
}
void PageLevelUp::Hidden() { MainUIManager::ShowTabs(true); }

Routine PageLevelUp::Celebrate() {
    tapToContinue->SetActive(false);
    GameSound::Play("show_levelup");
    Text* dollars = txtLvupRewardDollar.Get();
    if (Data::LevelUpDollars() > 0)
        PlayReal(Count(dollars, 0, Data::LevelUpDollars(), 1,
                       [dollars](int64_t now) { dollars->Set(GameInfo::NumberToUnitString(uint64_t(now), 2)); }));
    for (const auto& [word, after] : {std::pair(lvUpText, 0.f), {txtLevel, 0.2f}}) {  // the number hits its ring
        Object* falling = &word->object();
        // A fall left over from an earlier showing would pull at the scale together with the new
        // one.
        Tween::KillOf(falling);
        falling->SetScale(0);
        Sequence()
            .Wait(after)
            .Call([falling = Ref(falling)] { falling->SetScale(3.5f); })
            .Then(ScaleTo(falling, glm::vec3(1), 0.3f).With(Ease::Soft))
            .Real()
            .Owner(falling);
    }
    SetShown(cheer, Match().isWin);  // confetti after a defeat would mock the user
    if (Match().isWin) MainUIManager::ShowFxConfetti();
    for (const Ref<LvupRewardInfo>& line : lvupRewardList) line->Hide();
    for (size_t place = 0; place < lvupUnlockContents.size(); place++)  // early, since he has to read them
        SpringIn(lvupUnlockContents[place]->object(), 0.6f + 0.15f * float(place));
    co_await RealSeconds(0.5f);
    for (size_t place = 0; place < rewards.size(); place++) {
        listReward[place]->Turn();
        Hub().Introduce(rewards[place].type, rewards[place].param);
    }
    if (Data::LevelUpDollars() > 0)
        Find<MainUIManager>()->AnimationGet(Data::RewardType::Dollar, imgLvupRewardDollar->Middle(), 5);
    co_await RealSeconds(0.5f);
    for (const Ref<LvupRewardInfo>& line : lvupRewardList) {
        line->Appear();
        co_await RealSeconds(0.16f);
    }
    tapToContinue->SetActive(true);
}

void PageLevelUp::OnClose() {
    if (!object().OwnActive()) return;
    object().SetActive(false);
    // The callback is emptied before it runs, so it may open this page again without losing the
    // new one. The check above makes a second tap harmless.
    if (const auto closed = std::exchange(callback, {})) closed();
}
