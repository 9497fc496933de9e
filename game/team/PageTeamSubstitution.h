/// Another man for a place among starters or bench.
#pragma once

#include "game/core/PageBase.h"
#include "game/records/PlayerList.h"

class PageTeamSubstitution : public PageBase {
public:
    using PageBase::Open;
    void Open(std::shared_ptr<VX::Data::Player> selected, bool regular, bool bClearList);
    bool bDone = false;  // a swap was made; callers clear it before they open the page
    /// A card was tapped.
    void OnSubstitution(class PlayerCard& card);

private:
    NAMES(PageTeamSubstitution)
};
