/// What the whole game asks for and no record of the server's holds: which match is on, what the game remembers between
/// its runs, and how large numbers are written.
#pragma once

#include "engine/core/Object.h"
#include "game/core/Protocol.h"
#include "game/core/Stored.h"

class GameProperty;

enum class GameState { Ready, Playing, Pause, GameOver, GameClear };
enum class PlayOffState { NA = -1, Lineup, Ready, Play, Done };
enum class GameResult { Win, Lose, None };

/// One stands in each scene that knows matches.
class GameInfo : public Component {
public:
    /// The server and a saved match know the game by it.
    static constexpr const char* Version = "1.0.0";

    // These start afresh with the scene.
    static GameState state;
    static int gameType;  // a GameType
    static PlayOffState playoffState;
    static bool IsPlaying() { return state == GameState::Playing; }
    static bool IsGameOver() { return state == GameState::GameOver; }

    /// The tuning values; none when their file is missing.
    static GameProperty* Property();
    /// Results shown since the game was started.
    static inline int PlayCount = 0;
    /// Notes that something of the game was used. AnalyticsManager sets it.
    static inline std::function<void(const std::string& name)> LogEvent = [](const std::string&) {};

    /// "12.34K": cut, never rounded.
    static std::string NumberToUnitString(uint64_t number, int decimalCount);
    /// The number itself for powers below 2; wraps round when it grows too large.
    static uint64_t Pow(uint64_t number, int power);

    // ---- Remembered between runs

    using Counter = Stored<int>;
    using Flag = Stored<bool>;

    static inline Counter tacticsOffenseId{"tacticsOffenseId", 1}, tacticsDefenseId{"tacticsDefenseId", 1};
    static inline Counter playoffRound{"playoffRound", 1}, playoffPlayCount{"playoffPlayCount"};
    static inline Counter bPrePickUpGame{"bPrePickUpGame"};  // the chapter before the last pickup game, from 0
    static inline Flag bPickupChapter{"bPickupChapter", true};

    // What shows once; true until then.
    static inline Flag GuideFirst{"bGuideFirst", true}, bGuideMissionClick{"bGuideMissionClick", true};
    static inline Flag bTuto{"bTuto", true}, bTutoSkillOff{"bTutoSkillOff", true};
    static inline Flag bFirstCondition{"bFirstCondition", true};
    static inline Flag bTeamUpgradeSecond{"bTeamUpgradeSecond", true}, bTeamUpgradeThird{"bTeamUpgradeThird", true};
    static inline Flag bFirstDefeat{"bFirstDefeat", true}, bSecondDefeat{"bSecondDefeat", true};
    static inline Flag bThirdDefeat{"bThirdDefeat", true};
    static inline Flag bRankDialogue{"bRankDialogue", true}, bGoldBoxPack{"bGoldBoxPack", true};
    static inline Flag bInitalChangePlay{"bInitalChangePlay", true}, bAutoGamePlay{"bAutoGamePlay", true};
    static inline Flag bPageEventFirstVisit{"bPageEventFirstVisit", true};
    static inline Flag bPopupPlayerChangeFirst{"bPopupPlayerChangeFirst", true};

    // The league day's own, see BeginDay.
    static inline Counter regularWin{"regularWin"}, regularLose{"regularLose"};
    static inline Counter playoffWin{"playoffWin"}, playoffLose{"playoffLose"};
    static inline Counter pickupWin{"pickupWin"}, pickupLose{"pickupLose"};
    static inline Counter GameResultAd{"GameResultAd"}, BoxOpenAd{"BoxOpenAd"}, BoxOpenAd_Pickup{"BoxOpenAd_Pickup"};
    static inline Counter GetBallAd{"GetBallAd"};
    static inline Flag bPopupTrainPack{"bPopupTrainPack", true}, bPopupBasketPack{"bPopupBasketPack", true};
    static inline Flag bPopupBattlePassPack{"bPopupBattlePassPack", true};
    static inline Flag OneDayBattlePassPopup{"OneDayBattlePassPopup", true}, bSpinOfDay{"bSpinOfDay", true};
    static inline Flag bPiggyBankWin{"bPiggyBankWin", true}, bPiggyBankLose{"bPiggyBankLose", true};
    static inline Flag bStarterPack{"bStarterPack", true}, bStarterPackTwo{"bStarterPackTwo", true};
    static inline Flag bSuperPack{"bSuperPack", true}, bSuperPackTwo{"bSuperPackTwo", true};
    static inline Flag bWinnerPack{"bWinnerPack", true}, bRunnerPack{"bRunnerPack", true};
    static inline Flag bHealPackPopup{"bHealPackPopup", true}, bUltraPackPopup{"bUltraPackPopup", true};
    static inline Flag bAllInOnePack{"bAllInOnePack", true}, bTrainerPlayerPack{"bTrainerPlayerPack", true};
    static inline Flag bCommonPopupBox{"bCommonPopupBox", true};
    /// Counts from 0 again and shows again what shows once a day.
    static void BeginDay();

    // ---- The stage game that the framework's own screens play

    static inline Counter StageNumber{"StageNumber", 1}, WinCount{"WinCount"}, Level{"Level", 1}, Tier{"Tier", 1};
    static inline Counter Score{"Score"}, BestScore{"BestScore"}, ReviveLife{"ReviveLife"};
    static inline Counter Trophy{"Trophy"}, GainTrophy{"GainTrophy"}, GainCoin{"GainCoin"};
    static inline Counter TournamentPlayerCount{"TournamentPlayerCount", 32};
    static inline Flag UseVibrate{"UseVibrate", true}, UseSound{"UseSound", true};
    /// What a new player has comes from the tuning values.
    static Counter Dollar();
    static Counter Gold();
    static bool IsFinal() { return WinCount == 4; }

    static GameResult PrevGameResult;
    static bool NewBest, IsTutorial;
    static int tutoStep, Reward, RewardBonus;
    void Init();
    static void IncreaseScore(int score) { Score += score; }
    static void UpdateBestScore();

    /// Open questions, the front one last. Closing answers it with no; false when there is none.
    static void AddPopup(Component* question);
    static bool ClosePopup();

private:
    void Created() override;

    NAMES(GameInfo)
};
