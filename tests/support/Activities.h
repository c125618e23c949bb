#pragma once

#include <cstdint>
#include <string>

// An activity in the server's list of those that run, msgs12009. Below 0 it has no limit.
inline std::string listed(int id, int64_t start = -1, int64_t end = -1) {
    return "activity_time_list { activity_id: " + std::to_string(id) + " start_time: " + std::to_string(start) +
           " end_time: " + std::to_string(end) + " } ";
}
