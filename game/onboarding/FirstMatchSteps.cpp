// The tour's first part, with the welcome, the way to the first match and what the user does in it; and the goodbye at
// the tour's end.

#include "engine/canvas/Motions.h"
#include "engine/services/Preferences.h"
#include "game/core/Format.h"
#include "game/core/GameInfo.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/home/EntryPopups.h"
#include "game/home/PanelMainPage.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/match_screens/CourtLabels.h"
#include "game/match_screens/GameStart.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/match_screens/PopupAuto.h"
#include "game/onboarding/TutorialController.h"
#include "game/records/AdReward.h"
#include "game/records/Reward.h"
#include "game/shop/ShopNew.h"
#include "game/team/PopupPlayer.h"

using T = TutorialController;

namespace {

constexpr float cheers = 1.1f;  // seconds after a basket in which nothing hides it
constexpr float proud = 2;      // the same after the first basket that he has called
constexpr float aMatch = 2000;  // seconds that a match takes at most, with its questions to him
constexpr int forABoost = 10;   // gems

/// Shows or hides the row of buttons below his five. It is for matches without her; while it is hidden, the five have
/// more room.
void ShowBoosts(bool on) { Tab().tutobtnlist.front()->object().Parent()->Parent()->SetActive(on); }

/// Returns one of his men on the court, the best at 0. After the last one, it begins again with the best.
Player& Talent(int place) {
    std::vector<Ref<Player>> all = Match().me.players;
    std::ranges::stable_sort(all, std::greater{},
                             [](const Ref<Player>& man) { return std::pair(man->stat().GRADE, man->stat().OVERALL); });
    return *all[size_t(place) % all.size()];
}

/// Makes a man's skill ready.
void Heat(Player& man) {
    man.condition.ChargeSkill();
    MatchView::Get().UpdateCard(man);
}

}  // namespace

// ---------------------------------------------------------------- Home

void TutorialController::InitGameStart() {
    if (!Begin()) return;
    PanelIngame::knowsSkills = true;  // so that only she explains skills
    Reveal(Hub().bottomButtonPlay);
    Wait(1, &T::GameStart1);
}

void TutorialController::GameStart1() {
    Log("TUTO_2_GAME_001-1");
    PopupPlayer::bTuto = true;
    Tab().MovePage(PlayPageFlow::MainPage);
    Chat("TUTO_007", &T::GameStart2);
}

void TutorialController::GameStart2() {
    Log("TUTO_2_GAME_001");
    Go(&T::GameStart3);
}

void TutorialController::GameStart3() {
    Log("TUTO_2_GAME_002");
    Go(&T::GameStart4);
}

void TutorialController::GameStart4() {
    Log("TUTO_2_GAME_002-2");
    Chat("TUTO_068", &T::GameStart5);
}

void TutorialController::GameStart5() {
    Log("TUTO_2_GAME_002-3");
    Tab().MovePage(PlayPageFlow::MainPage);
    ShowPopManager("TUTO_069");
    SetFocus(Tab().Get<PanelMainPage>().btnRegularGame, &T::GameStart6);
}

// ---------------------------------------------------------------- Before the match

void TutorialController::GameStart6() {
    Log("TUTO_2_GAME_003");
    constexpr float arrival = 1;  // of both clubs
    Tab().Get<PanelMainPage>().OnRegularMode();
    const Step reached = Reached(&T::GameStart6, &T::GameStart10);  // before the game was closed
    Wait(arrival, reached == &T::GameStart6 ? &T::GameStart6_Clubs : reached);
}

void TutorialController::GameStart6_Clubs() {
    Chat("TUTO_010", &T::GameStart7);
    Mark(Tab().Get<GameStart>().rectTUTOTopPanel);
}

void TutorialController::GameStart7() {
    Log("TUTO_2_GAME_004");
    Go(&T::GameStart8);
}

void TutorialController::GameStart8() {
    Log("TUTO_2_GAME_005");
    Chat("TUTO_012", &T::GameStart9);
}

void TutorialController::GameStart9() {
    Log("TUTO_2_GAME_006");
    Go(&T::GameStart10);
}

void TutorialController::GameStart10() {
    Log("TUTO_2_GAME_008");
    ShowPopManager("TUTO_014");
    SetFocus(Tab().Get<GameStart>().rectTUTOBtnStart, &T::GameStart11);
}

