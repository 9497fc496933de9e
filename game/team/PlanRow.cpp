/*
 * Shows whether the club's level is high enough for a tactic or set play. Rows and popup buttons
 * both ask IsLocked and swap a locked panel for an unlocked one, so they agree on the limit.
 * CelebrateLevel stands apart and adds sound and stars to a level-up.
 */
#include "game/team/PlanRow.h"

#include "game/core/GameSound.h"
#include "game/core/ObjectManager.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"

namespace {
// Reaching the level is enough: at level 5, what needs 5 is open.
bool IsLocked(int unlockLevel) { return VX::Data::Account.level < unlockLevel; }
}  // namespace

void PlanRow::Show(const std::string& picture, const std::string& name, int unlockLevel, bool isUsed, bool isNew,
                   const char* usedGround) {
    const bool locked = IsLocked(unlockLevel);
    // A locked row keeps the plain ground even if it is marked as used.
    imgBox->SetPicture(isUsed && !locked ? usedGround : "glass");
    icon->SetPicture(picture);
    txtName->Set(name);
    txtUnlockLv->Set(std::to_string(unlockLevel));
    panelLocked->SetActive(locked);
    panelUnlocked->SetActive(!locked);
    ButtonUse->SetActive(!isUsed);
    ButtonUsing->SetActive(isUsed);
    newItem->SetActive(isNew);
}

void PlanButtons::Show(int unlockLevel) const {
    const bool locked = IsLocked(unlockLevel);
    panelLocked->SetActive(locked);
    panelUnlocked->SetActive(!locked);
    txtUnlockLv->Set(MatchTexts::Main("UNLOCKLV_DESC", unlockLevel));
}

void CelebrateLevel(const Element& better) {
    if (!better.IsShown()) return;
    GameSound::Play("Pmg_e_unlockstage");
    auto* pools = Find<ObjectManager>();
    const glm::vec3 place(better.Middle(), 0);
    // Without a pool, or an object from it, only the sound is left.
    Object* stars = pools ? pools->ActivateObject("PanelFXLevelUp", place, 1, Hub().effectPanel.Get()) : nullptr;
    if (stars) stars->SetScale(1.5f);
}
