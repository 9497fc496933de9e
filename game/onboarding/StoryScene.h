/// How it all began: a reporter and Mira talk, a line a tap, and then a club can be founded.
#pragma once

#include "engine/animation/Animator.h"
#include "engine/canvas/Element.h"

/// One of the two: comes up when he is shown, listens, and talks while it is his turn.
class Speaker : public Animator {
public:
    void GiveWord(bool speaks);
    /// Whoever speaks stands in the light.
    void Shine(bool bright);

private:
    Ref<Object> head, lids, mouth, arm;  // what his clips move

    NAMES(Speaker, head, lids, mouth, arm)
};

class StoryScene : public Component {
public:
    void Started() override { Speak(step); }
    void OnNextStep();
    void OnCreateTeam();

private:
    void Speak(int line);
    static void Pop(Object& bubble, bool shown);
    void End();

    Ref<Speaker> tutoCha, tutoReporter;
    Ref<Object> objTutoChaPop, objTutoReporterPop, objTeamCreate;
    Ref<Text> txtTutoCha, txtTutoReporter;
    Ref<Element> titleLogoGroupCanvasGroup;
    int step = 1;

    NAMES(StoryScene, tutoCha, tutoReporter, objTutoChaPop, objTutoReporterPop, objTeamCreate, txtTutoCha,
          txtTutoReporter, titleLogoGroupCanvasGroup, OnNextStep, OnCreateTeam)
};
