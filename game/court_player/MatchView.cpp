/*
 * A pointer keeps the view in use; without one, a do-nothing view answers.
 */
#include "game/court_player/MatchView.h"

namespace {
MatchView* used = nullptr;
}

MatchView& MatchView::Get() {
    static MatchView none;
    return used ? *used : none;
}

void MatchView::Use() { used = this; }

MatchView::~MatchView() {
    if (used == this) used = nullptr;
}
