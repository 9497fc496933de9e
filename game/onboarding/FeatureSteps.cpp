// What a team needs, each told once, when its page is opened for the first time. The last three end with a gift.

#include "game/api/Account.h"
#include "game/lobby/MainUIManager.h"
#include "game/onboarding/TutorialController.h"
#include "game/records/Account.h"
#include "game/records/League.h"
#include "game/records/Tactics.h"
#include "game/team/PageSetPlay.h"
#include "game/team/PageTeamOption.h"
#include "game/team/PopupCondition.h"
#include "game/team/PopupPlayer.h"
#include "game/team/PopupSetPlay.h"
#include "game/team/PopupTactics.h"
#include "game/team/PopupTacticsDetail.h"
#include "game/team/TeamPage.h"

using T = TutorialController;

/// The popup's cross. He closes it himself when he has seen what a level changes.
static Ref<Object> Cross(const PopUpController& popup) { return PartOf(Ref(&popup.object()), "btnX"); }

/// He may do what he likes in the popup. The tour goes on when he has closed it.
void TutorialController::LetHimClose(const PopUpController& popup, Step next) {
    LetHimChoose(Ref(&popup.object()));
    Await([&popup] { return !popup.IsOpen(); }, next, next);
}

// ---------------------------------------------------------------- Lessons with a gift

static Stored<bool>& IsToCome(int lesson) {
    Stored<bool>* const lessons[] = {&ToCome::tactics, &ToCome::setPlays, &ToCome::playOrder};
    return *lessons[lesson - 1];
}

bool TutorialController::BeginLesson(Lesson which) {
    if (!IsToCome(which) || !Begin()) return false;
    lesson = which;
    return true;
}

/// Whoever skips the rest gets the gift as well, or he would have to hear her out for it.
void TutorialController::EndLesson() {
    constexpr int gems = 10;
    const int learned = std::exchange(lesson, None);
    IsToCome(learned) = false;
    VX::Data::Account.cash += gems;
    VX::Http::Account::GetTutoReward(learned, Bind(&Hub(), [hub = &Hub()](int errorCode, const Json& reply) {
                                         // The club may have got them before, on another device or before a crash.
                                         if (errorCode <= 0 && reply["asset"]["cash"]) return;
                                         VX::Data::Account.cash -= gems;
                                         hub->UpdateGem();
                                     }));
    Hub().AnimationGet(VX::Data::RewardType::Gold, tapped, 5);
    End();
}

// ---------------------------------------------------------------- A tired or injured player

void TutorialController::PlayerCondition1() {
    if (!ToCome::care || !Begin()) return;
    ToCome::care = false;
    Tell("TUTO_063", &T::PlayerCondition2);
}

void TutorialController::PlayerCondition2() {
    SetFocus(Ref<Component>(&Hub().Get<TeamPage>().SelectMainTeamCondition()), &T::PlayerCondition3);
}

void TutorialController::PlayerCondition3() {
    Hub().Get<TeamPage>().OnClickCard(&Hub().Get<TeamPage>().SelectMainTeamCondition());
    SetFocus(Hub().Get<PopupPlayer>().tutoInjuryFocus, &T::PlayerCondition4);
}

void TutorialController::PlayerCondition4() {
    Hub().Get<PopupPlayer>().OnCondition();
    SetFocus(Hub().Get<PopupCondition>().ButtonUse, &T::PlayerCondition5);
}

void TutorialController::PlayerCondition5() {
    Hub().Get<PopupCondition>().OnUse();
    End();
}

// ---------------------------------------------------------------- Set plays

void TutorialController::InitSetPlayTuto() {
    if (!BeginLesson(SetPlays)) return;
    Chat("TUTO_049", &T::SetPlay1);
}

void TutorialController::SetPlay1() {
    Chat("TUTO_050", &T::SetPlay2);
    Mark(Hub().Get<PageSetPlay>().SlotButtonPosition);
}

void TutorialController::SetPlay2() { Chat("TUTO_051", &T::SetPlay3); }