/// If the game was closed in the middle of the match, the tour goes on from there.
void TutorialController::GameStart11() {
    Log("TUTO_2_GAME_009");
    GameInfo::LogEvent("TUTO_GAMESTART");
    ShowBoosts(false);
    Tab().OnGameStart();
    Await([] { return GameInfo::IsPlaying(); }, &T::TipOff, &T::GameStart10);
}

/// The first attack is worth seeing: a skill, which never misses. She is silent until the user has seen the ball go in.
void TutorialController::TipOff() {
    constexpr float atMost = 30;
    Tour::holdsMatch = true;   // until he has called a man
    Tab().DisableAutoSkill();  // it may still be on from an earlier club on this device
    Talent(1).condition.UseSkillImmediately();
    AwaitPause([] { return Match().me.point > 0; }, Reached(&T::GameStart12, &T::OwnShots), &T::GameStart10, cheers,
               atMost);
}

// ---------------------------------------------------------------- A skill

void TutorialController::GameStart12() {
    Log("TUTO_2_GAME_011");
    Match().me.calledPoints = 0;  // the tour has called the first basket, not he
    Chat("TUTO_015", &T::GameStart13);
    Mark(Ref<Object>(Tab().Get<PanelIngame>().players.front()->object().Parent()));
}

void TutorialController::GameStart13() { Chat("TUTO_016", &T::GameStart14); }

void TutorialController::GameStart14() {
    Log("TUTO_2_GAME_012");
    Chat("TUTO_056", &T::UseSkill1);
}

/// She asks for his tap right before an attack of his side, which waits for him, so that he sees at once what the tap
/// does. One man's skill is ready for this, however short the match has been.
void TutorialController::UseSkill1() {
    const auto isNext = [] { return IsPause() && !Manager().IsPlayerTurn(); };
    if (!isNext()) {
        said = popManager->object().OwnActive();  // her words stay until he has read them
        chats = false;
        return AwaitPause(isNext, &T::UseSkill1, &T::UseSkill1, 0, aMatch);
    }
    Log("TUTO_2_GAME_013");
    const auto& men = Match().me.players;
    const auto hot = std::ranges::find_if(men, [](const Ref<Player>& man) { return man->condition.SkillRatio() >= 1; });
    player = hot == men.end() ? Ref(&Talent(0)) : *hot;
    Heat(*player);
    ShowPopManager("TUTO_057");
    SetFocus(Ref<Component>(Tab().Get<PanelIngame>().CardOf(*player)), &T::UseSkill2);
    LetHimPlay();
    Await([] { return Match().me.HasCalledSkill(); }, &T::UseSkill2, &T::UseSkill1, 0, aMatch);
    awaited.holdsAttack = true;
}

/// He has called this shot, so nothing hides it, nor the cheers.
void TutorialController::UseSkill2() {
    constexpr float twoPossessions = 40;
    const PlayInfo& me = Match().me;
    if (!me.skillPlayers.empty())
        player = me.skillPlayers.front();
    else if (std::ranges::count(me.players, player) == 0)
        return UseSkill1();  // he has just been substituted
    else
        player->condition.UseSkillImmediately();
    Log("TUTO_2_GAME_014_USESKILL");
    Tour::holdsMatch = false;
    txtDescImg->SetActive(true);
    // Counts the points of all called shots, since the man himself may be on the bench by then.
    const auto hasScored = [man = player, before = me.calledPoints] {
        return !man->condition.fxSkill && Match().me.calledPoints > before;
    };
    AwaitPause(hasScored, &T::UseSkill3, &T::UseSkill3, proud, twoPossessions);
    LetHimPlay();
}

/// Shows the man's card enlarged while its two bars fill. No tap leads on before they are full, since it would be meant
/// for another man's card.
void TutorialController::UseSkill3() {
    constexpr float filling = 1.5f;
    Log("TUTO_2_GAME_015");
    txtDescImg->SetActive(false);
    PanelBlockSkillBG->SetActive(true);
    targetPlayerThum->RenewalInit(*player);
    for (const Ref<Image>& bar :
         {Ref<Image>(targetPlayerThum->guageStamina), Ref<Image>(targetPlayerThum->skillGauge)}) {
        bar->SetPart(0);
        PlayReal(FillTo(bar.Get(), 1, filling));
    }
    ShowPopManager("TUTO_058");
    LeadTo(&T::OwnShots);  // the match waits
    panelBlock->SetActive(true);
    AwaitSight([this] { return Clock::realNow > begun + filling; }, &T::OwnShots, &T::OwnShots);
}

