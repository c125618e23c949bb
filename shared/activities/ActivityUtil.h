#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "Metadatas/TableRows.h"
#include "shared/activities/ActivityTypes.h"
#include "shared/activities/MissionTypes.h"

// Bits of ActDirtyReasonType. Tables contain their names: ["kLevel", "kAllWays"].
struct ActDirtyReasons {
    int bits = 0;
    operator int() const { return bits; }
};
void from_json(const nlohmann::json& json, ActDirtyReasons& reasons);

// All activities. The server decides when they run.
struct ActivityTypeConfig : Table<ActivityTypeConfig> {
    int id = 0;
    std::string name;
    int type = 0;  // sent with requests for rewards
    ActFreshMode fresh = ActFreshMode::kNormal;
    int title_type = 0;  // 0: not shown in ActivityPanel
    int res_type = 0;
    ActDirtyReasons refresh_type;
    // Numbers of the messages: `cmd` requests the state, `subcmd` takes a reward or draws a prize, and `othercmd`
    // exchanges items or unlocks something.
    int cmd = 0, subcmd = 0, othercmd = 0;
    // For queue activities (see ActivityBase.h): the name under which the class is registered. If `sub_type` isn't
    // empty, it selects the class instead.
    std::string type_name, sub_type;
    std::string panel, r_key;  // own dialog; button on the home screen that shows the red dot
    std::string csfile;        // layout of the page; with "Item" added, the layout of a row
    int priority = 0, open_level = 0;
    int audit = -1;  // 0 or more: hidden while a store reviews the game
    FIELDS(id, name, type, fresh, title_type, res_type, refresh_type, cmd, subcmd, othercmd, type_name, sub_type, panel,
           r_key, csfile, priority, open_level, audit);
};

// The lowest level of the lord, for activities that use ActivityBase::getStateForLevel().
struct ActivityTimeConfig : Table<ActivityTimeConfig> {
    int id = 0, level_min = 0;
    // Only the decree pass (政令) uses `start_time`: the pass stays closed for this many days after the server's
    // opening. Nothing uses `end_time`.
    int64_t start_time = 0, end_time = 0;
    FIELDS(id, level_min, start_time, end_time);
};

// The tabs of activities with several pages.
struct ActivityUIRuleConfig : Table<ActivityUIRuleConfig> {
    int id = 0, act_id = 0;
    std::string name, des;
    std::vector<ProgressType> filter_ids;  // types of progress that the tab shows; empty: all
    int valid = 0, priority = 0;           // `priority` is the number of the tab, from 1
    int ui_type = 0;
    ActDirtyReasons refresh_type;
    std::string source, csfile;      // the page, and a layout instead of the page's own
    std::string url;                 // address of a web page
    std::string data, package_data;  // parameters for a partner's web shop; `data` if LoginUtil::getPackageId() is 0
    FIELDS(id, name, act_id, filter_ids, valid, priority, ui_type, des, refresh_type, source, csfile, url, data,
           package_data);

    bool shows(ProgressType progressType) const {
        return filter_ids.empty() || std::ranges::count(filter_ids, progressType) > 0;
    }
};

// The content of a tab in a hall or festival: an activity ("19"), or a single page of an activity ("19@2").
struct ActivityTab {
    int activityId = 0, index = 0;
    static ActivityTab of(const std::string& key);
    std::string key() const;
};

namespace ActivityUtil {
// Returns the valid tabs of an activity by their number. Empty if ActivityUIRuleConfig contains none.
std::map<int, const ActivityUIRuleConfig*> getUIConfigList(int activityId);
// Returns the keys of an activity's valid tabs, see ActivityTab.
std::vector<std::string> getUIStrList(int activityId);
// True if a row with a range of levels is for a lord with this `level`. Also true if there is no range or no level.
constexpr bool isForLevel(int level, int low, int high) {
    const bool isBand = low > 0 && low <= high;
    return level <= 0 || !isBand || (low <= level && level <= high);
}
}  // namespace ActivityUtil
