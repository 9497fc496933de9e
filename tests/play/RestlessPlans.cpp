// What his club has behind it, and where he goes on purpose: who only wanders about comes to few matches' ends.
#include "engine/core/Touches.h"
#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/api/Built.h"
#include "game/api/Dual.h"
#include "game/api/Gifts.h"
#include "game/api/League.h"
#include "game/api/Minigame.h"
#include "game/api/PickupGame.h"
#include "game/api/Player.h"
#include "game/competitions/PopupOlympic.h"
#include "game/core/GameInfo.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/minigames/StageRun.h"
#include "game/records/PlayerList.h"
#include "game/records/Tactics.h"
#include "game/team/PopupSetPlay.h"
#include "tests/play/Offers.h"
#include "tests/play/PlayTest.h"
#include "tests/play/Restless.h"

using VX::Http::HttpRequest;

namespace {

// Both the table of pasts and LivePast count with these: a season is seven days, six with up to
// six league games and a last one for the playoffs.
constexpr int week = 7, games = 6;

/// Whole seasons, then days and games of the next one.
constexpr struct {
    // The third number counts for the last day alone. {3, week - 2, games - 1} means 3 * 7 + 5 =
    // 26 days gone by, and five games played on day 26; the league days before it get their full
    // six.
    int seasons, days, games;
} pasts[] = {{0, 2, games - 1},         // a full day lies ahead
             {0, 0, 0},                 // a new club
             {12, 0, 0},                // rich, and its first men retire
             {0, week - 1, 2 + 2 + 3},  // one win from the cup
             {3, week - 2, games - 1}};

// Reports a match that nobody has played, begun and ended by requests alone, as 80:70. The
// playoffs have an end request of their own, without the text that the league's takes.
void WinAtTheServer(int type) {
    const VX::Http::Possessions usual{28, 28, 28, 28};
    Person::Ask(VX::Http::League::BeginGame, usual, type);
    if (type == GameType::Playoff) return Person::Ask(VX::Http::League::EndGamePlayoff, 1, 80, 70);
    Person::Ask(VX::Http::League::EndGame, 1, 80, 70, std::string());
}

/// What the club may not be able to do, or to pay.
void Try(const auto& request, const auto&... arguments) {
    // Swallows std::runtime_error and nothing else, so a request that doesn't succeed leaves the
    // past as it is and the next one follows.
    try {
        Person::Ask(request, arguments...);
    } catch (const std::runtime_error&) {
    }
}

}  // namespace

// Builds the club's history by requests, before he plays himself. The order matters: days pass
// first, since they bring what is spent, then come the minigames, the arena and the street.
void Restless::LivePast() {
    // The seed alone picks the past, so a fault comes back with its history. Seed 7 gives 7 % 5 =
    // 2, the row with twelve seasons, or 84 days.
    const auto& past = pasts[life.seed % std::size(pasts)];
    const int days = past.seasons * week + past.days;
    // The last day is included, and no time passes before day 0. So even the new club with {0, 0,
    // 0} logs in once, and the loop ends on the day on which he begins to play.
    for (int today = 0; today <= days; today++) {
        if (today > 0) Pass(24 * 3600);
        Person::Ask(VX::Http::Account::Login);
        Person::Ask(VX::Http::Account::GetInfo);
        Person::Ask(VX::Http::Attendance::GetInfo);
        constexpr int buildings = 23;
        // On the first day of each season all buildings are tried in turn, as far as the club can
        // build them then.
        for (int id = 1; id <= buildings && today % week == 0; id++) Try(VX::Http::Built::Build, id);
        constexpr int threeWeeks = 21;  // of gifts
        // Pasts shorter than 21 days never come here; of the table's rows these are the ones with
        // 84 and 26 days.
        if (today == threeWeeks)
            for (const int stars : {3, 4, 5}) PlayTest::Sign(stars);
        // Days count from 0, so the season's last one leaves 6 when divided by 7.
        const bool sunday = today % week == week - 1;
        // Sundays in the past are left without playoffs; only a past that ends on one plays them.
        // {0, week - 1, 2 + 2 + 3} wins six league games on each of days 0 to 5, then seven
        // playoff games on day 6.
        for (int left = today == days ? past.games : sunday ? 0 : games; left > 0; left--)
            WinAtTheServer(sunday ? GameType::Playoff : GameType::Regular);
    }
    // Chance(12) gives 0 to 11, so between none and eleven stages are won, in their order from the
    // first.
    for (int stage = 1, all = 1 + Chance(12); stage < all; stage++) {
        Person::Ask(VX::Http::MinigameRenewal::BeginGame, stage, true);
        Person::Ask(VX::Http::MinigameRenewal::EndGame, 3);
    }
    Person::Ask(VX::Http::Dual::GetInfo);
    // Seeds that are odd win against four rivals; even ones leave the arena untouched.
    for (int rival = 1; rival <= 4 && life.seed % 2; rival++) {  // one win from the next tier
        Person::Ask(VX::Http::Dual::BeginGame, rival, VX::Http::Possessions{28, 28, 28, 28});
        Person::Ask(VX::Http::Dual::EndGame, 1, 80, 70, std::string());
    }
    Person::Ask(VX::Http::GiftBox::GetCodeGift, std::string("BUZZER"));
    constexpr int gamesOfASeason = 36;  // their own figures are kept on the device
    // The matches were won by requests alone, so the device has counted none of them. Twelve
    // seasons add 12 * 36 = 432; a past without a whole season adds nothing.
    for (const auto& player : VX::Data::PlayerList.list) player->record.Regular() += past.seasons * gamesOfASeason;
    // Enough for the chest of today's missions, once he has claimed them.
    for (int levels = 25; levels > 0; levels--) Try(VX::Http::Player::LevelUp, VX::Data::Deck.main[0]);
    // One street game is begun and ended, if the club is able to.
    Try(VX::Http::PickupGame::BeginGame);
    Try(VX::Http::PickupGame::EndGame, 1);
    Try(VX::Http::Built::GetAllCoin, false);
}

