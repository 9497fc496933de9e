/*
 * Fills a card from a player's record: PlayerFace draws who he is, then the marks and stars are
 * set for his present state. The overload with an id finds him in the club's list first.
 */
#include "game/people/PlayerCard.h"

#include "game/core/GameLook.h"
#include "game/people/PlayerFace.h"

void PlayerCard::Init(std::shared_ptr<VX::Data::Player> shown, int emblem, bool bCheck) {
    // The card shares ownership of him. He must not be null, as he is read at once.
    player = std::move(shown);
    PlayerFace{.portrait = thum,
               .shirt = thumUniform,
               .ground = bg,
               .frame = frame,
               .name = playerName,
               .rating = txtOverall,
               .trained = txtRanking,
               .capitals = true,
               .withoutFirst = shortName}
        .Show(*player, emblem);
    backNum->Set(player->stat.PositionDetail());
    if (skillIcon) skillIcon->SetPicture(GameLook::Skill(player->stat.S_SKILL));
    if (txtRanking) SetShown(txtRanking->object().Parent(), IsTrained(*player));
    ALLStatsMaxLevelChangeStars(stars, redStars, *player);
    // Without `bCheck` the mark is cleared, so a reused card doesn't keep it.
    Check(bCheck && player->DeckId() > 0);
    SetShown(fatigue, player->condition == VX::Data::PlayerCondition::Fatigue);
    SetShown(injury, player->condition == VX::Data::PlayerCondition::Injury);
}

void PlayerCard::Init(int id, int emblem) {
    if (auto own = VX::Data::PlayerList.Get(id)) Init(own, emblem);
}
