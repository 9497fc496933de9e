// What the panel over the court tells of a match while it is played.

#include "engine/canvas/Motions.h"
#include "engine/canvas/Screens.h"
#include "engine/core/Loop.h"
#include "engine/world/Camera.h"
#include "game/core/GameLook.h"
#include "game/core/GameProperty.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/core/Rewards.h"
#include "game/core/Tour.h"
#include "game/core/UIGood.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/lobby/GameSoundController.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/Court.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/Scoreboard.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/match_screens/PanelHuddle.h"
#include "game/match_screens/PanelIngame.h"
#include "game/people/MatchTexts.h"
#include "game/people/PlayerFace.h"
#include "game/records/Competitions.h"
#include "game/shop/PassOffers.h"

namespace Data = VX::Data;
using MatchTexts::Coloured;
using MatchTexts::IsNew;
using MatchTexts::Main;
using MatchTexts::Score;

namespace {

std::string QuaterText(const char* pattern) {
    return IngameInfo::quater > IngameInfo::MaxQuater() ? "OT" : Format(pattern, IngameInfo::quater);
}

/// Says which throw of a series this is.
std::string Throw() {
    const PosetionManager& match = Manager();
    const int all = match.freeThrows;
    return MatchTexts::Team("STAT_004") + (all > 1 ? " " + OutOf(all - match.freeThrowCount, all) : "");
}

/// How many of such shots fall, in percent, as the shooter's card has told it.
int Odds() { return PlayerThum::Percent(Manager().stagePosetion.Promised()); }

/// The user has tapped him for this shot. The first shot of a new leader is his without a tap, even if somebody is then
/// tapped too late. And who calls a man in the middle of his shot means the next one.
bool IsPicked(const Player& shooter) {
    const PlayInfo& side = *shooter.playInfo;
    return Manager().stagePosetion.asked == &shooter && !side.leadsOff && !side.awaited &&
           shooter.condition.skillPosetions.empty();
}

/// Tells the odds of such a shot: they show whether it was luck.
std::string Pick() { return Main("NOTICE_PICK", Odds()); }

/// The defender who has won the ball from this attacker, or whom he has run over.
const Player* StopperOf(const Player& attacker, MatchView::Notice notice) {
    const auto& last = attacker.script.curAction;
    if (notice != MatchView::Charged) return Manager().stagePosetion.Holder();
    return last && last->target ? Player::FindPlayerOfDummy(*last->target) : nullptr;
}

std::string Leads(const Player& best) { return Main("NOTICE_TOP", Coloured(best), best.playerPoint); }
std::string Stops(const Player& player) { return Main("NOTICE_STOPS", Coloured(player)); }

std::string Kind() {
    const auto& league = Data::League;
    if (GameInfo::gameType == GameType::Regular)
        return Main("INFOTEXT_OFFICIAL_001") + " " +
               OutOf(league.playCountRegularToday + 1, league.playCountRegularMax);
    if (GameInfo::gameType == GameType::Pickup) return MatchTexts::JoinedPlace(MatchTexts::ThisCompetition());
    if (GameInfo::gameType != GameType::Playoff) return MatchTexts::ThisCompetition().name;
    return Main("INFOTEXT_PO_001") + " " + MatchTexts::PlayoffRound(league.po_round);
}

/// How the series or the season stands, in turn with what is played. Before the first match there is nothing to tell.
std::string Record() {
    const auto& league = Data::League;
    const auto tell = [](int won, int lost) { return won + lost > 0 ? Main("INFOTEXT_WL", won, lost) : Kind(); };
    switch (GameInfo::gameType) {
        case GameType::Playoff:
            return tell(league.po_win, league.po_lose);
        case GameType::Pickup:
            return tell(UserInfo::pickupWin, UserInfo::pickupLose);
        case GameType::Regular:
            return tell(league.win, league.lose);
        default:
            return MatchTexts::JoinedPlace(MatchTexts::ThisCompetition());
    }
}

}  // namespace

void PanelIngame::UpdatePosetion() {
    const int total = IngameInfo::totalPosetion, left = std::clamp(total - IngameInfo::posetion + 1, 0, total);
    Scoreboard::left = left;
    txtQuater->Set(QuaterText("Q{0}"));
    txtPosetion->Set(Main("INFOTEXT_LEFT", left));  // the gauge below it tells the part
    imgPosetionGuage->SetPart(total > 0 ? float(left) / float(total) : 0);
    clockRuns.Kill();
    if (IngameInfo::posetion <= 1 || Manager().bClutchTime)
        SetShown(panelClock, false);  // else it stands still until they play on
    ShowBreakOffers(false);
}

