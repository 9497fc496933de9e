/*
 * Plays adverts through a fake service whose events the test sends by hand, and later through the
 * invented adverts, and checks what the player gets and whether the game goes on. SetUp puts the
 * fake inside the mediation and the mediation inside the manager, so a request to the manager or
 * the lobby reaches the fake as Load or Show, and Tell sends the outcome back. The clock's scale
 * and bPurchaseProcess are shared state that an advert changes and has to give back. The start
 * callback must have been called before adverts are expected to load.
 */
#include "game/core/GameInfo.h"
#include "game/lobby/Adverts.h"

#include "game/api/AnalyticsManager.h"
#include "game/core/GameProperty.h"
#include "game/lobby/InventedAdverts.h"
#include "tests/game/lobby/InLobby.h"

namespace {

using Kind = AdvertService::Kind;
constexpr Kind Rewarded = AdvertService::Rewarded, Interstitial = AdvertService::Interstitial;

/// A platform's service that does what the test says.
struct StandIn : AdvertService {
    // Only keeps the callback, so the service counts as started when the test calls start itself.
    void Start(std::function<void()> started) override { start = std::move(started); }
    void Load(Kind kind) override { loads[kind]++; }
    bool IsReady(Kind kind) const override { return ready[kind]; }
    // Showing uses the advert up: IsReady stays false until Loaded is told again.
    void Show(Kind kind) override { ready[kind] = false; }
    // Readiness is set before the listener runs, so a listener that asks IsReady during the event
    // gets the new answer.
    void Tell(Kind kind, Event event) {
        if (event == Loaded) ready[kind] = true;
        happened(kind, event);
    }
    std::function<void()> start;
    // Indexed by Kind, with the rewarded one first: {3, 2} means three rewarded loads and two
    // interstitial ones.
    std::array<int, 2> loads{};
    std::array<bool, 2> ready{};
};

class AdvertsTest : public InLobby {
protected:
    void SetUp() override {
        InLobby::SetUp();
        kuJsonTable::loadFromFile("LanguageTable/Main_Lang", "Main_Lang", "NAME");
        // The expected message comes from the language table, so a new wording there doesn't break
        // these tests.
        none = kuJsonTable::getLocalData("Main_Lang", "NO_RESPOND_AD_1");
        auto made = std::make_unique<StandIn>();
        // Taken before ownership moves into the mediation. Don't use it after another call of Use,
        // which installs a different service.
        service = made.get();
        ValdrixAdManager::Use(std::make_unique<ADModuleMediation>(std::move(made)));
        Clock::scale = pace;
    }
    void Ready() {
        // Start has to come first, because the adverts are asked for only then.
        service->start();
        for (const Kind kind : {Rewarded, Interstitial}) service->Tell(kind, AdvertService::Loaded);
    }
    static void ExpectGameGoesOn() {
        EXPECT_EQ(Clock::scale, pace);
        EXPECT_FALSE(ValdrixAdManager::bPurchaseProcess);
    }

    // Not 1, so that a manager which sets the scale to 1 after an advert, instead of to its former
    // value, is caught.
    static constexpr float pace = 2;
    StandIn* service = nullptr;
    std::string none;  // what the player is told then
};

}  // namespace

// The cases run one after another on the same manager, so anything that one leaves behind shows in
// the next. A reward that comes after Hidden still counts, but one after DisplayFailed doesn't,
// since the player has been told by then that there is none. The interstitial's callback is no
// reward but the way on, so it runs once even if nothing could be shown.
TEST_F(AdvertsTest, EveryWayOutLetsTheGameGoOnAndRewardsOnceAtMost) {
    using enum AdvertService::Event;
    const struct {
        const char* way;
        Kind kind;
        std::vector<AdvertService::Event> events;
        int calls;
        bool told = false;  // that there is none
    } cases[] = {{"watched", Rewarded, {Earned, Hidden}, 1},
                 {"watched, told late", Rewarded, {Hidden, Earned}, 1},
                 {"told twice", Rewarded, {Earned, Hidden, Earned, Hidden}, 1},
                 {"closed early", Rewarded, {Hidden}, 0},
                 {"can't be shown", Rewarded, {DisplayFailed}, 0, true},
                 {"can't be shown, yet paid", Rewarded, {DisplayFailed, Earned}, 0, true},
                 {"between games", Interstitial, {Hidden}, 1},
                 {"between games, told twice", Interstitial, {Hidden, Hidden}, 1},
                 {"between games, can't be shown", Interstitial, {DisplayFailed}, 1}};
    Ready();
    for (const auto& one : cases) {
        SCOPED_TRACE(one.way);
        int calls = 0;
        const auto count = [&] { calls++; };
        // ShowInterstitial returns a value; the cast gives both branches of the conditional the
        // type void.
        one.kind == Rewarded ? ValdrixAdManager::ShowRewardedAd(count)
                             : void(ValdrixAdManager::ShowInterstitial(count));
        EXPECT_EQ(Clock::scale, 0);
        EXPECT_TRUE(ValdrixAdManager::bPurchaseProcess);
        // Counted before the events, since the end of the advert asks for the next one. Earned,
        // Hidden, Earned, Hidden must still raise it by 1, not by 2.
        const int loads = service->loads[one.kind];
        for (const auto event : one.events) service->Tell(one.kind, event);
        ExpectGameGoesOn();
        EXPECT_EQ(service->loads[one.kind], loads + 1) << "the next one";
        EXPECT_EQ(Heard(), one.told ? none : "");
        EXPECT_EQ(calls, one.calls);
        // Show has used this kind up, and the next case of the same kind needs one that is ready.
        service->Tell(one.kind, Loaded);
    }
}

