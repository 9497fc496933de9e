#include "game/team/PlayerCard.h"

#include "engine/text/Letters.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/records/PlayerList.h"

void PlayerCard::Init(std::shared_ptr<VX::Data::Player> shown, int, bool bCheck) {
    player = std::move(shown);
    const PlayerStat& row = player->stat;
    const auto picture = [](const Ref<Image>& where, const std::string& what) {
        if (where) where->SetPicture(what);
    };
    picture(thum, GameLook::Portrait(row.ID));
    picture(bg, GameLook::Card(row.GRADE));
    picture(frame, GameLook::Frame(row.GRADE));

    const Colour colour = GameLook::GradeColour(row.GRADE);
    const auto write = [this, colour](const Ref<Text>& where, const std::string& what, bool graded) {
        if (!where) return;
        where->Set(what);
        if (graded && bg) where->SetColour(colour);  // which belongs to the card's
    };
    write(playerName, UpperCase(row.NAME(), kuJsonTable::getLocalCode() == "TR"), true);
    write(backNum, row.PositionDetail(), false);
    write(txtRanking, std::to_string(player->Rank()), true);
    write(txtOverall, std::to_string(row.Overall()), true);

    const bool grown = player->IsStatAllMax();
    for (int i = 0; i < int(stars.size()); i++) Mark(stars[size_t(i)], i < row.GRADE && !grown);
    for (int i = 0; i < int(redStars.size()); i++) Mark(redStars[size_t(i)], i < row.GRADE && grown);
    Check(bCheck && player->DeckId() > 0);
    Mark(fatigue, player->condition == VX::Data::PlayerCondition::Fatigue);
    Mark(injury, player->condition == VX::Data::PlayerCondition::Injury);
}

void PlayerCard::Init(int id, int emblem) {
    if (auto own = VX::Data::PlayerList.Get(id)) Init(own, emblem);
}