void PanelIngame::ShowBreak() {
    Scoreboard::left = 0;
    const bool isLevel = IngameInfo::quater >= IngameInfo::MaxQuater();
    if (isLevel) txtQuater->Set("");
    txtPosetion->Set(Main(isLevel ? "INFOTEXT_OVERTIME" : "INFOTEXT_BREAK"));
    imgPosetionGuage->SetPart(0);
    SetShown(panelClock, false);
    ShowBallSide({});
}

const Player& PanelIngame::ShowBreakNews(const Player& best) {
    huddleDue = true;
    ShowBreak();
    ShowBreakOffers(Tour::holdsMatch || !PanelHuddle::IsDue());
    return ShowQuaterNews(best);
}

/// Several men may have as many points: then none of them is called the best, except for the one whom the winners
/// cheer.
void PanelIngame::ShowBest(const Player& best) {
    const bool leads = Manager().stagePosetion.winner == &best ||
                       std::ranges::count(Match().me.GetPlayers(), best.playerPoint,
                                          [](const Ref<Player>& man) { return man->playerPoint; }) == 1;
    if (leads) ShowNews(best, Leads(best));
}

const Player& PanelIngame::ShowQuaterNews(const Player& best) {
    const PanelHuddle::News told = PanelHuddle::Told();
    told.man ? ShowNews(*told.man, told.text, told.mark) : ShowBest(best);
    return told.man ? *told.man : best;
}

void PanelIngame::HoldHuddle() {
    if (std::exchange(huddleDue, false) && !Tour::holdsMatch) huddle->Open();
}

bool PanelIngame::IsHuddleOn() const { return huddle.IfMade() && huddle->IsOn(); }

bool PanelIngame::AskWhoShoots() {
    constexpr float another = 12;  // seconds: an overtime has a last shot of its own
    const auto canSave = [behind = -Match().Lead()](const Ref<Player>& man) {
        return man->condition.IsAvailableSkill() && man->condition.SkillPoint() >= behind;
    };
    PlayInfo& me = Match().me;
    const bool canAnswer =
        !me.bAutoSkill && !AutoGameManager::IsOn() && IsWatched(object()) && std::ranges::any_of(me.players, canSave);
    if (canAnswer && Clock::realNow > shotAsked + another) {
        shotAsked = Clock::realNow;
        me.awaited = nullptr;  // the user chooses anew
        const int behind = -Match().Lead();
        lastShot->GetBelow<Text>()->Set(behind > 0 ? Main("LAST_SHOT_BEHIND", behind) : Main("LAST_SHOT_TIED"));
        ShowFor(lastShot, toAnswer);
    }
    if (me.awaited) lastShot->SetActive(false);
    return canAnswer && !me.awaited && Clock::realNow < shotAsked + toAnswer;
}

void PanelIngame::ShowLastSeconds(float seconds) {
    if (Manager().bClutchTime) return;
    constexpr int64_t second = 10, hurry = 5 * second;
    constexpr float each = 10;  // seconds that a possession usually takes
    const auto show = [this](int64_t left) {
        if (Manager().decides && left < hurry && left / second != clock / second)
            GameSound::Play("elec-comp-beep-blip");
        clock = left;
        if (const Ref<Court>& court = Manager().court) court->LimitClock(left / second);
        const int64_t whole = left / second;
        txtClock->Set(whole < 10 ? Format("{0:0.0}", double(left) / second)
                                 : Format("{0}:{1:D2}", whole / 60, whole % 60));
    };
    // The clock never jumps. When a possession takes longer than others, it runs a little slower from then on, so that
    // it still ends with the last shot.
    const float untilEnd = seconds + each * float(IngameInfo::totalPosetion - IngameInfo::posetion);
    const int64_t begin = panelClock->OwnActive() ? clock : int64_t(float(second) * untilEnd);
    clockRuns.Kill();
    clock = begin;
    show(begin);
    SetShown(panelClock, true);
    clockRuns = Play(Count(txtClock.Get(), begin, 0, untilEnd, show).With(Ease::Linear));

    const PosetionManager& match = Manager();
    const bool canCall = std::ranges::any_of(players, &PlayerThum::IsReady);  // to end the match with a basket
    const char* task = match.HoldsBall()                               ? canCall ? "NOTICE_ONE_MORE" : "NOTICE_HOLD"
                       : match.turns && match.stagePosetion.CanPress() ? "NOTICE_ONE_STOP"
                                                                       : nullptr;
    const PlayInfo& attack = match.IsPlayerTurn() ? Match().me : Match().other;
    if (task) ShowNews(*Huddle::Star(attack), Main(task));
}

