#include "game/team/PageTeamOption.h"

void PageTeamOption::Init() { Open(); }
void PageTeamOption::OnClickCard(PlayerCard&) {}
