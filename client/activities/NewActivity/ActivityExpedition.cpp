#include "NewActivity/NewActivityManager.h"

// The expedition into the relics: when it runs, and which dialog its button and its building open.

namespace {

class ActivityExpedition : public ActivityBase {
public:
    using ActivityBase::ActivityBase;
    std::string getPanelName() const override { return "Expedition.ExpeditionPanel"; }
};
const TimedActivity<ActivityExpedition> expedition({NewActivityType::kExpedition});

}  // namespace
