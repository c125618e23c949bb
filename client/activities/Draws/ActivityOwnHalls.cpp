#include "Activity/ActivityHall.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "platform/Label.h"

// Base class of the dialogs in this file. Each dialog shows a single activity and closes when the activity ends. The
// layout has tabs `tep1`, `tep2` and so on if the activity has several pages.
class OwnHall : public ActivityHall, public ActivityObserver {
public:
    struct Args {
        int queue = 0;  // id of the activity, passed by the button; not used
        FIELDS(queue);
    };
    void onActivityChanged(int activityId) override;
    void onUpdateActivity(int) override;
    void onActivityEnded(int) override;

protected:
    OwnHall(int activityId, const char* layout) : m_activityId(activityId) { fileName = layout; }
    void initNode() override;

private:
    const int m_activityId;
};

void OwnHall::initNode() {
    ActivityHall::initNode();
    ActivityBase* activity = ActivityManager::instance().getActivity(m_activityId);
    const bool isHere = activity && activity->isUpdating();
    need("none").setVisible(!isHere);
    if (Node* time = find("time")) time->getParent()->setVisible(isHere);  // the parent also contains the clock symbol
    for (int i = 1; Node* tab = find("tep" + std::to_string(i)); ++i) tab->setVisible(isHere);
    if (!isHere) return;
    observe(*activity);
    const std::string key = std::to_string(m_activityId);
    for (int i = 1; Node* tab = find("tep" + std::to_string(i)); ++i)
        addActivityTab(i == 1 ? key : key + "@" + std::to_string(i), *tab);
    if (find("tep1")) {
        selectTabButton(key);
    } else {
        activity->updateInfo();
        openTabNode(key);
    }
    onUpdateActivity(m_activityId);
    onActivityChanged(m_activityId);
}

void OwnHall::onActivityChanged(int activityId) {
    const ActivityBase* activity = ActivityManager::instance().getActivity(m_activityId);
    Node* tab = activityId == m_activityId && activity ? find("tep1") : nullptr;
    if (tab) refreshRedDot(*tab, activity->hasReward());
}

void OwnHall::onUpdateActivity(int) {
    const ActivityBase* activity = ActivityManager::instance().getActivity(m_activityId);
    if (auto* time = find<Label>("time"); time && activity)
        time->setString(formatDTime(Serialize::text("activity_BaseTabs_1_c"), activity->getLeftTime()));
}

void OwnHall::onActivityEnded(int) {
    g_scene->showTipByKey("activity_FestivalPanel_3");
    close();
}

// The dialog with the wheel that costs lottery tickets from the bag (活动转盘).
class ActivityLivelyTurnTablePanel : public OwnHall {
public:
    explicit ActivityLivelyTurnTablePanel(const Args&)
        : OwnHall(NewActivityType::kActiveTable, "MenuScene/NodeUI/ActivityLivelyTurnTableBg") {}
};
REGISTER_DIALOG(ActivityLivelyTurnTablePanel, "Activity.ActivityLivelyTurnTablePanel");

// The dialog with the slot roulette 藏兵阁.
class ActivityBingFaPanel : public OwnHall {
public:
    explicit ActivityBingFaPanel(const Args&)
        : OwnHall(NewActivityType::kBingFaRoulette, "MenuScene/NodeUI/ActivityBingFa") {}
};
REGISTER_DIALOG(ActivityBingFaPanel, "Activity.ActivityBingFaPanel");

// The dialog with the wishing wheel of the beasts (神兽祈愿). On the second page, the player exchanges beast fragments.
class AnimalsTurnTableMainPanel : public OwnHall {
public:
    explicit AnimalsTurnTableMainPanel(const Args&)
        : OwnHall(NewActivityType::kAnimalTable, "MenuScene/NodeUI/AnimalsTurnTableMain") {}
};
REGISTER_DIALOG(AnimalsTurnTableMainPanel, "Activity.AnimalsTurnTableMainPanel");

class RedHeroTurnTableMainPanel : public OwnHall {
public:
    explicit RedHeroTurnTableMainPanel(const Args&)
        : OwnHall(NewActivityType::kRedHeroTable, "MenuScene/NodeUI/RedHeroTurnTableMain") {}
};
REGISTER_DIALOG(RedHeroTurnTableMainPanel, "Activity.RedHeroTurnTableMainPanel");
