#pragma once

#include <nlohmann/json.hpp>

#include "Activity/ActivityRows.h"

// The tasks of all activities that have some.
struct OpenTaskConfig : ActivityRow, Table<OpenTaskConfig> {
    int open_num = 0;              // the day of the activity on which it opens; 0 for none
    int progress = 0;              // the target
    ProgressType progress_type{};  // what the server counts
    int key1 = 0;
    nlohmann::json guide_data;   // a hint that leads there; it goes before the panel
    nlohmann::json panel;        // where it is done: {"name": "Stage.StagePanel", "arg": {...}}
    std::string guide, warming;  // what the guide says; without a way: what to do
    MORE_FIELDS(ActivityRow, open_num, progress, progress_type, key1, guide_data, panel, guide, warming);
};

// What the tokens that tasks give are worth, day by day.
struct OpenTaskExchangeConfig : ActivityExchangeRow, Table<OpenTaskExchangeConfig> {
    int open_num = 0;  // the day of the activity from which it is open
    MORE_FIELDS(ActivityExchangeRow, open_num);
};
