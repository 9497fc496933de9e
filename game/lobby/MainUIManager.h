/// The lobby: five tabs below, balances above, and between them every page and popup of the game. Its screens reach
/// each other through it, by their classes:
///
///     Hub().Get<PopupCondition>().Open(player);
///
/// Which there are, its file tells. Title and minigames have none: who may be there asks `Find<MainUIManager>()`.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/canvas/Screens.h"
#include "game/api/RequestScreen.h"
#include "game/core/Lobby.h"
#include "game/core/LobbyWidgets.h"
#include "game/core/MessagePopup.h"
#include "game/lobby/LobbyTab.h"

class MainUIManager : public Lobby, public RequestScreen, public Places {
public:
    using Places::Get;

    // ---- Getting about (LobbyHub.cpp)

    /// Opens a popup or page that needs to know nothing: `Hub().Open<Spin>()`.
    template <class T>
    void Open() {
        Open(Place<T>());
    }
    static void Open(const Ref<Object>& screen);
    /// The same without a line of code, from a screen's file: `press="MainUIManager.OnOpen(popupOlympic)"`.
    void OnOpen(const std::string& place);
    /// Tells that a reward can't be had yet, after a tap on it.
    static void ShowNotReady();
    /// While something is celebrated over all tabs, none of them can be chosen.
    static void ShowTabs(bool on);
    /// Hides the lobby behind a world that takes the whole screen, and shows it again as it was left.
    void ShowLobby(bool on);
    /// Tabs of the shop. Whoever is short of anything is led to the last one, which a number beyond it means as well.
    static constexpr int draft = 0, pass = 1, resources = 2;
    void MoveToShop(int tab);
    void MoveToShopClosePopUp(int tab);
    /// Comes from the top bar, whatever is open.
    void OnReleaseGoToShop(int tab);
    /// Gems and dollars are among the supplies, balls only in a pack. Without one they are in the chip shop.
    void OnReleasePlus(int kind);
    /// Coins for tactics and set plays are in one pack, to which both purses lead.
    void OnMoveToShop();
    bool bTopMenuClick = false;  // a moment ago; the shop then explains nothing
    /// The hall behind all pages steps aside where there is a world to be seen: the court and the town.
    void UpdateHall();
    bool PlaysUnseen() const override;
    /// Is called by every button that offers something for an advert.
    void WatchAd(std::function<void()> callback, bool bShowPopup = true);

    void CheckPopup() override { openNext(); }
    /// What the front page has to tell and offer, one popup at a time.
    std::function<void()> openNext = [] {};
    bool bHoldCheckPopup = false;  // something that is no popup must not be covered by one

    /// The red dots: what waits behind each tab. Records tell when it may have changed.
    void UpdateAlarm();
    /// How much is new in each tab of the shop.
    static std::array<int, 3> ShopNews();
    /// Updates the town's dot alone: its balls grow while the player looks on.
    void UpdateTownAlarm();
    /// Hides the dot at 0.
    static void ShowDot(const Ref<Object>& dot, int count);

    /// The first badge of that kind goes on show, if there is room or a lesser one: after it was unlocked by playing,
    /// and with a season's reward (Showcase.cpp).
    static void UnLockUpdateBadge(int missionType);
    static void UnLockUpdateBadgeSeasonReward(int missionType);

    // ---- Messages (LobbyMessages.cpp)

    void OpenPopupMessage(const std::string& text, std::function<void()> ok = {}, bool showClose = false);
    MessagePopup* OpenPopupMessageYesNo(const std::string& text, std::function<void()> yes,
                                        std::function<void()> no = {});
    /// Opens in front of the other ones: a question that leads to the shop.
    MessagePopup* OpenPopupMessageYesNo01(const std::string& text, std::function<void()> yes,
                                          std::function<void()> no = {});
    void OpenPopupTip(const std::string& title, const std::string& text);
    void OpenPopupTip2(const std::string& title, const std::string& text);
    void OpenPopupNotice(const std::string& title, const std::string& text);
    /// Comes even when the game stands still.
    void DelayMessage(const std::string& text, std::function<void()> ok, bool showClose, float seconds);

    void ShowErrorPopup(int code, std::function<void()> onOk = {}) override;
    /// Nothing can be touched until HideLoading; what only lasts a moment isn't seen.
    void ShowLoading(bool setBadWifi = false) override;
    void HideLoading() override;
    bool IsLoading() const { return panelLoading && panelLoading->object().OwnActive(); }
    void ShowBadwifi();
    /// Does the same without being seen.
    void ShowBlockTouch();
    void SetLoadingAlpha(float alpha);

    // ---- Prices (Prices.cpp), of a VX::Data::RewardType

    /// Whether the player can pay; if not he is told, and led to the shop.
    static bool CheckPrice(int type, uint64_t price, int param = 0);
    /// Does the same for trainings, and for levels of tactics and set plays. The shop's packs hold what they cost.
    static bool CheckingPrice(int type, uint64_t price);

    // ---- Balances and level (TopBar.cpp)

    /// A balance of the top bar, which runs to its target in ten frames.
    struct Counter {
        uint64_t shown = 0, target = 0;
        float progress = 0;
        bool running = false;
        void Step();

        Ref<Text> text;
        bool whole = false;  // every digit, not "12.3K"
        void Write();
    };
    Counter gem, coin, ball;

