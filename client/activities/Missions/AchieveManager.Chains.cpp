/*
 * Decides what the player sees of the merit, prestige and legion missions, and handles their
 * reward boxes. Merit and prestige missions form chains linked by next_id, of which
 * getCurGongXunAchieveWithSort() shows one mission at a time. setClaimed() records a taken reward
 * and requests the list again if the next mission isn't known yet. Replies about boxes update the
 * stored totals or boxes before the observers are told, so that they read the new state. Legion
 * missions depend on time instead: checkWarTime() compares the current step with the last one and
 * acts only on a change.
 */
#include <algorithm>

#include "Missions/AchieveManager.h"
#include "Net/Socket.h"
#include "Player/SecondsUntil.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/WarMap.h"
#include "WarWeek/EntrantManager.h"
#include "proto/Achievement.pb.h"

// The missions for merit (功勋) and prestige (军威), and the missions of a whole legion during a legion war.

// ---------------------------------------------------------------- chains

namespace {

// Prestige missions have their chain in the table. For the others it is part of the id: 3002 and
// 3005 both belong to chain 3.
int chainOf(const Achieve& achieve) {
    return achieve.getType() == AchieveType::kWeiWang ? missionRow<LegionWarPrestigeMissionConfig>(achieve.getId()).solt
                                                      : achieve.getId() / 1000;
}

// Returns the first mission of a chain that isn't claimed, or the last one if all are claimed. `achieve` is the mission
// to start with. Returns null if the server hasn't sent the next mission yet.
const Achieve* currentOf(const AchieveManager& missions, const Achieve* achieve) {
    // The chain must not lead back to itself, or the loop would never end once its missions are
    // claimed.
    while (achieve && achieve->isClaimed() && achieve->getConfig().next_id > 0)
        achieve = missions.getAchieve(achieve->getType(), achieve->getConfig().next_id);
    return achieve;
}

}  // namespace

std::vector<Achieve> AchieveManager::getCurGongXunAchieveWithSort(AchieveType type) const {
    std::map<int, const Achieve*> chains;
    for (const auto& [id, achieve] : getAllAchieves(type)) {
        // The missions come in the order of their ids and emplace() keeps the first entry, so a
        // chain starts with its lowest id: 3002 stays when 3005 follows.
        if (!isSpecialAchieve(id)) chains.emplace(chainOf(achieve), &achieve);
    }
    const std::set<int>* claimed = findIn(m_claimed, type);
    std::vector<Achieve> current;
    for (const auto& [chain, first] : chains) {
        const Achieve* achieve = currentOf(*this, first);
        if (!achieve) continue;
        const bool isDone = achieve->isClaimed();
        // A chain that is claimed to its end stays in the list only if its last mission is in
        // m_claimed, which setClaimed() fills.
        if (!isDone || (claimed && claimed->contains(achieve->getId()))) current.push_back(*achieve);
    }
    // The map is ordered by chain, which for prestige missions needn't be the order of the ids.
    std::ranges::sort(current, {}, &Achieve::getId);
    return current;
}

void AchieveManager::setClaimed(AchieveType type, int id) {
    Achieve* achieve = findAchieve(type, id);
    if (!achieve) return;
    achieve->setState(AchieveState::kHaseReward);
    m_claimed[type].insert(id);
    // The state must be set before this line, because currentOf() would otherwise stop at the
    // mission itself and never notice that the next one is missing.
    if (!currentOf(*this, achieve)) onGetAchieveInfoRequest(type);
}

// ---------------------------------------------------------------- totals and boxes

int AchieveManager::getGongXun(AchieveType type) const {
    return type == AchieveType::kWeiWang ? m_weiWang : m_merit.total;
}

// The highest points of a merit box, or 0 if the table is empty.
int AchieveManager::getMaxGongXun() const {
    int max = 0;
    for (const auto& box : MeritoriousMissionBoxConfig::rows()) max = std::max(max, box.points);
    return max;
}

bool AchieveManager::isCanRewardGongXunBox(int index) const {
    const auto box = MeritoriousMissionBoxConfig::find(index);
    return box && !hasGongXunBoxReward(index) && m_merit.total >= box->points;
}

// Unlike the overload with an index, this one is true only when no merit box is left to take.
bool AchieveManager::hasGongXunBoxReward() const {
    return std::ranges::all_of(MeritoriousMissionBoxConfig::rows(),
                               [this](const auto& box) { return hasGongXunBoxReward(box.id); });
}

