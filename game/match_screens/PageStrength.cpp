#include "game/match_screens/PageStrength.h"

#include "game/core/Stored.h"
#include "game/match/IngameInfo.h"

namespace {
/// The preferences have it from the club's founding until the page was shown three times.
constexpr const char* key = "bPAGESTRENGTH";
}  // namespace

bool PageStrength::CallPageStrenght(std::function<void()> left) {
    if (!Preferences::Has(key)) return false;
    static Stored<bool> defeats[] = {Stored("bFirstDefeat", true), Stored("bSecondDefeat", true),
                                     Stored("bThirdDefeat", true)};
    const auto next = std::ranges::find_if(defeats, [](bool unused) { return unused; });
    if (next == std::end(defeats)) {
        Preferences::Delete(key);
        return false;
    }
    const IngameInfo& match = *Find<IngameInfo>();
    if (match.me.point > match.other.point) return false;
    *next = false;
    bCallStrength = true;
    callback = std::move(left);
    Open();
    return true;
}

void PageStrength::Close() {
    PageBase::Close();
    if (!std::exchange(bCallStrength, false)) return;
    if (const auto left = std::exchange(callback, {})) left();
}
