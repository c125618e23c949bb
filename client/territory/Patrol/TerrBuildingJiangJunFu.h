#pragma once

#include "Buildings/TerrBuild.h"
#include "Patrol/TerrPatrolQueue.h"
#include "proto/Building.names.h"

// The general's mansion (将军府), which sends heroes on patrol (巡逻). Only the server knows what they find. So the
// client requests this data, for example when a patrol begins and when it ends.
class TerrBuildingJiangJunFu : public TerrBuild, public TerrQueueObserver {
public:
    TerrBuildingJiangJunFu(const TerrBuildTypeConfig& config, const TerrBuildManager& manager);

    const std::map<int, std::unique_ptr<TerrPatrolQueue>>& getPatrolQueues() const { return m_queues; }
    TerrPatrolQueue* getPatrolQueueBy(int queueId) const;

    // The bubble on the map shows the patrol that ends first.
    std::optional<FuncItem> getFuncQueueItem() const override;
    void onFunctionEvent(int queueId) override;
    bool hasEmptyFuncQueue() const override;

    struct Plan {
        int heroId = 0;
        int timeType = kTerrDefaultPatrolTimeType, patrolType = kTerrDefaultPatrolType;
    };
    void requestHeroSelect(int queueId, const Plan& plan);
    void onGetPatrolQueueRequest();
    void onGetPatrolRewardRequest(int queueId);
    void onBuyPatrolQueueRequest(int queueId);

    void onQueueInfoChanged(int queueId) override;
    void onQueueUpdateEnd(int queueId) override;

private:
    void updateQueues();  // called when the conditions for opening a queue may have changed
    void onPatrolHeroSelectReply(const msg::msgs11504& reply);
    void onGetPatrolQueueReply(const msg::msgs11508& reply);
    void onGetPatrolRewardReply(const msg::msgs11509& reply);
    void onBuyPatrolQueueReply(const msg::msgs11523& reply);

    std::map<int, std::unique_ptr<TerrPatrolQueue>> m_queues;
};
