#include "game/people/TeamName.h"

#include "engine/core/Loop.h"
#include "engine/text/Letters.h"
#include "game/api/Account.h"
#include "game/api/NetworkManager.h"
#include "game/core/ErrorCode.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"

namespace Account = VX::Http::Account;

namespace {

bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }
bool IsLetter(char letter) { return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z'); }

}  // namespace

void TeamName::Init(int emblem) {
    shownAt = Clock::realNow;
    object().SetActive(true);
    imgEmblem->SetPicture(GameLook::Emblem(emblem));
    txtDesc->Set(kuJsonTable::getLocalData("OS_error_Lang", ErrorCode::NickLetters));
    input->most = 14;  // more than a name may have: the user can type on and is told that it is too long
    input->Set(NetworkManager::_nick());
}

void TeamName::Texting() {
    const std::string& name = input->Get();
    if (txtName) txtName->Set(kuJsonTable::AsName(name));
    // An empty field is no fault yet: a user who clears it is about to type his own name.
    if (!std::ranges::all_of(name, [](char letter) { return IsDigit(letter) || IsLetter(letter); })) {
        onError(ErrorCode::NickLetters, {});
        warning = PopUpController::curOpenPopup;
    } else if (warning && warning->IsOpen()) {
        warning->ClosePopup();  // the wrong letter is gone
    }
}

/// What else may be wrong with a name, only the server knows.
void TeamName::OnConfirm() {
    if (IsTooSoon(shownAt)) return;  // the panel before has its button in the same place
    const std::string name = input->Get();
    const size_t length = CountLetters(name);
    const bool changed = name.empty() || name != NetworkManager::_nick();
    if (changed && (length < shortestNick || length > longestNick)) {
        onError(ErrorCode::NickLength, [] { Account::EventLog("TUTO_1_STEP_009", Account::bUnique); });
    } else if (changed && std::ranges::all_of(name, IsDigit)) {
        onError(ErrorCode::NickLetters, {});
    } else {
        onConfirm(name, changed);
    }
}
