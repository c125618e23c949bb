/*
 * Connects the columns of the hero tables with the members of their row types. Each type is
 * registered once, and its bind() pairs a column name with a pointer to the member that receives
 * the value. The calls on `c` can be chained, so the split into statements is only for reading.
 * Every bind() here fills `id`, usually from a column of the same name, but from "hero_id",
 * "arms_id" or "level" in three tables. The compiler checks the members but not the strings, so a
 * column name must be changed together with the table itself.
 */
#include "Hero/HeroTables.h"

#include "Metadatas/Table.h"

// A row type is named here and again in its bind(). Keep the two in step when a table is added or
// removed.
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
REGISTER_TABLE(RefinemenNeedtItemConfig);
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

void HeroConfig::bind(Columns<HeroConfig>& c) {
    // The id comes from "hero_id", while the member has the short name that the other row types
    // use too.
    c("hero_id", &HeroConfig::id)("name", &HeroConfig::name)("hero_type", &HeroConfig::hero_type);
    c("icon", &HeroConfig::icon)("card", &HeroConfig::card)("awaken_card_id", &HeroConfig::awaken_card_id);
    c("country", &HeroConfig::country)("up_star", &HeroConfig::up_star)("fetter", &HeroConfig::fetter);
    c("anger", &HeroConfig::anger)("quality", &HeroConfig::quality)("power", &HeroConfig::power);
    // Stats come as a start value and a growth, such as power and power_growth. Keep each pair
    // together, because a swapped pair still compiles when both members have the same type.
    c("power_growth", &HeroConfig::power_growth)("chief", &HeroConfig::chief);
    // The capital letter belongs to the column name. Renaming the member for style must leave the
    // string as it is.
    c("chief_growth", &HeroConfig::chief_growth)("Intelligence", &HeroConfig::Intelligence);
    c("Intelligence_growth", &HeroConfig::Intelligence_growth)("resist", &HeroConfig::resist);
    c("resist_growth", &HeroConfig::resist_growth)("first", &HeroConfig::first);
    // Unlike the other stats, `first` has a second growth column, for stars, beside the usual one.
    c("first_growth", &HeroConfig::first_growth)("first_star_growth", &HeroConfig::first_star_growth);
    c("legion", &HeroConfig::legion)("extra_attribute", &HeroConfig::extra_attribute);
    c("passive_skill", &HeroConfig::passive_skill)("skill_id", &HeroConfig::skill_id);
    c("is_awaken", &HeroConfig::is_awaken)("awaken_skill_id", &HeroConfig::awaken_skill_id);
    c("max_solt", &HeroConfig::max_solt)("fight_coefficient", &HeroConfig::fight_coefficient);
    c("recommend_skill", &HeroConfig::recommend_skill)("fatalism", &HeroConfig::fatalism);
    // This name has no underscore, unlike most columns of several words, so copy it exactly.
    c("sound", &HeroConfig::sound)("maxquality", &HeroConfig::maxquality);
}

void QualityStarConfig::bind(Columns<QualityStarConfig>& c) {
    c("id", &QualityStarConfig::id)("grow_factor", &QualityStarConfig::grow_factor);
    // The two costs are separate columns of one row, so a change to one of them leaves the other
    // alone.
    c("extra_ratio", &QualityStarConfig::extra_ratio)("stone_cost", &QualityStarConfig::stone_cost);
    c("debris_cost", &QualityStarConfig::debris_cost)("level_limit", &QualityStarConfig::level_limit);
}

void StarUpConfig::bind(Columns<StarUpConfig>& c) {
    // `value` and `value2` are independent columns. Code that reads a row has to choose between
    // them, as nothing is combined here.
    c("id", &StarUpConfig::id)("attri_id", &StarUpConfig::attri_id)("value", &StarUpConfig::value);
    c("value2", &StarUpConfig::value2)("name", &StarUpConfig::name)("desc", &StarUpConfig::desc);
    c("icon", &StarUpConfig::icon)("level", &StarUpConfig::level);
}

void UniversalConfig::bind(Columns<UniversalConfig>& c) {
    // "award_ID" is written with capitals in both the column and the member.
    c("id", &UniversalConfig::id)("quality", &UniversalConfig::quality)("award_ID", &UniversalConfig::award_ID);
    c("exchange_count", &UniversalConfig::exchange_count)("conversion_count", &UniversalConfig::conversion_count);
}

void PassiveSoltConfig::bind(Columns<PassiveSoltConfig>& c) {
    // The slots for skills and for runes share these four columns, but a member pointer belongs to
    // one type, so each type needs its own list. A shared column that is renamed has to be changed
    // in both.
    c("id", &PassiveSoltConfig::id)("condition", &PassiveSoltConfig::condition);
    c("need_card", &PassiveSoltConfig::need_card)("need_item", &PassiveSoltConfig::need_item);
}

