/*
 * Reads activity tables and answers which rows and tabs apply. The tab rows of an activity are
 * first collected by number, then turned into keys such as "19@2", which ActivityTab::of() splits
 * again.
 */
#include "shared/activities/ActivityUtil.h"

#include <cstdlib>
#include <nlohmann/json.hpp>

#include "Metadatas/Table.h"
#include "shared/activities/ActivityRow.h"

REGISTER_TABLE(ActivityTypeConfig);
REGISTER_TABLE(ActivityTimeConfig);
REGISTER_TABLE(ActivityUIRuleConfig);

void from_json(const nlohmann::json& json, ActDirtyReasons& reasons) {
    using namespace ActDirtyReasonType;
    static const std::map<std::string, int> kNames{{"kAllWays", kAllWays},
                                                   {"kRecharge", kRecharge},
                                                   {"kTime", kTime},
                                                   {"kDay", kDay},
                                                   {"kLevel", kLevel},
                                                   {"kRankLevel", kRankLevel},
                                                   {"kItemUpdate", kItemUpdate},
                                                   {"kCostDiamond", kCostDiamond}};
    // A number is taken as the finished bits. Otherwise the names are combined: ["kLevel",
    // "kAllWays"] gives 16 | 1 = 17.
    reasons.bits = json.is_number() ? json.get<int>() : 0;
    if (json.is_number()) return;
    for (const std::string name : json) reasons.bits |= kNames.at(name);  // throws an exception for an unknown name
}

bool ActivityRow::isSuitable(int activityId, int level) const {
    if (activity_id > 0 && activity_id != activityId) return false;
    // With the limits 10 and 20, level 25 fails; the default limits 0 and 0 let every level pass.
    return ActivityUtil::isForLevel(level, level_limit.first, level_limit.second);
}

ActivityTab ActivityTab::of(const std::string& key) {
    const size_t at = key.find('@');
    // atoi stops at the '@', so "19@2" gives 19 and 2, and "19" gives index 0.
    return {std::atoi(key.c_str()), at == std::string::npos ? 0 : std::atoi(key.c_str() + at + 1)};
}

std::string ActivityTab::key() const {
    return std::to_string(activityId) + (index > 0 ? "@" + std::to_string(index) : "");
}

std::map<int, const ActivityUIRuleConfig*> ActivityUtil::getUIConfigList(int activityId) {
    std::map<int, const ActivityUIRuleConfig*> tabs;
    for (const ActivityUIRuleConfig& row : ActivityUIRuleConfig::rows()) {
        // The map sorts the tabs by priority. If two valid rows share a priority, the later one
        // replaces the earlier.
        if (row.act_id == activityId && row.valid > 0) tabs[row.priority] = &row;
    }
    return tabs;
}

std::vector<std::string> ActivityUtil::getUIStrList(int activityId) {
    std::vector<std::string> keys;
    // Rows with ui_type 0 give the bare activity id, so several of them repeat the same key.
    for (const auto& [index, row] : getUIConfigList(activityId))
        keys.push_back(ActivityTab{activityId, row->ui_type > 0 ? index : 0}.key());
    return keys;
}
