/*
 * Fills the tab list of one hall from the ordered activities and keeps a valid tab selected. The
 * whole list is laid out again when the order changes, while a change of a single activity only
 * updates the red dot of its tab. Tab buttons are kept by activity id and used again.
 */
#include "Activity/ActivityPanel.h"

#include "Elements/Marks.h"
#include "Serialize.h"
#include "UI/ShowItems.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(ActivityPanel, "Activity.ActivityPanel");

ActivityPanel::ActivityPanel(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/" + m_args.file; }

void ActivityPanel::initNode() {
    ActivityHall::initNode();
    if (!m_args.title.empty()) need<Label>("title").setString(m_args.title);
    // If no list has arrived yet, the call below shows an empty hall, and onGetActivityOrder()
    // fills it once the reply is there.
    if (!ActivityManager::instance().getActivityOrderList(m_args.fresh))
        ActivityManager::instance().onGetActivityOrderRequest();
    onGetActivityOrder();
}

void ActivityPanel::onGetActivityOrder() {
    const auto activities = ActivityManager::instance().getActivityOrderList(m_args.fresh);
    std::vector<std::shared_ptr<Node>> tabs;
    // The selection is read before the tabs are rebuilt. It is kept if its activity is still
    // listed; otherwise the first tab is selected.
    std::string first, current = getCurSelectTab();
    bool isListed = false;
    for (const ActivityBase* activity : activities.value_or(std::vector<ActivityBase*>())) {
        const std::string key = std::to_string(activity->getId());
        tabs.push_back(tabOf(*activity));
        addActivityTab(key, *tabs.back());
        if (first.empty()) first = key;
        isListed |= key == current;
    }
    showItems(need<ScrollView>("buttonList"), tabs);
    for (const auto& [id, tab] : m_tabs) tab->setName("act" + std::to_string(id));
    need("typeBg").setVisible(!first.empty());
    if (first.empty())
        closeTabNode();
    else if (!isListed)
        selectTabButton(first);
}

std::shared_ptr<TabButton> ActivityPanel::tabOf(const ActivityBase& activity) {
    constexpr Size kSize{140, 54};
    // The reference points into the map, so a new button is stored by the assignment below. The
    // badge is added only on creation; otherwise each refresh would add another one.
    std::shared_ptr<TabButton>& tab = m_tabs[activity.getId()];
    if (!tab) {
        tab = create<TabButton>("", TabButton::Kind::Side, kSize);
        if (activity.hasResTypeWith(ActResType::kTimeLimitPic))
            tab->add(create<TextBadge>(TextBadge::Kind::Flap, Serialize::text("Activity_limited")), 1)
                .setPlacement({.left = 0, .top = -5, .shift = {}});
    }
    tab->setString(activity.getName());
    refreshRedDot(*tab, activity.hasReward());
    return tab;
}

void ActivityPanel::onActivityChanged(int activityId) {
    const ActivityBase* activity = ActivityManager::instance().getActivity(activityId);
    // An activity of another hall has no tab here and is ignored. If the activity no longer
    // exists, the dot is cleared.
    if (TabButton* tab = findIn(m_tabs, activityId)) refreshRedDot(*tab, activity && activity->hasReward());
}
