/// What his club has behind it, and where he goes on purpose: who only wanders about comes to few matches' ends.
#include "engine/core/Touches.h"
#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/api/Dual.h"
#include "game/api/Gifts.h"
#include "game/api/League.h"
#include "game/api/Minigame.h"
#include "game/core/GameInfo.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "tests/play/Offers.h"
#include "tests/play/PlayTest.h"
#include "tests/play/Restless.h"

using VX::Http::HttpRequest;

namespace {

constexpr int week = 7, games = 6;

/// Whole seasons, then days and games of the next one.
constexpr struct {
    int seasons, days, games;
} pasts[] = {{0, 2, games - 1},         // a full day lies ahead
             {0, 0, 0},                 // a new club
             {12, 0, 0},                // rich, and its first men retire
             {0, week - 1, 2 + 2 + 3},  // one win from the cup
             {3, week - 2, games - 1}};

void WinAtTheServer(int type) {
    const VX::Http::Possessions usual{28, 28, 28, 28};
    Person::Ask(VX::Http::League::BeginGame, usual, type);
    if (type == GameType::Playoff) return Person::Ask(VX::Http::League::EndGamePlayoff, 1, 80, 70);
    Person::Ask(VX::Http::League::EndGame, 1, 80, 70, std::string());
}

}  // namespace

void Restless::LivePast() {
    const auto& past = pasts[life.seed % std::size(pasts)];
    const int days = past.seasons * week + past.days;
    for (int today = 0; today <= days; today++) {
        if (today > 0) Pass(24 * 3600);
        Person::Ask(VX::Http::Account::Login);
        Person::Ask(VX::Http::Account::GetInfo);
        Person::Ask(VX::Http::Attendance::GetInfo);
        constexpr int threeWeeks = 21;  // of gifts
        if (today == threeWeeks)
            for (const int stars : {3, 4, 5}) PlayTest::Sign(stars);
        const bool sunday = today % week == week - 1;
        for (int left = today == days ? past.games : sunday ? 0 : games; left > 0; left--)
            WinAtTheServer(sunday ? GameType::Playoff : GameType::Regular);
    }
    for (int stage = 1, all = 1 + Chance(12); stage < all; stage++) {
        Person::Ask(VX::Http::MinigameRenewal::BeginGame, stage, true);
        Person::Ask(VX::Http::MinigameRenewal::EndGame, 3);
    }
    Person::Ask(VX::Http::Dual::GetInfo);
    for (const int rival : {1, 2, 3, 4}) {  // one win from the next tier
        Person::Ask(VX::Http::Dual::BeginGame, rival, VX::Http::Possessions{28, 28, 28, 28});
        Person::Ask(VX::Http::Dual::EndGame, 1, 80, 70, std::string());
    }
    Person::Ask(VX::Http::GiftBox::GetCodeGift, std::string("BUZZER"));
}

/// The club server sells nothing for money, and its letters lead nowhere.
void Restless::AddOffers() {
    HttpRequest::post = [usual = HttpRequest::post](const std::string& uri, const Form& form, auto done) {
        usual(uri, form, [=](Http::Reply reply) {
            Offers::AddTo(uri, reply, Offers::small + "," + Offers::great + "," + Offers::useful + "," + Offers::banks);
            const std::string without = R"("link":"")", with = R"("link":"https://localhost/")";
            for (size_t at = 0; (at = reply.text.find(without, at)) != std::string::npos; at += with.size())
                reply.text.replace(at, without.size(), with);
            done(reply);
        });
    };
}

void Restless::SetOut() {
    static constexpr const char* ways[] = {
        "Main_Lang.PICKUP_GAME_02 Main_Lang.GAME_TYPE_0002 BtnNext btnGameStart btnAuto",  // the street, by itself
        "Main_Lang.PICKUP_GAME_02 Main_Lang.PICKUP_GAME_04 btnGameStart",                  // a cup
        "Main_Lang.PICKUP_GAME_02 Main_Lang.PICKUP_GAME_05 selectButton",                  // the arena
        "Main_Lang.PICKUP_GAME_02 Main_Lang.PICKUP_GAME_06 Main_Lang.BTN_START",           // a minigame
        "Mission_Lang.MISSION_TEXT_004 rewardButton rewardButton pointChest",
        "bottomButtonTeam players !btnUpgrade btnRankUp",
        "bottomButtonTeam players btnUse btnSubTeam list",
        "bottomButtonShop",
        "nations"};
    const char* way = ways[Chance(int(std::size(ways)))];
    GoHome();
    Note(std::string("sets out: ") + way);
    if (way == std::string("nations")) return Hub().Open(Hub().popupOlympic);
    std::istringstream things(way);
    for (std::string thing; things >> thing;) {
        const bool holds = thing.starts_with("!");
        if (holds) thing.erase(0, 1);
        const auto isReady = [&] { return person->Sees(thing) && !person->Sees("groupStadium"); };
        for (int looks = 0; looks < 30 && !isReady(); looks++) Live(0.5f);
        Live(0.7f);
        if (person->Sees("popupBank") || person->Sees("popupPackOffer")) {  // they come uninvited
            Touches::PressBack();
            Live(0.7f);
        }
        if (!person->Sees(thing)) return;
        const Element& seen = *person->Find(thing).Get<Element>();
        touched[NameOf(seen)]++;
        Press(seen, holds ? 8 : 0.1f);
    }
    if (std::string(way).ends_with("BTN_START")) PlayMinigame();
    Live(5);
    HaveLuck();
}

/// Most of his matches are won, or he would see few prizes.
void Restless::HaveLuck() {
    if (GameInfo::IsPlaying() && Chance(4) > 0) Match().me.point += 20;
}

/// Without skill: his finger goes up from anywhere in the middle.
void Restless::PlayMinigame() {
    const glm::vec2 glass(Screens::Shared().width, Screens::Shared().height);
    for (int moves = 0; moves < 150 && !person->Sees("popupMiniGameEnd"); moves++) {
        const glm::vec2 from = glass * glm::vec2(0.1f + 0.01f * float(Chance(80)), 0.2f + 0.01f * float(Chance(50)));
        Touches::Down(0, from);
        for (int steps = Chance(8); steps > 0; steps--) {
            Live(0.07f);
            Touches::Move(0, from + glass * glm::vec2(0, 0.02f * float(steps)));
        }
        Live(0.07f);
        Touches::Up(0);
        Live(0.3f);
    }
}
