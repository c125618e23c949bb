#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "WarWeek/WarCalendar.h"

// The stages of both tournaments, as a week meets them.
enum class CompetitionState {
    kSignUp = 1,
    kSelection,  // the server draws zones
    kArray,
    kWaitFight,  // the preliminaries
    // Each level of the knockout has its bets, its line-ups and its fights. The last sixteen:
    kBaQiangCompetition,
    kBaQiangArray,
    kBaQiang,
    // The last eight.
    kSiQiangCompetition,
    kSiQiangArray,
    kSiQiang,
    // The semi-finals.
    kBanjueSaiCompetition,
    kBanjueSaiArray,
    kBanjueSai,
    // The final.
    kjueSaiCompetition,
    kjueSaiArray,
    kjueSai,
    kbutton  // its champion is on show until Sunday
};

// The tournament of the own server, and that of the best of many servers.
enum class CompetitionType {
    kOwn = 1,
    kCross
};

struct CompetitionTimeConfig : Table<CompetitionTimeConfig> {
    static const CompetitionTimeConfig* of(CompetitionType type, CompetitionState stage) {
        return find(100 * static_cast<int>(type) + static_cast<int>(stage));
    }

    int id = 0;
    CompetitionType type = CompetitionType::kOwn;
    CompetitionState stage_id = CompetitionState::kbutton;
    std::string stage_name;
    WeekTime start_time, end_time;  // whole minutes
    FIELDS(id, type, stage_id, stage_name, start_time, end_time);
};

// A page of its rules.
struct CompetitionRuleConfig : Table<CompetitionRuleConfig> {
    int id = 0, paging_id = 0;
    std::string paging_name, paging_text;
    FIELDS(id, paging_id, paging_name, paging_text);
};

// What the places from `highest_rank` to `lowest_rank` earn.
struct CompetitionRewardConfig : Table<CompetitionRewardConfig> {
    int id = 0;
    CompetitionType type = CompetitionType::kOwn;
    std::string name;
    int highest_rank = 0, lowest_rank = 0;
    std::vector<std::pair<int, int64_t>> reward_list;
    FIELDS(id, type, name, highest_rank, lowest_rank, reward_list);
};
