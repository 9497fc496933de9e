#include "game/onboarding/TutorialController.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Touches.h"
#include "engine/services/Preferences.h"
#include "engine/text/Letters.h"
#include "game/api/Account.h"
#include "game/api/NetworkManager.h"
#include "game/core/GameInfo.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ObjectManager.h"
#include "game/core/PageBase.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/GameStart.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/Reward.h"
#include "game/team/PageRankUp.h"
#include "game/team/TeamPage.h"

using T = TutorialController;
using VX::Data::RewardType;

namespace {

/// `Tour::lesson` is a place in this list. When the game is started again, the tour goes on from there.
constexpr T::Step lessons[] = {&T::GameStart1,  &T::GameStart2,  &T::GameStart3,  &T::GameStart4,
                               &T::GameStart5,  &T::GameStart6,  &T::GameStart7,  &T::GameStart8,
                               &T::GameStart9,  &T::GameStart10, &T::GameStart12, &T::GameStart13,
                               &T::GameStart14, &T::UseSkill1,   &T::OwnShots,    &T::Team0};
/// The events that other screens tell the tour, and what it does then. Most begin a lesson, if that is still to come.
const std::map<Tour::Event, T::Step> answers{{Tour::SetPlaysOpened, &T::InitSetPlayTuto},
                                             {Tour::PlayOrderOpened, &T::InitOptionTuto},
                                             {Tour::TacticsOpened, &T::InitTacticsTuto},
                                             {Tour::SpecialGamesOpened, &T::RenewalEventGameGuideStart},
                                             {Tour::ChipShopOpened, &T::SecondVisitDraft},
                                             {Tour::MatchAhead, &T::InitBuiltTuto},
                                             {Tour::StarterUnfit, &T::PlayerCondition1},
                                             {Tour::LeagueMissionsOffered, &T::InitLeagueMission},
                                             {Tour::StarterReplaced, &T::InGameChangePlayer1},
                                             {Tour::AttackBegins, &T::OnAttack},
                                             {Tour::LastShotAhead, &T::OnLastShot},
                                             {Tour::SkillPlayed, &T::OnSkillPlay}};

constexpr double unread = 0.7;  // seconds in which no tap takes her words away

int Place(T::Step step) { return int(std::ranges::find(lessons, step) - std::begin(lessons)); }

}  // namespace

Ref<Object> PartOf(const Ref<Object>& screen, std::string_view name, size_t place) {
    Ref<Object> found;
    const auto look = [&](Object& part) {
        const bool called =
            part.name == name || part.name.starts_with(std::string(name) + ".");  // a text's key may follow
        if (called && place-- == 0) found = &part;
    };
    if (screen) screen->Each(look);
    return found;
}

// ---------------------------------------------------------------- Beginning and end

void TutorialController::Created() {
    Tour::running = Tour::holdsMatch = Tour::holdsAttack = false;
    Tour::reading = 0;
    Tour::listener = [self = Ref(this)](Tour::Event event, std::function<void()> then) {
        if (self) self->Listen(event, std::move(then));
    };
}

void TutorialController::Started() {
    if (!Tour::IsFirstEvening() || !Find<NetworkManager>()) return;  // a mere picture of the lobby has no network
    Reveal(Hub().bottomButtonPlay);
    if (Tour::IsAhead() || !Begin()) return;
    Wait(1, &T::ThenSecondTutoStart);
}

void TutorialController::Listen(Tour::Event event, std::function<void()> then) {
    const bool idle = !Tour::running, ofPage = event < Tour::StarterUnfit;
    if (!ofPage || !GameInfo::IsPlaying()) (this->*answers.at(event))();
    if (!then) return;
    if (!Tour::running || !(idle || afterwards)) return then();
    afterwards = [first = std::move(afterwards), then = std::move(then)] {
        if (first) first();
        then();
    };
}

bool TutorialController::Begin() {
    if (Tour::running || (!Tour::IsFirstEvening() && PopUpController::IsAnyOpen())) return false;  // the next time
    Tour::running = true;
    stage->SetActive(true);
    for (const Ref<Object>& part : {Ref(&focus->object()), Ref(&popManager->object()), txtDescImg})
        part->SetActive(false);
    Go(nullptr);
    return true;
}

