/*
 * Holds the state of one strategy and decides whether the player can use it on a city. Fixed
 * values come from the config row, updateInfo() brings the uses and the cooldown, and addEntry()
 * and removeEntry() maintain one entry per city. Times are stored as end times and turned into
 * remaining seconds when asked for, so no tick is needed. isCanUseOnCity() tests the player's own
 * conditions before checkCity() looks at the map.
 */
#include "LegionWar/LegionStrategy.h"

#include <algorithm>
#include <cmath>

#include "Item/ItemUtil.h"
#include "LegionWar/LegionMapManager.h"
#include "Player/GamePlayer.h"
#include "Player/SecondsUntil.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/legiontype.pb.h"
#include "shared/war/LegionWarCosts.h"
#include "shared/war/StrategyRules.h"

// The description of a legion strategy can contain its duration in minutes and, after it, its strength in percent.
std::string LegionWarPlanConfig::getEffect() const {
    // Rounds because a share such as 0.29 times 100 lies slightly below 29 in floating point, and
    // cutting it off would show 28. A hold time of 1800 seconds becomes 30 minutes.
    const double share = arg.empty() ? 0 : arg.front();
    return Serialize::format("LegionPlans_brings_" + std::to_string(id), hold_time / 60, std::lround(share * 100));
}

void LegionStrategy::reset() {
    m_cdEndTime = 0;
    m_useCount = m_count = 0;
    m_entrys.clear();
}

LegionStrategyType LegionStrategy::getId() const { return static_cast<LegionStrategyType>(m_config.id); }
const std::string& LegionStrategy::getName() const { return m_config.name; }
std::string LegionStrategy::getEffect() const { return m_config.getEffect(); }
std::string LegionStrategy::getIcon() const { return ItemUtil::getIconImage(m_config.id); }
int LegionStrategy::getCost() const { return m_config.cost; }
int LegionStrategy::getHoldTime() const { return m_config.hold_time; }
int LegionStrategy::getUseCDTime() const { return m_config.cd_time; }
int LegionStrategy::getUseMaxTime() const { return m_config.max_time; }
bool LegionStrategy::canShowEffect() const { return m_config.is_effect; }

int64_t LegionStrategy::getLeftUseCDTime() const { return secondsUntil(m_cdEndTime); }
int64_t LegionStrategy::getClearCDCost() const { return LegionWarCosts::strategyPrice(getLeftUseCDTime()); }
// can_use_time counts from the start of the war and isn't a time of day.
bool LegionStrategy::isUseTimeArrived() const { return serverTime() >= m_map.getStartTime() + m_config.can_use_time; }
bool LegionStrategy::isPowerEnough() const {
    const LegionMapRole* role = m_map.getRole(GamePlayer::instance().getPlayerID());
    // Without a role on the map the player has no post, so the answer is no.
    return role && std::ranges::count(m_config.use_power, role->getLegionOffice()) > 0;
}

int64_t LegionStrategy::getLeftHoldTime(int cityId) const {
    return secondsUntil(valueIn(m_entrys, cityId).holdEndTime);
}
int64_t LegionStrategy::getUsedLegionId(int cityId) const { return valueIn(m_entrys, cityId).legionId; }
bool LegionStrategy::getUsedLegionIdIsOur(int cityId) const { return m_map.isOurs(getUsedLegionId(cityId)); }

LegionStrategy::Answer LegionStrategy::isCanUseOnCity(const LegionCity& city) const {
    // The first condition that fails supplies the text. A player without the right post hears
    // about that, even if the strategy is cooling down as well.
    const auto no = [](const char* key) { return Answer{false, Serialize::text(key)}; };
    if (!isPowerEnough()) return no("legion_junce_power");
    if (!isUseTimeArrived()) return no("legion_junce_early");
    if (m_count <= 0) return no("legion_junce_used");
    if (getLeftUseCDTime() > 0) return no("legion_junce_cooling");
    return checkCity(city);
}

LegionStrategy::Answer LegionStrategy::checkCity(const LegionCity& city) const {
    // Counts the city itself, too.
    const auto countAround = [&](int steps, bool ours) {
        // Ids without a city count in neither case. With ours set to false, the target itself is
        // part of the count if it isn't ours.
        return static_cast<int>(
            std::ranges::count_if(MapPath::getAroundCityList(m_map, city.getId(), steps),
                                  [&](int id) { return m_map.getCity(id) && m_map.getCity(id)->isOur() == ours; }));
    };
    // The same argument serves getEffect() as a share and this method as a number of steps. A
    // fraction such as 0.15 is cut to 0 steps here.
    const int reach = m_config.arg.empty() ? 0 : static_cast<int>(m_config.arg.front());
    // The result is a text key, or null if nothing speaks against the use. The reach goes into the
    // text as its argument.
    const char* reason = getStrategyRefusal({.isOwn = city.isOur(),
                                             .isNeutral = city.getLegionId() == 0,
                                             .isFighting = city.isFighting(),
                                             .isProtected = city.isInProtected(),
                                             .isImprisoned = city.isImprisoned(),
                                             .isUsed = isUsedOnCity(city.getId()),
                                             .ownNear = countAround(reach, true),
                                             .othersBeside = countAround(1, false)},
                                            getId());
    return reason ? Answer{false, Serialize::format(reason, reach)} : Answer{};
}

bool LegionStrategy::updateInfo(const msg::legionjuncetype& info) {
    const int useCount = Number::toCount(info.use_count()), count = Number::toCount(info.count());
    // Must be compared before the assignments below, which overwrite the old values.
    const bool isNew = m_cdEndTime != info.cd_endtime() || m_useCount != useCount || m_count != count;
    m_cdEndTime = info.cd_endtime();
    m_useCount = useCount;
    m_count = count;
    return isNew;
}

void LegionStrategy::addEntry(const msg::legionjunce& entry) {
    // Entries without a city are skipped, because the map is keyed by city. A new use in the same
    // city overwrites the old entry together with its id, on which removeEntry() relies.
    if (entry.city_id() > 0)
        m_entrys[static_cast<int>(entry.city_id())] = {entry.id(), entry.group_id(), entry.hold_endtime()};
}

bool LegionStrategy::removeEntry(const msg::legionjunce& entry) {
    const auto known = m_entrys.find(static_cast<int>(entry.city_id()));
    // An id of 0 removes the city's entry whatever its id. Another id must match, or the late end
    // of a replaced use would delete its successor.
    if (known == m_entrys.end() || (entry.id() != 0 && entry.id() != known->second.id)) return false;
    m_entrys.erase(known);
    return true;
}
