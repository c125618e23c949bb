#pragma once

#include <vector>

#include "Activity/ActivityBase.h"
#include "Draws/PrizeDrawTables.h"
#include "Draws/PrizeWheel.h"

// What a request for draws has brought.
struct PrizeDraw {
    std::vector<int> places;  // of the wheel, from 1: one for each draw
    RewardList prizes;        // to be shown
};

struct PrizeDrawObserver {
    virtual void onActivityPrizeDraw(int /*activityId*/, const PrizeDraw* /*draw*/) {}  // null: it was refused

protected:
    ~PrizeDrawObserver() = default;
};

// An activity with a prize wheel, as its page sees it; see ActivityPrizeDrawUI. The server decides what is won.
class WheelActivity : public ActivityBase {
public:
    using ActivityBase::ActivityBase;
    Observers<PrizeDrawObserver>& draws() { return m_draws; }
    NewActivityState getState() const override { return getStateForLevel(); }

    virtual std::vector<PrizeWheel::Prize> getPrizes() const = 0;  // in the order of the wheel's places
    virtual std::string getHelpTips() const = 0;
    // The size of a draw of several.
    virtual ActPrizeDrawType getMultiType() const { return ActPrizeDrawType::kFiveTimes; }
    virtual bool checkHasLeftTimes(int /*draws*/) const { return true; }
    virtual RewardItem getCost(ActPrizeDrawType type) const = 0;  // what is left to pay after all that is free
    virtual void onActivityPrizeDrawRequest(ActPrizeDrawType type) = 0;

protected:
    void notifyDrawn(const PrizeDraw* draw) {
        m_draws.notifyObservers(&PrizeDrawObserver::onActivityPrizeDraw, getId(), draw);
        if (draw) changed();
    }

private:
    Observers<PrizeDrawObserver> m_draws;
};
