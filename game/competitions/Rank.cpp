/*
 * Runs the lobby page with the group's table of this season, that of the last one, and a ranking
 * of all clubs. A tab of the group clears the page and sends a request whose callback is guarded
 * by the opened token. The answer is read from a shared record and drawn as header, rows and
 * dividing lines, and one overtaken by a newer request is dropped. Beside this, a routine renews
 * the server's clock and the countdowns of the offers.
 */
#include "game/competitions/Rank.h"

#include "engine/services/Calendar.h"
#include "game/api/Account.h"
#include "game/api/League.h"
#include "game/competitions/PageLeagueInfo.h"
#include "game/competitions/PopupPlayInfo.h"
#include "game/competitions/PopupRankSeasonReward.h"
#include "game/core/GameLook.h"
#include "game/core/kuUtil.h"
#include "game/core/Stored.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"
#include "game/records/League.h"
#include "game/records/Offers.h"
#include "game/team/TeamPage.h"

namespace Data = VX::Data;

namespace {

constexpr int playoffPlaces = 8;

Stored<bool> knowsTrophy{"POPTIP_RANK"};
Stored<int> seasonRewardsShown{"POPUPSEASONREWARD"};

std::string Words(const char* key, int number) { return kuJsonTable::getLocalFormatData("Rank_Lang", key, number); }

void Report(const char* event) { VX::Http::Account::EventLog(event, VX::Http::Account::bSendUser); }

}  // namespace

// ---------------------------------------------------------------- Showing

void Rank::Shown() {
    TeamPage::PopupDestory();
    toggleBtnArr[0]->IsOn() ? OnReleaseTab(0) : SetTabButton(0);
    // The hint at the user's own row comes first.
    SetShown(popTip, Data::League.IsFirst() && !knowsTrophy && !RankDialogue::bRankDialogue);
    seasonEnd.Renew();
    kuUtil::Timer(txtSeasonTime, Data::Account.seasonEndTime, "{0}", {}, seasonEnd, 3);
    clocks = RunClocks();

    // The first visits of a new user begin with what he plays for.
    constexpr int beginner = 3, visits = 2;
    if (Data::Account.level > beginner || PopUpController::IsAnyOpen() || seasonRewardsShown >= visits) return;
    // Counted before the request is sent, so a visit whose request fails is used up too.
    seasonRewardsShown += 1;
    OnSeasonReward();
}

void Rank::Hidden() {
    // Answers still on their way find their token cancelled and draw nothing on the hidden page.
    opened.Cancel();
    seasonEnd.Cancel();
    clubs.Close();
}

/// Updates the server's time, by which the league's days end, and the time that is left of the offers.
Routine Rank::RunClocks() {
    constexpr int morning = 7, evening = 20;
    for (;;) {
        const std::tm now = Calendar::Parts(Calendar::Now(), Calendar::Zone::Utc);
        // Day runs from 7:00 to 19:59 UTC; at 20:00 the night picture takes over.
        const bool day = now.tm_hour >= morning && now.tm_hour < evening;
        txtServerTime->Set(MatchTexts::Main("TIMEFORMAT", now.tm_hour, now.tm_min));
        SetShown(imgServerTimeDay, day);
        SetShown(imgServerTimeNight, !day);
        ShowOffers();
        co_await RealSeconds(0.5f);
    }
}

// ---------------------------------------------------------------- The group's table

void Rank::OnReleaseTab0() {
    Clear(true);
    // The table in memory fills the header at once, while the rows stay hidden until the answer
    // comes.
    ShowHeader(Data::LeagueRanking.ranking);
    VX::Http::League::GetRanking(IfStillOpen(&Rank::ShowSeason));
}

void Rank::Refresh() {
    // There is no Clear here, so the old rows stay in view until the new answer replaces them.
    if (toggleBtnArr[0]->IsOn()) VX::Http::League::GetRanking(IfStillOpen(&Rank::ShowSeason));
}

void Rank::OnReleaseTab1() {
    Clear(false);
    Report("RANK_LAST");
    ClearHeader();
    // A club in its first season has no earlier table, so no request is sent.
    if (Data::League.IsFirst())
        SetNothing(true);
    else
        VX::Http::League::GetPrevRanking(IfStillOpen(&Rank::ShowLastSeason));
}

void Rank::Clear(bool thisSeason) {
    IsCurSeason = thisSeason;
    SetShown(seasonEndBox, thisSeason);
    clubs.Close();
    for (const Ref<RankPanel>& club : list) SetShown(club, false);
    ShowSplits(0, 0);
    SetNothing(false);
}

void Rank::SetNothing(bool nothing) {
    SetShown(panelNothing, nothing);
    scrollViewArr[0]->SetActive(!nothing);
    btnPlayInfo->SetInteractable(!nothing);
}

VX::Http::HttpResponseCallback Rank::IfStillOpen(void (Rank::*show)()) {
    // Renewing cancels the token that earlier callbacks have copied. If a second request goes out
    // before the first is answered, the first answer finds its copy cancelled and cannot overwrite
    // the newer table.
    opened.Renew();
    return Bind(this, [this, show, mine = opened](int errorCode) {
        if (errorCode <= 0 && !mine.Cancelled()) (this->*show)();
    });
}

