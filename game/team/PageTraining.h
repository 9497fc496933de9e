/// Whom to train in one of the town's gyms.
#pragma once

#include "game/core/PageBase.h"

class PageTraining : public PageBase {
public:
    void Open(bool attachBG = true) override;

private:
    NAMES(PageTraining)
};
