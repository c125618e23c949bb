/*
 * Ties the columns of the mission, box and chapter tables to the fields of their rows. Four
 * helpers bind the columns that several tables share and hand the column list back, so that a
 * table's own bind can chain the rest onto it. A field that no bind names keeps the default from
 * its declaration. The string in each pair is the column's name and may differ from the field's,
 * as with points.
 */
#include "Achieve/AchieveTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(RoleMissionConfig);
REGISTER_TABLE(MeritoriousMissionConfig);
REGISTER_TABLE(LegionWarPrestigeMissionConfig);
REGISTER_TABLE(MeritoriousMissionBoxConfig);
REGISTER_TABLE(LegionWarMissionBoxConfig);
REGISTER_TABLE(TianxiaMissionConfig);
REGISTER_TABLE(LegionWarLegionMissionConfig);
REGISTER_TABLE(BoxMissionConfig);
REGISTER_TABLE(WeekMissionConfig);
REGISTER_TABLE(LegionTaskConfig);
REGISTER_TABLE(DayMissionBoxConfig);
REGISTER_TABLE(WeekMissionBoxConfig);
REGISTER_TABLE(LegionTaskBoxConfig);
REGISTER_TABLE(DayGiftConfig);
REGISTER_TABLE(GrowGiftConfig);
REGISTER_TABLE(ChapterMissionConfig);
REGISTER_TABLE(MainChapterConfig);
REGISTER_TABLE(MapMissionConfig);
REGISTER_TABLE(MapMissionBoxConfig);

namespace {

// Binds what the missions have in common. The column of the description is a parameter because the
// trend tables call it des1. The points are left out: their column differs between tables, and
// some tables have none, so each bind adds them itself where they exist.
template <class Row>
Columns<Row>& bindMission(Columns<Row>& c, const char* description = "des") {
    c("id", &Row::id)("name", &Row::name)(description, &Row::des)("progress", &Row::progress)("reward", &Row::reward);
    c("panel", &Row::panel)("guide_data", &Row::guide_data)("warming", &Row::warming)("next_id", &Row::next_id);
    return c("progress_type", &Row::progress_type)("key1", &Row::key1)("key2", &Row::key2)("key3", &Row::key3);
}
// Here des1 goes to des and des2 to its own field, so code that reads des works for these rows as
// for other missions.
template <class Row>
Columns<Row>& bindTrend(Columns<Row>& c) {
    return bindMission(c, "des1")("des2", &Row::des2)("time_limit", &Row::time_limit);
}
// The tables with a pool share no base for these fields. The template finds them by name, so a row
// type that lacks one of them does not compile.
template <class Row>
Columns<Row>& bindPool(Columns<Row>& c) {
    c("pool_id", &Row::pool_id)("begin_level", &Row::begin_level)("max_level", &Row::max_level);
    return c("weight", &Row::weight);
}
// The caller names the column of the points: gongxun, prestige_num or vitality, all of which end
// up in points.
template <class Row>
Columns<Row>& bindBox(Columns<Row>& c, const char* points) {
    return c("id", &Row::id)("name", &Row::name)("reward", &Row::reward)(points, &Row::points);
}

}  // namespace

// The description comes from des as usual, and des2 is bound besides it; this is not a trend
// table, where des1 would fill des.
void RoleMissionConfig::bind(Columns<RoleMissionConfig>& c) {
    using Row = RoleMissionConfig;
    bindMission(c)("front_id", &Row::front_id)("des2", &Row::des2)("guide", &Row::guide)("des_title", &Row::des_title);
}