void Rank::ShowSeason() {
    const auto& table = Data::LeagueRanking.ranking;
    ShowHeader(table);
    ShowTable(table);
    constexpr size_t inView = 6;  // rows that are seen without scrolling
    for (size_t row = 0; row < std::min(list.size(), table.list.size()); row++) {
        if (!list[row]->IsMine()) continue;
        list[row]->DialogueBox->Show();  // first, since it makes the row higher
        // Row 6 is the seventh and the first out of view; the rows before it need no scrolling.
        if (row >= inView) SetScrollPos(*list[row]->Get<Element>());
    }
    Report("RANK_SEASON");
}

void Rank::ShowLastSeason() {
    const auto& table = Data::LeagueRankingPrev.ranking;
    // League -1 marks a record that holds no table.
    if (table.league == -1) return SetNothing(true);
    ShowHeader(table);
    ShowTable(table);
}

void Rank::ShowHeader(const Data::Ranking& table) {
    const int place = table.PlaceReached();
    imgLeagueIcon->SetPicture(GameLook::Trophy(table.league));
    txtLeague->Set(MatchTexts::Main("INFOTEXT_LEAGUE_0001", table.league));
    txtGroup->Set(MatchTexts::Main("INFOTEXT_GROUP_0001", table.group));
    txtRank->Set(place ? kuJsonTable::getLocalRankFormat(place) : "");
    txtPromotion->Set(
        Words(table.promotionRanking > 0 ? "INFOTEXT_RANK_OBJECT_01" : "RANK_TOP_LEAGUE", table.promotionRanking));
    txtPlayoffCondition->Set(Words(table.playoff > 0 ? "INFOTEXT_NUM_GAMES" : "RANK_SHORT_SEASON", table.playoff));
}

void Rank::ClearHeader() {
    imgLeagueIcon->SetPicture(GameLook::Trophy(Data::League.league));
    for (const Ref<Text>& text : {txtLeague, txtGroup, txtRank, txtPromotion, txtPlayoffCondition}) text->Set("-");
}

void Rank::ShowTable(const Data::Ranking& table) {
    ShowRows(list, table.list, [](RankPanel& row, const auto& club) { row.Init(club); });
    splitPlayoff->txtPlayoff->Set(Words("INFOTEXT_PO_POSS", table.playoff));
    // The playoff line stands below place 8 whenever there are playoffs: table.playoff decides
    // whether it is drawn, not where.
    ShowSplits(table.playoff > 0 ? playoffPlaces : 0, table.promotionRanking);
    ResetScroll();
}

void Rank::ShowSplits(int playoff, int promotion) {
    // Playoffs and promotion that both end at place 8 share one line with both signs; 8 and 2 need
    // two lines.
    const bool both = playoff == promotion;  // then one line says it
    splitPlayoff->Show(playoff > 0, playoff > 0 && both);
    splitPromotion->Show(false, promotion > 0 && !both);
    for (const auto& [split, place] : {std::pair(splitPlayoff, playoff), {splitPromotion, promotion}}) {
        Object& line = split->object();
        // The line goes to the end first, so that taking it out cannot shift the row it belongs
        // to. Left at index 2 with its row at 8, it would aim for 9 while the row slid to 7, one
        // too far. From the end, a row at 7 puts the line at 8, right below.
        line.SetSiblingIndex(int(line.Parent()->Children().size()));
        if (place > 0 && size_t(place) <= list.size())
            line.SetSiblingIndex(list[size_t(place) - 1]->object().SiblingIndex() + 1);
    }
}

/// Packs for clubs that have just won something. Each banner counts down to the end of its offer and then goes.
void Rank::ShowOffers() {
    const auto& offers = Data::ShopEventNewInfo;
    bool any = false;
    const auto show = [&](const Ref<Object>& banner, const Ref<Text>& left, const auto& pack) {
        const bool runs = pack.isAvailable && pack.endTime.Remaining() > 0;
        banner->SetActive(runs);
        if (runs) left->Set(kuJsonTable::getLocalTimeFormat(pack.endTime, false, 3));
        any |= runs;
    };
    show(WinnerAdBox, txtWinnerTimer, offers.winningProductPack);
    show(RunnerAdBox, txtRunnerTimer, offers.runnerUpPack);
    show(LeagueAdvanceBox, txtLeagueAdvanceTimer, offers.leaguePack);
    // The frame round the banners goes as soon as none of the three offers runs.
    Adbox->SetActive(any);
}

// ---------------------------------------------------------------- Buttons

void Rank::OnTrophy() {
    // This is stored, so the hint at the trophy stays away on later visits.
    knowsTrophy = true;
    SetShown(popTip, false);
    Hub().Open<PageLeagueInfo>();
}

void Rank::OnSeasonReward() { PopupRankSeasonReward::OpenFrom(*this); }

void Rank::OnOpenRecord() { Hub().Get<PopupPlayInfo>().Open(PopupPlayInfo::Games, IsCurSeason); }

void Rank::OnMoveToShop() { Hub().MoveToShop(MainUIManager::resources); }
