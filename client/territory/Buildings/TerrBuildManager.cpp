/*
 * Owns the buildings and build queues of the territory and keeps them in step with the server. The
 * constructor creates the buildings from the configuration; later messages only update them.
 * Requests send a message and change nothing here: the replies go through addBuild() and
 * addBuildQueue(), which update the objects and then notify the observers. When a level rises,
 * onLevelRaised() also updates other buildings and the heroes. The income of an absence is
 * gathered from a push and kept until it is shown and picked up.
 */
#include "Buildings/TerrBuildManager.h"

#include <algorithm>

#include "Buildings/TerrEntryBuild.h"
#include "Buildings/TerrOfflineIncomePanel.h"
#include "Buildings/TerrUtil.h"
#include "Hero/HeroManager.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "Unlocks/GuideManager.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "Util/TableAdd.h"
#include "platform/Log.h"
#include "proto/Building.pb.h"

REGISTER_TABLE(TerrBuildConfig);
REGISTER_TABLE(TerrBuildTypeConfig);
REGISTER_TABLE(TerrBuildQueueConfig);

const TerrBuildTypeConfig* TerrBuildTypeConfig::findBy(TerrBuildType type, int index) {
    for (const TerrBuildTypeConfig& row : rows()) {
        if (row.build_type == type && row.index == index) return &row;
    }
    return nullptr;
}

namespace {

// M can be any message with the fields type, index and id; the id is the one from the
// configuration.
template <class M>
M aboutBuild(const TerrBuild& build) {
    M request;
    request.set_type(static_cast<int>(build.getType()));
    request.set_index(build.getIndex());
    request.set_id(build.getConfigId());
    return request;
}

// The attributes are read from the building when they are asked for, so HeroManager has to be told
// to update this source after the building's level changes; see notifyHeroes().
const HeroSource trainingGroundSource({
    .give =
        [](const Hero&) {
            const TerrBuild* build = TerrBuildManager::instance().getBuildByType(TerrBuildType::kJiaoChang);
            return build ? build->getBuildAtrrNum() : AttributeMap();
        },
    .onlyAdds = true,
});

}  // namespace

std::map<std::string, TerrBuildManager::Maker>& TerrBuildManager::classes() {
    // A static variable inside the function is created at the first call, so static objects in
    // other files can use the map whatever the order of their initialization.
    static std::map<std::string, Maker> all;
    return all;
}

TerrBuildManager::TerrBuildManager() {
    // Rows with a type up to 0 or with the type 999 aren't buildings.
    constexpr int kNameOnly = 999;
    // Runs twice, so ordinary buildings come before entries in m_builds. Type 5 is added by the
    // first run and type 1000 by the second; 999 is skipped by both.
    const auto add = [this](bool isEntry) {
        for (const TerrBuildTypeConfig& row : TerrBuildTypeConfig::rows()) {
            const int type = static_cast<int>(row.build_type);
            if (type <= 0 || type == kNameOnly || (type > kNameOnly) != isEntry) continue;
            // A class registered for the type_name takes precedence over the two general classes.
            if (const auto own = classes().find(row.type_name); own != classes().end())
                m_builds.push_back(own->second(row, *this));
            else if (isEntry)
                m_builds.push_back(std::make_unique<TerrEntryBuild>(row, *this));
            else
                m_builds.push_back(std::make_unique<TerrBuild>(row, *this));
        }
    };
    add(false);
    add(true);
    // This needs the complete list, because the conditions of a building can ask for the level of
    // the main hall, which is searched for in m_builds.
    for (const auto& build : m_builds) build->updateState();
    for (const TerrBuildQueueConfig& row : TerrBuildQueueConfig::rows())
        m_buildQueues[row.id] = std::make_unique<TerrBuildQueue>(row.id);

    // Replies to requests that can lock are registered with listenReply(), the other messages with
    // listen().
    listen(&TerrBuildManager::onGetTerritoryBuildInfoReply);
    listenReply(&TerrBuildManager::onBuildUpgradeReply);
    listenReply(&TerrBuildManager::onBuildUpAccelerateReply);
    listenReply(&TerrBuildManager::onBuildQueueBuyReply);
    listen(&TerrBuildManager::onBuildUpFinishReply);
    listenReply(&TerrBuildManager::onGetBuildGeneralRewardReply);
    listen(&TerrBuildManager::onGetOfflineRewardReply);
    listenReply(&TerrBuildManager::onBuyOfflineTimeLimitReply);
    listenReply(&TerrBuildManager::onGetBuildUpgradeNowReply);
}