void MeritoriousMissionConfig::bind(Columns<MeritoriousMissionConfig>& c) {
    bindMission(c)("gongxun_num", &MeritoriousMissionConfig::points);
}
// The points of prestige are read from gongxun_num too, the same column name as in the merit
// table.
void LegionWarPrestigeMissionConfig::bind(Columns<LegionWarPrestigeMissionConfig>& c) {
    using Row = LegionWarPrestigeMissionConfig;
    bindMission(c)("gongxun_num", &Row::points)("type", &Row::type)("map_level", &Row::map_level);
    c("solt", &Row::solt);
}
void MeritoriousMissionBoxConfig::bind(Columns<MeritoriousMissionBoxConfig>& c) { bindBox(c, "gongxun"); }
void LegionWarMissionBoxConfig::bind(Columns<LegionWarMissionBoxConfig>& c) {
    using Row = LegionWarMissionBoxConfig;
    bindBox(c, "prestige_num")("type", &Row::type)("map_level", &Row::map_level)("box", &Row::box);
}

// The column gongxun fills this row's own field here, not points, which stays 0.
void TianxiaMissionConfig::bind(Columns<TianxiaMissionConfig>& c) {
    bindTrend(c)("gongxun", &TianxiaMissionConfig::gongxun)("func", &TianxiaMissionConfig::func);
}
void LegionWarLegionMissionConfig::bind(Columns<LegionWarLegionMissionConfig>& c) {
    using Row = LegionWarLegionMissionConfig;
    bindTrend(c)("type", &Row::type)("map_level", &Row::map_level)("task_num", &Row::task_num)("jifen", &Row::jifen);
}

// The helpers nest, since bindMission returns the same list that bindPool takes.
void BoxMissionConfig::bind(Columns<BoxMissionConfig>& c) {
    bindPool(bindMission(c))("quality", &BoxMissionConfig::quality);
}

void WeekMissionConfig::bind(Columns<WeekMissionConfig>& c) {
    bindMission(c)("vitality_num", &WeekMissionConfig::points);
}
void LegionTaskConfig::bind(Columns<LegionTaskConfig>& c) {
    bindPool(bindMission(c))("vitality_num", &LegionTaskConfig::points)("task_id", &LegionTaskConfig::task_id);
}
void DayMissionBoxConfig::bind(Columns<DayMissionBoxConfig>& c) { bindBox(c, "vitality"); }
void WeekMissionBoxConfig::bind(Columns<WeekMissionBoxConfig>& c) { bindBox(c, "vitality"); }
void LegionTaskBoxConfig::bind(Columns<LegionTaskBoxConfig>& c) {
    using Row = LegionTaskBoxConfig;
    bindBox(c, "vitality")("type", &Row::type)("index", &Row::index);
}

void DayGiftConfig::bind(Columns<DayGiftConfig>& c) {
    using Row = DayGiftConfig;
    bindMission(c)("recharge_price", &Row::recharge_price)("level", &Row::level)("order", &Row::order);
    c("num", &Row::num)("yuanbao", &Row::yuanbao);
}
void GrowGiftConfig::bind(Columns<GrowGiftConfig>& c) {
    bindMission(c)("recharge_price", &GrowGiftConfig::recharge_price);
}

void ChapterMissionConfig::bind(Columns<ChapterMissionConfig>& c) {
    bindMission(c)("guide", &ChapterMissionConfig::guide)("guide_check", &ChapterMissionConfig::guide_check);
}
// The row is a BoxRow, but bindBox does not fit: no column is bound to points, so it stays 0, and
// require with require_lv hold the condition instead.
void MainChapterConfig::bind(Columns<MainChapterConfig>& c) {
    using Row = MainChapterConfig;
    c("id", &Row::id)("name", &Row::name)("reward", &Row::reward)("require", &Row::require)(
        "require_lv", &Row::require_lv)("missions", &Row::missions);
    c("des_title", &Row::des_title)("des_content", &Row::des_content);
}
// Weight is bound by hand, as these rows have no pool or level range for bindPool.
void MapMissionConfig::bind(Columns<MapMissionConfig>& c) {
    using Row = MapMissionConfig;
    bindMission(c)("jifen", &Row::jifen)("gongxun", &Row::gongxun)("weight", &Row::weight)("quality", &Row::quality);
}
void MapMissionBoxConfig::bind(Columns<MapMissionBoxConfig>& c) { bindBox(c, "gongxun"); }
