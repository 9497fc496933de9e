/// One player in a gym: each training raises one of his ratings by a point.
#pragma once

#include "game/core/PageBase.h"
#include "game/records/PlayerList.h"

class PageTrainingPlayer : public PageBase {
public:
    using PageBase::Open;
    void Open(std::shared_ptr<VX::Data::Player> player);

private:
    NAMES(PageTrainingPlayer)
};