TEST_F(AdvertsTest, WithoutOneThePlayerIsToldAndTheGameGoesOn) {
    service->start();
    int calls = 0;
    // With false the lobby skips its question and tells at once that there is none; without it,
    // the player has to press OK first.
    lobby->WatchAd([&] { calls++; }, false);
    EXPECT_EQ(Heard(), none);
    lobby->WatchAd([&] { calls++; });
    Wait(0.5);
    Press("OnOkRelease");
    EXPECT_EQ(Heard(), none) << "after the question whether he wants to watch one";
    // False tells the caller that nothing was shown; the callback isn't run in that case, so the
    // count stays 0.
    EXPECT_FALSE(ValdrixAdManager::ShowInterstitial([&] { calls++; }));
    EXPECT_EQ(calls, 0);
    ExpectGameGoesOn();
}

TEST_F(AdvertsTest, LoadsAreTriedAgainAfterLongerAndLongerWaits) {
    EXPECT_EQ(service->loads[Rewarded], 0) << "the service hasn't started";
    service->start();
    service->Tell(Interstitial, AdvertService::Loaded);
    Clock::scale = 0;  // as under an advert
    int loads = 1;
    // Each wait is checked from both sides: for 8 seconds there is no new load after 7.8, and
    // exactly one after 8.2. The scale of 0 shows that the waits don't depend on the match's
    // clock. From 64 on they grow no more.
    for (const int seconds : {2, 4, 8, 16, 32, 64, 64}) {
        SCOPED_TRACE(seconds);
        service->Tell(Rewarded, AdvertService::LoadFailed);
        Wait(seconds - 0.2);
        EXPECT_EQ(service->loads[Rewarded], loads);
        Wait(0.4);
        EXPECT_EQ(service->loads[Rewarded], ++loads);
    }
    service->Tell(Rewarded, AdvertService::LoadFailed);
    for (int taps = 0; taps < 3; taps++) lobby->WatchAd({}, false);  // don't wait, and don't add up
    // Longer than two waits of 64 seconds, so a retry left over from the failure, or one for each
    // tap, would show as a second load.
    Wait(130);
    EXPECT_EQ(service->loads[Rewarded], loads + 1);
    EXPECT_EQ(service->loads[Interstitial], 1);
}

// Both fail, yet one wait of 2 seconds serves both: {2, 2}. Once the interstitial has loaded, the
// next failure waits 2 seconds again and loads just the rewarded kind: {3, 2}.
TEST_F(AdvertsTest, BothKindsAreLoadedTogetherAndShareTheirWaits) {
    service->start();
    for (const Kind kind : {Rewarded, Interstitial}) service->Tell(kind, AdvertService::LoadFailed);
    Wait(2.2);  // the second failure in a row alone would wait for 4 seconds
    EXPECT_EQ(service->loads, (std::array{2, 2}));
    service->Tell(Interstitial, AdvertService::Loaded);
    service->Tell(Rewarded, AdvertService::LoadFailed);
    Wait(2.2);
    EXPECT_EQ(service->loads, (std::array{3, 2}));
}

TEST_F(AdvertsTest, WhatTheyBringIsWrittenDown) {
    const std::string file = PlayerFiles::Path("usage.log");
    // Lines of an earlier run would come before the ones that are compared here.
    std::filesystem::remove(file);
    AnalyticsManager::bInited = true;
    GameInfo::LogEvent = AnalyticsManager::Event;
    for (const Kind kind : {Rewarded, Interstitial})
        service->paid(kind, {"phone", "a \"shop\"\n", "gift", "full screen", 0.25});
    // Both are static and outlive the test, so they are put back before the checks.
    AnalyticsManager::bInited = false;
    GameInfo::LogEvent = [](const std::string&) {};

    // A raw string, so the backslashes are really in the log: quotes and line breaks in a name
    // have to arrive escaped, or one event would spread over two lines. Two payments make three
    // lines, as just one of the kinds also writes ADS_VIEW.
    const std::string impression =
        R"(ad_impression {"ad_platform":"phone","ad_source":"a \"shop\"\n","ad_unit_name":"gift",)"
        R"("ad_format":"full screen","value":0.25,"currency":"USD"})";
    std::ifstream lines(file);
    for (const std::string& event : {impression, std::string("ADS_VIEW"), impression}) {
        std::string line;
        std::getline(lines, line);
        EXPECT_TRUE(line.ends_with(" " + event)) << line;
    }
    EXPECT_EQ(lines.peek(), EOF);
}

TEST_F(AdvertsTest, InventedOnesCanFailAsRealOnesDo) {
    GameProperty& property = *GameInfo::Property();
    const struct {
        // A pointer to the flag that is switched on for the case. The first case takes one that
        // has nothing to do with adverts, so the same steps also run without trouble.
        bool GameProperty::*trouble;
        int calls;
        std::string told;
    } cases[] = {{&GameProperty::showFPS, 1, ""},  // no trouble
                 {&GameProperty::testAdvertCloses, 0, ""},
                 {&GameProperty::testAdvertFails, 0, none},
                 {&GameProperty::testNoAdvert, 0, none}};
    for (const auto& one : cases) {
        SCOPED_TRACE(&one - cases);
        property.*one.trouble = true;
        ValdrixAdManager::Use(std::make_unique<ADModuleMediation>(std::make_unique<InventedAdverts>()));
        int calls = 0;
        lobby->WatchAd([&] { calls++; }, false);
        EXPECT_EQ(Heard(), one.told);
        Wait(11);
        // Where no advert could be shown there is no card to close.
        if (auto* card = Find<AdvertCard>()) card->OnClose();
        Wait(1);
        EXPECT_EQ(calls, one.calls);
        ExpectGameGoesOn();
        // The property is shared, so the flag mustn't stay on for the next case.
        property.*one.trouble = false;
    }
}