/// From now on the user calls the shots, and she doesn't interrupt him until the last one.
void TutorialController::OwnShots() { PlayOn(); }

/// The skill's play begins and shows its name, where the tour's own caption has been.
void TutorialController::OnSkillPlay() { txtDescImg->SetActive(false); }

void TutorialController::OnAttack() {
    if (ToCome::ownMatch && !Tour::IsFirstEvening()) ToCome::ownMatch = false;
}

void TutorialController::OnLastShot() {
    if (Tour::running && std::exchange(lastAsked, IngameInfo::quater) != IngameInfo::quater) Go(&T::LastShot);
}

// ---------------------------------------------------------------- What would play for him

/// The page of his new level has already explained automatic skills and the faster match. So these steps say nothing
/// and lead on at once; two of them bring him their gems.
void TutorialController::PassOver(const char* event, Step next, int gems) {
    Log(event);
    if (gems > 0) GetReward(gems);
    Go(next);
}

void TutorialController::AutoSkill1() { PassOver("TUTO_2_GAME_016", &T::AutoSkill2); }
void TutorialController::AutoSkill2() { PassOver("TUTO_2_GAME_017_AUTOSKILL", &T::AutoSkill3, forABoost); }
void TutorialController::AutoSkill3() { PassOver("TUTO_2_GAME_018", &T::SpeedUp1); }
void TutorialController::SpeedUp1() { PassOver("TUTO_2_GAME_020", &T::SpeedUp2); }
void TutorialController::SpeedUp2() { PassOver("TUTO_2_GAME_021_SPEEDUP", &T::SpeedUp3, forABoost); }
void TutorialController::SpeedUp3() { PassOver("TUTO_2_GAME_022", &T::SpeedUp4); }
void TutorialController::SpeedUp4() { PassOver("TUTO_2_GAME_023", &T::Team0); }

// ---------------------------------------------------------------- The rest of the match

/// Lets him play to the end of the match. His team and the shop come when he has seen what he has won.
void TutorialController::PlayOn() {
    Tour::holdsMatch = false;
    LetHimPlay();
    Await([] { return !GameInfo::IsPlaying(); }, &T::LastShots, &T::LastShots, 0, aMatch);
}

/// Goes on with a match during which the game was closed, from its last break on.
void TutorialController::BackToMatch() {
    Hub().bottomButtonPlay->Set(true);
    ShowBoosts(false);
    // Earlier versions of the game showed him both boosts in the break. He couldn't switch them off here.
    Tab().DisableAutoSkill();
    Tab().SwitchSpeedUp(false);
    Go(Reached(&T::GameStart12, &T::OwnShots));
}

void TutorialController::LastShots() {
    Tour::holdsMatch = inMatch = false;
    Match().me.Recharge();
    Await([] { return !GameInfo::IsPlaying(); }, &T::Applause, &T::Applause, 0, aMatch);
    LetHimPlay();
}

/// The user chooses who takes the last shot. If he has called a man while the rivals had the ball, that man takes it,
/// unless the match would be lost even if he scored: then the user chooses again.
void TutorialController::LastShot() {
    Tour::holdsMatch = inMatch = true;
    const PlayInfo& me = Match().me;
    if (!me.skillPlayers.empty() && Match().Lead() + me.skillPlayers.front()->condition.SkillPoint() < 0)
        me.skillPlayers.front()->condition.TakeCallBack();
    if (!me.skillPlayers.empty()) {
        ShowPopManager("TUTO_071");
        LetHimPlay();
        Mark(Ref<Component>(Tab().Get<PanelIngame>().CardOf(*me.skillPlayers.front())));
        return Wait(reading, &T::LastShots);
    }
    ShowPopManager("TUTO_070");
    LetHimPlay();
    if (!me.CanCall()) Heat(Talent(0));
    Await([] { return !Match().me.skillPlayers.empty(); }, &T::LastShots, &T::LastShots, 0, aMatch);
}

/// First he sees what he has won, on several pages. The top bar above them can't be used yet.
void TutorialController::Applause() {
    const glm::vec2 whole = stage->Get<Element>()->Size();
    LeaveFree({{0, 0}, {whole.x, AreaOf(*Hub().toGold->Get<Element>()).low.y}});
    panelRest->SetActive(false);
    panelFree->SetActive(true);
    Await([] { return !Tab().IsMatchOn(); }, &T::AutoSkill1, &T::AutoSkill1, 0, aMatch);
}

