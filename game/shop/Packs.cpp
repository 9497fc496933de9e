/*
 * Turns the differing records of the offers into one form, `PackInfo`, and draws that on posters
 * and in a popup. `InfoOf` is the one place that ties a pack to its record, texts, picture and
 * contents, and the rest asks it anew each time instead of keeping the result. `PackManager`
 * collects the packs on offer and gives each a poster. When a poster's time runs out it has the
 * manager collect again, and a press on it opens the popup for the same pack.
 */
#include "game/shop/Packs.h"

#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/League.h"
#include "game/records/Offers.h"
#include "game/records/PlayerList.h"
#include "game/records/Reward.h"
#include "game/shop/ShopNew.h"

namespace Data = VX::Data;
using Data::RewardType;

// ---------------------------------------------------------------- What is in them

struct PackInfo {
    // Refers to the record inside `ShopEventNewInfo` and copies nothing, so a `PackInfo` is for
    // use on the spot and not for keeping.
    const Data::Offer& record;
    std::string title, text;
    std::string picture;  // "" for the pack of balls, which shows eight of them instead
    const char* bg;
    std::vector<Data::RewardInfo> goods;
    bool once;               // a club can have it only once
    // Null for packs without such a flag, so check it before use.
    Stored<bool>* opens;     // its popup will open by itself, unless the user looks at it in the shop before
    std::string value = {};  // how much more it is worth than it costs: "X5" or "250%"
    int level = 0;
    LocalTime end = {};   // of the offer, if it has one
    bool inFull = false;  // numbers as "1500", not "1.5K"
};

