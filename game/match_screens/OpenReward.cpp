#include "game/match_screens/OpenReward.h"

#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/lobby/Adverts.h"
#include "game/people/MatchTexts.h"
#include "game/records/Competitions.h"

namespace Data = VX::Data;

namespace {

/// How often boxes were doubled: one counter for the street, one for the season; other games offer no doubling.
GameInfo::Counter* Doubled() {
    if (GameInfo::gameType == GameType::Pickup) return &GameInfo::BoxOpenAd_Pickup;
    return GameInfo::gameType == GameType::Regular ? &GameInfo::BoxOpenAd : nullptr;
}

/// The ground of its card tells what a reward is worth.
const char* GroundOf(const Data::RewardInfo& reward) {
    using Data::RewardType;
    const bool chip = reward.type == RewardType::DraftTicket;
    return chip || reward.type == RewardType::Hat ? "goods-3" : reward.type == RewardType::Gold ? "goods-2" : "panel";
}

}  // namespace

// ---------------------------------------------------------------- A card

void RewardItem::Fill(const Data::RewardInfo& reward) {
    Tween::KillOf(&object());  // what it showed last may still be doubling
    Get<Element>()->SetLook(GroundOf(reward));
    Show(GameLook::Reward(reward.type, reward.param), Format("X {0:n0}", reward.num), "");
}

void RewardItem::Show(const std::string& picture, const std::string& count, const std::string& name) {
    imgIcon->SetPicture(picture);
    txtCount->Set(count);
    txtName->Set(name);
}

void RewardItem::Turn() {
    Object* card = &object();
    card->SetActive(true);
    card->SetScale({0, 1, 1});
    Sequence().Then(ScaleTo(card, glm::vec3(1), 0.3f).With(Ease::Soft)).Real().Owner(card);
    GameSound::Play(GameSound::open);
}

void RewardItem::Double(int64_t amount) {
    Object* card = &object();
    Text* figure = txtCount.Get();
    Sequence()
        .Wait(0.5f)
        .Then(ScaleTo(card, glm::vec3(1.17f), 0.6f))
        .With(Count(figure, amount, 2 * amount, 0.6f,
                    [figure](int64_t now) { figure->Set(Format("<color=gold>X {0:n0}</color>", now)); }))
        .Wait(0.8f)
        .Then(ScaleTo(card, glm::vec3(1), 0.3f))
        .Owner(card);
}

// ---------------------------------------------------------------- The box

void OpenReward::Init(int boxId, std::vector<Data::RewardInfo> rewards, std::function<void()> closed) {
    object().SetActive(true);
    Find<MainUIManager>()->TopPanelBackToSmallLogoSetting();  // home's large one would lie over the box
    list = std::move(rewards);
    callback = std::move(closed);
    while (listReward.size() < list.size())
        listReward.front()->object().Parent()->Copy();  // a row, whose cards join the list
    constexpr size_t inRow = 3, roomyRows = 3;          // more are smaller
    const size_t rows = std::max((list.size() + inRow - 1) / inRow, roomyRows);
    panelReward->SetScale(float(roomyRows) / float(rows));
    for (size_t place = 0; place < listReward.size(); place++) {
        listReward[place]->object().SetActive(false);
        if (place < list.size()) listReward[place]->Fill(list[place]);
    }
    const std::string kind = boxId == 12 ? "-2" : boxId == 13 ? "-3" : "";  // worth more
    imgBoxTop->SetPicture("trunk-lid" + kind);
    imgBoxBottom->SetPicture("trunk" + kind);
    panelNext->SetActive(false);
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
    lid->SetPosition(lid->RestingPlace());
    Sequence()
        .Then(ScaleTo(box, glm::vec3(1), 0.4f).With(Ease::Lively))
        .Wait(0.1f)
        .Then(PunchScale(box, glm::vec3(0.12f), 0.9f))
        .Then(MoveBy(lid, {0, 260, 0}, 0.3f))
        .With(ScaleTo(box, glm::vec3(1.15f), 0.3f))
        .Call([] { MainUIManager::ShowFxConfetti(); })
        .Real()
        .Owner(box);
}

void OpenReward::BtnAdvertise() {
    constexpr int doublings = 4;  // in a league day
    const auto* doubled = Doubled();
    txtAdvertiseCount->Set("X 2");
    SetShown(btnAdvertise, doubled && *doubled < doublings && !Data::LeagueGameResult.boxRewardTwiceKey.empty());
}

void OpenReward::OnPlayAd() {
    WatchAdForTwice(*this, Data::LeagueGameResult.boxRewardTwiceKey, [this] {
        if (auto* doubled = Doubled()) *doubled += 1;
        SetShown(btnAdvertise, false);
        for (size_t place = 0; place < list.size(); place++) listReward[place]->Double(list[place].num);
    });
}

void OpenReward::OnClose() {
    if (!object().OwnActive()) return;
    Find<MainUIManager>()->TopUIFirstSetting();
    object().SetActive(false);
    if (const auto closed = std::exchange(callback, {})) closed();
}
