/*
 * Runs a light around a ring by hiding one node and showing the next. start() runs without a goal;
 * land() sets the goals, step() counts down to the next one, and landed() continues or finishes
 * after blink(). Steps and blinking share one timer name, so stop() ends either. Places count from
 * 1, and the ring needs at least one light.
 */
#include "UI/RunningLight.h"

#include <utility>

#include "platform/Application.h"

namespace {
constexpr const char* kStepTimer = "light";
}

RunningLight::RunningLight(std::vector<std::shared_ptr<Node>> lights) : m_lights(std::move(lights)) {
    for (const auto& each : m_lights) each->setVisible(false);
}

void RunningLight::start(int after) {
    stop();
    m_place = after;
    step();
}

void RunningLight::stop() {
    removeTimer(kStepTimer);
    light().stopAllActions();
    light().setVisible(false);
    m_stepsLeft = 0;
    m_goals.clear();
}

void RunningLight::land(std::vector<int> places, std::function<void()> onEnd) {
    m_goals = std::move(places);
    m_onEnd = std::move(onEnd);
    if (m_goals.empty()) return landed();
    aimAt(m_goals.front(), 1);
}

void RunningLight::aimAt(int place, int laps) {
    const int all = static_cast<int>(m_lights.size());
    const int way = place - m_place;
    // With 8 lights, going from 6 to 3 takes 5 steps, or 13 with one lap.
    m_stepsLeft = (way > 0 ? way : way + all) + laps * all;
}

void RunningLight::step() {
    constexpr float kStep = 0.2f;
    light().setVisible(false);
    m_place = m_place % static_cast<int>(m_lights.size()) + 1;
    light().setVisible(true);
    if (m_stepsLeft > 0 && --m_stepsLeft == 0) return blink();
    setTimer(kStep, [this] { step(); }, kStepTimer);
}

void RunningLight::blink() {
    constexpr float kTime = 0.4f;
    constexpr int kTimes = 6;
    const float half = kTime / kTimes / 2;
    light().runAction(repeat(sequence(hide(), delay(half), show(), delay(half)), kTimes));
    setTimer(kTime, [this] { landed(); }, kStepTimer);
}

void RunningLight::landed() {
    if (!m_goals.empty()) m_goals.erase(m_goals.begin());
    if (m_goals.empty()) {
        stop();
        Application::instance().input().clicks().surprise();
        // Emptied before the call, so `onEnd` can itself call land().
        if (const auto onEnd = std::exchange(m_onEnd, nullptr)) onEnd();
        return;
    }
    step();
    aimAt(m_goals.front(), 0);
}
