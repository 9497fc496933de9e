/*
 * Swaps the selected player with another one in `fives`, a working copy of the line-up, and saves
 * it when the user confirms. Open sets the player and the side to show, OnSubstitution makes the
 * swap, and ShowMembers redraws everything from `fives`, `bRegular`, `bDone` and `replaced`. While
 * `bDone` is false the cards offer swaps; once it is true they show the result, which can be saved
 * or cancelled. Callers must reset `bDone` before Open, which leaves it alone.
 */
#include "game/team/PageTeamSubstitution.h"

#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/PlayerFace.h"
#include "game/records/Account.h"
#include "game/records/League.h"
#include "game/team/TeamPage.h"

namespace Data = VX::Data;

void TeamPlayerInfo::Open(const Data::Player& player) {
    PlayerFace{.name = txtName,
               .rating = txtOverallAverage,
               .position = txtPosition,
               .trained = txtTopRank,
               .height = txtHeight,
               .weight = txtWeight,
               .capitals = true}
        .Show(player, Data::Account.emblem);
    txtBackNum->Set(std::to_string(player.stat.BACK_NUM));
    txtStamina->Set(std::to_string(player.stat.STAMINA));
    for (const Ref<Text>& words : {txtName, txtOverallAverage, txtPosition, txtTopRank})
        words->SetColour(GameLook::GradeColour(player.stat.GRADE));
    panelPlayerStats->InitStatPanel(player);
}

// ---------------------------------------------------------------- Showing

void PageTeamSubstitution::Open(std::shared_ptr<Data::Player> selected, bool regular, bool bClearList) {
    PageBase::Open();
    seleted = std::move(selected);
    replaced = nullptr;
    bRegular = regular;
    // Without this, the page goes on with the arrangement left from its last use.
    if (bClearList) fives = Fives::Present();

    playerCard->Init(seleted, Data::Account.emblem);
    GradePaintedBox->SetPicture(GameLook::Card(seleted->stat.GRADE));
    teamplayerinfo->Open(*seleted);
    txtGetLeagueStar->Set(kuJsonTable::getLocalFormatData("Team_Lang", "INFOTEXT_STAR_00", Data::League.league));
    txtReplaced->Set(kuJsonTable::getLocalData("Team_Lang", "INFOTEXT_TEAMINFO_20") + "!");
    ShowMembers();
}

void PageTeamSubstitution::ShowMembers() {
    teamplayerinfo->object().SetActive(!bDone);
    txtDesc->SetActive(!bDone);
    panelCancelSave->SetActive(bDone);
    preSelectedCard->object().SetActive(bDone);
    // The card is filled once there is someone to show; until a swap is made it is hidden anyway.
    if (replaced) preSelectedCard->Init(replaced, Data::Account.emblem);

    btnMainTeam->SetActive(bRegular);
    btnSubTeam->SetActive(!bRegular);
    // While a starter is leaving, the cards show substitutes, yet the overall rating and the squad
    // info must still describe the starters. `bRegular` is false then, so `starters` has to be
    // worked out apart from it.
    const bool leaves = IsStarterLeaving(), starters = bRegular || leaves;
    Show(leaves ? fives.Substitutes(seleted) : fives.Of(bRegular), list, *txtOverall);
    // Must come after Show, which is given the same text.
    txtOverall->Set(std::to_string(Overall(fives.Of(starters))));
    txtQuestion->Set(kuJsonTable::getLocalData("Team_Lang", leaves ? "SUBSTITUTION_STARTER" : "SUBSTITUTION_DESC"));
    panelTeamSquadInfo->UpdateInfo(fives.Of(starters), fives.Of(!starters));
    for (const Ref<PlayerCard>& card : list) {
        const bool own = card->player == seleted;
        card->SelectCheck(!leaves || card == list.front());  // the first one is the best substitute
        card->ShowDisable(own && !bDone);
        card->Arrow(!own && !bDone);
        // A player is faded if swapping with him would give the line-up too many stars; a tap on him tells so.
        const bool fits = bDone || own || Fives(fives).Swap(seleted, card->player);
        // The swap above is tried on a temporary copy, so testing each card leaves `fives`
        // unchanged.
        card->Get<Element>()->SetAlpha(fits ? 1 : 0.45f);
        card->Check(bDone && (own || card->player == replaced));
    }
}

// ---------------------------------------------------------------- Choosing

bool PageTeamSubstitution::IsStarterLeaving() const {
    // Looks in the arranged line-up, not in the saved one. Once the swap is made or the starters
    // are shown, this is false and the page works as a plain swap.
    return !bDone && !bRegular && std::ranges::count(fives.main, seleted) > 0;
}

void PageTeamSubstitution::OnSubstitution(const Ref<PlayerCard>& card) {
    if (bDone || card->player == seleted) return;
    if (IsStarterLeaving()) {
        // The one who comes in is named first, then the one who makes room. Here that is the
        // tapped substitute, in the other case the selected player.
        fives.Follow({card->player, seleted});
        bRegular = true;  // where the substitute plays now
    } else if (!fives.Follow({seleted, card->player})) {
        return Hub().OpenPopupMessage(kuJsonTable::getLocalData("Tuto_Lang", "TIP_STARCAB_001"), {}, true);
    }
    // Set only after the swap has worked, so a refused one leaves the page ready for another tap.
    bDone = true;
    replaced = card->player;
    ShowMembers();
}

void PageTeamSubstitution::SwitchMembers() {
    bRegular = !bRegular;
    ShowMembers();
}

void PageTeamSubstitution::OnCancel() {
    bDone = false;
    replaced = nullptr;
    fives = Fives::Present();
    // Shows the side that the player isn't on. For a starter that is the bench, which brings back
    // the list of his substitutes.
    bRegular = !seleted->IsMainTeam();
    ShowMembers();
}

// ---------------------------------------------------------------- The way back

/// The line-up changes only after the server has accepted it. If it refuses, the page stays open for another try.
void PageTeamSubstitution::OnSave() {
    // The page is checked when the reply comes, as it may be gone by then.
    fives.Save([self = Ref(this)] {
        if (!self) return;
        self->Close();
        Tab().UpdateStar();  // the user may have gone to the play tab already
    });
}

/// After a swap the team page shows starters or bench, whichever was shown here.
void PageTeamSubstitution::Close() {
    PageBase::Close();
    // Must be set before TeamPageUpdate, so that the update finds the right side.
    if (bDone) Hub().Get<TeamPage>().bMainTeam = bRegular;
    Hub().Get<TeamPage>().TeamPageUpdate();
}

void PageTeamSubstitution::SaveAndClose() {
    if (bDone) OnSave();
    Close();
}

void PageTeamSubstitution::OnLeave() { Close(); }
