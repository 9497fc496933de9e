#include "game/match_screens/GameResult.h"

#include "engine/canvas/Motions.h"
#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/api/Dual.h"
#include "game/api/PickupGame.h"
#include "game/core/GameLook.h"
#include "game/core/GameProperty.h"
#include "game/core/GameSound.h"
#include "game/core/Rewards.h"
#include "game/court_player/Player.h"
#include "game/lobby/GameSoundController.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match/IngameSave.h"
#include "game/match_screens/MatchTexts.h"
#include "game/match_screens/OpenReward.h"
#include "game/records/Badge.h"
#include "game/records/Built.h"
#include "game/records/Competitions.h"
#include "game/records/Dual.h"
#include "game/records/Missions.h"
#include "game/records/Offers.h"
#include "game/records/PickupGame.h"

namespace Data = VX::Data;
namespace Api = VX::Http;
using Data::RewardType;
using MatchTexts::Main;

namespace {

constexpr int doublings = 4;  // in a season

MainUIManager& Hub() { return *Find<MainUIManager>(); }
PlayPage& Tab() { return *Find<PlayPage>(); }
IngameInfo& Match() { return *Find<IngameInfo>(); }
int Played() { return Data::LeagueGameResult.gameType; }

std::string RewardName(int type) { return Main(Format("REWARDTYPE_{0}", type).c_str()); }

}  // namespace

// ---------------------------------------------------------------- The outcome

void TQ::GameResult::Init() {
    auto& result = Data::LeagueGameResult;
    result.gameType = GameInfo::gameType;
    if (Played() != GameType::ArenaGame) {
        const bool won = Match().isWin;
        result.league = Data::League.league;
        result.win = won;
        result.prevWinCount = result.winCount;
        result.prevLoseCount = result.loseCount;
        (won ? result.winCount : result.loseCount)++;
        GameInfo::PlayCount++;
    }
    const GameProperty* property = ::GameInfo::Property();
    needToShowVictory = property && property->testVictoryScene;
    bVictorySceneOpenFlow = bRefused = false;

    object().SetActive(true);
    if (auto* sounds = Find<GameSoundController>()) {
        sounds->StopBGM();
        sounds->StopAmbienceSound();
    }
    ShowOutcome();
    for (const Ref<Object>& later : {btnConfirm, btnAdvertise, panelAdvertise, panelChange, panelTicket})
        SetShown(later, false);
    ShowEarned({});
    Report();
}

void TQ::GameResult::ShowOutcome() {
    const IngameInfo& match = Match();
    const bool won = match.isWin;
    GameSound::Play(won ? "win_show" : "lose_show");
    txtResultDesc->Set(Main(won ? "INFOTEXT_WINNER" : "INFOTEXT_LOSER"));
    txtResultDesc->SetStyle(won ? "victory" : "defeat");
    SetShown(victoryLight, won);
    SetShown(defeatLight, !won);

    const MatchTexts::Competition competition = MatchTexts::ThisCompetition();
    imgLeague->SetPicture(GameLook::Trophy(Data::League.league));
    txtBarName->Set(competition.name);
    txtPlace->Set(MatchTexts::JoinedPlace(competition));
    MyTeamBG->SetPicture(GameLook::Emblem(match.me.emblem));
    OppTeamBG->SetPicture(GameLook::Emblem(match.other.emblem));
    txtNickMine->Set(MatchTexts::Nick(match.me.nick));
    txtNickOppo->Set(MatchTexts::Nick(match.other.nick));
    ShowScore();
    ShowPlayers();

    // The word falls onto the score: into a party, or so hard that it shakes.
    Object* word = &txtResultDesc->object();
    Tween::KillOf(word);
    word->SetScale(2.6f);
    Sequence fall;
    fall.Then(ScaleTo(word, glm::vec3(1), 0.35f).With(won ? Ease::Soft : Ease::InCubic)).Real().Owner(word);
    if (won)
        fall.At(0.15f, [] { MainUIManager::ShowFxConfetti(); });
    else
        fall.Then(PunchPosition(word, {0, -26, 0}, 0.5f));
}