void TutorialController::End() {
    Go(nullptr);
    Tour::running = Tour::holdsMatch = Tour::holdsAttack = inMatch = false;
    Tour::reading = 0;
    lesson = None;
    stage->SetActive(false);
    if (afterwards) std::exchange(afterwards, {})();
    OfferBetter();
    Find<Lobby>()->CheckPopup();
}

void TutorialController::OfferBetter() {
    if (auto* page = Tab().IfMade<GameStart>()) page->UpdateStar();
    if (auto* page = Hub().IfMade<TeamPage>()) page->better->Ask();
}

void TutorialController::ThenSecondTutoStart() {
    PopUpController::CloseAllPopup();
    PageBase::CloseAll();
    Step step = &T::Draft13;
    if (GameInfo::IsPlaying()) {
        step = &T::BackToMatch;
    } else if (Tour::bFirstMatch && Tour::lesson < Place(&T::Team0)) {
        Hub().bottomButtonPlay->Set(true);
        step = Reached(&T::GameStart1, &T::GameStart5);
    } else if (ToCome::levelUp) {
        step = &T::Team0;
    } else if (ToCome::hat) {
        step = &T::Draft1;
    } else if (ToCome::signing) {
        step = &T::Draft7;
    }
    Wait(0.5f, step);
}

void TutorialController::QuitTutorial() {
    if (lesson) return EndLesson();
    if (IsInTown()) return BuiltLeft();
    if (!Tour::IsFirstEvening() || !ToCome::hat) return;
    OnTutoDone();
    Hub().bottomButtonTeam->Set(true);
}

/// Offers that step once more, but only a few times, since the server may go on refusing it.
void TutorialController::TryAgain(Step before) {
    constexpr int most = 5;
    tries = before == tried ? tries + 1 : 1;
    tried = before;
    if (before && tries <= most) return Go(before);
    tries = 0;
    Recover();
}

/// The screen that she speaks of hasn't come. The first evening goes back to the last thing that he has done, but only
/// a few times. Other lessons end, and begin anew with the next visit to their page.
void TutorialController::Recover() {
    constexpr int most = 3;
    if (Hub().bottomButtonBuilt->IsOn()) ToCome::town = 0;  // or she would ask before each match
    if (!Tour::IsFirstEvening()) return End();
    if (++recoveries > most) return OnTutoDone();
    Go(&T::ThenSecondTutoStart);
}

// ---------------------------------------------------------------- Steps

TutorialController::Step TutorialController::Reached(Step from, Step to) {
    return lessons[std::clamp(int(Tour::lesson), Place(from), Place(to))];
}

void TutorialController::Go(Step step) {
    if (const int lesson = Place(step); lesson < int(std::size(lessons))) {
        inMatch = lesson >= Place(&T::GameStart12) && lesson < Place(&T::Team0);
        if (lesson > Tour::lesson) Tour::lesson = lesson;
    }
    if (marked) tapped = marked->Middle();
    const Ref<Element> before = marked;
    const double since = begun;
    nextCallback = {};
    marked = room = nullptr;
    awaited = {};
    said = hold = speaksBelow = speaksAbove = false;
    begun = Clock::realNow;
    for (const Ref<Object>& part : {Ref(&focus->object()), Ref(&btnUpgrade->object()), Ref(&popReward->object()),
                                    panelBlock, panelNext, panelFree, popContinue, panelPromise, PanelBlockSkillBG})
        part->SetActive(false);
    panelRest->SetActive(true);  // nothing else can be touched
    if (step) Guarded([&] { (this->*step)(); }, "a step of the tour");
    if (marked && marked == before) begun = since;  // a tap there is never too early, since he has seen it all the time
    if (said) return;
    lines = 0;
    chats = false;
    popManager->object().SetActive(false);
}

void TutorialController::OnContinue() {
    // A tap that comes too early was meant for what was there before. Where a tap anywhere leads on, he must also have
    // had time to see her words, unless he only hurries her.
    const bool anywhere = panelNext->OwnActive() || popContinue->OwnActive(), hurries = chats;
    const double tooSoon = anywhere && inMatch    ? 1
                           : anywhere && !hurries ? unread
                                                  : 0.5,
                 since = anywhere && !hurries ? std::max(begun, spoken) : begun;
    const bool listens = hurries && lines > 1, onWords = IsOnWords(Touches::Place());
    if (!nextCallback || (!listens && Clock::realNow - since < tooSoon)) return GameSound::Play(GameSound::none);
    do std::exchange(nextCallback, {})();
    while (hurries && chats && nextCallback);
    // He needn't wait until she has finished to use the part that she leads to.
    const bool asks = hurries && nextCallback && marked && focusArrowUp->object().OwnActive();
    if (asks && !onWords && marked->Covers(Touches::Place())) std::exchange(nextCallback, {})();
}

