#pragma once

#include <map>
#include <optional>

#include "Buildings/TerrUpgradeModel.h"
#include "Hero/AttributeMap.h"
#include "proto/Building.names.h"

class Dialog;
class DialogOwner;
class TerrBuildManager;
class TerrBuildView;

// A building of the player's territory. All of them exist from the start of the client; the server's records give them
// their levels.
class TerrBuild : public TerrUpgradeModel {
public:
    TerrBuild(const TerrBuildTypeConfig& config, const TerrBuildManager& manager)
        : m_descConfig(config), m_manager(manager) {}

    using TerrUpgradeModel::updateInfo;
    // `keepsProduction`: the record says nothing of the building's production.
    void updateInfo(const msg::msglandbuild& record, bool keepsProduction = false);

    int getConfigId() const { return m_descConfig.id; }
    TerrBuildType getType() const { return m_descConfig.build_type; }
    const std::string& getTypeName() const { return m_descConfig.type_name; }
    int getIndex() const { return m_descConfig.index; }
    bool getSelfFuc() const { return m_descConfig.sec_func != 0; }  // has a feature of its own
    bool isEntry() const { return getType() >= TerrBuildType::kFirstEntry; }
    std::string getImage() const;
    int getMaxLevel() const override { return m_descConfig.max_level; }

    // --- production
    virtual bool hasProduction() const;
    struct Yield {
        int itemId = 0;
        int64_t count = 0;
    };
    Yield getProduction() const;         // in an hour
    Yield getNextLevProduction() const;  // the same at the next level
    Yield getCurProduction() const;      // what waits
    void requestonGetReward(bool locks);
    bool hasOfflineReward() const { return !m_offlineRewardList.empty(); }
    void updateOfflineReward(std::map<int, int64_t> rewards) { m_offlineRewardList = std::move(rewards); }

    // What it gives to heroes.
    AttributeMap getBuildAtrrNum() const;

    int64_t getAccerlateCost(int64_t seconds) const override;  // in diamonds
    bool isInFreeTime() const;                                 // the rest of the upgrade costs nothing

    // Made anew with each home screen; a feature may ask the server for news then.
    virtual std::shared_ptr<TerrBuildView> createView() const;

    // --- of buildings with a feature: the signs over them. They tell of a change with onInfoChanged.
    virtual int getHelpListCount() const { return 0; }
    virtual std::string getHelpListText() const;  // what the sign says
    virtual void onHelpFuncionEvent() {}
    // What one of its own queues has to show: a patrol, a research ...
    struct FuncItem {
        int queueId = 0;
        int itemId = 0;  // an item or a hero; else a picture
        std::string image;
        int64_t count = 0;    // of what can be taken
        int64_t endTime = 0;  // until then the time is counted down
    };
    virtual std::optional<FuncItem> getFuncQueueItem() const { return std::nullopt; }
    virtual void onFunctionEvent(int /*queueId*/) {}
    virtual bool hasEmptyFuncQueue() const { return false; }  // one of them could be at work

    // --- what the player does with it
    // What a tap leads to; gives the dialog that it opened.
    virtual Dialog* request(TerrBuildRequestMode mode = TerrBuildRequestMode::kOther);
    // Its upgrade and its feature's work exclude each other, and the other one is under way.
    virtual bool isInNoDisturbMode(TerrBuildRequestMode /*mode*/) const { return false; }
    // True when nothing is left to say to the player: the dialog that asked may close.
    bool requestUpgrade(TerrUpType type, DialogOwner& owner);
    // Finishes the upgrade, for diamonds after a question. A hidden question is for the caller to show.
    Dialog* requestAccerlate(DialogOwner& owner, bool hidden = false);
    // After the question; false when it can't be, and the player hears why.
    bool requestAccerlate(TerrAccelerateSkipMode mode);

protected:
    const TerrLevelRow* getRow(int level) const override;
    bool isNotLockedBy(const TerrCondition& condition) const override;
    int openingLevel() const override { return m_descConfig.config_id % 100; }
    const TerrBuildTypeConfig& m_descConfig;
    const TerrBuildManager& m_manager;  // who may still be under construction

private:
    const TerrBuildConfig* getBuildRow(int level) const;
    Yield yieldOf(const TerrBuildConfig* row) const;
    void askForQueue(TerrAccelerateMode mode, int queueId, DialogOwner& owner);

    // What waits to be collected, and what the last absence brought; by item.
    std::optional<std::map<int, int64_t>> m_rewardList;
    std::map<int, int64_t> m_offlineRewardList;
};