/// Both sides count up; then the winner stands out.
void TQ::GameResult::ShowScore() {
    const IngameInfo& match = Match();
    const struct {
        const PlayInfo& side;
        const Ref<Text>& figure;
        const Ref<Image>& emblem;
        bool won;
    } halves[] = {{match.me, txtPointMine, MyTeamBG, match.isWin},
                  {match.other, txtPointOppo, OppTeamBG, !match.isWin}};
    for (const auto& [side, text, picture, won] : halves) {
        Text* figure = text.Get();
        Object *number = &figure->object(), *emblem = &picture->object();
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
        Sequence()
            .Wait(0.8f)
            .Then(ScaleTo(emblem, glm::vec3(won ? 1.08f : 0.86f), 0.4f).With(Ease::Lively))
            .Real()
            .Owner(emblem);
    }
}

/// Who scored, the best first.
void TQ::GameResult::ShowPlayers() {
    int most[2] = {};
    const std::pair<const std::vector<Ref<PlayerThum>>&, const PlayInfo&> sides[] = {{players, Match().me},
                                                                                     {otherPlayers, Match().other}};
    for (size_t half = 0; half < 2; half++) {
        const auto& [cards, side] = sides[half];
        std::vector<Ref<Player>> scorers = side.players;
        std::ranges::stable_sort(scorers, std::greater(), [](const auto& player) { return player->playerPoint; });
        if (!scorers.empty()) most[half] = scorers.front()->playerPoint;
        for (size_t place = 0; place < std::min(cards.size(), scorers.size()); place++) {
            cards[place]->RenewalInit(*scorers[place]);
            SpringIn(cards[place]->object(), 0.5f + 0.06f * float(place));
        }
    }
    for (size_t half = 0; half < crowns.size(); half++)
        SetShown(crowns[half], most[half] > 0 && most[half] >= most[1 - half]);
}

void TQ::GameResult::Hidden() { Rewards::sky = nullptr; }

// ---------------------------------------------------------------- The report

std::string TQ::GameResult::PlayersField() {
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
            Data::LeagueGameResult.po_round = Data::League.po_round;
            return Api::League::EndGamePlayoff(win, mine, theirs, answer);
        case GameType::Pickup:
            ::GameInfo::bPrePickUpGame = Data::PickupGame.chapter - 1;
            return Api::PickupGame::EndGame(win, answer);
        case GameType::ArenaGame:
            return Api::Dual::EndGame(win, mine, theirs, PlayersField(), answer);
        case GameType::Tournament:
            Data::LeagueTournament.bNeedReward = true;
            [[fallthrough]];
        default:
            return Api::League::EndGame(win, mine, theirs, PlayersField(), answer);
    }
}

void TQ::GameResult::OnRes(int errorCode) {
    bRefused = errorCode > 0;
    if (bRefused) return SetShown(btnConfirm, true);  // home, without rewards

    const auto& built = Data::Built;
    switch (Played()) {
        case GameType::Pickup: {
            const auto& result = Data::PickupGameResult;
            ShowEarned({{RewardType::Dollar, int64_t(result.rewardMoney) + built.BuiltDollar},
                        {RewardType::BP, result.rewardBP},
                        {RewardType::Exp, result.rewardExp},
                        {RewardType::SetplayCoin, result.rewardSetplayCoin},
                        {RewardType::TacticsCoin, result.rewardTacticsCoin}});
            break;
        }
        case GameType::ArenaGame: {
            const auto& result = Data::DualResult;
            std::vector<Earned> rewards = {{RewardType::Dollar, int64_t(result.rewardMoney) + built.BuiltDollar},
                                           {RewardType::BP, result.rewardBP},
                                           {RewardType::Exp, result.rewardExp}};
            if (result.win) rewards.push_back({result.rewardType, result.rewardValue});
            ShowEarned(rewards);
            ShowChange("flag", Main("DUEL_FLAGS"), std::to_string(result.flag - result.obtain), result.flag,
                       result.obtain);
            ShowTickets();
            break;
        }
        default: {
            IngameSave::Remove();
            const auto& result = Data::LeagueGameResult;
            ShowEarned({{RewardType::Dollar, int64_t(result.rewardMoney) + built.BuiltDollar},
                        {RewardType::Gold, result.rewardCash},
                        {RewardType::BP, result.rewardBP},
                        {RewardType::Exp, result.rewardExp}});
            if (result.rankTo > 0 && Played() != GameType::Tournament)
                ShowChange("trophy", Main("GAME_RESULT_01"),
                           result.rankFrom > 0 ? std::to_string(result.rankFrom) : "-", result.rankTo,
                           result.rankFrom > 0 ? result.rankFrom - result.rankTo : 1);
            CheckChampion();
        }
    }
    CountMissions();
    After(1, [self = Ref(this)] {
        if (!self) return;
        SetShown(self->btnConfirm, true);
        self->BtnAdvertise();
    });
    AfterReal(0.3f, [won = Match().isWin] { GameSound::Play(won ? "zap-electro1" : "zap-electro2"); });
}