bool AchieveManager::canGongXunReward(AchieveType type) const {
    // The second value of an entry tells whether the box is taken. Only boxes that the server has
    // sent are in this map, while merit boxes are checked from the table.
    const auto isOpen = [this](const auto& box) {
        const auto row = LegionWarMissionBoxConfig::find(box.first);
        return row && !box.second && m_weiWang >= row->points;
    };
    const bool hasBox = type == AchieveType::kWeiWang
                            ? std::ranges::any_of(m_weiWangBoxes, isOpen)
                            : std::ranges::any_of(MeritoriousMissionBoxConfig::rows(),
                                                  [this](const auto& box) { return isCanRewardGongXunBox(box.id); });
    // At the highest total, the missions are no longer shown.
    return hasBox || (getGongXun(type) < getMaxGongXun() &&
                      std::ranges::any_of(getCurGongXunAchieveWithSort(type), &Achieve::isFinished));
}

void AchieveManager::onGetGongXunBoxRewardRequest(int index) {
    Socket::instance().sendAndLock<msg::msgc11908>([&](auto& request) { request.set_box_id(index); });
}

void AchieveManager::onGetGongXunBoxRewardReply(const msg::msgs11908& reply) {
    m_merit.boxes.insert(reply.box_id());
    // The content comes from the local table by the id in the reply. The reply for a prestige box
    // brings its own reward list.
    if (const auto box = MeritoriousMissionBoxConfig::find(reply.box_id())) g_scene->showReward(rewardsOf(box->reward));
    notifyObservers(&AchieveObserver::onGetGongXunBoxReward, reply.box_id());
    EventDispatcher::instance().dispatcher(gongxun_box_reward);
}

void AchieveManager::onGetWeiWangBoxRewardRequest(int boxId) {
    Socket::instance().sendAndLock<msg::msgc11910>([&](auto& request) { request.set_box_id(boxId); });
}

void AchieveManager::onGetWeiWangBoxRewardReply(const msg::msgs11910& reply) {
    g_scene->showReward(rewardsOf(reply.reward_list()));
    setWeiWang(reply.role_arg());
    notifyObservers(&AchieveObserver::onGetWeiWangBoxReward);
}

// A message can contain only some boxes. The others keep their state, but boxes for another type of war or another
// level of the map are removed.
void AchieveManager::setWeiWang(const msg::msggroupwarrolearg& info) {
    m_weiWang = info.weiwang();
    // A message without boxes updates only the total, and box_info(0) below needs at least one
    // entry.
    if (info.box_info().empty()) return;
    // The id without its last digit identifies the group: after boxes 121 and 122, a message that
    // starts with 131 removes both, because 13 differs from 12. The first box stands for the whole
    // message.
    const int war = info.box_info(0).id() / 10;
    std::erase_if(m_weiWangBoxes, [war](const auto& box) { return box.first / 10 != war; });
    for (const auto& box : info.box_info()) m_weiWangBoxes[box.id()] = box.is_get();
}

// ---------------------------------------------------------------- missions of a legion

AchieveManager::WarTime AchieveManager::getWarTime() const {
    const GameMapType type = GameMapManager::instance().getMapType();
    if (type == GameMapType::kNone) return {};
    return {warMap(type).getFightTime(), EntrantManager::getFightTime(type, EntrantState::kFinish)};
}

// The limit counts from the start of the war, not from the previous mission. With a start at 1000
// and a limit of 600, the mission ends at 1600. Without a start, the result is 0.
int64_t AchieveManager::getLeftTime(const Achieve& achieve) const {
    if (m_warStart <= 0) return 0;
    const int limit = missionRow<LegionWarLegionMissionConfig>(achieve.getId()).time_limit;
    return secondsUntil(m_warStart + limit);
}

// Returns the lowest id that is unclaimed and still has time, or 0 if there is none.
int AchieveManager::getTxdsCurIndex() const {
    for (const auto& [id, achieve] : getAllAchieves(AchieveType::kJunTuanDaShi)) {
        if (!achieve.isClaimed() && getLeftTime(achieve) > 0) return id;
    }
    return 0;
}

// Claimed missions count here too, so the war isn't over while one of them has time left. If the
// war has started and the list is empty, the result is true.
bool AchieveManager::getJtdsIsEnd() const {
    return m_warStart > 0 && std::ranges::all_of(getAllAchieves(AchieveType::kJunTuanDaShi),
                                                 [this](const auto& entry) { return getLeftTime(entry.second) == 0; });
}

// Called each second, because the server sends no message when the time of a mission ends.
void AchieveManager::checkWarTime() {
    const int step = getTxdsCurIndex();
    const bool isOver = getJtdsIsEnd();
    if (step == m_warStep && isOver == m_isWarOver) return;
    // Both values are stored before the request, so the next call finds no difference and doesn't
    // send it again.
    m_warStep = step;
    m_isWarOver = isOver;
    onGetAchieveInfoRequest(AchieveType::kJunTuanDaShi);
    // The observers are told at once, because the time left has already changed the current step,
    // whatever the server replies later.
    notifyObservers(&AchieveObserver::onRefreshAchieve, AchieveType::kJunTuanDaShi);
}
