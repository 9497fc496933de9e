/*
 * Shows the user's own club in the lobby: a button with crest and name, and the popup behind it.
 * Crest, name, level, badges and players are drawn at once from the records in memory, while the
 * club's figures wait for a reply from the server. ChangeTeamLogo calls Init, UpdateChangeButton
 * and Update again after a change, so these must be able to run repeatedly and read the records
 * afresh each time.
 */
#include "game/team/ClubInfo.h"

#include "game/api/Account.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/Missions.h"
#include "game/records/Ranking.h"
#include "game/shop/PopupAchieve.h"
#include "game/team/ChangeTeamLogo.h"
#include "game/team/TeamPage.h"

namespace Data = VX::Data;

// ---------------------------------------------------------------- The first page

void PanelTeamInfo::Shown() {
    // Init comes first so that the page is filled while the request runs. A failed request calls
    // TeamLegendPanel(false) again, which leaves the dashes.
    Init();
    TeamLegendPanel(false);
    VX::Http::Account::GetUserInfo(Data::Account.nick,
                                   Bind(this, [this](int errorCode) { TeamLegendPanel(errorCode <= 0); }));
}

void PanelTeamInfo::Init() {
    TeamColorBox->SetColour(GameLook::ClubShade(Data::Account.emblem));
    emblem->SetPicture(GameLook::Emblem(Data::Account.emblem));
    txtNick->Set(kuJsonTable::AsName(Data::Account.nick));
    txtLevel->Set(Format("Lv {0}", Data::Account.level));
    const auto show = [](const std::vector<Ref<PlayerThum>>& cards, const std::vector<int>& ids) {
        for (size_t slot = 0; slot < cards.size(); slot++) {
            // A slot beyond the end of the list, or an id for which PlayerList gives nothing,
            // hides its card instead of showing an old player.
            const auto player = slot < ids.size() ? Data::PlayerList.Get(ids[slot]) : nullptr;
            cards[slot]->object().SetActive(bool(player));
            if (player) cards[slot]->RenewalInit(*player, Data::Account.emblem);
        }
    };
    show(players, Data::Deck.main);
    show(subPlayers, Data::Deck.sub);
}

void PanelTeamInfo::TeamLegendPanel(bool known) {
    const auto& club = Data::RankingUserInfo;
    // The figures are built even when they aren't known, and only the dash replaces them below.
    // The last one is the share of wins: 7 of 12 gives 58.3%. The divisor is at least 1, so a club
    // without matches gets 0% rather than a division by zero.
    const std::pair<const char*, std::string> figures[] = {
        {"INFOTEXT_TEAMINFO_03", Format("${0:n0}", club.value)},
        {"INFOTEXT_TEAMINFO_04", kuUtil::DateToFormat(club.createdTime)},
        {"INFOTEXT_TEAMINFO_05", kuJsonTable::getLocalFormatData("Main_Lang", "INFOTEXT_LEAGUE_0001", club.league)},
        {"INFOTEXT_TEAMINFO_07", std::to_string(club.win)},
        {"INFOTEXT_TEAMINFO_08", std::to_string(club.lose)},
        {"INFOTEXT_TEAMINFO_09", Format("{0:0.#}%", 100. * club.win / std::max(club.playCount, 1))}};
    for (size_t i = 0; i < std::min(std::size(figures), teamStats.size()); i++) {
        teamStatNames[i]->Set(kuJsonTable::getLocalData("Team_Lang", figures[i].first));
        teamStats[i]->Set(known ? figures[i].second : "–");
    }
}

// ---------------------------------------------------------------- The popup

void PopupTeamInfo::Open() {
    OpenPopup();
    const auto* tab = Hub().IfMade<TeamPage>();
    // Without a team page the flag is true, the same as when that page has its main team selected.
    txtOverallAverage->Set(std::to_string(Overall(Fives::Present().Of(!tab || tab->bMainTeam))));
    Data::Count(deeds::teamInfoOpened);
}

void PopupTeamInfo::Shown() {
    UpdateChangeButton();
    TeamPage::PopupDestory();
    auto& badges = Data::Account.badge;
    // Sorts Account's own list, not a copy, with the highest id first. If there are more badges
    // than slots, the lowest ids are left out.
    std::ranges::sort(badges, std::greater());
    for (size_t i = 0; i < badgeSlot.size(); i++) {
        // Empty slots count as id 0, so their parent object is hidden and the picture and name are
        // skipped.
        const int id = i < badges.size() ? badges[i] : 0;
        badgeSlot[i]->object().Parent()->SetActive(id > 0);
        if (id < 1) continue;
        badgeSlot[i]->SetPicture(GameLook::Badge(id));
        txtbadgeName[i]->Set(kuJsonTable::getLocalData("Mission_Lang", Format("BADGE_ACHIEVE_NAME_{0:D3}", id)));
    }
    SetTabButton(0);
}

void PopupTeamInfo::UpdateChangeButton() {
    // This only ever disables the buttons; a count other than 1 leaves them as they are.
    if (Data::Account.nickChangeCount == 1) changeNameButton->SetInteractable(false);
    if (Data::Account.emblemChangeCount == 1) changeLogoButton->SetInteractable(false);
}

void PopupTeamInfo::ChangeTeamLogoAndNameButton(bool isLogo) { Hub().Get<ChangeTeamLogo>().Open(isLogo); }

void PopupTeamInfo::ActiveAchievePanel() {
    Hub().Open<PopupAchieve>();
    ClosePopup();
}

// ---------------------------------------------------------------- The way to it

void BtnTeamInfo::Update() {
    imgEmblem->SetPicture(GameLook::Emblem(Data::Account.emblem));
    txtTeamInfo->Set(kuJsonTable::AsName(Data::Account.nick));
}

void BtnTeamInfo::OnOpenTeamInfo() { Hub().Get<PopupTeamInfo>().Open(); }
