#include "game/lobby/SmallPopups.h"

#include "game/core/Chance.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/Mail.h"
#include "game/team/ClubInfo.h"

void PanelTip::Shown() {
    const std::string tip = Format("TIP_{0:D3}", kuUtil::Random(1, 21));
    txtTip->Set(kuJsonTable::getLocalData("Main_Lang", "INFOTEXT_GAMETIP_001") + " : " +
                kuJsonTable::getLocalData("Tuto_Lang", tip));
}

void PopupTip3::Shown() {
    for (size_t slot = 0; slot < cards.size(); slot++)
        if (const auto man = VX::Data::PlayerList.GetMainTeamAt(int(slot)))
            cards[slot]->Init(man, VX::Data::Account.emblem);
}

void PopupEventTitle::Open() {
    const auto& notice = VX::Data::NoticeInfo;
    OpenPopup();
    txtTitle->Set(notice.title);
    txtDesc->Set(notice.desc);
    // The server may know announcements that this client has no picture for.
    constexpr int pictures = 3;
    const bool known = notice.bannerId >= 0 && notice.bannerId < pictures;
    BoxImg->object().Parent()->SetActive(known);
    if (known) BoxImg->SetPicture("banner-" + std::to_string(notice.bannerId));
}

void BtnTeamInfo::Shown() {
    OnUpdateEmblem(VX::Data::Account.emblem);
    OnUpdateNick(VX::Data::Account.nick);
}

void BtnTeamInfo::OnOpenTeamInfo() {
    GameSound::Play(GameSound::click);
    Find<MainUIManager>()->popupTeamInfo->Open();
}

void BtnTeamInfo::OnUpdateEmblem(int emblem) { imgEmblem->SetPicture(GameLook::Emblem(emblem)); }
void BtnTeamInfo::OnUpdateNick(const std::string& nick) { txtTeamInfo->Set(kuJsonTable::AsName(nick)); }
