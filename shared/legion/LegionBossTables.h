#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "Util/DayWindow.h"

// The chapters of the weekly legion boss, one for each day from Monday to Saturday.
struct LegionStagePrepareConfig : Table<LegionStagePrepareConfig> {
    int id = 0;
    std::string name, rule_text, time_text;
    std::vector<std::vector<int>> stage;  // contains one list: left vanguard, main camp, right vanguard
    int week = 0;                         // day of the week; 1 is Monday
    int open_time = 0, end_time = 0, reward_end_time = 0;  // in seconds since midnight, server time
    int funds = 0;                                         // price for opening the chapter, from the legion's funds
    int challenge_times = 0;
    std::vector<std::pair<int, int>> reward;  // for each member who has fought, if the chapter was won
    std::string ui_bg, ui_name;               // background and title for BossCampView
    FIELDS(named("chapter_id", id), name, rule_text, time_text, stage, week, open_time, end_time, reward_end_time,
           funds, challenge_times, reward, ui_bg, ui_name);

    // Both functions use the server time. getFightWindow() returns when the chapter can be fought today, or nothing on
    // other days. isRewardTime() is true while rewards can be taken.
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
    std::vector<int> country_id;      // countries whose heroes can fight this enemy
    int power = 0;                    // minimum fight power of a hero
    std::vector<int> frantic_decide;  // the enemy is stronger while one of these enemies isn't defeated
    std::string image;
    int bgId = 0;  // background of the battle
    std::string special_text;
    std::vector<int> recommend;  // recommended heroes
    FIELDS(id, stage_name, hero_name, country_id, power, frantic_decide, image, bgId, special_text, recommend);
};

// Rewards for the place of the legion. Each member who has fought gets them.
struct LegionBossRankConfig : Table<LegionBossRankConfig> {
    int id = 0;
    std::vector<std::vector<int>> chapter_id;  // contains one list
    int minRank = 0, maxRank = 0;              // maxRank -1: all places from minRank on
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, chapter_id, named("LegionMinRank", minRank), named("LegionMaxRank", maxRank), reward);
};

// Rewards for a member's place in the ranking by damage.
struct PersonalBossRankConfig : Table<PersonalBossRankConfig> {
    int id = 0;
    std::vector<std::vector<int>> chapter_id;  // contains one list
    int minRank = 0, maxRank = 0;              // maxRank -1: all places from minRank on
    std::vector<std::pair<int, int>> reward;
    FIELDS(id, chapter_id, named("MinRank", minRank), named("MaxRank", maxRank), reward);
};

// Returns the reward for a place in a chapter's ranking, or null if there is none.
template <class Row>
const Row* findRankReward(int chapterId, int rank) {
    const auto found = std::ranges::find_if(Row::rows(), [=](const Row& row) {
        return std::ranges::count(row.chapter_id.at(0), chapterId) > 0 && row.minRank <= rank &&
               (row.maxRank < 0 || rank <= row.maxRank);
    });
    return rank < 1 || found == Row::rows().end() ? nullptr : &*found;
}
