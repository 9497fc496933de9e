/*
 * Shows how a finished match ended and what it paid, reports it to the server and leads the user
 * on from there. Init fills the page from the local match and sends the report; until the answer
 * comes, dashes stand for the amounts. OnRes then either marks the match as refused or fills in
 * the figures, lets them fly to the top bar and brings up the buttons. OnConfirm opens the pages
 * that follow and is called again as each one closes. The steps share `earned`, the rewards on
 * show, and the flags bRefused and needToShowVictory.
 */
#include "game/match_screens/GameResult.h"

#include "engine/canvas/Motions.h"
#include "game/api/Account.h"
#include "game/api/Dual.h"
#include "game/api/PickupGame.h"
#include "game/competitions/PanelFrontPage.h"
#include "game/competitions/PanelFrontPagePickupGame.h"
#include "game/competitions/PanelOpponentInfo.h"
#include "game/competitions/Rank.h"
#include "game/core/GameLook.h"
#include "game/core/GameProperty.h"
#include "game/core/GameSound.h"
#include "game/core/Known.h"
#include "game/core/Rewards.h"
#include "game/core/Stored.h"
#include "game/core/Tour.h"
#include "game/court_player/LivingFace.h"
#include "game/court_player/Player.h"
#include "game/lobby/Adverts.h"
#include "game/lobby/GameSoundController.h"
#include "game/lobby/MainUIManager.h"
#include "game/lobby/RewardItem.h"
#include "game/match/IngameInfo.h"
#include "game/match/IngameSave.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/GameResultStat.h"
#include "game/match_screens/OpenReward.h"
#include "game/match_screens/PageLevelUp.h"
#include "game/match_screens/PlayPage.h"
#include "game/match_screens/PopupArenaTicket.h"
#include "game/match_screens/VictoryScene.h"
#include "game/people/MatchTexts.h"
#include "game/people/PlayerFace.h"
#include "game/records/Account.h"
#include "game/records/Badge.h"
#include "game/records/BattlePass.h"
#include "game/records/Built.h"
#include "game/records/Competitions.h"
#include "game/records/Dual.h"
#include "game/records/Missions.h"
#include "game/records/Offers.h"
#include "game/records/PickupGame.h"
#include "game/shop/BattlePassPage.h"
#include "game/shop/DaliyMission.h"

namespace Data = VX::Data;
namespace Api = VX::Http;
using Data::RewardType;
using MatchTexts::Main;

namespace {

// The kind of the finished match, as Init has copied it from GameInfo. The methods below ask this
// copy, so for them it stays the same even when GameInfo::gameType changes.
int Played() { return Data::LeagueGameResult.gameType; }

/// The gems of a full day, which come with a page of their own.
uint64_t DayBonus() {
    const auto& league = Data::League;
    // A day's reward of another type than Gold counts as 0 here, since OnConfirm takes the result
    // off the gem counter.
    const bool due = Played() == GameType::Regular && league.IsRegularComplete() && !Data::LeaguePlayoff.isPlayoffDay;
    return due && league.fullGameRewardType == RewardType::Gold ? uint64_t(league.fullGameRewardValue) : 0;
}

// Counts the doublings by advert: Double raises it, and BtnAdvertise offers no more once it has
// reached `doublings`.
Daily<int> GameResultAd{"GameResultAd"};

}  // namespace

// ---------------------------------------------------------------- The outcome

