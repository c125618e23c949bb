#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "Activity/ActivityTypes.h"
#include "Metadatas/TableRows.h"
#include "Missions/MissionTypes.h"

// Bits of ActDirtyReasonType, which tables name: ["kLevel", "kAllWays"].
struct ActDirtyReasons {
    int bits = 0;
    operator int() const { return bits; }
};
void from_json(const nlohmann::json& json, ActDirtyReasons& reasons);

// Every activity. When one runs, the server says.
struct ActivityTypeConfig : Table<ActivityTypeConfig> {
    int id = 0;
    std::string name;
    int type = 0;  // its kind, with which rewards are asked for
    ActFreshMode fresh = ActFreshMode::kNormal;
    int title_type = 0;  // of its title picture; 0: in no hall
    int res_type = 0;
    ActDirtyReasons refresh_type;
    int cmd = 0, subcmd = 0, othercmd = 0;  // for its state, a reward, an exchange or unlocking
    std::string type_name, sub_type;        // the kind of a queue activity; another class in place of the kind's
    std::string panel, r_key;               // its own dialog; the button whose red dot it lights
    std::string csfile;                     // the layout of its page; with "Item", that of a row
    int priority = 0, open_level = 0;
    int audit = -1;  // from 0 on: hidden from a store's reviewers
    FIELDS(id, name, type, fresh, title_type, res_type, refresh_type, cmd, subcmd, othercmd, type_name, sub_type, panel,
           r_key, csfile, priority, open_level, audit);
};

// For whom an activity runs, and when it does before the server has said so.
struct ActivityTimeConfig : Table<ActivityTimeConfig> {
    int id = 0, level_min = 0;
    int64_t start_time = 0, end_time = 0;  // of the decree: days since the server opened
    FIELDS(id, level_min, start_time, end_time);
};

// The tabs of activities that have several, each with a page.
struct ActivityUIRuleConfig : Table<ActivityUIRuleConfig> {
    int id = 0, act_id = 0;
    std::string name, des;
    std::vector<ProgressType> filter_ids;  // the kinds of progress whose rows stand there; empty: all
    int valid = 0, priority = 0;           // its number, from 1
    int ui_type = 0;
    ActDirtyReasons refresh_type;
    std::string source, csfile;      // the page, and a layout in place of its own
    std::string url;                 // what a page of the web shows
    std::string data, package_data;  // what a partner's shop wants: from us, and from packages of their own
    FIELDS(id, name, act_id, filter_ids, valid, priority, ui_type, des, refresh_type, source, csfile, url, data,
           package_data);

    bool shows(ProgressType progressType) const {
        return filter_ids.empty() || std::ranges::count(filter_ids, progressType) > 0;
    }
};

// What a tab of a hall or a festival shows: an activity, or one of its own tabs. "19", "19@2".
struct ActivityTab {
    int activityId = 0, index = 0;
    static ActivityTab of(const std::string& key);
    std::string key() const;
};

namespace ActivityUtil {
// The valid tabs of an activity by their number; empty when it has no such.
std::map<int, const ActivityUIRuleConfig*> getUIConfigList(int activityId);
// Their keys.
std::vector<std::string> getUIStrList(int activityId);
// Whether a row for a band of levels is for a lord who had this one when the activity began. Without a band, or a
// level, it is.
constexpr bool isForLevel(int level, int low, int high) {
    const bool isBand = low > 0 && low <= high;
    return level <= 0 || !isBand || (low <= level && level <= high);
}
}  // namespace ActivityUtil
