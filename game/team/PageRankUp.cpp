#include "game/team/PageRankUp.h"

void PageRankUp::SavePrevStats(const VX::Data::Player&) {}
void PageRankUp::Open(std::shared_ptr<VX::Data::Player>, std::vector<int>, std::vector<int>, int) { PageBase::Open(); }
void PageRankUp::OpenNewPlayer(std::shared_ptr<VX::Data::Player>) { PageBase::Open(); }