void TQ::GameResult::Init() {
    auto& result = Data::LeagueGameResult;
    // Has to come first, because Played() reads this field, already in the next condition.
    result.gameType = GameInfo::gameType;
    if (Played() != GameType::ArenaGame) {
        const bool won = Match().isWin;
        result.league = Data::League.league;
        result.win = won;
        // The old counts are kept before one of them rises. A club at 3 wins and 2 defeats that
        // wins gets 3 and 2 as the previous counts, 4 and 2 as the new ones. Arena games leave
        // this record and PlayCount alone.
        result.prevWinCount = result.winCount;
        result.prevLoseCount = result.loseCount;
        (won ? result.winCount : result.loseCount)++;
        PlayCount++;
    }
    const GameProperty* property = ::GameInfo::Property();
    // False outside of tests at this point; CheckChampion sets it later for a won final. The
    // property may be null.
    needToShowVictory = property && property->testVictoryScene;
    bVictorySceneOpenFlow = bRefused = false;

    SetShown(Tab().Place<PanelOpponentInfo>(), false);
    object().SetActive(true);
    if (auto* sounds = Find<GameSoundController>()) {
        sounds->StopBGM();
        sounds->StopAmbienceSound();
    }
    ShowOutcome();
    // Both buttons wait for the server: OnRes brings them up, so the user can't go on before it is
    // known whether the match was accepted.
    for (const Ref<Object>& later : {btnConfirm, btnAdvertise}) SetShown(later, false);
    ShowReply(false);
    Report();
}

void TQ::GameResult::ShowOutcome() {
    const bool won = Match().isWin;
    GameSound::Play(won ? "win_show" : "lose_show");
    txtResultDesc->Set(Main(won ? "INFOTEXT_WINNER" : "INFOTEXT_LOSER"));
    txtResultDesc->SetStyle(won ? "victory" : "defeat");
    SetShown(victoryLight, won);
    SetShown(defeatLight, !won);

    competition = MatchTexts::ThisCompetition();
    MatchTexts::ShowCompetition(competition, imgLeague, txtBarName, txtPlace);
    SetShown(txtPlace, Known::Has(Known::Standings));  // "Group 85" says nothing to a new user
    ShowClubs();
    ShowBest();
    txtReason->Set(Reason());

    // The word falls onto the score. After a victory confetti flies up, after a defeat the word shakes.
    Object* word = &txtResultDesc->object();
    Tween::KillOf(word);
    // The word starts at 2.6 times its size and lands after 0.35 seconds. The confetti is placed
    // at 0.15 seconds, still during the fall, while the shake is appended and so begins only after
    // the landing.
    word->SetScale(2.6f);
    Sequence fall;
    fall.Then(ScaleTo(word, glm::vec3(1), 0.35f).With(won ? Ease::Soft : Ease::InCubic)).Real().Owner(word);
    if (won)
        fall.At(0.15f, [word = Ref(word)] {
            if (word && IsWatched(*word)) MainUIManager::ShowFxConfetti();
        });
    else
        fall.Then(PunchPosition(word, {0, -26, 0}, 0.5f));
}

std::string TQ::GameResult::Reason() {
    const PlayInfo &me = Match().me, &other = Match().other;
    // A lead that one man has turned is a better story than any sum, so it goes first. A turn in
    // the first quarter doesn't count, and without a man the figures below decide.
    if (const auto& [man, mine, theirs, quater, picked] = Match().ahead; man && quater > 1)
        return Main(picked ? "RESULT_TURNED_PICK" : "RESULT_TURNED", ShortName(man->stat().NAME()),
                    MatchTexts::Score(mine, theirs));
    const PlayerInstantRecord my = Sums(me), their = Sums(other);
    // Field goals include the threes, so these have to come off: 30 made with 10 threes are 20
    // twos. Against 18 twos of the rivals that is a difference of 2 shots, or 4 points.
    const int myTwos = my.FGM - my.TPM, theirTwos = their.FGM - their.TPM;
    const struct {
        const char* text;
        int points;  // what it has brought the club more than the rivals
        std::array<int, 4> figures;
    } reasons[] = {
        {"RESULT_BY_TWOS", 2 * (myTwos - theirTwos), {myTwos, my.FGA - my.TPA, theirTwos, their.FGA - their.TPA}},
        {"RESULT_BY_THREES", 3 * (my.TPM - their.TPM), {my.TPM, my.TPA, their.TPM, their.TPA}},
        {"RESULT_BY_FREE", my.FTM - their.FTM, {my.FTM, my.FTA, their.FTM, their.FTA}},
        {"RESULT_BY_STOPS", my.DEF - their.DEF, {my.DEF, their.DEF}},
        // A called shot always falls, any other one about every second time: half of its points are owed to the call.
        {"RESULT_BY_SKILLS", (me.calledPoints - other.calledPoints) / 2, {me.calledPoints, other.calledPoints}}};
    // After a defeat the sign turns round, so that the same search finds what the rivals were best
    // at. With twos at -4, threes at -9 and free throws at +2, the products are 4, 9 and -2, and
    // the threes are named. Of equal reasons the first in the list wins.
    const int winner = Match().Lead() < 0 ? -1 : 1;
    const auto& [text, points, figures] =
        *std::ranges::max_element(reasons, {}, [winner](const auto& reason) { return winner * reason.points; });
    // Reasons with only two figures pass zeros for the rest, as the array fills up with them.
    return Main(text, figures[0], figures[1], figures[2], figures[3]);
}

