/// Street games that follow each other by themselves: between two matches this presses whatever leads on to the next
/// one, as the user would, and leaves him three seconds each time to stop it.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"

/// Marks the buttons that lead on toward the next match.
class WayOn : public Component {
    NAMES(WayOn)
};

/// Tells what automatic play does, and ends it. One such panel lies over the pages between matches, one on the court.
class AutoPanel : public Component {
public:
    void OnAutoPanleActive();

private:
    void Shown() override { state = ShowState(); }
    Routine ShowState();

    Routine state;
    Ref<Text> txtAutoPlaying, txtAutoTimer;

    NAMES(AutoPanel, txtAutoPlaying, txtAutoTimer, OnAutoPanleActive)
};

class AutoGameManager : public Component {
public:
    static bool IsOn();
    void Begin();
    /// Asks the user first.
    void OnQuitAutoGame();
    void EndAutoGamePanel();

    bool bAutoChekcing = false;
    int iCountValue = 0;  // seconds to the next press; 0 while there is nothing to press

private:
    void Shown() override;
    void Hidden() override;
    void Frame() override;
    Routine Play();
    /// No match is being played, or just begins.
    static bool IsBetween();
    /// The user is still in the street, and not back at home because the server has refused a result.
    static bool IsOnItsWay();
    static bool IsOutOfTickets();
    /// What the user would press now. Nothing while a match is played or something waits for his answer.
    static Button* Next();

    Routine play;
    Ref<Button> pressed;
    Ref<Object> AutoBlockPanel;  // over the pages, so that the user doesn't press the same buttons

    NAMES(AutoGameManager, AutoBlockPanel, OnQuitAutoGame)
};
