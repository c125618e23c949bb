#include "Activity/NewActivityManager.h"
#include "Expedition/ExpeditionManager.h"

// The expedition is an activity: it is open only at certain times.

namespace {

class ActivityExpedition : public ActivityBase {
public:
    using ActivityBase::ActivityBase;
    std::string getPanelName() const override { return "Expedition.ExpeditionPanel"; }
    // Sends the request only once, for the sign above the building. The map sends its own requests.
    void onGetActivityInfoRequest(int) override {
        if (!std::exchange(m_isAsked, true)) ExpeditionManager::instance().onGetExpeditionInfoRequest();
    }

private:
    bool m_isAsked = false;
};
const TimedActivity<ActivityExpedition> expedition({NewActivityType::kExpedition});

}  // namespace
