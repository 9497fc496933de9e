/// A stage while it is played: what all five minigames share. The game holds one, tells it when play begins, how it
/// ended and that the back button was pressed. Reports to the server, passes, retries and the way back to the lobby are
/// the run's matter, and no stage is reported twice.
///
///     StageRun run{*this};                                            // a member of the game's component
///
///     run.Begin(popupMiniGameEnd, Data::MinigameRenewal.stageInfoDunkShot, [] { Scenes::Unload("DunkShot"); });
///     run.Moves().Wait(0.5f).Call([this] { ... });                    // ends with the run
///     run.End(run.aims.Reached(coins), coins);                        // won or lost: the first call counts
///     run.AskToLeave();                                               // OnClickMiniGameBackButton
///
/// The game goes on behind the question whether to leave. After End it stands still by itself and waits to be closed.
#pragma once

#include "engine/canvas/Screens.h"
#include "game/core/ScreenParts.h"
#include "game/minigames/PopupMiniGameEnd.h"

enum class PlayPageFlow;

/// What a stage gives its stars for.
struct StarAims {
    StarAims() = default;
    template <class Stage>
    StarAims(const Stage& stage) : one(stage.star_1), two(stage.star_2), three(stage.star_3) {}

    /// Rates points, coins and hearts.
    int Reached(int count) const { return count >= three ? 3 : count >= two ? 2 : count >= one ? 1 : 0; }
    /// Rates seconds, which are fewer for more stars.
    int Within(float seconds) const {
        return seconds <= float(three) ? 3 : seconds <= float(two) ? 2 : seconds <= float(one) ? 1 : 0;
    }

    int one = 0, two = 0, three = 0;
};

class StageRun {
public:
    explicit StageRun(Component& game) : game(game) {}
    ~StageRun();
    StageRun(const StageRun&) = delete;
    StageRun& operator=(const StageRun&) = delete;

    // ---- For the games
    /// Plays at normal speed, whatever boost runs. `close` takes the game away: it ends its scene or page.
    void Begin(const Screen<PopupMiniGameEnd>& popup, const StarAims& aims, std::function<void()> close);
    bool IsPlaying() const { return state == Playing; }
    /// A sequence that ends with the run; in game time unless it says Real().
    Sequence Moves() const;
    void End(int stars, int score);
    void AskToLeave();
    /// Real seconds since the last frame: the games move by them, however fast a match would run. 0 while the game
    /// stands still.
    static float Passed() { return Clock::delta > 0 ? Clock::realDelta : 0; }

    StarAims aims;

    // ---- For the lobby
    /// The game that is still open while its stage is about to begin anew.
    static StageRun* Standing() { return standing; }
    /// Takes it away.
    void Close();
    /// Ends it and leads back to the map of stages.
    void Leave();
    /// Makes room for a game; `world`: it has a scene of its own. Offers, gifts and the end of the day wait until the
    /// user is back.
    static void HideLobby(bool world);
    /// The result lies over the game, or the question whether to leave: no touch is meant for the game.
    static bool IsCovered() { return standing && standing->popup.place && standing->popup.place->OwnActive(); }
    static bool HasJustCome() { return IsTooSoon(cameAt); }
    static void ShowLobby(PlayPageFlow page);

private:
    enum State { None, Playing, Over, Offered, Passing };

    PopupMiniGameEnd::Result Outcome(int stars, int score) const;
    void Report(int stars, int score);
    void Offer(int score);
    void Pass();
    /// Is called when the server knows that the stage was lost. A refusal is told to the player, who leaves all the
    /// same.
    void GiveUp();
    void Retry();
    PopupMiniGameEnd::Buttons WaysOut();

    Component& game;
    Screen<PopupMiniGameEnd> popup;
    std::function<void()> close;
    State state = None;

    static inline StageRun* standing = nullptr;
    static inline double cameAt = 0;  // in real time
};