void TQ::GameResult::CheckChampion() {
    auto& result = Data::LeagueGameResult;
    using Deed = Data::BadgeMissionType;
    constexpr int final = 3;
    if (Played() != GameType::Playoff || result.gameover != 1 || result.po_round != final) return;
    if (!result.win) return Data::Badge.IncreaseCounter(Deed::RunnerUp);
    result.po_round++;
    Data::Badge.IncreaseCounter(Deed::Winner);
    if (result.league == 1) Data::Badge.IncreaseCounter(Deed::WinnerLeague1);
    needToShowVictory = true;
}

void TQ::GameResult::CountMissions() {
    const bool won = Match().isWin;
    using Guide = Data::GuideMissionType;
    switch (Played()) {
        case GameType::Regular:
        case GameType::Playoff:
            Data::GuideMission.IncreaseCounter(Guide::PlayRegular);
            Data::SpecialMission.IncreaseCounter(Data::SpecialMissionType::PlayRegularGame);
            Data::LeagueMission.IncreaseCounter(Data::LeagueMissionType::PlayRegularGame);
            if (won) {
                Data::SpecialMission.IncreaseCounter(Data::SpecialMissionType::WinRegularGame);
                Data::Badge.IncreaseCounter(Data::BadgeMissionType::WinRegular);
            }
            Data::DailyMission.IncreaseCounter(Data::DailyMissionType::PlayRegularGame);
            break;
        case GameType::Tournament:
            Data::GuideMission.IncreaseCounter(Guide::PlayDailyTounerment);
            break;
        case GameType::Pickup:
            Data::GuideMission.IncreaseCounter(Guide::PlayPickup);
            Data::Badge.IncreaseCounter(Data::BadgeMissionType::PlayPickup);
            return Data::DailyMission.IncreaseCounter(Data::DailyMissionType::PlayPickupGame);
        default:
            return Data::GuideMission.IncreaseCounter(Guide::DuelPlay);
    }
    if (won) Data::Badge.IncreaseCounter(Data::BadgeMissionType::Win);
    if (Preferences::Int("TUTORIAL_GAME_RESULT") != 1) return;
    Preferences::Delete("TUTORIAL_GAME_RESULT");
    Api::Account::EventLog(won ? "TUTO_GAME_RESULT_WIN" : "TUTO_GAME_RESULT_LOSE", Api::Account::bUnique);
}

// ---------------------------------------------------------------- What it earned

void TQ::GameResult::ShowEarned(const std::vector<Earned>& rewards) {
    earned.clear();
    for (const Earned& reward : rewards) {  // each kind once
        const auto same = std::ranges::find(earned, reward.type, &Earned::type);
        if (same != earned.end())
            same->amount += reward.amount;
        else if (reward.amount > 0)
            earned.push_back(reward);
    }
    panelReward->SetActive(!earned.empty());
    for (size_t place = 0; place < imgReward.size(); place++) {
        const bool shown = place < earned.size();
        SetShown(Ref<Object>(imgReward[place]->object().Parent()), shown);
        if (!shown) continue;
        SpringIn(*imgReward[place]->object().Parent(), 0.1f * float(place));
        const auto& [type, amount] = earned[place];
        imgReward[place]->SetPicture(GameLook::Reward(type));
        txtRewardName[place]->Set(RewardName(type));
        Text* figure = txtReward[place].Get();
        PlayReal(Count(figure, 0, amount, 0.6f, [figure](int64_t now) { figure->Set(Format("{0:n0}", now)); }));
    }
    FlyEarned();
}

/// The counters know at once where they will end.
void TQ::GameResult::FlyEarned() {
    for (const auto& [type, amount] : earned) {
        if (type == RewardType::Dollar) Hub().IncreaseTargetCoin(uint64_t(amount));
        if (type == RewardType::Gold) Hub().IncreaseTargetGem(uint64_t(amount));
        if (type == RewardType::Ball) Hub().IncreaseTargetBall(uint64_t(amount));
    }
    After(0.5f, [self = Ref(this), flying = earned] {
        if (!self || !self->object().Active()) return;
        Rewards::sky = self->sky;  // behind the words, which stay readable
        for (size_t place = 0; place < std::min(flying.size(), self->imgReward.size()); place++) {
            Play(PunchScale(&self->imgReward[place]->object(), glm::vec3(0.25f), 0.5f));
            Hub().AnimationGet(flying[place].type, self->imgReward[place]->Middle(), 5, {}, true);
        }
    });
}