/// Both sides count up; then the winner stands out.
void TQ::GameResult::ShowClubs() {
    const IngameInfo& match = Match();
    const struct {
        const PlayInfo& side;
        const Ref<Image>&picture, &colour;
        const Ref<Text>&nick, &overall, &points;
        bool won;
    } halves[] = {{match.me, MyTeamBG, MyExtendsBG, txtNickMine, txtMyOverall, txtPointMine, match.isWin},
                  {match.other, OppTeamBG, OppExtendsBG, txtNickOppo, txtOppOverall, txtPointOppo, !match.isWin}};
    for (const auto& [side, picture, colour, nick, overall, points, won] : halves) {
        picture->SetPicture(GameLook::Emblem(side.emblem));
        colour->SetColour(GameLook::ClubColour(side.emblem, side.away));
        nick->Set(Nick(side.nick));
        overall->Set(std::to_string(side.Overall));

        Text* figure = points.Get();
        Object *number = &figure->object(), *emblem = &picture->object();
        // An older animation on the same object would go on writing over the start values set
        // below, so it has to end first.
        Tween::KillOf(number);
        Tween::KillOf(emblem);
        figure->Set("0");
        figure->SetAlpha(1);
        number->SetScale(1);
        emblem->SetScale(1);
        Sequence()
            .Then(Count(figure, 0, side.point, 0.8f, [figure](int64_t now) { figure->Set(std::to_string(now)); }))
            .Then(won ? PunchScale(number, glm::vec3(0.25f), 0.5f) : FadeTo(figure, 0.62f, 0.3f))
            .Real()
            .Owner(number);
        // The wait is as long as the count above, so emblem and figure react together, once the
        // final score stands.
        Sequence()
            .Wait(0.8f)
            .Then(ScaleTo(emblem, glm::vec3(won ? 1.08f : 0.86f), 0.4f).With(Ease::Lively))
            .Real()
            .Owner(emblem);
    }
}

/// Between the scores stands the user's man who has won the match in its last play, or else the one with the most
/// points, in joy or in grief.
void TQ::GameResult::ShowBest() {
    const auto& own = Match().me.players;
    // The list must not be empty, since the result is dereferenced unchecked. Among equals the
    // first one is taken.
    Ref<Player> top = *std::ranges::max_element(own, {}, [](const Ref<Player>& one) { return one->playerPoint; });
    std::string reason = std::to_string(top->playerPoint);
    float size = 1;
    // Only a victory can have a hero of the last play; after a defeat, or without such a hero, the
    // top scorer and his points stay.
    if (const auto* match = Find<PosetionManager>(); match && Match().isWin)
        if (Player* hero = match->stagePosetion.GetHero(true)) {
            top = hero;
            reason = MatchTexts::WonWith(match->stagePosetion, *hero);
            size = 0.7f;  // words are longer than a figure, and would lie over the heading
        }
    best->Show(top->stat().ID, Match().me.emblem);
    best->player->animator->keepsState = true;  // the user may look at another tab meanwhile
    best->player->animator->Play(Match().isWin ? "roar" : "grief");
    if (auto* face = best->player->object().GetBelow<LivingFace>()) face->smile = Match().isWin ? 1 : -0.7f;
    PlayerFace{.name = playerName, .withoutFirst = true}.Show(*top->data, Match().me.emblem);
    txtBestPoints->Set(reason);
    // Set each time, also to 1, because the smaller size for words would otherwise stay on for the
    // next match.
    txtBestPoints->object().Parent()->Parent()->SetScale(size);
}

