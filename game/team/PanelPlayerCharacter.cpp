/*
 * Shows a player's figure with his stars and condition, and passes clips and drills on to it. The
 * figure may be missing or hidden, so each method checks for it first.
 */
#include "game/team/PanelPlayerCharacter.h"

#include "game/core/ScreenParts.h"
#include "game/court_player/Player.h"
#include "game/people/PlayerFace.h"
#include "game/records/Account.h"
#include "game/team/TrainingDrill.h"

using VX::Data::PlayerCondition;

void PanelPlayerCharacter::Init(const VX::Data::Player& player) {
    if (figure) figure->Show(player.stat.ID, VX::Data::Account.emblem);
    ALLStatsMaxLevelChangeStars(stars, redStars, player);
    SetShown(fatigue, player.condition == PlayerCondition::Fatigue);
    SetShown(injury, player.condition == PlayerCondition::Injury);
}

void PanelPlayerCharacter::Play(const std::string& clip) {
    if (!figure || !figure->IsShown() || !figure->player) return;
    Animator& body = *figure->player->animator.Get();
    // A clip that is already running isn't triggered again.
    if (body.State() != clip) body.SetTrigger(clip);
}

void PanelPlayerCharacter::Train(int rating, std::function<void()> worked) {
    // Without a figure to watch, `worked` is called at once, so the caller still gets to show the
    // new figures.
    if (!figure || !figure->IsShown() || !figure->player) return worked();
    TrainingDrill::Of(*figure).Begin(rating, std::move(worked));
}

void PanelPlayerCharacter::EndTraining() {
    if (figure && figure->player) TrainingDrill::Of(*figure).End();
}
