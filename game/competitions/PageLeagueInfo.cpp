#include "game/competitions/PageLeagueInfo.h"

#include "game/api/League.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/League.h"

/// A row holds a number that only the server uses, the rewards of champion and runner-up, and the number of games that
/// lead to the playoffs.
void PageLeagueInfoPanel::Init(int league, const Json& row) {
    Get<Element>()->SetLook(league == VX::Data::League.league ? "mine" : "well");
    imgTrophy->SetPicture(GameLook::Trophy(league));
    txtLeague->Set(MatchTexts::Main("INFOTEXT_LEAGUE_0001", league));
    size_t column = 0;
    for (const Ref<Text>& value : {txtWinnerValue, txtWinner2Value, txtPOLimit}) {
        const Json number = row[++column];
        value->Set(number ? GameInfo::NumberToUnitString(uint64_t(std::max(number.Int(), 0)), 2) : "-");
    }
}

void PageLeagueInfo::Shown() {
    if (known) return;
    Fill({});
    VX::Http::League::GetLeagueInfoPage(Bind(this, [this](int errorCode, const Json& leagues) {
        if (errorCode > 0) return;
        known = true;
        Fill(leagues);
    }));
}

void PageLeagueInfo::Fill(const Json& leagues) {
    for (size_t i = 0; i < list.size(); i++) list[i]->Init(int(i) + 1, leagues[i]);
}