/// Leaving early counts this screen's rewards at once. Those of later pages have to wait for their page.
void TQ::GameResult::Hidden() {
    // FlyEarned has pointed this at the page's own sky; once the page is hidden, later flights
    // must not use it.
    Rewards::sky = nullptr;
    CountEarned();
}

void TQ::GameResult::CountEarned() {
    // Without the hub there are no counters to bring up to date, so nothing happens.
    auto* hub = Find<MainUIManager>();
    if (!hub) return;
    hub->UpdateGemWithTarget();
    hub->UpdateCoinWithTarget();
    hub->UpdateBallWithTarget();
}

// ---------------------------------------------------------------- The report

std::string TQ::GameResult::PlayersField() {
    // One flat list with four figures a player and no mark between players: ID, points, threes,
    // rebounds. Two men give "7,12,2,5,9,8,1,4". The empty check keeps a comma from the front, and
    // a fraction of a rebound is cut off.
    std::string field;
    for (const Ref<Player>& player : Match().me.GetPlayers()) {
        const PlayerInstantRecord& record = player->instantRecord();
        field += Format(field.empty() ? "{0},{1},{2},{3}" : ",{0},{1},{2},{3}", player->stat().ID, record.PTS,
                        record.TPM, int(record.REB));
    }
    return field;
}

void TQ::GameResult::Report() {
    const IngameInfo& match = Match();
    const int win = match.isWin, mine = match.me.point, theirs = match.other.point;
    const auto answer = Bind(this, &GameResult::OnRes);
    switch (Played()) {
        case GameType::Playoff:
            // Stored before the report goes out, because CheckChampion compares this round with
            // the final when the answer is there.
            Data::LeagueGameResult.po_round = Data::League.po_round;
            return Api::League::EndGamePlayoff(win, mine, theirs, answer);
        case GameType::Pickup:
            PanelFrontPagePickupGame::bPrePickUpGame = Data::PickupGame.chapter - 1;
            return Api::PickupGame::EndGame(win, answer);
        case GameType::ArenaGame:
            return Api::Dual::EndGame(win, mine, theirs, PlayersField(), answer);
        // Regular and tournament matches share this report; unlike that of the playoffs it also
        // carries the players' figures.
        default:
            return Api::League::EndGame(win, mine, theirs, PlayersField(), answer);
    }
}

void TQ::GameResult::OnRes(int errorCode) {
    bRefused = errorCode > 0;
    // Leaves before the saved match is removed and before anything is counted or paid. OnConfirm
    // sees bRefused and takes the short way home.
    if (bRefused) return SetShown(btnConfirm, true);  // the user goes home, without rewards

    IngameSave::Remove();
    if (Played() == GameType::Tournament) {  // its front page goes on from there
        Data::LeagueTournament.bNeedReward = Match().isWin;
        PanelFrontPage::bShowResult = Data::LeagueTournament.gameover == 1;
    }
    // Has to run before FlyEarned, which takes both the amounts and the cells they start from out
    // of what this call sets up.
    ShowReply(true);
    FlyEarned(0.5f);
    CheckChampion();
    CountMissions();
    UpdateOpenPages();
    // The page may be gone when the second is over, hence the check of the reference before it is
    // used.
    After(1, [self = Ref(this)] {
        if (!self) return;
        SetShown(self->btnConfirm, true);
        self->BtnAdvertise();
    });
    AfterReal(0.3f, [won = Match().isWin] { GameSound::Play(won ? "zap-electro1" : "zap-electro2"); });
}

