/*
 * Shows one exchange row as a tab and finds the row again by its two ids at each use, so no
 * pointer outlives the activity. Changes of the depot, of an activity and of the selection all
 * lead to the same complete redraw, which depends on whether the tab is chosen, locked, the main
 * prize or completed. A tap on the inner button selects the day's tab and sends a request. The
 * reward is shown later, when the manager reports an exchange with both matching ids.
 */
#include "Activity/ActivityPreviewPanel.h"
#include "Activity/ActivityRows.h"
#include "Activity/ActivitySeparatedPanel.h"
#include "Bag/DepotManager.h"
#include "Bag/OwnedNote.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "platform/Widgets.h"

// A tab for a day of the opening goals (开服目标). The tab opens the day's tasks, and it contains the day's exchange
// with its own button. Future days are locked.
class ActOpenTaskExchangeBtn : public NodeView,
                               public ActivityGroupTab,
                               public ActivityManagerObserver,
                               public DepotObserver {
public:
    struct Args {
        int activityId = 0, rowId = 0;
        FIELDS(activityId, rowId);
    };
    explicit ActOpenTaskExchangeBtn(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/ActivitySevenDaysItem"; }

    void onEnter() override;
    // A row that can't be found counts as locked, so the tab isn't treated as open without its
    // data.
    bool isLocked() const override { return !row() || !row()->isValid(); }
    void showLockWarming(Dialog& dialog) override;
    void setChosen(bool isChosen) override;
    void itemUpdate(const RewardList&) override { refreshNode(); }
    void onActivityChanged(int) override { refreshNode(); }
    void onExchangeReward(int activityId, int rowId) override;

protected:
    void refreshNode() override;
    void initNode() override;

private:
    ActivityExchangeModel* row() const;  // null if the row doesn't exist
    bool isGreat() const;                // true for the main prize, the last exchange but one
    void refreshCost(const RewardItem& cost);
    void onExchangeBtnClick();

    const Args m_args;
    // Kept as a field because redraws also come from the depot and the activity, and they need the
    // colours of the current selection.
    bool m_isChosen = false;
};
REGISTER_VIEW(ActOpenTaskExchangeBtn, "Activity.ActOpenTaskExchangeBtn");

void ActOpenTaskExchangeBtn::onEnter() {
    NodeView::onEnter();
    observe(ActivityManager::instance());
    observe(DepotManager::instance());
}

ActivityExchangeModel* ActOpenTaskExchangeBtn::row() const {
    const ActivityQueueBaseModel* activity = ActivityManager::instance().getQueueById(m_args.activityId);
    return activity ? activity->getExchange(m_args.rowId) : nullptr;
}

bool ActOpenTaskExchangeBtn::isGreat() const {
    // The row must exist here. refreshNode() checks this before it calls the method.
    const auto& rows = row()->getQueue().getAllExchangeObjects();
    // With the exchanges 1 to 7, two steps back from the end lead to 6. The size is tested first,
    // because a map with fewer than two entries has no such position.
    return rows.size() > 1 && std::prev(rows.end(), 2)->first == m_args.rowId;
}

void ActOpenTaskExchangeBtn::setChosen(bool isChosen) {
    m_isChosen = isChosen;
    refreshNode();
}

void ActOpenTaskExchangeBtn::refreshNode() {
    const ActivityExchangeModel* model = row();
    if (!model) return;
    const bool locked = isLocked(), great = isGreat();
    need("light").setVisible(m_isChosen);
    need("great").setVisible(great && !m_isChosen);
    // "hung" and "pale" are exact opposites, so one of them is visible in each state. The main
    // prize keeps "hung" even while its day is locked.
    need("hung").setVisible(!locked || great);
    need("pale").setVisible(locked && !great);
    need<Label>("day").setString(Serialize::format("Activity_dayDown", Number::numberToWord(model->getGroup())));
    // Only the first reward is drawn. With an empty list the icon and the title keep their
    // previous content.
    if (const RewardList rewards = model->getRewardList(); !rewards.empty()) {
        need<ItemNode>("icon").initItem(rewards.front().id, rewards.front().count);
        showItemName(need<Label>("title"), rewards.front().id);
        // Set after showItemName(), so that this colour is the last one applied to the title of a
        // chosen tab.
        if (m_isChosen) need<Label>("title").setColorId("paperInk");
        showOwned(need("owned"), model->isCompleted() ? "" : getOwnedMark(rewards.front().id));
    }
    need("suo").setVisible(locked);
    need("num").setVisible(!locked);
    if (const RewardList costs = model->getNeedItemList(); !costs.empty()) refreshCost(costs.front());
    auto& button = need<Button>("exchange");
    button.setVisible(!locked);
    button.setKind(m_isChosen ? Button::Kind::Quiet : Button::Kind::Secondary);
    // The whole cost list is tested here, although refreshCost() shows only its first entry.
    button.setEnabledLook(!model->isCompleted() &&
                          DepotManager::instance().getItemOrResEnought(model->getNeedItemList()));
    button.setString(Serialize::text(model->isCompleted() ? "activity_OpenTask_2" : "activity_OpenTask_1"));
}

void ActOpenTaskExchangeBtn::refreshCost(const RewardItem& cost) {
    const int64_t held = DepotManager::instance().getItemOrResCount(cost.id);
    const bool isEnough = held >= cost.count;
    // The text is split over three labels so that the held amount can have its own colour. With 3
    // held and 10 needed, the last label reads "/10 )" and the held amount gets the colour for too
    // few.
    need<Label>("num.name").setString(ItemUtil::getName(cost.id) + " ( ");
    need<Label>("num.held").setString(ItemUtil::formatItemCount(held));
    need<Label>("num.needed").setString("/" + std::to_string(cost.count) + " )");
    for (const char* name : {"num.name", "num.needed"}) need<Label>(name).setColorId(m_isChosen ? "paperInk" : "A0");
    need<Label>("num.held").setColorId(m_isChosen ? (isEnough ? "jade0" : "cinnabar2") : (isEnough ? "A7" : "R0"));
}

void ActOpenTaskExchangeBtn::initNode() {
    need("exchange").onTap([this] { onExchangeBtnClick(); });
}

void ActOpenTaskExchangeBtn::onExchangeBtnClick() {
    ActivityExchangeModel* model = row();
    if (!model) return;
    // If the owner isn't a Dialog, the cast gives null and only the selection is skipped; the
    // request is still sent. The tab is addressed by its day number as text, such as "3".
    if (auto* panel = dynamic_cast<Dialog*>(&dialogOwnerOf(*this)))
        panel->selectTabButton(std::to_string(model->getGroup()));
    model->requestExchange();
}

void ActOpenTaskExchangeBtn::showLockWarming(Dialog& dialog) {
    const ActivityExchangeModel* model = row();
    if (!model) return;
    RewardList rewards;
    // Collects the rewards of the whole day, not just the one of this exchange.
    for (const auto& [id, count] : model->getQueue().getGroupRewardListBy(model->getGroup()))
        rewards.emplace_back(id, count);
    dialog.openDialog<ActivityPreviewPanel>({.reward = rewards, .title = Serialize::text("activity_OpenTask_3")});
}

void ActOpenTaskExchangeBtn::onExchangeReward(int activityId, int rowId) {
    // The manager reports exchanges of other rows too, so both ids have to match. The row is
    // checked as well, because its rewards are read next.
    if (activityId != m_args.activityId || rowId != m_args.rowId || !row()) return;
    g_scene->showReward(row()->getRewardList());
    refreshNode();
}