    /// Shows what the account has, without counting.
    void TopUIFirstSetting();
    /// Counts to what the account has.
    void UpdateGem();
    void UpdateCoin();
    void UpdateBall();
    /// Does the same from a part of the way on, which a minigame sets; from 1 on it jumps there.
    void MiniUpdateGem() override;
    float fMiniGem = 0;
    /// Count to a target that was set before: a reward raises it, and the first icon that arrives starts the counting.
    void UpdateGemWithTarget() { Run(gem); }
    void UpdateCoinWithTarget() { Run(coin); }
    void UpdateBallWithTarget() { Run(ball); }
    void SetTargetGem(uint64_t to) { SetTarget(gem, to); }
    void SetTargetCoin(uint64_t to) { SetTarget(coin, to); }
    void IncreaseTargetGem(uint64_t by) { SetTarget(gem, gem.target + by); }
    void IncreaseTargetCoin(uint64_t by) { SetTarget(coin, coin.target + by); }
    void IncreaseTargetBall(uint64_t by) { SetTarget(ball, ball.target + by); }
    /// Show it at once.
    void InitGem(uint64_t to) { Set(gem, to); }
    void InitDollar(uint64_t to) { Set(coin, to); }

    void UpdateLevel();
    /// The club's crest and name instead of the small level.
    void TopPanelBigLogoSetting();
    void TopPanelBackToSmallLogoSetting();
    /// Writes "3/10", and fills the picture as far as that.
    static void SetGauge(Text& text, Image& image, int current, int total);

    // ---- Rewards (RewardFlight.cpp)

    /// Up to five icons hop out of a place on the screen and fly to where that VX::Data::RewardType is counted, which
    /// then counts: to a target set before, or to what the account has. Tells the first arrival.
    void AnimationGet(int kind, glm::vec2 from, int count, std::function<void()> callback = {},
                      bool updateWithTarget = false, bool sound = true);
    /// Where items fly to: the last of `toBag` that is seen, else the play tab.
    Object& Bag() const;
    /// Tells in a line what a kind is good for when the club gets the first of it. While Mira leads him, she does.
    void Introduce(int type, int param = 0);
    void ShowCoinBoxFlash();
    void CoinBoxAnimReset();
    /// Shows a pooled screen in front of everything, for so many seconds of game time.
    static Object* ShowOver(const std::string& pool, float seconds);
    static void ShowFxConfetti() { ShowOver("UIFXConfetti", 3); }
    static void ShowFxUpgrade() { ShowOver("PanelFXLevelUp", 3); }
    static void ShowFxSpin() { ShowOver("FxSpin", 4); }
    static void ShowFxSpinSelect() { ShowOver("FxSpinSelect", 3); }
    static std::string LoadChipItemText(int type);

    // ---- The requests' (LobbyHub.cpp)

    void StartCheckServerState() override;
    void ShowOfflineEarning() override;
    /// Asks once after an absence. Tells nothing when nothing was earned.
    void TakeOfflineEarning(std::function<void(int dollars)> taken);

    // ---- What there is

    using Lobby::bgGroup;  // the hall behind all pages
    Ref<Object> effectPanel, pageGroup, MainBottomButton;
    Ref<Object> toGold, toBall, toExp;
    std::vector<Ref<Object>> toBag;  // buttons of the inventory, and that of the drawer in which it lies
    Ref<PanelTop> panelTopMenu;
    Ref<Image> AccountEmblem;
    Ref<Text> txtAccountName, txtLevel;
    Ref<Object> btnTeamInfo;

    Ref<Toggle> bottomButtonPlay, bottomButtonTeam, bottomButtonShop, bottomButtonRank, bottomButtonBuilt;
    Ref<Object> alarmPlay, alarmTeam, alarmShop, alarmRank, alarmBuilt;

private:
    void Created() override;
    void Started() override;
    void Frame() override;
    void LateFrame() override;
    void Hidden() override;

    void DestroyExposeScroll() override;
    bool MatchWaits() const;

    /// Makes its tab.
    ShopTab& Shop() const;
    /// Tells what is short, and leads there if he likes.
    void OfferShop(int code);

    static void Run(Counter& counter);
    static void SetTarget(Counter& counter, uint64_t to);
    static void Set(Counter& counter, uint64_t to);

    Ref<Toggle> chosen;  // the tab that is shown
    Ref<Text> gemText, coinText, ballText, levelText;
    Ref<Image> levelGaugeBar, BigLevelGaugeBar;
    Ref<Element> coinBoxAni;  // the light behind the dollars
    Ref<Object> newKind;      // tells what the last one is good for

    Ref<Element> panelLoading;
    Ref<Object> panelLoadingBadWifi;
    Tween seqBadwifi, loadingFade;
    bool courtShown = false;    // before the lobby was hidden
    bool hideWhenFree = false;  // was asked to hide the loading while an advert ran

    NAMES(MainUIManager, effectPanel, pageGroup, MainBottomButton, toGold, toBall, toExp, toBag, panelTopMenu,
          AccountEmblem, txtAccountName, txtLevel, btnTeamInfo, bottomButtonPlay, bottomButtonTeam, bottomButtonShop,
          bottomButtonRank, bottomButtonBuilt, alarmPlay, alarmTeam, alarmShop, alarmRank, alarmBuilt, gemText,
          coinText, ballText, levelText, levelGaugeBar, BigLevelGaugeBar, coinBoxAni, panelLoading, panelLoadingBadWifi,
          OnOpen, OnReleasePlus, OnMoveToShop)
};

/// Screens of the lobby reach it like this; there has to be one.
inline MainUIManager& Hub() { return *Ref(Find<MainUIManager>()); }
