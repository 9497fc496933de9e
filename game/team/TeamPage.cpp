#include "game/team/TeamPage.h"

#include "engine/core/Touches.h"
#include "game/api/Account.h"
#include "game/api/Player.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/core/ScreenParts.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/people/PlayerFace.h"
#include "game/records/Account.h"
#include "game/records/Missions.h"
#include "game/records/Tactics.h"
#include "game/shop/Packs.h"
#include "game/team/ClubInfo.h"
#include "game/team/PageSetPlay.h"
#include "game/team/PageTeamOption.h"
#include "game/team/PopupPlayer.h"
#include "game/team/PopupTactics.h"

namespace Data = VX::Data;
using MatchTexts::Team;

namespace {

// These packs haven't been offered today.
Daily<bool> bPopupTrainPack{"bPopupTrainPack", true}, bHealPackPopup{"bHealPackPopup", true};

std::string Caption(const char* key) { return kuJsonTable::getLocalData("Common_Lang", key); }
std::string InShort(uint64_t dollars) { return GameInfo::NumberToUnitString(dollars, 2); }
/// Writes "3K › 371". In Arabic, the K would turn the order round if no mark of direction followed.
std::string FromTo(uint64_t before, uint64_t after) {
    return InShort(before) + (Screens::RightToLeft() ? "\u200F" : "") + " › " + InShort(after);
}

void Report(const char* event) { VX::Http::Account::EventLog(event, VX::Http::Account::bSendUser); }

/// The price of the cheapest next level among the five. A rank-up that is due costs nothing. None when all are at the
/// top.
std::optional<uint64_t> LeastPrice(const Five& five) {
    std::optional<uint64_t> least;
    for (const auto& player : five) {
        if (!player || player->IsMaxLv()) continue;
        const uint64_t price = player->IsNeedRankUp() ? 0 : uint64_t(player->Cost());
        least = std::min(least.value_or(price), price);
    }
    return least;
}

/// To be called by every button that opens another screen.
void Visit(const char* event) {
    TeamPage::PopupDestory();
    Report(event);
}

}  // namespace

// ---------------------------------------------------------------- Showing

void TeamPage::Created() {
    better->answered = [this](const auto& player) {
        hasAnswered = true;
        SetShown(putIn, bool(player));
        if (player) txtPutIn->Set(Rated(*player));
        Welcome(player);
    };
}

void TeamPage::Shown() {
    Hub().bTopMenuClick = false;
    bMainTeam = true;
    hasAnswered = false;
    TeamPageUpdate();
    ShowRing();
    AfterReal(0.3f, [self = Ref(this)] {
        if (self) self->CheckCondition();
    });
    AfterReal(0.35f, [self = Ref(this)] {
        if (self) self->OfferPacks();
    });
}

void TeamPage::TeamPageUpdate() {
    UpdateTeam();
    scrollView->SetPosition(1);
    UpdateAlarm();
}

