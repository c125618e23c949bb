/*
 * Registers the rescue war's tables and reads the costs of its marches from ArgConfig at each
 * call.
 */
#include "shared/war/RescueTables.h"

#include "Metadatas/ArgConfig.h"
#include "Metadatas/Table.h"

REGISTER_TABLE(RescueEmperorCityConfig);
REGISTER_TABLE(RescueCeilsConfig);
REGISTER_TABLE(RescueEmperorTimeConfig);
REGISTER_TABLE(RescueEmperorBoxRewardConfig);
REGISTER_TABLE(RescueEmperorRuleConfig);
REGISTER_TABLE(RescueEmperorRuleRewardConfig);

// `food` keeps its default of 0, so foodFor() returns 0 for these marches.
MarchCosts rescueMarchCosts() {
    return {.steps = {ArgConfig::getNumber("rescue_emperor_owner_city_distance"),
                      ArgConfig::getNumber("rescue_emperor_enemy_city_distance")},
            .time = ArgConfig::getNumber("rescue_emperor_march_time_coefficient")};
}