void TQ::GameResult::ShowChange(const char* icon, const std::string& name, const std::string& from, int to, int gain) {
    SetShown(panelChange, true);
    imgChange->SetPicture(icon);
    txtChange->Set(name);
    txtRankFrom->Set(from);
    txtRankTo->Set(Format("<color={0}>{1}</color>", gain > 0 ? "gain" : gain < 0 ? "loss" : "text", to));
}

/// The arena's; when none is left, the next one can be waited for or had at once.
void TQ::GameResult::ShowTickets() {
    const auto& ticket = Data::Dual.ticket;
    const bool none = ticket.Get() <= 0, comes = none && ticket.time.state == LocalTime::Known && !ticket.time.Passed();
    SetShown(panelTicket, true);
    txtTicket->Set(Format("{0}/{1}", ticket.Get(), ticket.max));
    SetShown(btnTicketRefill, none);
    SetShown(txtTicketTimer, comes);
    if (comes)
        kuUtil::Timer(
            txtTicketTimer, ticket.time, "{0}",
            [self = Ref(this)] {
                if (self) self->ShowTickets();
            },
            {}, 3);
}

void TQ::GameResult::BtnAdvertise() {
    const int left = doublings - ::GameInfo::GameResultAd;
    const bool offered = Played() == GameType::Regular && left > 0 && !Data::LeagueGameResult.rewardTwiceKey.empty();
    SetShown(btnAdvertise, offered);
    SetShown(panelAdvertise, offered);
    txtAdvertiseCount->Set(std::to_string(left));
}

void TQ::GameResult::OnPlayAd() {
    GameSound::Play(GameSound::click);
    Hub().WatchAd(
        [self = Ref(this)] {
            if (!self) return;
            Api::AdReward::GetTwiceReward(Data::LeagueGameResult.rewardTwiceKey,
                                          Bind(self.Get(), [self](int errorCode) {
                                              if (errorCode <= 0) self->Double();
                                          }));
        },
        false);
}

void TQ::GameResult::Double() {
    ::GameInfo::GameResultAd += 1;
    SetShown(btnAdvertise, false);
    SetShown(panelAdvertise, false);
    for (size_t place = 0; place < std::min(earned.size(), imgReward.size()); place++) {
        Object* icon = &imgReward[place]->object();
        Text* figure = txtReward[place].Get();
        const int64_t amount = earned[place].amount;
        Sequence()
            .Wait(0.5f)
            .Then(ScaleTo(icon, glm::vec3(1.15f), 0.6f))
            .With(Count(figure, amount, 2 * amount, 0.6f,
                        [figure](int64_t now) { figure->Set(Format("<color=gold>{0:n0}</color>", now)); }))
            .Then(ScaleTo(icon, glm::vec3(1), 0.3f));
    }
    After(1.4f, [self = Ref(this)] {
        if (self) self->FlyEarned();
    });
}

void TQ::GameResult::OnClickTicketRefillButton() { Hub().Open(Hub().popupArenaTicket); }

// ---------------------------------------------------------------- And on

void TQ::GameResult::OnConfirm() {
    GameSound::Play(GameSound::click);
    const auto again = [self = Ref(this)] {
        if (self) self->OnConfirm();
    };
    if (bRefused)
        return Tab().MovePage(Played() == GameType::ArenaGame ? PlayPageFlow::ArenaPage : PlayPageFlow::MainPage);
    if (std::exchange(needToShowVictory, false)) {
        bVictorySceneOpenFlow = true;
        Object* scene = Screens::Open("VictoryScene");
        if (auto* ceremony = scene ? scene->Get<Ceremony>() : nullptr) return ceremony->Begin(again);
        if (scene) scene->Destroy();
    }
    if (Played() != GameType::ArenaGame && Data::LeagueGameResult.boxReward && Data::Reward.SetNextBoxReward()) {
        const int box = Played() == GameType::Pickup ? 0 : Data::Reward.chestId;
        Hub().openReward->Init(box, Data::Reward.list, again);
        return Data::Reward.Clear();
    }
    auto& offers = Data::ShopEventNewInfo;
    if (Played() != GameType::ArenaGame) (Match().isWin ? offers.piggyBankWin : offers.piggyBankLose).Stack();
    Tab().SwitchFlow();
    Tab().ShowPage();
}