void RuneSoltConfig::bind(Columns<RuneSoltConfig>& c) {
    c("id", &RuneSoltConfig::id)("condition", &RuneSoltConfig::condition);
    c("need_card", &RuneSoltConfig::need_card)("need_item", &RuneSoltConfig::need_item);
    // Only rune slots have this column, so here `id` and the slot are separate values.
    c("slot_id", &RuneSoltConfig::slot_id);
}

void PassiveSkillTakeConfig::bind(Columns<PassiveSkillTakeConfig>& c) {
    // `type` and `quality` are ordinary columns beside the id, so several rows can have the same
    // type and differ in quality.
    c("id", &PassiveSkillTakeConfig::id)("type", &PassiveSkillTakeConfig::type);
    c("quality", &PassiveSkillTakeConfig::quality)("coefficient", &PassiveSkillTakeConfig::coefficient);
    c("arg", &PassiveSkillTakeConfig::arg)("num", &PassiveSkillTakeConfig::num);
    c("if_level", &PassiveSkillTakeConfig::if_level);
}

void ArmConfig::bind(Columns<ArmConfig>& c) {
    // The id is read from "arms_id". Most other names keep their prefix in the member as well, so
    // the strings can be searched for directly.
    c("arms_id", &ArmConfig::id)("arms_name", &ArmConfig::arms_name)("arms_des", &ArmConfig::arms_des);
    // "arms_pahase" is spelled the same way in the column and the member. Correcting only the
    // string would separate the member from its column.
    c("arms_model", &ArmConfig::arms_model)("arms_pahase", &ArmConfig::arms_pahase);
    c("arms_cost", &ArmConfig::arms_cost)("train_cost", &ArmConfig::train_cost);
    c("progress_cost", &ArmConfig::progress_cost)("arms_progress", &ArmConfig::arms_progress);
    c("arms_change", &ArmConfig::arms_change)("build_id", &ArmConfig::build_id);
    c("barracks_level", &ArmConfig::barracks_level);
}

void HeroNpcConfig::bind(Columns<HeroNpcConfig>& c) {
    // These columns carry the names of attributes with a leading k, not the names that HeroConfig
    // uses. There are no growth columns: a row gives each attribute as a single value beside its
    // level.
    c("id", &HeroNpcConfig::id)("level", &HeroNpcConfig::level)("kPhyAttack", &HeroNpcConfig::kPhyAttack);
    c("kPhyDefence", &HeroNpcConfig::kPhyDefence)("kMagicAttack", &HeroNpcConfig::kMagicAttack);
    c("kMagicDefence", &HeroNpcConfig::kMagicDefence)("kMaxHp", &HeroNpcConfig::kMaxHp);
    c("kPhyDamageAddRatio", &HeroNpcConfig::kPhyDamageAddRatio);
    c("kPhyDamageReduceRatio", &HeroNpcConfig::kPhyDamageReduceRatio);
    c("kMagicDamageAddRatio", &HeroNpcConfig::kMagicDamageAddRatio);
    c("kMagicDamageReduceRatio", &HeroNpcConfig::kMagicDamageReduceRatio);
    c("kCritRatio", &HeroNpcConfig::kCritRatio)("kDefenceCritRatio", &HeroNpcConfig::kDefenceCritRatio);
    c("kDodge", &HeroNpcConfig::kDodge)("kDefenceDodge", &HeroNpcConfig::kDefenceDodge);
    c("kPenetrate", &HeroNpcConfig::kPenetrate)("kDefencePenetrate", &HeroNpcConfig::kDefencePenetrate);
    c("kFirst", &HeroNpcConfig::kFirst)("kAngerValue", &HeroNpcConfig::kAngerValue);
}

void FetterConfig::bind(Columns<FetterConfig>& c) {
    c("id", &FetterConfig::id)("name", &FetterConfig::name)("desc", &FetterConfig::desc);
    // One attribute is described by three columns here, whereas RedFetterConfig has a single
    // `attribute` column. Code for one kind of row therefore can't be reused for the other as it
    // stands.
    c("attr_id", &FetterConfig::attr_id)("percent", &FetterConfig::percent)("value", &FetterConfig::value);
    c("heros", &FetterConfig::heros);
}

