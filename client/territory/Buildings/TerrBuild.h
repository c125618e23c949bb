#pragma once

#include <map>
#include <optional>

#include "Buildings/TerrUpgradeModel.h"
#include "proto/Building.names.h"
#include "shared/heroes/AttributeMap.h"

class Dialog;
class DialogOwner;
class TerrBuildManager;
class TerrBuildView;

// A building of the player's territory (封地). All buildings exist from the start of the client. Their levels come from
// the server, except that a building gets its first level when it is unlocked.
class TerrBuild : public TerrUpgradeModel {
public:
    TerrBuild(const TerrBuildTypeConfig& config, const TerrBuildManager& manager)
        : m_descConfig(config), m_manager(manager) {}

    using TerrUpgradeModel::updateInfo;
    // With `keepsProduction`, the record's last_auto_time is ignored, so the time when the production began doesn't
    // change.
    void updateInfo(const msg::msglandbuild& record, bool keepsProduction = false);

    int getConfigId() const { return m_descConfig.id; }
    TerrBuildType getType() const { return m_descConfig.build_type; }
    const std::string& getTypeName() const { return m_descConfig.type_name; }
    int getIndex() const { return m_descConfig.index; }
    bool getSelfFuc() const { return m_descConfig.sec_func != 0; }  // has a menu for its upgrade and its feature
    bool isEntry() const { return getType() >= TerrBuildType::kFirstEntry; }
    std::string getImage() const;
    int getMaxLevel() const override { return m_descConfig.max_level; }

    // --- production
    virtual bool hasProduction() const;
    struct Yield {
        int itemId = 0;
        int64_t count = 0;
    };
    Yield getProduction() const;         // per hour
    Yield getNextLevProduction() const;  // per hour, at the next level
    Yield getCurProduction() const;      // an estimate of what the player can collect now
    void requestonGetReward(bool locks);
    bool hasOfflineReward() const { return !m_offlineRewardList.empty(); }
    void updateOfflineReward(std::map<int, int64_t> rewards) { m_offlineRewardList = std::move(rewards); }

    // Returns the attributes that heroes get from the building.
    AttributeMap getBuildAtrrNum() const;

    int64_t getAccerlateCost(int64_t seconds) const override;  // in diamonds
    bool isInFreeTime() const;  // the rest of the upgrade is free; also true without an upgrade

    // Creates the building's view on the home screen. This is called each time the home screen is created, so a feature
    // can also request its current data here.
    virtual std::shared_ptr<TerrBuildView> createView() const;

    // --- signs above buildings with a feature; notify onInfoChanged() when they change
    virtual int getHelpListCount() const { return 0; }
    virtual std::string getHelpListText() const;  // text of the sign
    virtual void onHelpFuncionEvent() {}
    // The state of a queue of the building's feature, such as a patrol. The map shows it above the building.
    struct FuncItem {
        int queueId = 0;
        int itemId = 0;  // id of an item or a hero; 0: `image` is shown
        std::string image;
        int64_t count = 0;    // number of items that can be collected
        int64_t endTime = 0;  // server time; until then, the remaining time is shown
    };
    virtual std::optional<FuncItem> getFuncQueueItem() const { return std::nullopt; }
    virtual void onFunctionEvent(int /*queueId*/) {}
    virtual bool hasEmptyFuncQueue() const { return false; }  // true if one of the feature's queues is free

    // --- actions of the player
    // Opens the building's feature. With kUpgrade, or if the building has no feature, opens the dialog for its upgrade
    // or, during an upgrade, speeds it up. Returns the dialog that has opened, or null.
    virtual Dialog* request(TerrBuildRequestMode mode = TerrBuildRequestMode::kOther);
    // True if the request isn't possible now, because the building can't be upgraded while its feature is working, or
    // the other way round.
    virtual bool isInNoDisturbMode(TerrBuildRequestMode /*mode*/) const { return false; }
    // Requests the upgrade, or asks about a build queue if none is free. Returns true if the dialog that calls this
    // function can close, because a tip has said that the player can finish another upgrade for free.
    bool requestUpgrade(TerrUpType type, DialogOwner& owner);
    // Finishes the upgrade. If this costs diamonds, a question opens first and is returned. With `hidden`, the question
    // is invisible until the caller shows it.
    Dialog* requestAccerlate(DialogOwner& owner, bool hidden = false);
    // Finishes the upgrade without a question. With kPreView, only checks whether this is possible. If it isn't,
    // returns false and usually shows the reason.
    bool requestAccerlate(TerrAccelerateSkipMode mode);

protected:
    Found<TerrLevelRow> getRow(int level) const override;
    bool isNotLockedBy(const TerrCondition& condition) const override;
    int openingLevel() const override { return m_descConfig.config_id % 100; }
    const TerrBuildTypeConfig& m_descConfig;
    // Used instead of TerrBuildManager::instance(), because the constructor of the manager may still be running.
    const TerrBuildManager& m_manager;

private:
    Found<TerrBuildConfig> getBuildRow(int level) const;
    Yield yieldOf(Found<TerrBuildConfig> row) const;
    void askForQueue(TerrAccelerateMode mode, int queueId, DialogOwner& owner);

    // Products that can be collected, and the income of the last absence; by item id.
    std::optional<std::map<int, int64_t>> m_rewardList;
    std::map<int, int64_t> m_offlineRewardList;
};