void PanelIngame::UpdatePoint(bool bUseAnimation, bool bMe) {
    txtMyPoint->Set(std::to_string(Match().me.point));
    txtOtherPoint->Set(std::to_string(Match().other.point));
    // A user who looks at another tab sees there how his match goes, and how it has ended, until he comes back.
    if (auto* hub = Find<MainUIManager>(); hub && hub->bottomButtonPlay)
        hub->bottomButtonPlay->object().GetBelow<Text>()->Set(Score(Match().me.point, Match().other.point));
    if (bUseAnimation) kuUtil::DOBigToSmall(&(bMe ? txtMyPoint : txtOtherPoint)->object(), 0.5f, -0.5f, 0.5f);
}

void PanelIngame::ShowBallSide(std::optional<bool> me) {
    SetShown(ScoreTrinkleMeImg, me == true);
    SetShown(ScoreTrinkleOppImg, me == false);
}

void PanelIngame::ShowNoticeGameInfo() {
    SetShown(txtNoticeGameInfo, true);
    SetShown(newsLine, true);
    txtNoticeGameInfo->Set(Kind());  // the loop itself doesn't begin behind another tab
    noticeLoop.Stop();
    noticeLoop = NoticeLoop();
}

Routine PanelIngame::NoticeLoop() {
    for (;;) {
        co_await RealSeconds(5);
        txtNoticeGameInfo->Set(Record());
        co_await RealSeconds(5);
        txtNoticeGameInfo->Set(Kind());
    }
}

void PanelIngame::ShowNotice(Player& player, MatchView::Notice notice, int point) {
    const bool isEnd = notice != MatchView::Fouled && !Manager().IsFreeThrow();
    const bool won = (notice == MatchView::Scored) == Manager().IsPlayerTurn();
    for (const Ref<PlayerThum>& card : players)
        if (isEnd) card->ShowOutcome(won);
    switch (notice) {
        case MatchView::Fouled:
            if (!AreNewsHeld()) ShowNews(player, Main("NOTICE_FOUL", Coloured(player)));
            return;
        case MatchView::Scored:
            return ShowBasket(player, point);
        default:
            ShowStop(player, notice);
    }
}

void PanelIngame::ShowBasket(Player& scorer, int point) {
    bDefended = false;  // the ball went in after the rebound
    if (const PlayerThum* card = CardOf(scorer)) PlayReal(PunchPosition(&card->object(), {0, 30, 0}, 0.5f));
    if (AreNewsHeld()) return;
    const bool isDebut = scorer.playerPoint == point && IsNew(scorer);
    ShowNews(scorer, Main("GAME_REPORT_0006", Coloured(scorer), point),
             Manager().IsFreeThrow() ? Throw()
             : isDebut               ? Main("NOTICE_DEBUT")
                                     : Reason(scorer));
}

void PanelIngame::ShowNoticeDefense() {
    bDefended = true;
    isStopSeen = Manager().stagePosetion.IsStopperThere();
}

/// When the shooter was hot, he is named each time: from now on the rivals play for somebody else.
std::string PanelIngame::Stopped(const Player& man, const Player& shooter) {
    namesRival = !namesRival || Manager().stagePosetion.duelWon;
    return namesRival ? Main("NOTICE_HELD", Coloured(man), ShortName(shooter.stat().NAME())) : Stops(man);
}

