/*
 * Builds a menu of tests from three constant tables and lets it change a running game. Each table
 * entry becomes a copy of a template object: a toggle for a flag in GameProperty, an input for a
 * value, or a button for an operation. Started makes the rows unless devType is RELEASE, then
 * shows the button that opens them. A change runs through its row's handler into GameProperty or
 * the game's records, and InitTestMode reads these back into the controls, so a refused entry
 * gives way to the value in force. LateFrame writes the frame times while showFPS is set.
 */
#include "game/developer/UITestMenu.h"

#include <charconv>

#include "engine/canvas/Canvas.h"
#include "engine/core/Scenes.h"
#include "engine/services/Preferences.h"
#include "game/core/GameProperty.h"
#include "game/core/kuJsonTable.h"
#include "game/court_player/Posetion.h"
#include "game/lobby/Adverts.h"
#include "game/match/GameController.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/match_screens/SeasonEndTimer.h"
#include "game/onboarding/TutorialController.h"
#include "game/records/Account.h"
#include "game/records/League.h"

namespace {

/// Two tests that would start different minigames exclude each other.
constexpr struct {
    const char* name;
    bool GameProperty::*value;
    // While this other flag is on, the row can't be switched on. Null means that nothing hinders
    // it.
    bool GameProperty::*unless = nullptr;
} switches[] = {
    {"Frame times", &GameProperty::showFPS},
    {"Repeat one play", &GameProperty::useTest},
    {"Plays in their order", &GameProperty::useTestPlayPosetionSequencialy},
    {"Set plays only", &GameProperty::testSetPlay},
    {"No adverts", &GameProperty::testNoAdvert},
    {"Adverts fail", &GameProperty::testAdvertFails},
    {"Adverts close early", &GameProperty::testAdvertCloses},
    {"Three-point contest", &GameProperty::testEventThreePointGame, &GameProperty::testEventDunkGame},
    {"Shooting challenge", &GameProperty::testEventShootingChallenge, &GameProperty::testEventThreePointGame},
    {"Dunk shot", &GameProperty::testEventDunkGame, &GameProperty::testEventThreePointGame},
    {"Dribble run", &GameProperty::testEventDribbleGame, &GameProperty::testEventThreePointGame}};

// The two functions of an entry belong together: `set` receives the typed text and may refuse it,
// while `value` tells what is in force now, as text for the same input.
constexpr struct {
    const char* name;
    void (UITestMenu::*set)(const std::string&);
    std::string (*value)(const GameProperty&);
} fields[] = {
    {"Play to repeat", &UITestMenu::OnChangedRepeatTestModeValue, [](const GameProperty& p) { return p.testPosetion; }},
    {"Order begins with", &UITestMenu::OnChangedSeqTestModeValue,
     [](const GameProperty& p) { return std::to_string(p.testPosetionFrom); }},
    {"Our dress", &UITestMenu::ChangeMyTeamUniform,
     [](const GameProperty&) { return std::to_string(VX::Data::Account.emblem); }},
    {"Their dress", &UITestMenu::ChangeOPTeamUniform,
     [](const GameProperty&) { return std::to_string(VX::Data::League.oppInfo->emblem); }}};

constexpr std::pair<const char*, void (UITestMenu::*)()> commands[] = {{"Season ends soon", &UITestMenu::OnSeasonEnd},
                                                                       {"Day ends soon", &UITestMenu::OnTimeEnd},
                                                                       {"Skip the tour", &UITestMenu::OnClickTuToSkip},
                                                                       {"Advert", &UITestMenu::OnOpenAdTestSuite},
                                                                       {"Hide screens", &UITestMenu::OnToggleCanvasUI},
                                                                       {"Restart", &UITestMenu::OnRestart},
                                                                       {"Reset", &UITestMenu::OnReset}};

/// Adds another row, named after its label.
Object* Row(const Ref<Object>& first, const char* name) {
    Object* row = first->Copy();
    row->name = name;
    row->GetBelow<Text>()->Set(name);
    return row;
}

// The whole text must be a number that fits an int. "12" gives 12, but "12a", "+5", " 7", an empty
// text or one that overflows gives nothing. "-3" does pass, so callers check the range themselves.
std::optional<int> Whole(const std::string& text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

/// Changes a side's dress, also for the players who are already on the court.
void ChangeDress(const std::string& text, int& emblem, PlayInfo IngameInfo::*side) {
    // Numbers run from 1 to the size of the table TeamUniform. Anything else returns before the
    // record or the match is touched.
    const std::optional<int> number = Whole(text);
    if (!number || *number < 1 || *number > kuJsonTable::getTableSize("TeamUniform")) return;
    emblem = *number;
    // `emblem` refers to the caller's record, which is enough outside a match. A match has an
    // emblem of its own for each side, so it is set there before InitPlayers runs.
    if (auto* match = Find<IngameInfo>()) {
        (match->*side).emblem = emblem;
        match->InitPlayers();
    }
}

/// Lets the time end in ten seconds, and restarts its countdown if there is one.
void EndSoon(LocalTime& end) {
    end = LocalTime::Now(10);
    if (auto* timer = Find<SeasonEndTimer>()) timer->InitTimeEnd();
}

}  // namespace

// ---------------------------------------------------------------- Coming and going

void UITestMenu::Created() { Stay(); }

void UITestMenu::Started() {
    Get<Canvas>()->order = 100;  // in front of everything
    GameProperty& property = *GameInfo::Property();
    // Starting in the menu's own scene sets DEV before the check below, so the menu is made there
    // whatever devType was before. Created has called Stay, which lets the menu outlast the change
    // to the title.
    if (Scenes::Active() == "UITestMenu") {
        property.devType = DevType::DEV;
        Scenes::Load("Title");
    }
    // Hide also clears showFPS, so LateFrame has nothing to do in a release.
    if (property.devType == DevType::RELEASE) return Hide();
    MakeMenu();
    Show();
}

// Leaves just the button visible, with the list closed until OnOffMenu opens it.
void UITestMenu::Show() {
    const GameProperty& property = *GameInfo::Property();
    devMenu->SetActive(true);
    devMenu->Get<Element>()->SetAlpha(property.devBtnAlpha);
    canvas->SetActive(false);
    InitTestMode();
}

void UITestMenu::Hide() {
    GameInfo::Property()->showFPS = false;
    for (const Ref<Object>& part : {devMenu, canvas, infoGroup}) part->SetActive(false);
}

void UITestMenu::OnOffMenu() {
    canvas->SetActive(!canvas->OwnActive());
    // The values may have changed elsewhere while the list was closed, so they are read again on
    // opening.
    if (canvas->OwnActive()) InitTestMode();
}

void UITestMenu::MakeMenu() {
    for (const auto& one : switches) {
        auto* made = Row(toggle, one.name)->Add<Toggle>();
        made->OnChange([this, one](bool on) {
            GameProperty& property = *GameInfo::Property();
            // With "Three-point contest" on, a tap on "Dunk shot" gives true && !true, so its flag
            // stays false and InitTestMode turns the toggle back. Switching off works in any case,
            // since `on` is false then.
            property.*one.value = on && !(one.unless && property.*one.unless);
            InitTestMode();
        });
        // InitTestMode finds a control's entry by its index, so controls are added in the order of
        // the table, one for each entry.
        toggles.push_back(made);
    }
    for (const auto& one : fields) {
        auto* line = Row(number, one.name)->GetBelow<Input>();
        line->object().name = one.name;
        line->OnDone([this, one](const std::string& text) {
            (this->*one.set)(text);
            InitTestMode();
        });
        numbers.push_back(line);
    }
    for (const auto& [name, operation] : commands)
        Row(command, name)->Add<Button>()->SetAction([this, operation = operation] { (this->*operation)(); });
}

void UITestMenu::InitTestMode() {
    const GameProperty& property = *GameInfo::Property();
    // The handler of a toggle calls this method, so setting the toggles here mustn't call their
    // handlers again.
    for (size_t i = 0; i < toggles.size(); i++) toggles[i]->SetSilently(property.*switches[i].value);
    for (size_t i = 0; i < numbers.size(); i++) numbers[i]->Set(fields[i].value(property));
    infoGroup->SetActive(property.showFPS);
}

// ---------------------------------------------------------------- Frame times

void UITestMenu::LateFrame() {
    if (GameInfo::Property()->showFPS) UpdateFPS();
}

void UITestMenu::UpdateFPS() {
    // A moving average: each frame takes the value a tenth of the way to the newest time. From
    // 0.020 s, one frame of 0.030 s leads to 0.021 s, so a single slow frame hardly shows.
    deltaTime += (Clock::realDelta - deltaTime) * 0.1f;
    fpsCoolTime += Clock::realDelta;
    textTimeScale->Set(Format("TimeScale = {0}", Clock::scale));
    // The time scale above is written every frame, but the frame time waits until 0.3 seconds have
    // gathered, so that it can be read.
    if (fpsCoolTime < 0.3f) return;
    fpsCoolTime = 0;
    textFPS->Set(Format("{0:0.0}ms({1:0.}fps)", deltaTime * 1000, 1 / deltaTime));
}

// ---------------------------------------------------------------- What can be done

void UITestMenu::OnReset() {
    msgBox->Show("Reset progression?",
                 [] {
                     // The stored values go first, so the restarted game doesn't find them.
                     Preferences::DeleteAll();
                     GameController::OnRestart();
                 },
                 {});
}
void UITestMenu::OnRestart() { GameController::OnRestart(); }

void UITestMenu::OnSeasonEnd() { EndSoon(VX::Data::Account.seasonEndTime); }
void UITestMenu::OnTimeEnd() { EndSoon(VX::Data::League.timeEnd); }

void UITestMenu::OnClickTuToSkip() {
    // Tour and play page are looked up separately, so the page still goes to its main page when no
    // tour is running.
    if (auto* tour = Find<TutorialController>()) tour->QuitTutorial();
    if (auto* tab = Find<PlayPage>()) tab->MovePage(PlayPageFlow::MainPage);
}

void UITestMenu::OnOpenAdTestSuite() {
    if (Find<MainUIManager>()) ValdrixAdManager::ShowDebugAds();
}

void UITestMenu::OnToggleCanvasUI() {
    if (auto* hub = Find<MainUIManager>()) {
        // Changes the alpha alone, and the screens stay active. Any alpha above 0 becomes 0, and 0
        // becomes 1.
        auto* all = hub->object().Get<Element>();
        all->SetAlpha(all->Alpha() > 0 ? 0.f : 1.f);
    }
}

void UITestMenu::OnChangedSeqTestModeValue(const std::string& text) {
    // Zero, negative numbers and text that isn't a number leave the old start in place.
    if (const auto first = Whole(text); first && *first > 0) GameInfo::Property()->testPosetionFrom = *first;
}
void UITestMenu::OnChangedRepeatTestModeValue(const std::string& play) {
    // Takes the name of a play, not a number, and keeps it only if PosetionList knows it.
    if (PosetionList::Get().Find(play)) GameInfo::Property()->testPosetion = play;
}
void UITestMenu::ChangeMyTeamUniform(const std::string& text) {
    ChangeDress(text, VX::Data::Account.emblem, &IngameInfo::me);
}
void UITestMenu::ChangeOPTeamUniform(const std::string& text) {
    ChangeDress(text, VX::Data::League.oppInfo->emblem, &IngameInfo::other);
}
