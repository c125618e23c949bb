/*
 * Connects the fixed tab buttons of a festival's layout with the activities passed in the
 * arguments. Button number i belongs to entry i of the list, and the entry's text is also the
 * tab's key. Each change that the activity manager reports runs refresh, which updates visibility,
 * names and red dots and then checks the selection.
 */
#include "Festivals/ActivityFestivalPanel.h"

#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(ActivityFestivalPanel, "Activity.ActivityFestivalPanel");

ActivityFestivalPanel::ActivityFestivalPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/" + m_args.file;
}

void ActivityFestivalPanel::initNode() {
    ActivityHall::initNode();
    if (!m_args.title.empty()) need<Label>("title").setString(m_args.title);
    // The layout decides how many buttons exist: the loop ends at the first number without a "tep"
    // node. Buttons beyond the end of the list are not registered as tabs.
    for (int i = 1; Node* button = tabAt(i); ++i) {
        if (i <= static_cast<int>(m_args.activityList.size())) addActivityTab(keyAt(i), *button);
    }
    observe(NewActivityManager::instance());
    refresh();
}

TabButton* ActivityFestivalPanel::tabAt(int position) const {
    return find<TabButton>("tep" + std::to_string(position));
}
const std::string& ActivityFestivalPanel::keyAt(int position) const {
    return m_args.activityList[static_cast<size_t>(position) - 1];
}

// Hides the tabs of activities that have ended. If the selected tab can't be opened now, selects the first one that
// can.
void ActivityFestivalPanel::refresh() {
    std::string first;
    bool isChosenOpen = false;
    for (int i = 1; TabButton* button = tabAt(i); ++i) {
        const bool isUsed = i <= static_cast<int>(m_args.activityList.size());
        const ActivityTab tab = isUsed ? ActivityTab::of(keyAt(i)) : ActivityTab();
        const ActivityBase* activity = ActivityManager::instance().getActivity(tab.activityId);
        button->setVisible(activity && activity->getState() != NewActivityState::kEnded);
        if (!button->isVisible()) continue;
        button->setString(activity->getName(tab.index));
        refreshRedDot(*button, activity->getObjectStateByRuleIndex(tab.index).value_or(false));
        // A visible tab can still be refused, for example before its activity starts. It stays in
        // view but is no candidate for the automatic selection.
        if (!getRefusal(tab).empty()) continue;
        if (first.empty()) first = keyAt(i);
        isChosenOpen |= keyAt(i) == getCurSelectTab();
    }
    if (!isChosenOpen) selectTabButton(first);
}

// Returns the text that explains why a tab can't be opened. An empty text means that it can, and
// refresh relies on this.
std::string ActivityFestivalPanel::getRefusal(const ActivityTab& tab) const {
    const ActivityBase* activity = ActivityManager::instance().getActivity(tab.activityId);
    if (!activity) return Serialize::text("activity_FestivalPanel_3");
    switch (activity->getState()) {
        case NewActivityState::kEnded: return Serialize::text("activity_FestivalPanel_3");
        case NewActivityState::kNotStart: return Serialize::text("activity_FestivalPanel_4");
        case NewActivityState::kNotOpen:
            return Serialize::format("activity_FestivalPanel_2_c", activity->getOpenLevel());
        default: return activity->getClosedReason();
    }
}

void ActivityFestivalPanel::jumpTabByIndex(int position) {
    // Positions outside the list are ignored, because keyAt doesn't check its index.
    if (position >= 1 && position <= static_cast<int>(m_args.activityList.size())) selectTabButton(keyAt(position));
}
