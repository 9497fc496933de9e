#include "game/team/PageTeamSubstitution.h"

void PageTeamSubstitution::Open(std::shared_ptr<VX::Data::Player>, bool, bool) { PageBase::Open(); }
void PageTeamSubstitution::OnSubstitution(PlayerCard&) {}
