/// The break between two quarters: the user's men stand at their bench, and he is asked who leads the next quarter,
/// then how it is defended. The first time each question waits for his answer; later the match goes on after some
/// seconds.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/Stored.h"
#include "game/match/Huddle.h"

class PlayerThum;

/// A man's baskets and shots so far, over his card. Both can be tapped.
class HuddleMan : public Component {
public:
    Ref<Text> txtShots;
    Ref<Object> ring;

private:
    NAMES(HuddleMan, txtShots, ring)
};

/// One way to defend.
class HuddleDefence : public Component {
public:
    Ref<Image> icon;
    Ref<Text> txtName, txtStops;
    Ref<Object> ring;

private:
    NAMES(HuddleDefence, icon, txtName, txtStops, ring)
};

class PanelHuddle : public Component {
public:
    /// Asks, unless the club plays by itself.
    void Open();
    /// The match waits for his answer.
    bool IsOn() const { return object().OwnActive(); }

    struct News {
        std::string text, mark;
    };
    /// Tells once in a quarter what the defence that he has chosen for it has come to, with a shot of the others after
    /// which most of them show it. Nothing else.
    News Judge(bool scored);

    static inline Stored<bool> knowsToLead{"HUDDLE_LEAD"}, knowsToDefend{"HUDDLE_DEFEND"};  // he has answered it before

    // ---- Buttons
    void OnLead(int slot);
    void OnDefend(const Ref<HuddleDefence>& chip);
    void OnPlay();

private:
    void Frame() override;

    void ShowMen();
    void AskHowToDefend();
    /// Whether he knows the present question.
    Stored<bool>& Knows() const { return panelDefence->OwnActive() ? knowsToDefend : knowsToLead; }
    void Answer();
    void Close();
    void WaitFor(float seconds);
    bool IsTooSoon() const;

    float left = 0, patience = 0;  // seconds
    bool answered = false;         // the present question
    std::vector<Huddle::Defence> choice;
    int guarded = 0;  // the quarter for which he has chosen a defence, until the news have judged it

    std::vector<Ref<HuddleMan>> men;
    std::vector<Ref<HuddleDefence>> defences;
    Ref<Object> panelLeader, panelDefence;
    Ref<Text> txtLeader, txtTheirShots;
    std::vector<Ref<Image>> time;

    NAMES(PanelHuddle, men, defences, panelLeader, panelDefence, txtLeader, txtTheirShots, time, OnLead, OnDefend,
          OnPlay)
};
