/*
 * Fills one row of a task list from its ActOpenTaskModel and sends the player to the place where
 * the task is done. The state of the model decides which controls are visible, and refresh() sets
 * all of them again, so a row can change its state in place. The taps read the model anew.
 */
#include "Activity/ActivityItemView.h"
#include "Gifts/ActOpenTaskQueueModel.h"
#include "Item/ItemRow.h"
#include "Registry.h"
#include "Serialize.h"
#include "platform/Label.h"

// A row with a task: rewards, progress, and a button. The button opens the screen where the player can do the task, or
// takes the rewards of a finished task.
class ActivityOpenTaskItemView : public ActivityItemView {
public:
    struct Args : ActivityItemView::Args {
        Args() { file = "MenuScene/NodeUI/ActivitySevenDaysTask"; }
    };
    explicit ActivityOpenTaskItemView(Args args) : ActivityItemView(std::move(args)) {}
    void refresh() override;

protected:
    void initNode() override;

private:
    // The cast isn't checked, so this view may only be used for rows that are ActOpenTaskModel. A
    // null row stays null, and the callers test for it.
    const ActOpenTaskModel* task() const { return static_cast<const ActOpenTaskModel*>(row()); }
};
REGISTER_VIEW(ActivityOpenTaskItemView, "Activity.ActivityOpenTaskItemView");

void ActivityOpenTaskItemView::refresh() {
    const ActOpenTaskModel* model = task();
    if (!model) return;
    need<Label>("condition").setString(model->getDesc());
    need<Label>("num").setRichText(Serialize::format(model->isLocked() ? "Activity_progress" : "Activity_progressDone",
                                                     model->getCurDescNum(), model->getLimitNum()));
    need<ItemRow>("rewards").show(model->getRewardList());
    // A locked task shows exactly one of "goto" and "tanhao", depending on whether it has a way.
    const bool hasWay = model->getWay().exists();
    need("button").setVisible(model->isOpening());
    need("goto").setVisible(model->isLocked() && hasWay);
    need("tanhao").setVisible(model->isLocked() && !hasWay);
    need("pickuptext").setVisible(model->isCompleted());
}

void ActivityOpenTaskItemView::initNode() {
    ActivityItemView::initNode();
    // Both nodes call go(), also "tanhao", which is visible when no way exists.
    for (const char* way : {"goto", "tanhao"}) {
        need(way).onTap([this] {
            if (const ActOpenTaskModel* model = task()) model->getWay().go(*this);
        });
    }
}
