#include "Activity/ActivityBtns.h"

#include <algorithm>
#include <nlohmann/json.hpp>

REGISTER_VIEW(ActivityBaseBtn, "Activity.ActivityBaseBtn");
REGISTER_VIEW(ActivityListBaseBtn, "Activity.ActivityListBaseBtn");

// ---------------------------------------------------------------- what they share

void ActivityBtn::initTouchEvent() {
    button().onTap([this] {
        if (Dialog* dialog = isPlaying() ? nullptr : open()) m_dialog = dialog->weak_from_this();
    });
}

void ActivityBtn::addCustomListener() {
    observe(ActivityManager::instance());
    observe(NewActivityManager::instance());
}

std::optional<bool> ActivityBtn::getDefaultVisible() const {
    return std::ranges::any_of(m_activities, [](int id) {
        const ActivityBase* activity = ActivityManager::instance().getActivity(id);
        return activity && activity->isUpdating() && activity->isLevelOpen();
    });
}

std::optional<bool> ActivityBtn::heard(std::optional<bool> value) const {
    return m_autoClose && value == false ? std::nullopt : value;
}
std::optional<bool> ActivityBtn::getRedDotValue() const { return heard(MenuButton::getRedDotValue()); }
void ActivityBtn::onRedDotChange(const std::string& name, std::optional<bool> value) {
    MenuButton::onRedDotChange(name, heard(value));
}

void ActivityBtn::onActivityEnded(int activityId) {
    if (std::ranges::count(m_activities, activityId) == 0) return;
    refresh();
    const auto dialog = std::dynamic_pointer_cast<Dialog>(m_dialog.lock());
    if (m_autoClose && dialog && !dialog->isClosing() && !getDefaultVisible().value_or(false)) dialog->close();
}

// ---------------------------------------------------------------- where they lead

Dialog* ActivityBaseBtn::open() const {
    const ActivityBase* activity = ActivityManager::instance().getActivity(m_id);
    return activity ? g_scene->openDialog(activity->getPanelName(), {{"queue", m_id}}) : nullptr;
}

namespace {
std::vector<int> activitiesOf(const std::vector<std::string>& tabs) {
    std::vector<int> activities;
    for (const std::string& tab : tabs) activities.push_back(ActivityTab::of(tab).activityId);
    return activities;
}
}  // namespace

ActivityListBaseBtn::ActivityListBaseBtn(Args args)
    : ActivityBtn(activitiesOf(args.ids), args.autoClose), m_args(std::move(args)) {}

Dialog* ActivityListBaseBtn::open() const {
    if (m_args.hall) return &g_scene->openDialog<ActivityPanel>(*m_args.hall);
    std::vector<std::string> tabs;
    for (const std::string& id : m_args.ids) {
        const auto all =
            m_args.hasRules ? ActivityUtil::getUIStrList(ActivityTab::of(id).activityId) : decltype(tabs)();
        if (all.empty()) tabs.push_back(id);
        tabs.insert(tabs.end(), all.begin(), all.end());
    }
    return g_scene->openDialog("Activity." + m_args.panelName + "Panel",
                               {{"file", m_args.csnode}, {"activityList", tabs}});
}
