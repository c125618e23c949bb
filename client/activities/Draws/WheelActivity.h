#pragma once

#include <vector>

#include "Activity/ActivityBase.h"
#include "Draws/PrizeWheel.h"
#include "shared/activities/PrizeDrawTables.h"

// The result of a request for draws.
struct PrizeDraw {
    std::vector<int> places;  // places on the wheel, from 1, where the light stops
    RewardList prizes;        // the prizes to show
};

struct PrizeDrawObserver {
    // `draw` is null if the server has refused the request.
    virtual void onActivityPrizeDraw(int /*activityId*/, const PrizeDraw* /*draw*/) {}

protected:
    ~PrizeDrawObserver() = default;
};

// Base class of all activities with a prize wheel. The page with the wheel is ActivityPrizeDrawUI or a derived class.
// The server decides which prizes are won.
class WheelActivity : public ActivityBase {
public:
    using ActivityBase::ActivityBase;
    Observers<PrizeDrawObserver>& draws() { return m_draws; }
    NewActivityState getState() const override { return getStateForLevel(); }

    virtual std::vector<PrizeWheel::Prize> getPrizes() const = 0;  // in the order of the wheel's places
    virtual std::string getHelpTips() const = 0;
    // The number of draws of the second button.
    virtual ActPrizeDrawType getMultiType() const { return ActPrizeDrawType::kFiveTimes; }
    virtual bool checkHasLeftTimes(int /*draws*/) const { return true; }
    virtual RewardItem getCost(ActPrizeDrawType type) const = 0;  // without the free draws
    virtual void onActivityPrizeDrawRequest(ActPrizeDrawType type) = 0;

protected:
    void notifyDrawn(const PrizeDraw* draw) {
        m_draws.notifyObservers(&PrizeDrawObserver::onActivityPrizeDraw, getId(), draw);
        if (draw) changed();
    }

private:
    Observers<PrizeDrawObserver> m_draws;
};
