/// Mira leads a new user through his first evening: a match with its skills, then his team and the shop. He plays the
/// next match without her. Later she shows him the town and, once each, what else there is. In this class, "he" is the
/// user and "she" is Mira.
///
/// Each step is an operation of its own that reads like a line of a script: what she says, what she points to, and the
/// step to which a tap leads.
///
///     void TutorialController::GameStart10() {
///         Log("TUTO_2_GAME_008");
///         ShowPopManager("TUTO_014");
///         SetFocus(Tab().Get<GameStart>().rectTUTOBtnStart, &T::GameStart11);
///     }
///
/// The user can't leave the tour by accident, and never gets stuck in it: when a screen or an answer doesn't come, the
/// step before is offered again, and after a few attempts the tour ends. While a message of the game is open, Mira
/// waits.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/canvas/Screens.h"
#include "game/core/MessagePopup.h"
#include "game/core/Tour.h"
#include "game/onboarding/Mira.h"
#include "game/people/PlayerThum.h"
#include "game/people/ToSign.h"

class Player;
class PlayerCard;
class ShopPanelDraft;

/// What a new user is still to do or to be told. Tour.h has more of these. All are set when his club is founded.
namespace ToCome {
inline Stored<bool> levelUp{"TeamUpgradTuto"}, hat{"ShopHatBuy"}, signing{"ShopPlayerGet"};  // on the first evening
inline Stored<bool> care{"bPLAYERCONDITIONTUTO"}, specialGames{"EventPageTuto"};
inline Stored<bool> substitution{"bInitalChangePlay"};
inline Stored<bool> ownMatch{"OwnMatch"};  // without Mira
inline Stored<int> town{"OpenBuilt"};      // 2 once Mira has begun; see InitBuiltTuto
}  // namespace ToCome

class TutorialController : public Component {
public:
    using Step = void (TutorialController::*)();

    /// Removes what this device has noted for the first evening.
    static void Forget();

    // ---- From step to step (TutorialController.cpp)
    /// The user has tapped where he was asked to: goes on to the next step.
    void OnContinue();
    std::function<void()> nextCallback;
    /// Goes on with the first evening after the game was closed.
    void ThenSecondTutoStart();
    /// Ends the first evening early, until the user has his first hat. After his first match, a button offers that.
    void QuitTutorial();
    /// Mira has arrived with her bubble and begins to talk.
    void Speak();

    void OnSkillPlay();

    // ---- The first match (FirstMatchSteps.cpp), from the welcome panel on, and the end of the evening
    void InitGameStart();
    void GameStart1(), GameStart2(), GameStart3(), GameStart4(), GameStart5(), GameStart6(), GameStart6_Clubs(),
        GameStart7(), GameStart8(), GameStart9(), GameStart10(), GameStart11(), TipOff(), GameStart12(), GameStart13(),
        GameStart14();
    void UseSkill1(), UseSkill2(), UseSkill3(), OwnShots(), AutoSkill1(), AutoSkill2(), AutoSkill3(), AutoSkill4();
    void SpeedUp1(), SpeedUp2(), SpeedUp3(), SpeedUp4();
    void PlayOn(), BackToMatch(), LastShots(), LastShot(), Applause(), TutoDone(), OnTutoDone(bool plays = false);
    /// His first match without her has begun.
    void OnAttack();
    /// The last shot decides the match, which stands still until he has chosen who takes it.
    void OnLastShot();
    /// A tired starter leaves the court for the first time.
    void InGameChangePlayer1(), InGameChangePlayer2();

    // ---- The team (TeamSteps.cpp)
    void Team0(), Team1(), Team2(), Team3(), Team4(), Team5(), Team6(), Team7(), Team8(), Team9(), Team10(), Team11(),
        TeamEnd();
    void OnUpgradeHold(), OnTeamUpgrade(), TeamRankUpFocus(), OnTeamRankUp();
    void InitalPlayerTeamInfo(), InitalPlayerTeamInfo2();

    // ---- The shop (DraftSteps.cpp)
    void Draft1(), Draft2(), Draft3(), Draft4(), Draft5(), Draft6(), Draft6_Choose(), Draft6_OpenPopup(), Draft6_Buy(),
        Draft6_ClosePopup(), Draft7(), Draft8(), Draft9(), Draft10_BuyPlayer(), Draft10_ClosePopup(), Draft11(),
        Draft12(), Draft13(), Draft13_Shop(), Draft13_GoOn(), Draft13_PutIn(), Draft13_Plays(), Draft_End();
    void SecondVisitDraft(), SecondGameObejctOff();

