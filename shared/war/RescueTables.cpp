#include "shared/war/RescueTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(RescueEmperorCityConfig);
REGISTER_TABLE(RescueCeilsConfig);
REGISTER_TABLE(RescueEmperorTimeConfig);
REGISTER_TABLE(RescueEmperorBoxRewardConfig);
REGISTER_TABLE(RescueEmperorRuleConfig);
REGISTER_TABLE(RescueEmperorRuleRewardConfig);
