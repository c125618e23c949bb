/*
 * Shows one chest or bundle and handles taps on it: take the reward, unlock the row or preview its
 * contents. The view keeps only ids, and row() looks up the model for each use, so no pointer to a
 * row outlives a change of the activity. refresh() derives the whole look from the row's current
 * state and runs on each notification from ActivityManager. The tap handlers only send requests or
 * open something; they don't redraw the view.
 */
#include "Activity/ActivityManager.h"
#include "Activity/ActivityPreviewPanel.h"
#include "Activity/ActivityRows.h"
#include "Elements/Marks.h"
#include "Fields.h"
#include "Item/ItemNodes.h"
#include "NodeView.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "platform/Art.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"

// A chest or bundle of an activity. Some must first be unlocked, for example with diamonds or a recharge, and some can
// be taken several times. Each activity has its own layout for this view, and some elements can be missing.
class ActivityBoxView : public NodeView, public ActivityManagerObserver {
public:
    struct Args {
        int activityId = 0, rowId = 0;
        std::string file = "MenuScene/NodeUI/ActivityBox";
        FIELDS(activityId, rowId, file);
    };
    explicit ActivityBoxView(Args args);

    void onEnter() override;
    // The id is ignored, so a change in another activity redraws this view too.
    void onActivityChanged(int) override { refresh(); }
    void refresh();

protected:
    void refreshNode() override { refresh(); }
    void initNode() override;

private:
    ActBoxModel* row() const;  // null if the activity or the row doesn't exist
    void onPickUpBtnClick();
    void onPreviewBtnClick();

    const Args m_args;
};
REGISTER_VIEW(ActivityBoxView, "Activity.ActivityBoxView");

ActivityBoxView::ActivityBoxView(Args args) : m_args(std::move(args)) { fileName = m_args.file; }

void ActivityBoxView::onEnter() {
    NodeView::onEnter();
    observe(ActivityManager::instance());
}

ActBoxModel* ActivityBoxView::row() const {
    const ActivityQueueBaseModel* activity = ActivityManager::instance().getQueueById(m_args.activityId);
    // The cast also gives null for a row of another kind, so callers have a single case to check.
    return activity ? dynamic_cast<ActBoxModel*>(activity->getObject(m_args.rowId)) : nullptr;
}

void ActivityBoxView::refresh() {
    const ActBoxModel* box = row();
    if (!box) return;
    const auto show = [this](const char* name, bool visible) {
        if (Node* node = find(name)) node->setVisible(visible);
    };
    const ActBoxModel::Lock lock = box->getLock();
    if (auto* chest = find<Chest>("box"))
        chest->setState(box->isOpening()     ? Chest::State::Ready
                        : box->isCompleted() ? Chest::State::Taken
                                             : Chest::State::Closed);
    if (auto* bundle = find<Art>("bundle"))
        bundle->setArt({box->isCompleted() ? "bundle-open" : "bundle", "quality" + box->getIconIamge()});
    // A lock amount is a price only if `isPrice` is set. Otherwise it is an amount to recharge,
    // which onPickUpBtnClick() shows as a tip.
    const bool hasPrice = box->isLocked() && lock.isPrice && lock.amount > 0;
    show("cost", hasPrice);
    if (auto* price = find<Label>("cost.num")) price->setString(std::to_string(lock.amount));
    if (auto* days = find<Label>("cost.days"))
        days->setString(Serialize::format("Activity_boxDays", box->getQueue().getActivityCreateDays()));
    show("suo", box->isLockedByCond());
    show("pickuptext", box->isCompleted());
    show("unlocktips", box->isOpening());
    show("effect", box->isOpening());
    auto* button = find<Button>("button");
    // In a layout without a button, the box itself takes the tap, see initNode().
    if (!button) return;
    const int claims = box->getClaimsLeft();
    button->setVisible(!box->isCompleted());
    const bool unlocks = hasPrice || box->isLockedByCond();
    button->setKind(box->isOpening()        ? Button::Kind::Primary
                    : box->isLockedByCond() ? Button::Kind::Quiet
                                            : Button::Kind::Secondary);
    button->setEnabledLook(box->isOpening() || unlocks);
    // The price goes on the button only if the layout has no label of its own for it, so it isn't
    // shown twice. In the other case it is cleared, because an earlier refresh may have set it.
    if (!find("cost.num") && hasPrice)
        showPrice(*button, {ItemId::kDiamond, lock.amount});
    else
        button->setPrice(nullptr);
    // Unlocking comes first. An open box with 3 claims left gets the text with the number 3; with
    // 1 left, it gets the plain text.
    button->setString(unlocks                          ? Serialize::text("Activity_unlock")
                      : box->isOpening() && claims > 1 ? Serialize::format("Activity_takeSeveral", claims)
                                                       : Serialize::text("Activity_take"));
}

void ActivityBoxView::initNode() {
    Node* button = find("button");
    if (button) button->onTap([this] { onPickUpBtnClick(); });
    need("box").onTap([this, button] {
        ActBoxModel* box = row();
        // If there is a button, a tap on the box only opens the preview. Without one, the tap
        // first tries to take the reward, and the preview opens if no request was sent. The order
        // of the checks keeps requestPickUp() from running when a button exists.
        if (button || !box || !box->requestPickUp()) onPreviewBtnClick();
    });
}

void ActivityBoxView::onPickUpBtnClick() {
    ActBoxModel* box = row();
    // Taking the reward is tried first. Only a row that is still locked goes on to the unlocking
    // below; one that was already taken stops here.
    if (!box || box->requestPickUp() || !box->isLocked()) return;
    const ActBoxModel::Lock lock = box->getLock();
    if (lock.amount <= 0) return;
    // This kind of lock can't be paid for here, so the player only learns how much to recharge.
    if (!lock.isPrice) {
        g_scene->showTips(Serialize::format("Activity_boxRecharge", lock.amount));
        return;
    }
    dialogOwnerOf(*this).openDialog<CostConfirmPanel>({
        .cost = lock.amount,
        .desc = Serialize::text("Activity_unlock"),
        .okHandler =
            [this] {
                // The row is looked up again, because the activity may have changed or ended while
                // the dialog was open.
                if (ActBoxModel* now = row()) now->requestUnlock();
            },
        .check = [this] { return row() && row()->isLocked(); },
    });
}

void ActivityBoxView::onPreviewBtnClick() {
    if (const ActBoxModel* box = row())
        dialogOwnerOf(*this).openDialog<ActivityPreviewPanel>(
            {.reward = box->getRewardList(), .title = Serialize::text("Activity_preview")});
}