    // ---- The town (BuildingSteps.cpp), after the first match that was played without Mira
    void InitBuiltTuto();
    void Built1(), Built2(), Built3(), Built3_OpenPopup(), Built3_Build(), Built4(), Built5(), Built5_OpenPopup(),
        Built5_Build(), Built6(), Built7(), Built8(), Built9(), Built10(), Built11(), Built12(), BuiltEnd(),
        BuiltLeft();

    // ---- What a team needs (FeatureSteps.cpp), each when its page is opened for the first time
    void PlayerCondition1(), PlayerCondition2(), PlayerCondition3(), PlayerCondition4(), PlayerCondition5();
    void InitSetPlayTuto(), SetPlay1(), SetPlay2(), SetPlay3(), SetPlay4(), SetPlay5(), SetPlayEnd();
    void InitOptionTuto(), Option1(), Option2(), Option3(), OptionEnd();
    void InitTacticsTuto(), Tactics1(), Tactics2(), Tactics3(), Tactics4(), Tactics4_Use(), Tactics5(), Tactics6(),
        Tactics7(), Tactics8(), Tactics9();

    // ---- League missions and special games (GuideSteps.cpp)
    void InitLeagueMission(), LeagueMissionButtonTuTo(), LeagueMissionEnd();
    void RenewalEventGameGuideStart(), RenewalEventGameGuide01(), RenewalEventGameGuide02(), RenewalEventGameGuide03(),
        RenewalEventGameGuide04(), RenewalEventGameGuide05(), RenewalEventGameEnd(), EventGameGuideEnd();

    Ref<Mira> popManagerAni;

private:
    void Created() override;
    void Started() override;
    void LateFrame() override;
    /// Begins the lesson that belongs to the event, or tells the present one. `then` is called after the lesson, or at
    /// once.
    void Listen(Tour::Event event, std::function<void()> then);

    // ---- What steps are written with
    /// Logs an event, once from each device.
    static void Log(const char* event);
    /// Shows her words. They disappear with the next step unless it has new ones.
    void ShowPopManager(const char* name, const char* table = "Tuto_Lang");
    /// She appears with her bubble, or says her words again.
    void Appear();
    /// A tap anywhere leads to the next step. Tell does the same after new words.
    void ActiveNext(Step next);
    void Tell(const char* name, Step next);
    /// Like Tell, but the next step follows by itself and adds its words to the same bubble. A tap brings all of them
    /// at once, and also presses the part to which they lead if it hits that.
    void Chat(const char* name, Step next);
    /// Only a tap on this part of a screen leads on, and the next step presses it. The part may still be about to
    /// appear.
    void SetFocus(const Ref<Component>& part, Step next);
    void SetFocus(const Ref<Object>& part, Step next);
    /// The marked button is only her advice: all of `part` can be used and stays bright. With `last`, a row of that
    /// list, only the rows up to it.
    void LetHimChoose(const Ref<Object>& part, const Ref<Object>& last = {});
    void LetHimClose(const PopUpController& popup, Step next);
    void LetHimLeaveTown();
    /// While she tells him something in a match, his cards and boosts work as ever. A tap anywhere else leads on.
    void LetHimCall();
    /// Frames a part of the screen that is only to be looked at.
    void Mark(const Ref<Component>& part);
    void Mark(const Ref<Object>& part);
    /// Promises so many gems for this step, beside her words.
    void Promise(int gems);
    /// Shows in the same place what she brings along.
    void ShowGift(const char* picture);
    void Wait(float seconds, Step next);
    /// Leads to the next step by itself, `after` seconds after `ready` has become true. When nothing is under way any
    /// more and it is still false, leads to `otherwise`.
    void Await(std::function<bool()> ready, Step next, Step otherwise, float after = 0, float patience = 3);
    /// The same, but once `ready` is true, he looks at the result until he taps anywhere.
    void AwaitSight(std::function<bool()> ready, Step next, Step otherwise);
    /// The same in a match, where the next step only comes between two attacks; the next attack waits for her.
    void AwaitPause(std::function<bool()> ready, Step next, Step otherwise, float after, float patience);
    /// Gems fly from what was tapped to their counter. The club has had them from the beginning, but its counter shows
    /// only those that Mira has handed over.
    void GetReward(int gems);
    /// Lessons about a page of the team, by the server's numbers. They end with gems from there, and can be skipped.
    enum Lesson { None, Tactics, SetPlays, PlayOrder };
    /// Returns false when he knows it already, or while another part of the tour is on.
    bool BeginLesson(Lesson which);
    void EndLesson();
    /// In this step his five can be tapped.
    void LetHimPlay();
    /// Shows the lobby's tabs up to this one: each appears when Mira speaks of it. The later ones wait for Known.
    void Reveal(const Ref<Toggle>& tab);

