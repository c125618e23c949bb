#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "Util/DayWindow.h"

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
    FIELDS(named("chapter_id", id), name, rule_text, time_text, stage, week, open_time, end_time, reward_end_time,
           funds, challenge_times, reward, ui_bg, ui_name);

    // Both of the server's time: when it is fought today, and whether its rewards can be claimed.
    std::optional<DayWindow> getFightWindow(int64_t now) const {
        return DayWindow::today({week}, open_time, end_time, now);
    }
    bool isRewardTime(int64_t now) const {
        const auto window = DayWindow::today({week}, end_time, reward_end_time, now);
        return window && window->from < now && now < window->to;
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
    FIELDS(id, stage_name, hero_name, country_id, power, frantic_decide, image, bgId, special_text, recommend);
};

// What the members of a legion get for its rank.
struct LegionBossRankConfig : Table<LegionBossRankConfig> {
    int id = 0;
    std::vector<std::vector<int>> chapter_id;  // one list
    int minRank = 0, maxRank = 0;              // -1: and all below
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, chapter_id, named("LegionMinRank", minRank), named("LegionMaxRank", maxRank), reward);
};

// What a member gets for his own damage.
struct PersonalBossRankConfig : Table<PersonalBossRankConfig> {
    int id = 0;
    std::vector<std::vector<int>> chapter_id;  // one list
    int minRank = 0, maxRank = 0;              // -1: and all below
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, chapter_id, named("MinRank", minRank), named("MaxRank", maxRank), reward);
};

// What a place in a chapter's ranking brings; null for none.
template <class Row>
const Row* findRankReward(int chapterId, int rank) {
    const auto found = std::ranges::find_if(Row::rows(), [=](const Row& row) {
        return std::ranges::count(row.chapter_id.at(0), chapterId) > 0 && row.minRank <= rank &&
               (row.maxRank < 0 || rank <= row.maxRank);
    });
    return rank < 1 || found == Row::rows().end() ? nullptr : &*found;
}
