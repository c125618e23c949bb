/*
 * Keeps the client's copy of the server's mission lists and turns server messages into observer
 * calls and events. A list reply (11900) replaces the stored missions of its type, or extends them
 * for offers; a push (11901) updates stored missions in place; a reward reply (11902) marks or
 * removes what was claimed. Handlers change the stored state before they tell anyone, so observers
 * and event listeners can query the manager at once. The current main mission is derived from the
 * stored list, so updateMainAchieve() has to run after a list or push has changed the main
 * missions.
 */
#include "Missions/AchieveManager.h"

#include <algorithm>

#include "Match/MatchManager.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "Util/Record.h"
#include "proto/Achievement.pb.h"

// onGetRewardReply() looks up config rows by type through missionTables(). kMapMission and
// kChapter pass isValidAchieveType() but have no table in this list.
static const MissionTable<RoleMissionConfig> mainLineTable(AchieveType::kMainLine);
static const MissionTable<MeritoriousMissionConfig> meritTable(AchieveType::kGongXun);
static const MissionTable<LegionWarPrestigeMissionConfig> prestigeTable(AchieveType::kWeiWang);
static const MissionTable<LegionWarLegionMissionConfig> legionWarTable(AchieveType::kJunTuanDaShi);
static const MissionTable<BoxMissionConfig> recordTable(AchieveType::kZhengJi);
static const MissionTable<DayGiftConfig> dayGiftTable(AchieveType::kDayGift);
static const MissionTable<WeekGiftConfig> weekGiftTable(AchieveType::kWeekGift);
static const MissionTable<GrowGiftConfig> growGiftTable(AchieveType::kGrowGift);
static const MissionTable<PushGiftConfig> offerTable(AchieveType::kLimitedTimePreferential);

AchieveManager::AchieveManager() {
    listen(&AchieveManager::onGetAchieveInfoReply);
    listen(&AchieveManager::onAchieveChangeNotify);
    listenReply(&AchieveManager::onGetRewardReply);
    listenReply(&AchieveManager::onGetGiftDayBoxReply);
    listenReply(&AchieveManager::onGetGongXunBoxRewardReply);
    listenReply(&AchieveManager::onGetWeiWangBoxRewardReply);
    listen(day_passed_delay_31s, &AchieveManager::onDayPassed);
    // The legion's war missions and the daily and weekly packs aren't requested here, but
    // onDayPassed() includes them. Main missions are the reverse: requested here, not on a change
    // of day.
    listen(init_data_finish, [this] {
        for (const AchieveType type : {AchieveType::kMainLine, AchieveType::kGongXun, AchieveType::kWeiWang,
                                       AchieveType::kZhengJi, AchieveType::kGrowGift})
            onGetAchieveInfoRequest(type);
    });
}

// Filters list and reward replies, whose type is a bare number cast to the enum. Without a case
// here, a type's lists are dropped before they can create an entry in m_achieves. Pushes don't
// pass through this check; they skip missions that findAchieve() can't find.
bool AchieveManager::isValidAchieveType(AchieveType type) {
    switch (type) {
        case AchieveType::kMainLine:
        case AchieveType::kMapMission:
        case AchieveType::kChapter:
        case AchieveType::kGongXun:
        case AchieveType::kJunTuanDaShi:
        case AchieveType::kWeiWang:
        case AchieveType::kZhengJi:
        case AchieveType::kLimitedTimePreferential:
        case AchieveType::kDayGift:
        case AchieveType::kWeekGift:
        case AchieveType::kGrowGift: return true;
        default: return false;
    }
}

// ---------------------------------------------------------------- queries

std::vector<Achieve> AchieveManager::getAchieveWithSort(AchieveType type) const {
    // The order is that of getAllAchieves(); nothing is sorted here. The result holds copies, so
    // it outlives a new list but doesn't follow later changes.
    std::vector<Achieve> sorted;
    for (const auto& [id, achieve] : getAllAchieves(type)) {
        if (!isSpecialAchieve(id)) sorted.push_back(achieve);
    }
    return sorted;
}

// ---------------------------------------------------------------- requests

void AchieveManager::onGetAchieveInfoRequest(AchieveType type) {
    Socket::instance().send<msg::msgc11900>([&](auto& request) { request.set_type(static_cast<int>(type)); });
}

void AchieveManager::onGetRewardRequest(const Achieve& achieve) {
    Socket::instance().sendAndLock<msg::msgc11902>([&](auto& request) {
        request.set_type(static_cast<int>(achieve.getType()));
        request.set_id(achieve.getId());
    });
}

void AchieveManager::onGetGiftDayBoxRequest() { Socket::instance().sendAndLock(msg::msgc11911()); }

void AchieveManager::onDayPassed() {
    for (const AchieveType type :
         {AchieveType::kGongXun, AchieveType::kWeiWang, AchieveType::kJunTuanDaShi, AchieveType::kZhengJi,
          AchieveType::kWeekGift, AchieveType::kDayGift, AchieveType::kGrowGift})
        onGetAchieveInfoRequest(type);
}