void TeamPage::UpdateTeam() {
    if (!IsShown()) return;
    tacticsOffense->SetPicture(GameLook::OffenseTactics(TacticsOffense::tacticsOffenseId));
    tacticsDefense->SetPicture(GameLook::DefenseTactics(TacticsDefense::tacticsDefenseId));
    for (const Ref<Object>& way : {btnOption, btnSetPlay}) Known::Show(way, Known::Missions);
    imgEmblem->SetPicture(GameLook::Emblem(Data::Account.emblem));
    btnMainTeam->SetActive(bMainTeam);
    btnSubTeam->SetActive(!bMainTeam);

    const Fives fives = Fives::Present();
    Show(fives.Of(bMainTeam), players, *txtOverall);
    const double overall = MeanRating(fives.Of(bMainTeam));
    overallGauge->SetPart(float(overall - std::floor(overall)));
    panelTeamSquadInfo->UpdateInfo(fives.Of(bMainTeam), fives.Of(!bMainTeam));
    for (size_t slot = 0; slot < players.size(); slot++) {
        const auto& player = players[slot]->player;
        const bool grows = player && !player->IsMaxLv();
        SetShown(players[slot]->upgradeArrow, grows && Data::Account.money >= uint64_t(player->Cost()));
        rankGauge[slot]->SetPart(grows ? LevelsOf(*player).Part() : 1);
    }
    constexpr size_t attacked[] = {0, 3, 4};  // in the order of the file
    for (size_t i = 0; i < txtDefence.size(); i++) {
        const auto& player = players[attacked[i]]->player;
        Object& shield = *txtDefence[i]->object().Parent()->Parent();
        shield.SetActive(player && Known::Has(Known::Missions));  // like the order of play
        if (player) txtDefence[i]->Set(std::to_string(player->stat.Stat(PlayerStat::Stat_Defense)));
    }
    ShowUpgradeAll();
    SetShown(answered, !better->Ask() && hasAnswered);

    auto all = Data::PlayerList.list;
    std::ranges::stable_sort(all, std::greater(), [](const auto& player) { return player->stat.Overall(); });
    if (subPlayers.size() < all.size()) subPlayers.front()->object().Copy();
    for (size_t i = 0; i < subPlayers.size(); i++) {
        subPlayers[i]->object().SetActive(i < all.size());
        if (i < all.size()) subPlayers[i]->Init(all[i], Data::Account.emblem, true);
    }
    txtPlayerCount->Set(OutOf(int(all.size()), Data::PlayerList.maxPlayer));
}

void TeamPage::Welcome(const std::shared_ptr<Data::Player>& player) {
    Tab().UpdateStar();  // the user may have gone to the play tab already
    if (player) bMainTeam = player->IsMainTeam();
    UpdateTeam();
    if (player && IsShown()) Jump(player);
}

/// The button can be pressed when the dollars are enough for at least one level, and tells its price. It only stands
/// out when they are enough for somebody's next rank. It doesn't come before the first evening is over, when the tour
/// leads elsewhere.
void TeamPage::ShowUpgradeAll() {
    const bool comes = !Tour::IsFirstEvening();
    SetShown(btnUpgradeAll, comes);
    const Five five = Fives::Present().Of(bMainTeam);
    const auto price = LeastPrice(five);
    forecastFor = Data::Account.money;
    btnUpgradeAll->SetInteractable(true);  // first, or the button would get back its old look later
    const Gains forecast = Forecast(PlanFor(five));
    btnUpgradeAll->Get<Element>()->SetLook(forecast.ranks > 0 ? "primary-small" : "secondary-small");
    btnUpgradeAll->SetInteractable(price && *price <= forecastFor);
    SetShown(upgradeAllBrings, comes && btnUpgradeAll->Interactable());
    const double better = forecast.rating.second - forecast.rating.first;
    txtUpgradeAllGain->Set(better > 0           ? Format("{0} +{1:0.0}", Caption("OVERALL"), better)
                           : forecast.ranks > 0 ? Team("INFOTEXT_RANK_01") + " " + Signed(forecast.ranks)
                                                : Caption("LEVEL") + " " + Signed(forecast.levels));
    txtUpgradeAllCost->Set(InShort(forecast.dollars));
}

/// When the list is shown for the first time, it grows by a card each frame, since new faces take a while to load.
void TeamPage::Frame() {
    if (!Find<MainUIManager>()) return;
    if (subPlayers.size() < Data::PlayerList.list.size()) return UpdateTeam();
    if (Data::Account.money != forecastFor) ShowUpgradeAll();
}

void TeamPage::UpdateAlarm() {
    const int free = Known::News(Known::Rest, Data::SetPlay.GetMissingCount());
    MainUIManager::ShowDot(alarmSetPlay, free);
    MainUIManager::ShowDot(Hub().alarmTeam, free);
}

// ---------------------------------------------------------------- Being led

/// The ring round the club's crest: on two visits, from the tenth mission of the guide on.
void TeamPage::ShowRing() {
    static Stored<bool> GuideFirst{"bGuideFirst", true}, bGuideSecond{"bGuideSecond"};
    constexpr int mission = 10;
    const bool first = GuideFirst && Data::GuideMission.info.id >= mission;
    TopMainTeamFoucsfxRing->SetActive(first || bGuideSecond);
    if (first) GuideFirst = false;
    if (first != bGuideSecond) bGuideSecond = first;
}

