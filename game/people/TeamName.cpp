#include "game/people/TeamName.h"

#include "engine/core/Loop.h"
#include "engine/text/Letters.h"
#include "game/api/Account.h"
#include "game/api/NetworkManager.h"
#include "game/core/Chance.h"
#include "game/core/ErrorCode.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameProperty.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"

namespace Account = VX::Http::Account;

namespace {

bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }
bool IsLetter(char letter) { return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z'); }
bool HasOnlyLettersAndDigits(const std::string& name) {
    return std::ranges::all_of(name, [](char letter) { return IsDigit(letter) || IsLetter(letter); });
}

}  // namespace

void TeamName::Init(int emblem) {
    shownAt = Clock::realNow;
    object().SetActive(true);
    imgEmblem->SetPicture(GameLook::Emblem(emblem));
    input->most = 14;  // more than a name may have: he can type on and is told that it is too long
    input->Set(NetworkManager::_nick());
    Texting();
}

void TeamName::Propose(int emblem) {
    const GameProperty* property = GameInfo::Property();
    if (!property || emblem < 1 || size_t(emblem) > property->TeamNameList.size()) return;
    if (!NetworkManager::_nick().starts_with("TEAM")) return;  // he has chosen one, and left before he had players
    std::string name = property->TeamNameList[size_t(emblem) - 1];
    name = name.substr(name.rfind(' ') + 1);
    for (int digits = 0; digits < 2 && name.size() < longestNick; digits++) name += char('0' + Random::Int(1, 10));
    input->Set(name);
    Texting();
}

void TeamName::Texting() {
    const std::string& name = input->Get();
    if (txtName) txtName->Set(kuJsonTable::AsName(name));
    const bool isWrong = name.empty() || !HasOnlyLettersAndDigits(name);
    wrong->SetActive(isWrong);
    const std::string rule = kuJsonTable::getLocalData("OS_error_Lang", ErrorCode::NickLetters);
    txtDesc->Set(isWrong ? Format("<color=loss>{0}</color>", rule) : rule);
}

/// What else may be wrong with a name, only the server knows.
void TeamName::OnConfirm() {
    constexpr double tooSoon = 0.4;  // the panel before has its button in the same place, which may be tapped twice
    if (Clock::realNow - shownAt < tooSoon) return;
    GameSound::Play(GameSound::click);
    const std::string name = input->Get();
    const size_t length = CountLetters(name);
    const bool changed = name.empty() || name != NetworkManager::_nick();
    if (changed && (length < shortestNick || length > longestNick)) {
        onError(ErrorCode::NickLength, [] { Account::EventLog("TUTO_1_STEP_009", Account::bUnique); });
    } else if (changed && (std::ranges::all_of(name, IsDigit) || !HasOnlyLettersAndDigits(name))) {
        onError(ErrorCode::NickLetters, {});
    } else {
        onConfirm(name, changed);
    }
}
