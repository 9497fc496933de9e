#include "game/core/GameInfo.h"

#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "game/core/GameProperty.h"

GameState GameInfo::state = GameState::Ready;
int GameInfo::gameType = GameType::NA;
PlayOffState GameInfo::playoffState = PlayOffState::NA;

GameResult GameInfo::PrevGameResult = GameResult::None;
bool GameInfo::NewBest = false, GameInfo::IsTutorial = false;
int GameInfo::tutoStep = 0, GameInfo::Reward = 0, GameInfo::RewardBonus = 0;

namespace {
std::vector<Ref<Component>> openQuestions;
}

void GameInfo::Created() {
    if (Find<GameInfo>() != this) return;  // a minigame's scene stands beside the lobby's, whose match goes on
    state = GameState::Ready;
    gameType = GameType::NA;
    playoffState = PlayOffState::NA;
    NewBest = IsTutorial = false;
    tutoStep = Reward = RewardBonus = 0;
    openQuestions.clear();
}

GameProperty* GameInfo::Property() {
    static const std::string path = "0_GameProperty/GameProperty";  // asked for in each frame
    return Properties<GameProperty>(path);
}

std::string GameInfo::NumberToUnitString(uint64_t number, int decimalCount) {
    constexpr std::string_view units[] = {"", "K", "M", "B", "T", "Q", "QT"};
    const std::string digits = std::to_string(number);
    const size_t group = (digits.size() - 1) / 3, whole = digits.size() - 3 * group;
    std::string text = digits.substr(0, whole);
    if (group > 0 && decimalCount > 0) {
        std::string part = digits.substr(whole, size_t(decimalCount));
        part.erase(part.find_last_not_of('0') + 1);
        if (!part.empty()) text += '.' + part;
    }
    return text.append(units[group]);
}

uint64_t GameInfo::Pow(uint64_t number, int power) {
    uint64_t result = number;
    for (int times = 1; times < power; times++) result *= number;
    return result;
}

void GameInfo::BeginDay() {
    for (Counter* counter : {&regularWin, &regularLose, &playoffWin, &playoffLose, &pickupWin, &pickupLose,
                             &GameResultAd, &BoxOpenAd, &BoxOpenAd_Pickup, &GetBallAd}) {
        *counter = 0;
    }
    for (Flag* flag :
         {&bPopupTrainPack, &bPopupBasketPack, &bPopupBattlePassPack, &OneDayBattlePassPopup, &bSpinOfDay,
          &bPiggyBankWin, &bPiggyBankLose, &bStarterPack, &bStarterPackTwo, &bSuperPack, &bSuperPackTwo, &bWinnerPack,
          &bRunnerPack, &bHealPackPopup, &bUltraPackPopup, &bAllInOnePack, &bTrainerPlayerPack, &bCommonPopupBox}) {
        *flag = true;
    }
}

GameInfo::Counter GameInfo::Dollar() { return Counter("Dollar", Property() ? Property()->beginDollar : 0); }
GameInfo::Counter GameInfo::Gold() { return Counter("Gold", Property() ? Property()->beginGold : 0); }

void GameInfo::Init() { IsTutorial = StageNumber == 1 && Preferences::Int("TUTO_CLEAR") == 0; }

void GameInfo::UpdateBestScore() {
    if (Score <= BestScore) return;
    BestScore = Score;
    NewBest = true;
}

void GameInfo::AddPopup(Component* question) { openQuestions.push_back(question); }

bool GameInfo::ClosePopup() {
    if (openQuestions.empty()) return false;
    const Ref<Component> front = openQuestions.back();
    openQuestions.pop_back();
    if (front) front->object().Send("OnNo");
    return true;
}
