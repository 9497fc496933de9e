/// The player whom chips will sign, such as those of the next check-in, shown wherever the user gets or awaits them:
/// the player's card, and where there is room his figure and how much better he is than the best man of the club.
#pragma once

#include "game/people/PlayerCard.h"
#include "game/people/PlayerFigure.h"
#include "game/records/Shop.h"

class ToSign : public Component {
public:
    /// Shows the player of that day's gift; nobody when the gift isn't chips. `taken`: the club has them already.
    void Show(int day, bool taken = false);
    void ShowTomorrow();
    /// Shows the best player who can be signed for such chips, of which the club has or will have so many.
    void ShowFor(int kind, int held);
    /// Opens the player's page, whose file has this operation. His price signs him, or leads to the hats that hide his
    /// chips.
    void OnToSign() {
        if (card->object().OwnActive()) Open(card->player);
    }
    static void Open(const std::shared_ptr<VX::Data::Player>& player);
    /// Somebody has to leave before this player can be signed. Whoever sells a man then comes back to him.
    static inline std::shared_ptr<VX::Data::Player> awaited;
    /// The players whom the club's chips sign right away.
    static VX::Data::Rows<VX::Data::Player> Affordable();
    /// How many of the chips that he costs the club has or will have, as "7/10"; empty without him.
    std::string chips;
    bool suffices = false;
    Ref<PlayerCard> card;

private:
    void Shown() override { ShowTomorrow(); }  // until told otherwise

    Maybe<PlayerFigure> figure;
    Maybe<Text> txtBetter;

    NAMES(ToSign, card, figure, txtBetter, OnToSign)
};
