#include "game/team/PanelPlayerStats.h"

void PanelPlayerStats::InitStatPanel(const VX::Data::Player&) {}
std::string PanelPlayerStats::MakeStatString(int, int current, int) { return std::to_string(current); }