void TeamPage::PopupDestory() {
    const auto* hub = Find<MainUIManager>();
    if (const auto* page = hub ? hub->IfMade<TeamPage>() : nullptr) page->TopMainTeamFoucsfxRing->SetActive(false);
}

void TeamPage::CheckCondition() {
    if (IsWatched(object()) && IsAnybodyIll()) Tour::Tell(Tour::StarterUnfit);
}

bool TeamPage::IsAnybodyIll() const {
    return std::ranges::any_of(players, [](const auto& card) { return card->player && card->player->NeedsCare(); });
}

/// Offers the training pack, and on a later visit the pack that heals players if somebody needs it; each once a league
/// day, and never during the tour.
void TeamPage::OfferPacks() {
    if (!IsWatched(object()) || Tour::IsOn()) return;
    const auto offer = [](Pack pack, Stored<bool>& once) {
        if (!IsOffered(pack)) return;
        once = false;
        Hub().Get<PopupPackOffer>().Open(pack);
    };
    if (bPopupTrainPack) {
        if (UserInfo::PlayCount >= 3) offer(Pack::Training, bPopupTrainPack);
    } else if (bHealPackPopup && IsAnybodyIll()) {
        offer(Pack::Cure, bHealPackPopup);
    }
}

PlayerCard& TeamPage::SelectMainTeamCondition() const {
    return **std::ranges::max_element(players, {}, [](const Ref<PlayerCard>& card) {
        const auto& player = card->player;
        return player ? std::pair(player->NeedsCare(), player->stat.Overall()) : std::pair(false, 0);
    });
}

// ---------------------------------------------------------------- Buttons

void TeamPage::OnSwitchTeam() {
    bMainTeam = !bMainTeam;
    UpdateTeam();
    Report(bMainTeam ? "STATERPLAYER_BTN" : "SUBSTITUTION_BTN");
}

void TeamPage::OnOffenseStrategy() {
    Visit("TACTIC_PAGE_VIEW");
    Hub().Get<PopupTactics>().Open(PopupTactics::offense);
    TacticsOffense::ClearNew();
}

void TeamPage::OnDefenseStrategy() {
    Visit("TACTIC_PAGE_VIEW");
    Hub().Get<PopupTactics>().Open(PopupTactics::defense);
    TacticsDefense::ClearNew();
}

void TeamPage::OnClickCard(const Ref<PlayerCard>& card) {
    if (card->player) Hub().Get<PopupPlayer>().Open(card->player);
}

void TeamPage::OnEditOption() {
    Visit("OPTION_PAGE_VIEW");
    Hub().Get<PageTeamOption>().Init();
}

void TeamPage::OnTacticsLab() {
    Visit("SETPLAY_PAGE_VIEW");
    Hub().Get<PageSetPlay>().Open();
    Data::SetPlay.ClearNew();
}

void TeamPage::OnClickEmblem() { Hub().Get<PopupTeamInfo>().Open(); }

// ---------------------------------------------------------------- All five at once

void TeamPage::OnUpgradeAll() {
    const Plan asked = PlanFor(Fives::Present().Of(bMainTeam));
    const Gains forecast = Forecast(asked);
    const uint64_t money = Data::Account.money;
    const std::string left = "\n" + MatchTexts::Main("REWARDTYPE_1") + " " + FromTo(money, money - forecast.dollars);
    const std::string question = (bMainTeam ? "" : Team("TEAM_BENCH") + "\n") +
                                 Format(Team("DES_TEAM_0008"), InShort(forecast.dollars)) + left + forecast.Text();
    Hub().OpenPopupMessageYesNo(question, [self = Ref(this), asked] {
        if (!self) return;
        self->plan = asked;
        self->levelUpTargets.clear();
        self->gains = {};
        self->risen.clear();
        self->gains.rating.first = MeanRating(asked.five);
        self->gains.income.first = Income(asked.five);
        constexpr int turns = 8;
        self->levelsAtOnce = 1 + Forecast(asked).levels / turns;
        self->hurries = false;
        self->hurrying.Stop();
        self->hurrying = self->HurryWhenTouched();
        self->UpgradeAllPlayers();
    });
}

