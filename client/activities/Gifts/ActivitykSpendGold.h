#pragma once

#include <string>
#include <vector>

#include "Activity/ActivityBase.h"
#include "proto/Activity1.names.h"

// Who spends most diamonds in the seven days of the celebration.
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
    const std::vector<Spender>& getRoleList() const { return m_spenders; }  // the first one leads

private:
    void onGetActivityInfoReply(const msg::msgs12052& reply);

    int64_t m_own = 0;
    std::vector<Spender> m_spenders;
};