/// The club server sells nothing for money, and its letters lead nowhere.
void Restless::AddOffers() {
    // Keeps the present handler in the new one and passes each request on to it, so what was
    // installed before still works. Installed twice, it would add the offers twice.
    HttpRequest::post = [usual = HttpRequest::post](const std::string& uri, const Form& form, auto done) {
        usual(uri, form, [=](Http::Reply reply) {
            // Comes before the search for links, so that empty links in what it adds are filled
            // too.
            Offers::AddTo(uri, reply,
                          Offers::small + "," + Offers::great + "," + Offers::useful + "," + Offers::honours);
            const std::string without = R"("link":"")", with = R"("link":"https://localhost/")";
            // Goes on behind the filled link after each replacement, and ends when no empty one is
            // left.
            for (size_t at = 0; (at = reply.text.find(without, at)) != std::string::npos; at += with.size())
                reply.text.replace(at, without.size(), with);
            // The reply is handed on in any case, also when nothing in it was changed; otherwise
            // the game would wait for its answer.
            done(reply);
        });
    };
}

// Picks one way at random and walks it through Go, which ends it early when a thing doesn't come.
void Restless::SetOut() {
    // The words of a way are touched from left to right, with the meaning that Take gives them. A
    // word that stands twice is looked for twice, and may hit another row of the same list the
    // second time.
    static constexpr const char* ways[] = {
        "OnSpecialMode OnPickUpGame BtnNext btnGameStart btnAuto",  // the street, by itself
        "OnSpecialMode OnPickUpGame pulls pulls btnMyChapter",
        "OnSpecialMode OnDailyTournament btnGameStart",
        "OnSpecialMode OnClickAreanPage selectButton gameStartButton",
        "OnSpecialMode OnClickAreanPage ticketRefillButton OnClickAdOkButton",
        "OnSpecialMode OnClickAreanPage OnClickRankingButton lastSeasonButton rankingButton",
        "OnSpecialMode OnClickMiniGamePage OnClickButton",
        "OnSpecialMode OnClickMiniGamePage OnClickButton plays",
        "OnSpecialMode btnShootingChallenge plays btnRetry OnWatchAd waits btnClose plays btnGameEndOK",
        "btnRegularGame btnBracket",
        "btnRegularGame btnGameStart ShowBtnMoreGroup SpecialSubButton",
        "btnRegularGame btnGameStart ShowBtnMoreGroup OnGiftBox",
        "btnTeamInfo toggleBtnArr toggleBtnArr PanelLegend/list OnRecordPanel",
        "btnSpinofWheel btnStart noThanksBtn btnGemStart",
        "bottomButtonTeam players !btnUpgrade btnRankUp tabToSkip",
        "bottomButtonTeam players btnUse btnSubTeam list",
        "bottomButtonTeam players OnRecordPanel togglebtnArr ChampionsRingPanel",
        "bottomButtonTeam players tutoInjuryFocus ButtonUse",
        "bottomButtonTeam subPlayers OnSell btnOK",
        "bottomButtonTeam OnOffenseStrategy list btnUpgrade OnMoveToShop",
        "bottomButtonTeam OnDefenseStrategy list OnSelect",
        "bottomButtonTeam btnSetPlay slots OnUse",
        "bottomButtonTeam btnSetPlay PageSetPlay/list btnUpgrade PopupSetPlay/btnX",
        "bottomButtonTeam OnEditOption RecommandPosition SavePosition",
        "bottomButtonRank toggleBtnArr toggleBtnArr toggleBtnArr AllTimeToggle row",
        "bottomButtonBuilt building-1 OnOpenPopup btnUpgradeLoneType",
        "bottomButtonBuilt building-2 OnOpenPopup btnTraining cardlist btnSelected PageTrainingPlayer/btnTraining",
        "bottomButtonBuilt building-22 btnPlayGame",
        "bottomButtonShop ShopPanelChipShop/btn StepperCount StepperCount ButtonPosition",
        "bottomButtonShop",
        "nations nationList toggleBtnArr toggleBtnArr nationList BtnOk PopupTip4/OnClose",
        "nations nationList toggleBtnArr toggleBtnArr nationList BtnOk OnConfirm OnConfirm"};
    const char* way = ways[Chance(int(std::size(ways)))];
    constexpr int untilNoTicketIsLeft = 6;
    // Chance(8) is 0 once in eight times; then the same way is gone six times in a row.
    for (int times = Chance(8) ? 1 : untilNoTicketIsLeft; times > 0; times--) Go(way);
}

