#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "shared/activities/MissionTypes.h"

// The tables of missions and of their reward boxes.

// The columns that the tables of missions share.
struct MissionRow {
    int id = 0;
    std::string name, des;
    int progress = 0;  // the number that completes the mission
    std::vector<std::pair<int, int>> reward;
    nlohmann::json panel;       // the screen to open: {"name": "Stage.StagePanel", "arg": {...}}
    nlohmann::json guide_data;  // if not empty, the player gets to the ranked match (争霸赛) instead of `panel`
    std::string warming;        // says what to do if there is neither `panel` nor `guide_data`
    int next_id = 0;            // the next mission of the chain
    int points = 0;             // merit, prestige or vitality for this mission
    // The events that the server counts, see ProgressType.
    ProgressType progress_type{};
    int key1 = 0, key2 = 0, key3 = 0;
    FIELDS(id, name, des, progress, reward, panel, guide_data, warming, next_id, progress_type, key1, key2, key3);
};
// Returns the row of a mission. If the table doesn't contain the id, returns an empty row.
template <class Row>
const Row& missionRow(int id) {
    static const Row none;
    const auto row = Row::find(id);
    return row ? *row : none;
}

// ---------------------------------------------------------------- main missions

// The main missions (主线任务). Each chapter has a main mission and several steps.
struct RoleMissionConfig : Table<RoleMissionConfig>, MissionRow {
    int front_id = 0;                // for a step: id of the chapter's main mission; otherwise 0
    std::string des2;                // the story
    std::vector<std::string> guide;  // what the adviser on the home screen says
    std::string des_title;           // for a main mission: title of the chapter, four characters
    MORE_FIELDS(MissionRow, front_id, des2, guide, des_title);
};

// ---------------------------------------------------------------- merit and prestige

// The missions for merit (功勋). The id / 1000 is the number of the chain.
struct MeritoriousMissionConfig : Table<MeritoriousMissionConfig>, MissionRow {
    MORE_FIELDS(MissionRow, named("gongxun_num", points));
};
struct LegionWarPrestigeMissionConfig : Table<LegionWarPrestigeMissionConfig>, MissionRow {
    int type = 0, map_level = 0;
    int solt = 0;  // number of the chain
    MORE_FIELDS(MissionRow, named("gongxun_num", points), type, map_level, solt);
};

// A reward box that opens at a certain merit, prestige or vitality.
struct BoxRow {
    int id = 0;
    std::string name;
    std::vector<std::pair<int, int>> reward;
    int points = 0;  // needed merit, prestige or vitality
    FIELDS(id, name, reward);
};
struct MeritoriousMissionBoxConfig : Table<MeritoriousMissionBoxConfig>, BoxRow {
    MORE_FIELDS(BoxRow, named("gongxun", points));
};
// The boxes for prestige (军威). Boxes for the same type of war and the same level of the map have ids that differ only
// in the last digit.
struct LegionWarMissionBoxConfig : Table<LegionWarMissionBoxConfig>, BoxRow {
    int type = 0, map_level = 0;
    int box = 0;  // position on the bar
    MORE_FIELDS(BoxRow, named("prestige_num", points), type, map_level, box);
};

// ---------------------------------------------------------------- trends (天下大势, 军团大势)

struct TrendRow : MissionRow {
    std::string des2;    // the target as a text
    int time_limit = 0;  // in a legion war: seconds from the start of the fight until the mission ends
    MORE_FIELDS(MissionRow, named("des1", des), des2, time_limit);
};
struct TianxiaMissionConfig : Table<TianxiaMissionConfig>, TrendRow {
    int gongxun = 0;
    std::vector<std::pair<int, int>> func;  // pairs of numbers; no code reads this column
    MORE_FIELDS(TrendRow, gongxun, func);
};
struct LegionWarLegionMissionConfig : Table<LegionWarLegionMissionConfig>, TrendRow {
    int type = 0, map_level = 0, task_num = 0;
    int jifen = 0;
    MORE_FIELDS(TrendRow, type, map_level, task_num, jifen);
};

// ---------------------------------------------------------------- political record

// The missions for political record (政绩). The server selects one from each pool per day.
struct BoxMissionConfig : Table<BoxMissionConfig>, MissionRow {
    int pool_id = 0, begin_level = 0, max_level = 0, weight = 0;
    int quality = 1;
    MORE_FIELDS(MissionRow, pool_id, begin_level, max_level, weight, quality);
};

// ---------------------------------------------------------------- vitality

struct WeekMissionConfig : Table<WeekMissionConfig>, MissionRow {
    MORE_FIELDS(MissionRow, named("vitality_num", points));
};
struct LegionTaskConfig : Table<LegionTaskConfig>, MissionRow {
    int pool_id = 0, task_id = 0, begin_level = 0, max_level = 0, weight = 0;
    MORE_FIELDS(MissionRow, pool_id, begin_level, max_level, weight, named("vitality_num", points), task_id);
};

struct DayMissionBoxConfig : Table<DayMissionBoxConfig>, BoxRow {
    MORE_FIELDS(BoxRow, named("vitality", points));
};
struct WeekMissionBoxConfig : Table<WeekMissionBoxConfig>, BoxRow {
    MORE_FIELDS(BoxRow, named("vitality", points));
};
// The boxes for the vitality of a legion. The first rows are for the member's own vitality, the others for the whole
// legion's.
struct LegionTaskBoxConfig : Table<LegionTaskBoxConfig>, BoxRow {
    int type = 0, index = 0;
    MORE_FIELDS(BoxRow, named("vitality", points), type, index);
};

// ---------------------------------------------------------------- gift packs

// A gift pack. It is a mission that is finished when the player has paid.
struct GiftRow : MissionRow {
    int recharge_price = 0;
    MORE_FIELDS(MissionRow, recharge_price);
};
struct DayGiftConfig : Table<DayGiftConfig>, GiftRow {
    int level = 0, order = 0, num = 0, yuanbao = 0;
    MORE_FIELDS(GiftRow, level, order, num, yuanbao);
};
// The weekly packs, which can only be bought in their order.
struct WeekGiftConfig : Table<WeekGiftConfig>, GiftRow {
    int num = 0, yuanbao = 0;
    MORE_FIELDS(GiftRow, num, yuanbao);
};
struct GrowGiftConfig : Table<GrowGiftConfig>, GiftRow {};
// The limited-time offers (限时特惠).
struct PushGiftConfig : Table<PushGiftConfig>, GiftRow {
    int time = 0;  // duration in seconds
    int yuanbao_price = 0;
    std::string picture;
    MORE_FIELDS(GiftRow, time, yuanbao_price, picture);
};

// ---------------------------------------------------------------- chapters and open map (no code uses these tables)

struct ChapterMissionConfig : Table<ChapterMissionConfig>, MissionRow {
    std::vector<std::string> guide;
    int guide_check = 0;
    MORE_FIELDS(MissionRow, guide, guide_check);
};
struct MainChapterConfig : Table<MainChapterConfig>, BoxRow {
    int require = 0, require_lv = 0;
    std::vector<int> missions;
    std::string des_title, des_content;
    MORE_FIELDS(BoxRow, require, require_lv, missions, des_title, des_content);
};
struct MapMissionConfig : Table<MapMissionConfig>, MissionRow {
    int jifen = 0, gongxun = 0, weight = 0;
    int quality = 1;
    MORE_FIELDS(MissionRow, jifen, gongxun, weight, quality);
};
struct MapMissionBoxConfig : Table<MapMissionBoxConfig>, BoxRow {
    MORE_FIELDS(BoxRow, named("gongxun", points));
};