TerrBuildManager::~TerrBuildManager() = default;

// ---------------------------------------------------------------- buildings and queues

TerrBuild* TerrBuildManager::getBuildBy(int buildId) const {
    const auto found = std::ranges::find_if(m_builds, [&](const auto& b) { return b->getConfigId() == buildId; });
    return found == m_builds.end() ? nullptr : found->get();
}

TerrBuild* TerrBuildManager::getBuildByType(TerrBuildType type, int index) const {
    // Type and index are first translated into a row, whose id then identifies the building. Null
    // if either is missing.
    const TerrBuildTypeConfig* row = TerrBuildTypeConfig::findBy(type, index);
    return row ? getBuildBy(row->id) : nullptr;
}

int TerrBuildManager::getBuildLevel(TerrBuildType type, int index) const {
    const TerrBuild* build = getBuildByType(type, index);
    // Entries and missing buildings count as level 0, so callers need no null check.
    return build && !build->isEntry() ? build->getLevel() : 0;
}

TerrBuild* TerrBuildManager::getRecommendUpgradeBuild() const {
    TerrBuild* best = nullptr;
    for (const auto& build : m_builds) {
        if (build->isEntry() || build->getLevel() == 0 || !build->canUpgrade() ||
            build->isInNoDisturbMode(TerrBuildRequestMode::kUpgrade))
            continue;
        // The lowest level wins, then the lowest id: of level 3 with id 12, level 2 with id 20 and
        // level 2 with id 15, the last is recommended.
        const auto order = [](const TerrBuild& b) { return std::pair(b.getLevel(), b.getConfigId()); };
        if (!best || order(*build) < order(*best)) best = build.get();
    }
    return best;
}

TerrBuildQueue* TerrBuildManager::getBuildQueueBy(int queueId) const { return findIn(m_buildQueues, queueId); }

TerrBuild* TerrBuildManager::getUpgradingBuild() const {
    TerrBuild* any = nullptr;
    for (const auto& [id, queue] : m_buildQueues) {
        TerrBuild* build = queue->getUpgradingBuild();
        // An upgrade that can be finished for free is returned at once. Otherwise the result is
        // the building of the lowest queue id that has one, or null.
        if (build && build->isInFreeTime()) return build;
        if (!any) any = build;
    }
    return any;
}

// Looks for a queue for the next upgrade, or for one that the player can add. With toUnlock, a
// free queue is ignored and only a locked one is offered.
TerrBuildManager::QueueAnswer TerrBuildManager::hasEmptyBuildQueue(bool toUnlock) {
    const TerrBuildQueue* empty = nullptr;
    int toAdd = 0;
    for (const auto& [id, queue] : m_buildQueues) {
        queue->updateState();  // the rental period may have ended
        if (!queue->isEmpty()) continue;
        if (!queue->isLocked()) {
            // Of several open and empty queues, the one with the earliest start time is used.
            if (!empty || queue->getStartTime() < empty->getStartTime()) empty = queue.get();
        } else if (toAdd == 0 || toAdd == kTerrVipBuildQueueId) {
            toAdd = id;  // queues that can be rented are preferred to the one for members
        }
    }
    if (empty && !toUnlock) return {TerrAccelerateMode::kImmFinish, empty->getId()};
    if (toAdd != 0) return {TerrAccelerateMode::kAddQueue, toAdd};
    return {};
}

// ---------------------------------------------------------------- data from the server

TerrBuild* TerrBuildManager::addBuild(const msg::msglandbuild& record, bool keepsProduction) {
    TerrBuild* build = getBuildBy(record.id());
    // Buildings are created only in the constructor, so a record with an unknown id is logged and
    // dropped. Callers have to expect null.
    if (!build) {
        logLine("the server sent a building that isn't in TerrBuildTypeConfig: " + std::to_string(record.id()));
        return nullptr;
    }
    build->updateInfo(record, keepsProduction);
    notifyObservers(&TerrBuildObserver::updateBuild, *build);
    return build;
}

