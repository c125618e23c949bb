/*
 * Runs a dialog for a single activity, which is looked up again by id at each use because it can
 * disappear while the dialog is open. The group number decides the mode: 0 presents the next
 * reward, and a number from 1 on presents the rows of that tab. Taps send requests, and refresh()
 * redraws the elements from the model when a tab is chosen or the activity changes. Elements that
 * the layout lacks are skipped. A group's number is its position in m_tabs plus one, so the order
 * in which tabs are added matters.
 */
#include "Activity/ActivitySeparatedPanel.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Activity/ActivityRows.h"
#include "Elements/Marks.h"
#include "Item/ItemRow.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(ActivitySeparatedPanel, "Activity.ActivitySeparatedPanel");

ActivitySeparatedPanel::ActivitySeparatedPanel(Args args) : m_args(args) {
    const ActivityQueueBaseModel* model = activity();
    // Without a model or without groups, the single layout is the fallback. A layout named by the
    // activity takes precedence over both.
    const bool isSingle = !model || model->getGroups().empty();
    fileName = model ? model->getCSFileName(0) : "";
    if (fileName.empty())
        fileName = isSingle ? "MenuScene/NodeUI/ActivitySingle" : "MenuScene/NodeUI/ActivitySeparated";
}

void ActivitySeparatedPanel::initNode() {
    if (Node* take = find("lingqu")) {
        take->onTap([this] {
            // The row is determined at the tap and not when the handler is set, because the chosen
            // group and the open rows change in the meantime.
            if (ActivityBaseModel* row = rowToTake()) row->requestPickUp();
        });
    }
    if (Node* recharge = find("Recharge")) recharge->onTap([this] { onRechargeBtnClick(); });
    observe(ActivityManager::instance());
    ActivityQueueBaseModel* model = activity();
    if (!model) return;
    if (auto* title = find<Label>("title")) title->setString(model->getName());
    // Exchange tabs must be added before initTabsNode(), which binds the tabs collected so far to
    // groups by their position.
    if (model->showExchangeBehaviour()) addExchangeTabs(*model);
    initTabsNode();
    observe(*model);
    if (!m_tabs.empty() && m_group == 0) selectTabButton(std::to_string(model->getDefaultGroup()));
    // Still needed after a tab has been selected: selectGroup() doesn't refresh if the tab is
    // locked, and a dialog without tabs never gets there.
    refresh();
}

void ActivitySeparatedPanel::addExchangeTabs(const ActivityQueueBaseModel& model) {
    Node& holder = need("typeBg");
    for (const auto& [id, row] : model.getAllExchangeObjects()) {
        const auto* view = Registry::find(model.getExchange(id)->getUITypeName());
        if (!view) return;
        m_tabs.push_back(&holder.add(view->make({{"activityId", model.getId()}, {"rowId", id}})));
        // The command is part of the name: the first tab for command 12008 is "tab120081", which
        // differs from the "tab1" that initTabsNode() looks for.
        m_tabs.back()->setName("tab" + std::to_string(model.getCommand()) + std::to_string(m_tabs.size()));
    }
    // The last exchange but one is the main prize and gets an ornament.
    if (m_tabs.size() > 1) showOrnament(true, *m_tabs[m_tabs.size() - 2], "TerminatorHead");
}

// Tabs are numbered from 1 without gaps, as the search stops at the first missing number. If the
// layout has four tabs and the activity three groups, the fourth is hidden and not stored.
void ActivitySeparatedPanel::initTabsNode() {
    const auto groups = activity()->getGroups();
    for (int i = 1; Node* tab = find("tab" + std::to_string(i)); ++i) {
        const bool isUsed = i <= static_cast<int>(groups.size());
        tab->setVisible(isUsed);
        if (!isUsed) continue;
        m_tabs.push_back(tab);
        if (auto* button = dynamic_cast<TabButton*>(tab))
            button->setString(activity()->getGroupName(groups[static_cast<size_t>(i) - 1].number));
    }
    // The smaller of the two sizes is the bound, because exchange tabs can be present without a
    // matching group and a layout can have fewer tabs than there are groups.
    for (size_t i = 1; i <= std::min(m_tabs.size(), groups.size()); ++i)
        addTabButton(std::to_string(i), *m_tabs[i - 1], [this, i] { return selectGroup(static_cast<int>(i)); });
}

// Without a group this is the next reward, whether or not it is open yet. In a group it is the
// first open row, or null if none is open.
ActivityBaseModel* ActivitySeparatedPanel::rowToTake() const {
    const ActivityQueueBaseModel* model = activity();
    if (!model || m_group == 0) return model ? model->getNextObject() : nullptr;
    const auto rows = model->getGroupListBy(m_group);
    const auto open = std::ranges::find_if(rows, &ActivityBaseModel::isOpening);
    return open == rows.end() ? nullptr : *open;
}

