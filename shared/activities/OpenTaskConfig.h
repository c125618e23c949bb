#pragma once

#include <nlohmann/json.hpp>

#include "shared/activities/ActivityRow.h"

// The tasks of activities, such as the opening goals (开服目标).
struct OpenTaskConfig : ActivityRow, Table<OpenTaskConfig> {
    int open_num = 0;              // the day of the activity on which the task opens; 0: no certain day
    int progress = 0;              // the number that completes the task
    ProgressType progress_type{};  // what the server counts
    int key1 = 0;
    nlohmann::json guide_data;   // empty in all rows, see MissionLink
    nlohmann::json panel;        // the screen to open: {"name": "Stage.StagePanel", "arg": {...}}
    std::string guide, warming;  // `guide` isn't used; `warming` says what to do if there is no screen
    MORE_FIELDS(ActivityRow, open_num, progress, progress_type, key1, guide_data, panel, guide, warming);
};

// The exchanges of the tokens that players get for tasks.
struct OpenTaskExchangeConfig : ActivityExchangeRow, Table<OpenTaskExchangeConfig> {
    int open_num = 0;  // the day of the activity on which the exchange opens
    MORE_FIELDS(ActivityExchangeRow, open_num);
};
