/*
 * Shows one building and carries out what the user can do with it: build, upgrade, train, play or
 * earn coins by an advert. Open picks the building and its slot, and Init derives the panels,
 * buttons and prices from `info` and the upgrade row of its level. Building and upgrading wait for
 * the server's answer before the effects are counted anew and the slot is redrawn. If an upgrade
 * calls for a look at the town, the popup hides and comes back later.
 */
#include "game/team/PopupBuilt.h"

#include "game/api/Account.h"
#include "game/api/Built.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/minigames/PageMiniGameMain.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"
#include "game/records/Minigame.h"
#include "game/shop/PassOffers.h"
#include "game/team/PageTraining.h"
#include "game/team/PlanRow.h"
#include "game/team/Town.h"

namespace Data = VX::Data;
using Data::BuildingType;

namespace {

constexpr int cardGame = 23;  // the building with the card flip; the other one has the number hop

std::string Words(const std::string& key) { return kuJsonTable::getLocalData("Built_Lang", key); }

// A negative number would turn into a huge one in the unsigned cast, so it counts as 0.
std::string Short(int64_t number) { return GameInfo::NumberToUnitString(uint64_t(std::max<int64_t>(number, 0)), 2); }

/// Adds up what the buildings bring; needed whenever one of them has changed.
void CountEffects() {
    Data::Built.CalculateDollar();
    Data::Built.CalculateStaminaBuff();
}

}  // namespace

void PopupBuilt::Open(int id, BuiltSlot* of) {
    info = Data::Built.GetBuildingInfo(id);
    if (!info) return;
    slot = of;
    Built::Get().selectedSlot = of;
    // Fills the popup before it opens, so that it doesn't appear with the previous building's
    // contents.
    Init();
    OpenPopup();
}

void PopupBuilt::OnClose() {
    Built::Get().Return();
    ClosePopup();
}

// ---------------------------------------------------------------- What it shows

void PopupBuilt::Init() {
    // Looked up again on each call, since an upgrade changes the level. There may be no such row,
    // hence the fallbacks below: shape 1, cost 0.
    upgrade = Data::Built.GetUpgradeInfo(info->level);
    // An owned building at level 4 of 5 still grows; at 5 it doesn't, and its level is written as
    // the maximum.
    const bool owned = info->owned, grows = owned && info->level < info->lv_max,
               open = Data::Account.level >= info->unlock_lv;
    const bool trains = info->type == BuildingType::Training, games = info->type == BuildingType::Minigame;
    const std::string level = !owned || info->level < info->lv_max
                                  ? Format("LV.{0}", info->level)
                                  : kuJsonTable::getLocalData("Common_Lang", "MAX_LEVEL");
    txtName->Set(level + "  " + info->Name());
    imgThum->SetPicture(GameLook::Building(info->building, upgrade ? upgrade->shape : 1));
    ShowStore();
    // Has to run before ShowCoins, which replaces the "0" written here for a game building and may
    // hide its panel again.
    ShowEffect();

    // A building not yet owned shows either this button or the locked panel, depending on the
    // club's level; an owned one shows neither.
    SetShown(btnConstruct, !owned && open);
    SetShown(groupPrice, info->build_price > 0);
    SetShown(priceFree, info->build_price == 0);
    txtConstructPrice->Set(std::to_string(info->build_price));
    SetShown(panelLocked, !owned && !open);
    txtUnlockDesc->Set(MatchTexts::Main("UNLOCKLV_DESC", info->unlock_lv));
    SetShown(btnTraining, owned && trains);
    SetShown(panelNextLevel, grows && !games);
    SetShown(btnUpgrade, grows && trains);
    SetShown(btnUpgradeLoneType, grows && !trains && !games);
    // Both prices are written, though at most one of the two upgrade buttons is visible.
    for (const Ref<Text>& price : {txtUpgradePrice, txtUpgradeLognTypePrice})
        price->Set(Short(upgrade ? upgrade->upgrade_cost : 0));
    SetShown(btnBattlePassAd, games && BoxBattlepassAds::IsWanted());
    // Off for now; only ShowCoins switches these two on. Otherwise a building without games could
    // keep them from the one shown before.
    SetShown(btnWatchAd, false);
    SetShown(btnPlayGame, false);
    if (games) ShowCoins();
}

