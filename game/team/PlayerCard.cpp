#include "game/team/PlayerCard.h"

#include "game/records/PlayerList.h"

void PlayerCard::Init(std::shared_ptr<VX::Data::Player> shown, int, bool bCheck) {
    player = std::move(shown);
    const PlayerStat& row = player->stat;
    const std::string grade = std::to_string(std::clamp(row.GRADE, 1, 5));
    const auto show = [](const auto& where, const std::string& what) {
        if (!where) return;
        if constexpr (requires { where->SetPicture(what); })
            where->SetPicture(what);
        else
            where->Set(what);
    };
    show(thum, "baked/portraits/" + std::to_string(row.ID) + ".webp");
    show(bg, "card-" + grade);
    show(frame, "frame-" + grade);
    show(playerName, row.NAME());
    show(backNum, row.PositionDetail());
    show(txtRanking, std::to_string(player->Rank()));
    show(txtOverall, std::to_string(row.Overall()));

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