/// Updates the pages that the user looks at while the match ends, and those that show what the match has changed.
void TQ::GameResult::UpdateOpenPages() {
    const Object& lobby = Hub().object();
    if (auto* pass = lobby.GetBelow<BattlePassPage>(false)) pass->SetInfo();
    // Each of these pages may be missing, so each is checked. Only a regular match makes the
    // league table refresh.
    if (auto* table = lobby.GetBelow<Rank>(false); table && Played() == GameType::Regular) table->Refresh();
    if (auto* missions = lobby.GetBelow<DaliyMission>(false)) missions->DrawMissionList();
    for (SeasonMissionRow* mission : lobby.AllBelow<SeasonMissionRow>(false)) mission->Refill();
}

void TQ::GameResult::CheckChampion() {
    auto& result = Data::LeagueGameResult;
    // Goes on only when the final of the playoffs has ended the season; the loser then counts as
    // runner-up.
    if (Played() != GameType::Playoff || result.gameover != 1 || result.po_round != PlayoffRound::Final) return;
    if (!result.win) return Data::Count(deeds::runnerUp);
    // Moves the record past the final, so that this round no longer passes the check above.
    result.po_round++;
    Data::Count(deeds::champion);
    if (result.league == 1) Data::Count(deeds::topChampion);
    needToShowVictory = true;
}

void TQ::GameResult::CountMissions() {
    const bool won = Match().isWin;
    switch (Played()) {
        case GameType::Regular:
        case GameType::Playoff:
            Data::Count(deeds::leagueGame);
            if (won) Data::Count(deeds::leagueWin);
            break;
        case GameType::Tournament:
            Data::Count(deeds::tournamentGame);
            break;
        // Street and arena matches return from within the switch: they count neither as a win
        // below nor as the first match of the tour.
        case GameType::Pickup:
            return Data::Count(deeds::pickupGame);
        default:
            return Data::Count(deeds::arenaGame);
    }
    if (won) Data::Count(deeds::win);
    if (!Tour::bFirstMatch) return;
    // Cleared before the event is logged, so that later matches stop at the check above.
    Tour::bFirstMatch = false;
    Api::Account::EventLog(won ? "TUTO_GAME_RESULT_WIN" : "TUTO_GAME_RESULT_LOSE", Api::Account::bUnique);
}

// ---------------------------------------------------------------- What it earned

/// Before the server has answered, everything has its place already.
void TQ::GameResult::ShowReply(bool known) {
    // Runs twice a match, from Init with `known` false and from OnRes with true. The second run
    // builds the list anew with the amounts of the answer.
    earned = Earnings(known);
    // Entries are removed rather than hidden, so the cells close up and the index in `earned`
    // stays the index of the cell. FlyEarned and Double rely on that.
    std::erase_if(earned, [](const Earned& one) {  // nothing that he can't use yet
        return (one.type == RewardType::BP && !Data::BattlePass.IsKnown()) ||
               (one.type == RewardType::Exp && !Known::Has(Known::Standings));
    });
    for (size_t place = 0; place < imgReward.size(); place++) {
        const Ref<Object> cell = imgReward[place]->object().Parent();
        const bool filled = place < earned.size();
        // Before the answer each filled cell springs in, 0.1 seconds after its neighbour. With the
        // answer only cells that were hidden do so, such as one for a prize; the others just count
        // up.
        if (filled && (!known || !cell->OwnActive())) SpringIn(*cell, 0.1f * float(place));
        SetShown(cell, filled);
        if (!filled) continue;
        const auto [type, amount] = earned[place];
        Dim(*cell->Get<Element>(), known && amount == 0);
        imgReward[place]->SetPicture(GameLook::Reward(type));
        txtRewardName[place]->Set(Main(Format("REWARDTYPE_{0}", type).c_str()));
        Text* figure = txtReward[place].Get();
        if (known)
            PlayReal(Count(figure, 0, amount, 0.6f, [figure](int64_t now) { figure->Set(Format("{0:n0}", now)); }));
        else
            figure->Set("-");
    }
    ShowStanding(known);
    SetShown(goal, false);
    // A winner reads whom he can catch next. A new user finds his goal on the next page.
    if (Played() == GameType::Regular && Match().isWin && Known::Has(Known::Standings)) {
        goal->Show();
        // Laid out but transparent until the answer is there, so it holds its place before its
        // text may be read.
        goal->object().Get<Element>()->SetAlpha(known ? 1 : 0);
        if (known) SpringIn(goal->object(), 0.5f);
    }
    SetShown(panelTicket, Played() == GameType::ArenaGame);
    if (Played() == GameType::ArenaGame) ShowTickets();
}

