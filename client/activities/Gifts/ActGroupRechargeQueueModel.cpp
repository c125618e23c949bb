/*
 * Each reward has two goals, a number of recharging lords and an amount that the player recharges
 * himself. The reply supplies both current values to the queue, and the rows read them from there.
 * While the first goal is met but not the second, a row switches its texts and its pickup from the
 * lords to the player's own amount.
 */
#include "Activity/ActivityManager.h"
#include "Metadatas/Table.h"
#include "Scene.h"
#include "Serialize.h"
#include "proto/Activity.pb.h"
#include "shared/activities/QueueTables.h"

// Rewards for the number of lords on the server who recharge on a day (团购有礼). For some rewards, the player must
// recharge, too.

namespace {

class ActGroupRechargeModel : public ActivityRowModel<GroupRechargeConfig> {
public:
    using ActivityRowModel::ActivityRowModel;
    std::vector<ActCondition> getCondition() const override {
        // The order matters: the first condition belongs to index 1 of the queue's getCurNum(),
        // the lords, and the second to index 2, the player's own amount.
        return {{ActCondition::kNumber, m_row.players}, {ActCondition::kNumber, m_row.amount}};
    }
    // Rewards for the same number of lords share a group, and that number is what getGroupName()
    // receives.
    int getGroup() const override { return m_row.players; }
    std::string getLimitNum() const override {
        return lacksOwn() ? Serialize::format("Activity_limitYuan", m_row.amount) : ActivityRowModel::getLimitNum();
    }
    std::string getCurDescNum() const override {
        return lacksOwn() ? std::to_string(paid()) : ActivityRowModel::getCurDescNum();
    }
    bool requestPickUp() override {
        // The base class handles the other cases, including a row whose lords are still missing.
        if (!lacksOwn()) return ActivityRowModel::requestPickUp();
        // Shows the missing amount: for a goal of 30 with 6 recharged, it is 24. Nothing is sent,
        // hence false.
        g_scene->showTips(Serialize::format("activity_ActGroup_1", m_row.amount - paid()));
        return false;
    }

private:
    int64_t paid() const { return getQueue().getPayNum().value_or(0); }
    // Enough lords have recharged, but the player himself hasn't recharged enough.
    bool lacksOwn() const { return isLocked() && getQueue().getCurNum(1) >= m_row.players; }
};

class ActGroupRechargeQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    void initRows() override { addRows<ActGroupRechargeModel, GroupRechargeConfig>(); }
    void setCurNum(const ActivityInfo& info) override {
        const auto* reply = info.as<msg::msgs12007>();
        if (!reply) return;
        m_players = reply->recharge_role_num();
        m_paid = reply->recharge_price();
    }
    // Any index other than 2 gives the number of lords.
    std::optional<int64_t> getCurNum(int index) const override { return index == 2 ? m_paid : m_players; }
    std::optional<int64_t> getPayNum() const override { return m_paid; }
    const char* getLimitText() const override { return "activity_ActGroup_2"; }
    std::string getGroupName(int players) const override { return Serialize::format("activity_ActGroup_2", players); }
    std::string getUITypeName(int) const override { return "Activity.ActivityBaseTabsUI"; }
    std::string getSubCSFileName(ActRowKind) const override { return "MenuScene/NodeUI/ActivityItemWide"; }
    bool showTimer() const override { return true; }

private:
    int64_t m_players = 0, m_paid = 0;
};
const QueueActivity<ActGroupRechargeQueueModel> groupRecharge("GroupRecharge");

}  // namespace

// The macro stands outside the unnamed namespace, at global scope.
REGISTER_TABLE(GroupRechargeConfig);
