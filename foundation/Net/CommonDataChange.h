#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

// The argument of the events "common_data_" and a manager's name.
struct CommonDataChange {
    std::vector<std::string> fieldList;
    std::shared_ptr<const nlohmann::json> data;
};
