#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "Missions/MissionTypes.h"

// The missions, a table for each type.

// The columns that they share.
struct MissionRow {
    int id = 0;
    std::string name, des;
    int progress = 0;  // the target
    std::vector<std::pair<int, int>> reward;
    nlohmann::json panel;       // where it is done: {"name": "Stage.StagePanel", "arg": {...}}
    nlohmann::json guide_data;  // a hint that leads there; it goes before the panel
    std::string warming;        // without either: what to do
    int next_id = 0;            // the one after it in a chain
    int points = 0;             // merit, prestige or vitality that it brings
    // What the server counts.
    ProgressType progress_type{};
    int key1 = 0, key2 = 0, key3 = 0;
    FIELDS(id, name, des, progress, reward, panel, guide_data, warming, next_id, progress_type, key1, key2, key3);
};
// Of a mission that the table lacks: an empty one.
template <class Row>
const Row& missionRow(int id) {
    static const Row none;
    const Row* row = Row::find(id);
    return row ? *row : none;
}

// ---------------------------------------------------------------- the main line

// Heads open a chapter; steps stand below them.
struct RoleMissionConfig : Table<RoleMissionConfig>, MissionRow {
    int front_id = 0;                // of a step: its head
    std::string des2;                // its story
    std::vector<std::string> guide;  // what the guide says to it
    std::string des_title;           // of a head: the chapter's, four characters
    MORE_FIELDS(MissionRow, front_id, des2, guide, des_title);
};

// ---------------------------------------------------------------- merit and prestige

// The thousands of an id name the chain.
struct MeritoriousMissionConfig : Table<MeritoriousMissionConfig>, MissionRow {
    MORE_FIELDS(MissionRow, named("gongxun_num", points));
};
struct LegionWarPrestigeMissionConfig : Table<LegionWarPrestigeMissionConfig>, MissionRow {
    int type = 0, map_level = 0;
    int solt = 0;  // the chain
    MORE_FIELDS(MissionRow, named("gongxun_num", points), type, map_level, solt);
};

// A box that merit, prestige or vitality opens.
struct BoxRow {
    int id = 0;
    std::string name;
    std::vector<std::pair<int, int>> reward;
    int points = 0;  // that it takes
    FIELDS(id, name, reward);
};
struct MeritoriousMissionBoxConfig : Table<MeritoriousMissionBoxConfig>, BoxRow {
    MORE_FIELDS(BoxRow, named("gongxun", points));
};
// Those of a war and a level of its map share all but the last digit.
struct LegionWarMissionBoxConfig : Table<LegionWarMissionBoxConfig>, BoxRow {
    int type = 0, map_level = 0;
    int box = 0;  // its place
    MORE_FIELDS(BoxRow, named("prestige_num", points), type, map_level, box);
};

// ---------------------------------------------------------------- steps of the world and of a legion's war

struct TrendRow : MissionRow {
    std::string des2;    // the target in words
    int time_limit = 0;  // seconds from its start
    MORE_FIELDS(MissionRow, named("des1", des), des2, time_limit);
};
struct TianxiaMissionConfig : Table<TianxiaMissionConfig>, TrendRow {
    int gongxun = 0;
    std::vector<std::pair<int, int>> func;  // what it opens: kind 1, up to this level
    MORE_FIELDS(TrendRow, gongxun, func);
};
struct LegionWarLegionMissionConfig : Table<LegionWarLegionMissionConfig>, TrendRow {
    int type = 0, map_level = 0, task_num = 0;
    int jifen = 0;
    MORE_FIELDS(TrendRow, type, map_level, task_num, jifen);
};

// ---------------------------------------------------------------- political record

// One of each pool a day.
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
// A member's own boxes come first, then the legion's.
struct LegionTaskBoxConfig : Table<LegionTaskBoxConfig>, BoxRow {
    int type = 0, index = 0;
    MORE_FIELDS(BoxRow, named("vitality", points), type, index);
};

// ---------------------------------------------------------------- gift packs

// Bought, then collected like the reward of a mission.
struct GiftRow : MissionRow {
    int recharge_price = 0;
    MORE_FIELDS(MissionRow, recharge_price);
};
struct DayGiftConfig : Table<DayGiftConfig>, GiftRow {
    int level = 0, order = 0, num = 0, yuanbao = 0;
    MORE_FIELDS(GiftRow, level, order, num, yuanbao);
};
// Those of a week are bought one after another.
struct WeekGiftConfig : Table<WeekGiftConfig>, GiftRow {
    int num = 0, yuanbao = 0;
    MORE_FIELDS(GiftRow, num, yuanbao);
};
struct GrowGiftConfig : Table<GrowGiftConfig>, GiftRow {};
// An offer that the server makes for a short time.
struct PushGiftConfig : Table<PushGiftConfig>, GiftRow {
    int time = 0;  // how long, in seconds
    int yuanbao_price = 0;
    std::string picture;
    MORE_FIELDS(GiftRow, time, yuanbao_price, picture);
};

// ---------------------------------------------------------------- chapters and the open map

struct ChapterMissionConfig : Table<ChapterMissionConfig>, MissionRow {
    std::vector<std::string> guide;
    int guide_check = 0;
    MORE_FIELDS(MissionRow, guide, guide_check);
};
struct MainChapterConfig : Table<MainChapterConfig>, BoxRow {
    int require = 0, require_lv = 0;  // 1: a level of the office, else of the lord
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
