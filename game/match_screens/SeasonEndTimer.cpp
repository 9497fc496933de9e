#include "game/match_screens/SeasonEndTimer.h"

#include "engine/core/Scenes.h"
#include "game/core/GameInfo.h"
#include "game/core/kuUtil.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/GameStart.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"
#include "game/records/League.h"

namespace Data = VX::Data;

/// An end that has passed already is left to the next box score: on a device whose clock is ahead it has passed at
/// every start, and the game would begin anew for ever.
void SeasonEndTimer::InitTimeEnd() {
    ct.Renew();
    const LocalTime* first = nullptr;
    for (const LocalTime* end : {&Data::League.timeEnd, &Data::Account.seasonEndTime})
        if (end->Remaining() > 0 && (!first || end->Remaining() < first->Remaining())) first = end;
    if (!first) return;
    kuUtil::Timer(
        Ref<Text>(), *first, "{0}",
        [self = Ref(this)] {
            if (self) self->OnTimeEnd();
        },
        ct);
}

/// The page before a match, the box score after it and the way out of a minigame tell the user themselves.
void SeasonEndTimer::OnTimeEnd() {
    const PlayPage& tab = Tab();
    const bool before = tab.Place<GameStart>() && tab.Place<GameStart>()->Active();
    if (!tab.IsMatchOn() && !before && !Hub().bHoldCheckPopup) CheckTimeOver();
}

bool SeasonEndTimer::CheckTimeOver(bool canStay) {
    if (Tour::IsOn() || GameInfo::IsPlaying()) return false;
    const auto isOver = [](const LocalTime& end) { return end.state == LocalTime::Known && end.Passed(); };
    const bool season = isOver(Data::Account.seasonEndTime);
    if (!season && !isOver(Data::League.timeEnd)) return false;
    const auto begin = [] {
        Hub().ShowLoading(true);
        Scenes::LoadInBackground("Title");
    };
    Hub().OpenPopupMessage(MatchTexts::Main(season ? "SEASON_END_DESC" : "INFOTEXT_TIME_END"), begin, canStay);
    return true;
}
