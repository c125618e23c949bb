#pragma once

#include <string>
#include <vector>

#include "Activity/ActivityBase.h"
#include "proto/Activity1.names.h"

// The ranking of the lords who spend the most diamonds during the seven-day celebration (消费排行).
class ActivitykSpendGold : public ActivityBase {
public:
    struct Spender {
        int rank = 0;
        std::string name;
        int64_t value = 0;
    };

    explicit ActivitykSpendGold(int id);
    std::string getUITypeName(int) const override { return "NewActivity.ActivitySpendGoldNode"; }
    void onGetActivityInfoRequest(int activityId) override;

    int64_t getMyConsumption() const { return m_own; }
    const std::vector<Spender>& getRoleList() const { return m_spenders; }  // in the order of the ranking

private:
    void onGetActivityInfoReply(const msg::msgs12052& reply);

    int64_t m_own = 0;
    std::vector<Spender> m_spenders;
};
