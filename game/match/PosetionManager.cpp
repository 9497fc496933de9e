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
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/IngameSave.h"
#include "game/records/League.h"
#include "game/records/PlayerList.h"

namespace {

constexpr int overtime = 10;       // possessions
constexpr float longestPlay = 20;  // seconds of game time; no play takes half as long
constexpr float untilNextThrow = 0.5f;
constexpr int countedPlays = 4;  // the last possessions have a clock,
constexpr int closeLead = 6;     // unless one side is more points ahead

Stored<int> playoffRound{"playoffRound", 1}, playoffPlayCount{"playoffPlayCount"};

/// Finds a possession of the book by its number, from 1.
const Posetion& Numbered(int number) { return PosetionList::Get().list.at(size_t(number) - 1); }

}  // namespace

int PosetionManager::MaxQuater() {
    const GameProperty* property = GameInfo::Property();
    return property ? property->MaxQuater() : GameProperty::maxQuater;
}

int PosetionManager::PlannedIn(int quater) {
    const size_t n = size_t(quater) - 1;
    const IngameInfo& match = Match();
    return n < match.me.posetion.size() ? int(match.me.posetion[n].size() + match.other.posetion[n].size()) : 0;
}

/// Of each quarter, arena and street show only the last possessions.
bool PosetionManager::ShowsOnlyEnds() {
    return GameInfo::gameType == GameType::Pickup || GameInfo::gameType == GameType::ArenaGame;
}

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
    counts = asksWho = lostBall = false;
    offers = {};
    freeIn = 0;
    Match().me.shots = Match().other.shots = {};
    const GameProperty* property = GameInfo::Property();
    if (quater > MaxQuater()) {
        for (PlayInfo* side : {&Match().me, &Match().other})
            side->posetionOT = MakeQuaterList(side->tacticsOffenseId, DrawPosetionCount());
        IngameInfo::totalPosetion = overtime;
    } else if (property && property->useTestForceTotalPosetion) {
        IngameInfo::totalPosetion = property->testTotalPosetion;
    } else {
        IngameInfo::totalPosetion = PlannedIn(quater);
    }
}

/// A user who left the match in a break, or just before it, finds his men there again, and the question that he hasn't
/// answered. So does who was about to be asked for the last shot. Free throws that were still to come come now.
void PosetionManager::Resume() {
    if (freeThrowCount > 0) return Step(&PosetionManager::ThrowAgain)();
    const int last = IngameInfo::posetion;
    const bool asks = IsLastShotAhead() && !Match().me.awaited;
    const bool breaks = last >= IngameInfo::totalPosetion && !IsDecided();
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
        if (IsDecided()) return OnGameEnd();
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
    plans = Match().me;
    const Posetion& drawn = OnTheRun(GetPosetion());
    if (tapped.points >= PointsNeeded()) KeepOffer();  // else a two would lose the match for certain
    const Posetion& play = FoulBefore(Fresh(IsPlayerTurn() && Match().me.awaited ? WithShot(drawn) : drawn));
    for (const Ref<Player>& man : Match().me.skillPlayers) man->condition.SkillFxOn();  // the next attack is this man's
    view.UpdatePosetion();
    bSendIncome = false;
    if (!play.judge) stagePosetion.RunOn();  // a play that a referee opens begins with a cut
    Show(play);
    if (stagePosetion.guarded) GuardInTime();
    if (play.ballPlayer == PlayerNum::None) return OnPosetionEnd(5);  // an author repeats a jump ball

    if (ShowsOnlyEnds() && IngameInfo::posetion == 1) return SkipPosetion();
    view.ShowPossessionEarning(VX::Data::League.possesionEarn);
    Announce();
}

int PosetionManager::PlaysLeft() {
    constexpr int many = 99;
    return IngameInfo::quater < MaxQuater() ? many : IngameInfo::totalPosetion - IngameInfo::posetion;
}

bool PosetionManager::IsBreakNear() { return IngameInfo::totalPosetion - IngameInfo::posetion < 7; }

int PosetionManager::Behind() const { return IsPlayerTurn() ? -Match().Lead() : Match().Lead(); }

bool PosetionManager::IsLast() const { return PlaysLeft() <= 0; }

/// Is asked after the last possession of a quarter.
bool PosetionManager::IsDecided() const { return IngameInfo::quater >= MaxQuater() && Match().Lead() != 0; }

