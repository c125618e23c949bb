/*
 * Registers the nobility titles and the promotion conditions that they refer to.
 */
#include "shared/lord/NobilityTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(NobilityTitleConfig);
REGISTER_TABLE(PromotionConditionsConfig);
