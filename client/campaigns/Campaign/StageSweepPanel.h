#pragma once

#include "Campaign/GameStageManager.h"
#include "Dialog.h"
#include "Player/GamePlayer.h"
#include "Util/FindIn.h"
#include "Vip/VipManager.h"

// Whether the player can sweep (扫荡) or reset a stage now.
struct StageSweepState {
    explicit StageSweepState(const GameStage& stage);
    int leftTries = 0;
    int times = 0;            // number of fights in the next sweep
    bool isUnlocked = false;  // a privilege allows the player to sweep
    bool hasEnoughPower = false, canSweep = false;
    int leftResets = 0, totalResets = 0;
};

// Base class of the dialogs in which the player can sweep (扫荡) or reset a stage of the campaign. It handles their
// buttons `sweep` and `reset`.
class StageSweepPanel : public Dialog, public GameStageObserver, public PlayerObserver, public VipObserver {
public:
    void initListener() override;
    void onStageReset() override { refreshSweepButtonUI(); }
    void onVipActivated(int) override { refreshSweepButtonUI(); }
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t old, int64_t value) override;

protected:
    StageSweepPanel(int stageId, GameStageManagerStageType type) : m_stageId(stageId), m_type(type) {}
    const GameStage& getStage() const { return mustExist(GameStageManager::instance().getStage(m_stageId, m_type)); }
    void initSweepTouchEvent();
    virtual void refreshSweepButtonUI();
    void askReset();

    const int m_stageId;
    const GameStageManagerStageType m_type;
};