/// What this kind of match pays.
std::vector<TQ::GameResult::Earned> TQ::GameResult::Earnings(bool known) {
    const auto& season = Data::LeagueGameResult;
    const auto& street = Data::PickupGameResult;
    const auto& duel = Data::DualResult;
    // Added to the dollars of each kind of match: 1,000 paid and 250 built show as 1,250.
    const int64_t built = Data::Built.BuiltDollar;
    if (Played() == GameType::Pickup)
        return {{RewardType::SetplayCoin, street.rewardSetplayCoin},
                {RewardType::TacticsCoin, street.rewardTacticsCoin},
                {RewardType::Dollar, street.rewardMoney + built},
                {RewardType::BP, street.rewardBP},
                {RewardType::Exp, street.rewardExp}};
    std::vector<Earned> all;
    if (Played() == GameType::ArenaGame)
        all = {{RewardType::Dollar, duel.rewardMoney + built},
               {RewardType::BP, duel.rewardBP},
               {RewardType::Exp, duel.rewardExp}};
    else
        all = {{RewardType::Dollar, season.rewardMoney + built},
               {RewardType::Gold, season.rewardCash},
               {RewardType::BP, season.rewardBP},
               {RewardType::Exp, season.rewardExp}};
    // Asked for only after the answer. A prize joins the cell of its type if there is one: 10 gems
    // of the match and a prize of 5 make one cell of 15. Otherwise it gets a cell at the end.
    // Street matches have returned before this.
    if (const Earned prize = known ? Prize() : Earned(); prize.amount > 0) {
        const auto same = std::ranges::find(all, prize.type, &Earned::type);
        if (same != all.end())
            same->amount += prize.amount;
        else
            all.push_back(prize);
    }
    return all;
}

/// What a win has brought besides: the arena pays for the opponent, the tournament for the stage.
TQ::GameResult::Earned TQ::GameResult::Prize() {
    const auto& duel = Data::DualResult;
    const auto& cup = Data::LeagueTournament;
    if (Played() == GameType::ArenaGame && duel.win) return {duel.rewardType, duel.rewardValue};
    if (Played() != GameType::Tournament || !Match().isWin) return {};
    // A win in the first stage leaves the record at 2, which gives index 0. A stage below 2 wraps
    // round to a huge number, and the check below turns it away along with stages beyond the list.
    const size_t stage = size_t(cup.stage) - 2;  // from 0; the record already tells of the next one
    if (stage >= cup.rewardList.size()) return {};
    return {cup.rewardList[stage].first, cup.rewardList[stage].second};
}