// ---------------------------------------------------------------- lists

// A list replaces all missions of its type. Only limited-time offers are added to the existing ones, because the server
// sends them one by one.
void AchieveManager::onGetAchieveInfoReply(const msg::msgs11900& reply) {
    const msg::msgachievement& list = reply.achievement();
    const auto type = static_cast<AchieveType>(list.type());
    if (!isValidAchieveType(type)) return;
    Achieves achieves = readAchieves(list);
    // merge() keeps the entry that is already in the target, so the new version of an offer wins.
    // With offers 1 and 2 stored and 2 and 3 arriving, the result is the old 1 and the new 2 and
    // 3. This has to happen before the assignment below overwrites the stored offers.
    if (type == AchieveType::kLimitedTimePreferential) achieves.merge(m_achieves[type]);
    m_achieves[type] = std::move(achieves);
    // The new list already carries the server's claimed state, so the local marks for this type
    // are obsolete.
    m_claimed.erase(type);
    switch (type) {
        case AchieveType::kMainLine: updateMainAchieve(); break;
        case AchieveType::kGongXun:
            // Built anew from the reply, so a box that the list doesn't name counts as not taken.
            m_merit = {list.gongxun_arg().gongxun(),
                       {list.gongxun_arg().reward_box_id().begin(), list.gongxun_arg().reward_box_id().end()}};
            break;
        case AchieveType::kWeiWang: setWeiWang(list.role_arg()); break;
        case AchieveType::kJunTuanDaShi:
            m_warStart = getWarTime().start;
            m_warStep = getTxdsCurIndex();
            m_isWarOver = getJtdsIsEnd();
            break;
        // The box is available while day_reward is 0. onGetGiftDayBoxReply() clears the flag
        // without waiting for another list.
        case AchieveType::kDayGift: m_hasGiftDayBox = list.recharge_arg().day_reward() == 0; break;
        default: break;
    }
    notifyObservers(&AchieveObserver::onRefreshAchieve, type);
    EventDispatcher& bus = EventDispatcher::instance();
    switch (type) {
        case AchieveType::kMainLine: return bus.dispatcher(main_achieve_refresh);
        case AchieveType::kGongXun: return bus.dispatcher(gongxun_achieve_refresh);
        case AchieveType::kZhengJi: return bus.dispatcher(zhengji_achieve_refresh);
        case AchieveType::kDayGift:
        case AchieveType::kWeekGift: return bus.dispatcher(activity_gift_state_changed);
        default: return;
    }
}

void AchieveManager::onAchieveChangeNotify(const msg::msgs11901& push) {
    // Grouped by type, so observers get one call per type with all its ids, after every record has
    // been applied. A push with daily pack 3 and weekly pack 5 gives one call for kDayGift with
    // both ids, so an id reported there may have to be looked up under kWeekGift.
    std::map<AchieveType, std::vector<int>> changed;
    for (const msg::msgprogress& record : push.progress_list()) {
        const auto type = static_cast<AchieveType>(record.type());
        Achieve* achieve = findAchieve(type, record.id());
        if (!achieve) continue;
        achieve->updateInfo(record);
        // Changes of weekly packs are reported as changes of daily packs.
        changed[type == AchieveType::kWeekGift ? AchieveType::kDayGift : type].push_back(record.id());
    }
    EventDispatcher& bus = EventDispatcher::instance();
    for (const auto& [type, ids] : changed) {
        // Runs before the observers, because a claimed main mission can open the next chapter and
        // they may ask for the current one.
        if (type == AchieveType::kMainLine) updateMainAchieve();
        notifyObservers(&AchieveObserver::onAchieveChanged, type, ids);
        switch (type) {
            case AchieveType::kMainLine: bus.dispatcher(main_achieve_changed); break;
            case AchieveType::kGongXun: bus.dispatcher(gongxun_achieve_changed); break;
            case AchieveType::kZhengJi: bus.dispatcher(zhengji_achieve_refresh); break;
            case AchieveType::kDayGift: bus.dispatcher(activity_gift_state_changed); break;
            default: break;
        }
    }
}

// ---------------------------------------------------------------- rewards

