#include "Activity/ActivityManager.h"

// The ranking of the legions. Its rewards come by themselves, so there is nothing to take or to ask for.

namespace {

class ActFamilyQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    bool isDirty() const override { return false; }
    std::string getUITypeName(int) const override { return "Activity.ActivityFamilyUI"; }
};
const QueueActivity<ActFamilyQueueModel> family("Family");

}  // namespace