bool PosetionManager::IsLastShotAhead() const {
    constexpr int reachable = 3;
    const int behind = -Match().Lead();
    return PlaysLeft() == 1 && behind >= 0 && behind <= reachable;
}

bool PosetionManager::IsClose(int lastPlays, int points) const {
    return PlaysLeft() < lastPlays && std::abs(Match().Lead()) <= points;
}

void PosetionManager::Show(const Posetion& play, bool again) {
    next.Kill();
    tooLong.Kill();
    if (std::exchange(curPosetion, &play) != &play) {
        std::ranges::rotate(shown, shown.begin() + 1);
        shown.back() = &play;
    }
    bPlaying = true;
    tooLong = After(longestPlay, Step(&PosetionManager::EndLost));
    if (IsFreeThrow() && !again) MatchView::Get().ShowNoticeFreeThrow();
    stagePosetion.brief = IsFreeThrow() && freeThrowPlayer;  // the foul has shown why he throws
    stagePosetion.InitWithPosetion(play, false);

    const int behind = Behind();
    const bool reaches = behind >= 0 && behind <= play.point + play.freeThrowCount;
    turns = PlaysLeft() <= 1 && !IsFreeThrow() && reaches;
    decides = turns && IsLast();
    RunLastSeconds();
}

bool PosetionManager::HoldsBall() const {
    return IsPlayerTurn() && IsClose(1, closeLead) && Match().Lead() > 0 && !IsFreeThrow() && !stagePosetion.IsSkill();
}

/// Time stands still while the match waits, and for free throws.
void PosetionManager::RunLastSeconds() {
    constexpr float released = 2.3f, withoutShot = 8;  // the slowest shot has left the hand by then
    if (IsFreeThrow() || bClutchTime) return;
    counts = counts || IsClose(countedPlays, closeLead);
    if (!counts) return;
    const std::optional<StagePosetion::Shot> shot = stagePosetion.LastShot();
    const float seconds = shot ? shot->begins + released : withoutShot;
    MatchView::Get().ShowLastSeconds(seconds);
    if (!HoldsBall()) return;
    tooLong.Kill();
    tooLong = After(seconds, Step(&PosetionManager::TimeIsUp));
}

bool PosetionManager::MayChange() const {
    const bool attacks = bPlaying && IngameInfo::posetion > 0;  // before the first possession, the ball is brought in
    return attacks && !IsFreeThrow() && !bClutchTime && stagePosetion.CanChange();
}

bool PosetionManager::IsTooLate() const { return IsLast() && IsPlayerTurn() && !MayChange(); }

void PosetionManager::PlayCalled() {
    PlayInfo& me = Match().me;
    if (!IsPlayerTurn() || me.skillPlayers.empty()) return;
    const bool last = IsLast();  // no other attack follows in which the called man could shoot
    if (last && stagePosetion.IsShooting())
        return stagePosetion.MakeSure();  // the ball came too late to the called man
    if (last ? !bPlaying || IsFreeThrow() : !MayChange()) {
        const Ref<Player>& called = me.skillPlayers.front();
        if (called != stagePosetion.shotPlayer) return;
        // This shot becomes that of his skill when it brings what his card promises. Else his skill comes next, but
        // this shot falls, too: nobody should see a man miss who has just been called.
        const bool isOpen = !last && !IsFoul() && stagePosetion.outcome == CourtPlay::Outcome::Open;
        const bool isSame = isOpen && stagePosetion.Worth() == called->condition.SkillPoint();
        return isSame ? stagePosetion.BeSkill() : stagePosetion.MakeSure();
    }
    if (AwaitsBall(&PosetionManager::PlayCalled)) return;
    stagePosetion.TakeBack();
    static_cast<PosetionPlans&>(me) = plans;
    freeThrowCount = 0;
    const Posetion& play = GetPosetion();
    stagePosetion.RunOn();
    Show(play);
    Announce();
}

bool PosetionManager::AwaitsBall(void (PosetionManager::*step)()) {
    awaitsBall = !stagePosetion.Holder();
    if (awaitsBall) next = After(0.1f, Step(step));
    return awaitsBall;
}

bool PosetionManager::Suits(int points, const Posetion& play) const {
    return IsFoul() ? freeThrowCount == points : IsShotFor(points, play);
}

bool PosetionManager::CanAsk() const {
    const bool mayAsk = !changed && IsPlayerTurn() && MayChange();
    return mayAsk && TapNow().does == TapDoes::Shoot;
}

