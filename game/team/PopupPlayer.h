/// One man of the club, to be looked at and developed: ratings, skill, contract, level, rank and records.
#pragma once

#include "engine/canvas/Screens.h"
#include "game/core/HoldRepeat.h"
#include "game/core/PopUpController.h"
#include "game/core/Stored.h"
#include "game/people/PutIn.h"
#include "game/team/PanelPlayerCharacter.h"
#include "game/team/PanelPlayerStats.h"

class PopupPlayer : public PopUpController {
public:
    virtual void Open(std::shared_ptr<VX::Data::Player> player);
    /// These two fill the upper half and the ratings, also when something about the player has changed.
    virtual void InitCharacterPanel();
    virtual void InitStatPanel();
    /// Shows what the player has done, in place of his ratings.
    virtual void InitRecordPanel();

    /// The club can pay for the player's next level, and he doesn't need a rank-up first. Without the dollars the
    /// button still works, but leads to the shop.
    bool CanLevelUp() const;
    Maybe<Button> btnUpgrade, tutoInjuryFocus;  // the second one treats him
    Maybe<Object> panelGrowth;                  // holds btnUpgrade, the bar that it fills, and the price
    /// The user has held the level button once.
    static inline Stored<bool> bGuidePopup{"bGuidePopup"};
    /// The tour hasn't ended yet, in which Mira shows how to hold it.
    static inline Stored<bool> bTuto{"bTuto", true};

    // ---- Buttons
    void OnUpgradeHold();
    void StopUpgrade() { upgrade.End(); }
    void OnRankUp();
    void OnUse();
    void OnSell();
    void OnCondition();
    void OnTrain();
    void OnSeasonQuestion();
    void OnSwitchAppearance();
    void OnRecordPanel();
    /// Leads from the records back to his ratings.
    void OnStatPanel();
    void OnSwitchRecordType(bool season);

protected:
    void Frame() override;
    void Hidden() override;

    std::shared_ptr<VX::Data::Player> player;
    bool bStatSeason = true;  // the records of this season, not of all his years
    Ref<PlayerCard> SelectCard;
    Ref<PanelPlayerCharacter> panelPlayerCharacter;
    Ref<Text> txtName, txtOverall, txtAttendableSeason;
    Ref<Object> panelStat;
    Screen<class PanelPlayerRecord> panelRecord;

private:
    bool LevelUp();
    void ReportLevels();
    /// Shows all that a new level changes.
    void ShowLevel();
    void ShowSkill();
    void ShowRankUp(int errorCode, const Json& reply);

    HoldRepeat upgrade;
    double openedAt = -1;          // in real time
    int incomeBefore = 0;          // when the popup was opened
    int levelUpCount = 0;          // in this hold
    uint64_t spent = 0, left = 0;  // dollars for these levels, and those left after them
    struct {
        int exp, levelHidden, rankLv;
    } before{};            // this hold; restored when the server refuses the levels
    bool payable = false;  // as the button shows it
    Tween filling;

    Ref<Object> playerCard, skillGroup;
    Ref<Image> BoxImage, imgSkillIcon;
    Ref<Text> Position, txtBackNum, txtStamina, txtHeight, txtWeight, txtRank;
    std::vector<Ref<Object>> stars, redStars;
    Ref<PanelPlayerStats> panelPlayerStats;
    Ref<Text> txtSkillNA, txtSkillName, txtSkillDesc, txtSkillCooltime;

    // Missing in the popup of a legend, who can't be developed any more.
    Maybe<Text> txtIncome, txtNextRank, txtRankCost, txtLevel, txtUpgrade, txtHold, txtUpgradePrice, txtUse;
    std::vector<Ref<Image>> rankPoint;
    Maybe<Image> gaugeExp;
    Maybe<Element> gaugeTip;
    Maybe<Object> panelNextRank, panelRankCost, panelUpgradeCost, upgradeGlow, FxRing, btnUse;
    Maybe<Button> btnRankUp;
    Maybe<Object> btnTrain;  // in the place of the treatment while he is well
    Maybe<Object> btnStatSeason, btnStatTotal;
    Maybe<PutIn> better;

    NAMES(PopupPlayer, btnUpgrade, tutoInjuryFocus, panelGrowth, SelectCard, panelPlayerCharacter, playerCard,
          panelStat, skillGroup, BoxImage, imgSkillIcon, txtName, txtOverall, Position, txtBackNum, txtStamina,
          txtHeight, txtWeight, txtRank, txtAttendableSeason, stars, redStars, panelPlayerStats, txtSkillNA,
          txtSkillName, txtSkillDesc, txtSkillCooltime, panelRecord, txtIncome, txtNextRank, txtRankCost, txtLevel,
          txtUpgrade, txtHold, txtUpgradePrice, txtUse, rankPoint, gaugeExp, gaugeTip, panelNextRank, panelRankCost,
          panelUpgradeCost, upgradeGlow, FxRing, btnUse, btnRankUp, btnStatSeason, btnStatTotal, OnUpgradeHold,
          StopUpgrade, OnRankUp, OnUse, OnSell, OnCondition, OnSeasonQuestion, OnSwitchAppearance, OnRecordPanel,
          OnStatPanel, OnSwitchRecordType, better, btnTrain, OnTrain)
};
