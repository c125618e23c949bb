/*
 * Keeps the lord's title and the rewards taken for titles as the server reports them, and judges
 * from them and the title table which benefits he has and whether he may rise. onAllRequest() asks
 * for the title and for the progress of the conditions. The replies fill m_nobility, m_rewards and
 * the inherited m_achieves, and the getters work out their results from these when called. A
 * handler stores the new state before it tells the observers, who read it back through the
 * getters. The red dot of the tab checks again on nobility_refresh.
 */
#include "Nobility/NobilityManager.h"

#include <algorithm>

#include "Hero/HeroManager.h"
#include "Hero/HeroSource.h"
#include "Net/Socket.h"
#include "Player/InitData.h"
#include "Player/LevelReached.h"
#include "RedDot/RedDotManager.h"
#include "Rewards/RewardShowPanel.h"
#include "Scene.h"
#include "Stratagems/PlanShopUtil.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "Util/FindIn.h"
#include "proto/Achievement.pb.h"
#include "proto/Nobilitytitle.pb.h"

static const MissionTable<PromotionConditionsConfig> conditions(AchieveType::kNobility);
static const HeroSource ownTitleSource({.give = [](const Hero&) {
    return NobilityManager::instance().getNoblityAttr();
}});
static bool canRise() { return NobilityManager::instance().checkNobility(); }
static const RedDot tabDot({.node = "LordPanel.tep3", .events = {nobility_refresh}, .check = canRise});
static const FeatureUpgrade titleStep(FunctionOpenId::kJueWei,
                                      [] { return NobilityManager::instance().isCanUpgradeNobility(); });

NobilityManager::NobilityManager() {
    listenReply(&NobilityManager::onNobilityInfoReply);
    listenReply(&NobilityManager::onNobilityUpgradeReply);
    listenReply(&NobilityManager::onNobilityRewardReply);
    listen(&NobilityManager::onGetAchieveInfoReply);
    listen(&NobilityManager::onAchieveChangeNotify);
    listen(init_data_finish, &NobilityManager::onAllRequest);
    // At login the feature may still be closed, and onAllRequest() then sends nothing. This asks
    // again once the lord reaches the level that opens it.
    listen(player_attr_changed, [this](const PlayerAttrChange& change) {
        if (hasReached(change, FunctionNoticeManager::instance().getOpenLevel(FunctionOpenId::kJueWei))) onAllRequest();
    });
}

// ---------------------------------------------------------------- the title

int NobilityManager::getMaxNobility() { return static_cast<int>(NobilityTitleConfig::rows().size()); }

AttributeMap NobilityManager::getNoblityAttr() const {
    // Title 0 has no row, so a lord without a title gets an empty map.
    const auto row = NobilityTitleConfig::find(m_nobility);
    return row ? AttributeMap(row->privilege3.begin(), row->privilege3.end()) : AttributeMap();
}

double NobilityManager::getPrivilegeNumBy(Privilege privilege) const {
    const auto row = NobilityTitleConfig::find(m_nobility);
    return row && privilege == Privilege::kBuildTime ? row->privilege1 : 0;
}

// With m_nobility 3 and m_rewards {1, 2}, title 4 is kNotFinish, 3 is kCanReward and 2 is
// kHasReward. The title must be an id from the table, since 0 would count as reached.
RewardState NobilityManager::getNobRewardState(int title) const {
    if (title > m_nobility) return RewardState::kNotFinish;
    return m_rewards.contains(title) ? RewardState::kHasReward : RewardState::kCanReward;
}

bool NobilityManager::isHasReward() const {
    return std::ranges::any_of(NobilityTitleConfig::rows(), [this](const auto& row) {
        return getNobRewardState(row.id) == RewardState::kCanReward;
    });
}

bool NobilityManager::checkPlanUnlock(JiCeType plan) const {
    const auto row = PlanShopConfig::find(static_cast<int>(plan));
    return row && m_nobility >= row->unlock_nobilitytitle;
}

std::string NobilityManager::getLockedNobilityName(JiCeType plan) {
    const auto row = PlanShopConfig::find(static_cast<int>(plan));
    const auto title = row ? NobilityTitleConfig::find(row->unlock_nobilitytitle) : nullptr;
    return title ? title->name : "";
}

// ---------------------------------------------------------------- the conditions for the next title

