/*
 * Draws the standard pages of queue activities. Each refresh() gets the model again by the
 * activity's id and fills the title, the timer, the payment strip and the list of rows from it.
 * Derived pages reuse this and override getRows() to choose other rows. The page with tabs also
 * keeps the selected group, which a tap on a tab changes before it refreshes the page.
 */
#include "Activity/ActivityBaseUI.h"

#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

REGISTER_VIEW(ActivityBaseUI, "Activity.ActivityBaseUI");
REGISTER_VIEW(ActivityBaseTabsUI, "Activity.ActivityBaseTabsUI");
REGISTER_VIEW(ActivityOneGroupUI, "Activity.ActivityOneGroupUI");
REGISTER_VIEW(ActivityTimerUI, "Activity.ActivityTimerUI");

ActivityBaseUI::ActivityBaseUI(Args args, const char* layout) : ActivityPage(args) {
    const ActivityBase* model = activity();
    // The model may be gone, in which case the page uses the default layout. A layout named in the
    // tab's config row takes precedence over the one passed by the constructor.
    const std::string own = model ? model->getCSFileName(args.tab) : "";
    fileName = own.empty() ? layout : own;
}

void ActivityBaseUI::refresh() {
    auto* model = activity<ActivityQueueBaseModel>();
    if (!model) return;
    // `refresh_type` is a set of bits. For activities that depend on time, the numbers are updated
    // before anything is drawn from them.
    if (model->getConfig().refresh_type & ActDirtyReasonType::kTime) model->updateCurNum();
    if (auto* title = find<Label>("act_title")) {
        title->setVisible(!model->hasResTypeWith(ActResType::kNotShowTitle));
        title->setString(model->getName(m_args.tab));
    }
    if (Node* timer = find("timer")) timer->setVisible(model->showTimer() && model->getEndTime() >= 0);
    refreshPayNumNode(*model);
    if (auto* list = find<ScrollView>("scrollView")) refreshItemList(*list, *model);
}

void ActivityBaseUI::refreshItemList(ScrollView& list, const ActivityQueueBaseModel& model) {
    m_rows.show(list, model, getRows(model));
}

void ActivityBaseUI::refreshPayNumNode(const ActivityQueueBaseModel& model) {
    Node* strip = find("bg1");
    if (!strip) return;
    // The strip shows either the recharged or the spent amount, and recharged wins. With the
    // kRecharge bit and no kNotShowPay, it shows the recharge and its button. If kNotShowPay and
    // kNotShowDesc are both set, it shows the spent amount without the button.
    const bool isForPay = model.getConfig().refresh_type & ActDirtyReasonType::kRecharge;
    const bool showsPay = isForPay && !model.hasResTypeWith(ActResType::kNotShowPay);
    const bool showsCost = !showsPay && model.hasResTypeWith(ActResType::kNotShowDesc);
    strip->setVisible(showsPay || showsCost);
    strip->need("button").setVisible(showsPay);
    const auto number = showsCost                                             ? model.getCostNum()
                        : model.hasResTypeWith(ActResType::kNotShowPayDetail) ? std::nullopt
                                                                              : model.getPayNum();
    // Without a number, the label keeps the text it had, so a layout can supply a fixed one.
    if (number)
        strip->need<Label>("chongzhi")
            .setRichText(Serialize::format(showsCost ? "Activity_spent" : "Activity_paid", *number));
}

std::vector<ActivityBaseModel*> ActivityBaseUI::getRows(const ActivityQueueBaseModel& model) const {
    return model.getObjectsOfTab(m_args.tab);
}

// The notification also arrives for other activities, whose row ids could match a row on this
// page.
void ActivityBaseUI::onPickupActReward(int activityId, int rowId) {
    if (activityId == m_args.activityId) m_rows.showRewardList(rowId);
}

void ActivityBaseUI::onExchangeReward(int activityId, int rowId) {
    if (activityId == m_args.activityId) m_rows.showRewardList(rowId, ActRowKind::kExchange);
}

// ---------------------------------------------------------------- pages with groups

void ActivityBaseTabsUI::initNode() {
    const auto* model = activity<ActivityQueueBaseModel>();
    if (!model) return;
    const auto groups = model->getGroups();
    Node& bar = need("biaoqianbg");
    // Without groups, the bar is hidden and the list keeps the placement from its layout.
    bar.setVisible(!groups.empty());
    constexpr float kBar = 145;  // top of the list below the bar
    if (!groups.empty()) need("scrollView").setPlacement({.left = 0, .right = 0, .top = kBar, .bottom = 0});
    std::vector<std::string> names;
    for (const auto& group : groups) names.push_back(model->getGroupName(group.number));
    // The loop ends at the first missing name, so the layout must number its tabs from 1 without
    // gaps. With five tabs and three groups, tabs 4 and 5 are hidden; groups beyond the last tab
    // get none.
    for (int i = 1; auto* tab = bar.find<TabButton>("tep" + std::to_string(i)); ++i) {
        const bool isUsed = i <= static_cast<int>(names.size());
        tab->setVisible(isUsed);
        if (!isUsed) continue;
        tab->setString(names[static_cast<size_t>(i) - 1]);
        addTabButton(std::to_string(i), *tab, [this, i] {
            // The tab's position, counted from 1, becomes the group that getRows() asks the model
            // for.
            m_group = i;
            refresh();
            return true;
        });
    }
    lightTabButton(std::to_string(m_group));
}

void ActivityBaseTabsUI::refresh() {
    ActivityBaseUI::refresh();
    const auto* model = activity<ActivityQueueBaseModel>();
    // Runs even without a model, which switches the red dots off.
    for (int i = 1; Node* tab = find("biaoqianbg.tep" + std::to_string(i)); ++i)
        refreshRedDot(*tab, model && model->getObjectStateByGroupIndex(i));
}

std::vector<ActivityBaseModel*> ActivityBaseTabsUI::getRows(const ActivityQueueBaseModel& model) const {
    return model.getGroupListBy(m_group);
}

std::vector<ActivityBaseModel*> ActivityOneGroupUI::getRows(const ActivityQueueBaseModel& model) const {
    return model.getGroups().empty() ? ActivityBaseUI::getRows(model) : model.getGroupListBy(model.getDefaultGroup());
}
