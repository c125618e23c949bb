#pragma once

#include "Dialog.h"
#include "Stratagems/PlanShopUtil.h"
#include "World/WorldMapManager.h"

// Describes a stratagem. The player uses it from his bag or pays diamonds for it.
class UsePlanPanel : public Dialog, public WorldMapObserver {
public:
    struct Args {
        JiCeType plan = JiCeType::kCaiYuanGunGun;
        int num = 1;
        int64_t argId = 0;  // the city or army on which the stratagem is used
        FIELDS(plan, num, argId);
    };
    explicit UsePlanPanel(Args args) : m_args(args) {
        fileName = "GameScene/NodeUI/UsePlan";
        isQuickExit = true;
    }
    void onRemoveMarchArmy(int64_t armyId) override;

protected:
    void initNode() override;

private:
    void pay();
    void use();
    const Args m_args;
};