void TutorialController::OnWrongTap() {
    Object* frame = &focus->object();
    if (popContinue->OwnActive() || (frame->Active() && nextCallback && MeansFocus())) return OnContinue();
    GameSound::Play(inMatch ? GameSound::none : "sport-golf-putt2");
    if (auto* pools = Find<ObjectManager>())
        pools->ActivateObject("FxTapped", glm::vec3(Touches::Place(), 0), 1, Hub().effectPanel.Get());
    if (!frame->Active()) return;
    Object* hand = &focusArrowUp->object();
    for (const auto& [part, size] : {std::pair(frame, 1.08f), std::pair(hand, 1.5f)}) {  // both beat once
        Tween::KillOf(part);
        Sequence()
            .Then(ScaleTo(part, glm::vec3(size), 0.12f))
            .Then(ScaleTo(part, glm::vec3(1), 0.25f).With(Ease::Soft))
            .Real()
            .Owner(part);
    }
    if (said && inMatch && IsPause()) Appear();  // her words may have been hidden so that he sees the court
}

/// He taps on her bubble, and means neither what lies behind it nor the part that she points to. Where he has a choice,
/// she makes way so that he can see it; she moves to the other end of the screen if nothing else explains the frame. In
/// a match the tap says that he has read her words, and the next attack begins.
void TutorialController::OnWords() {
    if (panelNext->OwnActive() || popContinue->OwnActive()) return OnContinue();
    const bool explains = focus->object().OwnActive(),
               waits = inMatch ? explains && IsPause() : !panelFree->OwnActive();
    if (waits) return OnWrongTap();
    if (Clock::realNow - spoken < unread) return GameSound::Play(GameSound::none);
    if (inMatch || !explains || focusArrowUp->object().OwnActive()) return popManager->object().SetActive(false);
    speaksAbove = !speaksAbove;
    speaksBelow = !speaksAbove;
    lines = 1;  // she jumps there, or she would cross what he can tap
}

/// He taps on her, or she has just gone.
void TutorialController::OnHerPlace() {
    popManager->object().OwnActive() ? OnWords() : GameSound::Play(GameSound::none);
}

void TutorialController::Log(const char* event) { VX::Http::Account::EventLog(event, VX::Http::Account::bUnique); }

void TutorialController::ShowPopManager(const char* name, const char* table) {
    constexpr float shortest = 3, look = 1, aLetter = 0.05f;
    const std::string words = kuJsonTable::getLocalData(table, name);
    reading = std::max(shortest, look + aLetter * float(CountToRead(words)));
    txtPopText->Set(std::exchange(chats, false) ? txtPopText->Get() + "\n" + words : words);
    said = true;
    lines++;
    panelBlock->SetActive(!inMatch);  // the court stays visible
    Appear();
}

void TutorialController::Appear() {
    spoken = Clock::realNow;
    Object& bubble = popManager->object();
    if (bubble.OwnActive()) return Speak();
    bubble.SetActive(true);
    popManager->Play("PopManager");
}

void TutorialController::Speak() {
    spoken = Clock::realNow;
    popManagerAni->Speak(txtPopText->Get());
}

void TutorialController::LeadTo(Step then) {
    nextCallback = {};
    if (then) nextCallback = [this, then] { Go(then); };
}

void TutorialController::ActiveNext(Step then) {
    LeadTo(then);
    panelNext->SetActive(true);
    popContinue->SetActive(said);
}

void TutorialController::Tell(const char* name, Step then) {
    ShowPopManager(name);
    ActiveNext(then);
}

void TutorialController::Chat(const char* name, Step then) {
    // The next words come before he can have read these, since these stay in the bubble. In a match they come almost as
    // fast.
    const float breath = inMatch ? 0.4f : 0.3f, aLetter = inMatch ? 0.02f : 0.015f;
    ShowPopManager(name);
    LeadTo(then);
    panelNext->SetActive(true);
    Wait(breath + aLetter * float(CountToRead(kuJsonTable::getLocalData("Tuto_Lang", name))), then);
    chats = true;
}

