/*
 * Keeps a day count for each bought plan, and a reward is reached when the count is at least its
 * day. The counts come from two kinds of replies, one with the state of several plans and one for
 * a single plan, and both go through the same lambda. A plan without an entry isn't bought. Buying
 * takes two routes: the money plan goes through the SDK, the other through an activation request
 * to the server.
 */
#include "Activity/ActivityManager.h"
#include "Item/ItemUtil.h"
#include "Sdk/SdkManager.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/Activity.pb.h"
#include "shared/account/ShopConfig.h"
#include "shared/activities/QueueTables.h"
#include "shared/items/ItemIds.h"

// The investment plans (投资计划): one is bought with money, the other with gold coins. Each can be bought once and has
// a reward for each of seven days, beginning with the day of the purchase.

namespace {

constexpr int kDiamonds = 1, kGold = 2;  // ids of the plans, by what they pay out

class ActInvestmentPlanModel : public ActivityRowModel<InvestmentPlanConfig> {
public:
    using ActivityRowModel::ActivityRowModel;
    // The plan id serves as the group, so methods that take a group can be called with a plan.
    int getGroup() const override { return m_row.plan; }
    // A plan that isn't bought counts as day 0, which is below the first reward's day 1. On day 3,
    // the rewards of days 1 to 3 are reached.
    bool isReached() const override { return getQueue().getCurNum(m_row.plan).value_or(0) >= m_row.day; }
};

class ActInvestmentPlanQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    void initRows() override { addRows<ActInvestmentPlanModel, InvestmentPlanConfig>(); }
    void setCurNum(const ActivityInfo& info) override;
    // The day since the purchase, from 1. No value if the plan isn't bought.
    std::optional<int> getProgressByIndex(int plan) const override;
    // The conversion to int64_t keeps an empty value empty, so callers can still tell that the
    // plan isn't bought.
    std::optional<int64_t> getCurNum(int plan) const override { return getProgressByIndex(plan); }
    std::optional<bool> getAllObjectState() const override { return getStateOrMore(); }

    std::string getGroupName(int plan) const override {
        return Serialize::text(plan == kDiamonds ? "activity_ActInvestment_1" : "activity_ActInvestment_2");
    }
    RewardItem getCost(int plan) const override;
    std::string getPriceText(int plan) const override;
    std::string getConditionDesc(int plan) const override;
    std::string getCostDesc() const override { return Serialize::text("activity_ActInvestment_4"); }
    std::string getActivateDesc() const override { return Serialize::text("activity_ActInvestment_3"); }
    void requestRecharge(int plan) override;
    std::string getCSFileName(int) const override { return "MenuScene/NodeUI/ActivityInvestment"; }
    std::string getSubCSFileName(ActRowKind) const override { return "MenuScene/NodeUI/ActivityInvestmentItem"; }
    std::string getUITypeName(int) const override { return "Activity.ActivityBaseTabsUI"; }

private:
    std::map<int, int> m_days;  // by plan; only contains bought plans
};
const QueueActivity<ActInvestmentPlanQueueModel> investmentPlan("InvestmentPlan");

void ActInvestmentPlanQueueModel::setCurNum(const ActivityInfo& info) {
    // A generic lambda, since the two message types are unrelated classes that share the names of
    // their day fields.
    const auto take = [this](const auto& reply, int plan) {
        // The names are easy to mix up: gold_days() belongs to the plan kDiamonds, and
        // coins_days() to the plan kGold.
        m_days[plan] = plan == kDiamonds ? reply.gold_days() : reply.coins_days();
    };
    if (const auto* state = info.as<msg::msgs12011>()) {
        // Just the plans listed in type() get an entry. Entries of other plans are kept, not
        // erased.
        for (const int plan : state->type()) take(*state, plan);
    }
    // Without a type, the reply can't be assigned to a plan and is skipped.
    if (const auto* begun = info.as<msg::msgs12010>(); begun && begun->has_type()) take(*begun, begun->type());
}

std::optional<int> ActInvestmentPlanQueueModel::getProgressByIndex(int plan) const {
    // Uses find() because operator[] would insert an entry, and an entry means that the plan is
    // bought.
    const auto days = m_days.find(plan);
    return days == m_days.end() ? std::nullopt : std::optional(days->second);
}

RewardItem ActInvestmentPlanQueueModel::getCost(int plan) const {
    // The money plan has no cost in items, so it gets an empty RewardItem. Its price comes from
    // getPriceText().
    return plan == kGold ? RewardItem{ItemId::kGold, InvestmentPlanConfig::kCostGold} : RewardItem();
}

void ActInvestmentPlanQueueModel::requestRecharge(int plan) {
    // Ends here for the money plan, so no activation request is sent for it.
    if (plan == kDiamonds) return SdkManager::instance().onApplyBillIDRequest(InvestmentPlanConfig::kProduct);
    ActivityManager::instance().onDoActivateActRequest(getId(), plan);
}

std::string ActInvestmentPlanQueueModel::getPriceText(int plan) const {
    if (plan == kDiamonds) {
        const auto product = ShopConfig::find(InvestmentPlanConfig::kProduct);
        // The price has two decimals. If the shop has no such product, it is shown as 0.
        return Serialize::format("Vip_price", Number::formatFloat(product ? product->price : 0, 2));
    }
    // Reached for the plan that costs gold coins, where getCost() returns a real item.
    const auto [id, count] = getCost(plan);
    return Serialize::format("Activity_invest", ItemUtil::formatItemCount(count), ItemUtil::getName(id));
}

std::string ActInvestmentPlanQueueModel::getConditionDesc(int plan) const {
    // Each plan is described by the one item it pays out, so other items in its rewards don't
    // appear in the text.
    const int id = plan == kDiamonds ? ItemId::kDiamond : ItemId::kGold;
    return Serialize::format("Activity_investPays", ItemUtil::formatItemCount(valueIn(getGroupRewardListBy(plan), id)),
                             ItemUtil::getName(id));
}

}  // namespace
