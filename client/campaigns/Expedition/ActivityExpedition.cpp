#include "Activity/NewActivityManager.h"
#include "Expedition/ExpeditionManager.h"

// The expedition is an activity: the server decides when it is open.

namespace {

class ActivityExpedition : public ActivityBase {
public:
    using ActivityBase::ActivityBase;
    std::string getPanelName() const override { return "Expedition.ExpeditionPanel"; }
    // Requests the state for the sign above the building. One request is enough, because the map sends its own
    // requests.
    void onGetActivityInfoRequest(int) override {
        if (!std::exchange(m_isAsked, true)) ExpeditionManager::instance().onGetExpeditionInfoRequest();
    }

private:
    bool m_isAsked = false;
};
const TimedActivity<ActivityExpedition> expedition({NewActivityType::kExpedition});

}  // namespace
