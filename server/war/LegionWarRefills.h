#pragma once

#include <cstdint>
#include <map>

#include "proto/LegionMap.pb.h"
#include "war/WarMap.h"

class LegionWar;

// Formations of the legion war get their soldiers in barracks (补兵), which takes time and silver. Meanwhile they can
// neither march nor defend a city.
class LegionWarRefills {
public:
    explicit LegionWarRefills(LegionWar& war) : m_war(war) {}
    void tick();
    void begin(WarFighter& self, const msg::msgc13005& request);  // sends its reply itself, before the changes
    void cancel(WarFighter& self, const msg::msgc13006& request, msg::msgs13006& reply);
    void speedUp(WarFighter& self, const msg::msgc13007& request, msg::msgs13007& reply);
    void dismiss(WarFighter& self, const msg::msgc13012& request, msg::msgs13012& reply);  // returns the soldiers
    void forget(int64_t troopId) { m_refills.erase(troopId); }  // the barracks and the formation's soldiers are lost

private:
    struct Refill {
        int64_t coins = 0, soldiers = 0;  // what the player and the barracks have paid
        int cityId = 0;
        FIELDS(coins, soldiers, cityId);
    };
    void end(WarFighter& self, const msg::legiontroop& filled, bool isDone);

    LegionWar& m_war;
    std::map<int64_t, Refill> m_refills;  // by troop

public:
    FIELDS(m_refills);
};
