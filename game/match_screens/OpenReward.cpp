/*
 * Plays the opening of a reward box and hands control back once it is closed. Init stores the
 * rewards and the callback, fills the cards while they are hidden, and starts the routine Open,
 * which shows the trunk if there is one and then turns the cards one by one. Only after the last
 * card do the way on and the offer to double appear. OnClose hides the box and runs the callback.
 */
#include "game/match_screens/OpenReward.h"

#include "game/core/GameInfo.h"
#include "game/core/GameSound.h"
#include "game/core/Known.h"
#include "game/core/Stored.h"
#include "game/lobby/Adverts.h"
#include "game/match/IngameInfo.h"
#include "game/people/MatchTexts.h"
#include "game/records/Competitions.h"

namespace Data = VX::Data;

namespace {

Daily<int> BoxOpenAd{"BoxOpenAd"}, BoxOpenAd_Pickup{"BoxOpenAd_Pickup"};

/// How often boxes were doubled: one counter for the street, one for the season; other games offer no doubling.
Stored<int>* Doubled() {
    if (GameInfo::gameType == GameType::Pickup) return &BoxOpenAd_Pickup;
    return GameInfo::gameType == GameType::Regular ? &BoxOpenAd : nullptr;
}

}  // namespace

// ---------------------------------------------------------------- The box

void OpenReward::Init(int boxId, std::vector<Data::RewardInfo> rewards, std::function<void()> closed) {
    object().SetActive(true);
    Find<MainUIManager>()->TopPanelBackToSmallLogoSetting();  // home's large one would lie over the box
    list = std::move(rewards);
    callback = std::move(closed);
    // Cards stay for later boxes, so rows are added only when a box holds more rewards than any
    // before.
    while (listReward.size() < list.size())
        listReward.front()->object().Parent()->Copy();  // a row, whose cards join the list
    constexpr size_t inRow = 3, roomyRows = 3;          // more are smaller
    const size_t rows = std::max((list.size() + inRow - 1) / inRow, roomyRows);
    // Up to 9 rewards keep full size. 10 need (10 + 2) / 3 = 4 rows, so the panel shrinks to 3 / 4
    // = 0.75.
    panelReward->SetScale(float(roomyRows) / float(rows));
    for (size_t place = 0; place < listReward.size(); place++) {
        // Cards left over from a larger box stay hidden; the others wait for Open to turn them.
        listReward[place]->object().SetActive(false);
        if (place < list.size()) listReward[place]->Fill(list[place]);
    }
    const std::string kind = boxId == 12 ? "-2" : boxId == 13 ? "-3" : "";  // worth more
    trunkSize = boxId == 13 ? 1 : boxId == 12 ? 0.8f : 0.55f;               // nobody expects a treasure in a small one
    imgBoxTop->SetPicture("trunk-lid" + kind);
    imgBoxBottom->SetPicture("trunk" + kind);
    SetShown(cheer, Match().isWin);
    panelNext->SetActive(false);
    // A routine still running from an earlier box would turn cards of the new list too early.
    opening.Stop();
    opening = Open(boxId != 0);
}

void OpenReward::Shown() { MainUIManager::ShowTabs(false); }
void OpenReward::Hidden() { MainUIManager::ShowTabs(true); }

Routine OpenReward::Open(bool fromBox) {
    panelBox->SetActive(fromBox);
    panelReward->SetActive(!fromBox);
    if (fromBox) {
        txtTitle->Set(MatchTexts::Main("OPENREWARD_TITLE1"));
        SpringOpen();
        // The sound comes as the trunk starts to shake, after 0.4 s of growing and 0.1 s of rest.
        // Both waits make 1.8 s, just longer than the 1.7 s of SpringOpen, so a change there needs
        // one here.
        co_await RealSeconds(0.5f);
        GameSound::Play("show_levelup");
        co_await RealSeconds(1.3f);
    }
    panelBox->SetActive(false);
    panelReward->SetActive(true);
    txtTitle->Set(MatchTexts::Main("OPENREWARD_TITLE2"));
    co_await RealSeconds(0.3f);
    for (size_t place = 0; place < list.size(); place++) {
        listReward[place]->Turn();
        Hub().Introduce(list[place].type, list[place].param);
        co_await RealSeconds(0.1f);
    }
    co_await RealSeconds(0.26f);
    panelNext->SetActive(true);
    BtnAdvertise();
}

/// The trunk lands, shakes, and its lid flies off.
void OpenReward::SpringOpen() {
    Object* box = panelBox.Get();
    Object* lid = &imgBoxTop->object();
    Tween::KillOf(box);
    box->SetScale(0);
    // An earlier opening left the lid 260 higher.
    lid->SetPosition(lid->RestingPlace());
    Sequence()
        .Then(ScaleTo(box, glm::vec3(trunkSize), 0.4f).With(Ease::Lively))
        .Wait(0.1f)
        .Then(PunchScale(box, glm::vec3(0.12f), 0.9f))
        .Then(MoveBy(lid, {0, 260, 0}, 0.3f))
        .With(ScaleTo(box, glm::vec3(1.15f * trunkSize), 0.3f))
        .Call([] {
            if (Match().isWin) MainUIManager::ShowFxConfetti();
        })
        .Real()
        .Owner(box);
}

void OpenReward::BtnAdvertise() {
    const auto* doubled = Doubled();
    txtAdvertiseCount->Set("X 2");
    // The null check comes first, because games without doubling have no counter.
    SetShown(btnAdvertise, doubled && *doubled < doublings && !Data::LeagueGameResult.boxRewardTwiceKey.empty() &&
                               Known::Has(Known::Adverts));
}

void OpenReward::OnPlayAd() {
    WatchAdForTwice(*this, Data::LeagueGameResult.boxRewardTwiceKey, [this] {
        // Counted only once the advert has led to the doubling; the button then goes, so one box
        // is doubled once. The list keeps the single amounts.
        if (auto* doubled = Doubled()) *doubled += 1;
        SetShown(btnAdvertise, false);
        for (size_t place = 0; place < list.size(); place++) listReward[place]->Double(list[place].num);
    });
}

void OpenReward::OnClose() {
    // A second tap while the box is already closed does nothing.
    if (!object().OwnActive()) return;
    Find<MainUIManager>()->TopUIFirstSetting();
    object().SetActive(false);
    // The callback is emptied before it runs, so it runs once and may itself call Init with a new
    // one. Hiding the box afterwards would close that new box again.
    if (const auto closed = std::exchange(callback, {})) closed();
}
