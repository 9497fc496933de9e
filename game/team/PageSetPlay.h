/// The plays that the club has learnt, and the five in use.
#pragma once

#include "game/core/PageBase.h"

class PageSetPlay : public PageBase {
public:
    void Open(bool attachBG = true) override;

private:
    NAMES(PageSetPlay)
};