TerrBuildQueue* TerrBuildManager::addBuildQueue(const msg::msgbuildingqueue& record) {
    // Protobuf returns 0 for a field that isn't set, so a reply without a queue ends here with
    // null.
    if (record.index() <= 0) return nullptr;
    auto& queue = m_buildQueues[record.index()];
    // The server can also send a queue that the configuration doesn't contain; it is created on
    // its first record.
    if (!queue) queue = std::make_unique<TerrBuildQueue>(record.index());
    TerrBuild* upgrading = nullptr;
    for (const msg::msglandbuild& entry : record.building_list()) {
        // The production time is kept, so a record that comes with a queue doesn't change when the
        // building's production began.
        TerrBuild* build = addBuild(entry, true);
        if (!build || !build->isUpgrading()) continue;
        // The building refers to an object owned by m_buildQueues. Queues are updated in place, so
        // this pointer stays valid.
        build->setQueue(queue.get());
        upgrading = build;
    }
    // Null if no building in the list is being upgraded, which releases the queue from its former
    // building.
    queue->setBuild(upgrading);
    queue->setPeriod(record.start_time(), record.end_time());
    notifyObservers(&TerrBuildObserver::updateBuildQueue, *queue);
    return queue.get();
}

void TerrBuildManager::notifyHeroes(const TerrBuild& build) {
    HeroManager& heroes = HeroManager::instance();
    if (build.getType() == TerrBuildType::kJiaoChang) heroes.update(trainingGroundSource);
    if (build.getType() == TerrBuildType::kBingYing) {
        // The attributes of the soldiers are updated before the fight power is calculated again.
        // The index tells which barracks has changed.
        heroes.updateSoilderAttr(build.getIndex());
        heroes.calcSaintFightPower();
    }
}

// Updates everything that depends on the level of a building. Called when an upgrade is finished.
void TerrBuildManager::onLevelRaised(TerrBuild& build) {
    // The conditions of other buildings can depend on the main hall, so a new level there may
    // unlock them and give them their first level. Heroes are notified only about those whose
    // level has really risen. The hall itself is left out, because it is handled below.
    if (build.getType() == TerrBuildType::kGuanfu) {
        for (const auto& other : m_builds) {
            if (other.get() == &build || other->isEntry()) continue;
            const int level = other->getLevel();
            other->updateState();
            if (other->getLevel() > level) notifyHeroes(*other);
        }
    }
    notifyHeroes(build);
    // Observers and listeners come last, so they find the other buildings and the heroes already
    // updated.
    notifyObservers(&TerrBuildObserver::onBuildUpFinish, build.getConfigId());
    EventDispatcher::instance().dispatcher(terr_build_level_changed, build.getConfigId());
}

// oldLevel has to be read before the reply is stored. If the building is still being upgraded, the
// time was only shortened. Comparing the levels keeps onLevelRaised() from running again when a
// second reply brings the same level.
void TerrBuildManager::onFinishedNow(TerrBuild& build, int oldLevel) {
    g_scene->showTips(build.isUpgrading() ? Serialize::text("Territory_spedUp")
                                          : Serialize::format("Territory_upgraded", build.getName()));
    if (build.getLevel() > oldLevel) onLevelRaised(build);
    notifyObservers(&TerrBuildObserver::onBuildUpAccelerate, build.getConfigId());
}

void TerrBuildManager::onGetTerritoryBuildInfoReply(const msg::msgs11500& reply) {
    const auto isMainHall = [](const msg::msglandbuild& record) {
        return record.type() == static_cast<int>(TerrBuildType::kGuanfu);
    };
    // The main hall must be the first, because the conditions of the other buildings depend on its level.
    const auto& records = reply.building_list();
    // The hall is stored here and skipped in the loop below, so it is updated once from this list.
    if (const auto hall = std::ranges::find_if(records, isMainHall); hall != records.end()) addBuild(*hall);
    for (const msg::msglandbuild& record : records) {
        if (!isMainHall(record)) addBuild(record);
    }
    // The queues follow the buildings: their records repeat buildings but leave the production
    // times from the loop above untouched.
    for (const msg::msgbuildingqueue& record : reply.queue_list()) addBuildQueue(record);
    m_offlineRewardTimeLimit = Number::toCount(reply.buy_limit());
    // Updates the heroes once, instead of once for each barracks.
    HeroManager::instance().updateAllSoilderAttr();
    HeroManager::instance().update(trainingGroundSource);
    // Sent last, so that listeners see buildings, queues and heroes in their new state.
    EventDispatcher::instance().dispatcher(terr_build_info);
}

