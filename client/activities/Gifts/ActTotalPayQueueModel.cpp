/*
 * Compares the required amount of each row with one paid amount that the server sends for the
 * whole activity. The mode of the activity changes only its presentation: which page is used and
 * whether a timer is shown.
 */
#include "Activity/ActivityManager.h"
#include "Metadatas/Table.h"
#include "proto/Activity.pb.h"
#include "shared/activities/QueueTables.h"

// Rewards for the recharged amount: in total (累计充值), per day (每日好礼), or during a limited time (跨区累充).

namespace {

class ActTotalPayModel : public ActivityRowModel<TotalPayConfig> {
public:
    using ActivityRowModel::ActivityRowModel;
    std::vector<ActCondition> getCondition() const override { return {{ActCondition::kNumber, m_row.amount}}; }
};

class ActTotalPayQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    void initRows() override { addRows<ActTotalPayModel, TotalPayConfig>(); }
    void setCurNum(const ActivityInfo& info) override {
        // The reply's amount replaces the old one and isn't added to it, so a repeated reply does
        // no harm to the count.
        if (const auto* reply = info.as<msg::msgs12003>()) m_paid = reply->pay_num();
    }
    std::optional<int64_t> getCurNum(int) const override { return m_paid; }
    std::optional<int64_t> getPayNum() const override { return m_paid; }
    const char* getLimitText() const override { return "Activity_limitYuan"; }
    std::string getUITypeName(int tab) const override {
        return getFreshMode() == ActFreshMode::kFestive ? "Activity.ActivityNewYearUI"
                                                        : ActivityQueueBaseModel::getUITypeName(tab);
    }
    bool showTimer() const override {
        const ActFreshMode hall = getFreshMode();
        // Modes above kNormal show the timer, except for these two. A new mode above kNormal would
        // show it by default.
        return hall > ActFreshMode::kNormal && hall != ActFreshMode::kFestive && hall != ActFreshMode::kLeiChong;
    }

private:
    int64_t m_paid = 0;
};
const QueueActivity<ActTotalPayQueueModel> totalPay("TotalPay");

}  // namespace

REGISTER_TABLE(TotalPayConfig);
