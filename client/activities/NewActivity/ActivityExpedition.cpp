#include "Expedition/ExpeditionManager.h"
#include "NewActivity/NewActivityManager.h"

// The expedition into the relics: when it runs, and which dialog its button and its building open.

namespace {

class ActivityExpedition : public ActivityBase {
public:
    using ActivityBase::ActivityBase;
    std::string getPanelName() const override { return "Expedition.ExpeditionPanel"; }
    // Once a week, for the sign over its building; the map asks again by itself.
    void onGetActivityInfoRequest(int) override {
        if (std::exchange(m_askedFor, getStartTime()) != getStartTime())
            ExpeditionManager::instance().onGetExpeditionInfoRequest();
    }

private:
    int64_t m_askedFor = 0;  // the beginning of that week
};
const TimedActivity<ActivityExpedition> expedition({NewActivityType::kExpedition});

}  // namespace