void PanelIngame::ShowStop(Player& player, MatchView::Notice notice) {
    const StagePosetion& stage = Manager().stagePosetion;
    const bool missed = notice == MatchView::Missed, blocked = notice == MatchView::Blocked;
    // Nobody is praised for a miss unless he was there. The man whom the user has sent helps to win the ball, too.
    const bool isTold = std::exchange(bDefended, false),
               defended = missed ? isTold && isStopSeen : isTold || stage.presser;
    if (AreNewsHeld()) return;
    const bool throws = Manager().IsFreeThrow(), theirs = !Manager().IsPlayerTurn();
    const bool planned = theirs && (blocked ? stage.Worth() == Match().me.guards : missed && stage.guarded);
    const bool praised = defended && !throws && !planned;
    const std::string stop = Main(stage.Worth() == 3 ? "NOTICE_STOPPED_THREE" : "NOTICE_STOPPED_TWO");

    // The man who has stopped the shooter is praised by name, and the user who has sent him for his choice.
    const Ref<Player>&presser = stage.presser, &stopper = stage.stopper;
    if (presser && (missed ? defended && !throws : praised && presser == StopperOf(player, notice)))
        return ShowNews(*presser, missed ? Stopped(*presser, player) : Stops(*presser),
                        planned ? stop : Main("NOTICE_LEADER"));

    // Colours praise: green tells what the user's side has done well, red what the rivals have.
    const bool mine = player.IsUser() && (IsPicked(player) || stage.isSetPlay);
    const std::string luck = missed && mine ? BadLuck(Odds()) : "";
    const std::string name = blocked ? Coloured(player) : ShortName(player.stat().NAME());
    const char* line = missed                         ? "GAME_REPORT_0001"
                       : blocked                      ? "NOTICE_BLOCKED"
                       : notice == MatchView::Charged ? "NOTICE_CHARGE"
                                                      : "GAME_REPORT_0002";
    if (missed && praised && stopper)
        ShowNews(*stopper, Stopped(*stopper, player));
    else
        ShowNews(player, Main(line, name),
                 throws             ? Throw()
                 : planned          ? stop
                 : !luck.empty()    ? luck
                 : IsPicked(player) ? Pick()
                                    : "");
    SetShown(noticeDefense, praised);
    txtNoticeDefense->Set(Main(Match().me.bSuccessTactics ? "NOTICE_SUCCESS_TACTICS" : "NOTICE_SUCCESS_DEFENSE"));
}

/// Why the scorer has scored: what the user has had played or prepared comes first.
std::string PanelIngame::Reason(const Player& scorer) {
    const StagePosetion& stage = Manager().stagePosetion;
    if (IsPicked(scorer)) return Pick();  // what the user's tap has done
    const PlayerThum* sent = !scorer.IsUser() && stage.presser ? CardOf(*stage.presser) : nullptr;
    if (const std::string luck = sent ? BadLuck(sent->ToldPercent()) : ""; !luck.empty()) return luck;
    if (stage.IsLongRun()) return Main("NOTICE_RUN", Score(std::max(stage.run, 0), std::max(-stage.run, 0)));
    if (!scorer.IsUser() && stage.presser) return Main("NOTICE_PAST", ShortName(stage.presser->stat().NAME()));
    if (!scorer.IsUser()) return advantage;
    if (!called.empty()) return called;
    if (scorer.playInfo->bSuccessTactics) return Main("NOTICE_SUCCESS_TACTICS");
    if (scorer.playInfo->leader == &scorer && !scorer.playInfo->isAdvised) return Main("NOTICE_LEADS");
    return stage.firstOption == &scorer ? Main("NOTICE_FIRST_OPTION") : advantage;
}

std::string PanelIngame::BadLuck(int percent) {
    constexpr int nearlySure = 65;
    constexpr double apart = 240;  // seconds
    if (percent < nearlySure || Clock::realNow < luckTold + apart) return "";
    luckTold = Clock::realNow;
    return Main("NOTICE_UNLUCKY", percent);
}

void PanelIngame::BeginClutchTime() {
    huddleDue = false;
    scoreBefore = {Match().me.point, Match().other.point};
}

void PanelIngame::ShowClutchNews() {
    const auto& [mine, theirs] = scoreBefore;
    const PlayInfo &me = Match().me, &other = Match().other;
    if (me.point == mine && other.point == theirs) return;
    const Player& best = *me.GetBestScorer();
    const std::string before = Score(mine, theirs), now = Score(me.point, other.point);
    ShowNews(best, Leads(best), Screens::RightToLeft() ? now + "  «  " + before : before + "  »  " + now);
    constexpr float read = 4;  // seconds: there is more in it than in the news of a shot, which may come soon
    ShowFor(newsLine, read);
    newsHeld = Clock::realNow + read;
}

