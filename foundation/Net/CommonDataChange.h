#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

// The argument of the events with which MessageConvertor reports a change of a manager's data. The name of the event is
// "common_data_" and the manager's name.
struct CommonDataChange {
    std::vector<std::string> fieldList;          // path of the changed value
    std::shared_ptr<const nlohmann::json> data;  // the new value
};
