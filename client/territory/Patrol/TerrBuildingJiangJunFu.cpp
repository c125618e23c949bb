/*
 * Keeps one queue per row of the patrol table and connects it with the server and the map.
 * Requests go out with the id of a queue, and each reply finds its queue by the same id and
 * changes it. The queues report changes back to this building, which passes them on to its own
 * observers. When a patrol begins or its time runs out, the whole list is requested again, so that
 * the queues hold what the server knows.
 */
#include "Patrol/TerrBuildingJiangJunFu.h"

#include <algorithm>

#include "Buildings/TerrBuildManager.h"
#include "Hero/HeroManager.h"
#include "Match/MatchManager.h"
#include "Net/Socket.h"
#include "Patrol/TerrPatrolPanel.h"
#include "Player/InitData.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "proto/Building.pb.h"

static const bool isKnown = TerrBuildManager::addClass<TerrBuildingJiangJunFu>("JiangJunFu");

TerrBuildingJiangJunFu::TerrBuildingJiangJunFu(const TerrBuildTypeConfig& config, const TerrBuildManager& manager)
    : TerrBuild(config, manager) {
    for (const TerrPatrolConfig& row : TerrPatrolConfig::rows()) {
        auto& queue = m_queues[row.id] = std::make_unique<TerrPatrolQueue>(row);
        queue->addObserver(*this);
    }
    // A hero counts as on patrol only until the time is up. After that the hero is free again,
    // even if the reward has not been claimed and the queue still holds the hero. The function
    // keeps a pointer to this building, which must therefore exist as long as it can be asked.
    HeroManager::instance().answers().isOnPatrol = [this](int heroId) {
        return std::ranges::any_of(m_queues, [heroId](const auto& entry) {
            const Hero* hero = entry.second->getHero();
            return hero && hero->getId() == heroId && !entry.second->isFinished();
        });
    };
    listenReply(&TerrBuildingJiangJunFu::onPatrolHeroSelectReply);
    listen(&TerrBuildingJiangJunFu::onGetPatrolQueueReply);
    listenReply(&TerrBuildingJiangJunFu::onGetPatrolRewardReply);
    listenReply(&TerrBuildingJiangJunFu::onBuyPatrolQueueReply);
    listen(terr_build_info, &TerrBuildingJiangJunFu::updateQueues);
    listen(terr_build_level_changed, &TerrBuildingJiangJunFu::updateQueues);
    listen(rank_level_history_change, &TerrBuildingJiangJunFu::updateQueues);
    // The first request for the queues waits until the initial data has arrived.
    listen(init_data_finish, &TerrBuildingJiangJunFu::onGetPatrolQueueRequest);
}

TerrPatrolQueue* TerrBuildingJiangJunFu::getPatrolQueueBy(int queueId) const { return findIn(m_queues, queueId); }

void TerrBuildingJiangJunFu::updateQueues() {
    for (const auto& [id, queue] : m_queues) queue->updateState();
    notifyObservers(&TerrUpgradeObserver::onInfoChanged, *this);
}

// ---------------------------------------------------------------- bubble on the map

std::optional<TerrBuild::FuncItem> TerrBuildingJiangJunFu::getFuncQueueItem() const {
    const TerrPatrolQueue* next = nullptr;
    for (const auto& [id, queue] : m_queues) {
        // Empty queues don't count. With 300 seconds left in queue 1 and 40 in queue 2, the result
        // is queue 2; if the times are equal, the lower id stays.
        if (!queue->isEmpty() && (!next || queue->getLeftTime() < next->getLeftTime())) next = queue.get();
    }
    if (!next) return std::nullopt;
    FuncItem item{.queueId = next->getId(), .endTime = next->getEndTime()};
    // A finished patrol shows its first reward. Otherwise, also if it has finished but its rewards
    // aren't known yet, itemId holds the id of the hero.
    if (next->isFinished() && !next->getRewardList().empty()) {
        const RewardItem& reward = next->getRewardList().front();
        item.itemId = reward.id;
        item.count = reward.count;
    } else if (const Hero* hero = next->getHero()) {
        item.itemId = hero->getId();
    }
    return item;
}

