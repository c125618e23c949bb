/*
 * Keeps the sweep and reset buttons of a stage dialog in step with the player's power, privileges
 * and remaining tries. Each refresh and each tap computes a new StageSweepState, so no result is
 * stored that could become outdated. A tap sends a request to GameStageManager or tells the player
 * what is lacking. The buttons change later, when the observed objects report a change.
 */
#include "Campaign/StageSweepPanel.h"

#include <algorithm>

#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "Vip/PrivilegeManager.h"
#include "platform/Widgets.h"
#include "shared/battle/BattleUtil.h"
#include "shared/lord/PlayerAttr.h"

StageSweepState::StageSweepState(const GameStage& stage) {
    const PrivilegeManager& privileges = PrivilegeManager::instance();
    const int64_t power = GamePlayer::instance().getPower();
    const int cost = stage.getPowerCost();
    leftTries = stage.getLeftChallengeTimes();
    isUnlocked = privileges.hasPrivilege(Privilege::kStageSweepUnlock);
    hasEnoughPower = power >= cost;
    canSweep = stage.isPassed() && isUnlocked && hasEnoughPower;
    // With 25 power and a cost of 6, at most 25 / 6 = 4 fights are possible. Without enough power
    // for one fight, the number stays undivided, so the button doesn't offer 0 fights. The check
    // of `cost` prevents a division by zero.
    times = std::min(leftTries, kSweepMaxTimesOnce);
    if (cost > 0 && hasEnoughPower) times = static_cast<int>(std::min<int64_t>(times, power / cost));
    totalResets = static_cast<int>(privileges.getPrivilegeNumBy(Privilege::kStageFightResetTimes));
    leftResets = std::max(totalResets - stage.getResetTimes(), 0);
}

void StageSweepPanel::initListener() {
    observe(GamePlayer::instance());
    observe(VipManager::instance());
    observe(GameStageManager::instance());
    listen(stage_star_changed, [this] { refreshSweepButtonUI(); });
}

void StageSweepPanel::onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) {
    // Power is the one player attribute that StageSweepState reads, so other changes need no
    // refresh.
    if (attrId == PlayerAttr::power) refreshSweepButtonUI();
}

void StageSweepPanel::refreshSweepButtonUI() {
    const StageSweepState state(getStage());
    auto &sweep = need<Button>("sweep"), &reset = need<Button>("reset");
    // Exactly one of the two buttons is visible: sweep while tries are left, reset after that.
    // This is why `canSweep` needn't check the tries.
    sweep.setVisible(state.leftTries > 0);
    sweep.setString(Serialize::format("Stage_sweepTimes", state.times));
    sweep.setKind(state.canSweep ? Button::Kind::Primary : Button::Kind::Secondary);
    sweep.setEnabledLook(state.canSweep);
    reset.setVisible(state.leftTries <= 0);
    reset.setEnabledLook(state.leftResets > 0);
}

void StageSweepPanel::initSweepTouchEvent() {
    need("reset").onTap([this] { askReset(); });
    need("sweep").onTap([this] {
        const StageSweepState state(getStage());
        if (!PrivilegeManager::instance().hasPrivilege(Privilege::kStageSweepUnlock, true)) return;
        if (state.canSweep)
            GameStageManager::instance().onStageSweepRequest(m_stageId);
        else if (!state.hasEnoughPower)
            g_scene->handleErrorCode("powerLack");
        else
            g_scene->showTipByKey("Stage_sweepLocked");
    });
}

void StageSweepPanel::askReset() {
    const StageSweepState state(getStage());
    if (state.leftTries > 0) return;
    // When the resets are used up too, the dialog only informs, and its OK button leads to the VIP
    // panel unless the player is already a full member.
    if (state.leftResets <= 0) {
        openDialog<CostConfirmPanel>({
            .simple = Serialize::text("Stage_noResets"),
            .okHandler =
                [] {
                    if (!VipManager::instance().isFullMember()) g_scene->openDialog("Vip.VipPanel");
                },
        });
        return;
    }
    auto& question = openDialog<CostConfirmPanel>(
        {.cost = getStage().getResetCost(),
         .desc = Serialize::text("Stage_askReset"),
         .okHandler = [this] { GameStageManager::instance().onStageResetRequest(m_stageId); },
         .check = [this] { return getStage().getLeftChallengeTimes() <= 0; }});
    question.setTimeString(Serialize::format("Stage_leftResets", state.leftResets, state.totalResets), "R0");
}
