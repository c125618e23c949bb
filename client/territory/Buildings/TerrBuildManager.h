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
inline constexpr Event<int> terr_build_level_changed{"terr_build_level_changed"};  // id of the building

// Sent when the sign 免费 above a building appears or disappears. The sign means that the rest of the upgrade costs
// nothing.
inline constexpr Event<> roll_appear{"roll_appear"};
inline constexpr Event<> roll_disappear{"roll_disappear"};

struct TerrBuildObserver {
    // Called when the building may have changed, for example after each record from the server.
    virtual void updateBuild(const TerrBuild&) {}
    virtual void updateBuildQueue(const TerrBuildQueue&) {}
    virtual void onBuildUpgrade(int /*queueId*/) {}       // an upgrade has begun
    virtual void onBuildUpAccelerate(int /*buildId*/) {}  // an upgrade was sped up or finished immediately
    virtual void onBuildUpAccelerateForQueue(int /*queueId*/) {}
    virtual void onBuildUpFinish(int /*buildId*/) {}  // the building has a new level
    virtual void onBuildUpFinishForQueue(int /*queueId*/) {}
    virtual void onBuildQueueBuy() {}
    virtual void onGetBuildGeneralReward(int /*buildId*/) {}
    virtual void onBuyOfflineTimeLimit(int /*times*/) {}

protected:
    ~TerrBuildObserver() = default;
};

// The income of the territory while the player was away (离线收益).
struct TerrOfflineIncome {
    struct Row {
        int buildId = 0;  // the first building of this type
        int itemId = 0;
        int64_t count = 0;
    };
    std::vector<Row> rows;  // one row for each item of each type of building
    int64_t time = 0;       // length of the absence in seconds
    int timeLimit = 0;      // hours that were added to the time limit
    bool hasIncome = false;
};

// Stores the buildings of the territory and the queues in which they are upgraded, and sends the requests.
class TerrBuildManager : public BaseModel<TerrBuildObserver>, public Singleton<TerrBuildManager> {
public:
    // Registers the class of a building that has a feature of its own. `typeName` is the type_name in the table:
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

    // All buildings. Those that only open a feature are at the end.
    const std::vector<std::unique_ptr<TerrBuild>>& getAllBuildings() const { return m_builds; }
    TerrBuild* getBuildBy(int buildId) const;
    TerrBuild* getBuildByType(TerrBuildType type, int index = 1) const;
    // Returns 0 if the building hasn't been unlocked yet, doesn't exist or only opens a feature.
    int getBuildLevel(TerrBuildType type = TerrBuildType::kGuanfu, int index = 1) const;
    // Returns the building with the lowest level among those whose upgrade could begin if a build queue were free, or
    // null.
    TerrBuild* getRecommendUpgradeBuild() const;

    // All build queues that exist. Those that the player can't use are locked.
    const std::map<int, std::unique_ptr<TerrBuildQueue>>& getAllBuildQueues() const { return m_buildQueues; }
    TerrBuildQueue* getBuildQueueBy(int queueId) const;
    // Returns a building that is being upgraded, or null. Prefers one that the player can already finish for free.
    TerrBuild* getUpgradingBuild() const;
    struct QueueAnswer {
        TerrAccelerateMode mode = TerrAccelerateMode::kQueueFull;  // kImmFinish: a queue is free
        int queueId = 0;
        bool isFound() const { return mode == TerrAccelerateMode::kImmFinish; }
    };
    // Looks for a free build queue or, if there is none, for a queue that the player could open. `toUnlock` skips the
    // first step.
    QueueAnswer hasEmptyBuildQueue(bool toUnlock = false);

    void onGetTerritoryBuildInfoRequest();
    void onBuildUpgradeRequest(const TerrBuild& build);
    void onBuildUpAccelerateRequest(int queueId);
    void onBuildQueueBuyRequest(int days);
    void onGetBuildGeneralRewardRequest(const TerrBuild& build, bool locks);
    void onBuyOfflineTimeLimitRequest();
    void onGetBuildUpgradeNowRequest(const TerrBuild& build);

    // Shows the income of the player's absence. Returns false if no dialog follows: there was no income, or the
    // tutorial is running and the income is collected automatically.
    bool showOfflineReward();
    void pickUpOfflineReward();

private:
    using Maker = std::function<std::unique_ptr<TerrBuild>(const TerrBuildTypeConfig&, const TerrBuildManager&)>;
    static std::map<std::string, Maker>& classes();

    // Stores a record of the server. Returns null if the tables don't contain the building.
    TerrBuild* addBuild(const msg::msglandbuild& record, bool keepsProduction = false);
    // Stores a record of the server. Returns null if the record has no queue number.
    TerrBuildQueue* addBuildQueue(const msg::msgbuildingqueue& record);
    void notifyHeroes(const TerrBuild& build);
    void onLevelRaised(TerrBuild& build);
    // Called after replies that finish an upgrade early or shorten it.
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