    /// Begins a part of the tour. Returns false while another one is on.
    bool Begin();
    void Go(Step step);
    void LeadTo(Step next);
    /// Up to the first match this device remembers each step.
    static Step Reached(Step from, Step to);
    void End();
    /// Two pages may offer to put a better player in. They have waited for the end of the tour.
    static void OfferBetter();
    void TryAgain(Step before);
    void Recover();
    void OnWrongTap();
    void OnWords();
    void OnHerPlace();

    bool MayQuit() const;
    static bool IsInTown();
    void PlaceQuit();
    static bool IsBusy();
    bool IsInterrupted() const;
    void KeepHerPlace();
    bool GoOn();
    static bool IsPause();
    void ClearCourt();
    bool HoldsAttack() const;

    // ---- What a frame looks like (TutorialPlaces.cpp)
    struct Area {
        glm::vec2 low{0}, high{0};
    };
    void PlaceFocus();
    void PlaceHand(const Area& marked);
    void PlaceBubble(const Area* marked);
    Area AreaOf(const Element& part) const;
    Area AreaOfFive() const;
    Area AreaOfRoom() const;
    void OpenRoom() const;
    void Darken(const Area& marked) const;
    bool MeansFocus() const;
    bool IsOnWords(glm::vec2 pixel) const;
    void LayOver(Element& what, const Area& area) const;
    void LeaveFree(const Area& area) const;
    void Point(const Area* marked);

    void PassOver(const char* event, Step next, int gems = 0);
    void AwaitNewPlayer();
    PlayerCard& Learner() const;
    static ShopPanelDraft& Signing();

    bool inMatch = false;
    Lesson lesson = None;
    std::function<void()> afterwards;  // what other screens have put off until the lesson ends
    Ref<Element> marked;               // the part of a screen that she points to
    Ref<Element> room, roomEnd;        // where he may choose something else, see LetHimChoose
    Area place;                        // where the marked part was in the last frame
    Area hers;                         // where Mira stands with her bubble, or has stood until just now
    double seen = 0;                   // real time at which she was there last
    glm::vec2 tapped{0};               // the middle of the part that was marked before, where gems fly from
    bool speaksBelow = false;          // at the bottom of the screen, with the choices above her
    bool speaksAbove = false;          // at the top of the screen, with all that she speaks of below her
    bool hold = false;                 // the marked button has to be held, not tapped
    int levelBefore = -1;              // the learning player's level when the button was last held
    int vainHolds = 0;                 // holds in a row that have brought no level
    bool said = false;                 // she speaks in this step
    bool chats = false;                // and more words follow by themselves
    int lines = 0;                     // number of sentences since she appeared
    double begun = 0;                  // real time at which the step began
    double spoken = 0;                 // real time at which she last appeared or began to speak
    float reading = 0;                 // seconds that one needs for her last words
    Step tried = nullptr;              // the step that was offered again last
    int tries = 0;                     // how often that step was offered in a row
    int recoveries = 0;                // calls of Recover in this run of the game
    Ref<Player> player;                // whose skill is shown
    int lastAsked = 0;                 // the last quarter in which he was asked who takes the last shot
    struct {
        float seconds = 0;
        std::function<bool()> ready;
        Step next = nullptr, otherwise = nullptr;
        bool needsTap = false;     // he looks at the result until he taps
        bool inPause = false;      // the next step comes before the next attack
        bool holdsAttack = false;  // the next attack begins when he has answered
        float patience = 3, idle = 0;
    } awaited;

    Ref<Object> stage, panelRest, panelFree, panelBlock, panelNext, popContinue, PanelBlockSkillBG, txtDescImg,
        panelPromise, btnQuit;
    Ref<Element> aboveFive, belowFive, herPlace, focus, focusPunchMask, dark, btnUpgrade, focusArrowUp;
    Ref<Text> txtPopText, txtPromise, txtLastGems, txtGoodbye;
    Ref<Image> popReward;
    Ref<PopManager> popManager;
    Ref<PlayerThum> targetPlayerThum;
    Screen<MessagePopup> popupTutoDone;
    Ref<ToSign> tomorrow;

    NAMES(TutorialController, OnContinue, QuitTutorial, btnQuit, OnWrongTap, OnWords, OnHerPlace, OnUpgradeHold,
          OnTeamUpgrade, popManagerAni, stage, panelRest, panelFree, aboveFive, belowFive, herPlace, panelBlock,
          panelNext, popContinue, PanelBlockSkillBG, txtDescImg, panelPromise, focus, focusPunchMask, dark, btnUpgrade,
          focusArrowUp, txtPopText, txtPromise, popReward, popManager, targetPlayerThum, txtLastGems, popupTutoDone,
          tomorrow, txtGoodbye)
};

/// Finds a part of a screen by its name in the screen's file. `place` chooses among several parts of that name, from 0.
Ref<Object> PartOf(const Ref<Object>& screen, std::string_view name, size_t place = 0);
