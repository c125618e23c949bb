#include <algorithm>
#include <nlohmann/json.hpp>

#include "Activity/ActivityPanel.h"
#include "Home/MenuButton.h"
#include "RedDot/RedDotManager.h"

// Buttons of the home screen that open activities. They are visible only while one of their activities is running. The
// buttons are rows of OpenLevelConfig. The last part of `name` is the r_key of the activities whose red dot the button
// shows:
//
//   "uiclass": {"name": "ActivityBaseBtn", "id": 13}                                 one activity, in its own dialog
//   "uiclass": {"name": "ActivityListBaseBtn", "ids": [118], "common_panel": {"fresh": 3}}   a hall
//   "uiclass": {"name": "ActivityListBaseBtn", "ids": [19, 53, 54], "csnode": "ActivityFestival", "has_rules": 1}
//
// These rows have "reddot": 1 and no guide_id. Without `auto_close`, the button is also hidden while
// getAllObjectState() returns false. With `auto_close`, the dialog closes when the last of the button's activities
// ends.

class ActivityBtn : public MenuButton, public ActivityManagerObserver, public ActivityObserver {
public:
    void onGetActivityOrder() override { refresh(); }
    void onActivityEnded(int activityId) override;
    void onRedDotChange(const std::string& name, std::optional<bool> value) override;
    int64_t getLeftTime() const override;

protected:
    ActivityBtn(std::vector<int> activities, bool autoClose)
        : m_activities(std::move(activities)), m_autoClose(autoClose) {}
    void initTap() override;
    void addCustomListener() override;
    // True while one of the activities is running and open to the lord.
    std::optional<bool> getDefaultVisible() const override;
    std::optional<bool> getRedDotValue() const override;
    virtual Dialog* open() const = 0;

private:
    static const ActivityBase* running(int id);  // null if it isn't running or the lord can't take part
    // Returns no value if the button has auto_close, so that getDefaultVisible() decides whether the button is visible.
    std::optional<bool> heard(std::optional<bool> value) const;
    const std::vector<int> m_activities;
    const bool m_autoClose;
    std::weak_ptr<Node> m_dialog;  // the dialog that the button opened
};

class ActivityBaseBtn : public ActivityBtn {
public:
    struct Args {
        int id = 0;
        bool autoClose = false;
        FIELDS(id, named("auto_close", autoClose));
    };
    explicit ActivityBaseBtn(Args args) : ActivityBtn({args.id}, args.autoClose), m_id(args.id) {}

protected:
    Dialog* open() const override;

private:
    const int m_id;
};

class ActivityListBaseBtn : public ActivityBtn {
public:
    struct Args {
        std::vector<std::string> ids;  // activities, or single tabs of them: "19@2"
        bool hasRules = false;         // shows all tabs of the activities
        bool autoClose = false;
        std::optional<ActivityPanel::Args> hall;
        std::string csnode, title, panelName = "ActivityFestival";  // for a festival: layout, title and dialog class
        FIELDS(ids, named("has_rules", hasRules), named("auto_close", autoClose), named("common_panel", hall), csnode,
               title, named("panel_name", panelName));
    };
    explicit ActivityListBaseBtn(Args args);

protected:
    Dialog* open() const override;

private:
    const Args m_args;
};
REGISTER_VIEW(ActivityBaseBtn, "Activity.ActivityBaseBtn");
REGISTER_VIEW(ActivityListBaseBtn, "Activity.ActivityListBaseBtn");

// A red dot for each r_key, on the button with this name. It is visible while hasReward() is true for an activity with
// this r_key.
static const RedDots buttons([] {
    std::map<std::string, std::vector<int>> activities;
    for (const ActivityTypeConfig& row : ActivityTypeConfig::rows()) {
        if (!row.r_key.empty()) activities[row.r_key].push_back(row.id);
    }
    std::vector<RedDotConfig> dots;
    for (const auto& [key, ids] : activities) {
        const auto hasReward = [](int id) {
            const ActivityBase* activity = ActivityManager::instance().getActivity(id);
            return activity && activity->hasReward();
        };
        dots.push_back({.node = "sceneUI.huodong." + key,
                        .events = {"activity_" + key + "_state_changed", activity_state_changed},
                        .check = [hasReward, ids] { return std::ranges::any_of(ids, hasReward); }});
    }
    return dots;
});

// ---------------------------------------------------------------- common code

void ActivityBtn::initTap() {
    button().onTap([this] {
        if (Dialog* dialog = isPlaying() ? nullptr : open()) m_dialog = dialog->weak_from_this();
    });
}

void ActivityBtn::addCustomListener() {
    observe(ActivityManager::instance());
    observe(NewActivityManager::instance());
}

const ActivityBase* ActivityBtn::running(int id) {
    const ActivityBase* activity = ActivityManager::instance().getActivity(id);
    return activity && activity->isUpdating() && activity->isLevelOpen() ? activity : nullptr;
}

std::optional<bool> ActivityBtn::getDefaultVisible() const { return std::ranges::any_of(m_activities, running); }
int64_t ActivityBtn::getLeftTime() const {
    int64_t left = kStays;
    for (const int id : m_activities) {
        const ActivityBase* activity = running(id);
        if (activity && activity->getEndTime() >= 0) left = std::min(left, activity->getLeftTime());
    }
    return left;
}

std::optional<bool> ActivityBtn::heard(std::optional<bool> value) const { return m_autoClose ? std::nullopt : value; }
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

// ---------------------------------------------------------------- opening the dialogs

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
                               {{"file", m_args.csnode}, {"title", m_args.title}, {"activityList", tabs}});
}
