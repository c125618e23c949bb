/*
 * Registers the tables of skills, effects and buffs, and finds an effect's kind by id.
 */
#include "shared/battle/SkillConfig.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(SkillConfig);
REGISTER_TABLE(EffectTimeConfig);
REGISTER_TABLE(BuffConfig);

EffectType effectTypeOf(int effectId) {
    const auto row = EffectTimeConfig::find(effectId);
    return row ? row->effect_type : EffectType::kNone;
}
