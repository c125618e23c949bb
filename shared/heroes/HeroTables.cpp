/*
 * Registers the row types that HeroTables.h declares as tables. The templates that several of them
 * share, such as SoltTable, PriceTable and MasterTable, are not registered themselves; each
 * concrete type derived from them has its own entry, because its rows are looked up by that type.
 */
#include "shared/heroes/HeroTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(HeroConfig);
REGISTER_TABLE(HeroLevelExpConfig);
REGISTER_TABLE(QualityStarConfig);
REGISTER_TABLE(StarUpConfig);
REGISTER_TABLE(RecommendedValuesConfig);
REGISTER_TABLE(UniversalConfig);
REGISTER_TABLE(PassiveSoltConfig);
REGISTER_TABLE(RuneSoltConfig);
REGISTER_TABLE(PassiveSkillTakeConfig);
REGISTER_TABLE(ResetHeroConfig);
REGISTER_TABLE(ChangeSkillConfig);
REGISTER_TABLE(ArmConfig);
REGISTER_TABLE(HeroNpcConfig);
REGISTER_TABLE(ReinforcementImpactConfig);
REGISTER_TABLE(AffinationImpactConfig);
REGISTER_TABLE(FetterConfig);
REGISTER_TABLE(RedFetterConfig);
REGISTER_TABLE(SaintLevelConfig);
REGISTER_TABLE(SaintHeroConfig);
REGISTER_TABLE(SaintBoxConfig);
REGISTER_TABLE(FatalismNewConfig);
REGISTER_TABLE(ConditionNewConfig);
REGISTER_TABLE(DeploymentAchievementConfig);
REGISTER_TABLE(DeploymentDetailsConfig);
REGISTER_TABLE(DeploymentResonanceConfig);