namespace {

std::string Words(const char* key) { return kuJsonTable::getLocalData("Shop_Lang", key); }

// ---- Contents. Several packs hold the same kinds of goods, in other numbers

using Goods = std::vector<Data::RewardInfo>;

// Each entry is a kind, a number and, for hats and tickets, the id that chooses the picture. Their
// order here is the order of the places on the sheet.
constexpr auto MoneyAndChips = [](const auto& pack) -> Goods {
    return {{RewardType::Gold, pack.gold},
            {RewardType::Dollar, pack.dollar},
            {RewardType::Hat, 1, pack.hatId},
            {RewardType::DraftTicket, pack.chipNum, pack.chipId}};
};
// Unlike in `MoneyAndChips`, the number of hats comes from the record instead of being one.
constexpr auto MoneyChipsAndBalls = [](const auto& pack) -> Goods {
    return {{RewardType::Gold, pack.gold},
            {RewardType::Dollar, pack.dollar},
            {RewardType::Ball, pack.ball},
            {RewardType::Hat, pack.hatCount, pack.hatId},
            {RewardType::DraftTicket, pack.chipNum, pack.chipId}};
};
constexpr auto MoneyCareAndBalls = [](const auto& pack) -> Goods {
    return {{RewardType::Gold, pack.gold},
            {RewardType::Dollar, pack.dollar},
            {RewardType::Cure, pack.cure},
            {RewardType::Pill, pack.care},
            {RewardType::Ball, pack.ball}};
};
constexpr auto Balls = [](const auto& pack) -> Goods {
    return {{RewardType::Ball, pack.ball}, {RewardType::Gold, pack.gold}};
};
constexpr auto Coins = [](const auto& pack) -> Goods {
    return {{RewardType::SetplayCoin, pack.setplayCoin},
            {RewardType::TacticsCoin, pack.tacticsCoin},
            {RewardType::Gold, pack.gold}};
};
constexpr auto Care = [](const auto& pack) -> Goods {
    return {{RewardType::Cure, pack.cure}, {RewardType::Pill, pack.care}, {RewardType::Gold, pack.gold}};
};

/// Records differ in what they tell of a pack's worth, level and end.
template <class Record>
PackInfo Info(const Record& record, std::string title, std::string text, std::string picture, const char* bg,
              auto goods, bool once, Stored<bool>* opens = nullptr) {
    PackInfo info{record, std::move(title), std::move(text), std::move(picture), bg, goods(record), once, opens};
    // Chosen at compile time by the fields a record has: a `multiple` of 5 gives "X5", and without
    // that field a `bonus` of 250 gives "250%". A record type with neither does not compile.
    if constexpr (requires { record.multiple; })
        info.value = Format("X{0}", record.multiple);
    else
        info.value = Format("{0}%", record.bonus);
    // The end goes first: a record type with both fields would keep level 0, and its level would
    // stay hidden.
    if constexpr (requires { record.endTime; })
        info.end = record.endTime;
    else if constexpr (requires { record.level; })
        info.level = record.level;
    return info;
}

// Builds the texts and goods on each call, even when the caller wants only the level or the
// record. A new pack needs a case here, or it falls through to the Elite pack at the end.
PackInfo InfoOf(Pack pack) {
    const auto& all = Data::ShopEventNewInfo;
    constexpr const char *green = "goods-1", *blue = "goods-2", *violet = "goods-3";
    const std::string headStart = Words("DES_ITEMS_015");
    switch (pack) {
        case Pack::Starter:
            return Info(all.starterPack, Words("INFOTEXT_STARTERPACK"), headStart, "bag", green, MoneyAndChips, true);
        case Pack::Super:
            return Info(all.superPack, Words("INFOTEXT_SUPERPACK"), Words("INFOTEXT_SUPERPACK_DESC"), "handbag", blue,
                        MoneyAndChips, true);
        case Pack::Ball:
            return Info(all.basketBallPack, Words("INFOTEXT_BASKETBALLPACK"), Words("INFOTEXT_BASKETBALLPACK_DESC"), "",
                        green, Balls, true);
        case Pack::Training:
            return Info(all.trainingPack, Words("INFOTEXT_TRAINPACK"), Words("INFOTEXT_TRAININGCOINPACK_DESC"),
                        "folder", blue, Coins, true);
        case Pack::Cure:
            return Info(all.curePack, Words("INFOTEXT_HEALPACK"), Words("INFOTEXT_HEALDESC_001"), "toolbox", green,
                        Care, false);
        case Pack::League:
            // Title and trophy follow the league the club is in at the moment of the call, so they
            // change with it while the record's place stays the same.
            return Info(all.leaguePack, Data::League.LeagueString() + " " + Words("INFOTEXT_TITLE_04"),
                        Words("INFOTEXT_LEAGUEPACK_DESC"), GameLook::Trophy(Data::League.league), blue,
                        MoneyCareAndBalls, false);
        case Pack::Winner:
            return Info(all.winningProductPack, Words("INFOTEXT_TITLE_02"),
                        Words("INFOTEXT_1STPACK_DESC") + "\n" + Words("DES_ITEMS_011"), "first", violet,
                        MoneyCareAndBalls, false, &PopupPackOffer::bWinnerPack);
        case Pack::RunnerUp: {
            PackInfo info = Info(all.runnerUpPack, Words("INFOTEXT_TITLE_03"),
                                 Words("INFOTEXT_2NDPACK_DESC") + "\n" + Words("DES_ITEMS_013"), "second", violet,
                                 MoneyCareAndBalls, false);
            // Set afterwards because `Info` has no parameter for it. It also makes the poster
            // leave out the space after the "X".
            info.inFull = true;
            return info;
        }
        case Pack::Ultra:
            return Info(all.ultraPack, Words("INFOTEXT_ULTRAPACK"), headStart, "suitcase", blue, MoneyChipsAndBalls,
                        true, &PopupPackOffer::bUltraPackPopup);
        case Pack::Legend:
            return Info(all.legendPack, Words("INFOTEXT_ALLINONEPACK"), headStart, "closed-trunk", violet,
                        MoneyChipsAndBalls, true, &PopupPackOffer::bAllInOnePack);
        case Pack::Elite:
            break;
    }
    // Elite is handled after the switch, so that each path returns a value.
    return Info(all.upgradePack, Words("INFOTEXT_TRAINPLAYERPACK"), headStart, "crown", violet, MoneyCareAndBalls, true,
                &PopupPackOffer::bTrainerPlayerPack);
}

}  // namespace

bool IsOffered(Pack pack) {
    const auto& all = Data::ShopEventNewInfo;
    // The bigger packs come one after another. While Starter or Super is available, neither Ultra
    // nor Legend shows; once both are gone Ultra may, and Legend only when Ultra is gone as well.
    const bool hasSmaller = all.starterPack.isAvailable || all.superPack.isAvailable;
    // A lambda, so that the players are searched only when the question is about Elite.
    const auto hasStar = [] {
        return std::ranges::any_of(Data::PlayerList.list, [](const auto& player) { return player->stat.GRADE == 5; });
    };
    if (pack == Pack::Ultra && hasSmaller) return false;
    if (pack == Pack::Legend && (hasSmaller || all.ultraPack.isAvailable)) return false;
    if (pack == Pack::Elite && !hasStar()) return false;
    // The rules above can only hold a pack back. What is left still needs the record's own word
    // that it is available.
    return InfoOf(pack).record.isAvailable;
}

int LevelOf(Pack pack) { return InfoOf(pack).level; }

