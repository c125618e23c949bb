/*
 * Passes news of a wheel to its observers first and then refreshes the activity's state, which a
 * refused draw leaves alone.
 */
#include "Draws/WheelActivity.h"

#include "Activity/ActivityManager.h"

void WheelActivity::tellRefreshed() {
    m_draws.notifyObservers(&PrizeDrawObserver::onRefreshPrizeDraw, getId());
    ActivityManager::instance().refreshActState(*this);
}

void WheelActivity::tellDrawn(const PrizeDraw* draw) {
    m_draws.notifyObservers(&PrizeDrawObserver::onActivityPrizeDraw, getId(), draw);
    if (draw) ActivityManager::instance().refreshActState(*this);
}
