#include "game/team/TeamPage.h"

void TeamPage::UpdateTeam() {}
void TeamPage::TeamPageUpdate() {}
void TeamPage::UpdateAlarm() {}
void TeamPage::PopupDestory() {}
