/*
 * Presents a player after a rank-up or on joining the club. For a rank-up, SavePrevStats has to
 * run before Open, because Show first draws the old ratings and Reveal then lifts the risen ones
 * to their new values. Reveal, or a skip, hands over to End, which raises the overall rating and
 * finally lets the user continue. A new player goes straight to End, and is offered a place in the
 * team.
 */
#include "game/team/PageRankUp.h"

#include "engine/core/Loop.h"
#include "engine/services/Preferences.h"
#include "game/core/GameInfo.h"
#include "game/core/GameSound.h"
#include "game/core/kuUtil.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/people/PlayerFace.h"
#include "game/records/Account.h"
#include "game/team/TeamPage.h"

void PageRankUp::Created() {
    btnX = &object();  // so that the back key works without a cross
    better->answered = [this](const auto& in) {
        ClosePopup();
        Hub().bottomButtonTeam->Set(true);  // where the user sees him among the five, and can still change them
        Hub().Get<TeamPage>().Welcome(in);
    };
}

void PageRankUp::SavePrevStats(const VX::Data::Player& before) {
    statPrev = before.statIncrement;
    prevOverall = before.stat.Overall();
}

void PageRankUp::Open(std::shared_ptr<VX::Data::Player> who, std::vector<int> statIndex, std::vector<int> stats) {
    player = std::move(who);
    risen.clear();
    for (size_t n = 0; n < std::min(statIndex.size(), stats.size()); n++) risen[statIndex[n]] = stats[n];
    Show("INFOTEXT_RANKUP");
    // Has to follow Show, which writes the player's present rating into this text. End replaces
    // the old value when the rise is shown.
    txtOverall->Set(std::to_string(prevOverall));
    reveal = Reveal();
}

void PageRankUp::OpenNewPlayer(std::shared_ptr<VX::Data::Player> who) {
    player = std::move(who);
    // The new player is his own earlier state, so End finds no rise in his overall rating. It must
    // precede Show, which reads statPrev.
    SavePrevStats(*player);
    risen.clear();
    Show("INFOTEXT_NEWPLAYER");
    reveal = End(1);
    better->Ask(player);
}

void PageRankUp::Show(const char* title) {
    txtTitle->Set(MatchTexts::Main(title));
    PlayerFace{.ground = pageRankUpBG,
               .name = txtName,
               .rating = txtOverall,
               .position = txtPosition,
               .height = txtHeight,
               .weight = txtWeight}
        .Show(*player, VX::Data::Account.emblem);
    for (size_t i = 0; i < stars.size(); i++) stars[i]->SetActive(i < size_t(player->stat.GRADE));
    // Ratings are numbered from 1, so entry 0 of statPrev isn't read here. Writing the earlier
    // additions keeps the new ones hidden until Raise.
    for (int rating = 1; rating <= 10; rating++) panelStat->Write(player->stat, rating, statPrev[size_t(rating)]);
    txtRank->Set(std::to_string(player->Rank()));
    txtPreRank->Set(std::to_string(player->Rank() - 1));
    SetShown(rankBefore, player->Rank() > 1);
    txtIncome->Set(IncomeText(*player));

    for (const Ref<Object>& mark : statHighlight) mark->SetActive(false);
    for (const Ref<Object>& part : {statFocus, tabToSkip, tabToContinue}) part->SetActive(false);
    SetShown(better, false);
    SetShown(txtRise, false);
    OpenPopupImmediately();
    panelplayerCharacter->Init(*player);
    constexpr std::array joy{"joy1", "joy2", "joy3"};
    // The sum picks the pose: ID 7 at rank 2 gives 9 % 3 = 0, hence "joy1". The same player gets
    // the next pose at his next rank.
    panelplayerCharacter->Play(joy[size_t(player->stat.ID + player->Rank()) % joy.size()]);
    ::SpringIn(txtTitle->object(), 0);
    GameSound::Play("show_levelup");
}

// ---------------------------------------------------------------- What has risen

Routine PageRankUp::Reveal() {
    co_await RealSeconds(0.5f);
    if (risen.empty()) {
        OnSkipRankUp();
        co_return;
    }
    const bool first = Tour::IsFirstEvening();  // the user sees all of his first rank-up and can't skip it
    tabToSkip->SetActive(!first);
    statFocus->SetActive(true);
    // With ten boxes, three quick rounds take 1.5 seconds and the last, slower one 2 seconds. On
    // the first evening there is a single round of 1 second. Only the last round raises ratings.
    const int rounds = first ? 0 : 3;
    double due = Clock::realNow;  // so that it takes no longer on a slow machine
    for (int round = 0; round <= rounds; round++) {
        for (int rating = 1; rating <= int(statBox.size()); rating++) {
            statFocus->SetParent(statBox[size_t(rating) - 1].Get(), false);
            GameSound::Play("elec-comp-beep-blip");
            due += round < rounds ? 0.05 : first ? 0.1 : 0.2;
            // The due time adds up from the start of the run, not from the last wake-up, so a late
            // step shortens or drops the waits after it.
            if (due > Clock::realNow) co_await RealSeconds(float(due - Clock::realNow));
            if (round == rounds && risen.contains(rating)) Raise(rating, risen[rating]);
        }
    }
    End(0.7f);
}

void PageRankUp::Raise(int rating, int added) {
    Object& mark = *statHighlight.at(size_t(rating) - 1);
    // A skip goes through all risen ratings, including those the light has already reached. The
    // mark keeps their sound and animation from playing twice.
    if (mark.OwnActive()) return;
    mark.SetActive(true);
    GameSound::Play("Pmg_e_unlockstage");
    kuUtil::DOBigToSmallFixed(&mark, 1.1f, 1, 0.5f);
    kuUtil::DOBigToSmallFixed(&panelStat->Write(player->stat, rating, added).object(), 1.3f, 1, 1);
}

void PageRankUp::OnSkipRankUp() {
    reveal.Stop();
    for (const auto& [rating, added] : risen) Raise(rating, added);
    End(0.7f);  // so that a second tap doesn't close the page before the user has seen them
}

Routine PageRankUp::End(float wait) {
    statFocus->SetActive(false);
    tabToSkip->SetActive(false);
    // An equal or lower overall rating leaves the text alone and shows no rise.
    if (const int overall = player->stat.Overall(); overall > prevOverall) {
        txtOverall->Set(std::to_string(overall));
        kuUtil::DOBigToSmallFixed(&txtOverall->object(), 1.2f, 1, 0.5f);
        txtRise->Set(Signed(overall - prevOverall));
        SetShown(txtRise, true);
        ::SpringIn(txtRise->object(), 0);
        GameSound::Play("prize");
    }
    co_await RealSeconds(wait);
    tabToContinue->SetActive(true);
}

void PageRankUp::OnClose() {
    // When neither hint is visible, closing does nothing. That holds in the first half second,
    // during End's wait, and for the whole reveal on the first evening.
    if (tabToContinue->OwnActive())
        ClosePopup();
    else if (tabToSkip->OwnActive())
        OnSkipRankUp();
}
