#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Buildings/TerrBuild.h"
#include "Buildings/TerrQueue.h"
#include "proto/Building.names.h"

inline constexpr Event<> terr_build_info{"terr_build_info"};
inline constexpr Event<TerrBuild*> terr_build_upgrade_start{"terr_build_upgrade_start"};
inline constexpr Event<int> terr_build_level_changed{"terr_build_level_changed"};  // the building's id

// A building's sign that the rest of its upgrade is free comes and goes.
inline constexpr Event<> roll_appear{"roll_appear"};
inline constexpr Event<> roll_disappear{"roll_disappear"};

struct TerrBuildObserver {
    // The server has sent its record, for whatever reason.
    virtual void updateBuild(const TerrBuild&) {}
    virtual void updateBuildQueue(const TerrBuildQueue&) {}
    virtual void onBuildUpgrade(int /*queueId*/) {}       // an upgrade has begun
    virtual void onBuildUpAccelerate(int /*buildId*/) {}  // was sped up or finished at once
    virtual void onBuildUpAccelerateForQueue(int /*queueId*/) {}
    virtual void onBuildUpFinish(int /*buildId*/) {}  // a new level
    virtual void onBuildUpFinishForQueue(int /*queueId*/) {}
    virtual void onBuildQueueBuy() {}
    virtual void onGetBuildGeneralReward(int /*buildId*/) {}
    virtual void onBuyOfflineTimeLimit(int /*times*/) {}

protected:
    ~TerrBuildObserver() = default;
};

// What the territory yielded while the player was away.
struct TerrOfflineIncome {
    struct Row {
        int buildId = 0;  // the first of its kind
        int itemId = 0;
        int64_t count = 0;
    };
    std::vector<Row> rows;  // one for each kind of producing building and item
    int64_t time = 0;       // seconds
    int timeLimit = 0;      // hours by which the player has raised the limit
    bool hasIncome = false;
};

// The buildings of the territory and the queues in which they are upgraded.
class TerrBuildManager : public BaseModel<TerrBuildObserver>, public Singleton<TerrBuildManager> {
public:
    // A building with a feature of its own has a class of its own, by its type_name in the table:
    //
    //   static const bool isKnown = TerrBuildManager::addClass<TerrBuildingJiTan>("JiTan");
    template <class Build>
    static bool addClass(const std::string& typeName) {
        classes()[typeName] = [](const TerrBuildTypeConfig& row, const TerrBuildManager& manager) {
            return std::unique_ptr<TerrBuild>(std::make_unique<Build>(row, manager));
        };
        return true;
    }

    TerrBuildManager();
    ~TerrBuildManager() override;

    // All, real ones first.
    const std::vector<std::unique_ptr<TerrBuild>>& getAllBuildings() const { return m_builds; }
    TerrBuild* getBuildBy(int buildId) const;
    TerrBuild* getBuildByType(TerrBuildType type, int index = 1) const;
    // 0 for a building that opens a feature only.
    int getBuildLevel(TerrBuildType type = TerrBuildType::kGuanfu, int index = 1) const;
    // The one that should be upgraded next: the lowest of those that can.
    TerrBuild* getRecommendUpgradeBuild() const;

    // One for each queue that there can be; those that the player has not are locked.
    const std::map<int, std::unique_ptr<TerrBuildQueue>>& getAllBuildQueues() const { return m_buildQueues; }
    TerrBuildQueue* getBuildQueueBy(int queueId) const;
    // Of the buildings that are upgraded, one whose rest is free, if there is one.
    TerrBuild* getUpgradingBuild() const;
    struct QueueAnswer {
        TerrAccelerateMode mode = TerrAccelerateMode::kQueueFull;  // kImmFinish: a queue is free
        int queueId = 0;
        bool isFound() const { return mode == TerrAccelerateMode::kImmFinish; }
    };
    // `toUnlock`: asks which queue could be opened, though another may be free.
    QueueAnswer hasEmptyBuildQueue(bool toUnlock = false);

    void onGetTerritoryBuildInfoRequest();
    void onBuildUpgradeRequest(const TerrBuild& build);
    void onBuildUpAccelerateRequest(int queueId);
    void onBuildQueueBuyRequest(int days);
    void onGetBuildGeneralRewardRequest(const TerrBuild& build, bool locks);
    void onBuyOfflineTimeLimitRequest();
    void onGetBuildUpgradeNowRequest(const TerrBuild& build);

    // Shows what the absence has brought, if anything; in the tutorial it is collected without a word.
    bool showOfflineReward();
    void pickUpOfflineReward();

private:
    using Maker = std::function<std::unique_ptr<TerrBuild>(const TerrBuildTypeConfig&, const TerrBuildManager&)>;
    static std::map<std::string, Maker>& classes();

    // They take the server's records. Null for a building that the tables don't know.
    TerrBuild* addBuild(const msg::msglandbuild& record, bool keepsProduction = false);
    // Null for a record that names no queue.
    TerrBuildQueue* addBuildQueue(const msg::msgbuildingqueue& record);
    void notifyHeroes(const TerrBuild& build);
    void onLevelRaised(TerrBuild& build);
    // After a reply that finishes an upgrade ahead of its time.
    void onFinishedNow(TerrBuild& build, int oldLevel);

    void onGetTerritoryBuildInfoReply(const msg::msgs11500& reply);
    void onBuildUpgradeReply(const msg::msgs11501& reply);
    void onBuildUpAccelerateReply(const msg::msgs11502& reply);
    void onBuildQueueBuyReply(const msg::msgs11503& reply);
    void onBuildUpFinishReply(const msg::msgs11506& push);
    void onGetBuildGeneralRewardReply(const msg::msgs11507& reply);
    void onGetOfflineRewardReply(const msg::msgs11517& push);
    void onBuyOfflineTimeLimitReply(const msg::msgs11521& reply);
    void onGetBuildUpgradeNowReply(const msg::msgs11524& reply);

    std::vector<std::unique_ptr<TerrBuild>> m_builds;
    std::map<int, std::unique_ptr<TerrBuildQueue>> m_buildQueues;
    TerrOfflineIncome m_offlineReward;
    int m_offlineRewardTimeLimit = 0;
};
