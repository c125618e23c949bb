#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// The event book: what goes on every week, and the wars to come.
struct EventListConfig : Table<EventListConfig> {
    enum Type {
        kWar = 1,       // with a countdown
        kActivity = 2,  // until an activity begins
        kFixed = 3
    };
    struct Page {
        std::string cs, bg;  // its layout and its picture
        FIELDS(cs, bg);
    };
    int id = 0, etype = 0, act_id = 0;
    Page ui_file;
    std::string name, rule_dot_title, rule_text, rule_time_desc, reward_dot_title, reward_desc;
    int64_t start_time = 0, end_time = 0;
    int interval_day = 0;        // so many days before that of interval_check
    std::string interval_check;  // "merge" of the servers; the preview of a war: "legion", "emperor", "rescue"
    FIELDS(id, etype, act_id, ui_file, name, rule_dot_title, rule_text, rule_time_desc, reward_dot_title, reward_desc,
           start_time, end_time, interval_day, interval_check);
};

// When a war is announced. The feature that knows it brings it, by the name that the rows of the war have in
// interval_check:
//
//   static const TrailerWindow legion("legion", [] { return previewOf(GameMapType::kLegionMap); });
struct TrailerWindow {
    using Find = std::function<std::pair<int64_t, int64_t>()>;  // its start and its end, in server seconds
    TrailerWindow(const std::string& check, Find find);
};

enum class ActTrailerState {
    kInvalid = 0,  // over
    kNotOpen = 1,
    kUpdating = 2
};

// An entry of the book. Its window is worked out when it is made.
class ActivityTrailer {
public:
    static constexpr int kLegionWar = 8, kEmperorWar = 9, kRescueWar = 10;

    explicit ActivityTrailer(const EventListConfig& config);
    const EventListConfig& getConfig() const { return *m_config; }
    int getId() const { return m_config->id; }
    ActTrailerState getState() const;
    bool isRunning() const { return getState() == ActTrailerState::kUpdating; }
    int64_t getLeftTime() const;

    // A war whose page the player has not looked at today.
    bool isNew() const;
    void setSeen() const;

    // What the book shows now.
    static std::vector<ActivityTrailer> getList();

private:
    const EventListConfig* m_config;
    int64_t m_startTime = 0, m_endTime = 0;
};
