#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Fields.h"
#include "WarWeek/WarCalendar.h"

// The legions by how many of their members have responded.
struct RescueWarResponses {
    struct Legion {
        int64_t group_id = 0;
        std::string group_name;
        int times = 0;
        int64_t power = 0;
        FIELDS(group_id, group_name, times, power);
    };
    std::vector<Legion> rescuermperor_group_list;  // the first comes first
    int64_t last_week_win_id = 0;
    int signupflag = 0;  // 1: the player has responded, or may not
    FIELDS(rescuermperor_group_list, last_week_win_id, signupflag);
};

class RescueWarResponseData {
public:
    struct Entry {
        int rank = 0;
        int64_t id = 0;
        std::string name;
        int responses = 0;
        int64_t power = 0;
        bool isLastWinner = false;  // fights without responses
        FIELDS(rank, id, name, responses, power, isLastWinner);
    };
    enum class State {
        kFree = 0,  // the player may respond
        kUnqualified = 1,
        kLastWinner = 2,  // counts as responded
        kResponded = 3
    };

    void handleMsg(const RescueWarResponses& list);
    const std::vector<Entry>& getRank() const { return m_legions; }
    std::vector<Entry> getRankByPhase(EntrantState phase) const;  // from the grouping on only who fights
    const Entry* getMyRank() const;                               // null when the player's legion isn't in it
    State getResponseState() const;
    bool isHasQuaFight() const;  // his legion is among those that fight

private:
    std::vector<Entry> m_legions;
    bool m_hasResponded = false;
};
