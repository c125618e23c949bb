#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The weekly boss of legions: a chapter for each day from Monday to Saturday.
struct LegionStagePrepareConfig : Table<LegionStagePrepareConfig> {
    int id = 0;
    std::string name, rule_text, time_text;
    std::vector<std::vector<int>> stage;                   // one list: left vanguard, main camp, right vanguard
    int week = 0;                                          // Monday is 1
    int open_time = 0, end_time = 0, reward_end_time = 0;  // seconds of the server's day
    int funds = 0;                                         // of the legion, to open it
    int challenge_times = 0;
    std::vector<std::pair<int, int>> reward;  // for taking part
    std::string ui_bg, ui_name;               // pictures that announce it
    static void bind(Columns<LegionStagePrepareConfig>& c) {
        using Row = LegionStagePrepareConfig;
        c("chapter_id", &Row::id)("name", &Row::name)("rule_text", &Row::rule_text)("time_text", &Row::time_text);
        c("stage", &Row::stage)("week", &Row::week)("open_time", &Row::open_time)("end_time", &Row::end_time);
        c("reward_end_time", &Row::reward_end_time)("funds", &Row::funds)("challenge_times", &Row::challenge_times);
        c("reward", &Row::reward)("ui_bg", &Row::ui_bg)("ui_name", &Row::ui_name);
    }
};

struct LegionStageConfig : Table<LegionStageConfig> {
    int id = 0;
    std::string stage_name, hero_name;
    std::vector<int> country_id;      // whose heroes may fight it
    int power = 0;                    // the least that a hero needs
    std::vector<int> frantic_decide;  // while one of these stages stands, it is frantic
    std::string image;
    int bgId = 0;  // the battle's background
    std::string special_text;
    std::vector<int> recommend;  // heroes
    static void bind(Columns<LegionStageConfig>& c) {
        using Row = LegionStageConfig;
        c("id", &Row::id)("stage_name", &Row::stage_name)("hero_name", &Row::hero_name)("country_id", &Row::country_id);
        c("power", &Row::power)("frantic_decide", &Row::frantic_decide)("image", &Row::image)("bgId", &Row::bgId);
        c("special_text", &Row::special_text)("recommend", &Row::recommend);
    }
};

// What the members of a legion get for its rank.
struct LegionBossRankConfig : Table<LegionBossRankConfig> {
    int id = 0;
    std::vector<std::vector<int>> chapter_id;  // one list
    int minRank = 0, maxRank = 0;              // -1: and all below
    std::vector<std::pair<int, int>> reward;
    static void bind(Columns<LegionBossRankConfig>& c) {
        using Row = LegionBossRankConfig;
        c("id", &Row::id)("chapter_id", &Row::chapter_id)("LegionMinRank", &Row::minRank);
        c("LegionMaxRank", &Row::maxRank)("reward", &Row::reward);
    }
};
