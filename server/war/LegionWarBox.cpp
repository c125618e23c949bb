/*
 * Moves the war box through its phases by the seconds since the start of the war, and mails its
 * contents to the owners of its cities when it disappears. The phase last handled is kept in m_box
 * and m_boxCities, which describe() and addTo() copy into the messages for the clients.
 */
#include "war/LegionWarBox.h"

#include <algorithm>
#include <iterator>

#include "Tables.h"
#include "war/LegionWarRules.h"

void LegionWarBox::tick() {
    const auto row = LegionWarBoxConfig::of(LegionWar::roomConfig(), 1);
    const int64_t past = now() - m_war.startTime();
    const bool isOn = past >= row->notice_time && past < row->settling_time;
    const bool isThere = isOn && past >= row->appear_time;
    // The two saved fields show the phase that was handled last, so a phase that lasts many ticks
    // is announced once.
    if (m_box == (isOn ? row->id : 0) && m_boxCities.empty() == !isThere) return;
    if (!isThere) {
        // The list is still empty when the box is first announced, so rewards are sent only at the
        // end. This must happen before the list is cleared below.
        for (const int64_t id : m_boxCities) {
            for (const auto& [legion, group] : m_war.legions())
                m_war.announce(
                    legion, "战场宝匣消失，" + m_war.cityName(id) + "由" + m_war.armyName(m_war.ownerOf(id)) + "据守");
            for (const WarFighter* player : m_war.playersOf(m_war.ownerOf(id)))
                player->mail("战场宝匣", "宝匣消失之时，我军据有" + m_war.cityName(id) + "，匣中之物随信送达。",
                             row->reward_item);
        }
    }
    m_box = isOn ? row->id : 0;
    m_boxCities.clear();
    if (isThere) {
        const std::vector<int> cities = knownIds<LegionCityConfig>(row->city_id);
        std::ranges::sample(cities, std::back_inserter(m_boxCities), row->num, m_war.random());
    }
    m_war.sendChanges();
    msg::msgs13064 push;
    describe(push);
    m_war.sendToAll(push);
}

void LegionWarBox::describe(msg::msgs13064& out) const {
    out.set_box_id(m_box);
    out.mutable_city_list()->Assign(m_boxCities.begin(), m_boxCities.end());
}

void LegionWarBox::addTo(msg::legionmap& map) const {
    map.set_box_id(m_box);
    map.mutable_box_city_list()->Assign(m_boxCities.begin(), m_boxCities.end());
}

namespace {

const LegionWarView views[]{{&LegionWar::box, &LegionWarBox::show}};

}  // namespace
