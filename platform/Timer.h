#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// A keyed list of timers. Its owner calls update() every frame.
class Timer {
public:
    static constexpr int kForever = -1;

    // Calls the listener `count` times, each after `delay` seconds (0: at the next update).
    // A pending timer of the same key is replaced.
    void setTimer(float delay, std::function<void()> listener, std::string key = {}, int count = 1);
    void removeTimer(std::string_view key);
    void removeAllTimer();
    bool empty() const { return m_entries.empty(); }

    // Listeners may set and remove timers, their own included; new ones wait for the next update.
    void update(float dt);

private:
    struct Entry {
        std::string key;
        std::function<void()> listener;
        float delay = 0;
        float left = 0;
        int count = 1;
        uint64_t id = 0;
    };
    std::vector<Entry> m_entries;
    uint64_t m_lastId = 0;
};
