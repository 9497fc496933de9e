/*
 * Prepares the page before a duel and keeps it up to date while it is open. Init takes the chosen
 * rival, sets up the match and fills both halves of the page from it. From then on Frame compares
 * the tactics in use with those shown, and the tickets with zero, in every frame. Starting goes
 * through the play tab, which needs only the rival's number.
 */
#include "game/competitions/PageArenaGameStart.h"

#include "game/competitions/ArenaBar.h"
#include "game/competitions/PageArena.h"
#include "game/core/GameLook.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"
#include "game/records/Dual.h"
#include "game/team/PopupTactics.h"

namespace Data = VX::Data;

void PageArenaGameStart::Init(const std::shared_ptr<Data::DualOpponentInfo>& chosen) {
    // Has to come first, since InitUserInfo reads the rival's level and overall value.
    rival = chosen;
    Tab().InitOpponent();
    // Opponent and tactics are set up before InitUserInfo, which draws both clubs from the match
    // and remembers the plan in use.
    Match().InitTactics();
    InitUserInfo();
    InitRewardUI();
    pageNameText->Set(Nick(Match().me.nick));
    daysText->Set(MatchTexts::Day());
    object().SetActive(true);
    SlideIn(*myBoxImg->object().Parent(), -1, 0);
    SlideIn(*otherBoxImg->object().Parent(), 1, 0.08f);
    SpringIn(*versus, 0.45f);
    Tab().flow = PlayPageFlow::Match;
    Hub().CheckPopup();
}

std::pair<int, int> PageArenaGameStart::Plan() { return {Match().me.tacticsOffenseId, Match().me.tacticsDefenseId}; }

void PageArenaGameStart::InitUserInfo() {
    // Remembered before drawing, so that Frame redraws once for each change and not in every
    // frame.
    plan = Plan();
    MatchTexts::ShowClub({myBoxImg, myLogoImg, myTacticOffImg, myTacticDefImg, myNickText, myLevelText,
                          myOverallValueText, myTacticDefBonusText, myTacticOffName, myTacticDefName, myPlayerList},
                         Match().me, std::nullopt);
    MatchTexts::ShowClub(
        {otherBoxImg, otherLogoImg, otherTacticOffImg, otherTacticDefImg, otherNickText, otherLevelText,
         otherOverallValueText, otherTacticDefBonusText, otherTacticOffName, otherTacticDefName, otherPlayerList},
        Match().other, std::nullopt);
    // The levels stand where a match of the league tells the places in its table.
    for (const auto& [text, level] : {std::pair(myLevelText, Data::Account.level), {otherLevelText, rival->level}}) {
        SetShown(text, true);
        text->Set(Format("Lv.{0}", level));
    }
    // Has to follow ShowClub, which is handed the same text.
    otherOverallValueText->Set(std::to_string(rival->overall));  // as on the card by which the rival was chosen
}

void PageArenaGameStart::InitRewardUI() {
    const Data::DualRewardInfo& reward = Data::Dual.rewardInfo;
    const auto& [type, num] = std::pair(reward.rewardInfo.type, reward.rewardInfo.num);
    // With 100 money and a prize of 50 dollars, the money text shows 150 and the separate prize is
    // hidden. With another kind of prize the money stays at 100 and the prize shows its own
    // number.
    const bool dollars = type == Data::RewardType::Dollar;  // dollars are added to the others, as on the result page
    SetShown(prize, !dollars);
    rewardImg->SetPicture(GameLook::Reward(type));
    for (const auto& [text, amount] : {std::pair(rewardValueText, num),
                                       {moneyValueText, Data::Sum(reward.rewardMoney, dollars ? num : 0)},
                                       {expValueText, reward.rewardExp},
                                       {bpValueText, reward.rewardBP}})
        text->Set(Format("{0:n0}", amount));
}

/// While the page is shown, tickets may come back, and the user may choose other tactics in a page over it.
void PageArenaGameStart::Frame() {
    // Without a rival InitUserInfo would read through an empty pointer, so nothing is redrawn
    // before Init.
    if (rival && plan != Plan()) InitUserInfo();
    const bool any = Data::Dual.ticket.Get() > 0;
    // The button is also off while a duel is starting, so that a second tap can't start another.
    gameStartButton->SetInteractable(any && !Tab().IsStarting());
    // Depends on the tickets alone: while a duel is starting, the start button is merely disabled
    // and no refill is offered.
    SetShown(notEnoughTicketButton, !any);
}

void PageArenaGameStart::OnTactics(int tab) { Hub().Get<PopupTactics>().Open(tab); }
void PageArenaGameStart::OnClickStartButton() { Tab().StartDuel(rival->number); }

// Hands the tap on to the arena bar below this object, so refilling is handled in one place.
void PageArenaGameStart::OnClickNotEnoughTicketButton() { object().GetBelow<ArenaBar>()->OnClickTicketRefillButton(); }

// Going back through ShowRivals also sets the tab's flow, which Init had changed to the match,
// back to the arena.
void PageArenaGameStart::OnClickBackButton() { Tab().Get<PageArena>().ShowRivals(); }
