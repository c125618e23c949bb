/*
 * Keeps the vitality missions of the lord and of the legion, with their totals and claimed boxes,
 * and exchanges them with the server. Reply handlers first update this state, then call the
 * observers, then dispatch global events, so listeners read the new values. The weekly missions
 * come with one request. The legion's need two steps: the reply with the task info stores which
 * missions are on offer and then requests the list, which is cut down to that offer when it
 * arrives.
 */
#include "Missions/VitalityManager.h"

#include <algorithm>

#include "Missions/AchieveManager.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/ServerDate.h"
#include "proto/Achievement.pb.h"
#include "proto/Group.pb.h"

static const MissionTable<WeekMissionConfig> weeklyTable(AchieveType::kWeekly);
static const MissionTable<LegionTaskConfig> familyTable(AchieveType::kFamilyActive);

namespace {

// The achievement messages are shared with other mission types. The handlers check this first, so
// that m_achieves gets no entries for types that belong elsewhere.
bool isVitality(AchieveType type) { return type == AchieveType::kWeekly || type == AchieveType::kFamilyActive; }

}  // namespace

VitalityManager::VitalityManager() {
    listen(&VitalityManager::onGetAchieveInfoReply);
    listen(&VitalityManager::onAchieveChangeNotify);
    listenReply(&VitalityManager::onGetAchieveRewardReply);
    listenReply(&VitalityManager::onGetBoxRewardReply);
    listenReply(&VitalityManager::onGetFamilyTaskInfoReply);
    listenReply(&VitalityManager::onGetFamilyBoxRewardReply);
    // The weekly list is requested after the initial data and again after a change of day. Its
    // reply renews m_listTime, on which isInited() depends.
    listen(init_data_finish, &VitalityManager::onGetAchieveInfoRequest);
    listen(day_passed_delay_31s, &VitalityManager::onGetAchieveInfoRequest);
}

// ---------------------------------------------------------------- missions

std::vector<Achieve> VitalityManager::getAchieveWithSort(AchieveType type) const {
    std::vector<Achieve> sorted;
    for (const auto& [id, achieve] : getAllAchieves(type)) sorted.push_back(achieve);
    // Sorts by the numbers of AchieveState: rewards to take (1), then unfinished (2), then claimed
    // (3). Missions in the same state keep their order, so the states 2, 1, 3, 1 become 1, 1, 2,
    // 3.
    std::ranges::stable_sort(sorted, {}, &Achieve::getState);
    return sorted;
}

void VitalityManager::onGetAchieveInfoRequest() {
    Socket::instance().send<msg::msgc11900>(
        [](auto& request) { request.set_type(static_cast<int>(AchieveType::kWeekly)); });
}

void VitalityManager::onGetAchieveInfoReply(const msg::msgs11900& reply) {
    const msg::msgachievement& list = reply.achievement();
    const auto type = static_cast<AchieveType>(list.type());
    if (!isVitality(type)) return;
    m_achieves[type] = readAchieves(list);
    if (type == AchieveType::kWeekly) {
        const msg::msgweekarg& week = list.week_arg();
        m_listTime = serverTime();
        m_week = week.active_num();
        // The box lists are replaced and not added to, so boxes claimed in an earlier period
        // disappear with the new list.
        m_dayBoxes = {week.day_box_list().begin(), week.day_box_list().end()};
        m_weekBoxes = {week.week_box_list().begin(), week.week_box_list().end()};
    } else {
        // Keeps only the missions on offer: with an offer of {3, 5}, a list of 1 to 5 shrinks to 3
        // and 5. An empty offer removes them all, so the offer must be stored before this reply
        // arrives.
        std::erase_if(m_achieves[type], [this](const auto& entry) { return !m_familyOffer.contains(entry.first); });
    }
    notifyObservers(&VitalityObserver::onGetAchieveInfo, type);
    EventDispatcher::instance().dispatcher(type == AchieveType::kWeekly ? weekly_achieve_refresh
                                                                        : family_achieve_changed);
}

void VitalityManager::onAchieveChangeNotify(const msg::msgs11901& push) {
    // Collects the types so that each event is sent once, after the loop, even if three weekly
    // missions finish in one message. Progress that finishes nothing reaches the observers but
    // causes no event.
    std::set<AchieveType> finished;
    for (const msg::msgprogress& record : push.progress_list()) {
        const auto type = static_cast<AchieveType>(record.type());
        Achieve* achieve = isVitality(type) ? findAchieve(type, record.id()) : nullptr;
        // Skips records of other types and missions that aren't in the stored list.
        if (!achieve) continue;
        achieve->updateInfo(record);
        if (achieve->isFinished()) finished.insert(type);
        notifyObservers(&VitalityObserver::onAchieveChanged, type, record.id());
    }
    for (const AchieveType type : finished)
        EventDispatcher::instance().dispatcher(type == AchieveType::kWeekly ? weekly_achieve_changed
                                                                            : family_achieve_changed);
}

