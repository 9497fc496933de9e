#include "game/match/PosetionManager.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "game/core/Chance.h"
#include "game/core/GameProperty.h"
#include "game/core/GameSound.h"
#include "game/core/Stored.h"
#include "game/court_player/Ball.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/Court.h"
#include "game/match/GameController.h"
#include "game/match/IngameInfo.h"
#include "game/match/IngameSave.h"
#include "game/records/League.h"
#include "game/records/PlayerList.h"

namespace {

constexpr int overtime = 10;       // possessions
constexpr float longestPlay = 20;  // seconds of game time; no play takes half as long
constexpr float untilNextThrow = 0.5f;

Stored<int> playoffRound{"playoffRound", 1}, playoffPlayCount{"playoffPlayCount"};

}  // namespace

/// Does nothing when the scene has been left meanwhile, and waits as long as the match is held.
std::function<void()> PosetionManager::Step(void (PosetionManager::*step)()) {
    return [self = Ref(this), step] {
        if (!self) return;
        Loop::IsHeld() ? void(AfterReal(0.1f, self->Step(step))) : (self.Get()->*step)();
    };
}

// ---- Beginning

void PosetionManager::Init() {
    stagePosetion.Init();
    InitCamera();
    InitCourt();
}

void PosetionManager::MakePosetionCount() {
    for (PosetionCount& count : posetionCount) count = DrawPosetionCount();
}

void PosetionManager::OnGameStart(float delay) {
    BeginMatch();
    IngameSave::Save();  // so that a crash doesn't bring back an earlier match
    MatchView::Get().UpdatePoint(false, true);
    MatchView::Get().UpdatePosetion();
    next = AfterReal(delay, Step(&PosetionManager::TipOff));
}

/// Nothing reports the end of a jump ball: the first possession comes by itself.
void PosetionManager::TipOff() {
    constexpr float untilPlayed = 5.7f;
    Show(RandomPick(PosetionList::Get().posetionStart));
    EndPlay();
    MatchView::Get().OnTipOff();
    Match().OnQuaterBegin();
    next = After(untilPlayed, Step(&PosetionManager::ToNextPosetion));
}

void PosetionManager::BeginMatch() {
    IngameInfo& match = Match();
    match.InitInfo();
    MakePosetionList(match.me, posetionCount);
    MakePosetionList(match.other, posetionCount);
    MakeSetPlayList(match.me, VX::Data::SetPlay.list);
    MakeSetPlayList(match.other, VX::Data::League.oppInfo->setplay);
    MakeFreeThrowLists(match.me, match.other);
    freeThrowCount = 0;
    freeThrowPlayer = nullptr;
    bClutchTime = false;
    BeginQuater(1);
}

void PosetionManager::BeginQuater(int quater) {
    constexpr struct {
        int dir, playerDir;
    } sides[] = {{-1, 1}, {1, 1}, {1, -1}, {-1, -1}, {1, 1}};  // before the first possession, which changes `dir`
    const auto& begin = sides[size_t(std::min(quater, 5)) - 1];
    dir = begin.dir;
    playerDir = begin.playerDir;
    SeatClubs();

    IngameInfo::quater = quater;
    IngameInfo::posetion = 0;
    counts = asksWho = choice.lostBall = false;
    offers.Clear();
    Match().me.shots = Match().other.shots = {};
    const GameProperty* property = GameInfo::Property();
    if (quater > IngameInfo::MaxQuater()) {
        for (PlayInfo* side : {&Match().me, &Match().other})
            side->posetionOT = MakeQuaterList(side->tacticsOffenseId, DrawPosetionCount());
        IngameInfo::totalPosetion = overtime;
    } else if (property && property->useTestForceTotalPosetion) {
        IngameInfo::totalPosetion = property->testTotalPosetion;
    } else {
        IngameInfo::totalPosetion = Match().PlannedIn(quater);
    }
}

/// A user who left the match in a break, or just before it, finds his men there again, and the question that he hasn't
/// answered. So does who was about to be asked for the last shot. Free throws that were still to come come now.
void PosetionManager::Resume() {
    if (freeThrowCount > 0) return Step(&PosetionManager::ThrowAgain)();
    const int last = IngameInfo::posetion;
    const bool asks = IsLastShotAhead() && !Match().me.awaited;
    const bool breaks = last >= IngameInfo::totalPosetion && !Match().IsDecided();
    if (!asks && !breaks) return Step(&PosetionManager::ToNextPosetion)();
    IngameInfo::posetion = 0;
    Show(RandomPick(PosetionList::Get().posetionPass));  // the break begins on a court as a play has left it
    EndPlay();
    IngameInfo::posetion = last;
    return Step(asks ? &PosetionManager::ToNextPosetion : &PosetionManager::WhistleTheBreak)();
}

// ---- From one possession to the next