void PopupBuilt::ShowStore() {
    const bool makes = upgrade && info->type != BuildingType::Minigame;
    SetShown(ProduceBasketBox, makes);
    SetShown(MaximumStorageBox, makes);
    if (!makes) return;
    txtBallGen->Set(kuJsonTable::getLocalFormatData("Built_Lang", "INFOTEXT_TRAIN_004", upgrade->coin_gen));
    txtBallGenMax->Set(std::to_string(info->owned ? info->MaxBalls() : upgrade->coin_store));
    txtBallGenPlusMax->Set(Format("(+{0})", info->GetMaxGenPlus()));
    SetShown(txtBallGenPlusMax, info->owned);

    // A copy with the next level's row lets MaxBalls work out the future store without touching
    // the real building. If it holds 120 now and 150 then, the gain is 30.
    Data::BuildingInfo next = *info;
    next.upgrade = Data::Built.GetUpgradeInfo(info->level + 1);
    txtNextLevel->Set(
        Format("LV.{0}  <color=gain>{1}</color>", info->level + 1, Signed(next.MaxBalls() - info->MaxBalls())));
}

void PopupBuilt::ShowEffect() {
    const std::string about = Words(Format("BUILDING_DES_{0:D3}", info->building));
    // The strings of all four rows are made, whatever the type, so each use of `upgrade` needs its
    // own fallback.
    const struct {
        int type;
        const Ref<Object>& panel;
        const Ref<Text>&desc, &figure;
        std::string words, gain;
    } kinds[] = {
        {BuildingType::Stamina, panelBottom_Stamina, txtDesc_Stamina, txtStamina_Stamina, about,
         Format("+{0}", upgrade ? upgrade->stamina : 0)},
        {BuildingType::Training, panelBottom_Training, txtDesc_Training, txtTraining_Training,
         Words("BUILDING_DES_002"), kuJsonTable::getLocalData("Team_Lang", Format("STAT_{0:D3}", info->training))},
        {BuildingType::Income, panelBottom_Normal, txtDesc_Normal, txtDesc_NoramlDollar, about,
         Short(upgrade ? upgrade->dollar : 0)},
        {BuildingType::Minigame, panelBottom_Game, txtDesc_Game, txtCoin_Game, about, "0"},
    };
    for (const auto& kind : kinds) {
        // Shows the panel of this type and hides those of the others in the same pass.
        SetShown(kind.panel, kind.type == info->type);
        kind.desc->Set(kind.words);
        kind.figure->Set(kind.gain);
    }
}

void PopupBuilt::ShowCoins() {
    // This method runs again after each countdown and each advert. Renewing first keeps an older
    // countdown from writing to the same text as the new one.
    ct.Renew();
    const auto* purse = Data::Minigame.GetCoinInfo(*info);
    if (!purse) return SetShown(panelBottom_Game, false);
    const int coins = purse->Coin();
    const bool spent = coins < Data::Minigame.maxCoin;              // with all coins there, the number isn't needed
    const bool known = purse->timeRegen.state == LocalTime::Known;  // else there is no next coin to wait for
    // With a maximum of 5, 3 coins start a countdown and 5 don't. An advert is offered only at 0
    // coins, and only if its own time allows it.
    const bool growing = known && spent && Data::Minigame.interval > 0, advert = coins == 0 && purse->CheckAdTime();
    txtCoin_Game->Set(std::to_string(coins));
    txtCoin_Game->object().Parent()->SetActive(spent);
    SetShown(txtTimer_Game, growing);
    // When the countdown ends, the coins are read again, which also starts the next countdown if
    // one is due. The popup may be gone by then.
    const auto again = [self = Ref(this)] {
        if (self) self->ShowCoins();
    };
    if (growing) kuUtil::Timer(txtTimer_Game, purse->GetNextRegenTime(), "{0}", again, ct, 3);
    // An owned building shows exactly one of these two buttons.
    SetShown(btnWatchAd, info->owned && advert);
    SetShown(btnPlayGame, info->owned && !advert);
    // The button can be visible and still not respond: at 0 coins while no advert is due, or
    // during a match.
    btnPlayGame->SetInteractable(coins > 0 && !Tab().IsMatchOn());
}

// ---------------------------------------------------------------- Building

