/// How it all began: a reporter and Mira talk, a line a tap, and then a club can be founded.
#pragma once

#include "engine/animation/Animator.h"
#include "engine/canvas/Element.h"

class StoryScene : public Component {
public:
    void Started() override { Speak(step); }
    void OnNextStep();
    void OnCreateTeam();

private:
    void Speak(int line);
    void GiveWord(Animator& who, Object& bubble, bool speaks);
    void End();

    Ref<Animator> tutoCha, tutoReporter;
    Ref<Object> objTutoChaPop, objTutoReporterPop, objTeamCreate;
    Ref<Text> txtTutoCha, txtTutoReporter;
    Ref<Element> titleLogoGroupCanvasGroup;
    int step = 1;

    NAMES(StoryScene, tutoCha, tutoReporter, objTutoChaPop, objTutoReporterPop, objTeamCreate, txtTutoCha,
          txtTutoReporter, titleLogoGroupCanvasGroup, OnNextStep, OnCreateTeam)
};
