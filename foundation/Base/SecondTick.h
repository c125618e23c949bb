#pragma once

#include <cmath>
#include <functional>
#include <utility>

#include "platform/Application.h"

// Calls a function once a second, until the SecondTick is destroyed. This is for countdowns, and for things that end at
// a certain time.
//
//   SecondTick m_tick{[this] { refreshTime(); }};
class SecondTick final : public Updatable {
public:
    explicit SecondTick(std::function<void()> work) : m_work(std::move(work)) {
        Application::instance().addToUpdateList(*this);
    }
    ~SecondTick() { Application::instance().removeFromUpdateList(*this); }
    SecondTick(const SecondTick&) = delete;
    SecondTick& operator=(const SecondTick&) = delete;

    void update(float dt) override {
        m_time += dt;
        if (m_time < 1) return;
        m_time = std::fmod(m_time, 1.f);
        m_work();
    }

private:
    std::function<void()> m_work;
    float m_time = 0;
};
