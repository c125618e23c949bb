/*
 * Presents one row of an activity, found by the two ids in Args, as a dialog with an animated step
 * counter and a chest. Entering plays the change from the previous step to the current one, while
 * refreshBtn() keeps the chest, the button and the hint in line with the row's state. Tapping
 * "lingqu" requests the pickup, and the answer for this row shows the rewards and closes the
 * dialog. The model is looked up through row() each time instead of being kept.
 */
#include <algorithm>

#include "Dialog.h"
#include "Elements/Marks.h"
#include "Gifts/ActOpenTaskQueueModel.h"
#include "Item/ItemRow.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "platform/Widgets.h"

// Shows the progress and the reward of a task for the first wins in ranked matches (争霸赛). The panel opens by itself,
// for example when the progress has changed.
class ActivityRookiePanel : public Dialog, public ActivityManagerObserver {
public:
    struct Args {
        int activityId = 0, rowId = 0;
        FIELDS(activityId, rowId);
    };
    explicit ActivityRookiePanel(Args args) : m_args(args) {
        fileName = "MenuScene/NodeUI/ActivityRecover";
        openSound = "ZuiQiangZhanLi_Decline2.mp3";
    }
    void onEnter() override;
    // Updates the texts, rewards and button, but not the step counter, which is set by the
    // animation in onEnter().
    void onActivityChanged(int) override { refreshBtn(); }
    void onPickupActReward(int activityId, int rowId) override;

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override;

private:
    ActOpenTaskModel* row() const;  // null if the row doesn't exist
    void refreshBtn();
    void showStep(int64_t done);

    const Args m_args;
    // The player has tapped "take"; he can then close the dialog even if the server has refused.
    bool m_hasTried = false;
};
REGISTER_DIALOG(ActivityRookiePanel, "Activity.ActivityRookiePanel");

// A row of another type also gives null, because of the dynamic_cast.
ActOpenTaskModel* ActivityRookiePanel::row() const {
    const ActivityQueueBaseModel* activity = ActivityManager::instance().getQueueById(m_args.activityId);
    return activity ? dynamic_cast<ActOpenTaskModel*>(activity->getObject(m_args.rowId)) : nullptr;
}

void ActivityRookiePanel::initNode() {
    observe(ActivityManager::instance());
    need("lingqu").onTap([this] {
        // Set before the request, so that a tap outside can close the dialog from now on, whatever
        // the answer is.
        m_hasTried = true;
        if (ActOpenTaskModel* model = row()) model->requestPickUp();
    });
    ViewUtil::blinkView(need("text"), true);
    refreshBtn();
}

void ActivityRookiePanel::onEnter() {
    Dialog::onEnter();
    const ActOpenTaskModel* model = row();
    if (!model) return;
    // First shows the previous step, and then the current one.
    const int64_t done = model->getCurNum();
    // With 3 wins done, this shows 2 first; the counter fades out and changes to 3 after 0.8
    // seconds, while it is invisible. With 0 done, both steps show 0.
    showStep(std::max<int64_t>(done - 1, 0));
    need("steps").runAction(sequence(delay(0.4f), fadeOut(0.4f), call([this, done] { showStep(done); }), fadeIn(0.2f)));
}

void ActivityRookiePanel::showStep(int64_t done) {
    const ActOpenTaskModel* model = row();
    if (!model) return;
    // The target is at least 1, which keeps the division below valid, and the shown number never
    // exceeds it. For 3 of 5, the label of remaining wins says 2, the text is "3/5" and the bar
    // runs to 60. At 5 of 5 the parent of the remaining number is hidden.
    const int64_t target = std::max(model->getTarget(), 1), shown = std::min(done, target);
    auto& left = need<Label>("steps.num");
    left.setString(std::to_string(target - shown));
    left.getParent()->setVisible(shown < target);
    need<Label>("steps.jindu").setString(std::to_string(shown) + "/" + std::to_string(target));
    need<ProgressBar>("jindutiao").runTo(100 * static_cast<float>(shown) / static_cast<float>(target));
}

void ActivityRookiePanel::refreshBtn() {
    const ActOpenTaskModel* model = row();
    if (!model) return;
    need<Label>("title").setString(model->getDesc());
    need<ItemRow>("rewards").show(model->getRewardList());
    need<Chest>("box").setState(model->isOpening() ? Chest::State::Ready : Chest::State::Closed);
    need("rays").setVisible(model->isOpening());
    need("lingqu").setVisible(model->isOpening());
    need("text").setVisible(!model->isOpening());
}

void ActivityRookiePanel::onPickupActReward(int activityId, int rowId) {
    // The manager reports pickups of other activities and rows too; they must not close this
    // dialog.
    if (activityId != m_args.activityId || rowId != m_args.rowId) return;
    if (row()) g_scene->showReward(row()->getRewardList());
    close();
}

void ActivityRookiePanel::onTouchMask(const Touch&) {
    // While a reward is ready and the player hasn't tried to take it, a tap outside does nothing,
    // so he can't dismiss it by accident. If the row is gone, the dialog can be closed.
    if (m_hasTried || !row() || !row()->isOpening()) close();
}