/// Whatever a red dot calls for can be done, and then it goes out.
void Restless::FollowDots() {
    // The ways of a dot take turns, so one that can't be gone just now doesn't keep the others
    // back.
    static const std::map<std::string, std::vector<const char*>> calls = {
        {"alarmAttendance", {"OnAttendance btnGet"}},
        {"alarmDailyMission", {"OnDailyMission rewardButton", "OnDailyMission toggleLeague list"}},
        {"alarmFreeGifts",
         {"OnFreeGifts freeButton", "OnFreeGifts getItButton UseTicket",
          "OnFreeGifts getItButton OnWatchAd waits btnClose"}},
        {"alarmMail", {"OnMessageClick btn btn btn btn btn btn btn btn", "OnMessageClick toggleButtonArr"}},
        {"alarmSpin", {"btnSpinofWheel btnStart noThanksBtn"}},
        {"alarmTeam", {"bottomButtonTeam btnSetPlay unused OnUse"}},
        {"alarmShop",
         {"bottomButtonShop hatList panelSkip", "bottomButtonShop toggleBtnArr#1 items items items items items items",
          "bottomButtonShop toggleBtnArr#2 OnWatchAdGem OnOkRelease waits btnClose",
          "bottomButtonShop toggleBtnArr#2 OnWatchAdGem UseTicket", "bottomButtonShop toggleBtnArr#2 OnGoldPiggyBank",
          "bottomButtonShop toggleBtnArr#2 OnRedPiggyBank",
          "bottomButtonShop toggleBtnArr#2 OnThankBuyReward btnBuyButton"}},
        {"alarmBuilt", {"bottomButtonBuilt btnGetAll OnGetBall"}}};
    // Counts the goes since the dot's number last fell, not all of them.
    constexpr int patience = 70;  // much may wait behind one dot
    for (const auto& [dot, ways] : calls) {
        int least = INT_MAX;
        // Goes home before each look, since the last way may have ended on any screen.
        for (int tries = 0; GoHome(), person->Sees(dot); tries++) {
            // A smaller number than ever before is progress and starts the count anew: from 5 to 4
            // gives another 70 goes, beginning with the first way. The text of the dot must be a
            // number, or std::stoi throws.
            if (const int left = std::stoi(person->Read(dot)); left < least) least = left, tries = 0;
            if (tries == patience) {
                // After the complaint he leaves this dot and turns to the next one.
                Complain(dot + " never goes out");
                break;
            }
            Go(ways[size_t(tries) % ways.size()]);
        }
    }
}

/// As far as the next thing can be touched.
void Restless::Go(std::string_view way) {
    GoHome();
    Note("sets out: " + std::string(way));
    std::istringstream things{std::string(way)};
    for (std::string thing; things >> thing;)
        if (!Take(thing)) break;
    // Also reached when the way broke off early. The time lets the last touch take effect, so that
    // HaveLuck finds a match or a run that has just begun.
    Live(5);
    HaveLuck();
}