void RedFetterConfig::bind(Columns<RedFetterConfig>& c) {
    c("id", &RedFetterConfig::id)("name", &RedFetterConfig::name)("desc", &RedFetterConfig::desc);
    // These three columns describe the condition by country, quality and number, where
    // FetterConfig has a `heros` column instead.
    c("country", &RedFetterConfig::country)("quality", &RedFetterConfig::quality)("num", &RedFetterConfig::num);
    c("attribute", &RedFetterConfig::attribute);
}

void SaintLevelConfig::bind(Columns<SaintLevelConfig>& c) {
    // The level itself is the id, so the row for level 3 has the id 3. A separate level member
    // doesn't exist in this list.
    c("level", &SaintLevelConfig::id)("militarypower", &SaintLevelConfig::militarypower);
    c("reward", &SaintLevelConfig::reward);
}

void SaintHeroConfig::bind(Columns<SaintHeroConfig>& c) {
    // Here the id is separate from the levels, and a row covers a range given by its lower and
    // upper end.
    c("id", &SaintHeroConfig::id)("min_level", &SaintHeroConfig::min_level);
    c("max_level", &SaintHeroConfig::max_level)("hero_num", &SaintHeroConfig::hero_num);
}

void SaintBoxConfig::bind(Columns<SaintBoxConfig>& c) {
    // Unlike in SaintLevelConfig, `level` is an ordinary column, and the id is independent of it.
    c("id", &SaintBoxConfig::id)("level", &SaintBoxConfig::level)("reward", &SaintBoxConfig::reward);
}

void FatalismNewConfig::bind(Columns<FatalismNewConfig>& c) {
    c("id", &FatalismNewConfig::id)("name", &FatalismNewConfig::name)("desc", &FatalismNewConfig::desc);
    c("attr_id", &FatalismNewConfig::attr_id)("numeral", &FatalismNewConfig::numeral);
    // Both sets are columns of their own. They are bound as they stand, and nothing here checks
    // that they match.
    c("condition_set", &FatalismNewConfig::condition_set)("card_set", &FatalismNewConfig::card_set);
    c("note", &FatalismNewConfig::note);
}

void RefinemenNeedtItemConfig::bind(Columns<RefinemenNeedtItemConfig>& c) {
    using Row = RefinemenNeedtItemConfig;
    // The four items are numbered columns, not one list. A fifth would need a new member and
    // another pair here.
    c("id", &Row::id)("need_item1", &Row::need_item1)("need_item2", &Row::need_item2);
    c("need_item3", &Row::need_item3)("need_item4", &Row::need_item4);
}

void ConditionNewConfig::bind(Columns<ConditionNewConfig>& c) {
    c("id", &ConditionNewConfig::id)("type", &ConditionNewConfig::type)("type_id", &ConditionNewConfig::type_id);
    // `arg_type` belongs to the argument and is distinct from `type` above, which is easy to
    // confuse when columns are added.
    c("arg_type", &ConditionNewConfig::arg_type)("arg_value", &ConditionNewConfig::arg_value);
}

void DeploymentAchievementConfig::bind(Columns<DeploymentAchievementConfig>& c) {
    c("id", &DeploymentAchievementConfig::id)("type", &DeploymentAchievementConfig::type);
    // DeploymentDetailsConfig has this column too. In both tables it stands beside the row's own
    // id, so the two numbers must not be used for one another.
    c("deployment_id", &DeploymentAchievementConfig::deployment_id);
    c("deployment_soul", &DeploymentAchievementConfig::deployment_soul);
    c("parameter", &DeploymentAchievementConfig::parameter);
    c("compound_condition", &DeploymentAchievementConfig::compound_condition);
    c("arg", &DeploymentAchievementConfig::arg)("country", &DeploymentAchievementConfig::country);
    c("display_level", &DeploymentAchievementConfig::display_level);
}

void DeploymentDetailsConfig::bind(Columns<DeploymentDetailsConfig>& c) {
    c("id", &DeploymentDetailsConfig::id)("deployment_id", &DeploymentDetailsConfig::deployment_id);
    c("name", &DeploymentDetailsConfig::name)("desc", &DeploymentDetailsConfig::desc);
    c("country", &DeploymentDetailsConfig::country)("stage", &DeploymentDetailsConfig::stage);
    // `stage_arg` accompanies `stage` in the same row, so both should be read from one row.
    c("stage_arg", &DeploymentDetailsConfig::stage_arg);
}

void DeploymentResonanceConfig::bind(Columns<DeploymentResonanceConfig>& c) {
    // This table has no deployment_id, so its rows can't be found by deployment as those of the
    // two tables above can.
    c("id", &DeploymentResonanceConfig::id);
    c("resonance_requirement", &DeploymentResonanceConfig::resonance_requirement);
    c("resonance_arg", &DeploymentResonanceConfig::resonance_arg);
}
