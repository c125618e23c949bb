/*
 * Converts rewards from and to JSON; a missing count means 1, so [101] and {"id": 101} give one
 * item, while a missing id throws.
 */
#include "RewardItem.h"

#include <nlohmann/json.hpp>

void from_json(const nlohmann::json& json, RewardItem& item) {
    if (json.is_array()) {
        item = {json.at(0).get<int>(), json.size() > 1 ? json.at(1).get<int64_t>() : 1};
        return;
    }
    item.id = json.at("id").get<int>();
    item.count = json.value("count", json.value("num", int64_t{1}));
}

void to_json(nlohmann::json& json, const RewardItem& item) { json = {item.id, item.count}; }
