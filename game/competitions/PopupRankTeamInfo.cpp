/*
 * Shows one club's crest, titles, badges and two fives of players. Both ways of opening send a
 * request with Init as its callback, and Init fills the widgets from the shared RankingUserInfo
 * record before it opens the popup. Until the answer is there, nothing in the popup changes.
 */
#include "game/competitions/PopupRankTeamInfo.h"

#include "game/api/Account.h"
#include "game/api/League.h"
#include "game/competitions/BadgeRow.h"
#include "game/competitions/Rank.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/League.h"

namespace Data = VX::Data;

namespace {

/// How other clubs have trained their players isn't told for each of them: `plus` is the same for all.
Five FromTable(const std::vector<int>& ids, int plus) {
    Five five;
    for (size_t slot = 0; slot < std::min(five.size(), ids.size()); slot++) {
        // Ids below 1 leave the slot empty: its pointer stays null, which ShowFive takes as the
        // sign to hide the card.
        if (ids[slot] < 1) continue;
        five[slot] = std::make_shared<Data::Player>();
        five[slot]->SetData(ids[slot]);
        five[slot]->InitStats(std::vector(10, plus));
        five[slot]->stat.InitStats();
    }
    return five;
}

void ShowFive(const std::vector<Ref<PlayerThum>>& cards, const Five& five, int emblem, bool own) {
    for (size_t slot = 0; slot < std::min(cards.size(), five.size()); slot++) {
        SetShown(cards[slot], bool(five[slot]));
        if (five[slot]) cards[slot]->RenewalInit(*five[slot], emblem, own);
    }
}

}  // namespace

void PopupRankTeamInfo::Open(const std::string& nick) {
    VX::Http::Account::GetUserInfo(nick, Bind(this, &PopupRankTeamInfo::Init));
}

void PopupRankTeamInfo::Open(const Data::RankingInfo& club) {
    const auto& season = Data::League;
    const auto& last = Data::LeagueRankingPrev.ranking;
    const auto show = Bind(this, &PopupRankTeamInfo::Init);
    // The previous season's table has its own league and group, since a club can change league
    // between seasons. So that query takes both from the old table, along with season - 1, and not
    // from the present League record.
    if (Rank::IsCurSeason)
        VX::Http::League::GetUserInfo(season.season, season.league, season.league_group, club.number, show);
    else
        VX::Http::League::GetUserInfo(season.season - 1, last.league, last.group, club.number, show);
}

void PopupRankTeamInfo::Init(int errorCode) {
    if (errorCode > 0 || !Hub().Place<Rank>()->Active()) return;  // the user has gone elsewhere
    const auto& club = Data::RankingUserInfo;
    txtNick->Set(Nick(club.nick));
    emblem->SetPicture(GameLook::Emblem(club.emblem));
    topTeamGroupImg->SetColour(GameLook::ClubShade(club.emblem));
    txtLevel->Set(Format("Lv {0}", club.level));
    for (size_t league = 0; league < std::min(RecordWinner.size(), club.league_1st.size()); league++) {
        const int titles = club.league_1st[league], finals = club.league_2nd[league];
        RecordWinner[league]->Set(std::to_string(titles));
        RecordRunupWinner[league]->Set(std::to_string(finals));
        // A league in which the club has neither won nor come second is dimmed: 0 + 0 dims it, 0 +
        // 1 does not.
        Dim(*leagues[league], titles + finals == 0);
    }
    ShowBadges(badgeGroup, badgeSlots, club.badge, [this](size_t place, int badge) {
        badgeImgs[place]->SetPicture(GameLook::Badge(badge));
        badgeNameText[place]->Set(
            kuJsonTable::getLocalData("Mission_Lang", Format("BADGE_ACHIEVE_NAME_{0:D3}", badge)));
    });

    // For the user's own club the fives and the emblem come from local records. The id lists and
    // the shared plus of the answer serve for other clubs alone.
    const bool own = club.nick == Data::Account.nick;
    const Fives fives = own ? Fives::Present() : Fives{FromTable(club.main, club.plus), FromTable(club.sub, club.plus)};
    const int dress = own ? Data::Account.emblem : club.emblem;
    ShowFive(players, fives.main, dress, own);
    ShowFive(subPlayers, fives.sub, dress, own);
    txtOVerallAverage->Set(std::to_string(Overall(fives.main)));
    OpenPopup();
}