/// Holds what begins with "!"; "#1" is the second of that name. False when it doesn't come.
bool Restless::Take(std::string thing) {
    // These words name no control and are dealt with before any search. Four of them always
    // succeed; "unused" can fail and so end the way.
    if (thing == "nations") return Hub().Open<PopupOlympic>(), true;
    if (thing == "plays") return PlayMinigame(), true;
    if (thing == "waits") return Live(11), true;  // for an advert's end
    if (thing == "unused") return OpenUnusedPlay();
    const bool holds = thing.starts_with("!");
    if (holds) thing.erase(0, 1);
    std::optional<size_t> number;
    // The number counts from 0: "toggleBtnArr#2" becomes the name toggleBtnArr and asks for the
    // third match.
    if (const size_t mark = thing.find('#'); mark != thing.npos) {
        number = std::stoul(thing.substr(mark + 1));
        thing.resize(mark);
    }
    std::vector<Choice> meant;
    // Sixteen looks with 0.7 seconds before each give a thing about eleven seconds to appear.
    for (int looks = 0; looks < 16 && meant.empty(); looks++) {
        Live(0.7f);
        if (person->Sees("popupBank") || person->Sees("popupPackOffer")) Touches::PressBack();  // they come uninvited
        // As long as this is seen he looks for nothing, and the look is used up. Otherwise a word
        // fits a control's whole name, its operation, the part behind a "/" or the part before a
        // space.
        if (!person->Sees("groupStadium"))
            std::ranges::copy_if(Choices(), std::back_inserter(meant), [&](const Choice& choice) {
                const std::string& name = choice.name;
                return name == thing || choice.does == thing || name.ends_with("/" + thing) ||
                       name.starts_with(thing + " ");
            });
    }
    // Without a number one match is enough; "#2" needs at least three.
    if (meant.size() <= number.value_or(0)) return false;
    // If some of the matches are worth a tap, the others are dropped. Not with a number, since
    // that counts through the whole list.
    if (!number && std::ranges::count(meant, true, &Choice::calls))
        std::erase_if(meant, [](auto& choice) { return !choice.calls; });
    const Choice& one = meant[number ? *number : size_t(Chance(int(meant.size())))];
    touched[one.name]++;
    Note(one.name);
    if (!holds) return one.act(), true;
    // A held control is pressed by the finger itself and not through act, which would be over at
    // once. It stays down for eight seconds.
    Touches::Down(0, person->Find(thing).Get<Element>()->Middle());
    Live(8);
    Touches::Up(0);
    return true;
}

// Opens the first set play that is unlocked and not in use, without a touch. When there is none,
// the false ends the way in Go.
bool Restless::OpenUnusedPlay() {
    for (const auto& play : VX::Data::SetPlay.list)
        if (play->bUnlocked() && !play->used) return Hub().Get<PopupSetPlay>().Open(play), true;
    return false;
}

/// Most of his matches are won, and some stages, or he would see few prizes.
void Restless::HaveLuck() {
    // A run that is going on is ended at once with 1, 2 or 3. In three of four cases a running
    // match gets 20 points more for his side.
    if (auto* run = StageRun::Standing(); run && run->IsPlaying()) run->End(1 + Chance(3), 100);
    if (GameInfo::IsPlaying() && Chance(4) > 0) Match().me.point += 20;
}

/// Without skill: his finger goes up from anywhere in the middle.
void Restless::PlayMinigame() {
    const glm::vec2 glass(Screens::Shared().width, Screens::Shared().height);
    // Stops as soon as either end screen is seen, and after 300 moves at the latest, so a game
    // that never ends can't hold him.
    for (int moves = 0; moves < 300 && !person->Sees("popupMiniGameEnd") && !person->Sees("EndGamePopup"); moves++) {
        // Starts between 10 and 89 percent of the width and between 20 and 69 percent of the
        // height. The longest swipe adds 7 * 4 = 28 percent, so it stays on the glass; with no
        // steps it is a mere tap.
        const glm::vec2 from = glass * glm::vec2(0.1f + 0.01f * float(Chance(80)), 0.2f + 0.01f * float(Chance(50)));
        Touches::Down(0, from);
        for (int step = 1, steps = Chance(8); step <= steps; step++) {
            Live(0.07f);
            Touches::Move(0, from + glass * glm::vec2(0, 0.04f * float(step)));
        }
        Touches::Up(0);
        Live(0.3f);
    }
}
