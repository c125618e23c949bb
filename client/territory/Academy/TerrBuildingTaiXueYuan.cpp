/*
 * Makes research and the upgrade of the academy's building block each other. request() asks
 * isInNoDisturbMode() first and hands the call to the base class only if nothing is in the way.
 * The class keeps no research state of its own, but asks TerrTechnManager each time.
 */
#include "Academy/TerrTechnManager.h"
#include "Academy/TerrTechnUpgradePanel.h"
#include "Buildings/TerrBuildManager.h"
#include "Scene.h"
#include "Vip/PrivilegeManager.h"

// The academy (太学院). It can't be upgraded while it researches a technology, and it can't research during an upgrade,
// unless the player has a privilege.
class TerrBuildingTaiXueYuan : public TerrBuild {
public:
    using TerrBuild::TerrBuild;

    Dialog* request(TerrBuildRequestMode mode) override {
        if (!isInNoDisturbMode(mode)) return TerrBuild::request(mode);
        // Shows which membership card grants the privilege.
        PrivilegeManager::instance().hasPrivilege(Privilege::kTerrTechnUpdate, true);
        return nullptr;
    }
    bool isInNoDisturbMode(TerrBuildRequestMode mode) const override {
        // A running research blocks kUpgrade, and a running upgrade blocks the other modes. If the
        // building is already upgrading, kUpgrade passes this check, and the base class deals with
        // it.
        const bool isDisturbed = mode == TerrBuildRequestMode::kUpgrade
                                     ? !isUpgrading() && TerrTechnManager::instance().getUpgradingTechn()
                                     : isUpgrading();
        return isDisturbed && !PrivilegeManager::instance().hasPrivilege(Privilege::kTerrTechnUpdate);
    }

    std::optional<FuncItem> getFuncQueueItem() const override {
        const TerrTechn* techn = TerrTechnManager::instance().getUpgradingTechn();
        if (!techn) return std::nullopt;
        // The technology gives a remaining duration, but the queue needs a point in server time:
        // 90 seconds left at time 1000 gives 1090.
        return FuncItem{.queueId = techn->getConfigId(),
                        .image = techn->getImage(),
                        .endTime = serverTime() + techn->getLeftTime()};
    }
    void onFunctionEvent(int technId) override { g_scene->openDialog<TerrTechnUpgradePanel>({.technId = technId}); }
    bool hasEmptyFuncQueue() const override { return !TerrTechnManager::instance().getUpgradingTechn(); }
};

static const bool isKnown = TerrBuildManager::addClass<TerrBuildingTaiXueYuan>("TaiXueYuan");
