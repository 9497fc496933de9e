/// The lobby: five tabs below, balances above, and between them every page and popup of the game. Its screens reach
/// each other through it, by their classes:
///
///     Hub().Get<PopupCondition>().Open(player);
///
/// The lobby's file lists all its screens. The title and minigames that run by themselves have no lobby: code that may
/// run there asks `Find<MainUIManager>()`.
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

    /// Opens a popup or page that needs no arguments: `Hub().Open<Spin>()`.
    template <class T>
    void Open() {
        Open(Place<T>());
    }
    static void Open(const Ref<Object>& screen);
    /// The same without a line of code, from a screen's file: `press="MainUIManager.OnOpen(popupOlympic)"`.
    void OnOpen(const std::string& place);
    /// Tells a user who has tapped a reward that he can't have it yet.
    static void ShowNotReady();
    /// While something is celebrated over all tabs, none of them can be chosen.
    static void ShowTabs(bool on);
    /// Hides the lobby behind a world that takes the whole screen, and shows it again as it was left.
    void ShowLobby(bool on);
    /// Tabs of the shop. A user who is short of anything is led to the last one; larger numbers mean that tab, too.
    static constexpr int draft = 0, pass = 1, resources = 2;
    void MoveToShop(int tab);
    void MoveToShopClosePopUp(int tab);
    /// Is called by the top bar, whatever is open.
    void OnReleaseGoToShop(int tab);
    /// Leads to the resources, which have gems and dollars, but balls only in a pack. When no such pack is offered,
    /// leads to the chip shop for balls.
    void OnReleasePlus(int kind);
    /// Leads to the pack with coins for both tactics and set plays.
    void OnMoveToShop();
    bool bTopMenuClick = false;  // the top bar has just led to the shop, which then explains nothing
    /// Shows the hall behind all pages, except where there is a world to be seen: the court and the town.
    void UpdateHall();
    bool PlaysUnseen() const override;
    /// Is called by every button that offers something for an advert.
    void WatchAd(std::function<void()> callback, bool bShowPopup = true);

    void CheckPopup() override { openNext(); }
    /// Opens the next popup that tells or offers something, when one is due.
    std::function<void()> openNext = [] {};
    bool bHoldCheckPopup = false;  // something else is shown that no popup may cover

    /// Updates the red dots, which tell what waits behind each tab. Is called by the records when that may have
    /// changed.
    void UpdateAlarm();
    /// How much is new in each tab of the shop.
    static std::array<int, 3> ShopNews();
    /// Updates the town's dot alone, since its balls grow while the user looks on.
    void UpdateTownAlarm();
    /// Hides the dot at 0.
    static void ShowDot(const Ref<Object>& dot, int count);

    /// These put the first badge of that kind on show, if there is room or a lesser one to replace: after it was
    /// unlocked by playing, and with a season's reward (Showcase.cpp).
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
    /// Shows the message after so many seconds, even when the game stands still.
    void DelayMessage(const std::string& text, std::function<void()> ok, bool showClose, float seconds);

    void ShowErrorPopup(int code, std::function<void()> onOk = {}) override;
    /// Nothing can be touched until HideLoading. The loading screen only becomes visible after a moment.
    void ShowLoading(bool setBadWifi = false) override;
    void HideLoading() override;
    bool IsLoading() const { return panelLoading && panelLoading->object().OwnActive(); }
    void ShowBadwifi();
    /// Keeps touches away without showing anything.
    void ShowBlockTouch();
    void SetLoadingAlpha(float alpha);

    // ---- Prices (Prices.cpp), of a VX::Data::RewardType

    /// Whether the user can pay. If not, he is told so; for dollars and gems, the shop is offered.
    static bool CheckPrice(int type, uint64_t price, int param = 0);
    /// Does the same for training, and for levels of tactics and set plays, and offers the shop's pack with that
    /// currency.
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
    /// These count to a target that was set before: a reward raises it, and the first icon that arrives starts the
    /// counting.
    void UpdateGemWithTarget() { Run(gem); }
    void UpdateCoinWithTarget() { Run(coin); }
    void UpdateBallWithTarget() { Run(ball); }
    void SetTargetGem(uint64_t to) { SetTarget(gem, to); }
    void SetTargetCoin(uint64_t to) { SetTarget(coin, to); }
    void IncreaseTargetGem(uint64_t by) { SetTarget(gem, gem.target + by); }
    void IncreaseTargetCoin(uint64_t by) { SetTarget(coin, coin.target + by); }
    void IncreaseTargetBall(uint64_t by) { SetTarget(ball, ball.target + by); }
    /// These two show the number at once.
    void InitGem(uint64_t to) { Set(gem, to); }
    void InitDollar(uint64_t to) { Set(coin, to); }

    void UpdateLevel();
    /// The club's crest and name instead of the small level.
    void TopPanelBigLogoSetting();
    void TopPanelBackToSmallLogoSetting();
    /// Writes "3/10", and fills the picture as far as that.
    static void SetGauge(Text& text, Image& image, int current, int total);

    // ---- Rewards (RewardFlight.cpp)

    /// Up to five icons hop out of a place on the screen and fly to the counter of that VX::Data::RewardType. It then
    /// counts to what the account has or, `updateWithTarget`, to a target that was set before. `callback` is called
    /// when the first icon arrives.
    void AnimationGet(int kind, glm::vec2 from, int count, std::function<void()> callback = {},
                      bool updateWithTarget = false, bool sound = true);
    /// Where items fly to: the last of `toBag` that can be seen, else the button of the play tab.
    Object& Bag() const;
    /// When the club gets something for the first time, tells in a line what it is good for. During the tour, Mira
    /// tells it.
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
    /// Asks the server once after an absence. `taken` isn't called when nothing was earned.
    void TakeOfflineEarning(std::function<void(int dollars)> taken);

    // ---- What there is

    using Lobby::bgGroup;  // the hall behind all pages
    Ref<Object> effectPanel, pageGroup, MainBottomButton;
    Ref<Object> toGold, toBall, toExp;
    std::vector<Ref<Object>> toBag;  // buttons of the inventory, and the button of the drawer that holds one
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

    /// Makes the shop's tab if there is none yet.
    ShopTab& Shop() const;
    /// Tells the user what he is short of, and leads him to the shop if he likes.
    void OfferShop(int code);

    static void Run(Counter& counter);
    static void SetTarget(Counter& counter, uint64_t to);
    static void Set(Counter& counter, uint64_t to);

    Ref<Toggle> chosen;  // the tab that is shown
    Ref<Text> gemText, coinText, ballText, levelText;
    Ref<Image> levelGaugeBar, BigLevelGaugeBar;
    Ref<Element> coinBoxAni;  // the light behind the dollars
    Ref<Object> newKind;      // what Introduce has shown last

    Ref<Element> panelLoading;
    Ref<Object> panelLoadingBadWifi;
    Tween seqBadwifi, loadingFade;
    bool courtShown = false;    // the court was shown before the lobby was hidden
    bool hideWhenFree = false;  // was asked to hide the loading while an advert ran

    NAMES(MainUIManager, effectPanel, pageGroup, MainBottomButton, toGold, toBall, toExp, toBag, panelTopMenu,
          AccountEmblem, txtAccountName, txtLevel, btnTeamInfo, bottomButtonPlay, bottomButtonTeam, bottomButtonShop,
          bottomButtonRank, bottomButtonBuilt, alarmPlay, alarmTeam, alarmShop, alarmRank, alarmBuilt, gemText,
          coinText, ballText, levelText, levelGaugeBar, BigLevelGaugeBar, coinBoxAni, panelLoading, panelLoadingBadWifi,
          OnOpen, OnReleasePlus, OnMoveToShop)
};

/// The lobby, for its own screens: there has to be one.
inline MainUIManager& Hub() { return *Ref(Find<MainUIManager>()); }