void PosetionManager::Ask(Player& man) {
    const Offer* offer = OfferOf(man);
    tapped = offer && offer->points > 0 ? *offer : Offer();  // none while the rivals attack
    Huddle::Ask(man);
    PlayAsked();
}

void PosetionManager::PlayAsked() {
    Ref<Player>& awaited = Match().me.awaited;
    if (!awaited) return;
    if (!CanAsk()) {  // somebody has been called, or it is too late: unless he shoots anyway, the next attack is his
        // A basket with a foul always falls, so nothing may be drawn for it anew.
        const bool isSure = HasFoul() && !IsFoul();
        const bool isOpen = bPlaying && stagePosetion.outcome == CourtPlay::Outcome::Open && !isSure;
        if (IsPlayerTurn() && isOpen && stagePosetion.shotPlayer == awaited)
            stagePosetion.Ask(*std::exchange(awaited, nullptr));
        return;
    }
    if (stagePosetion.shotPlayer == awaited && Suits(ShotOf(*awaited), *curPosetion)) {  // the play stays as it is
        changed = true;
        return stagePosetion.Ask(*std::exchange(awaited, nullptr));
    }
    if (AwaitsBall(&PosetionManager::PlayAsked)) return;
    changed = true;
    stagePosetion.TakeBack();
    const Posetion& suits = WithShot(*curPosetion);
    const bool other = &suits != curPosetion;
    stagePosetion.RunOn();
    Show(other ? Fresh(suits) : suits);
    if (other) Announce();
}

/// The man who stops the shot that the user's men wait for: the freshest, but rather one whose card doesn't offer a
/// skill.
static const Ref<Player>& Guardian() {
    const auto rank = [](const Ref<Player>& man) {
        return std::pair(man->condition.SkillRatio() < 1, man->condition.StaminaRatio());
    };
    return *std::ranges::max_element(Match().me.players, {}, rank);
}

Tap PosetionManager::TapNow() const {
    using enum TapDoes;
    const PlayInfo& me = Match().me;
    if (bClutchTime) return {};
    if (asksWho) return {Shoot, me.awaited};
    if (IngameInfo::posetion == 0) {  // the side that attacks first brings the ball in, unless there is a jump ball
        const bool mine = !IsPlayerTurn() && IngameInfo::quater > 1 && me.skillPlayers.empty();
        return mine ? Tap{Shoot, me.leadsOff ? nullptr : me.awaited} : Tap();
    }
    if (!bPlaying || IsFreeThrow() || stagePosetion.IsSkill()) return {};
    if (!IsPlayerTurn()) {
        const Ref<Player>& man = stagePosetion.presser;
        if (!man && stagePosetion.guarded && MayChange()) return {Defend, Guardian()};
        return {man || stagePosetion.CanPress() ? Defend : Nothing, man};
    }
    if (!me.skillPlayers.empty() || HoldsBall()) return {};
    const Ref<Player> man = me.leadsOff ? nullptr : me.awaited ? me.awaited : stagePosetion.asked;
    const bool isFree = MayChange() && !curPosetion->judge;
    return {man || isFree ? Shoot : Nothing, man};
}

void PosetionManager::Send(Player& man) {
    if (stagePosetion.CanPress()) stagePosetion.Press(man);
}

/// Until the shot is near, that man runs back with the others.
void PosetionManager::GuardInTime() {
    constexpr float ahead = 3, soonest = 0.1f;
    if (const std::optional<StagePosetion::Shot> shot = stagePosetion.FirstShot())
        After(std::max(shot->begins - ahead, soonest), Step(&PosetionManager::Guard));
}

