/*
 * Unlocks rewards by a number of days that is taken over from the server's reply and not counted
 * here.
 */
#include "Activity/ActivityManager.h"
#include "Metadatas/Table.h"
#include "proto/Activity.pb.h"
#include "shared/activities/QueueTables.h"

// The login rewards (七日累登). The server sends the number of days.

namespace {

class ActTotalLoginModel : public ActivityRowModel<TotalLoginConfig> {
public:
    using ActivityRowModel::ActivityRowModel;
    std::vector<ActCondition> getCondition() const override { return {{ActCondition::kNumber, m_row.day}}; }
};

class ActTotalLoginQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    void initRows() override { addRows<ActTotalLoginModel, TotalLoginConfig>(); }
    void setCurNum(const ActivityInfo& info) override {
        // Messages of other types leave the last count unchanged. Until the first reply it is 0.
        if (const auto* reply = info.as<msg::msgs12001>()) m_days = reply->days();
    }
    std::optional<int64_t> getCurNum(int) const override { return m_days; }
    const char* getLimitText() const override { return "Activity_limitDay"; }
    // Depends on the order of the values in ActFreshMode: a new mode above kNormal gets the timer
    // without a change here.
    bool showTimer() const override { return getFreshMode() > ActFreshMode::kNormal; }

private:
    int m_days = 0;
};
const QueueActivity<ActTotalLoginQueueModel> totalLogin("TotalLogin");

}  // namespace

REGISTER_TABLE(TotalLoginConfig);