void TutorialController::SetPlay3() {
    ShowPopManager("TUTO_060");
    SetFocus(Hub().Get<PageSetPlay>().list.front(), &T::SetPlay4);
    Promise(10);
}

/// She advises to buy a second level, so that he sees what coins do.
void TutorialController::SetPlay4() {
    Hub().Get<PageSetPlay>().list.front()->OnOpenPopup();
    PopupSetPlay& popup = Hub().Get<PopupSetPlay>();
    const bool knows = VX::Data::SetPlay.list.front()->level > 1;
    if (knows || !popup.IsAffordable())
        SetFocus(Cross(popup), &T::SetPlayEnd);
    else
        SetFocus(popup.btnUpgrade, &T::SetPlay5);
    LetHimClose(popup, &T::SetPlayEnd);
}

void TutorialController::SetPlay5() {
    Hub().Get<PopupSetPlay>().OnUpgrade();
    SetFocus(Cross(Hub().Get<PopupSetPlay>()), &T::SetPlayEnd);
    LetHimClose(Hub().Get<PopupSetPlay>(), &T::SetPlayEnd);
}

void TutorialController::SetPlayEnd() {
    if (Hub().Get<PopupSetPlay>().IsOpen()) Hub().Get<PopupSetPlay>().OnClose();
    EndLesson();
}

// ---------------------------------------------------------------- Who gets the ball

void TutorialController::InitOptionTuto() {
    if (!BeginLesson(PlayOrder)) return;
    Chat("TUTO_052", &T::Option1);
    Mark(Hub().Get<PageTeamOption>().panelSlots);
}

void TutorialController::Option1() {
    Chat("TUTO_053", &T::Option2);
    Mark(Hub().Get<PageTeamOption>().panelSlots);
}

/// He asks for the recommended order, or makes his own. If he leaves the page instead, the lesson comes again with the
/// next visit.
void TutorialController::Option2() {
    PageTeamOption& page = Hub().Get<PageTeamOption>();
    if (!page.IsShown()) return End();
    ShowPopManager("TUTO_061");
    SetFocus(page.RecommandPosition, &T::Option3);
    Promise(10);
    LetHimChoose(Ref(&page.object()));
    Await([&page] { return !page.IsShown() || page.IsEditing(); }, &T::Option3, &T::Option2);
}

void TutorialController::Option3() {
    PageTeamOption& page = Hub().Get<PageTeamOption>();
    if (!page.IsShown()) return End();
    if (!page.IsEditing()) page.RecommandButton();
    SetFocus(page.SavePosition, &T::OptionEnd);
    LetHimChoose(Ref(&page.object()));
    Await([&page] { return !page.IsShown() || !page.IsEditing(); }, &T::Option2, &T::Option2);
}

void TutorialController::OptionEnd() {
    Hub().Get<PageTeamOption>().OnSave();
    EndLesson();
}

// ---------------------------------------------------------------- Tactics

static PopupTacticsDetail& Attack() { return Hub().Get<PopupTacticsDetail>("popupTacticsDetailOff"); }

/// What the next rival's defenders gain against that attack.
static int Stopped(const std::shared_ptr<TacticsOffense>& attack) {
    const auto defence = TacticsDefense::Get(VX::Data::League.oppInfo->tactic_def);
    return defence ? defence->Bonus(attack->KEY) : 0;
}

static bool IsGood(const std::shared_ptr<TacticsOffense>& attack) {
    return !attack->IsLocked() && Stopped(attack) <= 0;
}

static bool IsInUse(const std::shared_ptr<TacticsOffense>& attack) {
    return attack->KEY == TacticsOffense::tacticsOffenseId;
}

/// The place in the list of the attack that the next rival stops least. It may be the one in use already.
static size_t BestAttack() {
    const auto& all = TacticsOffense::list;
    const auto rate = [](const auto& attack) { return std::tuple(!IsGood(attack), Stopped(attack), !IsInUse(attack)); };
    return size_t(std::ranges::min_element(all, {}, rate) - all.begin());
}

