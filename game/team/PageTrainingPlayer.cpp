#include "game/team/PageTrainingPlayer.h"

void PageTrainingPlayer::Open(std::shared_ptr<VX::Data::Player>) { PageBase::Open(); }
