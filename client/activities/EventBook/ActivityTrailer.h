#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "EventDispatcher.h"
#include "Metadatas/TableRows.h"

// The player has opened a page of the event book, or has logged in.
inline constexpr Event<> activity_trailer_state_changed{"activity_trailer_state_changed"};

// The entries of the event book (事件簿), which announce wars, activities and a merge of servers.
struct EventListConfig : Table<EventListConfig> {
    enum Type {
        kWar = 1,       // with a countdown
        kActivity = 2,  // shown until the activity begins
        kFixed = 3
    };
    struct Page {
        std::string cs, bg;  // layout and picture
        FIELDS(cs, bg);
    };
    int id = 0, etype = 0, act_id = 0;
    Page ui_file;
    std::string name, rule_dot_title, rule_text, rule_time_desc, reward_dot_title, reward_desc;
    int64_t start_time = 0, end_time = 0;
    int interval_day = 0;  // only with "merge": the entry begins this many days before the merge of the servers
    // "merge": the merge of servers; "legion", "emperor", "rescue": the kind of war, see TrailerWindow.
    std::string interval_check;
    FIELDS(id, etype, act_id, ui_file, name, rule_dot_title, rule_text, rule_time_desc, reward_dot_title, reward_desc,
           start_time, end_time, interval_day, interval_check);
};

// Registers the function that returns the period of a war's entry in the event book: the week before the first preview
// of this war on the server. `check` is the name in the column interval_check:
//
//   static const TrailerWindow rescue("rescue", [] { return std::pair(start, end); });
struct TrailerWindow {
    using Find = std::function<std::pair<int64_t, int64_t>()>;  // returns start and end in server time
    TrailerWindow(const std::string& check, Find find);
};

enum class ActTrailerState {
    kInvalid = 0,  // over, or without a date
    kNotOpen = 1,
    kUpdating = 2
};

// An entry of the event book. Its start and end are calculated in the constructor.
class ActivityTrailer {
public:
    static constexpr int kLegionWar = 8, kEmperorWar = 9, kRescueWar = 10;

    explicit ActivityTrailer(const EventListConfig& config);
    const EventListConfig& getConfig() const { return *m_config; }
    int getId() const { return m_config->id; }
    ActTrailerState getState() const;
    bool isRunning() const { return getState() == ActTrailerState::kUpdating; }
    int64_t getLeftTime() const;

    // True if the entry is for the emperor war or the rescue war, the book shows it now, and the player hasn't opened
    // its page today.
    bool isNew() const;
    void setSeen() const;

    // Returns the entries that the book shows now. The entry of the emperor war appears even before its period, and the
    // entry of the legion war never appears.
    static std::vector<ActivityTrailer> getList();

private:
    const EventListConfig* m_config;
    int64_t m_startTime = 0, m_endTime = 0;
};
