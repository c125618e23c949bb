/*
 * Links stratagems, their items and the dialog that uses them. Lookups go through PlanShopConfig,
 * and the amounts of food, silver and stratagems are read from the world map and the bag at each
 * call, so nothing is cached here.
 */
#include "Stratagems/PlanShopUtil.h"

#include "Bag/DepotManager.h"
#include "Metadatas/Table.h"
#include "Serialize.h"
#include "Stratagems/UsePlanPanel.h"
#include "World/WorldMapManager.h"

REGISTER_TABLE(PlanShopConfig);

Dialog* PlanShopUtil::usePlan(JiCeType plan, int num, int64_t argId) {
    return &g_scene->openDialog<UsePlanPanel>({.plan = plan, .num = num, .argId = argId});
}

bool PlanShopUtil::needUsePlan(JiCeType plan, int64_t needNum, std::optional<int64_t> lacks) {
    const WorldMapManager& world = WorldMapManager::instance();
    const bool isFood = plan == JiCeType::kWuGuFengDeng;
    const int64_t shortage = lacks.value_or(needNum - (isFood ? world.getFood() : world.getCopper()));
    const int64_t unit = world.getValueByUsingJice(plan);
    // Also keeps a unit of 0 out of the division below.
    if (shortage <= 0 || unit <= 0) return false;
    // Rounds up so that the offer covers the shortage: 2500 missing at 1000 each gives 3499 / 1000
    // = 3.
    usePlan(plan, static_cast<int>((shortage + unit - 1) / unit));
    g_scene->showTipByKey(isFood ? "11102" : "11103");
    return true;
}

int PlanShopUtil::getPlanIdByItemId(int itemId) {
    for (const PlanShopConfig& row : PlanShopConfig::rows()) {
        if (row.itemId == itemId) return row.id;
    }
    return 0;
}

bool PlanShopUtil::isPlanCanUsed(int itemId) {
    const auto plan = static_cast<JiCeType>(getPlanIdByItemId(itemId));
    return plan == JiCeType::kCaiYuanGunGun || plan == JiCeType::kWuGuFengDeng;
}

int64_t PlanShopUtil::getPlanNumInDepot(JiCeType plan) {
    const auto row = PlanShopConfig::find(static_cast<int>(plan));
    return row ? DepotManager::instance().getItemCount(row->itemId) : 0;
}
