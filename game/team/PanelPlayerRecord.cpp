#include "game/team/PanelPlayerRecord.h"

void PanelPlayerRecord::InitRecordPanel(std::shared_ptr<VX::Data::Player>, bool) {}