void VitalityManager::onGetAchieveRewardReply(const msg::msgs11902& reply) {
    const auto type = static_cast<AchieveType>(reply.type());
    if (!isVitality(type)) return;
    const bool isOwn = type == AchieveType::kWeekly;
    // The reply carries the new total of the week or of the legion, so it is assigned and not
    // added.
    if (isOwn)
        m_week = reply.gongxun();
    else
        m_family = reply.group_active_num();
    if (Achieve* achieve = findAchieve(type, reply.id())) {
        achieve->setState(AchieveState::kHaseReward);
        // The reply has no total for the member's own share, so the points are added here. This
        // needs the mission's row and is left out if the mission isn't stored.
        if (!isOwn) m_member += achieve->getConfig().points;
        g_scene->showMoneyTips(Serialize::format("achieve_vitality_gain", achieve->getConfig().points));
        g_scene->showReward(achieve->getRewardList());
    }
    notifyObservers(&VitalityObserver::onGetAchieveReward, type, reply.id());
    EventDispatcher::instance().dispatcher(achieve_change);
    EventDispatcher::instance().dispatcher(isOwn ? weekly_achieve_changed : family_achieve_changed);
}

// ---------------------------------------------------------------- vitality of the lord

bool VitalityManager::isInited() const { return isSameDay(m_listTime, serverTime()); }

// Adds up the points of claimed missions. With 10 and 20 claimed and 15 finished but not claimed,
// the result is 30.
int VitalityManager::getVitalityInDay() const {
    int sum = 0;
    for (const auto& [id, achieve] : getAllAchieves(AchieveType::kWeekly)) {
        if (achieve.isClaimed()) sum += achieve.getConfig().points;
    }
    return sum;
}

// The index is sent as the box id. The type goes with it, because day and week boxes have separate
// tables and separate sets of claimed ids.
void VitalityManager::onGetBoxRewardRequest(int index, VitalityBoxType type) {
    Socket::instance().sendAndLock<msg::msgc11906>([&](auto& request) {
        request.set_box_id(index);
        request.set_type(static_cast<int>(type));
    });
}

void VitalityManager::onGetBoxRewardReply(const msg::msgs11906& reply) {
    const auto type = static_cast<VitalityBoxType>(reply.type());
    const bool isOfDay = type == VitalityBoxType::kDaily;
    (isOfDay ? m_dayBoxes : m_weekBoxes).insert(reply.box_id());
    Found<BoxRow> row;
    if (isOfDay)
        row = DayMissionBoxConfig::find(reply.box_id());
    else
        row = WeekMissionBoxConfig::find(reply.box_id());
    // The box already counts as claimed at this point. If its id has no row, just the reward
    // display is left out.
    if (row) g_scene->showReward(rewardsOf(row->reward));
    notifyObservers(&VitalityObserver::onGetBoxReward, reply.box_id(), type);
    EventDispatcher::instance().dispatcher(achieve_change);
    EventDispatcher::instance().dispatcher(weekly_box_reward);
}

// ---------------------------------------------------------------- vitality of the legion

void VitalityManager::onGetFamilyTaskInfoRequest() { Socket::instance().send(msg::msgc12128()); }

void VitalityManager::onGetFamilyTaskInfoReply(const msg::msgs12128& reply) {
    m_family = reply.group_task_num();
    m_member = reply.personal_task_num();
    // Claimed boxes of the legion and of the member go into one set. Since the type isn't stored,
    // an id must not stand for a box of each kind.
    m_familyBoxes = {reply.group_reward_list().begin(), reply.group_reward_list().end()};
    m_familyBoxes.insert(reply.reward_list().begin(), reply.reward_list().end());
    m_familyOffer = {reply.mission_list().begin(), reply.mission_list().end()};
    // Observers hear of the new totals here, before the matching missions have been requested.
    // Those are announced later by onGetAchieveInfo.
    notifyObservers(&VitalityObserver::onGetFamilyTaskInfo);
    // Sent only now, because the reply is filtered by the offer stored above.
    Socket::instance().send<msg::msgc11900>(
        [](auto& request) { request.set_type(static_cast<int>(AchieveType::kFamilyActive)); });
}

void VitalityManager::onGetFamilyBoxRewardRequest(int boxId, VitalityBoxType type) {
    Socket::instance().sendAndLock<msg::msgc12129>([&](auto& request) {
        request.set_box_id(boxId);
        request.set_type(static_cast<int>(type));
    });
}

void VitalityManager::onGetFamilyBoxRewardReply(const msg::msgs12129& reply) {
    // The type isn't needed to store the box or find its reward; it is only passed on to the
    // observers.
    m_familyBoxes.insert(reply.box_id());
    if (const auto row = LegionTaskBoxConfig::find(reply.box_id())) g_scene->showReward(rewardsOf(row->reward));
    notifyObservers(&VitalityObserver::onGetFamilyBoxReward, reply.box_id(),
                    static_cast<VitalityBoxType>(reply.type()));
    EventDispatcher::instance().dispatcher(achieve_change);
    EventDispatcher::instance().dispatcher(family_achieve_changed);
}

// Drops the legion's data and leaves the weekly data alone. Observers aren't told, so an open
// screen keeps its old content until something else refreshes it. As the offer is cleared too, a
// legion list that arrives before a new offer ends up empty.
void VitalityManager::cleanAllFamilyAchieves() {
    m_achieves.erase(AchieveType::kFamilyActive);
    m_familyOffer.clear();
    m_familyBoxes.clear();
    m_family = m_member = 0;
}