void GoToShopFor(Pack pack) {
    if (!IsOffered(pack)) {
        Hub().MoveToShopClosePopUp(MainUIManager::draft);
        return Hub().Get<ShopNew>().ShowChipShop();
    }
    // The shop is opened first, because `ScrollTo` considers only posters that are shown.
    Hub().MoveToShopClosePopUp(MainUIManager::resources);
    Hub().Get<ShopNew>().packManager->ScrollTo(pack);
}

// ---------------------------------------------------------------- Showing one

void PackSheet::Show(const PackInfo& pack, const char* times) {
    bg->SetPicture(pack.bg);
    picture->SetPicture(pack.picture);
    for (const Ref<Image>& one : ball) SetShown(one, pack.picture.empty());
    txtTitle->Set(pack.title);
    txtValueCount->Set(pack.value);
    txtLevel->Set(Format("Lv{0}", pack.level));
    SetShown(panelLevel, pack.level > 0);
    txtAccount->Set(Words("INFOTEXT_ACCOUNT_001") + "  1/1");
    SetShown(panelAccount, pack.once);
    // Places beyond the goods are hidden and otherwise left alone: the pack of balls has two
    // goods, so places from the third on disappear. Goods beyond the last place would be dropped
    // without notice. `imgItem` and `txtItem` must be at least as long as `item`, or as the goods
    // if those are fewer.
    for (size_t i = 0; i < item.size(); i++) {
        SetShown(item[i], i < pack.goods.size());
        if (i >= pack.goods.size()) continue;
        const Data::RewardInfo& good = pack.goods[i];
        imgItem[i]->SetPicture(GameLook::Reward(good.type, good.param));
        // A negative number becomes 0 before the cast, since -1 as an unsigned 64-bit value would
        // show as an enormous count.
        const uint64_t count = uint64_t(std::max(good.num, 0));
        txtItem[i]->Set(times + (pack.inFull ? std::to_string(count) : GameInfo::NumberToUnitString(count, 2)));
    }
}

void PackOffer::Init(Pack which) {
    // Kept for the button and for `ScrollTo`, which both look up the poster's pack later.
    pack = which;
    const PackInfo info = InfoOf(pack);
    Show(info, info.inFull ? "X" : "X ");  // five long numbers have little room
    // Stands before the early return, so that a poster passing from a pack with an end to one
    // without is rid of the old countdown, too.
    countdown.Renew();
    const bool ends = info.end.Remaining() > 0;
    SetShown(panelTimer, ends);
    if (!ends) return;
    // When the time is up the whole list is collected again, not just this poster, because the end
    // of one offer can let another in.
    const auto goOn = [self = Ref(this)] {
        if (self) self->object().GetAbove<PackManager>()->CollectOffers();
    };
    kuUtil::Timer(txtTimer, info.end, "{0}", goOn, countdown, 3);
}

void PackOffer::OnBuyRelease() {
    // Only a press on the poster clears the flag; `PopupPackOffer::Open` leaves it alone when
    // called from elsewhere.
    if (Stored<bool>* opens = InfoOf(pack).opens) *opens = false;
    Hub().Get<PopupPackOffer>().Open(pack);
}

// Does not ask `IsOffered`, so that choice is the caller's. Numbers have "X " before them here
// even for the pack whose poster uses the shorter "X".
void PopupPackOffer::Open(Pack pack) {
    const PackInfo info = InfoOf(pack);
    Show(info, "X ");
    txtDesc->Set(info.text);
    OpenPopup();
}

// ---------------------------------------------------------------- In the shop

void PackManager::CollectOffers() {
    std::vector<Pack> offered;
    // Walks the enum by number, so its values must stay without gaps and Elite must stay last: a
    // pack added behind it would never get a poster.
    for (int pack = 0; pack <= int(Pack::Elite); pack++)
        if (IsOffered(Pack(pack))) offered.push_back(Pack(pack));
    SetShown(this, !offered.empty());
    ShowRows(packItems, offered, [](PackOffer& poster, Pack pack) { poster.Init(pack); });
}

void PackManager::ScrollTo(Pack pack) {
    // In seconds: the wait before scrolling, which gives posters shown just now time to take their
    // places, and the length of the scroll itself.
    constexpr float arranged = 0.1f, way = 0.3f;
    AfterReal(arranged, [self = Ref(this), pack] {
        if (!self) return;
        for (const Ref<PackOffer>& poster : self->packItems)
            if (poster->IsShown() && poster->pack == pack)
                self->object().GetAbove<Scroll>()->ScrollTo(*poster->Get<Element>(), way);
    });
}
