/// What floats over the players on the court, and the page that covers it while the match jumps ahead.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Tween.h"

class Player;

/// Where the court is to be seen between the panels of the display: heights on the screen, in pixels.
struct CourtSight {
    float low, high;
};

/// A name over a player's head.
class CourtLabel : public Component {
public:
    void Follow(Player* player);
    /// Once a frame, when the camera stands. It steps over `others` that stand there already; nothing is shown while
    /// the court is covered.
    void Place(const CourtSight* sight, std::initializer_list<const Component*> others = {});

    Ref<Player> who;

protected:
    Ref<Text> txtName;

private:
    float full = 0;  // how clearly it is seen elsewhere

    NAMES(CourtLabel, txtName)
};

/// Who has the ball; the guests' name in another colour.
class ShotPlayerName : public CourtLabel {
public:
    void Follow(Player* player);
    /// Goes along with every pass. Whose name another label shows leaves that to the one who had the ball.
    void FollowBall(std::initializer_list<CourtLabel*> others);

private:
    NAMES(ShotPlayerName)
};

/// Two of the user's men without the ball.
class MyTeamListFirst : public CourtLabel {
    NAMES(MyTeamListFirst)
};
class MyTeamListSecond : public CourtLabel {
    NAMES(MyTeamListSecond)
};

/// Now and then one of the attackers says something for three seconds: the first time after eight possessions of a
/// quarter, and then every eighth.
class PlayerDialogueBox : public Component {
public:
    void Speak(bool me, const std::vector<Ref<Player>>& attackers);
    /// At the end of a possession.
    void Hush();
    void Place(const CourtSight* sight, std::initializer_list<const Component*> others);

    static bool IsDue(int quater, int posetion, bool me);

private:
    Ref<Text> txtDialogue;
    Ref<Object> tail;
    Ref<Player> selectedPlayer;
    Tween silence;

    NAMES(PlayerDialogueBox, txtDialogue, tail)
};

/// Clutch time: how far the match has jumped.
class PanelClutchTime : public Component {
public:
    /// Until the present possession has ended, the bar only moves a little.
    void WaitForPosetionsEnd();
    void DoneWaitForPosetionsEnd() { moving.Kill(); }
    void UpdateProgress(float part);

private:
    Ref<Image> progressBar;
    Tween moving;

    NAMES(PanelClutchTime, progressBar)
};