bool PanelIngame::AreNewsHeld() const { return newsLine->OwnActive() && Clock::realNow < newsHeld; }

/// The news go again before they are old, so that each new one is noticed and the hall is seen in between.
void PanelIngame::ShowNews(const Player& player, const std::string& text, const std::string& mark) {
    newsBegan = Clock::realNow;
    changeNews.Kill();
    noticeLoop.Stop();
    SetShown(txtNoticeGameInfo, false);
    SetShown(noticeDefense, false);
    SetShown(opponentTip, false);  // it would lie over them
    SetShown(noticeMark, !mark.empty());
    txtNoticeMark->Set(mark);
    ShowFor(newsLine,
            mark.empty() ? 1.6f : 2.2f);  // the next attack has begun, and the user has to see what a tap does then
    txtNotice->Set(text);
    imgNotice->SetPicture(GameLook::Portrait(player.stat().ID));
    imgNoticeUniform->SetPicture(GameLook::Uniform(player.playInfo->emblem, player.playInfo->away));
    SetShown(txtNotice, true);
    SetShown(faceNotice, true);
    SpringIn(*faceNotice, 0);
}

void PanelIngame::ShowScore(int point, Object& hoop) {
    scoredAt = &hoop;
    scoredPlace = Camera::Main()->ToScreen(hoop.WorldPosition());
    overCourt->SetPosition(overCourt->RestingPlace());
    // The figure stays whole where the basket is at an edge of the free court. Below the news it has no room to rise
    // over the ring, and rises beside it, on the side of midcourt.
    const float unit = object().WorldScale().x, aside = 80 * unit, rise = 240 * unit, beside = 190 * unit;
    const float width = float(Screens::Shared().width), highest = news->Corners()[0].y - rise;
    glm::vec3 place = scoredPlace + glm::vec3(0, 30, 0);
    if (place.y > highest) place = {place.x + (place.x < width / 2 ? beside : -beside), highest, place.z};
    place.x = std::clamp(place.x, aside, width - aside);
    scoredRoom = highest - place.y;
    UIGood::ShowScore(point, hoop.WorldPosition(), place - scoredPlace, overCourt.Get());
}

void PanelIngame::ShowNoticeFreeThrow() {
    if (AreNewsHeld()) return;
    if (const Ref<Player>& thrower = Manager().freeThrowPlayer)
        ShowNews(*thrower, Main("NOTICE_AT_LINE", Coloured(*thrower)));
}

void PanelIngame::ShowEnd(bool won) {
    SetShown(panelClock, false);
    Scoreboard::left = 0;
    txtQuater->Set(Main("INFOTEXT_FULL_TIME"));
    txtPosetion->Set("");
    imgPosetionGuage->SetPart(0);
    UpdatePoint(true, won);
    const StagePosetion& stage = Manager().stagePosetion;
    if (const Player* hero = won ? stage.GetHero(true) : nullptr) {
        const bool scored = stage.Attacks(*hero), saved = scored && stage.IsSkill() && !hero->condition.bAutoCalled;
        if (saved && !IngameInfo::IsFirst()) savesSkills = true;  // in the first match a skill is charged for the user
        ShowNews(*hero, scored ? Main("GAME_REPORT_0006", Coloured(*hero), stage.Worth()) : Stops(*hero),
                 saved ? Main("NOTICE_SAVED") : MatchTexts::WonWith(stage, *hero));
    } else {
        const Player &best = *Match().me.GetBestScorer(), &cheered = won && stage.winner ? *stage.winner : best;
        ShowQuaterNews(cheered.playerPoint < best.playerPoint ? best : cheered);  // the best may sit on the bench
    }
    if (won && IsWatched(object())) MainUIManager::ShowFxConfetti();
}

void PanelIngame::ShowPossessionEarning(uint64_t dollars) {
    if (Manager().bClutchTime) return;
    ShowEarning(dollars);
    FlyDollars(possessionEarning, 1.2f);  // a basket's income comes after it, at the same place
}
void PanelIngame::ShowEarning(uint64_t dollars) {
    if (panelClock->OwnActive()) return;  // nothing lies over the last seconds
    txtPossessionEarning->Set("+" + GameInfo::NumberToUnitString(dollars, 2));
    ShowFor(possessionEarning, 1.2f);
}
void PanelIngame::ShowClutchEarning(uint64_t dollars) {
    txtClutchEarning->Set("+" + GameInfo::NumberToUnitString(dollars, 0));
    SetShown(possessionEarning, false);  // it has the same place
    FlyDollars(clutchEarning, 2);
}

