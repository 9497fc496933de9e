#include "game/team/PageSetPlay.h"

void PageSetPlay::Open(bool attachBG) { PageBase::Open(attachBG); }