void PosetionManager::ToNextPosetion() {
    IngameInfo& match = Match();
    MatchView& view = MatchView::Get();
    // Whoever comes back to a match here has already answered, and the court is still empty.
    asksWho = curPosetion && IsLastShotAhead() && view.AskWhoShoots();
    if (asksWho) return WaitWith(&PosetionManager::ToNextPosetion);
    IngameSave::Save();  // a restart shouldn't forget for whom the user has just asked
    view.CloseNoticeDefense();
    if (++IngameInfo::posetion > IngameInfo::totalPosetion) {
        if (match.IsDecided()) return OnGameEnd();
        IngameSave::Save();  // the break may be long
        return ToNextQuater();
    }
    view.CheckClutchTimeBtn();
    match.OnNextPosetion();
    ChangeMen();
    BeginAttack();
}

void PosetionManager::BeginAttack() {
    MatchView& view = MatchView::Get();
    if (view.IsAttackAwaited()) return WaitWith(&PosetionManager::BeginAttack);
    dir = -dir;
    const Posetion& play = choice.NextAttack();
    for (const Ref<Player>& man : Match().me.skillPlayers) man->condition.SkillFxOn();  // the next attack is this man's
    view.UpdatePosetion();
    bSendIncome = false;
    if (!play.judge) stagePosetion.RunOn();  // a play that a referee opens begins with a cut
    Show(play);
    if (stagePosetion.guarded) GuardInTime();
    if (play.ballPlayer == PlayerNum::None) return OnPosetionEnd(5);  // an author repeats a jump ball

    if (IngameInfo::ShowsOnlyEnds() && IngameInfo::posetion == 1) return SkipPosetion();
    view.ShowPossessionEarning(VX::Data::League.possesionEarn);
    Announce();
}

int PosetionManager::Behind() const { return IsPlayerTurn() ? -Match().Lead() : Match().Lead(); }

bool PosetionManager::IsLastShotAhead() const {
    constexpr int reachable = 3;
    const int behind = -Match().Lead();
    return IngameInfo::PlaysLeft() == 1 && behind >= 0 && behind <= reachable;
}

void PosetionManager::Show(const Posetion& play, bool again) {
    next.Kill();
    tooLong.Kill();
    if (std::exchange(curPosetion, &play) != &play) choice.OnShown(play);
    bPlaying = true;
    tooLong = After(longestPlay, Step(&PosetionManager::EndLost));
    if (IsFreeThrow() && !again) MatchView::Get().ShowNoticeFreeThrow();
    stagePosetion.brief = IsFreeThrow() && freeThrowPlayer;  // the foul has shown why he throws
    stagePosetion.InitWithPosetion(play, false);

    const int behind = Behind();
    const bool reaches = behind >= 0 && behind <= play.point + play.freeThrowCount;
    turns = IngameInfo::PlaysLeft() <= 1 && !IsFreeThrow() && reaches;
    decides = turns && IngameInfo::IsLast();
    RunLastSeconds();
}

bool PosetionManager::HoldsBall() const {
    return IsPlayerTurn() && IngameInfo::IsLast() && Match().IsTimed() && Match().Lead() > 0 && !IsFreeThrow() &&
           !stagePosetion.IsSkill();
}

/// Time stands still while the match waits, and for free throws.
void PosetionManager::RunLastSeconds() {
    constexpr float released = 2.3f, withoutShot = 8;  // the slowest shot has left the hand by then
    if (IsFreeThrow() || bClutchTime) return;
    counts = counts || Match().IsTimed();
    if (!counts) return;
    const std::optional<StagePosetion::Shot> shot = stagePosetion.LastShot();
    const float seconds = shot ? shot->begins + released : withoutShot;
    MatchView::Get().ShowLastSeconds(seconds);
    if (!HoldsBall()) return;
    tooLong.Kill();
    tooLong = After(seconds, Step(&PosetionManager::TimeIsUp));
}

/// The announcer says what is coming.
void PosetionManager::Announce() {
    const auto speech = curPosetion->isSetPlay ? &PosetionManager::SpeechSetPlayShot : &PosetionManager::SpeechShot;
    announced.Kill();  // this play may have replaced one that has hardly begun
    if (HoldsBall()) return;
    announced = AfterReal(0.4f, Step(speech));
}

void PosetionManager::EndPlay() {
    bPlaying = false;
    if (court) court->StopClock();
    stagePosetion.outcome = CourtPlay::Outcome::Seen;
    tooLong.Kill();
    changed = awaitsBall = false;
}

/// The match must go on, whatever has happened to the ball.
void PosetionManager::EndLost() {
    Log::Error("the play \"", curPosetion->name, "\" has come to no end");
    if (IsFreeThrow()) {  // it counts as it was settled
        Player& man = *stagePosetion.shotPlayer;
        stagePosetion.bSuccessPoint ? stagePosetion.OnSuccessPoint(man) : stagePosetion.OnFailPoint(man);
    }
    OnPosetionEnd(0);
}

