#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"
#include "shared/war/WarCalendar.h"

// The stages of a tournament, in the order in which they take place.
enum class CompetitionState {
    kSignUp = 1,
    kSelection,  // after the sign-up (分组); players can only wait
    kArray,      // line-ups for the preliminaries
    kWaitFight,  // the preliminaries (海选)
    // Each level of the knockout has a stage for bets, a stage for line-ups and a stage for fights.
    // Sixteen lords fight for the places of the last eight (八强):
    kBaQiangCompetition,
    kBaQiangArray,
    kBaQiang,
    // Eight lords fight for the places of the last four (四强):
    kSiQiangCompetition,
    kSiQiangArray,
    kSiQiang,
    // The semi-finals (半决赛):
    kBanjueSaiCompetition,
    kBanjueSaiArray,
    kBanjueSai,
    // The final (决赛):
    kjueSaiCompetition,
    kjueSaiArray,
    kjueSai,
    kbutton  // after the final, until the sign-up of the next week
};

// The tournament of the own server, and the cross-server tournament.
enum class CompetitionType {
    kOwn = 1,
    kCross
};

struct CompetitionTimeConfig : Table<CompetitionTimeConfig> {
    static Found<CompetitionTimeConfig> of(CompetitionType type, CompetitionState stage) {
        return find(100 * static_cast<int>(type) + static_cast<int>(stage));
    }

    int id = 0;
    CompetitionType type = CompetitionType::kOwn;
    CompetitionState stage_id = CompetitionState::kbutton;
    std::string stage_name;
    WeekTime start_time, end_time;  // seconds are ignored
    FIELDS(id, type, stage_id, stage_name, start_time, end_time);
};

// A page in the dialog with the rules of the tournament.
struct CompetitionRuleConfig : Table<CompetitionRuleConfig> {
    int id = 0, paging_id = 0;
    std::string paging_name, paging_text;
    FIELDS(id, paging_id, paging_name, paging_text);
};

// The rewards for the places from `highest_rank` to `lowest_rank`.
struct CompetitionRewardConfig : Table<CompetitionRewardConfig> {
    int id = 0;
    CompetitionType type = CompetitionType::kOwn;
    std::string name;
    int highest_rank = 0, lowest_rank = 0;
    std::vector<std::pair<int, int64_t>> reward_list;
    FIELDS(id, type, name, highest_rank, lowest_rank, reward_list);
};
