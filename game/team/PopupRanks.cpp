/*
 * Shows a card for each player who has risen and lets the cards grow in one after the other, on
 * top of an ordinary message popup. Cards that aren't needed are hidden.
 */
#include "game/team/PopupRanks.h"

#include "engine/canvas/Motions.h"
#include "game/core/Format.h"
#include "game/core/GameSound.h"
#include "game/records/Account.h"

void PopupRanks::Show(const Risen& risen, const std::string& text) {
    constexpr float first = 0.4f, next = 0.25f;  // seconds
    Open();
    SetInfo(text, Ok);
    for (size_t i = 0; i < players.size(); i++) {
        Object& card = players[i]->object();
        card.SetActive(i < risen.size());
        if (i >= risen.size()) continue;
        players[i]->Init(risen[i].first, VX::Data::Account.emblem);
        txtRise[i]->Set(Signed(risen[i].second));
        SetShown(Ref<Object>(txtRise[i]->object().Parent()), risen[i].second > 0);
        // A sequence left over from an earlier Show would go on scaling this card.
        Tween::KillOf(&card);
        card.SetScale(0);
        // The start depends on the place in the row: the third card waits 0.4 + 0.25 * 2 = 0.9
        // seconds.
        Sequence()
            .Wait(first + next * float(i))
            .Call([] { GameSound::Play("Pmg_e_unlockstage"); })
            .Then(ScaleTo(&card, glm::vec3(1), 0.4f).With(Ease::Soft))
            .Real()
            .Owner(&card);
    }
    GameSound::Play("show_levelup");
}
