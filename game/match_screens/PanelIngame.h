/// Lies over the court during a match: the score, what happens, the user's five with a skill to tap, and the way into
/// the match. It only shows; the tab around it starts and boosts matches.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/canvas/Screens.h"
#include "engine/core/Routine.h"
#include "game/match/MissMatchPlayer.h"
#include "game/match_screens/PlayerThum.h"

namespace VX::Data {
struct SetPlayInfo;
}

/// Somebody's moment: his picture, his name, and what he does.
class ProductionBanner : public Component {
public:
    void Show(const Player& player, const std::string& what, const std::string& picture);

private:
    Ref<Image> thum, thumUniform, icon;
    Ref<Text> txtPlayerName, txtName;
    Tween leaving;  // the play is worth seeing, too

    NAMES(ProductionBanner, thum, thumUniform, icon, txtPlayerName, txtName)
};

class PanelIngame : public Component {
public:
    // ---- Before the first possession
    void InitTop();
    /// Also when the club gets another name or emblem.
    void UpdateTop();
    /// Gives each of the user's ten men a card.
    void InitPlayers();
    /// Where it is played and against whom. Both clubs come in after `wait` seconds, when the curtain is up.
    void ShowStadiumVS(float wait);
    void LeaveStadium(float seconds);
    void ShowQuaterStart();
    /// What can be opened beside the court: from the first quarter on.
    void ShowOffers(bool on);
    void UpdateGuideMission();

    // ---- Score and news
    void UpdatePosetion();
    void UpdatePoint(bool bUseAnimation, bool bMe);
    /// Whose ball it is; nobody's before the jump ball.
    void ShowBallSide(std::optional<bool> me);
    /// What is played and how it stands, by turns until the player looks at another tab.
    void ShowNoticeGameInfo();
    /// 1 scored so many points, 2 missed, 3 lost the ball.
    void ShowNotice(Player& player, int type, int point);
    /// Over that ring. It stays there while the camera already leaves.
    void ShowScore(int point, Object& hoop);
    void ShowNoticeDefense();
    void CloseNoticeDefense();
    void ShowPossessionEarning(uint64_t dollars);
    void ShowClutchEarning(uint64_t dollars);
    /// Most of a quarter in the arena and in the street.
    void ShowSkipped(int possessions, int me, int other);
    void ShowSkill(Player& player);
    void ShowSetPlay(Player& shooter, const VX::Data::SetPlayInfo& play);
    void HideBanners();
    void TestUpdatePosetionText(const std::string& name);
    /// The shooter of a possession, who may turn out to have a defender of another size.
    void SetMissMatch(Player* shooter) { missMatch->Reset(shooter); }
    void ShowMissMatch() { missMatch->InitActive(); }
    /// The court is to be seen, not what lies over it before a match and a quarter.
    bool IsCourtFree() const;

    // ---- Cards
    PlayerThum* CardOf(const Player& player) const;
    /// The court's and the bench's, of those who are there now.
    void SetPlayers();
    void ShowChangeSubPlayers(Player& leaving, Player& entering);

    /// The first pack that can be bought.
    void OnPurchasePopup();

    std::vector<Ref<PlayerThum>> players, subPlayerThums;
    Ref<Object> LeagueBtnFocus;  // for the tour
    Ref<Object> speedUPArrow, hiddenBtn002Text;
    Ref<Object> drops;   // over the cards: what a possession has cost each of the five
    Ref<Object> earned;  // dollars on their way from a basket, small enough to see who plays

private:
    void Shown() override;
    void LateFrame() override;
    void Hidden() override;

    Routine NoticeLoop();
    void ShowPlayoffSeedBonus();
    void ShowBench();
    void FlyDollars(const Ref<Object>& notice, const Ref<Text>& text, uint64_t dollars, int decimals);

    Ref<Text> txtMyNick, txtOtherNick, txtMyPoint, txtOtherPoint, txtQuater, txtPosetion, txtNotice, txtNoticeGameInfo;
    Ref<Image> imgMyEmblemBG, imgOtherEmblemBG, imgPosetionGuage, imgNotice, imgNoticeUniform;
    std::vector<Ref<Image>> imgMyExtendsEmblemBG, imgOtherExtnedsEmblemBG;  // what is in the clubs' colours
    Ref<Object> faceNotice, ScoreTrinkleMeImg, ScoreTrinkleOppImg, noticeDefense;
    Routine noticeLoop;

    Ref<Object> sky;        // where other dollars fly, behind the score
    Ref<Object> overCourt;  // goes with the court that is seen through it, since the last basket
    Ref<Object> scoredAt;
    glm::vec3 scoredPlace{0};   // on the screen, when it was scored
    Ref<Element> news, boosts;  // above and below the free court
    Ref<Object> earnings, possessionEarning, clutchEarning, skipped, playoffSeedBonus;
    Ref<Text> txtPossessionEarning, txtClutchEarning, txtSkipped, txtSkippedMine, txtSkippedTheirs;
    Screen<MissMatchPlayer> missMatch;
    Ref<ProductionBanner> SkillProductionActive, SetPlayProductionActive;

    Ref<Object> groupStadium, versus, panelQuaterStart;
    std::vector<Ref<PlayerThum>> versusMine, versusOppo;
    Ref<Image> imgStadium, imgEmblemMe, imgEmblemOpp;
    Ref<Text> txtNickMe, txtNickOpp, txtQuaterStartQuater, txtQuaterStartPossessions;

    Ref<Object> panelSubPlayers;
    Screen<class GuideMission> guideMission;
    Ref<Object> SpecialMission, LeagueMissionPanel, ShopBtn;
    Ref<Text> txtTestPosetion;

    NAMES(PanelIngame, players, subPlayerThums, LeagueBtnFocus, speedUPArrow, hiddenBtn002Text, drops, txtMyNick,
          txtOtherNick, txtMyPoint, txtOtherPoint, txtQuater, txtPosetion, txtNotice, txtNoticeGameInfo, imgMyEmblemBG,
          imgOtherEmblemBG, imgPosetionGuage, faceNotice, imgNotice, imgNoticeUniform, imgMyExtendsEmblemBG,
          imgOtherExtnedsEmblemBG, ScoreTrinkleMeImg, ScoreTrinkleOppImg, noticeDefense, sky, overCourt, earned, news,
          boosts, earnings, possessionEarning, clutchEarning, skipped, playoffSeedBonus, txtPossessionEarning,
          txtClutchEarning, txtSkipped, txtSkippedMine, txtSkippedTheirs, missMatch, SkillProductionActive,
          SetPlayProductionActive, groupStadium, versus, panelQuaterStart, imgStadium, versusMine, versusOppo,
          imgEmblemMe, imgEmblemOpp, txtNickMe, txtNickOpp, txtQuaterStartQuater, txtQuaterStartPossessions,
          panelSubPlayers, guideMission, SpecialMission, LeagueMissionPanel, ShopBtn, txtTestPosetion, OnPurchasePopup)
};
