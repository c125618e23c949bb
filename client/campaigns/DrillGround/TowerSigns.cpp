#include "Buildings/TerrSign.h"
#include "DrillGround/WarfareManager.h"
#include "RiverTower/TowerManager.h"
#include "Serialize.h"
#include "WarTower/WarTowerManager.h"

// The signs above the buildings of the two towers.

// While the player is in a room of the drill ground, the buildings don't open the towers.
static std::string refuseRoom() {
    return WarfareManager::instance().hasTeam() ? Serialize::text("Warfare_hasTeam") : "";
}

static const TerrSign riverTowerSign("ZhenHeTa",
                                     {.text = "SingleDaily_reward",
                                      .count = [] { return TowerManager::instance().isHaveYesterdayReward() ? 1 : 0; },
                                      .events = {river_tower_changed},
                                      .refusal = refuseRoom});

static const TerrSign warTowerSign("ZhanYiTa",
                                   {.text = "SingleDaily_reward",
                                    .count = [] { return WarTowerManager::instance().isHaveReward() ? 1 : 0; },
                                    .events = {war_tower_changed},
                                    .refusal = refuseRoom});
