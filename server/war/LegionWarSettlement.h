#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <vector>

#include "war/WarMap.h"

class LegionWar;

// The result of a legion war (结算). Each player who has entered the war gets his rewards by mail, and sees the result
// at once or at his next login.
class LegionWarSettlement {
public:
    explicit LegionWarSettlement(LegionWar& war) : m_war(war) {}
    void pay();  // for all players, when the war is over
    // Sends the result to a player who hasn't received it yet, if he is online.
    void sendResult(const WarFighter& self);

private:
    using Worth = std::function<int64_t(const msg::legionrole&)>;
    void pay(const WarFighter& self);
    void payRankings(const WarFighter& self);
    void payPlaceOfLegion(const WarFighter& self);
    int placeOfLegion(const WarFighter& self) const;
    // Returns the player's rank among all lords, sorted by `worth`. Returns 0 if his own worth is 0.
    int placeOf(const WarFighter& self, const Worth& worth) const;
    std::vector<msg::legionrole> rank(const Worth& worth) const;

    LegionWar& m_war;
    std::set<int64_t> m_waiting;  // players who still have to get the result

public:
    FIELDS(m_waiting);
};
