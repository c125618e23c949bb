/*
 * Defines the signs of three buildings as static objects, each made of a text key, a count
 * function, the events that can change the count and a refusal function. Counts and refusals look
 * up their activity on each call, so no activity pointer is stored here. isRunning() supplies the
 * counts, and whenOpen() turns an activity's state into the text of a refusal.
 */
#include "Activity/NewActivityManager.h"
#include "Buildings/TerrSign.h"
#include "Expedition/ExpeditionManager.h"
#include "Merchants/ActivityShop.h"
#include "Serialize.h"
#include "Util/TimeText.h"

// Signs above the buildings that lead to activities: the merchants and the relics (遗迹).

namespace {

ActivityBase* getActivity(int id) { return NewActivityManager::instance().getActivity(id); }

// The result is an int because it serves as a sign's count: 1 while the activity runs, 0 in
// another state or if there is no activity.
int isRunning(const ActivityBase* activity) { return activity && activity->isUpdating(); }

// otherDay is a text key, not a text. It is used if the activity is missing, has no end time or
// isn't open at all. Before the start and after the end, the text contains the hour and minute
// instead.
std::string whenOpen(const ActivityBase* activity, const char* otherDay) {
    if (!activity || activity->getEndTime() == 0) return Serialize::text(otherDay);
    switch (activity->getState()) {
        case NewActivityState::kNotOpen: return Serialize::text(otherDay);
        case NewActivityState::kNotStart:
            return Serialize::format("Activity_opensToday", formatDate("H:M", activity->getStartTime()));
        case NewActivityState::kEnded:
            return Serialize::format("Activity_closedToday", formatDate("H:M", activity->getEndTime()));
        case NewActivityState::kUpdating: break;
    }
    return "";
}

const TerrSign westShopSign(
    "XiYuYouShang", {.text = "Activity_shopOpen",
                     .count = [] { return isRunning(ActivityWestShop::getCurrent()); },
                     .events = {activity_state_changed},
                     .refusal = [] { return whenOpen(ActivityWestShop::getCurrent(), "Activity_westShopDays"); }});
const TerrSign fightersShopSign(
    "WuDaoShangDian", {.text = "Activity_shopOpen",
                       .count = [] { return isRunning(getActivity(NewActivityType::kWuDaoShop1)); },
                       .events = {activity_state_changed},
                       .refusal = [] { return getActivity(NewActivityType::kWuDaoShop1)->getClosedReason(); }});

// Returns 1 if the relics are open, and the current chapter isn't finished or there is another one.
int canGoOn() {
    const ExpeditionChapter* chapter = ExpeditionManager::instance().getCurChapter();
    // A finished chapter still counts while another follows it; a finished last chapter gives 0.
    // The null check has to come first.
    return chapter && isRunning(getActivity(NewActivityType::kExpedition)) &&
           (!chapter->isFinish() || chapter->hasNext());
}
const TerrSign relicsSign("YiJi", {.text = "Expedition_sign",
                                   .count = canGoOn,
                                   .events = {expedition_changed, activity_state_changed},
                                   .refusal = [] {
                                       return whenOpen(getActivity(NewActivityType::kExpedition), "Activity_notOpen");
                                   }});

}  // namespace