/// The club's place in the league, its flags in the arena, or how the series of the playoffs stands.
void TQ::GameResult::ShowStanding(bool known) {
    const bool duel = Played() == GameType::ArenaGame, series = Played() == GameType::Playoff;
    const auto& season = Data::LeagueGameResult;
    // In a tournament or street match the panel is hidden, though the lines below still fill it.
    SetShown(panelChange,
             duel || series || Played() == GameType::Regular);  // other games don't change the club's place
    SetShown(txtRankFrom, !series);
    SetShown(RightToward, !series);
    if (series) {
        imgChange->SetPicture("trophy");
        txtChange->Set(MatchTexts::PlayoffRound(season.round));
        return txtRankTo->Set(
            Format("<color={0}>{1} : {2}</color>", season.win ? "gain" : "loss", season.winCount, season.loseCount));
    }
    const auto& flags = Data::DualResult;
    // The record holds the flags after the match, so the old number is worked out: 120 flags with
    // 15 obtained means 105 before.
    const int from = duel ? flags.flag - flags.obtain : season.rankFrom, to = duel ? flags.flag : season.rankTo;
    // Both arena figures wait for the answer. The old league place can be shown earlier, and a
    // place of 0 counts as unknown.
    const bool knowsFrom = duel ? known : from > 0, knowsTo = known && (duel || to > 0);
    // More flags are better but a lower place is better, so the difference turns round: 105 to 120
    // flags is a gain of 15, place 5 to place 3 a gain of 2. With one side unknown it is 0 and the
    // colour stays neutral.
    const int gain = knowsFrom && knowsTo ? (duel ? to - from : from - to) : 0;
    imgChange->SetPicture(duel ? "flag" : "trophy");
    txtChange->Set(Main(duel ? "DUEL_FLAGS" : "GAME_RESULT_01"));
    txtRankFrom->Set(knowsFrom ? std::to_string(from) : "-");
    const char* colour = gain > 0 ? "gain" : gain < 0 ? "loss" : "text";
    txtRankTo->Set(Format("<color={0}>{1}</color>", colour, knowsTo ? std::to_string(to) : "-"));
}

/// Rewards fly to the top bar. Its counters get their new targets first.
void TQ::GameResult::FlyEarned(float wait) {
    // Raised at once and not when the rewards land, so that CountEarned finds the right targets if
    // the user leaves before the flight.
    for (const auto& [type, amount] : earned) {
        if (type == RewardType::Dollar) Hub().IncreaseTargetCoin(uint64_t(amount));
        if (type == RewardType::Gold) Hub().IncreaseTargetGem(uint64_t(amount));
        if (type == RewardType::Ball) Hub().IncreaseTargetBall(uint64_t(amount));
    }
    // The flight gets its own copy of the list, which later changes to `earned` don't touch.
    After(wait, [self = Ref(this), flying = earned] {
        if (!self) return;
        // Nobody would see a flight, so the counters go to their targets directly.
        if (!IsWatched(self->object())) {
            Hub().UpdateLevel();
            return self->CountEarned();
        }
        Rewards::sky = self->sky;                                // behind the words, which stay readable
        if (!Known::Has(Known::Standings)) Hub().UpdateLevel();  // no stars fly there yet
        // There may be more rewards than cells; those without a cell don't fly, though their
        // targets have been raised above.
        for (size_t place = 0; place < std::min(flying.size(), self->imgReward.size()); place++) {
            if (flying[place].amount <= 0) continue;
            Play(PunchScale(&self->imgReward[place]->object(), glm::vec3(0.25f), 0.5f));
            Hub().AnimationGet(flying[place].type, self->imgReward[place]->Middle(), 5, {}, true);
        }
    });
}

/// The arena's tickets; without any, the time to the next one and a button to get it at once.
void TQ::GameResult::ShowTickets() {
    const auto& ticket = Data::Dual.ticket;
    const bool none = ticket.Get() <= 0;
    txtTicket->Set(Format("{0}/{1}", ticket.Get(), ticket.max));
    SetShown(btnTicketRefill, none);
    // The countdown gets this same method as its callback, so figure, button and timer are all set
    // anew from the ticket's record.
    const bool comes = PopupArenaTicket::CountDown(txtTicketTimer, nextTicket, [self = Ref(this)] {
        if (self) self->ShowTickets();
    });
    SetShown(txtTicketTimer, none && comes);
}

void TQ::GameResult::BtnAdvertise() {
    txtAdvertiseCount->Set("X 2");
    // Needs a regular match, a doubling left, a key in the result's record and a user who knows
    // adverts already; failing one of these, the button is hidden.
    SetShown(btnAdvertise, Played() == GameType::Regular && GameResultAd < doublings &&
                               !Data::LeagueGameResult.rewardTwiceKey.empty() && Known::Has(Known::Adverts));
}

