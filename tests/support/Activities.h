#pragma once

#include <cstdint>
#include <string>

// Returns an entry for the list of running activities (msgs12009). Negative times mean no limit.
inline std::string listed(int id, int64_t start = -1, int64_t end = -1) {
    return "activity_time_list { activity_id: " + std::to_string(id) + " start_time: " + std::to_string(start) +
           " end_time: " + std::to_string(end) + " } ";
}