void PosetionManager::Guard() {
    if (!stagePosetion.guarded || stagePosetion.presser || !MayChange()) return;
    stagePosetion.Press(*Guardian());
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
    const bool over = last && IsDecided();
    // Before the picture cuts to the bench, it shows the basket and who is glad of it.
    constexpr float glad = 1.5f, saved = 2.5f;  // real seconds; the second one after a last shot that has equalised
    const bool hasScored = stagePosetion.scorer && stagePosetion.bSuccessPoint;
    if (last && !over && hasScored && !ShowsOnlyEnds())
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
    if (ShowsOnlyEnds() || !Whistle()) return ToNextPosetion();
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
    Show(NextFreeThrow(), again);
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
    const bool ends = IsClose(lastPlays, reachable);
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

// ---- Choosing a play

namespace {

/// Whether the first of these points has been reached. It is then taken out of the list. What couldn't come in its
/// quarter comes early in the next one: it would keep all later ones waiting.
bool FallsDue(std::vector<PlayInfo::DuePoint>& points) {
    const std::pair now(IngameInfo::quater, IngameInfo::posetion / 2);
    if (points.empty() || now < std::pair(points.front().quater, points.front().at)) return false;
    points.erase(points.begin());
    return true;
}

// Numbers in the book; what they show is fixed.
constexpr int firstFoul = 111, lastFoul = 127, twoShots = 128, threeShots = 129;
constexpr int fastBreaks[] = {20, 21, 22, 54, 64, 74, 75, 76, 111, 192};

/// What is left of the side's plan for this quarter.
std::vector<int>& PlanOf(PlayInfo& side) {
    const size_t quater = size_t(IngameInfo::quater) - 1;
    return quater < side.posetion.size() ? side.posetion[quater] : side.posetionOT;
}

auto FindShot(std::vector<int>& plan, int points) {
    return std::ranges::find_if(plan, [=](int number) { return IsShotFor(points, Numbered(number)); });
}

int DrawNumber(PlayInfo& side) {
    std::vector<int>& plan = PlanOf(side);
    if (!plan.empty()) return RandomSlice(plan);
    if (side.posetionTemp.empty()) side.posetionTemp = MakeQuaterList(side.tacticsOffenseId, DrawPosetionCount());
    return RandomSlice(side.posetionTemp);
}

}  // namespace

int PosetionManager::PointsNeeded() const {
    const bool ends = PlaysLeft() <= 1;
    if (!ends && !IngameInfo::IsFirst()) return 0;
    const bool hurry = IngameInfo::IsFirst() && !IsPlayerTurn();
    const int far = hurry && ends ? 2 : 3;  // they would rather lead than draw level before the user's last shot
    return Behind() >= far && (ends || (hurry && EndsSoon())) ? 3 : 2;
}

const Posetion& PosetionManager::GetPosetion() {
    PlayInfo& side = IsPlayerTurn() ? Match().me : Match().other;
    freeThrowPlayer = nullptr;  // that man was fouled in the last possession
    freeThrows = 0;
    const Posetion* test = TestPosetion();
    isTest = test;
    if (isTest) return *test;
    if (const Posetion* skill = side.GetSkillPosetion()) {
        if (!side.bAutoSkill && side.awaited != side.leader) side.awaited = nullptr;  // the user's last tap counts
        return *skill;
    }
    const Posetion* setPlay = DueSetPlay(side);
    return setPlay ? *setPlay : AtItsPace(DrawAttack(side));
}

const Posetion* PosetionManager::DueSetPlay(PlayInfo& side) {
    const bool isPromised = side.IsUser() && side.awaited;  // the asked man takes another shot
    const bool keepsBall =
        side.IsUser() && IsClose(1, closeLead) && Behind() < 0;  // the set play would end without a shot
    const bool isStopped = !side.IsUser() && Huddle::Awaited() > 0;
    const bool isFree = !IngameInfo::IsFirst() && PointsNeeded() <= 2 && !isPromised && !keepsBall && !isStopped;
    if (!isFree || side.posetionSetPlay.empty() || !FallsDue(side.posetionSetPlayQuater)) return nullptr;
    side.curSetPlayIndex = RandomSlice(side.posetionSetPlay);
    return &PosetionList::Get().posetionSetPlay.at(size_t(side.curSetPlayIndex) - 1);
}

/// The figures on the user's cards don't depend on the score. What keeps the first match open is that the rivals
/// rather shoot for three while they are behind, and for two while they lead.
int PosetionManager::RivalsShot() const {
    const int lead = Match().Lead();
    constexpr int clear = 3;
    constexpr float mixed = 0.5f;                               // until the last minute
    if (const int awaited = Huddle::Awaited()) return awaited;  // the user sees at once what his answer does
    if (!IngameInfo::IsFirst()) return 0;
    if (PlaysLeft() <= 1) return 2;  // the user's last shot has to decide the match
    if (!EndsSoon() && lead > -clear) return kuUtil::RandomResult_0_1(mixed) ? 3 : 2;
    if (std::abs(lead) >= clear) return lead > 0 ? 3 : 2;
    return RandomPick(Match().other.players)->stat().BestShot();  // each of them shoots what he is good at
}

const Posetion& PosetionManager::DrawAttack(PlayInfo& side) {
    const int needed = PointsNeeded();
    // No foul may end an attack that the user has to be able to stop.
    const bool canStop = !side.IsUser() && (IsLastMinute() || Huddle::Awaited() > 0);
    const int number = needed > 0 || canStop                         ? DrawNumber(side)  // it decides more than a foul
                       : FallsDue(side.posetionFreeThrowQuater)      ? twoShots
                       : FallsDue(side.posetionFreeThreeThrowQuater) ? threeShots
                                                                     : DrawNumber(side);
    const bool isFirst = IngameInfo::IsFirst();
    // The rivals lose their first ball, so that the man whom the user has just called soon scores. Later they lose it
    // when they are clearly ahead, and in their last attack whenever they are ahead.
    const bool begins = IngameInfo::quater == 1 && IngameInfo::posetion == 2;
    const bool isAhead = !side.IsUser() && Match().Lead() < (PlaysLeft() > 1 ? -2 : 0);
    // One such gift a quarter is enough, and the last quarter keeps it for that attack.
    const bool isSaved = IngameInfo::quater >= MaxQuater() && PlaysLeft() > 1;
    const bool keepsBall = isFirst && !side.IsUser() && (lostBall || isSaved);
    const bool losesBall = isFirst && !keepsBall && (begins || isAhead) && Huddle::Awaited() == 0;
    const int best = side.IsUser() || needed == 3 ? 0 : RivalsShot();
    const auto fits = [=](const Posetion& play) {
        const bool shoots = play.condition1 != PosetionCondition1::None;
        if (losesBall) return !shoots && !play.UntilShot();
        if (keepsBall && !shoots) return false;
        const bool isFoul = play.freeThrowCount > 0;  // a foul would leave the user no choice in his first match
        if (canStop && isFoul) return false;
        const bool isWorthIt = best > 0 ? play.point == best : play.point >= needed;
        if (needed == 0 && best == 0) return true;
        return shoots && !((isFirst || best > 0) && isFoul) && isWorthIt;
    };
    const Posetion* play = &Numbered(number);
    if (needed == 0 && !canStop && play->freeThrowCount > 0) return *play;  // as planned, but no other play becomes one
    while (!fits(*play)) play = &RandomPick(PosetionList::Get().list);
    lostBall |= !side.IsUser() && play->condition1 == PosetionCondition1::None;
    return *play;
}

namespace {

/// How it is decided whether the play scores, and what that is worth.
auto Settles(const Posetion& play) {
    return std::tuple(play.point, play.pointType, play.condition1, play.condition2, play.condition3,
                      play.freeThrowCount, play.shotPlayerNumber, play.isSetPlay, HasOneShot(play),
                      play.UntilShot().has_value());
}

}  // namespace

const Posetion& PosetionManager::AtItsPace(const Posetion& drawn) const {
    constexpr int looks = 30;
    const int behind = Behind();
    if (behind == 0 || !drawn.UntilShot() || !IsClose(countedPlays, closeLead)) return drawn;
    const Posetion* best = &drawn;
    for (int look = 0; look < looks; look++) {
        const Posetion& other = RandomPick(PosetionList::Get().list);
        const bool later = other.UntilShot() > best->UntilShot();
        if (Settles(other) == Settles(drawn) && later == (behind < 0)) best = &other;
    }
    return *best;
}

const Posetion& PosetionManager::OnTheRun(const Posetion& drawn) const {
    constexpr float afterMiss = 0.5f;
    const StagePosetion& last = stagePosetion;
    const Player* holder = last.Holder();
    const bool runs = last.stopped ? bool(last.scorer) : kuUtil::RandomResult_0_1(afterMiss);  // not after a whistle
    const bool won = holder && !last.Attacks(*holder) && runs;
    if (!won || isTest || last.bSuccessPoint || IsClose(countedPlays, closeLead)) return drawn;
    std::vector<const Posetion*> fitting;
    for (int number : fastBreaks)
        if (Settles(Numbered(number)) == Settles(drawn)) fitting.push_back(&Numbered(number));
    return fitting.empty() ? drawn : *RandomPick(fitting);
}

const Posetion& PosetionManager::Fresh(const Posetion& drawn) const {
    const auto isSeen = [this](const Posetion& play) {
        const auto looksAlike = [&](const Posetion* one) { return one && one->idea == play.idea; };
        return std::ranges::count(shown, &play) || std::any_of(shown.end() - 3, shown.end(), looksAlike);
    };
    // The pass that opens a quarter has brought the ball this far, and nobody should turn back with it.
    const auto isBehind = [](const Posetion& play) {
        constexpr float brought = 5;
        const bool opens = IngameInfo::posetion == 1 && IngameInfo::quater > 1 && play.ballPlayer != PlayerNum::None;
        return opens && play.teamLeft[size_t(play.ballPlayer) - 1].position.x < brought;
    };
    const auto suits = [&](const Posetion& play) { return !isSeen(play) && !isBehind(play); };
    if (isTest || suits(drawn) || IsClose(countedPlays, closeLead)) return drawn;
    std::vector<const Posetion*> fitting;
    for (const std::vector<int>& list : PlaysOf((IsPlayerTurn() ? Match().me : Match().other).tacticsOffenseId))
        for (int number : list) {
            const Posetion& play = Numbered(number);
            if (suits(play) && Settles(play) == Settles(drawn)) fitting.push_back(&play);
        }
    return fitting.empty() ? drawn : *RandomPick(fitting);
}

const Posetion& PosetionManager::WithShot(const Posetion& play) {
    PlayInfo& me = Match().me;
    const int points = ShotOf(*me.players.at(size_t(me.awaited->index)));
    if (me.skillPlayer || isTest || Suits(points, play)) return play;
    if (play.isSetPlay) {
        constexpr PlayInfo::DuePoint again;  // is always due, and differs from all that are planned
        me.posetionSetPlay = plans.posetionSetPlay;
        if (plans.posetionSetPlayQuater.front() != again)
            me.posetionSetPlayQuater.insert(me.posetionSetPlayQuater.begin(), again);
        return WithShot(DrawAttack(me));
    }
    if (IsFoul() || play.freeThrowCount > 1) return FoulBefore(Numbered(points == 3 ? threeShots : twoShots));
    const std::vector<Posetion>& list = PosetionList::Get().list;
    std::vector<int>& plan = PlanOf(me);
    const auto planned = FindShot(plan, points);
    const int due = int(&play - list.data()) + 1;
    if (planned != plan.end()) return AtItsPace(Numbered(std::exchange(*planned, due)));
    plan.push_back(due);
    const Posetion* other = nullptr;
    do other = &RandomPick(list);
    while (!IsShotFor(points, *other));
    return AtItsPace(*other);
}

const Posetion* PosetionManager::TestPosetion() {
    const PosetionList& book = PosetionList::Get();
    const GameProperty* property = GameInfo::Property();
    if (!property || !property->useTest || (property->useTestFirstPosetion && tested > 0)) return nullptr;
    const bool inOrder = property->useTestPlayPosetionSequencialy && !property->useTestFirstPosetion;
    const int number = property->testPosetionFrom + tested++;
    PlayInfo& me = Match().me;
    const bool skill = !inOrder && property->testPosetion.starts_with('k');
    if (skill && IsPlayerTurn()) me.skillPlayer = me.players.front(), me.bSkillActivate = true;  // as if called
    return inOrder ? &book.list.at(size_t(number - 1) % book.list.size()) : book.Find(property->testPosetion);
}

const Posetion& PosetionManager::FoulBefore(const Posetion& throws) {
    if (throws.freeThrowCount < 2 || isTest) return throws;
    freeThrowCount = throws.freeThrowCount;
    return freeThrowCount == 3 ? RandomPick(PosetionList::Get().posetionFoulAtArc)
                               : Fresh(Numbered(kuUtil::Random(firstFoul, lastFoul)));
}

const Ref<Player>& PosetionManager::Thrower() const {
    return freeThrowPlayer ? freeThrowPlayer : stagePosetion.shotPlayer;  // the shooter has been fouled
}

const Posetion& PosetionManager::NextFreeThrow() {
    if (!IsFreeThrow()) freeThrowPlayer = Thrower();
    const int number = freeThrowCount-- == 3 ? threeShots : twoShots;
    return freeThrowCount > 0 ? Numbered(number) : PosetionList::Get().posetionFreeThrow;
}

// ---- What is going on

Object* PosetionManager::GetTargetHoop() const {
    return court ? (stagePosetion.side < 0 ? court->LeftHoop : court->RightHoop).Get() : nullptr;
}
