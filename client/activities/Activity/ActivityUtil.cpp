/*
 * Binds table columns to the fields of activity rows, registers the tables, and converts between
 * tabs and their text keys. The key list is built from the valid tab rows of an activity, in the
 * order of their numbers.
 */
#include "Activity/ActivityUtil.h"

#include <cstdlib>

#include "Metadatas/Table.h"

void ActivityTypeConfig::bind(Columns<ActivityTypeConfig>& c) {
    using Row = ActivityTypeConfig;
    c("id", &Row::id)("name", &Row::name)("type", &Row::type)("fresh", &Row::fresh)("title_type", &Row::title_type);
    c("res_type", &Row::res_type)("refresh_type", &Row::refresh_type);
    c("cmd", &Row::cmd)("subcmd", &Row::subcmd)("othercmd", &Row::othercmd);
    c("type_name", &Row::type_name)("sub_type", &Row::sub_type)("panel", &Row::panel)("r_key", &Row::r_key);
    c("csfile", &Row::csfile);
    c("priority", &Row::priority)("open_level", &Row::open_level)("audit", &Row::audit);
}

void ActivityUIRuleConfig::bind(Columns<ActivityUIRuleConfig>& c) {
    using Row = ActivityUIRuleConfig;
    c("id", &Row::id)("name", &Row::name)("act_id", &Row::act_id)("filter_ids", &Row::filter_ids);
    c("valid", &Row::valid)("priority", &Row::priority)("ui_type", &Row::ui_type)("des", &Row::des);
    c("refresh_type", &Row::refresh_type)("source", &Row::source)("csfile", &Row::csfile);
    c("url", &Row::url);
}

REGISTER_TABLE(ActivityTypeConfig);
REGISTER_TABLE(ActivityTimeConfig);
REGISTER_TABLE(ActivityUIRuleConfig);

// "19@2" gives {19, 2}, since atoi stops at the "@". "19" gives index 0, and text without a
// leading number gives id 0.
ActivityTab ActivityTab::of(const std::string& key) {
    const size_t at = key.find('@');
    return {std::atoi(key.c_str()), at == std::string::npos ? 0 : std::atoi(key.c_str() + at + 1)};
}

// Index 0 is left out, so that of() reads the same tab back from the key.
std::string ActivityTab::key() const {
    return std::to_string(activityId) + (index > 0 ? "@" + std::to_string(index) : "");
}

std::map<int, const ActivityUIRuleConfig*> ActivityUtil::getUIConfigList(int activityId) {
    std::map<int, const ActivityUIRuleConfig*> tabs;
    for (const ActivityUIRuleConfig& row : ActivityUIRuleConfig::rows()) {
        // The map sorts the tabs by priority. If two valid rows of an activity share a priority,
        // the later one replaces the earlier.
        if (row.act_id == activityId && row.valid > 0) tabs[row.priority] = &row;
    }
    return tabs;
}

std::vector<std::string> ActivityUtil::getUIStrList(int activityId) {
    std::vector<std::string> keys;
    // A row without a positive ui_type stands for the activity itself and gets the plain key. For
    // activity 19, such a row and a second one with ui_type 1 and priority 2 give "19" and "19@2".
    for (const auto& [index, row] : getUIConfigList(activityId))
        keys.push_back(ActivityTab{activityId, row->ui_type > 0 ? index : 0}.key());
    return keys;
}
