/*
 * Registers the tables of skills, effects and buffs and connects their columns to the fields of
 * the row types. Other code looks up rows by id with find() and must expect null for an unknown
 * id.
 */
#include "Skill/SkillConfig.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(SkillConfig);
REGISTER_TABLE(EffectTimeConfig);
REGISTER_TABLE(BuffConfig);

// The strings are the column names in the data, so a field can be renamed freely, but its string
// must keep matching the table.
void SkillConfig::bind(Columns<SkillConfig>& c) {
    c("id", &SkillConfig::id)("skill_type", &SkillConfig::skill_type)("name", &SkillConfig::name);
    c("desp", &SkillConfig::desp)("herooo", &SkillConfig::herooo)("type", &SkillConfig::type);
    c("anger_cost", &SkillConfig::anger_cost)("buffId", &SkillConfig::buffId);
    c("damage_target_id", &SkillConfig::damage_target_id);
}

// The column effect_id fills the field `id`.
void EffectTimeConfig::bind(Columns<EffectTimeConfig>& c) {
    c("effect_id", &EffectTimeConfig::id)("effect_type", &EffectTimeConfig::effect_type);
    c("effect_name", &EffectTimeConfig::effect_name)("effect_target", &EffectTimeConfig::effect_target);
    c("take_ratio", &EffectTimeConfig::take_ratio)("trigger_ratio", &EffectTimeConfig::trigger_ratio);
    c("arg", &EffectTimeConfig::arg)("arm_time", &EffectTimeConfig::arm_time);
    c("shake_factor", &EffectTimeConfig::shake_factor)("sound", &EffectTimeConfig::sound);
    c("if_buckle", &EffectTimeConfig::if_buckle)("remarks", &EffectTimeConfig::remarks);
}

// A missing row gives kNone, so callers can switch over the result without a null check.
EffectType effectTypeOf(int effectId) {
    const EffectTimeConfig* row = EffectTimeConfig::find(effectId);
    return row ? row->effect_type : EffectType::kNone;
}

// Both kinds of buffs read these rows. AttrBuff uses effect_id, effect_name, buff_or_debuff and
// timetype, while BuffBase uses type, is_buff, percent and last_round_num.
void BuffConfig::bind(Columns<BuffConfig>& c) {
    c("buff_id", &BuffConfig::id)("trigger_time", &BuffConfig::trigger_time);
    c("buff_or_debuff", &BuffConfig::buff_or_debuff)("effect_id", &BuffConfig::effect_id);
    c("effect_name", &BuffConfig::effect_name)("plies", &BuffConfig::plies)("add_ratio", &BuffConfig::add_ratio);
    c("init_round_time", &BuffConfig::init_round_time)("last_round_num", &BuffConfig::last_round_num);
    c("effect_all_times", &BuffConfig::effect_all_times)("effect_pre_times", &BuffConfig::effect_pre_times);
    c("endtime", &BuffConfig::endtime)("timetype", &BuffConfig::timetype)("remarks", &BuffConfig::remarks);
    c("type", &BuffConfig::type)("is_buff", &BuffConfig::is_buff)("percent", &BuffConfig::percent);
}
