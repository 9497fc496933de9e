/// The order in which the five starters take the plays.
#pragma once

#include "game/core/PageBase.h"

class PageTeamOption : public PageBase {
public:
    /// Opens and fills it.
    void Init();
    /// A card was tapped.
    void OnClickCard(class PlayerCard& card);

private:
    NAMES(PageTeamOption)
};