/// Ratings only rise with a rank. So the dollars go to those whose next rank costs least, and what is too little for
/// another rank isn't spent. When they don't suffice for any rank, all five get levels.
TeamPage::Plan TeamPage::PlanFor(const Five& five) {
    std::vector<std::pair<uint64_t, size_t>> prices;
    for (size_t slot = 0; slot < five.size(); slot++)
        if (five[slot]) prices.emplace_back(five[slot]->PriceOfNextRank(), slot);
    std::ranges::sort(prices);
    Plan plan;
    plan.five = five;
    for (const auto& [dollars, slot] : prices) {
        if (dollars > Data::Account.money - plan.dollars) break;
        plan.growing[slot] = five[slot];
        plan.dollars += dollars;
        plan.toRank = true;
    }
    return plan.toRank ? plan : Plan{five, five, Data::Account.money};
}

TeamPage::Gains TeamPage::Forecast(Plan plan) {
    std::array<Data::Player, 5> trial;
    for (size_t slot = 0; slot < trial.size(); slot++)
        if (plan.five[slot]) trial[slot].CopyLevel(*plan.five[slot]);
    Gains gains;
    gains.income.first = Income(plan.five);
    gains.rating.first = gains.rating.second = MeanRating(plan.five);
    uint64_t money = plan.dollars;
    for (bool grows = true; grows;) {
        grows = false;
        for (size_t slot = 0; slot < trial.size(); slot++) {
            if (!plan.growing[slot]) continue;
            Data::Player& player = trial[slot];
            const uint64_t cost = uint64_t(player.Cost());
            if (player.IsMaxLv() || cost == 0) continue;
            if (player.IsNeedRankUp()) {
                player.UpdateLevelUp(player.exp - player.ExpMax(), player.levelHidden, player.rankLv + 1);
                gains.ranks++;
                const Data::Player& man = *plan.five[slot];
                gains.rating.second += (man.OverallAtNextRank() - man.stat.Overall()) / 5.;
                if (plan.toRank) plan.growing[slot] = nullptr;
            } else if (money >= cost && player.LevelUp()) {
                money -= cost;
                gains.levels++;
            } else {
                continue;
            }
            grows = true;
        }
    }
    for (const Data::Player& player : trial) gains.income.second += uint64_t(player.Income());
    gains.dollars = plan.dollars - money;
    return gains;
}

std::string TeamPage::Gains::Text() const {
    std::string text;
    const auto add = [&](const std::string& name, const std::string& figure) {
        text += Format("\n{0} <color=gain>{1}</color>", name, figure);
    };
    if (levels > 0 && ranks == 0) add(Caption("LEVEL"), Signed(levels));  // with a new rank, levels aren't worth a line
    if (ranks > 0) add(Team("INFOTEXT_RANK_01"), Signed(ranks));
    if (rating.second > rating.first) add(Caption("OVERALL"), Format("{0:0.0} › {1:0.0}", rating.first, rating.second));
    if (income.second > income.first) add(Team("TEAM_INCOME"), FromTo(income.first, income.second));
    if (levels > 0 && ranks == 0) text += "\n" + Team("DES_TEAM_0010");
    return text;
}

void TeamPage::UpgradeAllPlayers() {
    if (levelUpTargets.empty())
        for (const auto& player : plan.growing)
            if (player && !player->IsMaxLv() && player->Cost() > 0) levelUpTargets.push_back(player);
    while (!levelUpTargets.empty()) {
        const auto player = levelUpTargets.front();
        levelUpTargets.erase(levelUpTargets.begin());
        if (BuyLevels(player)) return;  // the reply goes on with the next player
    }
    UpgradeAllDone();
}