void PopupBuilt::Construct(bool bFocusNext) {
    if (!MainUIManager::CheckPrice(info->price_type, uint64_t(info->build_price))) return;
    // Copies of `info` and `slot` go along, because the popup may show another building by the
    // time the answer comes.
    const auto rise = [=, this, info = info, slot = slot](int errorCode) {
        if (errorCode > 0) return;
        ClosePopup();
        Hub().SetActiveBlackBg(false, true);  // so that the user sees how the building rises
        // The record has to be up to date before the effects are counted and the slot is drawn.
        // Production counts from this moment.
        info->owned = true;
        info->last_gen_time = LocalTime::Now();
        CountEffects();
        slot->InitBuilding(true);
        Built::Get().LeanIn();
        Built::Get().ReturnLater(bFocusNext);
        Hub().UpdateGem();
        VX::Http::Account::EventLog(Format("BUILDING_{0:D2}_SET", info->building));
    };
    VX::Http::Built::Build(info->building, Bind(this, rise));
}

void PopupBuilt::OnUpgrade() {
    if (info->level >= info->lv_max) return Hub().ShowErrorPopup(ErrorCode::AtTop);
    // The test for a missing row comes first, as the price is read from it. If CheckPrice refuses,
    // nothing is sent.
    if (!upgrade || !MainUIManager::CheckPrice(upgrade->cost_type, uint64_t(upgrade->upgrade_cost))) return;
    VX::Http::Built::LevelUp(info->building, Bind(this, [this](int errorCode) {
                                 if (errorCode <= 0) OnUpgraded();
                             }));
}

void PopupBuilt::OnUpgraded() {
    CountEffects();
    Hub().UpdateCoin();
    Init();
    // Needs the popup still in view, since CelebrateLevel does nothing for a hidden element; so it
    // comes before GiveWay.
    CelebrateLevel(*imgThum);
    if (slot->InitBuilding(true)) GiveWay();
}

void PopupBuilt::GiveWay() {
    // Only hides the object. The popup stays in the list of open ones, which ComeBack relies on.
    object().SetActive(false);
    Hub().SetActiveBlackBg(false, true);
    Built::Get().LeanIn();
    AfterReal(1.5f, [self = Ref(this)] {
        if (self) self->ComeBack();
    });
}

/// The user may have closed the popup with the back key, or gone to another tab.
void PopupBuilt::ComeBack() {
    // Does nothing if the popup is closing, has left the list or is already visible again.
    if (closing || !std::ranges::count(openedPopupList, this) || object().OwnActive()) return;
    // With the town out of sight, the popup closes for good instead of appearing over another tab.
    if (!Built::Get().object().Active()) return ClosePopup();
    Hub().SetActiveBlackBg(true, true);
    object().SetActive(true);
    ComeForward();
}

// ---------------------------------------------------------------- What it is good for

void PopupBuilt::OnTraining() {
    // Unlike OnClose, this doesn't call the town's Return.
    ClosePopup();
    Hub().Open<PageTraining>();
    VX::Http::Account::EventLog(Format("BUILDING_{0:D2}_TRAIN", info->building), VX::Http::Account::bSendUser);
}

void PopupBuilt::OnPlayGame() {
    // OnClose lets the town return to its usual state before the tab changes.
    OnClose();
    Hub().bottomButtonPlay->Set(true);
    Tab().MovePage(PlayPageFlow::MiniGamePage);
    using Game = Data::MinigameRenewalGameType;
    const int game = info->building == cardGame ? Game::Card : Game::Number;
    // The page is asked for only after MovePage has switched to it, and is then told which game to
    // offer.
    Tab().Place<PageMiniGameMain>()->Send("OfferGame", game);
}

void PopupBuilt::OnWatchAdCoin() {
    // The request and the log share these numbers: building 23 gives 2 and logs MINIGAME_2_ADS.
    const int game = info->building == cardGame ? 2 : 1;
    Hub().WatchAd([self = Ref(this), game] {
        // The advert can outlast the popup, and then no coin is asked for.
        if (!self) return;
        const auto paid = [self, game](int errorCode) {
            if (errorCode > 0) return;
            self->ShowCoins();
            VX::Http::Account::EventLog(Format("MINIGAME_{0}_ADS", game), VX::Http::Account::bSendUser);
        };
        VX::Http::Built::WatchAdCoin(game, Bind(self.Get(), paid));
    });
}
