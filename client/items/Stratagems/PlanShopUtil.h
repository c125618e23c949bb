#pragma once

#include <cstdint>
#include <optional>

#include "shared/items/PlanTables.h"

class Dialog;

namespace PlanShopUtil {
// Opens a dialog that offers to use a stratagem or to pay diamonds for it. `argId` is the target on the world map, if
// the stratagem needs one.
Dialog* usePlan(JiCeType plan, int num = 1, int64_t argId = 0);
// If the player has less food or silver on the world map than `needNum`, offers enough stratagems for the difference
// and returns true. `lacks` is the difference, if the caller knows it.
bool needUsePlan(JiCeType plan, int64_t needNum, std::optional<int64_t> lacks = {});
int getPlanIdByItemId(int itemId);  // 0: the item isn't a stratagem
bool isPlanCanUsed(int itemId);     // true for the two stratagems that can be used from the bag (silver and food)
int64_t getPlanNumInDepot(JiCeType plan);
}  // namespace PlanShopUtil
