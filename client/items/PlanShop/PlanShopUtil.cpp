/*
 * Finds the stratagem that belongs to an item and opens the dialog that uses it.
 */
#include "PlanShop/PlanShopUtil.h"

#include "Metadatas/Table.h"
#include "PlanShop/UsePlanPanel.h"

REGISTER_TABLE(PlanShopConfig);

Dialog* PlanShopUtil::usePlan(JiCeType plan, int num) {
    return &g_scene->openDialog<UsePlanPanel>({.plan = plan, .num = num});
}

int PlanShopUtil::getPlanIdByItemId(int itemId) {
    for (const PlanShopConfig& row : PlanShopConfig::rows()) {
        if (row.itemId == itemId) return row.id;
    }
    return 0;
}

bool PlanShopUtil::isPlanCanUsed(int itemId) {
    // An item without a row gives 0, which is no JiCeType, so the comparison fails.
    const auto plan = static_cast<JiCeType>(getPlanIdByItemId(itemId));
    return plan == JiCeType::kCaiYuanGunGun || plan == JiCeType::kWuGuFengDeng;
}
