/*
 * Turns day_passed_withoutnet into day_passed at once and into later events by timers, so
 * listeners can choose how long after the change of day they act.
 */
#include "Player/DayEvents.h"

#include "Player/GamePlayer.h"
#include "platform/Application.h"

DayEvents::DayEvents() {
    listen(day_passed_withoutnet, [] {
        EventDispatcher::instance().dispatcher(day_passed);
        Application::instance().getTimer().setTimer(
            2, [] { EventDispatcher::instance().dispatcher(day_counts_changed); }, "day_counts");
        Application::instance().getTimer().setTimer(
            31,
            [] {
                // Both events share one timer, which fixes their order.
                EventDispatcher::instance().dispatcher(day_passed_delay_31s);
                EventDispatcher::instance().dispatcher(day_passed_delay_31s_next);
            },
            "day_passed_delay");
    });
}
