#pragma once

#include "Activity/ActivityManager.h"
#include "Dialog.h"
#include "NodeUI.h"

// A dialog with a tab for each activity, or for several tabs of one, and the activity's page beside it. The keys are
// those of ActivityTab.
class ActivityHall : public Dialog, public ActivityManagerObserver {
public:
    // While a wheel turns or a draw plays, neither the page nor the dialog can be left.
    void setIsRunning(bool isRunning) { m_isRunning = isRunning; }

protected:
    void initNode() override;
    void addActivityTab(const std::string& key, Node& button);
    // What keeps a tab from being opened; the player is told. Empty: nothing.
    virtual std::string getRefusal(const ActivityTab&) const { return {}; }
    std::shared_ptr<Node> createTabNode(const std::string& key) override;
    // Pages of one class would hide each other in paths: only the open one has its name.
    void onTabNodeSwitchIn(Node& page, const std::string& key) override;
    void onTabNodeSwitchOut(Node& page, const std::string& key) override;

private:
    bool open(const std::string& key);
    bool m_isRunning = false;
};

// What all pages of activities derive from. A page follows its activity: it shows itself in refresh(), which runs when
// the page comes to the screen and after each ActivityBase::changed(). Without an activity it shows nothing.
class ActivityPage : public NodeUI, public ActivityManagerObserver, public ActivityObserver {
public:
    struct Args {
        int activityId = 0;
        int tab = 0;  // of the activity's own; 0: the whole
        FIELDS(activityId, tab);
    };
    explicit ActivityPage(Args args) : m_args(args) {}
    void onEnter() override;
    void onActivityChanged(int activityId) override {
        if (activityId == m_args.activityId) refresh();
    }
    void onUpdateActivity(int activityId) override;  // counts down in a layout with a `timer`
    virtual void refresh() {}

protected:
    // Null when the activity has ended, or is of another class.
    template <class Activity = ActivityBase>
    Activity* activity() const {
        return dynamic_cast<Activity*>(ActivityManager::instance().getActivity(m_args.activityId));
    }
    // What costs something is grey from then on, and says why.
    bool isOver() const { return !activity() || !activity()->isUpdating(); }
    bool refuseOver() const;  // true: it is over, and the player has been told
    // New heroes and beasts wait while a draw plays: they would tell how it ends.
    static void holdNews(bool holds);
    // The same, and the hall can't be left; see there.
    void setIsRunning(bool isRunning);
    void openTab(const std::string& key);

    const Args m_args;

private:
    ActivityHall* getHall() const;
};
