/*
 * Works out when each row of the event table is shown and remembers which war pages the player
 * opened today. The constructor turns a row into a start and an end, and getState compares them
 * with the server's time on each call. Periods of wars come from functions that TrailerWindow
 * objects register by name, so these must exist before an entry is built. getList builds new
 * entries on each call, so a kept list doesn't follow later changes of the periods.
 */
#include "EventBook/ActivityTrailer.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <tuple>

#include "Activity/ActivityManager.h"
#include "Metadatas/Table.h"
#include "Player/GamePlayer.h"
#include "Player/SecondsUntil.h"
#include "Util/Record.h"
#include "Util/ServerDate.h"
#include "platform/Files.h"

REGISTER_TABLE(EventListConfig);

namespace {
// Returns the name of the local file that stores when the player last opened the page of the emperor war or the rescue
// war. Null for other pages.
const char* recordOf(int id) {
    return id == ActivityTrailer::kEmperorWar  ? "loginServerTimeKing"
           : id == ActivityTrailer::kRescueWar ? "loginServerTimeQW"
                                               : nullptr;
}

// The map is created on first use, so a static TrailerWindow in another source file can register
// itself whatever the order of initialization.
std::map<std::string, TrailerWindow::Find>& windows() {
    static std::map<std::string, TrailerWindow::Find> all;
    return all;
}
}  // namespace

TrailerWindow::TrailerWindow(const std::string& check, Find find) { windows()[check] = std::move(find); }

ActivityTrailer::ActivityTrailer(const EventListConfig& config) : m_config(&config) {
    const GamePlayer& player = GamePlayer::instance();
    // A positive interval_day takes precedence over etype. With 7 days the entry runs from 7 *
    // kDaySeconds before the merge until the merge. Without a merge time both fields stay 0, which
    // getState reports as kInvalid.
    if (config.interval_day > 0) {
        const auto reference = config.interval_check == "merge" ? player.getMergeServTime() : std::nullopt;
        if (!reference) return;
        m_startTime = *reference - config.interval_day * kDaySeconds;
        m_endTime = *reference;
    } else if (config.etype == EventListConfig::kWar) {
        const auto window = windows().find(config.interval_check);
        if (window != windows().end()) std::tie(m_startTime, m_endTime) = window->second();
    } else if (config.etype == EventListConfig::kActivity) {
        const ActivityBase* activity = ActivityManager::instance().getActivity(config.act_id);
        if (!activity) return;
        // The start is the current time, so the entry runs at once and ends when the activity
        // begins.
        m_startTime = player.getServerTime();
        m_endTime = activity->getStartTime();
    } else if (config.etype == EventListConfig::kFixed) {
        m_startTime = config.start_time;
        m_endTime = config.end_time;
    }
}

ActTrailerState ActivityTrailer::getState() const {
    const int64_t now = serverTime();
    // Two negative times mean an entry without limits. This test must come first, because the next
    // one would call such an entry over.
    if (m_startTime < 0 && m_endTime < 0) return ActTrailerState::kUpdating;
    if (now > m_endTime) return ActTrailerState::kInvalid;
    return now < m_startTime ? ActTrailerState::kNotOpen : ActTrailerState::kUpdating;
}

int64_t ActivityTrailer::getLeftTime() const { return secondsUntil(m_endTime); }

bool ActivityTrailer::isNew() const {
    const char* record = recordOf(getId());
    const bool isLive = isRunning() || (getId() == kEmperorWar && getState() == ActTrailerState::kNotOpen);
    // A missing record counts as time 0, a day in 1970, so a page that was never opened is new.
    return record && isLive && !isSameDay(Record::valueOr<int64_t>(Files::loadRecord(record), "time", 0), serverTime());
}

void ActivityTrailer::setSeen() const {
    if (const char* record = recordOf(getId())) Files::saveRecord(record, {{"time", serverTime()}});
}

std::vector<ActivityTrailer> ActivityTrailer::getList() {
    std::vector<ActivityTrailer> list;
    for (const EventListConfig& row : EventListConfig::rows()) {
        const ActivityTrailer entry(row);
        const bool isAhead = row.id == kEmperorWar && entry.getState() == ActTrailerState::kNotOpen;
        if ((entry.isRunning() && row.id != kLegionWar) || isAhead) list.push_back(entry);
    }
    return list;
}