// The reply also arrives for the missions of other features, which handle it themselves.
void AchieveManager::onGetRewardReply(const msg::msgs11902& reply) {
    const auto type = static_cast<AchieveType>(reply.type());
    if (!isValidAchieveType(type)) return;
    const int id = reply.id();
    EventDispatcher& bus = EventDispatcher::instance();
    const FindMission* findRow = findIn(missionTables(), type);
    // Null if the type has no table or the table lacks the id. The reward window is then skipped,
    // but the claim is still processed.
    const auto row = findRow ? (*findRow)(id) : nullptr;
    const bool showsReward = type != AchieveType::kZhengJi;  // the reward is a war box, which isn't shown here
    if (row && showsReward) g_scene->showReward(rewardsOf(row->reward));
    switch (type) {
        case AchieveType::kMainLine: bus.dispatcher(main_achieve_changed); break;  // the new state arrives with a push
        // Only merit takes its new total from the reply; the claim itself is handled together with
        // the two types below.
        case AchieveType::kGongXun: m_merit.total = reply.gongxun(); [[fallthrough]];
        case AchieveType::kWeiWang:
        case AchieveType::kZhengJi:
            // Marked before the event is sent, so a listener that checks for open rewards no
            // longer counts this mission.
            setClaimed(type, id);
            bus.dispatcher(gongxun_achieve_changed);
            // The reward is a war box, so the list of war boxes is requested.
            if (type == AchieveType::kZhengJi) MatchManager::instance().onGetBoxInfoRequest();
            break;
        case AchieveType::kJunTuanDaShi:
        case AchieveType::kGrowGift: setClaimed(type, id); break;
        case AchieveType::kDayGift:
            // A daily pack with a successor leaves the list once it is collected; the last of a
            // chain, with next_id 0, stays. Observers hear of a removal only if the pack was
            // really stored.
            if (row && row->next_id > 0 && m_achieves[type].erase(id) > 0)
                notifyObservers(&AchieveObserver::onRemoveAchieve, type, id);
            [[fallthrough]];
        case AchieveType::kWeekGift: bus.dispatcher(activity_gift_state_changed); break;
        default: break;
    }
    notifyObservers(&AchieveObserver::onGetAchieveReward, type, id);
    bus.dispatcher(achieve_change);
}

void AchieveManager::onGetGiftDayBoxReply(const msg::msgs11911& reply) {
    // Cleared first, so listeners of the event below already see the box as taken.
    m_hasGiftDayBox = false;
    g_scene->showReward(rewardsOf(reply.reward_list()));
    EventDispatcher::instance().dispatcher(activity_gift_state_changed);
    notifyObservers(&AchieveObserver::onGetGiftDayBox);
}

// ---------------------------------------------------------------- main missions

const Achieve* AchieveManager::getCurMainAchieve() const { return getAchieve(AchieveType::kMainLine, m_mainAchieve); }

const Achieve* AchieveManager::getCurMainSubAchieve() const {
    // The steps are copies in a local vector, so a pointer to the first would dangle. Its id is
    // used to find the stored mission instead.
    const auto steps = getMainSubAchieve(m_mainAchieve);
    return steps.empty() ? getCurMainAchieve() : getAchieve(AchieveType::kMainLine, steps.front().getId());
}

std::vector<Achieve> AchieveManager::getMainSubAchieve(int head) const {
    std::vector<Achieve> steps;
    for (const Achieve& achieve : getAchieveWithSort(AchieveType::kMainLine)) {
        // Heads have no front_id and drop out, as do missions that the table lacks, since
        // missionRow() gives them 0. For head 20, steps with front_id 10 or 20 are kept and those
        // with 30 are not. Head 0, when no chapter is open, gives an empty result.
        const int front = missionRow<RoleMissionConfig>(achieve.getId()).front_id;
        if (front > 0 && front <= head && !achieve.isClaimed()) steps.push_back(achieve);
    }
    // While the lord takes part in a match or in the emperor war, unfinished missions that need several matches come
    // last.
    const auto waits = [](const Achieve& step) {
        const auto& row = missionRow<RoleMissionConfig>(step.getId());
        return GamePlayer::instance().isInWorld() && row.progress_type == ProgressType::kMatchFought &&
               row.progress > 1;
    };
    // The order of the two partitions matters: the second one decides last, so a finished mission
    // leads even if it waits. Take B (waiting), A (open), D (waiting, finished) and C (finished):
    // the first gives A, C, B, D and the second C, D, A, B. Being stable, both keep the order
    // within each group.
    std::ranges::stable_partition(steps, std::not_fn(waits));
    std::ranges::stable_partition(steps, &Achieve::isFinished);
    return steps;
}

// Picks the first unclaimed head as the open chapter, or 0 if none is left.
void AchieveManager::updateMainAchieve() {
    const auto& all = getAllAchieves(AchieveType::kMainLine);
    const auto head = std::ranges::find_if(all, [](const auto& entry) {
        return !entry.second.isClaimed() && missionRow<RoleMissionConfig>(entry.first).front_id <= 0;
    });
    // exchange() stores the new head and returns the old one, so repeated calls with the same head
    // announce nothing. The first list after the start changes 0 to a head and therefore announces
    // that chapter, too, if it has a title.
    const int before = std::exchange(m_mainAchieve, head == all.end() ? 0 : head->first);
    if (m_mainAchieve != before && !missionRow<RoleMissionConfig>(m_mainAchieve).des_title.empty())
        notifyObservers(&AchieveObserver::onChapterOpen, m_mainAchieve);
}
