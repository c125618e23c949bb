/*
 * The model keeps the server's last info reply whole, together with the table row that the reply's
 * day and earlier total select. The page shows that row's reward and has one button, which claims
 * the reward if it can be taken and otherwise opens the recharge screen. A claim isn't recorded
 * locally: its reply shows the reward and then calls updateInfo().
 */
#include "Gifts/GiftPage.h"
#include "Item/ItemRow.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Widgets.h"
#include "proto/Activity.pb.h"
#include "shared/activities/RechargeTables.h"

// A daily reward for a single recharge of a certain amount (单笔充值). The reward depends on the day, and on how much
// the player has recharged before.

namespace {

class ActivityLimitRecharge : public ActivityBase {
public:
    explicit ActivityLimitRecharge(int id) : ActivityBase(id) {
        listenReply(&ActivityLimitRecharge::onGetActivityInfoReply);
        listenReply(&ActivityLimitRecharge::onRewardLimitRechargeReply);
        askAfterRecharge();
    }
    NewActivityState getState() const override { return getStateForLevel(); }
    std::string getUITypeName(int) const override { return "NewActivity.LimitRechargeTabNode"; }
    std::optional<bool> getAllObjectState() const override { return isUpdating() && isCanReward(); }
    void onGetActivityInfoRequest(int) override { Socket::instance().send<msg::msgc12018>(ownId()); }
    void onRewardLimitRechargeRequest() { Socket::instance().sendAndLock<msg::msgc12019>(ownId()); }

    int getTargetPay() const { return m_info.task_pay(); }
    // The test of m_row matters before the first reply: the message is then empty, both amounts
    // are 0, and 0 >= 0 would count as reached.
    bool isReached() const { return m_row && m_info.cur_pay() >= m_info.task_pay(); }
    bool isHaveReward() const { return m_info.reward(); }  // the reward has been taken
    bool isCanReward() const { return isReached() && !isHaveReward(); }
    RewardList getRewardList() const { return m_row ? rewardsOf(m_row->reward) : RewardList(); }

private:
    void onGetActivityInfoReply(const msg::msgs12018& reply) {
        m_info = reply;
        // If no row fits the reply, the previous one stays, so the page still has a reward to
        // show.
        if (const auto row = LimitRechargeConfig::of(reply.days(), reply.total_pay())) m_row = row;
        changed();
    }
    void onRewardLimitRechargeReply(const msg::msgs12019&) {
        // Shown before updateInfo(), because the next info reply may select a different row and
        // getRewardList() would then give another reward.
        g_scene->showReward(getRewardList());
        updateInfo();
    }

    msg::msgs12018 m_info;
    // The row with the reward. Null before the server's first reply.
    Found<LimitRechargeConfig> m_row;
};
const TimedActivity<ActivityLimitRecharge> limitRecharge({NewActivityType::kLimitRecharge});

}  // namespace

class LimitRechargeTabNode : public GiftPage {
public:
    explicit LimitRechargeTabNode(Args args) : GiftPage(args, "MenuScene/NodeUI/LabourLimitRecharge") {}
    void refresh() override;

protected:
    void initNode() override;
};
REGISTER_VIEW(LimitRechargeTabNode, "NewActivity.LimitRechargeTabNode");

void LimitRechargeTabNode::initNode() {
    need("board.button").onTap([this] {
        // A missing model also takes the else branch, so the button then opens the recharge
        // screen.
        if (auto* model = activity<ActivityLimitRecharge>(); model && model->isCanReward())
            model->onRewardLimitRechargeRequest();
        else
            g_scene->openDialog("System.RechargeMainUI");
    });
}

void LimitRechargeTabNode::refresh() {
    const auto* model = activity<ActivityLimitRecharge>();
    if (!model) return;
    need<Label>("desc").setRichText(Serialize::format("LimitRecharge_desc", model->getTargetPay()));
    need<Label>("board.title").setString(Serialize::text("LimitRecharge_today"));
    need<ItemRow>("board.rewards").show(model->getRewardList());
    need<Button>("board.button").setString(Serialize::text(model->isCanReward() ? "Gift_take" : "Gift_recharge"));
    // The button and the mark exclude each other. Below the target the button offers a recharge,
    // at the target it offers the reward, and once the reward is taken the mark replaces it.
    need("board.button").setVisible(!model->isHaveReward());
    need("board.taken").setVisible(model->isHaveReward());
    need("bundle").setVisible(!model->isHaveReward());
    need("opened").setVisible(model->isHaveReward());
}
