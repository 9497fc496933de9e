/*
 * Lets the user choose which earned badges go on show. The popup works on its own list,
 * `selectingList`: a press on a box goes to `SelectingBadge`, which changes the list and redraws
 * all boxes. The server hears of the choice only in `OnClose`. Until then the list is kept sorted
 * and free of zeros, so that it can be compared with the account's.
 */
#include "game/shop/PopupAchieve.h"

#include "game/api/AdReward.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"

namespace Data = VX::Data;
using MatchTexts::Main;

namespace {

constexpr size_t places = 3;

std::vector<int> OnShow() {
    std::vector<int> badges = Data::Account.badge;
    // Zeros mark empty places. Without them and in order, the result can be compared directly with
    // `selectingList`.
    std::erase(badges, 0);
    std::ranges::sort(badges);
    return badges;
}

}  // namespace

// ---------------------------------------------------------------- One badge

void AchieveBox::Init(const Data::BadgeInfo& badge, bool chosen) {
    id = badge.id;
    achieveImg->SetPicture(GameLook::Badge(id));
    achieveImg->SetAlpha(badge.unlocked ? 1 : 0.5f);
    achieveNameText->Set(kuJsonTable::getLocalData("Mission_Lang", Format("BADGE_ACHIEVE_NAME_{0:D3}", id)));
    achieveDescText->Set(kuJsonTable::getLocalData("Mission_Lang", Format("BADGE_ACHIEVE_DESC_{0:D3}", id)));
    MainUIManager::SetGauge(*gaugeText, *gaugeImg, badge.counter, badge.mission_count);
    gaugeObject->SetActive(!badge.unlocked);
    selectedImg->SetPicture(chosen ? "closed-small" : "secondary-small");
    selectedText->Set(Main(chosen ? "BADGE_UNSELECT" : "DUEL_SELECT"));
    // A locked badge has neither label nor working button, so only earned ones reach
    // `SelectingBadge`.
    SetShown(selectedImg, badge.unlocked);
    SetShown(selectedText, badge.unlocked);
    checkObject->SetActive(chosen);
    Get<Button>()->SetInteractable(badge.unlocked);
}

void AchieveBox::OnSelect() { Hub().Get<PopupAchieve>().SelectingBadge(id); }

// ---------------------------------------------------------------- The popup

void PopupAchieve::Shown() {
    selectingList = OnShow();
    Draw();
}

int PopupAchieve::MaxCount() const {
    // The number of badges that must be chosen: 2 with two earned, 3 with seven. With none earned
    // it is still 1, so an empty choice always counts as too few and is not sent.
    return std::clamp(int(std::ranges::count_if(Data::Badge.list, [](const auto& one) { return one->unlocked; })), 1,
                      int(places));
}

void PopupAchieve::Draw() {
    ShowRows(list, Data::Badge.list, [this](AchieveBox& box, const auto& badge) {
        box.Init(*badge, std::ranges::count(selectingList, badge->id));
    });
    const int chosen = int(selectingList.size()), most = MaxCount();
    const std::string text = Main("BADGE_SELCTED_00") + OutOf(chosen, most);
    txtSelectingCount->Set(chosen < most ? Format("<color=loss>{0}</color>", text) : text);

    Object* counter = &txtSelectingCount->object();
    // `Draw` runs on each press. Without ending the former pulse and restoring the size, pulses
    // would pile up, or the text would stop at a size in between.
    Tween::KillOf(counter);
    counter->SetScale(1);
    if (chosen < most)
        Sequence().Then(ScaleTo(counter, glm::vec3(1.2f), 1).With(Ease::Linear)).Loops(-1, true).Owner(counter);
}

void PopupAchieve::SelectingBadge(int id) {
    // Nothing erased means the badge was not chosen yet, so it is added. With 2, 5 and 9 chosen,
    // pressing 7 drops 2 and leaves 5, 7, 9. Inserting in order is what keeps the least one in
    // front.
    if (std::erase(selectingList, id) == 0) {
        if (selectingList.size() == places) selectingList.erase(selectingList.begin());
        selectingList.insert(std::ranges::lower_bound(selectingList, id), id);
    }
    Draw();
}

void PopupAchieve::OnClose() {
    PopUpController::OnClose();
    if (int(selectingList.size()) < MaxCount() || selectingList == OnShow()) return;
    // Comes after the comparison, as `OnShow` has no zeros: a lone badge 4 is sent as 4, 0, 0.
    selectingList.resize(places);  // 0 is an empty place
    VX::Http::Badge::UpdateBadges(selectingList);
}