// ---------------------------------------------------------------- requests

void TerrBuildManager::onGetTerritoryBuildInfoRequest() { Socket::instance().send(msg::msgc11500()); }

void TerrBuildManager::onBuildUpgradeRequest(const TerrBuild& build) {
    Socket::instance().sendAndLock(aboutBuild<msg::msgc11501>(build));
}
void TerrBuildManager::onBuildUpgradeReply(const msg::msgs11501& reply) {
    const TerrBuildQueue* queue = addBuildQueue(reply.queue());
    // Without a valid queue in the reply, nobody is told that an upgrade has started.
    if (!queue) return;
    notifyObservers(&TerrBuildObserver::onBuildUpgrade, queue->getId());
    if (TerrBuild* build = queue->getBuild()) EventDispatcher::instance().dispatcher(terr_build_upgrade_start, build);
}

void TerrBuildManager::onBuildUpAccelerateRequest(int queueId) {
    msg::msgc11502 request;
    // The server finds the upgrade by its queue, not by the building.
    request.set_queue(queueId);
    Socket::instance().sendAndLock(request);
}
void TerrBuildManager::onBuildUpAccelerateReply(const msg::msgs11502& reply) {
    const TerrBuild* known = getBuildBy(reply.building().id());
    // The level is remembered now, because addBuild() overwrites it in the same object.
    const int oldLevel = known ? known->getLevel() : 0;
    TerrBuild* build = addBuild(reply.building());
    // The queue is updated before the observers hear of the speed-up, so they can already see
    // whether it is free.
    addBuildQueue(reply.queue());
    if (build) onFinishedNow(*build, oldLevel);
    notifyObservers(&TerrBuildObserver::onBuildUpAccelerateForQueue, reply.queue().index());
}

void TerrBuildManager::onGetBuildUpgradeNowRequest(const TerrBuild& build) {
    Socket::instance().sendAndLock(aboutBuild<msg::msgc11524>(build));
}
void TerrBuildManager::onGetBuildUpgradeNowReply(const msg::msgs11524& reply) {
    const TerrBuild* known = getBuildBy(reply.building().id());
    const int oldLevel = known ? known->getLevel() : 0;
    // This reply contains no queue, because such an upgrade doesn't occupy one; only the building
    // is updated.
    if (TerrBuild* build = addBuild(reply.building())) onFinishedNow(*build, oldLevel);
}

void TerrBuildManager::onBuildUpFinishReply(const msg::msgs11506& push) {
    TerrBuild* build = addBuild(push.building());
    // onBuildUpFinish is sent while the queue still has its old state. Observers that need the
    // updated queue use onBuildUpFinishForQueue, which follows the update below.
    if (build) onLevelRaised(*build);
    if (addBuildQueue(push.queue())) notifyObservers(&TerrBuildObserver::onBuildUpFinishForQueue, push.queue().index());
}

void TerrBuildManager::onBuildQueueBuyRequest(int days) {
    msg::msgc11503 request;
    request.set_days(days);
    Socket::instance().sendAndLock(request);
}
void TerrBuildManager::onBuildQueueBuyReply(const msg::msgs11503& reply) {
    if (reply.queue().index() <= 1) logLine("the server sent a purchase of build queue 1");
    addBuildQueue(reply.queue());
    notifyObservers(&TerrBuildObserver::onBuildQueueBuy);
    g_scene->showTipByKey("Territory_queue_rented");
}

