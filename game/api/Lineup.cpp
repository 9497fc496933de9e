/*
 * Passes the balances after a level-up to the reward record, and the list of tactics to its own.
 */
#include "game/api/Lineup.h"

#include "game/records/Reward.h"
#include "game/records/Tactics.h"

namespace VX::Http {

void SetPlayRes::LevelUp(const Json& reply) { Data::Reward.SetDataAsset(reply); }
void TacticsRes::List(const Json& reply) { Data::TacticsOff.SetData(reply); }
void TacticsRes::LevelUp(const Json& reply) { Data::Reward.SetDataAsset(reply); }

}  // namespace VX::Http