void PosetionManager::OnPosetionEnd(float delay) {
    if (!bPlaying) return;
    EndPlay();
    MatchView::Get().OnPosetionEnd();
    // Free throws still belong to it, unless clutch time leaves them out.
    if (!bSendIncome && (freeThrowCount <= 0 || bClutchTime)) SendIncome(0);
    if (bClutchTime) {
        StartJumpToFinalQuater();
        return;
    }
    const bool throwsAgain = freeThrowCount > 0;
    if (throwsAgain) delay = GetReadyToThrow(delay);
    const bool last = IngameInfo::posetion >= IngameInfo::totalPosetion && !throwsAgain;  // of the quarter
    const bool over = last && Match().IsDecided();
    // Before the picture cuts to the bench, it shows the basket and who is glad of it.
    constexpr float glad = 1.5f, saved = 2.5f;  // real seconds; the second one after a last shot that has equalised
    const bool hasScored = stagePosetion.scorer && stagePosetion.bSuccessPoint;
    if (last && !over && hasScored && !IngameInfo::ShowsOnlyEnds())
        delay = std::max(delay, (decides ? saved : glad) * Clock::scale);
    IngameSave::Save();  // or whoever has just lost, or let the rivals score, could close the game and play that again
    next = After(delay, Step(throwsAgain ? &PosetionManager::ThrowAgain
                             : over      ? &PosetionManager::WhistleTheEnd
                             : last      ? &PosetionManager::WhistleTheBreak
                                         : &PosetionManager::ToNextPosetion));
}

float PosetionManager::GetReadyToThrow(float delay) {
    MatchView::Get().StopLastSeconds();
    if (IsFreeThrow()) {
        stagePosetion.PassBack(untilNextThrow);
        return untilNextThrow;
    }
    const Ref<Player>& fouled = Thrower();
    if (!fouled) return delay;
    constexpr float beforeThrow = 2.8f;  // the thrower throws as soon as all stand there
    const float seconds = stagePosetion.LineUp(PosetionList::Get().posetionFreeThrow, *fouled);
    if (freeThrowCount > 1)
        announced = After(std::max(seconds - beforeThrow, 0.f), Step(&PosetionManager::SpeechFreeThrow));
    return seconds;
}

bool PosetionManager::Whistle() {
    if (!court || !court->object().Active()) return false;
    GameSound::Play(courtOfficial->Active() ? "horn" : "sport-whistle2");
    court->StopClock();
    return true;
}

/// Arena and street games have no time for a break.
void PosetionManager::WhistleTheBreak() {
    if (IngameInfo::ShowsOnlyEnds() || !Whistle()) return ToNextPosetion();
    if (IngameInfo::posetion <= IngameInfo::totalPosetion)
        Rest();  // else the user has left the match in the break, and the men have rested
    stagePosetion.ShowBreak();
    constexpr float seen = 2;  // real seconds, in which the user reads how the quarter has gone
    next = After(seen * Clock::scale, Step(&PosetionManager::ToNextPosetion));
}

/// Before the result comes, the court shows who has won.
void PosetionManager::WhistleTheEnd() {
    const bool won = Match().Lead() > 0;
    if (Whistle()) {
        if (courtOfficial->Active()) GameSound::Play(won ? "crowd_roar" : "crowd_groan");
        court->Rejoice(won);
        court->EndBenches(won ? playerDir : -playerDir);
    }
    stagePosetion.ShowWinners(won);
    MatchView::Get().OnLastWhistle(won);
    constexpr float seen = 3;  // in real seconds, but a hat that is opened meanwhile stops the match
    next = After(seen * Clock::scale, Step(&PosetionManager::ToNextPosetion));
}

void PosetionManager::SendIncome(int goal) {
    bSendIncome = true;
    std::vector<int> deck;
    for (const Ref<Player>& player : Match().me.players) deck.push_back(player->data->itemId);
    MatchView::Get().Income(deck, IngameInfo::quater, goal);
}

void PosetionManager::ThrowAgain() {
    const bool again = IsFreeThrow();  // else the thrower has just been fouled, somewhere else
    if (!again) freeThrows = freeThrowCount;
    MatchView::Get().UpdatePosetion();
    Show(choice.NextFreeThrow(), again);
}

void PosetionManager::WaitWith(void (PosetionManager::*step)()) {
    constexpr float moment = 0.3f;
    stagePosetion.StandBy();
    MatchView::Get().StopLastSeconds();
    next = After(moment, Step(step));
}

