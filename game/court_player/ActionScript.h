/// Plays a man's actions one after the other. Each action begins a clip and has steps of its own at fixed moments:
/// moves, looks, what happens to the ball.
#pragma once

#include "engine/core/Tween.h"
#include "game/court_player/CourtSteps.h"
#include "game/court_player/PlayerAction.h"

class Player;

class ActionScript {
public:
    explicit ActionScript(Player& player) : player(player) {}
    ~ActionScript() { ClearPrevSeq(); }

    /// Begins `actionList` a tenth of a second from now, and drops all that is left of the last script. `over`: so many
    /// seconds of the first action have passed already.
    void InitActions(float over = 0);
    /// The same for a man who still runs to where the list begins: he doesn't stand still first. Unless `atOnce`, he
    /// takes a moment of his own to set off.
    void GoOn(bool atOnce = false);
    /// The same for a man who first does for so many seconds what he is doing now.
    void GoOnIn(float seconds);
    /// The play has him stand, but his body is still on the way: until it is there, he moves with this clip.
    void RunOn(const char* clip);
    /// His body has got where the play has him, and does what it should be doing by now.
    void CatchUp();
    /// One action at once, whatever else runs.
    void PlayAction(const PlayerAction& action);
    void PlayAction(PlayerActionTypes type, float duration, std::optional<ActionTarget> target = {});
    /// He waits in that state of his animator, as soon as his body has stopped.
    void WaitAs(const std::string& state);
    /// No further action begins; the present one goes on.
    void DropActions() { actions.Clear(); }
    /// No further action begins, and he stays where he is. What an action has begun still comes: a man who is fouled in
    /// the air gets his shot off.
    void CancelActions();
    /// Whether the ball should be in his hands so many seconds from now.
    bool CatchesIn(float seconds) const;
    /// Seconds until it next is; infinite when the script doesn't tell.
    float UntilCatch() const;
    /// Whether he does nothing but stand, run and dribble now and in the next second.
    bool OnlyMoves() const;
    /// Drops what waits in `Later` and ends what is kept.
    void ClearPrevSeq();
    /// Ends everything, for a possession that nobody will see to its end.
    void Stop();

    /// A step that ClearPrevSeq drops, as each shot does.
    void Later(float seconds, std::function<void()> step) { later.After(seconds, std::move(step)); }
    void Keep(Tween sequence) { prevSeqList.push_back(sequence); }
    /// A step that only the end of the possession drops.
    void Surely(float seconds, std::function<void()> step) { surely.After(seconds, std::move(step)); }

    std::vector<PlayerAction> actionList;
    double begins = 0;                                        // when its first action begins
    PlayerActionTypes prevAction = PlayerActionTypes::stand;  // as played, so mirrored toward the left basket
    std::optional<PlayerAction> curAction;

private:
    void Schedule(float hesitates = 0);
    /// Returns how many seconds pass until he sets off: ten men never start in the same moment. Whoever plays the ball
    /// sets off at once.
    float Reaction() const;

    Player& player;
    float leftOut = 0;            // seconds of the next action that are skipped
    bool shuffles = false;        // his last way was so short that his clip doesn't walk
    std::string due;              // the clip that he begins once he is there
    double stepsUntil = 0;        // until then he doesn't stop, since he is in the middle of a step
    std::vector<double> catches;  // when he has the ball in his hands
    CourtSteps actions, later, surely;
    std::vector<Tween> prevSeqList;
};