void PanelIngame::FlyFromPlayers() const {
    const Camera* camera = Camera::Main();
    if (!camera || !IsWatched(object())) return;
    if (Manager().stagePosetion.IsShooting()) return Hub().UpdateCoinWithTarget();
    const Ref<Object> usual = std::exchange(Rewards::sky, earned);
    Rewards::hops = false;  // the rivals attack already
    for (const Ref<Player>& man : Match().me.players) {
        const glm::vec2 head = camera->ToScreen(man->character->NamePosition->WorldPosition());
        if (head.y < boosts->Corners()[2].y) continue;  // the cards hide that man
        Hub().AnimationGet(Data::RewardType::Dollar, head, 1, {}, true, false);
    }
    Rewards::hops = true;
    Rewards::sky = usual;
}

void PanelIngame::FlyDollars(const Ref<Object>& notice, float seconds) {
    auto* hub = Find<MainUIManager>();
    if (!hub) return;
    if (!IsWatched(object()) || panelClock->OwnActive()) {  // nothing lies over the last seconds
        hub->UpdateCoinWithTarget();
        return hub->ShowCoinBoxFlash();
    }
    ShowFor(notice, seconds);
    AfterReal(0.5f, [self = Ref(this), notice, hub = Ref(hub)] {
        if (!hub || !self) return;
        if (!IsWatched(self->object())) return hub->UpdateCoinWithTarget();
        hub->AnimationGet(Data::RewardType::Dollar, notice->GetBelow<Image>()->Middle(), 5, {}, true, false);
    });
}

void PanelIngame::ShowSkipped(int possessions, int me, int other) {
    txtSkipped->Set(Format("{0} {1}", possessions, Main("INFOTEXT_GAMEPLAYING_00")));
    txtSkippedMine->Set(Signed(me));
    txtSkippedTheirs->Set(Signed(other));
    constexpr float aside = 1500;
    Object* banner = skipped.Get();
    Tween::KillOf(banner);
    banner->SetActive(true);
    banner->SetPosition(banner->RestingPlace() - glm::vec3(aside, 0, 0));
    Sequence()
        .Then(MoveBy(banner, {aside, 0, 0}, 1.5f))
        .Wait(1)
        .Then(MoveBy(banner, {aside, 0, 0}, 1.5f).With(Ease::In))
        .Call([place = skipped] { SetShown(place, false); })
        .Owner(banner);
}

/// The news would be old when the banner goes.
void PanelIngame::HideNews() {
    changeNews.Kill();
    SetShown(newsLine, false);
}

void PanelIngame::ShowSkill(Player& player) {
    if (Manager().bClutchTime) return;
    SkillProductionActive->Show(player, player.stat().SkillName(), GameLook::Skill(player.stat().S_SKILL),
                                player.condition.SkillPoint());
    SetShown(SetPlayProductionActive, false);  // a skill may have taken the place of a set play
    HideNews();
    called = Main("SKILL_BANNER");
}

void PanelIngame::ShowSetPlay(Player& shooter, const Data::SetPlayInfo& play) {
    if (Manager().bClutchTime) return;
    const std::string name = ToCome::setPlays ? Main("SETPLAY_EASIER") : play.Name();  // what it is, or which one
    SetPlayProductionActive->Show(shooter, Main("LVUP_DES_011") + ": " + name, GameLook::SetPlay(play.id));
    HideNews();
    called = Main("SETPLAY_BANNER");
}

void PanelIngame::ShowMissMatch(const Player& defender, bool quick) {
    if (Manager().bClutchTime || Manager().stagePosetion.IsSkill()) return;  // a skill never misses
    advantage = Main(quick ? "MISMATCH_QUICK" : "MISMATCH_BIG", ShortName(defender.stat().NAME()));
}

void PanelIngame::HideBanners() {
    SetShown(SkillProductionActive, false);
    SetShown(SetPlayProductionActive, false);
}

void PanelIngame::TestUpdatePosetionText(const std::string& name) {
    const GameProperty* property = GameInfo::Property();
    txtTestPosetion->Set(name);
    SetShown(txtTestPosetion, property && property->bShowCurrentPossessionName);
}