bool NobilityManager::isFinish(const Achieve& condition) {
    return condition.getProgress() >= condition.getMaxProgress();
}

std::vector<Achieve> NobilityManager::getCurAchieves() const {
    std::vector<Achieve> current;
    const auto row = NobilityTitleConfig::find(m_nobility);
    for (const auto& [id, condition] : getAllAchieves(AchieveType::kNobility)) {
        // Keeps just the conditions that the row of the current title names. Without a title there
        // is no row, and the list stays empty.
        if (row && std::ranges::count(row->promotion_conditions, id) > 0) current.push_back(condition);
    }
    // Stable, so that both groups keep their order: 1 done, 2 open, 3 done, 4 open becomes 2, 4,
    // 1, 3.
    std::ranges::stable_partition(current, [](const Achieve& condition) { return !isFinish(condition); });
    return current;
}

bool NobilityManager::isFinishAllAchieves() const {
    // all_of is true for an empty list, so a lord without a title needs no conditions for the
    // first one. The contains() test stops this from also happening while the conditions are not
    // loaded, such as just after an upgrade.
    return m_achieves.contains(AchieveType::kNobility) && std::ranges::all_of(getCurAchieves(), isFinish);
}

void NobilityManager::notifyAchieves() {
    notifyObservers(&NobilityObserver::onNobilityAchieveChange);
    EventDispatcher::instance().dispatcher(nobility_refresh);
}

void NobilityManager::onGetAchieveInfoReply(const msg::msgs11900& reply) {
    if (reply.achievement().type() != static_cast<int>(AchieveType::kNobility)) return;
    m_achieves[AchieveType::kNobility] = readAchieves(reply.achievement());
    notifyAchieves();
}

void NobilityManager::onAchieveChangeNotify(const msg::msgs11901& push) {
    bool hasChanged = false;
    for (const msg::msgprogress& record : push.progress_list()) {
        Achieve* condition = findAchieve(static_cast<AchieveType>(record.type()), record.id());
        if (!condition) continue;
        condition->updateInfo(record);
        hasChanged = true;
    }
    // One notification for the whole push, and none if this store holds none of its records.
    if (hasChanged) notifyAchieves();
}

// ---------------------------------------------------------------- requests

void NobilityManager::onAllRequest() {
    if (!FunctionNoticeManager::instance().checkOpen(FunctionOpenId::kJueWei)) return;
    Socket::instance().send(msg::msgc14100());
    onGetAchieveInfoRequest();
}

void NobilityManager::onGetAchieveInfoRequest() {
    Socket::instance().send<msg::msgc11900>(
        [](auto& request) { request.set_type(static_cast<int>(AchieveType::kNobility)); });
}

void NobilityManager::onNobilityUpgradeRequest() { Socket::instance().sendAndLock(msg::msgc14101()); }

void NobilityManager::onNobilityRewardRequest(int title) {
    Socket::instance().sendAndLock<msg::msgc14102>([title](auto& request) { request.set_id(title); });
}

void NobilityManager::onNobilityInfoReply(const msg::msgs14100& reply) {
    m_nobility = reply.level();
    m_rewards = {reply.reward_list().begin(), reply.reward_list().end()};
    HeroManager::instance().update(ownTitleSource);
    // The title decides which conditions are current, so their observers are told here too. The
    // two replies to onAllRequest() may therefore come in either order.
    notifyAchieves();
}

void NobilityManager::onNobilityUpgradeReply(const msg::msgs14101& reply) {
    m_nobility = reply.level();
    m_achieves.clear();  // the next title has other conditions
    // Until the answer comes, isFinishAllAchieves() is false, so the page cannot ask for a second
    // upgrade. The answer also sends nobility_refresh, which this method does not do itself.
    onGetAchieveInfoRequest();
    notifyObservers(&NobilityObserver::onNobilityUpgradeReply);
    // After the observers, so that the gained fight power is shown after the new title.
    HeroManager::instance().update(ownTitleSource);
}

void NobilityManager::onNobilityRewardReply(const msg::msgs14102& reply) {
    // Stored first, because the observers below read the state through getNobRewardState().
    m_rewards.insert(reply.id());
    if (const auto row = NobilityTitleConfig::find(reply.id())) g_scene->showReward(rewardsOf(row->reward));
    notifyObservers(&NobilityObserver::onNobilityRewardReply, reply.id());
    EventDispatcher::instance().dispatcher(nobility_refresh);
}