void TutorialController::Mark(const Ref<Component>& part) { Mark(part ? Ref(&part->object()) : Ref<Object>()); }
void TutorialController::Mark(const Ref<Object>& part) {
    marked = part ? part->Get<Element>() : nullptr;
    place = {};
    focusArrowUp->object().SetActive(false);
    if (chats && !inMatch) awaited.seconds += 1.2f;  // time for a look at the marked part before she goes on
}

void TutorialController::SetFocus(const Ref<Component>& part, Step then) {
    SetFocus(part ? Ref(&part->object()) : Ref<Object>(), then);
}
void TutorialController::SetFocus(const Ref<Object>& part, Step then) {
    Mark(part);
    LeadTo(then);
    focusArrowUp->object().SetActive(true);
}

void TutorialController::LetHimChoose(const Ref<Object>& part, const Ref<Object>& last) {
    room = part->Get<Element>();
    panelBlock->SetActive(false);
    roomEnd = last ? last->Get<Element>() : nullptr;
    OpenRoom();
    panelFree->SetActive(true);
}

void TutorialController::Promise(int gems) {
    txtPromise->Set(Format("+{0:n0}", gems));
    panelPromise->SetActive(true);
}

void TutorialController::ShowGift(const char* picture) {
    popReward->SetPicture(picture);
    popReward->object().SetActive(true);
}

void TutorialController::Wait(float seconds, Step then) {
    awaited = {};
    awaited.seconds = seconds;
    awaited.next = then;
}

void TutorialController::Await(std::function<bool()> ready, Step then, Step otherwise, float after, float patience) {
    Wait(after, then);
    awaited.ready = std::move(ready);
    awaited.otherwise = otherwise;
    awaited.patience = patience;
}
void TutorialController::AwaitSight(std::function<bool()> ready, Step then, Step otherwise) {
    Await(std::move(ready), then, otherwise);
    awaited.needsTap = true;
}
void TutorialController::AwaitPause(std::function<bool()> ready, Step then, Step otherwise, float after,
                                    float patience) {
    Await(std::move(ready), then, otherwise, after, patience);
    awaited.inPause = true;
}

void TutorialController::GetReward(int gems) {
    const int left = Tour::owedGems;
    if (left < gems) return;  // she handed them over before the game was closed
    Tour::owedGems = left - gems;
    const bool promised = panelPromise->OwnActive();
    Hub().AnimationGet(RewardType::Gold, promised ? panelPromise->Get<Element>()->Middle() : tapped, 5);
}

void TutorialController::LetHimPlay() {
    Area free = AreaOfFive();  // and the court above the five, where he may be asked something in a break
    free.high.y = AreaOf(*PartOf(Ref(&Tab().Get<PanelIngame>().object()), "news")->Get<Element>()).low.y;
    LeaveFree(free);
    panelRest->SetActive(false);
    panelFree->SetActive(true);
}

void TutorialController::LetHimCall() {
    constexpr float badge = 60;  // above a card that is ready
    const Area five = AreaOfFive(), boosts = AreaOf(*Tab().tutobtnlist.front());
    LeaveFree({boosts.low, five.high + badge});
    panelNext->SetActive(false);
    panelRest->SetActive(false);
    panelFree->SetActive(true);
}

void TutorialController::Reveal(const Ref<Toggle>& last) {
    const MainUIManager& hub = Hub();
    bool seen = true;
    for (const Ref<Toggle>& tab : {hub.bottomButtonPlay, hub.bottomButtonTeam, hub.bottomButtonShop,
                                   hub.bottomButtonRank, hub.bottomButtonBuilt}) {
        tab->Get<Element>()->SetAlpha(seen ? 1 : 0);
        if (tab == last) seen = false;
    }
}

// ---------------------------------------------------------------- Each frame

void TutorialController::LateFrame() {
    if (!Tour::running) return stage->SetActive(false);
    const bool interrupted = IsInterrupted();
    stage->SetActive(!interrupted);
    if (!interrupted && !GoOn()) PlaceFocus();
    PlaceQuit();
    ClearCourt();
    KeepHerPlace();
    const bool speaks = inMatch && popManager->object().OwnActive();
    const float more = chats ? 1.2f : 0;  // seconds, until she begins her last sentence
    Tour::reading = speaks ? std::max(float(spoken + reading - Clock::realNow), 0.f) + more : 0;
    Tour::holdsAttack = HoldsAttack();
}

