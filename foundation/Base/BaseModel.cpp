/*
 * Stores observers as untyped pointers in the order of their registration, without duplicates, and
 * calls them in that order.
 */
#include "Base/BaseModel.h"

#include <algorithm>

#include "platform/Log.h"

ObserverList::ObserverList() : m_observers(std::make_shared<std::vector<void*>>()) {}
ObserverList::~ObserverList() = default;

void ObserverList::add(void* observer) {
    if (std::ranges::find(*m_observers, observer) == m_observers->end()) m_observers->push_back(observer);
}

void ObserverList::remove(void* observer) { std::erase(*m_observers, observer); }

void ObserverList::each(void (*call)(void* observer, const void* notice), const void* notice) const {
    // Loops over a copy, because add() or remove() during a call could invalidate the iterators of
    // the shared vector.
    for (void* observer : std::vector(*m_observers)) guarded([&] { call(observer, notice); });
}