void TerrBuildingJiangJunFu::onFunctionEvent(int queueId) {
    const TerrPatrolQueue* queue = getPatrolQueueBy(queueId);
    if (!queue) return;
    // A tap on the bubble claims the reward of a finished patrol at once; for a running one it
    // opens the dialog with that queue selected.
    if (queue->isFinished()) return onGetPatrolRewardRequest(queueId);
    g_scene->showTipByKey("Patrol_isAway");
    g_scene->openDialog<TerrPatrolPanel>({.patrolIndex = queueId});
}

bool TerrBuildingJiangJunFu::hasEmptyFuncQueue() const {
    return std::ranges::any_of(m_queues,
                               [](const auto& entry) { return entry.second->isOpening() && entry.second->isEmpty(); });
}

void TerrBuildingJiangJunFu::onQueueInfoChanged(int) { notifyObservers(&TerrUpgradeObserver::onInfoChanged, *this); }

void TerrBuildingJiangJunFu::onQueueUpdateEnd(int queueId) {
    // A queue that has been emptied in the meantime needs no new data.
    if (!m_queues.at(queueId)->isEmpty()) onGetPatrolQueueRequest();
}

// ---------------------------------------------------------------- requests

void TerrBuildingJiangJunFu::onGetPatrolQueueRequest() { Socket::instance().send(msg::msgc11508()); }
void TerrBuildingJiangJunFu::onGetPatrolQueueReply(const msg::msgs11508& reply) {
    for (const auto& record : reply.queue_list()) {
        // Records for queues that the table doesn't contain are skipped.
        if (TerrPatrolQueue* queue = getPatrolQueueBy(record.index())) queue->updateInfo(record);
    }
}

void TerrBuildingJiangJunFu::requestHeroSelect(int queueId, const Plan& plan) {
    Socket::instance().sendAndLock<msg::msgc11504>([&](auto& request) {
        // The server expects the uid of the hero's card, not the hero id that the plan holds. The
        // plan must name a hero that the player has, because the result of getHero() is used
        // unchecked.
        request.set_card_id(HeroManager::instance().getHero(plan.heroId)->getUid());
        request.set_index(queueId);
        request.set_type(plan.timeType);
        request.set_reward_level(plan.patrolType);
    });
}
void TerrBuildingJiangJunFu::onPatrolHeroSelectReply(const msg::msgs11504& reply) {
    // The queue starts from this reply at once, and the list requested next brings the rest of its
    // data.
    if (TerrPatrolQueue* queue = getPatrolQueueBy(reply.index())) queue->begin(reply);
    onGetPatrolQueueRequest();
}

void TerrBuildingJiangJunFu::onGetPatrolRewardRequest(int queueId) {
    Socket::instance().sendAndLock<msg::msgc11509>([=](auto& request) { request.set_index(queueId); });
}
void TerrBuildingJiangJunFu::onGetPatrolRewardReply(const msg::msgs11509& reply) {
    TerrPatrolQueue* queue = getPatrolQueueBy(reply.index());
    if (!queue) return;
    // The rewards are shown before the queue is cleared, because they are read from the queue
    // itself.
    g_scene->showReward(queue->getRewardList());
    queue->removeAllObjects();
}

void TerrBuildingJiangJunFu::onBuyPatrolQueueRequest(int queueId) {
    Socket::instance().sendAndLock<msg::msgc11523>([=](auto& request) { request.set_index(queueId); });
}
void TerrBuildingJiangJunFu::onBuyPatrolQueueReply(const msg::msgs11523& reply) {
    TerrPatrolQueue* queue = getPatrolQueueBy(reply.index());
    if (!queue) return;
    queue->increaseBuyTime();
    g_scene->showTipByKey("Patrol_unlocked");
}
