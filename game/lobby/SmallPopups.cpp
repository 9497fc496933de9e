/*
 * Fills two small popups as they appear: a tip picked at random, and the title, text and banner of
 * the current notice.
 */
#include "game/lobby/SmallPopups.h"

#include "game/core/Chance.h"
#include "game/core/kuJsonTable.h"
#include "game/records/Mail.h"

void PanelTip::Shown() {
    // The number is padded to three digits: 7 gives the key TIP_007.
    const std::string tip = Format("TIP_{0:D3}", kuUtil::Random(1, 21));
    txtTip->Set(kuJsonTable::getLocalData("Main_Lang", "INFOTEXT_GAMETIP_001") + " : " +
                kuJsonTable::getLocalData("Tuto_Lang", tip));
}

void PopupEventTitle::Open() {
    const auto& notice = VX::Data::NoticeInfo;
    OpenPopup();
    txtTitle->Set(notice.title);
    txtDesc->Set(notice.desc);
    // The server may know announcements that this client has no picture for.
    constexpr int pictures = 3;
    const bool known = notice.bannerId >= 0 && notice.bannerId < pictures;
    // The parent goes too, so no empty frame stays behind when the picture isn't known.
    BoxImg->object().Parent()->SetActive(known);
    if (known) BoxImg->SetPicture("banner-" + std::to_string(notice.bannerId));
}
