#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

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
    int progress_type = 0, key1 = 0, key2 = 0, key3 = 0;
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
    using MissionRow::id;
    int front_id = 0;                // of a step: its head
    std::string des2;                // its story
    std::vector<std::string> guide;  // what the guide says to it
    std::string des_title;           // of a head: the chapter's, four characters
    static void bind(Columns<RoleMissionConfig>& c);
};

// ---------------------------------------------------------------- merit and prestige

// The thousands of an id name the chain.
struct MeritoriousMissionConfig : Table<MeritoriousMissionConfig>, MissionRow {
    using MissionRow::id;
    static void bind(Columns<MeritoriousMissionConfig>& c);
};
struct LegionWarPrestigeMissionConfig : Table<LegionWarPrestigeMissionConfig>, MissionRow {
    using MissionRow::id;
    int type = 0, map_level = 0;
    int solt = 0;  // the chain
    static void bind(Columns<LegionWarPrestigeMissionConfig>& c);
};

// A box that merit, prestige or vitality opens.
struct BoxRow {
    int id = 0;
    std::string name;
    std::vector<std::pair<int, int>> reward;
    int points = 0;  // that it takes
};
struct MeritoriousMissionBoxConfig : Table<MeritoriousMissionBoxConfig>, BoxRow {
    using BoxRow::id;
    static void bind(Columns<MeritoriousMissionBoxConfig>& c);
};
// Those of a war and a level of its map share all but the last digit.
struct LegionWarMissionBoxConfig : Table<LegionWarMissionBoxConfig>, BoxRow {
    using BoxRow::id;
    int type = 0, map_level = 0;
    int box = 0;  // its place
    static void bind(Columns<LegionWarMissionBoxConfig>& c);
};

// ---------------------------------------------------------------- steps of the world and of a legion's war

struct TrendRow : MissionRow {
    std::string des2;    // the target in words
    int time_limit = 0;  // seconds from its start
};
struct TianxiaMissionConfig : Table<TianxiaMissionConfig>, TrendRow {
    using MissionRow::id;
    int gongxun = 0;
    std::vector<std::pair<int, int>> func;  // what it opens: kind 1, up to this level
    static void bind(Columns<TianxiaMissionConfig>& c);
};
struct LegionWarLegionMissionConfig : Table<LegionWarLegionMissionConfig>, TrendRow {
    using MissionRow::id;
    int type = 0, map_level = 0, task_num = 0;
    int jifen = 0;
    static void bind(Columns<LegionWarLegionMissionConfig>& c);
};

// ---------------------------------------------------------------- political record

// One of each pool a day.
struct BoxMissionConfig : Table<BoxMissionConfig>, MissionRow {
    using MissionRow::id;
    int pool_id = 0, begin_level = 0, max_level = 0, weight = 0;
    int quality = 1;
    static void bind(Columns<BoxMissionConfig>& c);
};

// ---------------------------------------------------------------- vitality

struct WeekMissionConfig : Table<WeekMissionConfig>, MissionRow {
    using MissionRow::id;
    static void bind(Columns<WeekMissionConfig>& c);
};
struct LegionTaskConfig : Table<LegionTaskConfig>, MissionRow {
    using MissionRow::id;
    int pool_id = 0, task_id = 0, begin_level = 0, max_level = 0, weight = 0;
    static void bind(Columns<LegionTaskConfig>& c);
};

struct DayMissionBoxConfig : Table<DayMissionBoxConfig>, BoxRow {
    using BoxRow::id;
    static void bind(Columns<DayMissionBoxConfig>& c);
};
struct WeekMissionBoxConfig : Table<WeekMissionBoxConfig>, BoxRow {
    using BoxRow::id;
    static void bind(Columns<WeekMissionBoxConfig>& c);
};
// A member's own boxes come first, then the legion's.
struct LegionTaskBoxConfig : Table<LegionTaskBoxConfig>, BoxRow {
    using BoxRow::id;
    int type = 0, index = 0;
    static void bind(Columns<LegionTaskBoxConfig>& c);
};

// ---------------------------------------------------------------- gift packs

// Bought, then collected like the reward of a mission.
struct GiftRow : MissionRow {
    int recharge_price = 0;
};
struct DayGiftConfig : Table<DayGiftConfig>, GiftRow {
    using MissionRow::id;
    int level = 0, order = 0, num = 0, yuanbao = 0;
    static void bind(Columns<DayGiftConfig>& c);
};
struct GrowGiftConfig : Table<GrowGiftConfig>, GiftRow {
    using MissionRow::id;
    static void bind(Columns<GrowGiftConfig>& c);
};

// ---------------------------------------------------------------- chapters and the open map

struct ChapterMissionConfig : Table<ChapterMissionConfig>, MissionRow {
    using MissionRow::id;
    std::vector<std::string> guide;
    int guide_check = 0;
    static void bind(Columns<ChapterMissionConfig>& c);
};
struct MainChapterConfig : Table<MainChapterConfig>, BoxRow {
    using BoxRow::id;
    int require = 0, require_lv = 0;  // 1: a level of the office, else of the lord
    std::vector<int> missions;
    std::string des_title, des_content;
    static void bind(Columns<MainChapterConfig>& c);
};
struct MapMissionConfig : Table<MapMissionConfig>, MissionRow {
    using MissionRow::id;
    int jifen = 0, gongxun = 0, weight = 0;
    int quality = 1;
    static void bind(Columns<MapMissionConfig>& c);
};
struct MapMissionBoxConfig : Table<MapMissionBoxConfig>, BoxRow {
    using BoxRow::id;
    static void bind(Columns<MapMissionBoxConfig>& c);
};
