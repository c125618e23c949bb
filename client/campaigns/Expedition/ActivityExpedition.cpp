#include "Activity/NewActivityManager.h"
#include "Expedition/ExpeditionManager.h"

// The expedition into the relics: when it runs, and which dialog its button and its building open.

namespace {

class ActivityExpedition : public ActivityBase {
public:
    using ActivityBase::ActivityBase;
    std::string getPanelName() const override { return "Expedition.ExpeditionPanel"; }
    // Once, for the sign over its building; the map asks again by itself.
    void onGetActivityInfoRequest(int) override {
        if (!std::exchange(m_isAsked, true)) ExpeditionManager::instance().onGetExpeditionInfoRequest();
    }

private:
    bool m_isAsked = false;
};
const TimedActivity<ActivityExpedition> expedition({NewActivityType::kExpedition});

}  // namespace
