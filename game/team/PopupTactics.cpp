#include "game/team/PopupTactics.h"

void PopupTactics::Open(int) { OpenPopup(); }
