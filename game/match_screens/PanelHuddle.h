/// The break between two quarters: the user's men stand at their bench, and he is asked one thing: who takes their
/// shots, or, if the rivals score as well with twos as with threes, which of these his men stop. The first time each
/// question waits for his answer; later the match goes on after some seconds.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/Stored.h"

class Player;
struct ShotCount;

/// A man, or a part of the court from which the rivals shoot, with the baskets and shots so far. The user can tap it.
class HuddleAnswer : public Component {
public:
    /// Over the cards each shot is a ball. `most` is what any of the men has tried: from eleven on, a ball stands for
    /// more than one shot, so that their rows can still be compared.
    void Show(const ShotCount& shots, int most, bool chosen);

    Ref<Text> txtShots;
    std::vector<Ref<Image>> balls;  // those that fell are bright
    Ref<Object> ring;

private:
    NAMES(HuddleAnswer, txtShots, balls, ring)
};

class PanelHuddle : public Component {
public:
    /// False while the club plays by itself.
    static bool IsAsked();
    /// This break has a question. The user's last answer holds while it is a good one: the news tell what it has
    /// brought.
    static bool IsDue();
    void Open();
    /// The match waits for the user's answer.
    bool IsOn() const { return object().OwnActive(); }

    struct News {
        Ref<Player> man;
        std::string text, mark;
    };
    /// Is called at the end of a quarter. Tells what the user's last answer has come to, and praises it if it was a
    /// good one. `man` is empty when there is nothing to tell.
    static News Told();

    static inline Stored<bool> knowsToLead{"HUDDLE_LEAD"},
        knowsToDefend{"HUDDLE_DEFEND"};  // the user has answered it before

    // ---- Buttons
    void OnLead(int slot);
    /// The user chooses to guard the rivals' shots of so many points.
    void OnGuard(int points);
    void OnPlay();

private:
    void Frame() override;

    /// A leader who is watched or without a basket gives way to the best of the others.
    void Advise();
    void ShowMen();
    void ShowZones();
    /// Whether the user knows the present question.
    Stored<bool>& Knows() const { return panelDefence->OwnActive() ? knowsToDefend : knowsToLead; }
    /// The question gives way to the answer, which is seen for a moment over what it changes.
    void Answer(const std::string& answer);
    void Close();
    void Arrive();
    bool IsTooSoon();

    float given = 0, left = 0, arriving = 0;  // seconds for the answer, what is left of them, and until it can be given
    bool answered = false;                    // the present question

    std::vector<Ref<HuddleAnswer>> men, zones;  // a shot from the first zone brings two points, from the second three
    std::vector<Ref<Text>> questions;           // about the leader, and about the defence
    Ref<Object> panelLeader, panelDefence, shotsTip, watchedTip;
    std::vector<Ref<Image>> time;

    NAMES(PanelHuddle, men, zones, questions, panelLeader, panelDefence, shotsTip, watchedTip, time, OnLead, OnGuard,
          OnPlay)
};
