#include "Activity/ActivityManager.h"

// The ranking of the legions (军团有礼). The server sends its rewards without a request, so there is no state to
// request.

namespace {

class ActFamilyQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    bool isDirty() const override { return false; }
    std::string getUITypeName(int) const override { return "Activity.ActivityFamilyUI"; }
};
const QueueActivity<ActFamilyQueueModel> family("Family");

}  // namespace
