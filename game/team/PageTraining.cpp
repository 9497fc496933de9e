#include "game/team/PageTraining.h"

void PageTraining::Open(bool attachBG) { PageBase::Open(attachBG); }