void PosetionManager::ToNextQuater() {
    if (MatchView::Get().HoldBreak()) return WaitWith(&PosetionManager::ToNextQuater);
    BeginQuater(IngameInfo::quater + 1);
    IngameInfo::posetion = 1;  // only for the display
    MatchView::Get().UpdatePosetion();
    IngameInfo::posetion = 0;
    dir = -dir;  // the side that attacks first also brings the ball in
    Show(RandomPick(PosetionList::Get().posetionPass));
    dir = -dir;
    Match().OnQuaterBegin();
}

/// The men whom the user sees in the break, and chooses from, play on after it.
void PosetionManager::Rest() {
    for (const PlayInfo* side : {&Match().me, &Match().other}) {
        for (const Ref<Player>& man : std::vector(side->players))
            if (man->bSubPlayer && man->condition.skillPosetions.empty()) man->condition.Leave();
        for (const Ref<Player>& man : side->players)
            if (!man->bSubPlayer) man->condition.Rest();
    }
    Match().me.awaited = nullptr;  // that man was tapped for an attack that doesn't come
    if (IngameInfo::IsFirst()) Match().me.Recharge();
}

void PosetionManager::ChangeMen() {
    constexpr int lastPlays = 12, reachable = 9;  // men who rest are back before the end gets tight
    const bool ends = Match().IsClose(lastPlays, reachable);
    std::vector<Ref<Player>> men = Match().me.players;
    men.insert(men.end(), Match().other.players.begin(), Match().other.players.end());
    // Substitutes go first: only then may another starter rest.
    std::ranges::stable_partition(men, [](const Ref<Player>& man) { return man->bSubPlayer; });
    for (const Ref<Player>& player : men) {
        if (ends && !player->bSubPlayer) {  // that man stays to the end
            if (player->condition.stamina <= 0) player->condition.CatchBreath();
            continue;
        }
        player->condition.CheckSubstitution(ends);
        stagePosetion.Exchange(*player, *player->playInfo->players[size_t(player->index)]);
    }
}

// ---- The end

/// Enters the match in the careers of the club's men and in its own balance.
static void CountMatch(const IngameInfo& match) {
    struct Books {
        int gameType;
        Stored<int>& won;
        Stored<int>& lost;
        Stored<int> (PlayerRecord::*matches)() const;
    };
    const Books books[] = {{GameType::Playoff, UserInfo::playoffWin, UserInfo::playoffLose, &PlayerRecord::PlayOff},
                           {GameType::Regular, UserInfo::regularWin, UserInfo::regularLose, &PlayerRecord::Regular},
                           {GameType::Pickup, UserInfo::pickupWin, UserInfo::pickupLose, &PlayerRecord::Pickup}};
    const auto book = std::ranges::find(books, GameInfo::gameType, &Books::gameType);
    for (const Ref<Player>& player : match.me.GetPlayers()) {
        // A man who was sold during the match has no career here any more.
        if (!VX::Data::PlayerList.Get(player->data->itemId)) continue;
        PlayerRecord& record = player->data->record;
        record.UpdateStat();
        if (book != std::end(books)) (record.*book->matches)() += 1;
    }
    if (book != std::end(books)) (match.isWin ? book->won : book->lost) += 1;
}

void PosetionManager::OnGameEnd() {
    IngameInfo& match = Match();
    bClutchTime = false;  // it may have been granted after the last possession
    if (stagePosetion.ball) stagePosetion.ball->TurnOffGravity();
    IngameInfo::StartersBack(match.me);
    IngameInfo::StartersBack(match.other);
    MatchView::Get().SetPlayers();
    match.isWin = match.Lead() > 0;
    CountMatch(match);
    if (GameInfo::gameType == GameType::Playoff) playoffPlayCount += 1;

    // Until the server has taken the result, a restart has to report it again, but must not count anything twice.
    IngameSave::Save(true);
    GameController::OnGameEnd();
    if (GameInfo::gameType == GameType::Playoff) EndPlayoffGame();
}

/// After enough wins the club goes on to the next round, or has won the final.
void PosetionManager::EndPlayoffGame() {
    const bool lastRound = playoffRound >= PlayoffRound::Final;
    const int decides = playoffWins[std::clamp<int>(playoffRound, PlayoffRound::First, PlayoffRound::Final) - 1];
    const bool won = UserInfo::playoffWin >= decides, lost = UserInfo::playoffLose >= decides;
    if (won && !lastRound) {
        playoffRound += 1;
        UserInfo::playoffWin = UserInfo::playoffLose = playoffPlayCount = 0;
    } else if (won || lost) {
        GameInfo::playoffState = PlayOffState::Done;
    }
}

// ---- What is going on

const Ref<Player>& PosetionManager::Thrower() const {
    return freeThrowPlayer ? freeThrowPlayer : stagePosetion.shotPlayer;  // the shooter has been fouled
}

Object* PosetionManager::GetTargetHoop() const {
    return court ? (stagePosetion.side < 0 ? court->LeftHoop : court->RightHoop).Get() : nullptr;
}
