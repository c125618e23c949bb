#include "Buildings/TerrSign.h"
#include "DrillGround/WarfareManager.h"
#include "RiverTower/TowerManager.h"
#include "Serialize.h"
#include "WarTower/WarTowerManager.h"

// What the buildings of the two towers say.

// Who sits in a room of the drill ground stays out of them: they have rooms of their own.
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