void TutorialController::TutoDone() {
    Log("TUTO_2_GAME_046");
    End();
    if (popupTutoDone->IsOpen()) return;
    MainUIManager::ShowFxConfetti();
    txtLastGems->Set(Format("+{0:n0}", int(Tour::owedGems)));
    const auto done = [self = Ref(this)](bool plays) {
        if (self) self->OnTutoDone(plays);
    };
    // Before a match, the button also begins it. The cross leaves him on that page.
    const bool isMatchNext = IsWatched(Tab().Get<GameStart>().object());
    popupTutoDone->Open(std::bind(done, isMatchNext), std::bind(done, false));
    if (isMatchNext) popupTutoDone->SetBtnOkName(kuJsonTable::getLocalData("Main_Lang", "BTN_START"));
    // She only promises a player for tomorrow when tomorrow's gift is chips.
    const bool comes = !tomorrow->chips.empty();
    SetShown(tomorrow, comes);
    txtGoodbye->Set(kuJsonTable::getLocalData("Tuto_Lang", comes ? "TUTO_DONE_TOMORROW" : "TUTO_DONE_DESC"));
}

void TutorialController::Forget() {
    for (const char* key : {"TUTORIAL", "TUTORIAL2", "TUTORIAL_NOADS", "TUTORIAL_LESSON", "TUTORIAL_GEMS",
                            "TeamUpgradTuto", "ShopHatBuy", "ShopPlayerGet", "TeamPlayerWear"})
        Preferences::Delete(key);
    PopupPlayer::bTuto = false;
    // Also for a user who leaves the tour before he has seen both currencies.
    for (const int money : {VX::Data::RewardType::Gold, VX::Data::RewardType::Dollar}) Known::Meet(money);
    Preferences::Save();  // at once: after a crash the tour would begin again
}

/// Hands over the last gems. From now on the lobby grows with his matches. `plays`: the next one begins at once.
void TutorialController::OnTutoDone(bool plays) {
    Log("TUTO_2_GAME_047_DONE");
    GameInfo::LogEvent("TUTO_DONE");
    End();
    PopupPlayer::bGuidePopup = false;
    ShopNew::bFirstVisiting = false;
    ShopNew::bSecondVisiting = true;
    if (!ToCome::signing) ShopPanelDraft::isNoticeDue = true;
    KeepNewsForTomorrow();  // he has been told enough for one day
    Forget();
    Reveal(Hub().bottomButtonBuilt);
    Hub().UpdateAlarm();
    ShowBoosts(true);
    Tab().UpdateGuideMission();
    OfferBetter();
    if (!plays) return Hub().AnimationGet(VX::Data::RewardType::Gold, popupTutoDone->Get<Element>()->Middle(), 5);
    Hub().UpdateGem();
    Tab().OnGameStart();
}

// ---------------------------------------------------------------- In a later match: a tired starter leaves the court

/// She has said that he will win the next match without her, so she stays away for some matches.
void TutorialController::InGameChangePlayer1() {
    constexpr int alone = 3;  // matches, with the first one
    const bool seen = Tab().Get<PanelIngame>().IsCourtFree() && !Hub().PlaysUnseen() && !AutoGameManager::IsOn();
    if (!ToCome::substitution || UserInfo::PlayCount < alone || !seen || !Begin()) return;
    ToCome::substitution = false;
    inMatch = Tour::holdsAttack = true;
    Tell("TUTO_064", &T::InGameChangePlayer2);
    LetHimCall();
    Wait(reading, &T::InGameChangePlayer2);  // he may be away
    const auto isOut = [](const Ref<PlayerThum>& card) {
        return std::ranges::count(Match().me.players, card->player) == 0;
    };
    const auto& cards = Tab().Get<PanelIngame>().players;
    if (const auto his = std::ranges::find_if(cards, isOut); his != cards.end()) Mark(*his);
}

void TutorialController::InGameChangePlayer2() { End(); }

// ---------------------------------------------------------------- A step that nothing leads to

void TutorialController::AutoSkill4() {
    Log("TUTO_2_GAME_019");
    Hub().Get<PopupAuto>().OnUse();
    Tell("TUTO_018", &T::SpeedUp1);
}