// Expects a group from 1 to the number of tabs. False refuses the switch: a locked tab shows its
// warning, and the previous group and its rows stay. Tabs that don't implement ActivityGroupTab
// can't be locked.
bool ActivitySeparatedPanel::selectGroup(int group) {
    auto* tab = dynamic_cast<ActivityGroupTab*>(m_tabs[static_cast<size_t>(group) - 1]);
    if (tab && tab->isLocked()) {
        tab->showLockWarming(*this);
        return false;
    }
    m_group = group;
    refresh();
    return true;
}

void ActivitySeparatedPanel::refresh() {
    const ActivityQueueBaseModel* model = activity();
    if (!model) return;
    const ActivityBaseModel* next = model->getNextObject();
    // This one flag switches the whole dialog: if it is true, the take button replaces the
    // recharge button and the chest looks ready. With a group chosen, only the group's progress
    // counts.
    const bool takes = model->getProgressByIndex(m_group) || (m_group == 0 && next && next->isOpening());
    if (auto* take = find<Button>("lingqu")) {
        take->setVisible(takes);
        // The button can be visible and still look disabled, if the progress is reached but no row
        // can be taken.
        take->setEnabledLook(rowToTake() != nullptr);
    }
    if (auto* recharge = find<Button>("Recharge")) {
        recharge->setVisible(!takes);
        // An empty price leaves the button's present text in place.
        if (const std::string price = model->getPriceText(m_group); !price.empty()) recharge->setString(price);
    }
    if (auto* chest = find<Chest>("chest")) chest->setState(takes ? Chest::State::Ready : Chest::State::Closed);
    if (auto* condition = find<Label>("condition")) {
        const std::string text = model->getConditionDesc(m_group);
        // The group's own text comes first, and the next reward's description fills in if it is
        // empty.
        condition->setRichText(text.empty() && next ? next->getDesc() : text);
    }
    if (auto* rewards = find<ItemRow>("rewards")) rewards->show(next ? next->getRewardList() : RewardList());
    if (auto* list = find<ScrollView>("scrollView"); list && m_group > 0)
        m_rows.show(*list, *model, model->getGroupListBy(m_group));
    for (size_t i = 0; i < m_tabs.size(); ++i) {
        const int group = static_cast<int>(i) + 1;
        refreshRedDot(*m_tabs[i], model->getObjectStateByGroupIndex(group));
        if (auto* tab = dynamic_cast<ActivityGroupTab*>(m_tabs[i])) tab->setChosen(group == m_group);
    }
    // Updates the remaining time as well, so that it doesn't wait for the next notification.
    onUpdateActivity(m_args.queue);
}

void ActivitySeparatedPanel::onUpdateActivity(int) {
    const ActivityQueueBaseModel* model = activity();
    auto* time = find<Label>("time");
    if (!time || !model) return;
    // A negative end time means that there is no end to count down to, so the label is hidden.
    time->setVisible(model->showTimer() && model->getEndTime() >= 0);
    time->setString(Serialize::text("Activity_timeLeft") +
                    formatDTime(Serialize::text("activity_BaseTabs_1_c"), model->getLeftTime()));
}

void ActivitySeparatedPanel::onRechargeBtnClick() {
    ActivityQueueBaseModel* model = activity();
    if (!model) return;
    const RewardItem cost = model->getCost(m_group);
    // An item id of 0 means that no item is spent, so the request goes out without a confirmation.
    if (cost.id == 0) return model->requestRecharge(m_group);
    // The group is captured by value, so the request is for the group whose cost was shown even if
    // m_group changes before the player confirms. The check covers an activity that has
    // disappeared by then.
    openDialog<CostConfirmPanel>({.cost = cost.count,
                                  .costId = cost.id,
                                  .desc = model->getCostDesc(),
                                  .okHandler = [this, group = m_group] { activity()->requestRecharge(group); },
                                  .check = [this] { return activity() != nullptr; }});
}

void ActivitySeparatedPanel::onActivityChanged(int activityId) {
    if (activityId == m_args.queue) refresh();
}

// Replies for other activities or unknown rows are ignored. Without groups the dialog closes after
// the reward, whereas with groups it stays open for further rows.
void ActivitySeparatedPanel::onPickupActReward(int activityId, int rowId) {
    const ActivityBaseModel* row = activityId == m_args.queue && activity() ? activity()->getObject(rowId) : nullptr;
    if (!row) return;
    g_scene->showReward(row->getRewardList());
    if (m_group == 0) close();
}

void ActivitySeparatedPanel::onDoActivateAct(int activityId, int) {
    if (activityId == m_args.queue && activity()) g_scene->showTips(activity()->getActivateDesc());
}

void ActivitySeparatedPanel::onActivityEnded(int) {
    g_scene->showTipByKey("activity_FestivalPanel_3");
    close();
}
