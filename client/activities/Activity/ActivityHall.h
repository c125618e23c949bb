#pragma once

#include "Activity/ActivityManager.h"
#include "Dialog.h"
#include "NodeUI.h"

// Base class of the dialogs that show activities on tabs. Each tab shows the page of an activity, or one page of an
// activity that has several. ActivityTab describes the keys of the tabs.
class ActivityHall : public Dialog, public ActivityManagerObserver {
public:
    // True while a wheel turns or a draw is shown. The player can't change the tab or close the dialog during this
    // time.
    void setIsRunning(bool isRunning) { m_isRunning = isRunning; }

protected:
    void initNode() override;
    void addActivityTab(const std::string& key, Node& button);
    // Returns the reason why a tab can't be opened, which is shown to the player. Empty if the tab can be opened.
    virtual std::string getRefusal(const ActivityTab&) const { return {}; }
    std::shared_ptr<Node> createTabNode(const std::string& key) override;
    // Only the open page has the name of its class. Otherwise the paths of several pages with the same class would be
    // equal.
    void onTabNodeSwitchIn(Node& page, const std::string& key) override;
    void onTabNodeSwitchOut(Node& page, const std::string& key) override;

private:
    bool open(const std::string& key);
    bool m_isRunning = false;
};

// Base class of the pages of activities. A page shows its data in refresh(), which is called when the page is opened
// and after each ActivityBase::changed(). The page stays empty if the activity doesn't exist.
class ActivityPage : public NodeUI, public ActivityManagerObserver, public ActivityObserver {
public:
    struct Args {
        int activityId = 0;
        int tab = 0;  // number of the activity's own tab; 0 if it has only one page
        FIELDS(activityId, tab);
    };
    explicit ActivityPage(Args args) : m_args(args) {}
    void onEnter() override;
    void onActivityChanged(int activityId) override {
        if (activityId == m_args.activityId) refresh();
    }
    void onUpdateActivity(int activityId) override;  // updates the countdown in layouts with a `timer`
    virtual void refresh() {}

protected:
    // Returns null if the activity doesn't exist or has another class.
    template <class Activity = ActivityBase>
    Activity* activity() const {
        return dynamic_cast<Activity*>(ActivityManager::instance().getActivity(m_args.activityId));
    }
    // True if the activity isn't running. Buttons that cost something are then grey.
    bool isOver() const { return !activity() || !activity()->isUpdating(); }
    bool refuseOver() const;  // if isOver(), tells the player and returns true
    // Holds back tips and pop-ups while a draw is shown, because a new hero or beast would reveal the result.
    static void holdNews(bool holds);
    // Calls holdNews() and ActivityHall::setIsRunning().
    void setIsRunning(bool isRunning);
    void openTab(const std::string& key);

    const Args m_args;

private:
    ActivityHall* getHall() const;
};
