/*
 * Looks up the legion strategies, sends the orders to use them or clear their waiting time, and
 * applies the server's changes to them. The strategies live in m_junces, keyed by type, while
 * m_states holds entries beside them, so both have to be updated together. Orders change nothing
 * locally: the entries change when the 13027 push arrives, and a strategy's own info changes with
 * 13032.
 */
#include "LegionWar/LegionMapManager.h"
#include "Net/Socket.h"
#include "Util/FindIn.h"
#include "proto/LegionMap.pb.h"

// The legion strategies (军策).

const LegionStrategy* LegionMapManager::getJunCe(LegionStrategyType type) const { return findIn(m_junces, type); }
// Takes the number as the server sends it. It may match no row of the config, so callers check the
// result for null.
LegionStrategy* LegionMapManager::findJunCe(int64_t type) {
    return findIn(m_junces, static_cast<LegionStrategyType>(type));
}

// The pointers refer to the entries of m_junces itself, so they show later changes and must not
// outlive the manager.
std::vector<const LegionStrategy*> LegionMapManager::getJunCeList() const {
    std::vector<const LegionStrategy*> list;
    for (const auto& [type, junce] : m_junces) list.push_back(&junce);
    return list;
}

LegionMapManager::CityStrategies LegionMapManager::getEffectJunCesInCity(int cityId) const {
    CityStrategies found;
    for (const auto& [type, junce] : m_junces) {
        if (!junce.canShowEffect() || !junce.isUsedOnCity(cityId)) continue;
        found.all.push_back(&junce);
        // Keeps the strategy that runs out soonest as first. With 120, 45 and 45 left, it is the
        // earlier of the two with 45. If no strategy works on the city, first stays as
        // CityStrategies sets it and all is empty.
        if (!found.first || junce.getLeftHoldTime(cityId) < found.first->getLeftHoldTime(cityId)) found.first = &junce;
    }
    return found;
}

bool LegionMapManager::isUsedOnCity(LegionStrategyType type, int cityId) const {
    const LegionStrategy* junce = getJunCe(type);
    return junce && junce->isUsedOnCity(cityId);
}
bool LegionMapManager::isUsedByOursOnCity(LegionStrategyType type, int cityId) const {
    const LegionStrategy* junce = getJunCe(type);
    // The legion is asked for only after the strategy is known to be in use on this city.
    return junce && junce->isUsedOnCity(cityId) && junce->getUsedLegionIdIsOur(cityId);
}

void LegionMapManager::onUseLegionJunCeRequest(int cityId, LegionStrategyType type) {
    Socket::instance().sendAndLock<msg::msgc13028>([&](auto& request) {
        request.set_city_id(cityId);
        request.set_type(static_cast<int>(type));
    });
}
void LegionMapManager::onClearJunceUseCDRequest(LegionStrategyType type) {
    Socket::instance().sendAndLock<msg::msgc13029>([&](auto& request) { request.set_type(static_cast<int>(type)); });
}

void LegionMapManager::listenToStrategies() {
    listen(&LegionMapManager::onLegionJunCeChangedNotify);
    // This push concerns a strategy as a whole, so observers get 0 as the city. They are told only
    // if updateInfo reports a change.
    listen<msg::msgs13032>([this](const auto& push) {
        LegionStrategy* junce = findJunCe(push.junce().type());
        if (junce && junce->updateInfo(push.junce()))
            notifyObservers(&WarMapObserver::onLegionJunCeChanged, junce->getId(), 0);
    });
    // Only confirms the order. The entry itself is added by onLegionJunCeChangedNotify.
    listenReply<msg::msgs13028>([this](const auto& reply) {
        notifyObservers(&WarMapObserver::onUseLegionJunCe, static_cast<LegionStrategyType>(reply.type()),
                        static_cast<int>(reply.city_id()));
    });
    listenReply<msg::msgs13029>([this](const auto& reply) {
        const auto type = static_cast<LegionStrategyType>(reply.type());
        if (getJunCe(type)) notifyObservers(&WarMapObserver::onClearJunceUseCD, type);
    });
}

void LegionMapManager::onLegionJunCeChangedNotify(const msg::msgs13027& push) {
    // Additions are applied before removals, and each entry is notified separately with its own
    // city.
    for (const msg::legionjunce& entry : push.update_entry_list()) {
        LegionStrategy* junce = findJunCe(entry.type());
        if (!junce) continue;
        // Each entry goes to the strategy and to m_states, just as when the map is loaded. Feeding
        // only one of them would make the two disagree.
        junce->addEntry(entry);
        m_states.addEntry(entry);
        notifyObservers(&WarMapObserver::onLegionJunCeChanged, junce->getId(), static_cast<int>(entry.city_id()));
    }
    for (const msg::legionjunce& entry : push.del_entry_list()) {
        LegionStrategy* junce = findJunCe(entry.type());
        if (!junce) continue;
        // An entry without a city is only in m_states.
        const bool isOnCity = junce->removeEntry(entry), isState = m_states.removeEntry(entry);
        // Both removals have run by this point. Joined in one condition with ||, the second would
        // be skipped whenever the first succeeded, leaving the entry in m_states.
        if (!isOnCity && !isState) continue;
        notifyObservers(&WarMapObserver::onLegionJunCeChanged, junce->getId(), static_cast<int>(entry.city_id()));
    }
}
