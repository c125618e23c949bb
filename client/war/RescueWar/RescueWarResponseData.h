#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Fields.h"
#include "shared/war/WarCalendar.h"

// A ranking of legions by the number of members who have responded. No message contains it yet.
struct RescueWarResponses {
    struct Legion {
        int64_t group_id = 0;
        std::string group_name;
        int times = 0;
        int64_t power = 0;
        FIELDS(group_id, group_name, times, power);
    };
    std::vector<Legion> rescuermperor_group_list;  // sorted by rank
    int64_t last_week_win_id = 0;
    int signupflag = 0;  // 1: the player has responded
    FIELDS(rescuermperor_group_list, last_week_win_id, signupflag);
};

// The state of the registration for the rescue war: the ranking of the legions, which of them fight, and whether the
// player can still respond. No screen uses this class.
class RescueWarResponseData {
public:
    struct Entry {
        int rank = 0;
        int64_t id = 0;
        std::string name;
        int responses = 0;
        int64_t power = 0;
        bool isLastWinner = false;  // has won last week's war
        FIELDS(rank, id, name, responses, power, isLastWinner);
    };
    enum class State {
        kFree = 0,         // the player can respond
        kUnqualified = 1,  // the player's legion isn't in the ranking
        kLastWinner = 2,   // the player's legion has won last week's war
        kResponded = 3
    };

    void handleMsg(const RescueWarResponses& list);
    const std::vector<Entry>& getRank() const { return m_legions; }
    // Returns the ranking of the legions. From the phase kGroup on, returns only the legions that fight.
    std::vector<Entry> getRankByPhase(EntrantState phase) const;
    const Entry* getMyRank() const;  // null if the player's legion isn't in the ranking
    State getResponseState() const;
    bool isHasQuaFight() const;  // the player's legion is one of those that fight

private:
    std::vector<Entry> m_legions;
    bool m_hasResponded = false;
};
