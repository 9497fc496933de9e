/*
 * Lets the user pick a nation in each of two tabs, and sends both picks together after a
 * confirmation. A pick is an id from 0 to 11, or `none`; the event record and the server count
 * from 1, so 1 is taken off in ShowBets and added again in OnConfirm. Pick changes just the
 * popup's own `picks`, and PopupTip4 works on a copy. The event record changes when the server has
 * accepted them.
 */
#include "game/competitions/PopupOlympic.h"

#include <numeric>

#include "game/api/PickupGame.h"
#include "game/core/Protocol.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Games.h"

using MatchTexts::Main;

namespace {

/// The nation of each id, as texts and flags number them.
constexpr std::array<int, PopupOlympic::iNationCount> nations[] = {{1, 3, 4, 5, 6, 7, 11, 12, 2, 8, 9, 10},
                                                                   {1, 13, 5, 2, 6, 14, 7, 11, 4, 10, 15, 3}};

// The same id means another nation in each tab: id 1 is nation 3 for the men and 13 for the women.
// `at` throws for an id out of range, `none` included, so callers check for that first.
int Nation(int id, int tab) { return nations[tab].at(size_t(id)); }
VX::Data::Olympic24Info& Event() { return VX::Data::EventInfo.olympic24Info; }

}  // namespace

// ---------------------------------------------------------------- A nation

void NationList::Show(int id, int tab) {
    NationID = id;
    NationImg->SetPicture(PopupOlympic::NationFlag(id, tab));
    txtNationName->Set(PopupOlympic::NationName(id, tab));
}

// The row doesn't mark itself. The popup stores the pick and draws the rows again, which also
// clears the former check mark.
void NationList::OnButtonClick() { object().GetAbove<PopupOlympic>()->Pick(NationID); }

// ---------------------------------------------------------------- The bet

std::string PopupOlympic::NationName(int id, int tab) { return Main(Format("NATION_{0:D3}", Nation(id, tab)).c_str()); }
std::string PopupOlympic::NationFlag(int id, int tab) { return Format("nation-{0}", Nation(id, tab)); }

void PopupOlympic::Shown() {
    for (size_t i = 0; i < txtPrizes.size(); i++) txtPrizes[i]->Set(std::to_string(nationsPrizes[i]));
    // Draws what is already known, so that the popup isn't blank while the server is asked. After
    // an error this drawing stays.
    ShowBets();
    VX::Http::EventInfo::GetEventInfo(Bind(this, [this](int errorCode) {
        if (errorCode <= 0) ShowBets();
    }));
}

void PopupOlympic::ShowBets() {
    const auto& event = Event();
    // Picks that haven't been sent are dropped here, as the record replaces them. A stored man of
    // 5 becomes id 4.
    picks = event.IsSelected() ? std::array{event.man - 1, event.woman - 1} : std::array{none, none};  // 0: no pick yet
    SetShown(txtPeriod, !event.timeEnd.Text().empty());
    txtPeriod->Set(Format("{0}: {1} ~ {2}", Main("OLYMPIC_POPUP_002"), event.timeBegin.Date(), event.timeEnd.Date()));
    txtPredict->Set(Main(event.IsSelected() ? "OLYMPIC_POPUP_014" : "OLYMPIC_POPUP_003"));
    SetTabButton(Men);
    ShowTab();
}

void PopupOlympic::ShowTab() {
    const bool open = !Event().IsSelected();
    std::array<int, iNationCount> ids;
    std::iota(ids.begin(), ids.end(), 0);
    ShowRows(nationList, std::vector(ids.begin(), ids.end()), [&](NationList& row, int id) {
        row.Show(id, curTab);
        SetShown(row.CheckMark, id == picks[size_t(curTab)]);
        row.Get<Button>()->SetInteractable(open);
    });
    for (size_t tab = 0; tab < picks.size(); tab++) {
        const bool made = picks[tab] != none;
        NationImg[tab]->SetPicture(made ? NationFlag(picks[tab], int(tab)) : "globe");
        SetShown(txtSelectedNation[tab], made);
        if (made) txtSelectedNation[tab]->Set(NationName(picks[tab], int(tab)));
        // Points to the other tab when one pick is made and one is missing. After a pick for the
        // men, 1 - tab finds it from the women's tab, which lights up until the user goes there.
        SetShown(TabFocus[tab], open && !made && picks[1 - tab] != none && curTab != int(tab));
    }
    BtnOk->SetInteractable(open && picks[Men] != none && picks[Women] != none);
}

void PopupOlympic::Pick(int id) {
    picks[size_t(curTab)] = id;
    // Not ShowBets, which would overwrite the new pick with the record.
    ShowTab();
}

void PopupOlympic::OnSelectOK() { Hub().Get<PopupTip4>().Open(picks); }

// ---------------------------------------------------------------- Locking it in

void PopupTip4::Open(std::array<int, 2> chosen) {
    picks = chosen;
    // Both picks must be made by now, which BtnOk ensures by staying locked until then.
    txtDesc->Set(Main("OLYMPIC_POPUP_013", PopupOlympic::NationName(picks[PopupOlympic::Men], PopupOlympic::Men),
                      PopupOlympic::NationName(picks[PopupOlympic::Women], PopupOlympic::Women)));
    OpenPopup();
}

void PopupTip4::OnConfirm() {
    const int man = picks[PopupOlympic::Men] + 1, woman = picks[PopupOlympic::Women] + 1;
    VX::Http::EventInfo::Olympic24Select(man, woman, Bind(this, [this, man, woman](int errorCode) {
                                             // If the popup was closed meanwhile, the record isn't
                                             // touched here; PopupOlympic asks the server again
                                             // when it is next shown.
                                             if (errorCode > 0 || !IsOpen()) return;
                                             Event().man = man;
                                             Event().woman = woman;
                                             ClosePopup();
                                             Hub().Get<PopupOlympicOk>().OpenPopup();
                                         }));
}
