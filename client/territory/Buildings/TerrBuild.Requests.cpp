// Requests and questions that follow when the player opens, upgrades or speeds up a building.

#include "Buildings/TerrBuild.h"
#include "Buildings/TerrBuildConfirmPanel.h"
#include "Buildings/TerrBuildManager.h"
#include "Buildings/TerrBuildQueueUnlockPanel.h"
#include "Buildings/TerrBuildUpgradePanel.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/FindIn.h"
#include "Vip/PrivilegeManager.h"

namespace {

// Links to these features, for example in missions, call TerrBuild::request() instead of opening the dialog, because
// the building may be busy, closed or not built yet.
template <TerrBuildType type>
void enter(const nlohmann::json&) {
    // Level 0 means that the building isn't built, so request() gets kUpgrade and skips the
    // feature. From level 1 on, kOther opens the feature's panel if there is one.
    TerrBuild& build = mustExist(TerrBuildManager::instance().getBuildByType(type));
    build.request(build.getLevel() > 0 ? TerrBuildRequestMode::kOther : TerrBuildRequestMode::kUpgrade);
}
const ViewUtil::Jump altarJump("Territory.TerrAltarPanel", enter<TerrBuildType::kJiTan>);
const ViewUtil::Jump mansionJump("Territory.TerrPatrolPanel", enter<TerrBuildType::kJiangJunFu>);
const ViewUtil::Jump academyJump("Territory.TerrTechnPanel", enter<TerrBuildType::kTaiXueYuan>);
const ViewUtil::Jump arenaJump("Arena.ArenaPanel", enter<TerrBuildType::kJingJi>);

}  // namespace

// The feature is tested first, so with kOther its panel opens even during an upgrade. The result
// is null if the rest of the upgrade was free and was finished without a question.
Dialog* TerrBuild::request(TerrBuildRequestMode mode) {
    if (mode == TerrBuildRequestMode::kOther && getSelfFuc()) return g_scene->openDialog(m_descConfig.panel);
    if (isUpgrading()) return requestAccerlate(*g_scene);
    return &g_scene->openDialog<TerrBuildUpgradePanel>({.buildId = getConfigId()});
}

// An upgrade with kNow needs no queue, so it is requested before the queues are looked at.
bool TerrBuild::requestUpgrade(TerrUpType type, DialogOwner& owner) {
    TerrBuildManager& manager = TerrBuildManager::instance();
    if (type == TerrUpType::kNow) {
        manager.onGetBuildUpgradeNowRequest(*this);
        return false;
    }
    const auto queue = manager.hasEmptyBuildQueue();
    if (queue.isFound()) {
        manager.onBuildUpgradeRequest(*this);
        return false;
    }
    // getUpgradingBuild() prefers an upgrade in its free time, so testing this one building is
    // enough to find out whether a queue can be freed without paying.
    TerrBuild* busy = manager.getUpgradingBuild();
    if (queue.mode == TerrAccelerateMode::kQueueFull && busy && busy->isInFreeTime()) {
        g_scene->showTips(Serialize::format("Territory_queue_free", busy->getName()));
        return true;
    }
    askForQueue(queue.mode, queue.queueId, owner);
    return false;
}

void TerrBuild::askForQueue(TerrAccelerateMode mode, int queueId, DialogOwner& owner) {
    // The busy building is looked up again when the player answers, because its upgrade may have
    // ended while the question was open. The mode is ignored, since requestAccerlate() asks its
    // own question about the price.
    const auto speedUp = [](TerrAccelerateSkipMode) {
        if (TerrBuild* busy = TerrBuildManager::instance().getUpgradingBuild()) busy->requestAccerlate(*g_scene);
    };
    if (mode == TerrAccelerateMode::kQueueFull) {
        const TerrBuild* busy = TerrBuildManager::instance().getUpgradingBuild();
        owner.openDialog<TerrBuildConfirmPanel>(
            {.mode = mode, .buildId = busy ? busy->getConfigId() : 0, .okHandler = speedUp});
        return;
    }
    // queueId is captured by value, because the handler runs after this function has returned. For
    // kTerrVipBuildQueueId the privilege is all that is needed, so no further panel opens.
    const auto unlock = [queueId] {
        if (!PrivilegeManager::instance().hasPrivilege(Privilege::kBuildQueueUnlock, true)) return;
        if (queueId != kTerrVipBuildQueueId) g_scene->openDialog<TerrBuildQueueUnlockPanel>({.queueId = queueId});
    };
    // Here the cancel button isn't a plain refusal: it leads to unlocking the queue, while the
    // other button speeds up the running upgrade.
    owner.openDialog<TerrBuildConfirmPanel>({.mode = mode, .okHandler = speedUp, .cancelHandler = unlock});
}

Dialog* TerrBuild::requestAccerlate(DialogOwner& owner, bool hidden) {
    if (isInFreeTime()) {
        requestAccerlate(TerrAccelerateSkipMode::kInFreeTime);
        return nullptr;
    }
    // The handler receives kNoTips or kNone from the panel, depending on the price, and passes it
    // to the other overload, which sends the request.
    Dialog& question = owner.openDialog<TerrBuildConfirmPanel>(
        {.mode = TerrAccelerateMode::kImmFinish,
         .buildId = getConfigId(),
         .okHandler = [this](TerrAccelerateSkipMode mode) { requestAccerlate(mode); }});
    question.setVisible(!hidden);
    return &question;
}

bool TerrBuild::requestAccerlate(TerrAccelerateSkipMode mode) {
    const bool isPreview = mode == TerrAccelerateSkipMode::kPreView;
    // kInFreeTime skips canAccerlate(), because the caller has already checked the free time.
    const auto answer = mode == TerrAccelerateSkipMode::kInFreeTime ? TerrResponse::kOK : canAccerlate(isPreview);
    switch (answer) {
        case TerrResponse::kOK: {
            // If the player pays for finishing the upgrade, the request is sent twice. The second one costs nothing,
            // because the upgrade is finished by then.
            const int requests = isPreview ? 0 : mode == TerrAccelerateSkipMode::kNoTips ? 2 : 1;
            // kNoTips sends two requests, kNone and kInFreeTime send one. kPreView sends none but
            // still returns true, so the caller learns that the speed-up is possible.
            for (int i = 0; i < requests; ++i) TerrBuildManager::instance().onBuildUpAccelerateRequest(getQueueId());
            return true;
        }
        case TerrResponse::kFailByTimeEnd: g_scene->showTipByKey("Territory_done"); break;
        case TerrResponse::kFailByCost: GamePlayer::instance().checkDiamond(0, true); break;
        case TerrResponse::kFailByStateErr: g_scene->showTipByKey("Territory_stateError"); break;
        default: break;
    }
    return false;
}
