#pragma once

#include <cstdint>
#include <vector>

#include "proto/LegionMap1.pb.h"
#include "war/WarMap.h"

class LegionWar;

// The war box (战场宝匣) is first announced and then appears in several cities. When it disappears, each player who has
// entered the war gets its contents for each of these cities that his legion owns.
class LegionWarBox {
public:
    explicit LegionWarBox(LegionWar& war) : m_war(war) {}
    void tick();
    void show(WarFighter&, const msg::msgc13064&, msg::msgs13064& reply) { describe(reply); }
    void addTo(msg::legionmap& map) const;

private:
    void describe(msg::msgs13064& out) const;

    LegionWar& m_war;
    int m_box = 0;  // a row of LegionWarBoxConfig; 0 before the announcement and after the end
    std::vector<int64_t> m_boxCities;

public:
    FIELDS(m_box, m_boxCities);
};
