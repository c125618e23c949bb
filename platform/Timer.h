#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// A list of timers. The object that contains it must call update() in every frame.
class Timer {
public:
    static constexpr int kForever = -1;

    // Calls the listener `count` times, with `delay` seconds before each call. With a delay of 0, the call is in the
    // next update. Replaces a timer with the same key, unless the key is empty.
    void setTimer(float delay, std::function<void()> listener, std::string key = {}, int count = 1);
    void removeTimer(std::string_view key);
    void removeAllTimer();
    bool empty() const { return m_entries.empty(); }

    // Listeners can set and remove timers, also their own. New timers begin with the next update.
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