/// He has played and seen what he has won, and may want to look round by himself. Later lessons can be left, too.
bool TutorialController::MayQuit() const {
    const bool evening = Tour::IsFirstEvening() && Tour::lesson >= Place(&T::Team0) && ToCome::hat;
    const bool free = IsInTown() || ((evening || lesson) && !PopUpController::IsAnyOpen());
    return free && !IsBusy();
}

/// She shows him the town. No other part of the tour is told there.
bool TutorialController::IsInTown() { return Tour::running && Hub().bottomButtonBuilt->IsOn(); }

/// Above the town itself, his balances leave no room in the top bar.
void TutorialController::PlaceQuit() {
    constexpr glm::vec3 belowBar{0, -120, 0};
    btnQuit->SetActive(MayQuit());
    const bool below = IsInTown() && !PageBase::Front();
    btnQuit->SetPosition(btnQuit->RestingPlace() + (below ? belowBar : glm::vec3(0)));
}

/// An attack is over, with its free throws. The break after a quarter doesn't count, since the club holds its huddle
/// there, unless the match waits for her.
bool TutorialController::IsPause() {
    const PosetionManager& match = Manager();
    return match.IsPosetionEnded() && match.freeThrowCount <= 0 &&
           (Tour::holdsMatch || IngameInfo::posetion < IngameInfo::totalPosetion);
}

/// Her words cover the players. So they disappear when he has read them and the next attack begins. They come back when
/// he taps elsewhere in a pause, or when he takes long. The frame stays.
void TutorialController::ClearCourt() {
    constexpr double pause = 30;
    if (!said || !inMatch || (!nextCallback && !awaited.inPause) || panelNext->OwnActive() || IsInterrupted()) return;
    const double since = Clock::realNow - spoken;
    if (since > reading && !IsPause())
        popManager->object().SetActive(false);
    else if (since > reading + pause)
        Appear();
}

/// The next attack waits when she will speak in a moment, or when he still has much to read. He reads the end of her
/// words while both sides run to the other basket, so that nobody stands about for long. Words that follow each other
/// by themselves don't hold the attack.
bool TutorialController::HoldsAttack() const {
    constexpr float wayUp = 3.5f, longest = 1.8f;  // seconds
    const bool speaks = !chats && Tour::reading > wayUp && Clock::realNow - spoken < longest;
    return (inMatch && speaks) || PanelBlockSkillBG->OwnActive() || awaited.holdsAttack ||
           (awaited.inPause && !awaited.ready);
}

/// A message of the game is open, or a popup that he has opened himself where he may tap freely.
bool TutorialController::IsInterrupted() const {
    if (panelFree->OwnActive() && !room && PopUpController::IsAnyOpen()) return true;
    const auto* front = dynamic_cast<MessagePopup*>(PopUpController::curOpenPopup.Get());
    return front && front->object().Active();
}

/// Something is still under way: the server or he has to answer, or something is shown that ends by itself.
bool TutorialController::IsBusy() {
    const MainUIManager& hub = Hub();
    const auto* rankUp = hub.IfMade<PageRankUp>();
    const auto* match = Tab().IfMade<PanelIngame>();
    return hub.IsLoading() || Tab().IsStarting() || (hub.draftScene && hub.draftScene->Active()) ||
           (rankUp && rankUp->IsOpen()) || (match && match->IsHuddleOn());
}

/// Goes on to the next step when that needs no tap. True when it did.
bool TutorialController::GoOn() {
    if (inMatch && !GameInfo::IsPlaying()) {  // the match has ended while she was speaking
        if (!Tour::IsFirstEvening()) return End(), true;
        return Go(&T::LastShots), true;
    }
    auto& wait = awaited;
    if (wait.next && !wait.ready) {
        wait.seconds -= Clock::realDelta;
        if (wait.seconds > 0) return false;
        return Go(wait.next), true;
    }
    if (wait.ready && wait.ready() && (!wait.inPause || IsPause())) {
        const auto then = wait.next;
        if (wait.seconds > 0) return wait.ready = nullptr, true;  // from now on only the time counts
        if (!wait.needsTap) return Go(then), true;
        awaited = {};
        ActiveNext(then);
        return false;
    }
    const bool tappable = panelNext->OwnActive() || focus->object().OwnActive() || room;
    wait.idle = tappable || IsBusy() ? 0 : wait.idle + Clock::realDelta;
    if (wait.idle < wait.patience) return false;
    TryAgain(wait.otherwise);
    return true;
}
