/*
 * Keeps the running strategies and the possession of the capital, and hands them out as a fixed
 * number of slots. Messages arrive through addEntry() and removeEntry(), setSeizedCity() switches
 * the separate entry for the capital, and a tick drops strategies whose time is over. Each change
 * ends in onLegionStateEntryChanged(), after the list is up to date, so an observer can call
 * getEntryList() from there.
 */
#include "LegionWar/LegionStateEntry.h"

#include <algorithm>

#include "Item/ItemUtil.h"
#include "LegionWar/LegionMapManager.h"
#include "Player/SecondsUntil.h"
#include "proto/legiontype.pb.h"

namespace {
constexpr int kSeizedCityItem = 51009;  // row of ItemConfig
constexpr int kCapital = 149;           // row of LegionCityConfig
}  // namespace

std::string LegionStateEntry::getCityName() const { return LegionMapManager::instance().getCityName(cityId); }
std::string LegionStateEntry::getIcon() const { return ItemUtil::getIconImage(type); }

int64_t LegionStateEntry::getMaxHoldTime() const {
    // The capital has no end time. Here and in getLeftHoldTime() it gets 1, so that a test for
    // time left above 0 treats it as active.
    if (entryType == LegionStateEntryType::kSeizedCity) return 1;
    const auto row = LegionWarPlanConfig::find(type);
    return row ? row->hold_time : 0;
}
int64_t LegionStateEntry::getLeftHoldTime() const {
    if (entryType == LegionStateEntryType::kSeizedCity) return 1;
    return secondsUntil(holdEndTime);
}

LegionStateEntryController::Slots LegionStateEntryController::getEntryList() const {
    Slots slots;
    size_t count = 0;
    if (m_seizedCity) slots[count++] = m_seizedCity;
    // Walks from the newest entry to the oldest. If the capital takes a slot, five remain, so the
    // oldest of six strategies is left out until another one ends.
    for (auto entry = m_entries.rbegin(); entry != m_entries.rend() && count < slots.size(); ++entry)
        slots[count++] = *entry;
    return slots;
}

bool LegionStateEntryController::isJunceEffectInLegion(LegionStrategyType type) const {
    // Searches m_entries and not the slots, so a strategy without a slot still counts. The time is
    // tested because an expired entry can remain until the next tick.
    return std::ranges::any_of(m_entries, [&](const LegionStateEntry& entry) {
        return entry.type == static_cast<int>(type) && m_map.isOurs(entry.legionId) && entry.getLeftHoldTime() > 0;
    });
}

bool LegionStateEntryController::addEntry(const msg::legionjunce& info) {
    const LegionStateEntry added{.type = static_cast<int>(info.type()),
                                 .cityId = static_cast<int>(info.city_id()),
                                 .id = info.id(),
                                 .legionId = info.group_id(),
                                 .holdEndTime = info.hold_endtime()};
    const LegionCity* city = m_map.getCity(added.cityId);
    if (!m_map.isOurs(added.legionId) && !(city && city->isOur())) return false;
    const auto known = std::ranges::find_if(m_entries, [&](const auto& entry) { return entry.isSame(added); });
    if (known != m_entries.end()) {
        // A repeated message with the same end time changes nothing. With another end time, the
        // old entry is removed and the new one goes to the back, which makes it the newest.
        if (known->holdEndTime == added.holdEndTime) return false;
        m_entries.erase(known);
    }
    m_entries.push_back(added);
    notifyObservers(&LegionStateObserver::onLegionStateEntryChanged);
    return true;
}

bool LegionStateEntryController::removeEntry(const msg::legionjunce& info) {
    const bool isGone = std::erase_if(m_entries, [&](const LegionStateEntry& entry) {
                            return entry.type == info.type() && entry.cityId == info.city_id() &&
                                   (info.id() == 0 || info.id() == entry.id);
                        }) > 0;
    if (isGone) notifyObservers(&LegionStateObserver::onLegionStateEntryChanged);
    return isGone;
}

void LegionStateEntryController::setSeizedCity(bool isOurs) {
    if (m_seizedCity.has_value() == isOurs) return;
    m_seizedCity.reset();
    if (isOurs)
        m_seizedCity = {.entryType = LegionStateEntryType::kSeizedCity,
                        .type = kSeizedCityItem,
                        .cityId = kCapital,
                        .legionId = m_map.getMyLegionId()};
    notifyObservers(&LegionStateObserver::onLegionStateEntryChanged);
}

void LegionStateEntryController::cleanup() {
    m_entries.clear();
    m_seizedCity.reset();
    notifyObservers(&LegionStateObserver::onLegionStateEntryChanged);
}

void LegionStateEntryController::everySecond() {
    // The capital isn't in m_entries and so can't expire here.
    const auto isOver = [](const LegionStateEntry& entry) { return entry.getLeftHoldTime() == 0; };
    if (std::erase_if(m_entries, isOver) > 0) notifyObservers(&LegionStateObserver::onLegionStateEntryChanged);
}
