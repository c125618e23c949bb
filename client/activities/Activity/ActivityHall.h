#pragma once

#include "Activity/ActivityManager.h"
#include "Dialog.h"
#include "NodeUI.h"

// Base class of the dialogs that show pages of activities, usually on tabs. ActivityTab describes the keys of the tabs.
class ActivityHall : public Dialog, public ActivityManagerObserver {
public:
    // True while a draw at a prize wheel is in progress. The player can't change the tab or close the dialog during
    // this time.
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

// Base class of the pages of activities. A page shows its data in refresh(), which is called when the page is first
// opened and after each ActivityBase::changed().
class ActivityPage : public NodeUI, public ActivityManagerObserver, public ActivityObserver {
public:
    struct Args {
        int activityId = 0;
        int tab = 0;  // page number in the key of the tab: 2 for "19@2", 0 for "19"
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
    // True if the activity isn't running or doesn't exist.
    bool isOver() const { return !activity() || !activity()->isUpdating(); }
    bool refuseOver() const;  // if isOver(), tells the player and returns true
    // Returns the `check` of a question about a price: false if the page has been closed or isOver().
    std::function<bool()> makeOfferCheck() const;
    // Call this with true while a draw is shown, so that no pop-up reveals the result. See
    // Scene::setIsEnableShowTips().
    static void holdNews(bool holds);
    // Calls holdNews() and ActivityHall::setIsRunning().
    void setIsRunning(bool isRunning);
    void openTab(const std::string& key);

    const Args m_args;

private:
    ActivityHall* getHall() const;
};
