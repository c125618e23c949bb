/*
 * Copies messages about legions and their lords into the state that the getters return. A legion's
 * message replaces its whole list of lords, while updateRole changes or adds a single one. Which
 * cities a legion owns is looked up in the map's cities, not stored here.
 */
#include "WarMap/LegionGroup.h"

#include <algorithm>

#include "Util/FindIn.h"
#include "Util/Number.h"
#include "WarMap/WarMap.h"
#include "proto/legiontype.pb.h"

void LegionMapRole::updateInfo(const msg::legionrole& info) {
    m_id = info.base().id();
    m_name = info.base().name();
    m_icon = static_cast<int>(info.base().icon());
    m_rankLevel = static_cast<int>(info.base().cur_rank_level());
    m_legionId = info.group_id();
    m_legionOffice = Number::toCount(info.group_office());
    m_jifen = Number::toAmount(info.score());
}

void LegionGroup::updateInfo(const msg::legiongroup& info) {
    m_id = info.group_id();
    m_name = info.group_name();
    m_title = info.group_title();
    m_jifen = Number::toAmount(info.group_jifen());
    m_mainCityId = static_cast<int>(info.main_city());
    m_silkBagNum = Number::toCount(info.trick_value());
    const LegionCity* mainCity = m_map.getCity(m_mainCityId);
    // Needs m_id and m_mainCityId from this message; a city that the map doesn't have counts as
    // not owned.
    m_hasMainCity = mainCity && mainCity->getLegionId() == m_id;
    // Drops lords missing from the message, so pointers from getRole don't survive an update.
    m_roles.clear();
    for (const msg::legionrole& role : info.role_list()) updateRole(role);
}

void LegionGroup::updateRole(const msg::legionrole& role) { m_roles[role.base().id()].updateInfo(role); }

const LegionMapRole* LegionGroup::getRole(int64_t id) const { return findIn(m_roles, id); }
int LegionGroup::getRoleCount(const std::function<bool(const LegionMapRole&)>& filter) const {
    return static_cast<int>(
        std::ranges::count_if(m_roles, [&](const auto& role) { return !filter || filter(role.second); }));
}

std::vector<const LegionCity*> LegionGroup::getCityOwned() const {
    std::vector<const LegionCity*> owned;
    for (const auto& [id, city] : m_map.getAllCitys()) {
        if (city->getLegionId() == m_id) owned.push_back(city.get());
    }
    return owned;
}
// The flag decides, not the present owner: addCity only ever sets it, so a main city lost later is
// still returned.
const LegionCity* LegionGroup::getMainCity() const { return m_hasMainCity ? m_map.getCity(m_mainCityId) : nullptr; }
