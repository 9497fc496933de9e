/// The break between two quarters: the user's men stand at their bench, and he is asked one thing: who takes their
/// shots, or, if the others score as well with twos as with threes, which of these they stop. The first time each
/// question waits for his answer; later the match goes on after some seconds.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/Stored.h"

class Player;

/// A man's baskets and shots so far, over his card. Both can be tapped.
class HuddleMan : public Component {
public:
    Ref<Text> txtShots;
    Ref<Object> ring;

private:
    NAMES(HuddleMan, txtShots, ring)
};

/// The others' baskets and shots from a part of the court, and what it is worth to stop one.
class HuddleZone : public Component {
public:
    Ref<Text> txtShots, txtSaves;
    Ref<Object> ring;

private:
    NAMES(HuddleZone, txtShots, txtSaves, ring)
};

class PanelHuddle : public Component {
public:
    /// The club doesn't play by itself.
    static bool IsAsked();
    void Open();
    /// The match waits for his answer.
    bool IsOn() const { return object().OwnActive(); }

    struct News {
        Ref<Player> man;
        std::string text, mark;
    };
    /// At the end of a quarter: what his last answer has come to, and praise if it was a good one. Nobody, if there is
    /// nothing to tell.
    static News Told();

    static inline Stored<bool> knowsToLead{"HUDDLE_LEAD"}, knowsToDefend{"HUDDLE_DEFEND"};  // he has answered it before

    // ---- Buttons
    void OnLead(int slot);
    /// The others' shots of so many points.
    void OnGuard(int points);
    void OnPlay();

private:
    void Frame() override;

    /// A leader who is watched or without a basket gives way to the best of the others.
    void Advise();
    void ShowMen();
    void ShowZones();
    /// Whether he knows the present question.
    Stored<bool>& Knows() const { return panelDefence->OwnActive() ? knowsToDefend : knowsToLead; }
    void Answer();
    void Close();
    void Arrive();
    bool IsTooSoon();

    float left = 0, arriving = 0;  // seconds: for the answer, and until it can be given
    bool answered = false;         // the present question

    std::vector<Ref<HuddleMan>> men;
    std::vector<Ref<HuddleZone>> zones;  // where a shot brings two points, and where three
    Ref<Object> panelLeader, panelDefence, shotsTip, watchedTip;
    std::vector<Ref<Image>> time;

    NAMES(PanelHuddle, men, zones, panelLeader, panelDefence, shotsTip, watchedTip, time, OnLead, OnGuard, OnPlay)
};
