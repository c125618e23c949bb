/*
 * Opens a reward dialog for one activity queue and keeps its countdown up to date. The id from
 * Args finds the queue, whose current object supplies the rewards before the base class is
 * constructed. After that, news from the activity manager and from the queue itself leads to
 * refresh(), which switches between waiting and ready. A successful pickup of this activity closes
 * the dialog.
 */
#include "Gifts/ActOnlineTimeQueueModel.h"
#include "Rewards/RewardShowPanel.h"
#include "Serialize.h"
#include "platform/Label.h"

// The dialog of the online rewards (在线礼包). It shows the next reward and the time until it can be taken.
class ActivityOnlineTimePanel : public RewardShowPanel, public ActivityManagerObserver, public ActivityObserver {
public:
    struct Args {
        int queue = 0;  // id of the activity
        FIELDS(queue);
    };
    // The base class is constructed before m_activityId, so contentOf() is static and gets the id
    // from args.
    explicit ActivityOnlineTimePanel(Args args) : RewardShowPanel(contentOf(args.queue)), m_activityId(args.queue) {}
    void onUpdateActivity(int) override { refresh(); }
    void onPickupActReward(int activityId, int) override {
        if (activityId == m_activityId) close();
    }

protected:
    void initNode() override;
    bool closesAtTap() const override { return false; }

private:
    static RewardShowPanel::Args contentOf(int activityId);
    void refresh();

    const int m_activityId;
};
REGISTER_DIALOG(ActivityOnlineTimePanel, "Activity.ActivityOnlineTimePanel");

// Returns empty Args if the queue doesn't exist or has no current object, so the dialog then has
// neither rewards nor a handler.
RewardShowPanel::Args ActivityOnlineTimePanel::contentOf(int activityId) {
    const ActOnlineTimeQueueModel* queue = ActOnlineTimeQueueModel::find(activityId);
    const ActivityBaseModel* gift = queue ? queue->getCurObj() : nullptr;
    if (!gift) return {};
    return {.title = queue->getName(),
            .text = Serialize::text("activity_OnlineTime_1"),
            .rewards = gift->getRewardList(),
            .handler = [activityId] {
                // The handler captures the id and looks the queue up again at the tap. The object
                // that is current then is requested, even if it isn't the one whose rewards were
                // shown at the start.
                const ActOnlineTimeQueueModel* now = ActOnlineTimeQueueModel::find(activityId);
                if (ActivityBaseModel* current = now ? now->getCurObj() : nullptr) current->requestPickUp();
            }};
}

void ActivityOnlineTimePanel::initNode() {
    RewardShowPanel::initNode();
    observe(ActivityManager::instance());
    if (ActOnlineTimeQueueModel* queue = ActOnlineTimeQueueModel::find(m_activityId)) observe(*queue);
    refresh();
}

void ActivityOnlineTimePanel::refresh() {
    const ActOnlineTimeQueueModel* queue = ActOnlineTimeQueueModel::find(m_activityId);
    if (!queue) return;
    // An empty countdown text means that the wait is over: the state becomes kCanReward and the
    // label is cleared. Any other text is shown after the countdown prefix.
    const std::string time = queue->getCurDescNum();
    setState(time.empty() ? RewardState::kCanReward : RewardState::kNotFinish);
    need<Label>("complex").setString(time.empty() ? "" : Serialize::text("Activity_countdown") + time);
}