void TutorialController::InitTacticsTuto() {
    if (!BeginLesson(Tactics)) return;
    Chat("TUTO_042", &T::Tactics1);
    speaksBelow = true;
}

void TutorialController::Tactics1() {
    Hub().Get<PopupTactics>().toggleBtnArr.at(PopupTactics::offense)->Set(true);
    Chat("TUTO_043", &T::Tactics2);
    Mark(Hub().Get<PopupTactics>().tacticsOffense);
    speaksBelow = true;
}

void TutorialController::Tactics2() { Go(&T::Tactics3); }

/// She only asks him to choose when there is a better attack than the one in use. Otherwise she shows him what coins do
/// for that one.
void TutorialController::Tactics3() {
    const size_t best = BestAttack();
    if (!IsGood(TacticsOffense::list.at(best))) return Tactics6();  // the rival stops all that the club knows
    const Ref<Object> list = PartOf(Hub().Place<PopupTactics>(), "scrollView");
    list->Get<Scroll>()->SetPosition(1);  // the list may have been scrolled to the tactic in use
    ShowPopManager(IsInUse(TacticsOffense::list.at(best)) ? "TUTO_044" : "TUTO_059");
    const auto& rows = Hub().Get<PopupTactics>().list;
    SetFocus(rows.at(best), &T::Tactics4);
    const auto known = std::ranges::count_if(TacticsOffense::list, [](const auto& one) { return !one->IsLocked(); });
    LetHimChoose(list, Ref(&rows.at(size_t(known) - 1)->object()));  // the locked ones come last
    focusArrowUp->object().SetActive(false);                         // it would hide the row below
    speaksBelow = true;
    Await([] { return Attack().IsOpen(); }, &T::Tactics4, &T::Tactics3);
}

/// She advises him to use an attack that suits the next rival. When it is in use already, she advises to buy a second
/// level, so that he sees what coins do.
void TutorialController::Tactics4() {
    if (!Attack().IsOpen()) Hub().Get<PopupTactics>().list.at(BestAttack())->OnSelect();
    const auto& shown = Attack().attack;
    if (IsGood(shown) && Attack().btnUse->Interactable()) {
        ShowPopManager("TUTO_047");
        speaksAbove = true;
        SetFocus(Attack().btnUse, &T::Tactics4_Use);
    } else if (IsGood(shown) && shown->level == 1 && shown->needUpgrade()) {
        SetFocus(Attack().btnUpgrade, &T::Tactics5);  // without a word: she would hide what it beats and loses to
    } else {
        SetFocus(Cross(Attack()), &T::Tactics6);
    }
    LetHimClose(Attack(), &T::Tactics6);
}

void TutorialController::Tactics4_Use() {
    Attack().OnSelect();
    Wait(0.8f, &T::Tactics6);  // he sees that it is in use now
}

void TutorialController::Tactics5() {
    Attack().OnUpgrade();
    SetFocus(Cross(Attack()), &T::Tactics6);
    LetHimClose(Attack(), &T::Tactics6);
}

void TutorialController::Tactics6() {
    if (!Hub().Get<PopupTactics>().IsShown()) return End();  // he has gone to buy coins; the lesson comes again
    if (Attack().IsOpen()) Attack().ClosePopup();
    const Ref<Toggle>& defence = Hub().Get<PopupTactics>().toggleBtnArr.at(PopupTactics::defense);
    defence->Set(true);
    Chat("TUTO_045", &T::Tactics7);
    Mark(defence);
    speaksBelow = true;
}

void TutorialController::Tactics7() {
    Chat("TUTO_046", &T::Tactics8);
    Mark(Hub().Get<PopupTactics>().tacticsDefense);
    speaksBelow = true;
}

void TutorialController::Tactics8() { Go(&T::Tactics9); }

void TutorialController::Tactics9() {
    Tell("TUTO_048", &T::EndLesson);
    ShowGift("gift");
}
