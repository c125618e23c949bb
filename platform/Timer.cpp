#include "platform/Timer.h"

#include <algorithm>
#include <cstdint>

#include "platform/Log.h"

void Timer::setTimer(float delay, std::function<void()> listener, std::string key, int count) {
    if (!key.empty()) removeTimer(key);
    m_entries.push_back({std::move(key), std::move(listener), delay, delay, count, ++m_lastId});
}

void Timer::removeTimer(std::string_view key) {
    std::erase_if(m_entries, [&](const Entry& e) { return e.key == key; });
}

void Timer::removeAllTimer() { m_entries.clear(); }

void Timer::update(float dt) {
    // Listeners can change the list, so each entry is found again by its id.
    std::vector<uint64_t> ids;
    ids.reserve(m_entries.size());
    for (Entry& entry : m_entries) {
        entry.left -= dt;
        ids.push_back(entry.id);
    }
    for (const uint64_t id : ids) {
        while (true) {
            const auto entry = std::ranges::find(m_entries, id, &Entry::id);
            // Adding up frame times causes rounding errors, so a tiny remaining time counts as 0.
            if (entry == m_entries.end() || entry->left > 1e-5f) break;
            const std::function<void()> listener = entry->listener;
            bool again = false;
            if (entry->count > 0 && --entry->count == 0) {
                m_entries.erase(entry);
            } else {
                entry->left += entry->delay;
                again = entry->delay > 0;  // after a long frame, several calls can be due
            }
            guarded(listener);
            if (!again) break;
        }
    }
}