/// Buys a player's next levels, or the rank that is due. Returns false when the dollars are too few.
bool TeamPage::BuyLevels(const std::shared_ptr<Data::Player>& player) {
    if (player->IsNeedRankUp()) {
        const auto answered = [=, this, before = player->stat.Overall()](int errorCode) {
            if (errorCode <= 0) OnRankedUp(player, before);
            OnUpgraded(player, errorCode);
        };
        VX::Http::Player::RankUp(player->itemId, Bind(this, answered));
        return true;
    }
    const uint64_t left = std::min(plan.dollars - gains.dollars, Data::Account.money);
    Data::Player trial;
    trial.CopyLevel(*player);
    int levels = 0;
    uint64_t dollars = 0;
    for (int cost = player->Cost(); cost > 0 && dollars + uint64_t(cost) <= left; cost = trial.Cost()) {
        dollars += uint64_t(cost);
        if (++levels == levelsAtOnce || !trial.LevelUp() || trial.IsNeedRankUp()) break;
    }
    if (levels == 0 || !Data::Account.UseMoney(dollars)) return false;
    gains.dollars += dollars;
    Hub().UpdateCoin();
    const auto answered = [=, this, rest = Data::Account.money](int errorCode) {
        if (errorCode > 0)
            Data::Account.GiveBack(dollars, rest), gains.dollars -= dollars;
        else
            gains.levels += levels;
        Hub().UpdateCoin();
        OnUpgraded(player, errorCode);
    };
    VX::Http::Player::LevelUpCount(player->itemId, levels, Bind(this, answered));
    return true;
}

void TeamPage::UpgradeAllDone() {
    hurrying.Stop();
    gains.rating.second = MeanRating(plan.five);
    gains.income.second = Income(plan.five);
    const std::string text = Team("DES_TEAM_0009") + gains.Text();
    risen.empty() ? Hub().OpenPopupMessage(text, {}, true) : Hub().Get<PopupRanks>().Show(risen, text);
}

/// The player's card jumps, and so does the rating of the five.
void TeamPage::OnRankedUp(const std::shared_ptr<Data::Player>& player, int ratingBefore) {
    gains.ranks++;
    const auto his = std::ranges::find(risen, player, [](const auto& one) { return one.first; });
    const int rise = player->stat.Overall() - ratingBefore;
    his == risen.end() ? void(risen.emplace_back(player, rise)) : void(his->second += rise);
    if (plan.toRank)
        for (auto& man : plan.growing)
            if (man == player) man = nullptr;
    Jump(player);
}

void TeamPage::Jump(const std::shared_ptr<Data::Player>& player) {
    GameSound::Play("Pmg_e_unlockstage");
    for (const Ref<PlayerCard>& card : players)
        if (card->player == player) kuUtil::DOBigToSmallFixed(&card->object(), 1.3f, 1, 0.5f);
    kuUtil::DOBigToSmallFixed(&txtOverall->object(), 1.25f, 1, 0.5f);
}

FreeRoutine TeamPage::HurryWhenTouched() {
    const Ref<TeamPage> self = this;
    co_await RealSeconds(0.3f);  // a second tap on "Yes" doesn't count
    while (std::ranges::none_of(Touches::Now(), [](const Touch& touch) { return touch.phase == Touch::Began; }))
        co_await NextFrame();
    if (self) hurries = true;
}

/// Goes on with the next player, and after the last one with the first again, without those whom the server has
/// refused. It ends when the server refuses the last one of a round. The user has been told why by then, except during
/// a match, when refusals aren't shown: there he gets the summary.
void TeamPage::OnUpgraded(const std::shared_ptr<Data::Player>& player, int errorCode) {
    if (errorCode > 0) std::ranges::replace(plan.growing, player, nullptr);
    UpdateTeam();
    if (errorCode <= 0 || !levelUpTargets.empty()) {
        if (hurries) return UpgradeAllPlayers();
        Hub().ShowBlockTouch();
        AfterReal(0.08f, [self = Ref(this)] {
            if (!self) return;
            Hub().HideLoading();
            self->UpgradeAllPlayers();
        });
    } else if (GameInfo::IsPlaying()) {
        UpgradeAllDone();
    } else {
        hurrying.Stop();
    }
}