void TerrBuildManager::onGetBuildGeneralRewardRequest(const TerrBuild& build, bool locks) {
    const auto request = aboutBuild<msg::msgc11507>(build);
    if (locks)
        Socket::instance().sendAndLock(request);
    else
        Socket::instance().send(request);
}
void TerrBuildManager::onGetBuildGeneralRewardReply(const msg::msgs11507& reply) {
    // The production time isn't kept here: if the record has last_auto_time, the estimate starts
    // from that time again.
    addBuild(reply.building());
    RewardList rewards;
    // The two lists belong together by position. If their lengths differ, the surplus is ignored,
    // and amounts of 0 aren't shown: ids 7 and 8 with amounts 5 and 0 give one reward.
    for (int i = 0; i < std::min(reply.item_id_size(), reply.item_num_size()); ++i) {
        if (reply.item_num(i) > 0) rewards.push_back({reply.item_id(i), reply.item_num(i)});
    }
    notifyObservers(&TerrBuildObserver::onGetBuildGeneralReward, reply.building().id());
    g_scene->showReward(rewards);
}

// ---------------------------------------------------------------- income while the player was away

void TerrBuildManager::onBuyOfflineTimeLimitRequest() { Socket::instance().sendAndLock(msg::msgc11521()); }
void TerrBuildManager::onBuyOfflineTimeLimitReply(const msg::msgs11521&) {
    g_scene->showTipByKey("Territory_offline_bought");
    // The reply contains no number, so the limit is counted up here, and observers get the new
    // value: 2 becomes 3. The next full building info replaces it.
    notifyObservers(&TerrBuildObserver::onBuyOfflineTimeLimit, ++m_offlineRewardTimeLimit);
}

void TerrBuildManager::onGetOfflineRewardReply(const msg::msgs11517& push) {
    m_offlineReward = {};
    // The push replaces the former income, also for buildings that it doesn't mention.
    for (const auto& build : m_builds) build->updateOfflineReward({});
    std::map<int, std::map<int, int64_t>> sums;  // by type of building and by item
    for (const msg::msgofflinereward& entry : push.reward()) {
        TerrBuild* build = getBuildBy(entry.id());
        if (!build || !build->hasProduction()) continue;
        std::map<int, int64_t> rewards = TerrUtil::sumsOf(entry.item_id(), entry.item_num());
        m_offlineReward.hasIncome |= !rewards.empty();
        if (!rewards.empty()) m_offlineReward.time = build->getProductTime();
        // The amounts have to be added before they are moved into the building on the next line.
        tableAdd(sums[static_cast<int>(build->getType())], rewards);
        build->updateOfflineReward(std::move(rewards));
    }
    // Lists every type of building that produces something, even if the amount is 0.
    std::map<TerrBuildType, const TerrBuild*> kinds;
    for (const auto& build : m_builds) {
        // emplace() keeps the first building of a type, which then stands for all of its type in
        // the list.
        if (build->hasProduction()) kinds.emplace(build->getType(), build.get());
    }
    for (const auto& [type, build] : kinds) {
        auto& items = sums[static_cast<int>(type)];
        // Adds a 0 only if the product has no amount yet. Two buildings of one type with 100 and
        // 50 of the same item give one row with 150.
        items.try_emplace(build->getProduction().itemId, 0);
        for (const auto& [itemId, count] : items) m_offlineReward.rows.push_back({build->getConfigId(), itemId, count});
    }
}

// Returns true if the dialog was handed to PopDialogManager. During the guide no dialog is added,
// and the income is collected at once.
bool TerrBuildManager::showOfflineReward() {
    if (!m_offlineReward.hasIncome) return false;
    if (GuideManager::instance().isInGuide()) {
        pickUpOfflineReward();
        return false;
    }
    const auto open = [this]() -> Dialog* {
        // The limit is read when the dialog opens, since it may have changed while the dialog was
        // waiting.
        m_offlineReward.timeLimit = m_offlineRewardTimeLimit;
        return &g_scene->openDialog<TerrOfflineIncomePanel>(
            {.income = m_offlineReward, .pickUpHandler = [this] { pickUpOfflineReward(); }});
    };
    PopDialogManager::instance().addPopDialog({.name = "Territory.TerrOfflineIncomePanel",
                                               .func = open,
                                               .level = DialogLevel::kThrLevel,
                                               .onlyone = true,
                                               .bCheck = true});
    return true;
}

void TerrBuildManager::pickUpOfflineReward() {
    // Clearing the income first makes showOfflineReward() return false until the next push with an
    // income.
    m_offlineReward = {};
    for (const auto& build : m_builds) {
        // One request is sent for each building with an income, without locking, so they can
        // follow each other directly.
        if (build->hasOfflineReward()) build->requestonGetReward(false);
    }
}