void TQ::GameResult::OnPlayAd() {
    WatchAdForTwice(*this, Data::LeagueGameResult.rewardTwiceKey, [this] { Double(); });
}

void TQ::GameResult::Double() {
    GameResultAd += 1;
    SetShown(btnAdvertise, false);
    for (size_t place = 0; place < std::min(earned.size(), imgReward.size()); place++)
        RewardItem::Double(imgReward[place]->object(), *txtReward[place], earned[place].amount, "{0:n0}");
    // FlyEarned adds to the targets instead of setting them, so this call comes on top of the one
    // in OnRes. The longer wait leaves time for the doubling on the cells.
    FlyEarned(1.9f);
}

void TQ::GameResult::OnClickTicketRefillButton() {
    Hub().Get<PopupArenaTicket>().Init(Data::Dual.ticket.regenRemainCount > 0, [self = Ref(this)] {
        if (self) self->ShowTickets();
    });
}

// ---------------------------------------------------------------- And on

void TQ::GameResult::OnConfirm() {
    // Given to the pages opened below, so that closing one leads back here. Each step takes back
    // its own condition before it opens a page, and the next pass gets beyond it.
    const auto again = [self = Ref(this)] {
        if (self) self->OnConfirm();
    };
    if (bRefused) {
        // Init has stopped the music, and this way home passes no other page that would start it
        // again.
        if (auto* sounds = Find<GameSoundController>()) sounds->PlayRandomPlayList();
        Tab().MovePage(Played() == GameType::ArenaGame ? PlayPageFlow::ArenaPage : PlayPageFlow::MainPage);
        return void(Tab().CheckTimeOver());  // otherwise the box score does this
    }
    if (std::exchange(needToShowVictory, false)) {
        bVictorySceneOpenFlow = true;
        VictoryScene::season = Data::League.season;
        return Screens::Open("VictoryScene")->Get<VictoryScene>()->Begin(again);
    }
    // Asked anew on each pass, so several boxes open one after the other until there is none left.
    // It has to come before chestId and the list are read.
    if (Played() != GameType::ArenaGame && Data::LeagueGameResult.boxReward && Data::Reward.SetNextBoxReward()) {
        const int box = Played() == GameType::Pickup ? 0 : Data::Reward.chestId;
        const auto closed = [again] {
            // The day's gems are held back until their own page: 500 in the account with a bonus
            // of 50 show as 450.
            Hub().InitGem(Data::Account.cash - DayBonus());
            again();
            Data::Reward.Clear();  // also of what an advert has doubled
        };
        // A new user's level would follow at once: one page and one tap are enough for both.
        PageLevelUp& level = Hub().Get<PageLevelUp>();
        // Joined only if the box can't be doubled by an advert and its contents fit on the level
        // page.
        const bool joined = !Known::Has(Known::Standings) && Data::LeagueGameResult.boxRewardTwiceKey.empty() &&
                            level.HasRoomFor(Data::Reward.list);
        if (joined && Data::Account.bLevelUp) {
            Hub().TopUIFirstSetting();  // with what the box holds; the level's dollars still fly there
            // Cleared before the page opens, or the same rise would be announced again.
            Data::Account.bLevelUp = false;
            return level.Open(closed, Data::Reward.list);
        }
        return Hub().Get<OpenReward>().Init(box, Data::Reward.list, closed);
    }
    // Victories and defeats fill separate banks. The branches above all return, so this is reached
    // only on the last pass, and a match is stacked once however many pages came before.
    auto& bank = Match().isWin ? Data::ShopEventNewInfo.piggyBankWin : Data::ShopEventNewInfo.piggyBankLose;
    if (Played() != GameType::ArenaGame && bank.Stack()) Tab().CountGifts();
    Tab().SwitchFlow();
    // A new user gets no box score yet.
    if (!Known::Has(Known::Standings)) return Tab().Get<GameResultStat>().OnConfirm();
    Tab().ShowPage();
}
