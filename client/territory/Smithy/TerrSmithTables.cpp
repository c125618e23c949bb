/*
 * Registers each row type of the smithy's header as a table; a new type needs its own line here.
 */
#include "Smithy/TerrSmithTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(LuckyConfig);
REGISTER_TABLE(LuckyItemConfig);
REGISTER_TABLE(DrugPriceConfig);
REGISTER_TABLE(HelpConfig);
REGISTER_TABLE(InosculateSkillConfig);
REGISTER_TABLE(PreviewRewardConfig);
REGISTER_TABLE(InscriptionQualityConfig);
REGISTER_TABLE(InscriptionCreatorConfig);
REGISTER_TABLE(WorkerFrequencyPriceConfig);
REGISTER_TABLE(WorkerPriceConfig);
